#pragma once

#include "Tests/Src/deliveries/Goods.h"

// Makes lots of the sample's articles for tests: a pack is bought at 12 and sold at 15.
class TShelvesTest : public TGoodsTest {
protected:
    // Adds the batch П1, which most tests use, in another spelling, as merged articles have it. This one must
    // keep its expiry date whatever a test does with its own.
    TShelvesTest()
    {
        Change("INSERT INTO PARCEL (ID, ARTICLE_ID, PARCEL_NO, EXPIRY_DATE) VALUES (-7, :ID, 'п1', '2035-01-01')",
               {{"ID", Tablets.ID()}});
    }
    ~TShelvesTest() override
    {
        EXPECT_EQ(There("SELECT EXPIRY_DATE FROM PARCEL WHERE ID = -7").toDate(), QDate(2035, 1, 1));
    }

    static int Receive(const TArticle& Article, int Quantity, TDeliveryKind Store = dkFreeSale,
                       const QString& ParcelNo = "П1")
    {
        TDelivery Delivery(Store);
        Head(Delivery);
        Line(Delivery, Article, Quantity, ParcelNo);
        Delivery.Save();
        return Delivery.Items.back().ID;
    }

    static void EmptyShelf(const TArticle& Article) { LeaveInLots(0, "ARTICLEID = :ID", {{"ID", Article.ID()}}); }
    static int Left(int LotID) { return Lot(LotID).QUANTITY_LEFT; }
};
