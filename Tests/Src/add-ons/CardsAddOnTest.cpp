#include "Src/add-ons/CardsAddOn.h"
#include "Src/add-ons/CardBarcodeForm.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/nomenclatures/lookups/MisplacedScans.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Src/sale/payments/CustomerPayments.h"
#include "Src/shared-ui/messages/PopupMessage.h"
#include "Src/special-sales/drugs/DrugSaleEditDlgForm.h"
#include "Src/special-sales/veterans/VetSaleEditDlgForm.h"
#include "Src/special-sales/wholesale/WholeSaleEditDlgForm.h"
#include "Src/verification/codes/ScannerKeys.h"
#include "Tests/Peers/partners/CardsFixture.h"
#include "Tests/Src/nzok-dialogs/editor/FundCounter.h"

using EFault = TCardProgrammeServer::EFault;

// The card 555 of either programme takes 1.50 off each pack of aspirin, and can buy thirty.
class CardsAtTheCounter : public TFundCounterTest {
protected:
    CardsAtTheCounter()
    {
        SaleAddOns = {MakeCardsAddOn};
        AppOptions->SetDirectSaleType(dstAutomaticLots);
        AppOptions->SetShowPrescriptionNoOnConfirm(false);
        for (const TCardProgramme Programme : CardProgrammes) {
            Change("DELETE FROM " + DetailsOf(Programme).Table);
            WriteEnvVar(DetailsOf(Programme).VersionKey, Programmes[Programme].Version);
            Programmes[Programme].Cards = {{"555", {true, "1.5", {{"P-1", 30}}}}, {"666", {false, "", {}}}};
        }
        Link(cpPfizer, Aspirin);
    }
    ~CardsAtTheCounter() override { SaleAddOns.clear(); }

    static void Link(TCardProgramme Programme, int ArticleID)
    {
        const QString& Table = DetailsOf(Programme).Table;
        Change("UPDATE OR INSERT INTO " + Table +
                   " (ID, PRODUCT_CODE, ARTICLE_ID) VALUES (1, 'P-1', :ID) MATCHING (PRODUCT_CODE)",
               {{"ID", ArticleID}});
    }

    // Answers the window that asks for the card, and the message that may follow.
    void EnterCard(const QString& Number, const QString& Action = "acPfizerCard")
    {
        Answers.Do([Number](TForm& Form) {
            ASSERT_TRUE(dynamic_cast<TCardBarcodeForm*>(&Form)) << Form.windowTitle().toStdString();
            Scan(Number);
        });
        QWidget& Editor = *QApplication::activeModalWidget();
        RunAction(Editor, Action);
        Return(Editor);
    }

    const TCardProgrammeServer::TOrder& LastOrder() { return Programmes.Pfizer.Orders.back(); }

