#include "Src/core/ProgramClock.h"
#include "Src/nzok-dialogs/list/SalesNZOKForm.h"
#include "Src/nzok-prescriptions/model/NZOKDistribution.h"
#include "Tests/Src/nzok-dialogs/editor/FundCounter.h"
#include "Tests/Support/Keys.h"

using PrescriptionEditor = TFundCounterTest;

TEST_F(PrescriptionEditor, ThreeLinesByKeysAloneAgreeInWindowRowsAndReceipt)
{
    const int Stock = FundStock("CF101");
    Currency Patient, Fund;
    EXPECT_TRUE(Serve([&](TSaleNZOKEditDlgForm& Editor) {
        FillHead(Editor, NewPatient);
        FillLine(Editor, "и10", "цф101", "30"); // on a Bulgarian keyboard
        FillLine(Editor, "", "CF115", "1/");    // takes the diagnosis of the line above; a pack
        FillLine(Editor, "E78.0", "CF141", "30");
        Patient = Editor.Prescription().PatientTotal();
        Fund = Editor.Prescription().ReimbursationTotal();
        EXPECT_THAT(Find<QLabel>(Editor, "lblPatientTotal")->text(), Says(MoneyText(Patient)));
        Confirm();
    }));

    TPrescription Stored;
    Stored.Load(LastSale());
    ASSERT_EQ(Stored.Items().size(), 3);
    EXPECT_EQ(Stored.GetItem(1).MKB(), "I10");
    EXPECT_EQ(Stored.GetItem(1).GivenQuantity(), 28);
    EXPECT_TRUE(Stored.GetItem(1).Parts().first()->ExpiryDate.isValid());
    EXPECT_EQ(Stored.GetItem(2).MKB(), "E78.0");
    EXPECT_EQ(Stored.PatientBookletNo(), "0001025");
    EXPECT_GT(Fund, 0);
    EXPECT_EQ(Stored.PatientTotal(), Patient);
    EXPECT_EQ(Stored.ReimbursationTotal(), Fund);
    EXPECT_TRUE(Stored.IsTicketPrinted());
    EXPECT_EQ(FundStock("CF101"), Stock - 30);
    ASSERT_EQ(Desk.Receipts().size(), 1u);
    EXPECT_EQ(Desk.Receipts().back().Total, Patient + Fund);

    TSalesNZOKForm List;
    TDataSet& Rows = *Find<TGrid>(List, "dgrSales")->DataSet();
    ASSERT_TRUE(Rows.Locate("SALE_ID", Stored.ID()));
    EXPECT_EQ(Rows["SALE_TOTAL_DISCOUNTED"].AsCurrency(), Patient);
    EXPECT_EQ(Rows["REIMBURSATION_TOTAL"].AsCurrency(), Fund);
}

TEST_F(PrescriptionEditor, ABlankThatWaitedOverNightIsOfTheDayOnWhichItIsFilled)
{
    EXPECT_TRUE(CheckN18DeviceBeforeSale());
    std::optional<TSaleNZOKEditDlgForm> Editor;
    {
        const QScopedValueRollback Yesterday(
            ProgramClock, std::function([] { return QDateTime::currentDateTime().addDays(-1); }));
        Editor.emplace();
    }
    Answers.Do([&](TForm&) {
        FillHead(*Editor, NewPatient);
        FillLine(*Editor, "I10", "CF101", "30");
        Confirm();
    });
    EXPECT_TRUE(Editor->Execute());
    const auto Stored = LoadPrescription(LastSale());
    EXPECT_EQ(Stored->SaleDate().date(), N18Date());
    EXPECT_EQ(Stored->PrescriptionDate(), N18Date());
}

