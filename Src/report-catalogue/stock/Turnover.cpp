#include "Library/Controls/DVObjectControls.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/common/StockChoices.h"
#include "Src/report-catalogue/stock/StockReports.h"

namespace {

struct TStockCardDialog : TRptCommonParamDialog {
    PARAMETER(bool, UsePackQuantities, "Показвай количествата в опаковки");

    TStockCardDialog() : TRptCommonParamDialog({Required(riArticle), riMonthToDate, riDeliveryType})
    {
        Caption = "Картон на стока";
        SettingsName = "StockCard";
        OffersNotSalable = true;
    }

    void Preset(QObject* Context)
    {
        if (const auto* Article = dynamic_cast<TArticle*>(Context))
            ArticleID = Article->ID();
    }
};

class TKartonStokaReportData : public TAskingReport<TStockCardDialog> {
    void Prepare(const TStockCardDialog& P) override
    {
        const int Factor = std::max(1, GetAtomicMeasureFactor(P.ArticleID));
        const TParams Article{{"ARTICLE_ID", P.ArticleID}};
        const TParams Start = Article + TParams{{"START_DATE", P.StartDate}};
        AddQuery("KartonNaStoka",
                 R"(SELECT SP.*, SUM(QUANTITY - GIVEN_QUANTITY) OVER (ORDER BY ROW_NO) MOVED_SO_FAR
                    FROM (SELECT M.*, ROW_NUMBER() OVER () ROW_NO,
                                 (SELECT NAME FROM APP_USER WHERE ID = M.USER_ID) USER_NAME
                          FROM SP_SPR_KARTON_NA_STOKA_MAIN(:ARTICLE_ID, :START_DATE, :END_DATE) M) SP
                    WHERE TRUE)" +
                     OnlyStore("DELIVERY_TYPE_ID", P.DeliveryTypeKey) + " ORDER BY ROW_NO",
                 Start + TParams{{"END_DATE", P.EndDate}});
        AddQuery("KartonNaStoka_Na4alnoSaldo",
                 R"(SELECT B.NACHALNO_SALDO, E.NACHALNO_SALDO KRAJNO_SALDO
                    FROM SP_SPR_KARTON_STOKA_NACH_SALDO(:ARTICLE_ID, :START_DATE, :FROM_DEL_TYPE_ID, :TO_DEL_TYPE_ID) B,
                         SP_SPR_KARTON_STOKA_NACH_SALDO(:ARTICLE_ID, :DAY_AFTER, :FROM_DEL_TYPE_ID, :TO_DEL_TYPE_ID) E)",
                 Start + StoreRange(P.DeliveryTypeKey) + TParams{{"DAY_AFTER", P.EndDate.addDays(1)}});
        AddQuery("KartonNaStoka_ArticleInfo", "SELECT * FROM SP_SPR_KARTON_STOKA_ART_INFO(:ARTICLE_ID)",
                 Article);
        AddValues({{"DeliveryTypeID", P.DeliveryTypeKey},
                   {"UsePackQuantities", FlagText(P.UsePackQuantities)},
                   {"AtomicFactor", Factor},
                   {"ShownUnit", P.UsePackQuantities ? Factor : 1}});
    }
};

// One HEADING of the turnover's procedures, and what layouts call its packs and its cost with VAT and
// without. All of them print above 0, whichever way the goods went.
struct TTurnoverHeading {
    int Heading, Sign;
    const char *Packs, *Cost, *CostNet;
};

