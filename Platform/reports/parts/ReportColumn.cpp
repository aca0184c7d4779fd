#include "Platform/reports/parts/ReportColumn.h"

#include <QRegularExpression>

namespace {

bool IsMask(const QString& Word)
{
    static const QRegularExpression Mask(
        "^([#0,.;%-]*[#0][#0,.;%-]*|[dmyhnsz./:]*(dd|mm|yy|hh|nn)[dmyhnsz./:]*)$");
    return Mask.match(Word).hasMatch();
}

} // namespace

TReportColumn::TReportColumn(TLayoutLine& Line) : When(Line.TakeCondition())
{
    QString Value, Mask;
    if (const auto Text = Line.TakeText()) {
        static const QRegularExpression Single("^\\{([^:{}]*)(?::([^{}]*))?\\}$");
        const auto Match = Single.match(*Text);
        Value = Match.captured(1);
        Mask = Match.captured(2);
        Content = TReportText(*Text);
    } else {
        Value = Line.NeedWord("полето");
    }
    Title = TReportText(Line.NeedText("заглавието на колоната"));
    QString Function;
    while (!Line.AtEnd()) {
        if (const auto Number = Line.TakeNumber()) {
            Width = *Number;
        } else if (Line.Take("turned")) {
            IsTitleTurned = true;
        } else if (!Style.Read(Line)) {
            const QString Word = Line.NeedWord("видът на колоната");
            if (Word == "sum" || Word == "avg" || Word == "min" || Word == "max" || Word == "count" ||
                Word.startsWith("sum("))
                Function = Word;
            else if (IsMask(Word))
                Mask = Word;
            else
                Line.Fail("не се разбира „" + Word + "“.");
        }
    }
    if (Content.IsEmpty())
        Content = TReportText::OfField(Value, Mask);
    HasTotal = !Function.isEmpty();
    if (HasTotal && Value.isEmpty())
        Line.Fail("само колона с една стойност може да се сумира.");
    if (HasTotal)
        Total = TReportText::OfField(
            Function == "count" || Function.endsWith(')') ? Function : Function + "(" + Value + ")", Mask);
    Line.CheckNothingInside();
}

Qt::Alignment TReportColumn::Side(TReportScope& Scope) const
{
    if (Style.Side)
        return *Style.Side;
    const TReportExpression* Value = Content.SingleValue();
    if (!Value)
        return Qt::AlignLeft;
    if (const TFieldDef* Field = Scope.Field(Value->Name()))
        return Field->Type >= TFieldType::Integer && Field->Type <= TFieldType::Currency ? Qt::AlignRight
                                                                                         : Qt::AlignLeft;
    return Value->Name().isEmpty() || Value->Name() == "row" ? Qt::AlignRight : Qt::AlignLeft;
}
