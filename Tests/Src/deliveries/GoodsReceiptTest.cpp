#include "Src/deliveries/receipt/GoodsReceipt.h"

#include "Library/Controls/DVObjectControls.h"
#include "Platform/files/Files.h"
#include "Platform/grid/GridCell.h"
#include "Platform/values/CodePages.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/deliveries/editor/DeliveryArticles.h"
#include "Src/deliveries/editor/DeliveryEditDlg.h"
#include "Src/deliveries/editor/LineColours.h"
#include "Src/deliveries/editor/PriceCheckForm.h"
#include "Src/deliveries/receipt/DeliveryParamsDlg.h"
#include "Src/verification/Verification.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Src/deliveries/Goods.h"
#include "Tests/Src/deliveries/Windows.h"
#include "Tests/Support/WeakLine.h"

#include <QTemporaryDir>
#include <QTest>

using testing::HasSubstr;

namespace {

double Shown(TForm& Form, const char* Box)
{
    return Find<TDVEdit>(Form, Box)->Value().toDouble();
}

class GoodsReceipt : public TGoodsTest {
protected:
    GoodsReceipt()
    {
        AppOptions->SetBackupDir(Folder.path());
        AppOptions->SetUseRecoveryCheck(false);
        AppOptions->AdvancedOptions()->SetDoNotShowDeliveryNoMedicMaxPrice(true);
        General.SetSALE_PRICE_CALC_TYPE(1);
        General.SetOVERRATE_GROUP_B(20);
        General.SetFreeSalePricingPriorityList("");
    }

    static QString Code(const TArticle& Article) { return QString::number(Article.ID()); }
    std::string Said() const { return Answers.Seen().join('\n').toStdString(); }

    void BeginNew()
    {
        Answers.Click("acConfirm");
        Answers.Do([](TForm& Form) {
            Type(Form, {"sa", "Ф-1"});
            RunAction(Form, "acOK");
        });
    }

    void Authorise()
    {
        Answers.Do([](TForm& Form) { Type(Form, {"проверено"}); });
        Answers.Do([](TForm& Form) {
            Find<TDVObjectComboBox>(Form, "cbUser")->SetKeyValue(12);
            EnterText(Find<QWidget>(Form, "edPassword"), "ivan");
            RunAction(Form, "acConfirm");
        });
    }

    void Store(TDelivery& Delivery)
    {
        Head(Delivery);
        Line(Delivery, Tablets, 20, "T1");
        Line(Delivery, Syrup, 3, "S1");
        Delivery.Save();
    }

    static void ReduceVAT(TForm& Card) // to 9 %
    {
        constexpr int Reduced = 3;
        Find<TDVObjectComboBox>(Card, "cbxVATLevel")->SetKeyValue(Reduced);
        RunAction(Card, "acOK");
    }

    static std::unique_ptr<TDelivery> Newest()
    {
        auto Delivery = std::make_unique<TDelivery>();
        Delivery->LoadByDocumentNo(
            GetQueryValue("SELECT MAX(DOCUMENT_NO) FROM DELIVERY WHERE DEL_TYPE_ID = 1").toInt());
        return Delivery;
    }

    QTemporaryDir Folder;
};

} // namespace

TEST_F(GoodsReceipt, IsTypedInByKeysAlone)
{
    const int Stock = GetArticleQuantityLeft(Tablets.ID(), dkFreeSale);
    BeginNew();
    Answers.Do([&](TForm& Form) {
        Type(Form, {Code(Tablets), "2/5", "10", "5"});
        EXPECT_EQ(Shown(Form, "edBuyPrice"), 11.4);
        EXPECT_EQ(Shown(Form, "edSalePrice"), 13.68);
        Type(Form, {"", "50", "", "L-7", "0339"});
        Press(Form, Qt::Key_F5);

        Type(Form, {Syrup.BARCODE1(), "3", "10", "", "9"});
        EXPECT_EQ(Shown(Form, "edDiscount"), 25);
        Type(Form, {"", "18"});
        EXPECT_EQ(Shown(Form, "edOverrate"), 100);
        Press(Form, Qt::Key_F5);

        Type(Form, {Code(Syrup), "", "", "", "6"});
        EXPECT_EQ(Shown(Form, "edSupplierPrice"), 5);
        Press(Form, Qt::Key_Return, Qt::ControlModifier);
    });
    Answers.Click("Yes"); // also deletes the last line
    Answers.Do([&](TForm& Form) {
        EXPECT_EQ(Shown(Form, "edTotalBuyPrice"), 61.5);
        Answers.Click("OK");
        Type(Form, {Syrup.BARCODE1()});
        Type(Form, {"61,5", "", "30"});
        Press(Form, Qt::Key_Escape);
    });
    AppOptions->SetDeliveryPaymentTypeMustBeBankWhenDelayed(true);
    ReceiveFreeSaleGoods();

    const auto Delivery = Newest();
    ASSERT_EQ(Delivery->Items.size(), 3);
    const TDeliveryItem& First = Delivery->Items[0];
    EXPECT_EQ(First.SALE_PRICE, Currency(17.1));
    EXPECT_EQ(First.PARCEL_NO, "L-7");
    EXPECT_EQ(First.EXPIRY_DATE, QDate(2039, 3, 31));
    EXPECT_EQ(Delivery->Items[1].PARCEL_NO, "") << "a batch doesn't pass on to the next line";
    EXPECT_EQ(Delivery->Items[2].SALE_PRICE, Currency(7.2));
    EXPECT_EQ(GetArticleQuantityLeft(Tablets.ID(), dkFreeSale), Stock + 25);
    EXPECT_EQ(Delivery->INVOICE_NO(), "Ф-1");
    EXPECT_EQ(Delivery->PAYMENT_DATE(), N18Date().addDays(30));
    EXPECT_EQ(Delivery->PAYMENT_TYPE_ID(), dpBank);
}

