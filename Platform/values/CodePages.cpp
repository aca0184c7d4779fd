#include "Platform/values/CodePages.h"

#include "Platform/values/Utf8.h"

#include <QHash>

#include <array>
#include <vector>

namespace {

// The upper halves, codes 128 to 255.
constexpr char16_t Win1251Upper[] =
    u"\u0402\u0403\u201A\u0453\u201E\u2026\u2020\u2021\u20AC\u2030\u0409\u2039\u040A\u040C\u040B\u040F"
    u"\u0452\u2018\u2019\u201C\u201D\u2022\u2013\u2014\u0098\u2122\u0459\u203A\u045A\u045C\u045B\u045F"
    u"\u00A0\u040E\u045E\u0408\u00A4\u0490\u00A6\u00A7\u0401\u00A9\u0404\u00AB\u00AC\u00AD\u00AE\u0407"
    u"\u00B0\u00B1\u0406\u0456\u0491\u00B5\u00B6\u00B7\u0451\u2116\u0454\u00BB\u0458\u0405\u0455\u0457"
    u"АБВГДЕЖЗИЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯабвгдежзийклмнопрстуфхцчшщъыьэюя";

constexpr char16_t MikUpper[] = u"АБВГДЕЖЗИЙКЛМНОПРСТУФХЦЧШЩЪЫЬЭЮЯабвгдежзийклмнопрстуфхцчшщъыьэюя"
                                u"└┴┬├─┼╣║╚╔╩╦╠═╬┐░▒▓│┤№§╗╝┘┌█▄▌▐▀"
                                u"αßΓπΣσµτΦΘΩδ∞φε∩≡±≥≤⌠⌡÷≈°∙·√ⁿ²■\u00A0";

class TCodePage {
public:
    explicit TCodePage(const char16_t (&Upper)[129]) : FByteOf(65536, 0)
    {
        for (int Code = 0; Code < 256; ++Code) {
            FCharOf[Code] = Code < 128 ? static_cast<char16_t>(Code) : Upper[Code - 128];
            FByteOf[FCharOf[Code]] = static_cast<uchar>(Code);
        }
    }

    bool Has(QChar Char) const { return Char.unicode() == 0 || FByteOf[Char.unicode()] != 0; }

    QByteArray Encode(QStringView Text) const
    {
        QByteArray Result(Text.size(), Qt::Uninitialized);
        char* Out = Result.data();
        for (QChar Char : Text)
            *Out++ = Has(Char) ? static_cast<char>(FByteOf[Char.unicode()]) : '?';
        return Result;
    }

    QString Decode(QByteArrayView Bytes) const
    {
        QString Result(Bytes.size(), Qt::Uninitialized);
        QChar* Out = Result.data();
        for (char Byte : Bytes)
            *Out++ = QChar(FCharOf[static_cast<uchar>(Byte)]);
        return Result;
    }

private:
    std::array<char16_t, 256> FCharOf;
    std::vector<uchar> FByteOf;
};

const TCodePage& Win1251()
{
    static const TCodePage Page(Win1251Upper);
    return Page;
}

const TCodePage& Mik()
{
    static const TCodePage Page(MikUpper);
    return Page;
}

// How a character is written where Windows-1251 lacks it: Latin letters without their marks, "½" as "1/2",
// Greek letters by their names. Empty for other scripts.
QString Rewritten(QChar Char)
{
    static const QHash<QChar, QString> Spelled{
        {u'ß', "ss"},     {u'æ', "ae"},      {u'Æ', "AE"},
        {u'œ', "oe"},     {u'Œ', "OE"},      {u'ø', "o"},
        {u'Ø', "O"},      {u'ł', "l"},       {u'Ł', "L"},
        {u'đ', "d"},      {u'Đ', "D"},       {u'ı', "i"},
        {u'≤', "<="},     {u'≥', ">="},      {u'×', "x"},
        {u'\u2044', "/"}, {u'\u2212', "-"},  {u'\u2010', "-"},
        {u'\u2032', "'"}, {u'\u2033', "\""}, {u'\u03BC', QChar(0x00B5)},
        {u'α', "alpha"},  {u'β', "beta"},    {u'γ', "gamma"},
        {u'δ', "delta"},  {u'ω', "omega"},   {u'Ω', "Omega"},
    };
    QString Result;
    for (const QChar Part : QString(Char).normalized(QString::NormalizationForm_KD))
        if (!Part.isMark())
            Result += Win1251().Has(Part) ? QString(Part) : Spelled.value(Part);
    return Result;
}

} // namespace

QByteArray ToWin1251(QStringView Text)
{
    if (FitsWin1251(Text))
        return Win1251().Encode(Text);
    QString Known;
    for (const QChar Char : Text.toString().normalized(QString::NormalizationForm_C))
        if (const QString Other = Win1251().Has(Char) ? QString(Char) : Rewritten(Char); !Other.isEmpty())
            Known += Other;
        else if (!Char.isMark() && !Char.isLowSurrogate())
            Known += '?';
    return Win1251().Encode(Known);
}
QString FromWin1251(QByteArrayView Bytes)
{
    return Win1251().Decode(Bytes);
}
QByteArray ToMik(QStringView Text)
{
    return Mik().Encode(Text);
}
QString FromMik(QByteArrayView Bytes)
{
    return Mik().Decode(Bytes);
}

QString FromUtf8OrWin1251(QByteArrayView Bytes)
{
    const std::optional<QString> Text = FromUtf8(Bytes);
    return Text ? *Text : FromWin1251(Bytes);
}

bool FitsWin1251(QStringView Text)
{
    return std::all_of(Text.begin(), Text.end(), [](QChar Char) { return Win1251().Has(Char); });
}
