#include "Platform/db/FilteredSelect.h"

#include "Platform/values/Errors.h"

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
    QStringList Names, Shown;
    for (const TFieldDef& Column : Columns) {
        Names += "C" + QString::number(Names.size() + 1);
        Shown += Names.last() + " AS \"" + QString(Column.Name).replace('"', "\"\"") + '"';
    }
    const auto Find = [&](const QString& Field) -> std::pair<QString, TFieldType> {
        const auto Column = std::find_if(Columns.begin(), Columns.end(), [&](const TFieldDef& Each) {
            return Each.Name.compare(Field, Qt::CaseInsensitive) == 0;
        });
        Check(Column != Columns.end(), "Field not found: " + Field);
        return {Names[Column - Columns.begin()], Column->Type};
    };
    QStringList Conditions, First;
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
                First += Name + " = CAST(" + Parameter(Word.toLongLong()) + " AS BIGINT)";
            else if (Word.toUpper() != Word.toLower()) // letters have an index of their capitals
                First += "UPPER(" + Name + ") STARTING WITH " + Text(Word.toUpper());
            else
                First += Name + " STARTING WITH " + Text(Word);
        }
    }
    QString Inner = Select.trimmed();
    if (Inner.endsWith(';'))
        Inner.chop(1);
    const QString Filtered = "SELECT " + Shown.join(", ") + "\nFROM (" + Inner + "\n) AS R (" +
                             Names.join(", ") + ")\nWHERE " + Conditions.join(" AND ");
    if (First.isEmpty())
        return Filtered;
    const QString IsFirst = " AND (" + First.join(" OR ") + ')';
    if (OnlyFirst)
        return Filtered + IsFirst;
    return Filtered + IsFirst + "\nUNION ALL\n" + Filtered + IsFirst + " IS NOT TRUE";
}
