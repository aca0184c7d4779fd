#include "Src/shared-ui/messages/NZOKUpdateProcessForm.h"

#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/values/CodePages.h"
#include "Src/shared-ui/forms/ActionStates.h"

#include <QCoreApplication>
#include <QScopedValueRollback>

TNZOKUpdateProcessForm::TNZOKUpdateProcessForm(const QString& Caption, QWidget* Owner)
    : TTVNForm(Caption, Owner)
{
    reLog->setReadOnly(true);
    EnableWhen({acSaveLog, acClose}, [this] { return !FRunning; });
    Lay({{reLog}, {acSaveLog, acClose}});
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

void TNZOKUpdateProcessForm::Add(const QString& Text, bool IsError)
{
    QTextCharFormat Letters;
    if (IsError) {
        Letters.setForeground(Qt::red);
        Letters.setFontWeight(QFont::Bold);
    }
    reLog->moveCursor(QTextCursor::End);
    reLog->textCursor().insertText(Text + '\n', Letters);
    reLog->ensureCursorVisible();
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

void TNZOKUpdateProcessForm::acSaveLogExecute()
{
    const QString FileName = AskSaveFile("Запиши", {}, {"Log Файлове (*.log)"});
    if (!FileName.isEmpty())
        WriteFile(FileName, [this](QIODevice& File) {
            WriteAll(File, ToWin1251(reLog->toPlainText().replace('\n', "\r\n")));
        });
}
