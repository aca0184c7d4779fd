#include "Src/nzok-reporting/veterans/VeteranReport.h"

#include "Src/core/CutoverDates.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Session.h"
#include "Src/documents/InvoiceNumbers.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

const TRecordTable VeteranReports{"VETERAN_REPORT",
                                  {"ID", "START_DATE=StartDate", "END_DATE=EndDate",
                                   "ACC_DOCUMENT_ID=AccDocumentID", "CREATE_DATE=CreateDate"}};

// The lines of an invoice, in their order.
struct TInvoiceLine {
    const QString& Name;
    int Category;
    std::optional<int> Band = {};
};
const TInvoiceLine InvoiceLines[] = {{VeteransItem, 1},
                                     {LightInvalidsItem, 2, 1},
                                     {HeavyInvalidsItem, 2, 2},
                                     {SufferersItem, 3, 1},
                                     {SufferersItem, 3, 2}};

void RefuseNoted(const TVeteranReportDocument& Invoice, const QString& Refusal)
{
    if (QueryHasRows("SELECT 1 FROM ACC_DOCUMENT WHERE COR_DOC_ID = :ID", {{"ID", Invoice.AccDoc.ID()}}))
        throw EError(Refusal);
}

// Loads the invoice again, and raises when another workstation has deleted or rebuilt it.
void LoadUnchanged(const TVeteranReportDocument& Shown, TVeteranReportDocument& Stored)
{
    if (!Stored.Load(Shown.ID()) || Stored.AccDoc.TotalPrice() != Shown.AccDoc.TotalPrice())
        throw EError("Фактурата е променена на друго работно място. Изберете периода отново.");
}

// Refuses a period that overlaps with that of another invoice: the same sales would be billed twice.
void RefuseOverlap(EVeterans Whose, QDate First, QDate Last)
{
    const QVariantList Other =
        GetQueryValue(R"(
        SELECT FIRST 1 D.INVOICE_NO, R.START_DATE, R.END_DATE
        FROM VETERAN_REPORT R
        JOIN ACC_DOCUMENT D ON D.ID = R.ACC_DOCUMENT_ID
        WHERE D.DOC_TYPE_ID = :WHOSE AND D.COR_DOC_ID IS NULL AND R.START_DATE <= :LAST_DAY AND R.END_DATE >= :FIRST_DAY)",
                      {{"WHOSE", int(Whose)}, {"FIRST_DAY", First}, {"LAST_DAY", Last}})
            .toList();
    if (!Other.isEmpty() && !Other[0].isNull())
        throw EError(
            QString("Продажби от този период са вече във фактура № %1 за %2 - %3.\r\n"
                    "Изберете период, който не се застъпва с нея.")
                .arg(Other[0].toLongLong(), 10, 10, QChar('0'))
                .arg(Other[1].toDate().toString("dd.MM.yyyy"), Other[2].toDate().toString("dd.MM.yyyy")));
}

} // namespace

bool TVeteranReportDocument::Load(int ID)
{
    return VeteranReports.Load(*this, ID) && AccDoc.Load(AccDocumentID().toInt());
}

bool TVeteranReportDocument::LoadInvoice(EVeterans Whose, QDate First, QDate Last)
{
    return Load(GetQueryValue(R"(
        SELECT R.ID
        FROM VETERAN_REPORT R
        JOIN ACC_DOCUMENT D ON D.ID = R.ACC_DOCUMENT_ID
        WHERE R.START_DATE = :FIRST_DAY AND R.END_DATE = :LAST_DAY AND D.DOC_TYPE_ID = :WHOSE AND D.COR_DOC_ID IS NULL)",
                              {{"FIRST_DAY", First}, {"LAST_DAY", Last}, {"WHOSE", int(Whose)}})
                    .toInt());
}

