#include "Src/report-catalogue/stock/StockRows.h"

#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/report-catalogue/common/ReckonedRows.h"
#include "Src/report-catalogue/parameters/ReportChoices.h"

#include <map>
#include <optional>

namespace {

struct TStockLine {
    const TStockSnapshot::TLot* Lot = nullptr; // of several, the first
    int Units = 0, ShelfID = 0;
    Currency DeltaPrice, SalePrice;
    double Cost = 0, CostNet = 0, Worth = 0;

    double Packs() const { return Lot->Packs(Units); }
};

using TStockColumns = std::vector<TObjectColumn<TStockLine>>;

TStockColumns operator+(TStockColumns Columns, const TStockColumns& More)
{
    Columns.insert(Columns.end(), More.begin(), More.end());
    return Columns;
}

TStockColumns CommonColumns()
{
    return {
        {"ARTICLE_ID", [](auto& Line) { return Line.Lot->Article->ID; }},
        {"ARTICLE_CYR_NAME", [](auto& Line) { return Line.Lot->Article->CyrName; }},
        {"ANZOK_NZOK_CODE", [](auto& Line) { return Line.Lot->Article->NZOKCode; }},
        {"ARTICLE_GROUP_ID", [](auto& Line) { return Line.Lot->Article->GroupID; }},
        {"ARTICLE_GROUP_NAME", [](auto& Line) { return Line.Lot->Article->GroupName; }},
        {"ARTICLE_PRODUCER_ID", [](auto& Line) { return Line.Lot->Article->ProducerID; }},
        {"ARTICLE_IS_DRUG", [](auto& Line) { return Line.Lot->Article->IsDrug; }},
        {"ARTICLE_IS_SALABLE", [](auto& Line) { return Line.Lot->Article->IsSalable; }},
        {"DELIVERY_TYPE_ID", [](auto& Line) { return Line.Lot->Delivery->TypeID; }},
        {"DELIVERY_TYPE_NAME", [](auto& Line) { return Line.Lot->Delivery->TypeName; }},
        {"SHELF_ID", &TStockLine::ShelfID},
        {"DELIVERY_ITEM_QUANTITY_LEFT", &TStockLine::Units},
        {"MEASURE_FACTOR", [](auto& Line) { return Line.Lot->Article->Factor; }},
        {"PACKS", &TStockLine::Packs},
        {"SUMA_POKUPNI_CENI", &TStockLine::Cost},
        {"SUMA_POKUPNI_CENI_BEZ_DDS", &TStockLine::CostNet},
        {"SUMA_PRODAVNI_CENI", &TStockLine::Worth},
    };
}

class TStockRows : public TReckonedRows<TStockLine> {
public:
    TStockRows(TTransaction& Transaction, QDate Day, const TStockChoice& Choice,
               const TStockColumns& MoreColumns)
        : TReckonedRows(CommonColumns() + MoreColumns, Choice.OrderBy),
          Transaction(Transaction),
          Day(Day),
          Choice(Choice)
    {}

protected:
    // A line for each lot that isn't empty.
    std::vector<TStockLine> ReadLots()
    {
        FStock.emplace(Transaction, Choice.Lots, MovedSince());
        const auto Corrections = BuyPriceCorrections(Transaction, Day), FormerPrices = FormerSalePrices();
        std::vector<TStockLine> Lots;
        for (const TStockSnapshot::TLot& Lot : FStock->Lots()) {
            if (Lot.Units == 0)
                continue;
            TStockLine Line;
            Line.Lot = &Lot;
            Line.Units = Lot.Units;
            Line.ShelfID = Lot.ShelfID;
            Line.DeltaPrice = Corrections.value(Lot.ID);
            Line.SalePrice = FormerPrices.value(Lot.ID, Lot.SalePrice);
            Line.Cost = Line.Packs() * (Lot.BuyPrice + Line.DeltaPrice).ToDouble();
            Line.CostNet = Line.Cost / Lot.WithVAT;
            Line.Worth = Line.Packs() * Line.SalePrice.ToDouble();
            Lots.push_back(Line);
        }
        return Lots;
    }

    void Add(const TStockLine& Line)
    {
        const bool IsOnShelf = Choice.ShelfID == TReportChoices::All || Line.ShelfID == Choice.ShelfID;
        if (IsOnShelf && (Choice.PacksUnder <= 0 || Line.Packs() < Choice.PacksUnder))
            Lines.Add() = Line;
    }

