#include "Src/add-ons/LoyaltyAddOn.h"
#include "Src/chain/loyalty/LoyaltyProgramme.h"
#include "Src/shared-ui/messages/PopupMessage.h"
#include "Src/special-sales/wholesale/WholeSaleEditDlgForm.h"
#include "Tests/Peers/chain/ChainFixture.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Src/sale/counter/Counter.h"

#include <QPlainTextEdit>
#include <QSpinBox>

// A customer with 120 points comes to the counter. He gets a point for each lev, and a point is worth 0.03.
class LoyaltyAtTheCounter : public TCounterTest {
protected:
    LoyaltyAtTheCounter()
    {
        SaleAddOns = {MakeLoyaltyAddOn};
        ConnectLoyalty();
        General.SetLoyaltyProgramIsActive(true);
        Advanced().SetShowLoyaltyPointsTextInTicket(true);
        AppOptions->SetDirectSaleType(dstAutomaticLots);
        GiveCardTo(Customer);
    }
    ~LoyaltyAtTheCounter() override { SaleAddOns.clear(); }

    void GiveCardTo(int CustomerID)
    {
        Change("UPDATE CUSTOMER SET BARCODE = NULL WHERE BARCODE = :CARD", {{"CARD", Card}});
        Change("UPDATE CUSTOMER SET BARCODE = :CARD WHERE ID = :ID", {{"CARD", Card}, {"ID", CustomerID}});
    }
    double Points()
    {
        return Chain.Look([this](TSimulatedChain& Server) { return Server.Cards[Card].Points; });
    }
    QStringList Asked()
    {
        return Chain.Look([](TSimulatedChain& Server) {
            QStringList Names;
            for (const QString& Path : std::exchange(Server.Asked, {}))
                Names += Path.section('/', 0, 0);
            return Names;
        });
    }
    // Expects the note that tells the customer his points, after a registered sale.
    void ExpectPoints()
    {
        Answers.Do([](TForm& Note) {
            EXPECT_THAT(Find<QLabel>(Note, "lblLines")->text(), Says("Точки от текущата продажба"));
            Note.CloseWith(mrOk);
        });
    }
    void Greet(TSaleEditDlgForm& Editor)
    {
        Rest();
        Editor.SetCustomer(Customer);
        Return(Editor);
    }
    // Makes the server do its work and hang up, once.
    void LoseAnswerOf(const QString& Request, const QByteArray& But = {},
                      TSimulatedChain::EFault Fault = TSimulatedChain::EFault::Lost)
    {
        Chain.OnAsked = [=, this] {
            if (Chain.Asked.last().startsWith(Request) && (But.isEmpty() || !Chain.LastBody.contains(But)))
                Chain.Fault = Fault;
        };
    }
    void AnswerAgain()
    {
        Chain.OnAsked = {};
        Chain.Fault = TSimulatedChain::EFault::None;
    }
    void EnterSyrup(TSaleEditDlgForm& Editor)
    {
        Greet(Editor);
        Scan(SyrupCode);
        Press(Qt::Key_Return);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(7.5));
    }
    void SpendAll(QWidget& Editor, int AnswerToFailure = mrNone)
    {
        Answers.CloseWith(mrYes);
        Answers.Do([](TForm& Form) {
            EXPECT_EQ(Find<QSpinBox>(Form, "edUsedPoints")->value(), 120);
            Find<TAction>(Form, "acOk")->Execute();
        });
        if (AnswerToFailure != mrNone)
            Answers.CloseWith(AnswerToFailure);
        RunAction(Editor, "acPointsToDiscountConversion");
    }
    // Exchanges points for a pack, in the window for that.
    void IssuePack(TForm& Issue)
    {
        Answers.Do([this](TForm& Bonus) {
            Answers.Do([](TForm& Lots) {
                GridRows(Lots, "dgrParcels").Edit();
                GridRows(Lots, "dgrParcels")["GIVEN_QUANTITY"] = 20;
                RunAction(Lots, "acOk");
            });
            Bonus.CloseWith(mrOk);
        });
        RunAction(Issue, "acAdd");
    }

    // Ends the sale as a power cut would: what was noted of it stays.
    void LoseSale(TSaleEditDlgForm& Editor)
    {
        const QString Kept = RecoveryFile(RetailRecoveryFileName);
        QFile::copy(Kept, Kept + "~");
        Answers.CloseWith(mrNo);
        if (N18Mode)
            Answers.CloseWith(mrOk);
        CloseUnnoticed(Editor);
    }
    static void CloseUnnoticed(TSaleEditDlgForm& Editor)
    {
        Change("UPDATE LOYALTY_SPENT_POINTS SET ENTRY_KEY = -ENTRY_KEY");
        RunAction(Editor, "acClose");
        Change("UPDATE LOYALTY_SPENT_POINTS SET ENTRY_KEY = -ENTRY_KEY");
    }
    static void FindInterruptedSale()
    {
        const QString Kept = RecoveryFile(RetailRecoveryFileName);
        ASSERT_TRUE(QFile::rename(Kept + "~", Kept));
    }
    QVariant Row(const QString& Column)
    {
        return There("SELECT " + Column + " FROM LOYALTY_SALE WHERE ID = (SELECT MAX(ID) FROM SALE)");
    }

    const QString Card = "7700000012";
    const int Customer = There("SELECT MIN(ID) FROM CUSTOMER WHERE ID > 1").toInt(); // has no discounts
    TTestChain Chain;
};

