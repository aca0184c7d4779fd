#include "Platform/db/Database.h"

#include "Platform/db/DatabaseError.h"
#include "Platform/db/Handles.h"
#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"

#include <csignal>

namespace {

// Connecting, the client library takes over the signals that end a program: Ctrl+C would close the database
// and leave the windows open without it.
class TKeepSignals {
public:
    TKeepSignals() = default;
    Q_DISABLE_COPY_MOVE(TKeepSignals)
    ~TKeepSignals()
    {
        std::signal(SIGINT, FInterrupt);
        std::signal(SIGTERM, FTerminate);
    }

private:
    void (*const FInterrupt)(int) = std::signal(SIGINT, SIG_DFL);
    void (*const FTerminate)(int) = std::signal(SIGTERM, SIG_DFL);
};

Fb::TParameterBlock OptionsFor(const QString& User)
{
    Fb::TParameterBlock Options{isc_dpb_version1};
    Options.Add(isc_dpb_utf8_filename, {})
        .Add(isc_dpb_lc_ctype, "WIN1251")
        .Add(isc_dpb_sql_dialect, QByteArray(1, SQL_DIALECT_V6))
        .Add(isc_dpb_user_name, User.toUtf8())
        .Add(isc_dpb_config, Fb::LoginRules);
    return Options;
}

// The version of the server's files, which tells that of the server; 0 when it is unknown.
int AskFilesVersion(Fb::IAttachment& Attachment, auto& Status)
{
    constexpr unsigned char Items[] = {isc_info_ods_version, isc_info_end};
    constexpr int HeadOfAnswer = 3;
    unsigned char Answer[64] = {};
    Attachment.getInfo(&Status, sizeof Items, Items, sizeof Answer, Answer);
    return Answer[0] == isc_info_ods_version ? Answer[HeadOfAnswer] : 0;
}

// Later servers answer sums and moments in kinds of value that this program doesn't know, so that each would
// read as nothing.
void CheckServer(Fb::IAttachment& Attachment)
{
    constexpr int FilesOfFirebird3 = 12;
    Fb::TStatus Status;
    if (AskFilesVersion(Attachment, Status) > FilesOfFirebird3)
        throw EDatabaseError(
            "Сървърът на базата данни е по-нов от Firebird 3, а програмата работи само с него. "
            "Инсталирайте Firebird 3 (64-битовия, от firebirdsql.org) вместо този.",
            {}, 0, 0);
}

} // namespace

void TServerCall::checkException(TServerCall* Call)
try {
    TStatus::checkException(Call);
} catch (const EDatabaseError& Refusal) {
    if (!Refusal.IsConnectionLost())
        try {
            TStatus Status;
            Call->FConnection.ping(&Status);
        } catch (const EDatabaseError& Cause) {
            if (Cause.IsConnectionLost())
                throw;
        }
    throw;
}

TDatabase::TDatabase(QObject* Owner) : QObject(Owner), FHandle(std::make_unique<THandle>()) {}

TDatabase::~TDatabase()
{
    Disconnect();
}

void TDatabase::Connect(const QString& Path, const QString& User, const QString& Password)
{
    Check(!IsConnected(), "Database component is already connected!!!");
    Fb::TParameterBlock Options = OptionsFor(User);
    Options.Add(isc_dpb_connect_timeout, Fb::Seconds(PatienceSeconds));
    if (!Password.isEmpty())
        Options.Add(isc_dpb_password, Password.toUtf8());
    FPath = Path; // noted first: Reconnect() needs it even when the server isn't there yet
    FUser = User;
    FPassword = Password;
    Fb::TStatus Status;
    const TKeepSignals Signals;
    FHandle->Attachment.reset(
        Fb::Provider().attachDatabase(&Status, Path.toUtf8().constData(), Options.Size(), Options.Data()));
    FHandle->Prepared = std::make_shared<TPreparedStatements>();
    try {
        CheckServer(*FHandle->Attachment);
    } catch (const EDatabaseError&) {
        Disconnect();
        throw;
    }
}

