#include "Platform/data/MemTable.h"
#include "Src/core/ProgramClock.h"
#include "Src/nzok-reporting/notices/Notices.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/fund/ChosenMedicines.h"
#include "Src/report-catalogue/fund/FundReports.h"
#include "Src/settings/AppGeneralOptions.h"

// The fund's list as the pharmacy has it, and the papers that went to the fund.

namespace {

// What the pharmacy holds of each medicine in the fund's store, in its smallest unit.
const QString FundStock = R"(
    LEFT JOIN (SELECT L.ARTICLEID, SUM(L.QUANTITY_LEFT) UNITS
               FROM DELIVERY_ITEM L
               JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
               WHERE D.DEL_TYPE_ID = 2 AND L.QUANTITY_LEFT <> 0
               GROUP BY L.ARTICLEID) STOCK ON STOCK.ARTICLEID = A.ID)";

struct TOtpadnaliLekarstvaNZOKParamDialog : TRptCommonParamDialog {
    PARAMETER(bool, SuspendOnlyAvailable, "Само наличните", true);

    TOtpadnaliLekarstvaNZOKParamDialog() : TRptCommonParamDialog({riSort, riOwn})
    {
        SettingsName = "DroppedFundMedicines";
        SortFields = {{"A.CYR_NAME", "По наименование на стоката"},
                      {"AN.NZOK_CODE", "По НЗОК код на стоката"},
                      {"P.NAME, A.CYR_NAME", "По производител"}};
    }
};

class TOtpadnaliLekarstvaNZOKReportData : public TAskingReport<TOtpadnaliLekarstvaNZOKParamDialog> {
    void Prepare(const TOtpadnaliLekarstvaNZOKParamDialog& P) override
    {
        AddQuery(
            "DBOtpadnaliLelarstvaNZOK",
            R"(SELECT A.ID ARTICLE_ID, A.NAME ARTICLE_NAME, A.CYR_NAME ARTICLE_CYR_NAME, AN.NZOK_CODE, AN.REINBURSEMENT,
                      P.NAME PRODUCER_NAME, COALESCE(M.FACTOR, 1) MEASURE_ATOMIC_FACTOR,
                      COALESCE(STOCK.UNITS, 0) / CAST(COALESCE(M.FACTOR, 1) AS DOUBLE PRECISION) PACK_QUANTITY_LEFT_SALE_NZOK
               FROM ARTICLE A
               JOIN ARTICLE_NZOK AN ON AN.ID = A.ID AND AN.IS_ACTIVE = 'F'
               LEFT JOIN PRODUCER P ON P.ID = A.PRODUCER_ID
               LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T')" +
                FundStock + (P.SuspendOnlyAvailable ? " WHERE STOCK.UNITS > 0" : "") + " ORDER BY " +
                P.SortExpression);
    }
};

struct TNZOKPriceDifferenceParamDialog : TRptCommonParamDialog {
    PARAMETER(QDate, Day, "Към дата:", N18Date());
    PARAMETER(bool, WithDifferencesOnly, "Само лекарства с разлики в цените");
    PARAMETER(bool, WithNonZeroQuantityLeftOnly, "Само лекарства с ненулеви количества към дата");

    TNZOKPriceDifferenceParamDialog() : TRptCommonParamDialog({riOwn, riSort})
    {
        SettingsName = "FundPriceDifferences";
        NotRemembered = {"Day"};
        SortFields = {{"NZOK_CODE", "По НЗОК код"},
                      {"ARTICLE_CYR_NAME", "По наименование на лекарството"},
                      {"MAX_PRICE DESC", "По нова маск.цена на лекарството"},
                      {"QUANTITY_LEFT DESC", "По налично количество"},
                      {"MAX_PRICE_DIF DESC", "По разлика в макс.цени"},
                      {"REINBURSEMENT_DIF DESC", "По разлика в реинбурсациите"},
                      {"TOTAL_MAX_PRICE DESC", "По сума според нови макс.цени"},
                      {"TOTAL_MAX_PRICE_OLD DESC", "По сума според предишни макс.цени"}};
    }
};

