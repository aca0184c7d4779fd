#include "Src/report-catalogue/stock/TurnoverRows.h"

#include "Platform/db/Routines.h"
#include "Platform/db/Statement.h"
#include "Src/report-catalogue/common/ReckonedRows.h"

#include <QSet>

#include <array>
#include <cmath>

namespace {

// Numbered as in the view TURNOVER_MOVE.
enum THeading {
    thOpening,
    thBought,
    thSold,
    thCredited,
    thCorrectedIn,
    thCorrectedOut,
    thBoughtInternally = 11,
    thIssued,
    thInternalIn,
    thInternalOut,
    thCount,
    thNotShown = thCount // sales that aren't chosen: they belong to the balance only
};

// What layouts call the packs of a heading and its cost with VAT and without. All of them print above 0,
// whichever way the goods went.
struct THeadingColumns {
    int Sign;
    const char *Packs, *Cost, *CostNet;
};

// clang-format off
constexpr THeadingColumns HeadingColumns[thCount] = {
    {+1, "KOL_NACHALNO_SALDO",        "SUMA_NACHALNO_SALDO",             "SUMA_NACHALNO_SALDO_BEZ_DDS"},
    {+1, "ZAKUPENO_KOLICHESTWO",      "SUMA_NA_POKUPKITE",               "SUMA_NA_POKUPKITE_BEZ_DDS"},
    {-1, "PRODADENO_KOLICHESTWO",     "SUMA_PROD_DOSTAWNI_CENI",         "SUMA_PROD_DOSTAWNI_CENI_BEZ_DDS"},
    {+1, "KOL_KOREK_PROD_DEBIT",      "SUMA_KOR_PR_DEBIT_DOSTAWNI_CENI", "SUMA_KOR_PR_DEBIT_DOST_BEZ_DDS"},
    {+1, "KOL_KOREKCIONNI_DEBIT",     "SUMA_KOREKCIONNI_DEBIT",          "SUMA_KOREKCIONNI_DEBIT_BEZ_DDS"},
    {-1, "KOL_KOREKCIONNI_KREDIT",    "SUMA_KOREKCIONNI_KREDIT",         "SUMA_KOREKCIONNI_KREDIT_BEZ_DDS"},
    {+1, "KOL_INVENTARIZACII_DEBIT",  "SUMA_INVENTARIZACII_DEBIT",       "SUMA_INVENTARIZ_DEBIT_BEZ_DDS"},
    {-1, "KOL_INVENTARIZACII_KREDIT", "SUMA_INVENTARIZACII_KREDIT",      "SUMA_INVENTARIZ_KREDIT_BEZ_DDS"},
    {-1, "KOL_IZPISWANE_BRAK",        "SUMA_IZPISWANE_BRAK",             "SUMA_IZPISWANE_BRAK_BEZ_DDS"},
    {-1, "KOL_IZPISWANE_MOSTRI",      "SUMA_IZPISWANE_MOSTRI",           "SUMA_IZPISWANE_MOSTRI_BEZ_DDS"},
    {-1, "KOL_WRY6TANE_KONSIGN",      "SUMA_WRY6TANE_KONSIGN",           "SUMA_WRY6TANE_KONSIGN_BEZ_DDS"},
    {+1, "KOL_WYTRE6NO_ZAPRIHODQWANE","SUMA_WYTR_ZAPRIHODQWANE",         "SUMA_WYTR_ZAPRIHODQWANE_BEZ_DDS"},
    {-1, "KOL_WYTRE6NO_IZPISWANE",    "SUMA_WYTRE6NO_IZPISWANE",         "SUMA_WYTRE6NO_IZPISWANE_BEZ_DDS"},
    {+1, "KOL_WYTR_KOREK_DEBIT",      "SUMA_WYTR_KOREK_DEBIT",           "SUMA_WYTR_KOREK_DEBIT_BEZ_DDS"},
    {-1, "KOL_WYTR_KOREK_KREDIT",     "SUMA_WYTR_KOREK_KREDIT",          "SUMA_WYTR_KOREK_KREDIT_BEZ_DDS"},
};
// clang-format on

// Above 0 for what comes in, so that all headings add up to the stock at the end.
struct TMoved {
    int Units = 0;
    double Cost = 0, CostNet = 0;
    double Takings = 0, TakingsNet = 0; // of sales; credit notes give back, below 0
};

// Without what the order of an addition leaves behind the last digits. So a period begins with the very sums
// by which the last one ended.
double Tidied(double Cost)
{
    return std::round(Cost * 1e6) / 1e6;
}

struct TTurnoverLine {
    const TStockSnapshot::TArticle* Article = nullptr;
    std::array<TMoved, thNotShown + 1> Moved = {};

