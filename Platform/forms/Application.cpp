#include "Platform/forms/Application.h"

#include "Platform/forms/AnyLayoutKeys.h"
#include "Platform/forms/EnterKey.h"
#include "Platform/forms/Guard.h"
#include "Platform/forms/PlainTexts.h"
#include "Platform/forms/Work.h"

#include <QAbstractEventDispatcher>
#include <QAction>
#include <QKeyEvent>
#include <QLibraryInfo>
#include <QPalette>
#include <QProxyStyle>
#include <QScrollArea>
#include <QThread>
#include <QTranslator>

#ifdef __MINGW32__
// When a thread ends, MinGW's runtime clears up in the order of the first uses. Unless the list of
// destructors in its library is begun before all else, the storage that they need is freed already.
extern "C" __declspec(dllimport) int __cxa_thread_atexit(void (*)(void*), void*, void*);
[[gnu::constructor(101)]] static void BeginDestructorsFirst()
{
    __cxa_thread_atexit([](void*) {}, nullptr, nullptr);
}
#endif

namespace {

// Qt's Bulgarian catalogue has the kinds of files under the name of the class that once asked for them.
class TQtTexts : public QTranslator {
public:
    using QTranslator::QTranslator;

    QString translate(const char* Context, const char* Text, const char* Meaning, int Count) const override
    {
        const bool IsKindOfFile = qstrcmp(Context, "QAbstractFileIconProvider") == 0;
        return QTranslator::translate(IsKindOfFile ? "QFileDialog" : Context, Text, Meaning, Count);
    }
};

// A field that cannot be changed is still there to be read; the toolkit's grey is too pale for that. A
// palette set for the application would do the same, but each control would then get one of its own and never
// give it back.
class TLegibleStyle : public QProxyStyle {
public:
    using QProxyStyle::polish;
    void polish(QPalette& Colours) override
    {
        QProxyStyle::polish(Colours);
        const auto Faded = [&Colours](QPalette::ColorRole Role, float Strength) {
            const int Ink = Colours.color(QPalette::Active, Role).lightness();
            const int Paper = Colours.color(QPalette::Active, QPalette::Window).lightness();
            return QColor::fromHsl(-1, 0, Paper + qRound((Ink - Paper) * Strength));
        };
        Colours.setColor(QPalette::Disabled, QPalette::Text, Faded(QPalette::Text, 0.62f));
        for (const QPalette::ColorRole Caption : {QPalette::WindowText, QPalette::ButtonText})
            Colours.setColor(QPalette::Disabled, Caption, Faded(Caption, 0.42f));
        // F6 and F8 work on the chosen row while the focus is in a field. Windows would show it almost white.
        for (const QPalette::ColorRole Chosen : {QPalette::Highlight, QPalette::HighlightedText})
            Colours.setColor(QPalette::Inactive, Chosen, Colours.color(QPalette::Active, Chosen));
    }
};

// Qt scrolls a page to the next field only when the focus comes from another field of the page.
void ScrollToFocus(QWidget*, QWidget* To)
{
    if (!To || QApplication::mouseButtons() != Qt::NoButton) // what is clicked stays under the mouse
        return;
    for (QWidget* Around = To->parentWidget(); Around; Around = Around->parentWidget())
        if (auto* Page = qobject_cast<QScrollArea*>(Around); Page && Page->widget() != To) {
            QApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest); // what is new has no place yet
            Page->ensureWidgetVisible(To);
        }
}

// The last key that was let go, and when. What a held key repeats comes as
// a release and a press of one moment; on X11 the toolkit doesn't see that
// after a wait without input, nor while the press is still on its way.
std::pair<int, quint64> LastRelease;

// Whether the last key was a repeated one: the shortcut that follows it doesn't tell.
bool IsShortcutRepeated = false;

void WatchRepeats(const QEvent& Event)
{
    if (Event.type() != QEvent::KeyRelease && Event.type() != QEvent::ShortcutOverride)
        return;
    const auto& Key = static_cast<const QKeyEvent&>(Event);
    if (Event.type() == QEvent::KeyRelease)
        LastRelease = {Key.key(), Key.timestamp()};
    else
        IsShortcutRepeated = IsRepeated(Key);
}

bool IsHeldAction(const QObject* Target, const QEvent& Event)
{
    const auto* Action = Event.type() == QEvent::Shortcut ? qobject_cast<const QAction*>(Target) : nullptr;
    return Action && !Action->autoRepeat() && IsShortcutRepeated;
}

} // namespace

// On Windows each round hands over what the one before it has fetched, and fetches more, which is lost if its
// window goes now. An interrupted round fetches nothing.
void DeliverInput()
{
    QCoreApplication::processEvents();
    QAbstractEventDispatcher::instance()->interrupt();
    QCoreApplication::processEvents();
}

bool IsRepeated(const QKeyEvent& Press)
{
    return Press.isAutoRepeat() ||
           (Press.timestamp() > 0 && LastRelease == std::pair(Press.key(), Press.timestamp()));
}

TApplication::TApplication(int& Count, char** Words) : QApplication(Count, Words)
{
#ifdef Q_OS_LINUX
    if (!qEnvironmentVariableIsSet("TZ")) // else the C library reads this file anew for every date
        qputenv("TZ", ":/etc/localtime");
#endif
    auto* Bulgarian = new TQtTexts(this);
    if (Bulgarian->load("qtbase_bg", QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        installTranslator(Bulgarian);
    setStyle(new TLegibleStyle);
    ShowTextsAsWritten();
    connect(this, &QApplication::focusChanged, this, ScrollToFocus);
}

bool TApplication::notify(QObject* Target, QEvent* Event)
{
    if (QThread::currentThread() != thread())
        return QApplication::notify(Target, Event);
    WatchRepeats(*Event);
    if (IsHeldAction(Target, *Event))
        return true;
    if (Event->type() == QEvent::ShortcutOverride && IsForButton(*static_cast<QKeyEvent*>(Event)))
        return Event->accept(), true;
    bool Used = false;
    const TWork Work;
    Guarded([&] {
        const bool IsFreshKey = Event->type() == QEvent::KeyPress && Target->isWindowType();
        Used = (IsFreshKey && UseKeyAsInOtherLayout(*static_cast<QKeyEvent*>(Event))) ||
               QApplication::notify(Target, Event);
    });
    return Used;
}