bool TVeteranReportDocument::LoadNoteTo(const TVeteranReportDocument& Invoice)
{
    return LoadOfDocument(
        GetQueryValue("SELECT FIRST 1 ID FROM ACC_DOCUMENT WHERE COR_DOC_ID = :ID ORDER BY ID",
                      {{"ID", Invoice.AccDoc.ID()}})
            .toInt());
}

bool TVeteranReportDocument::LoadOfDocument(int AccDocumentID)
{
    return Load(
        GetQueryValue("SELECT ID FROM VETERAN_REPORT WHERE ACC_DOCUMENT_ID = :ID", {{"ID", AccDocumentID}})
            .toInt());
}

// Notes which lines had been refused before the invoice was made. They were never billed, so the correcting
// specification has to leave them out.
static void NoteRefusedBefore(EVeterans Whose, QDate First, QDate Last)
{
    const TVeteransClaim All(DM->MainTransaction, Whose, First, Last, TFundClaim::WithStorned);
    for (const TVeteransClaim::TPrescription& P : All.Prescriptions()) {
        if (P.SaleDate < First) // billed with an earlier invoice; only its credit note belongs to these days
            continue;
        ExecSQL(R"(MERGE INTO VET_PRESCR_ITEM V
                   USING (SELECT ID, IS_STORNED FROM SALE_ITEM WHERE SALE_ID = :ID) I ON V.ID = I.ID
                   WHEN MATCHED THEN UPDATE SET IS_NEVER_BILLED = I.IS_STORNED)",
                {{"ID", P.SaleID}});
    }
}

void TVeteranReportDocument::FillInvoiceItems()
{
    const TVeteransClaim Claim(DM->MainTransaction, EVeterans(AccDoc.DocType()), StartDate(), EndDate());
    AccDoc.Items.Clear();
    for (const TInvoiceLine& Line : InvoiceLines) {
        const TVeteransClaim::TSum Sum = Claim.Sum([&](const TVeteransClaim::TPrescription& P) {
            return P.Category == Line.Category && P.Band() == Line.Band.value_or(P.Band());
        });
        if (Sum.Prescriptions == 0)
            continue;
        const Currency Net = GeneralOptions->UseVeteranInvoiceRound2Signs()
                                 ? Currency(std::trunc(Sum.StateNoVATInMills.ToDouble() * 100 + 1e-6) / 100)
                                 : Sum.StateNoVAT;
        TAccDocumentItem& Item = AccDoc.AddItem(Line.Name, Sum.State, Net);
        Item.SetITEM_TYPE(Line.Category == 2 ? *Line.Band : 0);
        Item.SetPRESCRIPTIONS(Sum.Prescriptions);
    }
    AccDoc.CalcMasterTotals();
    if (AccDoc.TotalPrice() <= Currency())
        throw EError("Няма данни за продажби за избрания период!");
    NoteRefusedBefore(EVeterans(AccDoc.DocType()), StartDate(), EndDate());
}

void TVeteranReportDocument::Save()
{
    AccDoc.Save();
    SetAccDocumentID(AccDoc.ID());
    VeteranReports.Store(*this);
}

void TVeteranReportDocument::IssueInvoice(EVeterans Whose, QDate First, QDate Last, QDate InvoiceDate)
{
    if (First > Last)
        throw EError("Крайната дата е по-ранна от началната!");
    SetStartDate(First);
    SetEndDate(Last);
    SetCreateDate(N18Now());
    AccDoc.SetDocType(Whose);
    AccDoc.SetInvoiceDate(InvoiceDate);
    const TAppGeneralOptions& G = *GeneralOptions;
    const bool IsOfVeterans = Whose == vtVeterans;
    AccDoc.SetContractNo(IsOfVeterans ? G.RZOKVeteranContractNo() : G.RZOKWarSufferedContractNo());
    AccDoc.SetContractDate(IsOfVeterans ? G.RZOKVeteranContractDate() : G.RZOKWarSufferedContractDate());
    ChangeDatabase({lkSales}, [&] {
        RefuseOverlap(Whose, First, Last);
        FillInvoiceItems();
        AccDoc.SetInvoiceNo(DrawInvoiceNo());
        Save();
    });
}

