#include "Src/orders/dividing/SupplierChoice.h"

#include "Library/values/Rounding.h"
#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/database/ListedItems.h"

namespace {

const char DistributorList[] = R"(
    SELECT L.ARTICLE_ID, L.SUPPLIER_CODE, C.NAME, C.NZOK_CODE, C.PRICE, C.NZOK_PRICE, C.ZEMMY_TYPE,
           IIF(P.{NZOK_}QUANTITY1 > 0 OR P.{NZOK_}QUANTITY2 > 0 OR P.{NZOK_}QUANTITY3 > 0 OR P.{NZOK_}QUANTITY4 > 0
                   OR M.{NZOK_}QUANTITY5 > 0, 'T', 'F') IS_PROMOTED
    FROM SP_LISTED(:ITEMS) I
    LEFT JOIN SUPPLIER_CODE L ON L.ARTICLE_ID = CAST(I.ITEM AS INTEGER) AND L.SUPPLIER_ID = :SUPPLIER
    LEFT JOIN ARTICLE_ORVEL C ON C.ID = {CODE}
    LEFT JOIN ACTION_ARTICLE_ORVEL P ON P.ID = C.ID
    LEFT JOIN ACTION_ARTICLE_ORVEL2 M ON M.ID = C.ID
    WHERE L.SUPPLIER_CODE > '')";

const char OthersList[] = R"(
    SELECT L.ARTICLE_ID, L.SUPPLIER_CODE, C.NAME, C.NZOK_CODE, C.PRICE_WITH_DISCOUNT PRICE,
           C.NZOK_PRICE_WITH_DISCOUNT NZOK_PRICE, 0 ZEMMY_TYPE,
           IIF(P.PROMO_DESCRIPTION_{STORE} > '', 'T', 'F') IS_PROMOTED
    FROM SP_LISTED(:ITEMS) I
    LEFT JOIN SUPPLIER_CODE L ON L.ARTICLE_ID = CAST(I.ITEM AS INTEGER) AND L.SUPPLIER_ID = :SUPPLIER
    LEFT JOIN ARTICLE_SUPPLIER C ON C.SUPPLIER_ID = L.SUPPLIER_ID AND C.SUPPLIER_CODE = L.SUPPLIER_CODE
    LEFT JOIN SUPPLIER_ARTICLE P ON P.SUPPLIER_ID = L.SUPPLIER_ID AND P.SUPPLIER_ARTICLE_ID = L.SUPPLIER_CODE
    WHERE L.SUPPLIER_CODE > '')";

std::optional<Currency> PriceIn(const TStatement& Row, const char* Column)
{
    const Currency Price = Row.Value(Column).value<Currency>();
    return Price > 0 ? std::optional(Price) : std::nullopt;
}

// Rounds to stotinki in one step. An amount that was first
// rounded to four decimals could go up to the next one.
Currency RoundedOnce(double Amount)
{
    return Currency(RoundByMode(rmHalfUp, Amount, 100));
}

std::optional<Currency> AfterRebate(std::optional<Currency> Price, const TOrderSupplier& Supplier,
                                    TDeliveryKind Store)
{
    const double Percent = Store == dkNZOK ? Supplier.FundRebate : Supplier.Rebate;
    if (!Price || Percent == 0)
        return Price;
    if (Percent == 100)
        return Currency(0);
    const double Whole = Price->ToDouble(), Share = Percent / 100;
    return RoundedOnce(Supplier.MultipliesRebate ? Whole * (1 - Share) : Whole / (1 + Share));
}

Currency Rounded(const TOffer& Offer)
{
    return RoundCurrencyTo2(rmHalfUp, *Offer.Price);
}

// The highest price at which this supplier still comes before one who asks Price.
Currency DearestFor(const TOrderSupplier& Supplier, Currency Price)
{
    return RoundedOnce(Supplier.MayBeDearer > 0 ? Price.ToDouble() * (1 + Supplier.MayBeDearer / 100)
                                                : (Price + Supplier.MayBeDearerBy).ToDouble());
}

} // namespace

QHash<int, TListedArticle> ReadPriceList(const TOrderSupplier& Supplier, TDeliveryKind Store,
                                         const QList<int>& Articles)
{
    QString Select = Supplier.IsDistributor ? DistributorList : OthersList;
    Select.replace("{CODE}", NumberFrom("L.SUPPLIER_CODE"))
        .replace("{NZOK_}", Store == dkNZOK ? "NZOK_" : "")
        .replace("{STORE}", Store == dkNZOK ? "NZOK" : "FREE");
    QHash<int, TListedArticle> Listed;
    for (const QString& Items : ListItems(Articles))
        ForEachRow(DM->MainTransaction, Select, {{"ITEMS", Items}, {"SUPPLIER", Supplier.ID}},
                   [&](const TStatement& Row) {
                       const int ID = Row.Value("ARTICLE_ID").toInt();
                       if (Listed.contains(ID))
                           return;
                       Listed.insert(ID, {.Code = Row.Value("SUPPLIER_CODE").toString(),
                                          .Name = Row.Value("NAME").toString(),
                                          .Price = PriceIn(Row, "PRICE"),
                                          .FundPrice = PriceIn(Row, "NZOK_PRICE"),
                                          .IsForFund = !Row.Value("NZOK_CODE").toString().trimmed().isEmpty(),
                                          .IsPromoted = IsTrue(Row.Value("IS_PROMOTED").toString()),
                                          .IsZemmy = Row.Value("ZEMMY_TYPE").toInt() > 0});
                   });
    return Listed;
}

