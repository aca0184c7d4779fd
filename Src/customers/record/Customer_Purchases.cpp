#include "Src/customers/record/Customer.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/workstation/AppAdvancedOptions.h"
#include "Src/core/workstation/AppOptions.h"

namespace {

const QString HisSales = "S.CUSTOMER_ID = :ID AND S.SALE_DATE >= :SINCE AND S.SALE_DATE < :UNTIL";

// The goods that the customer has bought: free sales first, and of each kind the most frequent ones.
QString BoughtGoods(const TParams& Period)
{
    const auto Goods = OpenQuery(QString(R"(
        SELECT FIRST 30 A.CYR_NAME, S.SALE_TYPE_ID, SUM(SI.GIVEN_QUANTITY) / CAST(M.FACTOR AS DOUBLE PRECISION) PACKS
        FROM SALE S
        JOIN SALE_ITEM SI ON SI.SALE_ID = S.ID
        JOIN ARTICLE A ON A.ID = SI.ARTICLE_ID
        JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        WHERE %1
        GROUP BY M.FACTOR, S.SALE_TYPE_ID, A.CYR_NAME
        ORDER BY 2, 3 DESC, 1)")
                                     .arg(HisSales),
                                 Period);
    QString Text = "Закупени стоки | кол. опаковки | тип прод. \n" + QString(57, '-') + "\n";
    for (TDataSet& Row = *Goods; !Row.IsEof(); Row.Next())
        Text += Format("%-30.30s |%-6.2f|%s\n", {Row["CYR_NAME"].Value(), Row["PACKS"].Value(),
                                                 Row["SALE_TYPE_ID"].AsInteger() == 1 ? "Своб" : "НЗОК"});
    return Text;
}

// What the customer has paid. The lines of a free sale are rounded together here, so with packs that were
// split the sum may differ from the receipt by a stotinka.
QString PaidTotals(const TParams& Period)
{
    const QVariantList Paid = GetQueryValue(QString(R"(
        SELECT COALESCE(SUM(IIF(IS_FREE, CAST(FN_LESS_DISCOUNT(OF_LINES, DISCOUNT, DISCOUNT_METHOD) AS NUMERIC(18,2)), 0)), 0),
               COALESCE(SUM(IIF(IS_FREE, 0, (SELECT TOTAL - REIMBURSED FROM SP_PURCHASE_VALUE(T.ID)))), 0)
        FROM (SELECT S.ID, S.SALE_TYPE_ID = 1 IS_FREE, S.DISCOUNT, S.DISCOUNT_METHOD,
                     CAST(CAST(SUM(FN_DISCOUNTED_PRICE(S.ID, I.UNIT_SALE_PRICE, I.DISCOUNT) * 1E0 * I.GIVEN_QUANTITY / M.FACTOR)
                               AS NUMERIC(18,3)) AS NUMERIC(18,2)) OF_LINES
              FROM SALE S
              JOIN SALE_ITEM I ON I.SALE_ID = S.ID
              JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
              WHERE %1
              GROUP BY S.ID, S.SALE_TYPE_ID, S.DISCOUNT, S.DISCOUNT_METHOD) T)")
                                                .arg(HisSales),
                                            Period)
                                  .toList();
    return Format("Общо своб.: %.2f лв. НЗОК: %.2f лв.\n", Paid);
}

} // namespace

QString TCustomer::GetPurchaseStatisticsText() const
{
    constexpr int HalfYear = 183;
    const int Days = AppOptions->CustomerStatisticsCheckPeriod();
    const QDate Tomorrow = N18Date().addDays(1);
    const TParams Period{{"ID", ID()}, {"SINCE", Tomorrow.addDays(-Days)}, {"UNTIL", Tomorrow}};
    const QVariantList Visits =
        GetQueryValue("SELECT COUNT(*), MAX(S.SALE_DATE) FROM SALE S WHERE " + HisSales, Period).toList();

    QString Text =
        QString("Последно посещение: %1\nБрой посещения за последните %2: %3\n")
            .arg(Visits[1].toDateTime().toString("dd.MM.yyyy HH:mm"),
                 Days == HalfYear ? "6 месеца" : QString("%1 дни").arg(Days), Visits[0].toString());
    if (Visits[0].toInt() > 0)
        Text += BoughtGoods(Period);
    if (AppOptions->AdvancedOptions()->ShowCustomerSalesTotal())
        Text += PaidTotals(Period);
    return Text;
}
