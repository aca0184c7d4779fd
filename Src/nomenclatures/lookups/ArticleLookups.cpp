#include "Src/nomenclatures/lookups/ArticleLookups.h"

#include "Platform/grid/Grid.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/articles/ArticleMarks.h"

namespace {

enum EPart {
    pName = 1,
    pBarcodes = 2,
    pGroups = 4,
    pSubstance = 8,
    pPacks = 16,
    pMeasures = 32,
    pPrice = 64,
    pProducer = 128,
    pShelf = 256,
    pInfo = 512
};

struct TLookupColumn {
    int Parts; // any of these parts shows the column
    const char* Sql;
    TGridColumn Column;
};

// The quantity in packs, and below as "2/0/5": how many of each measure, the largest first.
constexpr char InPacks[] =
    "CAST(%1 AS DOUBLE PRECISION) / (SELECT MAX(M.FACTOR) FROM MEASURE M WHERE M.ARTICLE_ID = A.ID)";
constexpr char InMeasures[] = R"(
    (SELECT CAST(LIST(IIF(U.LARGER IS NULL, S.ALL_LEFT,
        MOD(S.ALL_LEFT, U.SMALLEST / U.LARGER)) / (U.SMALLEST / U.FACTOR), '/') AS VARCHAR(50))
        FROM (SELECT %1 ALL_LEFT FROM RDB$DATABASE) S
        CROSS JOIN (SELECT M.FACTOR, LAG(M.FACTOR) OVER (ORDER BY M.FACTOR) LARGER,
        MAX(M.FACTOR) OVER () SMALLEST FROM MEASURE M WHERE M.ARTICLE_ID = A.ID ORDER BY M.FACTOR) U))";
constexpr char MeasureNamesSql[] =
    R"(
    (SELECT CAST(LIST(TRIM(U.SHORT_NAME), '/') AS VARCHAR(100))
        FROM (SELECT N.SHORT_NAME FROM MEASURE M LEFT JOIN MEASURE_NAME N ON N.ID = M.MEASURE_NAME_ID
        WHERE M.ARTICLE_ID = A.ID ORDER BY M.FACTOR) U))";

// The columns of all lookups. Typed words are searched for only in columns that the articles hold themselves.
// The others are worked out for the shown rows alone.
const std::vector<TLookupColumn>& LookupColumns()
{
    static const std::vector<TLookupColumn> Columns = {
        {pName, "A.ID", {"ID", "Код", 8, FoundFirst(EWords::Numbers)}},
        {pName, "A.CYR_NAME", {"NAME", "Наименование", 44, FoundFirst(EWords::Names)}},
        {pSubstance, "A.NAME", {"LATIN_NAME", "Наименование (лат.)", 30}},
        {pName, "AN.NZOK_CODE", {"NZOK_CODE", "НЗОК код", 9}},
        {pPacks, InPacks, {"PACKS", "Кол. (оп.)", 10, "0.##", Filtered(false)}},
        {pMeasures, InMeasures, {"QUANTITY", "Кол. (оп.)", 10, Filtered(false), Aligned(Qt::AlignRight)}},
        {pMeasures, MeasureNamesSql, {"MEASURES", "Мерки", 19, Filtered(false)}},
        {pPrice, "A.LAST_DELIVERY_ITEM_SALE_PRICE", {"SALE_PRICE", "Прод. цена", 10, "0.00"}},
        {pSubstance, "A.GENERICA", {"GENERICA", "Активно вещество", 24}},
        {pSubstance, "A.ACTIVE_QUANTITY", {"ACTIVE_QUANTITY", "Количество", 12}},
        {pGroups,
         "(SELECT G.NAME FROM ARTICLE_GROUP G WHERE G.ID = A.GROUP_ID)",
         {"GROUP_NAME", "Група стоки", 22}},
        {pShelf, "(SELECT S.NAME FROM SHELF S WHERE S.ID = A.SHELF_ID)", {"SHELF_NAME", "Рафт", 16}},
        {pGroups | pProducer,
         "(SELECT R.NAME FROM PRODUCER R WHERE R.ID = A.PRODUCER_ID)",
         {"PRODUCER_NAME", "Производител", 22}},
        {pInfo,
         "(SELECT I.ADDITIONAL_INFO FROM ARTICLE_INFO I WHERE I.ID = A.ID)",
         {"ADDITIONAL_INFO", "Доп. инф.", 30}},
        {pBarcodes, "A.BARCODE1", {"BARCODE1", "Баркод 1", 15, FoundFirst(EWords::Numbers)}},
        {pBarcodes, "A.BARCODE2", {"BARCODE2", "Баркод 2", 15, FoundFirst(EWords::Numbers)}},
    };
    return Columns;
}

void MarkName(TGridCell& Cell)
{
    if (Cell.Is("NAME"))
        MarkArticleName(Cell);
}

int Parts(const TArticlesShown& Shown)
{
    return pName | (Shown.Barcodes ? pBarcodes : 0) | (Shown.Info ? pInfo : 0) | (Shown.Shelf ? pShelf : 0) |
           (Shown.Groups ? pGroups : 0);
}

