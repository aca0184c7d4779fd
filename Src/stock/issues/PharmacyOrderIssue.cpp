#include "Src/stock/issues/PharmacyOrderIssue.h"

#include "Platform/values/Format.h"
#include "Src/core/users/Users.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/stock/issues/Izpisvane.h"

static void ImportOrderedItem(TIzpisvane& Document, const TPharmacyOrderInvCorInfo::TItem& Item)
{
    CheckArticleMayMove(Item.ArticleID, Document.FromStore());
    TIzpisvaneArticle& Article = Document.ArticleFor(Item.ArticleID);
    const int Ordered = Item.Quantity + Article.GivenQuantity(); // the order may have the article twice
    Article.Items = Document.OfferedLots(Article);
    int Rest = Ordered;
    for (TIzpisvaneArticleItem& Lot : Article.Items) {
        Lot.GivenQuantity = Lot.IsSalable ? std::min(Lot.Available(), Rest) : 0;
        Rest -= Lot.GivenQuantity;
    }
    if (Rest > 0)
        throw EError(
            Format("Недостатъчно количество (Заявено %d / Отпуснато %d)", {Ordered, Ordered - Rest}));
}

QStringList ImportPharmacyOrder(TIzpisvane& Document, const TPharmacyOrderInvCorInfo& Order)
{
    QStringList Log;
    for (const auto& Item : Order.Items)
        try {
            if (Item.Quantity > 0)
                ImportOrderedItem(Document, Item);
        } catch (const EError& Why) {
            Log << Format("%d / %s -> %s",
                          {Item.ArticleID, GetArticleCyrName(Item.ArticleID), Why.Message()});
        }
    return Log;
}

TCentralTransferInfo BuildCentralTransfer(const TIzpisvane& Document, const TPharmacyOrderInvCorInfo& Order)
{
    TCentralTransferInfo Transfer{.DelTypeID = Order.DelTypeID,
                                  .SrcPharmID = Order.StorePharmID,
                                  .DestPharmID = Order.ClientPharmID,
                                  .OrderID = Order.OrderID,
                                  .StoreUserID = Document.UserID,
                                  .StoreUserName = GetUserName(Document.UserID),
                                  .Remark = Order.StoreOperatorRemark};
    for (const TIzpisvaneArticle& Article : Document.Articles) {
        TCentralTransferInfo::TArticle Sent{Article.ArticleID, Article.GivenQuantity(), Article.PackFactor()};
        for (const TIzpisvaneArticleItem& Lot : Article.Items)
            if (Lot.GivenQuantity > 0)
                Sent.Lots.append({Lot.DeliveryItemID, Lot.GivenQuantity});
        if (!Sent.Lots.isEmpty())
            Transfer.Articles.append(Sent);
    }
    return Transfer;
}
