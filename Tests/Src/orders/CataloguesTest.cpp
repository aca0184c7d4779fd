#include "Platform/values/LocalDateTime.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/deliveries/suppliers/SupplierCatalogue.h"
#include "Src/orders/catalogues/PromotionsForm.h"
#include "Src/orders/catalogues/RefreshCatalogue.h"
#include "Src/orders/catalogues/TargetAction.h"
#include "Src/orders/lines/Catalogue.h"
#include "Src/orders/services/ServiceSettings.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Peers/orders/OrderingService.h"
#include "Tests/Support/OpenPharmacy.h"

namespace {

using EDialect = TOrderingService::EDialect;

constexpr int DistributorID = 2, PlainID = 4;

class SupplierCatalogues : public TOpenPharmacyTest {
protected:
    // Stores the supplier's service and the settings by which it accepts the pharmacy.
    static void Know(const TOrderingService& Service, int SupplierID)
    {
        TWSOrderSettings Settings;
        Settings.LoadForSupplier(SupplierID);
        Settings.SetServerURL1(Service.Address());
        Settings.SetUserName(Service.User);
        Settings.SetPwd(Service.Password);
        Settings.SetCustomerCode(Service.Customer);
        Settings.Save();
        GeneralOptions->SetArticleDescriptionUserName(Service.User);
        GeneralOptions->SetArticleDescriptionPassword(TSecret(Service.Password));
        GeneralOptions->SetArticleDescriptionAddress(Service.Address().chopped(qstrlen("/orders")));
    }

    static TOffer Offered(int SupplierID, TDeliveryKind Store, const QString& Code)
    {
        const auto Found = OpenCatalogue(SupplierID, Store)->Find(EBy::Code, {Code});
        return Found.empty() ? TOffer() : Found[0];
    }
};

} // namespace