// The stock is that at the end of the day; what moved since is taken back.
class TNZOKPriceDifferenceReportData : public TAskingReport<TNZOKPriceDifferenceParamDialog> {
    void Prepare(const TNZOKPriceDifferenceParamDialog& P) override
    {
        AddQuery(
            "DBNZOKPriceDifference",
            R"(SELECT S.*, MAX_PRICE * QUANTITY_LEFT TOTAL_MAX_PRICE, MAX_PRICE_OLD * QUANTITY_LEFT TOTAL_MAX_PRICE_OLD,
                 MAX_PRICE - MAX_PRICE_OLD MAX_PRICE_DIF, REINBURSEMENT - REINBURSEMENT_OLD REINBURSEMENT_DIF
               FROM (SELECT AN.NZOK_CODE, A.CYR_NAME ARTICLE_CYR_NAME, AN.MAX_PRICE, AN.REINBURSEMENT,
                            IIF(AN.MAX_PRICE_OLD > 0, AN.MAX_PRICE_OLD, AN.MAX_PRICE) MAX_PRICE_OLD,
                            IIF(AN.MAX_PRICE_OLD > 0, AN.REINBURSEMENT_OLD, AN.REINBURSEMENT) REINBURSEMENT_OLD,
                            (COALESCE(STOCK.UNITS, 0) - COALESCE(SINCE.UNITS, 0))
                                / CAST(COALESCE(M.FACTOR, 1) AS DOUBLE PRECISION) QUANTITY_LEFT
                     FROM ARTICLE A
                     JOIN ARTICLE_NZOK AN ON AN.ID = A.ID AND AN.IS_ACTIVE = 'T'
                     LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T')" +
                FundStock + R"(
                          LEFT JOIN (SELECT ARTICLE_ID, SUM(QUANTITY) UNITS
                                     FROM STOCK_MOVE
                                     WHERE MOVED_AT >= :UNTIL AND DEL_TYPE_ID + 0 = 2
                                     GROUP BY ARTICLE_ID) SINCE ON SINCE.ARTICLE_ID = A.ID) S
                    WHERE TRUE)" +
                (P.WithDifferencesOnly
                     ? " AND (MAX_PRICE <> MAX_PRICE_OLD OR REINBURSEMENT <> REINBURSEMENT_OLD)"
                     : "") +
                (P.WithNonZeroQuantityLeftOnly ? " AND QUANTITY_LEFT > 0" : "") + " ORDER BY " +
                P.SortExpression,
            {{"UNTIL", P.Day().addDays(1)}});
        AddValues({{"ToDateTime", P.Day()},
                   {"NZOKLastUpdateDrugs", GeneralOptions->NZOKLastUpdateDrugs().toString("dd.MM.yyyy")}});
    }
};

struct TCenorazpisNZOKParamDialog : TRptCommonParamDialog {
    PARAMETER(bool, OnlyAvailable, "Само наличните");

    TCenorazpisNZOKParamDialog() : TRptCommonParamDialog({riSort, riOwn})
    {
        Caption = "Ценоразпис НЗОК";
        SettingsName = "FundPriceList";
        SortFields = {{"AN.NZOK_CODE", "По НЗОК Код"},
                      {"A.CYR_NAME", "По наименование"},
                      {"AN.MAX_PRICE DESC", "По максимална цена"},
                      {"AN.REINBURSEMENT DESC", "По реимбурсация"},
                      {"AN.MAX_PRICE - AN.REINBURSEMENT DESC", "По доплащане от пациент"}};
    }
};

