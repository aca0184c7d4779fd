#include "Src/nomenclatures/ArticleOptions.h"

#include "Src/core/DatabaseRoutines.h"

bool IsVirelanMode()
{
    return QueryHasRows("SELECT ID FROM PHARMACY_WORKING_MODE WHERE USE_VIRELAN = 'T'");
}

QList<TVATRate> GetVATRates()
{
    QList<TVATRate> Result;
    for (const auto Rates = OpenQuery("SELECT ID, VAT, DESCRIPTION FROM VAT_LEVEL ORDER BY ID");
         !Rates->IsEof(); Rates->Next())
        Result.append(
            {(*Rates)["ID"].AsInteger(), (*Rates)["VAT"].AsFloat(), (*Rates)["DESCRIPTION"].AsString()});
    return Result;
}
