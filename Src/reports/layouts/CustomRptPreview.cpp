#include "Src/reports/layouts/CustomRptPreview.h"

#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/reports/ReportFiles.h"

TppCustomRptPreview::TppCustomRptPreview(std::unique_ptr<TReportPages> Pages, const QString& ReportName,
                                         QWidget* Owner)
    : TReportPreview(std::move(Pages), Owner), FReportName(ReportName)
{
    btnxls->setToolTip("Експорт на данните към MS Excel");
    btnpdf->setToolTip("Експорт на данните към Adobe Acrobat Reader");
    AddButton(btnxls);
    AddButton(btnpdf);
}

QString TppCustomRptPreview::AskPath(const QString& Extension, const QString& Filter) const
{
    return AskSaveFile("Експорт", SafeFileName(FReportName) + '.' + Extension, {Filter});
}

void TppCustomRptPreview::btnxlsExecute()
{
    if (const QString Path = AskPath("xls", "Excel File (*.xls)"); !Path.isEmpty())
        SaveTable(*pvPages->Pages(), Path, ToXls);
}

void TppCustomRptPreview::btnpdfExecute()
{
    if (const QString Path = AskPath("pdf", "Acrobat Reader File (*.pdf)"); !Path.isEmpty())
        SavePdf(*pvPages->Pages(), Path);
}
