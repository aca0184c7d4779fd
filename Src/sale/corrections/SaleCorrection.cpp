#include "Src/sale/corrections/SaleCorrection.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/Failures.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/users/Session.h"
#include "Src/counter/saving/TakenBack.h"
#include "Src/fiscal/receipts/PendingReceipt.h"
#include "Src/reports/Reports.h"
#include "Src/sale/model/SaleArithmetic.h"
#include "Src/verification/PackScanning.h"

namespace {

std::vector<TObjectColumn<TSaleCorrectionItem>> CorrectionColumns(TSaleCorrection& Note)
{
    using TItem = TSaleCorrectionItem;
    const auto WriteQuantity = [&Note](TItem& Item, const QVariant& Value) {
        const int Typed = Item.ParseDelta(Value.toString());
        if (Typed > 0) // raises: as 0 the quantity would let Enter go on to the price
            throw EError("Върнатото количество се въвежда със знак минус.");
        if (Typed > Item.StoredDeltaQuantity && Item.StoredDeltaQuantity < 0 &&
            HasLaterBatchMovements(Item.Part.DeliveryItemID, Note.DocumentDate))
            ShowError(
                "Към избраната позиция съществуват продажби/изписвания, направени след датата на кретидното известие.\n"
                "Не можете да намалите наличността, т.к. тя вече е изписана! \n"
                "За да коригирате количеството, следвашите документи за продажби/изписвания трябва да бъдат изтрити.");
        else
            Item.SetDeltaQuantity(Typed);
    };
    const auto PaidFor = [&Note](const TItem& Item) {
        return -Note.Sale().WithSaleDiscount(-Item.GetTotalWithDiscount());
    };
    return {
        {"ID", &TItem::ID},
        {"ARTICLE_ID", [](const TItem& Item) { return Item.Line.Article.ID(); }},
        {"ARTICLE_NAME", [](const TItem& Item) { return Item.Line.Article.CYR_NAME(); }, 100},
        {"PARCEL_NO", [](const TItem& Item) { return Item.Part.ParcelNo; }, 100},
        {"MEASURE_NAME", &TItem::CountedName, 100},
        {"QUANTITY", [](const TItem& Item) { return Item.QuantityText(Item.Quantity); }, 20},
        {"UNIT_SALE_PRICE", &TItem::UnitSalePrice},
        {"DELTA_QUANTITY", [](const TItem& Item) { return Item.QuantityText(Item.DeltaQuantity()); },
         WriteQuantity, 20},
        {"DELTA_PRICE", &TItem::DeltaPrice,
         [](TItem& Item, const QVariant& Value) { Item.SetDeltaPrice(Value.value<Currency>()); }},
        {"TOTAL_DELTA_PRICE", &TItem::TotalDeltaPrice},
        {"EMVS_BARCODES_INFO", &TItem::EMVSBarcodesInfo, 20},
        {"EMVS_BARCODES_STATUS", &TItem::EMVSBarcodesStatus},
        {"ITEM_INDEX", [&Note](const TItem& Item) { return Note.Items.IndexOf(Item); }},
        {"TOTAL_DELTA_PRICE_WITH_TO", PaidFor},
    };
}

} // namespace

TSaleCorrection::TSaleCorrection() : UserID(GetCurrentUserID()), Items(CorrectionColumns(*this))
{
    Check(UserID > 0, "A credit note is made by a user who is logged in");
    N18Document.SetN18DocumentType(dtSaleCor);
}

bool TSaleCorrection::HasDeltas() const
{
    return SumOf(Items, [](const TSaleCorrectionItem& Item) { return int(Item.HasDelta()); }) > 0;
}

void TSaleCorrection::StornoAll()
{
    for (TSaleCorrectionItem& Item : Items)
        Item.SetDeltaQuantity(-Item.Quantity);
}

bool TSaleCorrection::ReturnsLastGoods() const
{
    const auto Kept = [](const TSaleCorrectionItem& Item) {
        return Item.QuantityBefore + Item.DeltaQuantity();
    };
    return SumOf(Items, Kept) == 0;
}

// When the customer keeps nothing of a numbered prescription, its number can be given again.
bool TSaleCorrection::FreesPrescriptionNo() const
{
    return (IsOfPrescription() || FSaleKind == sdkDrugSale) && ReturnsLastGoods();
}

Currency TSaleCorrection::GetTotalDeltaPrice() const
{
    return ToCents(SumOf(Items, &TSaleCorrectionItem::TotalDeltaPrice));
}

