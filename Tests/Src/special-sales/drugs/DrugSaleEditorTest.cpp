#include "Platform/values/ProductCode.h"
#include "Src/add-ons/PacksAddOn.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/fiscal/checks/UniqueNumber.h"
#include "Src/fiscal/users/N18Auditor.h"
#include "Src/sale/Sale.h"
#include "Src/special-sales/drugs/DrugSaleEditDlgForm.h"
#include "Src/special-sales/drugs/DrugSaleLaunchers.h"
#include "Src/verification/Verification.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Src/sale/counter/Counter.h"

// The counter's articles are controlled drugs here: aspirin needs a green form, and syrup a yellow one.
class DrugSaleEditor : public TCounterTest {
protected:
    static inline const QString DoctorUIN = "0100010007", PatientEGN = "4803149910";

    DrugSaleEditor()
    {
        ConnectDrugSales();
        Change("UPDATE ARTICLE SET DRUG_TYPE_ID = IIF(ID = :GREEN, 1, 2) WHERE ID IN (:GREEN, :YELLOW)",
               {{"GREEN", Aspirin}, {"YELLOW", Syrup}});
    }
    ~DrugSaleEditor() override { SalesListHooks = {}; }

    bool Dispense(const std::function<void(TDrugSaleEditDlgForm& Editor)>& Work, int SaleID = -1)
    {
        EXPECT_TRUE(CheckN18DeviceBeforeSale());
        TDrugSaleEditDlgForm Editor(SaleID);
        Answers.Do([&](TForm&) { Work(Editor); });
        return Editor.Execute();
    }

    // Fills the head of the form, and goes on to the code of the first medicine.
    static void FillHead(const QString& EGN = PatientEGN)
    {
        Press(Qt::Key_Return);
        Press(Qt::Key_Return);
        Scan("0077001");
        Scan(DoctorUIN);
        Scan(EGN);
    }
    static void FillForm()
    {
        FillHead();
        Scan(AspirinCode);
        Scan("70");
    }
    static void TypeInto(QWidget& Editor, const char* Field, const QString& Text)
    {
        Find<QWidget>(Editor, Field)->setFocus(Qt::TabFocusReason);
        Find<QLineEdit>(Editor, Field)->selectAll();
        Scan(Text);
    }
    static void Finish() { Press(Qt::Key_Return, Qt::ControlModifier); }
    // Closes the window without saving.
    void Leave()
    {
        Answers.CloseWith(mrNo);
        if (N18Mode)
            Answers.CloseWith(mrOk);
        Press(Qt::Key_Escape);
    }
    int Voided() { return There("SELECT COALESCE(SUM(QUANTITY), 0) FROM N18_VOID_SALE_ITEM").toInt(); }
};

TEST_F(DrugSaleEditor, AnExpiredLotIsNamedInItsLine)
{
    Change("UPDATE PARCEL SET EXPIRY_DATE = CURRENT_DATE - 1 WHERE PARCEL_NO = 'A2'");
    Dispense([&](TForm& Editor) {
        const auto* Note = Editor.findChildren<TBlankLine*>().first()->findChild<QLabel*>("lblExpired");
        FillHead();
        Scan(AspirinCode);
        Scan("60");
        EXPECT_FALSE(Note->isVisible());
        TypeInto(Editor, "edQuantity", "70");
        EXPECT_TRUE(Note->isVisible());
        EXPECT_THAT(Note->text(), Says("\"A2\" е изтекъл"));
        Leave();
    });
}

TEST_F(DrugSaleEditor, FromTheListByKeysAloneToRegisterAndReceipt)
{
    const int Number = GetMaxValue("SALE_DOC_NO", "DRUG_SALE") + 1;
    TSalesForm List;
    List.show();
    Return(List);
    Answers.Do([&](TForm& Editor) {
        FillForm();
        EXPECT_THAT(Editor.findChild<QLabel*>("edPatientTotal")->text(), Says(MoneyText(Currency(14.49))));
        Finish();
        EXPECT_FALSE(Editor.isVisible());
    });
    QTest::keyClick(List.focusWidget(), Qt::Key_F4);

    const TDrugSale Stored(LastSale());
    EXPECT_EQ(Stored.Doctor.UIN(), DoctorUIN);
    EXPECT_EQ(Stored.Customer.PatientEGN(), PatientEGN);
    EXPECT_EQ(Stored.FormNo(), "0077001");
    EXPECT_EQ(Stored.DispenserUIN(), "0300010011");
    EXPECT_EQ(QList({Left(FirstLot), Left(SecondLot)}), QList({0, 190}));
    ASSERT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Desk.Receipts()[0].Total, Currency(14.49)); // 3.5 packs at 4.14
    TDataSet& Rows = *Find<TGrid>(List, "dgrSales")->DataSet();
    EXPECT_EQ(Rows["SALE_DOC_NO"].AsInteger(), Number);
    EXPECT_EQ(Rows["SALE_TOTAL_DISCOUNTED"].AsCurrency(), Currency(14.49));
    EXPECT_TRUE(Rows["IS_TICKET_PRINTED"].AsBoolean());
}

