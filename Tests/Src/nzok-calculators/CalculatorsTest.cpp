#include "Src/core/users/UserRights.h"
#include "Src/e-prescriptions/fund/LumethToolsExchange.h"
#include "Tests/Peers/gateway/ToolServer.h"
#include "Tests/Src/nzok-calculators/AtTheCalculator.h"

TEST_F(Calculators, ALineSharesItsPriceBetweenFundAndPatient)
{
    const int Odd = NewMedicine("12.50", "8.01", 30);
    const struct {
        int ArticleID, Method, Units;
        const char* Price;
        double Discount;
        const char *Fund, *Patient, *NoDiscount;
    } Cases[] = {
        {Tablets, 1, 30, "12.50", 10, "8", "4.05", "4.50"},
        {Tablets, 0, 30, "12.50", -10, "8", "4.09", "4.50"},
        {Tablets, 1, 30, "12.50", 150, "8", "0", "4.50"},
        {Tablets, 1, 30, "7", 0, "7", "0", "0"}, // the fund pays no more than the price
        {Odd, 1, 15, "12.50", 0, "4.01", "2.24", "2.24"},
    };
    for (const auto& Case : Cases) {
        TFundCalculation Calc;
        Calc.DiscountMethod = TDiscountMethod(Case.Method);
        TCalculatorLine& Line = Calc.AddLine();
        Line.SetArticle(Case.ArticleID);
        Line.UnitSalePrice = Leva(Case.Price);
        Line.SetQuantity(Case.Units);
        Line.SetDiscount(Case.Discount);
        EXPECT_EQ(Line.Shares(), (TFundShares{Leva(Case.Fund), Leva(Case.Patient), Leva(Case.NoDiscount)}))
            << Case.Patient;
    }

    TFundCalculation Calc;
    TCalculatorLine& Line = Calc.AddLine();
    Line.SetArticle(Tablets);
    Line.SetDefaultUnitSalePrice();
    Line.SetQuantity(45);
    Line.SetTotalPrice(15);
    EXPECT_EQ(Line.TotalPrice(), Currency(15));
    Line.SetTotalPrice(1);
    EXPECT_EQ(Line.TotalPrice(), Currency(12)) << "the fund's share is the least";
    Line.SetQuantity(15);
    EXPECT_REFUSAL(Line.SetTotalPrice(5), "Обща стойност се задава за поне една цяла");
}

TEST_F(Calculators, ThePriceComesFromTheLotThatThePharmacyHasChosen)
{
    General.SetPRESCR_QNT_DISTRIBUTE_TYPE(1);
    General.SetPRESCR_DEF_PRICE_FROM_DELS(true);
    const int Many = NewMedicine("20", "1"), SoldOut = NewMedicine("20", "1"), Never = NewMedicine("20", "1");
    NewLot(Many, {.Units = 1, .SalePrice = 11});
    NewLot(Many, {.Units = 1, .SalePrice = 12});
    NewLot(Many, {.Units = 0, .SalePrice = 13});
    NewLot(Many, {.Units = 1, .DeliveryType = 1, .SalePrice = 14});
    NewLot(SoldOut, {.Units = 0, .SalePrice = 15});
    const struct {
        int ArticleID, Source;
        bool OrLastDelivery;
        int Price;
        const char* Warning;
    } Cases[] = {
        {Many, 0, false, 20, ""},
        {Many, 1, false, 13, "от последната партида!"},
        {Many, 2, false, 12, ""},
        {Many, 3, false, 11, ""},
        {SoldOut, 2, false, 20, "от последната партида или"},
        {SoldOut, 3, true, 15, "от първата партида или"},
        {Never, 1, false, 20, "Няма доставки"},
    };
    for (const auto& Case : Cases) {
        General.SetPrescriptionCalcUnitSalePriceSource(Case.Source);
        General.SetPrescCalcUseLastDelItemSalePrice(Case.OrLastDelivery);
        TFundCalculation Calc;
        TCalculatorLine& Line = Calc.AddLine();
        Line.SetArticle(Case.ArticleID);
        Line.SetDefaultUnitSalePrice();
        EXPECT_EQ(Line.UnitSalePrice, Currency(Case.Price));
        EXPECT_TRUE(*Case.Warning ? Line.WarningMessage.contains(Case.Warning)
                                  : Line.WarningMessage.isEmpty())
            << Case.Price << qPrintable(Line.WarningMessage);
    }
}

