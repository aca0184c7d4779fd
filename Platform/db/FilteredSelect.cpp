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

} // namespace

QString FilteredSelect(const QString& Select, const TFieldDefs& Columns, const TRowFilter& Filter,
                       QHash<QString, QVariant>& Params, bool OnlyFirst)
{
    auto Parameter = [&, Count = 0](const QVariant& Value) mutable {
        const QString Name = "FILTER_" + QString::number(++Count);
        Params.insert(Name, Value);
        return ':' + Name;
    };
    // The server refuses texts that are longer than the column they are compared with.
    const auto Text = [&](const QVariant& Value) {
        return "CAST(" + Parameter(Value.toString().left(255)) + " AS VARCHAR(255) CHARACTER SET WIN1251)";
    };
    QString Inner = Select.trimmed();
    if (Inner.endsWith(';'))
        Inner.chop(1);
    const auto Inside = ReadInside(Inner, Columns);
    QStringList Names, Shown, Compared;
    for (const TFieldDef& Column : Columns) {
        Names += "C" + QString::number(Names.size() + 1);
        Compared += Inside ? Expression(Inside->Columns[Compared.size()], Column.Name) : Names.last();
        Shown += Names.last() + " AS \"" + QString(Column.Name).replace('"', "\"\"") + '"';
    }
    const auto Find = [&](const QString& Field) -> std::pair<QString, TFieldType> {
        const auto Column = std::find_if(Columns.begin(), Columns.end(), [&](const TFieldDef& Each) {
            return Each.Name.compare(Field, Qt::CaseInsensitive) == 0;
        });
        Check(Column != Columns.end(), "Field not found: " + Field);
        return {Compared[Column - Columns.begin()], Column->Type};
    };
    QStringList Conditions, Equal, BeginSo;
    for (const TRowCondition& Condition : Filter) {
        QStringList Values;
        if (Condition.Is == EIs::OneOf)
            for (const QVariant& Value : Condition.Value.toList())
                Values += Parameter(Value);
        else
            Values += Condition.Is == EIs::Containing ? Text(Condition.Value) : Parameter(Condition.Value);
        if (Values.isEmpty()) {
            Conditions += "(1 = 0)";
            continue;
        }
        const QString Value = Condition.Is == EIs::OneOf ? '(' + Values.join(", ") + ')' : Values.first();
        QStringList AnyOf;
        for (const QString& Field : Condition.Fields) {
            const auto& [Name, Type] = Find(Field);
            AnyOf += (Condition.Is == EIs::Containing ? AsText(Name, Type) : Name) + Operator(Condition.Is) +
                     Value;
        }
        Conditions += '(' + AnyOf.join(" OR ") + (Condition.ByNone ? ") IS NOT TRUE" : ")");
        for (const QString& Field : Condition.First) {
            const auto& [Name, Type] = Find(Field);
            const QString Word = Condition.Value.toString();
            if (Type != TFieldType::String)
                Equal += Name + " = CAST(" + Parameter(Word.toLongLong()) + " AS BIGINT)";
            else if (Word.toUpper() != Word.toLower()) // letters have an index of their capitals
                BeginSo += "UPPER(" + Name + ") STARTING WITH " + Text(Word.toUpper());
            else
                BeginSo += Name + " STARTING WITH " + Text(Word);
        }
    }
    const auto Rows = [&](const QString& Condition) {
        return "SELECT " + Shown.join(", ") + "\nFROM (" + (Inside ? Inside->With(Condition) : Inner) +
               "\n) AS R (" + Names.join(", ") + ')' + (Inside ? QString() : "\nWHERE " + Condition);
    };
    QStringList Parts;
    QString Others = Conditions.join(" AND ");
    for (const QStringList& Best : {Equal, BeginSo}) // a code before all barcodes that begin with it
        if (!Best.isEmpty()) {
            const QString Is = Others + " AND (" + Best.join(" OR ") + ')';
            Parts += Rows(Is);
            Others = Is + " IS NOT TRUE";
        }
    if (!OnlyFirst || Parts.isEmpty())
        Parts += Rows(Others);
    return Parts.join("\nUNION ALL\n");
}