TEST_F(GoodsReceipt, ComesBackAfterAPowerCut)
{
    struct TPowerCut {};
    BeginNew();
    Answers.Do([&](TForm& Form) {
        Type(Form, {Code(Tablets), "4", "10"});
        Press(Form, Qt::Key_F5); // from here on the receipt is in the recovery file
        RunAction(Form, "acEdit");
        throw TPowerCut();
    });
    EXPECT_THROW(ReceiveFreeSaleGoods(), TPowerCut);
    const QByteArray Record = ReadFile(DeliveryRecoverFile(dkFreeSale));

    Answers.Click("Yes");
    Answers.Click("acFinish");
    Answers.Click("acOK");
    ReceiveFreeSaleGoods();
    EXPECT_EQ(Newest()->INVOICE_NO(), "Ф-1");
    EXPECT_EQ(Newest()->TOTAL_BUY_PRICE(), Currency(48));
    EXPECT_FALSE(QFile::exists(DeliveryRecoverFile(dkFreeSale)));

    WriteFile(DeliveryRecoverFile(dkFreeSale), [&](QIODevice& File) { File.write(Record.chopped(20)); });
    for (const char* Button : {"Yes", "OK", "acCancel"})
        Answers.Click(Button);
    ReceiveFreeSaleGoods();
    EXPECT_THAT(Said(), HasSubstr("не може да бъде прочетена"));
    EXPECT_FALSE(QFile::exists(DeliveryRecoverFile(dkFreeSale)));
}

TEST_F(GoodsReceipt, IsNotResumedWhenThePowerFailedAfterItsChangesWereGivenUp)
{
    struct TPowerCut {};
    TDelivery Delivery;
    Store(Delivery);
    Answers.Do([&](TForm& Form) {
        Type(Form, {Code(Syrup), "1", "10"});
        Press(Form, Qt::Key_F5);
        EXPECT_TRUE(QFile::exists(DeliveryRecoverFile(dkFreeSale)));
        Form.close();
    });
    Answers.Click("No");
    Answers.Do([](TForm&) { throw TPowerCut(); }); // the window with the totals
    EXPECT_THROW(ReceiveGoods(dkFreeSale, Delivery.DOCUMENT_NO(), true), TPowerCut);
    EXPECT_FALSE(QFile::exists(DeliveryRecoverFile(dkFreeSale)));
}

TEST_F(GoodsReceipt, IsNotResumedWhenThePowerFailedAfterItsCommit)
{
    const auto SaveAndFail = [](TDelivery& Delivery) {
        Delivery.WriteRecoverFile(DeliveryRecoverFile(dkFreeSale), Delivery.Items);
        SaveWithRecoverFile(Delivery, DeliveryRecoverFile(dkFreeSale));
    };
    const auto StartAgain = [&](const TDelivery& Saved) {
        Answers.Click("OK");
        Answers.Click("acOK"); // the payment window may have been open
        Answers.Click("acCancel");
        ReceiveFreeSaleGoods();
        EXPECT_THAT(Answers.Seen().last(3).first().toStdString(),
                    HasSubstr("с номер " + std::to_string(Saved.DOCUMENT_NO())));
        EXPECT_FALSE(QFile::exists(DeliveryRecoverFile(dkFreeSale)));
        EXPECT_EQ(RowsOf("SAVED_FILE"), 0);
    };
    TDelivery Delivery;
    Head(Delivery);
    Line(Delivery, Tablets, 20, "T1");
    SaveAndFail(Delivery);
    StartAgain(Delivery);

    Line(Delivery, Syrup, 3, "S1"); // a line that was added to a stored delivery isn't added twice either
    SaveAndFail(Delivery);
    StartAgain(Delivery);

    SaveAndFail(Delivery);
    Answers.Click("OK");
    Answers.Click("acReturnToEditDialog");
    Answers.Do([](TForm& Editor) {
        EXPECT_EQ(GridRows(Editor, "dgrDeliveryItems").RowCount(), 2);
        RunAction(Editor, "acFinish");
    });
    Answers.Click("acOK");
    ReceiveFreeSaleGoods();
}

TEST_F(GoodsReceipt, GivesALineNoBatchOrExpiryButItsOwn)
{
    TDelivery Nameless, Delivery;
    Head(Nameless);
    Line(Nameless, Syrup, 1, "1");
    Nameless.Save();
    const QString Long(30, 'B');
    Line(Delivery, Syrup, 1, Long);
    Store(Delivery);
    Answers.Do([&](TForm& Form) {
        RunAction(Form, "acEdit");
        RunAction(Form, "acConfirm");
        for (const char* Batch : {"S1", "S12", "1"}) {
            Type(Form, {Code(Syrup), "", "10", "", "", "", "", Batch});
            RunAction(Form, "acAdd");
        }
        RunAction(Form, "acFinish");
    });
    Answers.Click("acOK");
    ReceiveGoods(dkFreeSale, Delivery.DOCUMENT_NO(), true);
    const auto Lines = Newest()->Items;
    ASSERT_EQ(Lines.size(), 6);
    EXPECT_EQ(Lines[0].PARCEL_NO, Long);
    EXPECT_EQ(Lines[3].EXPIRY_DATE.year(), N18Date().year() + 2);
    EXPECT_FALSE(Lines[4].EXPIRY_DATE.isValid());
    EXPECT_FALSE(Lines[5].EXPIRY_DATE.isValid());
}

TEST_F(GoodsReceipt, AsksBeforeWhatIsOnTheShelfGetsAnotherExpiry)
{
    TDelivery OnShelf;
    Store(OnShelf);
    const auto Expiry = [&] { return Lot(OnShelf.Items[0].ID).EXPIRY_DATE; };
    const QDate Known = Expiry();
    for (const char* Answer : {"No", "Yes"}) {
        TDelivery Delivery;
        Head(Delivery);
        TDeliveryEditDlgForm Editor(Delivery);
        Type(Editor, {Code(Tablets), "1", "10", "", "", "", "", "t1", "0139"}); // on the shelf is T1
        Answers.Click(Answer);
        Press(Editor, Qt::Key_F5);
        EXPECT_THAT(Answers.Last(), HasSubstr("Да стане ли срокът ѝ навсякъде 31.01.2039?"));
        Delivery.Items = Editor.Lines();
        ASSERT_TRUE(Delivery.Save());
        EXPECT_EQ(Expiry(), QString(Answer) == "No" ? Known : QDate(2039, 1, 31));
    }
}

