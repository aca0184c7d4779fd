#pragma once

#include "Src/deliveries/document/Delivery.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Tests/Support/OpenPharmacy.h"

#include <gmock/gmock-matchers.h>

// A pharmacy with some suppliers and articles of the sample for tests of deliveries.
class TGoodsTest : public TOpenPharmacyTest {
protected:
    static constexpr int Multiplying = 3; // IDs of suppliers, by their discount methods
    static constexpr int Dividing = 4;

    TGoodsTest()
    {
        Change("UPDATE ARTICLE SET DIRECT_SALE_MAX_PRICE = 0"); // tests set sale prices of their own
        Tablets.FindByText("Мигренелан табл. х 10");
        Syrup.FindByText("Тусивенда сироп 150 мл");
        Funded.Load(GetQueryValue("SELECT MIN(ID) FROM ARTICLE_NZOK WHERE IS_ACTIVE = 'T'").toInt());
    }

    static void Head(TDelivery& Delivery, int SupplierID = Multiplying)
    {
        Delivery.SetSUPPLIER_ID(SupplierID);
        Delivery.SetIS_TAXED(true);
    }

    static TDeliveryItem& Line(TDelivery& Delivery, const TArticle& Article, int Quantity,
                               const QString& ParcelNo)
    {
        TDeliveryItem& Item = Delivery.AddItem(Article, Quantity);
        Item.PARCEL_NO = ParcelNo;
        Item.EXPIRY_DATE = N18Date().addYears(2);
        Item.SUPPLIER_UNIT_PRICE = 10;
        Item.BUY_PRICE = 12;
        Item.SALE_PRICE = 15;
        Item.OVERRATE = 25;
        return Item;
    }

    // Adds a line to the newest sale, as another till would.
    static void Sell(int LotID, int Quantity)
    {
        ChangeDatabase({lkStock}, [&] {
            const TParams Sold{{"LOT", LotID}, {"N", Quantity}};
            ExecSQL(
                R"(INSERT INTO SALE_ITEM (ID, SALE_ID, DELIVERY_ITEM_ID, ARTICLE_ID, GIVEN_QUANTITY, UNIT_SALE_PRICE)
                       SELECT NEXT VALUE FOR SALE_ITEM_ID, (SELECT MAX(ID) FROM SALE), ID, ARTICLEID, :N, SALE_PRICE
                       FROM DELIVERY_ITEM WHERE ID = :LOT)",
                Sold);
            ExecSQL("UPDATE DELIVERY_ITEM SET QUANTITY_LEFT = QUANTITY_LEFT - :N WHERE ID = :LOT", Sold);
        });
    }

    static TDeliveryItem Lot(int ID)
    {
        TDeliveryItem Item;
        Item.Load(ID);
        return Item;
    }

    TArticle Tablets; // has ten in a pack
    TArticle Syrup;
    TArticle Funded;
};
