#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/common/StockChoices.h"
#include "Src/report-catalogue/drugs/DrugReports.h"
#include "Src/settings/AppGeneralOptions.h"

namespace {

TParams LicenceHolder()
{
    const TAppGeneralOptions& G = *GeneralOptions;
    return {{"PharmacyName", G.PHARMACY_NAME()},
            {"PharmacyAddress", G.PHARMACY_ADDRESS()},
            {"CompanyName", G.NAME()},
            {"CompanyAddress", G.ADDRESS()},
            {"CompanyManagerName", G.MANAGER_NAME()},
            {"CompanyLicenceDrugs", G.LICENCE_DRUGS()},
            {"SpecMasterPharmacistUIN", G.SpecMasterPharmacistUIN()}};
}

// 0 unless the period is exactly one quarter of a year.
int QuarterNumber(QDate First, QDate Last)
{
    const bool IsQuarter =
        First.day() == 1 && First.month() % 3 == 1 && Last.addDays(1) == First.addMonths(3);
    return IsQuarter ? Last.month() / 3 : 0;
}

struct TDrugTurnoverDialog : TRptCommonParamDialog {
    PARAMETER(int, DrugType, "Опиати:", 2,
              {{"Само зелени рецепти (Приложение 3)", 1}, {"Само жълти рецепти (Приложение 2)", 2}});

    TDrugTurnoverDialog()
        : TRptCommonParamDialog({riMonthToDate, riSaleOrDeliveryType, riOwn, riSort, riSalableOnly})
    {
        SettingsName = "DrugTurnover";
        NotRemembered = {"DrugType"};
        SortFields = {{"ARTICLE_CYR_NAME", "По наименование на стоката"},
                      {"ZAKUPENO_KOLICHESTWO + KOL_INVENTARIZACII_DEBIT + KOL_KOREKCIONNI_DEBIT DESC",
                       "По закупено количество"},
                      {"PRODADENO_KOLICHESTWO", "По продадено количество"},
                      {"KRAJNO_SALDO_KOL", "По количество налично в края"}};
    }
};

class TUpoiva6tiReportData : public TAskingReport<TDrugTurnoverDialog> {
    void Prepare(const TDrugTurnoverDialog& P) override
    {
        AddQuery("DBUpoiva6ti",
                 R"(SELECT *
                    FROM SP_SPR_OT4ET_UPOIWA6TI_PSIHOTR(:START_DATE, :END_DATE, :STORE, :DRUG_TYPE_ID)
                    WHERE TRUE)" +
                     OnlySalable(P.SalableOnly) + " ORDER BY " + P.SortExpression,
                 {{"START_DATE", P.StartDate},
                  {"END_DATE", P.EndDate},
                  {"STORE", P.SaleOrDeliveryType},
                  {"DRUG_TYPE_ID", P.DrugType()}});
        AddValues(LicenceHolder());
        AddValues({{"QuarterNumber", QuarterNumber(P.StartDate, P.EndDate)},
                   {"DrugTypeID", P.DrugType()},
                   {"SalableArticlesOnly", FlagText(P.SalableOnly)},
                   {"CompanyLicenseDrugs", GeneralOptions->LICENCE_DRUGS()}});
    }
};

struct TSpecialenRegistyrParamDialog : TRptCommonParamDialog {
    TSpecialenRegistyrParamDialog()
        : TRptCommonParamDialog({Forgotten(riArticle), riMonthToDate, riDeliveryType})
    {
        SettingsName = "SpecialRegister";
        NotRemembered = {"WithMovementOnly", "IncludeInitialQuantities"};
        OffersNotSalable = true;
        ListedDrugs = EDrugs::Controlled;
    }

    void CheckForm() override
    {
        TRptCommonParamDialog::CheckForm();
        const TReportChoices Chosen = Entered();
        if (Chosen.ArticleID != All &&
            GetQueryValue("SELECT IS_DRUG FROM ARTICLE WHERE ID = :ID", {{"ID", Chosen.ArticleID}})
                    .toString() != "T")
            ShowWarning(Format(
                "Внимание: %s не е опиат!\nСправката \"Специален регистър\" е предназначена за опиати.",
                {Chosen.ArticleName}));
    }
};

template <typename TDialog>
class TSpecialRegister : public TAskingReport<TDialog> {
protected:
    void AddRegister(const QString& Pipeline, const TDialog& P, const QString& WhereAndOrder)
    {
        const bool IsOfAll = P.ArticleID == P.All;
        ChangeDatabase({lkMoves}, [&] { ExecStoredProc("SP_KEEP_DRUG_OPERATIONS", P.Days()); });
        this->AddQuery(
            Pipeline,
            QString("SELECT SP.*") + AndStoreName +
                R"(FROM SP_SPR_SPECIALEN_REGISTYR(:FROM_ARTICLE_ID, :TO_ARTICLE_ID, :BEGIN_DATE, :END_DATE,
                                                             :FROM_DEL_TYPE_ID, :TO_DEL_TYPE_ID) SP )" +
                WhereAndOrder,
            StoreRange(P.DeliveryTypeKey) + TParams{{"FROM_ARTICLE_ID", IsOfAll ? 1 : P.ArticleID},
                                                    {"TO_ARTICLE_ID", IsOfAll ? INT_MAX : P.ArticleID},
                                                    {"BEGIN_DATE", P.StartDate},
                                                    {"END_DATE", P.EndDate}});
        this->AddValues(LicenceHolder());
        this->AddValues({{"DeliveryTypeID", P.DeliveryTypeKey},
                         {"ArticleName", IsOfAll ? "ВСИЧКИ ОПИАТИ" : P.ArticleName}});
    }
};

struct TRegisterByArticlesDialog : TSpecialenRegistyrParamDialog {
    PARAMETER(bool, WithMovementOnly, "Само стоките с движение");
};

class TSpecialenRegistyrReportData : public TSpecialRegister<TRegisterByArticlesDialog> {
    void Prepare(const TRegisterByArticlesDialog& P) override
    {
        const QString Where =
            P.WithMovementOnly ? "WHERE DOCUMENT_TYPE_INFO_ID > 0 OR NACHALNO_SALDO > 0" : "";
        AddRegister("SpecialenRegistyr", P, Where + " ORDER BY ARTICLE_NAME, ROW_NO");
    }
};

struct TRegisterByOperationsDialog : TSpecialenRegistyrParamDialog {
    PARAMETER(bool, IncludeInitialQuantities, "Покажи начално салдо");
};

// The numbers begin anew with each year, so it is time that keeps them in order.
class TSpecialenRegistyr2ReportData : public TSpecialRegister<TRegisterByOperationsDialog> {
    void Prepare(const TRegisterByOperationsDialog& P) override
    {
        const QString Where = P.IncludeInitialQuantities ? "" : "WHERE DOCUMENT_TYPE_INFO_ID > 0";
        AddRegister("SpecialenRegistyr2", P, Where + " ORDER BY DOCUMENT_DATE, OPERATION_NO, ROW_NO");
    }
};

} // namespace

void RegisterDrugRegisters()
{
    RegisterAskingReport<TUpoiva6tiReportData>("Отчет за упойващи и психотропни вещества");
    RegisterAskingReport<TSpecialenRegistyrReportData>("Специален регистър");
    RegisterAskingReport<TSpecialenRegistyr2ReportData>("Специален регистър 2");
}
