#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/nzok-reporting/documents/FundInvoice.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QLabel>
#include <QLineEdit>

// Makes the report of a half-month for pharmacies that report on paper: the invoice or financial report, and
// the file, which goes into a folder, or to the fund by the tool server.
class TNZOKExportDlgForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectDateTimePicker, dtpFromDate);
    CONTROL(TDVObjectDateTimePicker, dtpToDate);
    CONTROL(QLineEdit, edInvoiceNo);
    CONTROL(TDVObjectDateTimePicker, dtpInvoiceDate);
    CONTROL(QLineEdit, edExportPath);
    ACTION(acPreviousPeriod, "<<", "Alt+Left");
    ACTION(acNextPeriod, ">>", "Alt+Right");
    ACTION(acEnablePeriodControls, "", "Shift+Ctrl+Alt+F8");
    ACTION(acBrowsePath, "Избери ...", "");
    ACTION(acInvoice, "&Издаване на фин.отчет", "");
    ACTION(acSendToNzok, "Изпращане на отчет към НЗОК", "");
    ACTION(acCheckNzokFileStatus, "Проверка на отчет към НЗОК", "");
    ACTION(acOk, "&Създай", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TNZOKExportDlgForm(QWidget* Owner = nullptr);

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    QDate First() const { return dtpFromDate->date(); }
    QDate Last() const { return dtpToDate->date(); }
    void SetPeriod(QDate Day); // takes the half-month to which the day belongs
    void LoadDocument();       // loads the invoice or report of the period
    void ShowDocument();
    bool MayReportWithoutUpdate();

    void acPreviousPeriodExecute() { SetPeriod(First().addDays(-1)); }
    void acNextPeriodExecute() { SetPeriod(Last().addDays(1)); }
    void acEnablePeriodControlsExecute();
    void acBrowsePathExecute();
    void acInvoiceExecute();
    void acSendToNzokExecute();
    void acCheckNzokFileStatusExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TFundInvoice FDocument;
    bool FIsEncrypted = true;   // the encrypting program runs after a text file was written
    bool FKnowsUpdates = false; // the server has told which half-months need an update
};
