#include "Tests/Day/Day.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/named-settings/EnvironmentVariables.h"
#include "Src/main-window/Services.h"
#include "Tests/Support/Books.h"

#include <QLabel>
#include <QRegularExpression>
#include <QThread>

TEST_F(Day, AtThePharmacy)
{
    ASSERT_NO_FATAL_FAILURE(OpenThePharmacy());
    NoteWhatThereIs();
    OrderGoods();
    OrderFromAService();
    ReceiveGoodsByHand();
    ReceiveGoodsFromAFile();
    ChangeAPrice();

    const int CashSale = SellForCash();
    const int CardSale = SellByCard();
    SellAVerifiedPackForMixedPayment();
    SellForPoints();
    SellFromTheRobot();
    SellWhileTheFundsListsChange();
    FillAPaperPrescription();
    FillAnElectronicPrescription();
    ServeAVeteran();
    DispenseAControlledDrug();
    SellWholesale();
    TakeAPackBack(CashSale);
    Storno(CardSale);

    WriteOff();
    TakeInventory();
    PayTheSupplier();

    CheckTheDevice();
    CheckTheCashBook();
    CheckTheReports();
    TellTheAgency();
    ReportToTheFund();
    EXPECT_EQ(FaultsInBooks(Pharmacy.Database()).join('\n'), "");
}

// Waits when it is nearly midnight, since the test needs a whole day with one date.
void Day::SetUpTestSuite()
{
    while (QTime::currentTime() >= QTime(23, 59))
        QThread::sleep(1);
}

void Day::OpenThePharmacy()
{
    for (
        const char* Sql : // today's documents of the sample become yesterday's
        {"UPDATE SALE SET SALE_DATE = SALE_DATE - 1, PAYMENT_DATE = PAYMENT_DATE - 1 WHERE SALE_DATE >= CURRENT_DATE",
         "UPDATE SALE_COR SET DOCUMENT_DATE = DOCUMENT_DATE - 1 WHERE DOCUMENT_DATE >= CURRENT_DATE"})
        Execute(Pharmacy.Transaction(), Sql);
    Pharmacy.Transaction().Commit();
    AppOptions->SetN18FDUseCashRegNZOKPaymentTicket(true);
    AppOptions->SetN18FDCashRegisterNZOKPaymentType(5);
    ConnectServices();
    StartAs("Мария Петрова", "maria");
    Main->resize(1024, 740);
    Gateway.emplace();
    GeneralOptions->SetAUTOMATIC_ORDER_ADDRESS(TOrderServer::FirstAddress);
    GeneralOptions->SetAUTOMATIC_ORDER_PASS(TSecret("parola"));
    ChangeDatabase({}, [this] { WriteEnvVar("ListenerPort", Distributor.Port()); });
    GeneralOptions->Save(); // with the gateway's port, since the program reads them again later
}

// Closes all windows before the next step, and fails if the last one has left answers over.
void Day::Menu(const QString& Action)
{
    Check(!HasFatalFailure(), "The day ends with the step that broke off");
    EXPECT_TRUE(Main->CloseChildren());
    Return(*Main);
    TAction* Item = Main->Actions().Find(Action);
    Item->Renew();
    EXPECT_TRUE(Item->isEnabled()) << qPrintable(Action);
    Item->Execute();
}

TForm& Day::Open(const QString& Action)
{
    Menu(Action);
    Check(Main->Children().size() == 1, Action + " has opened no window");
    Return(*Main);
    return *Main->Children().first();
}

void Day::InList(const QString& List, const QString& Action)
{
    RunAction(Open(List), Action);
}

void Day::Reply(const QString& Says, int Answer)
{
    Answers.Do([=, this](TForm& Message) {
        const QString Said = Message.windowTitle() + ": " + Answers.Seen().last();
        EXPECT_TRUE(Said.contains(Says)) << qPrintable(Said);
        Message.CloseWith(Answer);
    });
}

void Day::Choose(int ID)
{
    Answers.Do([ID](TForm& Lookup) {
        EXPECT_TRUE(GridRows(Lookup).Locate("ID", ID));
        Lookup.CloseWith(mrOk);
    });
}

Currency Day::Shown(QWidget& Window, const QString& Label)
{
    const QString Text = Find<QLabel>(Window, Label)->text();
    const auto Sum = QRegularExpression(R"((\d+)[.,](\d\d))").match(Text);
    EXPECT_TRUE(Sum.hasMatch()) << qPrintable(Text);
    return Currency((Sum.captured(1) + Sum.captured(2)).toInt()) / 100;
}

int Day::Stock(int ArticleID)
{
    return GetQueryValue("SELECT SUM(QUANTITY_LEFT) FROM DELIVERY_ITEM WHERE ARTICLEID = :ID",
                         {{"ID", ArticleID}})
        .toInt();
}
