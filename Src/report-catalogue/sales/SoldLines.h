#pragma once

#include <QString>

// The lines of SP_SPR_STAT_NA_PRODAVBITE from :SINCE up to :UNTIL, summed up for each value of the keys, as
// the table SP of a query; without keys, into one row. Where is a run of " AND ..." on the lines L. Credit
// notes count on their own day. So does, where the cost is asked for, what suppliers have credited of goods
// that were sold before: a line of its article without a sale.
//
//     "SELECT SP.*, A.CYR_NAME FROM " + SoldLines("ARTICLE_ID") + " LEFT JOIN ARTICLE A ON ..."
//
// PACKS, GROSS before discounts, CLIENT, FUND, VETERAN, TOTAL of these three, COST, and with _NET behind them
// CLIENT, TOTAL and COST without VAT; PROFIT is the difference of the last two.
inline QString SoldLines(const QString& Keys, const QString& Where = {}, const QString& MoreSums = {},
                         bool WithCost = true)
{
    return QString(R"(
        (SELECT %1 SUM(PACKS) PACKS, SUM(GROSS) GROSS, SUM(CLIENT) CLIENT, SUM(FUND) FUND, SUM(VETERAN) VETERAN,
                SUM(TOTAL) TOTAL, SUM(COST) COST, SUM(CLIENT / WITH_VAT) CLIENT_NET, SUM(TOTAL / WITH_VAT) TOTAL_NET,
                SUM(COST_NET) COST_NET, SUM(TOTAL / WITH_VAT) - SUM(COST_NET) PROFIT %3
         FROM (SELECT SALE_ID, SALE_COR_ID, SALE_DATE, CAST(SALE_DATE AS DATE) SALE_DAY, N_SALE_TYPE_ID, IS_TICKET_PRINTED, SALE_ITEM_ID,
                      ARTICLE_ID, DELIVERY_TYPE_ID, PACKS, GROSS, CLIENT, FUND, VETERAN, TOTAL, WITH_VAT, COST, COST_NET
               FROM SP_SPR_STAT_NA_PRODAVBITE(:SINCE, :UNTIL, FALSE, NULL, %5)
               %6) L
         WHERE TRUE %2
         %4) SP)")
        .arg(Keys.isEmpty() ? Keys : Keys + ',', Where, MoreSums, Keys.isEmpty() ? Keys : "GROUP BY " + Keys,
             WithCost ? "TRUE" : "FALSE",
             WithCost ? R"(
               UNION ALL
               SELECT NULL, NULL, MADE_AT, CAST(MADE_AT AS DATE), IIF(DELIVERY_TYPE_ID = 2, 2, 1), 'F', NULL,
                      ARTICLE_ID, DELIVERY_TYPE_ID, 0, 0, 0, 0, 0, 0, 1, COST, COST_NET
               FROM SP_SPR_CREDITS_OF_GONE(:SINCE, :UNTIL))"
                      : "");
}

// " AND ..." for the lines L whose article A meets the conditions, themselves a run of " AND ...".
inline QString OfArticles(const QString& Conditions)
{
    return Conditions.isEmpty()
               ? QString()
               : " AND EXISTS (SELECT 1 FROM ARTICLE A WHERE A.ID = L.ARTICLE_ID" + Conditions + ")";
}
