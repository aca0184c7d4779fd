#include "Src/orders/internet/ChooseOffers.h"

#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/lookups/CatalogueLookups.h"
#include "Src/orders/window/MultipleLookup.h"

static TPickedRow ChooseOne(int SupplierID, TDeliveryKind Store, bool IsDistributor)
{
    const bool WithGroups = AppOptions->ShowArticleGroupAndProducerWhileChoosingArticleInDeliveryOrder();
    if (IsDistributor)
        return WithGroups ? SelectOrvelArticleWithGroup(SupplierID, Store) : SelectOrvelArticle(Store);
    return WithGroups ? SelectSupplierArticleWithGroup(SupplierID, Store)
                      : SelectSupplierArticle(SupplierID, Store);
}

// The group and the producer of our article to which the supplier's code belongs.
static QString OwnNames(const QString& Code)
{
    const QString Name = R"(, (SELECT FIRST 1 N.NAME
            FROM SUPPLIER_CODE L
            JOIN ARTICLE A ON A.ID = L.ARTICLE_ID
            JOIN %1 N ON N.ID = A.%2
            WHERE L.SUPPLIER_ID = :SUPPLIER AND L.SUPPLIER_CODE = %3) %4)";
    return Name.arg("ARTICLE_GROUP", "GROUP_ID", Code, "ARTICLE_GROUP_NAME") +
           Name.arg("PRODUCER", "PRODUCER_ID", Code, "PRODUCER_NAME");
}

std::vector<TWanted> ChooseOffers(int SupplierID, TDeliveryKind Store, QWidget* Owner)
{
    const bool IsDistributor = SupplierID == GetDistributorSupplierID(), IsFund = Store == dkNZOK;
    if (AppOptions->DeliveryOrderArticleInsertMode() == 0) {
        const TPickedRow Row = ChooseOne(SupplierID, Store, IsDistributor);
        return Row ? std::vector<TWanted>{{.Code = Row["CODE"].toString()}} : std::vector<TWanted>();
    }

    const QString Code = IsDistributor ? "CAST(C.ID AS VARCHAR(50))" : "C.SUPPLIER_ARTICLE_ID";
    const QString Price = IsDistributor ? "PRICE" : "SALE_PRICE_WITH_DISCOUNT";
    const QString Discount = IsDistributor ? "DISCOUNT" : "DISCOUNT_PERCENT";
    const QString Fund = IsFund ? "NZOK_" : "";
    TMultipleLookup Goods;
    Goods.Caption = "Стоки";
    Goods.Key = IsDistributor ? "ArtOrvel" : QString("ArtSupplier%1").arg(SupplierID);
    Goods.Columns = {{"CODE", "Код", 9},
                     {"NZOK_CODE", "НЗОК Код", 9},
                     {"NAME", "Наименование", 48},
                     {"PRICE", "Цена", 9, "0.00"},
                     {"DISCOUNT", "ТО%", 7, "0.##"}};
    const bool WithGroups = AppOptions->ShowArticleGroupAndProducerWhileChoosingArticleInDeliveryOrder();
    if (WithGroups) {
        Goods.Columns.push_back({"ARTICLE_GROUP_NAME", "Група стоки", 22});
        Goods.Columns.push_back({"PRODUCER_NAME", "Производител", 22});
    }
    Goods.Sql = "SELECT " + Code + " CODE, C.NZOK_CODE, C.NAME, C." + Fund + Price + " PRICE, C." + Fund +
                Discount + " DISCOUNT" + (WithGroups ? OwnNames(Code) : "") + " FROM " +
                (IsDistributor ? "ARTICLE_ORVEL C WHERE 1 = 1"
                               : "SUPPLIER_ARTICLE C WHERE C.SUPPLIER_ID = :SUPPLIER");
    if (!IsDistributor || WithGroups)
        Goods.Params.append({"SUPPLIER", SupplierID});
    if (IsFund)
        Goods.Sql += " AND C.NZOK_CODE IS NOT NULL";
    Goods.Sql += " ORDER BY C.NAME";
    Goods.KeyField = "CODE";
    std::vector<TWanted> Wanted;
    for (const TMarkedRow& Row : ExecuteMultipleDocumentLookup(Goods, Owner))
        Wanted.push_back({.Code = Row.Key, .Quantity = Row.Quantity});
    return Wanted;
}
