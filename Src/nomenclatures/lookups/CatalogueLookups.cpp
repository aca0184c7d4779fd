#include "Src/nomenclatures/lookups/CatalogueLookups.h"

namespace {

struct TCatalogue {
    const char* Caption;
    const char* Key;
    const char* Columns; // for free sale
    const char* NZOKColumns;
    const char* From;
};

constexpr TCatalogue Distributor = {
    "Стока", "ArtOrvel",
    "C.ID CODE, C.PRICE, C.DISCOUNT, C.AKCIQ_DISCOUNT PROMO_DISCOUNT, C.AKCIQ_QUANTITY PROMO_QUANTITY",
    "C.ID CODE, C.NZOK_PRICE PRICE, C.NZOK_DISCOUNT DISCOUNT, C.AKCIQ_NZOK_DISCOUNT PROMO_DISCOUNT, "
    "C.AKCIQ_NZOK_QUANTITY PROMO_QUANTITY",
    "ARTICLE_ORVEL C WHERE 1 = 1"};

constexpr TCatalogue Supplier = {
    "Стоки", "SupplierArticle",
    "C.SUPPLIER_ARTICLE_ID CODE, C.SALE_PRICE_WITH_DISCOUNT PRICE, C.DISCOUNT_PERCENT DISCOUNT, "
    "C.PROMO_DISCOUNT_PERCENT PROMO_DISCOUNT, C.PROMO_QUANTITY",
    "C.SUPPLIER_ARTICLE_ID CODE, C.NZOK_SALE_PRICE_WITH_DISCOUNT PRICE, C.NZOK_DISCOUNT_PERCENT DISCOUNT, "
    "C.PROMO_DISCOUNT_PERCENT PROMO_DISCOUNT, C.PROMO_QUANTITY",
    "SUPPLIER_ARTICLE C WHERE C.SUPPLIER_ID = :SUPPLIER_ID"};

// An expression for What of the pharmacy's article that has this code at the supplier.
QString OfOwnArticle(const QString& What, const QString& Code)
{
    return "(SELECT FIRST 1 " + What +
           R"(
        FROM SUPPLIER_CODE L
        INNER JOIN ARTICLE A ON A.ID = L.ARTICLE_ID
        LEFT JOIN ARTICLE_GROUP G ON G.ID = A.GROUP_ID
        LEFT JOIN PRODUCER P ON P.ID = A.PRODUCER_ID
        LEFT JOIN ARTICLE_INFO I ON I.ID = A.ID
        WHERE L.SUPPLIER_ID = :SUPPLIER_ID AND L.SUPPLIER_CODE = CAST()" +
           Code + " AS VARCHAR(50)))";
}

TPickedRow Select(const TCatalogue& Of, int SupplierID, TDeliveryKind Store, bool WithGroup)
{
    const bool IsNZOK = Store == dkNZOK;
    const QString Values = IsNZOK ? Of.NZOKColumns : Of.Columns;
    const QString Code = Values.section(' ', 0, 0);
    TGridColumns Columns = {{"CODE", "Код", 10},
                            {"NZOK_CODE", "НЗОК Код", 9},
                            {"NAME", "Наименование", 44},
                            {"PRICE", "Цена", 9, "0.00"},
                            {"DISCOUNT", "ТО%", 7, "0.##"}};
    QString Groups, Where;
    if (WithGroup) {
        Columns.push_back({"GROUP_NAME", "Група стоки", 22, Filtered(false)});
        Columns.push_back({"PRODUCER_NAME", "Производител", 22, Filtered(false)});
        Groups = ", " + OfOwnArticle("G.NAME", Code) + " GROUP_NAME, " + OfOwnArticle("P.NAME", Code) +
                 " PRODUCER_NAME";
    }
    if (IsNZOK)
        Where = " AND C.NZOK_CODE IS NOT NULL";
    if (IsNZOK && WithGroup)
        Where += " AND COALESCE(" + OfOwnArticle("I.BLOCK_ORDERS_AND_DELS", Code) + ", 'F') = 'F'";
    const QString Sql = "SELECT " + Values + ", C.NZOK_CODE, C.NAME, C.IS_DRUG, C.EXPIRY_DATE" + Groups +
                        " FROM " + Of.From + Where + " ORDER BY C.NAME";
    return ExecuteDocumentLookup({
        .Caption = Of.Caption,
        .Key = Of.Key,
        .Sql = Sql,
        .Params = Sql.contains(":SUPPLIER_ID") ? TParams{{"SUPPLIER_ID", SupplierID}} : TParams(),
        .Columns = Columns,
        .KeyField = "CODE",
    });
}

} // namespace

TPickedRow SelectOrvelArticle(TDeliveryKind Store)
{
    return Select(Distributor, 0, Store, false);
}

TPickedRow SelectOrvelArticleWithGroup(int DistributorID, TDeliveryKind Store)
{
    return Select(Distributor, DistributorID, Store, true);
}

TPickedRow SelectSupplierArticle(int SupplierID, TDeliveryKind Store)
{
    return Select(Supplier, SupplierID, Store, false);
}

TPickedRow SelectSupplierArticleWithGroup(int SupplierID, TDeliveryKind Store)
{
    return Select(Supplier, SupplierID, Store, true);
}
