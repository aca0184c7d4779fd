#pragma once

#include "Src/stock/issues/Izpisvane.h"
#include "Tests/Src/stock/Shelves.h"

// A lot with twenty tablets, and a new protocol.
class TIssuingTest : public TShelvesTest {
protected:
    TIssuingTest()
    {
        EmptyShelf(Tablets);
        Lot1 = Receive(Tablets, 20);
        Protocol.PrepareNew("проба");
    }

    static void Give(TIzpisvane& Document, int LotID, int Quantity)
    {
        TIzpisvaneArticle& Article = Document.ArticleFor(Lot(LotID).ARTICLE_ID);
        Article.Items = Document.OfferedLots(Article);
        std::ranges::find(Article.Items, LotID, &TIzpisvaneArticleItem::DeliveryItemID)->GivenQuantity =
            Quantity;
    }

    int Documents() { return RowsOf("INV_COR WHERE REMARK = 'проба'"); }

    int Lot1;
    TIzpisvane Protocol{ikProtocol, false};
};