    double Packs(int Heading) const { return double(Moved[Heading].Units) / Article->Factor; }
    double ClosingPacks() const
    {
        int Units = 0;
        for (const TMoved& Each : Moved)
            Units += Each.Units;
        return double(Units) / Article->Factor;
    }
    double ClosingCostNet() const
    {
        double Cost = 0;
        for (const TMoved& Each : Moved)
            Cost += Each.CostNet;
        return Tidied(Cost);
    }
};

std::vector<TObjectColumn<TTurnoverLine>> TurnoverColumns()
{
    std::vector<TObjectColumn<TTurnoverLine>> Columns{
        {"ARTICLE_ID", [](auto& Line) { return Line.Article->ID; }},
        {"ARTICLE_CYR_NAME", [](auto& Line) { return Line.Article->CyrName; }},
        {"ARTICLE_NAME", [](auto& Line) { return Line.Article->Name; }},
        {"ARTICLE_GROUP_ID", [](auto& Line) { return Line.Article->GroupID; }},
        {"ARTICLE_BASE_PRICE", [](auto& Line) { return Line.Article->BasePrice; }},
        {"ARTICLE_ACTIVE_QUANTITY", [](auto& Line) { return Line.Article->ActiveQuantity; }},
        {"ARTICLE_NZOK_CODE", [](auto& Line) { return Line.Article->NZOKCode; }},
        {"PRODUCER_NAME", [](auto& Line) { return Line.Article->ProducerName; }},
        {"MEASURE_FACTOR", [](auto& Line) { return Line.Article->Factor; }},
        {"SUMA_OT_PRODAVBITE", [](auto& Line) { return Line.Moved[thSold].Takings; }},
        {"SUMA_OT_PRODAVBITE_BEZ_DDS", [](auto& Line) { return Line.Moved[thSold].TakingsNet; }},
        {"SUMA_KOR_PR_DEBIT", [](auto& Line) { return 0 - Line.Moved[thCredited].Takings; }},
        {"SUMA_KOR_PR_DEBIT_BEZ_DDS", [](auto& Line) { return 0 - Line.Moved[thCredited].TakingsNet; }},
        {"KRAJNO_SALDO_KOL", &TTurnoverLine::ClosingPacks},
        {"KRAJNO_SALDO_SUMA_BEZ_DDS", &TTurnoverLine::ClosingCostNet},
    };
    for (int At = 0; At < thCount; ++At) {
        const auto& [Sign, Packs, Cost, CostNet] = HeadingColumns[At];
        const auto Signed = [Sign = Sign](double Value) { return Value == 0 ? 0 : Sign * Value; }; // never -0
        Columns.push_back({Packs, [=](auto& Line) { return Signed(Line.Packs(At)); }});
        Columns.push_back({Cost, [=](auto& Line) { return Signed(Line.Moved[At].Cost); }});
        Columns.push_back({CostNet, [=](auto& Line) { return Signed(Tidied(Line.Moved[At].CostNet)); }});
    }
    return Columns;
}

class TTurnoverRows : public TReckonedRows<TTurnoverLine> {
    using TLot = TStockSnapshot::TLot;

    struct TMove {
        int LotID, Heading, DocID, Units;
        QDate Day;
        double Takings = 0, TakingsNet = 0;
    };