// clang-format off
constexpr TTurnoverHeading TurnoverHeadings[] = {
    { 0, +1, "KOL_NACHALNO_SALDO",        "SUMA_NACHALNO_SALDO",             "SUMA_NACHALNO_SALDO_BEZ_DDS"},
    { 1, +1, "ZAKUPENO_KOLICHESTWO",      "SUMA_NA_POKUPKITE",               "SUMA_NA_POKUPKITE_BEZ_DDS"},
    { 2, -1, "PRODADENO_KOLICHESTWO",     "SUMA_PROD_DOSTAWNI_CENI",         "SUMA_PROD_DOSTAWNI_CENI_BEZ_DDS"},
    { 3, +1, "KOL_KOREK_PROD_DEBIT",      "SUMA_KOR_PR_DEBIT_DOSTAWNI_CENI", "SUMA_KOR_PR_DEBIT_DOST_BEZ_DDS"},
    { 4, +1, "KOL_KOREKCIONNI_DEBIT",     "SUMA_KOREKCIONNI_DEBIT",          "SUMA_KOREKCIONNI_DEBIT_BEZ_DDS"},
    { 5, -1, "KOL_KOREKCIONNI_KREDIT",    "SUMA_KOREKCIONNI_KREDIT",         "SUMA_KOREKCIONNI_KREDIT_BEZ_DDS"},
    { 6, +1, "KOL_INVENTARIZACII_DEBIT",  "SUMA_INVENTARIZACII_DEBIT",       "SUMA_INVENTARIZ_DEBIT_BEZ_DDS"},
    { 7, -1, "KOL_INVENTARIZACII_KREDIT", "SUMA_INVENTARIZACII_KREDIT",      "SUMA_INVENTARIZ_KREDIT_BEZ_DDS"},
    { 8, -1, "KOL_IZPISWANE_BRAK",        "SUMA_IZPISWANE_BRAK",             "SUMA_IZPISWANE_BRAK_BEZ_DDS"},
    { 9, -1, "KOL_IZPISWANE_MOSTRI",      "SUMA_IZPISWANE_MOSTRI",           "SUMA_IZPISWANE_MOSTRI_BEZ_DDS"},
    {10, -1, "KOL_WRY6TANE_KONSIGN",      "SUMA_WRY6TANE_KONSIGN",           "SUMA_WRY6TANE_KONSIGN_BEZ_DDS"},
    {11, +1, "KOL_WYTRE6NO_ZAPRIHODQWANE","SUMA_WYTR_ZAPRIHODQWANE",         "SUMA_WYTR_ZAPRIHODQWANE_BEZ_DDS"},
    {12, -1, "KOL_WYTRE6NO_IZPISWANE",    "SUMA_WYTRE6NO_IZPISWANE",         "SUMA_WYTRE6NO_IZPISWANE_BEZ_DDS"},
    {13, +1, "KOL_WYTR_KOREK_DEBIT",      "SUMA_WYTR_KOREK_DEBIT",           "SUMA_WYTR_KOREK_DEBIT_BEZ_DDS"},
    {14, -1, "KOL_WYTR_KOREK_KREDIT",     "SUMA_WYTR_KOREK_KREDIT",          "SUMA_WYTR_KOREK_KREDIT_BEZ_DDS"},
};
// clang-format on

QString TurnoverColumns(bool WithInternal)
{
    constexpr int FirstInternal = 11;
    QString Columns;
    const auto Add = [&](int Heading, int Sign, const char* Value, const char* Name) {
        Columns += QString(", SUM(IIF(HEADING = %1, %2%3, 0E0)) %4")
                       .arg(Heading)
                       .arg(Sign < 0 ? "0 - " : "", Value, Name);
    };
    for (const TTurnoverHeading& Each : TurnoverHeadings) {
        if (Each.Heading >= FirstInternal && !WithInternal)
            break;
        Add(Each.Heading, Each.Sign, "PACKS", Each.Packs);
        Add(Each.Heading, Each.Sign, "COST", Each.Cost);
        Add(Each.Heading, Each.Sign, "COST_NET", Each.CostNet);
    }
    Add(2, +1, "TAKINGS", "SUMA_OT_PRODAVBITE");
    Add(2, +1, "TAKINGS_NET", "SUMA_OT_PRODAVBITE_BEZ_DDS");
    Add(3, -1, "TAKINGS", "SUMA_KOR_PR_DEBIT");
    Add(3, -1, "TAKINGS_NET", "SUMA_KOR_PR_DEBIT_BEZ_DDS");
    return Columns;
}

