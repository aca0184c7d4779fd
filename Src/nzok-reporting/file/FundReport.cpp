#include "Src/nzok-reporting/file/FundReport.h"

#include "Library/files/Folders.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/ListedItems.h"
#include "Src/core/database/LongWork.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppAdvancedOptions.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nzok-prescriptions/periods/FundCounters.h"
#include "Src/nzok-reporting/claim/LotDataCheck.h"
#include "Src/nzok-reporting/file/ReportChecks.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/messages/NZOKUpdateProcessForm.h"

#include <QFileInfo>

namespace {

void AskAboutPackQuantities(QDate First, QDate Last)
{
    if (!AppOptions->AdvancedOptions()->CheckAtomicMeasuresConsistencyOnNZOKReportGen())
        return;
    const QStringList Problems = ListNZOKQuantityPerPackProblems(First, Last);
    if (!Problems.isEmpty() &&
        ConfirmStaying("Открити са следните стоки, за които количество в опаковка на най-малката мярка \r\n"
                       "се различава от указаното в актуализациите от НЗОК:\r\n" +
                       Problems.join("\r\n") +
                       "\r\nЖелаете ли да откажете генерирането на файла \r\n"
                       "и да редактирате мерните единици в съответствие с указанията?"))
        throw EAbort();
}

int DrawReportNo()
{
    if (GeneralOptions->AutoRecalcNZOKNextReportNo())
        ExecStoredProc("SP_FIX_NZOK_NEXT_EXPORT_NO",
                       {{"START_DATE", GeneralOptions->NZOKReportNoGenStartDate()}});
    const int No = GetQueryValue("SELECT NZOK_NEXT_EXPORT_NO FROM COMPANY_DATA").toInt();
    ExecSQL("UPDATE COMPANY_DATA SET NZOK_NEXT_EXPORT_NO = :NEXT", {{"NEXT", No + 1}});
    return No;
}

void WriteBytes(const QString& FileName, const QByteArray& Bytes)
{
    WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, Bytes); });
}

// Writes the log beside the report, or among the temporary files after a mere check.
QString WriteLogs(const TFundReport& Report, const QString& LogText, TNZOKUpdateProcessForm& Log)
{
    if (LogText.isEmpty())
        return {};
    const QString Path =
        Report.FileName.isEmpty()
            ? GetTempFolder() + N18Now().toString("yyyyMMddHHmmss") + "_check"
            : QFileInfo(Report.FileName).path() + '/' + QFileInfo(Report.FileName).completeBaseName();
    WriteBytes(Path + ".log", ToWin1251(LogText));
    Log.LogFileName = QFileInfo(Path + ".log").fileName();
    if (Report.FileName.isEmpty() || Log.IsEmpty())
        return {};
    WriteBytes(Path + "_log.rtf", Log.ToRtf());
    return Path + "_log.rtf";
}

} // namespace

TClaimToReport ReadClaimToReport(QDate First, QDate Last, TNZOKUpdateProcessForm& Log)
{
    AskAboutPackQuantities(First, Last);
    TDatabase Database;
    Database.ConnectLike(DM->MainDatabase);
    TTransaction Moment(Database, TTransaction::EWait::Snapshot);
    std::optional<TFundClaim> Claim;
    DoLongWork(Database, "Експорт на рецептите...", [&] { Claim.emplace(Moment, First, Last); });
    const TReportFindings Found = CheckFundClaim(Moment, *Claim, First, Last);

    Log.Clear();
    TClaimToReport Read{std::move(*Claim), Found.LowPrices, {}};
    for (const TReportRemark& Remark : Found.Remarks) {
        Read.LogText += Remark.Text + "\r\n";
        if (Remark.Kind == TReportRemark::Remark)
            Log.AddWarning(Remark.Text);
        else if (Remark.Kind == TReportRemark::Error)
            Log.AddError(Remark.Text);
    }
    return Read;
}