TEST_F(DrugSaleEditor, AScannedDrugGoesIntoTheNextFreeLineWhereverTheFocusStands)
{
    const QStringList Codes{"3800000000066", "3800000000073"};
    for (const QString& Code : Codes)
        AddLot(AddArticle("ОПИАТ " + Code, Code, 1), "O" + Code.right(2), 5, 3);
    Change("UPDATE ARTICLE SET DRUG_TYPE_ID = 1 WHERE CYR_NAME STARTING WITH 'ОПИАТ 38'");
    Dispense([&](TDrugSaleEditDlgForm& Editor) {
        FillForm();
        EXPECT_NE(Focused(Editor), "edQuantity");
        TypeInto(Editor, "edFormNo", Codes[0]);
        EXPECT_EQ(Focused(Editor), "edQuantity");
        EXPECT_THAT(Told([&] { Scan(Codes[1]); }), Says("Довършете полетата преди лекарство 3"));
        Type("2");
        ScanAt(Editor, Codes[1]);
        EXPECT_EQ(Focused(Editor), "edQuantity");
        Scan("1");
        ASSERT_EQ(Editor.Sale().Lines().size(), 3);
        EXPECT_EQ(Editor.Sale().Lines()[1]->DistributedQuantity(), 2);
        EXPECT_EQ(Editor.Sale().FormNo(), "0077001");
        Leave();
    });
}

TEST_F(DrugSaleEditor, APatientsCardIsNoMedicineWhereverItIsScanned)
{
    const QString Card = "3800000000096";
    Change("UPDATE CUSTOMER SET BARCODE = :CARD WHERE ID = (SELECT ID FROM PATIENT WHERE EGN = :EGN)",
           {{"CARD", Card}, {"EGN", PatientEGN}});
    Dispense([&](TDrugSaleEditDlgForm& Editor) {
        FillHead(Card);
        EXPECT_EQ(Editor.Sale().Customer.PatientEGN(), PatientEGN);
        TypeInto(Editor, "edPatientEGN", "7909099836");
        Answers.Click("No", "да смените пациента");
        TypeInto(Editor, "edFormNo", Card);
        EXPECT_EQ(Editor.Sale().Customer.PatientEGN(), "7909099836") << "her son's card";
        Return(Editor);
        Answers.Click("Yes");
        TypeInto(Editor, "edFormNo", Card);
        EXPECT_EQ(Editor.Sale().Customer.PatientEGN(), PatientEGN);
        EXPECT_EQ(Editor.Sale().FormNo(), "0077001");
        Answers.CloseWith(mrOk);
        Press(Qt::Key_Escape);
    });
}

TEST_F(DrugSaleEditor, BadInputIsToldAndTheLineStays)
{
    const int SoldOut = AddArticle("ИЗЧЕРПАН ОПИАТ", "3800000000035", 1);
    Change("UPDATE ARTICLE SET DRUG_TYPE_ID = 1 WHERE ID = :ID", {{"ID", SoldOut}});
    const struct {
        const char* Field;
        QString Text, Refusal;
    } Cases[] = {
        {"edArticle", SyrupCode, "не може да бъде изписван на такава рецепта"},
        {"edArticle", "3809990000017", "не е опиат"},
        {"edArticle", "3800000000035", "Няма налични количества"},
        {"edArticle", "3800000000042", "Няма такава стока"},
        {"edQuantity", "0", "не е количество"},
        {"edQuantity", "3800000000042", "не е количество"},
        {"edQuantity", "261", "Няма налични количества"},
        {"edTO", "101", "не е отстъпка"},
        {"edPatientTotal", "-5", "не може да се получи"},
    };
    Dispense([&](TDrugSaleEditDlgForm& Editor) {
        FillForm();
        QWidget& Line = *Find<QWidget>(Editor, "panItem1");
        for (const auto& Case : Cases) {
            EXPECT_THAT(Told([&] { TypeInto(Line, Case.Field, Case.Text); }), Says(Case.Refusal));
            EXPECT_EQ(Focused(Editor), Case.Field);
            EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(14.49)) << qPrintable(Case.Text);
            UndoTyping(Editor.focusWidget());
        }
        Leave();
    });
    EXPECT_EQ(NewSales(), 0);
}

