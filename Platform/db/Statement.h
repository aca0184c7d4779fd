#pragma once

#include "Platform/db/Column.h"
#include "Platform/db/SqlText.h"

#include <QVariant>

#include <memory>

class TTransaction;

// One prepared statement: bind its named parameters, execute, fetch row by row. This is the lowest floor;
// data sets and the routines for single values stand on it.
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

    // A value travels as what it is; the server converts it to what the column needs. A truth value becomes
    // 'T' or 'F' where the column is text. Names that the statement lacks are an error; those never bound are
    // null.
    void Bind(const QString& Name, const QVariant& Value);
    void Bind(int Position, const QVariant& Value);
    bool HasParameter(const QString& Name) const { return FParsed.Names.contains(Name, Qt::CaseInsensitive); }
    const QString& Text() const { return FText; }
    const QStringList& ParameterNames() const { return FParsed.Names; }

    void Execute();
    bool Fetch();
    void CloseCursor();
    bool ReturnsRows() const { return !FColumns.empty(); }
    qint64 AffectedRows() const;

    const TColumns& Columns() const { return FColumns; }
    QVariant Value(int Column) const;
    QVariant Value(const QString& Name) const;

    // The fetched row as the server wrote it, laid out as the columns say.
    const char* Row() const { return FRow.get(); }
    TTransaction& Transaction() const { return FTransaction; }

private:
    struct THandle;

    void ReadColumns();

    TTransaction& FTransaction;
    QString FText;
    TParsedSql FParsed;
    std::vector<QVariant> FValues;
    TColumns FColumns;
    std::unique_ptr<char[]> FRow;
    bool FHasCursor = false;
    bool FSingleRowWaits = false;
    std::unique_ptr<THandle> FHandle;
};
