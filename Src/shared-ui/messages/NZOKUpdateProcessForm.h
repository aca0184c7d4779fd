#pragma once

#include "Src/shared-ui/forms/TVNForm.h"

#include <QTextEdit>

// The lines of a long process, as they are written. The user may save them, and closes it when it has ended.
class TNZOKUpdateProcessForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QTextEdit, reLog);
    ACTION(acSaveLog, "За&пиши", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TNZOKUpdateProcessForm(const QString& Caption, QWidget* Owner = nullptr);

    void Run(const std::function<void()>& Process); // returns when the window is closed
    void AddLine(const QString& Text) { Add(Text, false); }
    void AddError(const QString& Text) { Add(Text, true); }

protected:
    bool CloseQuery(int&) override { return !FRunning; }

private:
    void Add(const QString& Text, bool IsError);
    void acSaveLogExecute();
    void acCloseExecute() { CloseWith(mrOk); }

    bool FRunning = false;
};
