#include "Tests/Support/Keys.h"

#include <QApplication>
#include <QTest>

namespace {

class TScannersTime : public QObject {
public:
    TScannersTime() { qApp->installEventFilter(this); }
    void NextKey() { FSinceFirst += 2; }

private:
    bool eventFilter(QObject*, QEvent* Event) override
    {
        if (Event->isInputEvent()) {
            auto& Input = *static_cast<QInputEvent*>(Event);
            if (FFirst == 0)
                FFirst = Input.timestamp();
            Input.setTimestamp(FFirst + FSinceFirst);
        }
        return false;
    }

    quint64 FFirst = 0, FSinceFirst = 0; // in milliseconds
};

} // namespace

void TypeText(QWidget* Control, const QString& Text)
{
    for (QChar Letter : Text)
        QTest::sendKeyEvent(QTest::Click, Control, Qt::Key_unknown, QString(Letter), Qt::NoModifier);
}

void EnterText(QWidget* Control, const QString& Text)
{
    Control->setFocus(Qt::TabFocusReason);
    TypeText(Control, Text);
}

void ScanAt(const QWidget& Window, const QString& Code)
{
    TScannersTime Time;
    for (const QChar Char : Code + '\r') {
        QTest::keyClick(Window.windowHandle(), Char.toLatin1());
        Time.NextKey();
    }
}
