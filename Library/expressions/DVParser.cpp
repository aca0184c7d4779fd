#include "Library/expressions/DVParser.h"

#include "Library/expressions/Functions.h"
#include "Library/expressions/Operators.h"
#include "Library/texts/Texts.h"
#include "Platform/values/Errors.h"

#include <QStringList>

namespace {

const QStringList& OperatorWords()
{
    static const QStringList Words{"UKN", "AND", "OR", "NOT", "XOR", "=", ">", "<",  ">=",   "<=",
                                   "=>",  "=<",  "<>", "+",   "-",   "/", "*", "IN", "LIKE", "BETWEEN"};
    return Words;
}

bool IsSpace(QChar Char)
{
    return Char == ' ' || Char == '\r' || Char == '\n';
}
bool IsLetter(QChar Char)
{
    return (Char >= 'A' && Char <= 'Z') || (Char >= 'a' && Char <= 'z') || Char == '_';
}
bool IsWordChar(QChar Char)
{
    return IsLetter(Char) || IsDigit(Char);
}
bool IsHexDigit(QChar Char)
{
    return IsDigit(Char) || (Char.toUpper() >= 'A' && Char.toUpper() <= 'F');
}
bool IsOperatorChar(QChar Char)
{
    return QStringView(u"*+-/<=>").contains(Char);
}

bool IsOperator(const QString& Word)
{
    return OperatorWords().contains(Word, Qt::CaseInsensitive);
}

} // namespace

uchar TDVParser::OperatorIndex(const QString& Word)
{
    const QString Upper = Word.toUpper();
    return static_cast<uchar>(std::max<qsizetype>(OperatorWords().indexOf(Upper), 0));
}

uchar TDVParser::FunctionIndex(const QString& Word)
{
    return FindFunction(Word);
}

void TDVParser::SetText(const QString& Text)
{
    FText = Text;
    Restart();
}

void TDVParser::Restart()
{
    FPosition = 0;
    FToken.clear();
    FPreviousToken.clear();
    FKind = FPreviousKind = ttNone;
}

void TDVParser::Advance()
{
    ++FPosition;
    SkipSpaces();
}

void TDVParser::SkipSpaces()
{
    while (IsSpace(NextChar()))
        ++FPosition;
}

template <typename T>
QString TDVParser::TakeWhile(T Belongs)
{
    const qsizetype Start = FPosition;
    while (!AtEnd() && Belongs(FText[FPosition]))
        ++FPosition;
    return FText.mid(Start, FPosition - Start);
}

void TDVParser::NextToken()
{
    SkipSpaces();
    if (AtEnd())
        return;
    ReadToken();
    SkipSpaces();
    if (FKind != ttComment) {
        FPreviousToken = FToken;
        FPreviousKind = FKind;
    }
}

void TDVParser::ReadToken()
{
    const QChar Char = NextChar();
    if (ReadComment())
        return;
    if (Char == '"' || Char == '\'') {
        ReadString();
    } else if (Char == '$') {
        ReadHexNumber();
    } else if (IsDigit(Char)) {
        ReadNumber();
    } else if ((Char == '+' || Char == '-') && StartsSignedNumber()) {
        Advance();
        ReadNumber();
        if (Char == '-') {
            FToken.prepend(Char);
            FNumber = -FNumber;
        }
    } else if (IsOperatorChar(Char)) {
        ReadOperator();
    } else if (IsLetter(Char)) {
        ReadWord();
    } else if (Char == '@' && IsLetter(CharBehind())) {
        Advance();
        FToken = Char + TakeWhile(IsWordChar);
        FKind = ttParameter;
    } else {
        FToken =
            Char == ':' ? TakeWhile([](QChar Each) { return Each == ':' || Each == '='; }) : QString(Char);
        FKind = FToken == ":=" ? ttAssign : ttSymbol;
        if (Char != ':')
            ++FPosition;
    }
}

bool TDVParser::ReadComment()
{
    const std::pair<const char*, const char*> Comments[] = {{"//", ""}, {"/*", "*/"}, {"{", "}"}};
    for (const auto& [Opener, Closer] : Comments) {
        const QStringView Rest = QStringView(FText).mid(FPosition);
        if (!Rest.startsWith(QLatin1String(Opener)))
            continue;
        FPosition += static_cast<qsizetype>(strlen(Opener));
        FKind = ttComment;
        if (!*Closer) {
            FToken = TakeWhile([](QChar Char) { return Char != '\r' && Char != '\n'; });
            return true;
        }
        const qsizetype End = FText.indexOf(QLatin1String(Closer), FPosition);
        if (End < 0)
            throw EError("Missing end of comment.");
        FToken = FText.mid(FPosition, End - FPosition);
        FPosition = End + static_cast<qsizetype>(strlen(Closer));
        return true;
    }
    return false;
}

void TDVParser::ReadString()
{
    const QChar Quote = FText[FPosition++];
    FToken = TakeWhile([Quote](QChar Char) { return Char != Quote; });
    FKind = ttString;
    if (AtEnd())
        throw EError("Missing end of string.");
    ++FPosition;
}

void TDVParser::ReadNumber()
{
    bool Ok = false;
    FToken = TakeWhile([](QChar Char) { return IsDigit(Char) || Char == '.'; });
    FNumber = FToken.toDouble(&Ok);
    FKind = ttNumber;
    if (!Ok)
        throw EConvertError("„" + FToken + "“ не е число.");
}

void TDVParser::ReadHexNumber()
{
    bool Ok = false;
    Advance();
    FToken = "$" + TakeWhile(IsHexDigit);
    FNumber = static_cast<double>(FToken.mid(1).toLongLong(&Ok, 16));
    FKind = ttNumber;
    if (!Ok)
        throw EConvertError("„" + FToken + "“ не е число.");
}

void TDVParser::ReadOperator()
{
    // The longest beginning that is an operator, so that =-1 is a comparison with -1.
    const qsizetype Start = FPosition;
    FToken = TakeWhile(IsOperatorChar);
    while (FToken.size() > 1 && !IsOperator(FToken))
        FToken.chop(1);
    FPosition = Start + FToken.size();
    FKind = ttOperator;
}

void TDVParser::ReadWord()
{
    FToken = TakeWhile(IsWordChar);
    FKind = IsOperator(FToken) ? ttOperator : FunctionIndex(FToken) != 0 ? ttFunction : ttIdentifier;
}

QChar TDVParser::CharBehind() const
{
    qsizetype At = FPosition + 1;
    while (At < FText.size() && FText[At] == ' ')
        ++At;
    return At < FText.size() ? FText[At] : QChar();
}

bool TDVParser::StartsSignedNumber() const
{
    const bool AfterValue = FPreviousKind == ttNumber || FPreviousKind == ttIdentifier ||
                            FPreviousKind == ttFunction || FPreviousKind == ttParameter ||
                            FPreviousToken == ")";
    return !AfterValue && IsDigit(CharBehind());
}
