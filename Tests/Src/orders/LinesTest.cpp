#include "Library/values/Rounding.h"
#include "Src/core/documents/Denials.h"
#include "Src/core/ProgramClock.h"
#include "Src/orders/lines/Proposal.h"
#include "Tests/Support/OpenPharmacy.h"

namespace {

TOrderPeriod Days(int Back)
{
    return {N18Date().addDays(-Back).startOfDay(), N18Date().startOfDay()};
}

TEST(Offers, AStepGivesItsPriceWhenItIsReached)
{
    const std::vector<TPromotionStep> Rising{{10, 5}, {20, 8}}, Gap{{5, 4}, {}, {20, 9}},
        Falling{{20, 9}, {10, 6}};
    struct {
        const char* Price;
        double Discount;
        std::vector<TPromotionStep> Steps;
        int Ordered, Shown;
        const char* Expected;
    } Cases[] = {
        {"10", 5, {{3, 10}}, 3, 3, "9.54"},
        {"11", 10, {{5, 15}}, 6, 5, "10.524"},
        {"12", 5, {{1, 10}}, 1, 1, "11.46"},
        {"10", 3, Rising, 5, 10, "10"}, // the next step is shown before it is reached
        {"10", 3, Rising, 15, 10, "9.804"},
        {"10", 3, Rising, 25, 20, "9.528"},
        {"10", 3, Gap, 10, 5, "9.9"},
        {"10", 3, Falling, 15, 10, "9.708"},
        {"10", 10, Rising, 25, 20, "10"}, // the regular discount is higher
        {"10", 3, {}, 25, 0, "10"},
    };
    for (const auto& Case : Cases) {
        TOffer Offer;
        Offer.Price = Currency::FromString(Case.Price);
        Offer.Discount = Case.Discount;
        Offer.Steps = Case.Steps;
        Offer.ShowsFirstStep = true;
        const TPromotionStep* Shown = Offer.ShownStepFor(Case.Ordered);
        EXPECT_EQ(Shown ? Shown->From : 0, Case.Shown) << Case.Ordered;
        EXPECT_EQ(Offer.PriceFor(Case.Ordered)->ToString().toStdString(), Case.Expected) << Case.Ordered;
    }
}

// The quantity sold from one day to another, both included, computed from the documents of a single article.
int Sold(int ArticleID, int SaleType, QDate From, QDate To)
{
    const TParams Period{
        {"ID", ArticleID}, {"TYPE", SaleType}, {"FIRST_DAY", From}, {"NEXT_DAY", To.addDays(1)}};
    const int Sold = GetQueryValue(
                         R"(
        SELECT SUM(SI.GIVEN_QUANTITY)
        FROM SALE_ITEM SI
        INNER JOIN SALE S ON S.ID = SI.SALE_ID
        WHERE SI.ARTICLE_ID = :ID AND S.SALE_TYPE_ID = :TYPE AND S.SALE_DATE >= :FIRST_DAY
            AND S.SALE_DATE < :NEXT_DAY)",
                         Period)
                         .toInt();
    const int Corrected = GetQueryValue(
                              R"(
        SELECT SUM(SCI.DELTA_QUANTITY)
        FROM SALE_COR_ITEM SCI
        INNER JOIN SALE_ITEM SI ON SI.ID = SCI.SALE_ITEM_ID
        INNER JOIN SALE S ON S.ID = SI.SALE_ID
        WHERE SI.ARTICLE_ID = :ID AND S.SALE_TYPE_ID = :TYPE AND S.SALE_DATE >= :FIRST_DAY
            AND S.SALE_DATE < :NEXT_DAY)",
                              Period)
                              .toInt();
    constexpr int FundCodesTransfer = -100; // the customer in its protocols
    const bool WithTransfers = GeneralOptions->UseAutoTransferQuantitiesInOrders();
    const TParams Transfers{{"WITH_TRANSFERS", WithTransfers ? 1 : 0},
                            {"CODES_TRANSFER", FundCodesTransfer},
                            {"STORE_TRANSFER", GeneralOptions->AutoTransferCustomerID()}};
    const int Returned = GetQueryValue(R"(
        SELECT SUM(ICI.QUANTITY)
        FROM INV_COR_ITEM ICI
        INNER JOIN INV_COR IC ON IC.ID = ICI.INV_COR_ID
        INNER JOIN DELIVERY_ITEM DI ON DI.ID = ICI.DELIVERY_ITEM_ID
        INNER JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
        WHERE DI.ARTICLEID = :ID AND IIF(D.DEL_TYPE_ID = 2, 2, 1) = IIF(:TYPE = 1, 1, 2)
          AND IIF(IC.DOCUMENT_TYPE_ID = 9, 10, IC.DOCUMENT_TYPE_ID)
              IN (SELECT DOCUMENT_TYPE_ID FROM DELIVERY_ORDER_INV_SETTINGS WHERE IS_ACTIVE = 'T')
          AND IC.DOCUMENT_DATE >= :FIRST_DAY AND IC.DOCUMENT_DATE < :NEXT_DAY
          AND (:WITH_TRANSFERS = 1 OR COALESCE(IC.CUSTOMER_ID, -1) = -1
               OR IC.CUSTOMER_ID NOT IN (:CODES_TRANSFER, :STORE_TRANSFER)))",
                                       Period + Transfers)
                             .toInt();
    return Sold + Corrected - Returned;
}