    // Expects the same discount in the price, on the receipt,
    // in the stored sale and in the programme's order.
    void ExpectAgreed(Currency Total, Currency Discount)
    {
        const QString Sale = QString::number(LastSale());
        ASSERT_EQ(Programmes.Pfizer.Orders.size(), 1);
        EXPECT_EQ(LastOrder().ID, LastSale());
        EXPECT_EQ(LastOrder().Items.size(), 2); // a line for each of the two lots
        Currency Told, Given;
        for (const auto& Item : LastOrder().Items) {
            Told += Currency(Item.Price) * Item.Packs;
            Given += Currency(Item.Discount) * Item.Packs;
        }
        EXPECT_EQ(std::tuple(Told, Given), std::tuple(Total, Discount));
        EXPECT_EQ(
            There("SELECT SUM(DISCOUNT_SUM) FROM FUND_SALE_ITEM WHERE SALE_ID = " + Sale).value<Currency>(),
            Discount);
        EXPECT_EQ(There(R"(SELECT SUM(I.UNIT_SALE_PRICE * I.GIVEN_QUANTITY / M.FACTOR)
                           FROM SALE_ITEM I
                           INNER JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
                           WHERE I.SALE_ID = )" +
                        Sale)
                      .value<Currency>(),
                  Total);
        EXPECT_EQ(Desk.Receipts().back().Total, Total);
        Programmes.Pfizer.Look([](TCardProgrammeServer& Its) { Its.Orders.clear(); });
        Change("UPDATE SALE SET IS_TICKET_PRINTED = 'F' WHERE ID = :ID", {{"ID", LastSale()}});
    }

    template <typename TEditor>
    void SellIn(TEditor&& Editor, const std::function<void()>& Work)
    {
        const int Before = LastSale();
        Answers.Do([&](TForm&) {
            Work();
            RunAction(Editor, Editor.template findChild<TAction*>("acOK") ? "acOK" : "acFinish");
        });
        EXPECT_TRUE(Editor.Execute()) << Answers.Last();
        EXPECT_GT(LastSale(), Before);
    }

    // Makes another sale of the same goods possible.
    void RestoreLots()
    {
        LeaveInLots(60, "L.ID = :LOT", {{"LOT", FirstLot}});
        LeaveInLots(200, "L.ID = :LOT", {{"LOT", SecondLot}});
    }

    TTestProgrammes Programmes;
};

TEST_F(CardsAtTheCounter, PriceReceiptAndOrderAgreeInEveryEditor)
{
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    // Sells five packs: three of the lot at 4.00, and two of the one at 5.00.
    const auto SellFive = [&](const QString& Quantity = "5") {
        EnterCard("555");
        Scan(AspirinCode);
        Scan(Quantity);
        Press(Qt::Key_Return);
    };
    SellIn(TSaleEditDlgForm(), [&] { SellFive(); });
    ExpectAgreed(Currency(14.5), Currency(7.5));

    RestoreLots();
    const int Buyer = There("SELECT ID FROM INVOICE WHERE BULSTAT = '999900187'").toInt();
    Change("UPDATE CUSTOMER SET DISCOUNT = 0 WHERE ID = :ID", {{"ID", Buyer}});
    Answers.Do([Buyer](TForm& Lookup) {
        ASSERT_TRUE(Lookup.findChild<TGrid*>()->DataSet()->Locate("ID", Buyer));
        Lookup.CloseWith(mrOk);
    });
    SellIn(TWholeSaleEditDlgForm(), [&] { SellFive(); });
    ExpectAgreed(Currency(14.5), Currency(7.5));

    RestoreLots();
    Change(
        R"(UPDATE OR INSERT INTO ARTICLE_NZOK (ID, NZOK_CODE, MAX_PRICE, IS_ACTIVE, PRESCRIPTION_TYPE_ID, PRESCRIPTION_PERIOD)
           VALUES (:ID, 'XV001', 8, 'T', 8, 30))",
        {{"ID", Aspirin}});
    SellIn(TVetSaleEditDlgForm(), [&] {
        Scan(There("SELECT EGN FROM PATIENT WHERE ID = 16").toString());
        GoTo("edDoctorUIN");
        Scan(Doctor);
        GoTo("edAmbSheetNo");
        Scan("701");
        Scan("1");
        Press(Qt::Key_F2);
        SellFive("100");
    });
    ExpectAgreed(Currency(14.5), Currency(7.5));

    RestoreLots();
    Change("UPDATE ARTICLE SET DRUG_TYPE_ID = 1 WHERE ID = :ID", {{"ID", Aspirin}});
    SellIn(TDrugSaleEditDlgForm(), [&] {
        EnterCard("555");
        Press(Qt::Key_Return);
        Press(Qt::Key_Return);
        for (const QString& Text :
             {QString("0077001"), QString("0100010007"), QString("4803149910"), AspirinCode, QString("100")})
            Scan(Text);
    });
    ExpectAgreed(Currency(14.5), Currency(7.5));

    // The fund's share is on the receipt as another way of paying.
    const TParams Medicine{{"ID", ArticleOf("CF110")}};
    Link(cpPfizer, ArticleOf("CF110"));
    Programmes.Pfizer.Look([](TCardProgrammeServer& Its) { Its.Cards["555"].Discount = "0.5"; });
    General.SetPRESCR_QNT_DISTRIBUTE_TYPE(1);
    General.SetPRESCR_DEF_PRICE_FROM_DELS(true);
    LeaveInLots(28, "L.ARTICLEID = :ID AND L.QUANTITY_LEFT > 0", Medicine);
    Change("UPDATE DELIVERY_ITEM SET SALE_PRICE = IIF(STICKER = 'LV', 4.3, 4.7) WHERE ARTICLEID = :ID",
           Medicine);
    TSaleNZOKEditDlgForm Fund;
    SellIn(Fund, [&] {
        FillHead(Fund, NewPatient);
        EnterCard("555");
        FillLine(Fund, "I10", "CF110", "56");
    });
    ExpectAgreed(Currency(8), Currency(1));
}

