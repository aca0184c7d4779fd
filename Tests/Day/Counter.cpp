#include "Tests/Day/Day.h"

#include "Src/counter/closing/SaleHost.h"
#include "Src/nzok-prescriptions/model/Prescription.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Peers/chain/ChainFixture.h"
#include "Tests/Peers/partners/RobotServer.h"

#include <QComboBox>
#include <QProcess>

namespace {

const QString DoctorUIN = "0100010001";

TTakings SharesOf(TForm& Editor)
{
    const auto& Blank = dynamic_cast<TPrescription&>(dynamic_cast<TSaleHost&>(Editor).Document());
    EXPECT_GT(Blank.ReimbursationTotal(), 0);
    return {.Cash = Blank.PatientTotal(), .Fund = Blank.ReimbursationTotal()};
}

} // namespace

void Day::Took(const TTakings& Takings)
{
    Noted << Takings;
    EXPECT_EQ(Desk.Receipts().size(), Noted.size());
}

void Day::SellPacks(const QString& Code, int Packs)
{
    Currency Total;
    Answers.Do([&](TForm& Editor) {
        for (int Pack = 0; Pack < Packs; ++Pack)
            Scan(Code);
        Total = Shown(Editor, "lblRedText");
        Press(Qt::Key_F3);
    });
    InList("acDirectSales", "acAdd");
    Took({.Cash = Total});
}

int Day::SellForCash()
{
    SellPacks(TervadolCode, 2);
    EXPECT_EQ(Noted.last().Cash, 9) << "at the price of this morning";
    return LastSale();
}

int Day::SellByCard()
{
    Answers.Do([](TForm& Editor) {
        Scan(TervadolCode);
        Find<QWidget>(Editor, "cbxPaymentType")->setFocus();
        Press(Qt::Key_Down);
        Press(Qt::Key_F3);
    });
    InList("acDirectSales", "acAdd");
    Took({.Card = Currency(4.5)});
    return LastSale();
}

void Day::SellAVerifiedPackForMixedPayment()
{
    Currency Total;
    Answers.Do([&](TForm& Editor) {
        Reply("само срещу рецепта");
        Reply("Състояние: отпусната");
        Scan(SamplePackCode("DAY1"));
        Return(Editor);
        Scan(IbrelanCode);
        Total = Shown(Editor, "lblRedText");
        Find<QWidget>(Editor, "cbxPaymentType")->setFocus();
        Press(Qt::Key_End);
        Answers.Do([](TForm&) {
            GoTo("edCash");
            Type("5");
            Confirm();
        });
        Press(Qt::Key_F3);
    });
    InList("acDirectSales", "acAdd");
    Took({.Cash = 5, .Card = Total - 5});
    EXPECT_EQ(Gateway->Verification.StateOf(SampleProductCode, "DAY1"), "SUPPLIED");
}

// The card has 120 points at 0.03 each. The pharmacy belongs to a chain only during this sale, since a
// chain's pharmacies get the fund's lists in another way.
void Day::SellForPoints()
{
    const QString Card = "7700000012";
    TTestChain Chain;
    GeneralOptions->SetLoyaltyProgramIsActive(true);
    Currency Total;
    Answers.Do([&](TForm& Editor) {
        Scan(Card);
        Scan(IbrelanCode);
        Total = Shown(Editor, "lblRedText") - Currency(3.6);
        Reply("Сигурни ли сте", mrYes);
        Answers.Click("acOk"); // takes all points
        RunAction(Editor, "acPointsToDiscountConversion");
        EXPECT_EQ(Shown(Editor, "lblRedText"), Total);
        Return(Editor);
        Press(Qt::Key_F3);
        Answers.CloseWith(mrOk); // shows the points that are left
    });
    InList("acDirectSales", "acAdd");
    GeneralOptions->Load();
    Took({.Cash = Total});
    EXPECT_EQ(Chain.Cards[Card].Points, std::floor(Total.ToDouble())) << "a new one for each lev";
}

void Day::SellFromTheRobot()
{
    TRobotServer Robot;
    GeneralOptions->SetGollmannLinkBaseURL(Robot.Address());
    GeneralOptions->SetGollmannLinkActive(true);
    SellPacks(TervadolCode, 2);
    GeneralOptions->Load();
    const int Output = AppOptions->GollmannDefaultDestNumber();
    EXPECT_EQ(Robot.Outputs(), QList({TRobotServer::TOutput{QByteArray::number(Tervadol), 2, Output}}));
}

// Another workstation takes the lists over. It is this program, started once more (Office.cpp).
void Day::SellWhileTheFundsListsChange()
{
    QProcessEnvironment Place = QProcessEnvironment::systemEnvironment();
    Place.insert("DAY_PHARMACY", AppOptions->DatabaseFolder());
    QProcess Office;
    Office.setProcessEnvironment(Place);
    Office.setProcessChannelMode(QProcess::ForwardedChannels);
    Office.start(QCoreApplication::applicationFilePath(), {"--gtest_brief=1", "--gtest_filter=Office.*"});
    for (int Customer = 0; Customer < 12 && Office.state() != QProcess::NotRunning; ++Customer) {
        SellPacks("3809990000055", 1);
        Office.waitForFinished(150);
    }
    Office.waitForFinished(-1);
    EXPECT_EQ(Office.exitCode(), 0);
}

