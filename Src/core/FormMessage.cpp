#include "Src/core/FormMessage.h"

#include "Platform/forms/Form.h"

#include <QApplication>
#include <QPointer>

void BroadcastMessageToForms(int Message, qint64 First, qint64 Second)
{
    QList<QPointer<TForm>> Forms; // one of them may close another
    for (QWidget* Widget : QApplication::allWidgets())
        if (auto* Form = qobject_cast<TForm*>(Widget))
            Forms += Form;
    for (const QPointer<TForm>& Form : Forms)
        if (Form) {
            TFormMessage Event(Message, First, Second);
            QCoreApplication::sendEvent(Form, &Event);
        }
}