TEST_F(PrescriptionEditor, AListThatIsAppliedMeanwhileBringsItsPricesBeforeTheSale)
{
    EXPECT_TRUE(Serve([&](TSaleNZOKEditDlgForm& Editor) {
        FillHead(Editor, NewPatient);
        FillLine(Editor, "I10", "CF101", "30");
        const Currency Whole =
            Editor.Prescription().PatientTotal() + Editor.Prescription().ReimbursationTotal();
        for (const char* List : {"ARTICLE_NZOK", "NHIF_ART_NZOK_HIST"})
            Change(
                QString("UPDATE %1 SET REINBURSEMENT = 1, MAX_PATIENT_PRICE = 99 WHERE NZOK_CODE = 'CF101'")
                    .arg(List));
        EXPECT_THAT(Told(Confirm), Says("нови цени на НЗОК"));
        EXPECT_EQ(Editor.Prescription().ReimbursationTotal(), Currency(1));
        EXPECT_EQ(Editor.Prescription().PatientTotal(), Whole - 1);
        Confirm();
    }));
    EXPECT_EQ(LoadPrescription(LastSale())->ReimbursationTotal(), Currency(1));
}

TEST_F(PrescriptionEditor, BadInputIsNamedKeepsTheFocusAndLeavesWhatWasEntered)
{
    Change("UPDATE ARTICLE_NZOK SET IS_DIVISIBLE = 'F' WHERE NZOK_CODE = 'CF115'");
    EXPECT_TRUE(Serve([&](TSaleNZOKEditDlgForm& Editor) {
        FillHead(Editor, NewPatient);
        FillLine(Editor, "I10", "CF101", "30");
        EnterTo(Editor, "edMKB");
        const auto Refuses = [&](const QString& Typed, const QString& Reason, const QString& Field) {
            EXPECT_THAT(Told([&] { Scan(Typed); }), Says(Reason));
            EXPECT_EQ(Focused(Editor), Field) << qPrintable(Typed);
        };
        Refuses("X99", "не е в списъка на НЗОК", "edMKB");
        Scan("I10");
        Refuses("ZZ999", "Няма лекарство с код", "edArticle");
        Refuses("CF141", "при диагноза I10", "edArticle");
        Refuses("CF101", "вече е в рецептата", "edArticle");
        Scan("CF115");
        Refuses("0", "не е количество", "edQuantity");
        Refuses(AspirinCode, "Довършете полетата преди лекарство 3", "edQuantity");
        Refuses("10", "само в цели опаковки", "edQuantity");
        EXPECT_THAT(Told(Confirm), Says("Не е въведено предписано количество за лекарство 2"));
        EXPECT_EQ(Focused(Editor), "edQuantity");

        Answers.Click("acCancel"); // closes the window with the lots
        Scan("28");
        Return(Editor);
        EXPECT_EQ(Editor.Prescription().GetItem(1).PrescribedQuantity(), 0);
        Told([] { Press(Qt::Key_F8); }, mrYes);
        EXPECT_EQ(Editor.Prescription().Items().size(), 1);
        Confirm();
    }));
    EXPECT_EQ(There(QString("SELECT SUM(GIVEN_QUANTITY) FROM SALE_ITEM WHERE SALE_ID = %1").arg(LastSale())),
              30);
}

TEST_F(PrescriptionEditor, ABrokenRuleLeadsToItsField)
{
    EXPECT_FALSE(Serve([&](TSaleNZOKEditDlgForm& Editor) {
        FillLine(Editor, "I10", "CF101", "30");
        Told(Confirm);
        EXPECT_EQ(Focused(Editor), "edDoctorUIN");
        Answers.CloseWith(mrNo);
        Answers.CloseWith(mrOk);
        Press(Qt::Key_Escape);
    }));
    EXPECT_EQ(NewSales(), 0);
}

TEST_F(PrescriptionEditor, TheNextPartOfAChronicOneBringsHeadAndLines)
{
    const int PartA = There("SELECT MAX(ID) FROM SALE WHERE CUSTOMER_ID = 27").toInt();
    Answers.Do([&](TForm& Editor) {
        QCoreApplication::processEvents();
        EXPECT_FALSE(Find<QWidget>(Editor, "edPatientEGN")->isEnabled());
        EXPECT_FALSE(Find<QWidget>(Editor, "edMKB")->isEnabled());
        Confirm();
    });
    ASSERT_TRUE(OpenNextChronicPart(PartA));

    TPrescription First, Next;
    First.Load(PartA);
    Next.Load(LastSale());
    EXPECT_EQ(Next.PartID(), 2);
    EXPECT_EQ(Next.PrescriptionPeriod(), 45);
    EXPECT_EQ(Next.PrescriptionDate(), First.PrescriptionDate());
    EXPECT_EQ(Next.DispDatePrevPart(), First.SaleDate().date());
    EXPECT_EQ(Next.Customer.ID(), 27);
    EXPECT_EQ(Next.Items().size(), 2);
    EXPECT_EQ(Next.ReimbursationTotal(), First.ReimbursationTotal());
}

