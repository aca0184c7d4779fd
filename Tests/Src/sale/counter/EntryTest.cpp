#include "Tests/Src/sale/counter/Counter.h"

#include "Platform/files/Files.h"
#include "Platform/forms/HeldTimers.h"
#include "Platform/values/CodePages.h"
#include "Src/core/Failures.h"
#include "Src/sale/entry/ArticleNotes.h"

using SaleEntry = TCounterTest;

static void BreakConnection(TTestDatabase& Pharmacy)
{
    const QVariant Connection = GetQueryValue("SELECT CURRENT_CONNECTION FROM DUMMY");
    Execute(Pharmacy.Transaction(), "DELETE FROM MON$ATTACHMENTS WHERE MON$ATTACHMENT_ID = :ID",
            {{"ID", Connection}});
    Pharmacy.Transaction().Commit();
}

// Presses a key while the message waits for its user. One that takes no keys would wait for ever.
static void AnswerInItsLoop(TForm& Message, Qt::Key Key)
{
    const auto Answer = [&] {
        TAtTheKeyboard::Press(Key);
        EXPECT_TRUE(QTest::qWaitFor([&] { return !Message.isVisible(); }, 1000));
        Message.hide();
    };
    QMetaObject::invokeMethod(&Message, Answer, Qt::QueuedConnection);
    Message.exec();
}

// A window that opened before the message would block it, and take no clicks itself.
TEST_F(SaleEntry, NothingElseBeginsWhileAMessageComes)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        const QWidget* Front = nullptr;
        CallSoon(&Editor, [&] { Front = QApplication::activeModalWidget(); });
        EXPECT_THAT(Told([] { ShowWarning("Изтича срокът на годност."); }), Says("Изтича"));
        Rest();
        EXPECT_TRUE(Front);
        EXPECT_NE(Front, &Editor);
    });
}

// A cell that loses the focus to a message may refuse its text just then.
TEST_F(SaleEntry, AMessageThatComesInBeforeAnotherIsAnswered)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        for (const Qt::Key Key : {Qt::Key_Return, Qt::Key_O}) { // the letter of its button
            QMetaObject::invokeMethod(
                &Editor, [] { ShowWarning("„1o“ не е цяло число."); }, Qt::QueuedConnection);
            Answers.Do([Key](TForm& Message) { AnswerInItsLoop(Message, Key); });
            Answers.CloseWith(mrOk);
            ShowWarning("Изтича срокът на годност.");
        }
    });
}

TEST_F(SaleEntry, AMessageAboutAKeptCodeIsAnsweredAlsoWhileTypedKeysWait)
{
    TKeyPresses Typed;
    for (const QChar Char : SyrupCode + '\r')
        Typed.push_back(std::make_unique<QKeyEvent>(
            QEvent::KeyPress, Char == '\r' ? int(Qt::Key_Return) : Char.unicode(), Qt::NoModifier, Char));
    const TKeysAhead Keys(std::move(Typed));
    Sell([&](TSaleEditDlgForm& Editor) {
        TWaitingScans::Keep("ЩЩЩ");
        Answers.Do([](TForm& Message) { AnswerInItsLoop(Message, Qt::Key_Return); });
        Rest();
        Return(Editor);
        Rest();
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(7.5));
    });
}

TEST_F(SaleEntry, EachScanIsALineOrOneMoreOfIt)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        for (const QString& Code :
             {AspirinCode, SyrupCode, AspirinCode, AspirinCode, QString::number(Aspirin)})
            Scan(Code);
        Find<QWidget>(Editor, "dgrSaleItems")->setFocus(); // as after a click on a line
        Scan(SyrupCode);

        const TSale& Sale = Editor.Sale();
        ASSERT_EQ(Sale.Items.Count(), 2);
        EXPECT_EQ(Sale.FindItemByArticleID(Aspirin)->GetTotalPrice(), Currency(3 * 4 + 5))
            << "the older lot first";
        EXPECT_EQ(Sale.FindItemByArticleID(Syrup)->Quantity(), 2);
        EXPECT_THAT(Find<QLabel>(Editor, "lblRedText")->text(), Says(MoneyText(32)));
        EXPECT_EQ(Focused(Editor), "edArticle");
    });
    EXPECT_EQ(Left(FirstLot), 60) << "nothing is taken before the sale is confirmed";
}

TEST_F(SaleEntry, APackFollowsWhatWasTypedAlsoWhereNoEnterHasEndedThat)
{
    AppOptions->SetAllowDIBC(true);
    for (const QString& Code : {SyrupCode, QString("$%1").arg(SyrupLot)})
        Sell([&](TSaleEditDlgForm& Editor) {
            Type(QString::number(Aspirin));
            Press(Qt::Key_F2); // to the customer and back
            Press(Qt::Key_F2);
            Scan(Code);
            EXPECT_EQ(Editor.Sale().Items.Count(), 2) << qPrintable(Code);
        });
}

