#include "Platform/reports/ReportFiles.h"
#include "Platform/reports/ReportPreview.h"

#include <QApplication>
#include <QPrintDialog>
#include <QPrinter>
#include <QPrinterInfo>

std::function<bool(QPrinter& Printer)> AnswerPrintDialog;

bool PrintReport(TReportPages& Pages, const QString& PrinterName, bool Ask, QWidget* Owner)
{
    const QStringList Known = QPrinterInfo::availablePrinterNames();
    if (Known.isEmpty() && !AnswerPrintDialog)
        throw EError("На този компютър няма принтер. Добавете принтер и опитайте отново.");
    if (!PrinterName.isEmpty() && !Known.contains(PrinterName) && !AnswerPrintDialog)
        throw EError("Принтерът „" + PrinterName + "“ не е намерен. Проверете настройките на принтерите.");
    QPrinter Printer(QPrinter::HighResolution);
    if (!PrinterName.isEmpty())
        Printer.setPrinterName(PrinterName);
    Printer.setPageLayout(Pages.Layout().Paper);
    if (AnswerPrintDialog) {
        if (!AnswerPrintDialog(Printer))
            return false;
    } else if (Ask) {
        QPrintDialog Dialog(&Printer, Owner ? Owner : QApplication::activeWindow());
        Dialog.setMinMax(1, MakeAllPages(Pages));
        Dialog.setOption(QAbstractPrintDialog::PrintToFile);
        if (Dialog.exec() != QDialog::Accepted)
            return false;
    }
    PrintPages(Pages, Printer, qMax(Printer.fromPage(), 1), Printer.toPage());
    return true;
}