int NoteWrittenReport(const TReportHead& Head, const TFundClaim& Claim, const QString& FileName)
{
    const TAppGeneralOptions& G = *GeneralOptions;
    const int ID = NextID("RZOK_REPORT_STAT_ID");
    ExecSQL(R"(INSERT INTO RZOK_REPORT_STAT (
                   ID, INVOICE_NO, INVOICE_DATE, GEN_DATE, PERIOD_START, PERIOD_END, NZOK_LAST_UPDATE_DRUGS,
                   NZOK_LAST_UPDATE_DISEASE, NZOK_LAST_UPDATE_DRUG_DISEASE, NZOK_LAST_UPDATE_DRUG_PRESC,
                   NZOK_LAST_UPDATE_DRUG_AGE, NZOK_LAST_UPDATE_STICKERS)
               VALUES (
                   :ID, :INVOICE_NO, :INVOICE_DATE, :MADE, :FIRST_DAY, :LAST_DAY, :DRUGS,
                   :DISEASES, :DRUG_DISEASES, :DRUG_PRESCRIPTIONS, :AGES, :STICKERS))",
            {{"ID", ID},
             {"INVOICE_NO", Head.InvoiceNo.isEmpty() ? QVariant() : Head.InvoiceNo.toLongLong()},
             {"INVOICE_DATE", Head.InvoiceDate},
             {"MADE", N18Now()},
             {"FIRST_DAY", Head.First},
             {"LAST_DAY", Head.Last},
             {"DRUGS", G.NZOKLastUpdateDrugs()},
             {"DISEASES", G.NZOKLastUpdateDisease()},
             {"DRUG_DISEASES", G.NZOKLastUpdateDrugDisease()},
             {"DRUG_PRESCRIPTIONS", G.NZOKLastUpdateDrugPrescription()},
             {"AGES", G.NZOKLastUpdateDrugAge()},
             {"STICKERS", G.NZOKLastUpdateStickers()}});
    ExecSQL(R"(INSERT INTO FUND_REPORT (ID, FIRST_DAY, LAST_DAY, FILE_NAME, IS_SAVED)
               VALUES (:ID, :FIRST_DAY, :LAST_DAY, :NAME, :SAVED))",
            {{"ID", ID},
             {"FIRST_DAY", Head.First},
             {"LAST_DAY", Head.Last},
             {"NAME", QFileInfo(FileName).fileName()},
             {"SAVED", !Head.IsElectronic}});
    QStringList Lines;
    for (const TFundClaim::TPrescription& P : Claim.Prescriptions())
        for (const TFundClaim::TLine& Of : P.Lines)
            Lines << QString::number(P.SaleID) + ' ' + Of.NZOKCode;
    Lines.removeDuplicates();
    for (const QString& Items : ListItems(Lines)) // some thousand, and a network may be slow
        ExecSQL(R"(INSERT INTO FUND_REPORT_LINE (SALE_ID, FUND_REPORT_ID, NZOK_CODE)
                   SELECT CAST(LEFT(ITEM, POSITION(' ', ITEM)) AS INTEGER), :ID, SUBSTRING(ITEM FROM POSITION(' ', ITEM) + 1)
                   FROM SP_LISTED(:ITEMS))",
                {{"ID", ID}, {"ITEMS", Items}});
    return ID;
}

