#include "Platform/files/Files.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/deliveries/suppliers/SupplierCatalogue.h"
#include "Src/deliveries/suppliers/SupplierLogo.h"
#include "Src/nomenclatures/distributor/Catalogue.h"
#include "Src/nomenclatures/lookups/SupplierData.h"
#include "Src/nomenclatures/parcels/ParcelsNomForm.h"
#include "Tests/Peers/http/HttpServer.h"
#include "Tests/Src/deliveries/Goods.h"

#include <QScopedValueRollback>
#include <QTemporaryDir>

using Suppliers = TGoodsTest;

TEST_F(Suppliers, AndProducersAreFoundByWhatIsTyped)
{
    EXPECT_EQ(FindSupplierByNumberOrSticker("SA")->ID, Multiplying);
    EXPECT_FALSE(FindSupplierByNumberOrSticker("5")->IsTaxRegistered);
    EXPECT_FALSE(FindSupplierByNumberOrSticker("5", true)) << "has no sticker";
    EXPECT_FALSE(FindSupplierByNumberOrSticker("L2"));
    EXPECT_EQ(FindSupplierByNumberOrSticker("СА").value().ID, Multiplying) << "typed in Cyrillic";
    EXPECT_FALSE(FindSupplierByNumberOrSticker("Ш5"));

    Change("UPDATE PRODUCER SET NAME = 'Фарма О''Хара' WHERE ID = 2");
    EXPECT_EQ(FindProducerByNumberOrName("о'хар").value().ID, 2);
    EXPECT_EQ(FindProducerByNumberOrName("2").value().Name, "Фарма О'Хара");
    EXPECT_FALSE(FindProducerByNumberOrName("Фарма 2"));
}

TEST_F(Suppliers, CataloguesBecomePriceListsAndShowTheirPromotions)
{
    Change("DELETE FROM SUPPLIER_ARTICLE");
    Change("INSERT INTO SUPPLIER_ARTICLE (ID, SUPPLIER_ID, NAME, SALE_PRICE) VALUES (9001, 4, 'Чай', 2)");
    for (int Round = 0; Round < 2; ++Round)
        CopySupplierArticlesToPriceList(4);
    EXPECT_EQ(RowsOf("ARTICLE_SUPPLIER WHERE SUPPLIER_ID = 4"), 1);
    EXPECT_EQ(RowsOf("SUPPLIER_PRICELIST_FORMATS WHERE ID = 4 AND LAST_PRICELIST_UPDATE IS NOT NULL"), 1);

    Change("INSERT INTO ARTICLE_ORVEL (ID, NAME, PRICE) VALUES (9001, 'Чай', 10)");
    Change(
        "INSERT INTO ACTION_ARTICLE_ORVEL (ID, QUANTITY1, QUANTITY2, REBATE_DISCOUNT2) VALUES (9001, 0, 10, 1)");
    Change("INSERT INTO ACTION_ARTICLE_ORVEL2 (ID, REBATE_ARTICLE_NAME2) VALUES (9001, 'Мед')");
    EXPECT_THAT(FormatChainArticlePromotions(9001, dkFreeSale).toStdString(),
                testing::MatchesRegex("АКЦИИ ЗА Чай[-\r\n]*Акция 2:.*Количество: 10.*: 1 - Мед[-\r\n]*"));
    EXPECT_EQ(FormatChainArticlePromotions(9001, dkNZOK), "");
    ApplyChainPriceDiscount(7.5);
    EXPECT_EQ(RowsOf("ARTICLE_ORVEL WHERE ID = 9001 AND PRICE = 9.25 AND NZOK_PRICE IS NULL"), 1);
}

using Parcels = TGoodsTest;

TEST_F(Parcels, LeaveTheStockWhileTheyAreBlocked)
{
    TDelivery Delivery;
    Head(Delivery);
    Line(Delivery, Syrup, 3, "RECALLED");
    Delivery.Save();
    TParcelsNomForm List;
    ASSERT_TRUE(Find<TGrid>(List, "dgrParcels")->DataSet()->Locate("PARCEL_NO", "RECALLED"));
    List.acBlock->Execute();
    EXPECT_EQ(GetDeliveryItemQuantityLeft(Delivery.Items[0].ID), 0);
    List.acFree->Execute();
    EXPECT_EQ(GetDeliveryItemQuantityLeft(Delivery.Items[0].ID), 3);

    Delivery.Items[0].PARCEL_NO = "R-1"; // as another workstation corrects it
    Delivery.Items[0].IsModified = true;
    Delivery.Save();
    Answers.Click("OK");
    List.acBlock->Execute();
    EXPECT_THAT(Answers.Last(), testing::HasSubstr("поправи номера"));
}

TEST_F(Suppliers, LogosAreFetchedOnceADay)
{
    std::atomic<int> Asked = 0;
    const THTTPServer Chain([&](const THTTPRequest& Request, QTcpSocket& Socket) {
        Socket.write(++Asked == 1 ? THTTPServer::Reply(Request.Path)
                                  : THTTPServer::Reply({}, "404 Not Found"));
    });
    ChangeDatabase({}, [&] { GetChainHttpFolderURL.Write(Chain.Address()); });
    const QTemporaryDir Folder;
    RefreshSupplierResourceFile(Folder.path(), "SA_logo.jpg");
    RefreshSupplierResourceFile(Folder.path(), "SA_logo.jpg");
    EXPECT_EQ(Asked, 1);
    const QScopedValueRollback<std::function<QDateTime()>> Later(
        ProgramClock, [] { return QDateTime::currentDateTime().addDays(2); });
    RefreshSupplierResourceFile(Folder.path(), "SA_logo.jpg");
    RefreshSupplierResourceFile(Folder.path(), "SA_logo.jpg");
    EXPECT_EQ(Asked, 2) << "nor does the next order wait for a server that has none";
    EXPECT_EQ(ReadFile(Folder.filePath("SA_logo.jpg")), "/WSOrders/images/SA_logo.jpg");
}
