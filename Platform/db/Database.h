#pragma once

#include <QByteArray>
#include <QObject>
#include <QString>

#include <memory>
#include <vector>

class TTransaction;

// One connection to a database. The path is a file ("/var/tavorin/TAVORIN.GDB": the engine runs inside the
// program) or a server's ("server:D:\Data\TAVORIN.GDB"). Texts travel as Windows-1251.
class TDatabase : public QObject {
    Q_OBJECT

public:
    explicit TDatabase(QObject* Owner = nullptr);
    ~TDatabase() override;

    // The embedded engine asks for no password.
    void Connect(const QString& Path, const QString& User = "SYSDBA", const QString& Password = {});
    // An empty database at that path, connected. The schema is made by Database/create.
    void Create(const QString& Path);
    // Another connection to the same database, for the same user.
    void ConnectLike(const TDatabase& Other) { Connect(Other.FPath, Other.FUser, Other.FPassword); }
    void Disconnect();
    void Reconnect(); // to the same database; what is on the screen is read anew
    void Drop();      // disconnects, and deletes the file
    bool IsConnected() const;
    const QString& Path() const { return FPath; }

    // Raises when the server no longer answers.
    void Ping();

    // Stops the statement that another thread runs here; the statement then raises there.
    void CancelWork();
    // Takes up a stop that came just after the end of its statement and would hit the next one.
    void TakeLateStop();

    // How long a transaction waits for a row that another one
    // holds, and a watched connection for a silent server.
    int PatienceSeconds = 15;

    // From now on a server that falls silent is a lost connection. Long work on a living server goes on.
    void WatchServer();

signals:
    void Disconnecting();
    void Reconnected();

private:
    friend class TTransaction;
    friend class TStatement;
    friend class TDatabaseEvents;
    struct THandle;

    std::unique_ptr<THandle> FHandle;
    std::vector<TTransaction*> FTransactions;
    QString FPath, FUser, FPassword;
};

// Read committed, with the last committed version of each row. The first statement starts it.
class TTransaction {
public:
    // Wait waits for rows that others hold, NoWait fails at once. ReadOnly can't write and therefore may stay
    // open all day without keeping old versions of rows alive. These three see what others commit meanwhile,
    // even in the middle of a statement; a Snapshot reads all as it was when it began.
    enum class EWait { Wait, NoWait, ReadOnly, Snapshot };

    explicit TTransaction(TDatabase& Database, EWait Wait = EWait::Wait);
    ~TTransaction(); // rolls back what was not committed
    TTransaction(const TTransaction&) = delete;
    TTransaction& operator=(const TTransaction&) = delete;

    void Start();
    void Commit();
    void Rollback();
    bool IsActive() const;

    TDatabase& Database() const { return FDatabase; }

    // Until it is called with null, whatever is executed in this transaction runs in the stand-in. Queries
    // that were open before go on here.
    void HandOver(TTransaction* StandIn) { FStandIn = StandIn; }
    TTransaction& Acting() { return FStandIn ? *FStandIn : *this; }

    // The names of the inputs, in the order of their declaration.
    QStringList ProcedureInputs(const QString& Procedure);

    QByteArray ReadBlob(quint64 Id);
    quint64 WriteBlob(QByteArrayView Bytes);

private:
    friend class TDatabase;
    friend class TStatement;
    struct THandle;

    void Forget();

    TDatabase& FDatabase;
    std::unique_ptr<THandle> FHandle;
    EWait FWait;
    TTransaction* FStandIn = nullptr;
};
