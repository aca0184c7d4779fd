#include "Src/special-sales/wholesale/WholeSaleFinishDialog.h"

#include "Library/dialogs/MemoDialog.h"
#include "Src/core/Messages.h"
#include "Src/counter/closing/Placard.h"
#include "Src/counter/closing/SaleClosing.h"
#include "Src/counter/document/InvoiceTotals.h"
#include "Src/sale/editor/BuyerDeliveryFile.h"
#include "Src/sale/editor/SaleEditorForm.h"
#include "Src/special-sales/wholesale/BuyerMail.h"

#include <QPushButton>
#include <QScopeGuard>

TWholeSaleFinishDialog::TWholeSaleFinishDialog(TSale& Sale, QWidget* Owner)
    : TForm(Format("Продажба - %d / %s", {Sale.DocumentNo(), Sale.SaleDate().toString("dd.MM.yyyy")}), Owner),
      FSale(Sale)
{
    const TInvoiceTotals Totals = InvoiceTotals(Sale);
    const std::pair<QLabel*, QString> Values[] = {
        {lblNet, MoneyText(Totals.Net)},
        {lblDiscount, SaleDiscountText(Sale, Totals)},
        {lblTaxBase, MoneyText(Totals.TaxBase)},
        {lblVAT, MoneyText(Totals.VAT())},
        {lblTotal, MoneyText(Totals.Total)},
        {lblPaymentType, Sale.PaymentTypeName()},
        {lblPaymentDate, Sale.PaymentDate().toString("dd.MM.yyyy")},
    };
    for (const auto& [Label, Text] : Values) {
        Label->setText(Text);
        Label->setAlignment(Qt::AlignRight | Qt::AlignVCenter);
        FillRow(*Label);
    }
    Enlarge(*lblTotal, 1.5);
    QWidget* Invoice = ActionButton(acInvoice);
    Enlarge(*Invoice, 1);
    Invoice->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
    ShowInvoiceNo();

    Lay({
        {"Обща стойност :", lblNet},
        {"ТО :", lblDiscount},
        {"Данъчна основа :", lblTaxBase},
        {"ДДС :", lblVAT},
        {"Сума за плащане :", lblTotal},
        {"Плащане :", lblPaymentType},
        {"Дата на плащане :", lblPaymentDate},
        {"&Фактура :", Invoice},
        {acPrintPreview, acExportToFile, acSend, acOk, acClose},
    });
    layout()->setSizeConstraint(QLayout::SetFixedSize);
    ButtonOf(*acOk)->setFocus(); // on the invoice's button a stray Enter would draw a number
}

// Refuses scanned goods, and tells the user. The Enter of a code would close the window, and the buyer would
// be the first to miss them.
bool TWholeSaleFinishDialog::KeyPreview(QKeyEvent& Key)
{
    if (!FStray.See(Key, focusWidget()))
        return false;
    ShowWarning("Сканираната стока не е добавена: тази продажба вече е записана.\r\n"
                "Затворете прозореца и я сканирайте отново в следващата.");
    return true;
}

void TWholeSaleFinishDialog::ShowInvoiceNo()
{
    if (!FSale.InvoiceNo().isNull())
        acInvoice->setText(FSale.InvoiceNo().toString().rightJustified(10, '0'));
}

void TWholeSaleFinishDialog::acInvoiceExecute()
{
    const auto AlsoWhenPrintingFails = qScopeGuard([this] { ShowInvoiceNo(); });
    if (FSale.InvoiceNo().isNull())
        IssueInvoice(FSale, [this] { FSale.PrintInvoice(); });
    else
        FSale.PrintInvoice();
}

void TWholeSaleFinishDialog::acPrintPreviewExecute()
{
    FSale.InvoiceNo().isNull() ? FSale.PrintOnScreen(false) : FSale.PrintInvoice();
}

void TWholeSaleFinishDialog::acExportToFileExecute()
{
    ExportBuyerDeliveryFile(FSale);
}

void TWholeSaleFinishDialog::acSendExecute()
{
    const QStringList Warnings = MailDeliveryFile(FSale);
    ShowInfo("Файлът е изпратен успешно!");
    ShowLines("Предупреждения", Warnings);
}