TEST_F(SaleEntry, ALongNumberThatIsTypedCorrectsTheArticleAndAShortCodeThatIsScannedIsTheNext)
{
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    General.SetBarcodeMinLength(9); // where articles have such numbers
    Change("ALTER SEQUENCE ARTICLE_ID RESTART WITH 123456");
    const int Ointment = AddArticle("МЕХЛЕМ ЗА ПРОБА", "38000007", 1);
    AddLot(Ointment, "M1", 5, Currency(3));
    const auto TotalBehindAspirin = [&](const QString& Code, int Pause) {
        Currency Total;
        Sell([&](TSaleEditDlgForm& Editor) {
            Type(QString::number(Aspirin));
            Press(Qt::Key_Return);
            Press(Qt::Key_Backtab);
            quint64 Time = 0;
            for (const QChar Digit : Code) {
                QKeyEvent Key(QEvent::KeyPress, Digit.unicode(), {}, Digit);
                Key.setTimestamp(Time += Pause);
                QCoreApplication::sendEvent(Editor.focusWidget(), &Key);
            }
            Press(Qt::Key_Return);
            Press(Qt::Key_Return);
            Total = Editor.Sale().GetTotalPrice();
        });
        return Total;
    };
    EXPECT_EQ(TotalBehindAspirin(QString::number(Ointment), 200), Currency(3));
    EXPECT_EQ(TotalBehindAspirin(QString::number(Ointment), 0), Currency(4 + 3)) << "a label with its number";
    EXPECT_EQ(TotalBehindAspirin("38000007", 0), Currency(4 + 3));
}

TEST_F(SaleEntry, APackTakesThePlaceOfAWrongOneOnlyBehindShiftEnter)
{
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        Press(Qt::Key_Return, Qt::ShiftModifier);
        Scan(SyrupCode);
        EXPECT_EQ(Editor.Sale().Items.Count(), 0);
        Press(Qt::Key_F2);
        Press(Qt::Key_F2);
        Scan(AspirinCode);
        Press(Qt::Key_Return);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(4 + 7.5));
    });
}

TEST_F(SaleEntry, APackIsTheNextArticleAlsoBehindAClickAndStillTakesThePlaceBehindShiftEnter)
{
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        auto* Article = Find<QLineEdit>(Editor, "edArticle");
        Article->setFocus(); // as by a double click
        Article->selectAll();
        Scan(SyrupCode);
        EXPECT_TRUE(Editor.Sale().FindItemByArticleID(Aspirin));

        Press(Qt::Key_F2);
        Press(Qt::Key_F2);
        Press(Qt::Key_Return);
        Press(Qt::Key_Return, Qt::ShiftModifier);
        Scan(AspirinCode);
        EXPECT_FALSE(Editor.Sale().FindItemByArticleID(Syrup));
        Press(Qt::Key_Return);
    });
}

TEST_F(SaleEntry, WhatIsScannedIntoAMessageWaitsUntilItIsRead)
{
    Change("UPDATE ARTICLE SET WITH_PRESCRIPTION_ONLY = 'T' WHERE ID = :ID", {{"ID", Aspirin}});
    Sell([&](TSaleEditDlgForm& Editor) {
        Answers.Do([&](TForm& Warning) {
            Scan(SyrupCode);
            Scan(SyrupCode);
            EXPECT_TRUE(Warning.isVisible());
            Scan("1"); // one digit isn't taken for an article's code
            EXPECT_FALSE(Warning.isVisible());
        });
        Scan(AspirinCode);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(4 + 15));
    });
}

TEST_F(SaleEntry, TheSecondOfTwoClicksOnTheCrossClosesNothing)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        const qsizetype Before = Answers.Seen().size();
        QTimer::singleShot(0, &Editor, [&] { // the question is coming, but doesn't block anything yet
            QCloseEvent Second;
            QSpontaneKeyEvent::setSpontaneous(&Second);
            qApp->notify(&Editor, &Second);
            EXPECT_FALSE(Second.isAccepted());
        });
        Answers.CloseWith(mrCancel);
        Editor.close();
        EXPECT_EQ(Answers.Seen().size(), Before + 1);
        EXPECT_TRUE(Editor.isVisible());
    });
}

// On Windows the button that is let go brings the menu, perhaps after the press has brought a message.
TEST_F(SaleEntry, ARightClickOpensNoMenuBehindAMessageThatComes)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        Editor.setContextMenuPolicy(Qt::CustomContextMenu);
        QTimer::singleShot(0, &Editor, [&] {
            QContextMenuEvent Click(QContextMenuEvent::Mouse, {});
            QSpontaneKeyEvent::setSpontaneous(&Click);
            qApp->notify(&Editor, &Click);
            EXPECT_FALSE(Click.isAccepted());
        });
        Answers.CloseWith(mrOk);
        ShowInfo("");
    });
}

