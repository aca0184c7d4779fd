#include "Src/counter/saving/SaleInvoice.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/document/InvoiceTotals.h"
#include "Src/counter/saving/SaleRows.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/documents/InvoiceNumbers.h"
#include "Src/fiscal/older-registers/OlderRegisters.h"
#include "Src/fiscal/receipts/PendingReceipt.h"

static void RefuseUnstoredLines(const TSaleDocument& Sale)
{
    if (!SaleHasItems(Sale.ID()))
        throw EError("Грешка при записването на продажбата!\nНекоректно въведени данни за позициите.");
    if (!AreItemsStored(Sale))
        throw EError("Позициите на продажбата не са същите като записаните.\n"
                     "Запишете продажбата и след това отпечатайте фактурата.");
}

void SaveSaleInvoice(TSaleDocument& Sale)
{
    const bool HasChanges = Sale.IsModified();
    if (!HasChanges)
        Sale.FollowOthers();
    const QVariant Before = Sale.InvoiceNo();
    if (!Before.isNull() && !HasChanges)
        return RefuseUnstoredLines(Sale);
    if (Before.isNull() && Sale.HasCorrection) // the window may have known nothing of the correction
        throw EError("Към продажбата има сторно или корекция и фактура за нея вече не се издава.");
    try {
        ChangeDatabase({lkSales}, [&] {
            Sale.RefuseRivals();
            RefuseUnstoredLines(Sale);
            if (Before.isNull())
                Sale.SetInvoiceNo(DrawInvoiceNo());
            if (HasChanges)
                StoreSaleHeader(Sale, false);
            else
                ExecSQL("UPDATE SALE SET INVOICE_NO = :NO, INVOICE_DATE = :DATE WHERE ID = :ID",
                        {{"NO", Sale.InvoiceNo()}, {"DATE", Sale.InvoiceDate()}, {"ID", Sale.ID()}});
            if (Before.isNull()) {
                const TInvoiceTotals Issued = InvoiceTotals(Sale);
                ExecSQL("UPDATE SALE SET INVOICE_TOTAL = :TOTAL, INVOICE_TAX_BASE = :BASE WHERE ID = :ID",
                        {{"TOTAL", Issued.Total}, {"BASE", Issued.TaxBase}, {"ID", Sale.ID()}});
                KeepInvoicedNames(Sale.ID());
                ExecSQL("EXECUTE PROCEDURE SP_UPDATE_INVOICE_STATUS(:ID)", {{"ID", Sale.ID()}});
            }
            Sale.KnowStoredRows();
        });
    } catch (...) {
        Sale.SetInvoiceNo(Before);
        throw;
    }
    Sale.SetModified(false);
}

bool HasUnifiedInvoice(const TSaleDocument& Sale)
{
    return Sale.InvoiceDate().date() >= QDate(2007, 1, 1);
}

bool CashRegisterPrintsInvoice(const TSaleDocument& Sale)
{
    if (N18Mode || !AppOptions->PrintInvoicesOnCashRegister() || !AppOptions->IsCashRegisterConnected())
        return false;
    if (AppOptions->UseN18FDCommForNonSupto()) // there the invoice is the receipt, and a sale gets only one
        return SettleReceipt(Sale.ID()) == EReceipt::NotPrinted;
    // Other devices would register the sale once more for the original, and again for the copy.
    return QList{crCarat, crDatecsFisk, crEltradeFisk}.contains(AppOptions->CashRegisterType());
}

// Asks for the legal reason and stores it with the sale, since
// it stands on every copy. Without one there is no invoice.
void AskZeroVATReason(TSaleDocument& Sale)
{
    if (!HasUnifiedInvoice(Sale) || !Sale.HasZeroVATItems())
        return;
    const TParams Of{{"ID", Sale.ID()}};
    const QString Stored =
        GetQueryValue("SELECT NO_VAT_REASON FROM SALE_INVOICE_INFO WHERE ID = :ID", Of).toString();
    QString Reason = Stored.isEmpty() ? Sale.Customer.InvoiceNoVatReason() : Stored;
    if (!InputQueryDlg("Основание за прилагате на нулева ставка", "Въведете основание:", Reason))
        throw EAbort();
    if (Reason.trimmed().isEmpty())
        throw EError("Фактурата не е издадена: стоките с нулева ставка изискват основание.");
    if (Reason != Stored)
        ChangeDatabase({lkSales}, [&] {
            ExecSQL("UPDATE OR INSERT INTO SALE_INVOICE_INFO (ID, NO_VAT_REASON) VALUES (:ID, :REASON)",
                    Of + TParams{{"REASON", Reason.left(200)}});
        });
    const bool WasModified = Sale.Customer.IsModified();
    Sale.Customer.SetInvoiceNoVatReason(Reason);
    Sale.Customer.SetModified(WasModified);
}
