#include "Platform/db/DatabaseService.h"

#include "Platform/db/Database.h"
#include "Platform/db/DatabaseError.h"
#include "Platform/db/FirebirdApi.h"
#include "Platform/files/Files.h"

#include <QCoreApplication>
#include <QDataStream>
#include <QDeadlineTimer>
#include <QProcess>
#include <QScopeGuard>
#include <QStorageInfo>
#include <QtEndian>
#include <QThread>

#include <clocale>
#include <filesystem>
#include <mutex>

#ifdef Q_OS_WIN
#include <fcntl.h>
#include <io.h>
#endif

namespace {

const QByteArray OwnService = "service_mgr";
const char RestorerWord[] = "--restore-database";

// Inside a request the length of a text takes two bytes, and a number takes four.
QByteArray Text(char Tag, const QByteArray& Bytes)
{
    QByteArray Result(3, Tag);
    qToLittleEndian(static_cast<quint16>(Bytes.size()), Result.data() + 1);
    return Result + Bytes;
}

QByteArray NumberItem(char Tag, quint32 Value)
{
    QByteArray Result(5, Tag);
    qToLittleEndian(Value, Result.data() + 1);
    return Result;
}

QByteArray BackupRequest(const QString& File, const QString& Into)
{
    return QByteArray(1, isc_action_svc_backup) + Text(isc_spb_dbname, File.toUtf8()) +
           Text(isc_spb_bkp_file, Into.toUtf8()) + NumberItem(isc_spb_options, isc_spb_bkp_ignore_limbo);
}

// Inside the program a service works on a thread that the engine starts and never waits for. Were the engine
// unloaded at the program's end before that thread has taken its last steps, the program would crash. Windows
// ends all threads first, and has no such list of them.
class TServiceThreads {
public:
    static void NoteThatOf(const std::function<void()>& Start)
    {
        static TServiceThreads Threads; // made after the engine was loaded, so it goes before the engine does
        const std::lock_guard Alone(Threads.FMutex);
        const QStringList Before = Running();
        Start();
        const QStringList After = Running();
        const auto IsNew = [&](const QString& Thread) { return !Before.contains(Thread); };
        if (const auto First = std::ranges::find_if(After, IsNew); First != After.end())
            Threads.FNoted += *First;
    }

private:
    ~TServiceThreads()
    {
        const QDeadlineTimer Patience(std::chrono::seconds(15));
        for (const QString& Thread : std::as_const(FNoted))
            while (Running().contains(Thread) && !Patience.hasExpired())
                QThread::msleep(5);
    }

    static QStringList Running() // the oldest first
    {
        QStringList Threads;
        std::error_code NoList;
        for (const auto& Each : std::filesystem::directory_iterator("/proc/self/task", NoList))
            Threads += QString::fromStdString(Each.path().filename().string());
        return Threads;
    }

    std::mutex FMutex;
    QStringList FNoted;
};

// For a backup that the engine writes. On Windows it takes no file that somebody has open, as a virus scanner
// has each new one; elsewhere the one that it made would be readable for all.
QString FreeFileBeside(const QString& FileName)
{
    const QString Name = FreeNameBeside(FileName);
#ifndef Q_OS_WIN
    QFile New(Name);
    if (!New.open(QIODevice::WriteOnly | QIODevice::NewOnly, QFile::ReadOwner | QFile::WriteOwner))
        return {};
#endif
    return Name;
}

} // namespace

// One piece of work, on a connection of its own: a connection whose work has failed stays busy for a moment.
class TDatabaseService::TRun {
public:
    struct TAnswer {
        QByteArray Output;
        qint64 Wanted = 0; // bytes of input that the service asks for
        bool HasMore = false;
        bool IsRunning = false;
    };
    static constexpr qint64 Portion = 60000;

    TRun(const TDatabaseService& Of, const QByteArray& Request)
        : FService(Fb::Provider().attachServiceManager(&FStatus, Of.FAddress.constData(), Size(Of.FLogin),
                                                       Data(Of.FLogin)))
    {
        const auto Start = [&] { FService->start(&FStatus, Size(Request), Data(Request)); };
        if (Of.FAddress == OwnService)
            TServiceThreads::NoteThatOf(Start);
        else
            Start();
    }

