#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/sale/Sale.h"
#include "Src/sale/text-mode/DOSSaleEditDlgForm.h"
#include "Src/stock/issues/Izpisvane.h"
#include "Src/stock/issues/ProtocolToSale.h"
#include "Tests/Src/sale/counter/Counter.h"
#include "Tests/Support/WeakLine.h"

// The connection breaks somewhere during each scan. Afterwards the pack is on the bill, or its code is still
// in the field and Enter takes it.
class BrokenLine : public TCounterTest {
protected:
    void SetUp() override
    {
        if (!TTestServer::IsAvailable())
            GTEST_SKIP() << "no database server";
        Change("UPDATE DELIVERY_ITEM SET QUANTITY = 20000, QUANTITY_LEFT = 20000 WHERE ID = :ID",
               {{"ID", SecondLot}});
        Line.emplace(Pharmacy.Path(), Answers);
    }

    static void TakeWhatStandsInTheField(TForm& Window)
    {
        if (auto* Field = qobject_cast<QLineEdit*>(Window.focusWidget());
            Field && Field->isModified() && Field->text().startsWith("38"))
            Press(Qt::Key_Return);
    }

    std::optional<TBehindAWeakLine> Line;
};

TEST_F(BrokenLine, EachScannedPackIsOnTheBillOnce)
{
    for (const int Mode : {dstStandard, dstAutomaticLots}) {
        SCOPED_TRACE(Mode);
        AppOptions->SetDirectSaleType(Mode);
        Sell([&](TSaleEditDlgForm& Editor) {
            int Packs = 0;
            Line->BreakAtEachStepOf([] { Scan(AspirinCode); },
                                    [&] {
                                        TakeWhatStandsInTheField(Editor);
                                        if (Mode != dstStandard)
                                            Press(Qt::Key_Return);
                                        EXPECT_EQ(Editor.Sale().Items.Count(), 1);
                                        EXPECT_EQ(Editor.Sale().Items[0].Quantity(), 20 * ++Packs);
                                    });
            EXPECT_GT(Packs, 5);
            Answers.Click("No", "запазите промените?");
            Answers.Click("OK");
            Press(Qt::Key_Escape);
        });
    }
}

// The scanner types into whatever field has the focus.
TEST_F(BrokenLine, APackThatIsScannedIntoTheDiscountIsOnTheBillOnce)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        int Packs = 0;
        Line->BreakAtEachStepOf(
            [&] {
                Find<QWidget>(Editor, "edTotalDiscount")->setFocus();
                ScanAt(Editor, AspirinCode);
            },
            [&] {
                TakeWhatStandsInTheField(Editor);
                ASSERT_EQ(Editor.Sale().Items.Count(), 1);
                EXPECT_EQ(Editor.Sale().Items[0].Quantity(), 20 * ++Packs);
            });
        Answers.Click("No", "запазите промените?");
        Answers.Click("OK");
        Press(Qt::Key_Escape);
    });
}

TEST_F(BrokenLine, AQuantityStaysWithItsArticleWhenTheScanBehindItBreaksOff)
{
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    Change("UPDATE DELIVERY_ITEM SET QUANTITY = 100, QUANTITY_LEFT = 100 WHERE ID = :ID", {{"ID", SyrupLot}});
    Sell([&](TSaleEditDlgForm& Editor) {
        int Bottles = 0;
        const auto TypeTwo = [] {
            Scan(AspirinCode);
            Type("2");
        };
        TypeTwo();
        Line->BreakAtEachStepOf([&] { ScanAt(Editor, SyrupCode); },
                                [&] {
                                    TakeWhatStandsInTheField(Editor);
                                    Press(Qt::Key_Return);
                                    const auto& Sold = Editor.Sale().Items; // the newest line comes first
                                    ASSERT_EQ(Sold.Count(), 2);
                                    EXPECT_EQ(std::pair(Sold[0].Quantity(), Sold[1].Quantity()),
                                              std::pair(++Bottles, 2 * 20));
                                    TypeTwo();
                                });
        EXPECT_GT(Bottles, 5);
        Press(Qt::Key_Escape);
        Answers.Click("No", "запазите промените?");
        Answers.Click("OK");
        Press(Qt::Key_Escape);
    });
}