TEST_F(CardsAtTheCounter, TheProgrammeThatKnowsOfGoodsIsNamedWhenTheyComeBack)
{
    const QScopedValueRollback Listening(OnTakenBack, {NameCardProgrammes});
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    SellIn(TSaleEditDlgForm(), [&] {
        EnterCard("555");
        Scan(AspirinCode);
        Press(Qt::Key_Return);
        Scan(SyrupCode);
        Press(Qt::Key_Return);
    });
    PrepareStorno(Syrup, "-1", {});
    EXPECT_TRUE(OpenStornoOfSale(LastSale()));
    PrepareStorno(Aspirin, "-1", {"OK"});
    EXPECT_TRUE(OpenStornoOfSale(LastSale()));
    EXPECT_THAT(Answers.Seen().last(), Says("\"Pfizer\" води за продадени по карта 555"));
}

TEST_F(CardsAtTheCounter, ACardIsRefusedReplacedAndTakenOffAgain)
{
    General.SetSALE_DISCOUNT_METHOD(0);
    Link(cpMerz, Syrup);
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        const auto Price = [&] { return Editor.Sale().GetTotalPrice(); };
        for (const QString& Code : {AspirinCode, SyrupCode}) {
            Scan(Code);
            Scan("1");
            Press(Qt::Key_Return);
        }
        EXPECT_EQ(Price(), Currency(11.5));

        Answers.Do([](TForm&) { Scan("666"); });
        Told([&] { RunAction(Editor, "acPfizerCard"); });
        EXPECT_THAT(Answers.Seen().last(), Says("Картата не е активирана."));
        EXPECT_EQ(Price(), Currency(11.5));

        Answers.Do([](TForm&) { Scan("555"); });
        Answers.CloseWith(mrOk);
        RunAction(Editor, "acPfizerCard");
        EXPECT_THAT(Answers.Seen().last(), Says("в рамките на продажбата!"));
        EXPECT_EQ(std::tuple(Price(), Editor.Document().DiscountMethod()),
                  std::tuple(Currency(10), dmMathematical));
        EnterCard("555", "acMerzRedCard");
        EXPECT_EQ(Price(), Currency(8.5));

        // The notes of two cards don't cover each other.
        QList<QRect> Notes;
        for (const QWidget* Window : QApplication::topLevelWidgets())
            if (qobject_cast<const TPopupFrm*>(Window) && Window->isVisible())
                Notes += Window->geometry();
        QTest::qWait(300);
        ASSERT_EQ(Notes.size(), 2);
        EXPECT_FALSE(Notes[0].intersects(Notes[1]));

        Answers.Click("Yes");
        Answers.CloseWith(mrCancel);
        RunAction(Editor, "acPfizerCard");
        EXPECT_EQ(Price(), Currency(10));
        EXPECT_EQ(Editor.Document().PfizerCustomerCard(), "");
        Return(Editor);
        Confirm();
    }));
    EXPECT_TRUE(Programmes.Pfizer.Orders.empty());
    EXPECT_EQ(Programmes.Merz.Orders.size(), 1);
    EXPECT_EQ(Desk.Receipts().back().Total, Currency(10));
}

