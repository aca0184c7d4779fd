#include "Src/nzok-reporting/notices/Notices.h"

#include "Library/exchange/XMLNodes.h"
#include "Platform/files/Files.h"
#include "Platform/values/Format.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/FileStore.h"
#include "Src/documents/InvoiceNumbers.h"
#include "Src/e-prescriptions/fund/NHIFServicesParams.h"
#include "Src/nzok-reporting/documents/ReportAtFund.h"
#include "Src/nzok-reporting/file/ReportFile.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/WS/gateway/FundCalls.h"
#include "Src/WS/gateway/ServiceWait.h"

#include <QBuffer>
#include <QFileInfo>

namespace {

// What is stored of a notice's file.
struct TReadNotice {
    QString No;
    Currency Total;
    int TypeID = ReportNotice;
};

Currency ParseDotDecimal(QString Text)
{
    bool IsNumber = false;
    const Currency Value = Currency::FromString(Text.replace(',', '.').trimmed(), &IsNumber);
    if (!IsNumber)
        throw EError("Сумата на месечното известие \"" + Text + "\" не може да бъде прочетена.");
    return Value;
}

// The type of a notice, by the fund's code for it. When the pharmacy doesn't know the code, a notice that
// names an invoice counts as its correction.
int NoticeTypeOf(const TXMLDocument& Notice, const QString& TypeCode)
{
    const QVariant Known = GetQueryValue("SELECT ID FROM N_MONTHNOTIF_FILE_TYPE WHERE NAME = :NAME",
                                         {{"NAME", TypeCode.trimmed().left(100)}});
    if (!Known.isNull())
        return Known.toInt();
    const bool NamesInvoice = !XMLGetChildText("from_inv_num", Notice.Root()).trimmed().isEmpty();
    return NamesInvoice ? CorrectionNotice : ReportNotice;
}

// The notice's sum. In a credit notice it is below 0: it takes from what the fund owes.
Currency SumOf(const TMonthNotificationSummary& Summary)
{
    const Currency Sum = ParseDotDecimal(Summary.Sum);
    return Summary.InvoiceTypeCode.trimmed().startsWith("CN", Qt::CaseInsensitive) ? std::min(Sum, -Sum)
                                                                                   : Sum;
}

TReadNotice ReadNotice(const TXMLDocument& Notice)
{
    const TMonthNotificationSummary Summary = ReadMonthNotificationSummary(Notice);
    if (Summary.Number.trimmed().isEmpty())
        throw EError("Месечното известие на НЗОК няма номер.");
    return {Summary.Number.trimmed().left(10), SumOf(Summary), NoticeTypeOf(Notice, Summary.InvoiceTypeCode)};
}

void StoreNoticeFile(int ID, const QString& FileName, const QByteArray& File, const TReadNotice& Read)
{
    ExecSQL(R"(UPDATE NHIF_REPORT_MN_DATA
               SET MONTHNOTIF_FILE_STORE_ID = :FILE, MONTHNOTIF_FILE_TYPE_ID = :TYPE, MN_NUMBER = :NO, MN_TOTAL = :TOTAL
               WHERE ID = :ID)",
            {{"FILE", StoreFundFile(FileName, File)},
             {"TYPE", Read.TypeID},
             {"NO", Read.No},
             {"TOTAL", Read.Total},
             {"ID", ID}});
}

QVariant DayOrNull(const QString& Text)
{
    return Text.trimmed().isEmpty() ? QVariant() : QVariant(ParsePISDate(Text));
}

