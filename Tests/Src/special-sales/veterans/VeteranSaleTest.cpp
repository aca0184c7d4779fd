#include "Platform/files/Files.h"
#include "Src/sale/list/MultipleSalesByCustomerForm.h"
#include "Src/sale/list/SaleLaunchers.h"
#include "Src/special-sales/veterans/VeteranLaunchers.h"
#include "Src/special-sales/veterans/VeteranValidation.h"
#include "Src/special-sales/veterans/VetSaleEditDlgForm.h"
#include "Tests/Src/sale/counter/Counter.h"
#include "Tests/Support/Keys.h"

#include <QAbstractButton>
#include <QScopedValueRollback>

namespace {

// The aspirin is on the list for veterans, and the syrup on that for war invalids. Drops at 3.33 are on the
// list for people who suffered in a war. The fund pays 80 %, 90 % and 50 % of them.
class VeteranSale : public TCounterTest {
protected:
    static constexpr int Veteran = 16, Invalid = 3, LightInvalid = 19;
    static inline const QString DropsCode = "3800000000035", DoctorUIN = "0100010001";

    VeteranSale()
    {
        ConnectVeteranSales();
        Change("DELETE FROM VETERAN_SALE"); // so that the numbers begin with 1
        Drops = AddArticle("КАПКИ ЗА ПРОБА", DropsCode, 1);
        DropsLot = AddLot(Drops, "K1", 9, Currency(3.33));
        List(Aspirin, "XV001", 5);
        List(Syrup, "XI001", 8);
        List(Drops, "XK001", 4);
        Change("UPDATE VETERAN_GROUP SET DEFAULT_DISCOUNT = 50 WHERE NHIF_CATEGORY = 3");
        Change(R"(UPDATE CUSTOMER_ADD
                  SET VETERAN_DISCOUNT = IIF(ID = 16, 80, 90), DISAB_PERCENT = DECODE(ID, 3, 50, 19, 49.99)
                  WHERE IS_VETERAN = 'T')");
        Change("UPDATE CUSTOMER SET DISCOUNT = 0, BARCODE = NULL WHERE ID IN (3, 16, 19)");
    }
    ~VeteranSale() override { SalesListHooks = {}; }

    static void List(int ArticleID, const QString& Code, Currency MaxPrice)
    {
        Change(
            R"(UPDATE OR INSERT INTO ARTICLE_NZOK (ID, NZOK_CODE, MAX_PRICE, IS_ACTIVE, PRESCRIPTION_TYPE_ID, PRESCRIPTION_PERIOD)
               VALUES (:ID, :CODE, :PRICE, 'T', 8, 30))",
            {{"ID", ArticleID}, {"CODE", Code}, {"PRICE", MaxPrice}});
    }

    bool Serve(const std::function<void(TVetSaleEditDlgForm& Editor)>& Work, int SaleID = -1)
    {
        EXPECT_TRUE(CheckN18DeviceBeforeSale());
        TVetSaleEditDlgForm Editor;
        if (SaleID > 0)
            Editor.LoadSale(SaleID);
        Answers.Do([&](TForm&) { Work(Editor); });
        return Editor.Execute();
    }

    // Fills the first page in the order of the paper prescription, and goes on to the goods.
    void EnterPrescription(int PatientID)
    {
        Scan(There(QString("SELECT EGN FROM PATIENT WHERE ID = %1").arg(PatientID)).toString());
        GoTo("edDoctorUIN");
        Scan(DoctorUIN);
        GoTo("edAmbSheetNo");
        Scan(QString::number(++SheetNo));
        Scan("1");
        Press(Qt::Key_F2);
    }

    int SellDrops()
    {
        EXPECT_TRUE(Serve([&](TForm&) {
            EnterPrescription(LightInvalid);
            Scan(DropsCode);
            Press(Qt::Key_Return, Qt::ControlModifier);
        }));
        return LastSale();
    }

