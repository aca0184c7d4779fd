#include "Src/partners/agency/AgencyReport.h"

#include "Library/messages/WaitForm.h"
#include "Platform/db/Statement.h"
#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/ProgramClock.h"
#include "Src/partners/agency/AgencyMessages.h"
#include "Src/partners/agency/ZeroDays.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/DrugAgencyCalls.h"
#include "Src/WS/gateway/ServiceCheck.h"

namespace {

enum ERegisterState { rsAsked = -1, rsAskAgain = -2 }; // in SESPA_TRANSACTION.STATUS
enum EMoveSource { msDelivery = 1, msSale, msIssue, msCreditNote }; // in SESPA_TRANSACTION.LOCAL_TABLE_INDEX

// What the agency has on its register for a line.
struct TToldLine {
    explicit TToldLine(const TStatement& Row)
        : ID(Row.Value("ID").toInt()),
          Source(Row.Value("LOCAL_TABLE_INDEX").toInt()),
          LineID(Row.Value("LOCAL_DOCUMENT_ITEM_ID").toInt()),
          Quantity(Row.Value("QUANTITY").toInt()),
          AtomicFactor(Row.Value("ATOMIC_FACTOR").toInt()),
          TransactionID(Row.Value("SESPA_TRANSACTION_ID").toString())
    {}

    // Whether the line is that of a credit note, which takes so much off its sale.
    bool IsPart() const { return Source == msCreditNote && Quantity < 0; }

    int ID, Source, LineID, Quantity, AtomicFactor;
    QString TransactionID;
};

QList<TToldLine> ReadToldLines(const QString& From, const TParams& Params = {})
{
    QList<TToldLine> Lines;
    ForEachRow(DM->MainTransaction, "SELECT T.* FROM " + From, Params,
               [&](const TStatement& Row) { Lines << TToldLine(Row); });
    return Lines;
}

void SetRegisterState(int ToldID, int State, const QString& Reason = {})
{
    ChangeDatabase({}, [&] {
        ExecSQL("UPDATE SESPA_TRANSACTION SET STATUS = :STATE, ERROR_STATUS = :REASON WHERE ID = :ID",
                {{"STATE", State}, {"REASON", Reason.left(50)}, {"ID", ToldID}});
    });
}

void CountAsTakenBack(const TToldLine& Line)
{
    ChangeDatabase({}, [&] {
        if (Line.IsPart())
            ExecSQL(R"(UPDATE SESPA_TRANSACTION SET QUANTITY = QUANTITY - :PART
                       WHERE SESPA_TRANSACTION_ID = :TRANSACTION AND LOCAL_TABLE_INDEX = 2)",
                    {{"PART", Line.Quantity}, {"TRANSACTION", Line.TransactionID}});
        ExecSQL(R"(UPDATE SESPA_TRANSACTION
                   SET SESPA_TRANSACTION_ID = :TRANSACTION, QUANTITY = :HELD, STATUS = NULL, ERROR_STATUS = NULL
                   WHERE ID = :ID)",
                {{"TRANSACTION", Line.IsPart() ? QVariant("0") : QVariant()},
                 {"HELD", Line.IsPart() ? QVariant() : QVariant(0)},
                 {"ID", Line.ID}});
        if (Line.Source == msSale) // the sale will be told whole again, and its credit notes after it
            ExecSQL(R"(DELETE FROM SESPA_TRANSACTION
                       WHERE LOCAL_TABLE_INDEX = 4 AND SESPA_TRANSACTION_ID = '0'
                         AND LOCAL_DOCUMENT_ITEM_ID IN (SELECT ID FROM SALE_COR_ITEM WHERE SALE_ITEM_ID = :LINE))",
                    {{"LINE", Line.LineID}});
    });
}

