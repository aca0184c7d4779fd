#include "Src/core/windows/FormMessage.h"

#include "Platform/forms/Form.h"

#include <QApplication>
#include <QPointer>

static QList<QPointer<TForm>> AllForms()
{
    QList<QPointer<TForm>> Forms;
    for (QWidget* Widget : QApplication::allWidgets())
        if (auto* Form = qobject_cast<TForm*>(Widget))
            Forms += Form;
    return Forms;
}

void BroadcastMessageToForms(int Message, qint64 First, qint64 Second)
{
    for (const QPointer<TForm>& Form : AllForms()) // one of them may close another
        if (Form) {
            TFormMessage Event(Message, First, Second);
            QCoreApplication::sendEvent(Form, &Event);
        }
}

void PostDatabaseEventToForms()
{
    for (const QPointer<TForm>& Form : AllForms()) {
        QCoreApplication::removePostedEvents(Form, TFormMessage::Type);
        QCoreApplication::postEvent(Form, new TFormMessage(DatabaseEventMessage, 0, 0));
    }
}
