#include "Src/orders/chain/SiteStock.h"

#include "Platform/db/Statement.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/ProgramClock.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/verification/packs/PackRegistry.h"

#include <algorithm>

static constexpr int SignatureLength = 20; // a longer signature is cut when it is stored

TSiteStocks::TSiteStocks()
    : TObjectList({
          {"PHARM_NAME", [](const TSiteStock& Site) { return Site.Site; }, 100},
          {"QUANTITY_LEFT_PACKS", [](const TSiteStock& Site) { return Site.Left; }},
          {"MIN_EXPIRY_DATE",
           [](const TSiteStock& Site) {
               return Site.Expiry.isValid() ? std::optional(Site.Expiry) : std::nullopt;
           }},
          {"QUANTITY_SOLD_PACKS", [](const TSiteStock& Site) { return Site.Sold; }},
          {"QUANTITY_ORDERED_PACKS", [](const TSiteStock& Site) { return Site.Ordered; },
           [](TSiteStock& Site, const QVariant& Typed) { Site.Order(Typed.toDouble()); }},
      })
{}

int TSiteStocks::Ordered() const
{
    int Packs = 0;
    for (const TSiteStock& Site : *this)
        Packs += Site.Ordered;
    return Packs;
}

void TSiteStocks::Distribute(int Packs)
{
    int Missing = Packs - Ordered();
    for (TSiteStock& Site : *this) {
        const int Taken = qBound(0, Missing, Site.Free());
        Site.Ordered += Taken;
        Missing -= Taken;
    }
}

void TChainStock::Forget()
{
    if (QueryHasRows("SELECT 1 FROM ORDER_CHAIN_INFO WHERE ORDER_SIGNATURE = :SIGNATURE",
                     {{"SIGNATURE", FOrder.Signature.left(SignatureLength)}}))
        DeleteOrderChainInfo(FOrder.Signature);
}

TParams TChainStock::Of(const TParams& More) const
{
    return TParams{{"CLIENT", LocalClientID()}, {"SIGNATURE", FOrder.Signature.left(SignatureLength)}} + More;
}

TParams TChainStock::InStore(const TParams& More) const
{
    return Of({{"STORE", StoreID(FOrder.Params.Store)}}) + More;
}

const TOrderChainSites& TChainStock::Sites()
{
    if (!FSites)
        FSites = OrderChainSites();
    return *FSites;
}

QString TChainStock::NameOf(int PharmID)
{
    for (const auto& [ID, Name] : Sites().Pharmacies)
        if (ID == PharmID)
            return Name;
    return QString::number(PharmID);
}

void TChainStock::Ask(const QList<int>& Articles)
{
    const QDate Today = N18Date();
    LoadOrderChainArticlesInfo(
        {.ArticleIDs = Articles,
         .PharmacyIDs = Sites().OrderPharmacyIDs,
         .Signature = FOrder.Signature,
         .LocalClientID = LocalClientID(),
         .From = Today.addDays(-GeneralOptions->ChainOrderSalesDaysPeriod()).startOfDay(),
         .To = Today.endOfDay()});
}

QHash<int, TChainStock::TTotal> TChainStock::Totals() const
{
    QHash<int, TTotal> Totals;
    ForEachRow(
        DM->MainTransaction,
        R"(SELECT ARTICLE_ID, SUM(QUANTITY_LEFT_PACKS) LEFT_PACKS, SUM(QUANTITY_ORDERED_PACKS) ORDERED_PACKS
           FROM ORDER_CHAIN_STOCK
           WHERE LOCAL_CLIENT_ID = :CLIENT AND ORDER_SIGNATURE = :SIGNATURE AND STORE = :STORE
           GROUP BY ARTICLE_ID)",
        InStore(), [&](const TStatement& Row) {
            Totals.insert(Row.Value("ARTICLE_ID").toInt(),
                          {Row.Value("LEFT_PACKS").toDouble(), Row.Value("ORDERED_PACKS").toDouble()});
        });
    return Totals;
}