TEST_F(Calculators, ALaterPrescriptionLowersTheDiscountOfAll)
{
    General.SetLimitSalePriceToSupplierPriceInSaleNZOK(true);
    const int Dear = NewMedicine("10", "0");
    NewLot(Dear, {.Units = 1, .SupplierPrice = 9});
    TFundCalculation Calc;
    Calc.Discount = 20;
    for (const int ID :
         {StockedMedicine("10", "0"), StockedMedicine("10", "0"), StockedMedicine("10", "0"), Dear}) {
        TCalculatorLine& Line = Calc.AddLine();
        Line.SetArticle(ID);
        Line.SetDefaultUnitSalePrice();
    }
    EXPECT_EQ(Calc.GetTotalAfterDiscounts(), Currency(36));
    EXPECT_EQ(Calc.Discount, 10);
}

TEST_F(Calculators, TheTotalIsThatOfTheLinesEvenWhereStockIsShort)
{
    const int Scarce = NewMedicine("10", "4");
    NewLot(Scarce, {.Units = 1});
    TFundCalculation Calc;
    Calc.Discount = 10;
    TCalculatorLine& Line = Calc.AddLine();
    Line.SetArticle(Scarce);
    Line.SetDefaultUnitSalePrice();
    Line.SetQuantity(3 * Line.AtomicFactor());
    EXPECT_EQ(Calc.GetTotalAfterDiscounts(), Leva("16.20"));
    EXPECT_EQ(Calc.Receipt().Total, Leva("16.20"));
}

TEST_F(Calculators, GoodsOfTheOtherStoreMoveWithTheSaleAndNotWithItsTotal)
{
    General.SetUseGeneralStoreForNZOK(true);
    const int ForFreeSale = NewLot(Tablets, {.Units = 60, .DeliveryType = 1});
    const int Moves = RowsOf("STOCK_MOVE");
    EXPECT_TRUE(Calculate<TPrescriptionPriceCalcDlgForm>([&](TForm& Window) {
        Enter({"зт001", "3"});
        Press(Qt::Key_F4);
        Enter({"10"});
        EXPECT_TRUE(ShowsTotal(Window, "12.15"));
        Find<QWidget>(Window, "edDiscount")->setFocus(Qt::TabFocusReason);
        Enter({"20"});
        EXPECT_TRUE(ShowsTotal(Window, "9.72"));
        EXPECT_EQ(RowsOf("STOCK_MOVE"), Moves);
        EXPECT_EQ(Left(ForFreeSale), 60);
        Enter({QString::number(StockedMedicine("2", "1"))});
        Press(Qt::Key_F8); // removes a medicine that was only looked up
        Enter({"ZS001"});
        Press(Qt::Key_F3); // the patient's sum doesn't include this line yet
        EXPECT_TRUE(Window.isVisible());
        EXPECT_TRUE(ShowsTotal(Window, "12.12"));
        Press(Qt::Key_F3);
    }));
    EXPECT_THAT((QList{Left(TabletsLot), Left(ForFreeSale)}), ElementsAre(0, 30));
    const auto Stored = LastPrescription();
    EXPECT_TRUE(Stored->IsTicketPrinted());
    EXPECT_EQ(std::pair(Stored->Customer.ID(), Stored->Doctor.ID()), std::pair(0, 0));
    EXPECT_EQ(Stored->PatientTotal(), Leva("12.12"));
    EXPECT_EQ(Stored->ReimbursationTotal(), Currency(27));
    ASSERT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Desk.Receipts()[0].Total, Leva("39.12"));
}

