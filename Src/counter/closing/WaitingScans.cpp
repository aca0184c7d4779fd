#include "Src/counter/closing/WaitingScans.h"

#include "Library/messages/BusyForm.h"
#include "Platform/forms/EnterKey.h"
#include "Platform/forms/Guard.h"
#include "Platform/forms/HeldTimers.h"
#include "Platform/reports/ReportPreview.h"
#include "Src/core/Messages.h"
#include "Src/counter/closing/KeysAhead.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/nomenclatures/lookups/StrayScans.h"

#include <QAbstractEventDispatcher>
#include <QAbstractItemView>
#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>
#include <QMenu>
#include <QScopedValueRollback>
#include <QThread>

namespace {

QList<TWaitingScans*> Living;

// Whether a window tells or asks something and has no place for a code: a warning, the verdict on a pack, or
// a printed page whose search isn't in use.
bool IsMessage(const QWidget& Window)
{
    const auto TakesText = [&](const QWidget* Control) {
        return Control->isEnabled() && Control->window() == &Window && // not the list of a choice
               (qobject_cast<const QLineEdit*>(Control) || qobject_cast<const QAbstractItemView*>(Control));
    };
    if (!Window.isModal() || dynamic_cast<const TBusyForm*>(&Window) ||
        Window.testAttribute(Qt::WA_DontShowOnScreen)) // the system's own dialog shows in its place
        return false;
    if (const auto* Page = dynamic_cast<const TReportPreview*>(&Window))
        return !Page->edSearch->hasFocus();
    return std::ranges::none_of(Window.findChildren<QWidget*>(), TakesText);
}

// Whether the control is an open drop-down list or menu.
bool IsChoice(const QWidget& Control)
{
    return qobject_cast<const QMenu*>(&Control) ||
           (!Control.isWindow() && qobject_cast<const QComboBox*>(Control.window()->parentWidget()));
}

bool MayBeginCode(const QKeyEvent& Key)
{
    const QString Text = Key.text();
    return Text.size() == 1 && Text[0] > ' ' && !(Key.modifiers() & (Qt::ControlModifier | Qt::AltModifier));
}

} // namespace

TWaitingScans::TWaitingScans(const std::function<bool()>& IsItsTurn, const std::function<void()>& Take)
{
    Living += this;
    qApp->installEventFilter(this);
    connect(thread()->eventDispatcher(), &QAbstractEventDispatcher::aboutToBlock, this, [=, this] {
        if (!FScans.isEmpty() && IsItsTurn())
            CallSoon(this, [=, this] {
                if (!FScans.isEmpty() && IsItsTurn())
                    Take();
            });
    });
    FHolding.setSingleShot(true);
    connect(&FHolding, &QTimer::timeout, this, [this] {
        DeliverInput(); // after a busy moment the next key may be there already
        GiveBack();
    });
}

TWaitingScans::TWaitingScans(QWidget& Owner, const std::function<void()>& Take)
    : TWaitingScans(
          [&Owner, AtRest = Owner.thread()->loopLevel() + 1] {
              return Owner.thread()->loopLevel() == AtRest && Owner.window()->isActiveWindow();
          },
          Take)
{
    setParent(&Owner);
}

TWaitingScans::TWaitingScans(QWidget& Owner) : TWaitingScans(Owner, [this] { Tell(); }) {}

TWaitingScans::TWaitingScans()
    : TWaitingScans(
          [] {
              const QWidget* Front = QApplication::activeWindow();
              return Front && !IsMessage(*Front) && !dynamic_cast<const TBusyForm*>(Front);
          },
          [this] { Tell(); })
{}

TWaitingScans::~TWaitingScans()
{
    qApp->removeEventFilter(this); // the destruction of FCode sends events, too
    Living.removeOne(this);
    if (!Living.isEmpty()) // the user must hear that codes scanned into a window's last message are lost
        Living.last()->FScans += FScans;
}