void SaveMonthlyNoticeList(TDataSet& Rows)
{
    ChangeDatabase({lkSales}, [&] {
        for (Rows.First(); !Rows.IsEof(); Rows.Next()) {
            const auto Text = [&](const char* Column) { return Rows[Column].AsString().trimmed(); };
            const TParams Hashes{{"CLAIM", Rows["CLAIM_ID_HASH"].AsString()},
                                 {"NOTICE", Rows["MONTHNOTIF_ID_HASH"].AsString()}};
            if (QueryHasRows(
                    "SELECT 1 FROM NHIF_REPORT_MN_DATA WHERE CLAIM_ID_HASH = :CLAIM AND MONTHNOTIF_ID_HASH = :NOTICE",
                    Hashes))
                continue;
            bool IsNumber = false;
            const int BudgetRow = Text("NOM_BUDGET_PAR_ROW_CODE").toInt(&IsNumber);
            NoteAnsweredReport(ParsePISDate(Text("DATE_FROM")));
            ExecSQL(R"(INSERT INTO NHIF_REPORT_MN_DATA (
                           ID, CLAIM_ID_HASH, MONTHNOTIF_ID_HASH, ACC_DATE, DATE_FROM, DATE_TO, CLAIM_STATUS_CODE, CONTRACT_NO,
                           CONTRACT_DATE, MSP_CODE, NOM_BUDGET_PAR_ROW_CODE)
                       VALUES (
                           NEXT VALUE FOR NHIF_REPORT_MN_DATA_ID, :CLAIM, :NOTICE, :ACC_DATE, :DATE_FROM, :DATE_TO, :STATUS,
                           :CONTRACT_NO, :CONTRACT_DATE, :MSP, :BUDGET_ROW))",
                    Hashes + TParams{{"ACC_DATE", ParsePISDate(Text("ACC_DATE"))},
                                     {"DATE_FROM", ParsePISDate(Text("DATE_FROM"))},
                                     {"DATE_TO", ParsePISDate(Text("DATE_TO"))},
                                     {"STATUS", Text("CLAIM_STATUS_CODE")},
                                     {"CONTRACT_NO", Text("CONTRACT_NO")},
                                     {"CONTRACT_DATE", DayOrNull(Text("CONTRACT_DATE"))},
                                     {"MSP", Text("MSP_CODE")},
                                     {"BUDGET_ROW", IsNumber ? BudgetRow : -1}});
        }
    });
}

// Completes a notice that was loaded from a file before with the data that only the fund's list has. False
// when there is none.
bool CompletedLoadedNotice(int ID, const QString& No)
{
    const QVariant Loaded = GetQueryValue(R"(SELECT ID FROM NHIF_REPORT_MN_DATA
                                             WHERE MN_NUMBER = :NO AND CLAIM_ID_HASH IS NULL AND ID <> :ID)",
                                          {{"NO", No}, {"ID", ID}});
    if (Loaded.isNull())
        return false;
    const auto Listed = OpenQuery("SELECT * FROM NHIF_REPORT_MN_DATA WHERE ID = :ID", {{"ID", ID}});
    TParams Values{{"LOADED", Loaded}};
    for (const char* Column : {"CLAIM_ID_HASH", "MONTHNOTIF_ID_HASH", "CLAIM_STATUS_CODE", "ACC_DATE"})
        Values.append({Column, (*Listed)[Column].Value()});
    ExecSQL("DELETE FROM NHIF_REPORT_MN_DATA WHERE ID = :ID", {{"ID", ID}});
    ExecSQL(R"(UPDATE NHIF_REPORT_MN_DATA
               SET CLAIM_ID_HASH = :CLAIM_ID_HASH, MONTHNOTIF_ID_HASH = :MONTHNOTIF_ID_HASH,
                   CLAIM_STATUS_CODE = :CLAIM_STATUS_CODE, ACC_DATE = :ACC_DATE
               WHERE ID = :LOADED)",
            Values);
    return true;
}

void FetchMonthlyNoticeFile(int ID)
{
    const auto Row = OpenQuery("SELECT * FROM NHIF_REPORT_MN_DATA WHERE ID = :ID", {{"ID", ID}});
    if (Row->IsEmpty() || (*Row)["MONTHNOTIF_FILE_STORE_ID"].AsInteger() > 0)
        return;
    const QByteArray File = GetNhifMonthNotificationFile(BuildMonthNotificationFileRequest(
        (*Row)["CLAIM_ID_HASH"].AsString(), (*Row)["MONTHNOTIF_ID_HASH"].AsString()));
    const TReadNotice Read = ReadNotice(TXMLDocument::FromBytes(File));
    const QString FileName = QString("MN_%1_%2.XML")
                                 .arg((*Row)["DATE_FROM"].AsDate().toString("ddMMyyyy"),
                                      (*Row)["DATE_TO"].AsDate().toString("ddMMyyyy"));
    ChangeDatabase({lkSales}, [&] {
        if (!CompletedLoadedNotice(ID, Read.No))
            StoreNoticeFile(ID, FileName, File, Read);
    });
}

} // namespace

