#include "Src/nzok-prescriptions/model/Prescription.h"

#include "Src/core/N18Mode.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/saving/SalePaper.h"
#include "Src/fiscal/documents/Cents.h"
#include "Src/fiscal/receipts/PrintReceipt.h"
#include "Src/nomenclatures/articles/ArticlePrices.h"

// Whether the receipt may show the articles' default
// prices. Under Ordinance N-18 they state what is paid.
static bool HasDefaultPrices()
{
    return AppOptions->AllowPrescDefaulPrices() && !N18Mode;
}

static TReceiptLine ReceiptLineOf(const TPrescriptionItem& Item)
{
    TReceiptLine Line = Item.ReceiptLine();
    Line.Quantity = Item.GivenQuantity();
    Line.FullyPaid = Item.Article.IS_FULLY_PAID();
    const Currency DefaultPrice =
        HasDefaultPrices() ? GetArticleDefaultSalePrice(Item.Article.ID(), dkNZOK) : 0;
    if (DefaultPrice > 0) {
        Line.FundShare = ToCents(Item.UnitReimbursationPrice() * Line.Quantity / Line.AtomicFactor);
        Line.Gross = Line.Total = ToCents(DefaultPrice * Line.Quantity / Line.AtomicFactor) - Line.FundShare;
    } else {
        Line.FundShare = Item.ReimbursationPrice();
        Line.Gross = Item.PatientPriceNoDiscount();
        Line.Total = Item.PatientPrice();
        Line.Discount = Item.Discount();
    }
    return Line;
}

TReceiptSource TPrescription::ReceiptOf(TChosenLines Chosen) const
{
    TReceiptSource Source = ReceiptHeader(EReceiptKind::Prescription);
    Source.DocumentNo = PrescriptionNo();
    Source.IsProtocol = HasProtocol();
    Currency Sum;
    for (const TPrescriptionItem* Item : Items())
        if (Chosen[Item->Index()])
            Sum += Source.Lines.emplaceBack(ReceiptLineOf(*Item)).Total;
    if (HasDefaultPrices())
        Source.Total = WithSaleDiscount(Sum);
    else if (Source.Lines.size() < Items().size())
        Source.Total = GetSelectedItemsPatientTotal(Chosen);
    return Source;
}

bool TPrescription::PrintChosenLines(TChosenLines Chosen)
{
    const TReceiptSource Source = ReceiptOf(Chosen);
    if (Source.Lines.isEmpty())
        throw EError("Изберете поне една позиция за фискалния бон.");
    if (PrintReceipt(Source, N18Document) != EReceipt::Printed)
        return false;
    NoteReceipt(true);
    return true;
}

void TPrescription::PrintInvoice()
{
    if (!MayBeInvoiced(*this))
        return;
    if (InvoiceNo().isNull())
        SetInvoiceDate(std::max(N18Now(), SaleDate()));
    PrintSaleInvoice(*this, "Рецепта");
}

bool TPrescription::PrintPrescriptionReceiptByID(int SaleID)
{
    return PrintStoredSaleReceipt(*LoadPrescription(SaleID));
}

bool VoidN18PrescriptionById(int SaleID)
{
    return VoidN18Sale(*LoadPrescription(SaleID));
}