TEST_F(LoyaltyAtTheCounter, ANewCardBringsPointsThoughTheChainRefusesToPutItInPlaceOfTheOldOne)
{
    General.SetLoyaltyProgramSynchCustomers(true);
    Change("INSERT INTO LOYALTY_CHANGED_CARD (CUSTOMER_ID, KNOWN_CARD) VALUES (:ID, '7700000024')",
           {{"ID", Customer}});
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Greet(Editor);
        Scan(SyrupCode);
        Press(Qt::Key_F3);
        ExpectPoints();
    }));
    EXPECT_EQ(Points(), 127);
}

TEST_F(LoyaltyAtTheCounter, ThePointsOfASaleArePreviewedPrintedAndRegistered)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Rest();
        Press(Qt::Key_F2);
        Answers.Do([&](TForm& Lookup) {
            GridRows(Lookup).Locate("ID", Customer);
            Lookup.CloseWith(mrOk);
        });
        Press(Qt::Key_F1);
        Return(Editor);
        EXPECT_EQ(Focused(Editor), "edArticle");
        Scan(SyrupCode);
        Press(Qt::Key_F3);
        ExpectPoints();
    }));
    EXPECT_EQ(Asked().join(' '), "checkCustomerCard schemaInfo generatePoints generatePoints");
    EXPECT_EQ(Points(), 127);
    EXPECT_EQ(Row("LOYALTY_EVENT_ID"), 1000);
    EXPECT_EQ(Row("LOYALTY_POINTS_GENERATED"), 7);
    EXPECT_EQ(Desk.Receipts().size(), 1);

    Sell(
        [&](TSaleEditDlgForm& Editor) {
            TReceiptSource Again = Editor.Sale().Receipt();
            MakeLoyaltyAddOn(Editor)->AddToReceipt(Again);
            EXPECT_EQ(Again.LoyaltyPoints, 127) << "those of the sale are among them";
            Press(Qt::Key_Escape);
        },
        LastSale());
}

TEST_F(LoyaltyAtTheCounter, AServiceThatDiesBehindTheReceiptIsLeftToTheList)
{
    EXPECT_FALSE(Sell([&](TSaleEditDlgForm& Editor) {
        Greet(Editor);
        Scan(SyrupCode);
        LoseAnswerOf("generatePoints", " id=\"-1\" document_no");
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("Грешка при осъществяването"));
        Press(Qt::Key_Escape);
        EXPECT_FALSE(Editor.isVisible());
    }));
    EXPECT_EQ(NewSales(), 1);
    EXPECT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Points(), 127) << "the answer was lost, not the points";

    AnswerAgain();
    Answers.Do([](TForm& Note) {
        EXPECT_EQ(Find<QLabel>(Note, "lblLines")->text(),
                  "Точки от текущата продажба : 7\nОбщо натрупани точки : 127");
        Press(Qt::Key_Return);
    });
    SalesListHooks.RegisterLoyaltySale(LastSale());
    EXPECT_EQ(Points(), 127);
    EXPECT_EQ(Row("LOYALTY_EVENT_ID"), 1000);
    EXPECT_REFUSAL(SalesListHooks.RegisterLoyaltySale(LastSale()), "Продажбата вече е регистрирана по");
}