int StoreFundFile(const QString& Name, const QByteArray& Bytes)
{
    QBuffer Stream;
    Stream.setData(Bytes);
    Stream.open(QIODevice::ReadOnly);
    return FileStoreAddStream(Name, Stream);
}

void RefreshNotices(QDate First, QDate Last, const std::function<void(int At, int Count)>& OnFile)
{
    SaveMonthlyNoticeList(*GetNhifTable(BuildMonthNotificationsRequest(First, Last)));
    const QStringList IDs = FillStringsFromQuery(R"(
        SELECT ID FROM NHIF_REPORT_MN_DATA
        WHERE DATE_FROM >= :SINCE AND DATE_TO < :UNTIL AND MONTHNOTIF_FILE_STORE_ID IS NULL
        ORDER BY ID)",
                                                 "ID", {{"SINCE", First}, {"UNTIL", Last.addDays(1)}});
    QStringList Failures;
    for (int At = 0; At < IDs.size(); ++At)
        try {
            OnFile(At + 1, int(IDs.size()));
            FetchMonthlyNoticeFile(IDs[At].toInt());
        } catch (const EAbort&) {
            throw;
        } catch (const EWaitEnded&) {
            throw;
        } catch (const EError& Failure) {
            Failures += Failure.Message();
        }
    Failures.removeDuplicates();
    if (!Failures.isEmpty())
        throw EError("Част от известията не са получени. Опитайте отново по-късно.\r\n" +
                     Failures.join("\r\n"));
}

ENoticeExists::ENoticeExists(const QString& No, QDate From)
    : EError("В базата данни вече съществува информация за известие с номер " + No + "!"), From(From)
{}

QDate LoadNoticeFile(const QString& FileName)
{
    const QByteArray File = ReadFile(FileName);
    const TXMLDocument Notice = TXMLDocument::FromBytes(File);
    const auto Text = [&](const char* Name) { return XMLGetChildText(Name, Notice.Root()).trimmed(); };
    const TReadNotice Read = ReadNotice(Notice);
    if (const QString Other = Text("practice_code");
        GetPharmacyRegistrationNo(Other) != GetPharmacyRegistrationNo(GeneralOptions->PHARMACY_NO()))
        throw EError(Format("Известието не е за тази аптека, а за аптека с номер „%s“.", {Other}));
    const QDate From = ParsePISDate(Text("date_from")), To = ParsePISDate(Text("date_to"));
    bool IsNumber = false;
    const int BudgetRow = Text("nhif_type_code").toInt(&IsNumber);
    ChangeDatabase({lkSales}, [&] {
        if (QueryHasRows("SELECT ID FROM NHIF_REPORT_MN_DATA WHERE MN_NUMBER = :NO", {{"NO", Read.No}}))
            throw ENoticeExists(Read.No, From);
        NoteAnsweredReport(From);
        const int ID = NextID("NHIF_REPORT_MN_DATA_ID");
        ExecSQL(R"(INSERT INTO NHIF_REPORT_MN_DATA (
                       ID, ACC_DATE, DATE_FROM, DATE_TO, CLAIM_STATUS_CODE, CONTRACT_NO, CONTRACT_DATE, MSP_CODE,
                       NOM_BUDGET_PAR_ROW_CODE)
                   SELECT :ID, :ACC_DATE, :DATE_FROM, :DATE_TO, '0', MAX(COMPANY_CONTRACT_NO), MAX(COMPANY_CONTRACT_DATE), :MSP,
                          :BUDGET_ROW
                   FROM RZOK
                   WHERE ID = :OFFICE)",
                {{"ID", ID},
                 {"ACC_DATE", DayOrNull(Text("from_inv_date"))},
                 {"DATE_FROM", From},
                 {"DATE_TO", To},
                 {"MSP", Text("practice_code").left(10)},
                 {"BUDGET_ROW", IsNumber ? BudgetRow : -1},
                 {"OFFICE", GeneralOptions->PHARMACY_NO().left(2).toInt()}});
        StoreNoticeFile(ID, QFileInfo(FileName).fileName(), File, Read);
    });
    return From;
}