TEST_F(DrugSaleEditor, OnceItIsPaidInCashAStoredFormGetsItsReceipt)
{
    EXPECT_TRUE(Dispense([&](TDrugSaleEditDlgForm& Editor) {
        FillForm();
        Editor.Document().SetPaymentType(ptBank);
        Told(Finish, mrNo); // wants no invoice
    }));
    EXPECT_TRUE(Desk.Receipts().empty());
    EXPECT_TRUE(Dispense(
        [&](TDrugSaleEditDlgForm& Editor) {
            Editor.Document().SetPaymentType(ptCash);
            Finish();
        },
        LastSale()));
    ASSERT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(Desk.Receipts()[0].Total, Currency(14.49));
}

TEST_F(DrugSaleEditor, ARefusedFormLeadsToItsFieldAndWhatIsGivenUpIsLogged)
{
    EXPECT_TRUE(Dispense([&](TDrugSaleEditDlgForm& Editor) {
        FillForm();
        Find<QWidget>(Editor, "cbxPrescriptionType")->setFocus();
        Press(Qt::Key_Down);
        EXPECT_THAT(Told(Finish), Says("на зелена рецепта"));
        ASSERT_EQ(Focused(Editor), "edArticle");
        Scan(SyrupCode); // replaces the aspirin
        EXPECT_GT(Voided(), 0);
        EXPECT_THAT(Told(Finish), Says("Не е въведено количество за лекарство 1"));
        Scan("2");
        Finish();
    }));
    EXPECT_EQ(TDrugSale(LastSale()).DrugSaleTypeID(), YellowForm);
    EXPECT_EQ(Desk.Receipts().at(0).Total, Currency(15));
}

TEST_F(DrugSaleEditor, AfterTheReceiptOnlyTheHeadCanBePutRight)
{
    Dispense([&](TDrugSaleEditDlgForm&) { FillForm(), Finish(); });
    const int ID = LastSale();
    EXPECT_TRUE(Dispense(
        [&](TDrugSaleEditDlgForm& Editor) {
            EXPECT_FALSE(Find<QWidget>(Editor, "edQuantity")->isEnabled());
            TypeInto(Editor, "edPatientEGN", "7909099836"); // this patient has a discount
            Press(Qt::Key_F12, Qt::ControlModifier | Qt::ShiftModifier);
            Scan("1");
            EXPECT_THAT(Told(Finish), Says("Продажба с избрания номер вече съществува"));
            TypeInto(Editor, "edNewDrugSaleNo", "500");
            Finish();
        },
        ID));
    const TDrugSale Stored(ID);
    EXPECT_EQ(QList({Stored.Customer.ID(), Stored.SaleDocNo()}), QList({6, 500}));
    EXPECT_EQ(Stored.GetTotalPrice(), Currency(14.49));
    EXPECT_EQ(Desk.Receipts().size(), 1);
}

TEST_F(DrugSaleEditor, AnInventoryLocksTheLinesAndLeavesTheHead)
{
    N18Mode = false;
    General.SetPRINT_TICKET_REQUIRED(false);
    ASSERT_TRUE(Dispense([&](TDrugSaleEditDlgForm&) { FillForm(), Finish(); }));
    Change("UPDATE ARTICLE SET IS_INVENTORISED = 'T' WHERE ID = :ID", {{"ID", Aspirin}});
    Answers.CloseWith(mrOk);
    EXPECT_TRUE(Dispense(
        [&](TDrugSaleEditDlgForm& Editor) {
            EXPECT_THAT(Answers.Seen().join(' '), Says("се инвентаризират"));
            EXPECT_FALSE(Find<QWidget>(Editor, "edQuantity")->isEnabled());
            TypeInto(Editor, "edFormNo", "0077002");
            Finish();
        },
        LastSale()));
    EXPECT_EQ(TDrugSale(LastSale()).FormNo(), "0077002");
    EXPECT_EQ(Left(SecondLot), 190);
}