TEST_F(LoyaltyAtTheCounter, ASilentServiceStopsNoSale)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Greet(Editor);
        Scan(SyrupCode);
        Chain.Fault = TSimulatedChain::EFault::Dead;
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("я регистрирайте от списъка"));
    }));
    EXPECT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Points(), 120);
}

TEST_F(LoyaltyAtTheCounter, PointsBecomeADiscountOnceThoughTheAnswerIsLost)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        EnterSyrup(Editor);
        Answers.CloseWith(mrYes);
        Answers.Do([](TForm&) {
            Press(Qt::Key_0);
            Press(Qt::Key_Return); // 0 points end the window without a discount
        });
        RunAction(Editor, "acPointsToDiscountConversion");
        EXPECT_EQ(Points(), 120);

        LoseAnswerOf("convertPointsToDiscount");
        Answers.CloseWith(mrYes);
        Answers.Do([](TForm& Form) { Find<TAction>(Form, "acOk")->Execute(); });
        Answers.CloseWith(mrOk);
        RunAction(Editor, "acPointsToDiscountConversion");
        EXPECT_THAT(Answers.Seen().last(), Says("Не е сигурно"));
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(7.5));
        EXPECT_EQ(Points(), 0);

        AnswerAgain();
        EXPECT_THAT(Told([&] { RunAction(Editor, "acPointsToDiscountConversion"); }, mrYes),
                    Says("вече са взети 120 точки"));
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(3.9));
        RunAction(Editor, "acPointsToDiscountConversion");
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(3.9)) << "once is enough";
        EXPECT_FALSE(Editor.IsEditable());
        Return(Editor);
        Press(Qt::Key_F3);
        ExpectPoints();
    }));
    EXPECT_EQ(Desk.Receipts().back().Total, Currency(3.9));
    EXPECT_EQ(Row("LOYALTY_DISCOUNT_SUM").value<Currency>(), Currency(3.6));
    EXPECT_EQ(Points(), 3);
}

TEST_F(LoyaltyAtTheCounter, APaidDiscountIsntForgottenWhenTheSaleIsConfirmedAtOnce)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        EnterSyrup(Editor);
        LoseAnswerOf("convertPointsToDiscount");
        SpendAll(Editor, mrOk);
        AnswerAgain();
        Return(Editor);
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrYes), Says("вече са взети 120 точки"));
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(3.9));
        Press(Qt::Key_F3);
        ExpectPoints();
    }));
    EXPECT_EQ(Desk.Receipts().back().Total, Currency(3.9));
}

TEST_F(LoyaltyAtTheCounter, TwoTillsWithOneCardTakeADiscountOnce)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        EnterSyrup(Editor);
        Chain.OnAsked = [this] {
            if (!Chain.Asked.last().startsWith("convertPointsToDiscount"))
                return;
            TDatabase OtherTill;
            OtherTill.Connect(Pharmacy.Path());
            TTransaction Passing(OtherTill);
            TStatement(Passing, "UPDATE LOYALTY_SPENT_POINTS SET ENTRY_KEY = 1").Execute();
            Passing.Commit();
        };
        SpendAll(Editor, mrOk);
        EXPECT_THAT(Answers.Seen().last(), Says("взета в друга продажба"));
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(7.5));
        AnswerAgain();
        Answers.CloseWith(mrNo);
        Answers.CloseWith(mrOk);
        RunAction(Editor, "acClose");
    });
    EXPECT_EQ(RowsOf("LOYALTY_SPENT_POINTS"), 1);
}

// The page of some other server doesn't mean that the card was refused.
TEST_F(LoyaltyAtTheCounter, AnUnreadableAnswerIsNoRefusal)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        EnterSyrup(Editor);
        LoseAnswerOf("convertPointsToDiscount", {}, TSimulatedChain::EFault::NoXML);
        SpendAll(Editor, mrOk);
        AnswerAgain();
        EXPECT_THAT(Told([&] { RunAction(Editor, "acPointsToDiscountConversion"); }, mrYes),
                    Says("вече са взети 120 точки"));
        Answers.CloseWith(mrNo);
        Answers.CloseWith(mrOk);
        RunAction(Editor, "acClose");
    });
}

