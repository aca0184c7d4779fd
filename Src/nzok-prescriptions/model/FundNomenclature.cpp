#include "Src/nzok-prescriptions/model/FundNomenclature.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/settings/AppGeneralOptions.h"

QString GetDiseaseNameByMKB(const QString& MKB)
{
    return GetQueryValue(
               "SELECT NAME FROM DISEASE WHERE IS_ACTIVE = 'T' AND MKB = CAST(:MKB AS VARCHAR(100))",
               {{"MKB", MKB.trimmed().toUpper().left(100)}})
        .toString();
}

bool IsInactiveDrugDisease(const QString& NZOKCode, const QString& MKB)
{
    return QueryHasRows("SELECT 1 FROM NZOK_INACTIVE_DRUG_DISEASE WHERE NZOK_CODE = :CODE AND MKB = :MKB",
                        {{"CODE", NZOKCode}, {"MKB", MKB}});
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

bool MayMoveForFund(int ArticleID)
{
    const QString Why = WhyArticleIsFrozen(ArticleID, FundDeliveryType);
    if (!Why.isEmpty())
        ShowError(Why);
    return Why.isEmpty();
}
