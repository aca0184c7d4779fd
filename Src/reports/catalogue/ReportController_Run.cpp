#include "Src/reports/catalogue/ReportController.h"

#include "Platform/files/Files.h"
#include "Platform/forms/FileDialogs.h"
#include "Platform/reports/ReportFiles.h"
#include "Platform/system/RawPrinter.h"
#include "Platform/values/CodePages.h"
#include "Src/core/Messages.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/reports/layouts/CustomRptPreview.h"
#include "Src/reports/ReportClasses.h"
#include "Src/reports/ReportParameters.h"

#include <QScopeGuard>

namespace {

// How a matrix printer is told to print narrow, as the pages are made for, and wide again behind them.
constexpr char Narrow = 0x0F, Wide = 0x12;

const QString Screen = "Screen", MatrixPrinter = "PrinterFile", TextFile = "ReportTextFile";

} // namespace

void TReportController::PreviewReport(int Position, bool ShowPrintDialog)
{
    PreviewReportWithText(Position, ShowPrintDialog, {});
}

void TReportController::PreviewReportWithText(int Position, bool ShowPrintDialog, const QString& Text)
{
    RunReport(Position, AppOptions->PrintToMatrixPrinter() ? MatrixPrinter : Screen, Text, ShowPrintDialog);
}

void TReportController::PrintReport(int Position, bool ShowPrintDialog)
{
    RunReport(Position, AppOptions->PrintToMatrixPrinter() ? MatrixPrinter : "Printer", {}, ShowPrintDialog);
}

std::unique_ptr<TDVReportData>
TReportController::CreateReportDataModule(const QString& DataClass, const QString& ReportName,
                                          std::unique_ptr<TDVReportTempData> TempData)
{
    Check(!DataClass.isEmpty(), "Assertion failure");
    const TReportDataClassInfo& Class = LookupReportDataClass(DataClass);
    if (Class.TempDataClass) {
        if (!TempData)
            TempData = Class.TempDataClass();
        TempData->ReportName = ReportName;
        TempData->Context = Context;
        TempData->Create();
    }
    std::unique_ptr<TDVReportData> Data = Class.DataModuleClass();
    Data->TempData = std::move(TempData);
    Data->Context = Context;
    Data->DataStrings = DataStrings;
    Data->Report.ReportName = Data->Report.DocumentName = ReportName;
    Data->DataModuleCreate();
    return Data;
}

void TReportController::RunReport(int Position, const QString& Device, const QString& Text,
                                  bool ShowPrintDialog)
{
    const auto Forget = qScopeGuard([this] { Context = nullptr; });
    const TReport Report = Allowed(Position);
    if (IsExternalDataClass(Report.DataClass)) {
        RunExternalReportTool(false, Position, Device, ShowPrintDialog, Text);
        return;
    }
    TReportParameters& Shared = SharedReportParameters();
    std::unique_ptr<TDVReportTempData> Asked; // its dialog comes again with what the user chose
    do {
        Shared.IsDialogConfirmed = false;
        ShowOnce(Report, Device, ShowPrintDialog, Asked);
        Context = nullptr;
    } while (AppOptions->AdvancedOptions()->AutoShowReportParamDialog() &&
             Device.compare(Screen, Qt::CaseInsensitive) == 0 && Shared.IsDialogConfirmed);
}

QString TReportController::PrintableLayout(const QString& ReportName)
{
    const QString Layout = StoredLayout(ReportName);
    if (Layout.isEmpty())
        throw EError("Справката „" + ReportName +
                     "“ няма бланка, която може да се отпечата. Направете я в дизайнера на справки.");
    try {
        TReportLayout::Read(Layout);
    } catch (const ELayoutError& Error) {
        throw EError("Бланката на „" + ReportName + "“ е повредена. Поправете я в дизайнера на справки.\r\n" +
                     Error.Message());
    }
    return Layout;
}

void TReportController::ShowOnce(const TReport& Report, const QString& Device, bool ShowPrintDialog,
                                 std::unique_ptr<TDVReportTempData>& Asked)
{
    const QString Layout = PrintableLayout(Report.ReportName); // before the user fills in a dialog in vain
    const std::unique_ptr<TDVReportData> Data =
        CreateReportDataModule(Report.DataClass, Report.ReportName, std::move(Asked));
    const bool AsText = Device == MatrixPrinter || Device == TextFile;
    std::unique_ptr<TReportPages> Pages = Data->Report.MakePages(Layout, AsText);
    Data->OpenQueries();
    {
        const auto Hide = qScopeGuard([this] { HideReportWait(); });
        if (const auto* Rows = qobject_cast<TQuery*>(Data->Report.MainDataSet()); Rows && !Rows->IsOpen())
            ShowReportWait();
        Pages->Page(0);
    }
    if (const QStringList Missing = Pages->Missing(); !Missing.isEmpty())
        ShowWarning("Бланката на „" + Report.ReportName +
                    "“ иска данни, които справката няма: " + Missing.join(", ") +
                    ".\r\nМястото им на листа остава празно. Поправете бланката в дизайнера на справки.");
    if (Device.compare(Screen, Qt::CaseInsensitive) == 0) {
        Preview(std::move(Pages), Report, ShowPrintDialog);
        Asked = std::move(Data->TempData);
    } else if (AsText) {
        const QByteArray Content = ToWin1251(MatrixText(*Pages));
        if (Device == MatrixPrinter)
            return PrintRaw(PrinterName, Report.ReportName, Narrow + Content + Wide);
        const QString Path =
            AskSaveFile("Запис като текст", SafeFileName(Report.ReportName) + ".txt", {"Текст (*.txt)"});
        if (!Path.isEmpty())
            WriteFile(Path, [&](QIODevice& File) { WriteAll(File, Content); });
    } else if (Device == "Printer") {
        ::PrintReport(*Pages, PrinterName, ShowPrintDialog);
    } else {
        throw EAssertion("No report device " + Device);
    }
}

void TReportController::Preview(std::unique_ptr<TReportPages> Pages, const TReport& Report,
                                bool ShowPrintDialog)
{
    TppCustomRptPreview Window(std::move(Pages), Report.ReportName);
    Window.PrinterName = PrinterName;
    Window.AsksPrinter = ShowPrintDialog;
    if (Report.ReportName == "Справка здравноосигурителен статус" &&
        AppOptions->AdvancedOptions()->UseCustomZoomLevelOnNzokStatusReportPreview())
        Window.pvPages->SetZoom(TPageView::Fixed, AppOptions->ZoomLevelOnNzokStatusReportPreview());
    Window.ShowModal();
}