struct TTurnoverDialog : TDVRptGroupDialog {
    enum { Either, Yes, No };
    PARAMETER(int, SaleIsTaxed, "Дан./Опр. продажба", Either,
              {{"Всички", Either},
               {"Само данъчни продажби (при регистр. по ДДС аптека)", Yes},
               {"Само опростени продажби (при нерегистр. по ДДС аптека)", No}});
    PARAMETER(int, SaleIsTicketPrinted, "Фискални бонове", Either,
              {{"Всички", Either},
               {"Само продажбите с фискален бон", Yes},
               {"Само продажбите без фискален бон", No}});
    PARAMETER(int, DeliveryIsTaxed, "Дан./Опр. доставка", Either,
              {{"Всички", Either},
               {"Само данъчни доставки (от регистр. по ДДС доставчици)", Yes},
               {"Само опростени доставки (от нерег. по ДДС доставчици)", No}});

    TTurnoverDialog()
    {
        SortFields = {{"A.CYR_NAME", "По наименование на стоката"},
                      {"A.ID", "По номер на стоката"},
                      {"ZAKUPENO_KOLICHESTWO DESC", "По доставено количество"},
                      {"PRODADENO_KOLICHESTWO DESC", "По продадено количество"},
                      {"KOL_NACHALNO_SALDO DESC", "По количество в нач. салдо"},
                      {"SUMA_NA_POKUPKITE_BEZ_DDS DESC", "По сума на доставеното"},
                      {"SUMA_OT_PRODAVBITE_BEZ_DDS DESC", "По сума на продаденото"},
                      {"SUMA_NACHALNO_SALDO_BEZ_DDS DESC", "По сума на нач. салдо"}};
    }

    // A movement passes when it meets any one of the three choices.
    QString OnlyChosenDocuments() const
    {
        QStringList Any;
        if (DeliveryIsTaxed != Either)
            Any += "DELIVERY_IS_TAXED = '" + FlagText(DeliveryIsTaxed == Yes) + "'";
        if (SaleIsTaxed != Either)
            Any += "SALE_IS_TAXED = '" + FlagText(SaleIsTaxed == Yes) + "'";
        if (SaleIsTicketPrinted != Either) {
            Any += "IS_TICKET_PRINTED = '" + FlagText(SaleIsTicketPrinted == Yes) + "'";
            if (ReceiptsSpareOtherMoves)
                Any += "IS_TICKET_PRINTED IS NULL";
        }
        return Any.isEmpty() ? QString() : " AND (" + Any.join(" OR ") + ")";
    }

    bool ReceiptsSpareOtherMoves = false; // the choice of receipts lets pass what is no sale
};

struct TStartEndDateParamDialog : TTurnoverDialog {
    TStartEndDateParamDialog()
    {
        Caption = "Оборотна ведомост";
        SettingsName = "Turnover";
        InputParams.insert(InputParams.end() - 1, riSupplier);
        ReceiptsSpareOtherMoves = true;
    }

    // Suppliers are also known by the letters on their stickers.
    void InitForm() override
    {
        TTurnoverDialog::InitForm();
        auto* Suppliers = GetForm()->findChild<TDVObjectComboBox*>("cbSupplier");
        const auto Marked = OpenQuery("SELECT NAME, STICKER FROM SUPPLIER WHERE STICKER <> ''");
        for (; !Marked->IsEof(); Marked->Next()) {
            const QString Name = Marked->Field("NAME").AsString();
            Suppliers->setItemText(Suppliers->findText(Name),
                                   Name + " [" + Marked->Field("STICKER").AsString() + ']');
        }
    }
};

struct TStartEndDateArticleParamDialog : TTurnoverDialog {
    TStartEndDateArticleParamDialog()
    {
        Caption = "Движение на стоки за периода";
        SettingsName = "TurnoverWithArticleData";
    }
};

