#include "Src/counter/closing/WaitingScans.h"

#include "Library/messages/BusyForm.h"
#include "Platform/forms/EnterKey.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/core/Messages.h"
#include "Src/counter/closing/KeysAhead.h"

#include <QAbstractEventDispatcher>
#include <QAbstractItemView>
#include <QApplication>
#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QThread>

namespace {

// It tells or asks something and has no place for a code: a warning, or the verdict on a pack.
bool IsMessage(const QWidget& Window)
{
    const auto TakesText = [](const QWidget* Control) {
        return Control->isEnabled() &&
               (qobject_cast<const QLineEdit*>(Control) || qobject_cast<const QAbstractItemView*>(Control));
    };
    return Window.isModal() && !dynamic_cast<const TBusyForm*>(&Window) &&
           std::ranges::none_of(Window.findChildren<QWidget*>(), TakesText);
}

} // namespace

TWaitingScans::TWaitingScans(QWidget& Owner, const std::function<void()>& Take) : QObject(&Owner)
{
    qApp->installEventFilter(this);
    const auto IsItsTurn = [this, &Owner, AtRest = thread()->loopLevel() + 1] {
        return !FScans.isEmpty() && thread()->loopLevel() == AtRest && Owner.window()->isActiveWindow();
    };
    connect(thread()->eventDispatcher(), &QAbstractEventDispatcher::aboutToBlock, this, [=, this] {
        if (IsItsTurn())
            CallSoon(this, [=] {
                if (IsItsTurn())
                    Take();
            });
    });
}

TWaitingScans::TWaitingScans(QWidget& Owner)
    : TWaitingScans(Owner, [this] {
          while (const std::optional<QString> Code = TakeNext())
              ShowWarning(Format("Кодът \"%s\" не е въведен. Сканирайте го отново.", {*Code}));
      })
{}

std::optional<QString> TWaitingScans::TakeNext()
{
    return FScans.isEmpty() ? std::nullopt : std::optional(FScans.takeFirst());
}

bool TWaitingScans::eventFilter(QObject* Target, QEvent* Event)
{
    const QEvent::Type Type = Event->type();
    if (Type == QEvent::Show && Target->isWidgetType() && IsMessage(*static_cast<QWidget*>(Target)))
        LetScannerFinish();
    const bool IsKey =
        Type == QEvent::KeyPress || Type == QEvent::KeyRelease || Type == QEvent::ShortcutOverride;
    if (!IsKey || !FCode || !Target->isWidgetType() || Target == &*FCode)
        return false;
    if (!FMessageComes && !IsMessage(*static_cast<QWidget*>(Target)->window()))
        return false;
    if (!Catch(*static_cast<QKeyEvent*>(Event)) && !FMessageComes)
        return false;
    Event->accept(); // no shortcut, either
    return true;
}

// Keys that are on their way to the window would be thrown away once the message blocks it.
void TWaitingScans::LetScannerFinish()
{
    if (!FCode) {
        FCode.emplace();
        if (ReadScannedCodes)
            ReadScannedCodes(*FCode);
    }
    qApp->installEventFilter(this); // once more, to come before the message's own keys
    const QScopedValueRollback Comes(FMessageComes, true);
    for (FSinceKey.start(); FSinceKey.elapsed() < ScannerPauseMs; QThread::msleep(2))
        QCoreApplication::processEvents();
}

// A code begins with a digit, or with the mark of a lot; the letters of the message's buttons don't.
bool TWaitingScans::Catch(QKeyEvent& Key)
{
    const bool IsPress = Key.type() == QEvent::KeyPress;
    if (IsPress && !FMessageComes && FSinceKey.hasExpired(10 * ScannerPauseMs))
        FCode->clear();
    const QString Text = Key.text();
    const bool Begins = Text.size() == 1 && (Text[0].isDigit() || Text[0].isSymbol());
    if (FCode->text().isEmpty() && !Begins)
        return false;
    if (IsPress)
        FSinceKey.start();
    if (!IsEnter(Key)) {
        QCoreApplication::sendEvent(&*FCode, &Key);
        return Key.key() != Qt::Key_Escape;
    }
    const QString Code = FCode->text();
    const bool IsCode = Code.size() >= ShortestCode || (Code.size() > 1 && Code[0].isSymbol());
    if (IsPress && IsCode)
        FScans << Code;
    if (IsPress)
        FCode->clear();
    return IsCode;
}
