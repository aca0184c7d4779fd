#include "Src/nzok-reporting/documents/FundInvoice.h"

#include "Src/core/CutoverDates.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/documents/InvoiceNumbers.h"
#include "Src/nzok-reporting/documents/FundInvoiceContext.h"
#include "Src/nzok-reporting/notices/Notices.h"
#include "Src/reports/Reports.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

TFundInvoice StoredFor(QDate First, QDate Last)
{
    const QVariantList Row = GetQueryValue(R"(
        SELECT FIRST 1 ID, INVOICE_NO, INVOICE_DATE
        FROM RZOK_INVOICE
        WHERE PERIOD_START = :FIRST_DAY AND PERIOD_END = :LAST_DAY AND IS_INVOICE = :IS_INVOICE
          AND (IS_INVOICE = 'T'
               OR NOT EXISTS (SELECT 1 FROM NHIF_REPORT_MN_DATA
                              WHERE E_INV_NUMBER = INVOICE_NO AND NOM_BUDGET_PAR_ROW_CODE = :OF_FOREIGNERS))
        ORDER BY ID DESC)",
                                           {{"FIRST_DAY", First},
                                            {"LAST_DAY", Last},
                                            {"IS_INVOICE", ReportsWithInvoices()},
                                            {"OF_FOREIGNERS", BudgetRowOfForeigners}})
                                 .toList();
    return Row.value(0).isNull() ? TFundInvoice()
                                 : TFundInvoice{Row[0].toInt(), Row[1].toLongLong(), Row[2].toDate()};
}

void Insert(TFundInvoice& Invoice, QDate First, QDate Last)
{
    if (Invoice.NoticeID == 0 && GeneralOptions->FundContractNo().trimmed().isEmpty())
        throw EError(
            "Няма данни за договора на аптеката с РЗОК, а без тях фактурата или отчетът е невалиден.\r\n"
            "Въведете ги в „Общи настройки“, при данните за НЗОК.");
    SetUntilRollback(Invoice.ID, NextID("RZOK_INVOICE_ID"));
    ExecSQL(
        R"(INSERT INTO RZOK_INVOICE (ID, INVOICE_NO, INVOICE_DATE, CONTRACT_NO, CONTRACT_DATE, PERIOD_START,
                                     PERIOD_END, IS_INVOICE, RZOK_ID, IS_TAXED)
           SELECT :ID, :NO, :DAY, COALESCE(N.CONTRACT_NO, COMPANY_CONTRACT_NO),
                  COALESCE(CAST(N.CONTRACT_DATE AS DATE), COMPANY_CONTRACT_DATE), :FIRST_DAY, :LAST_DAY,
                  :IS_INVOICE, RZOK.ID, :IS_TAXED
           FROM RZOK
           LEFT JOIN NHIF_REPORT_MN_DATA N ON N.ID = :NOTICE
           WHERE RZOK.ID = :OFFICE)",
        {{"ID", Invoice.ID},
         {"NO", Invoice.No},
         {"DAY", Invoice.Date},
         {"FIRST_DAY", First},
         {"LAST_DAY", Last},
         {"IS_INVOICE", ReportsWithInvoices()},
         {"IS_TAXED", GeneralOptions->IS_TAX_REGISTERED()},
         {"NOTICE", Invoice.NoticeID},
         {"OFFICE", DemandFundOffice()}});
}

// The electronic invoice for the period's report. Corrections
// of it and invoices for foreign patients don't count.
TFundInvoice ElectronicFor(QDate First, QDate Last)
{
    const QVariantList Row = GetQueryValue(R"(
        SELECT FIRST 1 E_INV_NUMBER, E_INV_DATE, ID
        FROM NHIF_REPORT_MN_DATA
        WHERE CAST(DATE_FROM AS DATE) = :FIRST_DAY AND CAST(DATE_TO AS DATE) = :LAST_DAY AND E_INV_NUMBER > 0
          AND NOM_BUDGET_PAR_ROW_CODE = :BUDGET_ROW AND MONTHNOTIF_FILE_TYPE_ID = :TYPE
        ORDER BY ID DESC)",
                                           {{"FIRST_DAY", First},
                                            {"LAST_DAY", Last},
                                            {"BUDGET_ROW", BudgetRowOfInsured},
                                            {"TYPE", ReportNotice}})
                                 .toList();
    return Row.value(0).isNull() ? TFundInvoice()
                                 : TFundInvoice{-1, Row[0].toLongLong(), Row[1].toDate(), Row[2].toInt()};
}

// Refuses to renumber an electronic invoice: the number stands in its file, too.
void RefuseElectronic(qint64 No)
{
    if (QueryHasRows("SELECT 1 FROM NHIF_REPORT_MN_DATA WHERE E_INV_NUMBER = :NO", {{"NO", No}}))
        throw EError("Отчетът е издаден като електронна фактура. Номерът и датата му се променят от "
                     "„НЗОК > Е - отчет към НЗОК“.");
}

void Reissue(const TFundInvoice& Stored, const TFundInvoice& Invoice)
{
    if (Stored.No == Invoice.No && Stored.Date == Invoice.Date)
        return;
    RefuseElectronic(Stored.No);
    DrawFundDocumentNo(Invoice.No, Stored.No);
    ExecSQL("UPDATE RZOK_INVOICE SET INVOICE_NO = :NO, INVOICE_DATE = :DAY WHERE ID = :ID",
            {{"NO", Invoice.No}, {"DAY", Invoice.Date}, {"ID", Stored.ID}});
}

} // namespace

