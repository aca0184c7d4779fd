#include "Src/core/ProgramClock.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/fiscal/communicator/ScriptRunner.h"
#include "Src/fiscal/documents/Storno.h"
#include "Src/fiscal/Fiscal.h"
#include "Src/fiscal/receipts/ReceiptNote.h"
#include "Src/fiscal/records/DeviceRegister.h"
#include "Tests/Src/fiscal/receipts/Counter.h"
#include "Tests/Support/Keys.h"

#include <QScopedValueRollback>
#include <QTest>

using testing::HasSubstr;

namespace {

class Settling : public TCounterTest {
protected:
    // Leaves everything as after a power cut: the note of the receipt, and the device at this step of it.
    void Cut(int Steps)
    {
        Unprint();
        TReceiptNote{
            .DocumentID = Sale.DocumentID, .DeviceSerial = "DT000001", .LastDocumentNo = Till.DocumentNo()}
            .Write();
        const std::function<bool()> Receipt[] = {
            [&] { return Till.Open(TTill::Sale, Document.N18UNP()) && Till.Sell("Бинт", "Б", 5, 1); },
            [&] { return Till.Pay("D", 2); },
            [&] { return Till.Pay("P", 3); },
            [&] { return Till.Close(); },
        };
        for (int Step = 0; Step < Steps; ++Step)
            ASSERT_TRUE(Receipt[Step]());
    }

    TCashDesk Desk;
    TTill& Till = Desk.Device->Till;
};

} // namespace

TEST_F(Settling, TheNextCheckFindsOutHowAReceiptEnded)
{
    const struct {
        int Steps;
        QStringList Answers;
        const char* Stored;
    } Cases[] = {{0, {"OK"}, "F 0"}, {1, {"OK"}, "F 0"},  {2, {"OK"}, "T 1"},
                 {3, {"OK"}, "T 2"}, {4, {"Yes"}, "T 3"}, {4, {"No", "OK"}, "F 0"}};
    for (const auto& Case : Cases) {
        SCOPED_TRACE(Case.Steps);
        Cut(Case.Steps);
        EXPECT_REFUSAL(ChangeDatabase({}, [&] { NoteOwedReceipt(Sale.DocumentID); }),
                       "Бонът към този документ се отпечатва")
            << "a till that stores the sale meanwhile would print it once more";
        for (const QString& Answer : Case.Answers)
            Answers.Click(Answer);
        EXPECT_TRUE(CheckN18DeviceBeforeSale());
        EXPECT_EQ(Stored(), Case.Stored);
        EXPECT_EQ(Till.Mode(), TTill::Closed);
        EXPECT_EQ(Notes(), QString(Case.Stored) == "F 0") << "it is told of again";
    }
    EXPECT_THAT(Answers.Last(), HasSubstr(Document.N18UNP().toStdString()));
    EXPECT_THAT(Answers.Last(), HasSubstr("отпечатайте бона с F3"));
}

TEST_F(Settling, SalesThatWereCutOffBeforeTheirReceiptsAreNamedOnceADayUntilTheyHaveThem)
{
    const int Deleted = 9001,
              Other = GetQueryValue("SELECT MIN(ID) FROM SALE WHERE SALE_TYPE_ID = 1").toInt();
    Change("UPDATE SALE SET IS_TICKET_PRINTED = 'F', DOCUMENT_NO = 4321 WHERE ID = :ID", {{"ID", Other}});
    ChangeDatabase({}, [&] {
        for (const int ID : {Sale.DocumentID, Other, Deleted})
            NoteOwedReceipt(ID);
    });
    for (const int Day : {0, 1}) {
        const QScopedValueRollback Clock(
            ProgramClock, std::function([=] { return QDateTime::currentDateTime().addDays(Day); }));
        Answers.Click("OK");
        TellOwedReceipts();
        EXPECT_THAT(Answers.Last(),
                    AllOf(HasSubstr(Document.N18UNP().toStdString()), HasSubstr("№ 4321 от")));
        TellOwedReceipts();
    }
    EXPECT_EQ(Print(), EReceipt::Printed); // as from the list of sales
    Change("UPDATE SALE SET IS_TICKET_PRINTED = 'T' WHERE ID = :ID", {{"ID", Other}});
    EXPECT_TRUE(CheckN18DeviceBeforeSale());
    EXPECT_EQ(Notes(), 0);
}

