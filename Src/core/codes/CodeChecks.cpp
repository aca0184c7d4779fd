#include "Src/core/codes/CodeChecks.h"

#include "Library/texts/Texts.h"

bool IsValidBarcode(const QString& Text)
{
    if (Text.size() >= 6 && Text.size() <= 20 && IsDigitsOnly(Text.startsWith('-') ? Text.mid(1) : Text))
        return true;
    return !ScannedProductCode(Text).isEmpty();
}

bool IsMakersBarcode(const QString& Text)
{
    if ((Text.size() != 8 && Text.size() != 13) || !IsDigitsOnly(Text))
        return false;
    int Sum = 0;
    for (qsizetype Behind = 0; Behind < Text.size(); ++Behind)
        Sum += Text[Text.size() - 1 - Behind].digitValue() * (Behind % 2 == 0 ? 1 : 3);
    return Sum % 10 == 0;
}

bool IsInternalEAN13(const QString& Text)
{
    return Text.size() == 13 && Text.startsWith("280") && IsDigitsOnly(Text);
}

bool IsValidNZOKCode(const QString& Text)
{
    return Text.size() == 5 && ClassifyDigits(Text.left(2)) == 0 && IsDigitsOnly(Text.right(3));
}

bool IsValidStickerCode(const QString& Text)
{
    return Text.size() == 2 && Text != "00" && Text != "01" && !ContainsCyrillic(Text);
}

QChar TransliterateCyrillicChar(QChar Char)
{
    constexpr QStringView Cyrillic = u"АБВГДЕЖЗИЙКЛМНОПРСТУФХЦЪЬЯ";
    constexpr QStringView Latin = u"ABWGDEVZIJKLMNOPRSTUFHCYXQ";
    if (!ContainsCyrillic(Char))
        return Char;
    const auto At = Cyrillic.indexOf(Char.toUpper());
    return At < 0 ? QChar() : Char.isLower() ? Latin[At].toLower() : Latin[At];
}

QString TransliterateCyrillicCode(QString Code, TKeyboardLayout TypedIn)
{
    for (QChar& Letter : Code)
        if (TypedIn != TKeyboardLayout::BDS)
            Letter = TransliterateCyrillicChar(Letter);
        else if (ContainsCyrillic(Letter) || Letter == ',') // BDS has the comma on the key of Q
            Letter = Retype(Letter, TypedIn, TKeyboardLayout::US).front();
    return Code.remove(QChar());
}

QString ReadTypedCode(const QString& Typed, const std::function<bool(const QString& Code)>& IsKnown,
                      TKeyboardLayout TypedIn)
{
    const QString ByKeys = TransliterateCyrillicCode(Typed, TypedIn).toUpper();
    const QString BySound = TransliterateCyrillicCode(Typed, TKeyboardLayout::Phonetic).toUpper();
    return ByKeys != BySound && !IsKnown(ByKeys) && IsKnown(BySound) ? BySound : ByKeys;
}