std::optional<QString> TWaitingScans::TakeNext()
{
    return FScans.isEmpty() ? std::nullopt : std::optional(FScans.takeFirst());
}

void TWaitingScans::Keep(const QString& Code)
{
    if (!Living.isEmpty())
        Living.last()->FScans += Code;
}

// By then the cashier has mostly gone on with the next customer's packs. On this bill nobody would notice
// them, and if they were kept for the next one, she would scan them once more.
void TWaitingScans::TellScansSinceF3(const std::function<bool(const QString& Code)>& IsForNext)
{
    QStringList Own;
    while (true) {
        QStringList Codes = TKeysAhead::TakeCodes();
        if (!Living.isEmpty())
            Codes += std::exchange(Living.last()->FScans, {});
        Guarded([&] {
            for (QString& Code : Codes)
                if (!IsForNext(Code))
                    Own += std::exchange(Code, {});
                else if (const QString Name = GetArticleCyrName(ArticleOfCode(Code)); !Name.isEmpty())
                    Code = Name;
        });
        Codes.removeAll(QString());
        if (Codes.isEmpty())
            break;
        ShowWarning(Format("Докато продажбата се приключваше, сканирахте и:\r\n\r\n%s\r\n\r\n"
                           "Това не е добавено към сметката. Сканирайте го отново при клиента, за когото е.",
                           {Codes.join("\r\n")}));
    }
    std::ranges::for_each(Own, Keep);
}

void TWaitingScans::Tell()
{
    while (!FScans.isEmpty()) { // what is scanned behind this message comes with the next one
        const QStringList Codes = std::exchange(FScans, {});
        ShowWarning(Format(Codes.size() == 1 ? "Кодът \"%s\" не е въведен. Сканирайте го отново."
                                             : "Кодовете \"%s\" не са въведени. Сканирайте ги отново.",
                           {Codes.join("\", \"")}));
    }
}

bool TWaitingScans::eventFilter(QObject* Target, QEvent* Event)
{
    if (Living.last() != this)
        return false;
    const QEvent::Type Type = Event->type();
    if (Type == QEvent::Show && Target->isWidgetType() && IsMessage(*static_cast<QWidget*>(Target)))
        LetScannerFinish();
    // Swallows the second of two clicks on a cross: it would close the window behind its own question. A
    // right click would open a menu for the row that is still being left. A button that is let go would start
    // its work although the cell that its press is leaving refuses the text.
    const bool IsForWindowBehind = Type == QEvent::MouseButtonPress || Type == QEvent::MouseButtonDblClick ||
                                   Type == QEvent::MouseButtonRelease || Type == QEvent::ContextMenu ||
                                   Type == QEvent::Close;
    if (IsForWindowBehind && Event->spontaneous() && IsMessageComing()) {
        Event->ignore();
        return true;
    }
    if (Type == QEvent::ShortcutOverride && FCode && Target == &*FCode) {
        Event->accept(); // a key that is only read starts nothing
        return true;
    }
    const bool IsKey =
        Type == QEvent::KeyPress || Type == QEvent::KeyRelease || Type == QEvent::ShortcutOverride;
    if (!IsKey || !Event->spontaneous() || !Target->isWidgetType())
        return false;
    auto& Control = *static_cast<QWidget*>(Target);
    if (IsChoice(Control) && !IsMessageComing())
        return TakeOverChoice(static_cast<QKeyEvent&>(*Event));
    if (!FCode || Target == &*FCode)
        return false;
    if (!IsMessageComing() && !IsMessage(*Control.window()))
        return false;
    if (!Catch(*static_cast<QKeyEvent*>(Event), Control) && !IsMessageComing())
        return false;
    Event->accept(); // the key starts no shortcut, either
    return true;
}

void TWaitingScans::Prepare()
{
    if (FCode)
        return;
    FCode.emplace();
    if (ReadScannedCodes)
        ReadScannedCodes(*FCode);
}

