#include "Src/nomenclatures/articles/Article.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/articles/FrozenArticles.h"
#include "Src/nomenclatures/lookups/ArticleConditions.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nomenclatures/lookups/LookupID.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

QString LeftForFund() // an expression over ARTICLE_STOCK S
{
    return GeneralOptions->UseGeneralStoreForNZOK() ? "(S.NZOK_LEFT + S.FREE_LEFT)" : "S.NZOK_LEFT";
}

int SelectStockForDisease(const QString& DiseaseCode, QDate Day, const QString& Search)
{
    int ID = -1;
    SelectIDFromLookup(
        ID,
        {
            .Caption = "Лекарства в наличност за заболяване " + DiseaseCode,
            .Key = "ArticleForDiseaseSelect",
            .Sql =
                QString(R"(SELECT A.ID, AN.NZOK_CODE, A.CYR_NAME, A.GENERICA,
                                 COALESCE(H.MAX_PRICE, AN.MAX_PRICE) MAX_PRICE,
                                 COALESCE(H.REINBURSEMENT, AN.REINBURSEMENT) REINBURSEMENT, %1 * 1E0 / M.FACTOR PACKS
                          FROM ARTICLE_NZOK AN
                          %2
                          LEFT JOIN NHIF_ART_NZOK_HIST H ON %3
                          JOIN ARTICLE A ON A.ID = AN.ID
                          JOIN ARTICLE_STOCK S ON S.ID = A.ID
                          JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
                          WHERE A.IS_SALABLE = 'T' AND %1 > 0
                          ORDER BY A.CYR_NAME)")
                    .arg(LeftForFund(), PaidForDisease, InFundListOf(":DAY")),
            .Params = {{"MKB", DiseaseCode}, {"DAY", Day}},
            .Columns = {{"NZOK_CODE", "НЗОК код", 9},
                        {"CYR_NAME", "Наименование", 40},
                        {"GENERICA", "Активно вещество", 24},
                        {"PACKS", "Налично", 8, "0.##"},
                        {"MAX_PRICE", "Макс. цена", 9, "0.00"},
                        {"REINBURSEMENT", "Реимбурсация", 12, "0.00"}},
            .Search = Search,
        });
    return ID;
}

bool LoadForFundSale(TArticle& Article, int ID, QDate Date)
{
    if (ID < 1)
        return false;
    CheckArticleMayMove(ID, dkNZOK);
    return Article.LoadForNHIFDate(ID, Date);
}

} // namespace

bool TArticle::FindForNZOKSaleOnDate(const QString& Text, const QString& DiseaseCode, QDate Date)
{
    const int Found = FindArticleIDByText(Text, {.NZOKOnly = true});
    return QueryHasRows(R"(SELECT 1
                           FROM ARTICLE_NZOK AN
                           JOIN SP_GET_NHIF_DRUG_DISEASE(:DAY, AN.NZOK_CODE) D ON D.MKB = :MKB
                           WHERE AN.ID = :ID AND AN.NZOK_CODE <> '')",
                        {{"ID", Found}, {"MKB", DiseaseCode}, {"DAY", Date}}) &&
           LoadForFundSale(*this, Found, Date);
}

bool TArticle::SelectInStockForDiseaseOnDate(const QString& DiseaseCode, QDate Date)
{
    return LoadForFundSale(*this, SelectStockForDisease(DiseaseCode, Date, {}), Date);
}

bool TArticle::SelectNZOKStockForDiseaseOnDate(const QString& DiseaseCode, const QString& Text, QDate Date)
{
    TArticle Meant;
    const bool IsKnown = Meant.FindByText(Text, {.NZOKOnly = true, .IncludeNotSalable = true});
    return LoadForFundSale(*this, SelectStockForDisease(DiseaseCode, Date, IsKnown ? Meant.GENERICA() : Text),
                           Date);
}

bool TArticle::SelectInStock()
{
    const bool SoldOutToo = AppOptions->AdvancedOptions()->ShowUnavailableArticlesInPrescrCalcF1();
    const QString Sql = R"(SELECT A.ID, A.CYR_NAME, AN.NZOK_CODE, COALESCE(%1, 0) QUANTITY_LEFT
                           FROM ARTICLE_NZOK AN
                           JOIN ARTICLE A ON A.ID = AN.ID
                           LEFT JOIN ARTICLE_STOCK S ON S.ID = A.ID
                           WHERE A.IS_SALABLE = 'T' AND AN.NZOK_CODE <> '' AND (%1 > 0 OR %2)
                           ORDER BY A.CYR_NAME)";
    int Chosen = ID();
    return SelectIDFromLookup(Chosen, {.Caption = "Лекарства в наличност",
                                       .Key = "ArticleInStockSelect",
                                       .Sql = Sql.arg(LeftForFund(), SoldOutToo ? "TRUE" : "FALSE"),
                                       .Columns = {{"ID", "Код", 6},
                                                   {"CYR_NAME", "Наименование", 40},
                                                   {"NZOK_CODE", "НЗОК код", 9},
                                                   {"QUANTITY_LEFT", "Кол.", 8}}}) &&
           Load(Chosen);
}

bool TArticle::IsNZOKInactiveAfterDate() const
{
    return QueryHasRows("SELECT 1 FROM NZOK_INACTIVE_AFTER_DATE WHERE NZOK_CODE = :CODE",
                        {{"CODE", NZOK_CODE()}});
}
