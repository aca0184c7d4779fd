#include "Src/shared-ui/messages/NZOKUpdateProcessForm.h"

#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/tables/RtfText.h"
#include "Platform/values/CodePages.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QCoreApplication>
#include <QScopedValueRollback>

TNZOKUpdateProcessForm::TNZOKUpdateProcessForm(const QString& Caption, QWidget* Owner)
    : TTVNForm(Caption, Owner)
{
    reLog->setReadOnly(true);
    EnableWhen({acSaveLog, acClose}, [this] { return !FRunning; });
    acExtra->setVisible(false);
    Lay({{reLog}, {acSaveLog, acExtra, acClose}});
    resize(fontMetrics().averageCharWidth() * 110, fontMetrics().height() * 26);
}

void TNZOKUpdateProcessForm::Run(const std::function<void()>& Process)
{
    {
        const QScopedValueRollback Running(FRunning, true);
        setModal(true);
        show();
        RenewActions();
        Process();
    }
    ShowModal();
}

void TNZOKUpdateProcessForm::SetDarkLook()
{
    QPalette Dark = reLog->palette();
    Dark.setColor(QPalette::Base, Qt::black);
    reLog->setPalette(Dark);
    FPlain = Qt::green;
    FWarning = Qt::yellow;
}

void TNZOKUpdateProcessForm::AddBottomButton(const QString& Caption, const std::function<void()>& Handler)
{
    FExtra = Handler;
    acExtra->setText(Caption);
    acExtra->setVisible(true);
}

void TNZOKUpdateProcessForm::ShowBeside()
{
    setModal(false);
    setAttribute(Qt::WA_ShowWithoutActivating);
    GoToStart();
    show();
    if (const QWidget* Owner = parentWidget(); Owner && !FIsPlaced) // in its lower right corner, once
        move(Owner->mapToGlobal(Owner->rect().bottomRight()) -
             QPoint(frameGeometry().width(), frameGeometry().height()));
    FIsPlaced = true;
    raise();
}

void TNZOKUpdateProcessForm::TakeKeys()
{
    activateWindow();
    ButtonOf(*acClose)->setFocus();
}

void TNZOKUpdateProcessForm::Add(const QString& Text, QColor Colour)
{
    QTextCharFormat Letters;
    Letters.setForeground(Colour);
    Letters.setFontWeight(Colour == FPlain ? QFont::Normal : QFont::Bold);
    reLog->moveCursor(QTextCursor::End);
    reLog->textCursor().insertText(Text + '\n', Letters);
    reLog->ensureCursorVisible();
    if (FRunning)
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

QByteArray TNZOKUpdateProcessForm::ToRtf() const
{
    return ::ToRtf(*reLog->document());
}

void TNZOKUpdateProcessForm::acSaveLogExecute()
{
    const QString FileName =
        AskSaveFile("Запиши", LogFileName.isEmpty() ? "log.log" : LogFileName, {"Log Файлове (*.log)"});
    if (!FileName.isEmpty())
        WriteFile(FileName, [this](QIODevice& File) {
            WriteAll(File, ToWin1251(reLog->toPlainText().replace('\n', "\r\n")));
        });
}
