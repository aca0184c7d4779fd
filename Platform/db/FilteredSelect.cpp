#include "Platform/db/FilteredSelect.h"

#include "Platform/db/SqlText.h"
#include "Platform/values/Errors.h"

#include <QRegularExpression>

namespace {

QString Operator(EIs Is)
{
    switch (Is) {
    case EIs::Containing:
        return " CONTAINING ";
    case EIs::OneOf:
        return " IN ";
    case EIs::Above:
        return " > ";
    case EIs::Below:
        return " < ";
    case EIs::AtLeast:
        return " >= ";
    case EIs::AtMost:
        return " <= ";
    }
    return {};
}

// Numbers become texts that can be compared with any letters, not only Latin ones.
QString AsText(const QString& Name, TFieldType Type)
{
    const bool IsText = Type == TFieldType::String || Type == TFieldType::Memo;
    return IsText ? Name : "CAST(" + Name + " AS VARCHAR(50) CHARACTER SET WIN1251)";
}

// A column's expression, without the name that the SELECT gives it.
QString Expression(const QString& Column, const QString& Name)
{
    const QRegularExpression Named("^(.+?)\\s+(AS\\s+)?\"?" + QRegularExpression::escape(Name) + "\"?$",
                                   QRegularExpression::CaseInsensitiveOption |
                                       QRegularExpression::DotMatchesEverythingOption);
    const auto Match = Named.match(Column);
    const QString Result = Match.hasMatch() ? Match.captured(1) : Column;
    return Result.contains(' ') ? '(' + Result + ')' : Result;
}

// Where a column is a SELECT of its own, the conditions stand inside the whole one. Around it, the server
// would compute all columns of all rows, and use no index.
std::optional<TPlainSelect> ReadInside(const QString& Select, const TFieldDefs& Columns)
{
    static const QRegularExpression Reckoned(R"(\(\s*SELECT\b)", QRegularExpression::CaseInsensitiveOption);
    auto Result = ReadPlainSelect(Select);
    if (!Result || Result->Columns.size() != static_cast<int>(Columns.size()) ||
        Result->Columns.filter(Reckoned).isEmpty())
        return {};
    return Result;
}

// A SELECT with the conditions that were added to it.
class TFiltering {
public:
    TFiltering(const QString& Select, const TFieldDefs& Columns, QHash<QString, QVariant>& Params);

    void Add(const TRowCondition& Condition);
    QString Sql(bool OnlyFirst) const;

private:
    QString Parameter(const QVariant& Value);
    QString Text(const QVariant& Value);
    QString ValueOf(const TRowCondition& Condition); // empty for "one of" an empty list
    void AddFirst(const QString& Field, const QString& Word);
    std::pair<QString, TFieldType> Find(const QString& Field) const;
    QString Rows(const QString& Condition) const;