// Notes lines that have come to a document since the agency was told of it: the agency is to know a document
// whole. They are due whatever the date, as when the goods of an old sale are taken from another lot. Only
// lines that are newer than all that were told are looked at.
void NoteAddedLines()
{
    const QVariantList Newest = GetQueryValue(R"(
        SELECT MAX(IIF(LOCAL_TABLE_INDEX = 1, LOCAL_DOCUMENT_ITEM_ID, 0)),
               MAX(IIF(LOCAL_TABLE_INDEX = 2, LOCAL_DOCUMENT_ITEM_ID, 0)),
               MAX(IIF(LOCAL_TABLE_INDEX = 3, LOCAL_DOCUMENT_ITEM_ID, 0))
        FROM SESPA_TRANSACTION)")
                                    .toList();
    static const char* const Lines[][2] = {
        {"DELIVERY_ITEM", "DELIVERY_ID"}, {"SALE_ITEM", "SALE_ID"}, {"INV_COR_ITEM", "INV_COR_ID"}};
    ChangeDatabase({}, [&] {
        for (int Source = 1; Source <= Newest.size(); ++Source)
            if (const int Told = Newest[Source - 1].toInt())
                ExecSQL(QString(R"(INSERT INTO SESPA_TRANSACTION (
                                       ID, LOCAL_TABLE_INDEX, LOCAL_DOCUMENT_ITEM_ID, ARTICLE_ID, QUANTITY, DOC_ID)
                                   SELECT NEXT VALUE FOR SESPA_TRANSACTION_ID, L.SOURCE, L.LINE_ID, L.ARTICLE_ID, 0, L.DOC_ID
                                   FROM %1 I
                                   LEFT JOIN SESPA_LINE L ON L.SOURCE = %3 AND L.LINE_ID = I.ID
                                   WHERE I.ID > :TOLD AND L.LINE_ID > 0 AND L.IS_OURS = 'T' AND L.TOLD_ID IS NULL
                                     AND EXISTS (SELECT 1 FROM SESPA_TRANSACTION
                                                 WHERE DOC_ID = I.%2 AND LOCAL_TABLE_INDEX = %3))")
                            .arg(Lines[Source - 1][0], Lines[Source - 1][1])
                            .arg(Source),
                        {{"TOLD", Told}});
    });
}

// Deletes the rows of lines that are gone, when the agency holds nothing of them.
void ForgetGoneLines()
{
    ChangeDatabase({}, [] {
        ExecSQL(R"(DELETE FROM SESPA_TRANSACTION T
                   WHERE (SESPA_TRANSACTION_ID IS NULL AND COALESCE(QUANTITY, 0) = 0 OR SESPA_TRANSACTION_ID = '0')
                     AND NOT EXISTS (SELECT 1 FROM STOCK_MOVE
                                     WHERE SOURCE = T.LOCAL_TABLE_INDEX AND LINE_ID = T.LOCAL_DOCUMENT_ITEM_ID))");
    });
}

// The lines that a condition picks from the report, in the order of their days.
QList<TIALTransaction> ReadDueLines(const TParams& Period, const QString& Condition)
{
    QList<TIALTransaction> Lines;
    ForEachRow(DM->MainTransaction,
               R"(SELECT *
                  FROM SP_SPR_SESPA_PERIOD_REPORT(:FROM_DATE, :TO_DATE, :DEL_TYPE_ID, :TRADE_OBJECT_TYPE)
                  WHERE SESPA_TRANSACTION_ID IS NULL AND )" +
                   Condition + " ORDER BY P_REPORT_DATE",
               Period, [&](const TStatement& Row) { Lines << TIALTransaction(Row); });
    return Lines;
}

// Marks lines as never told. The agency has refused them again just as they were, so it has none of them, and
// the next report tells them as they are now.
void SetUntold(const QList<TIALTransaction>& Lines)
{
    ChangeDatabase({}, [&] {
        for (const TIALTransaction& Line : Lines)
            ExecSQL(R"(UPDATE SESPA_TRANSACTION SET QUANTITY = 0
                       WHERE LOCAL_TABLE_INDEX = :SOURCE AND LOCAL_DOCUMENT_ITEM_ID = :LINE)",
                    {{"SOURCE", Line.Source}, {"LINE", Line.LineID}});
    });
}

enum class ESending { Again, AnyDate, OfPeriod };

// One run of the report, from its start to its end.
class TSespaRun {
public:
    TSespaRun(const TSespaPeriod& Period, TSespaSending& Result) : FPeriod(Period), FResult(Result)
    {
        FWait.acCancel->setText("&Прекъсни");
        FWait.SetAllowCancel(true);
        FWait.Show();
    }
    void Run();

private:
    void ShowProgress(const QString& Pattern, qint64 Done, qint64 Total);

    void SendAgainWithoutAnswer();
    void TakeBackChangedLines();
    void SendLines(const QList<TIALTransaction>& Lines, ESending Kind);
    void TakeBackCreditedLines();

    void SendPackage(const QList<TIALTransaction>& Package, ESending Kind);
    void TakeBack(const TToldLine& Line);

