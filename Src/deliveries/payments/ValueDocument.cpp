#include "Src/deliveries/payments/ValueDocument.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/documents/DocumentNumbers.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/deliveries/payments/SupplierPayments.h"
#include "Src/shared-ui/choosing/DocumentNo.h"

TValueDocument::TValueDocument(EKind Kind, bool IsNZOK)
    : FDEL_TYPE_ID(IsNZOK ? 2 : 1), FUSER_ID(GetCurrentUserID()), IsCreditNote(Kind == EKind::CreditNote)
{
    FDOCUMENT_DATE = FINVOICE_DATE = FSTART_DATE = FEND_DATE = N18Date();
}

const TRecordTable& TValueDocument::Table() const
{
    static const QStringList Common{"ID",           "DEL_TYPE_ID", "DOCUMENT_NO", "DOCUMENT_DATE",
                                    "INVOICE_NO",   "NOTE",        "AMOUNT",      "DEL_PAYMENT_TYPE_ID",
                                    "INVOICE_DATE", "USER_ID"};
    static const TRecordTable CreditNotes{"SUPPLIER_INV_COR", Common, {"SUPPLIER_ID=PartyID"}};
    static const TRecordTable Compensations{
        "PRODUCER_COMPENSATION", Common, {"PRODUCER_ID=PartyID", "START_DATE", "END_DATE"}};
    return IsCreditNote ? CreditNotes : Compensations;
}

QString TValueDocument::Caption() const
{
    if (!IsCreditNote)
        return "Компенсация от производител";
    return IsNZOK() ? "Стойностно кредитно известие от доставчик - НЗОК"
                    : "Стойностно кредитно известие от доставчик";
}

int TValueDocument::FindStored() const
{
    return GetQueryValue("SELECT ID FROM " + Table().Name() +
                             " WHERE DEL_TYPE_ID = :TYPE AND DOCUMENT_NO = :NO",
                         {{"TYPE", DEL_TYPE_ID()}, {"NO", DOCUMENT_NO()}})
        .toInt();
}

bool TValueDocument::SelectDocumentNo()
{
    const auto Chosen = ::SelectDocumentNo({
        .Caption = Caption(),
        .Key = IsCreditNote ? "SupplierCorrectionSelect" : "ProducerCompensationSelect",
        .Sql = QString(R"(SELECT D.DOCUMENT_NO, D.DOCUMENT_DATE, P.NAME, D.INVOICE_NO, D.AMOUNT
                          FROM %1 D
                          LEFT JOIN %2 P ON P.ID = D.%2_ID
                          WHERE D.DEL_TYPE_ID = :TYPE
                          ORDER BY D.DOCUMENT_NO DESC)")
                   .arg(Table().Name(), IsCreditNote ? "SUPPLIER" : "PRODUCER"),
        .Params = {{"TYPE", DEL_TYPE_ID()}},
        .Columns = {{"DOCUMENT_NO", "Номер", 8},
                    {"DOCUMENT_DATE", "Дата", 11, "dd.mm.yyyy"},
                    {"NAME", IsCreditNote ? "Доставчик" : "Производител", 34},
                    {"INVOICE_NO", "Фактура", 12},
                    {"AMOUNT", "Стойност", 11, "0.00"}},
        .KeyField = "DOCUMENT_NO",
    });
    if (!Chosen)
        return false;
    SetDOCUMENT_NO(Chosen->No);
    Table().Load(*this, FindStored());
    return true;
}

void TValueDocument::Save()
{
    ChangeDatabase({lkIssueDocuments}, [this] {
        if (AMOUNT().IsZero()) {
            CheckHasNoPayments(ID(), IsCreditNote ? sdCreditNote : sdCompensation);
            return Table().Delete(ID());
        }
        if (IsNew() && FindStored()) // another workstation may have stored it meanwhile
            SetDOCUMENT_NO(NextNumber(Table().Name(), {{"DEL_TYPE_ID", DEL_TYPE_ID()}}));
        Table().Store(*this);
    });
}
