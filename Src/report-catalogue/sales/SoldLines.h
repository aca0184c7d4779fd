#pragma once

#include <QString>

// The lines of SP_SPR_STAT_NA_PRODAVBITE from :SINCE up to :UNTIL, summed up for each value of the keys, as
// the table SP of a query; without keys, into one row. Where is a run of " AND ..." on the lines L. Credit
// notes count on their own day.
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
         FROM (SELECT P.*, CAST(SALE_DATE AS DATE) SALE_DAY FROM SP_SPR_STAT_NA_PRODAVBITE(:SINCE, :UNTIL, FALSE, NULL, %5) P) L
         WHERE TRUE %2
         %4) SP)")
        .arg(Keys.isEmpty() ? Keys : Keys + ',', Where, MoreSums, Keys.isEmpty() ? Keys : "GROUP BY " + Keys,
             WithCost ? "TRUE" : "FALSE");
}

// " AND ..." for the lines L whose article A meets the conditions, themselves a run of " AND ...".
inline QString OfArticles(const QString& Conditions)
{
    return Conditions.isEmpty()
               ? QString()
               : " AND EXISTS (SELECT 1 FROM ARTICLE A WHERE A.ID = L.ARTICLE_ID" + Conditions + ")";
}
