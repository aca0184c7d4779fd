#include "Library/Controls/DVObjectControls.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/lookups/MasterData.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/common/StockChoices.h"
#include "Src/report-catalogue/stock/StockReports.h"
#include "Src/report-catalogue/stock/TurnoverDialog.h"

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
        const auto Marked = OpenQuery("SELECT ID, STICKER FROM SUPPLIER WHERE STICKER <> ''");
        for (; !Marked->IsEof(); Marked->Next()) {
            const int At = Suppliers->findData(Marked->Field("ID").AsInteger());
            Suppliers->setItemText(At, Suppliers->itemText(At) + " [" + Marked->Field("STICKER").AsString() +
                                           ']');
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
    void AddSheet(const QString& Pipeline, const TTurnoverDialog& P, bool WithInternal = false)
    {
        TTurnoverChoice Choice = P.Choice();
        Choice.WithInternal = WithInternal;
        this->AddRows(Pipeline, TurnoverRows(this->Transaction(), Choice));
        this->AddValues({{"SupplierID", P.SupplierID}, {"SupplierName", P.SupplierName}});
    }
};

class TOborotnaWedomostReportData : public TTurnoverSheet<TStartEndDateParamDialog> {
    void Prepare(const TStartEndDateParamDialog& P) override { AddSheet("OborotnaWedomost", P); }
};

class TOborotnaWedomostWytrReportData : public TTurnoverSheet<TStartEndDateParamDialog> {
    void Prepare(const TStartEndDateParamDialog& P) override { AddSheet("OborotnaWedomostWytr", P, true); }
};

class TOborWedArticleDataReportData : public TTurnoverSheet<TStartEndDateArticleParamDialog> {
    void Prepare(const TStartEndDateArticleParamDialog& P) override { AddSheet("OborWedArticleData", P); }
};

} // namespace

void RegisterTurnoverReports()
{
    RegisterAskingReport<TKartonStokaReportData>("Картон на стока");
    RegisterAskingReport<TOborotnaWedomostReportData>("Оборотна ведомост");
    RegisterAskingReport<TOborotnaWedomostWytrReportData>("Оборотна ведомост - Вътрешен оборот");
    RegisterAskingReport<TOborWedArticleDataReportData>("Оборотна ведомост - допълнителни данни");
}