QHash<int, int> ReadPreferredSuppliers(const QList<int>& Articles)
{
    QHash<int, int> Preferred;
    for (const QString& Items : ListItems(Articles))
        ForEachRow(DM->MainTransaction,
                   R"(SELECT P.ARTICLE_ID, P.SUPPLIER_ID
                      FROM SP_LISTED(:ITEMS) I
                      LEFT JOIN ARTICLE_PREF_SUPPLIER P ON P.ARTICLE_ID = CAST(I.ITEM AS INTEGER)
                      WHERE P.SUPPLIER_ID IS NOT NULL)",
                   {{"ITEMS", Items}}, [&](const TStatement& Row) {
                       Preferred.insert(Row.Value("ARTICLE_ID").toInt(), Row.Value("SUPPLIER_ID").toInt());
                   });
    return Preferred;
}

TOffer OfferFrom(const TOrderSupplier& Supplier, const TListedArticle& Listed, TDeliveryKind Store,
                 bool ComparesStores)
{
    const TDeliveryKind Other = Store == dkNZOK ? dkFreeSale : dkNZOK;
    const auto PriceFor = [&](TDeliveryKind In) {
        return AfterRebate(In == dkNZOK ? Listed.FundPrice : Listed.Price, Supplier, In);
    };
    // The fund's price counts when the article has a fund code in the list. Without one it is only taken for
    // want of another price.
    const auto Counts = [&](TDeliveryKind In) { return In != dkNZOK || Listed.IsForFund; };
    TOffer Offer;
    Offer.SupplierID = Supplier.ID;
    Offer.Code = Listed.Code;
    Offer.Name = Listed.Name;
    Offer.IsPromoted = Listed.IsPromoted;
    Offer.IsZemmy = Listed.IsZemmy;
    Offer.Store = Store;
    Offer.Price = PriceFor(Store);
    if (const auto Elsewhere = ComparesStores && Counts(Other) ? PriceFor(Other) : std::nullopt;
        Elsewhere && (!Offer.Price || !Counts(Store) || *Elsewhere < *Offer.Price)) {
        Offer.Store = Other;
        Offer.Price = Elsewhere;
    }
    return Offer;
}

const TOffer* OfferOf(const TOrderLine& Line, int SupplierID)
{
    const auto Found = std::ranges::find(Line.Others, SupplierID, &TOffer::SupplierID);
    return Found == Line.Others.end() ? nullptr : &*Found;
}

const TOffer* ChooseSupplier(const std::vector<TOffer>& Offers, const TOrderSuppliers& Suppliers,
                             int PreferredID, int PresentID)
{
    const auto PricedBy = [&](int ID) -> const TOffer* {
        const auto Found = std::ranges::find(Offers, ID, &TOffer::SupplierID);
        return Found != Offers.end() && Found->Price ? &*Found : nullptr;
    };
    if (const TOffer* Preferred = PricedBy(PreferredID))
        return Preferred;
    const TOffer* Cheapest = PricedBy(PresentID);
    for (const TOffer& Each : Offers)
        if (Each.Price && (!Cheapest || Rounded(Each) < Rounded(*Cheapest)))
            Cheapest = &Each;
    const bool MayBeDearer = std::ranges::any_of(
        Suppliers, [](const TOrderSupplier& Each) { return Each.MayBeDearer > 0 || Each.MayBeDearerBy > 0; });
    if (!Cheapest || !MayBeDearer)
        return Cheapest;
    for (const TOffer& Before : Offers) {
        if (&Before == Cheapest)
            break;
        const TOrderSupplier* Supplier = FindSupplier(Suppliers, Before.SupplierID);
        if (Supplier && Before.Price.value_or(0) > 0 &&
            Rounded(Before) <= DearestFor(*Supplier, Rounded(*Cheapest)))
            return &Before;
    }
    return Cheapest;
}

void CompareSuppliers(const std::vector<TOrderLine*>& Lines, const TOrderSuppliers& Suppliers,
                      const TComparison& How)
{
    QList<int> Articles;
    for (TOrderLine* Line : Lines) {
        Articles += Line->Article.ID;
        Line->Others.clear();
    }
    for (const TOrderSupplier& Supplier : Suppliers) {
        const QHash<int, TListedArticle> Listed = ReadPriceList(Supplier, How.Store, Articles);
        for (TOrderLine* Line : Lines)
            Line->Others.push_back(OfferFrom(Supplier, Listed.value(Line->Article.ID), How.Store,
                                             How.ComparesStores && !Line->More[StaysInStore].toBool()));
    }
    const QHash<int, int> Preferred = ReadPreferredSuppliers(Articles);
    for (TOrderLine* Line : Lines) {
        const int PresentID = Line->Offer.SupplierID, PreferredID = Preferred.value(Line->Article.ID, -1);
        const TOffer* Chosen = How.ChoosesAnew
                                   ? ChooseSupplier(Line->Others, Suppliers, PreferredID, PresentID)
                                   : OfferOf(*Line, PresentID > 0 ? PresentID : PreferredID);
        const std::optional<Currency> LastPrice = Line->Offer.Price;
        const bool KnowsIt = Chosen && !Chosen->Code.isEmpty();
        Line->Offer = Chosen && (Chosen->Price || (KnowsIt && PresentID > 0)) ? *Chosen : TOffer();
        if (Line->Offer.SupplierID > 0 && !Line->Offer.Price)
            Line->Offer.Price = LastPrice; // the supplier's list lacks the price for now
    }
}
