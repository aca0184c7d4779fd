#include "Platform/values/ProductCode.h"
#include "Src/verification/Verification.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Src/nzok-calculators/AtTheCalculator.h"

// The syrup has packs that must be verified.
class CalculatorPacks : public Calculators {
protected:
    CalculatorPacks()
    {
        ConnectVerification();
        AppOptions->SetAllowPrescrCalcBarcodeSelection(true);
        Change("UPDATE ARTICLE SET BARCODE1 = :CODE WHERE ID = :ID", {{"CODE", Product}, {"ID", Syrup}});
        Change("UPDATE OR INSERT INTO ARTICLE_INFO (ID, EMVS_PRODUCT) VALUES (:ID, 'T')", {{"ID", Syrup}});
    }

    const QString Product = "03800000000028";
    TTestGateway Gateway;
    const QScopedValueRollback<decltype(ExtractGS1ProductCode)> ProductCodes{ExtractGS1ProductCode};
    const QScopedValueRollback<decltype(ReadScannedCodes)> Scanner{ReadScannedCodes};
};

TEST_F(CalculatorPacks, AScannedPackIsSuppliedAndStoredWithThePrescription)
{
    const auto ScanOneOfTwo = [&](const QString& Serial) {
        Told([&] { Enter({SamplePackCode(Serial, Product)}); });
        Enter({"2"});
    };
    EXPECT_TRUE(Calculate<TPrescriptionCalcForm>([&](TForm&) {
        ScanOneOfTwo("sold");
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, {mrYes}), HasSubstr("Брой необходими баркодове: 1"));
        EXPECT_EQ(NewSales(), 0);
        Told([] { Press(Qt::Key_F3); }, {mrNo});
    }));
    EXPECT_EQ(LastPrescription()->GetItem(0).EMVSBarcodesCount(), 1);
    EXPECT_EQ(Gateway.Verification.StateOf(Product, "sold"), "SUPPLIED");

    Calculate<TPrescriptionCalcForm>([&](TForm&) {
        ScanOneOfTwo("left");
        EXPECT_THAT(Told([] { Press(Qt::Key_Escape); }, {mrOk, mrOk}), HasSubstr("Серийни номера: left"));
    });
}

TEST_F(CalculatorPacks, MorePacksThanAreSoldAreNamed)
{
    EXPECT_TRUE(Calculate<TPrescriptionCalcForm>([&](TForm&) {
        for (const char* Serial : {"A", "B"})
            Told([&] { Enter({SamplePackCode(Serial, Product)}); });
        Enter({"1"});
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, {mrOk}), HasSubstr("2 вместо 1, серийни номера A, B"));
    }));
}

TEST_F(CalculatorPacks, WaitingPacksGoAfterTheSaveAndARefusedOneDoesNotStopTheReceipt)
{
    AppOptions->SetEMVSUseRealtimeCheck(false);
    EXPECT_TRUE(Calculate<TPrescriptionPriceCalcDlgForm>([&](TForm& Window) {
        Enter({SamplePackCode("RECALL1", Product), "1"});
        TDataSet& Lines = *Find<TGrid>(Window, "dgrdPrescriptionsItems")->DataSet();
        EXPECT_EQ(Lines["EMVS_BARCODES_INFO"].AsString(), "1 / 1");
        Answers.Do([](TForm& Progress) {
            TAction* Close = Find<TAction>(Progress, "acClose");
            ASSERT_TRUE(QTest::qWaitFor([&] { return Close->Renew(), Close->isEnabled(); }, 20000));
        });
        EXPECT_THAT(Told([] { Press(Qt::Key_F3); }, {mrYes}), HasSubstr("сериен № RECALL1"));
        EXPECT_TRUE(Desk.Receipts().empty()) << "who stays may still give the sale up";
        Press(Qt::Key_F3);
    }));
    EXPECT_EQ(Gateway.Verification.Received("ITE_BULK").size(), 1);
    EXPECT_TRUE(LastPrescription()->HasFailedEMVSPacks());
    EXPECT_EQ(Desk.Receipts().size(), 1);
}

TEST_F(CalculatorPacks, OneThatIsScannedTwiceIsSoldOnce)
{
    const QString A = SamplePackCode("A", Product), B = SamplePackCode("B", Product);
    AppOptions->SetAllowPrescrCalcBarcodeSelection(false); // a scan only chooses the medicine
    const auto SoldAfter = [&](const QStringList& Scans) {
        EXPECT_TRUE(Calculate<TPrescriptionCalcForm>([&](TForm&) {
            Enter(Scans);
            Told([] { Press(Qt::Key_F3); }, {mrNo});
        }));
        const int InTheFirst = LastPrescription()->GetItem(0).GivenQuantity();
        EXPECT_TRUE(Calculate<TPrescriptionPriceCalcDlgForm>([&](TForm&) {
            Enter(Scans);
            Press(Qt::Key_Return);
            Told([] { Press(Qt::Key_F3); }, {mrNo});
        }));
        EXPECT_EQ(LastPrescription()->GetItem(0).GivenQuantity(), InTheFirst);
        return InTheFirst;
    };
    EXPECT_EQ(SoldAfter({A, A}), 1);
    EXPECT_EQ(SoldAfter({A, B, A}), 2);
}