// Whether the list can open on the article. To find out that it isn't there, the whole list would be read.
bool IsOffered(int ID, const TArticleConditions& Of)
{
    return ID > 0 && QueryHasRows("SELECT 1 " + Of.From() + "WHERE A.ID = :ID AND " + Of.Where(),
                                  Of.Params() << std::pair<QString, QVariant>("ID", ID));
}

// Runs any of the lookups.
TPickedRow Select(int& ID, const TArticleConditions& Of, int Parts, const TArticlesShown& Shown,
                  const QString& Caption = "Стоки", const QString& Key = "ArticleSelect")
{
    const QString Left = Of.LeftToSell();
    QStringList Fields;
    TGridColumns Columns;
    for (const TLookupColumn& Each : LookupColumns())
        if (Each.Parts & Parts) {
            Fields += QString(Each.Sql).replace("%1", Left) + ' ' + Each.Column.Field;
            Columns.push_back(Each.Column);
        }
    const TPickedRow Picked = ExecuteDocumentLookup({
        .Caption = Caption,
        .Key = Key,
        .Sql =
            "SELECT " + Fields.join(", ") + ' ' + Of.From() + "WHERE " + Of.Where() + " ORDER BY A.CYR_NAME",
        .Params = Of.Params(),
        .Columns = Columns,
        .Current = IsOffered(ID, Of) ? ID : 0,
        .Search = Shown.Search,
        .Quiet = Shown.Quiet,
        .NeedsChoice = Shown.NeedsChoice,
        .OnCell = MarkName,
    });
    if (Picked)
        ID = Picked["ID"].toInt();
    return Picked;
}

TArticleConditions With(TArticleConditions Of, ELots Lots)
{
    if (Of.Lots == ELots::Any)
        Of.Lots = Lots;
    return Of;
}

int CounterParts(const TArticlesShown& Shown)
{
    return Parts(Shown) | pPrice | pBarcodes | (Shown.MeasureQuantities ? pMeasures : pPacks);
}

ELots CounterLots(const TArticlesShown& Shown)
{
    return Shown.DeliveredToo ? ELots::Delivered : ELots::InStock;
}

constexpr char DirectSaleCaption[] = "Доставяни стоки за свободна продажба";
constexpr char DirectSaleKey[] = "DirectSaleArticleSelect";

} // namespace

bool SelectArticle(int& ID, const TArticleConditions& Of, const TArticlesShown& Shown)
{
    return static_cast<bool>(Select(ID, Of, Parts(Shown), Shown));
}

bool SelectArticleWithGroups(int& ID, const TArticleConditions& Of)
{
    return SelectArticle(ID, Of, {.Groups = true});
}

bool SelectArticleExtended(int& ID, const QString& Search, const TArticleConditions& Of)
{
    const auto Open = [&](const TArticlesShown& Shown) {
        return Select(ID, Of, pName | pSubstance | pBarcodes | pGroups, Shown, "Стоки",
                      "ArticleExtendedSelect");
    };
    const QStringList Words = Search.split(' ', Qt::SkipEmptyParts);
    const TPickedRow Found = Open({.Search = Search, .Quiet = Words.size() > 1});
    return static_cast<bool>(Found.Outcome() == ELookupOutcome::NothingFound ? Open({.Search = Words.front()})
                                                                             : Found);
}

bool SelectArticleLookup(int& ID, const TArticleConditions& Of, const TArticlesShown& Shown)
{
    return SelectArticle(ID, With(Of, ELots::Delivered), Shown);
}

bool SelectStockArticle(int& ID, int Store, bool InStockOnly)
{
    const QList<int> Types = Store == 0 ? QList<int>() : Store == 1 ? QList{1, 3} : QList{Store};
    const ELots Lots = InStockOnly ? ELots::InStock : Store == 0 ? ELots::Any : ELots::Delivered;
    return SelectArticle(ID, {.Lots = Lots, .DeliveryTypes = Types});
}

bool SelectDirectSaleArticle(int& ID, EDrugs Drugs, const TArticlesShown& Shown)
{
    return static_cast<bool>(Select(ID, {.Drugs = Drugs, .Lots = ELots::Delivered}, Parts(Shown), Shown,
                                    DirectSaleCaption, DirectSaleKey));
}

TPickedRow SelectDirectSaleArticleFull(int& ID, EDrugs Drugs, const TArticlesShown& Shown)
{
    return Select(ID, {.Drugs = Drugs, .Lots = CounterLots(Shown)}, CounterParts(Shown) | pProducer, Shown,
                  DirectSaleCaption, "DirectSaleArticleFullSelect");
}

TPickedRow SelectVeteranSaleArticle(int& ID, const QString& Marker, EDrugs Drugs, const TArticlesShown& Shown)
{
    return Select(ID, {.Drugs = Drugs, .VeteranMarker = Marker, .Lots = CounterLots(Shown)},
                  CounterParts(Shown), Shown, DirectSaleCaption, "VeteranArticleSelect");
}