class TCenorazpisNZOKReportData : public TAskingReport<TCenorazpisNZOKParamDialog> {
    void Prepare(const TCenorazpisNZOKParamDialog& P) override
    {
        AddQuery(
            "plCenorazpisNZOK",
            R"(SELECT AN.NZOK_CODE, A.CYR_NAME ARTICLE_CYR_NAME, AN.MAX_PRICE MAX_PRICE_NZOK, AN.REINBURSEMENT,
                      IIF(AN.IS_FREE = 'T', 0, MAXVALUE(AN.MAX_PRICE - AN.REINBURSEMENT, 0)) ARTICLE_NZOK_CLIENT_PRICE,
                      COALESCE(STOCK.UNITS, 0) NZOK_QUANTITY_LEFT, MN.SHORT_NAME MEASURE_SHORTNAME,
                      COALESCE(LAST_LOT.SALE_PRICE, 0) LAST_SALE_PRICE,
                      IIF(AN.IS_FREE = 'T', 0, MAXVALUE(COALESCE(LAST_LOT.SALE_PRICE, 0) - AN.REINBURSEMENT, 0))
                          ART_NZOK_CLIENT_DEL_PRICE
               FROM ARTICLE A
               JOIN (SELECT N.ID, N.NZOK_CODE, COALESCE(H.IS_ACTIVE, N.IS_ACTIVE) IS_ACTIVE,
                            COALESCE(H.IS_FREE, N.IS_FREE) IS_FREE, COALESCE(H.MAX_PRICE, N.MAX_PRICE) MAX_PRICE,
                            COALESCE(H.REINBURSEMENT, N.REINBURSEMENT) REINBURSEMENT
                     FROM SP_GET_NHIF_LIST('MEDICINES', :DAY) L
                     CROSS JOIN ARTICLE_NZOK N
                     LEFT JOIN NHIF_ART_NZOK_HIST H ON H.NHIF_PERIOD_ID = L.PERIOD_ID AND H.NZOK_CODE = N.NZOK_CODE) AN
                   ON AN.ID = A.ID AND AN.IS_ACTIVE = 'T'
               LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
               LEFT JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID
               LEFT JOIN DELIVERY_ITEM LAST_LOT
                   ON LAST_LOT.ID = (SELECT FIRST 1 L.ID
                                     FROM DELIVERY_ITEM L
                                     JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                                     WHERE L.ARTICLEID = A.ID AND D.DEL_TYPE_ID + 0 = 2
                                     ORDER BY D.DEL_DATE DESC, L.ID DESC))" +
                FundStock + (P.OnlyAvailable ? " WHERE STOCK.UNITS > 0" : "") + " ORDER BY " +
                P.SortExpression,
            {{"DAY", N18Date()}});
    }
};

struct TFundPapersDialog : TRptCommonParamDialog {
    TFundPapersDialog() : TRptCommonParamDialog({riMonthToDate}) {}
};

