#include "Platform/grid/Grid.h"
#include "Platform/values/ProductCode.h"
#include "Src/core/Failures.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/settings/SettingsWindows.h"
#include "Src/verification/packs/PackRegistry.h"
#include "Src/verification/Verification.h"
#include "Tests/Src/verification/Packs.h"

#include <QCheckBox>
#include <QLineEdit>

using PackScan = TPacksTest;
using EFault = TSimulatedGateway::EFault;

TEST_F(PackScan, TheAnswerDecidesHowAPackStands)
{
    AppOptions->SetEMVSClientID("client-7");
    AppOptions->SetEMVSClientSecret(TSecret("s3cret"));
    InitTVNConnectEMVSOptions();
    const struct {
        QString Serial, Message;
        TCheckedState State;
    } Cases[] = {{"x9/Y<&\"z", "Състояние: отпусната", csPassed},
                 {"SOLD1", "не позволява", csFailed},
                 {"RECALL1", "Състояние: изтеглена", csFailed},
                 {"FAKE1", "непознат", csFailed}};
    for (const auto& Case : Cases) {
        ExpectMessage(Case.Message);
        ASSERT_TRUE(ScanEMVSPack(Line, SamplePackCode(Case.Serial), true));
        EXPECT_EQ(Line.Packs().last().CheckedState, Case.State) << qPrintable(Case.Serial);
    }
    const auto Sent = Gateway.Verification.Received("SUPPLY_SINGLE_PACK").front();
    EXPECT_EQ(Sent.Products[0]["serial"], Cases[0].Serial);
    EXPECT_EQ(Sent.Products[0]["batch"], "L7a-1");
    EXPECT_EQ(Sent.Attributes["client_secret"], "s3cret");
    EXPECT_EQ(Sent.Attributes["entry_mode_manual"], "false");
    EXPECT_EQ(There("SELECT LIST(ALERT_ID) FROM EMVS_PACK_OPERATION").toString(), "BG-ALERT-FAKE1");
    EXPECT_EQ(
        RowsOf(
            "EMVS_PACK_OPERATION O JOIN EMVS_CLIENT C ON C.ID = O.EMVS_CLIENT_ID AND C.CLIENT_ID = 'client-7'"),
        4);

    ExpectMessage("вече е сканирана");
    EXPECT_FALSE(ScanEMVSPack(Line, SamplePackCode(Cases[0].Serial), true));
    TEMVSSaleItemInfo Second;
    ExpectMessage("към друга позиция");
    EXPECT_FALSE(ScanEMVSPack(Second, SamplePackCode(Cases[0].Serial), true, {}, psUnknown, {&Line}));
    EXPECT_EQ(Gateway.Verification.Received("SUPPLY_SINGLE_PACK").size(), 4);

    Answers.Do([](TForm& Form) {
        TDataSet& Rows = *Find<TGrid>(Form, "dgrProductInfo")->DataSet();
        EXPECT_EQ(Rows.RowCount(), 4);
        Rows.MoveTo(3);
        RunAction(Form, "acShowSinglePackOperationPreview");
    });
    Answers.Do([](TForm& Form) {
        EXPECT_TRUE(Form.windowTitle().endsWith("(BG-ALERT-FAKE1)"));
        EXPECT_EQ(Find<QLabel>(Form, "lblAlert")->text(), "Подаден е сигнал!");
    });
    ShowEMVSPackResults(Line);
}

TEST_F(PackScan, EachDocumentHasItsCommand)
{
    TEMVSDeliveryItemInfo Delivered;
    TEMVSSaleCorItemInfo Returned;
    TEMVSInvCorItemInfo Issued;
    ExpectMessage("не е активна");
    ScanEMVSPack(Delivered, SamplePackCode("SOLD1"), true);
    ExpectMessage("Състояние: активна");
    ScanEMVSPack(Returned, SamplePackCode("SOLD1"), true);
    ExpectMessage("Състояние: безплатна мостра");
    ScanEMVSPack(Issued, SamplePackCode("SOLD1"), true, {}, psFreeSample);
    EXPECT_EQ(There("SELECT LIST(EMVS_COMMAND_TYPE_ID || OPERATION_RESULT || EMVS_PRODUCT_STATE_ID) "
                    "FROM (SELECT * FROM EMVS_PACK_OPERATION ORDER BY ID)")
                  .toString(),
              "1F2,2T1,8T6");
}