void Day::FillAPaperPrescription()
{
    TTakings Shares;
    Answers.Do([&](TForm& Editor) {
        GoTo("edAmbSheetNo", Qt::Key_Return);
        for (const QString& Text : QStringList{"700101", "1", DoctorUIN, "5504129518"})
            Scan(Text);
        for (const QStringList& Line : {QStringList{"I10", "CF101"}, QStringList{"E78.0", "CF141"}}) {
            GoTo("edMKB", Qt::Key_Return);
            Scan(Line[0]);
            Scan(Line[1]);
            Answers.Do([](TForm&) { Confirm(); }); // takes the proposed lots
            Scan("30");
            Return(Editor);
            Scan("30"); // days of therapy
        }
        Shares = SharesOf(Editor);
        EXPECT_EQ(Shown(Editor, "lblPatientTotal"), Shares.Cash);
        Confirm();
    });
    InList("acNZOKSales", "acAdd");
    Took(Shares);
}

void Day::FillAnElectronicPrescription()
{
    TTakings Shares;
    Answers.Do([&](TForm& Lookup) {
        Scan(THealthSystem::FundNRN);
        Answers.Do([&](TForm& Editor) {
            QCoreApplication::processEvents();
            Return(Editor);
            Shares = SharesOf(Editor);
            Reply("Успешна регистрация");
            Confirm();
        });
        Press(Qt::Key_Return);
        Lookup.close();
    });
    Menu("acNHISEPrescription");
    Took(Shares);
    for (const double Left : Gateway->Health.Remaining(THealthSystem::FundNRN))
        EXPECT_EQ(Left, 0);
}

void Day::ServeAVeteran()
{
    TTakings Shares;
    Answers.Do([&](TForm& Editor) {
        Scan(There("SELECT EGN FROM PATIENT WHERE ID = 19").toString());
        GoTo("edDoctorUIN");
        Scan(DoctorUIN);
        GoTo("edAmbSheetNo");
        Scan("700102");
        Scan("1");
        Press(Qt::Key_F2);
        Scan(There("SELECT BARCODE1 FROM ARTICLE JOIN ARTICLE_NZOK USING (ID) WHERE NZOK_CODE = 'JK102'")
                 .toString());
        Return(Editor);
        Shares = {.Cash = Shown(Editor, "lblRedText"),
                  .State = GridRows(Editor, "dgrSaleItems")["RZOK_TOTAL"].AsCurrency()};
        Press(Qt::Key_F3);
    });
    InList("acDirectSales", "acAddVetSale");
    Took(Shares);
}

void Day::DispenseAControlledDrug()
{
    Currency Total;
    Answers.Do([&](TForm& Editor) {
        for (const QString& Text :
             QStringList{"", "", "0077001", DoctorUIN, "4803149910", "3809990000642", "20"})
            Scan(Text);
        Total = Shown(Editor, "edPatientTotal");
        Confirm();
    });
    InList("acDirectSales", "acAddDrugSale");
    Took({.Cash = Total});
}

void Day::SellWholesale()
{
    const QVariant InvoiceNo = There("SELECT NEXT_INVOICE_NO FROM COMPANY_DATA");
    GeneralOptions->SetWholeSalerMode(true);
    Choose(There("SELECT ID FROM INVOICE WHERE BULSTAT = '999900187'").toInt());
    Answers.Do([](TForm&) {
        for (int Pack = 0; Pack < 3; ++Pack)
            Scan(TervadolCode);
        Confirm();
    });
    Answers.Do([this](TForm& Finish) {
        EXPECT_EQ(Shown(Finish, "lblTotal"), Currency(12.15)) << "less the buyer's 10 %";
        Answers.Do([](TForm& Preview) { Preview.close(); });
        RunAction(Finish, "acInvoice");
        RunAction(Finish, "acOk");
    });
    InList("acDirectSales", "acAdd");
    GeneralOptions->SetWholeSalerMode(false);
    Took({.Cash = Currency(12.15)});
    EXPECT_EQ(There("SELECT FIRST 1 INVOICE_NO FROM SALE ORDER BY ID DESC").toLongLong(),
              InvoiceNo.toLongLong());
}

void Day::TakeAPackBack(int SaleID)
{
    const int Before = Stock(Tervadol);
    Answers.Click("acConfirm"); // takes the next number
    Answers.Do([&](TForm&) {
        GoTo("edSale");
        Type(There(QString("SELECT DOCUMENT_NO FROM SALE WHERE ID = %1").arg(SaleID)).toString());
        Confirm();
    });
    Answers.Do([this](TForm& Note) {
        Find<TGrid>(Note, "dgrItems")->SetCurrentField("DELTA_QUANTITY");
        Type("-1");
        Answers.Click("acOk"); // the reason for the credit note
        Reply("наличната сума");
        Confirm();
    });
    Menu("acDirectSaleCorrection");
    Took({.Cash = Currency(-4.5)});
    EXPECT_EQ(Stock(Tervadol), Before + 20);
}

// The money is given back in cash, however it was paid.
void Day::Storno(int SaleID)
{
    TForm& Sales = Open("acDirectSales");
    ASSERT_TRUE(GridRows(Sales, "dgrSales").Locate("SALE_ID", SaleID));
    Answers.Do([this](TForm& Note) {
        Reply("всички позиции", mrYes);
        Press(Qt::Key_Return, Qt::ShiftModifier);
        Return(Note);
        Answers.Click("acOk"); // the reason for the credit note
        Reply("наличната сума");
        Confirm();
    });
    RunAction(Sales, "acStornSale");
    Took({.Cash = Currency(-4.5)});
}
