#include "Src/counter/saving/SalePaper.h"

#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/saving/SaleInvoice.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/fiscal/receipts/PrintReceipt.h"
#include "Src/reports/catalogue/ReportController.h"
#include "Src/reports/Reports.h"

#include <QScopedValueRollback>

bool PrintStoredSaleReceipt(TSaleDocument& Sale)
{
    if (Sale.Lines().isEmpty())
        throw EError("Продажбата е анулирана и за нея не се печата фискален бон.");
    const TReceiptSource Source = Sale.Receipt();
    Currency FundShare;
    for (const TReceiptLine& Line : Source.Lines)
        FundShare += Line.FundShare;
    if (N18Mode && !IsFiscalReceiptPaymentType(Sale.PaymentType(), FundShare))
        return false;
    return PrintReceipt(Source, Sale.N18Document) == EReceipt::Printed;
}

bool VoidN18Sale(TSaleDocument& Sale)
{
    if (Sale.N18Document.N18UNP().isEmpty())
        return false;
    CancelSaleDocument(Sale);
    return true;
}

// Asks once about an invoice date that is still to come: this is called before the sale is stored, and again
// before its invoice is printed.
static bool ConfirmDayAhead(TSaleDocument& Sale)
{
    const QDate Day = Sale.InvoiceDate().date();
    if (Day <= N18Date() || Day == Sale.InvoiceDayAhead)
        return true;
    if (!Confirm(
            Format("Датата на фактурата, %s, още не е настъпила.\r\nЖелаете ли да я издадете с тази дата?",
                   {Day.toString("dd.MM.yyyy")})))
        return false;
    Sale.InvoiceDayAhead = Day;
    return true;
}

bool MayBeInvoiced(TSaleDocument& Sale)
{
    if (Sale.InvoiceDate().date() < Sale.SaleDate().date())
        ShowError("Датата на продажбата е по-късна от датата на фактурата!");
    else if (!Sale.Customer.HasInvoiceData())
        ShowError("Не са въведени данни за издаване на фактура за клиента!\r\n"
                  "Въведете ЕИК или идентификационен номер по ДДС.");
    else if (Sale.InvoiceNo().isNull() && Sale.HasCorrection)
        ShowError("Към продажбата има сторно или корекция и фактура за нея вече не се издава.\r\n"
                  "Сторнирайте остатъка и продайте стоките отново, с фактура.");
    else if (Sale.InvoiceNo().isNull() && (Sale.Customer.CompanyName().trimmed().isEmpty() ||
                                           Sale.Customer.CompanyAddress().trimmed().isEmpty()))
        ShowError("Въведете и името и адреса, на които се издава фактурата.");
    else
        return !Sale.InvoiceNo().isNull() || ConfirmDayAhead(Sale);
    return false;
}

void PrintSaleInvoice(TSaleDocument& Sale, const QString& Reports)
{
    if (CashRegisterPrintsInvoice(Sale)) {
        SaveSaleInvoice(Sale);
        TReceiptSource Source = Sale.Receipt();
        Source.Invoice = Sale.ReceiptInvoice();
        PrintReceipt(Source, Sale.N18Document);
        return;
    }
    AskZeroVATReason(Sale);
    SaveSaleInvoice(Sale);
    const char* const Form = HasUnifiedInvoice(Sale)                  ? " - фактура 07"
                             : Sale.IsTaxed() && Sale.HasTaxedItems() ? " - данъчна фактура"
                                                                      : " - опростена фактура";
    PreviewReport(Reports + Form, &Sale);
}

void PrintPrescriptionBlank(TSaleDocument& Sale, const QString& Report, int Copies)
{
    const QScopedValueRollback Printer(ReportController->PrinterName, AppOptions->PrescriptionPrinterName());
    PrintReport(Report, &Sale);
    for (int Printed = 1; Printed < Copies && AppOptions->PrescriptionPrinterType() != 0; ++Printed) {
        AppMessageDlg(
            Format(
                "Изчакайте напечатването на екземпляр %u, вкарайте следващият екземпляр и натиснете Enter.",
                {Printed}),
            mtConfirmation, mbOK);
        PrintReport(Report, &Sale);
    }
}
