#include "Src/sale/model/DeliverySale.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/sale/model/RetailSale.h"

const TSale& TDeliverySale::Sale() const
{
    return FLine->Sale();
}

void TDeliverySale::SetLot(const TLot& Lot)
{
    TLotPart::SetLot(Lot);
    DocumentNo = Lot.DeliveryNo;
    Supplier = Lot.Supplier;
    InvoiceNo = Lot.InvoiceNo;
    InvoiceDate = Lot.InvoiceDate;
    BuyPrice = Lot.BuyPrice;
    SupplierUnitPriceVAT = Lot.SupplierUnitPriceVAT();
}

QString TDeliverySale::GetQuantityVisual() const
{
    return FLine->QuantityText(GivenQuantity());
}

TItemRow TDeliverySale::Row() const
{
    return {UnitSalePrice(), Discount(), VAT, GetTotalPriceNoDiscount(), TotalPrice(), GetCardDiscountSum()};
}

void TDeliverySale::StoreOwnRows(bool IsNew)
{
    if (!Sale().IsVeteranSale()) {
        if (!IsNew)
            ExecSQL("DELETE FROM VET_PRESCR_ITEM WHERE ID = :ID", {{"ID", ID}});
        return;
    }
    if (PrescribedQuantity == 0)
        PrescribedQuantity = GivenQuantity();
    if (FLine->MKB().isEmpty())
        FLine->SetMKB("Z00");
    ExecSQL(
        R"(UPDATE OR INSERT INTO VET_PRESCR_ITEM (ID, PRESCRIBED_QUANTITY, MKB, UNIT_REIMBURSATION_PRICE, PERIOD)
           VALUES (:ID, :PRESCRIBED_QUANTITY, :MKB, :UNIT_REIMBURSATION_PRICE, :PERIOD))",
        {{"ID", ID},
         {"PRESCRIBED_QUANTITY", PrescribedQuantity},
         {"MKB", FLine->MKB()},
         {"UNIT_REIMBURSATION_PRICE", UnitReimbPrice},
         {"PERIOD", FLine->Period()}});
}

TVoidLine TDeliverySale::VoidLine() const
{
    return {.ArticleID = FLine->Article.ID(),
            .ArticleName = FLine->Article.CYR_NAME(),
            .Quantity = GivenQuantity(),
            .AtomicFactor = FLine->AtomicFactor(),
            .UnitSalePrice = UnitSalePrice(),
            .Discount = Discount() + Sale().Discount(),
            .Gross = GetTotalPriceNoDiscount(),
            .Total = GetTotalPriceWithSaleDiscount(),
            .VAT = VAT};
}

// Loads price and discount as they were paid: no rule of today touches them.
void TDeliverySale::LoadFromQuery(TDataSet& Row)
{
    SetLot({.ID = Row["DELIVERY_ITEM_ID"].AsInteger(),
            .ParcelNo = Row["PARCEL_NO"].AsString(),
            .ExpiryDate = Row["EXPIRY_DATE"].AsDate(),
            .BuyPrice = Row["BUY_PRICE"].AsCurrency(),
            .SupplierUnitPrice = Row["SUPPLIER_UNIT_PRICE"].AsCurrency(),
            .VAT = Row["DELIVERY_ITEM_VAT"].AsFloat(),
            .DeliveryNo = Row["DOCUMENT_NO"].AsInteger(),
            .Supplier = Row["SUPPLIER"].AsString(),
            .InvoiceNo = Row["INVOICE_NO"].AsString(),
            .InvoiceDate = Row["INVOICE_DATE"].AsDate()});
    ID = Row["ID"].AsInteger();
    VAT = Row["VAT"].AsFloat();
    PrescribedQuantity = Row["PRESCRIBED_QUANTITY"].AsInteger();
    UnitReimbPrice = Row["UNIT_REIMBURSATION_PRICE"].AsCurrency();
    FGivenQuantity = Row["GIVEN_QUANTITY"].AsInteger();
    FUnitSalePrice = Row["UNIT_SALE_PRICE"].AsCurrency();
    FDiscount = Row["DISCOUNT"].AsFloat();
    RenewTotal();
}