void TChainStock::Load(int ArticleID, TSiteStocks& Stocks)
{
    Stocks.Clear();
    ForEachRow(DM->MainTransaction,
               R"(SELECT *
                  FROM ORDER_CHAIN_STOCK
                  WHERE LOCAL_CLIENT_ID = :CLIENT AND ORDER_SIGNATURE = :SIGNATURE AND STORE = :STORE
                        AND ARTICLE_ID = :ARTICLE AND QUANTITY_LEFT_PACKS > 0
                  ORDER BY MIN_EXPIRY_DATE NULLS LAST, QUANTITY_SOLD_PACKS, PHARM_ID)",
               InStore({{"ARTICLE", ArticleID}}), [&](const TStatement& Row) {
                   TSiteStock& Stock = Stocks.Add();
                   Stock.PharmID = Row.Value("PHARM_ID").toInt();
                   Stock.Site = NameOf(Stock.PharmID);
                   Stock.Left = Row.Value("QUANTITY_LEFT_PACKS").toDouble();
                   Stock.Sold = Row.Value("QUANTITY_SOLD_PACKS").toDouble();
                   Stock.Expiry = Row.Value("MIN_EXPIRY_DATE").toDate();
                   Stock.Order(Row.Value("QUANTITY_ORDERED_PACKS").toDouble());
               });
}

void TChainStock::Save(int ArticleID, const TSiteStocks& Stocks)
{
    ChangeDatabase({}, [&] {
        for (const TSiteStock& Stock : Stocks)
            ExecSQL(R"(UPDATE ORDER_CHAIN_INFO
                       SET QUANTITY_ORDERED = :PACKS * COALESCE(
                           (SELECT FACTOR FROM MEASURE WHERE ARTICLE_ID = :ARTICLE AND IS_ATOMIC = 'T'), 1)
                       WHERE LOCAL_CLIENT_ID = :CLIENT AND ORDER_SIGNATURE = :SIGNATURE AND ARTICLE_ID = :ARTICLE
                             AND PHARM_ID = :PHARMACY)",
                    Of({{"ARTICLE", ArticleID}, {"PHARMACY", Stock.PharmID}, {"PACKS", Stock.Ordered}}));
    });
}

void TChainStock::Clear(int ArticleID)
{
    ChangeDatabase({}, [&] {
        ExecSQL(R"(UPDATE ORDER_CHAIN_INFO SET QUANTITY_ORDERED = 0
                   WHERE LOCAL_CLIENT_ID = :CLIENT AND ORDER_SIGNATURE = :SIGNATURE AND ARTICLE_ID = :ARTICLE)",
                Of({{"ARTICLE", ArticleID}}));
    });
}

void TChainStock::Sent(int PharmID)
{
    ChangeDatabase({}, [&] {
        ExecSQL(R"(UPDATE ORDER_CHAIN_INFO SET QUANTITY_ORDERED = 0
                   WHERE LOCAL_CLIENT_ID = :CLIENT AND ORDER_SIGNATURE = :SIGNATURE AND PHARM_ID = :PHARMACY)",
                Of({{"PHARMACY", PharmID}}));
    });
}

TKeyItems TChainStock::Ordered()
{
    TKeyItems Found;
    ForEachRow(DM->MainTransaction,
               R"(SELECT DISTINCT PHARM_ID
                  FROM ORDER_CHAIN_INFO
                  WHERE LOCAL_CLIENT_ID = :CLIENT AND ORDER_SIGNATURE = :SIGNATURE AND QUANTITY_ORDERED > 0
                  ORDER BY PHARM_ID)",
               Of(), [&](const TStatement& Row) {
                   const int ID = Row.Value("PHARM_ID").toInt();
                   Found.push_back({NameOf(ID), ID});
               });
    return Found;
}

std::unique_ptr<TQuery> TChainStock::OpenGoodsOf(int PharmID) const
{
    return OpenQuery(R"(SELECT C.*, A.CYR_NAME ARTICLE_NAME, Z.NZOK_CODE ARTICLE_NZOK_CODE
                        FROM ORDER_CHAIN_STOCK C
                        LEFT JOIN ARTICLE A ON A.ID = C.ARTICLE_ID
                        LEFT JOIN ARTICLE_NZOK Z ON Z.ID = C.ARTICLE_ID
                        WHERE C.LOCAL_CLIENT_ID = :CLIENT AND C.ORDER_SIGNATURE = :SIGNATURE AND C.STORE = :STORE
                              AND C.PHARM_ID = :PHARMACY AND C.QUANTITY_ORDERED_PACKS > 0
                        ORDER BY C.ARTICLE_ID)",
                     InStore({{"PHARMACY", PharmID}}));
}
