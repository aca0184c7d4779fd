#include "Src/counter/saving/SaleInvoice.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/documents/InvoiceNumbers.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/counter/saving/SaleRows.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/fiscal/older-registers/OlderRegisters.h"
#include "Src/fiscal/receipts/PendingReceipt.h"
#include "Src/settings/AppOptions.h"

// The lowest number above all that were issued. The gap may be millions wide, so it is found by halving.
static qint64 FirstNoAboveAll(qint64 Low)
{
    for (qint64 High = 9'999'999'999; Low < High;)
        if (const qint64 Middle = (Low + High) / 2; CheckInvoiceNo(Middle) == 0)
            High = Middle;
        else
            Low = Middle + 1;
    return Low;
}

static qint64 FirstFreeInvoiceNo(qint64 From)
{
    if (CheckInvoiceNo(From) != 0 && !IsUseBlankInvNoLowerThanMaxOn())
        return FirstNoAboveAll(From);
    while (CheckInvoiceNo(From) & InvoiceNoExists)
        ++From;
    return From;
}

qint64 PeekInvoiceNo()
{
    return FirstFreeInvoiceNo(
        std::max<qint64>(GetQueryValue("SELECT NEXT_INVOICE_NO FROM COMPANY_DATA").toLongLong(), 1));
}

qint64 DrawInvoiceNo()
{
    const qint64 Drawn = DM->GetNextInvoiceNo(), Number = FirstFreeInvoiceNo(Drawn);
    if (Number != Drawn)
        ExecSQL("UPDATE COMPANY_DATA SET NEXT_INVOICE_NO = :NEXT", {{"NEXT", Number + 1}});
    return Number;
}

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
    const QVariant Before = Sale.InvoiceNo();
    if (!Before.isNull() && !Sale.IsModified())
        return RefuseUnstoredLines(Sale);
    try {
        ChangeDatabase({lkSales}, [&] {
            RefuseUnstoredLines(Sale);
            const auto Stored =
                OpenQuery("SELECT INVOICE_NO, INVOICE_DATE FROM SALE WHERE ID = :ID", {{"ID", Sale.ID()}});
            const bool HasNone = Stored->Field("INVOICE_NO").IsNull();
            if (Before.isNull() && HasNone) {
                Sale.SetInvoiceNo(DrawInvoiceNo());
            } else if (Before.isNull()) {
                Sale.SetInvoiceNo(Stored->Field("INVOICE_NO").AsInt64());
                Sale.SetInvoiceDate(Stored->Field("INVOICE_DATE").AsDateTime());
            }
            StoreSaleHeader(Sale, false);
            if (HasNone)
                ExecSQL("EXECUTE PROCEDURE SP_UPDATE_INVOICE_STATUS(:ID)", {{"ID", Sale.ID()}});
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
    // The others would register the sale once more for the original, and again for the copy.
    return QList{crCarat, crDatecsFisk, crEltradeFisk}.contains(AppOptions->CashRegisterType());
}

void AskZeroVATReason(TSaleDocument& Sale)
{
    QString Reason = Sale.Customer.InvoiceNoVatReason();
    if (!HasUnifiedInvoice(Sale) || !Sale.HasZeroVATItems() ||
        !InputQueryDlg("Основание за прилагате на нулева ставка", "Въведете основание:", Reason))
        return;
    const bool WasModified = Sale.Customer.IsModified(); // the reason is printed, not stored
    Sale.Customer.SetInvoiceNoVatReason(Reason);
    Sale.Customer.SetModified(WasModified);
}

void DeleteSaleInvoice(const QVariant& InvoiceNo, int Kind, int UserID)
{
    if (InvoiceNo.isNull())
        return;
    ChangeDatabase({lkSales}, [&] {
        const QString Answer = GetQueryValue("SELECT ARES FROM SP_DELETE_SALE_INVOICE(:NO, :KIND, :USER_ID)",
                                             {{"NO", InvoiceNo}, {"KIND", Kind}, {"USER_ID", UserID}})
                                   .toString();
        if (Answer != "ФАКТУРАТА Е ИЗТРИТА!")
            throw EError(Answer);
    });
}