TEST_F(DrugSaleEditor, WithoutTheRightsNoDiscountCanBeTyped)
{
    Change("DELETE FROM LICENCE WHERE OBJECT_ID IN (2207, 2208)");
    EXPECT_TRUE(Dispense([&](TDrugSaleEditDlgForm& Editor) {
        FillForm();
        EXPECT_EQ(Focused(Editor), "edArticle") << "Enter passes the money by";
        Find<QWidget>(Editor, "edQuantity")->setFocus();
        Press(Qt::Key_F4);
        Scan("70");
        TypeInto(Editor, "edTotalTO", "50");
        Finish();
    }));
    EXPECT_EQ(Desk.Receipts().at(0).Total, Currency(14.49));
}

TEST_F(DrugSaleEditor, AScanAnswersNoQuestion)
{
    EXPECT_TRUE(Dispense([&](TDrugSaleEditDlgForm& Editor) {
        FillForm();
        Answers.Do([&](TForm& Question) {
            Return(Question);
            ScanAt(Question, SyrupCode);
            Scan("ДФ123"); // begins with a button's letter
            Rest();
            EXPECT_TRUE(Question.isVisible());
            Type("н");
            EXPECT_TRUE(QTest::qWaitFor([&] { return Question.ModalResult() == mrNo; }))
                << "by hand it answers";
        });
        Press(Qt::Key_F8);
        Return(Editor);
        EXPECT_THAT(Told(Rest), Says(SyrupCode));
        EXPECT_THAT(Answers.Seen().last(), Says("ДФ123"));
        Finish();
    }));
    EXPECT_EQ(Desk.Receipts().at(0).Total, Currency(14.49));
}

TEST_F(DrugSaleEditor, OutsideTheOrdinanceF3DecidesOnTheReceipt)
{
    N18Mode = false;
    General.SetPRINT_TICKET_REQUIRED(false);
    AppOptions->SetIsCashRegisterConnected(true);
    Dispense([&](TDrugSaleEditDlgForm& Editor) {
        FillForm();
        for (const bool Wanted : {true, false}) {
            Press(Qt::Key_F3);
            EXPECT_EQ(Find<QCheckBox>(Editor, "cbPrintTicket")->isChecked(), Wanted);
        }
        Finish();
    });
    EXPECT_EQ(NewSales(), 1);
    EXPECT_FALSE(TDrugSale(LastSale()).IsTicketPrinted());
}

TEST_F(DrugSaleEditor, APatientBringsHisDiscountAndInsertTheLastPair)
{
    Dispense([&](TDrugSaleEditDlgForm&) {
        FillHead("7909099836");
        Scan(AspirinCode);
        Scan("20");
        Finish();
    });
    EXPECT_EQ(Desk.Receipts().at(0).Total, Currency(3.88));

    General.SetSALE_STANDARD_DISCOUNT(1);
    Dispense([&](TDrugSaleEditDlgForm& Editor) {
        TypeInto(Editor, "edPatientEGN", "7909099836");
        EXPECT_EQ(Editor.Sale().Discount(), 1);
        Find<QWidget>(Editor, "edDoctorUIN")->setFocus();
        Press(Qt::Key_Insert);
        EXPECT_EQ(Editor.Sale().Doctor.UIN(), DoctorUIN);
        EXPECT_EQ(Editor.Sale().Discount(), 3);
        Scan("7700000012");
        EXPECT_EQ(Editor.Sale().Customer.ID(), 12) << "another patient of that doctor, without a question";
        Answers.CloseWith(mrOk);
        Press(Qt::Key_Escape);
    });
}

TEST_F(DrugSaleEditor, ACodeStaysWhenNobodyIsAddedForIt)
{
    Dispense([&](TDrugSaleEditDlgForm& Editor) {
        for (const QString Field : {"edDoctorUIN", "edPatientEGN"})
            for (const bool Adds : {true, false}) {
                auto* Code = Find<QLineEdit>(Editor, Field);
                Code->setFocus();
                Answers.Click(Adds ? "Yes" : "No");
                if (Adds)
                    Answers.CloseWith(mrCancel);
                Scan("0100019999");
                EXPECT_EQ(Code->text(), "0100019999");
                Return(Editor);
                EXPECT_EQ(Focused(Editor), Field);
                Press(Qt::Key_Escape);
                EXPECT_EQ(Code->text(), "");
            }
        Answers.CloseWith(mrNo);
        Press(Qt::Key_Escape);
    });
}

