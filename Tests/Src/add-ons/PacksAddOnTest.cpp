#include "Src/add-ons/PacksAddOn.h"
#include "Platform/db/DatabaseError.h"
#include "Platform/values/ProductCode.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/sale/list/SaleLaunchers.h"
#include "Src/sale/text-mode/DOSSaleEditDlgForm.h"
#include "Src/stock/issues/Izpisvane.h"
#include "Src/stock/issues/ProtocolToSale.h"
#include "Src/verification/PackScanning.h"
#include "Src/verification/Verification.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Src/sale/counter/Counter.h"

#include <QScopedValueRollback>

#include <ibase.h>

// The syrup has packs that must be verified.
class PacksAtTheCounter : public TCounterTest {
protected:
    PacksAtTheCounter()
    {
        ConnectVerification();
        SaleAddOns = {MakePacksAddOn};
        AppOptions->SetDirectSaleType(dstAutomaticLots);
        Change("UPDATE OR INSERT INTO ARTICLE_INFO (ID, EMVS_PRODUCT) VALUES (:ID, 'T')", {{"ID", Syrup}});
    }
    ~PacksAtTheCounter() override
    {
        SaleAddOns.clear();
        ExtractGS1ProductCode = {};
        ReadScannedCodes = {};
    }

    void AwaitBulkWindow()
    {
        Answers.Do([](TForm& Form) {
            TAction* Close = Find<TAction>(Form, "acClose");
            ASSERT_TRUE(QTest::qWaitFor([&] { return Close->Renew(), Close->isEnabled(); }, 20000));
        });
    }

    std::string StoredResults()
    {
        return There(R"(SELECT LIST(COALESCE(O.OPERATION_RESULT, '?'), '')
                        FROM EMVS_SALE_ITEM_INFO I
                        JOIN EMVS_PACK_OPERATION O ON O.ID = I.EMVS_PACK_OPERATION_ID)")
            .toString()
            .toStdString();
    }

    const QString Product = "0" + SyrupCode;
    TTestGateway Gateway;
};

TEST_F(PacksAtTheCounter, AScanSuppliesThePackAndAMissingOneIsAskedFor)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Told([&] { Scan(SamplePackCode("aB/1", Product)); });
        Type("2");
        for (const int Staying : {mrYes, mrCancel})
            EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, Staying), Says("Брой необходими баркодове: 1"));
        EXPECT_EQ(NewSales(), 0);

        Answers.Do([&](TForm&) { Scan(SamplePackCode("aB/2", Product)); });
        Press(Qt::Key_1, Qt::ControlModifier);
        Return(Editor);
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(StoredResults(), "TT");
    EXPECT_EQ(Gateway.Verification.StateOf(Product, "aB/1"), "SUPPLIED");
    EXPECT_TRUE(Gateway.Verification.Received("ITE_BULK").isEmpty());
}

// Nobody at the counter is asked to update the gateway.
TEST_F(PacksAtTheCounter, NoCustomerWaitsUntilAnOldGatewayIsUpdated)
{
    Gateway.Fault = TSimulatedGateway::EFault::TooOld;
    const QScopedValueRollback Second(GatewayTimes.Second, 2000);
    AppOptions->SetEMVSUseRealtimeCheck(false);
    QElapsedTimer Waited;
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm&) {
        Scan(SamplePackCode("A", Product));
        AwaitBulkWindow();
        Waited.start();
        Press(Qt::Key_F3);
    }));
    EXPECT_LT(Waited.elapsed(), 30000);
    EXPECT_EQ(Gateway.Verification.StateOf(Product, "A"), "SUPPLIED");
}

TEST_F(PacksAtTheCounter, AScanThatALineLacksAddsNoPack)
{
    AppOptions->SetDirectSaleType(dstStandard);
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        for (const int Sold : {1, 2}) { // the second pack adds one to the quantity
            Told([&] { Scan(SamplePackCode(QString::number(Sold), Product)); });
            const TSaleItem* Line = Editor.Sale().FindItemByArticleID(Syrup);
            ASSERT_TRUE(Line);
            EXPECT_EQ(Line->Quantity(), Sold);
        }
    });
}