TEST_F(PrescriptionEditor, AProtocolIsFoundByItsNumberAndEarlierLinesAreTakenAgain)
{
    EXPECT_TRUE(Serve([&](TSaleNZOKEditDlgForm& Editor) {
        FillHead(Editor, ProtocolPatient);
        EnterTo(Editor, "cbxProtocolType");
        Press(Qt::Key_Down);
        Press(Qt::Key_Return);
        Scan("4417");
        EXPECT_EQ(Editor.Prescription().ProtocolDate(),
                  There("SELECT BEGIN_DATE FROM PATIENT_PROTOCOL WHERE PROTOCOL_NO = '4417'").toDate());
        Answers.Do([](TForm& Earlier) {
            EXPECT_EQ(Find<TGrid>(Earlier, "dgrData")->DataSet()->Field("NZOK_CODE1").AsString(), "NF110");
            Press(Qt::Key_Return);
        });
        Press(Qt::Key_Insert, Qt::ControlModifier);
        Return(Editor);
        EXPECT_EQ(Editor.Prescription().GetItem(0).MKB(), "F20.0");
        Confirm();
    }));
    EXPECT_EQ(
        There(
            QString("SELECT COUNT(*) FROM PRESCRIPTION_PROTOCOL WHERE PRESCRIPTION_ID = %1").arg(LastSale())),
        1);
}

TEST_F(PrescriptionEditor, AfterItsReceiptOnlyHeadDiagnosisAndDaysChange)
{
    ASSERT_TRUE(Serve([&](TForm& Editor) {
        FillHead(Editor, NewPatient);
        FillLine(Editor, "I10", "CF101", "30");
        Confirm();
    }));
    EXPECT_TRUE(Serve(
        [&](TForm& Editor) {
            for (const char* Locked :
                 {"edArticle", "edQuantity", "edUnitSalePrice", "edTO", "edTotalTO", "cbxPaymentType"})
                EXPECT_FALSE(Find<QWidget>(Editor, Locked)->isEnabled()) << Locked;
            EnterTo(Editor, "edItemPeriod");
            Type("28");
            Confirm();
        },
        LastSale()));
    EXPECT_EQ(There("SELECT FIRST 1 PERIOD FROM PRESCRIPTION_ITEM ORDER BY ID DESC"), 28);
    EXPECT_EQ(Desk.Receipts().size(), 1u);
}

TEST_F(PrescriptionEditor, TheLaterOfTwoWorkstationsDistributesAnewOrLeavesNothing)
{
    const QString Stranger = "7501020018";
    int Lot = -1;
    EXPECT_TRUE(Serve([&](TSaleNZOKEditDlgForm& Editor) {
        FillHead(Editor, NewPatient);
        Find<QLineEdit>(Editor, "edPatientEGN")->setFocus();
        Press(Qt::Key_A, Qt::ControlModifier);
        Answers.Click("Yes"); // adds the new patient
        Answers.Do([](TForm& Patient) {
            EnterText(Find<QWidget>(Patient, "edName"), "Нова Пациентка");
            EnterText(Find<QWidget>(Patient, "edBookletNo"), "0004242");
            Confirm();
        });
        Scan(Stranger);
        Return(Editor);
        FillLine(Editor, "I10", "CF101", "30");
        Lot = Editor.Prescription().GetItem(0).Parts().first()->DeliveryItemID;
        AtAnotherWorkstation([&] {
            TPrescription Other; // sells all that is left of the lot
            Other.Customer.Load(27);
            Other.Doctor.Load(1);
            TPrescriptionItem& Line = Other.GetItem(0);
            Line.SetArticle(ArticleOf("CF101"));
            Line.SetPrescribedQuantity(Left(Lot));
            Line.SetGivenQuantity(Left(Lot));
            Line.AutoDistributeQuantityFromLot(false, false, Lot);
            Line.SetDefaultUnitSalePrice();
            Other.Recalculate();
            Other.AssignNextPrescriptionNo();
            Other.Save();
        });

        Answers.CloseWith(mrOk);
        Answers.Click("acCancel");
        Confirm();
        Return(Editor);
        EXPECT_EQ(NewSales(), 1);
        EXPECT_TRUE(Desk.Receipts().empty());

        Answers.CloseWith(mrOk);
        Answers.Click("acOK");
        Answers.CloseWith(mrOk); // says that the prescription got another number
        Confirm();
    }));
    EXPECT_EQ(NewSales(), 2);
    EXPECT_EQ(Left(Lot), 0);
    const auto Later = LoadPrescription(There("SELECT MAX(ID) FROM SALE WHERE CUSTOMER_ID <> 27").toInt());
    EXPECT_EQ(std::tuple(Later->Customer.PatientEGN(), Later->PatientBookletNo(),
                         Later->GetItem(0).GivenQuantity()),
              std::tuple(Stranger, "0004242", 30));
    EXPECT_FALSE(Later->PrescriptionNoExists());
}