    static QString Stored(const QString& Sql)
    {
        QStringList Texts;
        for (const QVariant& Value : GetQueryValue(Sql, {{"ID", LastSale()}}).toList())
            Texts << Value.toString();
        return Texts.join(' ');
    }

    int Drops, DropsLot, SheetNo = 700;
};

TEST_F(VeteranSale, AScannedPackIsNoCertificate)
{
    Serve([&](TVetSaleEditDlgForm& Editor) {
        EnterPrescription(LightInvalid);
        Press(Qt::Key_F2);
        GoTo("edVetCertificateNo");
        const QString Before = Editor.Sale().Customer.VetCertificateNo();
        Scan(DropsCode);
        EXPECT_EQ(Editor.Sale().Customer.VetCertificateNo(), Before);
        EXPECT_TRUE(Editor.Sale().FindItemByArticleID(Drops));
    });
}

TEST_F(VeteranSale, ADayWithoutAYearUntilWhichACertificateIsValidIsYetToCome)
{
    Change("UPDATE CUSTOMER_ADD SET VET_CERTIFICATE_DATE = CURRENT_DATE WHERE ID = 3");
    const QDate Until = QDate::currentDate().addDays(200);
    Serve([&](TVetSaleEditDlgForm& Editor) {
        EnterPrescription(Invalid);
        Press(Qt::Key_F2);
        GoTo("dtpVetCertificateDate");
        Type(Until.toString("dd.MM"));
        GoTo("edVetCertificateNo");
        EXPECT_EQ(Editor.Sale().Customer.VetCertificateDate(), Until);
    });
}

TEST_F(VeteranSale, EachCategoryGetsItsArticlesItsDiscountAndItsNumbers)
{
    const struct {
        int PatientID;
        QString Code, OthersCode, MeantFor;
        Currency Pays, Fund;
        QString Header; // discount, number and booklet
    } Cases[] = {
        {Veteran, AspirinCode, SyrupCode, "ветераните от войните", Currency(0.8), Currency(3.2),
         "80 1 000087"},
        {Invalid, SyrupCode, DropsCode, "военноинвалидите", Currency(0.75), Currency(6.75), "90 1 000123"},
        {LightInvalid, DropsCode, SyrupCode, "военноинвалидите", Currency(1.66), Currency(1.67),
         "50 2 000341"},
        {Veteran, AspirinCode, DropsCode, "ветераните от войните", Currency(0.8), Currency(3.2),
         "80 2 000087"},
    };
    TSalesForm Sales;
    Sales.show();
    for (const auto& Case : Cases) {
        SCOPED_TRACE(Case.PatientID);
        Return(Sales);
        Answers.Do([&](TForm& Editor) {
            EnterPrescription(Case.PatientID);
            EXPECT_THAT(Told([&] { Scan(Case.OthersCode); }), Says("за изписване на " + Case.MeantFor));
            Scan(Case.Code);
            TDataSet& Lines = *Find<TGrid>(Editor, "dgrSaleItems")->DataSet();
            ASSERT_EQ(Lines.RowCount(), 1);
            EXPECT_EQ(Lines["PATIENT_TOTAL"].AsCurrency(), Case.Pays);
            EXPECT_EQ(Lines["RZOK_TOTAL"].AsCurrency(), Case.Fund);
            EXPECT_THAT(Find<QLabel>(Editor, "lblRedText")->text(), Says(MoneyText(Case.Pays)));
            Press(Qt::Key_F3);
        });
        QTest::keyClick(Sales.focusWidget(), Qt::Key_F12);

        EXPECT_EQ(Stored(R"(SELECT S.DISCOUNT, P.PRESCRIPTION_NO, V.PATIENT_BOOKLET_NO
                            FROM SALE S JOIN PRESCRIPTION_SALE P ON P.ID = S.ID JOIN VETERAN_SALE V ON V.ID = S.ID
                            WHERE S.ID = :ID AND V.IS_VETERAN_SALE = 'T')"),
                  Case.Header);
        EXPECT_EQ(Desk.Receipts().back().Total, Case.Pays);
        EXPECT_EQ((*Find<TGrid>(Sales, "dgrSales")->DataSet())["SALE_TOTAL_DISCOUNTED"].AsCurrency(),
                  Case.Pays);

        const QDate Today = QDate::currentDate();
        TMultipleSalesByCustomerForm Calculator(Case.PatientID, Today, Today.startOfDay(), Today.endOfDay());
        TDataSet& Marked = *Find<TGrid>(Calculator, "dgrMarked")->DataSet();
        ASSERT_TRUE(Marked.Locate("ID", LastSale()));
        EXPECT_EQ(Marked["REIMBURSATION_TOTAL"].AsCurrency(), Case.Fund);
    }
    EXPECT_EQ(Left(FirstLot), 20) << "a scan is a pack, though it is counted in tablets";
}