TEST_F(Calculators, SellNeitherControlledDrugsNorWhatTheFundDoesNotKnowNorAnythingForNothing)
{
    General.SetUseGeneralStoreForNZOK(true);
    const int Plain = NewMedicine("5", "0"), Opiate = NewMedicine("5", "3"),
              Unpriced = StockedMedicine("0", "0"), Dropped = StockedMedicine("5", "3");
    SetFundData(Dropped, "IS_ACTIVE = 'F'");
    Change("DELETE FROM ARTICLE_NZOK WHERE ID = :ID", {{"ID", Plain}});
    Change("UPDATE ARTICLE SET DRUG_TYPE_ID = 1 WHERE ID = :ID", {{"ID", Opiate}});
    Calculate<TPrescriptionCalcForm>([&](TForm& Window) {
        EXPECT_THAT(Told([&] { Enter({QString::number(Plain)}); }), HasSubstr("няма код на НЗОК"));
        EXPECT_THAT(Told([&] { Enter({QString::number(Opiate)}); }), HasSubstr("специална рецепта"));
        EXPECT_THAT(Told([&] { Enter({QString::number(Dropped)}); }), HasSubstr("не е в списъка на НЗОК"));
        Enter({QString::number(Unpriced), "1"});
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), HasSubstr("няма цена"));
        Told([&] { Window.close(); }, {mrYes});
    });
    EXPECT_EQ(NewSales(), 0);
}

TEST_F(Calculators, ScansFollowOneAnotherWithoutAQuantity)
{
    for (const auto& [ID, Barcode] : {std::pair(Tablets, "3800000000301"), {Syrup, "3800000000302"}}) {
        TArticle Medicine;
        Medicine.Load(ID);
        Medicine.SetBARCODE1(Barcode);
        Medicine.Save(false);
    }
    const auto Text = [](QWidget& Part, const char* Field) { return Find<QLineEdit>(Part, Field)->text(); };
    Calculate<TPrescriptionCalcForm>([&](TForm& Window) {
        Enter({"3800000000301", "3800000000302"});
        EXPECT_EQ(Text(*Find<QWidget>(Window, "Line1"), "edPrescribedQnt"), "30");
        EXPECT_EQ(Text(*Find<QWidget>(Window, "Line2"), "edNZOKCode"), "ZS001");
        Enter({"3800000000301"});
        EXPECT_TRUE(Find<QWidget>(Window, "Line1")->isAncestorOf(Window.focusWidget()));
        EXPECT_EQ(Text(*Find<QWidget>(Window, "Line1"), "edPrescribedQnt"), "60") << "a second pack";
        Told([&] { Window.close(); });
    });
    Calculate<TPrescriptionPriceCalcDlgForm>([&](TForm& Window) {
        Enter({"3800000000301", "3800000000302", "3800000000301"});
        EXPECT_EQ(GridRows(Window).RowCount(), 2);
        EXPECT_EQ(Text(Window, "edArticleQuantity"), "2") << "a second pack";
        Press(Qt::Key_Return);
        Enter({"3800000000301"});
        EXPECT_EQ(Text(Window, "edArticleQuantity"), "3");
        Told([&] { Window.close(); }, {mrYes, mrOk});
    });
}

TEST_F(Calculators, BadEntriesAreRefusedAndTheListStays)
{
    SetFundData(Tablets, "IS_DIVISIBLE = 'F'");
    EXPECT_FALSE(Calculate<TPrescriptionPriceCalcDlgForm>([&](TForm& Window) {
        EXPECT_THAT(Told([] { Enter({"QQ999"}); }), HasSubstr("Няма стока"));
        Enter({"ZT001"});
        EXPECT_THAT(Told([] { Enter({"3800000000011"}); }), HasSubstr("не е количество"));
        EXPECT_THAT(Told([] { Enter({"0/20"}); }, {mrOk, mrOk}), HasSubstr("не може да бъде 0"));
        EXPECT_THAT(Told([] { Enter({"1/15"}); }), HasSubstr("не е делим"));
        EXPECT_TRUE(ShowsTotal(Window, "4.50"));
        TDataSet& Lines = *Find<TGrid>(Window, "dgrdPrescriptionsItems")->DataSet();
        Lines.Edit();
        EXPECT_REFUSAL(Lines.Field("DISCOUNT").Set(1000), "Въведете процент до")
            << "nothing is sold for nothing";
        Lines.Cancel();
        for (int More = 0; More < 3; ++More)
            Enter({QString::number(StockedMedicine("2", "1")), "1"});
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), HasSubstr("по-голям от 3"));
        Press(Qt::Key_F8);
        EXPECT_EQ(RowsOf("N18_VOID_SALE_ITEM"), 1);
        EXPECT_THAT(Told([] { Press(Qt::Key_Escape); }, {mrYes, mrOk}), HasSubstr("Продажбата е анулирана!"));
    }));
    EXPECT_EQ(NewSales(), 0);
    EXPECT_EQ(RowsOf("N18_VOID_SALE_ITEM"), 4);
}

