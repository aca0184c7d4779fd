#include "Library/expressions/Functions.h"

#include "Platform/values/CodePages.h"
#include "Platform/values/Decimal.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Format.h"

#include <QLocale>

namespace {

using TArguments = TExprArguments;

constexpr int AnyNumber = 1000;
constexpr qint64 ToTheEnd = std::numeric_limits<int>::max();

// Count characters from a place; what lies outside the text is left out.
QString Part(const QString& Text, qint64 From, qint64 Count)
{
    const qint64 Start = std::max<qint64>(From, 1);
    const qint64 End = std::min<qint64>(From + Count, Text.size() + 1);
    return End > Start ? Text.mid(Start - 1, End - Start) : QString();
}

QString Trimmed(const QString& Text, bool Left, bool Right)
{
    const auto IsBlank = [](QChar Char) { return Char <= ' '; };
    auto Start = Text.begin(), End = Text.end();
    while (Left && Start != End && IsBlank(*Start))
        ++Start;
    while (Right && Start != End && IsBlank(End[-1]))
        --End;
    return QString(Start, End - Start);
}

QString ShiftCase(QString Text, char First, char Last, int Shift)
{
    for (QChar& Char : Text)
        if (Char >= First && Char <= Last)
            Char = QChar(Char.unicode() + Shift);
    return Text;
}

TValue Trim(const TArguments& A)
{
    return Trimmed(A[0].ToText(), true, true);
}
TValue LTrim(const TArguments& A)
{
    return Trimmed(A[0].ToText(), true, false);
}
TValue RTrim(const TArguments& A)
{
    return Trimmed(A[0].ToText(), false, true);
}
TValue Length(const TArguments& A)
{
    return A[0].ToText().size();
}
TValue Char(const TArguments& A)
{
    return FromWin1251(QByteArray(1, static_cast<char>(A[0].ToInteger())));
}
TValue Lower(const TArguments& A)
{
    return ShiftCase(A[0].ToText(), 'A', 'Z', 32);
}
TValue Upper(const TArguments& A)
{
    return ShiftCase(A[0].ToText(), 'a', 'z', -32);
}

qint64 Find(const QString& Text, const QString& Sought, qint64 From = 1)
{
    return Sought.isEmpty() ? 0 : Text.indexOf(Sought, std::max<qint64>(From, 1) - 1) + 1;
}

TValue CharIndex(const TArguments& A)
{
    return Find(A[1].ToText(), A[0].ToText());
}

TValue Locate(const TArguments& A)
{
    return Find(A[0].ToText(), A[1].ToText(), A.size() > 2 ? A[2].ToInteger() : 1);
}

QString Inserted(QString Text, qint64 Index, const QString& Insertion)
{
    return Text.insert(std::clamp<qint64>(Index - 1, 0, Text.size()), Insertion);
}

TValue InsertStr(const TArguments& A)
{
    return Inserted(A[1].ToText(), A[0].ToInt(), A[2].ToText());
}

TValue Stuff(const TArguments& A)
{
    const QString Text = A[0].ToText();
    const int Start = std::max(A[1].ToInt(), 1);
    const int Count = std::max(A[2].ToInt(), 0);
    return Inserted(Part(Text, 1, Start - 1) + Part(Text, qint64(Start) + Count, ToTheEnd), Start,
                    A[3].ToText());
}

TValue Left(const TArguments& A)
{
    return Part(A[0].ToText(), 1, A[1].ToInt());
}

TValue Right(const TArguments& A)
{
    const QString Text = A[0].ToText();
    return Part(Text, Text.size() + 1 - std::max(A[1].ToInt(), 0), ToTheEnd);
}

// A negative place counts from the end; a negative count takes the characters that end at the place.
TValue Substr(const TArguments& A)
{
    const QString Text = A[0].ToText();
    const int Place = A[1].ToInt();
    const qint64 From = Place < 0 ? Text.size() + Place + 1 : Place;
    const qint64 Count = A.size() > 2 ? A[2].ToInt() : ToTheEnd;
    return Count < 0 ? Part(Text, From + Count + 1, -Count) : Part(Text, std::max<qint64>(From, 1), Count);
}

TValue Space(const TArguments& A)
{
    return QString(std::max(A[0].ToInt(), 0), ' ');
}
TValue Repeat(const TArguments& A)
{
    return A[0].ToText().repeated(A[1].ToInt());
}

TValue String(const TArguments& A)
{
    QString Result;
    for (const TValue& Value : A)
        Result += Value.ToText();
    return Result;
}

// A number in at most so many characters: decimals are cut
// to fit, and where the whole part has no room stand stars.
TValue Str(const TArguments& A)
{
    const int Decimals = A.size() > 2 ? std::clamp(A[2].ToInt(), 0, 15) : 0;
    const QString Text = FormatFloat(Decimals == 0 ? "0" : "0." + QString(Decimals, '0'), A[0].ToNumber());
    const qsizetype Room = A.size() > 1 ? A[1].ToInt() : Text.size();
    const qsizetype Whole = Decimals == 0 ? Text.size() : Text.size() - Decimals - 1;
    if (Room < Whole)
        return QString(std::max<qsizetype>(Room, 0), '*');
    return Text.left(Room == Whole + 1 ? Whole : Room); // no decimal sign without decimals
}

TValue IntToHex(const TArguments& A)
{
    return Format("%x", {A[0].ToInt()});
}

TValue HexToInt(const TArguments& A)
{
    const QString Text = A[0].ToText().trimmed();
    const bool IsHex = Text.startsWith('$');
    bool Ok = false;
    const qint64 Result = IsHex ? Text.mid(1).toLongLong(&Ok, 16) : Text.toLongLong(&Ok);
    if (!Ok)
        throw EConvertError("„" + Text + "“ не е цяло число.");
    return Result;
}

TValue Sign(const TArguments& A)
{
    const double Number = A[0].ToNumber();
    return Number > 0 ? 1 : Number < 0 ? -1 : 0;
}

TValue Round(const TArguments& A)
{
    const int Decimals = std::clamp(A[1].ToInt(), -300, 300);
    // By the exact digits of the stored number, which to the left of the point are those that one sees.
    return Decimals < 0 ? TDecimal(A[0].ToNumber()).Round(Decimals).ToDouble()
                        : QString::number(A[0].ToNumber(), 'f', Decimals).toDouble();
}

TValue Truncate(const TArguments& A)
{
    return TDecimal(A[0].ToNumber()).Cut(std::clamp(A[1].ToInt(), -300, 300)).ToDouble();
}

constexpr TExprFunction Functions[] = {
    {"UKN", 0, 0, nullptr},
    {"TRIM", 1, 1, Trim},
    {"LTRIM", 1, 1, LTrim},
    {"RTRIM", 1, 1, RTrim},
    {"LENGTH", 1, 1, Length},
    {"CHAR", 1, 1, Char},
    {"LCASE", 1, 1, Lower},
    {"UCASE", 1, 1, Upper},
    {"UPPER", 1, 1, Upper},
    {"LOWER", 1, 1, Lower},
    {"CHARINDEX", 2, 2, CharIndex},
    {"INSERTSTR", 3, 3, InsertStr},
    {"LEFT", 2, 2, Left},
    {"RIGHT", 2, 2, Right},
    {"SPACE", 1, 1, Space},
    {"STR", 1, 3, Str},
    {"STRING", 1, AnyNumber, String},
    {"STUFF", 4, 4, Stuff},
    {"SUBSTRING", 2, 3, Substr},
    {"SUBSTR", 2, 3, Substr},
    {"LOCATE", 2, 3, Locate},
    {"REPEAT", 2, 2, Repeat},
    {"REPLICATE", 2, 2, Repeat},
    {"INTTOHEX", 1, 1, IntToHex},
    {"HEXTOINT", 1, 1, HexToInt},
    {"SIGN", 1, 1, Sign},
    {"ROUND", 2, 2, Round},
    {"TRUNCATE", 2, 2, Truncate},
};

} // namespace

const TExprFunction& ExprFunction(int Index)
{
    return Functions[Index];
}

uchar FindFunction(const QString& Word)
{
    const auto Found =
        std::find_if(std::begin(Functions) + 1, std::end(Functions), [&](const TExprFunction& Each) {
            return Word.compare(QLatin1String(Each.Word), Qt::CaseInsensitive) == 0;
        });
    return Found == std::end(Functions) ? 0 : static_cast<uchar>(Found - std::begin(Functions));
}
