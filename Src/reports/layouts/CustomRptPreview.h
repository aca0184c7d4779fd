#pragma once

#include "Platform/reports/ReportPreview.h"

// The preview of the program's reports: also writes them as a workbook or a PDF.
class TppCustomRptPreview : public TReportPreview {
    Q_OBJECT

public:
    // The name is proposed for the files.
    TppCustomRptPreview(std::unique_ptr<TReportPages> Pages, const QString& ReportName,
                        QWidget* Owner = nullptr);

    ACTION(btnxls, "Excel", "");
    ACTION(btnpdf, "PDF", "");

private:
    void btnxlsExecute();
    void btnpdfExecute();
    QString AskPath(const QString& Extension, const QString& Filter) const;

    QString FReportName;
};
