#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/db/Query.h"
#include "Src/nzok-reporting/file/ReportFile.h"
#include "Src/nzok-reporting/half-month/FundUpload.h"
#include "Src/shared-ui/lists/GridForm.h"

class TNZOKUpdateProcessForm;

// The month's end in one sitting: the report of a half-month, the fund's notices about it, the electronic
// invoices that answer them, and the papers. The next step follows from the stored rows alone, and its button
// has the focus.
class TNZOKReportDocumentsForm : public TGridForm {
    Q_OBJECT
    CONTROL(TDVObjectDateTimePicker, dtpPeriodFrom);
    CONTROL(TDVObjectDateTimePicker, dtpPeriodTo);
    CONTROL(QLabel, lblReportState);
    CONTROL(QLabel, lblGatewayState);
    CONTROL(TGrid, MNGrid,
            {
                {"COUNTRY_TYPE", "Фин. известие| ", 5},
                {"MN_FILE_TYPE_NAME", "Фин. известие|Тип", 18},
                {"ACC_DATE", "Фин. известие|Дата", 10, "dd.mm.yyyy"},
                {"MN_NUMBER", "Фин. известие|Номер", 9},
                {"MN_TOTAL", "Фин. известие|Сума", 10, "0.00"},
                {"MN_FILE_EXISTS", "Фин. известие|Данни", 7, PickList({{"0", "-"}, {"1", "XML"}})},
                {"E_INV_NUMBER_TEXT", "Е - документ|Номер", 11},
                {"E_INV_DATE", "Е - документ|Дата", 10, "dd.mm.yyyy"},
                {"E_INV_FILE_EXISTS", "Е - документ|Данни", 7, PickList({{"0", "-"}, {"1", "XML"}})},
                {"E_INV_FILE_STATUS", "Е - документ|Състояние", 18},
                {"CONTRACT_NO", "Договор|Номер", 10},
                {"CONTRACT_DATE", "Договор|Дата", 10, "dd.mm.yyyy"},
                {"MSP_CODE", "Код партньор", 12},
            });

public:
    ACTION(acPrevPeriod, "< <", "Ctrl+Left");
    ACTION(acNextPeriod, "> >", "Ctrl+Right");
    ACTION(acEnablePeriodControls, "", "Shift+Ctrl+Alt+F8");

    ACTION(acLocalXMLGenerationLog, "ПРО&ВЕРИ", "");
    ACTION(acGenerateXML, "&ГЕНЕРИРАЙ", "");
    ACTION(acSendXML, "ИЗПРАТИ (XML)", "");
    ACTION(acCheckXML, "РЕЗУЛТАТИ (XML)", "");
    ACTION(acSaveXMLFile, "ЗАПАЗИ", "");
    ACTION(acUpdateXMLReportFile, "АКТУАЛИЗИРАЙ", "");

    ACTION(acRefreshMNData, "&ОПРЕСНИ", "F5");
    ACTION(acGenerateEInvoice, "ИЗДАВАНЕ", "");
    ACTION(acSendEInvoice, "ИЗПРАТИ (PIS)", "");
    ACTION(acCheckEInvoice, "ПРОВЕРИ (PIS)", "");
    ACTION(acSaveEDocumentFile, "ЗАПАЗИ", "");
    ACTION(acLoadMNFile, "ЗАРЕДИ", "Ctrl+L");
    ACTION(acUpdateEInvoiceFile, "АКТУАЛИЗИРАЙ", "");
    ACTION(acEDocumentsSettings, "НАСТРОЙКИ", "");
    ACTION(acSaveMNFile, "", "Ctrl+S");

    ACTION(acSpecBG, "СПЕЦИФИКАЦИЯ", "");
    ACTION(acSpecEU, "СПЕЦИФИКАЦИЯ (EU)", "");
    ACTION(acCorSpecBG, "КОР. СПЕЦИФИКАЦИЯ", "");
    ACTION(acCorSpecEU, "КОР. СПЕЦИФИКАЦИЯ (EU)", "");
    ACTION(acClose, "ЗА&ТВОРИ", "Esc");