TEST_F(GoodsReceipt, TakesAScanThatLandsInAnotherFieldForTheNextArticle)
{
    TDelivery Delivery;
    Head(Delivery);
    TDeliveryEditDlgForm Editor(Delivery);
    Type(Editor, {Code(Tablets), "1", "10", "", "", "", "", "L7"});
    Find<QWidget>(Editor, "cbParcelNo")->setFocus();
    ScanAt(Editor, Syrup.BARCODE1());
    ASSERT_EQ(Editor.Lines().size(), 1);
    EXPECT_EQ(Editor.Lines()[0].PARCEL_NO, "L7");
    EXPECT_EQ(Find<TDVEdit>(Editor, "edArticle")->text(), Code(Syrup));
}

TEST_F(GoodsReceipt, KeepsATypedLineWhenAnotherIsOpened)
{
    TDelivery Delivery;
    Store(Delivery);
    TDeliveryEditDlgForm Editor(Delivery);
    Type(Editor, {Code(Syrup), "5", "10"});
    RunAction(Editor, "acEdit");
    EXPECT_EQ(Find<TDVEdit>(Editor, "edArticle")->text(), Code(Tablets));
    ASSERT_EQ(Editor.Lines().size(), 3);
    EXPECT_EQ(Editor.Lines()[2].QUANTITY, 5);
}

TEST_F(GoodsReceipt, StaysWithARefusedNumberWhenAnotherLineIsClicked)
{
    TDelivery Delivery;
    Store(Delivery);
    TDeliveryEditDlgForm Editor(Delivery);
    Activate(Editor);
    RunAction(Editor, "acEdit");
    const TGrid& Lines = *Find<TGrid>(Editor, "dgrDeliveryItems");
    const auto ClickSecond = [&] {
        const QPoint Second = Lines.visualRect(Lines.model()->index(1, 0)).center();
        QTest::mouseClick(Editor.windowHandle(), Qt::LeftButton, {},
                          Lines.viewport()->mapTo(&Editor, Second));
    };
    EnterText(Find<QWidget>(Editor, "edQuantity"), "1o");
    Answers.Click("OK");
    ClickSecond();
    EXPECT_EQ(Editor.Lines()[0].QUANTITY, 20);
    Activate(Editor);
    TypeText(Editor.focusWidget(), "7");
    EnterText(Find<QWidget>(Editor, "edDiscount"), "105");
    Answers.Click("OK");
    ClickSecond();
    EXPECT_EQ(Editor.Lines()[0].QUANTITY, 20) << "it would be stored without a discount";
    Activate(Editor);
    TypeText(Editor.focusWidget(), "5");
    ClickSecond();
    EXPECT_EQ(Editor.Lines()[0].QUANTITY, 70);
}

TEST_F(GoodsReceipt, KeepsItsTermsOfPaymentOnAnotherDay)
{
    const QDate Today = N18Date();
    for (const auto& [Term, Moved, Due] :
         {std::tuple{0, -2, -2}, {0, 3, 3}, {30, -2, 30}, {2, 3, 5}, {3, 3, 6}}) {
        TDelivery Delivery;
        Delivery.SetPAYMENT_DATE(Today.addDays(Term));
        Store(Delivery);
        TDeliveryParamsDlgForm Header(Delivery);
        Answers.Do([&, Day = Today.addDays(Moved)](TForm& Form) {
            Find<TDVObjectDateTimePicker>(Form, "dtpDelDate")->SetValue(Day.startOfDay());
            RunAction(Form, "acOK");
        });
        ASSERT_TRUE(Header.Execute());
        EXPECT_EQ(Delivery.DEL_DATE().date(), Today.addDays(Moved));
        EXPECT_EQ(Delivery.PAYMENT_DATE(), Today.addDays(Due)) << Term << " days, moved by " << Moved;
    }
}

TEST_F(GoodsReceipt, KeepsWhatWasSold)
{
    TDelivery Delivery;
    Store(Delivery);
    Answers.Do([&](TForm& Form) {
        Sell(Delivery.Items[0].ID, 7);
        RunAction(Form, "acDelete");
        RunAction(Form, "acEdit");
        Type(Form, {"0/2"});
        Press(Form, Qt::Key_Return, Qt::ControlModifier);
        EXPECT_EQ(Find<TDVEdit>(Form, "edQuantity")->text(), "0/7");
        RunAction(Form, "acConfirm");
        RunAction(Form, "acFinish");
    });
    for (const char* Button : {"Yes", "OK", "OK", "acOK"})
        Answers.Click(Button);
    ReceiveGoods(dkFreeSale, Delivery.DOCUMENT_NO(), true);
    EXPECT_THAT(Said(), HasSubstr("Триенето не се позволява"));
    EXPECT_EQ(Lot(Delivery.Items[0].ID).QUANTITY, 7);
    EXPECT_EQ(Lot(Delivery.Items[0].ID).QUANTITY_LEFT, 0);
}

