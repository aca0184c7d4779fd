#pragma once

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Src/core/windows/CaptionHighlight.h"
#include "Src/deliveries/supplier-files/ADelivery.h"
#include "Src/shared-ui/lists/GridForm.h"

// The lines of a supplier's file before they are stored: the user gives each an article, and may type its
// sale price. The window closes with mrOk when the delivery is stored, and stays when storing fails.
class TAutomaticDeliveryConfirmForm : public TGridForm {
    Q_OBJECT

protected:
    CONTROL(TCaptionHighlight, lblSupplier);
    CONTROL(QLabel, lblFaults);
    CONTROL(TGrid, dgrDeliveryItems,
            {
                {"DEL_CODE", "Фактура|Код", 7},
                {"ARTICLE_NAME_INV", "Фактура|Наименование", 27, Count("Брой позиции: 0")},
                {"ARTICLE_ID", "Аптека|Код", 6, "0; ; "},
                {"ARTICLE_NAME", "Аптека|Наименование", 27},
                {"QUANTITY", "Кол.", 5, "0.##"},
                {"AUTO_DELIVERY_MEASURE_NAME", "Мярка", 6},
                {"SUPPLIER_UNIT_PRICE", "Доставна цена|Пълна", 7, "0.00"},
                {"SUPPLIER_DISCOUNT", "Доставна цена|ТО %", 6, "0.00"},
                {"SUPPLIER_UNIT_DPRICE", "Доставна цена|С ТО", 7, "0.00"},
                {"SUPPLIER_UNIT_DPRICE_WITH_VAT", "Доставна цена|С ДДС", 7, "0.00"},
                {"SALE_PRICE", "Продажна цена|Нова", 7, "0.00", Editable()},
                {"OVERRIDE_PRICE", "Продажна цена|Ръчна", 6, CheckBox(), Editable()},
                {"LAST_SALE_PRICE", "Продажна цена|Посл.", 7, "0.00"},
                {"TOTAL_SUNIT_DPRICE_VAT", "Сума с ДДС", 11, "0.00", Sum("0.00 \"лв.\"")},
                {"LAST_BUY_PRICE", "Посл. пок. цена", 8, "0.00"},
                {"PARCEL_NO", "Партида", 9},
                {"EXPIRY_DATE", "Срок на годност", 10, "dd.mm.yyyy"},
                {"QUANTITY_LEFT", "Налични оп.", 8, "0.###"},
                {"NZOK_CODE", "НЗОК код", 7},
                {"SHELF_ID", "Рафт", 14, Editable()},
                {"ARTICLE_GROUP_NAME", "Група", 20},
                {"TOTAL_SUPPLIER_UNIT_PRICE", "Суми|Без ТО", 9, "0.00", Sum()},
                {"TOTAL_BUY_PRICE", "Суми|С ТО", 9, "0.00", Sum()},
                {"TOTAL_SALE_PRICE", "Суми|Продажна", 9, "0.00", Sum()},
            });
    CONTROL(QLabel, lblTotal);
    ACTION(acLink, "Код на съотв.", "F6");
    ACTION(acQuickLink, "Бързо съответствие", "Ctrl+F6");
    ACTION(acNewArticle, "Нова стока", "F5");
    ACTION(acEditArticle, "Лек. справ.", "F7");
    ACTION(acDelete, "Изтрий", "F8");
    ACTION(acInfo, "&Информация", "");
    ACTION(acMenu, "&Главно меню", "");
    ACTION(acChangeSalePricesAsModal, "Промяна на продажни цени", "");
    ACTION(acChangeSalePricesForPrevDeliveries, "Промяна &цени", "");
    ACTION(acImport, "&Завеждане", "Ctrl+Return");
    ACTION(acCancel, "&Отказ", "");
    ACTION(acLeave, "", "Esc");

public:
    explicit TAutomaticDeliveryConfirmForm(TADelivery& Delivery, QWidget* Owner = nullptr);

protected:
    // For a window with columns and tools of its own, which calls SetUp when it has them.
    struct TBare {};
    TAutomaticDeliveryConfirmForm(TADelivery& Delivery, TBare, QWidget* Owner);
    void SetUp(const std::vector<TAction*>& Tools, const std::vector<TAction*>& MoreTools = {});

    void OpenRow() override { acLink->Execute(); }
    void PrintRows() override;
    bool CloseQuery(int& Result) override;
    virtual void Colour(TGridCell& Cell) const;
    void ShowLines();
    TADeliveryItem& CurrentLine();
    enum class EAdded { No, Requested, Yes }; // Requested: the chain's server has to add the article
    EAdded AddArticle(TADeliveryItem& Line, bool AskUser = true);
    void GoToUnknownLine();
    // Only asks for lines that are received.
    bool HasLine(const std::function<bool(const TADeliveryItem& Line)>& Holds) const;

    virtual bool MayImport(); // raises what must be mended first, and asks the user for decisions
    virtual void acNewArticleExecute() { AddArticle(CurrentLine()); }
    virtual void acDeleteExecute();
    virtual void acInfoExecute();

    TObjectView FView;

private:
    void SetUpGrid();
    void SetUpActions();
    void TakeTypedPrice();
    void LinkLine(bool ByName);
    void Link(TADeliveryItem& Line, int ArticleID);
    void acLinkExecute();
    void acQuickLinkExecute() { LinkLine(true); }
    void acEditArticleExecute();
    void acMenuExecute();
    void acChangeSalePricesAsModalExecute();
    void acChangeSalePricesForPrevDeliveriesExecute();
    void acImportExecute();
    void acCancelExecute() { acLeaveExecute(); }
    void acLeaveExecute();

    TADelivery& FDelivery;
    Currency FPriceBeforeEdit;
    int FLastArticleID = -1;
    bool FHasEnteredCodes = false;
};
