#include "Src/verification/bulk/BulkOperation.h"
#include "Src/verification/bulk/BulkWorker.h"
#include "Src/verification/codes/GS1Barcode.h"
#include "Src/verification/Verification.h"
#include "Tests/Src/verification/Packs.h"

#include <QCheckBox>
#include <QListWidget>
#include <QPlainTextEdit>

#include <thread>

class PackBulk : public TPacksTest {
protected:
    using EFault = TSimulatedGateway::EFault;

    // Sends the deferred requests, and answers the message that may follow.
    void SendDeferred(bool Complains = false)
    {
        Answers.Do([](TForm& Form) { RunAction(Form, "acSendAll"); });
        if (Complains)
            Answers.CloseWith(mrOk);
        ShowBgMVOOfflineBulkOperationsForm();
    }

    void AnswerWithScan(const QString& Serial)
    {
        Answers.Do([=](TForm& Form) {
            TypeText(Form.focusWidget(), SamplePackCode(Serial));
            QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
        });
    }

    void Choose(int Row)
    {
        Answers.Do([=](TForm& Form) {
            Find<QListWidget>(Form, "lstItems")->setCurrentRow(Row);
            RunAction(Form, "acConfirm");
        });
    }

    qsizetype BulksSent() { return Gateway.Verification.Received("ITE_BULK").size(); }
};

TEST_F(PackBulk, OfflineScansOfASaleAreSentOnce)
{
    SaveOfflineScans({"A", "SOLD1", "B"});
    ExpectMessage("Съществуват позиции с предупреждения.");
    SendEMVSPendingPacks(pdSale, SaleID);
    SendEMVSPendingPacks(pdSale, SaleID);

    EXPECT_EQ(StoredStates(), (QList<int>{csPassed, csFailed, csPassed}));
    EXPECT_EQ(BulksSent(), 1);
    EXPECT_EQ(Gateway.Verification.Received("ITE_BULK_RESULTS").size(), 2);
    EXPECT_EQ(Gateway.Verification.StateOf(SampleProductCode, "B"), "SUPPLIED");
    EXPECT_EQ(RowsOf("EMVS_BULK_OPERATION WHERE EMVS_BULK_STATUS_ID = 6 AND ETA = '5'"), 1);
    EXPECT_EQ(RowsOf("EMVS_OFFLINE_BULK_OPERATION"), 0);
}

TEST_F(PackBulk, WhatAStoppedProgramHasSavedIsPutOffWhenItStartsAgain)
{
    InitTVNConnectEMVSOptions();
    SaveOfflineScans({"A", "B"});
    for (int Start = 0; Start < 2; ++Start) {
        InitTVNConnectEMVSOptions();
        EXPECT_EQ(CountDeferredVerifications(), 1);
    }
    EXPECT_EQ(BulksSent(), 0);
    SendDeferred();
    EXPECT_EQ(StoredStates(), (QList<int>{csPassed, csPassed}));
    EXPECT_EQ(Gateway.Verification.StateOf(SampleProductCode, "B"), "SUPPLIED");
}

TEST_F(PackBulk, AGatewayThatDiesInBetweenLeavesOneOperationForAnotherWorkstation)
{
    SaveOfflineScans({"A", "FAKE1"});
    Gateway.Verification.PollsBeforeResults = 1000;
    Answers.Do([&](TForm& Form) {
        ASSERT_TRUE(
            QTest::qWaitFor([&] { return MessageOf(Form).startsWith("Заявката все още се обработва. ( "); }));
        Gateway.Fault = EFault::Dead;
        EXPECT_FALSE(Form.close());
        EXPECT_FALSE(TBulkOperation::TakeDeferred(GetMaxValue("ID", "EMVS_OFFLINE_BULK_OPERATION")));
        AwaitEnd(Form);
    });
    SendEMVSPendingPacks(pdSale, SaleID);
    EXPECT_EQ(CountDeferredVerifications(), 1);
    EXPECT_EQ(StoredStates(), (QList<int>{csNoResult, csNoResult}));

    Gateway.Fault = EFault::None;
    Gateway.Verification.PollsBeforeResults = 0;
    Change("UPDATE EMVS_OFFLINE_BULK_OPERATION SET LOCKER_ID = 99, LOCK_DATE = CURRENT_TIMESTAMP");
    SendDeferred(true);
    EXPECT_THAT(Answers.Last(), testing::HasSubstr("от друго работно място"));
    Change("UPDATE EMVS_OFFLINE_BULK_OPERATION SET LOCK_DATE = DATEADD(-6 MINUTE TO CURRENT_TIMESTAMP)");
    SendDeferred();

    EXPECT_EQ(StoredStates(), (QList<int>{csPassed, csFailed}));
    EXPECT_EQ(BulksSent(), 1);
    EXPECT_EQ(
        There("SELECT LIST(IS_PROCESSED || WARNING_COUNT || ALERT_COUNT) FROM EMVS_OFFLINE_BULK_OPERATION")
            .toString(),
        "T11");
}

