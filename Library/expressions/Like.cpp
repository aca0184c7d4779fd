#include "Library/expressions/Like.h"

namespace {

// Reads "a-d" at a place; answers how many characters it takes, 0 when there is no range.
qsizetype ReadRange(QStringView Class, qsizetype At, QChar& First, QChar& Last)
{
    qsizetype End = At + 1;
    const auto SkipSpaces = [&] {
        while (End < Class.size() && Class[End] == ' ')
            ++End;
    };
    SkipSpaces();
    if (End >= Class.size() || Class[End] != '-')
        return 0;
    ++End;
    SkipSpaces();
    if (End >= Class.size())
        return 0;
    First = Class[At];
    Last = Class[End];
    return End + 1 - At;
}

bool IsInClass(QStringView Class, QChar Char)
{
    for (qsizetype At = 0; At < Class.size();) {
        QChar First, Last;
        const qsizetype Outside = Class[At] == '^' ? ReadRange(Class, At + 1, First, Last) : 0;
        const qsizetype Length = Outside > 0 ? Outside + 1 : ReadRange(Class, At, First, Last);
        if (Length > 0 ? (Char >= First && Char <= Last) != (Outside > 0) : Class[At] == Char)
            return true;
        At += std::max<qsizetype>(Length, 1);
    }
    return false;
}

// How much of the pattern one character of the text uses up, 0 when they don't match.
qsizetype MatchOne(QChar Char, QStringView Pattern)
{
    if (Pattern.isEmpty())
        return 0;
    if (Pattern[0] != '[')
        return Pattern[0] == Char || Pattern[0] == '_' ? 1 : 0;
    const qsizetype Close = Pattern.indexOf(u']');
    const qsizetype End = Close < 0 ? Pattern.size() : Close;
    return IsInClass(Pattern.mid(1, End - 1), Char) ? std::min(End + 1, Pattern.size()) : 0;
}

} // namespace

bool MatchLike(QStringView Text, QStringView Pattern)
{
    qsizetype InText = 0, InPattern = 0;
    qsizetype RetryText = 0, RetryPattern = -1; // behind the last % seen
    while (InText < Text.size()) {
        if (InPattern < Pattern.size() && Pattern[InPattern] == '%') {
            RetryPattern = ++InPattern;
            RetryText = InText;
            if (InPattern == Pattern.size())
                return true;
        } else if (const qsizetype Used = MatchOne(Text[InText], Pattern.mid(InPattern)); Used > 0) {
            ++InText;
            InPattern += Used;
        } else if (RetryPattern >= 0) {
            InPattern = RetryPattern;
            InText = ++RetryText;
        } else {
            return false;
        }
    }
    while (InPattern < Pattern.size() && Pattern[InPattern] == '%')
        ++InPattern;
    return InPattern == Pattern.size();
}
