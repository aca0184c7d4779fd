#pragma once

#include "Platform/db/Column.h"
#include "Platform/db/FirebirdApi.h"
#include "Platform/db/SqlText.h"

#include <QCache>

#include <mutex>

// What preparing a text gives.
struct TPreparedStatement {
    explicit TPreparedStatement(const QString& Sql) : Text(Sql), Parsed(Sql) {}

    QString Text;
    TParsedSql Parsed;
    Fb::TRef<Fb::IStatement> Statement;
    Fb::TRef<Fb::IMessageMetadata> Input, Output;
    TColumns Columns;
    bool HasCursor = false;
    bool ChangesSchema = false;
    bool Commits = false, RollsBack = false;
    Fb::TRef<Fb::IResultSet> Cursor; // while it is read
};

// The statements of a connection that nobody uses now, by their texts: preparing costs more than most of them
// take to run. The longest unused go first.
class TPreparedStatements {
public:
    std::unique_ptr<TPreparedStatement> Take(const QString& Sql)
    {
        const std::lock_guard Guard(FMutex);
        return std::unique_ptr<TPreparedStatement>(FUnused.take(Sql));
    }

    void Keep(std::unique_ptr<TPreparedStatement> Prepared)
    {
        const std::lock_guard Guard(FMutex);
        const QString Sql = Prepared->Text;
        FUnused.insert(Sql, Prepared.release());
    }

    void Clear()
    {
        const std::lock_guard Guard(FMutex);
        FUnused.clear();
    }

private:
    std::mutex FMutex; // a search hands its statement over to another thread
    QCache<QString, TPreparedStatement> FUnused{300};
};
