#include "Src/core/database/ChangeDatabase.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/stock/issue-windows/IzpisvaneArticleEditDialogForm.h"
#include "Src/stock/issues/ProtocolToSale.h"
#include "Src/verification/packs/PackSales.h"
#include "Src/verification/PackScanning.h"
#include "Tests/Peers/gateway/GatewayFixture.h"
#include "Tests/Src/stock/issues/Issuing.h"
#include "Tests/Support/Keys.h"
#include "Tests/Support/Windows.h"

#include <gmock/gmock-matchers.h>

#include <QTest>

class IssuedPacks : public TIssuingTest {
protected:
    void ScanPack(TForm& Editor, const QString& Serial)
    {
        Answers.Do([=](TForm& Form) {
            TypeText(Form.focusWidget(), SamplePackCode(Serial));
            QTest::keyClick(Form.focusWidget(), Qt::Key_Return);
        });
        RunAction(Editor, "acAddGS1Barcode");
    }

    TTestGateway Gateway;
};

TEST_F(IssuedPacks, AWriteOffDestroysItsPacksAndStaysOpenForOneThatFailed)
{
    AppOptions->SetEMVSUseRealtimeCheck(true);
    TArticle Verified;
    Verified.Load(FindArticleIDByBarcode(SampleProductCode));
    const int TwoPacks = 2 * TIzpisvaneArticle(Verified.ID()).PackFactor();
    const int LotID = Receive(Verified, TwoPacks);
    TIzpisvane WriteOff(ikWriteOff, false);
    Give(WriteOff, LotID, TwoPacks);
    TIzpisvaneArticleEditDialogForm Editor(WriteOff);

    ScanPack(Editor, "A");
    EXPECT_EQ(Editor.Rows["EMVS_BARCODES_INFO"].AsString(), "1 / 2");
    EXPECT_EQ(Gateway.Verification.StateOf(SampleProductCode, "A"), "ACTIVE")
        << "the write-off may be given up";
    Answers.Click("Yes"); // stays to scan the other pack
    RunAction(Editor, "acClose");
    EXPECT_EQ(Left(LotID), TwoPacks);

    ScanPack(Editor, "FAKE1");
    Answers.Do([](TForm& Sending) {
        TAction* Close = Find<TAction>(Sending, "acClose");
        ASSERT_TRUE(QTest::qWaitFor([&] { return Close->Renew(), Close->isEnabled(); }, 20000));
        Close->Execute();
    });
    Answers.Click("Yes"); // stays to correct it
    RunAction(Editor, "acClose");
    EXPECT_EQ(std::pair(Editor.ModalResult(), Left(LotID)), std::pair(0, 0));
    EXPECT_EQ(Gateway.Verification.StateOf(SampleProductCode, "A"), "DESTROYED");

    RunAction(Editor, "acClose");
    EXPECT_EQ(std::tuple(Editor.ModalResult(), Left(LotID), RowsOf("EMVS_INV_COR_ITEM_INFO")),
              std::tuple(1, 0, 2));
    EXPECT_EQ(Gateway.Verification.Received("ITE_BULK").size(), 1);
}

TEST_F(IssuedPacks, WhenAPackComesBackThoseOfItsLineAreNamed)
{
    TArticle Verified;
    Verified.Load(FindArticleIDByBarcode(SampleProductCode));
    const int Pack = TIzpisvaneArticle(Verified.ID()).PackFactor(), LotID = Receive(Verified, 2 * Pack);
    Give(Protocol, LotID, 2 * Pack);
    TEMVSInvCorItemInfo& Packs = Protocol.Articles[0].EMVSInfo;
    for (const char* Serial : {"A", "B"})
        ASSERT_TRUE(ScanEMVSPack(Packs, SamplePackCode(Serial), false, {}, psSupplied));
    Protocol.Save();
    Answers.Do([](TForm& Sending) {
        TAction* Close = Find<TAction>(Sending, "acClose");
        ASSERT_TRUE(QTest::qWaitFor([&] { return Close->Renew(), Close->isEnabled(); }, 20000));
    });
    SendEMVSPendingPacks(pdInvCor, Protocol.ID, psSupplied);

    Protocol.Load(Protocol.ID);
    Give(Protocol, LotID, Pack);
    Answers.Click("OK");
    Protocol.Save();
    EXPECT_THAT(Answers.Seen().last().toStdString(), testing::HasSubstr("2 вместо 1, серийни номера A, B"));
}

