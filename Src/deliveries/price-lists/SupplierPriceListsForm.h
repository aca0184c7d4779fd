#pragma once

#include "Library/Controls/ValueControls.h"
#include "Platform/db/Query.h"
#include "Src/shared-ui/lists/GridForm.h"

// The price list of one supplier beside the pharmacy's articles: it is imported here, and its codes linked.
class TSupplierPriceListsForm : public TGridForm {
    Q_OBJECT
    CONTROL(TDVCombo, cbSupplier);
    CONTROL(QLabel, lblLastActualizationTime);
    CONTROL(TGrid, dgrSuppliersData,
            {
                {"SUPPLIER_CODE", "Доставчик|Код", 8},
                {"NAME", "Доставчик|Наименование", 28, Count("0 стоки|1 стока")},
                {"NZOK_CODE", "Доставчик|НЗОК код", 7},
                {"PHARMACY_CODE", "Аптека|Код", 6},
                {"PHARMACY_NAME", "Аптека|Наименование", 28},
                {"PHARMACY_NZOK_CODE", "Аптека|НЗОК Код", 7},
                {"PRICE_WITH_DISCOUNT", "Свободна продажба|Цена", 7, "0.00"},
                {"DISCOUNT", "Свободна продажба|Отстъпка", 9, "0.00"},
                {"PRICE", "Свободна продажба|Цена без отстъпка", 9, "0.00"},
                {"NZOK_PRICE_WITH_DISCOUNT", "НЗОК|Цена", 7, "0.00"},
                {"NZOK_DISCOUNT", "НЗОК|Отстъпка", 9, "0.00"},
                {"NZOK_PRICE", "НЗОК|Цена без отстъпка", 9, "0.00"},
                {"PRODUCER_NAME", "Производител", 20},
            });
    ACTION(acRefreshPriceList, "&Опресни F3", "F3");
    ACTION(acEditPriceListFormat, "&Формат F7", "F7");
    ACTION(acAddNewArticle, "Нова Стока F5", "F5");
    ACTION(acArticleCode, "Код на съотв. F6", "F6");
    ACTION(acSpecialArticleCode, "...", "Shift+F6");
    ACTION(acAutoLinkByNZOKCodes, "Ав&т. кодове", "");
    ACTION(acClose, "Затвори", "Esc");

public:
    explicit TSupplierPriceListsForm(QWidget* Owner = nullptr);
    ~TSupplierPriceListsForm() override { dgrSuppliersData->SetDataSet(nullptr); }

protected:
    void OpenRow() override { acArticleCode->Execute(); }

private:
    int SupplierID() const { return cbSupplier->KeyValue(); }
    void ShowSupplier();
    QString ChooseFile() const;
    void Link(int ArticleID);
    void acRefreshPriceListExecute();
    void acEditPriceListFormatExecute();
    void acAddNewArticleExecute();
    void acArticleCodeExecute();
    void acSpecialArticleCodeExecute();
    void acAutoLinkByNZOKCodesExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    std::unique_ptr<TQuery> FList;
    bool FIsChainWarehouse = false;
};