qint64 OwnFundDocumentNo(int NoticeID)
{
    return GetQueryValue(R"(
        SELECT COALESCE(N.E_INV_NUMBER, MAX(I.INVOICE_NO))
        FROM NHIF_REPORT_MN_DATA N
        LEFT JOIN RZOK_INVOICE I
            ON I.PERIOD_START = CAST(N.DATE_FROM AS DATE) AND I.PERIOD_END = CAST(N.DATE_TO AS DATE) AND I.IS_INVOICE = 'F'
               AND N.NOM_BUDGET_PAR_ROW_CODE = :BUDGET_ROW AND N.MONTHNOTIF_FILE_TYPE_ID = :TYPE
               AND NOT EXISTS (SELECT 1 FROM NHIF_REPORT_MN_DATA WHERE E_INV_NUMBER = I.INVOICE_NO)
        WHERE N.ID = :ID
        GROUP BY N.E_INV_NUMBER)",
                         {{"ID", NoticeID}, {"BUDGET_ROW", BudgetRowOfInsured}, {"TYPE", ReportNotice}})
        .toLongLong();
}

void IssueEInvoice(int NoticeID, const TSeenRows& Notice, const TEInvoiceHead& Head, const QString& FileName)
{
    const int NoticeFile =
        GetQueryValue("SELECT MONTHNOTIF_FILE_STORE_ID FROM NHIF_REPORT_MN_DATA WHERE ID = :ID",
                      {{"ID", NoticeID}})
            .toInt();
    const qint64 NoBefore = OwnFundDocumentNo(NoticeID);
    const TXMLDocument Invoice = BuildEInvoiceXML(LoadStoredXMLDocument(NoticeFile), Head);
    ChangeDatabase({lkSales}, [&] {
        Notice.RefuseChanges("Известието е обработено междувременно на друго работно място.\r\n"
                             "Проверете състоянието му.");
        const TParams Issued{{"NO", DrawFundDocumentNo(Head.No, NoBefore)}, {"DAY", Head.Date}};
        ExecSQL(R"(UPDATE NHIF_REPORT_MN_DATA
                   SET E_INV_FILE_STORE_ID = :FILE, E_INV_NUMBER = :NO, E_INV_DATE = :DAY, MONTHNOTIF_PIS_FILE_ID = NULL,
                       E_INV_PIS_RESULTS_FILE_STORE_ID = NULL, E_INV_PIS_RESULTS_STATUS_CODE = NULL, SENDING_SINCE = NULL
                   WHERE ID = :ID)",
                Issued + TParams{{"FILE", StoreFundFile(FileName, Invoice.ToBytes())}, {"ID", NoticeID}});
        // Renumbers the period's financial report, which may be a copy of this invoice. Reports until 2007
        // had numbers of their own.
        if (NoBefore > 0)
            ExecSQL(R"(UPDATE RZOK_INVOICE
                       SET INVOICE_NO = :NO, INVOICE_DATE = :DAY
                       WHERE IS_INVOICE = 'F' AND INVOICE_NO = :BEFORE
                         AND (INVOICE_DATE <= DATE '2007-01-01') IS NOT TRUE)",
                    Issued + TParams{{"BEFORE", NoBefore}});
    });
}

Currency NoticeSum(int FileStoreID)
{
    return SumOf(ReadMonthNotificationSummary(LoadStoredXMLDocument(FileStoreID)));
}

QString EInvoicePurpose(int NoticeID)
{
    const QVariantList Notice = GetQueryValue(R"(SELECT T.PIS_FILE_PURPOSE, N.MONTHNOTIF_FILE_STORE_ID
                                                 FROM NHIF_REPORT_MN_DATA N
                                                 LEFT JOIN N_MONTHNOTIF_FILE_TYPE T ON T.ID = N.MONTHNOTIF_FILE_TYPE_ID
                                                 WHERE N.ID = :ID)",
                                              {{"ID", NoticeID}})
                                    .toList();
    const QString Purpose = Notice.value(0).toString();
    return Purpose.isEmpty() ? ReadMonthNotificationSummary(LoadStoredXMLDocument(Notice.value(1).toInt()))
                                   .InvoiceTypeCode.trimmed()
                             : Purpose;
}