template <typename TDialog>
class TTurnoverSheet : public TAskingReport<TDialog> {
protected:
    // MoreColumns is a run of ", ..." about the article A.
    void AddSheet(const QString& Pipeline, const TTurnoverDialog& P, bool WithInternal,
                  const QString& MoreColumns = {})
    {
        const QString Sql = R"(
            SELECT T.*, A.CYR_NAME ARTICLE_CYR_NAME, A.NAME ARTICLE_NAME, A.GROUP_ID ARTICLE_GROUP_ID %6
            FROM (SELECT ARTICLE_ID, MEASURE_FACTOR, SUM(UNITS) * 1E0 / MEASURE_FACTOR KRAJNO_SALDO_KOL,
                         ROUND(SUM(COST_NET), 6) KRAJNO_SALDO_SUMA_BEZ_DDS %1
                  FROM (SELECT ARTICLE_ID, MEASURE_FACTOR, HEADING, SUM(QUANTITY) UNITS,
                               SUM(QUANTITY) * 1E0 / MEASURE_FACTOR PACKS, SUM(COST) COST, SUM(COST_NET) COST_NET,
                               SUM(TAKINGS) TAKINGS, SUM(TAKINGS_NET) TAKINGS_NET
                        FROM %2(:START_DATE, :END_DATE, :IS_SECOND_PASS, :SUPPLIER_ID)
                        WHERE TRUE %3
                        GROUP BY ARTICLE_ID, MEASURE_FACTOR, HEADING)
                  GROUP BY ARTICLE_ID, MEASURE_FACTOR) T
            LEFT JOIN ARTICLE A ON A.ID = T.ARTICLE_ID
            WHERE TRUE %4
            ORDER BY %5)";
        const bool IsOfAll = P.SupplierID == P.All;
        this->AddQuery(Pipeline,
                       Sql.arg(TurnoverColumns(WithInternal),
                               WithInternal ? "SP_SPR_IN_OBOROTNA_WEDOMOST1" : "SP_SPR_OBOROTNA_WEDOMOST1",
                               OnlyStore("DELIVERY_TYPE_ID", P.SaleOrDeliveryType) + P.OnlyChosenDocuments(),
                               Only("A.GROUP_ID", P.GroupIDs), P.SortExpression, MoreColumns),
                       {{"START_DATE", P.StartDate},
                        {"END_DATE", P.EndDate},
                        {"IS_SECOND_PASS", SecondPassFlag()},
                        {"SUPPLIER_ID", IsOfAll ? QVariant() : P.SupplierID}});
        this->AddValues({{"IsSecondPass", SecondPassFlag()},
                         {"SupplierID", P.SupplierID},
                         {"SupplierName", P.SupplierName}});
    }
};

class TOborotnaWedomostReportData : public TTurnoverSheet<TStartEndDateParamDialog> {
    void Prepare(const TStartEndDateParamDialog& P) override { AddSheet("OborotnaWedomost", P, false); }
};

class TOborotnaWedomostWytrReportData : public TTurnoverSheet<TStartEndDateParamDialog> {
    void Prepare(const TStartEndDateParamDialog& P) override { AddSheet("OborotnaWedomostWytr", P, true); }
};

class TOborWedArticleDataReportData : public TTurnoverSheet<TStartEndDateArticleParamDialog> {
    void Prepare(const TStartEndDateArticleParamDialog& P) override
    {
        AddSheet("OborWedArticleData", P, false, R"(,
            A.BASE_PRICE ARTICLE_BASE_PRICE, A.ACTIVE_QUANTITY ARTICLE_ACTIVE_QUANTITY,
            (SELECT NAME FROM PRODUCER WHERE ID = A.PRODUCER_ID) PRODUCER_NAME,
            (SELECT NZOK_CODE FROM ARTICLE_NZOK WHERE ID = A.ID) ARTICLE_NZOK_CODE)");
    }
};

} // namespace

void RegisterTurnoverReports()
{
    RegisterAskingReport<TKartonStokaReportData>("Картон на стока");
    RegisterAskingReport<TOborotnaWedomostReportData>("Оборотна ведомост");
    RegisterAskingReport<TOborotnaWedomostWytrReportData>("Оборотна ведомост - Вътрешен оборот");
    RegisterAskingReport<TOborWedArticleDataReportData>("Оборотна ведомост - допълнителни данни");
}
