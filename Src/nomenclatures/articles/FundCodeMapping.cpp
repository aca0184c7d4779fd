#include "Src/nomenclatures/articles/FundCodeMapping.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"

QString GetCPRCode(const QString& NZOKCode)
{
    return GetQueryValue("SELECT CPR_CODE FROM NHIF_MAPPING WHERE NZOK_CODE = :CODE", {{"CODE", NZOKCode}})
        .toString();
}

QStringList GetNZOKCodesForCPR(const QString& CPRCode)
{
    return FillStringsFromQuery(
        "SELECT NZOK_CODE FROM NHIF_MAPPING WHERE CPR_CODE = :CODE AND CPR_CODE <> ''", "NZOK_CODE",
        {{"CODE", CPRCode}});
}

QList<int> GetMappedNZOKArticleIDs(const QString& CPRCode)
{
    QList<int> IDs;
    for (const QString& Code : GetNZOKCodesForCPR(CPRCode))
        if (const int ID = FindArticleIDByNZOKCode(Code); ID > 0)
            IDs += ID;
    return IDs;
}
