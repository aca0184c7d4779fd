#include "Src/core/files/ProgramFiles.h"

#include "Library/files/Deleting.h"
#include "Library/files/Folders.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/settings/IniFile.h"
#include "Platform/values/Errors.h"
#include "Src/core/workstation/AppOptions.h"

QStringList ListDeliveryFiles(const QString& Folder)
{
    const QDir Orders(Folder.isEmpty() ? TAppOptions::OrdersFolder() : Folder);
    return Orders.entryList({"*.*$$"}, QDir::Files) + Orders.entryList({"*.AVD"}, QDir::Files);
}

bool CanCreateFile(const QString& FileName)
{
    return QFile(FileName).open(QFile::WriteOnly);
}

bool SelectSaveFileName(QString& FileName, const QString& Extension, const QString& Filter,
                        const QString& Proposed)
{
    const QString Chosen =
        AskSaveFile("Запис във файл", Proposed.isEmpty() ? "File1" + Extension : Proposed, {Filter});
    if (!Chosen.isEmpty())
        FileName = Chosen;
    return !Chosen.isEmpty();
}

bool ShellCopyPath(const QString& Source, const QString& TargetFolder)
{
    const QFileInfo From(Source);
    if (!From.exists() || !QDir().mkpath(TargetFolder))
        return false;
    const auto Entries = From.isDir() ? QDir(Source).entryInfoList(AllEntries) : QFileInfoList{From};
    return std::ranges::all_of(Entries, [&](const QFileInfo& Entry) {
        const QString Target = QDir(TargetFolder).filePath(Entry.fileName());
        if (Entry == QFileInfo(Target))
            return false;
        if (Entry.isDir())
            return ShellCopyPath(Entry.filePath(), Target);
        DeleteFileForced(Target);
        return QFile::copy(Entry.filePath(), Target);
    });
}

void SplitIntPair(const QString& Text, QChar Separator, int& First, int& Second)
{
    bool HasFirst = false, HasSecond = false;
    First = Text.section(Separator, 0, 0).toInt(&HasFirst);
    Second = Text.section(Separator, 1).toInt(&HasSecond);
    if (!HasFirst || !HasSecond)
        throw EConvertError("„" + Text + "“ не е двойка цели числа.");
}

TWarehouseClientSettings ReadWarehouseClientSettings(const QString& ClientProgram)
{
    const QFileInfo Program(ClientProgram);
    const TIniFile Settings(Program.dir().filePath(Program.completeBaseName() + ".ini"));
    if (!QFile::exists(Settings.FileName()))
        return {};
    return {Settings.ReadString("global", "AutoDeliveryFilesFolderName", "WHSAutoDeliveryFiles"),
            Settings.ReadInteger("global", "SupplierID", 0)};
}