// A press that a message has interrupted leaves its button down, and the next click may bring it again.
TEST_F(SaleEntry, AButtonThatIsLetGoWhileAMessageComesStartsNothing)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        QPushButton Button(&Editor);
        Button.setDown(true);
        QObject::connect(&Button, &QPushButton::clicked, [] { ADD_FAILURE(); });
        QTimer::singleShot(0, &Button, [&] {
            QMouseEvent Release(QEvent::MouseButtonRelease, QPointF(), QPointF(), Qt::LeftButton, {}, {});
            QSpontaneKeyEvent::setSpontaneous(&Release);
            qApp->notify(&Button, &Release);
        });
        Answers.CloseWith(mrOk);
        ShowInfo("");
    });
}

TEST_F(SaleEntry, AScanThatMeetsABrokenConnectionIsOnTheBillAllTheSame)
{
    InstallFailureHandler(false);
    Sell([&](TSaleEditDlgForm& Editor) {
        BreakConnection(Pharmacy);
        Answers.Do([&](TForm& Message) {
            Scan(SyrupCode);
            EXPECT_EQ(Focused(Message), "Retry");
            Press(Qt::Key_Return);
        });
        Scan(AspirinCode);
        Rest();
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(4 + 7.5));
    });
}

TEST_F(SaleEntry, AQuantityThatMeetsABrokenConnectionIsTakenFromTheLotsAllTheSame)
{
    InstallFailureHandler(false);
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        BreakConnection(Pharmacy);
        Answers.CloseWith(mrRetry);
        Scan("4");
        Return(Editor);
        EXPECT_EQ(Editor.Sale().Items.Count(), 1);
        Scan(SyrupCode);
        Press(Qt::Key_Return);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(3 * 4 + 5 + 7.5));
    });
}

TEST_F(SaleEntry, AScanDoesntAnswerTheQuestionOfF8)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        Answers.Do([&](TForm& Question) {
            Scan(SyrupCode);
            EXPECT_TRUE(Question.isVisible());
            Question.CloseWith(mrYes);
        });
        Press(Qt::Key_F8);
        Return(Editor);
        Rest();
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(7.5))
            << "the aspirin is gone, and then the syrup came";
    });
}

TEST_F(SaleEntry, BadInputGetsASentenceAndTheSaleStays)
{
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    AppOptions->SetDenyNewBarcodeAssignment(true);
    AppOptions->SetAllowDIBC(true);
    const int Blocked = AddLot(Aspirin, "B", 20, 1);
    Change("UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE PARCEL_NO = 'B'");
    const int FundLot =
        There(R"(SELECT FIRST 1 L.ID FROM DELIVERY_ITEM L JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                                 WHERE D.DEL_TYPE_ID = 2)")
            .toInt();
    const struct {
        const char* Field;
        QString Typed, Sentence;
    } Cases[] = {
        {"edArticle", "3800000009999", "Няма такава стока"},
        {"edArticle", "щщщ", "Няма такава стока"},
        {"edArticle", QString("$%1").arg(Blocked), "от тази партида"},
        {"edArticle", QString("$%1").arg(FundLot), "друг тип склад"},
        {"edQuantity", "0", "по-голямо от нула"},
        {"edQuantity", "две", "по-голямо от нула"},
        {"edQuantity", "1000000", "не е количество"},
        {"edQuantity", "38000017", "не е количество"},
        {"edTotalDiscount", "101", "не е отстъпка"},
        {"edTotalDiscount", "38000017", "не е отстъпка"},
        {"edPaymentAfter", "38000017", "не е брой дни"},
    };
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Scan("2");
        for (const auto& Case : Cases) {
            SCOPED_TRACE(qPrintable(Case.Typed));
            if (Case.Field == QString("edQuantity"))
                Scan(AspirinCode);
            Find<QLineEdit>(Editor, Case.Field)->setFocus();
            Find<QLineEdit>(Editor, Case.Field)->selectAll();
            EXPECT_THAT(Told([&] { Scan(Case.Typed); }), Says(Case.Sentence));
            EXPECT_EQ(Focused(Editor), Case.Field);
            if (Case.Field != QString("edArticle"))
                Press(Qt::Key_Escape);
            ASSERT_TRUE(Editor.isVisible());
            EXPECT_EQ(Editor.Sale().Items.Count(), 1);
            EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(15));
            EXPECT_LE(Editor.Sale().PaymentDate(), QDate::currentDate());
        }
    });
}

TEST_F(SaleEntry, ScansFollowOneAnotherAlsoWhereAQuantityIsAskedFor)
{
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    Sell([&](TSaleEditDlgForm& Editor) {
        for (const QString& Code : {AspirinCode, SyrupCode, AspirinCode, AspirinCode})
            Scan(Code);
        Type("2");
        ScanAt(Editor, SyrupCode);
        Press(Qt::Key_Return);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(2 * 7.5 + 2 * 4));
        EXPECT_EQ(Editor.Sale().Items.Count(), 2);
    });
}

