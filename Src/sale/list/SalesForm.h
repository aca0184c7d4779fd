#pragma once

#include "Src/counter/closing/KeysAhead.h"
#include "Src/sale/list/SaleListForm.h"

// The free sales of a period, of all kinds: the place from which the counter begins the next one.
class TSalesForm : public TSaleListForm {
    Q_OBJECT
    CONTROL(QComboBox, cbxPrescriptionType);
    CONTROL(TGrid, dgrSales,
            {
                {"SALE_DOCUMENT_NO", "Номер на продажба", 9, FooterText("Общо :")},
                {"SALE_DATE", "Дата/Час", 15, "dd.mm.yyyy hh:nn", Count("0 продажби|1 продажба")},
                {"CUSTOMER_NAME", "Име на клиента", 22},
                {"SALE_DISCOUNT", "Отстъпка", 8, R"(0.## "%")", Hidden()},
                {"SALE_TOTAL_DISCOUNTED", "Сума", 9, "0.00"},
                {"SALE_PAYMENT_TYPE_NAME", "Плащане", 12},
                {"IS_TICKET_PRINTED", "Фиск. бон", 6, CheckBox()},
                {"SALE_INVOICE_NO", "Фактура No.", 11, "0000000000"},
                {"SALE_USER_NAME", "Дилър", 16},
                {"NAME", "Име на лекаря", 22},
                {"FREE_PRESCRIPTION_NO", "Номер на норм. рецепта", 11},
                {"VET_PRESCRIPTION_NO", "Номер на рецепта - ветеран", 14},
                {"SALE_DOC_NO", "Номер на рецепта опиати", 13},
                {"PRESCRIPTION_DATE", "Дата на рецептата", 10},
                {"CUSTOMER_BARCODE", "Номер на кл. карта", 14},
                {"NRN_PRESCRIPTION", "НРН предп.", 13},
                {"NRN_DISPENSATION", "НРН отп.", 13},
            });

public:
    ACTION(acAddDrugSale, "Рец. &опиати F4", "F4");
    ACTION(acAddVetSale, "Рец. ветеран F12", "F12");
    ACTION(acLastSaleTotal, "Тек. с&ума F9", ""); // the key is the main window's
    ACTION(acPartnerOrder, "Заявки", "");
    ACTION(acEditSaleDealer, "Редактиране на дилър на продажба", "Ctrl+Alt+E");
    ACTION(acChangeSaleDrugNo, "Редактиране номерата на рецептите", "Ctrl+Shift+F12");
    ACTION(acCombineSales, "Обедини продажби на клиент във фактура", "");
    ACTION(acRegisterLoyaltySale, "Регистрирай по програма \"Лоялност\"", "");

    explicit TSalesForm(QWidget* Owner = nullptr);

protected:
    QString Select(const QString& Conditions) const override;
    void PaintRow(TGridCell& Cell) const override;
    bool PrintReceiptOfRow() override;
    bool VoidRow() override;
    void PrintRows() override;
    void DoAfterShow() override;
    void acAddExecute() override;
    void acEditExecute() override;
    void acDeleteExecute() override;
    void SellScanned(TKeyPresses Scan) override;

private:
    void SetUpActions();
    bool IsDrugSale() const { return !Row("DRUG_TYPE_ID").IsNull(); }
    bool HasLoyaltyEvent() const { return !Row("LOYALTY_EVENT_ID").IsNull(); }
    bool WarnIfReadOnly() const;
    void LookForInterruptedSale();

    void acAddDrugSaleExecute();
    void acAddVetSaleExecute();
    void acLastSaleTotalExecute();
    void acPartnerOrderExecute();
    void acEditSaleDealerExecute();
    void acChangeSaleDrugNoExecute();
    void acCombineSalesExecute();
    void acRegisterLoyaltySaleExecute();

    bool FIsResumingPutAside = false;
};