    TAnswer Ask(const QByteArray& Items, const QByteArray& Sent = {})
    {
        unsigned char Buffer[Portion];
        FService->query(&FStatus, Size(Sent), Data(Sent), Size(Items), Data(Items), sizeof Buffer, Buffer);
        TAnswer Answer;
        for (const unsigned char* At = Buffer; At < std::end(Buffer) && *At != isc_info_end;)
            switch (const unsigned char Item = *At++) {
            case isc_info_svc_line:
            case isc_info_svc_to_eof:
                Answer.Output =
                    QByteArray(reinterpret_cast<const char*>(At) + 2, qFromLittleEndian<quint16>(At));
                At += 2 + Answer.Output.size();
                break;
            case isc_info_svc_stdin:
            case isc_info_svc_running:
                if (Item == isc_info_svc_stdin)
                    Answer.Wanted = qFromLittleEndian<quint32>(At);
                else
                    Answer.IsRunning = qFromLittleEndian<quint32>(At) != 0;
                At += 4;
                break;
            default: // the answer is cut short, or there is none yet
                Answer.HasMore = true;
            }
        Answer.HasMore |= !Answer.Output.isEmpty() || Answer.Wanted > 0;
        return Answer;
    }

    // A service goes on after its last output, and may tell only then that it has failed.
    void AwaitEnd(const std::function<void()>& Meanwhile = [] {})
    {
        for (; Ask(QByteArray(1, isc_info_svc_running)).IsRunning; QThread::msleep(5))
            Meanwhile();
    }

    void CopyWrittenFile(const QString& Name, QIODevice& Target, const TProgress& Progress)
    {
        AwaitEnd([&] {
            if (Progress)
                Progress(QFileInfo(Name).size());
        });
        QFile Whole(Name);
        Check(Whole.open(QIODevice::ReadOnly), "The backup can't be read: " + Whole.errorString());
        for (qint64 Left = Whole.size(); Left > 0;) {
            const QByteArray Bytes = Whole.read(1 << 20);
            Check(!Bytes.isEmpty(), "The backup can't be read: " + Whole.errorString());
            WriteAll(Target, Bytes);
            Left -= Bytes.size();
        }
        if (Progress)
            Progress(Target.pos());
    }

    // When the target can't be written, the service goes on
    // regardless and keeps the database in use until its end.
    void CopyOutput(QIODevice& Target, const TProgress& Progress)
    {
        std::exception_ptr Unwritten;
        for (TAnswer Answer; (Answer = Ask(QByteArray(1, isc_info_svc_to_eof))).HasMore;) {
            try {
                if (!Unwritten)
                    WriteAll(Target, Answer.Output);
            } catch (const EError&) {
                Unwritten = std::current_exception();
            }
            if (Progress)
                Progress(Target.pos());
        }
        AwaitEnd();
        if (Unwritten)
            std::rethrow_exception(Unwritten);
    }

private:
    static unsigned Size(const QByteArray& Bytes) { return static_cast<unsigned>(Bytes.size()); }
    static const unsigned char* Data(const QByteArray& Bytes)
    {
        return reinterpret_cast<const unsigned char*>(Bytes.constData());
    }

    Fb::TStatus FStatus;
    const Fb::TRef<Fb::IService> FService;
};

TDatabaseService::TDatabaseService(const QString& Host, const QString& User, const QString& Password)
    : FAddress(Host.isEmpty() ? OwnService : Host.toUtf8() + ':' + OwnService)
{
    Fb::TParameterBlock Login{isc_spb_version, isc_spb_current_version};
    Login.Add(isc_spb_utf8_filename, {}); // paths and names may have Cyrillic letters
    Login.Add(isc_spb_user_name, User.toUtf8());
    Login.Add(isc_spb_config, Fb::LoginRules);
    Login.Add(isc_spb_connect_timeout, Fb::Seconds(TDatabase().PatienceSeconds));
    if (!Password.isEmpty())
        Login.Add(isc_spb_password, Password.toUtf8());
    FLogin = Login.Bytes();
}

void TDatabaseService::SetForcedWrites(const QString& File, bool On) const
{
    QByteArray Mode(2, isc_spb_prp_write_mode);
    Mode[1] = static_cast<char>(On ? isc_spb_prp_wm_sync : isc_spb_prp_wm_async);
    TRun(*this, QByteArray(1, isc_action_svc_properties) + Text(isc_spb_dbname, File.toUtf8()) + Mode)
        .AwaitEnd();
}

// The service hands its output over a kilobyte at a time, which doubles the time. Inside the program it can
// write a file, if there is room for one beside the database.
void TDatabaseService::Backup(const QString& File, QIODevice& Target, const TProgress& Progress) const
{
    const bool HasRoom =
        FAddress == OwnService && QStorageInfo(File).bytesAvailable() > 2 * QFileInfo(File).size();
    const QString Between = HasRoom ? FreeFileBeside(File) : QString();
    if (Between.isEmpty())
        return TRun(*this, BackupRequest(File, "stdout")).CopyOutput(Target, Progress);
    const auto Removing = qScopeGuard([&] { RemoveFile(Between); });
    TRun(*this, BackupRequest(File, Between)).CopyWrittenFile(Between, Target, Progress);
}