TEST_F(BrokenLine, EachScannedPackIsInTheTextModesSaleOnce)
{
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    Answers.Do([&](TForm& Window) {
        auto& Host = dynamic_cast<TSaleHost&>(Window);
        int Steps = 0;
        Line->BreakAtEachStepOf([] { Scan(AspirinCode); },
                                [&] {
                                    TakeWhatStandsInTheField(Window);
                                    ++Steps;
                                    const TSaleLine* Sold = Host.CurrentLine();
                                    ASSERT_TRUE(Sold);
                                    EXPECT_EQ(Sold->DistributedQuantity(), 20);
                                    Answers.Click("Yes");
                                    Press(Qt::Key_F8);
                                    Return(Window);
                                });
        EXPECT_GT(Steps, 5);
        Answers.Click("OK");
        Press(Qt::Key_Escape);
    });
    TDOSSaleEditDlgForm().Execute();
}

TEST_F(BrokenLine, NeitherOfTwoScansIsLostInTheTextMode)
{
    Change("UPDATE DELIVERY_ITEM SET QUANTITY = 100, QUANTITY_LEFT = 100 WHERE ID = :ID", {{"ID", SyrupLot}});
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    Answers.Do([&](TForm& Window) {
        const TSaleDocument& Sale = dynamic_cast<TSaleHost&>(Window).Document();
        int Times = 0;
        Scan(AspirinCode);
        Line->BreakAtEachStepOf([] { Scan(SyrupCode); },
                                [&] {
                                    TakeWhatStandsInTheField(Window);
                                    Press(Qt::Key_Return);
                                    QList<int> Sold;
                                    for (const TSaleLine* Each : Sale.Lines())
                                        Sold << Each->DistributedQuantity();
                                    std::ranges::sort(Sold);
                                    ++Times;
                                    EXPECT_EQ(Sold, (QList{Times, 20 * Times}));
                                    Scan(AspirinCode);
                                });
        EXPECT_GT(Times, 5);
        Answers.Do([](TForm&) { Press(Qt::Key_Escape); });
        Press(Qt::Key_Escape);
    });
    TDOSSaleEditDlgForm().Execute();
}

// If the sale was empty in the window, closing the window would delete it.
TEST_F(BrokenLine, ASaleThatIsReadAnewIsWholeAfterwards)
{
    TSale Sale;
    Sale.Load(LastOldSale);
    const int Lines = Sale.Items.Count();
    Line->BreakAtEachStepOf(
        [&] {
            Line->ChangeElsewhere(
                QString("UPDATE SALE SET IS_TAXED = IS_TAXED WHERE ID = %1").arg(LastOldSale));
            Guarded([&] { Sale.FollowOthers(); });
        },
        [&] { EXPECT_EQ(std::pair(Sale.ID(), Sale.Items.Count()), std::pair(LastOldSale, Lines)); });
}

TEST_F(BrokenLine, ATypedQuantityIsTakenFromTheLotsOrStandsInItsField)
{
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        Press(Qt::Key_Return);
        int Packs = 1;
        const auto BeginToCorrect = [&] {
            Press(Qt::Key_F6);
            ASSERT_EQ(Focused(Editor), "edArticle");
            Press(Qt::Key_Tab);
            ASSERT_EQ(Focused(Editor), "edQuantity");
        };
        BeginToCorrect();
        Line->BreakAtEachStepOf([&] { Scan(QString::number(++Packs)); },
                                [&] {
                                    for (int More = 0; More < 3 && Focused(Editor) == "edQuantity"; ++More)
                                        Press(Qt::Key_Return);
                                    const TSaleItem& Sold = Editor.Sale().Items[0];
                                    EXPECT_EQ(std::pair(Sold.Quantity(), Sold.DistributedQuantity()),
                                              std::pair(20 * Packs, 20 * Packs));
                                    BeginToCorrect();
                                });
        EXPECT_GT(Packs, 3);
        Press(Qt::Key_Escape);
        Answers.Click("No", "запазите промените?");
        Answers.Click("OK");
        Press(Qt::Key_Escape);
    });
}