TEST_F(SaleEntry, AScanOverAnOpenListOfPaymentsIsGoodsAndChoosesNothing)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        auto* Types = Find<QComboBox>(Editor, "cbxPaymentType");
        Types->showPopup();
        QWidget* List = QApplication::activePopupWidget();
        ASSERT_TRUE(List);
        for (const QChar Letter : QString("с карта"))
            QTest::sendKeyEvent(QTest::Click, List->windowHandle(), Qt::Key_unknown, Letter, Qt::NoModifier);
        QTest::keyClick(List->windowHandle(), Qt::Key_Return);
        EXPECT_EQ(Editor.Sale().PaymentType(), ptCard)
            << "typed over a remote desktop: all keys come at once";

        Types->showPopup();
        QTest::keyClick(List->windowHandle(), Qt::Key_Down);
        ScanAt(*List, SyrupCode);
        Rest();
        EXPECT_FALSE(QApplication::activePopupWidget());
        EXPECT_EQ(Editor.Sale().PaymentType(), ptCard);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(11.5));
    });
}

TEST_F(SaleEntry, AScanOverAnOpenMenuIsGoodsAndStartsNothing)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        QMenu Menu(&Editor);
        QMenu* Further = Menu.addMenu("Още");
        for (const char* Text : {"Изтрий", "Отчет &2"}) // the code ends in 28
            Further->addAction(Text, [] { ADD_FAILURE(); });
        Menu.popup({});
        for (const Qt::Key Key : {Qt::Key_Down, Qt::Key_Return})
            QTest::keyClick(Menu.windowHandle(), Key);
        ASSERT_EQ(QApplication::activePopupWidget(), Further);
        ScanAt(*Further, SyrupCode);
        Rest();
        EXPECT_FALSE(QApplication::activePopupWidget());
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(7.5));
    });
}

TEST_F(SaleEntry, TooLittleStockCutsTheQuantityAndMayBeNotedAsADenial)
{
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    Advanced().SetAddArticleToDenialsList(true);
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        EXPECT_THAT(Told([&] { Scan("8"); }), Says("остават 5"));
        Press(Qt::Key_Return);
        EXPECT_EQ(Editor.Sale().Items[0].Quantity(), 5);
        EXPECT_EQ(Editor.Sale().Items[0].ExpiryWarningState, lmQuantityCut);
    });
    EXPECT_EQ(There(QString("SELECT COUNT(*) FROM DENIAL WHERE ARTICLE_ID = %1").arg(Syrup)), 1);
}

TEST_F(SaleEntry, WhoCorrectsAQuantityThatWasCutNamesNoArticle)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        const auto Correct = [&](const char* Field) {
            EXPECT_EQ(Focused(Editor), Field);
            EXPECT_THAT(Told([&] { Scan("8"); }), Says("остават 5"));
            Scan("3");
            ASSERT_EQ(Editor.Sale().Items.Count(), 1);
            EXPECT_EQ(Editor.Sale().Items[0].Quantity(), 3);
        };
        Type(QString::number(Syrup));
        Press(Qt::Key_Tab);
        Correct("edQuantity");
        Press(Qt::Key_F6);
        Correct("edArticle");
    });
}

TEST_F(SaleEntry, TheNextPackAgreesToAQuantityThatWasCut)
{
    for (const bool IsTakenBack : {false, true})
        Sell([&](TSaleEditDlgForm& Editor) {
            Type(QString::number(Syrup));
            Press(Qt::Key_Tab);
            if (IsTakenBack) {
                Scan("2");
                Press(Qt::Key_F6);
            }
            EXPECT_THAT(Told([&] { Scan("8"); }), Says("остават 5"));
            Scan(AspirinCode);
            EXPECT_EQ(Editor.Sale().Items.Count(), 2);
            EXPECT_EQ(Editor.Sale().FindItemByArticleID(Syrup)->Quantity(), 5);
        });
    for (const Qt::Key CutBy : {Qt::Key_F2, Qt::Key_F3, Qt::Key_F10})
        Sell([&](TSaleEditDlgForm& Editor) {
            Scan(SyrupCode);
            Press(Qt::Key_F6);
            Type("8");
            EXPECT_THAT(Told([&] { Press(CutBy); }), Says("остават 5"));
            Scan(AspirinCode);
            EXPECT_EQ(Editor.Sale().FindItemByArticleID(Syrup)->Quantity(), 5);
        });
}

TEST_F(SaleEntry, ALaterChangeOfALineThatWasCutIsAskedFor)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Press(Qt::Key_F6);
        EXPECT_THAT(Told([&] { Scan("8"); }), Says("остават 5"));
        Press(Qt::Key_Return);
        EXPECT_EQ(Editor.Sale().FindItemByArticleID(Syrup)->Quantity(), 5);

        Press(Qt::Key_F6);
        Type("2");
        Press(Qt::Key_Tab);
        Press(Qt::Key_Return, Qt::ShiftModifier);
        EXPECT_THAT(Told([&] { Scan(AspirinCode); }, mrNo), Says("Направени са промени"));
        EXPECT_EQ(Editor.Sale().FindItemByArticleID(Syrup)->Quantity(), 5);
    });
}

