#include "Src/maker/patches/PatchConditions.h"

#include "Library/values/Value.h"
#include "Src/maker/patches/PatchVariables.h"
#include "Src/maker/patches/PatchXML.h"

#include <QStringList>

#include <algorithm>
#include <compare>

namespace {

const QStringList Types{"string", "integer", "version-string", "double", "date", "datetime", "boolean"};
const QStringList OrderOperators{"grt", "lt", "e", "ne"}, BooleanOperators{"e", "ne"};

QString TypeOf(const TXMLNode& Condition)
{
    return AttributeOf(Condition, "type").value_or("string");
}

QString Side(const TXMLNode& Condition, const char* Attribute)
{
    const auto Text = AttributeOf(Condition, Attribute);
    if (!Text)
        throw EError(QString("Missing %1 in condition %2").arg(Attribute, Condition.Name()));
    return *Text;
}

void CheckCondition(const TXMLNode& Condition)
{
    Side(Condition, "left-expression");
    Side(Condition, "right-expression");
    const QString Type = TypeOf(Condition);
    const QStringList& Known = Type == "boolean" ? BooleanOperators : OrderOperators;
    if (Types.contains(Type) && !Known.contains(Condition.Name().toLower()))
        throw EError("Unsupported operand: " + Condition.Name());
    for (const TXMLNode* Inner : ElementsOf(Condition))
        CheckCondition(*Inner);
}

template <typename T>
std::partial_ordering Order(const T& A, const T& B)
{
    return A < B ? std::partial_ordering::less
                 : (B < A ? std::partial_ordering::greater : std::partial_ordering::equivalent);
}

std::partial_ordering Compare(const QString& Type, const QString& Left, const QString& Right)
{
    if (Type == "string")
        return QString::localeAwareCompare(Left, Right) <=> 0;
    if (Type == "version-string")
        return CompareVersions(Left, Right) <=> 0;
    if (Type == "integer")
        return ScriptInteger(Left) <=> ScriptInteger(Right);
    if (Type == "double")
        return Order(ScriptNumber(Left), ScriptNumber(Right));
    if (Type == "boolean")
        return ScriptTruth(Left) <=> ScriptTruth(Right);
    return Order(TValue(Left).ToDate(), TValue(Right).ToDate());
}

bool EvaluateCondition(const TXMLNode& Condition, const TPatchVariables& Variables)
{
    const QString Type = TypeOf(Condition);
    if (!Types.contains(Type))
        return false;
    const auto Result = Compare(Type, Variables.Expand(Side(Condition, "left-expression")),
                                Variables.Expand(Side(Condition, "right-expression")));
    const QString Operator = Condition.Name().toLower();
    return Operator == "grt"  ? Result > 0
           : Operator == "lt" ? Result < 0
                              : (Result == 0) == (Operator == "e");
}

bool EvaluateConditions(const TXMLNode& Element, const TPatchVariables& Variables)
{
    const auto Alternatives = ElementsOf(Element);
    return Alternatives.empty() || std::ranges::any_of(Alternatives, [&](const TXMLNode* Condition) {
               return EvaluateCondition(*Condition, Variables) && EvaluateConditions(*Condition, Variables);
           });
}

} // namespace

bool CommandConditionsHold(const TXMLNode& Command, const TPatchVariables& Variables)
{
    const auto Conditions = ElementsOf(Command, "conditions");
    return Conditions.empty() || EvaluateConditions(*Conditions.front(), Variables);
}

void CheckConditions(const TXMLNode& Command)
{
    for (const TXMLNode* Conditions : ElementsOf(Command, "conditions"))
        for (const TXMLNode* Condition : ElementsOf(*Conditions))
            CheckCondition(*Condition);
}
