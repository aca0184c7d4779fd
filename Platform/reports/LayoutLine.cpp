#include "Platform/reports/LayoutLine.h"

#include <QRegularExpression>
#include <QSizeF>

namespace {

// Reads from the opening quote to behind the closing one. A quote inside is written twice.
bool TakeQuoted(const QString& Text, qsizetype& At, QString& Word)
{
    while (true) {
        const qsizetype End = Text.indexOf('"', At + 1);
        if (End < 0)
            return false;
        Word += Text.mid(At + 1, End - At - 1);
        At = End + 1;
        if (At >= Text.size() || Text[At] != '"')
            return true;
        Word += '"';
    }
}

} // namespace

TLayoutLine TLayoutLine::Read(const QString& Layout)
{
    TLayoutLine Whole;
    int Number = 0;
    for (QString Text : Layout.split('\n')) {
        ++Number;
        Text.replace('\t', "    ");
        const QString Trimmed = Text.trimmed();
        if (Trimmed.isEmpty() || Trimmed.startsWith('#'))
            continue;
        TLayoutLine Line;
        Line.Number = Number;
        Line.Indent = static_cast<int>(Text.indexOf(Trimmed.front()));
        Line.Cut(Trimmed);
        TLayoutLine* Around = &Whole;
        while (!Around->Inner.empty() && Around->Inner.back().Indent < Line.Indent)
            Around = &Around->Inner.back();
        if (!Around->Inner.empty() && Around->Inner.back().Indent != Line.Indent)
            Line.Fail("редът не започва под никой от горните.");
        Around->Inner.push_back(std::move(Line));
    }
    return Whole;
}

void TLayoutLine::Cut(const QString& Text)
{
    for (qsizetype At = 0; At < Text.size();) {
        if (Text[At].isSpace()) {
            ++At;
            continue;
        }
        QString Word;
        if (Text[At] == '"') {
            if (!TakeQuoted(Text, At, Word))
                Fail("липсва кавичка в края на текста.");
            FWords.push_back({Word, true});
            continue;
        }
        while (At < Text.size() && !Text[At].isSpace() && Text[At] != '"')
            Word += Text[At++];
        if (Word == "#")
            return;
        if (Word == "when" || Word == "unless") {
            try {
                FCondition = TReportCondition(Text.mid(At).section(" # ", 0, 0), Word == "unless");
            } catch (const EError& Error) {
                Fail(Error.Message());
            }
            if (FCondition.IsEmpty())
                Fail("след „" + Word + "“ се очаква условие.");
            return;
        }
        FWords.push_back({Word, false});
    }
}

bool TLayoutLine::Take(const char* Word)
{
    const bool Found = !AtEnd() && !IsText() && FWords[FNext].Text == QLatin1String(Word);
    FNext += Found;
    return Found;
}

std::optional<QString> TLayoutLine::TakeText()
{
    return IsText() ? std::optional(FWords[FNext++].Text) : std::nullopt;
}

std::optional<QString> TLayoutLine::TakeWord()
{
    return AtEnd() || IsText() ? std::nullopt : std::optional(FWords[FNext++].Text);
}

std::optional<double> TLayoutLine::TakeNumber()
{
    static const QRegularExpression Number("^[1-9]\\d*([.]\\d+)?$"); // 0.00 is a mask
    if (AtEnd() || IsText() || !Number.match(FWords[FNext].Text).hasMatch())
        return {};
    return FWords[FNext++].Text.toDouble();
}

std::optional<QSizeF> TLayoutLine::TakeSize()
{
    static const QRegularExpression Size("^(\\d+(?:[.]\\d+)?)x(\\d+(?:[.]\\d+)?)$");
    const auto Match = AtEnd() || IsText() ? QRegularExpressionMatch() : Size.match(FWords[FNext].Text);
    if (!Match.hasMatch())
        return {};
    ++FNext;
    return QSizeF(Match.captured(1).toDouble(), Match.captured(2).toDouble());
}

TReportCondition TLayoutLine::TakeCondition()
{
    return std::exchange(FCondition, {});
}

double TLayoutLine::NeedNumber(const char* What)
{
    bool Ok = false;
    const double Number = AtEnd() || IsText() ? 0 : FWords[FNext].Text.toDouble(&Ok);
    if (Ok && Number >= 0 && Number < 10000)
        return ++FNext, Number;
    Fail(QString("липсва %1 (число).").arg(What));
}

QString TLayoutLine::NeedText(const char* What)
{
    if (const auto Text = TakeText())
        return *Text;
    Fail(QString("липсва %1 (текст в кавички).").arg(What));
}

QString TLayoutLine::NeedWord(const char* What)
{
    if (const auto Word = TakeWord())
        return *Word;
    Fail(QString("липсва %1.").arg(What));
}

void TLayoutLine::CheckTaken() const
{
    if (!AtEnd())
        Fail("не се разбира „" + FWords[FNext].Text + "“.");
    if (!FCondition.IsEmpty())
        Fail("този ред не може да има условие.");
}

void TLayoutLine::CheckNothingInside() const
{
    if (!Inner.empty())
        Inner.front().Fail("тук не може да има вътрешен ред.");
}

void TLayoutLine::Fail(const QString& What) const
{
    throw ELayoutError(Number, What);
}
