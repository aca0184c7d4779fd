#include "Platform/settings/IniText.h"

#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"
#include "Platform/values/Utf8.h"

#include <QRegularExpression>

#include <algorithm>

namespace {

const QByteArray Utf8Mark = "\xEF\xBB\xBF";

bool IsAscii(const QByteArray& Bytes)
{
    return std::all_of(Bytes.begin(), Bytes.end(), [](char Char) { return static_cast<uchar>(Char) < 128; });
}

// A value takes one line. Its own line ends travel as control characters that no text has; blanks at its ends
// and quotes around it are kept by another pair of quotes.
constexpr QChar LineFeed(0x1E), CarriageReturn(0x1F);

bool IsQuoted(const QString& Value)
{
    return Value.size() > 1 && Value.front() == Value.back() &&
           (Value.front() == '"' || Value.front() == '\'');
}

QString ToLine(QString Value)
{
    Value.replace('\n', LineFeed).replace('\r', CarriageReturn);
    return Value != Value.trimmed() || IsQuoted(Value) ? '"' + Value + '"' : Value;
}

QString FromLine(QString Value)
{
    Value = Value.trimmed();
    if (IsQuoted(Value))
        Value = Value.mid(1, Value.size() - 2);
    return Value.replace(LineFeed, '\n').replace(CarriageReturn, '\r');
}

bool IsSameName(const QString& A, const QString& B)
{
    return A.compare(B, Qt::CaseInsensitive) == 0;
}

} // namespace

TIniText::TIniText(const QByteArray& Bytes)
{
    std::optional<QString> Text = FromUtf8(Bytes);
    FIsUtf8 = Text && !IsAscii(Bytes);
    QStringList Lines = Text.value_or(FromWin1251(Bytes)).remove('\r').split('\n');
    if (Lines.last().isEmpty())
        Lines.removeLast();
    for (const QString& Line : Lines) {
        const QString Words = Line.trimmed();
        if (Words.startsWith('[') && Words.contains(']'))
            FSections.push_back({Words.mid(1, Words.lastIndexOf(']') - 1), {}});
        else if (Words.startsWith(';') || !Words.contains('='))
            FSections.back().Lines.push_back({{}, Line});
        else
            FSections.back().Lines.push_back({Words.left(Words.indexOf('=')).trimmed(), Line});
    }
}

TIniText::TSection* TIniText::FindSection(const QString& Name)
{
    const auto Found = std::find_if(FSections.begin() + 1, FSections.end(),
                                    [&](const TSection& Section) { return IsSameName(Section.Name, Name); });
    return Found == FSections.end() ? nullptr : &*Found;
}

TIniText::TLine* TIniText::FindLine(const QString& Section, const QString& Name)
{
    TSection* Place = FindSection(Section);
    if (!Place || Name.isEmpty())
        return nullptr;
    const auto Found = std::find_if(Place->Lines.begin(), Place->Lines.end(),
                                    [&](const TLine& Line) { return IsSameName(Line.Name, Name); });
    return Found == Place->Lines.end() ? nullptr : &*Found;
}

QStringList TIniText::Sections() const
{
    QStringList Names;
    for (size_t At = 1; At < FSections.size(); ++At)
        if (!Names.contains(FSections[At].Name, Qt::CaseInsensitive))
            Names += FSections[At].Name;
    return Names;
}

QStringList TIniText::Names(const QString& Section) const
{
    QStringList Names;
    if (const TSection* Place = const_cast<TIniText*>(this)->FindSection(Section))
        for (const TLine& Line : Place->Lines)
            if (!Line.Name.isEmpty())
                Names += Line.Name;
    return Names;
}

std::optional<QString> TIniText::Find(const QString& Section, const QString& Name) const
{
    const TLine* Line = const_cast<TIniText*>(this)->FindLine(Section, Name);
    return Line ? std::optional(FromLine(Line->Text.mid(Line->Text.indexOf('=') + 1))) : std::nullopt;
}

void TIniText::Set(const QString& Section, const QString& Name, const QString& Value)
{
    static const QRegularExpression Unfit("^[;\\[]|[=\r\n]|^\\s|\\s$|^$");
    Check(!Name.contains(Unfit) && !Section.contains('\n'), "A settings file can't hold the name " + Name);
    const QString Text = Name + '=' + ToLine(Value);
    if (TLine* Line = FindLine(Section, Name)) {
        Line->Text = Text;
        return;
    }
    if (!FindSection(Section))
        FSections.push_back({Section, {}});
    std::vector<TLine>& Lines = FindSection(Section)->Lines;
    const auto LastValue = std::find_if(Lines.rbegin(), Lines.rend(),
                                        [](const TLine& Line) { return !Line.Text.trimmed().isEmpty(); });
    Lines.insert(LastValue.base(), {Name, Text});
}

void TIniText::Delete(const QString& Section, const QString& Name)
{
    if (TSection* Place = FindSection(Section))
        std::erase_if(Place->Lines,
                      [&](const TLine& Line) { return !Name.isEmpty() && IsSameName(Line.Name, Name); });
}

QByteArray TIniText::ToBytes() const
{
    QString Text;
    for (const TSection& Section : FSections) {
        if (&Section != &FSections.front())
            Text += '[' + Section.Name + "]\r\n";
        for (const TLine& Line : Section.Lines)
            Text += Line.Text + "\r\n";
    }
    // Some words in Windows-1251 would read as UTF-8 the next time: they need its mark too.
    const QByteArray Bytes = ToWin1251(Text);
    if (!FIsUtf8 && FitsWin1251(Text) && (IsAscii(Bytes) || !FromUtf8(Bytes)))
        return Bytes;
    return Utf8Mark + Text.toUtf8();
}
