#include "Src/report-catalogue/ledger/TurnoverRows.h"

#include "Platform/db/Statement.h"
#include "Src/report-catalogue/ledger/ReckonedRows.h"

#include <QSet>

#include <array>
#include <cmath>
#include <deque>

namespace {

// Numbered as in the view TURNOVER_MOVE.
enum THeading {
    thOpening,
    thBought,
    thSold,
    thCredited,
    thCorrectedIn,
    thCorrectedOut,
    thCameInternally = 11,
    thIssued,
    thInternalIn,
    thInternalOut,
    thCount
};

// What layouts call the packs of each heading and its cost with VAT and without. All of them print above 0,
// whichever way the goods went.
struct TTurnoverHeading {
    int Sign;
    const char *Packs, *Cost, *CostNet;
};

// clang-format off
constexpr TTurnoverHeading TurnoverHeadings[thCount] = {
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

struct TMovement {
    int LotID, Heading, DocumentID, Units;
};

// Above 0 for what comes in, so that the sum of all headings is the stock at the end and its worth.
struct TMoved {
    qint64 Units = 0;
    double Cost = 0, CostNet = 0;
};

struct TTakings {
    double WithVAT = 0, Net = 0;
};

struct TArticleTurnover {
    int Article, Factor;
    std::array<TMoved, thCount> Moved = {};
    TTakings Sold = {}, Credited = {};

    TMoved Closing() const
    {
        TMoved Sum;
        for (const TMoved& Each : Moved) {
            Sum.Units += Each.Units;
            Sum.CostNet += Each.CostNet;
        }
        return Sum;
    }
};

class TTurnoverRows : public TReckonedRows {
    using TLot = TLedgerLots::TLot;

public:
    TTurnoverRows(TTransaction& Transaction, const TTurnoverChoice& Choice)
        : TReckonedRows(Transaction, Choice.OrderBy), FChoice(Choice)
    {}

private:
    int Reckon() override
    {
        const std::vector<TMovement> Movements = ReadLedger();
        FRows.clear();
        FRowOfArticle.assign(FLedger->Articles.Count(), nullptr);
        for (const TLot& Lot : FLedger->All())
            if (Lot.Units != 0 && Passes(Lot, thOpening, 0))
                Book(Lot, thOpening, Lot.Units);
        BookTakings();
        for (const TMovement& Move : Movements)
            if (const TLot* Lot = FLedger->Find(Move.LotID);
                Lot && Passes(*Lot, Move.Heading, Move.DocumentID))
                Book(*Lot, Move.Heading, Move.Units);
        AddTurnoverColumns();
        return static_cast<int>(FRows.size());
    }

    // Reads the lots as they were at the start, and answers with the movements of the period.
    std::vector<TMovement> ReadLedger()
    {
        std::vector<TMovement> Movements;
        QHash<int, int> MovedSince;
        ForEachRow(Transaction, R"(
            SELECT LOT_ID, IIF(MOVED_AT < :UNTIL, HEADING, 0), DOC_ID, QUANTITY
            FROM TURNOVER_MOVE
            WHERE MOVED_AT >= :SINCE)",
                   Period(), [&](const TStatement& Row) {
                       const TMovement Move{Row.Value(0).toInt(), Row.Value(1).toInt(), Row.Value(2).toInt(),
                                            Row.Value(3).toInt()};
                       MovedSince[Move.LotID] += Move.Units;
                       if (Move.Heading != 0)
                           Movements.push_back(Move);
                   });
        FLedger.emplace(Transaction, FChoice.Lots, MovedSince);
        FFirstCorrections = BuyPriceCorrections(Transaction, FChoice.StartDate.addDays(-1));
        FLastCorrections = BuyPriceCorrections(Transaction, FChoice.EndDate);
        FInternalDeliveries.clear();
        if (FChoice.WithInternal)
            ForEachRow(Transaction, R"(
                SELECT D.ID
                FROM SUPPLIER S
                JOIN DELIVERY D ON D.SUPPLIER_ID = S.ID + 0
                WHERE S.BULSTAT = (SELECT NULLIF(MAX(BULSTAT), '') FROM COMPANY_DATA))",
                       {}, [&](const TStatement& Row) {
                           FInternalDeliveries += FLedger->Deliveries.Find(Row.Value(0).toInt());
                       });
        return Movements;
    }

    TParams Period() const { return {{"SINCE", FChoice.StartDate}, {"UNTIL", FChoice.EndDate.addDays(1)}}; }