class OrderLines : public TOpenPharmacyTest {
protected:
    static int Demanded(int Store, const TOrderPeriod& Period, int ArticleID)
    {
        return GetQueryValue(
                   "SELECT UNITS FROM SP_DEMAND(:STORE, :FROM_TIME, :TO_TIME) WHERE ARTICLE_ID = :ID",
                   {{"STORE", Store}, {"FROM_TIME", Period.From}, {"TO_TIME", Period.To}, {"ID", ArticleID}})
            .toInt();
    }
};

TEST_F(OrderLines, DemandIsWhatAnArticleSold)
{
    Change("UPDATE DELIVERY_ORDER_INV_SETTINGS SET IS_ACTIVE = 'T'");
    const int Receiver = There("SELECT FIRST 1 CUSTOMER_ID FROM INV_COR WHERE CUSTOMER_ID > 0").toInt();
    for (const bool WithTransfers : {true, false}) {
        General.SetUseAutoTransferQuantitiesInOrders(WithTransfers);
        General.SetAutoTransferCustomerID(Receiver);
        General.Save();
        for (const int Store : {1, 2}) {
            const TOrderPeriod Period = Days(90);
            int All = 0;
            for (const auto Articles = OpenQuery("SELECT ID FROM ARTICLE"); !Articles->IsEof();
                 Articles->Next()) {
                const int ID = (*Articles)["ID"].AsInteger();
                const int Each = Sold(ID, Store, Period.From.date(), Period.To.date());
                ASSERT_EQ(Demanded(Store, Period, ID), Each) << ID;
                All += Each;
            }
            EXPECT_GT(All, 0);
        }
    }
}

TEST_F(OrderLines, WhoOrdersTwiceADayGetsEachSaleOnce)
{
    const QVariantList Sale = GetQueryValue(R"(
        SELECT FIRST 1 S.SALE_DATE, I.ARTICLE_ID
        FROM SALE S
        JOIN SALE_ITEM I ON I.SALE_ID = S.ID
        WHERE S.SALE_TYPE_ID = 1
        ORDER BY S.SALE_DATE DESC)")
                                  .toList();
    const QDateTime Noon = Sale[0].toDateTime(), Start = Noon.date().startOfDay();
    const int ID = Sale[1].toInt();
    const int Morning = Demanded(1, {Start, Noon}, ID), Evening = Demanded(1, {Noon, Start}, ID);
    EXPECT_GT(Evening, 0);
    EXPECT_EQ(Morning + Evening, Demanded(1, {Start, Start}, ID));
}