TEST_F(PacksAtTheCounter, TwoPacksAreTwoAlsoWhereALotEndsWithinTheFirst)
{
    const QString Code = "3800000000035";
    const int Tablets = AddArticle("ТАБЛЕТКИ ЗА ПРОБА", Code, 20);
    Change("UPDATE OR INSERT INTO ARTICLE_INFO (ID, EMVS_PRODUCT) VALUES (:ID, 'T')", {{"ID", Tablets}});
    for (const int Quantity : {10, 200})
        AddLot(Tablets, "T", Quantity, Currency(4));
    const auto ScanPack = [&](const char* Serial) {
        Told([&] { Scan(SamplePackCode(Serial, "0" + Code)); });
    };
    const auto Sold = [](TSaleWindow& Sale) { return Sale.Document().Lines().at(0)->DistributedQuantity(); };
    Sell([&](TSaleEditDlgForm& Editor) {
        ScanPack("A");
        Scan("0/15"); // tablets, out of two packs
        ScanPack("B");
        Press(Qt::Key_Return);
        EXPECT_EQ(Sold(Editor), 15);
    });
    AppOptions->SetDirectSaleType(dstStandard);
    Sell([&](TSaleEditDlgForm& Editor) {
        ScanPack("C");
        ScanPack("D");
        EXPECT_EQ(Sold(Editor), 40);
    });
    Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrYes), Says("Брой необходими баркодове: 1"));
        for (const char* Unasked : {"G", "H"})
            ScanPack(Unasked);
        EXPECT_EQ(Sold(Editor), 40);
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrYes), Says("Брой необходими баркодове: 2"));
        ScanPack("I");
        EXPECT_EQ(Sold(Editor), 40) << "F3 has asked for it";
    });
    TDOSSaleEditDlgForm Terminal;
    Answers.Do([&](TForm&) {
        ScanPack("E");
        ScanPack("F");
        EXPECT_EQ(Sold(Terminal), 40);
        for (const char* Serial : {"1", "2"})
            Scan(SamplePackCode(Serial, "0" + AspirinCode));
        EXPECT_EQ(Sold(Terminal), 40) << "packs that nobody verifies";
    });
    Terminal.Execute();
}

TEST_F(PacksAtTheCounter, AMissingOneThatIsScannedOverItsQuestionIsTaken)
{
    AppOptions->SetDirectSaleType(dstStandard);
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SyrupCode);
        Answers.Do([&](TForm& Question) {
            Scan(SamplePackCode("1", Product));
            ScanAt(Question, AspirinCode);
            Question.CloseWith(mrYes);
        });
        Answers.CloseWith(mrOk);
        Press(Qt::Key_F3);
        EXPECT_THAT(Answers.Seen().last(), Says("сканирахте и:\n\nАСПИРИН ЗА ПРОБА\n\n"));
        Return(Editor);
        Told([] { Rest(); }); // the verdict on the pack
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(Desk.Receipts().at(0).Total, Currency(7.5));
    EXPECT_EQ(Gateway.Verification.StateOf(Product, "1"), "SUPPLIED");
}

// The separator in a scanned code is a key that a quantity field doesn't take.
TEST_F(PacksAtTheCounter, PacksThatFollowOneAnotherKeepTheirSerials)
{
    Sell([&](TSaleEditDlgForm& Editor) {
        for (const char* Serial : {"1", "2"}) {
            Told([&] { Scan(SamplePackCode(Serial, Product).replace("·", QChar(0x1D))); });
            EXPECT_EQ(Gateway.Verification.StateOf(Product, Serial), "SUPPLIED");
        }
        Press(Qt::Key_Return);
        EXPECT_EQ(Editor.Sale().GetTotalPrice(), Currency(15));
    });
}