TEST_F(VeteranSale, WhatTheFundPaysInFullOwesNoReceipt)
{
    Change("UPDATE CUSTOMER_ADD SET VETERAN_DISCOUNT = 100 WHERE ID = 16");
    General.SetLimitSalePriceToSupplierPriceInDirectSale(
        true); // these limit only discounts that the pharmacy bears
    General.SetLimitDirectSaleTOInAddToPosTOLimits(true);
    EXPECT_TRUE(Serve([&](TForm&) {
        EnterPrescription(Veteran);
        Scan(AspirinCode);
        Scan(AspirinCode);
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(Left(FirstLot), 20) << "two scans are two packs";
    EXPECT_TRUE(Desk.Receipts().empty());
    EXPECT_EQ(Stored("SELECT DISCOUNT, IS_TICKET_PRINTED FROM SALE WHERE ID = :ID"), "100 T");
}

TEST_F(VeteranSale, TheDiscountHoldsOnlyWhileThereAreAVeteranAndADoctor)
{
    Serve([&](TVetSaleEditDlgForm& Editor) {
        const TSale& Sale = Editor.Sale();
        const auto Enter = [](const char* Field, const QString& Text) {
            GoTo(Field);
            Press(Qt::Key_Backspace);
            Scan(Text);
        };
        Scan("16");
        EXPECT_EQ(Sale.Discount(), 0);
        Enter("edDoctorUIN", DoctorUIN);
        EXPECT_EQ(Sale.Discount(), 80);
        Enter("edTotalDiscount", "70");
        Enter("edDoctorUIN", "0100010002");
        EXPECT_EQ(Sale.Discount(), 70) << "another doctor leaves what was typed";
        Enter("edCustomerName", "3");
        EXPECT_EQ(Sale.Discount(), 90);
        EXPECT_EQ(Sale.PatientBookletNo(), "000123");

        EXPECT_THAT(Told([&] { Enter("edCustomerName", "Непознат Човек"); }, mrNo), Says("Борис"));
        EXPECT_THAT(Told([&] { Enter("edCustomerName", "5001019999"); }, mrNo), Says("Непознат пациент"));
        Change("DELETE FROM LICENCE WHERE OBJECT_ID = 2507");
        EXPECT_THAT(Told([&] { Enter("edCustomerName", "5001019999"); }), Says("Нямате права"));
        EXPECT_EQ(Sale.Customer.Name(), "Борис Ангелов Тодоров");

        Enter("edCustomerName", "2");
        EXPECT_EQ(Sale.Discount(), 0);
        Enter("edCustomerName", "19");
        EXPECT_EQ(Sale.Discount(), 50);
        Enter("edDoctorUIN", "");
        EXPECT_EQ(Sale.Discount(), 0);
        Told([] { Press(Qt::Key_Escape); });
    });
}

TEST_F(VeteranSale, AnUnknownBookletBringsANewPatient)
{
    const QString Booklet = "2800000000011";
    Serve([&](TVetSaleEditDlgForm& Editor) {
        Answers.Click("Yes");
        Answers.Do([&](TForm& Card) {
            EnterText(FindControlByDataProperty(Card, "Name"), "Нов Пациент");
            EnterText(FindControlByDataProperty(Card, "PatientEGN"), "7523169263");
            Press(Qt::Key_Return, Qt::ControlModifier);
        });
        Scan(Booklet);
        EXPECT_EQ(Editor.Sale().Customer.Name(), "Нов Пациент");
        Return(Editor);
        for (const QString& Text : {QString("16"), Booklet}) {
            GoTo("edCustomerName");
            Scan(Text);
        }
        EXPECT_EQ(Editor.Sale().Customer.Name(), "Нов Пациент");
        Told([] { Press(Qt::Key_Escape); });
    });
}

TEST_F(VeteranSale, ALineGetsItsTherapyAndAtMostTheFundsPrice)
{
    AppOptions->SetDirectSaleType(dstAutomaticLots);
    List(Aspirin, "XV001", Currency(4.5));
    EXPECT_TRUE(Serve([&](TVetSaleEditDlgForm& Editor) {
        EnterPrescription(Veteran);
        Scan(AspirinCode);
        EXPECT_EQ(Find<QLineEdit>(Editor, "edQuantity")->text(), "20");
        Scan("80");
        EXPECT_THAT(Told([] { Scan(SyrupCode); }), Says("не е брой дни"));
        Type("14");
        Press(Qt::Key_Tab);
        EXPECT_THAT(Told([] { Scan(SyrupCode); }), Says("не е код по МКБ"));
        Scan("i25.1");
        EXPECT_THAT(Told([] { Press(Qt::Key_Return); }, mrYes), Says("максималната според НЗОК - 4"));
        EXPECT_EQ(Editor.Sale().GetItemsTotal(), Currency(3 * 4 + 4.5)) << "the cheaper lot keeps its price";
        EXPECT_EQ(Focused(Editor), "edArticle");
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(Stored(R"(SELECT COUNT(*), MIN(V.MKB), MAX(V.MKB), MIN(V.PERIOD)
                        FROM SALE_ITEM I JOIN VET_PRESCR_ITEM V ON V.ID = I.ID
                        WHERE I.SALE_ID = :ID)"),
              "2 I25.1 I25.1 14");
}

TEST_F(VeteranSale, EveryDoubtOfTheFundIsToldAndLeadsToItsField)
{
    N18Mode = false;
    SellDrops();
    AppOptions->SetCheckVeteranArticleGenerica(true);
    AppOptions->SetWarnForEmptyArtGenericaInVeteranPresc(true);
    Change("INSERT INTO VETERAN_GENERICA VALUES (NEXT VALUE FOR VETERAN_GENERICA_ID, 'Probamol sodium')");
    Change("UPDATE ARTICLE SET GENERICA = 'Alpha, PROBAMOL' WHERE ID IN (:DROPS, :SYRUP)",
           {{"DROPS", Drops}, {"SYRUP", Syrup}});
    const auto Add = [](TSale& Sale, int ArticleID) {
        Sale.EditItem().SetArticle(ArticleID);
        Sale.EditItem().SetQuantityVisual("1");
        Sale.EditItem().DistributeQuantity();
        Sale.EditItem().SetMKB("I10");
        Sale.EditItem().SetPeriod(30);
        Sale.AddEditItemToItems();
    };
    const QDate Today = QDate::currentDate();
    const struct {
        std::function<void(TSale&)> Spoil;
        QString Told, Field;
    } Cases[] = {
        {[](TSale& Sale) { Sale.Doctor.Clear(); }, "Не е въведен/избран лекар", "Doctor"},
        {[](TSale& Sale) { Sale.Items[0].SetPeriod(0); }, "XK001 - КАПКИ", "Items"},
        {[](TSale& Sale) { Sale.Items[0].SetMKB(""); }, "Не е въведен МКБ", "Items"},
        {[](TSale& Sale) { Sale.Items[0].SetMKB("X9'"); }, "е невалиден", "Items"},
        {[](TSale& Sale) { Sale.Customer.SetPatientEGN("5305299560"); }, "Невалидно ЕГН", "Customer"},
        {[](TSale& Sale) { Sale.Doctor.SetPracticeNo("2201999001"); }, "\"999\"", "Doctor"},
        {[&](TSale& Sale) {
             for (const int ID : {1, 2, 3})
                 Add(Sale, ID);
         },
         "до 3 броя", "Items"},
        {[](TSale& Sale) { Sale.SetAmbSheetPrescrNo(""); }, "номер на рецепта на лекар", "AmbSheetNo"},
        {[](TSale& Sale) { Sale.SetAmbSheetNo("701"); }, "1\t" + Today.toString("dd.MM.yyyy"), "AmbSheetNo"},
        {[](TSale& Sale) {
             Change(
                 "UPDATE SALE SET SALE_DATE = SALE_DATE - 366 WHERE ID = (SELECT MAX(ID) FROM VETERAN_SALE)");
             Sale.SetAmbSheetNo("701");
         },
         "същия номер на рецепта", "AmbSheetNo"},
        {[](TSale& Sale) { Sale.Customer.SetVeteranBookletDate({}); }, "рецептурна книжка", "Customer"},
        {[](TSale& Sale) { Sale.Customer.SetVetCertificateNo(""); }, "удост. документ", "VetCertificateNo"},
        {[&](TSale& Sale) { Sale.SetPrescriptionDate(Today.addDays(-15)); }, "16 дни", "PrescriptionDate"},
        {[](TSale& Sale) { Sale.Items[0].Article.SetGENERICA(""); }, "без данни за генерика", "Items"},
        {[](TSale& Sale) { Sale.Items[0].Article.SetGENERICA("Alpha; O'Beta"); }, "с позволени генерики",
         "Items"},
        {[&](TSale& Sale) { Add(Sale, Syrup); }, "СИРОП ЗА ПРОБА", "Items"},
        {[](TSale& Sale) { Sale.Items[0].DeliverySales[0].SetUnitSalePrice(Currency(4.01)); }, "превишена",
         "Items"},
        {[&](TSale& Sale) { Sale.Customer.SetVetCertificateDate(Today); }, "е изтекла", "VetCertificateDate"},
        {[&](TSale&) {
             Change("UPDATE ARTICLE_NZOK SET PRESCRIPTION_TYPE_ID = 7 WHERE ID = :ID", {{"ID", Drops}});
         },
         "лечение на военноинвалидите", "Items"},
    };
    for (const auto& Case : Cases) {
        SCOPED_TRACE(qPrintable(Case.Told));
        TSale Sale;
        Sale.SetIsVeteranSale(true);
        Sale.Customer.Load(LightInvalid);
        Sale.Doctor.Load(1);
        Sale.SetAmbSheetNo("702");
        Sale.SetAmbSheetPrescrNo("1");
        Add(Sale, Drops);
        EXPECT_EQ(ValidateVeteranPrescription(Sale), "");
        Case.Spoil(Sale);
        EXPECT_THAT(Told([&] { EXPECT_EQ(ValidateVeteranPrescription(Sale), Case.Field); }, mrYes),
                    Says(Case.Told));
    }
}

TEST_F(VeteranSale, TheFourthPrescriptionOfAMonthIsAskedAbout)
{
    N18Mode = false;
    AppOptions->SetCheckForMoreThan3PrescToVeteran(true);
    for (int Served = 0; Served < 3; ++Served)
        SellDrops();
    EXPECT_TRUE(Serve([&](TForm&) {
        EnterPrescription(LightInvalid);
        Scan(DropsCode);
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrNo), Says("в рамките на месеца"));
    }));
}

TEST_F(VeteranSale, OnlyAGroupThatMaySkipTheReceiptDoes)
{
    N18Mode = false;
    General.SetPRINT_TICKET_REQUIRED(true);
    for (const bool MaySkip : {true, false}) {
        Change("UPDATE VETERAN_GROUP SET SKIP_REQ_TICKET_PRINT = :SKIPS", {{"SKIPS", MaySkip}});
        EXPECT_TRUE(Serve([&](TForm& Editor) {
            EnterPrescription(LightInvalid);
            EXPECT_EQ(Find<QCheckBox>(Editor, "cbPrintTicket")->isChecked(), !MaySkip);
            Scan(DropsCode);
            Press(Qt::Key_Return, Qt::ControlModifier);
        }));
    }
}

TEST_F(VeteranSale, WithoutADoctorNothingIsStored)
{
    EXPECT_TRUE(Serve([&](TVetSaleEditDlgForm& Editor) {
        Scan("19");
        Press(Qt::Key_F2);
        Scan(DropsCode);
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("лекар"));
        EXPECT_EQ(NewSales(), 0);
        EXPECT_EQ(Focused(Editor), "edDoctorUIN");
        Scan(DoctorUIN);
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrNo), Says("номер на амб.лист"));
    }));
    EXPECT_EQ(NewSales(), 1);
    ASSERT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Desk.Receipts()[0].Total, Currency(1.66));
}

