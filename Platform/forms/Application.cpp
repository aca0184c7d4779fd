#include "Platform/forms/Application.h"

#include "Platform/forms/AnyLayoutKeys.h"
#include "Platform/forms/Guard.h"

#include <QKeyEvent>
#include <QLibraryInfo>
#include <QThread>
#include <QTranslator>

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

} // namespace

TApplication::TApplication(int& Count, char** Words) : QApplication(Count, Words)
{
#ifdef Q_OS_LINUX
    if (!qEnvironmentVariableIsSet("TZ")) // else the C library looks at that file anew for every date
        qputenv("TZ", ":/etc/localtime");
#endif
    auto* Bulgarian = new TQtTexts(this);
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