TEST_F(PacksAtTheCounter, APackThatWasSuppliedWhenTheConnectionBrokeIsOnTheBill)
{
    AppOptions->SetDirectSaleType(dstStandard);
    bool Breaks = false;
    const std::function<void(TTransaction&)> Commit = [&](TTransaction& Unit) {
        if (!std::exchange(Breaks, false))
            return Unit.Commit();
        Unit.Rollback();
        throw EDatabaseError("Връзката прекъсна", {}, isc_net_read_err, -902);
    };
    const QScopedValueRollback Committing(CommitUnit, Commit);
    Sell([&](TSaleEditDlgForm& Editor) {
        Answers.Do([&](TForm&) { Breaks = true; }); // the verdict about the pack
        Answers.Click("Retry");
        Answers.Do([](TForm& Verdict) {
            EXPECT_THAT(Find<QLabel>(Verdict, "lblMessage")->text().toStdString(),
                        testing::HasSubstr("още при първото изпращане"));
        });
        Scan(SamplePackCode("1", Product));
        const TSaleItem* Line = Editor.Sale().FindItemByArticleID(Syrup);
        ASSERT_TRUE(Line);
        EXPECT_EQ(Line->Quantity(), 1);
        EXPECT_EQ(Line->EMVSInfo.GetBarcodesStatus(), bsPassed);
    });
}

TEST_F(PacksAtTheCounter, TheNextScanNeitherTakesTheVerdictAwayNorIsLost)
{
    AppOptions->SetDirectSaleType(dstStandard);
    Sell([&](TSaleEditDlgForm& Editor) {
        Answers.Do([](TForm& Verdict) {
            EXPECT_THAT(Find<QLabel>(Verdict, "lblMessage")->text().toStdString(),
                        testing::HasSubstr("Не отпускайте тази опаковка!"));
            ScanAt(Verdict, AspirinCode);
            EXPECT_TRUE(Verdict.isVisible());
            Press(Qt::Key_Return);
            EXPECT_FALSE(Verdict.isVisible());
        });
        Scan(SamplePackCode("RECALL1", Product));
        EXPECT_TRUE(Editor.Sale().FindItemByArticleID(Aspirin));
        EXPECT_FALSE(Editor.Sale().FindItemByArticleID(Syrup));
    });
}

TEST_F(PacksAtTheCounter, AWarningAfterTheSaveKeepsTheCashierOnceBeforeTheReceipt)
{
    AppOptions->SetEMVSUseRealtimeCheck(false);
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm& Editor) {
        Scan(SamplePackCode("RECALL1", Product));
        Press(Qt::Key_Return);
        EXPECT_THAT(Told([&] { Scan(SamplePackCode("RECALL1", Product)); }), Says("вече е в продажбата"));
        AwaitBulkWindow();
        Answers.CloseWith(mrYes);
        Press(Qt::Key_F3);
        EXPECT_THAT(Answers.Seen().last(), Says("сериен № RECALL1: "));
        EXPECT_TRUE(Desk.Receipts().empty());
        Return(Editor);
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(Left(SyrupLot), 4);
    EXPECT_EQ(StoredResults(), "F");
    EXPECT_EQ(Gateway.Verification.Received("ITE_BULK").size(), 1);
}

TEST_F(PacksAtTheCounter, TheTextModeSuppliesAPackAndSellsNoRecalledOne)
{
    AppOptions->SetDirectSaleType(dstTextMode);
    Answers.Do([&](TForm&) {
        for (const char* Serial : {"RECALL1", "aB/1"})
            Told([&] { Scan(SamplePackCode(Serial, Product)); });
        Answers.Do([](TForm&) { Press(Qt::Key_Escape); });
        Press(Qt::Key_Escape);
    });
    EnterDirectSales();
    EXPECT_EQ(Desk.Receipts().at(0).Total, Currency(7.5));
    EXPECT_EQ(Gateway.Verification.StateOf(Product, "aB/1"), "SUPPLIED");
    EXPECT_EQ(StoredResults(), "T");
}

TEST_F(PacksAtTheCounter, ASaleThatIsGivenUpNamesThePacksThatStaySupplied)
{
    EXPECT_FALSE(Sell([&](TSaleEditDlgForm&) {
        Told([&] { Scan(SamplePackCode("aB/1", Product)); });
        Press(Qt::Key_Return);
        Answers.Click("No");
        Answers.Click("OK");
        Answers.Click("OK");
        Press(Qt::Key_Escape);
    }));
    EXPECT_THAT(Answers.Seen().last(), Says("Серийни номера: aB/1"));
}