bool ReportsWithInvoices()
{
    return GeneralOptions->NZOK_REPORT_TYPE() == 0;
}

int DemandFundOffice()
{
    bool IsNumber = false;
    const int Office = GeneralOptions->PHARMACY_NO().left(2).toInt(&IsNumber);
    if (!IsNumber)
        throw EError(
            "Номерът на аптеката е невалиден!\r\nИзползвайте \"Общи настройки\" за да въведете правилен "
            "номер на аптеката.");
    if (!QueryHasRows("SELECT 1 FROM RZOK WHERE ID = :ID", {{"ID", Office}}))
        throw EError(
            "Номерът на аптеката е невалиден!\r\nПървите 2 цифри от номера на вашата аптека определят към "
            "кой РЗОК предавате фактурите/отчетите си.\r\nВъведеният номер на аптека определя "
            "несъществуващ РЗОК.");
    return Office;
}

TFundInvoice FindFundInvoice(QDate First, QDate Last)
{
    TFundInvoice Invoice = StoredFor(First, Last);
    if (Invoice.IsStored())
        return Invoice;
    if (!ReportsWithInvoices() && (Invoice = ElectronicFor(First, Last)).No > 0) {
        ChangeDatabase({lkSales}, [&] {
            if (!StoredFor(First, Last).IsStored())
                Insert(Invoice, First, Last);
        });
        return StoredFor(First, Last);
    }
    return {-1, ReportsWithInvoices() ? PeekInvoiceNo() : GetMaxRZOKInvoiceNo() + 1, N18Date()};
}

EPatients PatientsOf(qint64 ReportNo)
{
    const int BudgetRow =
        GetQueryValue("SELECT NOM_BUDGET_PAR_ROW_CODE FROM NHIF_REPORT_MN_DATA WHERE E_INV_NUMBER = :NO",
                      {{"NO", ReportNo}})
            .toInt();
    return BudgetRow == BudgetRowOfInsured      ? EPatients::WithEGN
           : BudgetRow == BudgetRowOfForeigners ? EPatients::Foreign
                                                : EPatients::All;
}

void TakeOverElectronicInvoices()
{
    if (ReportsWithInvoices())
        return;
    const auto Periods = OpenQuery(R"(SELECT DISTINCT CAST(DATE_FROM AS DATE), CAST(DATE_TO AS DATE)
                                      FROM NHIF_REPORT_MN_DATA
                                      WHERE E_INV_NUMBER > 0)");
    for (; !Periods->IsEof(); Periods->Next())
        FindFundInvoice(Periods->Field(0).AsDate(), Periods->Field(1).AsDate());
    const auto OfForeigners = OpenQuery(R"(
        SELECT N.E_INV_NUMBER, N.E_INV_DATE, N.ID, CAST(N.DATE_FROM AS DATE), CAST(N.DATE_TO AS DATE)
        FROM NHIF_REPORT_MN_DATA N
        WHERE N.E_INV_NUMBER > 0 AND N.NOM_BUDGET_PAR_ROW_CODE = :BUDGET_ROW AND N.MONTHNOTIF_FILE_TYPE_ID = :TYPE
          AND NOT EXISTS (SELECT 1 FROM RZOK_INVOICE WHERE INVOICE_NO = N.E_INV_NUMBER AND IS_INVOICE = 'F'))",
                                        {{"BUDGET_ROW", BudgetRowOfForeigners}, {"TYPE", ReportNotice}});
    for (; !OfForeigners->IsEof(); OfForeigners->Next()) {
        TFundInvoice Invoice{-1, OfForeigners->Field(0).AsInt64(), OfForeigners->Field(1).AsDate(),
                             OfForeigners->Field(2).AsInteger()};
        ChangeDatabase({lkSales}, [&] {
            Insert(Invoice, OfForeigners->Field(3).AsDate(), OfForeigners->Field(4).AsDate());
        });
    }
}

bool IssueFundInvoice(TFundInvoice& Invoice, QDate First, QDate Last)
{
    if (!Invoice.IsStored() && ReportsWithInvoices() && !BeginInvoiceNumbering())
        return false;
    ChangeDatabase({lkSales}, [&] {
        const TFundInvoice Stored = StoredFor(First, Last);
        if (Stored.ID != Invoice.ID)
            throw EError("Документът за периода е променен на друго работно място. Изберете периода отново.");
        if (Stored.IsStored())
            return ReportsWithInvoices() ? void() : Reissue(Stored, Invoice);
        Invoice.No = ReportsWithInvoices() ? DrawInvoiceNo() : DrawFundDocumentNo(Invoice.No);
        Insert(Invoice, First, Last);
    });
    return true;
}

void PrintFundInvoice(const TFundInvoice& Invoice, QDate First)
{
    TFundInvoiceContext Context(Invoice.ID);
    PreviewReport(ReportsWithInvoices()         ? "Фактура към НЗОК"
                  : First < CutoverDate20140501 ? "Финансов отчет към НЗОК"
                                                : "Фин. отчет към НЗОК след 01052014",
                  &Context);
}
