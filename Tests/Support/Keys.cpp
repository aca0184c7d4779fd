#include "Tests/Support/Keys.h"

#include <QLineEdit>
#include <QTest>

void TypeText(QWidget* Control, const QString& Text)
{
    for (QChar Letter : Text)
        QTest::sendKeyEvent(QTest::Click, Control, Qt::Key_unknown, QString(Letter), Qt::NoModifier);
}

void EnterText(QWidget* Control, const QString& Text)
{
    Control->setFocus(Qt::TabFocusReason);
    if (auto* Edit = qobject_cast<QLineEdit*>(Control))
        Edit->selectAll();
    TypeText(Control, Text);
}