TEST_F(Calculators, ATypedTotalIsHeldToTheFundsBoundsAndStaysAfterEscape)
{
    Calculate<TPrescriptionPriceCalcDlgForm>([&](TForm& Window) {
        Enter({"ZT001", "2"});
        Press(Qt::Key_F4);
        Enter({"10"});
        Press(Qt::Key_F4);
        TDataSet& Lines = *Find<TGrid>(Window, "dgrdPrescriptionsItems")->DataSet();
        const auto TypeTotal = [&](int Total) {
            return [&, Total] { Lines.Field("TOTAL_PRICE").Set(Total); };
        };
        Lines.Edit();
        EXPECT_THAT(Told(TypeTotal(50), {mrYes}), HasSubstr("по-висока от максималната"));
        EXPECT_TRUE(ShowsTotal(Window, "8.10"));
        TypeTotal(20)();
        Lines.Cancel();
        EXPECT_EQ(Lines.Field("PATIENT_PRICE").AsCurrency(), Leva("3.60"));
        EXPECT_TRUE(ShowsTotal(Window, "3.60"));
        Told([&] { Window.close(); }, {mrYes, mrOk});
    });
}

TEST_F(Calculators, WhoMayNotDiscountSellsAtTheProgramsPrices)
{
    Change("DELETE FROM LICENCE WHERE OBJECT_ID IN (2336, 2337)");
    LoadRightsCache(GetCurrentUserID());
    Calculate<TPrescriptionCalcForm>([&](TForm& Window) {
        Enter({"ZT001"});
        for (const char* Money : {"edPosTO", "edUnitPrice"})
            EXPECT_TRUE(Find<QLineEdit>(*Find<QWidget>(Window, "Line1"), Money)->isReadOnly()) << Money;
        Told([&] { Window.close(); });
    });
    Calculate<TPrescriptionPriceCalcDlgForm>([&](TForm& Window) {
        Enter({"ZT001", "2"});
        EXPECT_TRUE(Find<QLineEdit>(Window, "edDiscount")->isReadOnly());
        QStringList Editable;
        for (const TGridColumn& Column : Find<TGrid>(Window, "dgrdPrescriptionsItems")->Columns())
            if (Column.IsEditable)
                Editable += Column.Field;
        EXPECT_EQ(Editable, QStringList("QUANTITY_VISUAL"));
        Told([&] { Window.close(); }, {mrYes, mrOk});
    });
}

TEST_F(Calculators, AfterAFailedReceiptTheSameSaleIsPrintedOrGivenUp)
{
    for (const bool TriesAgain : {false, true}) {
        const int Before = NewSales();
        EXPECT_EQ(TriesAgain, Calculate<TPrescriptionCalcForm>([&](TForm& Window) {
                      Enter({"ZT001", "30"});
                      Desk.PullOutWhen([](const TTill& Till) { return Till.IsFiscal() && Till.Items() > 0; });
                      Told([] { Press(Qt::Key_F3); });
                      Desk.PlugIn();
                      EXPECT_EQ(Left(TabletsLot), 30);
                      EXPECT_FALSE(Find<QWidget>(Window, "edPrescribedQnt")->isEnabled());
                      if (TriesAgain)
                          Press(Qt::Key_F3);
                      else
                          EXPECT_THAT(Told([] { Press(Qt::Key_Escape); }), HasSubstr("анулирана"));
                  }));
        EXPECT_EQ(NewSales(), Before + 1);
        EXPECT_EQ(Left(TabletsLot), TriesAgain ? 30 : 60);
        EXPECT_EQ(Desk.Receipts().size(), TriesAgain);
    }
    EXPECT_TRUE(LastPrescription()->IsTicketPrinted());
}

