#include "Src/core/windows/FormMessage.h"

#include "Platform/forms/Form.h"

#include <QApplication>

void PostDatabaseEventToForms()
{
    for (QWidget* Widget : QApplication::allWidgets())
        if (qobject_cast<TForm*>(Widget)) {
            QCoreApplication::removePostedEvents(Widget, DatabaseEventMessage);
            QCoreApplication::postEvent(Widget, new QEvent(DatabaseEventMessage));
        }
}
