#include "Src/nzok-dialogs/list/SalesNZOKForm.h"
#include "Src/nzok-prescriptions/model/NZOKDistribution.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Tests/Src/nzok-dialogs/editor/FundCounter.h"

using PrescriptionEditor = TFundCounterTest;

TEST_F(PrescriptionEditor, ThreeLinesByKeysAloneAgreeInWindowRowsAndReceipt)
{
    const int Stock = FundStock("CF101");
    Currency Patient, Fund;
    EXPECT_TRUE(Serve([&](TSaleNZOKEditDlgForm& Editor) {
        FillHead(Editor, NewPatient);
        FillLine(Editor, "и10", "цф101", "30"); // under the Bulgarian layout
        FillLine(Editor, "", "CF115", "1/");    // the diagnosis of the line above; in packs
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
        Refuses(AspirinCode, "не е количество", "edQuantity");
        Refuses("10", "само в цели опаковки", "edQuantity");
        EXPECT_THAT(Told(Confirm), Says("няма отпуснато количество"));
        EXPECT_EQ(Focused(Editor), "edQuantity");

        Answers.Click("acCancel"); // of the lots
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
        Answers.Do([](TForm& Question) { Question.CloseWith(mrNo); });
        Answers.Do([](TForm& Annulled) { Annulled.CloseWith(mrOk); });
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
        EXPECT_EQ(Editor.Prescription().ProtocolDate(), QDate::currentDate().addDays(-40));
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
    const auto Fill = [&](TSaleNZOKEditDlgForm& Editor) {
        FillHead(Editor, NewPatient);
        FillLine(Editor, "I10", "CF101", "30");
    };
    int Lot = -1;
    EXPECT_TRUE(Serve([&](TSaleNZOKEditDlgForm& Editor) {
        Fill(Editor);
        Lot = Editor.Prescription().GetItem(0).Parts().first()->DeliveryItemID;
        TPrescription Other; // takes all that the lot has
        Other.Customer.Load(27);
        Other.Doctor.Load(1);
        TPrescriptionItem& Line = Other.GetItem(0);
        Line.SetArticle(ArticleOf("CF101"));
        Line.SetPrescribedQuantity(Left(Lot));
        Line.SetGivenQuantity(Left(Lot));
        Line.AutoDistributeQuantityFromLot(false, false, Lot);
        Line.SetDefaultUnitSalePrice();
        Other.Recalculate();
        Other.Save();

        Answers.Do([](TForm& Told) { Told.CloseWith(mrOk); });
        Answers.Click("acCancel");
        Confirm();
        Return(Editor);
        EXPECT_EQ(NewSales(), 1);
        EXPECT_TRUE(Desk.Receipts().empty());

        Answers.Do([](TForm& Told) { Told.CloseWith(mrOk); });
        Answers.Click("acOK");
        Confirm();
    }));
    EXPECT_EQ(NewSales(), 2);
    EXPECT_EQ(Left(Lot), 0);
    EXPECT_EQ(
        There(
            "SELECT SUM(I.GIVEN_QUANTITY) FROM SALE S JOIN SALE_ITEM I ON I.SALE_ID = S.ID WHERE S.CUSTOMER_ID = 25"),
        30);
}