TEST_F(Settling, AStornoNamesTheReceiptAsTheDeviceKnowsItThatPrintedIt)
{
    Change("UPDATE N18_SALE SET FISCAL_DEVICE_ID = -1, REGISTER_DATE = DATEADD(-3 DAY TO REGISTER_DATE)");
    const QDateTime Before = N18Now().addSecs(-1);
    EXPECT_EQ(Print(), EReceipt::Printed);
    const TFiscalDeviceStornoSettings Storno = BuildN18StornoSettings(Sale.DocumentID, stReturn);
    EXPECT_EQ(Storno.StFMin, FDComSettings().FPFiscalModuleNumber);
    EXPECT_GE(Storno.StDateTime, Before);
}

// This device ignores frame numbers, so it executes a repeated frame again.
TEST_F(Settling, AReceiptThatTheDeviceHasForAnotherSumIsAnnulledBeforeItsPayment)
{
    bool IsDamaged = false;
    Desk.Spoil = [&](const QByteArray& Reply) {
        if (Till.Items() != 1 || std::exchange(IsDamaged, true))
            return Reply;
        Till.Sell("Аспирин 500 мг", "Б", 9, 1);
        return Reply.left(7) + '\x7F' + Reply.mid(8);
    };
    Answers.Click("OK");
    EXPECT_EQ(Print(), EReceipt::NotPrinted);
    EXPECT_THAT(Answers.Last(), HasSubstr("а трябва да е за 16"));
    EXPECT_TRUE(Desk.Receipts().empty());
    EXPECT_EQ(Print(), EReceipt::Printed);
    EXPECT_EQ(Desk.Receipts().back().Total, Lv(16.2));
}

TEST_F(Settling, CashIsBookedOnceWhenItsAnswerIsLost)
{
    bool IsLost = false;
    Desk.Spoil = [&](const QByteArray& Reply) {
        return Till.Cash() > 0 && !std::exchange(IsLost, true) ? Reply.left(7) : Reply;
    };
    Answers.Do([&](TForm& Operations) {
        Answers.Do([](TForm& Amount) {
            Amount.findChild<QLineEdit*>()->setText("10");
            Find<TAction>(Amount, "acConfirm")->Execute();
        });
        Answers.Click("OK");
        Answers.Click("OK");
        Find<TAction>(Operations, "acServiceAmounts")->Execute();
        Operations.CloseWith(mrOk);
    });
    OpenN18FDOperations();
    EXPECT_EQ(Till.Cash(), Lv(10));
    EXPECT_THAT(Answers.Last(), HasSubstr("Успешно"));
}

TEST_F(Settling, ACountThatARestoreHasLostGoesOnBehindWhatTheDeviceHasPrinted)
{
    ASSERT_TRUE(CheckN18DeviceBeforeSale());
    const auto NextNo = [] {
        TN18Document Document;
        EXPECT_TRUE(AssignN18DocumentUNP(Document, 7));
        return Document.N18UNP().section('-', 2).toInt();
    };
    const int Known = NextNo();
    Change("UPDATE N18_SALE SET FD_DOCUMENT_NO = 0");
    constexpr int Since = 200;
    for (int Receipt = 0; Receipt < Since; ++Receipt) {
        Till.Open(TTill::Service, {});
        Till.Close();
    }
    Change("UPDATE N18_FISCAL_DEVICE SET IS_COUNT_LOST = 'T'");
    const int Next = NextNo();
    EXPECT_GT(Next, Known + Since);
    EXPECT_EQ(NextNo(), Next + 1);

    Change("UPDATE COMPANY_DATA SET ARE_NUMBERS_LOST = 'T'");
    Change("DELETE FROM N18_FISCAL_DEVICE"); // the device was registered after the restore
    EXPECT_GT(NextNo(), Since);
}