    const TSespaPeriod FPeriod;
    TSespaSending& FResult;
    const int FPackageSize = qMax(1, ReadSespaNumber(SespaMaxBulkSize));
    TDVExecWaitForm FWait;
    QString FRefusal;
};

void TSespaRun::Run()
{
    const TParams AnyDate = SespaParams({});
    NoteAddedLines();
    SendAgainWithoutAnswer();
    TakeBackChangedLines();
    SendLines(ReadDueLines(AnyDate, "COALESCE(TOLD, 0) = 0 AND COALESCE(STATUS, -2) = -2 AND DOC_ID > 0 "
                                    "AND P_TRANSACTION_TYPE <> 0"),
              ESending::AnyDate);
    SendLines(ReadDueLines(SespaParams(FPeriod), "COALESCE(TOLD, 0) = 0 AND COALESCE(STATUS, 1) > 0 "
                                                 "AND P_TRANSACTION_TYPE <> 0"),
              ESending::OfPeriod);
    if (!GeneralOptions->WholeSalerMode())
        TakeBackCreditedLines();
    ForgetGoneLines();
    if (!FRefusal.isEmpty())
        throw EError(FRefusal);
}

// Shows how far the run is. The user may stop it here, between two calls.
void TSespaRun::ShowProgress(const QString& Pattern, qint64 Done, qint64 Total)
{
    FWait.SetMessage("Регистриране на данни за транзакции в СЕСПА ...\r\n" + Format(Pattern, {Done, Total}));
    FWait.SetProgress(Done, Total);
    if (FWait.Cancelled())
        throw EError("Изпращането е прекъснато. Изпратените данни са запазени.");
}

// Sends lines again whose answer was lost. The agency knows a number that it has had, and answers with what
// it made of it then, so each line is sent as it was, even if it has changed meanwhile or is gone.
void TSespaRun::SendAgainWithoutAnswer()
{
    QList<TIALTransaction> Lines = ReadDueLines(SespaParams({}), "TOLD <> 0");
    for (TIALTransaction& Line : Lines) {
        const QVariantList Told = GetQueryValue(R"(
            SELECT QUANTITY, ATOMIC_FACTOR, ARTICLE_ID, DRUG_CODE, REPORT_DATE, BATCH_NO, SUPPLIER_ID
            FROM SESPA_TRANSACTION
            WHERE LOCAL_TABLE_INDEX = :SOURCE AND LOCAL_DOCUMENT_ITEM_ID = :LINE)",
                                                {{"SOURCE", Line.Source}, {"LINE", Line.LineID}})
                                      .toList();
        Line.Moved = Told.value(0).toInt();
        Line.AtomicFactor = Told.value(1).toInt();
        Line.ArticleID = Told.value(2).toInt();
        Line.DrugCode = Told.value(3).toString();
        Line.ReportDate = Told.value(4).toDateTime();
        Line.BatchNo = Told.value(5).toString();
        Line.SupplierID = Told.value(6);
    }
    std::ranges::stable_sort(Lines, {}, &TIALTransaction::ReportDate);
    SendLines(Lines, ESending::Again);
}

void TSespaRun::TakeBackChangedLines()
{
    FWait.SetMessage("Търсене на променени документи ...");
    ChangeDatabase({}, [] { // the agency is asked again to take back what it refused, if it is still wrong
        ExecSQL("UPDATE SESPA_TRANSACTION SET STATUS = NULL, ERROR_STATUS = NULL WHERE STATUS = :STATE AND "
                "SESPA_TRANSACTION_ID IS NOT NULL",
                {{"STATE", rsAskAgain}});
    });
    const QList<TToldLine> Changed = ReadToldLines(R"(
        SP_SESPA_CHANGED_LINES C
        LEFT JOIN SESPA_TRANSACTION T ON T.ID = C.TOLD_ID
        WHERE T.SESPA_TRANSACTION_ID IS NOT NULL)");
    for (qsizetype At = 0; At < Changed.size(); ++At) {
        ShowProgress("Сторниране на променени редове: %d от %d ...", At + 1, Changed.size());
        TakeBack(Changed[At]);
    }
}

