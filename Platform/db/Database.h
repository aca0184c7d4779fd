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
    bool IsConnected() const;
    const QString& Path() const { return FPath; }

    // Raises when the server no longer answers.
    void Ping();

    // Stops the statement that another thread runs here; it raises there.
    void CancelWork();

signals:
    void Disconnecting();

private:
    friend class TTransaction;
    friend class TStatement;
    friend class TDatabaseEvents;
    struct THandle;

    std::unique_ptr<THandle> FHandle;
    std::vector<TTransaction*> FTransactions;
    QString FPath, FUser, FPassword;
};

// A unit of work: read committed, with the last committed version of each row, waiting for rows that others
// hold. The first statement starts it. CommitRetaining and RollbackRetaining end the unit but keep the
// transaction and its open queries.
class TTransaction {
public:
    enum class EWait { Wait, NoWait };

    explicit TTransaction(TDatabase& Database, EWait Wait = EWait::Wait);
    ~TTransaction(); // rolls back what was not committed
    TTransaction(const TTransaction&) = delete;
    TTransaction& operator=(const TTransaction&) = delete;

    void Start();
    void Commit();
    void Rollback();
    void CommitRetaining();
    void RollbackRetaining();
    bool IsActive() const;

    TDatabase& Database() const { return FDatabase; }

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
};
