#pragma once

#include <QString>
#include <QStringList>

#include <optional>

// A statement as the server takes it, a question mark for each ":NAME" of the
// text, and the names in their order. A name may stand at several places.
// Texts in quotes, comments and the bodies of procedures are left alone.
struct TParsedSql {
    explicit TParsedSql(const QString& Text);

    QString Sql;
    QStringList Names; // upper case, one per question mark
};

// The statements of a script, without their terminators; SET TERM changes the terminator.
QStringList SplitScript(const QString& Script);

// Sorts a SELECT in another order: replaces what stands behind its ORDER BY, or adds one.
QString Ordered(const QString& Select, const QString& OrderBy);

// A SELECT taken apart at the place for another condition. Its rows must be those of its tables: one that
// groups, counts or numbers rows can't be taken apart.
struct TPlainSelect {
    QStringList Columns; // with their names
    QString Head;        // up to the condition
    QString Where;       // may be empty
    QString OrderBy;     // begins with these words

    QString With(const QString& Condition) const;
};
std::optional<TPlainSelect> ReadPlainSelect(const QString& Select);
