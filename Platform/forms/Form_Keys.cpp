#include "Platform/forms/Form.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/forms/Guard.h"

#include <QAbstractItemView>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>
#include <QTabBar>
#include <QTabWidget>

#include <algorithm>
#include <optional>

namespace {

// The pages that the user stands in, or else the first that the window shows.
QTabWidget* PagesAtHand(const QWidget& Window)
{
    for (QWidget* Control = Window.focusWidget(); Control && Control != &Window;
         Control = Control->parentWidget())
        if (auto* Pages = qobject_cast<QTabWidget*>(Control))
            return Pages;
    for (QTabWidget* Pages : Window.findChildren<QTabWidget*>())
        if (Pages->isVisible() && Pages->window() == &Window)
            return Pages;
    return nullptr;
}

void TurnPage(QTabWidget& Pages, int By)
{
    int Page = Pages.currentIndex();
    do
        Page = (Page + By + Pages.count()) % Pages.count();
    while (Page != Pages.currentIndex() && !(Pages.isTabEnabled(Page) && Pages.isTabVisible(Page)));
    Pages.setCurrentIndex(Page);
}

// How many pages Ctrl+Tab turns, or with Shift back.
int PagesToTurn(const QKeyEvent& Key)
{
    if (!(Key.modifiers() & Qt::ControlModifier))
        return 0;
    return Key.key() == Qt::Key_Tab ? 1 : Key.key() == Qt::Key_Backtab ? -1 : 0;
}

bool IsField(const QWidget& Control)
{
    return Control.isVisible() && Control.isEnabled() && Control.focusPolicy() & Qt::TabFocus &&
           !Control.focusProxy() && !qobject_cast<const QPushButton*>(&Control) &&
           !qobject_cast<const QTabBar*>(&Control) && !qobject_cast<const QTabWidget*>(&Control);
}

// A code that is scanned while a button has the focus goes nowhere; its Enter doesn't press that button.
std::optional<quint64> UntakenKeyAt;

bool EndsScan(const QKeyEvent& Enter)
{
    const auto Before = std::exchange(UntakenKeyAt, std::nullopt);
    return Before && Enter.timestamp() - *Before < ScannerPauseMs;
}

// Whether a field would take the key from an action of its window. Ctrl+Insert copies text there.
bool IsLostToField(const TForm& Window, const QKeyEvent& Key)
{
    const QKeySequence Pressed(Key.keyCombination());
    return Pressed == (Qt::CTRL | Qt::Key_Insert) &&
           std::ranges::any_of(Window.actions(), [&](const QAction* Action) {
               return Action->isEnabled() && Action->shortcut() == Pressed;
           });
}

} // namespace

// Passes buttons only where Ctrl+Enter confirms: in the window of a list the
// fields ask for a period, and the button behind them, "Опресни", shows it.
// A button in front of a list elsewhere keeps the focus for the same reason.
void PassButtons(QWidget& Field)
{
    const QWidget* Form = &Field;
    while (!qobject_cast<const TForm*>(Form) && Form->parentWidget())
        Form = Form->parentWidget();
    QWidget* Button = Form->focusWidget();
    QPushButton* Confirming = nullptr;
    for (QAction* Action : Form->actions())
        if (Action->shortcuts().contains(QKeySequence(Qt::CTRL | Qt::Key_Return))) {
            static_cast<TAction*>(Action)->Renew(); // the action may have waited for the last field
            Confirming = ButtonOf(static_cast<TAction&>(*Action));
        }
    const bool IsBetween = qobject_cast<QPushButton*>(Button) || qobject_cast<QTabBar*>(Button);
    if (!IsBetween || !Confirming || !Form->isAncestorOf(Button))
        return;
    for (QWidget* Next = Button->nextInFocusChain(); Next != Form && Form->isAncestorOf(Next);
         Next = Next->nextInFocusChain())
        if (IsField(*Next)) {
            if (!qobject_cast<QAbstractItemView*>(Next))
                Next->setFocus(Qt::TabFocusReason);
            return;
        }
    (Confirming->isEnabled() ? *Confirming : Field).setFocus(Qt::TabFocusReason);
}

void TForm::keyPressEvent(QKeyEvent* Event)
{
    // Enter presses the button that has the focus, and no other.
    auto* Button = qobject_cast<QPushButton*>(focusWidget());
    if (Button && IsEnter(*Event)) {
        if (EndsScan(*Event))
            QApplication::beep();
        else if (!IsRepeated(*Event))
            Button->click();
        return;
    }
    if (Button && !Event->text().isEmpty() && Event->text()[0].isPrint())
        UntakenKeyAt = Event->timestamp();
    // Where Ctrl+Enter confirms, Enter leads from field to field.
    const bool IsInField =
        qobject_cast<QLineEdit*>(focusWidget()) || qobject_cast<QAbstractSpinBox*>(focusWidget()) ||
        qobject_cast<QComboBox*>(focusWidget()) || qobject_cast<QCheckBox*>(focusWidget()) ||
        qobject_cast<QRadioButton*>(focusWidget());
    const bool ConfirmsOtherwise = std::ranges::any_of(actions(), [](const QAction* Action) {
        return Action->shortcuts().contains(QKeySequence(Qt::CTRL | Qt::Key_Return));
    });
    if (IsPlainEnter(*Event) && IsInField && ConfirmsOtherwise) {
        QWidget& Field = *focusWidget();
        focusNextChild();
        PassButtons(Field);
        return;
    }
    QDialog::keyPressEvent(Event);
}

// Every window sees the events of the whole program.
bool TForm::eventFilter(QObject* Target, QEvent* Event)
{
    auto* const Control = Target->isWidgetType() ? static_cast<QWidget*>(Target) : nullptr;
    switch (Event->type()) {
    case QEvent::ShortcutOverride:
        if (QApplication::activePopupWidget()) {
            Event->accept(); // while a list or a menu is open, the keys are its own
            return false;
        }
        if (!isVisible() || !Control || Control->window() != window())
            return false;
        // The shortcut may follow the last letter at once: what it starts must not depend on the rest in between.
        for (QAction* Action : actions())
            static_cast<TAction*>(Action)->Renew();
        return IsLostToField(*this, static_cast<const QKeyEvent&>(*Event));
    case QEvent::MouseButtonPress:
        // A field that refuses its text keeps its page, or the next letters would go into the other one.
        return isVisible() && qobject_cast<QTabBar*>(Control) && isAncestorOf(Control) && !CommitPending();
    case QEvent::KeyPress: {
        // A key that a control leaves travels on through its parents: only its first stop counts.
        const QWidget* Focus = QApplication::focusWidget();
        if (!isVisible() || Target != (Focus ? Focus : this) || (Target != this && !isAncestorOf(Focus)))
            return false;
        auto& Key = static_cast<QKeyEvent&>(*Event);
        bool Used = true; // a key whose work has failed goes no further
        Guarded([&] { Used = KeyPreview(Key); });
        // The main frame would take Ctrl+Tab for its children, also from a dialog that one of them owns.
        const int By = PagesToTurn(Key);
        if (Used || By == 0 || !isWindow())
            return Used;
        if (QTabWidget* Pages = PagesAtHand(*this); Pages && Pages->count() > 1 && CommitPending())
            TurnPage(*Pages, By);
        return true;
    }
    default:
        return false;
    }
}