TEST_F(Calculators, WhatIsScannedSinceF3IsNamedWhenTheReceiptFails)
{
    Desk.Device->IsPaperOut = true;
    Calculate<TPrescriptionCalcForm>([&](TForm& Window) {
        Enter({"ZT001", "30"});
        Answers.Do([](TForm& Message) {
            ScanAt(Message, "3800000000011");
            Message.CloseWith(mrOk);
        });
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), HasSubstr("3800000000011"));
        EXPECT_THAT(Told([&] { ScanAt(Window, "3809990000017"); }), HasSubstr("не може да се променя"));
    });
}

TEST_F(Calculators, ShortStockIsChargedAsItIsGiven)
{
    EXPECT_TRUE(Calculate<TPrescriptionCalcForm>([&](TForm& Window) {
        Enter({"", "ZT001", "90"}); // leaves the first line empty
        EXPECT_EQ(Sum(Window, "edPatientTotal"), Leva("13.50"));
        const auto Confirm = [] { Press(Qt::Key_Return, Qt::ControlModifier); };
        EXPECT_THAT(Told(Confirm, {mrYes}), HasSubstr("Предписано кол.: 90 Отпуснато кол.: 60"));
        EXPECT_EQ(NewSales(), 0);
        Told(Confirm, {mrNo});
    }));
    const auto Stored = LastPrescription();
    EXPECT_EQ(Stored->GetItem(0).PrescribedQuantity(), 90);
    EXPECT_EQ(Stored->PatientTotal(), Currency(9));
    ASSERT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Desk.Receipts()[0].Total, Currency(25));
}

TEST_F(Calculators, TheNextPrescriptionGetsANumberOfItsOwn)
{
    EXPECT_TRUE(Calculate<TPrescriptionCalcForm>([&](TForm& Window) {
        Enter({"ZT001", "30"});
        EXPECT_THAT(Told([] { Enter({"ZT001"}); }), HasSubstr("на друг ред"));
        Enter({"ZS001"});
        Press(Qt::Key_F6);
        EXPECT_THAT(Told([] { Enter({"7"}); }, {mrNo}), HasSubstr("по-висока от максималната"));
        QWidget& Second = *Find<QWidget>(Window, "Line2");
        EXPECT_TRUE(Find<QLabel>(Second, "lblWarning")->text().contains("Превишена максимална цена"));
        Find<QWidget>(Second, "edPrescribedQnt")->setFocus(Qt::TabFocusReason);
        Enter({"2"}); // the warning isn't repeated
        EXPECT_EQ(Sum(Window, "edPatientTotal"), Leva("12.50"));
        Find<QWidget>(Second, "edNZOKCode")->setFocus();
        EXPECT_THAT(Told([] { Press(Qt::Key_F8); }), HasSubstr("Позицията е анулирана!"));

        Told([&] { Find<TAction>(Window, "acClearTotal")->Execute(); });
        EXPECT_EQ(Sum(Window, "edPrescriptionsPatientTotal"), Leva("4.50"));
        EXPECT_EQ(Sum(Window, "edPatientTotal"), Currency());
        Enter({"ZS001", "1"});
        Press(Qt::Key_F3);
    }));
    const QString Voided = There("SELECT UNP FROM N18_VOID_SALE").toString();
    EXPECT_EQ(RowsOf("N18_VOID_SALE_ITEM"), 2);
    EXPECT_GT(LastPrescription()->N18Document.N18UNP(), Voided);
}

