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
    void btnxlsExecute() { Export("xls", "Excel File (*.xls)", 3); }
    void btnpdfExecute() { Export("pdf", "Acrobat Reader File (*.pdf)", 1); }
    void Export(const QString& Extension, const QString& Filter, int TypeCode);

    QString FReportName;
};

// Writes the pages to a file: 0 HTML, 1 PDF, 2 RTF, 3 Excel, 5 BMP, 6 JPG, 7 TIFF. Other codes write nothing.
void ExportReport(TReportPages& Pages, int TypeCode, const QString& FileName);