TEST_F(CardsAtTheCounter, MoreThanTheCardBuysAndPartsOfPacksStayOutOfTheSale)
{
    Programmes.Pfizer.Cards["555"].Left["P-1"] = 2;
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        EnterCard("555");
        Scan(AspirinCode);
        for (const auto& [Quantity, Refusal] :
             {std::pair("3", "пределното количество"), {"1/5", "в цели опаковки"}}) {
            EXPECT_THAT(Told([&] { Scan(Quantity); }), Says(Refusal));
            EXPECT_TRUE(Editor.Sale().Lines().isEmpty());
            GoTo("edQuantity");
        }
        Scan("2");
        Press(Qt::Key_Return);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(5));
        Editor.Document().ChangeDiscountMethod(dmCommercial); // the cashier can change it, too
        Confirm();
    }));
    EXPECT_EQ(std::tuple(LastOrder().Items[0].Packs, LastOrder().Items[0].Discount), std::tuple(2, 1.5));
}

TEST_F(CardsAtTheCounter, GoodsOfASupplierWithoutACompanyNumberAreAskedAbout)
{
    Change("UPDATE SUPPLIER SET BULSTAT = ''");
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        EnterCard("555");
        Scan(AspirinCode);
        Scan("1");
        Press(Qt::Key_Return);
        Answers.Click("No");
        Confirm();
        EXPECT_THAT(Answers.Seen().last(), Says("без Булстат"));
        EXPECT_EQ(NewSales(), 0);
        Answers.Click("Yes");
        Return(Editor);
        Confirm();
    }));
}

TEST_F(CardsAtTheCounter, ASilentServiceIsAskedOnceAndTheSaleWaitsForItOrGoesWithoutTheCard)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        EnterCard("555");
        Scan(AspirinCode);
        Scan("1");
        Press(Qt::Key_Return);
        Programmes.Pfizer.Fault = EFault::Lost;
        Link(cpPfizer, Syrup);
        EXPECT_THAT(Told([&] { Scan(SyrupCode); }), Says("без отстъпка по картата"));
        Scan("1");
        Press(Qt::Key_Return);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(10));
        EXPECT_THAT(Told([&] { Confirm(); }), Says("изтрийте картата от продажбата"));
        EXPECT_EQ(NewSales(), 0);
        Answers.Click("Yes");
        Answers.CloseWith(mrCancel);
        RunAction(Editor, "acPfizerCard");
        Return(Editor);
        Confirm();
    }));
    EXPECT_EQ(Desk.Receipts().back().Total, Currency(11.5));
}

// Once the receipt is printed, the programme may know of the sale, even if its answer can't be read. It is
// told again, and counts the sale once.
TEST_F(CardsAtTheCounter, WhatGotNoReadableAnswerIsToldAgain)
{
    struct TBreakdown : TSaleAddOn {
        bool AfterSave() override
        {
            Programme.Fault = Fault;
            return true;
        }
        TCardProgrammeServer& Programme;
        EFault Fault;
        TBreakdown(TCardProgrammeServer& Programme, EFault Fault) : Programme(Programme), Fault(Fault) {}
    };
    for (const EFault Fault : {EFault::Lost, EFault::Page}) {
        SaleAddOns.push_back(
            [&](TSaleHost&) { return std::make_unique<TBreakdown>(Programmes.Pfizer, Fault); });
        EXPECT_TRUE(Sell([&](TSaleEditDlgForm&) {
            EnterCard("555");
            Scan(AspirinCode);
            Scan("1");
            Press(Qt::Key_Return);
            Answers.Do([&](TForm& Question) {
                EXPECT_THAT(Answers.Seen().last(), Says("Не е сигурно дали програмата е научила"));
                Programmes.Pfizer.Fault = EFault::None;
                Question.CloseWith(mrYes);
            });
            Answers.CloseWith(mrNo); // the programme says that it has this sale already
            Confirm();
            EXPECT_THAT(Answers.Seen().last(), Says("вече е регистрирана"));
        }));
        EXPECT_EQ(LastOrder().ID, LastSale());
        SaleAddOns.pop_back();
    }
    EXPECT_EQ(Programmes.Pfizer.Orders.size(), 2);
}