    const TFieldDefs& FColumns;
    QHash<QString, QVariant>& FParams;
    int FParamCount = 0;
    QString FSelect;
    std::optional<TPlainSelect> FInside;
    QStringList FNames;    // of the columns, C1, C2...
    QStringList FCompared; // what conditions compare: the names, or expressions inside the SELECT
    QStringList FConditions;
    QStringList FEqual, FBeginSo; // what makes a row one of the first
};

TFiltering::TFiltering(const QString& Select, const TFieldDefs& Columns, QHash<QString, QVariant>& Params)
    : FColumns(Columns), FParams(Params), FSelect(Select.trimmed())
{
    if (FSelect.endsWith(';'))
        FSelect.chop(1);
    FInside = ReadInside(FSelect, Columns);
    for (const TFieldDef& Column : Columns) {
        FNames += "C" + QString::number(FNames.size() + 1);
        FCompared += FInside ? Expression(FInside->Columns[FCompared.size()], Column.Name) : FNames.last();
    }
}

QString TFiltering::Parameter(const QVariant& Value)
{
    const QString Name = "FILTER_" + QString::number(++FParamCount);
    FParams.insert(Name, Value);
    return ':' + Name;
}

// The server refuses texts that are longer than the column they are compared with.
QString TFiltering::Text(const QVariant& Value)
{
    return "CAST(" + Parameter(Value.toString().left(255)) + " AS VARCHAR(255) CHARACTER SET WIN1251)";
}

std::pair<QString, TFieldType> TFiltering::Find(const QString& Field) const
{
    const auto Column = std::find_if(FColumns.begin(), FColumns.end(), [&](const TFieldDef& Each) {
        return Each.Name.compare(Field, Qt::CaseInsensitive) == 0;
    });
    Check(Column != FColumns.end(), "Field not found: " + Field);
    return {FCompared[Column - FColumns.begin()], Column->Type};
}

QString TFiltering::ValueOf(const TRowCondition& Condition)
{
    if (Condition.Is == EIs::Containing)
        return Text(Condition.Value);
    if (Condition.Is != EIs::OneOf)
        return Parameter(Condition.Value);
    QStringList Values;
    for (const QVariant& Value : Condition.Value.toList())
        Values += Parameter(Value);
    return Values.isEmpty() ? QString() : '(' + Values.join(", ") + ')';
}

void TFiltering::Add(const TRowCondition& Condition)
{
    const QString Value = ValueOf(Condition);
    if (Value.isEmpty()) {
        FConditions += "(1 = 0)";
        return;
    }
    QStringList AnyOf;
    for (const QString& Field : Condition.Fields) {
        const auto& [Name, Type] = Find(Field);
        AnyOf +=
            (Condition.Is == EIs::Containing ? AsText(Name, Type) : Name) + Operator(Condition.Is) + Value;
    }
    FConditions += '(' + AnyOf.join(" OR ") + (Condition.ByNone ? ") IS NOT TRUE" : ")");
    for (const QString& Field : Condition.First)
        AddFirst(Field, Condition.Value.toString());
}

void TFiltering::AddFirst(const QString& Field, const QString& Word)
{
    const auto& [Name, Type] = Find(Field);
    if (Type != TFieldType::String)
        FEqual += Name + " = CAST(" + Parameter(Word.toLongLong()) + " AS BIGINT)";
    else if (Word.toUpper() != Word.toLower()) // letters have an index of their capitals
        FBeginSo += "UPPER(" + Name + ") STARTING WITH " + Text(Word.toUpper());
    else
        FBeginSo += Name + " STARTING WITH " + Text(Word);
}

QString TFiltering::Rows(const QString& Condition) const
{
    QStringList Shown;
    for (const TFieldDef& Column : FColumns)
        Shown += FNames[Shown.size()] + " AS \"" + QString(Column.Name).replace('"', "\"\"") + '"';
    return "SELECT " + Shown.join(", ") + "\nFROM (" + (FInside ? FInside->With(Condition) : FSelect) +
           "\n) AS R (" + FNames.join(", ") + ')' + (FInside ? QString() : "\nWHERE " + Condition);
}

QString TFiltering::Sql(bool OnlyFirst) const
{
    QStringList Parts;
    QString Others = FConditions.join(" AND ");
    for (const QStringList& Best : {FEqual, FBeginSo}) // a code before all barcodes that begin with it
        if (!Best.isEmpty()) {
            const QString Is = Others + " AND (" + Best.join(" OR ") + ')';
            Parts += Rows(Is);
            Others = Is + " IS NOT TRUE";
        }
    if (!OnlyFirst || Parts.isEmpty())
        Parts += Rows(Others);
    return Parts.join("\nUNION ALL\n");
}

} // namespace

QString FilteredSelect(const QString& Select, const TFieldDefs& Columns, const TRowFilter& Filter,
                       QHash<QString, QVariant>& Params, bool OnlyFirst)
{
    TFiltering Result(Select, Columns, Params);
    for (const TRowCondition& Condition : Filter)
        Result.Add(Condition);
    return Result.Sql(OnlyFirst);
}