    TTransaction& Transaction;
    const QDate Day;
    const TStockChoice Choice;

private:
    QHash<int, int> MovedSince() const
    {
        QHash<int, int> Moved;
        if (Day.isValid())
            ForEachRow(Transaction, "SELECT LOT_ID, QUANTITY FROM STOCK_MOVE WHERE MOVED_AT >= :SINCE",
                       {{"SINCE", Day.addDays(1)}},
                       [&](const TStatement& Row) { Moved[Row.Value(0).toInt()] += Row.Value(1).toInt(); });
        return Moved;
    }

    // The sale prices of that day for lots whose price has changed since: the old price of the first change.
    QHash<int, Currency> FormerSalePrices() const
    {
        QHash<int, Currency> Prices;
        if (Day.isValid())
            ForEachRow(Transaction, R"(
                SELECT I.DELIVERY_ITEM_ID, I.OLD_SALE_PRICE
                FROM SALE_PRICE_COR C
                JOIN SALE_PRICE_COR_ITEM I ON I.SALE_PRICE_COR_ID = C.ID
                WHERE C.DOCUMENT_DATE >= :SINCE
                ORDER BY C.DOCUMENT_DATE DESC, I.ID DESC)",
                       {{"SINCE", Day.addDays(1)}}, [&](const TStatement& Row) {
                           Prices.insert(Row.Value(0).toInt(), Row.Value(1).value<Currency>());
                       });
        return Prices;
    }

    std::optional<TStockSnapshot> FStock;
};

class TLotRows : public TStockRows {
public:
    TLotRows(TTransaction& Transaction, QDate Day, const TStockChoice& Choice)
        : TStockRows(Transaction, Day, Choice,
                     {
                         {"ADELIVERY_ITEM_ID", [](auto& Line) { return Line.Lot->ID; }},
                         {"PARCEL_PARCEL_NO", [](auto& Line) { return Line.Lot->ParcelNo; }},
                         {"PARCEL_EXPIRY_DATE", [](auto& Line) { return Line.Lot->ExpiryDate; }},
                         {"DELIVERY_ID", [](auto& Line) { return Line.Lot->Delivery->ID; }},
                         {"DELIVERY_DOCUMENT_NO", [](auto& Line) { return Line.Lot->Delivery->DocumentNo; }},
                         {"DELIVERY_INVOICE_NO", [](auto& Line) { return Line.Lot->Delivery->InvoiceNo; }},
                         {"DELIVERY_REMARK", [](auto& Line) { return Line.Lot->Delivery->Remark; }},
                         {"SUPPLIER_ID", [](auto& Line) { return Line.Lot->Delivery->SupplierID; }},
                         {"BUY_PRICE", [](auto& Line) { return Line.Lot->BuyPrice; }},
                         {"DELTA_PRICE", &TStockLine::DeltaPrice},
                         {"SALE_PRICE", &TStockLine::SalePrice},
                     })
    {}

private:
    void Reckon() override
    {
        for (const TStockLine& Lot : ReadLots())
            Add(Lot);
    }
};

class TArticleRows : public TStockRows {
public:
    TArticleRows(TTransaction& Transaction, const TStockChoice& Choice)
        : TStockRows(Transaction, QDate(), Choice,
                     {{"SHELF_NAME", [this](auto& Line) { return FShelves.value(Line.ShelfID); }}})
    {}

private:
    void Reckon() override
    {
        FShelves = NamesByID(Transaction, "SHELF");
        std::map<std::pair<int, int>, TStockLine> Sums; // by article and store
        for (const TStockLine& Lot : ReadLots()) {
            const TStockSnapshot::TArticle& Article = *Lot.Lot->Article;
            const int Store = Lot.Lot->Delivery->TypeID;
            TStockLine& Sum = Sums[{Article.ID, Store}];
            if (!Sum.Lot)
                Sum.Lot = Lot.Lot;
            Sum.ShelfID = Store == StoreID(dkNZOK) ? Article.FundShelfID : Article.ShelfID;
            Sum.Units += Lot.Units;
            Sum.Cost += Lot.Cost;
            Sum.CostNet += Lot.CostNet;
            Sum.Worth += Lot.Worth;
        }
        for (const auto& [Key, Sum] : Sums)
            Add(Sum);
    }

    QHash<int, QString> FShelves;
};

} // namespace

std::unique_ptr<TDataSet> StockByLots(TTransaction& Transaction, QDate Day, const TStockChoice& Choice)
{
    return std::make_unique<TLotRows>(Transaction, Day, Choice);
}

std::unique_ptr<TDataSet> StockByArticles(TTransaction& Transaction, const TStockChoice& Choice)
{
    return std::make_unique<TArticleRows>(Transaction, Choice);
}
