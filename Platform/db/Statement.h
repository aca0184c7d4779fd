#pragma once

#include "Platform/db/Column.h"
#include "Platform/db/SqlText.h"

#include <QVariant>

#include <memory>

class TPreparedStatements;
class TTransaction;
struct TPreparedStatement;

// One prepared statement: bind its named parameters, execute, fetch row by row. This is the lowest floor;
// data sets and the routines for single values stand on it. A text that the connection has prepared before is
// not prepared again.
//
//     TStatement Statement(Transaction, "SELECT NAME FROM ARTICLE WHERE ID = :ID");
//     Statement.Bind("ID", 7);
//     Statement.Execute();
//     while (Statement.Fetch())
//         Names += Statement.Value(0).toString();
class TStatement {
public:
    TStatement(TTransaction& Transaction, const QString& Sql);
    ~TStatement();
    TStatement(const TStatement&) = delete;

    // A value travels as what it is; the server converts it to what the column
    // needs. A truth value becomes 'T' or 'F' where the column is text. Names
    // that the statement lacks are an error; those never bound are null.
    void Bind(const QString& Name, const QVariant& Value);
    void Bind(int Position, const QVariant& Value);
    const QString& Text() const;
    const QStringList& ParameterNames() const;

    void Execute();
    bool Fetch();
    void CloseCursor();
    bool ReturnsRows() const { return !Columns().empty(); }
    qint64 AffectedRows() const;

    const TColumns& Columns() const;
    QVariant Value(int Column) const;
    QVariant Value(const QString& Name) const;

    // The fetched row as the server wrote it, laid out as the columns say.
    const char* Row() const { return FRow.get(); }

    // The transaction that has executed the statement: a stand-in as long as that lives, else its own.
    TTransaction& Transaction() const;
    bool RanInStandIn() const { return FRanInStandIn; }

private:
    void Prepare(const QString& Sql);

    TTransaction& FTransaction;
    std::weak_ptr<TPreparedStatements> FKeeper;
    std::unique_ptr<TPreparedStatement> FPrepared;
    std::vector<QVariant> FValues;
    std::unique_ptr<char[]> FRow;
    bool FRanInStandIn = false;
    bool FSingleRowWaits = false;
};