TEST_F(PacksAtTheCounter, OfPacksThatWereScannedForMoreThanIsSoldOneGoesBackToTheShelf)
{
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm&) {
        for (const char* Serial : {"A", "B"})
            Told([&] { Scan(SamplePackCode(Serial, Product)); });
        Type("1");
        Press(Qt::Key_Return);
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }), Says("2 вместо 1, серийни номера A, B"));
    }));
    EXPECT_EQ(Left(SyrupLot), 4);
}

// The customer has the packs since the protocol. Scanning them again would be refused, and raise an alarm.
TEST_F(PacksAtTheCounter, AProtocolThatBecomesASaleBringsItsPacks)
{
    TIzpisvane Protocol(ikProtocol, false);
    const auto BecomeSale = [&](const QStringList& Serials, const std::function<void()>& Work) {
        Protocol = TIzpisvane(ikProtocol, false);
        Protocol.PrepareNew({});
        Protocol.AddArticleAllLots(Syrup);
        TIzpisvaneArticle& Given = Protocol.Articles[0];
        Given.Items[0].GivenQuantity = int(Serials.size());
        for (const QString& Serial : Serials)
            ASSERT_TRUE(ScanEMVSPack(Given.EMVSInfo, SamplePackCode(Serial, Product), false, {}, psSupplied));
        Protocol.Save();
        AwaitBulkWindow();
        SendEMVSPendingPacks(pdInvCor, Protocol.ID, psSupplied);
        ASSERT_TRUE(CheckN18DeviceBeforeSale());
        Answers.Do([&](TForm&) {
            QCoreApplication::processEvents();
            Work();
        });
        TransformProtocolToSale(Protocol, TransferIssueDocumentToSale);
    };
    BecomeSale({"A", "B"}, [] { Press(Qt::Key_F3); });
    EXPECT_EQ(StoredResults(), "TT");
    EXPECT_EQ(Gateway.Verification.Received("ITE_BULK").size(), 1);

    BecomeSale({"C"}, [&] {
        Told([] { Press(Qt::Key_F8); }, mrYes);
        Scan(AspirinCode);
        Scan("1");
        Press(Qt::Key_Return);
        Press(Qt::Key_F3);
    });
    EXPECT_FALSE(Protocol.IsReadOnly()) << "nothing of it was sold";

    BecomeSale({"D", "E"}, [&] {
        Press(Qt::Key_F6);
        Press(Qt::Key_Tab);
        Scan("1");
        Answers.Click("OK", "вместо 1, серийни номера D, E");
        Answers.Click("Yes", "Върнати ли са");
        Press(Qt::Key_F3);
    });
}

TEST_F(PacksAtTheCounter, WithTheGatewayDownThePharmacyGoesOnSelling)
{
    Gateway.Fault = TSimulatedGateway::EFault::Dead;
    EXPECT_TRUE(Sell([&](TSaleEditDlgForm&) {
        EXPECT_THAT(Told([&] { Scan(SamplePackCode("A", Product)); }), Says("Грешка при свързването"));
        AwaitBulkWindow();
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(Desk.Receipts().size(), 1);
    EXPECT_EQ(StoredResults(), "?");
    EXPECT_EQ(CountDeferredVerifications(), 1);
}

TEST_F(PacksAtTheCounter, APackThatItsCustomerTakesToAnotherTillIsSoldOnce)
{
    const auto SellHere = [&](const std::function<void(TSaleEditDlgForm&)>& Then) {
        Sell([&](TSaleEditDlgForm& Editor) {
            Told([&] { Scan(SamplePackCode("F", Product)); });
            Press(Qt::Key_Return);
            Then(Editor);
        });
    };
    SellHere([&](TSaleEditDlgForm& First) {
        SellHere([](TSaleEditDlgForm&) { Press(Qt::Key_F3); });
        const QString Elsewhere = There("SELECT MAX(DOCUMENT_NO) FROM SALE").toString();
        Return(First);
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, mrYes), Says("сериен № F: продажба № " + Elsewhere));
        EXPECT_EQ(NewSales(), 1);
        Answers.Click("No", "запазите промените?");
        Answers.Click("OK", "анулирана"); // no message says that a pack has to come back
        Press(Qt::Key_Escape);
    });
    EXPECT_EQ(Left(SyrupLot), 4);
}
