#pragma once

#include "Tests/Src/deliveries/Goods.h"

// Lots of the sample's articles, made to measure: bought at 12 and sold at 15 a pack.
class TShelvesTest : public TGoodsTest {
protected:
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
