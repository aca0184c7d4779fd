#include "Src/core/windows/FormMessage.h"

#include "Platform/forms/Form.h"
#include "Platform/forms/Work.h"

#include <QApplication>
#include <QPointer>
#include <QTimer>

static QList<QPointer<TForm>> Untold;

bool IsBehindAnother(const QWidget& Window)
{
    const QWidget* const InFront = QApplication::activeModalWidget();
    return InFront && Window.window() != InFront;
}

// A window behind a question is told when that is answered, and one whose work waits for a device or a server
// when that has ended: the row in question must not change under them.
static void TellForms(QTimer& Again)
{
    constexpr int Pause = 300;
    if (TWork::IsAnyWaiting())
        return Again.start(Pause);
    for (const QPointer<TForm>& Form : std::exchange(Untold, {})) // one window may close another
        if (QEvent Event(DatabaseEventMessage); Form && IsBehindAnother(*Form))
            Untold += Form;
        else if (Form)
            QCoreApplication::sendEvent(Form, &Event);
    if (!Untold.isEmpty() && !Again.isActive())
        Again.start(Pause);
}

// A timer waits until a unit of work has ended; a posted event would come in the middle of it.
void PostDatabaseEventToForms()
{
    static QPointer<QTimer> Telling;
    if (!Telling) {
        Telling = new QTimer(qApp);
        Telling->setSingleShot(true);
        Telling->callOnTimeout([] { TellForms(*Telling); });
    }
    for (QWidget* Widget : QApplication::allWidgets())
        if (auto* Form = qobject_cast<TForm*>(Widget); Form && !Untold.contains(Form))
            Untold += Form;
    Telling->start(0);
}
