#include "Src/nzok-prescriptions/model/FundNomenclature.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"

namespace {

const QString FreeCodes = " FROM ARTICLE_NZOK WHERE IS_FREE = 'T' AND IS_ACTIVE = 'T'";

// The lots L of the fund's store that may be sold, of the articles N.
const QString FundStock = R"(
    FROM ARTICLE_NZOK N
    JOIN ARTICLE A ON A.ID = N.ID
    JOIN PARCEL P ON P.ARTICLE_ID = N.ID AND P.IS_BLOCKED = 'F'
    JOIN DELIVERY_ITEM L ON L.PARCEL_ID = P.ID AND COALESCE(L.IS_NOT_FOR_SALE, 'F') = 'F'
    JOIN DELIVERY D ON D.ID = L.DELIVERY_ID + 0 AND D.DEL_TYPE_ID + 0 = 2)";

} // namespace

QString GetDiseaseNameByMKB(const QString& MKB)
{
    return GetQueryValue(
               "SELECT NAME FROM DISEASE WHERE IS_ACTIVE = 'T' AND MKB = CAST(:MKB AS VARCHAR(100))",
               {{"MKB", MKB.trimmed().toUpper().left(100)}})
        .toString();
}

bool IsDrugDiseaseLinked(const QString& NZOKCode, const QString& MKB)
{
    return QueryHasRows("SELECT 1 FROM DRUG_DISEASE WHERE NZOK_CODE = :CODE AND MKB = :MKB",
                        {{"CODE", NZOKCode}, {"MKB", MKB}});
}

bool IsInactiveDrugDisease(const QString& NZOKCode, const QString& MKB)
{
    return QueryHasRows("SELECT 1 FROM NZOK_INACTIVE_DRUG_DISEASE WHERE NZOK_CODE = :CODE AND MKB = :MKB",
                        {{"CODE", NZOKCode}, {"MKB", MKB}});
}

void DeleteInactiveDrugDisease(const QString& NZOKCode, const QString& MKB)
{
    ChangeDatabase({}, [&] {
        ExecSQL("DELETE FROM NZOK_INACTIVE_DRUG_DISEASE WHERE NZOK_CODE = :CODE AND MKB = :MKB",
                {{"CODE", NZOKCode}, {"MKB", MKB}});
    });
}

int GetNZOKCodeQuantityLeft(const QString& NZOKCode)
{
    return GetQueryValue("SELECT SUM(L.QUANTITY_LEFT)" + FundStock + " WHERE N.NZOK_CODE = :CODE",
                         {{"CODE", NZOKCode}})
        .toInt();
}

QString GetLowestFreeNZOKCode()
{
    return GetQueryValue("SELECT MIN(NZOK_CODE)" + FreeCodes).toString();
}

QString GetHighestFreeNZOKCode()
{
    return GetQueryValue("SELECT MAX(NZOK_CODE)" + FreeCodes).toString();
}

bool IsNZOKUpdateFixApplied(const QString& FileName, int FixIndex, QDate UpdateDate)
{
    return IsVirelanMode() ||
           QueryHasRows(
               R"(SELECT 1
                           FROM NZOK_UPDATE_FIX
                           WHERE UPDATE_DATE = :UPDATE_DATE AND FIX_INDEX = :FIX_INDEX
                             AND (FIX_INDEX > 0 OR UPPER(FILE_NAME) = :FILE_NAME))",
               {{"UPDATE_DATE", UpdateDate}, {"FIX_INDEX", FixIndex}, {"FILE_NAME", FileName.toUpper()}});
}

bool SelectStockArticleForDisease(const QString& MKB, QString& NZOKCode)
{
    const TPickedRow Article = ExecuteDocumentLookup({
        .Caption = "Лекарства в наличност за заболяване " + MKB.toUpper(),
        .Key = "ArticleSelect",
        .Sql =
            "SELECT * FROM (SELECT A.ID, A.CYR_NAME NAME, N.NZOK_CODE, SUM(L.QUANTITY_LEFT) QUANTITY_LEFT" +
            FundStock + R"(
               WHERE N.IS_ACTIVE = 'T' AND N.NZOK_CODE IN (SELECT NZOK_CODE FROM DRUG_DISEASE WHERE MKB = :MKB)
               GROUP BY A.ID, A.CYR_NAME, N.NZOK_CODE)
               WHERE QUANTITY_LEFT > 0
               ORDER BY ID)",
        .Params = {{"MKB", MKB.toUpper()}},
        .Columns = {{"ID", "Код", 8},
                    {"NAME", "Наименование", 40},
                    {"NZOK_CODE", "НЗОК код", 9},
                    {"QUANTITY_LEFT", "Кол.", 8}},
    });
    if (!Article)
        return false;
    const int ID = Article["ID"].toInt();
    if (TArticle::IsArticleBlockedByInventory(ID, 2) || !IsArticleCentralLocked(ID))
        NZOKCode = Article["NZOK_CODE"].toString();
    return MayMoveForFund(ID);
}

bool MayMoveForFund(int ArticleID)
{
    if (TArticle::IsArticleBlockedByInventory(ArticleID, 2))
        ShowError(
            "Тази стока е в режим на инвентаризация в момента. Всякакви манипулации върху стоката са забранени.");
    else if (IsArticleCentralLocked(ArticleID))
        ShowError(
            "Тази стока е заключена на централно ниво. Всякакви манипулации върху стоката са забранени.");
    else
        return true;
    return false;
}