// Such a receipt could neither be stored nor left, and no other one could be opened.
TEST_F(GoodsReceipt, ThatCantBeStoredYetTrapsNobody)
{
    TDelivery Delivery;
    Store(Delivery);
    Sell(Delivery.Items[0].ID, 7);
    Answers.Do([](TForm& Form) {
        Find<TDVObjectDateTimePicker>(Form, "dtpDelDate")->SetValue(N18Date().addDays(3).startOfDay());
        RunAction(Form, "acOK");
        EXPECT_TRUE(Form.isVisible());
        Form.CloseWith(mrCancel);
    });
    Answers.Click("OK");
    ReceiveGoods(dkFreeSale, Delivery.DOCUMENT_NO(), false);
    EXPECT_THAT(Said(), HasSubstr("по-късна дата")); // the message comes as soon as the date is typed

    // A removed line comes back when another till has sold from it meanwhile.
    Delivery.LoadByDocumentNo(Delivery.DOCUMENT_NO());
    Answers.Do([&](TForm& Form) {
        GridRows(Form, "dgrDeliveryItems").MoveTo(1);
        Answers.Click("Yes");
        RunAction(Form, "acDelete");
        Sell(Delivery.Items[1].ID, 1);
        RunAction(Form, "acFinish");
    });
    EXPECT_THROW(ReceiveGoods(dkFreeSale, Delivery.DOCUMENT_NO(), true), EError);
    for (const char* Button : {"Cancel", "acCancel"}) // the receipt waits, and others can be opened
        Answers.Click(Button);
    ReceiveFreeSaleGoods();
    Answers.Click("Yes");
    Answers.Do([](TForm& Form) {
        EXPECT_EQ(GridRows(Form, "dgrDeliveryItems").RowCount(), 2);
        RunAction(Form, "acFinish");
    });
    Answers.Click("acOK");
    ReceiveFreeSaleGoods();
    EXPECT_FALSE(QFile::exists(DeliveryRecoverFile(dkFreeSale)));
}

TEST_F(GoodsReceipt, ClearsAHalfTypedLineWithoutTouchingTheOthers)
{
    TDelivery Delivery;
    Store(Delivery);
    TDeliveryEditDlgForm Editor(Delivery);
    Type(Editor, {Code(Syrup), "5"});
    RunAction(Editor, "acDelete");
    EXPECT_EQ(Editor.Lines().size(), 2);
    EXPECT_EQ(Find<TDVEdit>(Editor, "edArticle")->text(), "");
}

// Another till begins to count it while the receipt stands open; the other lines needn't wait for the end.
TEST_F(GoodsReceipt, LetsGoOfALineWhoseArticleIsBeingCounted)
{
    TDelivery Delivery;
    Head(Delivery);
    Line(Delivery, Syrup, 3, "S1");
    Line(Delivery, Tablets, 20, "T1");
    TDeliveryEditDlgForm Editor(Delivery);
    Change("UPDATE ARTICLE SET IS_INVENTORISED = 'T' WHERE ID = :ID", {{"ID", Syrup.ID()}});
    GridRows(Editor, "dgrDeliveryItems").MoveTo(0);
    Answers.Click("Yes");
    RunAction(Editor, "acDelete");
    ASSERT_EQ(Editor.Lines().size(), 1);
    EXPECT_EQ(Editor.Lines()[0].ARTICLE_ID, Tablets.ID());
}

TEST_F(GoodsReceipt, SaysThatAStickerIsUnknown)
{
    Answers.Click("acConfirm");
    Answers.Do([](TForm& Form) {
        Type(Form, {"zz"});
        EXPECT_THAT(Find<QLabel>(Form, "lblSupplierName")->text().toStdString(),
                    HasSubstr("Няма доставчик \"ZZ\""));
        Form.CloseWith(mrCancel);
    });
    ReceiveGoods(dkFreeSale);
}

TEST_F(GoodsReceipt, IsRepricedByItsHeaderOnlyWhenTheUserKeepsTheChanges)
{
    TDelivery Delivery;
    Store(Delivery);
    for (const auto& [Keep, BuyPrice] : {std::pair{"No", Currency(12)}, {"Yes", Currency(9)}}) {
        Answers.Do([](TForm& Form) {
            Find<TDVEdit>(Form, "edSupplierDiscount")->SetValue(10.0);
            Find<QCheckBox>(Form, "cbIsTaxed")->setChecked(false);
            RunAction(Form, "acOK");
        });
        Answers.Do([](TForm& Form) {
            RunAction(Form, "acChangeCheckedState");
            Form.close();
        });
        Answers.Click(Keep);
        Answers.Click("acOK");
        ReceiveGoods(dkFreeSale, Delivery.DOCUMENT_NO());
        EXPECT_EQ(Newest()->Items[0].BUY_PRICE, BuyPrice);
        EXPECT_EQ(Newest()->Items[0].IsChecked, BuyPrice == 12) << "what was checked is, in any case";
        EXPECT_EQ(Newest()->TOTAL_BUY_PRICE(), BuyPrice * 5);
    }
    EXPECT_EQ(Newest()->Items[0].OVERRATE, 66.67);
    EXPECT_EQ(Newest()->TOTAL_BUY_PRICE_VAT(), Currency(0));
}

TEST_F(GoodsReceipt, OfAnEarlierDayIsOnlyReleasedByWhoMayNotEditIt)
{
    TDelivery Delivery;
    Delivery.NotForSaleByDefault = true;
    Delivery.SetDEL_DATE(N18Now().addDays(-3));
    Store(Delivery);
    Change("UPDATE LICENCE SET IS_GRANTED = 'F' WHERE OBJECT_ID = 2105");
    General.SetPayAttentionToTheDaysPastWhenNoRightToEditPrevDelivery(true);
    const int Stock = GetArticleQuantityLeft(Syrup.ID(), dkFreeSale);

    Answers.Click("OK");
    Answers.Do([](TForm& Form) {
        EXPECT_FALSE(Find<QWidget>(Form, "edTotalBuyPrice")->isEnabled());
        RunAction(Form, "acSetForSale");
        RunAction(Form, "acOK");
    });
    Authorise();
    ReceiveGoods(dkFreeSale, Delivery.DOCUMENT_NO());
    EXPECT_THAT(Said(), HasSubstr("преди повече от 2 дни"));
    EXPECT_EQ(GetArticleQuantityLeft(Syrup.ID(), dkFreeSale), Stock + 3);
    EXPECT_EQ(RowsOf("DELIVERY_AUTHORIZATION WHERE USER_ID = 12 AND REMARK = 'проверено'"), 1);
}