TEST_F(Calculators, OutsideTheOrdinanceOnlyTheSettingStoresAPrescription)
{
    N18Mode = false;
    AppOptions->SetUseN18FDCommForNonSupto(true);
    AppOptions->SetIsCashRegisterConnected(true);
    for (const char* Table : {"PATIENT", "CUSTOMER", "DOCTOR"})
        Change(QString("DELETE FROM %1 WHERE ID = 0").arg(Table));
    for (const bool Stores : {false, true}) {
        AppOptions->SetUseUncommittedPrescriptions(Stores);
        EXPECT_TRUE(Calculate<TPrescriptionCalcForm>([&](TForm&) {
            Enter({"ZS001", "2"});
            Stores ? Press(Qt::Key_Return, Qt::ControlModifier) : Press(Qt::Key_F3);
        }));
        EXPECT_EQ(NewSales(), Stores);
        EXPECT_EQ(Desk.Receipts().size(), 1) << "of the first alone";
    }
    EXPECT_TRUE(LastPrescription()->Customer.IsPatient());
}

TEST_F(Calculators, WhatIsShortIsOfferedFromLinkedArticles)
{
    const int Twin = NewMedicine("12.50", "8", 30), TwinLot = NewLot(Twin, {.Units = 300});
    SetFundData(Twin, "NZOK_CODE = 'ZT002'");
    for (const char* Code : {"ZT001", "ZT002"})
        Change("INSERT INTO NHIF_MAPPING VALUES (:CODE, 'ЕДИН')", {{"CODE", Code}});
    const auto Confirm = [] { Press(Qt::Key_Return, Qt::ControlModifier); };

    EXPECT_TRUE(Calculate<TPrescriptionPriceCalcDlgForm>([&](TForm&) {
        Enter({"ZT001", "3"});
        Answers.CloseWith(mrYes);
        Answers.Click("acConfirm"); // confirms the proposed lots
        EXPECT_THAT(Told(Confirm, {}), HasSubstr("свързани стоки с наличност"));
    }));
    EXPECT_EQ(std::pair(LastPrescription()->GetItem(0).GivenQuantity(), Left(TwinLot)), std::pair(90, 270));

    N18Mode = false; // then the form with three lines offers this, too
    AppOptions->SetUseUncommittedPrescriptions(true);
    EXPECT_TRUE(Calculate<TPrescriptionCalcForm>([&](TForm&) {
        Enter({"ZT001", "60"});
        Answers.CloseWith(mrOk);
        Answers.CloseWith(mrYes);
        Answers.Click("acConfirm");
        EXPECT_THAT(Told(Confirm, {}), HasSubstr("Няма налично количество"));
        Confirm();
    }));
    EXPECT_EQ(std::pair(LastPrescription()->GetItem(0).GivenQuantity(), Left(TwinLot)), std::pair(60, 210));
}

TEST_F(Calculators, ADiscountThatTheMarginLowersIsToldAndTheReceiptIsThatOfTheStoredSale)
{
    General.SetLimitSalePriceToSupplierPriceInSaleNZOK(true);
    AppOptions->SetN18FDUseCashRegNZOKPaymentTicket(true);
    AppOptions->SetShowPrescriptionNoOnConfirm(true);
    const int Dear = NewMedicine("20", "10.01", 30); // half a pack is 5.005, of which the fund pays 5.00
    NewLot(Dear, {.Units = 30, .SupplierPrice = 18});
    std::string Said;
    EXPECT_TRUE(Calculate<TPrescriptionPriceCalcDlgForm>([&](TForm&) {
        Enter({QString::number(Dear), "0/15"});
        Press(Qt::Key_F4);
        Enter({"50"});
        Said = Told([] { Press(Qt::Key_F3); }, {mrOk, mrOk});
    }));
    const auto Stored = LastPrescription();
    EXPECT_THAT(Said, HasSubstr("Отстъпката е намалена"));
    EXPECT_THAT(Said, HasSubstr(std::to_string(Stored->PrescriptionNo()) + "\nНомер"));
    EXPECT_EQ(std::pair(Stored->PatientTotal(), Stored->ReimbursationTotal()),
              std::pair(Currency(4), Currency(5)));
    ASSERT_EQ(Desk.Receipts().size(), 1);
    EXPECT_THAT(Desk.Receipts()[0].Paid.values(), testing::UnorderedElementsAre(Currency(4), Currency(5)));
}

