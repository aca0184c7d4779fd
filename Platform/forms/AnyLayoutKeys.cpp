#include "Platform/forms/AnyLayoutKeys.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/system/Keyboard.h"

#include <QAbstractButton>
#include <QApplication>
#include <QKeyEvent>
#include <QMdiSubWindow>
#include <QMenu>
#include <QMenuBar>

// Qt's way to offer a key to the shortcuts; only the headers of its test library declare it.
Q_GUI_EXPORT bool qt_sendShortcutOverrideEvent(QObject* Target, ulong Time, int Key,
                                               Qt::KeyboardModifiers Held, const QString& Text,
                                               bool IsRepeated, ushort Count);

namespace {

// The letters of the key in the other layout, in capitals:
// those of both Bulgarian ones where none is installed.
QString OtherLettersOf(const QKeyEvent& Key)
{
    using enum TKeyboardLayout;
    const QChar Latin = USCharacter(Key).toLower();
    if (Latin.isNull())
        return {};
    if (Key.key() != Latin.toUpper().unicode())
        return Latin.isLetter() ? QString(Latin.toUpper()) : QString();
    QString Letters;
    for (const auto& [Layout, Other] : {std::pair(Phonetic, BDS), {BDS, Phonetic}})
        if (IsKeyboardLayoutInstalled(Layout) || !IsKeyboardLayoutInstalled(Other))
            if (const QChar Letter = Retype(Latin, US, Layout).front(); Letter.isLetter())
                Letters += Letter.toUpper();
    return Letters;
}

bool HasLineWithLetter(const QWidget& Menu, const QString& Letter)
{
    return std::ranges::any_of(Menu.actions(), [&](const QAction* Line) {
        return Line->isVisible() && Line->text().contains('&' + Letter, Qt::CaseInsensitive);
    });
}

// Whether a digit came before this letter, and every key since then as quickly as in a scanned code. Letters
// alone may come so from a quick hand, and over a remote desktop.
bool IsScanned(const QKeyEvent& Letter)
{
    static quint64 LastAt = 0;
    static bool HasDigits = false;
    HasDigits &= Letter.timestamp() - std::exchange(LastAt, Letter.timestamp()) <= ScannerPauseMs;
    return std::exchange(HasDigits, HasDigits || Letter.text().front().isDigit());
}

QWidget* OpenMenu()
{
    if (auto* Menu = qobject_cast<QMenu*>(QApplication::activePopupWidget()))
        return Menu;
    return qobject_cast<QMenuBar*>(QApplication::focusWidget());
}

QAbstractButton* ButtonBeforeMenu(const QKeyEvent& Key, QChar Letter)
{
    if (Key.modifiers() != Qt::AltModifier || OpenMenu())
        return nullptr;
    const QWidget* Form = QApplication::focusWidget();
    while (Form && !qobject_cast<const QMdiSubWindow*>(Form))
        Form = Form->isWindow() ? nullptr : Form->parentWidget(); // a dialog has its own keys
    const auto* Menu =
        Form ? Form->window()->findChild<QMenuBar*>(QString(), Qt::FindDirectChildrenOnly) : nullptr;
    if (!Menu || !HasLineWithLetter(*Menu, Letter))
        return nullptr;
    for (auto* Button : Form->findChildren<QAbstractButton*>())
        if (Button->isVisible() && Button->isEnabled() &&
            Button->text().contains('&' + QString(Letter), Qt::CaseInsensitive))
            return Button;
    return nullptr;
}

void Press(QWidget& Target, const QKeyEvent& Like, QChar Letter, const QString& Text)
{
    QKeyEvent Key(QEvent::KeyPress, Letter.unicode(), Like.modifiers(), Text, Like.isAutoRepeat());
    QApplication::sendEvent(&Target, &Key);
}

// Alt alone leads to the menu bar when it is let go, unless the menu bar has seen another key meanwhile.
void Click(QAbstractButton& Button, const QKeyEvent& Key)
{
    QKeyEvent Release(QEvent::KeyRelease, Key.key(), Key.modifiers());
    QApplication::sendEvent(QApplication::focusWidget(), &Release);
    Button.click();
}

} // namespace

bool UseKeyAsInOtherLayout(const QKeyEvent& Key)
{
    if (QWidget* Menu = OpenMenu(); Menu && !(Key.modifiers() & Qt::ControlModifier)) {
        if (Key.text().isEmpty() || IsScanned(Key) || HasLineWithLetter(*Menu, Key.text()))
            return false;
        for (const QChar Letter : OtherLettersOf(Key))
            if (HasLineWithLetter(*Menu, Letter))
                return Press(*Menu, Key, Letter, Letter), true;
        return false;
    }

    QWidget* Focus = QApplication::focusWidget() ? QApplication::focusWidget() : QApplication::activeWindow();
    if (!Focus || !(Key.modifiers() & (Qt::ControlModifier | Qt::AltModifier)))
        return false;
    if (IsForButton(Key))
        return Click(*ButtonBeforeMenu(Key, QChar(Key.key())), Key), true;
    const bool IsControl = Key.modifiers() & Qt::ControlModifier;
    for (const QChar Letter : OtherLettersOf(Key)) {
        if (QAbstractButton* Button = ButtonBeforeMenu(Key, Letter))
            return Click(*Button, Key), true;
        if (IsControl && Letter.script() != QChar::Script_Latin)
            return false;
        if (qt_sendShortcutOverrideEvent(Focus, Key.timestamp(), Letter.unicode(), Key.modifiers(), {},
                                         Key.isAutoRepeat(), 1))
            return true;
        if (IsControl && !(Key.modifiers() & Qt::AltModifier)) // copying and pasting are the control's own
            return Press(*Focus, Key, Letter, {}), true;
    }
    return false;
}

bool IsForButton(const QKeyEvent& Key)
{
    return Key.key() <= 0xFFFF && ButtonBeforeMenu(Key, QChar(Key.key()));
}
