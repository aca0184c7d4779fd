#include "Src/nzok-calculators/Calculators.h"
#include "Src/nzok-dialogs/list/SalesNZOKForm.h"
#include "Tests/Src/nzok-dialogs/editor/FundCounter.h"

using ImpatientKeys = TFundCounterTest;

TEST_F(ImpatientKeys, DuringTheReceiptF5BeginsAPrescriptionAndAScanASale)
{
    TImpatientCashier Cashier;
    const auto ServeAnd = [&](const QString& MKB, const QString& Code, std::function<void(QWidget&)> Ahead) {
        Rest();
        QWidget& Editor = *QApplication::activeModalWidget();
        FillHead(Editor, NewPatient);
        FillLine(Editor, MKB, Code, "30");
        Cashier.Types = std::move(Ahead);
        Confirm();
    };
    Answers.Do([&](TForm&) {
        ServeAnd("I10", "CF121", [](QWidget& Busy) { QTest::keyClick(Busy.windowHandle(), Qt::Key_F5); });
        Answers.Do([&](TForm&) {
            ServeAnd("E78.0", "CF141", [](QWidget& Busy) { ScanAt(Busy, SyrupCode); });
            Answers.Do([](TForm&) {
                Rest();
                Press(Qt::Key_F3);
            });
        });
    });
    OpenNZOKSaleEditor();
    ASSERT_EQ(Desk.Receipts().size(), 3);
    EXPECT_EQ(Desk.Receipts().back().Total, Currency(7.5));
}

TEST_F(ImpatientKeys, AScanDuringACalculatorsReceiptBeginsASale)
{
    TImpatientCashier Cashier;
    Answers.Do([&](TForm&) {
        Rest();
        Scan("CF121");
        Scan("30");
        Cashier.Types = [](QWidget& Busy) { ScanAt(Busy, SyrupCode); };
        Confirm();
    });
    Answers.Do([](TForm&) {
        Rest();
        Press(Qt::Key_F3);
    });
    ExecutePrescriptionCalc();
    ASSERT_EQ(Desk.Receipts().size(), 2);
    EXPECT_EQ(Desk.Receipts().back().Total, Currency(7.5));
}

TEST_F(ImpatientKeys, AScanInTheListBeginsASale)
{
    TSalesNZOKForm List;
    List.show();
    Return(List);
    Answers.Do([](TForm&) {
        Rest();
        Press(Qt::Key_F3);
    });
    ScanAt(List, SyrupCode);
    ASSERT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Desk.Receipts()[0].Total, Currency(7.5));
}