// Tells the agency that sales were smaller by what their credit notes have returned.
void TSespaRun::TakeBackCreditedLines()
{
    QList<QVariantList> Credited;
    ForEachRow(DM->MainTransaction, R"(
        SELECT L.LINE_ID, -L.QUANTITY, S.SESPA_TRANSACTION_ID,
               COALESCE(S.ATOMIC_FACTOR, (SELECT FIRST 1 FACTOR FROM MEASURE WHERE ARTICLE_ID = L.ARTICLE_ID AND IS_ATOMIC = 'T'), 1),
               COALESCE(S.ARTICLE_ID, L.ARTICLE_ID), L.TOLD_ID
        FROM SESPA_LINE L
        LEFT JOIN SALE_COR_ITEM C ON C.ID = L.LINE_ID
        LEFT JOIN SESPA_TRANSACTION S ON S.LOCAL_TABLE_INDEX = 2 AND S.LOCAL_DOCUMENT_ITEM_ID = C.SALE_ITEM_ID
        WHERE L.SOURCE = 4 AND L.IS_STORNO = 'T' AND (L.SESPA_TRANSACTION_ID IS NULL OR L.TOLD < 0 AND L.STATUS IS NULL)
          AND S.SESPA_TRANSACTION_ID IS NOT NULL AND COALESCE(S.STATUS, 0) >= 0)",
               {}, [&](const TStatement& Row) {
                   QVariantList Values;
                   for (int Column = 0; Column < 6; ++Column)
                       Values << Row.Value(Column);
                   Credited << Values;
               });
    for (qsizetype At = 0; At < Credited.size(); ++At) {
        ShowProgress("Сторниране по кредитни известия: %d от %d ...", At + 1, Credited.size());
        const QVariantList& Line = Credited[At];
        const int ToldID = Line[5].isNull() ? NextID("SESPA_TRANSACTION_ID") : Line[5].toInt();
        ChangeDatabase({}, [&] {
            ExecSQL(R"(UPDATE OR INSERT INTO SESPA_TRANSACTION (
                           ID, LOCAL_TABLE_INDEX, LOCAL_DOCUMENT_ITEM_ID, QUANTITY, SESPA_TRANSACTION_ID, ATOMIC_FACTOR,
                           ARTICLE_ID)
                       VALUES (:ID, 4, :LINE, :PART, :TRANSACTION, :FACTOR, :ARTICLE))",
                    {{"ID", ToldID},
                     {"LINE", Line[0]},
                     {"PART", Line[1]},
                     {"TRANSACTION", Line[2]},
                     {"FACTOR", Line[3]},
                     {"ARTICLE", Line[4]}});
        });
        for (const TToldLine& Part : ReadToldLines("SESPA_TRANSACTION T WHERE ID = :ID", {{"ID", ToldID}}))
            TakeBack(Part);
    }
}

// Asks the agency to take a line back. The call carries no number of ours, so a second one would count again:
// it is noted before, and when no answer comes, the user has to say what became of it.
void TSespaRun::TakeBack(const TToldLine& Line)
{
    if (Line.Quantity == 0)
        return CountAsTakenBack(Line);
    const TXMLDocument Request = NewStornRequest(Line.TransactionID, qAbs(Line.Quantity), Line.AtomicFactor);
    SetRegisterState(Line.ID, rsAsked);
    try {
        SendIALStornTransaction(Request);
    } catch (const EGateway& Failure) {
        const QString Reason = "Грешка при сторниране на транзакция: " + Failure.Message();
        if (Failure.MayBeDone())
            throw EError(Reason + "\r\n\r\nНе е известно дали ИАЛ я е сторнирала. Отговорете в секция "
                                  "\"Проблемни транзакции\".");
        SetRegisterState(Line.ID, rsAskAgain, Failure.Message());
        if (!dynamic_cast<const EGatewayRefusal*>(&Failure))
            throw EError(Reason);
        FRefusal = Reason; // the other lines can be told nevertheless
        return;
    }
    CountAsTakenBack(Line);
}

// Sends lines in packages, each of which holds lines of one day.
void TSespaRun::SendLines(const QList<TIALTransaction>& Lines, ESending Kind)
{
    QList<TIALTransaction> Package;
    for (qsizetype At = 0; At < Lines.size(); ++At) {
        Package << Lines[At];
        const bool IsLastOfDay =
            At + 1 == Lines.size() || Lines[At + 1].ReportDate.date() != Lines[At].ReportDate.date();
        if (!IsLastOfDay && Package.size() < FPackageSize)
            continue;
        ShowProgress("Обработка на транзакция %d от %d ...", At + 1, Lines.size());
        SendPackage(Package, Kind);
        Package.clear();
    }
}

