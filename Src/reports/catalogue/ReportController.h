#pragma once

#include "Library/processes/DVExec.h"
#include "Src/reports/ReportData.h"

class TDVExecWaitForm;

// A report of the catalogue.
struct TReport {
    int ID = -1;
    QString MenuItemName;
    QString DataClass;
    QString ReportName;
    QVariant ObjectID; // the right that it takes; null: none
    bool IsStatic = false;
};

// Lists, runs, designs, adds and deletes the reports of the table REPORT. The program has one, made after the
// login. A window sets what it prints and names the report:
//
//     ReportController->Context = &Sale;
//     ReportController->PreviewReport(ReportController->IndexOfReportName("Складова разписка"), true);
//
// PreviewReport in Reports.h does both in one. What changes the catalogue is committed.
class TReportController : public QObject {
    Q_OBJECT

public:
    explicit TReportController(QWidget* Owner);
    ~TReportController() override;

    void LoadReports();
    int ReportCount() const { return static_cast<int>(FReports.size()); }
    const TReport& GetReport(int Position) const;
    int IndexOfReportID(int ID) const;
    int IndexOfReportName(const QString& Name) const; // exact; -1 when there is none
    int GetReportID(const QString& Name) const;

    // What the next run prints, and where. Context is forgotten after it.
    QObject* Context = nullptr;
    QStringList* DataStrings = nullptr;
    QString PrinterName;

    // These go to the screen or the printer, or both to the matrix printer where the workstation has one.
    void PreviewReport(int Position, bool ShowPrintDialog);
    void PreviewReportWithText(int Position, bool ShowPrintDialog, const QString& Text);
    void PrintReport(int Position, bool ShowPrintDialog);

    // "Screen", "Printer", "PrinterFile" (a matrix printer) or "ReportTextFile".
    void RunReport(int Position, const QString& Device, const QString& Text, bool ShowPrintDialog);

    void EditReport(int Position, const QString& Text = {});
    void AddReport(const QVariant& ParentName, const QString& MenuCaption,
                   const std::optional<QByteArray>& Template, bool IsStatic, const QString& ReportName,
                   const QString& DataClass);
    void DeleteReport(int Position);
    void DemandImport(const QString& DataClass, const QString& ReportName) const; // raises what forbids it
    void DesignReport(bool LoadTemplate, const QString& MenuCaption, const QString& ReportName,
                      const QString& DataClass);

    // With the parameters of the run before, the user is asked again and finds them in the dialog.
    std::unique_ptr<TDVReportData> CreateReportDataModule(const QString& DataClass, const QString& ReportName,
                                                          std::unique_ptr<TDVReportTempData> TempData = {});
    bool RunExternalReportTool(bool Edit, int Position, const QString& Device, bool ShowPrintDialog,
                               const QString& Text);

    void ShowReportWait();
    void HideReportWait();

    std::function<void()> OnReportsChanged; // the reports menu is built anew

    static bool IsExternalDataClass(const QString& DataClass);

private:
    const TReport& Allowed(int Position) const;             // raises what forbids it
    void DemandDataClass(const QString& DataClass) const;   // raises where all reports on it are forbidden
    static QString StoredLayout(const QString& ReportName); // empty where there is none, or another program's
    static QString PrintableLayout(const QString& ReportName); // raises where there is none, or a damaged one
    void DesignOutside(int Position, const QString& Text);
    void Remove(int Position); // with its right
    void ShowOnce(const TReport& Report, const QString& Device, bool ShowPrintDialog,
                  std::unique_ptr<TDVReportTempData>& Asked);
    void Preview(std::unique_ptr<TReportPages> Pages, const TReport& Report, bool ShowPrintDialog);
    void ReportsChanged() const;

    std::vector<TReport> FReports;
    std::unique_ptr<TDVExecWaitForm> FWait;
    TDVExec FExternal;
};

extern TReportController* ReportController;
