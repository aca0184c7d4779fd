#include "Src/core/documents/RecoveryCheck.h"

#include "Library/files/Folders.h"
#include "Platform/db/Statement.h"
#include "Platform/files/Files.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/ProgramClock.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/AppOptions.h"

#include <QPointer>
#include <QRegularExpression>

#include <future>

namespace {

const QString DocumentCountsSql = R"(SELECT TRIM('DELIVERY'), MAX(ID), MAX(DEL_DATE), COUNT(*) FROM DELIVERY
                                     UNION ALL
                                     SELECT TRIM('SALE'), MAX(ID), MAX(SALE_DATE), COUNT(*) FROM SALE
                                     UNION ALL
                                     SELECT TRIM('INV_COR'), MAX(ID), MAX(DOCUMENT_DATE), COUNT(*) FROM INV_COR)";
const QString CountedDay = "dd.MM.yyyy", CountedMoment = "dd.MM.yyyy HH:mm:ss";

// A line for each kind: its name, the greatest ID, the newest date and the count.
QByteArray CountDocuments(const TDatabase& Like)
{
    TDatabase Database;
    Database.ConnectLike(Like);
    Database.WatchServer();
    TTransaction Reading(Database);
    QString Lines;
    ForEachRow(Reading, DocumentCountsSql, {}, [&](const TStatement& Row) {
        const QDateTime Newest = Row.Value(2).toDateTime();
        Lines += QString("%1;%2;%3;%4\r\n")
                     .arg(Row.Value(0).toString())
                     .arg(Row.Value(1).toInt())
                     .arg(Newest.toString(Newest.time() == QTime(0, 0) ? CountedDay : CountedMoment))
                     .arg(Row.Value(3).toInt());
    });
    return Lines.toLatin1();
}

// Counts on a connection of its own, since years of sales take longer than a customer should wait.
class TDocumentCounter : public QObject {
public:
    explicit TDocumentCounter(TDM& Module) : QObject(&Module), FDatabase(Module.MainDatabase)
    {
        connect(&FDatabase, &TDatabase::Disconnecting, this, [this] { FCounting = {}; });
    }

    void CountIfDue()
    {
        const QDateTime Now = N18Now();
        if (FLast.isValid() && std::abs(FLast.msecsTo(Now)) < AppOptions->RecoveryCheckInterval())
            return;
        FLast = Now;
        FCounting = {};
        FCounting = std::async(std::launch::async, [this, FileName = DocumentCountsFile()] {
            QDir().mkpath(QFileInfo(FileName).path());
            const QByteArray Lines = CountDocuments(FDatabase);
            WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, Lines); });
        });
    }

private:
    const TDatabase& FDatabase;
    QDateTime FLast;
    std::future<void> FCounting; // dropping it waits; after a failure the note before stays
};

} // namespace

QString DocumentCountsFile()
{
    static const QRegularExpression Unfit(R"([/\\\[\]":;|<>+=,?* _])");
    const QString Host = QString(AppOptions->DatabaseHostName()).replace(Unfit, ".");
    const QString Name = QString(AppOptions->DatabaseFolder()).remove(Unfit).remove('.');
    return GetShellFolderPath("AppData") + "QuarnelPharma/" + (Host.isEmpty() ? "local" : Host) + '/' + Name +
           ".txt";
}

void SaveDocumentCountsSnapshot()
{
    static QPointer<TDocumentCounter> Counter;
    if (!Counter)
        Counter = new TDocumentCounter(*DM);
    Counter->CountIfDue();
}

bool IsRecoveryCheckPassed()
{
    QFile File(DocumentCountsFile());
    if (!File.open(QFile::ReadOnly))
        return true;
    QHash<QString, std::pair<QDateTime, int>> Noted;
    for (const QString& Line : QString::fromLatin1(File.readAll()).split('\n'))
        if (const QStringList Parts = Line.trimmed().split(';'); Parts.size() > 3)
            Noted[Parts[0]] = {
                QDateTime::fromString(Parts[2], Parts[2].contains(' ') ? CountedMoment : CountedDay),
                Parts[3].toInt()};

    for (const auto Now = OpenQuery(DocumentCountsSql); !Now->IsEof(); Now->Next()) {
        const auto [Newest, Count] = Noted.value(Now->Field(0).AsString());
        const bool IsOlder =
            Newest.isValid() && (Now->Field(2).IsNull() || Now->Field(2).AsDateTime() < Newest);
        if (IsOlder && Count - Now->Field(3).AsInteger() >= std::max(GeneralOptions->RecoveryCheckDiff(), 1))
            return false;
    }
    return true;
}