// Notes a package before it is sent, so that it can be sent again just as it was when the answer is lost.
void TSespaRun::SendPackage(const QList<TIALTransaction>& Package, ESending Kind)
{
    ChangeDatabase({}, [&] {
        RemoveSespaZeroDate(Package.front().ReportDate.date());
        for (const TIALTransaction& Line : Package) {
            const TParams Row{{"SOURCE", Line.Source},       {"LINE", Line.LineID},
                              {"ARTICLE", Line.ArticleID},   {"QUANTITY", Line.Moved},
                              {"FACTOR", Line.AtomicFactor}, {"DOC", Line.DocID},
                              {"CODE", Line.DrugCode},       {"DAY_OF", Line.ReportDate},
                              {"BATCH", Line.BatchNo},       {"SUPPLIER", Line.SupplierID}};
            if (ExecSQL(R"(UPDATE SESPA_TRANSACTION
                           SET ARTICLE_ID = :ARTICLE, QUANTITY = :QUANTITY, ATOMIC_FACTOR = :FACTOR,
                               DOC_ID = COALESCE(:DOC, DOC_ID), DRUG_CODE = :CODE, REPORT_DATE = :DAY_OF,
                               BATCH_NO = :BATCH, SUPPLIER_ID = :SUPPLIER, STATUS = NULL, ERROR_STATUS = NULL
                           WHERE LOCAL_TABLE_INDEX = :SOURCE AND LOCAL_DOCUMENT_ITEM_ID = :LINE)",
                        Row) == 0)
                ExecSQL(R"(INSERT INTO SESPA_TRANSACTION (
                               ID, LOCAL_TABLE_INDEX, LOCAL_DOCUMENT_ITEM_ID, ARTICLE_ID, QUANTITY, ATOMIC_FACTOR,
                               DOC_ID, DRUG_CODE, REPORT_DATE, BATCH_NO, SUPPLIER_ID)
                           VALUES (NEXT VALUE FOR SESPA_TRANSACTION_ID, :SOURCE, :LINE, :ARTICLE, :QUANTITY, :FACTOR,
                                   :DOC, :CODE, :DAY_OF, :BATCH, :SUPPLIER))",
                        Row);
        }
    });
    QList<TIALBriefTransactionInfo> Answers;
    try {
        Answers = ReadBulkAnswers(SendIALBulkTransactions(NewBulkRequest(Package)));
    } catch (const EGatewayRefusal&) {
        if (Kind != ESending::Again)
            throw;
        SetUntold(Package); // or a wrong quantity would be sent for ever, though it was corrected since
        return;
    }
    const auto HasVerdict = [](const TIALBriefTransactionInfo& Answer) {
        return !Answer.TransactionID.isEmpty() || Answer.Status > 0;
    };
    if (const auto Answered = std::ranges::count_if(Answers, HasVerdict); Answered < Package.size())
        FRefusal =
            Format("ИАЛ не отговори за %d от %d транзакции. Изпратете отчета отново: това, което тя вече "
                   "има, не се удвоява.",
                   {int(Package.size() - Answered), int(Package.size())});
    FResult.Sent += int(Package.size());
    FResult.Problems += StoreSespaAnswers(Package, Answers, Kind == ESending::OfPeriod);
}

} // namespace

// Takes answers only for lines that were sent: a reply may name any line. An answer without a number of the
// agency's and without a problem counts as none.
int StoreSespaAnswers(const QList<TIALTransaction>& Sent, const QList<TIALBriefTransactionInfo>& Answers,
                      bool OfPeriod)
{
    QHash<qint64, const TIALTransaction*> ByNumber;
    for (const TIALTransaction& Line : Sent)
        ByNumber.insert(Line.ActorTrnNo(), &Line);
    int Problems = 0;
    ChangeDatabase({}, [&] {
        TStatement Store(DM->MainTransaction, R"(
            UPDATE SESPA_TRANSACTION
            SET SESPA_TRANSACTION_ID = :TRANSACTION, QUANTITY = :HELD, ATOMIC_FACTOR = :FACTOR, STATUS = :STATUS,
                ERROR_STATUS = :CODES
            WHERE LOCAL_TABLE_INDEX = :SOURCE AND LOCAL_DOCUMENT_ITEM_ID = :LINE)");
        for (const TIALBriefTransactionInfo& Answer : Answers) {
            const TIALTransaction* Line = ByNumber.value(Answer.ActorTransactionNo);
            const bool IsTaken = !Answer.TransactionID.isEmpty();
            Problems += Answer.Status > 0;
            if (!Line || (!IsTaken && Answer.Status <= 0))
                continue;
            // A refused line of another time belongs into the list of problems, too.
            const int Status = IsTaken || OfPeriod ? Answer.Status : int(rsAskAgain);
            Store.Bind("TRANSACTION", IsTaken ? QVariant(Answer.TransactionID) : QVariant());
            Store.Bind("HELD", IsTaken ? Line->Moved : 0);
            Store.Bind("FACTOR", Line->AtomicFactor); // packs may have got another size meanwhile
            Store.Bind("STATUS", Answer.Status > 0 ? QVariant(Status) : QVariant());
            Store.Bind("CODES", Answer.ErrorStatus.isEmpty() ? QVariant() : Answer.ErrorStatus);
            Store.Bind("SOURCE", Line->Source);
            Store.Bind("LINE", Line->LineID);
            Store.Execute();
        }
    });
    return Problems;
}