TEST_F(GoodsReceipt, KeepsWhatOthersEnterWhileItsPaymentIsSettled)
{
    TDelivery Delivery;
    Store(Delivery);
    Answers.Do([&](TForm& Form) {
        TDelivery Elsewhere;
        Elsewhere.LoadByDocumentNo(Delivery.DOCUMENT_NO());
        Line(Elsewhere, Syrup, 1, "B");
        Elsewhere.SetREMARK("там");
        Elsewhere.Save();
        Find<TDVEdit>(Form, "edComment")->SetValue("тук");
        Answers.Click("OK");
        RunAction(Form, "acOK");
        EXPECT_THAT(Answers.Last(), HasSubstr("„там“"));
        RunAction(Form, "acOK");
    });
    ExecuteFinishDialog(Delivery);
    EXPECT_EQ(Newest()->REMARK(), "тук");
    EXPECT_EQ(Newest()->TOTAL_BUY_PRICE(), Currency(72));
}

TEST_F(GoodsReceipt, TellsWhoReleasedItsLinesInTheEditor)
{
    TDelivery Delivery;
    Delivery.NotForSaleByDefault = true;
    Store(Delivery);
    Answers.Do([](TForm& Form) {
        RunAction(Form, "acAllowForSale");
        RunAction(Form, "acFinish");
    });
    Authorise();
    Answers.Click("acOK");
    ReceiveGoods(dkFreeSale, Delivery.DOCUMENT_NO(), true);
    EXPECT_FALSE(Lot(Delivery.Items[0].ID).IS_NOT_FOR_SALE);
    EXPECT_EQ(RowsOf("DELIVERY_AUTHORIZATION WHERE USER_ID = 12 AND REMARK = 'проверено'"), 1);
}

TEST_F(GoodsReceipt, ThatIsPaidForStaysOnCreditAndReturnsToItsLines)
{
    TDelivery Delivery;
    Delivery.SetPAYMENT_DATE(N18Date().addDays(20));
    Store(Delivery);
    Change(
        R"(INSERT INTO DELIVERY_PAYMENT (ID, DOCUMENT_ID, DOCUMENT_TYPE_ID, AMOUNT) VALUES (9000, :ID, 1, 5))",
        {{"ID", Delivery.ID()}});
    Answers.Click("acFinish");
    Answers.Do([](TForm& Form) {
        Type(Form, {"", "", "0"});
        EXPECT_EQ(Shown(Form, "edPayAfter"), 20);
        RunAction(Form, "acReturnToEditDialog");
    });
    Answers.Click("OK");
    Answers.Do([](TForm& Form) {
        RunAction(Form, "acDelete");
        RunAction(Form, "acDelete");
        RunAction(Form, "acFinish");
    });
    for (const char* Button : {"Yes", "Yes", "OK", "acOK"})
        Answers.Click(Button);
    ReceiveGoods(dkFreeSale, Delivery.DOCUMENT_NO(), true);
    EXPECT_THAT(Said(), HasSubstr("Последната позиция не може"));
    EXPECT_EQ(Newest()->Items.size(), 1);
    EXPECT_EQ(Newest()->PAYMENT_DATE(), N18Date().addDays(20));
}

TEST_F(GoodsReceipt, ThatIsConfirmedInTheMiddleOfADayOfPaymentIsPaidThen)
{
    TDelivery Delivery;
    Store(Delivery);
    const QDate Day = N18Date().addDays(20);
    Delivery.SetPAYMENT_DATE(Day.addDays(-291));
    Answers.Do([&](TForm& Form) {
        Activate(Form);
        EXPECT_EQ(Find<QLineEdit>(Form, "edPayAfter")->text(), "-271");
        auto* Field = Find<QWidget>(Form, "dtpPayDate");
        Field->setFocus(Qt::TabFocusReason);
        QTest::keyClicks(Field, Day.toString("dd.MM"));
        RunAction(Form, "acOK");
    });
    ExecuteFinishDialog(Delivery);
    EXPECT_EQ(Newest()->PAYMENT_DATE(), Day);
}

TEST_F(GoodsReceipt, AScanOverABrokenConnectionIsInTheLineOrInItsField)
{
    if (!TTestServer::IsAvailable())
        GTEST_SKIP() << "no database server";
    TBehindAWeakLine Server(Pharmacy.Path(), Answers);
    TDelivery Delivery;
    Head(Delivery);
    TDeliveryEditDlgForm Editor(Delivery);
    Activate(Editor);
    int Steps = 0;
    Server.BreakAtEachStepOf([&] { Type(Editor, {Code(Tablets)}); },
                             [&] {
                                 if (Editor.focusWidget()->objectName() == "edArticle")
                                     Press(Editor, Qt::Key_Return);
                                 ++Steps;
                                 EXPECT_EQ(Editor.focusWidget()->objectName(), "edQuantity");
                                 EXPECT_EQ(Find<QLineEdit>(Editor, "edQuantity")->text(), "1");
                                 EXPECT_EQ(Find<QLabel>(Editor, "lblArticleName")->text(),
                                           Tablets.CYR_NAME());
                                 Press(Editor, Qt::Key_Escape);
                             });
    EXPECT_GT(Steps, 5);
}

TEST_F(GoodsReceipt, ForTheFundTakesOnlyItsMedicinesAndWarnsOfTheirPrices)
{
    TDelivery Delivery(dkNZOK);
    Head(Delivery);
    TDeliveryEditDlgForm Editor(Delivery);
    Editor.show();
    Answers.Click("OK");
    Type(Editor, {Code(Syrup)});
    EXPECT_THAT(Said(), HasSubstr("не е от списъка на НЗОК"));

    Answers.Click("OK");
    Type(Editor, {Funded.NZOK_CODE(), "", "900", "101"});
    EXPECT_EQ(Editor.focusWidget()->objectName(), "edDiscount");
    Type(Editor, {"0", "", "", "", "", "0120"});
    Answers.Click("Yes");
    Answers.Click("No");
    RunAction(Editor, "acAdd");
    EXPECT_THAT(Said(),
                testing::ContainsRegex("1: Не е въведен номер.*2: Продажната цена е по-висока.*изтекъл"));
    EXPECT_TRUE(Find<TGrid>(Editor, "dgrDeliveryItems")->DataSet()->IsEmpty());
}