TEST_F(PrescriptionEditor, WhatACalculatorSoldGetsItsPeopleAndKeepsItsMoney)
{
    ASSERT_TRUE(Serve([&](TForm& Editor) {
        FillHead(Editor, ChronicPatient);
        FillLine(Editor, "E78.0", "CF141", "30");
        Confirm();
    }));
    const int SaleID = LastSale();
    const Currency Paid = LoadPrescription(SaleID)->PatientTotal();
    Change("UPDATE SALE SET CUSTOMER_ID = 0 WHERE ID = :ID", {{"ID", SaleID}});
    Change("UPDATE PRESCRIPTION SET DOCTOR_ID = 0, PATIENT_BOOKLET_ID = -1 WHERE ID = :ID", {{"ID", SaleID}});
    Change("UPDATE PATIENT SET DISCOUNT_NZOK = 10 WHERE ID = 25");
    const QString Card = "5901234123457"; // looks like a maker's code
    Change("UPDATE CUSTOMER SET BARCODE = :CODE WHERE ID = 25", {{"CODE", Card}});
    // The fund would pay less for him now, since this limits what it pays for a pump's consumables.
    General.SetReimbursationLimitInsulinSetsAndTanks(1);
    for (const QString Table : {"NHIF_ART_NZOK_HIST", "ARTICLE_NZOK"})
        Change("UPDATE " + Table +
               " SET PRODUCT_GROUP_ID = 2, MEDICAL_ARTICLE_TYPE_ID = 5 WHERE NZOK_CODE = 'CF141'");

    EXPECT_TRUE(Serve(
        [&](TForm& Editor) {
            FillHead(Editor, Card);
            Answers.Click("Yes");
            Confirm();
            Return(Editor);
            EXPECT_TRUE(Answers.Seen().last().contains("вече не могат да се променят"));
            Answers.Click("No");
            Confirm();
        },
        SaleID));
    const auto Completed = LoadPrescription(SaleID);
    EXPECT_EQ(std::tuple(Completed->Customer.ID(), Completed->Doctor.ID()), std::tuple(25, 1));
    EXPECT_EQ(Completed->PatientBookletNo(), "0001025");
    EXPECT_EQ(Completed->PatientTotal(), Paid);
}

TEST_F(PrescriptionEditor, APackThatIsScannedOverAStoredPrescriptionIsTold)
{
    ASSERT_TRUE(Serve([&](TForm& Editor) {
        FillHead(Editor, ChronicPatient);
        FillLine(Editor, "E78.0", "CF141", "30");
        Confirm();
    }));
    Serve(
        [&](TForm& Editor) {
            EXPECT_THAT(Told([&] { ScanAt(Editor, AspirinCode); }), Says(AspirinCode));
            Press(Qt::Key_Escape);
        },
        LastSale());
}

