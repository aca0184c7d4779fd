#include "Platform/forms/Action.h"

#include "Platform/forms/FieldAtHand.h"
#include "Platform/forms/Guard.h"
#include "Platform/forms/Work.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QPointer>
#include <QShortcutEvent>
#include <QTimer>
#include <QWidget>
#include <QWindow>

std::function<bool(int Right)> TAction::IsAllowed = [](int) { return true; };

namespace {

int Running = 0;

// Renews the actions soon after the last event was handled, and then rests until the next one comes.
class TIdle : public QObject {
public:
    static void Start()
    {
        static QPointer<TIdle> Instance;
        if (!Instance && qApp)
            Instance = new TIdle(qApp);
    }

private:
    explicit TIdle(QObject* Owner) : QObject(Owner)
    {
        FTimer.setSingleShot(true);
        FTimer.setInterval(50);
        connect(&FTimer, &QTimer::timeout, this, [this] {
            RenewActions();
            FResting = true;
        });
        connect(QAbstractEventDispatcher::instance(), &QAbstractEventDispatcher::aboutToBlock, this, [this] {
            if (!std::exchange(FResting, false) && !FTimer.isActive())
                FTimer.start();
        });
    }

    QTimer FTimer;
    bool FResting = false;
};

QAction* NearestActionOn(const QKeySequence& Key)
{
    for (QWidget* Holder = QApplication::focusWidget(); Holder; Holder = Holder->parentWidget())
        for (QAction* Action : Holder->actions())
            if (Action->isEnabled() && Action->shortcuts().contains(Key))
                return Action;
    return nullptr;
}

// Keys that were pressed before a modal window got the focus still come to the window behind it.
bool AreKeysForWindowBehind()
{
    const QWidget *Modal = QApplication::activeModalWidget(), *Active = QApplication::activeWindow();
    if (!Modal || !Active || Modal == Active)
        return false;
    return !Modal->windowHandle()->isAncestorOf(Active->windowHandle(), QWindow::IncludeTransients);
}

} // namespace

bool IsAnyActionRunning()
{
    return Running > 0;
}

TAction::TAction(const QString& Name, const QString& Caption, const QString& Shortcut,
                 std::function<void()> Handler, QObject* Owner)
    : QAction(Caption, Owner), FHandler(std::move(Handler))
{
    setObjectName(Name);
    setAutoRepeat(false);
    if (!Shortcut.isEmpty())
        setShortcut(QKeySequence(Shortcut));
    if (Shortcut.contains("Return")) // the number pad has an Enter of its own
        setShortcuts({shortcut(), QKeySequence(QString(Shortcut).replace("Return", "Enter"))});
    connect(this, &QAction::triggered, this, [this] {
        // The second click of two comes before the program has rested, perhaps to a list that is empty now.
        if (!FHandler || FRunning || !Renew())
            return;
        FRunning = true;
        const QPointer Self(this); // its window may close meanwhile
        const TFieldAtHand Field(parent());
        const auto Handler = FHandler; // and this action with it
        const TWork Work;
        ++Running;
        Guarded(Handler);
        --Running;
        if (!Self)
            return;
        FRunning = false;
        Field.Return();
    });
    TIdle::Start();
}

bool TAction::event(QEvent* Event)
{
    if (Event->type() != QEvent::Shortcut)
        return QAction::event(Event);
    const auto& Shortcut = *static_cast<QShortcutEvent*>(Event);
    QAction* Meant = Shortcut.isAmbiguous() ? NearestActionOn(Shortcut.key()) : this;
    if (!AreKeysForWindowBehind())
        (Meant ? Meant : this)->trigger();
    return true;
}

// What the program wants is kept apart from the state: the toolkit also switches off what is hidden.
void TAction::setEnabled(bool Is)
{
    FIsWanted = Is;
    QAction::setEnabled(Is);
}

void TAction::SetMissing(const QString& Why)
{
    FMissing = !Why.isEmpty();
    setToolTip(Why);
    setStatusTip(Why);
    Renew();
}

void TAction::SetSuspended(bool Suspended)
{
    FSuspended = Suspended;
    Renew();
}

void TAction::Execute()
{
    Renew();
    trigger();
}

bool TAction::Renew()
{
    const bool Allowed = !FMissing && !FSuspended && (Right == 0 || IsAllowed(Right));
    if (!Allowed)
        QAction::setEnabled(false);
    else if (OnUpdate)
        Guarded(OnUpdate);
    else
        QAction::setEnabled(FIsWanted);
    return Allowed && FIsWanted;
}

// Asking for a state may fail, and windows may go while the user reads why.
void RenewActions()
{
    QList<QPointer<TAction>> Shown;
    for (const QWidget* Window : QApplication::allWidgets())
        if (Window->isVisible())
            for (QAction* Action : Window->actions())
                if (auto* Ours = qobject_cast<TAction*>(Action))
                    Shown += Ours;
    for (const QPointer<TAction>& Action : std::as_const(Shown))
        if (Action)
            Action->Renew();
}
