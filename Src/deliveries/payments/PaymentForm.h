#pragma once

#include "Library/Controls/ValueControls.h"
#include "Platform/data/MemTable.h"
#include "Platform/db/Query.h"
#include "Src/deliveries/payments/PaymentParamsForm.h"
#include "Src/shared-ui/lists/GridForm.h"

// The documents of one supplier with what is paid of them, and the payments of the current one.
class TPaymentForm : public TGridForm {
    Q_OBJECT
    CONTROL(QLabel, lblSupplier);
    CONTROL(TGrid, dgrDocuments,
            {
                {"DOCUMENT_NO", "Документ No", 9},
                {"INVOICE_NO", "Фактура No", 11},
                {"N_DELIVERY_TYPE", "Тип склад", 14},
                {"DOCUMENT_DATE", "Дата", 10, "dd.mm.yyyy"},
                {"PAYMENT_DATE", "Падеж", 10, "dd.mm.yyyy"},
                {"DEL_PAYMENT_TYPE_ID", "Начин на плащ.", 11, FooterText("Общо сума:")},
                {"PAID", "Платено", 10, "0.00", Sum("#####0.00")},
                {"NOT_PAID", "Неплатено", 10, "0.00", Sum("#####0.00")},
                {"REMARK", "Забележка", 14},
                {"DOCUMENT_TYPE_NAME", "Тип док.", 16},
                {"ORIG_INVOICE_NO", "Към фактура No.", 11},
                {"ORIG_DOCUMENT_NO", "Към доставка No.", 9},
            });
    CONTROL(TGrid, dgrPayments,
            {
                {"PAYMENT_DATE", "Плащания|Дата", 11, "dd.mm.yyyy"},
                {"AMOUNT", "Плащания|Сума", 11, "0.00"},
                {"PAYMENT_TYPE_ID", "Плащания|Начин на плащ.", 18, Editable()},
            });
    CONTROL(TDVObjectDateTimePicker, dtpPayDate);
    CONTROL(TDVEdit, edPayAmount, etFloat, "0.00");
    CONTROL(TDVCombo, cbPaymentTypeID);
    ACTION(acPay, "&Плащане F5", "F5");
    ACTION(acChangePaymentType, "Начин на плащ. F6", "F6");
    ACTION(acDelete, "&Изтрий F8", "F8");
    ACTION(acClose, "&Затвори", "Esc");

public:
    TPaymentForm(const TPayment& Payment, bool IsConsignment, QWidget* Owner = nullptr);

protected:
    void DatabaseChanged() override;
    bool CloseQuery(int& Result) override;

private:
    void ShowDocument();
    void Reread();
    bool MayChangePaymentType() const;
    QVariant OwedNow();
    void acPayExecute();
    void acChangePaymentTypeExecute();
    void acDeleteExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const int FSupplierID;
    const std::unique_ptr<TQuery> FDocuments;
    TMemTable FPayments;
};