TEST_F(IssuedPacks, OfTwoThatTheCustomerHasAndPaysOneTheOtherCanStillBeSold)
{
    TArticle Verified;
    Verified.Load(FindArticleIDByBarcode(SampleProductCode));
    const int Pack = TIzpisvaneArticle(Verified.ID()).PackFactor(), LotID = Receive(Verified, 2 * Pack);
    Give(Protocol, LotID, 2 * Pack);
    TEMVSInvCorItemInfo& Given = Protocol.Articles[0].EMVSInfo;
    for (const char* Serial : {"A", "B"})
        ASSERT_TRUE(ScanEMVSPack(Given, SamplePackCode(Serial), false, {}, psSupplied));
    Protocol.Save();
    Protocol.Load(Protocol.ID);

    Answers.Click("No", "Върнати ли са");
    TransformProtocolToSale(Protocol, [&](int) {
        Change(
            "INSERT INTO SALE (ID, SALE_TYPE_ID, SALE_DATE) VALUES (NEXT VALUE FOR SALE_ID, 1, CURRENT_TIMESTAMP)");
        Sell(LotID, Pack);
        TEMVSSaleItemInfo Sold;
        for (const TEMVSPackInfo& Each : Protocol.Articles[0].EMVSInfo.Packs())
            Sold.AddPack({.PackOperationID = Each.PackOperationID, .PackID = Each.PackID});
        ChangeDatabase({lkPacks}, [&] { Sold.SaveToDB(GetMaxValue("ID", "SALE_ITEM")); });
        return GetMaxValue("ID", "SALE");
    });
    TIzpisvane Rest(ikProtocol, false);
    Rest.Load(GetMaxValue("ID", "INV_COR"));
    ASSERT_EQ(Rest.Articles[0].EMVSInfo.ItemsCount(), 1);
    EXPECT_EQ(FindSaleOfPack(Rest.Articles[0].EMVSInfo.Packs()[0].PackID).ID, -1);
    EXPECT_EQ(RowsOf("EMVS_SALE_ITEM_INFO"), 1);
}

// There they are sold. The window says so, too.
TEST_F(IssuedPacks, WhatAnotherPharmacyOfTheFirmGetsIsNeitherAskedForNorGivenOut)
{
    TArticle Verified;
    Verified.Load(FindArticleIDByBarcode(SampleProductCode));
    const int Pack = TIzpisvaneArticle(Verified.ID()).PackFactor();
    const int LotID = Receive(Verified, Pack);
    Protocol.CustomerID = There("SELECT MIN(ID) FROM INVOICE");
    Change("UPDATE INVOICE SET BULSTAT = (SELECT BULSTAT FROM COMPANY_DATA) WHERE ID = :ID",
           {{"ID", Protocol.CustomerID}});
    Give(Protocol, LotID, Pack);
    TIzpisvaneArticleEditDialogForm Editor(Protocol);
    EXPECT_FALSE(Find<QCheckBox>(Editor, "cbEMVSVerify")->isChecked());
    EXPECT_FALSE(Find<TAction>(Editor, "acAddGS1Barcode")->isVisible());
    RunAction(Editor, "acClose");
    EXPECT_EQ(std::pair(Editor.ModalResult(), Left(LotID)), std::pair(1, 0));
}

TEST_F(IssuedPacks, AProtocolThatBecameASaleAsksForNone)
{
    TArticle Verified;
    Verified.Load(FindArticleIDByBarcode(SampleProductCode));
    const int Pack = TIzpisvaneArticle(Verified.ID()).PackFactor(), LotID = Receive(Verified, Pack);
    Protocol.CustomerID = There("SELECT MIN(ID) FROM CUSTOMER WHERE ID NOT IN (SELECT ID FROM INVOICE)");
    Give(Protocol, LotID, Pack);
    Protocol.Save();
    TransformProtocolToSale(Protocol, [&](int) {
        Sell(LotID, Pack);
        return GetMaxValue("ID", "SALE");
    });
    Protocol.Load(Protocol.ID);
    TIzpisvaneArticleEditDialogForm Editor(Protocol);
    EXPECT_TRUE(Find<QCheckBox>(Editor, "cbEMVSVerify")->isChecked());
    RunAction(Editor, "acClose");
    EXPECT_EQ(Editor.ModalResult(), 1);
}
