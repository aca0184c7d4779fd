#include "Src/sale/editor/SaleEditorForm.h"

#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/counter/closing/MenuMirror.h"
#include "Src/counter/document/InvoiceTotals.h"
#include "Src/fiscal/windows/N18Messages.h"
#include "Src/nomenclatures/labels/StickerPrinter.h"
#include "Src/sale/editor/BuyerDeliveryFile.h"
#include "Src/sale/entry/EntryRow.h"

#include <QGuiApplication>

namespace {

void LoadFromSale(TStickerPrinter& Printer, const TSale& Sale)
{
    const bool IsNamed = Sale.Customer.ID() != DefaultCustomerID || Sale.Customer.IsModified();
    for (const TSaleItem& Line : Sale.Items) {
        QStringList Lots;
        for (const TDeliverySale& Part : Line.DeliverySales)
            Lots << (Part.ParcelNo + ' ' + Part.ExpiryDate.toString("dd.MM.yyyy")).trimmed();
        Printer.Add({.ArticleName = Line.Article.CYR_NAME(),
                     .CustomerName = IsNamed ? Sale.Customer.Name() : QString(),
                     .Date = Sale.SaleDate().date(),
                     .Usage = Line.Article.DESCRIPTION(),
                     .Lots = Lots.join(", "),
                     .Packs = double(Line.Quantity()) / Line.AtomicFactor()});
    }
}

} // namespace

void TSaleEditorForm::acShowPrintMenuExecute()
{
    if (N18Mode && FSale.IsNew())
        ShowN18Error("Не се позволява отпечатване на данни за продажбата преди да е приключена!");
    else
        PopUpAtButton(mnuPrint, *acShowPrintMenu);
}

// Paper and file have what the sum on the screen has, with the line in the entry row.
void TSaleEditorForm::Print(bool IsProforma)
{
    if (!FEntry->Commit())
        return;
    if (FSale.InvoiceNo().isNull())
        FSale.PrintOnScreen(IsProforma);
    else
        FSale.PrintInvoice();
}

void TSaleEditorForm::acStickerExecute()
{
    if (!FEntry->Commit())
        return;
    TStickerPrinter Printer;
    LoadFromSale(Printer, FSale);
    if (Printer.Count() > 0)
        Printer.Print();
    else
        ShowWarning("Няма стоки, за които да се отпечати стикер!");
}

void TSaleEditorForm::acExportToFileExecute()
{
    if (FEntry->Commit())
        ExportBuyerDeliveryFile(FSale);
}

void TSaleEditorForm::acSetInvoiceRemarkExecute()
{
    const bool FromCustomer =
        QGuiApplication::keyboardModifiers() == (Qt::ControlModifier | Qt::ShiftModifier);
    QString Remark = FromCustomer ? FSale.Customer.CustomerRemark() : FSale.InvoiceRemark();
    if (InputQueryDlg("Забележка към фактурата", "Въведете забележка:", Remark))
        FSale.SetInvoiceRemark(Remark.left(200));
}

void TSaleEditorForm::acTestExecute()
{
    ShowInfo(GetTotalsText(FSale, InvoiceTotals(FSale)).GetLines(" ").join("\r\n"));
}