// The card has 120 points and gives 50. If exactly 50 are gone, the service has taken them. Otherwise only
// the user can know.
TEST_F(LoyaltyAtTheCounter, PointsThatAlsoChangedElsewhereAreNeverSpentTwiceInSilence)
{
    struct TCase {
        double Elsewhere;
        int Answer;
        double Left;
        Currency Total;
    };
    for (const TCase& Case : {TCase{5, mrYes, 75, Currency(6)},
                              {5, mrNo, 25, Currency(6)},
                              {5, mrCancel, 75, Currency(7.5)},
                              {50, mrCancel, 120, Currency(7.5)}}) { // looks as if nothing was taken
        Chain.Look([&](TSimulatedChain& Server) { return Server.Cards[Card].Points = 120; });
        const auto Spend = [&](TSaleEditDlgForm& Editor) {
            Answers.CloseWith(mrYes);
            Answers.Do([](TForm& Form) {
                Find<QSpinBox>(Form, "edUsedPoints")->setValue(50);
                Find<TAction>(Form, "acOk")->Execute();
            });
        };
        Sell([&](TSaleEditDlgForm& Editor) {
            EnterSyrup(Editor);
            LoseAnswerOf("convertPointsToDiscount");
            Spend(Editor);
            Answers.CloseWith(mrOk);
            RunAction(Editor, "acPointsToDiscountConversion");
            AnswerAgain();
            Chain.Look([&](TSimulatedChain& Server) { return Server.Cards[Card].Points += Case.Elsewhere; });

            const qsizetype Asked = Answers.Seen().size();
            Answers.CloseWith(Case.Answer);
            if (Case.Answer == mrYes)
                Answers.CloseWith(mrYes);
            if (Case.Answer == mrNo)
                Spend(Editor);
            RunAction(Editor, "acPointsToDiscountConversion");
            EXPECT_THAT(Answers.Seen()[Asked], Says(Format("сега: %.0f", {70 + Case.Elsewhere})));
            EXPECT_EQ(std::pair(Points(), Editor.Sale().GetTotalPrice()), std::pair(Case.Left, Case.Total));
            Answers.CloseWith(mrNo);
            Answers.CloseWith(mrOk);
            RunAction(Editor, "acClose");
        });
        Change("DELETE FROM LOYALTY_SPENT_POINTS");
    }
}

TEST_F(LoyaltyAtTheCounter, AResumedSaleKeepsItsDiscountUnlessAnotherOneHasGotIt)
{
    N18Mode = false;
    Sell([&](TSaleEditDlgForm& Editor) {
        EnterSyrup(Editor);
        SpendAll(Editor);
        LoseSale(Editor);
    });
    FindInterruptedSale();
    TSaleEditDlgForm Resumed;
    Resumed.LoadAutoRecover();
    EXPECT_EQ(std::tuple(Resumed.Sale().LoyaltyDiscountSum(), Resumed.Sale().LoyaltyDiscountSumEventID(),
                         Resumed.Sale().GetTotalPrice()),
              std::tuple(Currency(3.6), 1000, Currency(3.9)));
    EXPECT_FALSE(Resumed.IsEditable());

    Answers.Do([&](TForm&) {
        Rest();
        Change("UPDATE LOYALTY_SPENT_POINTS SET ENTRY_KEY = 1"); // belongs to another till's sale
        EXPECT_THAT(Told([&] { RunAction(Resumed, "acFinishWithTicket"); }), Says("в друга продажба"));
        EXPECT_TRUE(Resumed.IsEditable());
        RunAction(Resumed, "acFinishWithTicket");
        ExpectPoints();
    });
    EXPECT_TRUE(Resumed.Execute());
    EXPECT_EQ(RowsOf("LOYALTY_SALE WHERE LOYALTY_DISCOUNT_SUM > 0"), 0);
}