    // A supplier's correction of a buy price, and what it found of the lot.
    struct TPriceChange {
        QDate Day;
        Currency Delta;
        bool IsOfSource; // of the lot from which this one was transferred
        int Units = 0;
    };

public:
    TTurnoverRows(TTransaction& Transaction, const TTurnoverChoice& Choice)
        : TReckonedRows(TurnoverColumns(), Choice.OrderBy), FTransaction(Transaction), FChoice(Choice)
    {}

private:
    void Reckon() override
    {
        QHash<int, int> MovedSince;
        std::vector<TMove> Moves = ReadMoves(MovedSince);
        FStock.emplace(FTransaction, FChoice.Lots, MovedSince);
        if (std::ranges::any_of(Moves,
                                [&](const TMove& Move) { return IsSale(Move) && FStock->Find(Move.LotID); }))
            ReadTakings(Moves);
        ReadPriceChanges();
        FLines.clear();
        for (const TLot& Lot : FStock->Lots())
            if (Lot.Units != 0 && Counts(Lot, {}))
                Book(Lot, thOpening, Lot.Units, FChoice.StartDate.addDays(-1));
        for (const TMove& Move : Moves)
            if (const TLot* Lot = FStock->Find(Move.LotID); Lot && !Counts(*Lot, Move)) {
                if (Move.Units != 0 && Counts(*Lot, {}))
                    Book(*Lot, thNotShown, Move.Units, Move.Day);
            } else if (Lot) {
                if (Move.Units != 0)
                    Book(*Lot, Move.Heading, Move.Units, Move.Day);
                TMoved& Moved = LineOf(*Lot).Moved[Move.Heading];
                Moved.Takings += Move.Takings;
                Moved.TakingsNet += Move.TakingsNet;
            }
        for (const auto& [LotID, Changes] : FPriceChanges.asKeyValueRange())
            for (const TPriceChange& Change : Changes)
                if (Change.Units != 0) {
                    const TLot& Lot = *FStock->Find(LotID);
                    const double Cost = Lot.Packs(Change.Units) * Change.Delta.ToDouble();
                    Add(Lot, Cost > 0 ? thCorrectedIn : thCorrectedOut, 0, Cost);
                }
    }

    void ReadPriceChanges()
    {
        FPriceChanges.clear();
        ForEachRow(FTransaction, R"(
            SELECT P.PRESENT_LOT_ID, CAST(C.DOCUMENT_DATE AS DATE), I.DELTA_PRICE, P.PRESENT_LOT_ID <> I.DELIVERY_ITEM_ID
            FROM INV_COR_ITEM I
            JOIN INV_COR C ON C.ID = I.INV_COR_ID
            LEFT JOIN SP_TRANSFERRED_LOTS(I.DELIVERY_ITEM_ID) P ON TRUE
            WHERE I.DELTA_PRICE <> 0 AND C.DOCUMENT_DATE < :UNTIL
              AND NOT EXISTS (SELECT 1 FROM STORE_TRANSFER_ITEM WHERE DEST_DEL_ITEM_ID = I.DELIVERY_ITEM_ID))",
                   {{"UNTIL", FChoice.EndDate.addDays(1)}}, [&](const TStatement& Row) {
                       FPriceChanges[Row.Value(0).toInt()].push_back(
                           {Row.Value(1).toDate(), Row.Value(2).value<Currency>(), Row.Value(3).toBool()});
                   });
    }