TEST_F(PackBulk, WhatNeverWentOutIsSentLater)
{
    SaveOfflineScans({"A"});
    Gateway.Fault = EFault::Empty;
    ExpectMessage("Грешка при изпращането на данни за пакетна команда. 0");
    SendEMVSPendingPacks(pdSale, SaleID);
    Gateway.Fault = EFault::Dead;
    SendDeferred(true);
    EXPECT_THAT(Answers.Last(), testing::HasSubstr("Проверката не може да бъде осъществена"));
    Gateway.Fault = EFault::None;
    SendDeferred();
    EXPECT_EQ(StoredStates(), QList<int>{csPassed});
    EXPECT_EQ(Gateway.Verification.StateOf(SampleProductCode, "A"), "SUPPLIED");
}

TEST_F(PackBulk, APackThatIsSoldAndBroughtBackStaysGoodWhateverWasPutOff)
{
    SaveOfflineScans({"A"});
    TBulkOperation::RegisterPending(pdSale, SaleID)->Defer();
    const std::unique_ptr<TForm> Window(NewEMVSMethodsForm());
    Window->show();
    AnswerWithScan("A");
    RunAction(*Window, "acReactivate");
    EXPECT_EQ(CountDeferredVerifications(), 2) << "the sale goes first";
    SendDeferred();
    EXPECT_EQ(Gateway.Verification.StateOf(SampleProductCode, "A"), "ACTIVE");
    EXPECT_EQ(CountDeferredVerifications(), 0);
}

TEST_F(PackBulk, WhatWasDeletedMeanwhileIsntSent)
{
    SaveOfflineScans({"A", "B"});
    TBulkOperation::RegisterPending(pdSale, SaleID)->Defer();
    Change(
        "DELETE FROM EMVS_SALE_ITEM_INFO WHERE ID = (SELECT MIN(ID) FROM EMVS_SALE_ITEM_INFO WHERE SALE_ITEM_ID = :ID)",
        {{"ID", LineID}});
    SendDeferred();
    EXPECT_EQ(Gateway.Verification.Received("ITE_BULK").front().Products.size(), 1);
    EXPECT_EQ(Gateway.Verification.StateOf(SampleProductCode, "A"), "ACTIVE");
    EXPECT_EQ(Gateway.Verification.StateOf(SampleProductCode, "B"), "SUPPLIED");
}

TEST_F(PackBulk, AStepThatWaitsForItsLockIsNotOvertakenByTheNext)
{
    SaveOfflineScans({"A"});
    Gateway.Fault = EFault::Empty;
    ExpectMessage("Грешка при изпращането на данни за пакетна команда. 0");
    SendEMVSPendingPacks(pdSale, SaleID);
    Gateway.Fault = EFault::None;
    Gateway.Verification.PollsBeforeResults = 0;
    Module.MainDatabase.PatienceSeconds = 5;

    TBgMVOBulkWorker Worker(*TBulkOperation::TakeDeferred(GetMaxValue("ID", "EMVS_OFFLINE_BULK_OPERATION")));
    QString Story;
    Worker.OnStatus = [&](TBulkState State, const QString&) {
        Story += State == bkResults ? "results " : "sent ";
    };
    Worker.OnEnd = [&] { Story += "end"; };
    QueueForLocks(Pharmacy.Transaction(), {lkBulkVerification});
    const std::jthread Slow([this] {
        QThread::msleep(1200);
        Pharmacy.Transaction().Commit();
    });
    Worker.start();
    EXPECT_TRUE(QTest::qWaitFor([&] { return Story.contains("end"); }, 30000));
    EXPECT_EQ(Story, "sent results end");
}