// Writes the report. Its number is drawn in the same unit,
// so it is given back when the file can't be written.
static void WriteReport(TFundReport& Report, const TReportHead& Head, const QString& Folder,
                        const TClaimToReport& Read, TNZOKUpdateProcessForm& Log,
                        const std::function<void(const TFundReport&)>& OnWritten)
{
    const QByteArray File = WriteFundReport(Read.Claim, Head);
    ChangeDatabase({lkSettings}, [&] {
        Report.FileName = QDir(Folder).filePath(
            Format("411_%s_%s_%.2d.xml", {GetPharmacyRegistrationNo(GeneralOptions->PHARMACY_NO()),
                                          Head.InvoiceDate.toString("yyyyMMdd"), DrawReportNo()}));
        Report.ID = NoteWrittenReport(Head, Read.Claim, Report.FileName);
        try {
            WriteBytes(Report.FileName, File);
            Report.LogFileName = WriteLogs(Report, Read.LogText, Log);
        } catch (const EError& Failure) {
            throw EError(
                Format("Грешка при записването на файла за експорт към НЗОК!\r\nДиректория: %s\r\n%s",
                       {Folder, Failure.Message()}));
        }
        if (OnWritten)
            OnWritten(Report);
    });
    GeneralOptions->ReloadNZOKNextExportNo();
}

TFundReport MakeFundReport(const TReportHead& Head, const QString& Folder, TNZOKUpdateProcessForm& Log,
                           const std::function<void(const TFundReport&)>& OnWritten)
{
    if (!Folder.isEmpty() && GetPharmacyRegistrationNo(GeneralOptions->PHARMACY_NO()).isEmpty())
        throw EError(Format("Невалиден формат на регистрационния номер на аптеката!\r\n%s",
                            {GeneralOptions->PHARMACY_NO()}));
    const TClaimToReport Read = ReadClaimToReport(Head.First, Head.Last, Log);
    Log.AddBottomButton("Па&ртиди",
                        [Head] { ShowNZOKLotDataCheck(!HasRight(raEditDeliveries), Head.Last, Head.First); });
    TFundReport Report{.Prescriptions = int(Read.Claim.Prescriptions().size()),
                       .Totals = TotalsOf(Read.Claim),
                       .LowPrices = Read.LowPrices};
    if (Folder.isEmpty())
        WriteLogs(Report, Read.LogText, Log);
    else if (Report.Prescriptions > 0)
        WriteReport(Report, Head, Folder, Read, Log, OnWritten);
    return Report;
}

void TellOfFundReport(const TFundReport& Report)
{
    constexpr int MostLowPrices = 29;
    if (!Report.LowPrices.isEmpty()) {
        QStringList Lines{
            "ВНИМАНИЕ! В следните рецепти са използвани единични цени по-ниски от определената реимбурсация.",
            "ТЕ ЩЕ БЪДАТ СТОРНИРАНИ ОТ НЗОК! Редактирайте данните преди да предадете отчетния файл!", ""};
        Lines += Report.LowPrices.first(std::min<qsizetype>(MostLowPrices, Report.LowPrices.size()));
        if (Report.LowPrices.size() > MostLowPrices)
            Lines += {"... и други", "За повече информация погледнете детайлния лог (червените позиции)."};
        ShowError(Lines.join("\r\n"));
    }
    ShowInfo(Format("Общи данни за отчетния период\r\n\r\nОбща стойност: %f\r\nСума за изплащане от РЗОК: %f",
                    {Report.Totals.GrandTotal.ToDouble(), Report.Totals.TotalValueOfDrugs.ToDouble()}));
}

bool ExportNZOKReportXML(const QString& TargetFolder, const QString& InvoiceNo, QDate InvoiceDate,
                         QDate First, QDate Last)
{
    TNZOKUpdateProcessForm Log("Грешки при експортирането на данни...");
    Log.SetDarkLook();
    const TFundReport Report =
        MakeFundReport({.InvoiceNo = InvoiceNo, .InvoiceDate = InvoiceDate, .First = First, .Last = Last},
                       TargetFolder, Log);
    if (Report.Prescriptions == 0) {
        ShowError("Грешка при създаване на файл за експорт към НЗОК!\r\n"
                  "В избрания период няма данни за изпълнени рецепти!");
        return false;
    }
    Log.GoToStart();
    if (!Log.IsEmpty())
        Log.ShowModal();
    TellOfFundReport(Report);
    return true;
}