TEST_F(GoodsReceipt, ProposesTheOverrateOfTheFirstSourceThatHasOne)
{
    Change("UPDATE ARTICLE SET MAX_OVERRATE = 31");
    Change("UPDATE SUPPLIER SET SUPPLIER_OVERRATE = 32");
    Change("UPDATE PRODUCER SET PRODUCER_OVERRATE = 0, PRODUCER_OVERRATE_B = 33");
    Syrup.Load(Syrup.ID());
    TDelivery Delivery;
    Head(Delivery);
    // A producer's second overrate begins at 12.97, and at 12.90 from a supplier without VAT.
    const std::tuple<const char*, double, double> Cases[] = {
        {"1/2/3", 5, 31}, {" 2 /1", 5, 32}, {"3/1", 12.95, 31}, {"3/1", 20, 33}, {"3", 5, 20}};
    for (const auto& [Order, Price, Overrate] : Cases) {
        General.SetFreeSalePricingPriorityList(Order);
        TLinePricing Prices(Delivery);
        Prices.SetArticle(Syrup);
        Prices.TakeSupplierPrice(Price);
        EXPECT_EQ(Prices.Overrate, Overrate) << Order;
    }
}

TEST_F(GoodsReceipt, FollowsMeasuresThatChangeMeanwhile)
{
    TDelivery Delivery;
    Store(Delivery);
    Answers.Do([&](TForm& Form) {
        RunAction(Form, "acEdit");
        Type(Form, {"3"});
        TArticleMeasures Measures = Tablets.Measures();
        Measures.back().Factor = 20;
        Tablets.SetMeasures(Measures);
        Tablets.Save(false);
        RunAction(Form, "acConfirm");
        RunAction(Form, "acFinish");
    });
    Answers.Click("acOK");
    ReceiveGoods(dkFreeSale, Delivery.DOCUMENT_NO(), true);
    EXPECT_EQ(Lot(Delivery.Items[0].ID).QUANTITY_LEFT, 60);
    EXPECT_EQ(Newest()->TOTAL_BUY_PRICE(), Currency(72));
}

TEST_F(GoodsReceipt, KeepsItsPacksWhenTheirMeasuresAreChangedFromALine)
{
    TDelivery Delivery;
    Store(Delivery);
    Answers.Do([&](TForm& Form) {
        Type(Form, {Code(Tablets), "1/5", "10"});
        RunAction(Form, "acAdd");
        Type(Form, {Code(Tablets), "3", "10"});
        RunAction(Form, "acArticleInfo");
        RunAction(Form, "acAdd");
        RunAction(Form, "acFinish");
    });
    Answers.Do([](TForm& Article) {
        RunAction(Article, "acMeasures");
        RunAction(Article, "acOK");
    });
    Answers.Do([](TForm& Form) {
        TDataSet& Measures = *Find<TGrid>(Form, "dgrMeasures")->DataSet();
        Measures.Last();
        Measures.Edit();
        Measures["FACTOR"] = 20;
        RunAction(Form, "acOK");
    });
    Answers.Click("acOK");
    ReceiveGoods(dkFreeSale, Delivery.DOCUMENT_NO(), true);
    const auto Stored = Newest();
    QList<int> Left;
    for (const TDeliveryItem& Item : Stored->Items)
        Left += Item.QUANTITY_LEFT;
    EXPECT_EQ(Left, (QList{40, 3, 30, 60}));
    EXPECT_EQ(Stored->TOTAL_BUY_PRICE(), Currency(114));
}

TEST_F(GoodsReceipt, TakesTheVATThatIsCorrectedInTheCardOfAStoredLinesArticle)
{
    TDelivery Delivery;
    Store(Delivery);
    Answers.Do([](TForm& Form) {
        RunAction(Form, "acEdit");
        Enter(Form, "edSalePrice", "12"); // as it was bought
        RunAction(Form, "acArticleInfo");
        EXPECT_EQ(Shown(Form, "edBuyPrice"), 10.9);
        RunAction(Form, "acConfirm");
        RunAction(Form, "acFinish");
    });
    Answers.Do(ReduceVAT);
    Answers.Click("acOK");
    ReceiveGoods(dkFreeSale, Delivery.DOCUMENT_NO(), true);
    const TDeliveryItem Stored = Lot(Delivery.Items[0].ID);
    EXPECT_EQ(Stored.VAT, 9);
    EXPECT_EQ(Stored.BUY_PRICE, Currency(10.9));
    EXPECT_EQ(Stored.SALE_PRICE, 12);
    EXPECT_EQ(Stored.OVERRATE, 10.09);
}

TEST_F(GoodsReceipt, TakesTheVATThatIsCorrectedMeanwhileForAllNewLinesOfTheArticle)
{
    BeginNew();
    Answers.Do([&](TForm& Form) {
        for (const char* Batch : {"A-1", "A-2", "A-3"}) {
            Type(Form, {Code(Tablets), "1", "10", "", "", "", "15", Batch, "0339"});
            Press(Form, Qt::Key_F5);
        }
        Press(Form, Qt::Key_F6);
        RunAction(Form, "acArticleInfo");
        EXPECT_EQ(Shown(Form, "edBuyPrice"), 10.9);
        RunAction(Form, "acConfirm");
        Press(Form, Qt::Key_Return, Qt::ControlModifier);
    });
    Answers.Do(ReduceVAT);
    Answers.Click("acOK");
    ReceiveFreeSaleGoods();
    const auto Delivery = Newest();
    ASSERT_EQ(Delivery->Items.size(), 3);
    for (const TDeliveryItem& Lot : Delivery->Items) {
        EXPECT_EQ(Lot.VAT, 9);
        EXPECT_EQ(Lot.BUY_PRICE, Currency(10.9));
        EXPECT_EQ(Lot.SALE_PRICE, 15);
    }
}