TEST_F(SupplierCatalogues, AreReplacedByWhatTheServiceOffers)
{
    TOrderingService Service(EDialect::Plain);
    Know(Service, PlainID);
    for (int Round = 0; Round < 2; ++Round)
        RefreshSupplierCatalogue(PlainID);
    EXPECT_EQ(RowsOf("SUPPLIER_ARTICLE WHERE SUPPLIER_ID = 4"), 5);
    EXPECT_EQ(RowsOf("ARTICLE_SUPPLIER WHERE SUPPLIER_ID = 4"), 5);
    EXPECT_TRUE(GetWSOrderLastNomUpdateDate(PlainID).isValid());
    const TOffer Offer = Offered(PlainID, dkNZOK, "100030");
    EXPECT_EQ(Offer.Name, "Кардиолевин & Ко 10 мг \"х 30\"");
    EXPECT_EQ(Offer.Price, Currency::FromUnits(8'1000));
    EXPECT_EQ(Offer.StepFor(5)->Discount, 12);
    EXPECT_FALSE(Offer.IsOpiate);
    EXPECT_TRUE(Offered(PlainID, dkFreeSale, "100099").IsOpiate);
}

TEST_F(SupplierCatalogues, OfTheDistributorBringHisPromotionsAndTargetActions)
{
    TOrderingService Service(EDialect::Distributor);
    Service.Goods.push_back(Service.Goods[3]); // another article with the fund's same code
    Service.Goods.back().Code = "100031";
    Know(Service, DistributorID);
    RefreshSupplierCatalogue(DistributorID);
    EXPECT_EQ(RowsOf("ARTICLE_ORVEL"), 6);
    EXPECT_EQ(RowsOf("ARTICLE_ORVEL WHERE NZOK_CODE = 'CF141'"), 1);
    EXPECT_EQ(RowsOf("ARTICLE_SUPPLIER WHERE SUPPLIER_ID = 2 AND NZOK_CODE = 'CF141'"), 2);
    EXPECT_EQ(RowsOf("ACTION_ARTICLE_ORVEL2 WHERE REBATE_ARTICLE_ID1 = 100003"), 1);
    const TOffer Offer = Offered(DistributorID, dkFreeSale, "100003");
    ASSERT_TRUE(Offer.StepFor(10));
    EXPECT_EQ(Offer.StepFor(10)->FreePacks, 1);
    EXPECT_EQ(Offer.StepFor(10)->FreeArticle, "Ибрелан 400 мг табл. х 20");
    EXPECT_EQ(Offered(DistributorID, dkFreeSale, "100001").Price, Currency::FromUnits(3'9900));
}

TEST_F(SupplierCatalogues, StayAsTheyWereWhenARefreshFails)
{
    TOrderingService Service(EDialect::Plain);
    Know(Service, PlainID);
    const int Before = RowsOf("SUPPLIER_ARTICLE WHERE SUPPLIER_ID = 4");
    const QDateTime Last = GetWSOrderLastNomUpdateDate(PlainID);
    Service.Fail(TOrderingService::EFault::HalfReply, 1);
    EXPECT_REFUSAL(RefreshSupplierCatalogue(PlainID), "Грешка при получаване на данни");
    EXPECT_EQ(RowsOf("SUPPLIER_ARTICLE WHERE SUPPLIER_ID = 4"), Before);
    EXPECT_EQ(GetWSOrderLastNomUpdateDate(PlainID), Last);
    RefreshSupplierCatalogue(PlainID);
    EXPECT_EQ(RowsOf("SUPPLIER_ARTICLE WHERE SUPPLIER_ID = 4"), 5);
}

TEST_F(SupplierCatalogues, ShowTheirPromotionsToOrderFrom)
{
    Change("UPDATE ACTION_ARTICLE_ORVEL SET QUANTITY1 = 0, QUANTITY2 = 5, QUANTITY3 = 10 WHERE ID = 100007");
    Change("UPDATE OR INSERT INTO ACTION_ARTICLE_ORVEL (ID, QUANTITY2, QUANTITY3) VALUES (100007, 5, 10)");
    TPromotedChoice Choice{.SupplierID = DistributorID, .IsDistributor = true};
    TPromotionsForm Form(Choice, ReadPromoted(Choice));
    TDataSet& Goods = *Form.dgrArticles->DataSet();
    ASSERT_TRUE(Goods.Locate("ID", "100007"));
    const auto Type = [&](const char* Field, const QVariant& Value) {
        Goods.Edit();
        Goods[Field] = Value;
        Goods.Post();
        return Form.Marked();
    };
    auto Marked = Type("IS_MARKED", true);
    ASSERT_EQ(Marked.size(), 1U);
    EXPECT_EQ(Marked[0].Code, "100007");
    EXPECT_EQ(Marked[0].Quantity, 5);
    EXPECT_EQ(Type("QUANTITY_ORDERED", 12)[0].Quantity, 12);
    EXPECT_TRUE(Type("IS_MARKED", false).empty());
    EXPECT_EQ(Type("IS_MARKED", true)[0].Quantity, 12) << "unmarking keeps the quantity";
    EXPECT_TRUE(Type("QUANTITY_ORDERED", -3).empty());

    // Another supplier has one promotion for a quantity, and a text for each store.
    Change("UPDATE SUPPLIER_ARTICLE SET PROMO_DESCRIPTION_FREE = NULL, PROMO_DESCRIPTION_NZOK = NULL");
    Change("UPDATE SUPPLIER_ARTICLE SET PROMO_DESCRIPTION_FREE = '12+1', PROMO_QUANTITY = 12 "
           "WHERE SUPPLIER_ID = 4 AND SUPPLIER_ARTICLE_ID = 'L-7'");
    Choice = {.SupplierID = PlainID};
    std::vector<TPromoted> Offered = ReadPromoted(Choice);
    ASSERT_EQ(Offered.size(), 1U);
    Offered[0].Mark(true);
    EXPECT_EQ(Offered[0].Ordered, 12);
    Choice.Store = dkNZOK;
    EXPECT_TRUE(ReadPromoted(Choice).empty());
    Choice.What = EPromoted::DeliveredRefusals;
    Choice.Codes = {"L-7", "L'8", "99999999"};
    EXPECT_EQ(ReadPromoted(Choice).size(), 1U);
}

TEST_F(SupplierCatalogues, KnowTargetActionsWithTheirConditions)
{
    Change("UPDATE ORVEL_TARGETACTION SET END_DATE = CURRENT_DATE - 1 WHERE ID = 1");
    EXPECT_EQ(RowsOf("SP_GET_ACTIVE_TARGET_ACTIONS(1)"), 1);
    EXPECT_EQ(RowsOf("SP_GET_ACTIVE_TA_ITEM_DESCR(2)"), 3);

    // Who orders ten packs of two articles gets one pack of a third one free.
    TTargetAction Action(2, dkFreeSale);
    QStringList Names;
    for (const TTargetItem& Item : Action.Items)
        Names += Item.IsHeading ? "*" : QString::number(Item.Code);
    Names.sort();
    EXPECT_EQ(Names, (QStringList{"*", "*", "100067", "100068", "100070"}));
    EXPECT_EQ(Action.Ordered, 0) << "what comes free counts for nothing";
    const auto Order = [&](int Code, int Quantity) {
        for (TTargetItem& Item : Action.Items)
            if (Item.Code == Code)
                Item.Ordered = Quantity;
        Action.Total();
        return Action.Unmet().size();
    };
    EXPECT_EQ(Order(100067, 8), 2) << "one pack of the other, and ten in all";
    EXPECT_EQ(Order(100068, 1), 1);
    EXPECT_EQ(Order(100068, 2), 0);
    EXPECT_EQ(Action.Ordered, 10);
    const auto Wanted = Action.Wanted();
    ASSERT_EQ(Wanted.size(), 3U);
    EXPECT_EQ(Wanted[0].TargetAction, 2);
}

TEST_F(SupplierCatalogues, AskForTheGoodsOfAProducerTogether)
{
    Change("DELETE FROM ORVEL_TARGETACTION_ITEM WHERE TARGETACTION_ID = 2");
    Change("UPDATE ARTICLE_ORVEL SET PRODUCER_ID = '777', PRICE = 10 WHERE ID IN (100067, 100068)");
    Change("INSERT INTO ORVEL_TARGETACTION_ITEM (ID, TARGETACTION_ID, PRODUCER_ID, MIN_QTY, TARGET_AMOUNT) "
           "VALUES (99, 2, '777', 10, 120)");
    TTargetAction Action(2, dkFreeSale);
    ASSERT_EQ(Action.Items[1].Code > 0, true);
    Action.Items[1].Ordered = 11;
    Action.Total();
    EXPECT_EQ(Action.Unmet().join("; ").toStdString(), "Неудовлетворенa целева сума Стоки (110,00/120,00)");
}