    // Finds, by the way, the sales and credit notes that are chosen.
    void BookTakings()
    {
        FChosenSales.clear();
        ForEachRow(Transaction, R"(
            SELECT LOT_ID, SALE_ID, SALE_COR_ID, TOTAL, WITH_VAT, SALE_IS_TAXED = 'T', IS_TICKET_PRINTED = 'T'
            FROM SP_SPR_STAT_NA_PRODAVBITE(:SINCE, :UNTIL, FALSE, NULL, FALSE))",
                   Period(), [&](const TStatement& Row) {
                       const int Heading = Row.Value(2).isNull() ? thSold : thCredited;
                       const int DocumentID = Row.Value(Heading == thSold ? 1 : 2).toInt();
                       if (FChoice.SaleIsTaxed == Row.Value(5).toBool() ||
                           FChoice.SaleHasReceipt == Row.Value(6).toBool())
                           FChosenSales.insert({Heading, DocumentID});
                       const TLot* Lot = FLedger->Find(Row.Value(0).toInt());
                       if (!Lot || !Passes(*Lot, Heading, DocumentID))
                           return;
                       TTakings& Takings = Heading == thSold ? RowOf(*Lot).Sold : RowOf(*Lot).Credited;
                       const double Total = Row.Value(3).value<Currency>().ToDouble();
                       Takings.WithVAT += Total;
                       Takings.Net += Total / Row.Value(4).toDouble();
                   });
    }

    bool Passes(const TLot& Lot, int Heading, int DocumentID) const
    {
        if (!FChoice.DeliveryIsTaxed && !FChoice.SaleIsTaxed && !FChoice.SaleHasReceipt)
            return true;
        if (FChoice.DeliveryIsTaxed == Lot.IsTaxed)
            return true;
        if (Heading == thSold || Heading == thCredited)
            return FChosenSales.contains({Heading, DocumentID});
        return FChoice.SaleHasReceipt.has_value() && FChoice.ReceiptsSpareOtherMoves;
    }

    void Book(const TLot& Lot, int Heading, int Units)
    {
        const auto Add = [&](int To, int Count, double Cost) {
            TMoved& Moved = RowOf(Lot).Moved[Shown(Lot, To)];
            Moved.Units += Count;
            Moved.Cost += Cost;
            Moved.CostNet += Cost / Lot.WithVAT;
        };
        const auto At = [&](Currency Price) { return Price.ToDouble() * Units / Lot.Factor; };
        const Currency Last = FLastCorrections.value(Lot.ID);
        const Currency Then = Heading == thOpening  ? FFirstCorrections.value(Lot.ID)
                              : Heading == thBought ? Currency()
                                                    : Last;
        Add(Heading, Units, At(Lot.InvoicedPrice + Then));
        if (const double Difference = At(Last - Then); Difference != 0)
            Add(Difference > 0 ? thCorrectedIn : thCorrectedOut, 0, Difference);
    }

    // The heading under which this sheet shows a movement.
    int Shown(const TLot& Lot, int Heading) const
    {
        if (!FChoice.WithInternal)
            return Heading == thInternalIn ? thCorrectedIn : Heading >= thIssued ? thCorrectedOut : Heading;
        if (!FInternalDeliveries.contains(Lot.Delivery))
            return Heading;
        return Heading == thBought         ? thCameInternally
               : Heading == thCorrectedIn  ? thInternalIn
               : Heading == thCorrectedOut ? thInternalOut
                                           : Heading;
    }

    TArticleTurnover& RowOf(const TLot& Lot)
    {
        TArticleTurnover*& Row = FRowOfArticle[Lot.Article];
        if (!Row)
            Row = &FRows.emplace_back(TArticleTurnover{Lot.Article, Lot.Factor});
        return *Row;
    }

    void AddTurnoverColumns()
    {
        using TRow = const TArticleTurnover&;
        const auto Add = [this](const char* Name, auto Of) {
            // 0 with the sign of what goes out would be -0
            AddColumn(Name, TFieldType::Float, [this, Of](int Row) { return Of(FRows[Row]) + 0.0; });
        };
        AddColumns(FLedger->Articles, [this](int Row) { return FRows[Row].Article; });
        Join("ARTICLE_ID", "SELECT ID, NZOK_CODE ARTICLE_NZOK_CODE FROM ARTICLE_NZOK");
        Join("ARTICLE_PRODUCER_ID", "SELECT ID, NAME PRODUCER_NAME FROM PRODUCER");
        AddColumn("MEASURE_FACTOR", TFieldType::Integer, [this](int Row) { return FRows[Row].Factor; });
        for (int At = 0; At < thCount; ++At) {
            const TTurnoverHeading& Names = TurnoverHeadings[At];
            const double Sign = Names.Sign;
            Add(Names.Packs, [=](TRow Row) { return Sign * double(Row.Moved[At].Units) / Row.Factor; });
            Add(Names.Cost, [=](TRow Row) { return Sign * Row.Moved[At].Cost; });
            Add(Names.CostNet, [=](TRow Row) { return Sign * Row.Moved[At].CostNet; });
        }
        Add("SUMA_OT_PRODAVBITE", [](TRow Row) { return Row.Sold.WithVAT; });
        Add("SUMA_OT_PRODAVBITE_BEZ_DDS", [](TRow Row) { return Row.Sold.Net; });
        Add("SUMA_KOR_PR_DEBIT", [](TRow Row) { return -Row.Credited.WithVAT; });
        Add("SUMA_KOR_PR_DEBIT_BEZ_DDS", [](TRow Row) { return -Row.Credited.Net; });
        Add("KRAJNO_SALDO_KOL", [](TRow Row) { return double(Row.Closing().Units) / Row.Factor; });
        Add("KRAJNO_SALDO_SUMA_BEZ_DDS",
            [](TRow Row) { return std::round(Row.Closing().CostNet * 1e6) / 1e6; });
    }

    const TTurnoverChoice FChoice;
    std::optional<TLedgerLots> FLedger;
    QHash<int, Currency> FFirstCorrections, FLastCorrections; // of buy prices, by lot
    QSet<int> FInternalDeliveries;                            // rows of the ledger's Deliveries
    QSet<std::pair<int, int>> FChosenSales;                   // heading and document
    std::deque<TArticleTurnover> FRows;
    std::vector<TArticleTurnover*> FRowOfArticle;
};

} // namespace

std::unique_ptr<TDataSet> TurnoverRows(TTransaction& Transaction, const TTurnoverChoice& Choice)
{
    return std::make_unique<TTurnoverRows>(Transaction, Choice);
}
