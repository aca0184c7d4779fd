#include "Src/reports/OverallBalance.h"

#include "Src/core/ProgramClock.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QScopedValueRollback>
#include <QTextBrowser>
#include <QTextTable>

using OverallBalance = TOpenPharmacyTest;

TEST_F(OverallBalance, LeadsFromTheStockBeforeAMonthToThatAfterIt)
{
    const QDateTime Earlier = QDateTime::currentDateTime().addMonths(-1); // goods have moved since then
    const QScopedValueRollback Clock(ProgramClock, {[&] { return Earlier; }});
    Change("UPDATE INV_COR_ITEM SET DELTA_PRICE = 3");
    QList<double> Column; // for free sale, at buy prices
    Answers.CloseWith(mrOk);
    Answers.Do([&](TForm& Report) {
        const auto* Table = Report.findChild<QTextBrowser*>()->document()->findChild<QTextTable*>();
        for (int Row = 2; Table && Row < Table->rows(); ++Row)
            Column << Table->cellAt(Row, 1).firstCursorPosition().block().text().replace(',', '.').toDouble();
    });
    ShowOverallBalanceReport();

    ASSERT_EQ(Column.size(), 6);
    EXPECT_LT(Column[2], 0) << "sales";
    EXPECT_NEAR(std::accumulate(Column.begin(), Column.end() - 1, 0.0), Column.last(), 0.03);
    const QDate NextMonth = Earlier.date().addDays(1 - Earlier.date().day()).addMonths(1);
    EXPECT_NEAR(Column.last(),
                GetQueryValue(R"(SELECT SUM(M.QUANTITY * 1e0 / U.FACTOR
                                            * (L.BUY_PRICE + (SELECT DELTA_PRICE
                                                              FROM SP_SPR_ARTICLE_PRICE_COR(:MOMENT - 1, L.ID))))
                                 FROM STOCK_MOVE M
                                 LEFT JOIN DELIVERY_ITEM L ON L.ID = M.LOT_ID
                                 LEFT JOIN MEASURE U ON U.ARTICLE_ID = M.ARTICLE_ID AND U.IS_ATOMIC = 'T'
                                 WHERE M.DEL_TYPE_ID <> 2 AND M.MOVED_AT < :MOMENT)",
                              {{"MOMENT", NextMonth.startOfDay()}})
                    .toDouble(),
                0.01);
}
