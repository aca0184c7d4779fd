#include "Src/nzok-lists/windows/NZOKFilesUpdaterForm.h"

#include "Library/messages/WaitForm.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nzok-lists/FundLists.h"
#include "Src/nzok-lists/medicines/MedicineMerge.h"
#include "Src/nzok-lists/server/ListDownloads.h"
#include "Src/nzok-lists/windows/ApplyProcess.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/messages/NZOKUpdateProcessForm.h"

#include <QFileInfo>

TNZOKFilesUpdaterForm::TNZOKFilesUpdaterForm(bool AppliesAtOnce, QWidget* Owner)
    : TGridForm("Актуализации на НЗОК", Owner),
      FAppliesAtOnce(AppliesAtOnce),
      FListed({
          {"UPDATE_TYPE", [](const TListed& Row) { return Row.File.Description(); }, 50},
          {"UPDATE_DATE", [](const TListed& Row) { return Row.File.UpdateDate; }},
          {"FILE_NAME", [](const TListed& Row) { return QFileInfo(Row.File.FileName).fileName(); }, 255},
          {"MUST_APPLY", [](const TListed& Row) { return Row.Mark; }, 1},
      }),
      FView(ShowObjects(*dgrNZOKUpdateFileList, FListed))
{
    ServeGrid(dgrNZOKUpdateFileList);
    dgrNZOKUpdateFileList->OnCell = [](TGridCell& Cell) {
        const QString Mark = Cell["MUST_APPLY"].toString();
        Cell.Font.setBold(Mark == "N" || Mark == "Z");
    };
    EnableWhen({acApply}, [this] { return HasApplicableItems(); });
    EnableWhen({acNZOKHistoryManager}, MayStartFundHistoryManager);
    Lay({{Toolbar({acFromFloppy, acFromHdd, acFromInternet, nullptr, acNZOKXlsInfoUpdate,
                   acNZOKHistoryManager, nullptr, acFilter, acColumns, acExport, acPrint})},
         {dgrNZOKUpdateFileList},
         {sbFileList, cbKeepArticleNames},
         {acApply, acClose}});
    cbKeepArticleNames->setToolTip(
        "Лекарствата остават с имената от аптеката, а не с тези от списъка на НЗОК");
    cbKeepArticleNames->setChecked(KeepsArticleNames());
    connect(cbKeepArticleNames, &QCheckBox::toggled, this,
            [](bool Keeps) { KeepsArticleNames.Write(Keeps); });
    FormStore.Keep({dgrNZOKUpdateFileList});
    FormStore.OnStoreSettings = [this](TSettings& R) { R.Write("LastFolder", FLastFolder); };
    FormStore.OnRestoreSettings = [this](TSettings& R) { FLastFolder = R.Read("LastFolder", FLastFolder); };
    FitToColumns();
}

void TNZOKFilesUpdaterForm::DoAfterShow()
{
    TGridForm::DoAfterShow();
    if (!FAppliesAtOnce)
        return SetFolder(FLastFolder);
    // Waits until the user can see the lists.
    CallSoon(this, [this] {
        acFromInternet->Execute();
        CallSoon(this, [this] {
            if (HasApplicableItems())
                acApply->Execute();
        });
    });
}

// Shows the lists in a folder. The program's own folder is replaced by one within it: it has files with the
// same endings that aren't the fund's.
void TNZOKFilesUpdaterForm::SetFolder(const QString& Folder)
{
    const bool IsUsable = !Folder.isEmpty() && QFileInfo(Folder).isDir() &&
                          QFileInfo(Folder) != QFileInfo(TAppOptions::ProgramFolder());
    FLastFolder = IsUsable ? Folder : TAppOptions::ProgramFolder() + "/TempNZOKUpdates";
    QDir().mkpath(FLastFolder);
    {
        TDVExecWaitForm Wait("Моля, изчакайте...");
        Wait.Show();
        FSource.Read(FLastFolder);
    }
    ShowFiles();
}

void TNZOKFilesUpdaterForm::ShowFiles()
{
    FListed.Clear();
    for (const TNZOKUpdateFile& File : FSource.Files())
        FListed.Add(std::make_unique<TListed>(TListed{File, QString(File.Mark())}));
    FView.Refresh();
    setWindowTitle("Актуализации на НЗОК [" + QDir::toNativeSeparators(FSource.Folder()) + ']');
    sbFileList->setText("Бр. файлове: " + QString::number(FListed.Count()));
    if (!FSource.Faults().isEmpty())
        ShowWarning("Тези файлове не могат да бъдат прочетени:\r\n" + FSource.Faults().join("\r\n"));
}

std::vector<TNZOKUpdateFile> TNZOKFilesUpdaterForm::ApplicableItems() const
{
    std::vector<TNZOKUpdateFile> Due;
    for (const TListed& Row : FListed)
        if (Row.Mark == "N" || Row.Mark == "Z")
            Due.push_back(Row.File);
    return Due;
}

void TNZOKFilesUpdaterForm::acFromFloppyExecute()
{
    const QString Floppy = "A:/";
    if (!QFileInfo::exists(Floppy))
        throw EError("В устройство A: няма дискета.");
    SetFolder(Floppy);
}

void TNZOKFilesUpdaterForm::acFromHddExecute()
{
    const QString Folder = AskFolder("Избери пътя до файла", FLastFolder);
    if (!Folder.isEmpty())
        SetFolder(Folder);
}

void TNZOKFilesUpdaterForm::acFromInternetExecute()
{
    if (FSource.Fetch())
        ShowFiles();
    else
        ShowInfo("Няма неприложени актуализационни файлове!");
}

void TNZOKFilesUpdaterForm::acNZOKXlsInfoUpdateExecute()
{
    DownloadNHIFXlsInfo();
    ShowInfo("Данните са актуализирани успешно!");
}

void TNZOKFilesUpdaterForm::acNZOKHistoryManagerExecute()
{
    StartFundHistoryManager();
}

void TNZOKFilesUpdaterForm::acApplyExecute()
{
    if (!Confirm(
            "ВНИМАНИЕ!!!\r\n"
            "Моля, по време на актуализационния процес не изключвайте и не рестартирайте компютъра, "
            "както и не въвеждайте рецепти от другите работни места!\r\n"
            "С прилагането на нови актуализации не се правят промени по стари периоди, както и по вече "
            "въведени рецепти. Актуализацията влиза в сила за конкретния период и за нововъведени рецепти, "
            "отпуснати в него.\r\n"
            "Желаете ли да продължите с прилагането на актуализационните файлове?"))
        return;
    const std::vector<TNZOKUpdateFile> Due = ApplicableItems();
    TNZOKUpdateProcessForm Window("Актуализации на НЗОК", this);
    Window.Run([&] {
        if (!ApplyNZOKUpdateFiles(Due, Window) || !GeneralOptions->AutoUpdateSulfanylUreaProducrsList())
            return;
        try {
            DownloadNHIFSUGroupList();
        } catch (const EError& Error) {
            Window.AddError("Списъкът със сулфанилурейни продукти не е обновен: " + Error.Message());
        }
    });
    FSource.Read(FSource.Folder());
    ShowFiles();
}

void ShowNZOKFilesUpdater()
{
    TNZOKFilesUpdaterForm().ShowModal();
}

void ExecuteNZOKFilesUpdater()
{
    TNZOKFilesUpdaterForm(true).ShowModal();
}
