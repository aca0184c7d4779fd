#include "Src/report-catalogue/ledger/StockRows.h"

#include "Platform/db/Statement.h"
#include "Src/report-catalogue/ledger/ReckonedRows.h"
#include "Src/report-catalogue/parameters/ReportChoices.h"

namespace {

// What is there of a lot, or of several lots of one article in one store.
struct TStockLine {
    const TLedgerLots::TLot* Lot;
    Currency DeltaPrice, SalePrice;
    int Units;
    double Cost, CostNet, Worth;

    double Packs() const { return double(Units) / Lot->Factor; }
};

class TStockRows : public TReckonedRows {
public:
    TStockRows(TTransaction& Transaction, QDate Day, const TStockChoice& Choice)
        : TReckonedRows(Transaction, Choice.OrderBy), Day(Day), Choice(Choice)
    {}

protected:
    // A line for each lot that isn't empty.
    void ReadLines(TLotChoice Chosen)
    {
        if (Choice.OnlyBlocked) {
            Chosen.WithParcels = true;
            Chosen.OfLots += " AND (P.IS_BLOCKED = 'T' OR L.IS_NOT_FOR_SALE = 'T')";
        }
        Ledger.emplace(Transaction, Chosen, MovedSince());
        const QHash<int, Currency> Corrections = BuyPriceCorrections(Transaction, Day),
                                   Former = FormerSalePrices();
        const int SalePriceNow = Ledger->Lots.Column("SALE_PRICE_NOW");
        Lines.clear();
        Lines.reserve(Ledger->All().size());
        for (const TLedgerLots::TLot& Lot : Ledger->All()) {
            if (Lot.Units == 0)
                continue;
            const Currency Delta = Corrections.value(Lot.ID);
            const Currency Price =
                Former.value(Lot.ID, Ledger->Lots.Value(Lot.Row, SalePriceNow).value<Currency>());
            const double Packs = double(Lot.Units) / Lot.Factor,
                         Cost = Packs * (Lot.InvoicedPrice + Delta).ToDouble();
            Lines.push_back(
                {&Lot, Delta, Price, Lot.Units, Cost, Cost / Lot.WithVAT, Packs * Price.ToDouble()});
        }
    }

    // Leaves out the lines of too many packs, and names what all lines have.
    void AddStockColumns()
    {
        if (Choice.PacksUnder > 0)
            std::erase_if(Lines, [&](const TStockLine& Line) { return Line.Packs() >= Choice.PacksUnder; });
        using enum TFieldType;
        AddColumns(Ledger->Articles, [this](int Row) { return Lines[Row].Lot->Article; });
        AddColumn("DELIVERY_ITEM_QUANTITY_LEFT", Integer, [this](int Row) { return Lines[Row].Units; });
        AddColumn("MEASURE_FACTOR", Integer, [this](int Row) { return Lines[Row].Lot->Factor; });
        AddColumn("PACKS", Float, [this](int Row) { return Lines[Row].Packs(); });
        AddColumn("SUMA_POKUPNI_CENI", Float, [this](int Row) { return Lines[Row].Cost; });
        AddColumn("SUMA_POKUPNI_CENI_BEZ_DDS", Float, [this](int Row) { return Lines[Row].CostNet; });
        AddColumn("SUMA_PRODAVNI_CENI", Float, [this](int Row) { return Lines[Row].Worth; });
        Join("ARTICLE_ID", "SELECT ID, NZOK_CODE ANZOK_NZOK_CODE FROM ARTICLE_NZOK");
        Join("ARTICLE_GROUP_ID", "SELECT ID, NAME ARTICLE_GROUP_NAME FROM ARTICLE_GROUP");
        Join("DELIVERY_TYPE_ID", "SELECT ID, NAME DELIVERY_TYPE_NAME FROM N_DELIVERY_TYPE");
    }

    const QDate Day;
    const TStockChoice Choice;
    std::optional<TLedgerLots> Ledger;
    std::vector<TStockLine> Lines;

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