TEST_F(PackBulk, PacksWhoseAnswerOrResultsAreLostAreVerifiedAndNotSuppliedTwice)
{
    const auto Supply = [&](const QString& Serial) { // supplies a pack that is in the user's hand
        TBgMVOBulkWorker Worker(
            TBulkOperation::Register(ctSupply, psSupplied, {TGS1Barcode(SamplePackCode(Serial)).Product()}));
        bool HasEnded = false;
        Worker.OnStatus = [&](TBulkState State, const QString&) {
            if (State == bkProcessing)
                Gateway.Verification.ForgetResults();
        };
        Worker.OnEnd = [&] { HasEnded = true; };
        Worker.start();
        EXPECT_TRUE(QTest::qWaitFor([&] { return HasEnded; }, 30000));
        EXPECT_FALSE(Worker.HasResults());
    };
    Gateway.Fault = EFault::Cut;
    Supply("A");
    Gateway.Fault = EFault::None;
    Supply("B");
    EXPECT_EQ(CountDeferredVerifications(), 2);
    SendDeferred();
    EXPECT_EQ(CountDeferredVerifications(), 0);
    EXPECT_EQ(BulksSent(), 2);
    EXPECT_TRUE(Gateway.Verification.Refused().isEmpty());
    EXPECT_EQ(RowsOf("EMVS_PACK_OPERATION WHERE OPERATION_RESULT = 'T'"), 2);
}

TEST_F(PackBulk, CancelledLostAndEndlessRequestsAreDeferredAndExpireUnanswered)
{
    Gateway.Verification.PollsBeforeResults = 1000;
    const std::pair<std::function<void(TForm&)>, QString> Endings[] = {
        {[](TForm& Form) { RunAction(Form, "acCancelProcessing"); }, "Операцията е прекъсната."},
        {[&](TForm&) { Gateway.Verification.ForgetResults(); }, "Няма намерени резултати."},
        {[](TForm&) {}, "Заявката все още се обработва. ( 50 )"}};
    for (const auto& Ending : Endings) {
        SaveOfflineScans({QString::number(Line.ItemsCount())});
        Answers.Do([&](TForm& Form) {
            ASSERT_TRUE(QTest::qWaitFor([&] { return MessageOf(Form).startsWith("Заявката"); }));
            Ending.first(Form);
            AwaitEnd(Form);
            EXPECT_TRUE(MessageOf(Form).startsWith(Ending.second)) << qPrintable(MessageOf(Form));
        });
        SendEMVSPendingPacks(pdSale, SaleID);
    }
    EXPECT_EQ(CountDeferredVerifications(), 3);

    Change(
        "UPDATE EMVS_OFFLINE_BULK_OPERATION SET REGISTER_DATE = DATEADD(-26 HOUR TO CURRENT_TIMESTAMP) ROWS 1");
    EXPECT_EQ(CountDeferredVerifications(), 2);
    EXPECT_EQ(RowsOf("SP_EMVS_OFFLINE_BULK_OPERATION('2000-01-01', '2100-01-01') WHERE IS_EXPIRED = 'T'"), 1);
    EXPECT_EQ(Line.GetBarcodesStatus(), bsWaiting);
}

TEST_F(PackBulk, WhatASaleHasSuppliedWithoutAnAnswerIsNotSuppliedAgainByHand)
{
    Gateway.OnlyFor = "SUPPLY_SINGLE_PACK";
    Gateway.Fault = EFault::Cut;
    ExpectMessage("Грешка при свързването: ");
    ASSERT_TRUE(ScanEMVSPack(Line, SamplePackCode("A"), true));
    Gateway.Fault = EFault::None;
    ChangeDatabase({}, [&] { Line.SaveToDB(LineID); });

    const std::unique_ptr<TForm> Window(NewEMVSMethodsForm());
    Window->show();
    Answers.Do([](TForm& Form) {
        TypeText(Form.focusWidget(), SamplePackCode("A"));
        QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
        EXPECT_THAT(MessageOf(Form).toStdString(), testing::HasSubstr("изпълнена още при първото изпращане"));
    });
    RunAction(*Window, "acSupply");
    EXPECT_EQ(Gateway.Verification.Received("SUPPLY_SINGLE_PACK").size(), 1);
}