    // Answers the movements of the period. Those after it only go into MovedSince, for the opening stock.
    std::vector<TMove> ReadMoves(QHash<int, int>& MovedSince)
    {
        std::vector<TMove> Moves;
        const auto& Articles = FChoice.Lots.Articles;
        ForEachRow(FTransaction, R"(
            SELECT LOT_ID, IIF(MOVED_AT < :UNTIL, HEADING, 0), DOC_ID, QUANTITY, CAST(MOVED_AT AS DATE), ARTICLE_ID
            FROM TURNOVER_MOVE
            WHERE MOVED_AT >= :SINCE)",
                   Period(), [&](const TStatement& Row) {
                       if (Articles && !Articles->contains(Row.Value(5).toInt()))
                           return;
                       const TMove Move{Row.Value(0).toInt(), Row.Value(1).toInt(), Row.Value(2).toInt(),
                                        Row.Value(3).toInt(), Row.Value(4).toDate()};
                       MovedSince[Move.LotID] += Move.Units;
                       if (Move.Heading != thOpening)
                           Moves.push_back(Move);
                   });
        return Moves;
    }

    // Adds what was paid for sold goods, without their units, and finds the sales that are chosen.
    void ReadTakings(std::vector<TMove>& Moves)
    {
        FChosenSales.clear();
        ForEachRow(FTransaction, R"(
            SELECT LOT_ID, IIF(SALE_COR_ID IS NULL, 2, 3), COALESCE(SALE_COR_ID, SALE_ID), TOTAL, WITH_VAT,
                   SALE_IS_TAXED = 'T', IS_TICKET_PRINTED = 'T'
            FROM SP_SPR_STAT_NA_PRODAVBITE(:SINCE, :UNTIL, FALSE, NULL, FALSE))",
                   Period(), [&](const TStatement& Row) {
                       const double Takings = Row.Value(3).value<Currency>().ToDouble();
                       const TMove& Sold = Moves.emplace_back(TMove{Row.Value(0).toInt(),
                                                                    Row.Value(1).toInt(),
                                                                    Row.Value(2).toInt(),
                                                                    0,
                                                                    {},
                                                                    Takings,
                                                                    Takings / Row.Value(4).toDouble()});
                       if (FChoice.SaleIsTaxed == Row.Value(5).toBool() ||
                           FChoice.SaleHasReceipt == Row.Value(6).toBool())
                           FChosenSales.insert({Sold.Heading, Sold.DocID});
                   });
    }

    TParams Period() const { return {{"SINCE", FChoice.StartDate}, {"UNTIL", FChoice.EndDate.addDays(1)}}; }

    static bool IsSale(const TMove& Move) { return Move.Heading == thSold || Move.Heading == thCredited; }

    bool Counts(const TLot& Lot, const TMove& Move) const
    {
        if (!FChoice.DeliveryIsTaxed && !FChoice.SaleIsTaxed && !FChoice.SaleHasReceipt)
            return true;
        if (FChoice.DeliveryIsTaxed == Lot.Delivery->IsTaxed)
            return true;
        return IsSale(Move) ? FChosenSales.contains({Move.Heading, Move.DocID})
                            : FChoice.SaleHasReceipt && FChoice.ReceiptsSpareOtherMoves;
    }

    // Books a movement at the price of its day, and a delivery
    // at its own prices. Later changes are corrections.
    void Book(const TLot& Lot, int Heading, int Units, QDate Day)
    {
        const bool IsDelivery = Heading == thBought || Heading == thBoughtInternally;
        Currency Price = Lot.BuyPrice;
        if (const auto Changes = FPriceChanges.find(Lot.ID); Changes != FPriceChanges.end())
            for (TPriceChange& Change : *Changes) {
                const bool IsPast = (!IsDelivery || Change.IsOfSource) && Change.Day <= Day;
                Price += IsPast ? Change.Delta : Currency();
                Change.Units += IsPast ? 0 : Units;
            }
        Add(Lot, Heading, Units, Lot.Packs(Units) * Price.ToDouble());
    }

    void Add(const TLot& Lot, int Heading, int Units, double Cost)
    {
        TMoved& Moved = LineOf(Lot).Moved[ShownUnder(Heading, Lot)];
        Moved.Units += Units;
        Moved.Cost += Cost;
        Moved.CostNet += Cost / Lot.WithVAT;
    }

    int ShownUnder(int Heading, const TLot& Lot) const
    {
        if (Heading == thNotShown)
            return Heading;
        if (!FChoice.WithInternal)
            return Heading == thBoughtInternally || Heading == thInternalIn ? thCorrectedIn
                   : Heading >= thIssued                                    ? thCorrectedOut
                                                                            : Heading;
        if (!Lot.Delivery->IsInternal)
            return Heading;
        return Heading == thBought         ? thBoughtInternally
               : Heading == thCorrectedIn  ? thInternalIn
               : Heading == thCorrectedOut ? thInternalOut
                                           : Heading;
    }

    TTurnoverLine& LineOf(const TLot& Lot)
    {
        TTurnoverLine*& Line = FLines[Lot.Article];
        if (!Line) {
            Line = &Lines.Add();
            Line->Article = Lot.Article;
        }
        return *Line;
    }

    TTransaction& FTransaction;
    const TTurnoverChoice FChoice;
    std::optional<TStockSnapshot> FStock;
    QHash<int, std::vector<TPriceChange>> FPriceChanges; // by lot
    QSet<std::pair<int, int>> FChosenSales;              // heading and document, when only some count
    QHash<const TStockSnapshot::TArticle*, TTurnoverLine*> FLines;
};

} // namespace

std::unique_ptr<TDataSet> TurnoverRows(TTransaction& Transaction, const TTurnoverChoice& Choice)
{
    return std::make_unique<TTurnoverRows>(Transaction, Choice);
}