// Reads along while a drop-down list or a menu is open. That has each key, too, and leads to a line by it.
// Only the Enter of a code is kept from it, which would choose that line, and from a menu the letters of a
// pack's code, which would start the lines where they are underlined. A name may come as quickly over a
// remote desktop, but it has no digits.
bool TWaitingScans::TakeOverChoice(QKeyEvent& Key)
{
    Prepare();
    const bool IsPress = Key.type() == QEvent::KeyPress;
    const bool GoesOn = Key.timestamp() - FLastKeyAt <= ScannerPauseMs;
    const QString Code = FCode->text();
    const bool HasDigits = std::ranges::any_of(Code, [](QChar Sign) { return Sign.isDigit(); });
    const bool IsCode = GoesOn && HasDigits && Code.size() >= ShortestCode;
    if (IsEnter(Key) && IsCode) {
        if (IsPress) {
            FScans << Code;
            FCode->clear();
            for (QWidget* Open; (Open = QApplication::activePopupWidget()) && Open->close();)
                ; // a menu may have opened another
        }
        Key.accept();
        return true;
    }
    if (Key.type() == QEvent::ShortcutOverride)
        return false;
    if (IsPress && (!GoesOn || IsEnter(Key)))
        FCode->clear();
    if (IsPress)
        FLastKeyAt = Key.timestamp();
    const std::unique_ptr<QKeyEvent> Copy(Key.clone());
    QCoreApplication::sendEvent(&*FCode, Copy.get());
    return IsCode && qobject_cast<QMenu*>(QApplication::activePopupWidget());
}

// Another one may come in between: a cell refuses its text as it loses the focus. It waits in an event loop
// of its own, where the user must be able to answer it.
bool TWaitingScans::IsMessageComing() const
{
    return thread()->loopLevel() == FComingLoopLevel;
}

// Takes keys that are on their way to the window: they would be thrown away once the message blocks it.
void TWaitingScans::LetScannerFinish()
{
    Prepare();
    qApp->installEventFilter(this); // installed once more, the filter comes before the message's own
    const QScopedValueRollback Comes(FComingLoopLevel, thread()->loopLevel());
    const THeldTimers Held(THeldTimers::InThisLoop); // no timer opens a window before the message
    for (FSinceKey.start(); FSinceKey.elapsed() < ScannerPauseMs; QThread::msleep(2))
        DeliverInput();
}

// Takes keys that may belong to a code. A key that comes alone is the user's answer, and goes on to the
// message after a moment.
bool TWaitingScans::Catch(QKeyEvent& Key, QWidget& Control)
{
    const bool IsPress = Key.type() == QEvent::KeyPress, IsRelease = Key.type() == QEvent::KeyRelease;
    if (!IsRelease && Key.timestamp() - FLastKeyAt > ScannerPauseMs)
        FCode->clear();
    const bool IsFirst = FCode->text().isEmpty();
    if (IsFirst && (IsRelease || !MayBeginCode(Key)))
        return false;
    if (IsPress && IsEnter(Key) && FHeld) {
        GiveBack();
        return !FHeldFrom || !FHeldFrom->isVisible(); // the held key has answered the message
    }
    if (IsPress) {
        FLastKeyAt = Key.timestamp();
        FSinceKey.start();
        FHeld.reset(IsFirst && !IsMessageComing() ? Key.clone() : nullptr);
        FHeldFrom = &Control;
        FHolding.start(ScannerPauseMs);
    }
    if (!IsEnter(Key)) {
        QCoreApplication::sendEvent(&*FCode, &Key);
        return Key.key() != Qt::Key_Escape;
    }
    if (IsPress) {
        FScans << FCode->text();
        FCode->clear();
    }
    return true;
}

void TWaitingScans::GiveBack()
{
    if (!FHeld)
        return;
    FCode->clear();
    const std::unique_ptr<QKeyEvent> Key = std::move(FHeld);
    if (FHeldFrom)
        QCoreApplication::sendEvent(FHeldFrom, Key.get());
}