TEST_F(SaleEntry, NoReceiptComesOutForAQuantityThatWasCutBeforeItIsConfirmed)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        const auto IsTold = [&](const char* Field) {
            EXPECT_EQ(Focused(Editor), Field);
            Type("8");
            EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("остават 5"));
            ASSERT_TRUE(Editor.isVisible());
            EXPECT_EQ(Focused(Editor), Field);
        };
        Type(QString::number(Syrup));
        Press(Qt::Key_Tab);
        IsTold("edQuantity");
        Scan("2"); // corrects it
        Press(Qt::Key_F6);
        IsTold("edArticle");
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(Desk.Receipts().at(0).Total, Currency(5 * 7.5));
}

TEST_F(SaleEntry, TheCodeOfALotTakesFromThatLotAndLeavesTheOthers)
{
    AppOptions->SetAllowDIBC(true);
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        Scan(QString("$%1").arg(SecondLot));
        Scan(QString(" $%1 ").arg(SecondLot));
        EXPECT_EQ(Editor.Sale().FindDeliverySale(FirstLot)->GivenQuantity(), 20);
        EXPECT_EQ(Editor.Sale().FindDeliverySale(SecondLot)->GivenQuantity(), 40);
        EXPECT_EQ(Editor.Sale().Items[0].Quantity(), 60);
    });
}

TEST_F(SaleEntry, ALineIsTakenBackChangedOrDroppedAndDeleted)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        const TSale& Sale = Editor.Sale();
        Scan(AspirinCode);
        Scan(SyrupCode);
        Press(Qt::Key_Down);
        Press(Qt::Key_F6);
        Press(Qt::Key_Tab);
        Type("5");
        Press(Qt::Key_F12); // changes the quantity to tablets
        Press(Qt::Key_Return);
        EXPECT_EQ(Sale.FindItemByArticleID(Aspirin)->Quantity(), 5);
        EXPECT_EQ(Sale.GetTotalPrice(), Currency(8.5));

        Press(Qt::Key_F4);
        Scan("50");
        EXPECT_EQ(Sale.GetTotalPrice(), Currency(8)) << "half off the tablets";

        Press(Qt::Key_F6);
        Press(Qt::Key_Tab);
        Type("9");
        Press(Qt::Key_Escape);
        EXPECT_EQ(Sale.GetTotalPrice(), Currency(8));

        EXPECT_THAT(Told([] { Press(Qt::Key_F8); }, mrYes), Says("анулирате"));
        EXPECT_EQ(Sale.GetTotalPrice(), Currency(7.5));
    });
    EXPECT_EQ(There("SELECT COUNT(*) FROM N18_VOID_SALE_ITEM"), 1);
}

TEST_F(SaleEntry, TabLeadsToTheQuantityAlsoOfWhatIsInTheSale)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Scan(AspirinCode);
        Type(QString::number(Syrup));
        Press(Qt::Key_Tab);
        EXPECT_EQ(Focused(Editor), "edQuantity");
        EXPECT_THAT(Find<QLabel>(Editor, "lblRedText")->text(), Says(MoneyText(Currency(2 * 7.5 + 4))))
            << "F3 would sell two";
        Type("3"); // not taken for the article with this number
        Press(Qt::Key_Return);
        EXPECT_EQ(Editor.Sale().Items.Count(), 2);
        EXPECT_EQ(Editor.Sale().FindItemByArticleID(Syrup)->Quantity(), 3);
    });
}

TEST_F(SaleEntry, TheNumberBehindF12IsAQuantity)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Type(QString::number(Aspirin));
        Press(Qt::Key_F12); // tablets
        EXPECT_THAT(Find<QLabel>(Editor, "lblRedText")->text(), Says(MoneyText(Currency(7.5 + 0.2))));
        Scan("5");
        const TSaleItem* Line = Editor.Sale().FindItemByArticleID(Aspirin);
        ASSERT_TRUE(Line);
        EXPECT_EQ(Line->Quantity(), 5);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(7.5 + 1));
    });
}

TEST_F(SaleEntry, TheSumFollowsWhatIsTypedIntoTheLotsAndTakenBack)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        const auto Sum = [&] {
            Rest();
            return Find<QLabel>(Editor, "lblRedText")->text();
        };
        Scan(AspirinCode);
        Press(Qt::Key_F4);
        Type("10");
        Press(Qt::Key_Tab);
        EXPECT_THAT(Sum(), Says(MoneyText(Currency(3.6))));
        Press(Qt::Key_Escape); // leaves the cell
        Press(Qt::Key_Escape);
        EXPECT_THAT(Sum(), Says(MoneyText(4)));
    });
}

