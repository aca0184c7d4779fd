#include "Src/nomenclatures/lookups/MasterData.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/articles/FundCodeMapping.h"
#include "Src/nomenclatures/lookups/ArticleConditions.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

QVariant Get(const QString& Sql, int ID)
{
    return GetQueryValue(Sql, {{"ID", ID}});
}

} // namespace

QString GetArticleCyrName(int ArticleID)
{
    return Get("SELECT CYR_NAME FROM ARTICLE WHERE ID = :ID", ArticleID).toString();
}

QString GetArticleBarcode1(int ArticleID)
{
    return Get("SELECT BARCODE1 FROM ARTICLE WHERE ID = :ID", ArticleID).toString();
}

QString GetArticleBarcode2(int ArticleID)
{
    return Get("SELECT BARCODE2 FROM ARTICLE WHERE ID = :ID", ArticleID).toString();
}

bool IsArticleBarcodePrinted(int ArticleID)
{
    return IsTrue(Get("SELECT PRINT_BARCODE FROM ARTICLE WHERE ID = :ID", ArticleID).toString());
}

int GetArticleDrugTypeID(int ArticleID)
{
    return Get("SELECT DRUG_TYPE_ID FROM ARTICLE WHERE ID = :ID", ArticleID).toInt();
}

QString GetArticleNZOKCode(int ArticleID)
{
    return Get("SELECT NZOK_CODE FROM ARTICLE_NZOK WHERE ID = :ID", ArticleID).toString();
}

Currency GetArticleReimbursement(int ArticleID)
{
    const QString Sql = R"(
        SELECT COALESCE(H.REINBURSEMENT, AN.REINBURSEMENT)
        FROM ARTICLE_NZOK AN
        LEFT JOIN NHIF_ART_NZOK_HIST H ON %1
        WHERE AN.ID = :ID)";
    return Get(Sql.arg(InFundListOf("CURRENT_DATE")), ArticleID).value<Currency>();
}

int GetAtomicMeasureFactor(int ArticleID)
{
    return Get("SELECT FACTOR FROM MEASURE WHERE ARTICLE_ID = :ID AND IS_ATOMIC = 'T'", ArticleID).toInt();
}

QString GetAtomicMeasureName(int ArticleID)
{
    return Get(R"(
        SELECT N.NAME
        FROM MEASURE M
        INNER JOIN MEASURE_NAME N ON N.ID = M.MEASURE_NAME_ID
        WHERE M.ARTICLE_ID = :ID AND M.IS_ATOMIC = 'T')",
               ArticleID)
        .toString();
}

QString GetShelfName(int ShelfID)
{
    return Get("SELECT NAME FROM SHELF WHERE ID = :ID", ShelfID).toString();
}

QString DescribeShelf(int ShelfID)
{
    return Get("SELECT NAME || COALESCE('/' || NULLIF(DESCRIPTION, ''), '') FROM SHELF WHERE ID = :ID",
               ShelfID)
        .toString();
}

QString GetSupplierName(int SupplierID)
{
    return Get("SELECT NAME FROM SUPPLIER WHERE ID = :ID", SupplierID).toString();
}

QString GetArticleGroupName(int GroupID)
{
    return Get("SELECT NAME FROM ARTICLE_GROUP WHERE ID = :ID", GroupID).toString();
}

bool HasNZOKStockForMappedCodes(const QString& NZOKCode)
{
    return QueryHasRows(
        R"(
        SELECT FIRST 1 N.ID
        FROM NHIF_MAPPING OWN
        INNER JOIN NHIF_MAPPING M ON M.CPR_CODE = OWN.CPR_CODE
        INNER JOIN ARTICLE_NZOK N ON N.NZOK_CODE = M.NZOK_CODE
        WHERE OWN.NZOK_CODE = :CODE AND N.QUANTITY_LEFT_SALE_NZOK > 0)",
        {{"CODE", NZOKCode}});
}

bool HasNZOKStockForMappedCodes(int ArticleID)
{
    const QString Common =
        GetCPRCode(Get("SELECT NZOK_CODE FROM ARTICLE_NZOK WHERE ID = :ID", ArticleID).toString());
    return !Common.isEmpty() && std::ranges::any_of(GetMappedNZOKArticleIDs(Common), [ArticleID](int Other) {
        return Other != ArticleID &&
               GetArticleQuantityLeft(Other, dkNZOK, GeneralOptions->UseGeneralStoreForNZOK()) > 0;
    });
}

bool IsInvoiceOfOwnCompany(int InvoiceID)
{
    const QString Own = GeneralOptions->BULSTAT().trimmed();
    return !Own.isEmpty() &&
           Get("SELECT BULSTAT FROM INVOICE WHERE ID = :ID", InvoiceID).toString().trimmed() == Own;
}

bool IsSupplierOwnCompany(int SupplierID)
{
    const QString Own = GeneralOptions->BULSTAT();
    return !Own.isEmpty() && Get("SELECT BULSTAT FROM SUPPLIER WHERE ID = :ID", SupplierID).toString() == Own;
}