TEST_F(PackScan, WithoutAProperAnswerThePackWaitsAndTheWindowLives)
{
    GatewayTimes.VerificationReply = GatewayTimes.StateReply = 300;
    int Ticks = 0;
    QTimer Clock;
    Clock.callOnTimeout([&] { ++Ticks; });
    for (const EFault Fault :
         {EFault::Dead, EFault::Cut, EFault::NoXML, EFault::Empty, EFault::Refuses, EFault::Silent}) {
        Gateway.Fault = Fault;
        if (Fault == EFault::Silent)
            Clock.start(10);
        ExpectMessage("Грешка при свързването: ");
        EXPECT_TRUE(ScanEMVSPack(Line, SamplePackCode(QString::number(int(Fault))), true));
    }
    EXPECT_GT(Ticks, 5);
    EXPECT_EQ(Line.ItemsCount(), 6);
    EXPECT_EQ(Line.GetBarcodesStatus(), bsWaiting);
    EXPECT_EQ(RowsOf("EMVS_PACK_OPERATION"), 0);
}

TEST_F(PackScan, AfterALostAnswerThePackIsVerifiedAndNotSuppliedTwice)
{
    const auto Supplied = [&] { return Gateway.Verification.Received("SUPPLY_SINGLE_PACK").size(); };
    Gateway.OnlyFor = "SUPPLY_SINGLE_PACK";
    Gateway.Fault = EFault::Cut;
    for (const char* Serial : {"A", "B"}) {
        ExpectMessage("Грешка при свързването: ");
        EXPECT_TRUE(ScanEMVSPack(Line, SamplePackCode(Serial), true));
    }
    Gateway.Fault = EFault::None;
    EXPECT_EQ(Line.GetBarcodesStatus(), bsWaiting);
    EXPECT_EQ(Supplied(), 2);

    ExpectMessage("изпълнена още при първото изпращане");
    EXPECT_TRUE(ScanEMVSPack(Line, SamplePackCode("A"), true));
    ASSERT_TRUE(ScanEMVSPack(Line, SamplePackCode("C"), false));
    ChangeDatabase({}, [&] { Line.SaveToDB(LineID); });
    Answers.Do(AwaitEnd);
    SendEMVSPendingPacks(pdSale, SaleID);
    EXPECT_EQ(StoredStates(), (QList<int>{csPassed, csPassed, csPassed}));
    EXPECT_EQ(Supplied(), 2);
    EXPECT_EQ(Gateway.Verification.Received("ITE_BULK").front().Products.size(), 1);
    EXPECT_EQ(RowsOf("EMVS_PACK WHERE LOST_ANSWER = 'T'"), 0);
}

// The program may stop at any moment between the scan and the sale. The customer must still get his pack.
TEST_F(PackScan, APackOfALostSaleIsSoldWithTheNextOneAndThenNeverAgain)
{
    ExpectMessage("отпусната");
    ASSERT_TRUE(ScanEMVSPack(Line, SamplePackCode("A"), true));
    for (const bool IsAnswerKept : {true, false}) {
        if (!IsAnswerKept)
            Change("DELETE FROM EMVS_PACK_OPERATION");
        Line.Clear();
        ExpectMessage("изпълнена още при първото изпращане");
        ASSERT_TRUE(ScanEMVSPack(Line, SamplePackCode("A"), true));
        EXPECT_EQ(Line.GetBarcodesStatus(), bsPassed);
    }
    ChangeDatabase({}, [&] { Line.SaveToDB(LineID); });
    TEMVSSaleItemInfo Next;
    ExpectMessage("Не отпускайте тази опаковка!");
    ScanEMVSPack(Next, SamplePackCode("A"), true);
    EXPECT_EQ(Next.GetBarcodesStatus(), bsFailed);
    EXPECT_EQ(Gateway.Verification.Refused(), QStringList("A"));
}

