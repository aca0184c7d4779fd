#include "Src/core/database/DatabaseRoutines.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/fund/ChosenMedicines.h"
#include "Src/report-catalogue/fund/FundReports.h"
#include "Src/settings/AppGeneralOptions.h"

// The fund's medicines: on which prescriptions they went out, and what was written off.

namespace {

// The chosen medicines, with the period.
struct TChosenFundArticles : TChosenMedicines {
    explicit TChosenFundArticles(const TReportChoices& P) : TChosenMedicines(P)
    {
        Params += TParams{{"FROM", P.From()}, {"UNTIL", P.Until()}};
    }
};

TParams PharmacyAndFundValues()
{
    const TAppGeneralOptions& G = *GeneralOptions;
    bool IsNumber = false;
    const int Region = G.PHARMACY_NO().left(2).toInt(&IsNumber);
    const QVariantList Office =
        GetQueryValue(R"(SELECT NAME, CITY, ADDRESS, MOL, COMPANY_CONTRACT_NO, COMPANY_CONTRACT_DATE
                         FROM RZOK
                         WHERE ID = :ID)",
                      {{"ID", IsNumber ? Region : -1}})
            .toList();
    return {{"PharmacyName", G.PHARMACY_NAME()},
            {"PharmacyNo", G.PHARMACY_NO()},
            {"PharmacyAddress", G.PHARMACY_ADDRESS()},
            {"ManagerName", G.MANAGER_NAME()},
            {"CompanyName", G.NAME()},
            {"CompanyAddress", G.ADDRESS()},
            {"CompanyMOL", G.MOL()},
            {"RZOKName", Office.value(0)},
            {"RZOKCity", Office.value(1)},
            {"RZOKAddress", Office.value(2)},
            {"RZOKMOL", Office.value(3)},
            {"RZOKContractNo", Office.value(4)},
            {"RZOKContractDate", Office.value(5)}};
}

struct TOt4eteniProduktiPoReceptiNZOKParamDialog : TRptCommonParamDialog {
    PARAMETER(bool, ActiveArticlesOnly, "Само за активни стоки", true);

    TOt4eteniProduktiPoReceptiNZOKParamDialog()
        : TRptCommonParamDialog({riNZOKCodeRange, riOwn, riLastHalfMonth, riSort, riProducer, riSupplier})
    {
        SettingsName = "Ot4eteniProduktiPoReceptiNZOK";
        SortFields = {{"A.NAME, A.ID, S.SALE_DATE DESC, P.PRESCRIPTION_NO", "По наименование на стоката"},
                      {"AN.NZOK_CODE, S.SALE_DATE DESC, P.PRESCRIPTION_NO", "По НЗОК код"}};
    }
};

// A row for each lot that a line was taken from.
class TOt4eteniProduktiPoReceptiNZOKReportData
    : public TAskingReport<TOt4eteniProduktiPoReceptiNZOKParamDialog> {
    void Prepare(const TOt4eteniProduktiPoReceptiNZOKParamDialog& P) override
    {
        TChosenFundArticles Chosen(P);
        if (P.ActiveArticlesOnly)
            Chosen.OnlyActive(P.StartDate);
        AddQuery(
            "plOt4eteniProduktiPoReceptiNZOK",
            R"(SELECT A.ID ARTICLE_ID, A.NAME ARTICLE_LAT_NAME, A.CYR_NAME ARTICLE_CYR_NAME, AN.NZOK_CODE,
                   P.PRESCRIPTION_NO, P.PRESCRIPTION_DATE, S.SALE_DATE, CAST(S.SALE_DATE AS DATE) SALE_DATE_AS_DATE
               FROM PRESCRIPTION P
               JOIN SALE S ON S.ID = P.ID
               JOIN SALE_ITEM SI ON SI.SALE_ID = S.ID
               JOIN DELIVERY_ITEM DI ON DI.ID = SI.DELIVERY_ITEM_ID
               JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
               JOIN ARTICLE A ON A.ID = SI.ARTICLE_ID
               JOIN ARTICLE_NZOK AN ON AN.ID = A.ID)" +
                OnFilledPrescriptions + Chosen.Condition + Only("A.PRODUCER_ID", P.ProducerID) +
                Only("D.SUPPLIER_ID", P.SupplierID) + " ORDER BY " + P.SortExpression,
            Chosen.Params);
        AddValues(PharmacyAndFundValues());
    }
};

