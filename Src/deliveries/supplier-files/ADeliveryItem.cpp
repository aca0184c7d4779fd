#include "Src/deliveries/supplier-files/ADeliveryItem.h"

namespace {

std::vector<TObjectColumn<TADeliveryItem>> FileLineColumns()
{
    using L = TADeliveryItem;
    return {
        {"ARTICLE_ID", &L::ARTICLE_ID},
        {"DEL_CODE", &L::SupplierCode, 50},
        {"ARTICLE_NAME", &L::ARTICLE_NAME, 100},
        {"ARTICLE_NAME_INV", &L::FileArticleName,
         [](L& Line, const QVariant& Name) { Line.FileArticleName = Name.toString().left(100); }, 100},
        {"ARTICLE_GROUP_NAME", &L::GroupName, 100},
        {"NZOK_CODE", &L::NZOK_CODE, 10},
        {"DRUG_TYPE_ID", [](const L& Line) { return Line.Article ? Line.Article->DRUG_TYPE_ID() : 0; }},
        {"QUANTITY", &L::ShownQuantity},
        {"AUTO_DELIVERY_MEASURE_NAME", [](const L& Line) { return Line.Measure.ShortName; }, 20},
        {"QUANTITY_LEFT", &L::PacksInStock},
        {"EXPIRY_DATE", &L::EXPIRY_DATE},
        {"PARCEL_NO", &L::PARCEL_NO, 20},
        {"SHELF_ID", &L::SHELF_ID, [](L& Line, const QVariant& ID) { Line.SHELF_ID = ID.toInt(); }},
        {"SUPPLIER_UNIT_PRICE", &L::SUPPLIER_UNIT_PRICE},
        {"SUPPLIER_DISCOUNT", &L::SUPPLIER_DISCOUNT},
        {"SUPPLIER_UNIT_DPRICE", &L::BuyPriceWithoutVAT,
         [](L& Line, const QVariant& Price) { Line.TypeBuyPrice(Price.value<Currency>()); }},
        {"SUPPLIER_UNIT_DPRICE_WITH_VAT", &L::BuyPriceWithVAT},
        {"LAST_BUY_PRICE", &L::LastBuyPrice},
        {"IS_MARKED_FOR_DELETION", &L::IsMarkedForDeletion},
        {"LAST_SALE_PRICE", &L::LastSalePrice},
        {"INITIAL_SALE_PRICE", &L::SALE_PRICE},
        {"SALE_PRICE", &L::ShownSalePrice,
         [](L& Line, const QVariant& Price) { Line.ShownSalePrice = Price.value<Currency>(); }},
        {"OVERRIDE_PRICE", &L::OverridePrice,
         [](L& Line, const QVariant& Is) { Line.OverridePrice = Is.toBool(); }},
        {"OVERRATE", &L::OVERRATE},
        {"PRICE_SOURCE_TYPE", [](const L& Line) { return int(Line.PriceSourceType); }},
        {"TOTAL_SUPPLIER_UNIT_PRICE", [](const L& Line) { return Line.Total(Line.SUPPLIER_UNIT_PRICE); }},
        {"TOTAL_BUY_PRICE", [](const L& Line) { return Line.Total(Line.BuyPriceWithoutVAT()); }},
        {"TOTAL_SUNIT_DPRICE_VAT", [](const L& Line) { return Line.Total(Line.BuyPriceWithVAT()); }},
        {"TOTAL_SALE_PRICE",
         [](const L& Line) { return Line.Total(Line.ShownSalePrice) / Line.ShownFactor; }},
    };
}

} // namespace

void TADeliveryItem::TypeBuyPrice(Currency Price)
{
    if (Price < 0)
        throw EError("Цената не може да е отрицателна!");
    if (HasBadBuyPrice)
        BUY_PRICE = SUPPLIER_UNIT_PRICE = Price;
    else if (Price != BUY_PRICE)
        throw EError("Доставната цена на " + FileArticleName + " е прочетена от файла и не се променя тук.");
}

TADeliveryItems::TADeliveryItems() : TObjectList(FileLineColumns()) {}

int TADeliveryItems::CountIf(const std::function<bool(const TADeliveryItem&)>& Holds) const
{
    int Count = 0;
    for (const TADeliveryItem& Line : *this)
        Count += Holds(Line);
    return Count;
}

Currency TADeliveryItems::TotalBuyPrice() const
{
    Currency Total;
    for (const TADeliveryItem& Line : *this)
        Total += Line.Total(Line.BuyPriceWithoutVAT());
    return Total;
}
