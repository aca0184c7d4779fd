#include "Src/nzok-reporting/documents/CorrectionInvoice.h"

#include "Src/core/CutoverDates.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/documents/DocumentNumbers.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/documents/InvoiceNumbers.h"
#include "Src/nzok-reporting/documents/CorrectionInvoiceForms.h"
#include "Src/nzok-reporting/documents/FundInvoice.h"
#include "Src/nzok-reporting/FundReporting.h"
#include "Src/reports/Reports.h"
#include "Src/shared-ui/choosing/DocumentNo.h"

static const TRecordTable& FundNotes()
{
    static const TRecordTable Table = [] {
        QStringList Columns{"ID",         "USER_ID",      "DOCUMENT_NO", "DOCUMENT_DATE", "RZOK_INVOICE_ID",
                            "INVOICE_NO", "INVOICE_DATE", "REMARK"};
        for (const char* Part : {"", "PART1_", "PART2_"})
            for (const char* Column : {"TYPE1_QUANTITY", "TYPE2_QUANTITY", "TYPE3_QUANTITY", "TYPE1_PRICE",
                                       "TYPE2_PRICE", "TYPE3_PRICE", "TOTAL_PRICE", "TOTAL_PRICE_VAT"})
                Columns << QString(Part) + Column;
        return TRecordTable("RZOK_COR_INVOICE", Columns);
    }();
    return Table;
}

TNZOKCorrectionInvoice::TNZOKCorrectionInvoice()
{
    SetUSER_ID(GetCurrentUserID());
    SetDOCUMENT_DATE(N18Now());
    SetINVOICE_DATE(N18Now());
}

TNZOKCorrectionInvoice::TCorrected FindCorrected(const QString& Column, qint64 Value)
{
    const QVariantList Row =
        GetQueryValue("SELECT FIRST 1 ID, INVOICE_NO, PERIOD_START, PERIOD_END FROM RZOK_INVOICE WHERE " +
                          Column + " = :VALUE AND IS_INVOICE = :IS_INVOICE ORDER BY ID DESC",
                      {{"VALUE", Value}, {"IS_INVOICE", ReportsWithInvoices()}})
            .toList();
    if (Row.value(0).isNull())
        return {};
    return {Row[0].toInt(), Row[1].toLongLong(), Row[2].toDate(), Row[3].toDate()};
}

TNZOKCorrectionInvoice::TCorrected TNZOKCorrectionInvoice::Corrected() const
{
    return FindCorrected("ID", RZOK_INVOICE_ID());
}

void TNZOKCorrectionInvoice::LoadByDocumentNo(int DocumentNo)
{
    const int Stored =
        GetQueryValue("SELECT ID FROM RZOK_COR_INVOICE WHERE DOCUMENT_NO = :NO", {{"NO", DocumentNo}})
            .toInt();
    if (Stored > 0) {
        FundNotes().Load(*this, Stored);
        SetModified(false);
        return;
    }
    SetDOCUMENT_NO(DocumentNo);
    SetINVOICE_NO(ReportsWithInvoices() ? PeekInvoiceNo() : GetMaxRZOKInvoiceNo() + 1);
}

bool TNZOKCorrectionInvoice::Save()
{
    const bool IsEmpty = TOTAL_PRICE() == Currency();
    if (IsNew() && IsEmpty)
        return true;
    if (IsNew() && ReportsWithInvoices() && !BeginInvoiceNumbering())
        return false;
    ChangeDatabase({lkSales}, [&] {
        if (IsEmpty)
            return FundNotes().Delete(ID());
        if (IsNew() &&
            QueryHasRows("SELECT 1 FROM RZOK_COR_INVOICE WHERE DOCUMENT_NO = :NO", {{"NO", DOCUMENT_NO()}}))
            SetDOCUMENT_NO(NextNumber("RZOK_COR_INVOICE")); // another workstation was quicker
        if (!ReportsWithInvoices()) {
            const QVariant Before =
                GetQueryValue("SELECT INVOICE_NO FROM RZOK_COR_INVOICE WHERE ID = :ID", {{"ID", ID()}});
            DrawFundDocumentNo(INVOICE_NO(), Before.toLongLong());
        } else if (IsNew())
            SetINVOICE_NO(DrawInvoiceNo());
        FundNotes().Store(*this);
    });
    return true;
}

void TNZOKCorrectionInvoice::Print()
{
    PreviewReport(ReportsWithInvoices() ? "Кредитно известие - НЗОК"
                  : Corrected().First < CutoverDate20140501
                      ? "Кредитно известие фин.отчет - НЗОК"
                      : "Кредитно известие фин.отчет - НЗОК след 01.05.2014",
                  this);
}

void EditFundNote()
{
    const auto Chosen = SelectDocumentNo({
        .Caption = "Кредитни / дебитни известия - НЗОК",
        .Key = "NZOKCorrectionInvoiceSelect",
        .Sql =
            R"(SELECT C.DOCUMENT_NO, C.DOCUMENT_DATE, C.INVOICE_NO, C.INVOICE_DATE, I.INVOICE_NO CORRECTED_NO,
                      C.TOTAL_PRICE
               FROM RZOK_COR_INVOICE C
               LEFT JOIN RZOK_INVOICE I ON I.ID = C.RZOK_INVOICE_ID
               ORDER BY C.DOCUMENT_NO DESC)",
        .Columns = {{"DOCUMENT_NO", "Номер", 8},
                    {"DOCUMENT_DATE", "Дата", 11, "dd.mm.yyyy"},
                    {"INVOICE_NO", "Известие|Номер", 12},
                    {"INVOICE_DATE", "Известие|Дата", 11, "dd.mm.yyyy"},
                    {"CORRECTED_NO", "Към документ", 12},
                    {"TOTAL_PRICE", "Стойност", 12, "0.00"}},
        .KeyField = "DOCUMENT_NO",
    });
    if (!Chosen)
        return;
    TakeOverElectronicInvoices();
    TNZOKCorrectionInvoice Note;
    Note.LoadByDocumentNo(Chosen->No);
    const qint64 Shown = Note.INVOICE_NO();
    if (TNZOKCorrectionInvoiceParamsDlgForm(Note).ShowModal() != mrOk)
        return;
    if (!Note.IsNew() && Note.IsModified())
        Note.Save(); // stores the header even if the amounts are not changed
    if (!EditNoteAmounts(Note) || !Note.Save() || Note.TOTAL_PRICE() == Currency())
        return;
    if (ReportsWithInvoices() && Note.INVOICE_NO() != Shown)
        ShowWarning(QString("Въведеният номер на фактура вече е зает.\r\nЗададен е номер: %1.")
                        .arg(Note.INVOICE_NO(), 10, 10, QChar('0')));
    Note.Print();
}