TEST_F(PrescriptionEditor, APatientBringsHisDiscountAndTakesItAway)
{
    Change("UPDATE PATIENT SET DISCOUNT_NZOK = 10 WHERE ID = 27");
    EXPECT_TRUE(Serve([&](TSaleNZOKEditDlgForm& Editor) {
        FillHead(Editor, ChronicPatient);
        FillLine(Editor, "E78.0", "CF141", "30");
        EXPECT_EQ(Editor.Prescription().PatientTotal(), Currency(5.22));
        Editor.SetCustomer(25);
        EXPECT_EQ(Editor.Prescription().PatientTotal(), Currency(5.8));

        Press(Qt::Key_F4);
        Scan("50");
        EXPECT_EQ(Editor.Prescription().PatientTotal(), Currency(2.9));
        Scan("4"); // the sum that he shall pay
        EXPECT_EQ(Editor.Prescription().PatientTotal(), Currency(4));
        EXPECT_EQ(Editor.Prescription().ReimbursationTotal(), Currency(5.8));
        Confirm();
    }));
}

TEST_F(PrescriptionEditor, ALotIsScannedOrMadeOnTheSpot)
{
    AppOptions->SetAllowDIBC(true);
    const int Scanned = LoadLots({.ArticleID = ArticleOf("CF110"), .Store = TLotStore::Fund}).last().ID;
    const int Had = Left(Scanned), Stock = FundStock("CF115");
    EXPECT_TRUE(Serve([&](TSaleNZOKEditDlgForm& Editor) {
        FillHead(Editor, NewPatient);
        EnterTo(Editor, "edMKB");
        Scan("I10");
        Scan(QString("$%1").arg(Scanned));
        Scan("28");

        EnterTo(Editor, "edMKB");
        Answers.Do([](TForm&) {
            Scan("CF115");
            Confirm();
        });
        Press(Qt::Key_F2, Qt::ControlModifier);
        Return(Editor);
        EXPECT_EQ(Editor.Prescription().GetItem(1).GivenQuantity(), 28);
        Confirm();
    }));
    EXPECT_EQ(Left(Scanned), Had - 28);
    EXPECT_EQ(FundStock("CF115"), Stock); // all of the new lot was taken
}

TEST_F(PrescriptionEditor, GoodsOfTheFreeStoreMoveToTheFundOrTheSaleWaits)
{
    General.SetUseGeneralStoreForNZOK(true);
    const int Medicine = ArticleOf("CF101");
    Change(R"(UPDATE DELIVERY_ITEM SET IS_NOT_FOR_SALE = 'T' WHERE ARTICLEID = :ID)", {{"ID", Medicine}});
    const int Free = AddLot(Medicine, "F1", 60, Currency(6));
    EXPECT_TRUE(Serve([&](TForm& Editor) {
        FillHead(Editor, NewPatient);
        FillLine(Editor, "I10", "CF101", "30");
        EXPECT_THAT(Told(Confirm, mrNo), Says("от склада за свободна продажба"));
        EXPECT_EQ(Left(Free), 60);
        Told(Confirm, mrYes);
    }));
    EXPECT_EQ(Left(Free), 30);
    EXPECT_TRUE(LoadPrescription(LastSale())->GetNonNZOKDeliveryItemsList().isEmpty());
}

TEST_F(PrescriptionEditor, AnotherDayBringsItsPricesAndADayWithoutAPeriodIsRefused)
{
    N18Mode = false;
    Change("UPDATE NHIF_ART_NZOK_HIST SET REINBURSEMENT = 1 WHERE NZOK_CODE = 'CF141'");
    EXPECT_FALSE(Serve([&](TSaleNZOKEditDlgForm& Editor) {
        FillLine(Editor, "E78.0", "CF141", "30");
        auto& Day = *Find<QDateTimeEdit>(Editor, "dtpSaleDate");
        const QDate Earlier = QDate::currentDate().addMonths(-2);
        Day.setDate(Earlier);
        EXPECT_EQ(Editor.Prescription().ReimbursationTotal(), Currency(1));
        EXPECT_THAT(Told([&] { Day.setDate(Earlier.addYears(-3)); }), Says("преди първия период"));
        EXPECT_THAT(Told([&] { Day.setDate(Earlier.addYears(3)); }), Says("след периодите"));
        EXPECT_EQ(std::pair(Day.date(), Editor.Prescription().SaleDate().date()),
                  std::pair(Earlier, Earlier));
        Told([] { Press(Qt::Key_Escape); }, mrNo);
    }));
}