TEST_F(SaleEntry, AShortNumberBeforeF3ShowsAsGoodsBeforeItIsSold)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        Type(QString::number(Syrup));
        Press(Qt::Key_F3);
        ASSERT_TRUE(Editor.isVisible());
        EXPECT_THAT(Find<QLabel>(Editor, "lblRedText")->text(), Says(MoneyText(Currency(4 + 7.5))));
        Type(QString::number(Syrup)); // one more
        Press(Qt::Key_F3);
        ASSERT_TRUE(Editor.isVisible());
        Press(Qt::Key_F3);
    }));
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm&) { // nothing else can be meant
        Type(QString::number(Syrup));
        Press(Qt::Key_F3);
    }));
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        Type(QString::number(Syrup));
        Press(Qt::Key_F8); // takes it back
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(4));
        Press(Qt::Key_F3);
    }));
}

TEST_F(SaleEntry, AShortNumberMeansTheSameWhereAMessageComesFirst)
{
    Change("UPDATE ARTICLE SET WITH_PRESCRIPTION_ONLY = 'T' WHERE ID = :ID", {{"ID", Aspirin}});
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Type(QString::number(Aspirin));
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("само срещу рецепта"));
        ASSERT_TRUE(Editor.isVisible());
        Press(Qt::Key_F3);
    }));
    Sell([&](TSaleEditDlgForm& Editor) {
        Type(QString::number(Aspirin));
        EXPECT_THAT(Told([] { Press(Qt::Key_F12); }), Says("само срещу рецепта"));
        Scan("5");
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(1));
    });
}

TEST_F(SaleEntry, WhatStandsInTheRowIsKeptByF6AndAloneMeantByF8)
{
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    Sell([&](TSaleEditDlgForm& Editor) {
        const TSale& Sale = Editor.Sale();
        Scan(AspirinCode);
        Press(Qt::Key_Return);
        Scan(SyrupCode);
        Press(Qt::Key_F8);
        EXPECT_EQ(Sale.Items.Count(), 1);
        EXPECT_FALSE(Sale.EditItem().HasArticle());

        Scan(SyrupCode);
        Find<QWidget>(Editor, "dgrSaleItems")->setFocus();
        EXPECT_THAT(Told([] { Press(Qt::Key_F8); }, mrNo), Says("АСПИРИН")) << "the line he stands on";
        EXPECT_EQ(Sale.EditItem().Article.ID(), Syrup);
        EXPECT_THAT(Find<QLabel>(Editor, "lblRedText")->text(), Says(MoneyText(Currency(11.5))))
            << "F3 would sell both";
        Find<QWidget>(Editor, "edArticle")->setFocus();
        Press(Qt::Key_F8);

        Scan(SyrupCode);
        Type("2");
        Press(Qt::Key_F6);
        EXPECT_EQ(Sale.EditItem().Article.ID(), Aspirin);
        ASSERT_TRUE(Sale.FindItemByArticleID(Syrup));
        EXPECT_EQ(Sale.FindItemByArticleID(Syrup)->Quantity(), 2);
    });
}

TEST_F(SaleEntry, ADiscountThatWasTypedStaysWhenAnotherPackIsScanned)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        const TSale& Sale = Editor.Sale();
        const auto Lots = [&] {
            QList<double> Discounts;
            for (const TDeliverySale& Part : Sale.FindItemByArticleID(Aspirin)->DeliverySales)
                Discounts += Part.Discount();
            return Discounts;
        };
        Scan(AspirinCode);
        Press(Qt::Key_F4);
        Scan("20");
        for (int Pack = 2; Pack <= 4; ++Pack)
            Scan(AspirinCode);
        EXPECT_EQ(Sale.GetTotalPrice(), Currency(0.8 * (3 * 4 + 5))) << "also from the lot that has joined";
        EXPECT_EQ(Lots(), (QList{20.0, 20.0}));

        Press(Qt::Key_F4);
        Press(Qt::Key_Down);
        Scan("10");
        Scan(AspirinCode);
        EXPECT_EQ(Lots(), (QList{20.0, 10.0}));
    });
}

TEST_F(SaleEntry, AMarkupIsInThePriceOnceAndOnlyForItsCustomer)
{
    GeneralOptions->SetAllowNegativeDiscountInSaleDeliveries(true);
    GeneralOptions->SetIncludeNegativeDiscountToSalePrice(true);
    GeneralOptions->SetNegativeCustomerDiscountPriority(true);
    Change("UPDATE CUSTOMER SET DISCOUNT = -10, BARCODE = '2900000000018' WHERE ID = 2");
    Change("UPDATE CUSTOMER_ADD SET GDPR_AGREEMENT = 'T', IS_VETERAN = 'F' WHERE ID = 2");
    Sell([&](TSaleEditDlgForm& Editor) {
        const TSale& Sale = Editor.Sale();
        Scan(SyrupCode);
        Press(Qt::Key_F2);
        Scan("2900000000018");
        for (int Pack = 2; Pack <= 3; ++Pack)
            Scan(SyrupCode);
        EXPECT_EQ(Sale.GetTotalPrice(), Currency(3 * 8.25));

        Press(Qt::Key_F4);
        Scan("-20");
        Scan(SyrupCode);
        EXPECT_EQ(Sale.GetTotalPrice(), Currency(4 * 9.9)) << "typed on top of that price";

        Press(Qt::Key_F2);
        Scan("Нов Купувач");
        EXPECT_EQ(Sale.GetTotalPrice(), Currency(4 * 7.5));
    });
}

