#include "Src/deliveries/payments/ValueDocumentDlg.h"

#include "Library/values/Rounding.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/deliveries/payments/SupplierField.h"
#include "Src/deliveries/payments/SupplierPayments.h"
#include "Src/deliveries/prices/DeliveryPrices.h"
#include "Src/deliveries/Printouts.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/reports/Reports.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"

namespace {

void LookUpProducers(TLookupField& Field)
{
    Field.Find = [](const QString& Typed) {
        const auto Producer = FindProducerByNumberOrName(Typed);
        return Producer && Producer->ID > 0 ? TLookupField::TFound({Producer->ID, Producer->Name})
                                            : std::nullopt;
    };
    Field.Pick = [](int Current) {
        const TPickedRow Row = ExecuteDocumentLookup({
            .Caption = "Изберете производител...",
            .Key = "Producer",
            .Sql = "SELECT ID, NAME FROM PRODUCER WHERE ID > 0 ORDER BY NAME",
            .Columns = {{"ID", "Номер", 8}, {"NAME", "Производител", 44}},
            .Current = Current,
        });
        return Row ? TLookupField::TFound({Row["ID"].toInt(), Row["NAME"].toString()}) : std::nullopt;
    };
}

} // namespace

TValueDocumentDlgForm::TValueDocumentDlgForm(TValueDocument& Document, QWidget* Owner)
    : TTVNForm(Document.Caption(), Owner),
      edParty(TakeControl("edParty", new TLookupField(Document.IsCreditNote ? "Изберете доставчик ..."
                                                                            : "Изберете производител ..."))),
      FDocument(Document)
{
    cbPaymentTypeID->SetKeyItems(FillKeyedListsFromQuery(SelectPaymentTypes, "ID", "NAME"));
    Edit(Document);
    TLayoutRows Rows{
        {"Номер:", edDocumentNo},
        {"Дата:", dtpDate},
        {Document.IsCreditNote ? "Доставчик :" : "Производител :", edParty},
        {"Фактура No:", edInvoiceNo},
        {"Фактура дата:", dtpInvoiceDate},
        {"Стойност:", edAmount},
        {"Тип плащане:", cbPaymentTypeID},
        {"Забележка:", memRemark},
        {acOk, acCancel},
    };
    if (Document.IsCreditNote) {
        dtpStartDate->hide();
        dtpEndDate->hide();
        LookUpSuppliers(*edParty, Document.IsNZOK());
    } else {
        Rows.insert(Rows.begin() + 3, {{"Период от :", dtpStartDate}, {"Период до :", dtpEndDate}});
        LookUpProducers(*edParty);
    }
    Lay(Rows);
    FormStore.StoredProps = sfpLeft | sfpTop;
    edDocumentNo->setEnabled(false);
    edInvoiceNo->setMaxLength(20);
    if (!Document.IsNew())
        edParty->Show(edParty->Find(QString::number(Document.PartyID())));
    edParty->setFocus();
    edParty->edCode->selectAll();
}

void TValueDocumentDlgForm::acOkExecute()
{
    FDocument.SetPartyID(
        edParty->Demand(FDocument.IsCreditNote ? "Не е въведен доставчик!" : "Не е избран производител!").No);
    FDocument.SetAMOUNT(RoundCurrencyTo2(rmHalfUp, FDocument.AMOUNT()));
    if ((FDocument.IsNew() && FDocument.AMOUNT().IsZero()) ||
        std::abs(FDocument.AMOUNT().ToDouble()) > LargestTypedAmount) {
        edAmount->setFocus(Qt::TabFocusReason);
        throw EError("Невалидна сума за плащане!");
    }
    if (FDocument.IsCreditNote && FDocument.AMOUNT() < 0 &&
        !ConfirmWithCare(
            Format("Кредитното известие намалява дълга към доставчика, а с отрицателна сума ще го "
                   "увеличи с %.2f лв.\r\nТова ли желаете?",
                   {-FDocument.AMOUNT()})))
        return edAmount->setFocus(Qt::TabFocusReason);
    FDocument.SetNOTE(FDocument.NOTE().left(200));
    FDocument.Save();
    CloseWith(mrOk);
}

void EnterValueDocument(TValueDocument::EKind Kind, bool IsNZOK)
{
    TValueDocument Document(Kind, IsNZOK);
    if (!Document.SelectDocumentNo() || TValueDocumentDlgForm(Document).ShowModal() != mrOk ||
        !Document.IsCreditNote || Document.AMOUNT().IsZero())
        return;
    TSupplierCreditNotePrintout Note;
    Note.DocumentDate = Document.DOCUMENT_DATE();
    Note.SupplierName = GetSupplierName(Document.PartyID());
    Note.InvoiceNo = Document.INVOICE_NO();
    Note.InvoiceDate = Document.INVOICE_DATE();
    Note.Note = Document.NOTE();
    Note.Amount = Document.AMOUNT();
    Note.PaymentType = Document.DEL_PAYMENT_TYPE_ID();
    PreviewReport("Стойностно кредитно известие", &Note);
}