// Works on a copy: after a failure this object still is as it is stored, and can be printed.
void TVeteranReportDocument::RebuildInvoice()
{
    TVeteranReportDocument Anew;
    ChangeDatabase({lkSales}, [&] {
        RefuseNoted(*this, "Към фактурата има издадено известие, което поправя сегашните ѝ суми.\r\n"
                           "Изтрийте първо него.");
        LoadUnchanged(*this, Anew);
        Anew.FillInvoiceItems();
        Anew.Save();
    });
    Load(ID());
}

void TVeteranReportDocument::IssueNote(const TVeteranReportDocument& Invoice)
{
    SetStartDate(Invoice.StartDate());
    SetEndDate(Invoice.EndDate());
    SetCreateDate(N18Now());
    ChangeDatabase({lkSales}, [&] {
        RefuseNoted(Invoice, "Към фактурата вече има издадено известие.");
        TVeteranReportDocument Corrected;
        LoadUnchanged(Invoice, Corrected);
        AccDoc.SetInvoiceNo(DrawInvoiceNo());
        Save();
    });
}

void TVeteranReportDocument::Delete()
{
    ChangeDatabase({lkSales}, [&] {
        RefuseNoted(*this, "Съществува кредитно/дебитно известие към фактурата.\r\nПърво изтрийте него!");
        ExecStoredProc(
            "SP_LOG_DELETED_INVOICE",
            {{"AINVOICE_NO", AccDoc.InvoiceNo()},
             {"AINVOICE_DATE", AccDoc.InvoiceDate()},
             {"AKIND_NAME", AccDoc.CorDocID().isNull() ? "фактура - ветерани" : "известие - ветерани"},
             {"ADOCUMENT_NO", QVariant()},
             {"AUSER_ID", GetCurrentUserID()}});
        VeteranReports.Delete(ID());
        AccDoc.Delete();
    });
}

void CompleteVeteranPrescriptionLines(QDate First, QDate Last)
{
    ChangeDatabase({lkSales}, [&] {
        ExecSQL(R"(
            MERGE INTO VET_PRESCR_ITEM V
            USING (SELECT I.ID, SUM(O.GIVEN_QUANTITY) GIVEN
                   FROM SALE S
                   JOIN VETERAN_SALE VS ON VS.ID = S.ID AND VS.IS_VETERAN_SALE = 'T'
                   JOIN SALE_ITEM I ON I.SALE_ID = S.ID
                   JOIN SALE_ITEM O ON O.SALE_ID = S.ID AND O.ARTICLE_ID + 0 = I.ARTICLE_ID
                   WHERE S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL AND S.SALE_TYPE_ID + 0 = 1 AND S.DISCOUNT > 0
                   GROUP BY I.ID) L
            ON V.ID = L.ID AND (V.PRESCRIBED_QUANTITY = 0 OR COALESCE(V.MKB, '') = '')
            WHEN MATCHED THEN
                UPDATE SET PRESCRIBED_QUANTITY = IIF(V.PRESCRIBED_QUANTITY = 0, L.GIVEN, V.PRESCRIBED_QUANTITY),
                           MKB = IIF(COALESCE(V.MKB, '') = '', 'Z00', V.MKB))",
                {{"SINCE", First}, {"UNTIL", Last.addDays(1)}});
    });
}

QString VeteranSpecificationTitle(EVeterans Whose, bool IsCorrection, QDate First)
{
    return QString(IsCorrection ? "Коригираща спецификация" : "Спецификация") +
           (Whose == vtVeterans           ? " - ветерани"
            : First < CutoverDate20130401 ? " - военноинвалиди и военнопострадали"
                                          : " - военноинвалиди и военнопострадали - след 01.04.2013");
}
