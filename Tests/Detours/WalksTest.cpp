#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/deliveries/document/DeliveryItem.h"
#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/sale/list/MergeSales.h"
#include "Src/stock/inactive/InactiveArticles.h"
#include "Tests/Detours/Events.h"
#include "Tests/Support/Books.h"

#include <random>

// Events happen to one article by chance, in any order. Some are refused, rightly or not. After each, all
// places that tell about the article must agree. TAVORIN_WALKS=100 makes so many walks. A failure tells its
// seed; TAVORIN_WALK repeats only that walk.

namespace {

struct TWalk : TEventfulPharmacy {
    using TEvent = std::pair<const char*, std::function<void()>>;

    TWalk(unsigned Seed, bool IsOfFund) : IsOfFund(IsOfFund), Chance(Seed) {}
    void TestBody() override {}

    int UpTo(int Most) { return 1 + int(Chance() % unsigned(Most)); }
    int AnyOf(const std::vector<int>& IDs)
    {
        Check(!IDs.empty(), "None yet");
        return IDs[Chance() % IDs.size()];
    }

    // Chooses a lot with at least so many packs left: one from the supplier himself, or any.
    int AnyLot(int Packs, bool IsOfSupplier = false)
    {
        std::vector<int> IDs;
        const auto Lots = OpenQuery(R"(SELECT L.ID, FN_FIRST_LOT(L.ID) FIRST_ID
                                       FROM DELIVERY_ITEM L
                                       WHERE L.ARTICLEID = :ID AND L.QUANTITY_LEFT >= :UNITS
                                       ORDER BY L.ID)",
                                    {{"ID", Goods}, {"UNITS", Packs * PackUnits(Goods)}});
        for (; !Lots->IsEof(); Lots->Next())
            if (!IsOfSupplier || Lots->Field(0).AsInteger() == Lots->Field(1).AsInteger())
                IDs.push_back(Lots->Field(0).AsInteger());
        return AnyOf(IDs);
    }

    void ReplaceGoods()
    {
        Check(Goods == Old, "Once is enough");
        ChangeDatabase({}, [&] {
            ExecSQL("UPDATE ARTICLE SET IS_SALABLE = 'F' WHERE ID = :ID", {{"ID", Old}});
        });
        TArticleSuccession{{Old}, {Heir}}.Transfer();
        Goods = Heir;
    }

    void HalvePacks()
    {
        Check(PackUnits(Goods) == 10, "Once is enough");
        for (const int ID : {Old, Heir, Other})
            ChangePacks(ID, 20);
    }

    double Sum(const QString& What, const QString& From)
    {
        return GetQueryValue("SELECT CAST(SUM(" + What + ") AS NUMERIC(18, 2)) FROM " + From +
                                 QString(" IN (%1, %2, %3)").arg(Old).arg(Heir).arg(Other),
                             From.contains(":FIRST_DAY") ? TParams{{"FIRST_DAY", First}, {"LAST_DAY", Last}}
                                                         : TParams{})
            .toDouble();
    }