TEST_F(GoodsReceipt, KeepsWhatWasPaidWhenTheRateInTheCardDoesNotChangeWhatTheSupplierCharged)
{
    for (const int Charged : {9, 0}) {
        TDelivery Delivery;
        Store(Delivery);
        const int LotID = Delivery.Items[0].ID;
        Change("UPDATE ARTICLE SET VAT = 20 WHERE ID = :ID", {{"ID", Tablets.ID()}});
        Change("UPDATE DELIVERY SET IS_TAXED = :IS WHERE ID = :ID",
               {{"IS", Charged > 0}, {"ID", Delivery.ID()}});
        Change("UPDATE DELIVERY_ITEM SET VAT = :VAT, BUY_PRICE = 10.95 WHERE ID = :ID",
               {{"VAT", Charged}, {"ID", LotID}});
        Answers.Do([](TForm& Form) {
            RunAction(Form, "acEdit");
            RunAction(Form, "acArticleInfo");
            RunAction(Form, "acConfirm");
            RunAction(Form, "acFinish");
        });
        Answers.Do(ReduceVAT);
        Answers.Click("acOK");
        ReceiveGoods(dkFreeSale, Delivery.DOCUMENT_NO(), true);
        EXPECT_EQ(Lot(LotID).VAT, Charged);
        EXPECT_EQ(Lot(LotID).BUY_PRICE, Currency(10.95)) << "the invoice says so";
    }
}

TEST_F(GoodsReceipt, BringsMedicinesOfTheFundsPresentAndItsComingList)
{
    constexpr char Coming[] = "NHIF_PERIOD_ID = 9001", Present[] = "NHIF_PERIOD_ID <> 9001";
    Change(
        "INSERT INTO NHIF_PERIOD (ID, START_DATE, END_DATE) VALUES (9001, CURRENT_DATE + 40, CURRENT_DATE + 54)");
    Change("EXECUTE PROCEDURE SP_ADD_NHIF_ARTICLES(9001)");
    const auto List = [](const char* In, bool Is) {
        Change(QString("UPDATE NHIF_ART_NZOK_HIST SET IS_ACTIVE = :IS WHERE ") + In, {{"IS", Is}});
    };
    for (const auto [Now, Then] : {std::pair(true, true), {true, false}, {false, true}, {false, false}}) {
        List(Present, Now);
        List(Coming, Then);
        Change("UPDATE ARTICLE_NZOK SET IS_ACTIVE = :IS", {{"IS", Then}});
        if (Now || Then)
            EXPECT_TRUE(LoadArticleForDelivery(Funded.ID(), dkNZOK)) << Now << Then;
        else
            EXPECT_REFUSAL(LoadArticleForDelivery(Funded.ID(), dkNZOK), "Стоката не е активна");
    }
}

TEST_F(GoodsReceipt, MarksDearAndSoonExpiringLines)
{
    AppOptions->SetMarkDeliveryItemsWithShortExpiryDate(30);
    TDeliveryLine Line;
    Line.HAS_BARCODE = true;
    Line.ARTICLE_GROUP_ID = 1;
    Line.MAX_PRICE_NZOK = 10;
    const auto IsMarked = [&](const QString& Field) {
        const TGridColumn Column(Field, {});
        TGridCell Cell{Column, nullptr, 0, {}, {}, {}, {}, {}, {}};
        ColourDeliveryCell(Cell, Line, true);
        return Cell.Background.isValid();
    };
    for (const auto& [Price, Days, IsDue] : {std::tuple{10.0, 31, false}, {10.01, 30, true}}) {
        Line.SALE_PRICE = Currency(Price);
        Line.EXPIRY_DATE = N18Date().addDays(Days);
        EXPECT_EQ(IsMarked("SALE_PRICE"), IsDue);
        EXPECT_EQ(IsMarked("ARTICLE_NAME"), IsDue);
        EXPECT_FALSE(IsMarked("BUY_PRICE"));
    }
}

TEST_F(GoodsReceipt, GetsOneOverrateAndIsExported)
{
    TDelivery Delivery;
    Head(Delivery);
    Line(Delivery, Tablets, 25, "T1").EXPIRY_DATE = QDate(2039, 3, 31);
    TDeliveryEditDlgForm Editor(Delivery);
    Editor.show();
    Answers.Do([](TForm& Form) { Type(Form, {"12,5"}); });
    RunAction(Editor, "acSetOverrateForAllItems");
    Answers.Choose({Folder.filePath("17.txt")});
    Answers.Click("OK");
    RunAction(Editor, "acExport");
    EXPECT_EQ(FromWin1251(ReadFile(Folder.filePath("17.txt.S$$"))),
              Code(Tablets) + "S\tМигренелан табл. х 10\t3\tОП\t10.00\t10.00\t20390331\tT1\t\t13.50\r\n");
}

TEST_F(GoodsReceipt, ShowsEarlierLotsAndTheOtherStocksPrices)
{
    TDelivery Fund(dkNZOK), Delivery;
    Head(Fund);
    Head(Delivery);
    Line(Fund, Syrup, 1, "F").SALE_PRICE = 13;
    Line(Fund, Syrup, 1, "F").SALE_PRICE = 16;
    Line(Fund, Funded, 1, "F");
    Fund.Save();
    Line(Delivery, Syrup, 1, "S");
    Delivery.Save();
    TDeliveryEditDlgForm Editor(Delivery);
    Editor.show();
    Answers.Do([](TForm& Form) {
        TDataSet& Prices = *Find<TGrid>(Form, "dgrPrices")->DataSet();
        EXPECT_EQ(Prices["DIFF"].AsCurrency(), Currency(-1));
    });
    RunAction(Editor, "acCheckItemsPrice");
    LeaveInLots(0, "ARTICLEID = :ID", {{"ID", Funded.ID()}});
    TArticleDeliveriesPriceCheckFrm OfTheFund({Fund.Items[2]}, true);
    EXPECT_EQ(GridRows(OfTheFund, "dgrPrices")["DIFF"].AsCurrency(), 0) << "free sale has none";
    RunAction(Editor, "acEdit");
    Answers.Do([&](TForm& Form) {
        TDataSet& Lots = *Find<TGrid>(Form, "dgrDeliveries")->DataSet();
        EXPECT_EQ(Lots.RowCount(), RowsOf("DELIVERY_ITEM WHERE ARTICLEID = " + Code(Syrup)) - 3);
    });
    RunAction(Editor, "acArticleHistory");
}

