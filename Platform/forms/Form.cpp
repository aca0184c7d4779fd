#include "Platform/forms/Form.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/forms/FieldAtHand.h"
#include "Platform/forms/Guard.h"

#include <QAbstractItemView>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QCheckBox>
#include <QCloseEvent>
#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QMdiSubWindow>
#include <QPointer>
#include <QPushButton>
#include <QRadioButton>
#include <QTabBar>
#include <QTabWidget>
#include <QTimer>
#include <QWindow>

std::function<bool(TForm& Form)> TForm::BeforeModal = [](TForm&) { return false; };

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

} // namespace

static bool IsField(const QWidget& Control)
{
    return Control.isVisible() && Control.isEnabled() && Control.focusPolicy() & Qt::TabFocus &&
           !Control.focusProxy() && !qobject_cast<const QPushButton*>(&Control) &&
           !qobject_cast<const QTabBar*>(&Control) && !qobject_cast<const QTabWidget*>(&Control);
}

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

TForm::TForm(const QString& Caption, QWidget* Owner) : QDialog(Owner)
{
    setWindowTitle(Caption);
    setWindowFlag(Qt::WindowContextHelpButtonHint, false);
    setWindowFlag(Qt::WindowMaximizeButtonHint);
    qApp->installEventFilter(this);
}

// Its controls outlive it, and see the focus go; their handlers would call into what is gone already.
TForm::~TForm()
{
    for (const QWidget* Control : findChildren<QWidget*>())
        disconnect(qApp, &QApplication::focusChanged, Control, nullptr);
}

TAction* TForm::MakeAction(const char* Name, const char* Caption, const char* Shortcut,
                           std::function<void()> Handler)
{
    const bool GivesUp = qstrcmp(Shortcut, "Esc") == 0;
    auto Run = [this, GivesUp, Handler = std::move(Handler)] {
        if (GivesUp || CommitPending())
            Handler();
    };
    auto* Action =
        new TAction(Name, QString::fromUtf8(Caption), QString::fromLatin1(Shortcut), std::move(Run), this);
    Action->setShortcutContext(Qt::WidgetWithChildrenShortcut);
    addAction(Action);
    return Action;
}

bool TForm::CommitPending()
{
    for (QWidget* Control = focusWidget(); Control && Control != this; Control = Control->parentWidget())
        if (auto* Entry = dynamic_cast<IPendingEntry*>(Control))
            return Entry->CommitEntry();
    return true;
}

void TForm::Lay(const TLayoutRows& Rows)
{
    delete layout();
    setLayout(MakeLayout(Rows));
}

int TForm::ShowModal()
{
    FModalResult = mrNone;
    setWindowModality(Qt::ApplicationModal);
    StayInFront(*this);
    const QPointer<QWidget> Before = QApplication::activeWindow();
    const TWindowsShown Behind = WindowsShown;
    show();
    setAttribute(Qt::WA_KeyboardFocusChange); // or a list to choose from wouldn't show that it has the focus
    if (!BeforeModal(*this) && isVisible()) {
        exec();
        // When two windows close one upon the other, the window manager may leave the keys to nobody.
        if (Before && Before->isVisible())
            Before->activateWindow();
    }
    hide();
    WindowsShown = Behind;
    ++(IsMessage ? WindowsShown.Messages : WindowsShown.Others);
    return FModalResult == mrNone ? mrCancel : FModalResult;
}

void TForm::CloseWith(int Result)
{
    if (!MayClose(Result))
        return;
    FModalResult = Result;
    FClosing = true;
    if (auto* Child = qobject_cast<QMdiSubWindow*>(parentWidget()))
        Child->close();
    else
        done(Result);
    FClosing = false;
}

bool TForm::MayClose(int& Result)
{
    bool May = false;
    Guarded([&] { May = CloseQuery(Result); });
    return May;
}

void TForm::reject()
{
    CloseWith(mrCancel);
}

void TForm::accept()
{
    CloseWith(mrOk);
}

void TForm::closeEvent(QCloseEvent* Event)
{
    int Result = mrCancel;
    if (!FClosing && (!CommitPending() || !MayClose(Result)))
        return Event->ignore();
    if (!FClosing)
        FModalResult = Result;
    Event->accept();
}

void TForm::showEvent(QShowEvent* Event)
{
    QDialog::showEvent(Event);
    if (!Event->spontaneous() && isWindow() && !focusWidget())
        focusNextChild(); // the toolkit would do so later, without selecting what the first field holds
    if (!Event->spontaneous())
        Guarded([this] { DoAfterShow(); });
}

// A code that is scanned while a button has the focus goes nowhere; its Enter doesn't press that button.
static std::optional<quint64> UntakenKeyAt;

static bool EndsScan(const QKeyEvent& Enter)
{
    const auto Before = std::exchange(UntakenKeyAt, std::nullopt);
    return Before && Enter.timestamp() - *Before < ScannerPauseMs;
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

bool TForm::eventFilter(QObject* Target, QEvent* Event)
{
    // While a list or a menu is open, the keys are its own, and no shortcuts of the window behind.
    if (Event->type() == QEvent::ShortcutOverride && QApplication::activePopupWidget()) {
        Event->accept();
        return false;
    }
    // A field that refuses its text keeps its page, or the next letters would go into the other one.
    if (Event->type() == QEvent::MouseButtonPress && isVisible() && qobject_cast<QTabBar*>(Target) &&
        isAncestorOf(static_cast<QWidget*>(Target)))
        return !CommitPending();
    // A shortcut may follow the last letter at once: what it starts must not depend on the rest in between.
    if (Event->type() == QEvent::ShortcutOverride && isVisible() && Target->isWidgetType() &&
        static_cast<QWidget*>(Target)->window() == window()) {
        const QKeySequence Pressed(static_cast<QKeyEvent*>(Event)->keyCombination());
        for (QAction* Action : actions()) {
            static_cast<TAction*>(Action)->Renew();
            if (Action->isEnabled() && Action->shortcut() == Pressed &&
                Pressed == (Qt::CTRL | Qt::Key_Insert))
                return true; // a field would take it for copying its text
        }
    }
    // A key that a control leaves travels on through its parents: only its first stop counts.
    const QWidget* Focus = QApplication::focusWidget();
    if (Event->type() != QEvent::KeyPress || !isVisible() || Target != (Focus ? Focus : this))
        return false;
    if (Target != this && !isAncestorOf(Focus))
        return false;
    auto& Key = static_cast<QKeyEvent&>(*Event);
    bool Used = true; // a key whose work has failed goes no further
    Guarded([&] { Used = KeyPreview(Key); });
    // The main frame would take Ctrl+Tab for its children, also from a dialog that one of them owns.
    const int By = Key.key() == Qt::Key_Tab ? 1 : Key.key() == Qt::Key_Backtab ? -1 : 0;
    if (Used || By == 0 || !(Key.modifiers() & Qt::ControlModifier) || !isWindow())
        return Used;
    if (QTabWidget* Pages = PagesAtHand(*this); Pages && Pages->count() > 1 && CommitPending())
        TurnPage(*Pages, By);
    return true;
}

void StayInFront(QWidget& Window, const QWidget* Other)
{
    if (!Other)
        Other = QApplication::activeModalWidget();
    if (!Other)
        Other = QApplication::activeWindow();
    if (Window.parentWidget() || !Other || Other->window() == &Window)
        return;
    Window.winId(); // makes the handle
    Window.windowHandle()->setTransientParent(Other->window()->windowHandle());
}
