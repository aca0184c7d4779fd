#pragma once

#include "Src/shared-ui/lists/ListForm.h"

// The products of Pfizer's older card programme beside the articles that have their codes as barcodes.
class TOlderProductsForm : public TListForm {
    Q_OBJECT
    CONTROL(TGrid, dgrProducts,
            {
                {"PRODUCT_CODE", "Код - Pfizer", 14, Count("0 стоки|1 стока")},
                {"PRODUCT_DESCRIPTION", "Наименование - Pfizer", 40},
                {"AARTICLE_ID", "Код", 7},
                {"AARTICLE_CYR_NAME", "Наименование", 40},
                {"AARTICLE_NZOK_CODE", "НЗОК Код", 8},
            });
    ACTION(acRefreshProducts, "Об&новяване", "");
    ACTION(acShowDiscounts, "Спра&вка", "");
    ACTION(acSendReport, "О&тчет", "");

public:
    explicit TOlderProductsForm(QWidget* Owner = nullptr);

protected:
    int EditRecord(int ID) override;
    void DeleteRecord(int) override {}
    QString DeleteQuestion() const override { return {}; }

private:
    void acRefreshProductsExecute();
    void acShowDiscountsExecute();
    void acSendReportExecute();
};