    QString Disagreement()
    {
        QStringList Faults = FaultsInBooks(Pharmacy.Database());
        const auto Same = [&](const char* What, double One, double Another, double Rounding = 0.005) {
            if (qAbs(One - Another) > Rounding)
                Faults += QString("%1: %2 and %3").arg(What).arg(One).arg(Another);
        };
        const QString Sold = "SP_SPR_STAT_NA_PRODAVBITE(:FIRST_DAY, :LAST_DAY + 1) WHERE ARTICLE_ID";
        Same(
            "packs on the shelf and at the agency",
            Sum("L.QUANTITY_LEFT * 1E0 / M.FACTOR",
                "DELIVERY_ITEM L JOIN MEASURE M ON M.ARTICLE_ID = L.ARTICLEID AND M.IS_ATOMIC = 'T' WHERE L.ARTICLEID"),
            Sum("MOVED * 1E0 / ATOMIC_FACTOR",
                "SP_SPR_SESPA_PERIOD_REPORT(:FIRST_DAY, :LAST_DAY, 0, 0) WHERE ARTICLE_ID"));
        Same(
            "worth of what was bought and not sold, and of the stock",
            Sum("TOTAL_BUY_PRICE",
                "SP_SPR_STAT_NA_DOST_PO_POZICII(:FIRST_DAY, :LAST_DAY) WHERE NOT IS_TRANSFER AND ARTICLE_ID") -
                Sum("COST", Sold),
            Sum("L.QUANTITY_LEFT * 1E0 / M.FACTOR * (L.BUY_PRICE + (SELECT DELTA_PRICE FROM "
                "SP_SPR_ARTICLE_PRICE_COR(CURRENT_DATE, L.ID)))",
                "DELIVERY_ITEM L JOIN MEASURE M ON M.ARTICLE_ID = L.ARTICLEID AND M.IS_ATOMIC = 'T' WHERE L.ARTICLEID"),
            0.3);
        Same("demanded and sold",
             Sum("UNITS", "(SELECT * FROM SP_DEMAND(1, :FIRST_DAY, :LAST_DAY) UNION ALL "
                          "SELECT * FROM SP_DEMAND(2, :FIRST_DAY, :LAST_DAY)) WHERE ARTICLE_ID"),
             Sum("QUANTITY", Sold));
        if (IsOfFund) {
            const TClaimSums Claim = TFundClaim(DM->MainTransaction, HalfMonth, Last)
                                         .Sums([this](const auto&, const TFundClaim::TLine& Line) {
                                             return Line.ArticleID == Old || Line.ArticleID == Heir;
                                         });
            const QString Claimed = R"(SP_SPR_STAT_NA_PRODAVBITE(:FIRST_DAY, :LAST_DAY + 1) V
                                       JOIN SALE_ITEM I ON I.ID = V.SALE_ITEM_ID
                                       JOIN SALE S ON S.ID = I.SALE_ID
                                       WHERE S.SALE_TYPE_ID = 2 AND S.CUSTOMER_ID > 0 AND I.ARTICLE_ID)";
            Same("claimed from the fund and sold", Claim.Fund.ToDouble(), Sum("V.FUND", Claimed));
            Same("paid by patients in the claim and at the counter", (Claim.Paid - Claim.Fund).ToDouble(),
                 Sum("V.CLIENT", Claimed));
        }
        return Faults.join("; ");
    }

    // Walks until something disagrees. Answers the steps and the disagreement, or nothing when there is none.
    QString Walk(const std::vector<TEvent>& Events, int Steps)
    {
        QStringList Past;
        for (int Step = 0; Step < Steps; ++Step) {
            const auto& [Name, Happen] = Events[Chance() % Events.size()];
            try {
                Happen();
                Past += Name;
            } catch (const EError&) {
                continue; // the event isn't possible now
            }
            if (const QString Fault = Disagreement(); !Fault.isEmpty())
                return Past.join(", ") + ": " + Fault;
        }
        return {};
    }

    const bool IsOfFund;
    std::mt19937 Chance;
    const TNewGoods Like{.UnitsInPack = 10, .IsOfFund = IsOfFund, .AgencysCode = "DRUG-X"};
    const int Heir = NewGoods(Like), Old = NewGoods(Like), Other = NewGoods(Like);
    int Goods = Old;
    std::vector<int> Sales;
};

