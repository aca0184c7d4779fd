#include "Src/core/ProgramClock.h"
#include "Src/report-catalogue/common/AskingReport.h"
#include "Src/report-catalogue/common/StockChoices.h"
#include "Src/report-catalogue/sales/SalesReports.h"
#include "Src/report-catalogue/sales/SoldLines.h"

namespace {

template <bool IsDetailed>
struct TDayDialog : TDVRptDialog {
    PARAMETER(QDate, Day, "Дата:", N18Date());

    TDayDialog()
    {
        Caption = IsDetailed ? "Дневен опис на продажби - Подробно" : "Дневен опис на продажби - Обобщено";
        SettingsName = "DayList";
    }
};

template <bool IsDetailed>
class TDayList : public TAskingReport<TDayDialog<IsDetailed>> {
protected:
    // A row for each sale and credit note of the day; in detail, for each of their lots. What was paid at the
    // counter is given back in cash, as in the cash book.
    void AddDocuments(const QString& Pipeline, const TDayDialog<IsDetailed>& P)
    {
        const QString Sql = R"(
            SELECT SP.*, COALESCE(C.DOCUMENT_NO, S.DOCUMENT_NO) DOCUMENT_NO,
                   TRIM(CASE WHEN C.ID IS NOT NULL AND S.SALE_TYPE_ID = 2 THEN 'Сторно рец. № ' || S.DOCUMENT_NO
                             WHEN C.ID IS NOT NULL THEN 'Сторно на № ' || S.DOCUMENT_NO
                             WHEN S.SALE_TYPE_ID = 2 THEN 'Рецепта НЗОК'
                             WHEN SP.VETERAN <> 0 THEN 'Ветеран'
                             ELSE 'Продажба' END) DOCUMENT_NAME,
                   NULLIF(IIF(C.ID IS NULL, S.INVOICE_NO, C.INVOICE_NO), 0) INVOICE_NO, S.IS_TICKET_PRINTED,
                   K.NAME CUSTOMER_NAME, U.NAME USER_NAME, T.NAME PAYMENT_TYPE_NAME %1
            FROM (SELECT * FROM %2 ORDER BY %4) SP  -- before the names make its rows wide
            LEFT JOIN SALE S ON S.ID = SP.SALE_ID
            LEFT JOIN SALE_COR C ON C.ID = SP.SALE_COR_ID
            LEFT JOIN CUSTOMER K ON K.ID = S.CUSTOMER_ID AND K.ID > 1
            LEFT JOIN APP_USER U ON U.ID = COALESCE(C.USER_ID, S.USER_ID)
            LEFT JOIN N_PAYMENT_TYPE T ON T.ID =
                IIF(C.ID IS NULL, S.PAYMENT_TYPE_ID, FN_REFUND_PAYMENT_TYPE(S.ID)) %3)";
        const QString Keys =
            QString("SALE_DATE, SALE_ID, SALE_COR_ID") + (IsDetailed ? ", SALE_ITEM_ID" : "");
        const QString Lines = SoldLines(Keys, OnlyStore("N_SALE_TYPE_ID", P.SaleOrDeliveryType), {}, false);
        this->AddQuery(Pipeline,
                       IsDetailed ? Sql.arg(", A.CYR_NAME ARTICLE_CYR_NAME, B.PARCEL_NO, I.UNIT_SALE_PRICE",
                                            Lines, R"(
                                            LEFT JOIN SALE_ITEM I ON I.ID = SP.SALE_ITEM_ID
                                            LEFT JOIN ARTICLE A ON A.ID = I.ARTICLE_ID
                                            LEFT JOIN DELIVERY_ITEM D ON D.ID = I.DELIVERY_ITEM_ID
                                            LEFT JOIN PARCEL B ON B.ID = D.PARCEL_ID)",
                                            Keys)
                                  : Sql.arg("", Lines, "", Keys),
                       {{"SINCE", P.Day().startOfDay()}, {"UNTIL", P.Day().addDays(1).startOfDay()}});
        this->AddValues({{"StartDate", P.Day()}, {"SaleTypeID", P.SaleOrDeliveryType}});
    }
};

class TDnevenOpisNaProdajbiPodrobnoReportData : public TDayList<true> {
    void Prepare(const TDayDialog<true>& P) override { AddDocuments("DBDnevenOpisNaProdajbiPodrobno", P); }
};

class TDnevenOpisNaProdajbiObob6tenoReportData : public TDayList<false> {
    void Prepare(const TDayDialog<false>& P) override { AddDocuments("DBDnevenOpisNaProdajbiObob6teno", P); }
};

class TDnevenOpisNaProdajbiObob6tenoSVetReportData : public TDayList<false> {
    void Prepare(const TDayDialog<false>& P) override
    {
        AddDocuments("DBDnevenOpisNaProdajbiObob6tenoSVet", P);
    }
};

} // namespace

void RegisterDayLists()
{
    RegisterAskingReport<TDnevenOpisNaProdajbiPodrobnoReportData>("Дневен опис на продажбите - Подробно");
    RegisterAskingReport<TDnevenOpisNaProdajbiObob6tenoReportData>("Дневен опис на продажбите - Обобщено");
    RegisterAskingReport<TDnevenOpisNaProdajbiObob6tenoSVetReportData>(
        "Дневен опис на продажбите - обобщено + ветерани, военноинв. и военнопостр.");
}