TParams SespaParams(const TSespaPeriod& Period)
{
    SespaCompanyLicenseNumber(); // reading it stores its default, which the procedures need
    return {{"FROM_DATE", Period.First.isValid() ? QVariant(Period.First) : QVariant()},
            {"TO_DATE", Period.Last.isValid() ? QVariant(Period.Last) : QVariant()},
            {"DEL_TYPE_ID", 0},
            {"TRADE_OBJECT_TYPE", GeneralOptions->WholeSalerMode() ? 1 : 0}};
}

TSespaSending SendSespaPeriodTransactions(const TSespaPeriod& Period)
{
    RequireSespaCredentials();
    if (QString Trouble; !CheckTVNConnectService(Trouble))
        throw EError(Trouble);
    const TLastingLock Turn(lkAgencyReport);
    TSespaSending Result;
    try {
        TSespaRun(Period, Result).Run();
    } catch (const EError& Failure) {
        Result.Failure = Failure.Message();
    }
    return Result;
}

// The lines that the agency doesn't know yet.
static const char DueSespaLines[] = R"(
    FROM SESPA_LINE L
    WHERE MOVED_AT >= :SINCE AND MOVED_AT < :UNTIL AND IS_OURS = 'T' AND SESPA_TRANSACTION_ID IS NULL
      AND (IS_STORNO = 'F' OR :IS_WHOLESALER = 1
           OR EXISTS (SELECT 1 FROM SALE_COR_ITEM C
                      JOIN SESPA_TRANSACTION S ON S.LOCAL_TABLE_INDEX = 2 AND S.LOCAL_DOCUMENT_ITEM_ID = C.SALE_ITEM_ID
                      WHERE C.ID = L.LINE_ID AND S.SESPA_TRANSACTION_ID IS NOT NULL)))";

static QVariant AmongDueLines(const QString& What, const TSespaPeriod& Period)
{
    return GetQueryValue("SELECT " + What + DueSespaLines,
                         {{"SINCE", Period.First},
                          {"UNTIL", Period.Last.addDays(1)},
                          {"IS_WHOLESALER", GeneralOptions->WholeSalerMode() ? 1 : 0}});
}

int CountSespaTransactions(const TSespaPeriod& Period)
{
    return AmongDueLines("COUNT(*)", Period).toInt();
}

TSespaPeriod GetSespaDuePeriod()
{
    constexpr int DaysToLookBack = 60;
    TSespaPeriod Result = GetSespaDefaultReportPeriod();
    const QVariant FirstTold = GetQueryValue(
        "SELECT MIN(MOVED_AT) FROM SESPA_LINE WHERE MOVED_AT >= :SINCE AND SESPA_TRANSACTION_ID IS NOT NULL",
        {{"SINCE", N18Date().addDays(-DaysToLookBack)}});
    if (FirstTold.isNull()) // older lines were never this program's to tell
        return Result;
    const QVariant FirstDue = AmongDueLines("MIN(MOVED_AT)", {FirstTold.toDate(), Result.Last});
    if (!FirstDue.isNull())
        Result.First = std::min(Result.First, FirstDue.toDate());
    return Result;
}

void SettleSespaStorno(int ToldID, bool IsDone)
{
    const TLastingLock Turn(lkAgencyReport);
    for (const TToldLine& Line :
         ReadToldLines("SESPA_TRANSACTION T WHERE ID = :ID AND STATUS < 0", {{"ID", ToldID}}))
        if (IsDone)
            CountAsTakenBack(Line);
        else
            SetRegisterState(ToldID, rsAskAgain);
}