    // Of the lots whose price has changed since.
    QHash<int, Currency> FormerSalePrices() const
    {
        QHash<int, Currency> Prices;
        if (Day.isValid())
            ForEachRow(Transaction, R"(
                SELECT ID, (SELECT DEL_ITEM_SALE_PRICE FROM SP_GET_DI_SALE_PRICE(L.ID, :SINCE))
                FROM (SELECT DISTINCT I.DELIVERY_ITEM_ID ID
                      FROM SALE_PRICE_COR C
                      JOIN SALE_PRICE_COR_ITEM I ON I.SALE_PRICE_COR_ID = C.ID + 0
                      WHERE C.DOCUMENT_DATE >= :SINCE) L)",
                       {{"SINCE", Day.addDays(1)}}, [&](const TStatement& Row) {
                           Prices.insert(Row.Value(0).toInt(), Row.Value(1).value<Currency>());
                       });
        return Prices;
    }
};

class TLotRows : public TStockRows {
public:
    using TStockRows::TStockRows;

private:
    int Reckon() override
    {
        TLotChoice Chosen = Choice.Lots;
        Chosen.WithParcels = true;
        Chosen.OfLots += Only("L.SHELF_ID + 0", Choice.ShelfID);
        ReadLines(Chosen);
        AddColumns(Ledger->Lots, [this](int Row) { return Lines[Row].Lot->Row; });
        AddColumns(Ledger->Deliveries, [this](int Row) { return Lines[Row].Lot->Delivery; });
        AddColumn("DELTA_PRICE", TFieldType::Currency, [this](int Row) { return Lines[Row].DeltaPrice; });
        AddColumn("SALE_PRICE", TFieldType::Currency, [this](int Row) { return Lines[Row].SalePrice; });
        AddStockColumns();
        return static_cast<int>(Lines.size());
    }
};

class TArticleRows : public TStockRows {
public:
    using TStockRows::TStockRows;

private:
    int Reckon() override
    {
        ReadLines(Choice.Lots);
        AddUpLots();
        FFundShelves.emplace(Transaction).Read("SELECT ID, NZOK_SHELF_ID FROM ARTICLE_NZOK");
        if (Choice.ShelfID != TReportChoices::All)
            std::erase_if(Lines, [&](const TStockLine& Line) { return Shelf(Line) != Choice.ShelfID; });
        AddColumn("DELIVERY_TYPE_ID", TFieldType::Integer, [this](int Row) { return Lines[Row].Lot->Store; });
        AddColumn("SHELF_ID", TFieldType::Integer, [this](int Row) { return Shelf(Lines[Row]); });
        Join("SHELF_ID", "SELECT ID, NAME SHELF_NAME FROM SHELF");
        AddStockColumns();
        return static_cast<int>(Lines.size());
    }

    void AddUpLots()
    {
        const auto Key = [](const TStockLine& Line) { return std::pair(Line.Lot->Article, Line.Lot->Store); };
        std::ranges::stable_sort(Lines, {}, Key);
        std::vector<TStockLine> Sums;
        for (const TStockLine& Line : Lines) {
            if (Sums.empty() || Key(Sums.back()) != Key(Line)) {
                Sums.push_back(Line);
                continue;
            }
            Sums.back().Units += Line.Units;
            Sums.back().Cost += Line.Cost;
            Sums.back().CostNet += Line.CostNet;
            Sums.back().Worth += Line.Worth;
        }
        Lines = std::move(Sums);
    }

    QVariant Shelf(const TStockLine& Line) const
    {
        const TRowsByID& Articles = Ledger->Articles;
        if (Line.Lot->Store == TReportChoices::NZOKOnly)
            return FFundShelves->Value(FFundShelves->Find(Articles.Value(Line.Lot->Article, 0).toInt()), 1);
        return Articles.Value(Line.Lot->Article, Articles.Column("ARTICLE_SHELF_ID"));
    }

    std::optional<TRowsByID> FFundShelves;
};

} // namespace

std::unique_ptr<TDataSet> StockByLots(TTransaction& Transaction, QDate Day, const TStockChoice& Choice)
{
    return std::make_unique<TLotRows>(Transaction, Day, Choice);
}

std::unique_ptr<TDataSet> StockByArticles(TTransaction& Transaction, const TStockChoice& Choice)
{
    return std::make_unique<TArticleRows>(Transaction, QDate(), Choice);
}