TEST_F(OrderLines, AreProposedForTheChosenGroupsAndProducers)
{
    const auto Proposed = [](const QList<int>& Groups, const QList<int>& Producers) {
        TOrderParams Params;
        Params.Demand = edSales;
        Params.Period = Days(60);
        Params.Groups = Groups;
        Params.Producers = Producers;
        TOrderLines Lines;
        Propose(Params, Lines);
        QSet<int> IDs;
        for (const TOrderLine& Line : Lines)
            IDs += Line.Article.ID;
        return IDs;
    };
    const QSet<int> All = Proposed({}, {});
    const QVariantList First =
        GetQueryValue("SELECT GROUP_ID, PRODUCER_ID FROM ARTICLE WHERE ID = :ID", {{"ID", *All.begin()}})
            .toList();
    const int Group = First[0].toInt(), Producer = First[1].toInt();
    QSet<int> OfGroup, OfProducer;
    for (const int ID : All) {
        const QVariantList Of =
            GetQueryValue("SELECT GROUP_ID, PRODUCER_ID FROM ARTICLE WHERE ID = :ID", {{"ID", ID}}).toList();
        if (Of[0] == Group)
            OfGroup += ID;
        if (Of[1] == Producer)
            OfProducer += ID;
    }
    EXPECT_LT(OfGroup.size(), All.size());
    QList<int> Many{Group}; // a pharmacy may select hundreds of groups
    for (int ID = 10000; Many.size() < 300; ++ID)
        Many += ID;
    EXPECT_EQ(Proposed({Group}, {}), OfGroup);
    EXPECT_EQ(Proposed(Many, {}), OfGroup);
    EXPECT_EQ(Proposed({}, {Producer}), OfProducer);
    EXPECT_EQ(Proposed({Group}, {Producer}), OfGroup & OfProducer);
}

TEST_F(OrderLines, WhatIsProposedHasTheFiguresOfWhatIsAddedByHand)
{
    LogDenial(1, dkFreeSale, N18Now());
    LogDenial(1, dkFreeSale, N18Now());
    int ForFund = 0;
    for (const TDeliveryKind Store : {dkFreeSale, dkNZOK})
        for (const EDemand Demand : {edReserves, edSales, edSalesLessStock, edRefusals}) {
            TOrderParams Params;
            Params.Store = Store;
            Params.Demand = Demand;
            Params.Period = Days(60);
            TOrderLines Lines;
            Propose(Params, Lines);
            EXPECT_TRUE(Lines.Count() > 0 || Store == dkNZOK) << Demand;
            ForFund += Store == dkNZOK ? Lines.Count() : 0;
            QList<int> IDs;
            for (const TOrderLine& Line : Lines)
                IDs += Line.Article.ID;
            const std::vector<TOrderedArticle> Read = ReadArticles(Params, IDs);
            ASSERT_EQ(Read.size(), static_cast<size_t>(Lines.Count()));
            for (const TOrderedArticle& Article : Read) {
                const TOrderLine& Line = *Lines.FindArticle(Article.ID);
                EXPECT_EQ(Article, Line.Article) << Article.ID;
                EXPECT_EQ(Article.BuyPrice, RoundCurrencyTo2(rmHalfUp, GetLastBuyPrice(Article.ID, Store)));
                const double Wanted = Demand == edReserves
                                          ? qMax(*Article.MinReserve, *Article.MaxReserve) - Article.Left
                                      : Demand == edSales          ? Article.Sold
                                      : Demand == edSalesLessStock ? Article.Sold - Article.Left
                                                                   : Line.Ordered;
                EXPECT_GE(Line.Ordered, Wanted);
                EXPECT_LT(Line.Ordered - 1, Wanted);
            }
        }
    EXPECT_GT(ForFund, 0);
}

TEST_F(OrderLines, NameTheCheapestSupplierOfThoseWhoWerePaid)
{
    TOrderParams Params;
    Params.BestPrices = Days(200);
    const TOrderedArticle Cheapest = ReadArticles(Params, {7})[0];
    EXPECT_LT(Cheapest.BuyPrice, ReadArticles({}, {7})[0].BuyPrice);
    Change(
        "UPDATE DELIVERY_ITEM SET BUY_PRICE = 0 WHERE ID = (SELECT MAX(ID) FROM DELIVERY_ITEM WHERE ARTICLEID = 7)");
    EXPECT_EQ(ReadArticles(Params, {7})[0].Supplier, Cheapest.Supplier) << "the last packs came free";
}

} // namespace