// The dialog of a report that has two names: for a range of codes, and for a list of medicines.
class TFundArticlesDialog : public TRptCommonParamDialog {
public:
    using TRptCommonParamDialog::TRptCommonParamDialog;

    // Asks for a range, unless the report's name, which is the caption, says that it is for a list.
    void Preset(const QObject*)
    {
        const bool IsList = Caption.endsWith("за няколко лекарства");
        SettingsName += IsList ? "MultipleArticles" : "StartEndNZOKCode";
        for (TReportInputParam& Input : InputParams)
            if (IsList && Input.InputType == riNZOKCodeRange)
                Input.InputType = riArticlesByNZOKCode;
    }

private:
    // Medicines that are named one by one are shown whatever their group and producer.
    void ApplyForm() override
    {
        TRptCommonParamDialog::ApplyForm();
        if (ArticleIDs.isEmpty())
            return;
        GroupIDs.clear();
        ProducerID = All;
        QStringList Named = Filters.split("; ");
        Named.removeIf([](const QString& Filter) {
            return Filter.startsWith("Група стоки:") || Filter.startsWith("Производител:");
        });
        Filters = Named.join("; ");
    }
};

struct TIzpylneniReceptiDialog : TFundArticlesDialog {
    TIzpylneniReceptiDialog() : TFundArticlesDialog({riHalfMonth, riDealer, riNZOKCodeRange, riGroup, riSort})
    {
        SettingsName = "SpravkaZaIzpylneniReceptiNZOK";
        SortFields = {{"P.PRESCRIPTION_NO", "По номер на рецепта (Възходящо)"},
                      {"P.PRESCRIPTION_NO DESC", "По номер на рецепта (Низходящо)"},
                      {"S.SALE_DATE", "По дата на изпълнение (Възходящо)"},
                      {"S.SALE_DATE DESC", "По дата на изпълнение (Низходящо)"},
                      {"NZOK_CODE", "По НЗОК Код"}};
    }
};

class TIzpylneniReceptiNZOKReportData : public TAskingReport<TIzpylneniReceptiDialog> {
    void Prepare(const TIzpylneniReceptiDialog& P) override
    {
        const TChosenFundArticles Chosen(P);
        AddQuery(
            "plIzpisaniReceptiNZOK",
            R"(SELECT P.PRESCRIPTION_NO, COALESCE(SI.SOLD_AS, AN.NZOK_CODE) NZOK_CODE, A.CYR_NAME ARTICLE_CYR_NAME,
                   CAST(SUM(SI.GIVEN_QUANTITY) AS DOUBLE PRECISION) / M.FACTOR TOTAL_GIVEN_QUANTITY,
                   CAST(CAST(SUM(SI.GIVEN_QUANTITY) AS DOUBLE PRECISION) / M.FACTOR AS NUMERIC(15,3))
                       TOTAL_GIVEN_QUANTITY_RND,
                   S.SALE_DATE, P.PRESCRIPTION_DATE, P.PRESCRIPTION_TYPE_ID, P.PROTOCOL_TYPE_ID, P.PART_ID,
                   S.DOCUMENT_NO SALE_DOCUMENT_NO
               FROM PRESCRIPTION P
               JOIN SALE S ON S.ID = P.ID
               JOIN SALE_ITEM SI ON SI.SALE_ID = S.ID
               JOIN ARTICLE A ON A.ID = SI.ARTICLE_ID
               JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
               JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T')" +
                OnFilledPrescriptions + Only("S.USER_ID", P.DealerID) + Chosen.Condition +
                Only("A.GROUP_ID", P.GroupIDs) + R"(
                    GROUP BY P.PRESCRIPTION_NO, 2, A.CYR_NAME, M.FACTOR, S.SALE_DATE, P.PRESCRIPTION_DATE,
                        P.PRESCRIPTION_TYPE_ID, P.PROTOCOL_TYPE_ID, P.PART_ID, S.DOCUMENT_NO
                    ORDER BY )" +
                P.SortExpression,
            Chosen.Params);
        AddValues(PharmacyAndFundValues());
    }
};

