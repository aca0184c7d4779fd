#include "Platform/reports/ReportExpression.h"

#include "Platform/data/CompareValues.h"
#include "Platform/values/Errors.h"

#include <QRegularExpression>

std::function<TReportExpression::TComputation(const QString& Text)> TReportExpression::Compile =
    [](const QString& Text) -> TComputation { throw EError("„" + Text + "“ не може да се пресметне тук."); };

namespace {

const QString Word = "[\\p{L}_][\\p{L}\\d_ ]*";

QVariant Added(const QVariant& Sum, const QVariant& Value)
{
    if (Value.isNull())
        return Sum;
    if (Sum.isNull())
        return Value;
    if (Value.metaType() == QMetaType::fromType<Currency>())
        return Sum.value<Currency>() + Value.value<Currency>();
    if (Value.typeId() == QMetaType::Double || Sum.typeId() == QMetaType::Double)
        return Sum.toDouble() + Value.toDouble();
    return Sum.toLongLong() + Value.toLongLong();
}

} // namespace

TReportExpression::TReportExpression(const QString& Text)
{
    static const QRegularExpression IsName("^" + Word + "(\\." + Word + ")?$");
    static const QRegularExpression Operator("\\b(and|or|not|xor|in|like|between)\\b",
                                             QRegularExpression::CaseInsensitiveOption);
    static const QRegularExpression Parts(
        "'[^']*'|\"[^\"]*\"|\\[[^\\]]*\\]|\\b(sum|avg|min|max)(\\((?:[^()]|(?2))*\\))|\\bcount\\b|"
        "[\\p{L}_][\\p{L}\\d_]*\\.[\\p{L}_][\\p{L}\\d_]*");
    const QString Whole = Text.trimmed();
    if (Whole.isEmpty())
        return;
    if (Whole != "count" && IsName.match(Whole).hasMatch() && !Operator.match(Whole).hasMatch()) {
        FName = Whole;
        return;
    }
    QString Changed;
    qsizetype End = 0;
    for (auto At = Parts.globalMatch(Whole); At.hasNext();) {
        const auto Part = At.next();
        Changed += Whole.mid(End, Part.capturedStart() - End);
        End = Part.capturedEnd();
        if (Part.captured().startsWith('\'') || Part.captured().startsWith('"')) {
            Changed += Part.captured();
            continue;
        }
        const QString Name = QString("VALUE_%1").arg(FAggregates.size() + FNames.size());
        Changed += Name;
        if (Part.captured() == "count")
            FAggregates[Name] = {"count", std::make_shared<TReportExpression>()};
        else if (Part.hasCaptured(1))
            FAggregates[Name] = {Part.captured(1),
                                 std::make_shared<TReportExpression>(Part.captured(2).chopped(1).mid(1))};
        else if (Part.captured().startsWith('['))
            FNames[Name] = Part.captured().chopped(1).mid(1);
        else
            FNames[Name] = Part.captured();
    }
    Changed += Whole.mid(End);
    if (FAggregates.contains(Changed))
        FCompute = [Changed](const TReadName& Read) { return Read(Changed); };
    else
        FCompute = Compile(Changed);
}

QVariant TReportExpression::ValueOf(const QString& Name, TReportScope& Scope) const
{
    if (const auto Aggregate = FAggregates.find(Name); Aggregate != FAggregates.end())
        return Aggregate->Value(Scope);
    return Scope.Value(FNames.value(Name, Name));
}

QVariant TReportExpression::Value(TReportScope& Scope) const
{
    if (!FName.isEmpty())
        return Scope.Value(FName);
    return FCompute ? FCompute([&](const QString& Name) { return ValueOf(Name, Scope); }) : QVariant();
}

bool TReportExpression::Holds(TReportScope& Scope) const
{
    const QVariant Value = this->Value(Scope);
    if (Value.typeId() == QMetaType::QString)
        return !Value.toString().isEmpty() && Value.toString() != "F";
    if (Value.metaType() == QMetaType::fromType<Currency>())
        return !Value.value<Currency>().IsZero();
    return Value.typeId() == QMetaType::Double ? Value.toDouble() != 0
           : Value.canConvert<bool>()          ? Value.toBool()
                                               : !Value.isNull();
}

QVariant TReportExpression::TAggregate::Value(TReportScope& Scope) const
{
    const QString Pipeline = Of->Name().section('.', 0, -2);
    const TReportScope::TRows* Around = Scope.Innermost();
    if (Pipeline.isEmpty() || (Around && Around->Name.compare(Pipeline, Qt::CaseInsensitive) == 0))
        return Around ? Over(Scope, *Around) : QVariant();
    TDataSet* DataSet = Scope.Open(Pipeline);
    return DataSet ? Over(Scope, {Pipeline, DataSet, 0, 0, -1}) : QVariant();
}

QVariant TReportExpression::TAggregate::Over(TReportScope& Scope, TReportScope::TRows Rows) const
{
    const int End = Rows.To < 0 ? Rows.DataSet->RowCount() : Rows.To;
    if (Function == "count")
        return End - Rows.From;
    const TReportScope::TInside Inside(Scope, Rows);
    QVariant Result;
    int Count = 0;
    for (Rows.Row = Rows.From; Rows.Row < End; ++Rows.Row) {
        const QVariant Value = Of->Value(Scope);
        if (Value.isNull())
            continue;
        ++Count;
        if (Function == "sum" || Function == "avg")
            Result = Added(Result, Value);
        else if (Result.isNull() || (CompareValues(Value, Result) < 0) == (Function == "min"))
            Result = Value;
    }
    if (Function != "avg" || Count == 0)
        return Result;
    return Result.metaType() == QMetaType::fromType<Currency>() ? QVariant(Result.value<Currency>() / Count)
                                                                : QVariant(Result.toDouble() / Count);
}
