#include "Src/nzok-lists/server/UpdateSource.h"

#include "Library/messages/WaitForm.h"
#include "Platform/values/Format.h"
#include "Src/core/files/Downloads.h"
#include "Src/nzok-lists/server/UpdateServer.h"

#include <QDir>

namespace {

const QStringList ListMasks{"*.ndu", "*.idl", "*.niu", "*.ddu", "*.dpu", "*.dlu", "*.fix", "*.dau", "*.dia"};

} // namespace

void TFundListSource::Add(const QString& FileName, bool FromArchive)
{
    const QString Name = QFileInfo(FileName).fileName();
    const auto IsListed = [&](const TNZOKUpdateFile& File) {
        return QFileInfo(File.FileName).fileName().compare(Name, Qt::CaseInsensitive) == 0;
    };
    if (std::ranges::any_of(FFiles, IsListed))
        return;
    try {
        FFiles.push_back(DescribeNZOKUpdateFile(FileName, FromArchive));
    } catch (const EError& Error) {
        FFaults += Name + ": " + Error.Message();
    }
}

void TFundListSource::Read(const QString& Folder)
{
    FFolder = Folder;
    FFiles.clear();
    FFaults.clear();
    for (const QFileInfo& File : QDir(Folder).entryInfoList(ListMasks, QDir::Files, QDir::Name))
        Add(File.filePath(), false);

    const QFileInfoList Archives = QDir(Folder).entryInfoList({"*.zip"}, QDir::Files, QDir::Name);
    FUnpacked = std::make_unique<QTemporaryDir>();
    QStringList Whole; // the last one first: of two lists with the same name its one counts
    for (const QFileInfo& Archive : Archives) {
        const QString Lists = FUnpacked->filePath(Archive.fileName());
        QDir().mkpath(Lists);
        if (ExtractFundLists(Archive.filePath(), Lists)) {
            Whole.prepend(Lists);
        } else {
            FFaults += Archive.fileName() + ": архивът е повреден или непълен.";
            QDir(Lists).removeRecursively();
        }
    }
    for (const QString& Lists : Whole)
        for (const QFileInfo& File : QDir(Lists).entryInfoList(ListMasks, QDir::Files))
            Add(File.filePath(), true);
    RemoveTwinDrugFiles(FFiles);
    SortNZOKUpdateFiles(FFiles);
}

bool TFundListSource::Fetch()
{
    TDVExecWaitForm Wait("Сваляне на списък...");
    Wait.Show();
    auto Fetched = std::make_unique<QTemporaryDir>();
    constexpr int PatienceMs = 2500;
    if (!IsURLReachable(FundFileAddress(UpdatesPack), PatienceMs))
        throw EError("Грешка при сваляне на списъка с актуализационни файлове!");
    const QString Pack = FetchFundFile(UpdatesPack, Fetched->path());
    Wait.SetMessage("Проверка...");
    QStringList Names;
    for (const TNZOKUpdateFileInfo& Info : DueUpdates(ReadOfferedUpdates(Pack)))
        if (!Names.contains(Info.NameOnServer(), Qt::CaseInsensitive))
            Names += Info.NameOnServer();
    QFile::remove(Pack); // the pack only holds the list of files
    for (int At = 0; At < Names.size(); ++At) {
        Wait.SetMessage(Format("%s (%d от %d)", {Names[At], At + 1, static_cast<int>(Names.size())}));
        FetchFundFile(Names[At], Fetched->path());
    }
    if (Names.isEmpty())
        return false;
    FFetched = std::move(Fetched);
    Read(FFetched->path());
    return true;
}