TEST_F(Settling, AnUndecidedReceiptStopsTheWorkAndAnotherWorkstationMayDecide)
{
    Cut(4);
    Answers.Do([](TForm& Question) { // scans on a Bulgarian keyboard
        TypeText(&Question, "21ДН7");
        QTest::keyClick(Question.focusWidget(), Qt::Key_Return);
    });
    EXPECT_FALSE(CheckN18DeviceBeforeSale());
    Answers.Click("Cancel");
    EXPECT_EQ(Print(), EReceipt::Unknown);
    EXPECT_EQ(Notes(), 1);

    AppOptions->SetN18WorkStationID(2);
    Desk.PullOut();
    Answers.Click("Yes");
    EXPECT_EQ(Print(), EReceipt::Printed);
    EXPECT_EQ(Stored(), "T 0");
    EXPECT_EQ(Desk.Receipts().size(), 1u);
}

TEST_F(Settling, AReceiptThatCouldNotBeStoredIsToldAndKeepsItsNote)
{
    Change("CREATE EXCEPTION DISK_FULL 'full'");
    Change("CREATE TRIGGER NO_MARK FOR SALE BEFORE UPDATE AS BEGIN EXCEPTION DISK_FULL; END");
    Answers.Click("OK");
    EXPECT_EQ(Print(), EReceipt::Printed);
    EXPECT_THAT(Answers.Last(), HasSubstr("Не го печатайте отново"));
    EXPECT_EQ(Stored(), "F 0");
    EXPECT_EQ(Notes(), 1);
}

TEST_F(Settling, ARefusedSecondPaymentEndsInCashAndCountsAsPrinted)
{
    AppOptions->SetN18FDUseCashRegNZOKPaymentTicket(true);
    Till.RefusedPayment = "D";
    Answers.Click("OK");
    EXPECT_EQ(PrintReceipt(Prescription(ptCard), Document), EReceipt::Printed);
    EXPECT_THAT(Answers.Last(), HasSubstr("отчетен в брой"));
    EXPECT_EQ(Stored(), "T 1");
}

TEST_F(Settling, NothingToPayNeedsNoDeviceAndABadScriptIsAnnulled)
{
    const TScriptRun Run =
        RunReceiptScript({"", "S,1,______,_,__;;1.00;1.000;1;1;2;0;0;", "X?"}, Document.N18UNP());
    EXPECT_EQ(Run.Outcome, EReceipt::NotPrinted);
    EXPECT_EQ(Run.ErrorText, "Непозната команда на ред 3: X?");
    EXPECT_TRUE(Desk.Paper.contains("Сума"));
    EXPECT_EQ(Desk.Paper.last(), "АНУЛИРАН");

    Desk.PullOut();
    Sale.Total = 0;
    EXPECT_EQ(Print(), EReceipt::Printed);
    EXPECT_EQ(Stored(), "T 0");
}

TEST_F(Settling, OutsideTheOrdinanceTheDevicePrintsOnlyWhenTheSettingsSaySo)
{
    N18Mode = false;
    EXPECT_EQ(Print(), EReceipt::NotPrinted);
    AppOptions->SetIsCashRegisterConnected(true);
    AppOptions->SetUseN18FDCommForNonSupto(true);
    Sale.Invoice = {.InvoiceNo = 42, .CompanyName = "Здраве ООД"};
    EXPECT_EQ(Print(), EReceipt::Printed);
    EXPECT_EQ(Desk.Receipts().size(), 1u);
    EXPECT_EQ(Desk.Paper.filter(QRegularExpression("ФАКТУРА N 0000000042|КЛИЕНТ:Здраве ООД")).size(), 2);
}
