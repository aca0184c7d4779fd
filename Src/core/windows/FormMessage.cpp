#include "Src/core/windows/FormMessage.h"

#include "Platform/forms/Form.h"

#include <QApplication>
#include <QPointer>
#include <QTimer>

static QList<QPointer<TForm>> Untold;

bool IsBehindAnother(const QWidget& Window)
{
    const QWidget* const InFront = QApplication::activeModalWidget();
    return InFront && Window.window() != InFront;
}

// One behind a question hears of it when that is answered: the row that it is about must not change under it.
static void TellForms(QTimer& Again)
{
    for (const QPointer<TForm>& Form : std::exchange(Untold, {})) // one of them may close another
        if (QEvent Event(DatabaseEventMessage); Form && IsBehindAnother(*Form))
            Untold += Form;
        else if (Form)
            QCoreApplication::sendEvent(Form, &Event);
    constexpr int Pause = 300;
    if (!Untold.isEmpty() && !Again.isActive())
        Again.start(Pause);
}

// By a timer, since that waits for a unit of work, where a posted event would come in the middle of it.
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