QString WalkAtTheCounter(unsigned Seed)
{
    TWalk My(Seed, false);
    int Patron = NewPatron();
    const int Heir = NewPatron();
    Receive(My.Goods, {.Packs = 200, .BuyPrice = 6});
    Receive(My.Goods, {.Packs = 100, .Store = dkConsignment});
    const auto Sell = [&](int ArticleID, const QString& Quantity) {
        My.Sales.push_back(::Sell(ArticleID, Quantity, {Patron}));
    };
    return My.Walk(
        {{"sold", [&] { Sell(My.Goods, QString::number(My.UpTo(4))); }},
         {"parts sold", [&] { Sell(My.Goods, QString("1/%1").arg(PackUnits(My.Goods) / 2)); }},
         {"other goods sold", [&] { Sell(My.Other, "1"); }},
         {"a pack returned", [&] { TakeBack(My.AnyOf(My.Sales), 1); }},
         {"all returned", [&] { TakeBack(My.AnyOf(My.Sales)); }},
         {"voided", [&] { VoidSale(My.AnyOf(My.Sales)); }},
         {"invoiced", [&] { InvoiceSale(My.AnyOf(My.Sales)); }},
         {"sales merged",
          [&] {
              const int First = My.AnyOf(My.Sales), Second = My.AnyOf(My.Sales);
              Check(First != Second, "The same");
              std::erase(My.Sales, MergeSales({First, Second}) == First ? Second : First);
          }},
         {"sold from a protocol", [&] { My.Sales.push_back(SellFromProtocol(My.AnyLot(2), 2, Patron)); }},
         {"received", [&] { Receive(My.Goods, {.Packs = 5, .BuyPrice = 3 + My.UpTo(3), .SalePrice = 8}); }},
         {"a pack less received", [&] { CorrectLot(My.AnyLot(2, true), {.Packs = -1}); }},
         {"credited", [&] { CorrectLot(My.AnyLot(0, true), {.Price = Currency(-0.5)}); }},
         {"a pack more received",
          [&] {
              EditLot(My.AnyLot(0, true),
                      [](TDeliveryItem& Line) { Line.ChangeQuantity(Line.QUANTITY + Line.Factor()); });
          }},
         {"moved", [&] { MoveLot(My.AnyLot(2), 2, KindOfStore(My.UpTo(3))); }},
         {"moved to other goods", [&] { MoveLot(My.AnyLot(2), 2, dkFreeSale, My.Other); }},
         {"article replaced", [&] { My.ReplaceGoods(); }},
         {"packs changed", [&] { My.HalvePacks(); }},
         {"customers merged",
          [&] {
              Check(Patron != Heir, "Once is enough");
              MergeCustomerInto(Patron, Heir);
              Patron = Heir;
          }}},
        40);
}

QString WalkWithTheFund(unsigned Seed)
{
    TWalk My(Seed, true);
    const int Patient = NewPatron("8001010008"), Patron = NewPatron();
    Receive(My.Goods, {.Packs = 300, .BuyPrice = 6, .SalePrice = 10, .Store = dkNZOK});
    std::vector<int> Unconfirmed;
    const auto Units = [&] { return PackUnits(My.Goods); };
    return My.Walk(
        {{"prescribed", [&] { My.Sales.push_back(Prescribe(My.Goods, My.UpTo(3) * Units(), Patient)); }},
         {"parts prescribed", [&] { My.Sales.push_back(Prescribe(My.Goods, Units() * 3 / 2, Patient)); }},
         {"given without a prescription", [&] { Unconfirmed.push_back(Prescribe(My.Goods, Units(), -1)); }},
         {"confirmed",
          [&] {
              const int Sale = My.AnyOf(Unconfirmed);
              ConfirmPrescription(Sale, Patient);
              std::erase(Unconfirmed, Sale);
              My.Sales.push_back(Sale);
          }},
         {"returned", [&] { TakeBack(My.AnyOf(My.Sales)); }},
         {"voided", [&] { VoidSale(My.AnyOf(My.Sales)); }},
         {"received and moved in",
          [&] { MoveLot(Receive(My.Goods, {.Packs = 5, .SalePrice = 10}), 5, dkNZOK); }},
         {"moved out", [&] { MoveLot(My.AnyLot(2), 2, dkFreeSale); }},
         {"sold", [&] { Sell(My.Goods, "1", {Patron}); }},
         {"article replaced", [&] { My.ReplaceGoods(); }},
         {"packs changed", [&] { My.HalvePacks(); }}},
        30);
}

class Walks : public testing::Test {
protected:
    static void Walk(QString (*Once)(unsigned Seed))
    {
        const int Only = qEnvironmentVariableIntValue("TAVORIN_WALK"),
                  Walks = qMax(2, qEnvironmentVariableIntValue("TAVORIN_WALKS"));
        for (int Seed = qMax(1, Only); Seed <= (Only ? Only : Walks); ++Seed)
            EXPECT_EQ(Once(unsigned(Seed)), "") << "TAVORIN_WALK=" << Seed;
    }
};

} // namespace

TEST_F(Walks, AtTheCounterLeaveBooksThatAgree)
{
    Walk(WalkAtTheCounter);
}

TEST_F(Walks, WithTheFundLeaveBooksThatAgree)
{
    Walk(WalkWithTheFund);
}
