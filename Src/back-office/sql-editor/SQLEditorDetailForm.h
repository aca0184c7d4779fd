#pragma once

#include "Platform/data/MemTable.h"
#include "Platform/db/Database.h"
#include "Platform/grid/Grid.h"
#include "Src/back-office/sql-editor/SqlEdit.h"
#include "Src/shared-ui/forms/TVNForm.h"

class QTabWidget;

// Runs the statements that the administrator types, in a transaction of its own, which he confirms or takes
// back. Each is written to SQL_EDITOR_LOG before it runs.
class TSQLEditorDetailForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TSqlEdit, seSQLCode);
    CONTROL(QPlainTextEdit, reSQLLog);
    CONTROL(TSqlEdit, seLog);
    ACTION(acCheck, "Проверка", "Ctrl+F9");
    ACTION(acRun, "Стартиране", "F9");
    ACTION(acCommit, "&Потвърди", "");
    ACTION(acRollback, "&Откажи", "");
    ACTION(acTemplates, "&SQL", "");
    ACTION(acClose, "&Затвори", "Esc");

public:
    // In a chain only users who pass the check see the stored statements.
    explicit TSQLEditorDetailForm(std::function<bool()> IsAdministrator);
    ~TSQLEditorDetailForm() override;

private:
    bool CloseQuery(int& Result) override;
    bool KeyPreview(QKeyEvent& Key) override;
    void DoAfterShow() override { seSQLCode->setFocus(); }

    void acCheckExecute();
    void acRunExecute();
    void acCommitExecute();
    void acRollbackExecute();
    void acTemplatesExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    void Connect(); // connects anew, which gives up what is unconfirmed
    void LoadHistory();
    void AddToHistory(const QString& Typed);
    void Run(const QString& Sql);
    void ShowResult(std::unique_ptr<TMemTable> Rows);
    void ShowingFailure(const std::function<void()>& Work);
    void BackToEditor();

    const std::function<bool()> FIsAdministrator;
    TDatabase FDatabase; // of its own, so that a long statement can run beside the windows, and be stopped
    TTransaction FTransaction{FDatabase};
    QTabWidget* FPages = nullptr;
    QWidget* const FResultPlace = new QWidget;
    TGrid* FResultGrid = nullptr;
    std::unique_ptr<TMemTable> FResult;
    bool FTemplatesUnlocked = false;
    QString FUnconfirmed; // what has run since the last confirmation, and may have written
};