    explicit TNZOKReportDocumentsForm(QWidget* Owner = nullptr);
    ~TNZOKReportDocumentsForm() override;

    void SetPeriod(QDate Day); // takes the half-month to which the day belongs

protected:
    void DoAfterShow() override;
    void OpenRow() override; // shows a notice or an invoice as a page
    void mouseDoubleClickEvent(QMouseEvent* Event) override;

private:
    // The newest report of the period. Without one all numbers are below 0.
    struct TReport {
        int ID = -1, FileStoreID = -1;
        QString FundNo;
        bool HasResult = false;
        bool IsUnderWay = false; // an upload's answer is not known
        bool IsOutdated = false; // as far as was seen when it was to be sent
        bool IsAnswered = false; // a notice has come since
        bool IsRefused = false;
        int FundReportID = -1;
        bool IsSent() const { return !FundNo.isEmpty(); }
    };

    void LayOut();
    void SetUpActions();
    void ReloadPeriodData();
    QString TakeReport(TDataSet& Row);
    void CheckGatewayService();
    void Send(const TFundUpload& Upload);
    void GoToDue(); // sets the focus on the button of the next step
    TAction* Due();

    QDate First() const { return dtpPeriodFrom->date(); }
    QDate Last() const { return dtpPeriodTo->date(); }
    QString PeriodInFileNames() const;
    bool HasNotice() const { return FNotices->IsOpen() && !FNotices->IsEmpty(); }
    TField Notice(const QString& Field) const { return FNotices->Field(Field); }
    bool IsTrueOfNotice(const QString& Field) const { return HasNotice() && Notice(Field).AsString() == "1"; }
    bool IsInvoiceSent() const { return HasNotice() && !Notice("MONTHNOTIF_PIS_FILE_ID").IsNull(); }
    bool IsInvoiceRefused() const;
    void PaintNotice(TGridCell& Cell) const;

    // ReportDocumentsForm_Report.cpp:
    TReportHead Head() const;
    TFundUpload ReportUpload() const;
    void RunReport(bool OnlyCheck);
    bool SaveStoredFileAs(int FileStoreID, const QString& Missing); // false when the user gives up
    void EditStoredXMLFile(int FileStoreID);
    void RunSpecification(bool OfForeigners, bool IsCorrection);
    void acLocalXMLGenerationLogExecute() { RunReport(true); }
    void acGenerateXMLExecute() { RunReport(false); }
    void acSendXMLExecute();
    void acCheckXMLExecute();
    void acSaveXMLFileExecute();
    void acUpdateXMLReportFileExecute();
    void acSpecBGExecute() { RunSpecification(false, false); }
    void acSpecEUExecute() { RunSpecification(true, false); }
    void acCorSpecBGExecute() { RunSpecification(false, true); }
    void acCorSpecEUExecute() { RunSpecification(true, true); }

    // ReportDocumentsForm_Notices.cpp:
    TFundUpload InvoiceUpload() const;
    QString RefineEInvoiceStatus(const QString& Code) const;
    void acRefreshMNDataExecute();
    void acGenerateEInvoiceExecute();
    void acSendEInvoiceExecute();
    void acCheckEInvoiceExecute();
    void acSaveEDocumentFileExecute();
    void acLoadMNFileExecute();
    void acUpdateEInvoiceFileExecute();
    void acEDocumentsSettingsExecute();
    void acSaveMNFileExecute();

    void acPrevPeriodExecute() { SetPeriod(First().addDays(-1)); }
    void acNextPeriodExecute() { SetPeriod(Last().addDays(1)); }
    void acEnablePeriodControlsExecute();
    void EnableAdvancedActions();
    void acCloseExecute(); // first the log

    std::unique_ptr<TQuery> FNotices;
    std::unique_ptr<TNZOKUpdateProcessForm> FLog;
    TReport FReport;
    bool FIsChecked = false; // the period was checked in this window; only decides about the next step
    bool FIsAdvanced = false;
    bool FHasGateway = true; // as far as is known
};