TEST_F(Calculators, PaidLaterOnlyTheFundsShareIsRegistered)
{
    EXPECT_TRUE(Calculate<TPrescriptionCalcForm>([&](TForm& Window) {
        Enter({"ZS001", "2"});
        auto* Payment = Find<TDVObjectComboBox>(Window, "cbxPaymentType");
        Payment->SetKeyValue(int(ptDeferred));
        emit Payment->activated(Payment->currentIndex());
        Payment->setFocus();
        Press(Qt::Key_F8); // deletes nothing, since no line has the focus
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(LastPrescription()->PaymentType(), ptDeferred);
    ASSERT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Desk.Receipts()[0].Total, Currency(6));
}

TEST_F(Calculators, ALineWarnsOfAnInactiveCodeAndCanTakeTheLotsCost)
{
    General.SetPRESCR_QNT_DISTRIBUTE_TYPE(1);
    General.SetPRESCR_DEF_PRICE_FROM_DELS(true);
    General.SetAllowNZOKPosDiscountForSUPriceVat(true);
    Change("INSERT INTO NZOK_INACTIVE_AFTER_DATE VALUES ('ZT001')");
    Change("UPDATE DELIVERY_ITEM SET SUPPLIER_UNIT_PRICE = 7.5, VAT = 20 WHERE ID = :ID",
           {{"ID", TabletsLot}});
    for (const int Days : {1, 0}) {
        General.SetNZOKInactiveAfterPrescriptionDate(N18Date().addDays(Days));
        Calculate<TPrescriptionCalcForm>([&](TForm& Window) {
            const std::string Said = Told([] { Enter({"ZT001"}); }, Days ? QList<int>() : QList<int>{mrOk});
            EXPECT_EQ(Said.find("ZT001 е неактивна") != Said.npos, Days == 0);
            EXPECT_EQ(Sum(Window, "edPatientTotal"), Currency(2));
            Press(Qt::Key_F4, Qt::ControlModifier);
            EXPECT_EQ(Sum(Window, "edPatientTotal"), Currency(1));
            Told([] { Press(Qt::Key_Escape); });
        });
    }
}

TEST_F(Calculators, AMedicineThatTheChainHasLockedIsNotSold)
{
    Calculate<TPrescriptionCalcForm>([&](TForm&) {
        Enter({"ZS001", "1"});
        General.WorkingMode.SetUseVirelan(true);
        Change("INSERT INTO ARTICLE_CENTRAL_LOCK VALUES (:ID, 'T')", {{"ID", Syrup}});
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), HasSubstr("централно"));
        Told([] { Press(Qt::Key_Escape); });
    });
    EXPECT_EQ(NewSales(), 0);
}

TEST_F(Calculators, TheDiagnosesAreAskedForTheTypedPatientAndNeverForNobody)
{
    General.SetNhifServicesActive(true);
    const TSimulatedToolServer Server;
    const QScopedValueRollback Port(LumethToolsPort, Server.Port());
    Calculate<TPrescriptionPriceCalcDlgForm>([&](TForm& Window) {
        const auto CheckOf = [&](const QString& EGN) {
            Answers.Do([EGN](TForm& Prompt) {
                Find<QLineEdit>(Prompt, "edEGN")->setText(EGN);
                Find<TAction>(Prompt, "acOk")->Execute();
            });
            Find<TAction>(Window, "acCheckDiagnoses")->Execute();
        };
        CheckOf("0000000000");
        CheckOf("7501020018"); // comes too late to stop the first check
        bool IsShown = false;
        Answers.Do([&](TForm& Diagnoses) { IsShown = Diagnoses.findChild<TGrid*>("dgrMkbsData"); });
        EXPECT_TRUE(QTest::qWaitFor([&] { return IsShown; }));
        EXPECT_TRUE(Server.LastCommand.contains("7501020018"));
        Told([&] { Window.close(); });
    });
}
