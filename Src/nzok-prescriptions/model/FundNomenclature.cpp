#include "Src/nzok-prescriptions/model/FundNomenclature.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/settings/AppGeneralOptions.h"

QString GetDiseaseNameByMKB(const QString& MKB, QDate Day)
{
    const QString Code = MKB.trimmed().toUpper();
    if (Code.isEmpty())
        return {};
    return GetQueryValue("SELECT FIRST 1 NAME FROM SP_GET_NHIF_DISEASE(:DAY, :MKB) WHERE IS_ACTIVE = 'T'",
                         {{"DAY", Day}, {"MKB", Code.left(10)}})
        .toString();
}

QString WhyNotListed(const TArticle& Article, QDate Day)
{
    return Article.IS_ACTIVE()
               ? QString()
               : Format("%s (%s) не е в списъка на НЗОК за %s.\r\n"
                        "Ако вече е с друг код, прехвърлете наличността му с \"Прехвърляне\".",
                        {Article.CYR_NAME(), Article.NZOK_CODE(), FormatDateTime("dd.mm.yyyy", Day)});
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
    const QString Why = WhyArticleIsFrozen(ArticleID, dkNZOK);
    if (!Why.isEmpty())
        ShowError(Why);
    return Why.isEmpty();
}