TEST_F(SaleEntry, ALineWhosePackGetsAnotherSizeIsVoidedAndEnteredAnew)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(AspirinCode);
        Press(Qt::Key_F6);
        Answers.Do([this](TForm& Card) {
            Change("UPDATE MEASURE SET FACTOR = 10 WHERE ARTICLE_ID = :ID AND IS_ATOMIC = 'T'",
                   {{"ID", Aspirin}});
            Card.CloseWith(mrOk);
        });
        Press(Qt::Key_F7);
        EXPECT_EQ(Editor.Sale().FindItemByArticleID(Aspirin)->Quantity(), 10);
        EXPECT_EQ(There("SELECT SUM(QUANTITY) FROM N18_VOID_SALE_ITEM"), 20);
    });
}

TEST_F(SaleEntry, AControlledDrugDoesntGetIn)
{
    Change("UPDATE ARTICLE SET DRUG_TYPE_ID = 1 WHERE ID = :ID", {{"ID", Syrup}});
    Sell([&](TSaleEditDlgForm& Editor) {
        EXPECT_THAT(Told([&] { Scan(SyrupCode); }), Says("е опиат"));
        Press(Qt::Key_Return);
        Scan(AspirinCode);
        ASSERT_EQ(Editor.Sale().Items.Count(), 1);
        EXPECT_EQ(Editor.Sale().Items[0].Article.ID(), Aspirin);
    });
}

TEST_F(SaleEntry, ALotIsMarkedFromTwentyNineDaysBeforeItExpires)
{
    Advanced().SetShowMonthlyExpiringParcelsWarningInDirectSales(true);
    Sell([&](TSaleEditDlgForm& Editor) {
        for (const auto& [Days, IsMarked] : {std::pair{30, false}, {29, true}, {-1, true}}) {
            const int ID = AddArticle(QString("КАПКИ %1").arg(Days), {}, 1);
            AddLot(ID, QString("K%1").arg(Days), 1, 1, Days);
            Scan(QString::number(ID));
            EXPECT_EQ(Editor.Sale().FindItemByArticleID(ID)->ExpiryWarningState == lmExpiring, IsMarked)
                << Days;
            EXPECT_EQ(std::ranges::any_of(Editor.findChildren<QLabel*>(),
                                          [&](const QLabel* Note) {
                                              return Note->isVisible() &&
                                                     Note->text().contains(QString("\"K%1\"").arg(Days));
                                          }),
                      IsMarked);
        }
    });
}

TEST_F(SaleEntry, AnUnknownBarcodeIsGivenToAnArticle)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        Answers.Click("Yes");
        Answers.Do([&](TForm& Lookup) {
            ASSERT_TRUE(Lookup.findChild<TGrid*>()->DataSet()->Locate("ID", Syrup));
            Lookup.CloseWith(mrOk);
        });
        Scan("3800000009999");
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(7.5));
    });
    EXPECT_EQ(There(QString("SELECT BARCODE1 || BARCODE2 FROM ARTICLE WHERE ID = %1").arg(Syrup)),
              SyrupCode + "3800000009999");
}

TEST_F(SaleEntry, AnImportTakesWhatThereIsAndTellsTheRestOnce)
{
    AppOptions->SetDirectSaleType(dstChooseLots);
    Sell([&](TSaleEditDlgForm& Editor) {
        Answers.Do([](TForm& Memo) {
            EXPECT_THAT(Memo.findChild<QPlainTextEdit*>()->toPlainText(),
                        Says("Недостатъчно налично количество от СИРОП"));
        });
        Editor.ImportLines({{Aspirin, 25}, {Syrup, 9}, {Aspirin, 5}});
        EXPECT_EQ(Editor.Sale().FindItemByArticleID(Aspirin)->Quantity(), 30);
        EXPECT_EQ(Editor.Sale().FindItemByArticleID(Syrup)->Quantity(), 5);
    });
}

TEST_F(SaleEntry, TheGoodsOfAnIssueDocumentComeWithTheirLotsAndPrices)
{
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    TSaleEditDlgForm Editor;
    Editor.SetTransfer(
        {.Items = {{.DeliveryItemID = SecondLot, .Quantity = 40, .ArticleID = Aspirin, .SalePrice = 3}}});
    Answers.Do([](TForm&) {
        QCoreApplication::processEvents();
        Press(Qt::Key_F3);
    });
    EXPECT_TRUE(Editor.Execute());
    EXPECT_EQ(Desk.Receipts().at(0).Total, Currency(6));
    EXPECT_EQ(Left(SecondLot), 160);
}