// Under Ordinance N-18 an interrupted sale can't be resumed. Its discount goes to the customer's next sale,
// at any workstation.
TEST_F(LoyaltyAtTheCounter, APaidDiscountWaitsForTheCustomerButNotWhileItsSaleIsOpen)
{
    EXPECT_FALSE(Sell([&](TSaleEditDlgForm& Editor) {
        EnterSyrup(Editor);
        SpendAll(Editor);
        LoseSale(Editor);
    }));
    const auto SpendMore = [&](TSaleEditDlgForm& Editor) {
        EnterSyrup(Editor);
        Answers.CloseWith(mrNo);
        RunAction(Editor, "acPointsToDiscountConversion");
        EXPECT_THAT(Answers.Seen().last(), Says("НЕ ВЪЗСТАНОВЯВА"));
        Answers.CloseWith(mrNo);
        Answers.CloseWith(mrOk);
        RunAction(Editor, "acClose");
    };
    const QVariant OtherTill = There("SELECT CURRENT_CONNECTION FROM RDB$DATABASE");
    Change("UPDATE LOYALTY_SPENT_POINTS SET CONNECTION_ID = :ID", {{"ID", OtherTill}});
    EXPECT_FALSE(Sell(SpendMore)) << "it is open at the other till";

    Change("UPDATE LOYALTY_SPENT_POINTS SET CONNECTION_ID = :ID", {{"ID", OtherTill.toInt() + 1000}});
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        EnterSyrup(Editor);
        EXPECT_THAT(Told([&] { RunAction(Editor, "acPointsToDiscountConversion"); }, mrYes),
                    Says("вече са взети 120 точки"));
        Return(Editor);
        Press(Qt::Key_F3);
        ExpectPoints();
    }));
    EXPECT_EQ(Row("LOYALTY_DISCOUNT_SUM").value<Currency>(), Currency(3.6));
    EXPECT_EQ(Points(), 3);
    EXPECT_FALSE(Sell(SpendMore)) << "it is used up";
    Change("EXECUTE PROCEDURE SP_DELETE_SALE(:ID, 1)", {{"ID", LastSale()}});
    EXPECT_FALSE(Sell(SpendMore)) << "the programme gives the points back";
}

TEST_F(LoyaltyAtTheCounter, ADiscountFromPointsIsExactInALargeSaleAndInItsSplitPayment)
{
    Change("UPDATE DELIVERY_ITEM SET SALE_PRICE = 1234.56 WHERE ID = :ID", {{"ID", SyrupLot}});
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Greet(Editor);
        Scan(SyrupCode);
        Press(Qt::Key_Return);
        auto* PaymentType = Find<QComboBox>(Editor, "cbxPaymentType");
        PaymentType->setCurrentIndex(PaymentType->findData(int(ptMixed)));
        emit PaymentType->activated(PaymentType->currentIndex());
        Answers.Do([](TForm& Split) {
            auto& Card = *Find<TDVEdit>(Split, "edOther");
            Card.setFocus();
            Card.selectAll();
            Scan("1000");
            RunAction(Split, "acConfirm");
        });
        RunAction(Editor, "acMixedPayments");
        SpendAll(Editor);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(1230.96));
        EXPECT_TRUE(PaymentType->isEnabled());
        EXPECT_FALSE(Find<QWidget>(Editor, "edTotalDiscount")->isEnabled());
        Answers.Do([](TForm& Split) { RunAction(Split, "acConfirm"); });
        Return(Editor);
        Press(Qt::Key_F3);
        ExpectPoints();
    }));
    EXPECT_EQ(There("SELECT LIST(PAYMENT_AMOUNT) FROM SALE_MIXED_PAYMENT").toString(), "230.9600,1000.0000");
    EXPECT_EQ(Desk.Receipts().back().Total, Currency(1230.96));
}

TEST_F(LoyaltyAtTheCounter, ADiscountFromPointsKeepsItsSumWhenAnotherTillSellsTheGoodsFirst)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Greet(Editor);
        for (int Bottle = 0; Bottle < 3; ++Bottle) {
            Scan(SyrupCode);
            Press(Qt::Key_Return);
        }
        SpendAll(Editor);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(18.9));
        LeaveInLots(1, "L.ID = :LOT", {{"LOT", SyrupLot}});
        for (int Message = 0; Message < 2; ++Message)
            Answers.CloseWith(mrOk);
        Return(Editor);
        Press(Qt::Key_F3);
        Return(Editor);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(3.9));
        Press(Qt::Key_F3);
        ExpectPoints();
    }));
    EXPECT_EQ(Desk.Receipts().back().Total, Currency(3.9));
}

