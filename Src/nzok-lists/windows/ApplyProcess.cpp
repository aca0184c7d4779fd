#include "Src/nzok-lists/windows/ApplyProcess.h"

#include "Library/files/LogFile.h"
#include "Platform/values/Format.h"
#include "Src/core/CommandLine.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/core/files/Companion.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nzok-lists/files/ApplyFundList.h"
#include "Src/shared-ui/messages/NZOKUpdateProcessForm.h"

#include <QDir>

namespace {

class TUpdateProcess {
public:
    explicit TUpdateProcess(TNZOKUpdateProcessForm& Window)
        : FWindow(Window),
          FFolder(AppOptions->NZOKUpdatesFolder() + '/' + N18Now().toString("yyyyMMddHHmmss"))
    {
        if (!QDir().mkpath(FFolder.path()))
            throw EError("Грешка при създаване на директория " + QDir::toNativeSeparators(FFolder.path()));
    }

    bool Run(const std::vector<TNZOKUpdateFile>& Files)
    {
        QString Fault;
        Note("Начало на процеса: " + FormatDateTime("dd.mm.yyyy hh:nn:ss", N18Now()));
        Note("Директория: " + QDir::toNativeSeparators(FFolder.path()));
        try {
            for (const TNZOKUpdateFile& File : Files)
                Copy(File);
            for (const TNZOKUpdateFile& File : Files)
                Apply(File);
            Note("Актуализационният процес приключи успешно!");
        } catch (const EAbort&) {
            Fault = "Процесът е прекъснат от потребителя.";
        } catch (const EError& Error) {
            Fault = Error.Message();
        }
        Note("Край на процеса: " + FormatDateTime("dd.mm.yyyy hh:nn:ss", N18Now()));
        if (!Fault.isEmpty())
            Note("Грешка: " + Fault, true);
        return Fault.isEmpty();
    }

private:
    static QString NameOf(const TNZOKUpdateFile& File) { return QFileInfo(File.FileName).fileName(); }

    void Note(const QString& Text, bool IsError = false)
    {
        AppendToLogFile(FFolder.filePath("process_info.log"), Text);
        IsError ? FWindow.AddError(Text) : FWindow.AddLine(Text);
    }

    void Copy(const TNZOKUpdateFile& File)
    {
        const QString Target = FFolder.filePath(NameOf(File));
        QFile::remove(Target);
        if (!QFile::copy(File.FileName, Target))
            throw EError("Грешка при копиране на файл: " + NameOf(File));
        Note("Копиране на файл: " + NameOf(File));
    }

    void Apply(const TNZOKUpdateFile& File)
    {
        if (File.UpdateType != ukFix && !FHasBackup)
            BackUp(File.UpdateDate);
        Note(Format("Прилагане на файл: %s - %s - %s",
                    {NameOf(File), QString(KindOf(File.UpdateType).Words.Label),
                     FormatDateTime("dd.mm.yyyy", File.UpdateDate)}));
        for (const QString& Line : ApplyFundList(File.UpdateType, FFolder.filePath(NameOf(File))))
            Note(Line);
    }

    void BackUp(QDate ListDate)
    {
        FHasBackup = true;
        const QString FileName = AppOptions->BackupFolder() + "/nzok_update_" +
                                 ListDate.toString("dd-MM-yyyy") +
                                 N18Now().toString("'_'yyyyMMdd-HHmmss'.gbk'");
        Note("Архивиране на БД - файл: " + QDir::toNativeSeparators(FileName));
        if (AppOptions->UseNZOKUpdateBackupConfirmation() && !Confirm(OfferBackup))
            return Note("Архивирането е отказано!");
        QDir().mkpath(AppOptions->BackupFolder());
        BackupDatabase(FileName);
    }

    TNZOKUpdateProcessForm& FWindow;
    const QDir FFolder;
    bool FHasBackup = false;
};

} // namespace

bool ApplyNZOKUpdateFiles(const std::vector<TNZOKUpdateFile>& Files, TNZOKUpdateProcessForm& Window)
{
    return TUpdateProcess(Window).Run(Files);
}

bool MayStartFundHistoryManager()
{
    return HasRight(raFund) && HasRight(raFundUpdates) && HasRight(raFundMedicineUpdates);
}

void StartFundHistoryManager()
{
    const QString Settings = StartValues.SettingsFileName;
    if (!TCompanion("NZOKHistory").Run(Settings.isEmpty() ? QStringList() : QStringList{"-s", Settings}))
        throw EError("Модулът за история на актуализациите по НЗОК не е намерен!");
}
