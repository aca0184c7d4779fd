#include "Src/counter/closing/KeysAhead.h"

#include "Library/messages/BusyForm.h"
#include "Platform/forms/EnterKey.h"
#include "Platform/forms/HeldTimers.h"
#include "Src/counter/closing/SaleHost.h"
#include "Src/counter/closing/SaleNZOKNoForm.h"
#include "Src/counter/closing/WaitingScans.h"
#include "Src/nomenclatures/lookups/StrayScans.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QScopedValueRollback>
#include <QThread>

static bool ShowsNumber(const QObject* Window)
{
    const auto* Front = qobject_cast<TSaleNZOKNoForm*>(QApplication::activeModalWidget());
    return Front && Window == Front->windowHandle();
}

TKeysAhead::TKeysAhead(TKeyPresses Typed) : FKeys(std::move(Typed))
{
    FHolder.setFlags(Qt::ToolTip); // the kind of window that is never blocked
    FHolder.setGeometry(-1, -1, 1, 1);
    FHoldLimit.setSingleShot(true);
    connect(&FHoldLimit, &QTimer::timeout, &FHolder, &QWindow::hide);
    connect(thread()->eventDispatcher(), &QAbstractEventDispatcher::aboutToBlock, this, &TKeysAhead::Idle);
    qApp->installEventFilter(this);
    Living += this;
}

bool TKeysAhead::CallForNextSale()
{
    if (!std::exchange(FIsComplete, false))
        return false;
    const auto IsCalled = [this] { return FWasF5 || HoldsScan(); };
    LetScannerFinish();
    if (!IsCalled()) {
        FHolder.hide();
        QGuiApplication::sync(); // a code that has only just begun must not be cut in two
        LetScannerFinish();
    }
    if (IsCalled()) // until the next window is there, keys have nowhere to go
        HoldKeyboard();
    return IsCalled();
}

bool TKeysAhead::HoldsScan() const
{
    return HoldsCode(FKeys);
}

QStringList TKeysAhead::TakeCodes()
{
    if (Living.isEmpty())
        return {};
    Living.last()->KeepWholeCode();
    QStringList Codes;
    TStrayScans Scanner;
    for (const auto& Key : std::exchange(Living.last()->FKeys, {}))
        if (const std::optional<QString> Code = Scanner.See(*Key, nullptr))
            Codes += *Code;
    return Codes;
}

bool TKeysAhead::eventFilter(QObject* Target, QEvent* Event)
{
    switch (Event->type()) {
    case QEvent::KeyPress:
        if (Event->spontaneous() && FIsComplete && !IsCollecting() && ShowsNumber(Target)) {
            Keep(*static_cast<QKeyEvent*>(Event)); // this key may be the first of a code
            LetScannerFinish();
            return false;
        }
        [[fallthrough]];
    case QEvent::ShortcutOverride:
        if (!Event->spontaneous() || (Target != &FHolder && !IsTooEarly()))
            return false;
        if (static_cast<QKeyEvent*>(Event)->key() == Qt::Key_Escape) {
            if (!IsCollecting() && FBusy && FBusy->isVisible())
                return false; // it gives up a wait
        } else if (Event->type() == QEvent::KeyPress) {
            Keep(*static_cast<QKeyEvent*>(Event));
        }
        Event->accept(); // the key starts no shortcut, either
        return true;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
        return IsCollecting();
    case QEvent::Show:
        if (auto* Window = qobject_cast<QWidget*>(Target);
            Window && Window->isModal() && !Event->spontaneous())
            WindowComes(*Window);
        return false;
    case QEvent::Hide:
        if (Target == FSale && !Event->spontaneous())
            SaleGoes();
        else if (Target == FBusy)
            KeepWholeCode();
        return false;
    case QEvent::WindowActivate:
        FAwaitsFocus &= Target != FSale;
        return false;
    default:
        return false;
    }
}

bool TKeysAhead::IsTooEarly() const
{
    const QWidget* Front = QApplication::activeModalWidget();
    return IsCollecting() || !Front || Front == FBusy ||
           (Front == FSale && !FKeys.empty()); // no key may overtake those that wait
}