TEST_F(PrescriptionEditor, WithoutTheRightAStoredOneIsOnlyReadAndItsBlankPrinted)
{
    Change("DELETE FROM LICENCE WHERE OBJECT_ID = 2332");
    EXPECT_FALSE(Serve(
        [&](TForm& Editor) {
            for (const QLineEdit* Field : Editor.findChildren<QLineEdit*>())
                EXPECT_FALSE(Field->isEnabled()) << qPrintable(Field->objectName());
            EXPECT_THAT(Told([] { Press(Qt::Key_F12); }, mrCancel), Says("ЕГН на получателя"));
        },
        GetMaxValue("ID", "PRESCRIPTION")));
}

TEST_F(PrescriptionEditor, StockOfAnotherCodeIsMovedToAMedicineOfTheDiagnosisWhichTheLineTakes)
{
    const int Before = FundStock("CF101");
    Serve([&](TSaleNZOKEditDlgForm& Editor) {
        FillHead(Editor, NewPatient);
        EnterTo(Editor, "edMKB");
        Scan("I10");
        Answers.Do([](TForm& Transfer) {
            Find<QCheckBox>(Transfer, "cbUseNameFilter")->setChecked(false);
            ASSERT_TRUE(
                Find<TGrid>(Transfer, "dgrSrcArticle")->DataSet()->Locate("ARTICLE_NZOK_CODE", "CF102"));
            Press(Qt::Key_Return);
            TDataSet& Offered = *Find<TGrid>(Transfer, "dgrDestArticle")->DataSet();
            EXPECT_FALSE(Offered.Locate("NZOK_CODE", "NF110"));
            ASSERT_TRUE(Offered.Locate("NZOK_CODE", "CF101"));
            Press(Qt::Key_Return);
            Confirm();
        });
        Press(Qt::Key_M, Qt::ControlModifier | Qt::ShiftModifier);
        EXPECT_EQ(Editor.Prescription().GetItem(0).Article.ID(), ArticleOf("CF101"));
        EXPECT_EQ(Focused(Editor), "edQuantity");
    });
    EXPECT_EQ(FundStock("CF101"), Before + 30);
}

TEST_F(PrescriptionEditor, WhatIsShortComesFromALinkedArticle)
{
    Change("UPDATE DELIVERY_ITEM SET IS_NOT_FOR_SALE = 'T' WHERE ARTICLEID = :ID",
           {{"ID", ArticleOf("CF101")}});
    const int Linked = FundStock("CF102");
    EXPECT_TRUE(Serve([&](TSaleNZOKEditDlgForm& Editor) {
        FillHead(Editor, NewPatient);
        EnterTo(Editor, "edMKB");
        Scan("I10");
        Scan("CF101");
        EXPECT_THAT(Told([] { Scan("60"); }), Says("Недостатъчно количество"));

        for (const char* Code : {"CF101", "CF102"})
            Change("INSERT INTO NHIF_MAPPING VALUES (:CODE, 'ЕДИН')", {{"CODE", Code}});
        Answers.Do([](TForm& Transfer) {
            for (const char* Step : {"acAddPack", "acConfirm"})
                Find<TAction>(Transfer, Step)->Execute();
        });
        Answers.Click("acOK");
        Scan("60");
        Return(Editor);
        const TPrescriptionItem& Line = Editor.Prescription().GetItem(0);
        EXPECT_EQ(std::pair(Line.PrescribedQuantity(), Line.GivenQuantity()), std::pair(60, 30));

        General.SetNHIFAutoConfirmI10Transfer(false);
        Answers.Click("acCancel"); // proposes only what is missing
        Press(Qt::Key_F2, Qt::ShiftModifier);
        Return(Editor);
        EXPECT_EQ(std::pair(Line.GivenQuantity(), Line.AvailableQuantity()), std::pair(30, 30));
        General.SetNHIFAutoConfirmI10Transfer(true);
        Press(Qt::Key_F2, Qt::ShiftModifier);
        Return(Editor);
        EXPECT_EQ(std::pair(Line.GivenQuantity(), Line.AvailableQuantity()), std::pair(60, 60));
        Confirm();
    }));
    EXPECT_EQ(FundStock("CF102"), Linked - 60);
}