void TDatabase::Create(const QString& Path)
{
    Check(!IsConnected(), "Database component is already connected!!!");
    Fb::TParameterBlock Options = OptionsFor("SYSDBA");
    Options.Add(isc_dpb_set_db_charset, "WIN1251");
    Fb::TStatus Status;
    const TKeepSignals Signals;
    FHandle->Attachment.reset(
        Fb::Provider().createDatabase(&Status, Path.toUtf8().constData(), Options.Size(), Options.Data()));
    FHandle->Prepared = std::make_shared<TPreparedStatements>();
    FPath = Path;
    FUser = "SYSDBA";
    FPassword.clear();
}

void TDatabase::Disconnect()
{
    if (!IsConnected())
        return;
    try {
        if (FHandle->Watch) // a silent server is given up by this; the farewells below would wait for it
            Ping();
    } catch (const EDatabaseError&) {
    }
    emit Disconnecting();
    for (TTransaction* Transaction : FTransactions)
        Transaction->Forget();
    FHandle->Watch.reset();
    FHandle->Prepared.reset();
    FHandle->ProcedureInputs.clear();
    Fb::TStatus Status;
    Fb::IAttachment* Attachment = FHandle->Attachment.release();
    try {
        Attachment->detach(&Status);
    } catch (const EDatabaseError&) { // the server is gone already
        Attachment->release();
    }
}

void TDatabase::Reconnect()
{
    Disconnect();
    Connect(QString(FPath), QString(FUser), QString(FPassword));
    emit Reconnected();
}

void TDatabase::Drop()
{
    TDatabase Only;
    Only.ConnectLike(*this);
    Disconnect();
    Fb::TStatus Status;
    Only.FHandle->Attachment->dropDatabase(&Status);
    (void)Only.FHandle->Attachment.release(); // dropping the database has given the reference back
}

bool TDatabase::IsConnected() const
{
    return FHandle->Attachment != nullptr;
}

void TDatabase::Ping()
{
    TServerCall Status = FHandle->Call();
    FHandle->Attachment->ping(&Status);
}

void TDatabase::CancelWork()
{
    try {
        Fb::TStatus Status;
        FHandle->Attachment->cancelOperation(&Status, fb_cancel_raise);
    } catch (const EDatabaseError&) { // there was no statement to stop
    }
}

void TDatabase::TakeLateStop()
{
    try { // a ping would leave the stop to the next call
        TServerCall Status = FHandle->Call();
        AskFilesVersion(*FHandle->Attachment, Status);
    } catch (const EError&) { // the stop has hit this call; a lost connection shows at the next statement
    }
}

void TDatabase::WatchServer()
{
    TTransaction Reading(*this, TTransaction::EWait::ReadOnly);
    const QVariantList Mine = FirstRow(
        Reading,
        "SELECT CURRENT_CONNECTION, RDB$GET_CONTEXT('SYSTEM', 'NETWORK_PROTOCOL') FROM RDB$DATABASE");
    if (Mine[1].isNull()) // the engine runs inside the program
        return;
    const auto IsWorking = [Path = FPath, User = FUser, Password = FPassword, Connection = Mine[0]] {
        try {
            TDatabase Side;
            Side.Connect(Path, User, Password);
            TTransaction Asking(Side, TTransaction::EWait::ReadOnly);
            return !FirstRow(Asking, "SELECT 1 FROM MON$ATTACHMENTS WHERE MON$ATTACHMENT_ID = :ID",
                             {{"ID", Connection}})
                        .isEmpty();
        } catch (const EDatabaseError& Error) { // a refusal, too, shows that the server works
            return !Error.IsConnectionLost();
        }
    };
    const auto BreakOff = [this] {
        try {
            Fb::TStatus Status;
            FHandle->Attachment->cancelOperation(&Status, fb_cancel_abort);
        } catch (const EDatabaseError&) { // the connection has broken by itself
        }
    };
    FHandle->Watch = std::make_unique<TServerWatch>(FHandle->Calls, std::chrono::seconds(PatienceSeconds),
                                                    IsWorking, BreakOff);
}

TTransaction::TTransaction(TDatabase& Database, EWait Wait)
    : FDatabase(Database), FHandle(std::make_unique<THandle>()), FWait(Wait)
{
    FDatabase.FTransactions.push_back(this);
}

TTransaction::~TTransaction()
{
    Forget();
    std::erase(FDatabase.FTransactions, this);
}

