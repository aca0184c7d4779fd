#include "Src/sale/payments/PaymentsForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/shared-ui/forms/ComingBack.h"
#include "Src/shared-ui/forms/Today.h"

#include <QScopedValueRollback>

TPaymentsForm::TPaymentsForm(TPaidDocuments Kind, const TPayer& Payer, QWidget* Owner)
    : TTVNForm(Kind.Caption, Owner),
      FKind(std::move(Kind)),
      FPayer{{"START_DATE", Payer.StartDate}, {"END_DATE", Payer.EndDate}, {"CUSTOMER_ID", Payer.CustomerID}},
      FDocuments(OpenQuery(FKind.Sql, FPayer)),
      FPayments(CreateQuery(QString(R"(SELECT ID, PAYMENT_DATE, AMOUNT
                                       FROM %1_PAYMENT
                                       WHERE %1_ID = :ID
                                       ORDER BY PAYMENT_DATE)")
                                .arg(FKind.Table)))
{
    if (FKind.CanBeCredited)
        dgrDocuments->AddColumn({"COR_SUM", "Сума кор.", 11, "0.00", Sum()});
    FDocuments->KeyFields = FPayments->KeyFields = "ID";
    dgrDocuments->SetDataSet(FDocuments.get());
    dgrPayments->SetDataSet(FPayments.get());
    for (TGrid* Grid : {dgrDocuments, dgrPayments}) {
        Grid->setTabKeyNavigation(false);
        Grid->setContextMenuPolicy(Qt::ActionsContextMenu);
    }
    dgrDocuments->addAction(acPay);
    dgrPayments->addAction(acDelete);
    FormStore.Keep({dgrDocuments, dgrPayments});
    ShowToday({dtpPaymentDate});
    edAmount->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);

    acPay->OnUpdate = [this] {
        acPay->setEnabled(!FDocuments->IsEmpty() && (FKind.CanBeCredited || NotPaid() > 0));
    };
    acDelete->OnUpdate = [this] { acDelete->setEnabled(!FPayments->IsEmpty()); };
    connect(FDocuments.get(), &TDataSet::Scrolled, this, [this] {
        if (!FIsReopening)
            Guarded([this] { ShowPayments(); });
    });
    OnComingBack(*this, [this] { Reopen(); }); // a sale or a credit note may have been entered meanwhile
    ShowPayments();

    Lay({{Format("%s, от %s до %s", {Payer.Name, FormatDateTime("dd.mm.yyyy", Payer.StartDate),
                                     FormatDateTime("dd.mm.yyyy", Payer.EndDate)})},
         {dgrDocuments},
         {dgrPayments},
         {"Сума:", edAmount, "Дата:", dtpPaymentDate},
         {acPay, acDelete, acClose}});
    IgnoreSecondClick(*acPay);
}

Currency TPaymentsForm::NotPaid() const
{
    return FDocuments->IsEmpty() ? 0 : FDocuments->Field("NOT_PAID").AsCurrency();
}

// Offers the sum that a document leaves open, but only once:
// from then on the field is the user's, who may be typing.
void TPaymentsForm::ShowPayments()
{
    const int ID = FDocuments->IsEmpty() ? -1 : FDocuments->Field("ID").AsInteger();
    FPayments->Close();
    FPayments->SetParam("ID", ID);
    FPayments->Open();
    if (const std::pair Offer(ID, NotPaid()); std::exchange(FOffered, Offer) != Offer)
        edAmount->SetValue(NotPaid().ToDouble());
}

// Opens the lists anew. On its way back to the current document the list passes others, which are not shown.
void TPaymentsForm::Reopen()
{
    {
        const QScopedValueRollback Reopening(FIsReopening, true);
        FDocuments->Refresh();
    }
    ShowPayments();
}

void TPaymentsForm::acPayExecute()
{
    const Currency Amount = ToCents(Currency(std::clamp(edAmount->Value().toDouble(), -1e12, 1e12)));
    const int DocumentID = FDocuments->Field("ID").AsInteger();
    const auto IsAcceptable = [&](TDataSet& Document) {
        if (Amount > 0)
            return Amount <= Document["NOT_PAID"].AsCurrency();
        return FKind.CanBeCredited && Amount < 0 && -Amount <= Document["PAID"].AsCurrency();
    };
    if (IsAcceptable(*FDocuments) && dtpPaymentDate->date() < FDocuments->Field("DOCUMENT_DATE").AsDate()) {
        ShowError("Посочената дата на плащане е по-ранна от датата на фактурата.");
        return dtpPaymentDate->setFocus();
    }

    bool IsStored = false;
    ChangeDatabase({FKind.Lock}, [&] {
        // Checks the sum again: another workstation may have taken the money since the list was read.
        const auto Now = OpenQuery("SELECT NOT_PAID, PAID FROM (" + FKind.Sql + ") WHERE ID = :ID",
                                   FPayer + TParams{{"ID", DocumentID}});
        IsStored = !Now->IsEmpty() && IsAcceptable(*Now);
        if (IsStored)
            ExecSQL(QString(R"(INSERT INTO %1_PAYMENT (ID, %1_ID, PAYMENT_DATE, AMOUNT)
                               VALUES (NEXT VALUE FOR %1_PAYMENT_ID, :ID, :PAYMENT_DATE, :AMOUNT))")
                        .arg(FKind.Table),
                    {{"ID", DocumentID}, {"PAYMENT_DATE", dtpPaymentDate->date()}, {"AMOUNT", Amount}});
    });
    Reopen();
    if (IsStored)
        return;
    ShowError("Невалидна сума за плащане!");
    edAmount->SetValue(NotPaid().ToDouble());
    edAmount->setFocus();
    edAmount->selectAll();
}

void TPaymentsForm::acDeleteExecute()
{
    if (!ConfirmWithCare(Format("Сигурни ли сте, че желаете да изтриете плащането от %s за %.2f лв.?",
                                {FormatDateTime("dd.mm.yyyy", FPayments->Field("PAYMENT_DATE").AsDateTime()),
                                 FPayments->Field("AMOUNT").AsCurrency()})))
        return;
    ChangeDatabase({FKind.Lock}, [this] {
        ExecSQL(QString("DELETE FROM %1_PAYMENT WHERE ID = :ID").arg(FKind.Table),
                {{"ID", FPayments->Field("ID").Value()}});
    });
    Reopen();
}