// With the last goods the customer gets all that is left of his money,
// whatever was rounded before. Until then he never gets more than that:
// rounded lot by lot, parts of the goods may come to more than the whole did.
TInvoiceTotals TSaleCorrection::Totals() const
{
    if (ReturnsWholeSale())
        return InvoiceTotals(Sale()).Reversed();
    QList<TTaxedAmount> Credited;
    for (const TSaleCorrectionItem& Item : Items)
        if (Item.HasDelta())
            Credited.append({-Item.GetTotalWithDiscount(), Item.Part.Row().VAT});
    const Currency Left = std::max(Sale().GetTotalPrice() + FEarlierNotes.Total, Currency());
    const Currency Total =
        ReturnsLastGoods() ? Left
                           : std::min(Sale().WithSaleDiscount(SumOf(Credited, &TTaxedAmount::Amount)), Left);
    // Together the credit notes return no more tax than the invoice has stated.
    const Currency TaxLeft = InvoiceTotals(Sale()).VAT() + FEarlierNotes.VAT;
    TInvoiceTotals Returned = InvoiceTotals(Sale(), Credited, Total, std::max(TaxLeft, Currency()));
    Returned.FollowReceipt(ReceiptOver(Total));
    return Returned.Reversed();
}

TMissingPacks TSaleCorrection::GetMissingPacks() const
{
    TMissingPacks Missing;
    for (const TSaleCorrectionItem& Item : Items)
        if (Item.LacksPacks()) {
            ++Missing.Lines;
            Missing.Packs += Item.GetRequiredPacks() - Item.Packs.ItemsCount();
        }
    return Missing;
}

QList<int> TSaleCorrection::SuppliedPacksNotScanned() const
{
    QList<int> Left;
    for (const TSaleCorrectionItem& Item : Items)
        if (Item.LacksPacks())
            for (const TEMVSPackInfo& Pack : Item.Line.EMVSInfo.Packs())
                if (Pack.CheckedState == csPassed && !Item.Packs.FindPack(Pack.PackID))
                    Left += Pack.PackID;
    return Left;
}

bool TSaleCorrection::HasUnstoredPacks() const
{
    return SumOf(Items, [](const TSaleCorrectionItem& Item) {
               return std::ranges::count(Item.Packs.Packs(), -1, &TEMVSPackInfo::ID);
           }) > 0;
}

void TSaleCorrection::TellOthers()
{
    Guarded([this] {
        RegisterPacks();
        if (IsEMVSVerifyOn(pdSaleCor))
            WarnOfPacks(
                "Върнати са несканирани опаковки, които остават отчетени в БОВЛ като отпуснати. Те са "
                "измежду следните.",
                SuppliedPacksNotScanned());
    });
    Insist([this] {
        ChangeDatabase({lkSales}, [this] {
            TellTakenBack({Sale().ID(), ID});
            ForgetOwedReceipt(ID, dtSaleCor);
        });
    });
}

bool TSaleCorrection::NeedsReceipt() const
{
    return N18Mode && !N18Document.N18UNP().isEmpty() && IsFiscalReceiptPaymentType(Sale().PaymentType());
}

TReceiptSource TSaleCorrection::Receipt(TFDStornoType Reason) const
{
    TReceiptSource Source = ReceiptOver(-GetTotalWithDiscount());
    Source.Storno = {Sale().ID(), Reason, FreesPrescriptionNo()};
    return Source;
}

TReceiptSource TSaleCorrection::ReceiptOver(Currency Total) const
{
    TReceiptSource Source{.Kind = EReceiptKind::Storno,
                          .DocumentID = ID,
                          .DocumentNo = DocumentNo,
                          .UserID = UserID,
                          .Date = DocumentDate,
                          .Total = Total,
                          .Discount = Sale().Discount(),
                          .DiscountMethod = Sale().DiscountMethod(),
                          .IsTaxed = Sale().IsTaxed()};
    if (ReturnsWholeSale() && !IsOfPrescription()) { // each rate gets back what the sale's receipt has for it
        Source.Lines = Sale().Receipt().Lines;
        for (TReceiptLine& Line : Source.Lines) {
            Line.Gross = Line.Total;
            Line.Discount = 0;
        }
        return Source;
    }
    for (const TSaleCorrectionItem& Item : Items) {
        TReceiptLine Line = Item.Line.ReceiptLine();
        Line.Quantity = Item.CreditedQuantity();
        Line.Gross = Line.Total = -Item.GetTotalWithDiscount();
        if (!Line.Total.IsZero())
            Source.Lines.append(Line);
    }
    return Source;
}

void TSaleCorrection::PrintIfInvoiced()
{
    if (!IsNew() && BearsInvoiceNo())
        PreviewReport(Sale().IsTaxed() ? "Кредитно известие - данъчно" : "Кредитно известие - опростено",
                      this);
}
