#include "Platform/system/Keyboard.h"

#include <QGuiApplication>
#include <QKeyEvent>
#include <QLibrary>

#ifdef Q_OS_WIN

#include <qt_windows.h>

namespace {

constexpr int ScanCodeOffset = 0;

} // namespace

TKeyboardLayout ActiveKeyboardLayout()
{
    wchar_t Letters[KL_NAMELENGTH] = {};
    GetKeyboardLayoutNameW(Letters);
    const QString Name = QString::fromWCharArray(Letters);
    if (Name.endsWith("409"))
        return TKeyboardLayout::US;
    return Name.endsWith("30402") || Name == "00000402" ? TKeyboardLayout::BDS : TKeyboardLayout::Phonetic;
}

// A layout is recognised by what the key of Q gives.
bool IsKeyboardLayoutInstalled(TKeyboardLayout Layout)
{
    constexpr UINT KeyOfQ = 16, WithoutTrace = 4;
    constexpr BYTE NothingHeld[256] = {};
    HKL Installed[16] = {};
    return std::any_of(Installed, Installed + GetKeyboardLayoutList(16, Installed), [&](HKL Other) {
        if (PRIMARYLANGID(LOWORD(Other)) != LANG_BULGARIAN)
            return Layout == TKeyboardLayout::US;
        wchar_t Letter[8] = {};
        ToUnicodeEx(MapVirtualKeyExW(KeyOfQ, MAPVK_VSC_TO_VK, Other), KeyOfQ, NothingHeld, Letter, 8,
                    WithoutTrace, Other);
        return Layout == (Letter[0] == ',' ? TKeyboardLayout::BDS : TKeyboardLayout::Phonetic);
    });
}

void ActivateKeyboardLayout(TKeyboardLayout Layout)
{
    for (int Left = GetKeyboardLayoutList(0, nullptr); Left > 0 && ActiveKeyboardLayout() != Layout; --Left)
        ::ActivateKeyboardLayout(reinterpret_cast<HKL>(HKL_NEXT), 0);
}

#else

namespace {

constexpr int ScanCodeOffset = 8;
constexpr unsigned CoreKeyboard = 0x100;

// Layouts are the groups of the X server's keyboard. Its library is there whenever the server is.
template <typename TResult, typename... TArguments>
TResult CallXkb(const char* Name, TArguments... Arguments)
{
    const auto* Server = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
    const QFunctionPointer Function =
        Server && Server->display() ? QLibrary::resolve("X11", 6, Name) : nullptr;
    if (!Function)
        return {};
    return reinterpret_cast<TResult (*)(Display*, TArguments...)>(Function)(Server->display(), Arguments...);
}

// A layout is recognised by what the key of Q gives.
TKeyboardLayout LayoutOfGroup(unsigned Group)
{
    constexpr unsigned long CyrillicYa = 0x6d1, CyrillicChe = 0x6de;
    const auto Symbol = CallXkb<unsigned long>("XkbKeycodeToKeysym", 16u + ScanCodeOffset, Group, 0u);
    if (Symbol == CyrillicYa || Symbol == CyrillicChe)
        return TKeyboardLayout::Phonetic;
    return Symbol == ',' ? TKeyboardLayout::BDS : TKeyboardLayout::US;
}

} // namespace

TKeyboardLayout ActiveKeyboardLayout()
{
    alignas(int) unsigned char State[32] = {}; // begins with the group
    CallXkb<int>("XkbGetState", CoreKeyboard, +State);
    return LayoutOfGroup(State[0]);
}

bool IsKeyboardLayoutInstalled(TKeyboardLayout Layout)
{
    return std::ranges::any_of(std::array{0u, 1u, 2u, 3u},
                               [Layout](unsigned Group) { return LayoutOfGroup(Group) == Layout; });
}

void ActivateKeyboardLayout(TKeyboardLayout Layout)
{
    for (unsigned Group = 0; Group < 4 && ActiveKeyboardLayout() != Layout; ++Group)
        if (LayoutOfGroup(Group) == Layout)
            CallXkb<int>("XkbLockGroup", CoreKeyboard, Group);
}

#endif

QString Retype(QString Text, TKeyboardLayout From, TKeyboardLayout To)
{
    // The keys row by row, then the same with Shift.
    static constexpr QStringView Keys[] = {uR"(`1234567890-=qwertyuiop[]asdfghjkl;'\\zxcvbnm,./)"
                                           uR"(~!@#$%^&*()_+QWERTYUIOP{}ASDFGHJKL:"||ZXCVBNM<>?)",
                                           u"(1234567890-.,уеишщксдзц;ьяаожгтнвмч„?юйъэфхпрлб"
                                           u")!@#$%^&*()$€ыУЕИШЩКСДЗЦ§ЬЯАОЖГТНВМЧ“?ЮЙЪЭФХПРЛБ",
                                           u"ч1234567890-=явертъуиопшщасдфгхйкл;'ююзьцжбнм,./"
                                           u"Ч!@№$%€§*()_+ЯВЕРТЪУИОПШЩАСДФГХЙКЛ:\"ЮЮЗЬЦЖБНМ<>?"};
    static_assert(Keys[1].size() == Keys[0].size() && Keys[2].size() == Keys[0].size());

    for (QChar& Letter : Text)
        if (const qsizetype Place = Keys[int(From)].indexOf(Letter); Place >= 0)
            Letter = Keys[int(To)][Place];
    return Text;
}

QChar USCharacter(const QKeyEvent& Key)
{
    static constexpr struct {
        int FirstScanCode;
        std::string_view Plain, Shifted;
    } Rows[] = {{2, "1234567890-=", "!@#$%^&*()_+"},
                {16, "qwertyuiop[]", "QWERTYUIOP{}"},
                {30, "asdfghjkl;'`", "ASDFGHJKL:\"~"},
                {43, "\\zxcvbnm,./", "|ZXCVBNM<>?"}};

    for (const auto& Row : Rows) {
        const int Place = int(Key.nativeScanCode()) - ScanCodeOffset - Row.FirstScanCode;
        if (Place >= 0 && Place < std::ssize(Row.Plain))
            return QLatin1Char((Key.modifiers() & Qt::ShiftModifier ? Row.Shifted : Row.Plain)[Place]);
    }
    return {};
}
