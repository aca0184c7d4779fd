#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/nzok-reporting/veterans/VeteranReport.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QCheckBox>
#include <QGroupBox>
#include <QLabel>
#include <QLineEdit>

// The veterans' medicines of a month: the invoice to the fund with its note, the specifications, and the
// workbook that confirming writes. Documents are stored at once.
class TVeteranExportDlgForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectDateTimePicker, dtpFromDate);
    CONTROL(TDVObjectDateTimePicker, dtpToDate, TSince(dtpFromDate));
    CONTROL(QLineEdit, edExportPath);
    CONTROL(QLabel, lblInvoiceNo);
    CONTROL(QLabel, lblCorInvoiceNo);
    CONTROL(QCheckBox, cbAddSummaryLine, "Добавяй сумарен ред след всяка рецепта");
    ACTION(acPreviousPeriod, "<<", "Alt+Left");
    ACTION(acNextPeriod, ">>", "Alt+Right");
    ACTION(acBrowsePath, "Избери...", "");
    ACTION(acInvoice, "&Издаване", "");
    ACTION(acCorInvoice, "Издаване", "");
    ACTION(acSpecification, "&Спецификация", "");
    ACTION(acCorSpecification, "Коригираща спецификация", "");
    ACTION(acExportSettings, "...", "");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TVeteranExportDlgForm(EVeterans Whose, QWidget* Owner = nullptr);

protected:
    bool eventFilter(QObject* Target, QEvent* Event) override;

private:
    QDate First() const { return dtpFromDate->date(); }
    QDate Last() const { return dtpToDate->date(); }
    void SetMonth(QDate Day); // takes the month to which the day belongs
    void RefreshDocuments();
    void ShowDocument(const TVeteranReportDocument& Document, QLabel& Number, TAction& Issue, qint64 Preview);
    bool AskInvoiceDate(QDate& Date);
    void Print(TVeteranReportDocument& Document);
    void Delete(TVeteranReportDocument& Document);
    void PrintSpecification(bool IsCorrection);

    void acPreviousPeriodExecute() { SetMonth(First().addMonths(-1)); }
    void acNextPeriodExecute() { SetMonth(First().addMonths(1)); }
    void acBrowsePathExecute();
    void acInvoiceExecute();
    void RebuildInvoice();
    void acCorInvoiceExecute();
    void acSpecificationExecute() { PrintSpecification(false); }
    void acCorSpecificationExecute() { PrintSpecification(true); }
    void acExportSettingsExecute() { FOptions->setVisible(!FOptions->isVisible()); }
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    const EVeterans FWhose;
    std::unique_ptr<TVeteranReportDocument> FInvoice, FNote;
    QWidget* FOptions = nullptr;
};