void TTransaction::Start()
{
    if (IsActive())
        return;
    Check(FDatabase.IsConnected(), "Database is not connected");
    Fb::TParameterBlock Options =
        FWait == EWait::Snapshot
            ? Fb::TParameterBlock{isc_tpb_version3, isc_tpb_concurrency, isc_tpb_read}
            : Fb::TParameterBlock{isc_tpb_version3, isc_tpb_read_committed, isc_tpb_rec_version,
                                  static_cast<char>(FWait == EWait::ReadOnly ? isc_tpb_read : isc_tpb_write),
                                  static_cast<char>(FWait == EWait::Wait ? isc_tpb_wait : isc_tpb_nowait)};
    if (FWait == EWait::Wait)
        Options.Add(isc_tpb_lock_timeout, Fb::Seconds(FDatabase.PatienceSeconds));
    TServerCall Status = FDatabase.FHandle->Call();
    FHandle->Transaction.reset(
        FDatabase.FHandle->Attachment->startTransaction(&Status, Options.Size(), Options.Data()));
}

bool TTransaction::IsActive() const
{
    return FHandle->Transaction != nullptr;
}

void TTransaction::Commit()
{
    if (!IsActive())
        return;
    TServerCall Status = FDatabase.FHandle->Call();
    FHandle->Transaction->commit(&Status);
    (void)FHandle->Transaction.release(); // the commit gave the reference back
}

void TTransaction::Rollback()
{
    if (!IsActive())
        return;
    TServerCall Status = FDatabase.FHandle->Call();
    FHandle->Transaction->rollback(&Status);
    (void)FHandle->Transaction.release();
}

QStringList TTransaction::ProcedureInputs(const QString& Procedure)
{
    auto& Known = FDatabase.FHandle->ProcedureInputs;
    if (const auto Found = Known.constFind(Procedure); Found != Known.cend())
        return *Found;
    QStringList Inputs;
    ForEachRow(*this,
               R"(SELECT RDB$PARAMETER_NAME
                  FROM RDB$PROCEDURE_PARAMETERS
                  WHERE RDB$PROCEDURE_NAME = :NAME AND RDB$PARAMETER_TYPE = 0
                  ORDER BY RDB$PARAMETER_NUMBER)",
               {{"NAME", Procedure.toUpper()}},
               [&](const TStatement& Row) { Inputs += Row.Value(0).toString(); });
    Known.insert(Procedure, Inputs);
    return Inputs;
}

// Rolls back without complaint: the object goes, or the connection does.
void TTransaction::Forget()
{
    try {
        Rollback();
    } catch (const EDatabaseError&) {
        FHandle->Transaction.reset();
    }
}

QByteArray TTransaction::ReadBlob(quint64 Id)
{
    Start();
    ISC_QUAD Quad;
    memcpy(&Quad, &Id, sizeof Quad);
    TServerCall Status = FDatabase.FHandle->Call();
    Fb::TRef<Fb::IBlob> Blob(
        FDatabase.FHandle->Attachment->openBlob(&Status, FHandle->Transaction.get(), &Quad, 0, nullptr));
    QByteArray Result;
    char Buffer[32768];
    unsigned Length = 0;
    for (;;) {
        const int Answer = Blob->getSegment(&Status, sizeof Buffer, Buffer, &Length);
        if (Answer == Fb::IStatus::RESULT_NO_DATA)
            break;
        Result.append(Buffer, static_cast<int>(Length));
    }
    Blob->close(&Status);
    (void)Blob.release(); // a closed blob gives its reference back
    return Result;
}

quint64 TTransaction::WriteBlob(QByteArrayView Bytes)
{
    Start();
    ISC_QUAD Quad{};
    TServerCall Status = FDatabase.FHandle->Call();
    Fb::TRef<Fb::IBlob> Blob(
        FDatabase.FHandle->Attachment->createBlob(&Status, FHandle->Transaction.get(), &Quad, 0, nullptr));
    constexpr qsizetype Largest = 32768;
    for (qsizetype Done = 0; Done < Bytes.size(); Done += Largest)
        Blob->putSegment(&Status, static_cast<unsigned>(qMin(Largest, Bytes.size() - Done)),
                         Bytes.data() + Done);
    Blob->close(&Status);
    (void)Blob.release(); // a closed blob gives its reference back
    quint64 Id;
    memcpy(&Id, &Quad, sizeof Id);
    return Id;
}
