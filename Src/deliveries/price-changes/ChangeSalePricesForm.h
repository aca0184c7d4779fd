#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/ValueControls.h"
#include "Platform/db/Query.h"
#include "Src/deliveries/price-changes/SalePriceCorrection.h"
#include "Src/nomenclatures/articles/ArticleMeasures.h"
#include "Src/shared-ui/lists/GridForm.h"
#include "Src/WS/chain/availability/AvailabilityCheck.h"

// What is left of one article, lot by lot. A changed sale price
// is valid at once, and becomes a line in the window's protocol.
class TChangeSalePricesForm : public TGridForm {
    Q_OBJECT
    CONTROL(TDVEdit, edArticle, etString);
    CONTROL(QLabel, lblArticleName);
    CONTROL(TDVCombo, cbDeliveryType);
    CONTROL(TDVCheck, cbOnlyAvailable, "Само налични стоки");
    CONTROL(TGrid, dgrDeliveries,
            {
                {"DOCUMENT_NO", "Номер", 6},
                {"PARCEL_NO", "Партида", 9},
                {"SUPPLIER_NAME", "Доставчик", 22},
                {"DEL_TYPE_ID", "Тип", 11, PickList({{1, "Свободна"}, {2, "НЗОК"}, {3, "Консигнация"}})},
                {"CERTIFICATE_NO", "Сертификат", 10},
                {"EXPIRY_DATE", "Срок на годност", 10, "dd.mm.yyyy"},
                {"QUANTITY_LEFT", "Количество", 10},
                {"QNT_LEFT_VISUAL", "Кол. (оп)", 8, Sorted(false), Filtered(false)},
                {"BUY_PRICE", "Покупна цена", 8, "0.00"},
                {"SALE_PRICE", "Продажна цена", 9, "0.00"},
                {"DEL_DATE", "Дата на доставка", 10, "dd.mm.yyyy"},
            });
    ACTION(acSelectArticle, "Избор (F1)", "F1");
    ACTION(acCheckAvailability, "Наличност във веригата", "");
    ACTION(acEdit, "Редактирай F6", "F6");
    ACTION(acChangeAll, "Промени &всички", "");
    ACTION(acRemark, "За&бележка", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    // The lots of a delivery that is being edited are left alone.
    explicit TChangeSalePricesForm(int EditedDeliveryID = -1, QWidget* Owner = nullptr);

    // Proposes the price for all lots of the article as soon as the window shows.
    void StartWith(int ArticleID, Currency SalePrice, int DeliveryTypeID);

protected:
    void DoAfterShow() override;
    void DatabaseChanged() override { FLots->Refresh(); }
    void OpenRow() override { acEdit->Execute(); }
    bool OpenScanned(const QString& Code) override;

private:
    void ShowArticle(int ID);
    void RefreshLots();
    bool IsLotOfEditedDelivery(int Row); // tells the user when it is one
    void acSelectArticleExecute();
    void acCheckAvailabilityExecute() { FAvailability.Toggle(); }
    void acEditExecute();
    void acChangeAllExecute();
    void acRemarkExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const int FEditedDeliveryID;
    const std::unique_ptr<TQuery> FLots;
    int FArticleID = 0;
    TArticleMeasures FMeasures;
    Currency FStartSalePrice;
    bool FStartsAtOnce = false;
    TSalePriceCorrection FCorrection;
    TAvailabilityCheck FAvailability{
        *acCheckAvailability, [this] {
            return FArticleID > 0 ? TAskedArticle{FArticleID, lblArticleName->text()} : TAskedArticle();
        }};
};