TEST_F(VeteranSale, OneThatIsGivenUpAfterAFailedReceiptMayBeServedAgain)
{
    Serve([&](TVetSaleEditDlgForm& Editor) {
        EnterPrescription(LightInvalid);
        Scan(DropsCode);
        Desk.PullOutWhen([](const TTill& Till) { return Till.IsFiscal() && Till.Items() > 0; });
        const QScopedValueRollback<decltype(TForm::BeforeModal)> SavesNothing(
            TForm::BeforeModal, [](TForm& Message) {
                Message.CloseWith(Message.findChild<QAbstractButton*>("No") ? mrNo : mrOk);
                return true;
            });
        Press(Qt::Key_F3);
        EXPECT_EQ(Left(DropsLot), 8);
        Desk.PlugIn();
        Return(Editor);
        Press(Qt::Key_Escape);
    });
    EXPECT_EQ(Left(DropsLot), 9);

    --SheetNo;
    SellDrops(); // no message says that the prescription was used before
    ASSERT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(NewSales(), 1);
}

TEST_F(VeteranSale, AKilledEditorIsOfferedAgainAndSavesOnce)
{
    N18Mode = false;
    const QString File = RecoveryFile(VeteranRecoveryFileName);
    QByteArray Content;
    const auto Crashed = [&] { WriteFile(File, [&](QIODevice& To) { To.write(Content); }); };
    Serve([&](TVetSaleEditDlgForm& Editor) {
        EnterPrescription(LightInvalid);
        Scan(DropsCode);
        Press(Qt::Key_F6);
        GoTo("edPeriod");
        Type("7");
        Press(Qt::Key_Tab);
        TAutoRecover::SaveNow(Editor.Document());
        Content = ReadFile(File);
    });
    EXPECT_EQ(NewSales(), 0);

    Crashed();
    Answers.Click("Yes");
    Answers.Do([](TForm& Editor) {
        EXPECT_TRUE(Find<QLabel>(Editor, "lblEdit")->isVisible());
        Press(Qt::Key_Return, Qt::ControlModifier);
    });
    EXPECT_TRUE(OfferInterruptedSale());
    EXPECT_EQ(Stored(R"(SELECT S.CUSTOMER_ID, S.DISCOUNT, V.AMB_SHEET_NO, P.PERIOD
                        FROM SALE S JOIN VETERAN_SALE V ON V.ID = S.ID
                        JOIN SALE_ITEM I ON I.SALE_ID = S.ID JOIN VET_PRESCR_ITEM P ON P.ID = I.ID
                        WHERE S.ID = :ID)"),
              "19 50 701 7");

    Crashed(); // right after the commit
    EXPECT_FALSE(OfferInterruptedSale());
    EXPECT_EQ(NewSales(), 1);
    EXPECT_EQ(Left(DropsLot), 8);
}

