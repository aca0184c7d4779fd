#include "Src/deliveries/supplier-files/DeliveredArticle.h"

#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/ProgramClock.h"
#include "Src/nomenclatures/lookups/ArticleConditions.h"

namespace {

const QString SelectArticleByMeasures = R"(
    SELECT M.ID MEASURE_ID, M.MEASURE_NAME_ID, M.FACTOR, MN.SHORT_NAME, S.ID SUPPLIERS_OWN,
           A.CYR_NAME, A.VAT, A.GROUP_ID, A.PRODUCER_ID, A.SHELF_ID, A.AUTO_DELIVERY_MEASURE_ID, A.IS_MEDICINE,
           A.DRUG_TYPE_ID, A.WITH_PRESCRIPTION_ONLY, A.IS_MINISTRY_PRICE, A.BASE_PRICE, A.DIRECT_SALE_MAX_PRICE,
           A.MAX_OVERRATE, A.DEFAULT_DIRECT_SALE_PRICE, A.DEFAULT_NZOK_SALE_PRICE, A.LAST_DELIVERY_ITEM_SALE_PRICE,
           G.NAME GROUP_NAME, AN.NZOK_CODE, AN.NZOK_SHELF_ID, AN.PRODUCT_GROUP_ID,
           COALESCE(H.MAX_PRICE, AN.MAX_PRICE) MAX_PRICE, COALESCE(H.REINBURSEMENT, AN.REINBURSEMENT) REINBURSEMENT,
           COALESCE(H.IS_FULLY_PAID, AN.IS_FULLY_PAID) IS_FULLY_PAID
    FROM ARTICLE A
    LEFT JOIN ARTICLE_GROUP G ON G.ID = A.GROUP_ID
    LEFT JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
    LEFT JOIN NHIF_ART_NZOK_HIST H ON %1
    LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID
    LEFT JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID
    LEFT JOIN SUPPLIER_AUTO_DEL_MEASURE S
        ON S.ARTICLE_ID = A.ID AND S.MEASURE_ID + 0 = M.ID AND S.SUPPLIER_ID + 0 = :SUPPLIER
    WHERE A.ID = :ID)";

void ReadDeliveredArticle(TArticle& Article, const TStatement& Row)
{
    const auto Whole = [&](const QString& Column) { return Row.Value(Column).toInt(); };
    const auto Money = [&](const QString& Column) { return Row.Value(Column).value<Currency>(); };
    const auto Flag = [&](const QString& Column) { return IsTrue(Row.Value(Column).toString()); };
    Article.SetCYR_NAME(Row.Value("CYR_NAME").toString());
    Article.SetVAT(Row.Value("VAT").toDouble());
    Article.SetGROUP_ID(Whole("GROUP_ID"));
    Article.SetPRODUCER_ID(Whole("PRODUCER_ID"));
    Article.SetSHELF_ID(Whole("SHELF_ID"));
    Article.SetAUTO_DELIVERY_MEASURE_ID(Whole("AUTO_DELIVERY_MEASURE_ID"));
    Article.SetIS_MEDICINE(Flag("IS_MEDICINE"));
    Article.SetDRUG_TYPE_ID(Whole("DRUG_TYPE_ID"));
    Article.SetWITH_PRESCRIPTION_ONLY(Flag("WITH_PRESCRIPTION_ONLY"));
    Article.SetIS_MINISTRY_PRICE(Flag("IS_MINISTRY_PRICE"));
    Article.SetBASE_PRICE(Money("BASE_PRICE"));
    Article.SetDIRECT_SALE_MAX_PRICE(Money("DIRECT_SALE_MAX_PRICE"));
    Article.SetMAX_OVERRATE(Row.Value("MAX_OVERRATE").toDouble());
    Article.SetDEFAULT_DIRECT_SALE_PRICE(Money("DEFAULT_DIRECT_SALE_PRICE"));
    Article.SetDEFAULT_NZOK_SALE_PRICE(Money("DEFAULT_NZOK_SALE_PRICE"));
    Article.SetNZOK_CODE(Row.Value("NZOK_CODE").toString());
    if (!Article.HasNZOKData())
        return;
    Article.SetNZOK_SHELF_ID(Whole("NZOK_SHELF_ID"));
    Article.SetPRODUCT_GROUP_ID(Whole("PRODUCT_GROUP_ID"));
    Article.SetMAX_PRICE(Money("MAX_PRICE"));
    Article.SetREINBURSEMENT(Money("REINBURSEMENT"));
    Article.SetIS_FULLY_PAID(Flag("IS_FULLY_PAID"));
}

} // namespace

TDeliveredArticle LoadDeliveredArticle(int ArticleID, int SupplierID)
{
    TDeliveredArticle Found;
    const auto Article = std::make_shared<TArticle>();
    TArticleMeasures Measures;
    const auto ReadRow = [&](const TStatement& Row) {
        if (!Found.Article) {
            Article->SetID(ArticleID);
            ReadDeliveredArticle(*Article, Row);
            Found = {Article, Row.Value("GROUP_NAME").toString(),
                     Row.Value("LAST_DELIVERY_ITEM_SALE_PRICE").value<Currency>()};
        }
        if (Row.Value("MEASURE_ID").isNull())
            return;
        Measures.push_back({.ID = Row.Value("MEASURE_ID").toInt(),
                            .MeasureNameID = Row.Value("MEASURE_NAME_ID").toInt(),
                            .Factor = Row.Value("FACTOR").toInt(),
                            .ShortName = Row.Value("SHORT_NAME").toString()});
        if (!Row.Value("SUPPLIERS_OWN").isNull())
            Article->SetSupplierAutoDeliveryMeasures({{SupplierID, Measures.back().MeasureNameID}});
    };
    ForEachRow(DM->MainTransaction, SelectArticleByMeasures.arg(InFundListOf(":DAY")),
               {{"ID", ArticleID}, {"SUPPLIER", SupplierID}, {"DAY", N18Date()}}, ReadRow);
    Article->SetMeasures(std::move(Measures));
    return Found;
}
