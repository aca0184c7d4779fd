#include "Src/documents/RecoveryCheck.h"

#include "Library/files/Folders.h"
#include "Platform/db/Routines.h"
#include "Platform/files/Files.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QPointer>
#include <QRegularExpression>

#include <future>

namespace {

struct TCountedTable {
    const char *Name, *Day;
};
constexpr TCountedTable CountedTables[] = {
    {"DELIVERY", "DEL_DATE"}, {"SALE", "SALE_DATE"}, {"INV_COR", "DOCUMENT_DATE"}};
const QString ReplacedAt = "SELECT VAR_VALUE FROM TVN_ENV_VARS WHERE VAR_NAME = :NAME";
const QString CountedDay = "dd.MM.yyyy", CountedMoment = "dd.MM.yyyy HH:mm:ss";

// A line for each kind: its name, the greatest ID, the newest date and the count. The last one tells when the
// database was replaced on purpose.
QByteArray CountDocuments(const TDatabase& Like)
{
    TDatabase Database;
    Database.ConnectLike(Like);
    Database.WatchServer();
    TTransaction Reading(Database);
    QString Lines;
    for (const auto& [Table, Day] : CountedTables) {
        const QVariantList Row =
            FirstRow(Reading, QString("SELECT MAX(ID), MAX(%1), COUNT(*) FROM %2").arg(Day, Table));
        const QDateTime Newest = Row[1].toDateTime();
        Lines += QString("%1;%2;%3;%4\r\n")
                     .arg(Table)
                     .arg(Row[0].toInt())
                     .arg(Newest.toString(Newest.time() == QTime(0, 0) ? CountedDay : CountedMoment))
                     .arg(Row[2].toInt());
    }
    Lines += DatabaseReplacedAt + ';' +
             FirstValue(Reading, ReplacedAt, {{"NAME", DatabaseReplacedAt}}).toString() + "\r\n";
    return Lines.toLatin1();
}

QList<QStringList> ReadNote()
{
    QList<QStringList> Lines;
    QFile File(DocumentCountsFile());
    if (File.open(QFile::ReadOnly))
        for (const QString& Line : QString::fromLatin1(File.readAll()).split('\n'))
            Lines += Line.trimmed().split(';');
    return Lines;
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
    std::future<void> FCounting; // its destructor waits for the count; after a failure the earlier note stays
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

// The program's start waits for this, so documents are counted only when the newest one is missing.
bool IsRecoveryCheckPassed()
{
    struct TNote {
        int ID = 0;
        QDateTime Newest = {};
        int Count = 0;
    };
    QHash<QString, TNote> Noted;
    for (const QStringList& Parts : ReadNote())
        if (Parts.size() > 3)
            Noted[Parts[0]] = {
                Parts[1].toInt(),
                QDateTime::fromString(Parts[2], Parts[2].contains(' ') ? CountedMoment : CountedDay),
                Parts[3].toInt()};

    for (const auto& [Table, Day] : CountedTables) {
        const TNote Note = Noted.value(Table);
        const auto IsMissing = [Table = Table](const QString& Column, const QVariant& Last) {
            return !QueryHasRows(QString("SELECT FIRST 1 ID FROM %1 WHERE %2 >= :LAST").arg(Table, Column),
                                 {{"LAST", Last}});
        };
        // A document may be dated a day ahead, so the ID is compared, too.
        const bool IsOlder =
            Note.Newest.isValid() && (IsMissing(Day, Note.Newest) || IsMissing("ID", Note.ID));
        if (IsOlder && Note.Count - GetQueryValue(QString("SELECT COUNT(*) FROM ") + Table).toInt() >=
                           std::max(GeneralOptions->RecoveryCheckDiff(), 1))
            return false;
    }
    return true;
}

bool WasReplacedOnPurpose()
{
    QString Noted;
    for (const QStringList& Parts : ReadNote())
        if (Parts[0] == DatabaseReplacedAt)
            Noted = Parts.value(1);
    return GetQueryValue(ReplacedAt, {{"NAME", DatabaseReplacedAt}}).toString() > Noted;
}