TEST_F(VeteranSale, AStoredOneIsMarkedForTheFundAndGoesWithItsLastLine)
{
    N18Mode = false;
    const int ID = SellDrops();
    EXPECT_TRUE(Serve(
        [&](TVetSaleEditDlgForm& Editor) {
            Find<TAction>(Editor, "acSetStorned")->Execute();
            Press(Qt::Key_Return, Qt::ControlModifier); // it is no second dispensing of itself
        },
        ID));
    EXPECT_EQ(Stored("SELECT IS_STORNED, GIVEN_QUANTITY FROM SALE_ITEM WHERE SALE_ID = :ID"), "T 1");

    Change("INSERT INTO SALE_PAYMENT (ID, SALE_ID, AMOUNT) VALUES (NEXT VALUE FOR SALE_PAYMENT_ID, :ID, 1)",
           {{"ID", ID}});
    Serve(
        [&](TForm&) {
            Press(Qt::Key_F2);
            Told([] { Press(Qt::Key_F8); }, mrYes);
            EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("плащания"));
            EXPECT_EQ(Left(DropsLot), 8);
            Change("DELETE FROM SALE_PAYMENT WHERE SALE_ID = :ID", {{"ID", ID}});
            Press(Qt::Key_F3);
        },
        ID);
    EXPECT_EQ(LastSale(), LastOldSale);
    EXPECT_EQ(Left(DropsLot), 9);
}

