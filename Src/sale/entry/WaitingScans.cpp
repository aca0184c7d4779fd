#include "Src/sale/entry/WaitingScans.h"

#include "Library/messages/MessageForm.h"
#include "Src/core/Messages.h"
#include "Src/counter/closing/KeysAhead.h"

#include <QApplication>
#include <QKeyEvent>
#include <QScopedValueRollback>
#include <QThread>

namespace {

constexpr int ShortestCode = 6; // anything shorter was typed by hand

} // namespace

TWaitingScans::TWaitingScans()
{
    qApp->installEventFilter(this);
}

std::optional<QString> TWaitingScans::TakeNext()
{
    return FScans.isEmpty() ? std::nullopt : std::optional(FScans.takeFirst());
}

bool TWaitingScans::eventFilter(QObject* Target, QEvent* Event)
{
    const QEvent::Type Type = Event->type();
    if (Type == QEvent::Show && qobject_cast<TOrvelMessageForm*>(Target))
        LetScannerFinish();
    const bool IsKey =
        Type == QEvent::KeyPress || Type == QEvent::KeyRelease || Type == QEvent::ShortcutOverride;
    if (!IsKey || !FCode || !Target->isWidgetType() || Target == &*FCode)
        return false;
    if (!FMessageComes && !qobject_cast<TOrvelMessageForm*>(static_cast<QWidget*>(Target)->window()))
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
    if (Key.key() != Qt::Key_Return && Key.key() != Qt::Key_Enter) {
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
