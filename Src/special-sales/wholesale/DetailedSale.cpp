#include "Src/special-sales/wholesale/DetailedSale.h"

#include "Src/sale/entry/ArticleNotes.h"
#include "Src/sale/model/RetailSale.h"

namespace {

// A price stands beside the measure that the line counts in.
Currency OfMeasure(const TDeliverySale& Part, Currency PackPrice)
{
    return PackPrice / Part.SaleItem().Measure().Factor;
}

const std::vector<TObjectColumn<TDeliverySale>>& LotRowColumns()
{
    using TPart = TDeliverySale;
    static const std::vector<TObjectColumn<TPart>> Columns = {
        {"ARTICLE_ID", [](const TPart& Part) { return Part.SaleItem().Article.ID(); }},
        {"ARTICLE_NAME", [](const TPart& Part) { return Part.SaleItem().Article.CYR_NAME(); }, 100},
        {"DELIVERY_ITEM_ID", &TPart::DeliveryItemID},
        {"QUANTITY_VISUAL", &TPart::GetQuantityVisual, 20},
        {"MEASURE_NAME", [](const TPart& Part) { return Part.SaleItem().Measure().Name; }, 100},
        {"MEASURE_FACTOR", [](const TPart& Part) { return Part.SaleItem().Measure().Factor; }},
        {"RED_IN_GRID", [](const TPart& Part) { return Part.SaleItem().ExpiryWarningState; }},
        {"PARCEL_NO", &TPart::ParcelNo, 20},
        {"EXPIRY_DATE", &TPart::ExpiryDate},
        {"UNIT_SALE_PRICE", [](const TPart& Part) { return OfMeasure(Part, Part.UnitSalePrice()); }},
        {"DISCOUNT", &TPart::Discount},
        {"SALE_PRICE_WITH_POS_TO",
         [](const TPart& Part) { return OfMeasure(Part, Part.GetUnitPriceWithDiscount()); }},
        {"TOTAL_PRICE", [](const TPart& Part) { return Part.SaleItem().PrintedTotal(Part); }},
    };
    return Columns;
}

} // namespace

int TDetailedSale::RecordCount() const
{
    int Count = 0;
    for (const TSaleItem& Line : FSale.Items)
        Count += Line.DeliverySales.Count();
    return Count;
}

const TPropFieldDefs& TDetailedSale::FieldDefs() const
{
    static const TPropFieldDefs Defs = [] {
        TPropFieldDefs Each;
        for (const auto& Column : LotRowColumns())
            Each.push_back(Column.Def);
        return Each;
    }();
    return Defs;
}

QVariant TDetailedSale::GetValue(int Row, const QString& FieldName) const
{
    const TDeliverySale* Part = GetRow(Row);
    const int Field = FindFieldDef(FieldDefs(), FieldName);
    return Part && Field >= 0 ? LotRowColumns()[Field].Read(*Part).ToVariant() : QVariant();
}

TDeliverySale* TDetailedSale::GetRow(int Row) const
{
    for (const TSaleItem& Line : FSale.Items) {
        if (Row < Line.DeliverySales.Count())
            return &Line.DeliverySales[Row];
        Row -= Line.DeliverySales.Count();
    }
    return nullptr;
}

void TDetailedSale::DeleteRow(TDeliverySale& Part)
{
    TSaleItem& Line = Part.SaleItem();
    if (Line.DeliverySales.Count() == 1)
        return FSale.DeleteItem(FSale.Items.IndexOf(Line));
    Line.DeliverySales.Delete(Line.DeliverySales.IndexOf(Part));
    Line.SetQuantity(Line.DistributedQuantity());
    Line.ApplyIgnoredSaleDiscount();
    Line.EnsureMinimumTotal();
    Line.ExpiryWarningState = FindExpiringPart(Line) ? lmExpiring : 0;
    FSale.SetModified(true);
}