TEST_F(VeteranSale, AnEarlierPrescriptionIsTakenOver)
{
    SellDrops();
    Change("UPDATE VET_PRESCR_ITEM SET PERIOD = 12, PRESCRIBED_QUANTITY = 3");
    Serve([&](TVetSaleEditDlgForm& Editor) {
        const auto TakeOver = [] { Press(Qt::Key_Insert, Qt::ControlModifier); };
        EXPECT_THAT(Told(TakeOver), Says("Не е избран пациент"));
        Scan("19");
        Answers.Do([](TForm&) { Press(Qt::Key_Return); });
        TakeOver();
        const TSale& Sale = Editor.Sale();
        ASSERT_EQ(Sale.Items.Count(), 1);
        EXPECT_EQ(Sale.Items[0].Period(), 12);
        EXPECT_EQ(Sale.Items[0].DeliverySales[0].PrescribedQuantity, 3);
        EXPECT_EQ(Sale.AmbSheetNo(), "701");
        EXPECT_EQ(Sale.PrescriptionNo(), 2);
        EXPECT_EQ(Sale.GetTotalPrice(), Currency(1.66));
    });
}

TEST_F(VeteranSale, OrdinaryStockIsMovedToThePatientsArticle)
{
    Change("DELETE FROM ARTICLE_NZOK WHERE ID = :ID", {{"ID", Syrup}});
    Change("UPDATE ARTICLE SET NAME = 'SAME' WHERE ID IN (:FROM_ID, :TO_ID)",
           {{"FROM_ID", Syrup}, {"TO_ID", Drops}});
    Serve([&](TVetSaleEditDlgForm& Editor) {
        Scan("19");
        Answers.Do([&](TForm& Transfer) {
            ASSERT_TRUE(Find<TGrid>(Transfer, "dgrSrcArticle")->DataSet()->Locate("ARTICLE_ID", Syrup));
            Press(Qt::Key_Return);
            Press(Qt::Key_Return);
            Find<TAction>(Transfer, "acConfirm")->Execute();
        });
        Answers.Click("No", "ограничена автоматично"); // doesn't limit it to the fund's price
        Change("UPDATE ARTICLE_NZOK SET MAX_PRICE = 3 WHERE ID = :ID", {{"ID", Drops}});
        Press(Qt::Key_M, Qt::ControlModifier | Qt::ShiftModifier);
        EXPECT_TRUE(Editor.Sale().FindItemByArticleID(Drops));
    });
    EXPECT_EQ(Left(SyrupLot), 4);
}

} // namespace