// Keeps keys that enter text. Others change or end a sale, and count only for what the user has seen.
void TKeysAhead::Keep(const QKeyEvent& Key)
{
    FWasF5 |= Key.key() == Qt::Key_F5 && Key.modifiers() == Qt::NoModifier && !IsRepeated(Key);
    if (Key.text().isEmpty())
        return;
    FKeys.emplace_back(Key.clone());
    FSinceKey.start();
}

void TKeysAhead::WindowComes(QWidget& Window)
{
    if (!FSale && dynamic_cast<TSaleWindow*>(&Window)) {
        FSale = &Window;
        FSaleLoopLevel = thread()->loopLevel() + 1;
        FAwaitsFocus = true;
        FWasF5 = false;
    } else if (dynamic_cast<TBusyForm*>(&Window) && QApplication::activeModalWidget() == FSale) {
        FBusy = &Window;
    } else {
        KeepWholeCode();
        return FHolder.hide(); // the keys are meant for this window
    }
    HoldKeyboard();
}

// Holds the keyboard after a sale: keys for a window that is gone would be thrown away.
void TKeysAhead::SaleGoes()
{
    const auto* Sale = qobject_cast<TForm*>(FSale.data()); // null while the window is being destroyed
    FIsComplete = Sale && Sale->ModalResult() == mrOk;
    if (!FIsComplete)
        return;
    KeepWaitingScans();
    HoldKeyboard();
}

// Gives codes that were scanned during the last messages of a sale to the next one.
void TKeysAhead::KeepWaitingScans()
{
    TKeyPresses Scanned;
    if (auto* Waiting = FSale->findChild<TWaitingScans*>())
        while (const std::optional<QString> Code = Waiting->TakeNext())
            for (const QChar Char : *Code + '\r')
                Scanned.push_back(std::make_unique<QKeyEvent>(
                    QEvent::KeyPress, Char == '\r' ? int(Qt::Key_Return) : Char.toUpper().unicode(),
                    Qt::NoModifier, Char));
    std::ranges::move(FKeys, std::back_inserter(Scanned));
    FKeys = std::move(Scanned);
}

// Takes the keyboard anew each time. Keys are addressed to the window that got the focus last, even while
// they are held, and a wait that has ended may pass the focus back to a window that is about to be blocked.
void TKeysAhead::HoldKeyboard()
{
    if (QGuiApplication::platformName() != "xcb") // on other platforms a window can't take the keyboard
        return LetScannerFinish();
    FHolder.show();
    constexpr int MostTries = 4; // another program may be holding the keyboard
    for (int Try = 0; Try < MostTries; ++Try) {
        FHolder.setKeyboardGrabEnabled(false);
        FHolder.setKeyboardGrabEnabled(true); // lasts until FHolder is hidden
        FHoldLimit.start(2000);
        LetScannerFinish();
        if (QGuiApplication::focusWindow() == &FHolder)
            return;
    }
}

void TKeysAhead::LetScannerFinish()
{
    const QScopedValueRollback Collecting(FCollectingLoopLevel, thread()->loopLevel());
    DeliverInput();
    for (; FSinceKey.isValid() && FSinceKey.elapsed() < ScannerPauseMs; QThread::msleep(2))
        DeliverInput();
}

// A message that follows a wait would get the rest of a code that has begun.
void TKeysAhead::KeepWholeCode()
{
    if (FSinceKey.isValid() && FSinceKey.elapsed() < ScannerPauseMs)
        LetScannerFinish();
}

void TKeysAhead::Idle()
{
    if (!FSale || !FSale->isVisible() || FAwaitsFocus || thread()->loopLevel() != FSaleLoopLevel)
        return;
    FWasF5 = false;
    if (FHolder.isVisible())
        FHolder.hide();
    if (!FKeys.empty() && FSale->isActiveWindow())
        CallSoon(this, [this] { TypeIntoSale(); });
}

void TKeysAhead::TypeIntoSale()
{
    if (FKeys.empty() || IsCollecting() || thread()->loopLevel() != FSaleLoopLevel)
        return;
    LetScannerFinish();
    // A key may bring up a window, and the sale needs the focus back before it takes the next one.
    while (!FKeys.empty() && FSale && FSale->isActiveWindow() && FSale->focusWidget()) {
        const std::unique_ptr<QKeyEvent> Key = std::move(FKeys.front());
        FKeys.pop_front();
        QCoreApplication::sendEvent(FSale->focusWidget(), Key.get());
    }
}
