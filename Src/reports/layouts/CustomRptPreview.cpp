#include "Src/reports/layouts/CustomRptPreview.h"

#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/reports/ReportFiles.h"

#include <QFileInfo>

TppCustomRptPreview::TppCustomRptPreview(std::unique_ptr<TReportPages> Pages, const QString& ReportName,
                                         QWidget* Owner)
    : TReportPreview(std::move(Pages), Owner), FReportName(ReportName)
{
    btnxls->setToolTip("Експорт на данните към MS Excel");
    btnpdf->setToolTip("Експорт на данните към Adobe Acrobat Reader");
    AddButton(btnxls);
    AddButton(btnpdf);
}

void TppCustomRptPreview::Export(const QString& Extension, const QString& Filter, int TypeCode)
{
    const QString Path = AskSaveFile("Експорт", SafeFileName(FReportName) + '.' + Extension, {Filter});
    if (!Path.isEmpty())
        ExportReport(*pvPages->Pages(), TypeCode, Path);
}

void ExportReport(TReportPages& Pages, int TypeCode, const QString& FileName)
{
    switch (TypeCode) {
    case 0:
        return SaveTable(Pages, FileName, ToHtml);
    case 1:
        return SavePdf(Pages, FileName);
    case 2:
        return SaveTable(Pages, FileName, ToRtf);
    case 3:
        return SaveTable(Pages, FileName, ToXls);
    case 5:
    case 6:
    case 7:
        return SavePictures(Pages, FileName);
    default:
        return;
    }
}