TEST_F(PackScan, APackOfAnotherSaleIsNeverTakenForOneThatThisSaleHasSupplied)
{
    ExpectMessage("отпусната");
    ASSERT_TRUE(ScanEMVSPack(Line, SamplePackCode("A"), true));
    ChangeDatabase({}, [&] { Line.SaveToDB(LineID); });

    TEMVSSaleItemInfo Next;
    Gateway.Fault = EFault::Cut;
    ExpectMessage("Грешка при свързването: ");
    ASSERT_TRUE(ScanEMVSPack(Next, SamplePackCode("A"), true));
    Gateway.Fault = EFault::None;
    ExpectMessage("Не отпускайте тази опаковка!\nТя е в продажба № ");
    ASSERT_TRUE(ScanEMVSPack(Next, SamplePackCode("A"), true));
    EXPECT_EQ(Next.GetBarcodesStatus(), bsFailed);
}

// What somebody else did to the pack may not pass for ours.
TEST_F(PackScan, ACommandThatNeverLeftTheHouseIsntCountedAsGivenOut)
{
    GeneralOptions->SetTVNConnectServicePort(1);
    ExpectMessage("Грешка при свързването: ");
    ASSERT_TRUE(ScanEMVSPack(Line, SamplePackCode("SOLD1"), true));
    EXPECT_EQ(RowsOf("EMVS_PACK WHERE LOST_ANSWER = 'T'"), 0);
    GeneralOptions->SetTVNConnectServicePort(Gateway.Port());
    ExpectMessage("Не отпускайте тази опаковка!");
    ASSERT_TRUE(ScanEMVSPack(Line, SamplePackCode("SOLD1"), true));
    EXPECT_EQ(Line.GetBarcodesStatus(), bsFailed);
}

TEST_F(PackScan, WhoHasWaitedInVainPutsThePackOffAndTheNextOnesDontAsk)
{
    GatewayTimes.VerificationReply = 60000;
    Gateway.Fault = EFault::Silent;
    QElapsedTimer Waited;
    Waited.start();
    QTimer::singleShot(300, [] {
        for (QWidget* Window : QApplication::topLevelWidgets())
            if (auto* Form = qobject_cast<TForm*>(Window); Form && Form->findChild<TAction*>("acPutOff"))
                RunAction(*Form, "acPutOff");
    });
    EXPECT_TRUE(ScanEMVSPack(Line, SamplePackCode("A"), true));
    GatewayTimes.Rest = 60000; // not before: an earlier test has waited in vain, too
    EXPECT_TRUE(ScanEMVSPack(Line, SamplePackCode("B"), true));
    ChangeDatabase({}, [&] { Line.SaveToDB(LineID); });
    SendEMVSPendingPacks(pdSale, SaleID);
    EXPECT_LT(Waited.elapsed(), 30000);
    EXPECT_EQ(Line.GetBarcodesStatus(), bsWaiting);
    EXPECT_EQ(CountDeferredVerifications(), 1);
}

TEST_F(PackScan, AnUnreadableCodeIsTypedByHand)
{
    Answers.Do([](TForm& Form) {
        TypeText(Form.focusWidget(), "01038099910000161729123110L7");
        QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
        EXPECT_THAT(MessageOf(Form).toStdString(), testing::HasSubstr("отпусната"));
    });
    Answers.Click("Yes");
    Answers.Do([](TForm& Form) {
        EnterText(Find<QWidget>(Form, "ProductCode"), SampleProductCode.mid(1));
        EnterText(Find<QWidget>(Form, "SerialNumber"), "ВС12"); // Cyrillic letters are refused
        RunAction(Form, "acConfirm");
        EnterText(Find<QWidget>(Form, "SerialNumber"), "ab12");
        RunAction(Form, "acConfirm");
    });
    Answers.Click("OK");
    ASSERT_TRUE(ScanEMVSPack(Line, {}, true));
    const auto Sent = Gateway.Verification.Received("SUPPLY_SINGLE_PACK").front();
    EXPECT_EQ(Sent.Attributes["entry_mode_manual"], "true");
    EXPECT_EQ(Sent.Products[0]["product_code"], SampleProductCode);
    EXPECT_EQ(Sent.Products[0]["serial"], "ab12");
    EXPECT_EQ(Sent.Products[0]["batch"] + Sent.Products[0]["expiry_date"], "");
}

