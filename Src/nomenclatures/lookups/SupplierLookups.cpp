#include "Src/nomenclatures/lookups/SupplierLookups.h"

#include "Src/nomenclatures/lookups/LookupID.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/nomenclatures/lookups/NameSearch.h"

bool SelectSupplierArticle(QString& Code, const TSupplierArticles& Of)
{
    const TNameCondition Named = BuildSupplierNameSearchCondition({{"NAME", Of.Name}});
    const QString Alike = Named.IsEmpty() ? "1 = 1" : Named.Sql;
    const QString Caption = "Стоки - " + GetSupplierName(Of.SupplierID);
    const TDocumentLookup ChainList{
        .Caption = Caption,
        .Key = "SupplArticlesSelect1",
        .Sql = "SELECT ID, NZOK_CODE, NAME FROM ARTICLE_ORVEL WHERE " + Alike +
               (Of.IsForFund ? " AND NZOK_CODE IS NOT NULL" : "") + " ORDER BY ID",
        .Params = Named.Params,
        .Columns = {{"ID", "Код", 12}, {"NZOK_CODE", "НЗОК код", 9}, {"NAME", "Наименование", 50}},
        .Current = Code,
    };
    const TDocumentLookup PriceList{
        .Caption = Caption,
        .Key = "SupplArticlesSelect",
        .Sql = "SELECT SUPPLIER_CODE, NAME FROM ARTICLE_SUPPLIER WHERE SUPPLIER_ID = :SUPPLIER_ID AND " +
               Alike + (Of.IsForFund ? " AND NZOK_CODE IS NOT NULL" : "") + " ORDER BY SUPPLIER_CODE",
        .Params = TParams(Named.Params) << std::pair<QString, QVariant>("SUPPLIER_ID", Of.SupplierID),
        .Columns = {{"SUPPLIER_CODE", "Код", 12}, {"NAME", "Наименование", 50}},
        .Current = Code,
        .KeyField = "SUPPLIER_CODE",
    };
    const TDocumentLookup& Lookup = Of.IsChainList ? ChainList : PriceList;
    const TPickedRow Article = ExecuteDocumentLookup(Lookup);
    if (Article)
        Code = Article[Lookup.KeyField].toString();
    return static_cast<bool>(Article);
}

bool SelectSupplierOrder(int SupplierID, int& OrderID)
{
    OrderID = -1;
    return SelectIDFromLookup(OrderID, {
                                           .Caption = "Заявки към доставчик " + GetSupplierName(SupplierID),
                                           .Key = "SupplOrderSelect",
                                           .Sql = R"(
                SELECT O.ID ORDER_ID, O.DOCUMENT_NO ORDER_DOCUMENT_NO, T.NAME ORDER_TYPE_NAME,
                    COUNT(*) ITEMS_COUNT
                FROM DELIVERY_ORDER O
                INNER JOIN N_DELIVERY_TYPE T ON T.ID = O.ORDER_TYPE_ID
                INNER JOIN DELIVERY_ORDER_ITEM I ON I.DELIVERY_ORDER_ID = O.ID
                WHERE O.SUPPLIER_ID = :SUPPLIER_ID
                GROUP BY O.ID, O.DOCUMENT_NO, T.NAME
                ORDER BY O.DOCUMENT_NO)",
                                           .Params = {{"SUPPLIER_ID", SupplierID}},
                                           .Columns = {{"ORDER_DOCUMENT_NO", "Номер", 10},
                                                       {"ORDER_TYPE_NAME", "Тип", 20},
                                                       {"ITEMS_COUNT", "Бр. позиции", 12}},
                                           .KeyField = "ORDER_ID",
                                       });
}
