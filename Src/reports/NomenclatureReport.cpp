#include "Src/reports/NomenclatureReport.h"

#include "Platform/grid/Grid.h"
#include "Platform/grid/GridFilter.h"

namespace {

// How layouts call the rows of each kind.
constexpr const char* Pipelines[] = {"Article", "ArticleOrvel", "Group",    "Measure",  "Parcel",
                                     "Shelf",   "Supplier",     "Producer", "Customer", "Doctor",
                                     "Sales",   "Sales",        "Razhodi"};

} // namespace

TNomenclatureReportContext::TNomenclatureReportContext(int Kind, const TGrid& Grid)
    : Kind(Kind), DataSet(Grid.DataSet())
{
    Grid.Filter().Apply();
    Filter = Grid.Filter().Description();
}

void TNomenclatureReportData::DataModuleCreate()
{
    const auto* List = qobject_cast<TNomenclatureReportContext*>(Context);
    if (!List)
        return;
    Report.UserVariables = {
        {"NomParcelsArticleName", [List] { return List->Caption; }},
        {"SalesStartDate", [List] { return List->StartDate; }},
        {"SalesEndDate", [List] { return List->EndDate; }},
        {"Filter", // all articles are read anew, whatever was filtered
         [List] { return List->Kind == TNomenclatureReportContext::Articles ? QString() : List->Filter; }},
        {"Flag1", [List] { return List->NZOKOnly; }},
    };
    if (List->Kind == TNomenclatureReportContext::Articles)
        PrepareArticles(List->NZOKOnly);
    else if (List->Kind > 0 && List->Kind < static_cast<int>(std::size(Pipelines))) {
        Check(List->DataSet, "A list without rows can't be printed");
        Report.AddPipeline(Pipelines[List->Kind], *List->DataSet);
    }
}

void TNomenclatureReportData::PrepareArticles(bool NZOKOnly)
{
    AddQuery(
        "Article",
        QString(R"(SELECT ART.*, AG.NAME GROUPNAME, PR.NAME PRODUCERNAME, MN.NAME SALEDEFMEASURENAME, NZOK.*,
                          PT.NAME PRESCRTYPENAME, MNN.NAME DAYDOSEMEASURENAME
                   FROM ARTICLE ART
                   LEFT JOIN ARTICLE_GROUP AG ON ART.GROUP_ID = AG.ID
                   LEFT JOIN PRODUCER PR ON ART.PRODUCER_ID = PR.ID
                   LEFT JOIN MEASURE ME ON ART.SALE_DEFAULT_MEASURE_ID = ME.ID
                   LEFT JOIN MEASURE_NAME MN ON ME.MEASURE_NAME_ID = MN.ID
                   %1 JOIN ARTICLE_NZOK NZOK ON ART.ID = NZOK.ID
                   LEFT JOIN N_PRESCRIPTION_TYPE PT ON NZOK.PRESCRIPTION_TYPE_ID = PT.ID
                   LEFT JOIN MEASURE MEE ON MEE.ARTICLE_ID = ART.ID AND MEE.IS_ATOMIC = 'T'
                   LEFT JOIN MEASURE_NAME MNN ON MEE.MEASURE_NAME_ID = MNN.ID
                   ORDER BY ART.CYR_NAME)")
            .arg(NZOKOnly ? "INNER" : "LEFT OUTER"));
}
