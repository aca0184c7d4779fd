#pragma once

#include "Src/counter/closing/KeysAhead.h"
#include "Src/sale/list/SaleListForm.h"

// The fund's prescriptions of a period: the place from which the counter begins the next one.
class TSalesNZOKForm : public TSaleListForm {
    Q_OBJECT
    CONTROL(QComboBox, cbxPrescriptions);
    CONTROL(TGrid, dgrSales,
            {
                {"PRESCRIPTION_NO", "Рецепта|Номер", 7, FooterText("Общо :")},
                {"SALE_DATE", "Рецепта|Изпълнена", 15, "dd.mm.yyyy hh:nn", Count("0 рецепти|1 рецепта")},
                {"CUSTOMER_NAME", "Пациент", 24},
                {"SALE_TOTAL_DISCOUNTED", "Сума|Пациент", 9, "0.00"},
                {"REIMBURSATION_TOTAL", "Сума|НЗОК", 9, "0.00"},
                {"IS_TICKET_PRINTED", "Фиск. бон", 6, CheckBox()},
                {"PRESCRIPTION_TYPE_NAME", "Тип", 18},
                {"PART_NAME", "Част", 5, Aligned(Qt::AlignCenter)},
                {"PRESCRIPTION_DATE", "Rp. дата", 10},
                {"DOCTOR_NAME", "Лекар", 22},
                {"SALE_PAYMENT_TYPE_NAME", "Плащане", 12},
                {"SALE_INVOICE_NO", "Фактура No.", 11, "0000000000"},
                {"SALE_USER_NAME", "Дилър", 16},
                {"IS_CHECKED", "Проверена", 10, CheckBox()},
                {"NRN_PRESCRIPTION", "НРН предп.", 13},
                {"NRN_DISPENSATION", "НРН отп.", 13},
                {"SALE_DOCUMENT_NO", "Номер на продажба", 9, Hidden()},
            });

public:
    ACTION(acAddNextPart, "Следваща част F4", "F4");
    ACTION(acAddFromNHIS, "Е-рецепта F7", "F7");
    ACTION(acAddFromHub, "Рецепта с баркод", "Shift+F7");
    ACTION(acCalculator, "Калкулатор", "Ctrl+K");
    ACTION(acPriceCalculator, "Калкулатор 2", "Ctrl+Shift+K");
    ACTION(acPrintBlank, "Бланка F12", "F12");
    ACTION(acFreePrescriptionCount, "Бр. безплатни рецепти.", "");
    ACTION(acLots, "Партиди", "");
    ACTION(acShowLogs, "Дневници", "Ctrl+L");
    ACTION(acChangePrescriptionNo, "Редактиране номерата на рецептите", "Ctrl+Shift+F12");

    explicit TSalesNZOKForm(QWidget* Owner = nullptr);

protected:
    QString Select(const QString& Conditions) const override;
    void PaintRow(TGridCell& Cell) const override;
    Currency FundShare() const override { return Row("REIMBURSATION_TOTAL").AsCurrency(); }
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

    void acAddNextPartExecute();
    void acAddFromNHISExecute();
    void acAddFromHubExecute();
    void acShowLogsExecute();
    void acCalculatorExecute();
    void acPriceCalculatorExecute();
    void acPrintBlankExecute();
    void acFreePrescriptionCountExecute();
    void acLotsExecute();
    void acChangePrescriptionNoExecute();
};