struct TIzpisvaneNaKolDialog : TFundArticlesDialog {
    TIzpisvaneNaKolDialog()
        : TFundArticlesDialog(
              {riHalfMonth, riReasonNZOK, riDealer, riNZOKCodeRange, riGroup, riProducer, riSort})
    {
        SettingsName = "SpravkaZaIzpisvaneNaKolOtNalNaLekZaNZOK";
        SortFields = {{"IC.DOCUMENT_DATE", "По дата на извеждане"},
                      {"IC.DOCUMENT_DATE DESC", "По дата на извеждане (Низх.)"},
                      {"ICR.NAME", "По причина за извеждане"},
                      {"A.NAME", "По наим. на лек. продукт"},
                      {"AN.NZOK_CODE", "По НЗОК Код"}};
    }
};

// A document without a reason of its own has that of its type. Of a correction only the returned goods count.
class TIzpisvaneNaKolOtNalNaLekZaNZOKReportData : public TAskingReport<TIzpisvaneNaKolDialog> {
    void Prepare(const TIzpisvaneNaKolDialog& P) override
    {
        const TChosenFundArticles Chosen(P);
        AddQuery("plIzpisvaneNaKolOtNalNaLekZaNZOK",
                 R"(SELECT AN.ID ARTICLE_ID, AN.NZOK_CODE, A.NAME ARTICLE_NAME, A.CYR_NAME ARTICLE_CYR_NAME,
                        MN.NAME MEASURE_NAME, MN.SHORT_NAME MEASURE_SHORT_NAME, A.ACTIVE_QUANTITY, AN.QUANTITY_PER_PACK,
                        -SUM(ICI.QUANTITY) SUM_INV_COR_ITEM_QUANTITY, IC.DOCUMENT_DATE, IC.DOCUMENT_NO,
                        IC.DOCUMENT_TYPE_ID, T.NAME INV_COR_TYPE_NAME, IC.REMARK INV_COR_REMARK,
                        ICA.ID INV_COR_ITEM_ADD_ID, ICR.ID INV_COR_REASON_ID, ICR.NAME INV_COR_REASON_REASON_NAME
                    FROM INV_COR IC
                    JOIN N_INV_COR_TYPE T ON T.ID = IC.DOCUMENT_TYPE_ID
                    JOIN INV_COR_ITEM ICI ON ICI.INV_COR_ID = IC.ID
                    JOIN DELIVERY_ITEM DI ON DI.ID = ICI.DELIVERY_ITEM_ID
                    JOIN ARTICLE A ON A.ID = DI.ARTICLEID
                    JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
                    JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
                    LEFT JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID
                    LEFT JOIN INV_COR_ADD ICA ON ICA.ID = IC.ID
                    LEFT JOIN N_INV_COR_REASON OWN ON OWN.ID = ICA.REASON_ID
                    LEFT JOIN N_INV_COR_REASON ICR
                        ON ICR.ID = COALESCE(OWN.ID, DECODE(IC.DOCUMENT_TYPE_ID, 6, 5, 7, 3, 11, 4))
                    WHERE IC.DOCUMENT_TYPE_ID IN (6, 7, 11) AND IC.DOCUMENT_DATE >= :FROM AND IC.DOCUMENT_DATE < :UNTIL
                        AND (IC.DOCUMENT_TYPE_ID <> 6 OR ICI.DELTA_PRICE IS NULL AND ICI.QUANTITY < 0))" +
                     Only("ICR.ID", P.ReasonID) + Only("IC.USER_ID", P.DealerID) + Chosen.Condition +
                     Only("A.GROUP_ID", P.GroupIDs) + Only("A.PRODUCER_ID", P.ProducerID) + R"(
                    GROUP BY AN.ID, AN.NZOK_CODE, A.NAME, A.CYR_NAME, MN.NAME, MN.SHORT_NAME, A.ACTIVE_QUANTITY,
                        AN.QUANTITY_PER_PACK, IC.DOCUMENT_DATE, IC.DOCUMENT_NO, IC.DOCUMENT_TYPE_ID, T.NAME, IC.REMARK,
                        ICA.ID, ICR.ID, ICR.NAME
                    ORDER BY )" +
                     P.SortExpression,
                 Chosen.Params);
        AddValues(PharmacyAndFundValues());
    }
};

} // namespace

void RegisterFundProducts()
{
    RegisterAskingReport<TOt4eteniProduktiPoReceptiNZOKReportData>("Отчетени продукти по рецепти на НЗОК");
    RegisterAskingReport<TIzpylneniReceptiNZOKReportData>("Справка за изпълнени рецепти");
    RegisterAskingReport<TIzpisvaneNaKolOtNalNaLekZaNZOKReportData>(
        "Справка за изписване на кол. от наличността на лек. по НЗОК");
}
