#pragma once

#include "Platform/reports/PageView.h"
#include "Src/reports/DVReport.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QLabel>
#include <QPlainTextEdit>
#include <QTreeWidget>

// Where a layout is written: its text, beside it the report as it prints now, and the names that it can use.
// A double click puts a name into the text. A layout that can't be read isn't saved, and the line that is
// wrong is marked.
class TReportDesigner : public TTVNForm {
    Q_OBJECT

public:
    // An empty layout is a new one: a list of the first columns.
    explicit TReportDesigner(const TDVReport& Report, const QString& Layout = {}, QWidget* Owner = nullptr);

    CONTROL(QPlainTextEdit, edLayout);
    CONTROL(TPageView, pvPages);
    CONTROL(QTreeWidget, twNames);
    CONTROL(QLabel, lblState);
    ACTION(acSave, "&Запиши", "Ctrl+S");
    ACTION(acClose, "&Затвори", "Esc");

    std::function<void(const QString& Text)> OnSave;

protected:
    bool CloseQuery(int& Result) override;

private:
    void acSaveExecute();
    void acCloseExecute() { CloseWith(mrCancel); }
    void ShowPages();
    void FillNames();
    void MarkLine(int Line); // 0: none

    const TDVReport& FReport;
    bool FIsFaulty = false; // the text; the pages are still those before
    QTimer FRest;           // since the last change of the text
};
