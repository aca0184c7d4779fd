#include "Platform/forms/Form.h"

#include "Platform/forms/FieldAtHand.h"
#include "Platform/forms/Guard.h"
#include "Platform/forms/Work.h"

#include <QApplication>
#include <QCloseEvent>
#include <QMdiSubWindow>
#include <QPointer>
#include <QWindow>

std::function<bool(TForm& Form)> TForm::BeforeModal = [](TForm&) { return false; };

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
    const TWork::TBehindWindow BehindThis;
    show();
    setAttribute(Qt::WA_KeyboardFocusChange); // or a list to choose from wouldn't show that it has the focus
    if (!BeforeModal(*this) && isVisible()) {
        exec();
        // When two windows close one upon the other, the window manager may leave the keys to nobody. The one
        // that was active before may have been a question, which is gone.
        if (QWidget* Next = Before && Before->isVisible() ? Before.data() : QApplication::activeModalWidget())
            Next->activateWindow();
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

// While it blocks all others, a window that nobody sees would look as if the program had stopped. Some window
// managers let any window be minimized.
void TForm::changeEvent(QEvent* Event)
{
    QDialog::changeEvent(Event);
    if (Event->type() == QEvent::WindowStateChange && isModal() && isMinimized())
        setWindowState(windowState() & ~Qt::WindowMinimized);
}

void TForm::showEvent(QShowEvent* Event)
{
    QDialog::showEvent(Event);
    if (!Event->spontaneous() && isWindow() && !focusWidget())
        focusNextChild(); // the toolkit would do so later, without selecting what the first field holds
    if (!Event->spontaneous())
        Guarded([this] { DoAfterShow(); });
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