void TDatabaseService::RestoreHere(QIODevice& Source, const QString& File, EOldFile OldFile,
                                   const TProgress& Progress) const
{
    TRun Run(*this, QByteArray(1, isc_action_svc_restore) + Text(isc_spb_bkp_file, "stdin") +
                        Text(isc_spb_dbname, File.toUtf8()) +
                        NumberItem(isc_spb_options,
                                   OldFile == EOldFile::Replace ? isc_spb_res_replace : isc_spb_res_create));
    const QByteArray Items = QByteArray(1, isc_info_svc_stdin) + char(isc_info_svc_line);
    QByteArray Sent =
        NumberItem(isc_info_svc_timeout, 1).insert(1, "\4\0", 2); // a second at most: progress must be told
    const qsizetype Head = Sent.size();
    for (TRun::TAnswer Answer; (Answer = Run.Ask(Items, Sent)).HasMore;) {
        Sent.truncate(Head);
        if (Answer.Wanted > 0) // an empty text tells that the backup has ended
            Sent += Text(isc_info_svc_line, Source.read(std::min(Answer.Wanted, TRun::Portion)));
        if (Progress)
            Progress(Source.pos());
    }
    Run.AwaitEnd();
}

// A second run of the program restores. Its input is what to do, and then the backup; its output is what the
// engine has refused.
void TDatabaseService::Restore(QIODevice& Source, const QString& File, EOldFile OldFile,
                               const TProgress& Progress) const
{
    if (FAddress != OwnService)
        return RestoreHere(Source, File, OldFile, Progress);
    const auto TellProgress = [&] {
        if (Progress)
            Progress(Source.pos());
    };
    constexpr int Pause = 100;
    QProcess Restorer;
    Restorer.start(QCoreApplication::applicationFilePath(), {RestorerWord});
    QDataStream Request(&Restorer);
    Request << FLogin << File << (OldFile == EOldFile::Replace);
    for (QByteArray Bytes; Restorer.state() != QProcess::NotRunning;) {
        if (Restorer.bytesToWrite() == 0) {
            if ((Bytes = Source.read(1 << 20)).isEmpty())
                break;
            Restorer.write(Bytes);
        }
        Restorer.waitForBytesWritten(Pause);
        TellProgress();
    }
    Restorer.closeWriteChannel();
    while (Restorer.state() != QProcess::NotRunning && !Restorer.waitForFinished(Pause))
        TellProgress();
    if (Restorer.exitStatus() == QProcess::NormalExit && Restorer.exitCode() == 0 &&
        Restorer.error() != QProcess::FailedToStart)
        return;
    QDataStream Answer(QByteArray::fromBase64(Restorer.readAllStandardOutput()));
    QString Message, ServerText;
    int Code = 0, SqlCode = 0;
    Answer >> Message >> ServerText >> Code >> SqlCode;
    if (Message.isEmpty())
        throw EError("Възстановяването е прекъснато. Опитайте отново.");
    throw EDatabaseError(Message, ServerText, Code, SqlCode);
}

std::optional<int> RunAsRestorer(int Count, char** Words)
{
    if (Count != 2 || qstrcmp(Words[1], RestorerWord) != 0)
        return std::nullopt;
#ifdef Q_OS_WIN
    _setmode(_fileno(stdin), _O_BINARY);
#else
    std::setlocale(LC_CTYPE, "C.UTF-8"); // the engine reads by it where this program was started
#endif
    QFile Input, Output;
    if (!Input.open(stdin, QIODevice::ReadOnly) || !Output.open(stdout, QIODevice::WriteOnly))
        return 1;
    TDatabaseService Service;
    QString File;
    bool ReplacesOld = false;
    QDataStream Request(&Input);
    Request >> Service.FLogin >> File >> ReplacesOld;
    try {
        Service.RestoreHere(
            Input, File,
            ReplacesOld ? TDatabaseService::EOldFile::Replace : TDatabaseService::EOldFile::Refuse, {});
        return 0;
    } catch (const EDatabaseError& Error) {
        QByteArray Bytes;
        QDataStream Answer(&Bytes, QIODevice::WriteOnly);
        Answer << Error.Message() << Error.ServerText() << Error.Code() << Error.SqlCode();
        Output.write(Bytes.toBase64());
        return 1;
    }
}