TEST_F(DrugSaleEditor, OnlyAValidPharmacistBecomesTheUsersOwn)
{
    const struct {
        const char *User, *Typed;
        int Answer;
        const char *Says, *Kept;
    } Cases[] = {
        {"Мария Петрова", "1' or '1", mrNo, "е невалидна", "0300010011"},
        {"Мария Петрова", "bg0300010099", mrYes, "само за тази рецепта", "BG0300010099"},
        {"Иван Георгиев", "0300010099", mrOk, "трябва да редактирате", "0300010012"},
        {"Стефан Колев", "0300010014", mrYes, "не са попълнени", "0300010014"},
    };
    N18Mode = false;
    for (const auto& Case : Cases) {
        LogIn(Case.User);
        Dispense([&](TDrugSaleEditDlgForm& Editor) {
            EXPECT_THAT(Told([&] { TypeInto(Editor, "edDispenserUIN", Case.Typed); }, Case.Answer),
                        Says(Case.Says));
            Press(Qt::Key_Escape);
        });
        EXPECT_EQ(TDrugSale().DispenserUIN(), Case.Kept);
    }
}

TEST_F(DrugSaleEditor, WithoutTheRightTheDateOnlyGoesBack)
{
    N18Mode = false;
    Change("DELETE FROM LICENCE WHERE OBJECT_ID = 1011");
    Dispense([&](TDrugSaleEditDlgForm& Editor) {
        for (const int Days : {-2, 1}) {
            Find<QDateTimeEdit>(Editor, "dtpSaleDate")->setDate(N18Date().addDays(Days));
            EXPECT_EQ(Editor.Sale().SaleDate().date(), N18Date().addDays(std::min(Days, 0)));
        }
        Press(Qt::Key_Escape);
    });
}

TEST_F(DrugSaleEditor, AStoredSaleWithoutItsLastLineIsDeleted)
{
    N18Mode = false;
    General.SetPRINT_TICKET_REQUIRED(false);
    ASSERT_TRUE(Dispense([&](TDrugSaleEditDlgForm&) { FillForm(), Finish(); }));
    const int ID = LastSale();
    Dispense(
        [&](TDrugSaleEditDlgForm& Editor) {
            Find<QWidget>(Editor, "edQuantity")->setFocus();
            EXPECT_THAT(Told([] { Press(Qt::Key_F8); }, mrYes), Says("да изтриете"));
            Finish();
        },
        ID);
    EXPECT_FALSE(SaleExists(ID));
    EXPECT_EQ(Left(FirstLot), 60);
}

// The paper runs out after the sale is stored and before its receipt is printed.
TEST_F(DrugSaleEditor, ASaleWithoutItsReceiptGetsItOrIsAnnulled)
{
    struct TCutAfterSave : TSaleAddOn {
        explicit TCutAfterSave(TCashDesk& Desk) : Desk(Desk) {}
        bool AfterSave() override { return Desk.Device->IsPaperOut = true; }
        TCashDesk& Desk;
    };
    const QScopedValueRollback Joined(SaleAddOns,
                                      {[&](TSaleHost&) { return std::make_unique<TCutAfterSave>(Desk); }});
    for (const bool ConfirmsAgain : {false, true}) {
        const bool IsSold = Dispense([&](TDrugSaleEditDlgForm& Editor) {
            FillForm();
            Told(Finish);
            ASSERT_TRUE(Editor.isVisible());
            EXPECT_EQ(NewSales(), 1);
            Desk.Device->IsPaperOut = false;
            ConfirmsAgain ? Finish() : Leave();
        });
        EXPECT_EQ(IsSold, ConfirmsAgain);
        EXPECT_EQ(Desk.Receipts().size(), ConfirmsAgain);
        EXPECT_EQ(Left(FirstLot), ConfirmsAgain ? 0 : 60);
        EXPECT_GT(Voided(), 0);
    }
}