TEST_F(PackBulk, PacksInHandAreDecommissionedSinglyAndTogether)
{
    const std::unique_ptr<TForm> Window(NewEMVSMethodsForm());
    Window->show();
    Choose(1);
    AnswerWithScan("A");
    RunAction(*Window, "acDecommission");
    EXPECT_EQ(Gateway.Verification.StateOf(SampleProductCode, "A"), "STOLEN");

    Answers.Do([](TForm& Form) { // scanning a code after the answer starts the same check anew
        for (const char* Serial : {"S1", "S2"})
            ScanAt(Form, SamplePackCode(Serial));
    });
    Answers.CloseWith(mrOk);
    RunAction(*Window, "acSupply");
    for (const char* Serial : {"S1", "S2"})
        EXPECT_EQ(Gateway.Verification.StateOf(SampleProductCode, Serial), "SUPPLIED");

    QWidget& Destroys = *ButtonOf(*Find<TAction>(*Window, "acDestroy"));
    Destroys.setFocus();
    Answers.Do([](TForm& Form) { Form.close(); });
    QTest::keyClick(&Destroys, Qt::Key_Space);
    EXPECT_EQ(Window->focusWidget(), ButtonOf(*Find<TAction>(*Window, "acVerify")))
        << "the next scan's Enter";

    Answers.CloseWith(mrOk);
    ScanAt(*Window, SamplePackCode("RECALL2"));
    EXPECT_THAT(Answers.Last(), testing::HasSubstr("RECALL2"));

    for (const char* Serial : {"B", "C", "B", "D"}) {
        AnswerWithScan(Serial);
        RunAction(*Window, "acAdd");
    }
    RunAction(*Window, "acDelete");
    Choose(2);
    RunAction(*Window, "acBulkType");
    Choose(2);
    RunAction(*Window, "acBulkDecommissionType");
    Answers.Do(AwaitEnd);
    RunAction(*Window, "acSend");
    EXPECT_EQ(Gateway.Verification.Received("ITE_BULK").front().Products.size(), 2);
    EXPECT_EQ(Gateway.Verification.StateOf(SampleProductCode, "C"), "DESTROYED");
    EXPECT_EQ(Find<QListWidget>(*Window, "lstCodes")->count(), 0);
}

TEST_F(PackBulk, ATestCaseIsRecordedAndShownAgain)
{
    const QString Step = QString::number(QCoreApplication::applicationPid());
    const QString Record = TAppOptions::ProgramFolder() + "/EMVSTests/TEST_CASE_ID_7_STEP_" + Step + ".txt";
    const auto Remove = qScopeGuard([&] { QFile::remove(Record); });
    const auto Dismiss = [](TForm& Form) { Form.CloseWith(mrOk); };
    Answers.Do([&](TForm& Form) {
        Find<QCheckBox>(Form, "cbTestMode")->setChecked(true);
        Find<QLineEdit>(Form, "edTestCaseID")->setText("7");
        Answers.Do(Dismiss);
        RunAction(Form, "acVerify");
        EXPECT_EQ(Answers.Seen().last(), "Не е въведен номер на стъпка за теста!");

        Find<QLineEdit>(Form, "edTestStep")->setText(Step);
        AnswerWithScan("RECALL1");
        Answers.Do(Dismiss);
        RunAction(Form, "acVerify");
        for (const auto& [Action, Text] :
             {std::pair{"acPreviewXML", "pack_state=\"RECALLED\""}, {"acRequestLog", "RECALL1,RECALLED"}}) {
            if (QString(Action) == "acRequestLog")
                Answers.Do(Dismiss);
            Answers.Do([Text = Text](TForm& Memo) {
                EXPECT_TRUE(Memo.findChild<QPlainTextEdit*>()->toPlainText().contains(Text)) << Text;
            });
            RunAction(Form, Action);
        }
    });
    AppOptions->SetBackupDir(QFileInfo(Pharmacy.Path()).path());
    ShowBgMVOTestForm();
}