// What a document asked for is computed from its period, and includes what the fund has refused since: notes
// take that back.
class TOpisNaFakturiKumNZOKReportData : public TAskingReport<TFundPapersDialog> {
    void Prepare(const TFundPapersDialog& P) override
    {
        const char Documents[] = R"(
            SELECT IIF(I.IS_INVOICE = 'T', 'Фактура', 'Финансов отчет') DOCUMENT_NAME, I.INVOICE_NO, I.INVOICE_DATE,
                   CAST(I.PERIOD_START AS DATE) PERIOD_START, CAST(I.PERIOD_END AS DATE) PERIOD_END,
                   CAST(NULL AS BIGINT) CORRECTED_NO, CAST(NULL AS NUMERIC(18,4)) TOTAL,
                   CAST(NULL AS INTEGER) NOTICE_FILE_ID
            FROM RZOK_INVOICE I
            WHERE I.INVOICE_DATE BETWEEN :START_DATE AND :END_DATE
              AND NOT (I.IS_INVOICE = 'F' AND EXISTS (SELECT 1 FROM NHIF_REPORT_MN_DATA WHERE E_INV_NUMBER = I.INVOICE_NO))
            UNION ALL
            SELECT IIF(C.TOTAL_PRICE < 0 OR I.IS_INVOICE = 'T', 'Кредитно известие', 'Дебитно известие'), C.INVOICE_NO,
                   CAST(C.INVOICE_DATE AS DATE), CAST(I.PERIOD_START AS DATE), CAST(I.PERIOD_END AS DATE), I.INVOICE_NO,
                   IIF(I.IS_INVOICE = 'T', -ABS(C.TOTAL_PRICE + COALESCE(C.TOTAL_PRICE_VAT, 0)), C.TOTAL_PRICE), NULL
            FROM RZOK_COR_INVOICE C
            JOIN RZOK_INVOICE I ON I.ID = C.RZOK_INVOICE_ID
            WHERE CAST(C.INVOICE_DATE AS DATE) BETWEEN :START_DATE AND :END_DATE
            UNION ALL
            SELECT IIF(N.MONTHNOTIF_FILE_TYPE_ID = :CORRECTION, 'Електронно известие', 'Електронна фактура'), N.E_INV_NUMBER,
                   CAST(N.E_INV_DATE AS DATE), CAST(N.DATE_FROM AS DATE), CAST(N.DATE_TO AS DATE), NULL, N.MN_TOTAL,
                   IIF(N.MONTHNOTIF_FILE_TYPE_ID = :CORRECTION AND N.MN_TOTAL > 0, N.MONTHNOTIF_FILE_STORE_ID, NULL)
            FROM NHIF_REPORT_MN_DATA N
            WHERE CAST(N.E_INV_DATE AS DATE) BETWEEN :START_DATE AND :END_DATE AND N.E_INV_NUMBER > 0
            UNION ALL
            SELECT CASE WHEN D.TOTAL_PRICE < 0 THEN 'Кредитно известие'
                        WHEN D.COR_DOC_ID > 0 THEN 'Дебитно известие'
                        ELSE IIF(D.DOC_TYPE_ID = 1, 'Фактура - ветерани', 'Фактура - военноинвалиди') END,
                   D.INVOICE_NO, D.INVOICE_DATE, R.START_DATE, R.END_DATE, C.INVOICE_NO, D.TOTAL_PRICE, NULL
            FROM ACC_DOCUMENT D
            JOIN VETERAN_REPORT R ON R.ACC_DOCUMENT_ID = D.ID
            LEFT JOIN ACC_DOCUMENT C ON C.ID = D.COR_DOC_ID
            WHERE D.INVOICE_DATE BETWEEN :START_DATE AND :END_DATE
            ORDER BY 2)";
        TQuery Found(Transaction(), Documents);
        for (const auto& [Name, Value] : P.Days() + TParams{{"CORRECTION", CorrectionNotice}})
            Found.SetParam(Name, Value);
        Found.Open();
        auto Rows = std::make_unique<TMemTable>(Found.FieldDefs());
        Rows->Open();
        Rows->CopyFrom(Found);
        Rows->ChangeShown([&] {
            if (const TField& File = (*Rows)["NOTICE_FILE_ID"];
                !File.IsNull()) { // older ones were kept without their sign
                Rows->Edit();
                (*Rows)["TOTAL"] = NoticeSum(File.AsInteger());
            }
            if (!(*Rows)["TOTAL"].IsNull())
                return;
            const TClaimSums Sums =
                ReadClaim(Transaction(), (*Rows)["PERIOD_START"].AsDate(), (*Rows)["PERIOD_END"].AsDate(),
                          TFundClaim::WithStorned, TFundClaim::AsReported)
                    .Sums();
            Rows->Edit();
            (*Rows)["TOTAL"] = (*Rows)["DOCUMENT_NAME"].AsString() == "Фактура" ? Sums.Fund + Sums.Free
                                                                                : Sums.Fund + Sums.Fees;
        });
        Rows->First();
        AddRows("DBOpisNaFakturiKumNZOK", std::move(Rows));
    }
};

class TDeletedItemsReportData : public TAskingReport<TFundPapersDialog> {
    void Prepare(const TFundPapersDialog& P) override
    {
        AddQuery("DBDeletedItems", R"(
            SELECT ID, USER_NAME, DELETION_DATE, DOCUMENT_NO, DOCUMENT_DATE, DOCUMENT_TYPE_NAME DOC_NAME, ARTICLE_CYR_NAME,
                   QUANTITY, MEASURE_NAME, TOTAL_SALE_PRICE
            FROM DELETED_ITEM
            WHERE DELETION_DATE >= :SINCE AND DELETION_DATE < :UNTIL
            ORDER BY DELETION_DATE, ID)",
                 P.Moments());
    }
};

} // namespace

void RegisterFundPriceLists()
{
    RegisterAskingReport<TOtpadnaliLekarstvaNZOKReportData>("Лекарства, отпаднали от списъка на НЗОК");
    RegisterAskingReport<TNZOKPriceDifferenceReportData>("Разлики в цените по НЗОК");
    RegisterAskingReport<TCenorazpisNZOKReportData>(
        "Цени, наличности и реимбурсация на лек. продукти по НЗОК");
    RegisterAskingReport<TOpisNaFakturiKumNZOKReportData>("Опис на фактури към НЗОК");
    RegisterAskingReport<TDeletedItemsReportData>("Изтрити документи");
}