TEST_F(CardsAtTheCounter, TheOrderGoesOnceThoughWhoComesBehindItRefuses)
{
    struct TReluctant : TSaleAddOn {
        bool AfterReceipt() override { return ++Tries > 1; }
        int Tries = 0;
    };
    SaleAddOns.push_back([](TSaleHost&) { return std::make_unique<TReluctant>(); });
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        EnterCard("555");
        Scan(AspirinCode);
        Scan("1");
        Press(Qt::Key_Return);
        Confirm();
        EXPECT_TRUE(Editor.isVisible());
        Editor.Document().SetModified(true); // as if the customer was changed; the goods are the same
        Confirm();
    }));
    EXPECT_EQ(std::tuple(NewSales(), Programmes.Pfizer.Orders.size()), std::tuple(1, 1));

    // Opening and confirming the stored sale tells the programme nothing.
    const qsizetype Asked = Programmes.Pfizer.Asked.size();
    TSaleEditDlgForm Stored;
    Stored.LoadSale(LastSale());
    QTimer::singleShot(300, &Stored, [&] { Stored.activateWindow(); }); // its note takes the focus offscreen
    Answers.Do([&](TForm&) {
        EXPECT_FALSE(Stored.IsEditable());
        Confirm();
    });
    Stored.Execute();
    EXPECT_EQ(Programmes.Pfizer.Asked.size(), Asked);
}

TEST_F(CardsAtTheCounter, WhatTheFundPaysIsAskedAboutOnceAndTheCardGivesTheRest)
{
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    const TParams Medicine{{"ID", ArticleOf("CF110")}}; // the fund pays 3.60
    Link(cpPfizer, ArticleOf("CF110"));
    General.SetPRESCR_QNT_DISTRIBUTE_TYPE(1);
    General.SetPRESCR_DEF_PRICE_FROM_DELS(true);
    Change("UPDATE DELIVERY_ITEM SET SALE_PRICE = 4.5 WHERE ARTICLEID = :ID", Medicine);
    TSaleNZOKEditDlgForm Fund;
    SellIn(Fund, [&] {
        FillHead(Fund, NewPatient);
        EnterCard("555");
        EnterTo(Fund, "edMKB");
        Scan("I10");
        Scan("CF110");
        Answers.Do([](TForm&) { Press(Qt::Key_Return, Qt::ControlModifier); }); // takes the proposed lots
        Answers.Click("Yes");
        Scan("56");
        EXPECT_THAT(Answers.Seen().last(), Says("до реимбурсната?"));
        Return(Fund);
        Scan("30");
    });
    ASSERT_EQ(Programmes.Pfizer.Orders.size(), 1);
    EXPECT_EQ(std::tuple(LastOrder().Items[0].Price, LastOrder().Items[0].Discount), std::tuple(3.6, 0.9));
}

TEST_F(CardsAtTheCounter, AStoredSaleIsNotWeighedAgainstWhatItTookFromTheCard)
{
    Programmes.Pfizer.Cards["555"].Left["P-1"] = 2;
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm&) {
        EnterCard("555");
        Scan(AspirinCode);
        Scan("2");
        Press(Qt::Key_Return);
        Confirm();
    }));
    ASSERT_EQ(Programmes.Pfizer.Orders.size(), 1);
    TSaleEditDlgForm Stored;
    Stored.LoadSale(LastSale());
    QTimer::singleShot(300, &Stored, [&] { Stored.activateWindow(); });
    Answers.Do([&](TForm&) {
        Stored.Document().SetModified(true); // as when an invoice is asked for later
        Confirm();
    });
    EXPECT_TRUE(Stored.Execute()) << Answers.Last();
    EXPECT_EQ(Programmes.Pfizer.Orders.size(), 1);
}

