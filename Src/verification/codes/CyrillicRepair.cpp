#include "Src/verification/codes/CyrillicRepair.h"

#include "Src/settings/AppGeneralOptions.h"

namespace {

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
    return Retype(Text, TypedIn, TKeyboardLayout::US);
}

QString RepairCyrillicText(const QString& Text)
{
    if (!GeneralOptions->EMVSFixCyrChars2())
        return Translated(Text, u"АБЦДЕФГХИЙКЛМНОПЯРСТУЖВЬЪЗабцдефгхийклмнопярстужвьъз",
                          u"ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz");

    // A text that was read from the keys is right already, and its punctuation must not be retyped once more.
    const bool HasCyrillic =
        std::ranges::any_of(Text, [](QChar Letter) { return Letter.script() == QChar::Script_Cyrillic; });
    if (!HasCyrillic && GeneralOptions->EMVSKeyScanCheck())
        return Text;
    return RetypeInUSLayout(Text, ActiveKeyboardLayout());
}
