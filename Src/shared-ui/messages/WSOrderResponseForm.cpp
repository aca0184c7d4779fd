#include "Src/shared-ui/messages/WSOrderResponseForm.h"

#include <QPrinter>
#include <QPrintPreviewDialog>

void TWSOrderResponseForm::ShowResponse(const QString& Html, const QString& Caption)
{
    TWSOrderResponseForm Form(Caption.isEmpty() ? "Отговор" : Caption);
    Form.wbResponse->setHtml(Html);
    Form.Lay({{Form.wbResponse}, {Form.acPrint, Form.acClose}});
    Form.resize(QSize(54, 30) * Form.fontMetrics().height());
    Form.ShowModal();
}

void TWSOrderResponseForm::acPrintExecute()
{
    QPrinter Printer;
    if (Printer.printerName().isEmpty())
        throw EError("На този компютър няма инсталиран принтер.");
    Printer.setDocName(windowTitle());
    QPrintPreviewDialog Preview(&Printer, this);
    connect(&Preview, &QPrintPreviewDialog::paintRequested, wbResponse, &QTextEdit::print);
    Preview.exec();
}