// A wholesale has its buyer before its window shows. His page and his note need no chain.
TEST_F(LoyaltyAtTheCounter, AWholesaleBeginsWithTheBuyersPageAndNote)
{
    GeneralOptions->WorkingMode.SetUseVirelan(false);
    const int Buyer = There("SELECT ID FROM CUSTOMER WHERE NAME = 'Аптека Липовец ЕООД'").toInt();
    GiveCardTo(Buyer);
    TWholeSaleEditDlgForm Editor;
    Answers.Do([&](TForm& Lookup) {
        EXPECT_TRUE(Lookup.findChild<TGrid*>()->DataSet()->Locate("ID", Buyer));
        Lookup.CloseWith(mrOk);
    });
    Answers.Do([&](TForm&) {
        Rest();
        const auto& Pages = *Find<QTabWidget>(Editor, "pcSale");
        EXPECT_TRUE(Pages.isTabVisible(Pages.count() - 1));
        auto* const Note =
            qobject_cast<TPopupFrm*>(QApplication::activeWindow()); // real screens don't activate the note
        EXPECT_TRUE(Note);
        delete Note;
        Return(Editor);
        Scan(SyrupCode);
        RunAction(Editor, "acAdd");
        SpendAll(Editor);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(3.15)); // 10 per cent off, and 120 points
        RunAction(Editor, "acFinish");
        ExpectPoints();
    });
    EXPECT_TRUE(Editor.Execute());
    EXPECT_EQ(Row("LOYALTY_DISCOUNT_SUM").value<Currency>(), Currency(3.6));
    EXPECT_EQ(Points(), 3);
}

TEST_F(LoyaltyAtTheCounter, PointsBuyGoodsInTheMiddleOfASale)
{
    InstallReports();
    RegisterReportCatalogue();
    const TReportController Reports(nullptr);
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        EnterSyrup(Editor);
        Answers.Do([&](TForm& Issue) {
            IssuePack(Issue);
            Answers.Do([](TForm& Note) {
                EXPECT_THAT(Find<QLabel>(Note, "lblLines")->text(), Says("Оставащи точки : 70"));
                Press(Qt::Key_Return);
            });
            Answers.Do([](TForm& Protocol) { Protocol.close(); });
            RunAction(Issue, "acClose");
        });
        RunAction(Editor, "acPointsToArticlesConversion");
        RunAction(Editor, "acFinishWithTicket");
        ExpectPoints();
    }));
    EXPECT_EQ(Points(), 77);
}

// A customer spends 50 points on a pack and 30 on a discount. Each answer of the server is lost in turn. Then
// the cashier either repeats what has failed, or the power fails and he serves the customer anew.
class LoyaltyWithLostAnswers : public LoyaltyAtTheCounter {
protected:
    enum class EEnding { Retry, Kill };

    LoyaltyWithLostAnswers()
    {
        InstallReports();
        RegisterReportCatalogue();
        Reports.emplace(nullptr);
        Answers.DoOtherwise([this](TForm& Form) { Answer(Form); });
    }

    // Answers a message as a cashier would.
    void Answer(TForm& Form)
    {
        const QString Text = Answers.Seen().last();
        Heard += Text;
        if (Form.findChild<QWidget*>("panLoyaltyInfo"))
            return Issue(Form);
        if (auto* Points = Form.findChild<QSpinBox*>("edUsedPoints")) {
            Points->setValue(30);
            return Find<TAction>(Form, "acOk")->Execute();
        }
        HasPack = HasPack || Text.contains("вече са изписани") || Text.contains("дайте ги на клиента") ||
                  Text.contains("Оставащи точки");
        const bool IsQuestion = Text.contains("НЕ ВЪЗСТАНОВЯВА") || Text.contains("още не е приспадната");
        Form.CloseWith(IsQuestion ? mrYes : Text.contains("?") ? mrNo : mrOk);
    }
    void Issue(TForm& Window)
    {
        if (!HasPack) {
            IssuePack(Window);
            RunAction(Window, "acClose");
        }
        if (Window.isVisible())
            RunAction(Window, "acCancel");
    }