TEST_F(PackScan, ACodeThatMetABrokenConnectionIsSentByTheNextEnter)
{
    const auto Failure = ShowFailure;
    InstallFailureHandler(false);
    Answers.Do([&](TForm& Form) {
        Execute(Pharmacy.Transaction(),
                "DELETE FROM MON$ATTACHMENTS WHERE MON$ATTACHMENT_ID <> CURRENT_CONNECTION");
        Pharmacy.Transaction().Commit();
        Answers.Click("Retry");
        TypeText(Form.focusWidget(), SamplePackCode("A"));
        QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
        EXPECT_THAT(MessageOf(Form).toStdString(), testing::HasSubstr("Натиснете Enter"));
        Form.activateWindow();
        ASSERT_TRUE(QTest::qWaitForWindowActive(&Form));
        QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
        EXPECT_THAT(MessageOf(Form).toStdString(), testing::HasSubstr("отпусната"));
        RunAction(Form, "acClose");
    });
    EXPECT_TRUE(ScanEMVSPack(Line, {}, true));
    EXPECT_EQ(Gateway.Verification.Received("SUPPLY_SINGLE_PACK").size(), 1);
    ShowFailure = Failure;
}

TEST_F(PackScan, OnlyPacksOfTheLinesArticleAreTaken)
{
    const int Article = FindArticleIDByBarcode(SampleProductCode);
    ASSERT_TRUE(IsEMVSProductArticle(Article));
    const QString Unknown = "05000000000005";
    ExpectMessage("асоцииран с друга стока");
    EXPECT_FALSE(
        ScanEMVSPack(Line, SamplePackCode("A", "03809991000023"), true, ArticleProductCheck(Article, true)));
    ExpectMessage("Неустановена стока");
    EXPECT_FALSE(ScanEMVSPack(Line, SamplePackCode("A", Unknown), true, ArticleProductCheck(Article, false)));
    EXPECT_EQ(RowsOf("EMVS_PACK"), 0);
    EXPECT_TRUE(Gateway.Verification.Received("SUPPLY_SINGLE_PACK").isEmpty());

    Answers.Click("Yes");
    EXPECT_TRUE(ScanEMVSPack(Line, SamplePackCode("A", Unknown), false, ArticleProductCheck(Article, true)));
    EXPECT_EQ(FindArticleIDByBarcode(Unknown), Article);

    const QString OfAnother = "03809991000023";
    Answers.Click("OK");
    EXPECT_TRUE(ScanEMVSPack(Line, SamplePackCode("B", OfAnother), false, AskingProductCheck(Article, true)));
    EXPECT_NE(FindArticleIDByBarcode(OfAnother), Article);
}

TEST_F(PackScan, ANewClientNameIsANewClientButNotForWhoIsRestricted)
{
    InitTVNConnectEMVSOptions();
    const int First = LocalClientID();
    const auto Rename = [&](const QString& Name, bool Restricted) {
        Answers.Do([=](TForm& Form) {
            Find<QLineEdit>(Form, "edClientID")->setText(Name);
            Find<QCheckBox>(Form, "cbEMVSUseRealtimeCheck")->setChecked(false);
            RunAction(Form, "acOk");
        });
        ExecuteAppOptionsBgMVODialog(Restricted);
        return LocalClientID();
    };
    EXPECT_EQ(Rename("new", true), First);
    EXPECT_FALSE(IsEMVSRealtimeCheckOn(pdSale));
    EXPECT_NE(Rename("new", false), First);
    EXPECT_EQ(Rename("", false), First);

    ConnectVerification();
    ExtractGS1ProductCode = {};
    ReadScannedCodes = {};
    ConnectSettings();
    AppOptions->SetEMVSClientSecret(TSecret("s3cret"));
    Answers.Do([](TForm& Settings) {
        RunAction(Settings, "acEMVSSettings");
        EXPECT_EQ(Find<QLineEdit>(Settings, "EMVSClientID")->text(), "third");
        Settings.CloseWith(mrOk);
    });
    Answers.Do([](TForm& Form) {
        Find<QLineEdit>(Form, "edClientID")->setText("third");
        RunAction(Form, "acOk");
    });
    AppOptions->Execute();
    EXPECT_EQ(AppOptions->EMVSClientSecret().Reveal(), "s3cret");
}
