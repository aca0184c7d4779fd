#include "Platform/values/LocalDateTime.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/deliveries/suppliers/SupplierCatalogue.h"
#include "Src/orders/catalogues/RefreshCatalogue.h"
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
    // His service, and the settings under which it lets the pharmacy in.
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
        static const TEnvVar<QString> Address{"ArticleDescriptionAddress", ""};
        Address.Write(Service.Address().chopped(qstrlen("/orders")));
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
}

TEST_F(SupplierCatalogues, OfTheDistributorBringHisPromotionsAndTargetActions)
{
    TOrderingService Service(EDialect::Distributor);
    Service.Goods.push_back(Service.Goods[3]); // another article with the same fund code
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
    EXPECT_THROW(RefreshSupplierCatalogue(PlainID), EError);
    EXPECT_EQ(RowsOf("SUPPLIER_ARTICLE WHERE SUPPLIER_ID = 4"), Before);
    EXPECT_EQ(GetWSOrderLastNomUpdateDate(PlainID), Last);
    RefreshSupplierCatalogue(PlainID);
    EXPECT_EQ(RowsOf("SUPPLIER_ARTICLE WHERE SUPPLIER_ID = 4"), 5);
}
