#pragma once

#include "Platform/db/Database.h"
#include "Platform/db/RowStore.h"
#include "Platform/db/Statement.h"

#include <QHash>
#include <QThread>

#include <optional>

// Searches while the user types on: a SELECT runs on a thread and a connection
// of its own, and its first rows arrive when the program has time for them. It
// sees what has been committed. A new search drops the one before.
class TBackgroundSelect : public QObject {
    Q_OBJECT

public:
    // What a search found. More rows come from its statement, whatever is searched meanwhile.
    struct TFound {
        std::shared_ptr<TTransaction> Transaction;
        std::unique_ptr<TStatement> Statement; // null when the search failed
        TRowStore Rows;
        bool HasMore = true;
    };

    explicit TBackgroundSelect(const TDatabase& Database) : FDatabase(Database) {}
    ~TBackgroundSelect() override;

    void Start(const QString& Sql, const QHash<QString, QVariant>& Params);
    void Stop(); // nothing arrives any more
    bool IsRunning() const { return FWanted.has_value(); }

    static constexpr int FirstRows = 200; // more than a window reads ahead

signals:
    void Found(TBackgroundSelect::TFound& Rows);

private:
    struct TConnection;
    struct TRequest {
        QString Sql;
        QHash<QString, QVariant> Params;
    };

    void Run();
    void Finished(quint64 Number, TFound& Rows);
    static TFound Select(const std::shared_ptr<TConnection>& Connection, const TDatabase& Like,
                         const TRequest& Request);

    const TDatabase& FDatabase;
    std::shared_ptr<TConnection> FConnections[2]; // one may be showing its rows while the other searches
    std::shared_ptr<TConnection> FWorking;
    std::optional<TRequest> FWanted;
    quint64 FNumber = 0; // of the search whose rows are wanted
    std::unique_ptr<QThread> FThread;
};
