#include "Platform/forms/Application.h"

#include "Platform/forms/AnyLayoutKeys.h"
#include "Platform/forms/Guard.h"

#include <QKeyEvent>
#include <QLibraryInfo>
#include <QThread>
#include <QTranslator>

TApplication::TApplication(int& Count, char** Words) : QApplication(Count, Words)
{
#ifdef Q_OS_LINUX
    if (!qEnvironmentVariableIsSet("TZ")) // else the C library looks at that file anew for every date
        qputenv("TZ", ":/etc/localtime");
#endif
    auto* Bulgarian = new QTranslator(this);
    if (Bulgarian->load("qtbase_bg", QLibraryInfo::path(QLibraryInfo::TranslationsPath)))
        installTranslator(Bulgarian);
}

bool TApplication::notify(QObject* Target, QEvent* Event)
{
    if (QThread::currentThread() != thread())
        return QApplication::notify(Target, Event);
    bool Used = false;
    Guarded([&] {
        const bool IsFreshKey = Event->type() == QEvent::KeyPress && Target->isWindowType();
        Used = (IsFreshKey && UseKeyAsInOtherLayout(*static_cast<QKeyEvent*>(Event))) ||
               QApplication::notify(Target, Event);
    });
    return Used;
}
