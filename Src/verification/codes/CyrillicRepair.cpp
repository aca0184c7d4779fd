#include "Src/verification/codes/CyrillicRepair.h"

#include "Src/settings/AppGeneralOptions.h"

namespace {

// The keys row by row, then the same with Shift.
constexpr QStringView USKeys = uR"(`1234567890-=qwertyuiop[]asdfghjkl;'\\zxcvbnm,./)"
                               uR"(~!@#$%^&*()_+QWERTYUIOP{}ASDFGHJKL:"||ZXCVBNM<>?)";
constexpr QStringView BDSKeys = u"(1234567890-.,уеишщксдзц;ьяаожгтнвмч„?юйъэфхпрлб"
                                u")!@#$%^&*()$€ыУЕИШЩКСДЗЦ§ЬЯАОЖГТНВМЧ“?ЮЙЪЭФХПРЛБ";
constexpr QStringView PhoneticKeys = u"ч1234567890-=явертъуиопшщасдфгхйкл;'ююзьцжбнм,./"
                                     u"Ч!@№$%€§*()_+ЯВЕРТЪУИОПШЩАСДФГХЙКЛ:\"ЮЮЗЬЦЖБНМ<>?";
static_assert(BDSKeys.size() == USKeys.size() && PhoneticKeys.size() == USKeys.size());

QString Translated(QString Text, QStringView From, QStringView To)
{
    for (QChar& Letter : Text)
        if (const qsizetype Place = From.indexOf(Letter); Place >= 0)
            Letter = To[Place];
    return Text;
}

} // namespace

QString RetypeInUSLayout(const QString& Text, TKeyboardLayout TypedIn)
{
    if (TypedIn == TKeyboardLayout::US)
        return Text;
    return Translated(Text, TypedIn == TKeyboardLayout::BDS ? BDSKeys : PhoneticKeys, USKeys);
}

QString RepairCyrillicText(const QString& Text)
{
    if (!GeneralOptions->EMVSFixCyrChars2())
        return Translated(Text, u"АБЦДЕФГХИЙКЛМНОПЯРСТУЖВЬЪЗабцдефгхийклмнопярстужвьъз",
                          u"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz");

    // What was read from the keys is right already, and its punctuation must not be retyped once more.
    const bool HasCyrillic =
        std::ranges::any_of(Text, [](QChar Letter) { return Letter.script() == QChar::Script_Cyrillic; });
    if (!HasCyrillic && GeneralOptions->EMVSKeyScanCheck())
        return Text;
    return RetypeInUSLayout(Text, ActiveKeyboardLayout());
}