    // Repeats Work until it is done. False after a power cut.
    bool Try(TSaleEditDlgForm& Editor, const std::function<bool()>& IsDone, const std::function<void()>& Work)
    {
        for (int Time = 0; Time < 3 && !IsDone(); ++Time) {
            Return(Editor);
            Work();
            if (IsLost && std::exchange(MayBeKilled, false))
                return false;
        }
        EXPECT_TRUE(IsDone()) << qPrintable(Heard.join("\n---\n"));
        return true;
    }
    bool Serve(TSaleEditDlgForm& Editor)
    {
        Rest();
        const auto& Sale = Editor.Sale();
        const auto* const Goods = Find<TAction>(Editor, "acPointsToArticlesConversion");
        return Try(
                   Editor, [&] { return Goods->isVisible(); },
                   [&] {
                       Editor.SetCustomer(1);
                       Editor.SetCustomer(Customer);
                   }) &&
               Try(
                   Editor, [&] { return Sale.GetTotalPrice() > 0; },
                   [] {
                       Scan(SyrupCode);
                       Press(Qt::Key_Return);
                   }) &&
               Try(
                   Editor, [&] { return HasPack; },
                   [&] { RunAction(Editor, "acPointsToArticlesConversion"); }) &&
               Try(
                   Editor, [&] { return Sale.LoyaltyDiscountSum() > 0; },
                   [&] { RunAction(Editor, "acPointsToDiscountConversion"); }) &&
               Try(
                   Editor, [&] { return !Editor.isVisible() || !Sale.IsNew(); }, [] { Press(Qt::Key_F3); });
    }
    void SellOnce()
    {
        Sell([&](TSaleEditDlgForm& Editor) {
            if (!Serve(Editor) && Editor.Sale().IsNew())
                CloseUnnoticed(Editor);
            else if (Editor.isVisible())
                Press(Qt::Key_Escape);
        });
    }

    const int BonusLot =
        There("SELECT MIN(ID) FROM DELIVERY_ITEM WHERE ARTICLEID = 1 AND QUANTITY_LEFT > 0").toInt();
    std::optional<TReportController> Reports;
    bool IsLost = false, MayBeKilled = false, HasPack = false;
    QStringList Heard;
};

TEST_F(LoyaltyWithLostAnswers, PointsGoodsReceiptAndDatabaseAgree)
{
    for (const EEnding Ending : {EEnding::Retry, EEnding::Kill})
        for (int Lost = 0; Lost == 0 || IsLost; ++Lost) {
            Chain.Look([&](TSimulatedChain& Server) { Server.Cards[Card] = {true, 120}; });
            Asked();
            Heard.clear();
            IsLost = HasPack = false;
            MayBeKilled = Ending == EEnding::Kill;
            LeaveInLots(5, "L.ID = :LOT", {{"LOT", SyrupLot}});
            LeaveInLots(100, "L.ID = :LOT", {{"LOT", BonusLot}});
            const qsizetype Receipts = Desk.Receipts().size();
            const int Protocols = RowsOf("LOYALTY_INV_COR"), Sales = NewSales();
            QString Answer = "none";
            Chain.OnAsked = [&, Question = 0]() mutable {
                Chain.Fault =
                    Question == Lost ? TSimulatedChain::EFault::Lost : TSimulatedChain::EFault::None;
                if (Question++ == Lost) {
                    IsLost = true;
                    Answer = Chain.Asked.last();
                }
            };
            SellOnce();
            if (NewSales() == Sales)
                SellOnce();
            if (Row("LOYALTY_EVENT_ID").isNull())
                SalesListHooks.RegisterLoyaltySale(LastSale());
            AnswerAgain();

            SCOPED_TRACE((Ending == EEnding::Kill ? "kill after " : "retry after ") + Answer.toStdString());
            EXPECT_EQ(Points(), 120 - 50 - 30 + 6);
            EXPECT_EQ(NewSales(), Sales + 1);
            EXPECT_EQ(Desk.Receipts().size(), Receipts + 1);
            EXPECT_EQ(Desk.Receipts().back().Total, Currency(6.6));
            EXPECT_EQ(Row("LOYALTY_DISCOUNT_SUM").value<Currency>(), Currency(0.9));
            EXPECT_EQ(Row("LOYALTY_POINTS_GENERATED"), 6);
            EXPECT_EQ(Left(SyrupLot), 4);
            EXPECT_EQ(Left(BonusLot), 80);
            EXPECT_EQ(RowsOf("LOYALTY_INV_COR WHERE LOYALTY_EVENT_ID > 0 AND LOYALTY_POINTS_USED = 50"),
                      Protocols + 1);
            if (HasFailure())
                FAIL() << qPrintable(Heard.join("\n---\n"));
        }
}