TEST_F(DrugSaleEditor, TheListPrintsOrVoidsWhatAPowerCutLeft)
{
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    const auto StoredOnly = [this] {
        TDrugSale Sale;
        AssignN18DocumentUNP(Sale.N18Document, Sale.UserID());
        Sale.Customer.Load(2);
        Sale.Item(0).SetArticle(Aspirin);
        Sale.Item(0).ChangeQuantity(70);
        SaveSaleDocument(Sale);
        return Sale.ID();
    };
    const int Cancelled = StoredOnly();
    EXPECT_TRUE(SalesListHooks.VoidDrugSale(Cancelled));
    EXPECT_EQ(There("SELECT COUNT(*) FROM N18_VOID_SALE_ITEM"), 1) << "a row for the line, not for each lot";
    EXPECT_REFUSAL(SalesListHooks.EditDrugSale(Cancelled), "Продажбата е анулирана и в рецептата няма");

    const int Printed = StoredOnly();
    EXPECT_TRUE(SalesListHooks.PrintDrugSaleReceipt(Printed));
    EXPECT_EQ(Desk.Receipts().at(0).Total, Currency(14.49));
    EXPECT_REFUSAL(SalesListHooks.VoidDrugSale(Printed), "Фискалният бон на продажбата е отпечатан");
}

TEST_F(DrugSaleEditor, AnInvoiceThatIsRefusedIsRefusedBeforeTheReceipt)
{
    InstallReports();
    RegisterReportCatalogue();
    const TReportController Reports(nullptr);
    EXPECT_TRUE(Dispense([&](TDrugSaleEditDlgForm& Editor) {
        FillForm();
        QCheckBox& Invoice = *Find<QCheckBox>(Editor, "cbPrintInvoice");
        Invoice.setChecked(true);
        EXPECT_THAT(Told(Finish), Says("Не са въведени данни за издаване на фактура"));
        EXPECT_TRUE(Desk.Receipts().empty());

        Press(Qt::Key_Space);
        Answers.Do([](TForm& Patient) {
            TypeInto(Patient, "edBulstat", "999900155");
            Finish();
        });
        Press(Qt::Key_Space);
        Return(Editor);
        Answers.Do([](TForm& Preview) { Preview.close(); });
        Finish();
    }));
    const TDrugSale Stored(LastSale());
    EXPECT_FALSE(Stored.InvoiceNo().isNull());
    EXPECT_EQ(Stored.Customer.CompanyName(), Stored.Customer.Name());
    EXPECT_EQ(Desk.Receipts().size(), 1);
}

TEST_F(DrugSaleEditor, PacksScannedIntoTheCodeAreSuppliedAndKeepTheQuantity)
{
    TTestGateway Gateway;
    const QScopedValueRollback Codes(ExtractGS1ProductCode);
    const QScopedValueRollback Fields(ReadScannedCodes);
    const QScopedValueRollback Joined(SaleAddOns, {MakePacksAddOn});
    ConnectVerification();
    const QString Product = "0" + AspirinCode;
    Change("UPDATE ARTICLE SET BARCODE2 = :CODE WHERE ID = :ID", {{"CODE", Product}, {"ID", Aspirin}});
    Change("UPDATE OR INSERT INTO ARTICLE_INFO (ID, EMVS_PRODUCT) VALUES (:ID, 'T')", {{"ID", Aspirin}});
    EXPECT_TRUE(Dispense([&](TDrugSaleEditDlgForm& Editor) {
        FillHead();
        Told([&] { Scan(SamplePackCode("aB/1", Product)); });
        Scan("40");
        EXPECT_THAT(Told(Finish, mrYes), Says("Брой необходими баркодове: 1"));
        Told([&] { TypeInto(Editor, "edArticle", SamplePackCode("aB/2", Product)); });
        Finish();
    }));
    EXPECT_EQ(TDrugSale(LastSale()).Item(0).EMVSBarcodesInfo(), "2 / 2");
    EXPECT_EQ(Gateway.Verification.StateOf(Product, "aB/2"), "SUPPLIED");
}

TEST_F(DrugSaleEditor, WhoMayNotSellDrugsFindsNoRoadToThem)
{
    Change("DELETE FROM LICENCE WHERE OBJECT_ID = 2203");
    EXPECT_REFUSAL(OpenDrugSaleEditor(), "Нямате право да правите такива продажби");
    const QScopedValueRollback Auditor(IsN18AuditorLoggedIn, true);
    EXPECT_REFUSAL(OpenDirectSaleEditor(), "Одиторът преглежда продажбите");
}