TEST_F(GoodsReceipt, MakesALotForAPrescription)
{
    General.SetNZOKPseudoSaleItemsSupplierID(Dividing);
    const QString Disease =
        GetQueryValue("SELECT MKB FROM DRUG_DISEASE WHERE NZOK_CODE = :CODE", {{"CODE", Funded.NZOK_CODE()}})
            .toString();
    Answers.Do([&](TForm& Form) {
        Type(Form, {Funded.NZOK_CODE()});
        EXPECT_FALSE(Find<TAction>(Form, "acOk")->isEnabled()) << "not paid for with this disease";
    });
    EXPECT_FALSE(GeneratePseudoSaleLot("Z00", N18Date()));
    Answers.Do([&](TForm& Form) {
        Type(Form, {Funded.NZOK_CODE(), "5", "8"});
        RunAction(Form, "acOk");
    });
    const auto Made = GeneratePseudoSaleLot(Disease, N18Date());
    ASSERT_TRUE(Made);
    EXPECT_EQ(GetDeliveryItemQuantityLeft(Made->DeliveryItemID), 5);
    EXPECT_EQ(Lot(Made->DeliveryItemID).SALE_PRICE, Currency(8));
}

TEST_F(GoodsReceipt, TakesBatchAndPackFromAScanAndAsksForTheRest)
{
    TTestGateway Gateway;
    ConnectVerification();
    General.SetEMVSVerifyDeliveries(true);
    AppOptions->SetEMVSUseRealtimeCheck(false);
    const auto Scanned = [](TForm& Form) {
        return Find<TGrid>(Form, "dgrDeliveryItems")->DataSet()->Field("EMVS_BARCODES_INFO").AsString();
    };
    BeginNew();
    Answers.Do([&](TForm& Form) {
        Activate(Form);
        Find<TDVEdit>(Form, "edArticle")->setText(SamplePackCode("S1"));
        Type(Form, {"", "1/1", "5"});
        RunAction(Form, "acAdd");
        EXPECT_EQ(Scanned(Form), "1 / 2");
        RunAction(Form, "acFinish");
    });
    Answers.Click("acOK");
    Answers.Click("Yes"); // goes back to scan the other pack
    Answers.Do([&](TForm& Form) {
        EXPECT_EQ(Scanned(Form), "1 / 2");
        RunAction(Form, "acDelete");
        RunAction(Form, "acFinish");
    });
    Answers.Do([&](TForm& Form) {
        const TDeliveryItem Stored = Newest()->Items[0];
        EXPECT_EQ(Stored.PARCEL_NO, "L7a-1");
        EXPECT_EQ(Stored.EXPIRY_DATE, QDate(2029, 12, 31));
        Form.CloseWith(mrYes);
    });
    const int Packs = RowsOf("EMVS_DELIVERY_ITEM_INFO");
    ReceiveFreeSaleGoods();
    EXPECT_THAT(Said(), HasSubstr("Брой необходими баркодове: 1"));
    EXPECT_EQ(RowsOf("EMVS_DELIVERY_ITEM_INFO"), Packs);
}

TEST_F(GoodsReceipt, IsComparedWithAnOrder)
{
    TDelivery Delivery;
    Store(Delivery);
    Change("DELETE FROM DELIVERY_ORDER");
    Change(
        "INSERT INTO DELIVERY_ORDER (ID, SUPPLIER_ID, DOCUMENT_NO, ORDER_TYPE_ID) VALUES (9000, 3, 9000, 1)");
    for (const auto& [ID, Quantity] : {std::pair{Tablets.ID(), 35}, {Syrup.ID(), 3}})
        Change("INSERT INTO DELIVERY_ORDER_ITEM VALUES (:ID, 9000, :ID, 0, :N, 0)",
               {{"ID", ID}, {"N", Quantity}});
    Answers.Do([](TForm& Form) { RunAction(Form, "acCompareWithOrder"); });
    Answers.Do([](TForm& Orders) { Type(Orders, {""}); });
    Answers.Do([&](TForm& Differences) {
        EXPECT_EQ(Differences.findChild<QPlainTextEdit*>()->toPlainText(),
                  "Код: " + Code(Tablets) +
                      ", Име: Мигренелан табл. х 10, Поръчано: 3,5, Дост.: 2 - доставено е по-малко");
    });
    ExecuteFinishDialog(Delivery);
}

TEST_F(GoodsReceipt, FindsGoodsByTheSuppliersCodesAndLearnsBarcodes)
{
    Change("INSERT INTO SUPPLIER_CODE VALUES (9000, :ID, 3, 'ab-1')", {{"ID", Syrup.ID()}});
    TDelivery Delivery;
    Head(Delivery);
    TDeliveryEditDlgForm Editor(Delivery);
    Editor.show();
    Activate(Editor);
    const auto Chosen = [&] {
        const QString Name = Find<QLabel>(Editor, "lblArticleName")->text();
        Press(Editor, Qt::Key_Escape);
        return Name;
    };
    Press(Editor, Qt::Key_F3);
    Type(Editor, {"AB-1"});
    EXPECT_EQ(Chosen(), Syrup.CYR_NAME());
    Answers.Do([](TForm& Codes) { Type(Codes, {""}); });
    Press(Editor, Qt::Key_F1);
    Activate(Editor);
    EXPECT_EQ(Chosen(), Syrup.CYR_NAME());

    Answers.Click("Yes");
    Answers.Do([](TForm& Articles) {
        Type(Articles, {""});
        EXPECT_TRUE(Articles.isVisible()) << "the Enter of the next scan chooses none";
        Press(Articles, Qt::Key_Down);
        Type(Articles, {""});
    });
    Type(Editor, {"3800000099999"});
    TArticle Owner;
    ASSERT_TRUE(Owner.FindByText("3800000099999"));
    Activate(Editor);
    EXPECT_EQ(Chosen(), Owner.CYR_NAME());
}
