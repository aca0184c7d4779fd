#include "Src/nzok-lists/server/ListDownloads.h"

#include "Library/exchange/FilePacks.h"
#include "Library/messages/WaitForm.h"
#include "Platform/files/Files.h"
#include "Platform/forms/Background.h"
#include "Platform/forms/FileDialogs.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/files/Downloads.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nzok-lists/files/ApplyFundList.h"
#include "Src/nzok-lists/FundLists.h"
#include "Src/nzok-lists/server/UpdateServer.h"
#include "Src/nzok-prescriptions/periods/FundPeriods.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QDir>
#include <QTemporaryDir>

namespace {

constexpr char NotesPack[] = "NZOKXLS.ZIP", NotesFile[] = "NZOKXLS.XML";

// Fetches a pack with one file, and has the file taken over.
void TakeOverPack(const char* Message, const char* Failure, const char* Pack, const char* Name,
                  void (*Apply)(const QString& FileName))
{
    const QTemporaryDir Folder;
    {
        TDVExecWaitForm Wait(Message);
        Wait.Show();
        QString FileName;
        try {
            FileName = FetchFundFile(Pack, Folder.path());
        } catch (const EError& Error) {
            throw EError(Failure + ("\r\n" + Error.Message()));
        }
        UnpackFiles(FileName, Folder.path());
    }
    if (!QFile::exists(Folder.filePath(Name)))
        throw EError("Грешка при обработката на данните: Невалидни данни!");
    Apply(Folder.filePath(Name));
}

// Empty when the archive is damaged or doesn't have the list.
QString Unpack(const QString& Archive, const QString& List, const QString& Folder)
{
    const QString Found = QDir(Folder).filePath(List);
    if (!ExtractFundLists(Archive, Folder))
        QFile::remove(Found);
    return QFile::exists(Found) ? Found : QString();
}

// Fetches the list of medicines from the archive that the
// server has for a half-month. Empty when there is none.
QString FetchHalfMonth(const QString& Archive, const QString& List, const QString& Folder)
{
    TDVExecWaitForm Wait("Сваляне на актуализационен файл...");
    Wait.Show();
    try {
        return Unpack(FetchFundFile(Archive, Folder), List, Folder);
    } catch (const EAbort&) {
        throw;
    } catch (const EError&) {
        return {}; // the user may have the file himself
    }
}

QString AskForHalfMonth(const QString& Archive, const QString& List, const QString& Folder)
{
    ShowError("Грешка при сваляне на актуализационен файл - " + Archive +
              "!\r\nМоля, посочете файла от твърд диск!");
    const QString Chosen = AskOpenFile("Посочете файл - " + Archive, {},
                                       {Archive + ", " + List + " (" + Archive + ' ' + List + ')'});
    if (Chosen.isEmpty() || !QFile::exists(Chosen))
        return {};
    if (QFileInfo(Chosen).fileName().compare(List, Qt::CaseInsensitive) == 0)
        return Chosen;
    if (QFileInfo(Chosen).suffix().compare("zip", Qt::CaseInsensitive) != 0) {
        ShowError("Посоченият файл не съдържа актуализационни данни за стоки за периода!");
        return {};
    }
    const QString Found = Unpack(Chosen, List, Folder);
    if (Found.isEmpty())
        ShowError("Грешка при разархивиране на актуализационния файл!");
    return Found;
}

} // namespace

void DownloadNHIFSUGroupList()
{
    TakeOverPack("Сваляне на списък...", "Грешка при свалянето на списъка с продукти!", "SU_ARTS.ZIP",
                 "SU_ARTS.XML", ApplySulfanylUreaCodes);
}

void DownloadNHIFXlsInfo()
{
    TakeOverPack("Сваляне на данни...", "Грешка при свалянето на данни от екселски файл - НЗОК!", NotesPack,
                 NotesFile, ApplyFundNotes);
}

void RenewFundNotes()
{
    if (!GeneralOptions->EnableNHIFXlsInfo())
        return;
    const auto Folder = std::make_shared<QTemporaryDir>();
    const auto Ask = [Folder, Address = FundFileAddress(NotesPack)] {
        UnpackFiles(FetchFundFileFrom(Address, Folder->path()), Folder->path());
        return true;
    };
    InBackground(qApp, Ask, [Folder](auto Fetched) {
        Fetched.Take();
        ApplyFundNotes(Folder->filePath(NotesFile));
    });
}

// The list changes only twice a month, so one of today isn't fetched again.
bool DownloadFundDrugList()
{
    const QString FileName = TAppOptions::ProgramFolder() + "/Spisak.xls";
    if (QFileInfo(FileName).lastModified().date() == QDate::currentDate())
        return true;
    TDVExecWaitForm Wait("Сваляне на списък...");
    Wait.Show();
    return DownloadURLToFile(FundFileAddress("Spisak.xls") + GetNoCacheURLSuffix(), FileName);
}

void RenewRequestedPeriods(QObject* Owner, const std::function<void()>& Then)
{
    const QString Address = FundFileAddress("req_periods.ini"), Folder = TAppOptions::ProgramFolder();
    InBackground(
        Owner, [=] { return FetchFundFileFrom(Address, Folder); },
        [Then](auto Fetched) {
            try {
                Fetched.Take();
                if (LoadRequestedPeriods() && Then)
                    Then();
            } catch (const EError&) { // the program goes on with the file that it has
            }
        });
}

bool EnsureNZOKArticleUpdateForPeriod(QDate Day)
{
    QDate Start, End;
    GetHalfMonthPeriod(Day, Start, End);
    int PeriodID = FindNHIFPeriod(Start, End);
    if (!HasNHIFArticleHistory(PeriodID)) {
        PeriodID = FindPreviousNHIFPeriodWithArticles(Start);
        GetNHIFPeriodDates(PeriodID, Start, End);
    }
    if (PeriodID < 0) {
        ShowError("Не са открити данни от актуализация на номенклатура на НЗОК.\r\n"
                  "Моля, актуализирайте номенклатурата, за да продължите!");
        return false;
    }
    if (QueryHasRows("SELECT FIRST 1 ID FROM NHIF_ART_NZOK_NAME_HIST WHERE NHIF_PERIOD_ID = :ID",
                     {{"ID", PeriodID}}))
        return true;
    const QString Date = Start.toString("dd-MM-yyyy"), Archive = "Update-dorodo-" + Date + ".zip",
                  List = "DrugsNew-" + Date + ".NDU";
    const QTemporaryDir Folder;
    QString FileName = FetchHalfMonth(Archive, List, Folder.path());
    if (FileName.isEmpty())
        FileName = AskForHalfMonth(Archive, List, Folder.path());
    if (FileName.isEmpty())
        return false;
    ApplyFundList(ukDrugNames, FileName);
    return true;
}