// The code of a pack means the same in every window where it is scanned.
class CodesEverywhere : public CardsAtTheCounter {
protected:
    static inline const QString EANCard = "2900000000124", ShortCard = "7700000012";

    void GiveCard(const QString& Card)
    {
        Change("UPDATE CUSTOMER SET BARCODE = NULL WHERE BARCODE = :CARD", {{"CARD", Card}});
        Change("UPDATE CUSTOMER SET BARCODE = :CARD WHERE ID = :ID", {{"CARD", Card}, {"ID", Patient}});
    }
    static void ScanInto(TForm& Window, const char* Field, const QString& Code)
    {
        Find<QWidget>(Window, Field)->setFocus();
        ScanAt(Window, Code);
    }
    int InSale(const QString& Code)
    {
        int ID = -1;
        Sell([&](TSaleEditDlgForm& Editor) {
            ScanInto(Editor, "edArticle", Code);
            ID = Editor.Document().Customer.ID();
        });
        return ID;
    }
    int OnBlank(const QString& Code)
    {
        int ID = -1;
        Serve([&](TSaleNZOKEditDlgForm& Editor) {
            ScanInto(Editor, "edPatientEGN", Code);
            ID = Editor.Document().Customer.ID();
        });
        return ID;
    }
    QString InPayments(const QString& Code)
    {
        QString Name;
        Answers.Do([&](TForm& Params) {
            ScanInto(Params, "edCustomer", Code);
            Name = Find<QLabel>(Params, "lblCustomer")->toolTip();
        });
        EXPECT_THROW(delete NewSalePaymentForm(), EAbort);
        return Name;
    }
    QString OfNewCustomer(const QString& Code)
    {
        QString Taken;
        Answers.Do([&](TForm& Card) {
            ScanInto(Card, "edBarcode", Code);
            Taken = Find<QLineEdit>(Card, "edBarcode")->text();
        });
        TCustomer().AddWithDialog();
        return Taken;
    }

    const TMisplacedScans Scans;
    const QScopedValueRollback<decltype(ReadScannedCodes)> Codes{ReadScannedCodes, CaptureGS1ScannerKeys};
    const int Patient = There("SELECT ID FROM PATIENT WHERE EGN = '" + NewPatient + "'").toInt();
    const QString Name = There(QString("SELECT NAME FROM CUSTOMER WHERE ID = %1").arg(Patient)).toString();
};

TEST_F(CodesEverywhere, GoodsAreOneMorePackWhereTheyAreSold)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        for (int Pack = 0; Pack < 2; ++Pack)
            ScanAt(Editor, AspirinCode);
        Press(Qt::Key_Return);
        EXPECT_EQ(Editor.Sale().Items[0].Quantity(), 2 * 20);
    });
}

TEST_F(CodesEverywhere, ACardAndAPersonalNumberAreTheirHolder)
{
    EXPECT_EQ(OnBlank(NewPatient), Patient);
    for (const QString& Card : {EANCard, ShortCard}) {
        GiveCard(Card);
        EXPECT_EQ(InSale(Card), Patient) << qPrintable(Card);
    }
    EXPECT_EQ(InPayments(ShortCard), Name);
    EXPECT_EQ(OfNewCustomer(ShortCard), ShortCard);
}

TEST_F(CodesEverywhere, ACardIsNeitherANumberNorGoods)
{
    for (const QString& Card : {EANCard, ShortCard}) {
        GiveCard(Card);
        EXPECT_EQ(OnBlank(Card), Patient) << qPrintable(Card);
    }
    GiveCard(EANCard);
    EXPECT_EQ(InPayments(EANCard), Name);
    EXPECT_EQ(OfNewCustomer("2900000000131"), "2900000000131");
}
