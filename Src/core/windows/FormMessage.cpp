#include "Src/core/windows/FormMessage.h"

#include "Platform/forms/Form.h"

#include <QApplication>
#include <QPointer>
#include <QTimer>

static void TellAllForms()
{
    QList<QPointer<TForm>> Forms; // one of them may close another
    for (QWidget* Widget : QApplication::allWidgets())
        if (auto* Form = qobject_cast<TForm*>(Widget))
            Forms += Form;
    for (const QPointer<TForm>& Form : Forms)
        if (QEvent Event(DatabaseEventMessage); Form)
            QCoreApplication::sendEvent(Form, &Event);
}

// By a timer, since that waits for a unit of work, where a posted event would come in the middle of it.
void PostDatabaseEventToForms()
{
    static QPointer<QTimer> Telling;
    if (!Telling) {
        Telling = new QTimer(qApp);
        Telling->setSingleShot(true);
        Telling->callOnTimeout(TellAllForms);
    }
    Telling->start(0);
}
