#include "Platform/reports/ReportText.h"

#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"

namespace {

qsizetype MaskStart(const QString& Value)
{
    QChar Quote;
    for (qsizetype At = 0; At < Value.size(); ++At)
        if (!Quote.isNull())
            Quote = Value[At] == Quote ? QChar() : Quote;
        else if (Value[At] == '\'')
            Quote = Value[At];
        else if (Value[At] == ':')
            return At;
    return Value.size();
}

// Sums of seven digits are read wrong without a gap. Numbers of documents have masks without decimals.
QString WithThousands(const QString& Mask)
{
    return Mask.startsWith("0.") ? "#,##" + Mask : Mask;
}

// Databases keep a flag as a letter: 'T' and 'F' are flags where the mask has two words.
bool IsFlag(const QVariant& Value, const QString& Mask)
{
    return Value.typeId() == QMetaType::Bool ||
           (Mask.contains(';') && (Value.toString() == "T" || Value.toString() == "F"));
}

QString Shown(const QVariant& Value, const QString& Mask)
{
    if (IsFlag(Value, Mask)) {
        const bool Is = Value.toString() == "T" || Value.toString() == "true";
        return (Mask.isEmpty() ? "Да;Не" : Mask).section(';', !Is, !Is);
    }
    QString Text = FormatValue(Mask.isEmpty() ? UsualMask(Value) : Mask, Value);
    if (Text.contains('\r'))
        Text.replace("\r\n", "\n").replace('\r', '\n');
    return Text;
}

} // namespace

QString UsualMask(const QVariant& Value)
{
    if (Value.metaType() == QMetaType::fromType<Currency>())
        return "#,##0.00";
    switch (Value.typeId()) {
    case QMetaType::Double:
        return "#,##0.####";
    case QMetaType::QDate:
        return "dd.mm.yyyy";
    case QMetaType::QDateTime:
        return Value.toDateTime().time() == QTime(0, 0) ? "dd.mm.yyyy" : "dd.mm.yyyy hh:nn";
    default:
        return {};
    }
}

TReportText::TReportText(const QString& Text)
{
    for (qsizetype At = 0; At < Text.size();) {
        const qsizetype Open = Text.indexOf('{', At);
        const qsizetype Close = Open < 0 ? -1 : Text.indexOf('}', Open);
        if (Open >= 0 && Close < 0)
            throw EError("Липсва „}“ след „" + Text.mid(Open) + "“.");
        if (Open != At)
            FPieces.push_back({Text.mid(At, Open < 0 ? -1 : Open - At).replace("\\n", "\n"), {}, {}});
        if (Open < 0)
            break;
        const QString Value = Text.mid(Open + 1, Close - Open - 1);
        const qsizetype Mask = MaskStart(Value);
        FPieces.push_back({{}, TReportExpression(Value.left(Mask)), WithThousands(Value.mid(Mask + 1))});
        At = Close + 1;
    }
}

TReportText TReportText::OfField(const QString& Name, const QString& Mask)
{
    TReportText Text;
    Text.FPieces.push_back({{}, TReportExpression(Name), WithThousands(Mask)});
    return Text;
}

const TReportExpression* TReportText::SingleValue() const
{
    return FPieces.size() == 1 && !FPieces[0].Value.IsEmpty() ? &FPieces[0].Value : nullptr;
}

// A workbook takes the value itself where nothing but that is printed.
TReportText::TPrinted TReportText::Print(TReportScope& Scope) const
{
    TPrinted Printed;
    int Parts = 0;
    for (const TPiece& Piece : FPieces) {
        const QVariant Value = Piece.Value.IsEmpty() ? QVariant() : Piece.Value.Value(Scope);
        Printed.Text += Piece.Value.IsEmpty() ? Piece.Literal : Shown(Value, Piece.Mask);
        if (Piece.Value.IsEmpty() || !Value.isNull()) {
            ++Parts;
            Printed.Value = IsFlag(Value, Piece.Mask) ? QVariant() : Value;
            Printed.Mask = Piece.Mask;
        }
    }
    if (Parts > 1)
        Printed.Value = {};
    return Printed;
}