TEST_F(SaleEntry, ADoctorBringsTheNextNumberAndNoPrescriptionIsFromTomorrow)
{
    const QString UIN =
        There("SELECT FIRST 1 UIN FROM DOCTOR WHERE ID > 0 GROUP BY UIN HAVING COUNT(*) = 1").toString();
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Press(Qt::Key_F2);
        Find<QWidget>(Editor, "edDoctorUIN")->setFocus();
        Scan(UIN);
        EXPECT_EQ(Focused(Editor), "edPrescriptionNo");
        const int Offered = Editor.Sale().PrescriptionNo();
        EXPECT_THAT(Told([&] { Scan(QString::number(Offered - 1)); }),
                    Says("вече съществува обслужена рецепта"));

        auto* Date = Find<QDateTimeEdit>(Editor, "dtpPrescriptionDate");
        Date->setDate(QDate::currentDate().addDays(1));
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("по-късна от датата на отпускане"));
        Date->setDate(QDate::currentDate());
        Press(Qt::Key_F3);
        EXPECT_EQ(Editor.Sale().PrescriptionNo(), Offered) << "a number that is taken is replaced";
    }));
}

TEST_F(SaleEntry, ACardBringsItsDiscountAndANewNameNeverRenamesItsHolder)
{
    Change("UPDATE CUSTOMER SET DISCOUNT = 10, BARCODE = '2900000000018' WHERE ID = 2");
    Change("UPDATE CUSTOMER_ADD SET GDPR_AGREEMENT = 'T', IS_VETERAN = 'F' WHERE ID = 2");
    const QVariant Holder = There("SELECT NAME FROM CUSTOMER WHERE ID = 2");
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Press(Qt::Key_F2);
        Scan("2900000000018");
        EXPECT_EQ(Focused(Editor), "edArticle");
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(6.75));
        Press(Qt::Key_F2);
        Scan("Нов Купувач");
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(7.5));
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(There("SELECT NAME FROM CUSTOMER WHERE ID = 2"), Holder);
    EXPECT_EQ(
        There(QString("SELECT C.NAME FROM SALE S JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID WHERE S.ID = %1")
                  .arg(LastSale())),
        "Нов Купувач");
}

TEST_F(SaleEntry, TheDiscountOfTheSaleComesFromASumAndStopsAtTheLowestPrice)
{
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    Sell([&](TSaleEditDlgForm& Editor) {
        const auto TakeOff = [&](const QString& Sum) {
            Answers.Do([&](TForm&) {
                Type(Sum);
                Press(Qt::Key_Return, Qt::ControlModifier);
            });
            Press(Qt::Key_P, Qt::ControlModifier | Qt::ShiftModifier);
            Return(Editor);
            return Editor.Sale().GetTotalPrice();
        };
        Scan(SyrupCode);
        Type("2"); // the line is still in the entry row
        EXPECT_EQ(TakeOff("1,50"), Currency(13.5));
        EXPECT_EQ(TakeOff("1,50"), Currency(12)) << "it adds to the discount that there is";

        General.SetLimitSalePriceToSupplierPriceInDirectSale(true);
        General.SetLimitDirectSaleTOInAddToPosTOLimits(true);
        EXPECT_EQ(TakeOff("10"), Currency(9)) << "twice 3.75 and VAT";
    });
}

TEST_F(SaleEntry, IsExportedInWholePacks)
{
    const QString File = Folder.filePath("за купувача");
    Sell([&](TSaleEditDlgForm& Editor) {
        Editor.ImportLines({{Aspirin, 67}});
        Answers.Choose({File});
        Answers.Do([](TForm& Memo) {
            EXPECT_THAT(Memo.findChild<QPlainTextEdit*>()->toPlainText(), Says("Партида: A2 Количество: 7"));
        });
        Find<TAction>(Editor, "acExportToFile")->Execute();

        Return(Editor);
        Scan(SyrupCode);
        Type(QString::number(Syrup));
        Press(Qt::Key_Tab);
        Type("3"); // the line is still in the entry row
        Answers.Choose({File + "2"});
        Answers.CloseWith(mrOk);
        Find<TAction>(Editor, "acExportToFile")->Execute();
    });
    EXPECT_THAT(FromWin1251(ReadFile(File + "2.S$$")), Says("СИРОП ЗА ПРОБА\t3\t"));
    const QByteArray Head = ToWin1251(QString("%1S\tАСПИРИН ЗА ПРОБА\t").arg(Aspirin));
    const QByteArray Expiry = QDate::currentDate().addDays(400).toString("yyyyMMdd").toLatin1();
    EXPECT_EQ(ReadFile(File + ".S$$"), Head + "3\t\x81\x90\t3.33\t3.33\t" + Expiry + "\tA1\tC-7\t4.00\t\r\n" +
                                           Head + "1\t\x81\x90\t4.17\t4.17\t" + Expiry +
                                           "\tA2\tC-7\t5.00\t\r\n");
}
