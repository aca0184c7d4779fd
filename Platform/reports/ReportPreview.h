#pragma once

#include "Platform/forms/Form.h"
#include "Platform/reports/PageView.h"

#include <QComboBox>
#include <QLabel>
#include <QLineEdit>

class QPrinter;
class QToolBar;

// A report on the screen: turn pages, zoom, search, print. What else can be done with it, a descendant puts
// into the toolbar.
//
//     TReportPreview Preview(std::make_unique<TReportPages>(Layout, Data));
//     Preview.ShowModal();
class TReportPreview : public TForm {
    Q_OBJECT

public:
    explicit TReportPreview(std::unique_ptr<TReportPages> Pages, QWidget* Owner = nullptr);

    CONTROL(TPageView, pvPages);
    CONTROL(QComboBox, cbZoom);
    CONTROL(QLineEdit, edSearch);
    CONTROL(QLabel, lblPage);
    ACTION(acPrint, "&Печат", "Ctrl+P");
    ACTION(acPrior, "Предишна страница", "Ctrl+PgUp");
    ACTION(acNext, "Следваща страница", "Ctrl+PgDown");
    ACTION(acSearch, "Търси", "Ctrl+F");
    ACTION(acSearchNext, "Търси следващото", "F3");
    ACTION(acClose, "&Затвори", "Esc");

    QString PrinterName;     // offered first
    bool AsksPrinter = true; // before it prints

protected:
    void AddButton(TAction* Action);

private:
    void acPrintExecute();
    void acPriorExecute() { pvPages->GoTo(pvPages->Page() - 1); }
    void acNextExecute() { pvPages->GoTo(pvPages->Page() + 1); }
    void acSearchExecute();
    void acSearchNextExecute();
    void acCloseExecute() { CloseWith(mrCancel); }
    void UseZoom();
    void TellPage();

    QToolBar* FTools;
};

// Prints on that printer, or the usual one when there is no name; asks for printer, pages and copies when
// told to. False when the user gave up. Raises when there is no printer.
bool PrintReport(TReportPages& Pages, const QString& PrinterName, bool Ask, QWidget* Owner = nullptr);

// Answers the print dialog in place of the user: tests set it.
extern std::function<bool(QPrinter& Printer)> AnswerPrintDialog;
