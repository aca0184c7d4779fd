#pragma once

#include "Platform/db/Query.h"
#include "Platform/db/Routines.h"
#include "Platform/grid/Grid.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/sale/payments/SalePaymentParamsForm.h"

// A kind of document that customers pay later.
struct TPaidDocuments {
    QString Caption;
    QString Sql;   // selects their rows by :START_DATE, :END_DATE and :CUSTOMER_ID
    QString Table; // payments are in <Table>_PAYMENT, by <Table>_ID
    TLock Lock;
    bool CanBeCredited = false; // the rows have COR_SUM, and money may be paid back
};

// One customer's documents with what is paid and open, and the payments of the current one. A payment is
// stored, or deleted, at once.
class TPaymentsForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TGrid, dgrDocuments,
            {
                {"DOCUMENT_NO", "Документ No", 12},
                {"INVOICE_NO", "Фактура No", 12, "0000000000"},
                {"DOCUMENT_DATE", "Дата", 11, "dd.mm.yyyy"},
                {"PAYMENT_DATE", "Падеж", 11},
                {"PAID", "Платено", 11, "0.00", Sum()},
                {"NOT_PAID", "Неплатено", 11, "0.00", Sum()},
            });
    CONTROL(TGrid, dgrPayments,
            {{"PAYMENT_DATE", "Плащания|Дата", 12}, {"AMOUNT", "Плащания|Сума", 12, "0.00"}});
    CONTROL(TDVObjectDateTimePicker, dtpPaymentDate);
    CONTROL(TDVEdit, edAmount, etFloat, "0.00");
    ACTION(acPay, "&Плащане F5", "F5");
    ACTION(acDelete, "&Изтрий F8", "F8");
    ACTION(acClose, "&Затвори", "Esc");

public:
    TPaymentsForm(TPaidDocuments Kind, const TPayer& Payer, QWidget* Owner = nullptr);

private:
    Currency NotPaid() const;
    void ShowPayments();
    void Reopen();

    void acPayExecute();
    void acDeleteExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const TPaidDocuments FKind;
    const TParams FPayer;
    const std::unique_ptr<TQuery> FDocuments, FPayments;
    std::optional<std::pair<int, Currency>> FOffered; // the current document and what it leaves open
    bool FIsReopening = false;
};