// The protocol's goods are held for one connection, so a new connection must take them over.
TEST_F(BrokenLine, TheGoodsOfAProtocolStayWithItsSale)
{
    TIzpisvane Protocol(ikProtocol, false);
    Protocol.PrepareNew({});
    Protocol.AddArticleAllLots(Syrup);
    Protocol.Save();
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    Answers.Do([&](TForm& Window) {
        auto& Editor = dynamic_cast<TSaleEditDlgForm&>(Window);
        int Packs = 4;
        const auto BeginToCorrect = [&] {
            Press(Qt::Key_F6);
            Press(Qt::Key_Tab);
            ASSERT_EQ(Focused(Editor), "edQuantity");
        };
        BeginToCorrect();
        Line->BreakAtEachStepOf(
            [&] {
                Packs = 9 - Packs;
                Scan(QString::number(Packs));
            },
            [&] {
                for (int More = 0; More < 3 && Focused(Editor) == "edQuantity"; ++More)
                    Press(Qt::Key_Return);
                EXPECT_EQ(Editor.Sale().Items[0].DistributedQuantity(), Packs);
                BeginToCorrect();
            });
        Press(Qt::Key_Escape);
        Answers.Click("No", "запазите промените?");
        Answers.Click("OK");
        Press(Qt::Key_Escape);
    });
    TransformProtocolToSale(Protocol, TransferIssueDocumentToSale);
    EXPECT_EQ(std::pair(GetLotQuantityLeft(SyrupLot), Protocol.IsReadOnly()), std::pair(0, false));
}

TEST_F(BrokenLine, WhereverItBreaksWhileASaleIsClosedThereIsOneSaleWithOneReceipt)
{
    int Waited = 0;
    const auto ReadAndAgree = [&](TForm& Message) {
        EXPECT_NE(Message.windowTitle(), "Прекъснат фискален бон") << "the program has seen it come out";
        for (const QLabel* Label : Message.findChildren<QLabel*>())
            EXPECT_FALSE(Label->text().contains("от друго работно място"));
        for (const char* Button : {"Retry", "OK", "Yes"})
            if (auto* Found = Message.findChild<QAbstractButton*>(Button)) {
                Waited += QString(Button) == "Retry";
                Found->click();
                return true;
            }
        return false;
    };
    bool HasBroken = true;
    for (int Step = 0; HasBroken && !HasFailure(); Step += 3) {
        SCOPED_TRACE(Step);
        const QString Customer = QString("Купувач %1 Огнянов").arg(Step);
        Waited = 0;
        const size_t Receipts = Desk.Receipts().size();
        const int Before = LastSale();
        Sell([&](TSaleEditDlgForm& Editor) {
            Scan(AspirinCode);
            Editor.FocusField("Name");
            Scan(Customer);
            const QScopedValueRollback Reading(TForm::BeforeModal, {ReadAndAgree});
            HasBroken = Line->BreakAfter(Step, [&] {
                for (int Try = 0; Try < 3 && Editor.isVisible(); ++Try) {
                    Return(Editor);
                    Press(Qt::Key_F3);
                }
            });
        });
        const QScopedValueRollback Reading(TForm::BeforeModal, {ReadAndAgree});
        EXPECT_TRUE(CheckN18DeviceBeforeSale()); // settles the receipt that was interrupted
        EXPECT_LE(Waited, 1) << "it is back";
        EXPECT_EQ(Desk.Receipts().size(), Receipts + 1);
        EXPECT_EQ(GetQueryValue(R"(SELECT LIST(S.IS_TICKET_PRINTED || ' ' || C.NAME)
                                   FROM SALE S
                                   JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID
                                   WHERE S.ID > :ID)",
                                {{"ID", Before}}),
                  "T " + Customer);
    }
}
