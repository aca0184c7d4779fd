#include "Library/messages/BusyForm.h"

#include "Platform/forms/EnterKey.h"

#include <QAbstractEventDispatcher>
#include <QApplication>
#include <QDeadlineTimer>
#include <QThread>

// A dialog that has just closed gives the keys back to its window, which an X server tells a moment later.
// Once another window stands in front, the answer would get lost, and shortcuts wouldn't work any more.
static void AwaitActiveWindow()
{
    if (QGuiApplication::platformName() != "xcb")
        return;
    for (const QDeadlineTimer End(100); !QApplication::activeWindow() && !End.hasExpired();
         QThread::msleep(1))
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

TBusyForm::TBusyForm(const QString& Caption) : TForm(Caption), FMessage(new TMessageText)
{
    FMessage->setParent(this);
    setWindowFlags(Qt::Dialog | Qt::FramelessWindowHint);
    setWindowModality(Qt::ApplicationModal);
}

TBusyForm::~TBusyForm()
{
    if (isVisible())
        Hide();
}

void TBusyForm::Show()
{
    if (isVisible())
        return;
    AwaitActiveWindow();
    FActive = QApplication::activeWindow();
    StayInFront(*this);
    show();
    Refresh();
}

void TBusyForm::Hide()
{
    thread()->eventDispatcher()->wakeUp(); // else Qt leaves aside what came while input was excluded
    DeliverInput();                        // what was clicked meanwhile must not reach the windows below
    hide();
    if (FActive)
        FActive->activateWindow();
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

void TBusyForm::SetMessage(const QString& Text)
{
    if (Text == FMessage->Text())
        return;
    FMessage->SetText(Text);
    Refresh();
}

void TBusyForm::Refresh()
{
    if (!isVisible())
        return;
    resize(sizeHint().expandedTo(size())); // it never gets smaller, so that it stays calm
    repaint();
    QCoreApplication::processEvents();
}
