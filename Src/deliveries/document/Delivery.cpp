#include "Src/deliveries/document/Delivery.h"

#include "Library/values/Rounding.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/core/users/Session.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/nomenclatures/suppliers/Supplier.h"
#include "Src/verification/packs/PackRegistry.h"

#include <QRegularExpression>

const TRecordTable& TDelivery::Table()
{
    static const TRecordTable Result =
        TRecordTable{"DELIVERY",
                     {"ID", "DEL_TYPE_ID", "DOCUMENT_NO", "DEL_DATE", "USER_ID", "SUPPLIER_ID", "INVOICE_NO",
                      "INVOICE_DATE", "IS_TAXED", "SUPPLIER_DISCOUNT", "IS_REBATE", "SPECIAL_FORM_NO",
                      "SPECIAL_FORM_DATE", "REMARK", "TOTAL_BUY_PRICE", "TOTAL_BUY_PRICE_VAT",
                      "REBATE_AMOUNT", "PAYMENT_DATE", "DEL_PAYMENT_TYPE_ID=PAYMENT_TYPE_ID"}}
            .Reckons({"TOTAL_BUY_PRICE", "TOTAL_BUY_PRICE_VAT", "REBATE_AMOUNT"});
    return Result;
}

TDelivery::TDelivery(TDeliveryKind Kind) : FDEL_TYPE_ID(StoreID(Kind))
{
    Clear();
}

void TDelivery::Clear()
{
    FID = FDOCUMENT_NO = FSUPPLIER_ID = -1;
    FUSER_ID = GetCurrentUserID();
    FDEL_DATE = N18Now();
    FINVOICE_DATE = FPAYMENT_DATE = FDEL_DATE.date();
    FINVOICE_NO = FREMARK = SupplierName = QString();
    FSPECIAL_FORM_NO = {};
    FSPECIAL_FORM_DATE = {};
    FSUPPLIER_DISCOUNT = 0;
    FTOTAL_BUY_PRICE = FTOTAL_BUY_PRICE_VAT = FREBATE_AMOUNT = 0;
    FPAYMENT_TYPE_ID = dpCash;
    Items.clear();
    FKnownItems.clear();
    ItemsChanged = NotForSaleByDefault = false;
    SetModified(false);
}

void TDelivery::LoadByID(int DeliveryID)
{
    if (!Table().Load(*this, DeliveryID))
        throw EError("Доставката не е намерена. Вероятно е изтрита от друго работно място.");
    if (PAYMENT_TYPE_IDNumber() == 0)
        SetPAYMENT_TYPE_ID(PAYMENT_DATE() > DEL_DATE().date() ? dpBank : dpCash);
    SupplierName = GetSupplierName(SUPPLIER_ID());
    Items.clear();
    FKnownItems.clear();
    ItemsChanged = false;
    SetModified(false);
}

void TDelivery::LoadByDocumentNo(int DocumentNo)
{
    LoadByID(GetQueryValue("SELECT ID FROM DELIVERY WHERE DEL_TYPE_ID = :TYPE AND DOCUMENT_NO = :NO",
                           {{"TYPE", DEL_TYPE_ID()}, {"NO", DocumentNo}})
                 .toInt());
    LoadItems();
}

// Adds the stored lines that this object doesn't know yet.
void TDelivery::LoadItems()
{
    const auto Rows =
        OpenQuery(QString(SelectDeliveryItems) + "WHERE DI.DELIVERY_ID = :ID ORDER BY DI.ID", {{"ID", ID()}});
    for (; !Rows->IsEof(); Rows->Next()) {
        if (FKnownItems.contains((*Rows)["ID"].AsInteger()))
            continue;
        TDeliveryItem& Item = Items.emplace_back();
        Item.LoadFromDataSet(*Rows);
        Item.EMVSInfo.LoadFromDB(Item.ID);
        FKnownItems += Item.ID;
    }
}

TDeliveryItem& TDelivery::AddItem(const TArticle& Article, int Quantity)
{
    TDeliveryItem& Item = Items.emplace_back();
    Item.SetArticle(Article);
    Item.ChangeQuantity(Quantity);
    Item.MEASURE_ID = Article.PackMeasureID();
    Item.SHELF_ID = IsNZOK() ? Article.NZOK_SHELF_ID() : Article.SHELF_ID();
    Item.VAT = IS_TAXED() ? Article.VAT() : 0;
    Item.IS_NOT_FOR_SALE = NotForSaleByDefault;
    ItemsChanged = true;
    return Item;
}

void TDelivery::RecalcTotals()
{
    if (!ItemsChanged)
        return;
    Currency Total, VAT;
    for (const TDeliveryItem& Item : Items) {
        const Currency Value = Item.ValueAt(Item.BUY_PRICE);
        Total += Value;
        VAT += Value - Value / (1 + Item.VAT / 100);
    }
    SetTOTAL_BUY_PRICE(RoundCurrencyTo2(rmHalfUp, Total));
    SetTOTAL_BUY_PRICE_VAT(RoundCurrencyTo2(rmHalfUp, VAT));
}

Currency TDelivery::GetRebateAmount() const
{
    TSupplier Supplier;
    if (!IS_REBATE() || !Supplier.Load(SUPPLIER_ID()))
        return 0;
    Currency Rebate;
    for (const TDeliveryItem& Item : Items) {
        const double Rate = Item.REBATE / 100;
        Rebate += Item.ValueAt(Item.SUPPLIER_UNIT_PRICE) *
                  (Supplier.DiscountMethod() == dmMathematical ? Rate : 1 - 1 / (1 + Rate));
    }
    return RoundCurrencyTo2(rmHalfUp, Rebate);
}

bool TDelivery::HasNotForSaleItems() const
{
    return std::ranges::any_of(Items, &TDeliveryItem::IS_NOT_FOR_SALE);
}

bool TDelivery::HasPayments() const
{
    return QueryHasRows("SELECT 1 FROM PAYMENT WHERE DELIVERY_ID = :ID", {{"ID", ID()}});
}

bool TDelivery::HasEMVSProductItems() const
{
    return std::ranges::any_of(Items, IsEMVSProductArticle, &TDeliveryItem::ARTICLE_ID);
}

TMissingPacks TDelivery::GetMissingEMVSPacks() const
{
    TMissingPacks Missing;
    for (const TDeliveryItem& Item : Items)
        if (const int Packs = Item.PacksNeeded() - Item.EMVSInfo.ItemsCount();
            Packs > 0 && IsEMVSProductArticle(Item.ARTICLE_ID)) {
            ++Missing.Lines;
            Missing.Packs += Packs;
        }
    return Missing;
}

int TDelivery::NewestOfInvoice(const QString& InvoiceNo, int SupplierID, int ExceptID)
{
    static const QRegularExpression Zeros("^0+");
    const QString No = InvoiceNo.trimmed().remove(Zeros);
    if (No.isEmpty())
        return 0;
    return GetQueryValue(R"(SELECT MAX(ID)
                            FROM DELIVERY
                            WHERE SUPPLIER_ID = :SUPPLIER AND TRIM(LEADING '0' FROM TRIM(INVOICE_NO)) = :NO AND ID <> :OWN)",
                         {{"SUPPLIER", SupplierID}, {"NO", No}, {"OWN", ExceptID}})
        .toInt();
}
