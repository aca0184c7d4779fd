#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/documents/InvCor.h"
#include "Src/core/ProgramClock.h"
#include "Src/stock/issues/DeliveryFileWriter.h"
#include "Src/stock/issues/PharmacyOrderIssue.h"
#include "Src/stock/Stock.h"
#include "Src/WS/chain/service/Loyalty.h"
#include "Tests/Peers/chain/ChainFixture.h"
#include "Tests/Src/stock/issues/Issuing.h"

#include <QScopedValueRollback>

using testing::HasSubstr;

class IssueDocument : public TIssuingTest {};

// Lists show the name of a document's kind, and a setting decides whether orders count the kind as demand.
TEST_F(IssueDocument, EachKindHasItsNameAndItsPlaceInTheSettingsOfOrders)
{
    for (int Kind = ikWriteOff; Kind < IssueKindsEnd; ++Kind)
        for (const bool IsNZOK : {false, true})
            EXPECT_EQ(RowsOf(QString("N_INV_COR_TYPE T JOIN DELIVERY_ORDER_INV_SETTINGS S "
                                     "ON S.DOCUMENT_TYPE_ID = T.ID WHERE T.ID = %1")
                                 .arg(IssueType(TIssueKind(Kind), IsNZOK).ID)),
                      1)
                << Kind << IsNZOK;
}

TEST_F(IssueDocument, StockFollowsALineFromFiveToTwoToNothing)
{
    const int Other = Receive(Tablets, 10, dkConsignment, "П2");
    Receive(Tablets, 10, dkNZOK, "П3");
    Give(Protocol, Lot1, 5);
    Give(Protocol, Other, 3);
    EXPECT_EQ(Protocol.Articles[0].Items.size(), 2); // without the fund's lot
    ASSERT_TRUE(Protocol.Save());
    EXPECT_EQ(std::pair(Left(Lot1), Left(Other)), std::pair(15, 7));
    EXPECT_EQ(Protocol.Articles[0].TotalBuyPrice(), Currency(9.6));

    Give(Protocol, Lot1, 2);
    Protocol.Save();
    EXPECT_EQ(Left(Lot1), 18);

    Protocol.Articles[0].Remove();
    EXPECT_FALSE(Protocol.Save());
    EXPECT_EQ(std::pair(Left(Lot1), Left(Other)), std::pair(20, 10));
    EXPECT_EQ(Documents(), 0);
    EXPECT_EQ(RowsOf("SESPA_INV_COR"), 0);
    EXPECT_EQ(There("SELECT LIST(QUANTITY || ' ' || TOTAL_SALE_PRICE) FROM DELETED_ITEM"),
              "-2 -2.4000,-3 -3.6000");
}

TEST_F(IssueDocument, TwoEditorsOfOneLineDontAddUpTheirChanges)
{
    Give(Protocol, Lot1, 5);
    Protocol.Save();
    TIzpisvane Second = Protocol;
    Give(Protocol, Lot1, 1);
    Give(Second, Lot1, 2);
    Protocol.Save();
    Second.Save();
    EXPECT_EQ(Left(Lot1), 18);
}

TEST_F(IssueDocument, TheDataThatAnotherEditorHasEnteredArentWrittenOver)
{
    Give(Protocol, Lot1, 5);
    Protocol.Save();
    TIzpisvane Second = Protocol;
    Second.CustomerID = {};
    Second.SaveHeader();
    Second.InvPaymentDate = Second.InvPaymentDate.addDays(7);
    Second.SaveHeader();
    Protocol.Remark = "друга";
    EXPECT_REFUSAL(Protocol.SaveHeader(), "Данните на изписването междувременно");
    Protocol.Load(Protocol.ID);
    Protocol.Remark = "друга";
    Protocol.SaveHeader();
    EXPECT_TRUE(There("SELECT CUSTOMER_ID FROM INV_COR WHERE REMARK = 'друга'").isNull());
}

TEST_F(IssueDocument, WhatAnotherEditorHasInvoicedStaysAsItsInvoiceSays)
{
    Give(Protocol, Lot1, 5);
    Protocol.Save();
    TIzpisvane Second = Protocol;
    Second.WantsInvoice = true;
    Second.Save();
    Give(Protocol, Lot1, 2);
    EXPECT_REFUSAL(Protocol.Save(), "Към изписването вече е издадена фактура");
    EXPECT_EQ(Left(Lot1), 15);
}

TEST_F(IssueDocument, PricesAreTheCorrectedBuyPriceAndTheSalePriceOfItsDay)
{
    Protocol.DocumentDate = N18Now().addDays(-2);
    Give(Protocol, Lot1, 10);
    EXPECT_REFUSAL(Protocol.Save(), "Документът не може да е с по-ранна дата")
        << "the goods weren't there yet";
    const TParams Of{{"LOT", Lot1}};
    Change(
        "UPDATE DELIVERY SET DEL_DATE = CURRENT_DATE - 3 WHERE ID = (SELECT DELIVERY_ID FROM DELIVERY_ITEM WHERE ID = :LOT)",
        Of);
    Protocol.Save();
    ChangeDatabase({}, [&] {
        ExecSQL(
            "INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, DELTA_PRICE) VALUES (-1, :DOC, :LOT, -1.5)",
            {{"LOT", Lot1}, {"DOC", InsertInvCor({1, N18Now().addDays(-2), 1}).ID}});
        ExecSQL(
            "INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, DELTA_PRICE) VALUES (-2, :DOC, :LOT, -5)",
            {{"LOT", Lot1}, {"DOC", InsertInvCor({1, N18Now(), 1}).ID}});
        ExecSQL("INSERT INTO SALE_PRICE_COR (ID, DOCUMENT_DATE) VALUES (-1, CURRENT_DATE - 1)");
        ExecSQL("INSERT INTO SALE_PRICE_COR_ITEM VALUES (-1, -1, :LOT, 10, 15, 17)", Of);
        ExecSQL("UPDATE DELIVERY_ITEM SET SALE_PRICE = 17 WHERE ID = :LOT", Of);
    });
    Protocol.Load(Protocol.ID);
    EXPECT_EQ(Protocol.Articles[0].TotalBuyPrice(), Currency(10.5));
    EXPECT_EQ(Protocol.Articles[0].TotalSalePrice(), Currency(15));
    EXPECT_EQ(There("SELECT NOT_PAID FROM SP_INV_COR_PAYMENT(CURRENT_DATE - 9, CURRENT_DATE, 1, NULL)")
                  .value<Currency>(),
              Currency(10.5));
}

TEST_F(IssueDocument, ACountedArticleStopsOnlyTheStoreThatIsCounted)
{
    Give(Protocol, Lot1, 1);
    Change("UPDATE ARTICLE SET IS_INVENTORISED = 'T' WHERE ID = :ID", {{"ID", Tablets.ID()}});
    for (const int Store : {0, 1, 3, 2}) {
        Change("UPDATE COMPANY_DATA SET INVENTORY_INFO = :STORE", {{"STORE", Store}});
        if (Store == 2)
            EXPECT_TRUE(Protocol.Save());
        else
            EXPECT_REFUSAL(Protocol.Save(), "Съществуват стоки в режим") << Store;
    }
}

TEST_F(IssueDocument, IsEditedWithItsRightAndWhileItIsYoung)
{
    const QScopedValueRollback<std::function<QDateTime()>> AfterAShortDay( // summer time began the day before
        ProgramClock, [] { return QDateTime(QDate(2026, 3, 30), QTime(12, 0)); });
    AppOptions->AdvancedOptions()->SetEnableInvCorReadOnlyModeAfterXDays(true);
    for (const auto& [MaxDays, Age, May] : {std::tuple(7, 7, true), {7, 8, false}, {0, 800, true}}) {
        AppOptions->SetInvCorMaxDaysForEditing(MaxDays);
        Protocol.DocumentDate = N18Now().addDays(-Age);
        EXPECT_EQ(Protocol.MayBeEdited(), May) << Age;
    }
    SetCurrentUser(-1);
    EXPECT_FALSE(Protocol.MayBeEdited());
    EXPECT_TRUE(TIzpisvane(ikSample, true).MayBeEdited());
}

TEST_F(IssueDocument, PacksStayWithTheArticleWhenItsFirstLineGoes)
{
    const int Other = Receive(Tablets, 10, dkFreeSale, "П2");
    Give(Protocol, Lot1, 15);
    Give(Protocol, Other, 6);
    Change("INSERT INTO EMVS_PACK (ID) VALUES (7)");
    Protocol.Articles[0].IsEMVSProduct = true;
    Protocol.Articles[0].EMVSInfo.AddPack({.PackID = 7});
    EXPECT_EQ(Protocol.GetMissingEMVSPacks().Packs, 2);
    Protocol.Save();
    Give(Protocol, Lot1, 0);
    Protocol.Save();
    EXPECT_TRUE(Protocol.Articles[0].EMVSInfo.FindPack(7));
    EXPECT_EQ(RowsOf("EMVS_INV_COR_ITEM_INFO"), 1);
}

TEST_F(IssueDocument, PointsAreTakenOnceForGoodsThatWereGiven)
{
    Change("INSERT INTO LOYALTY_BONUS_ARTICLE VALUES (:ID, 2, 50)", {{"ID", Tablets.ID()}});
    Protocol.Loyalty = TLoyaltyIssue{.PointsAccumulated = 100};
    Give(Protocol, Lot1, 10);
    TTestChain Chain;
    Change("UPDATE CUSTOMER SET BARCODE = '7700000012' WHERE ID = :ID", {{"ID", Protocol.CustomerID}});
    const QString Service = GeneralOptions->WorkingMode.WSServerAddress();
    GeneralOptions->WorkingMode.SetWSServerAddress("127.0.0.9"); // no server is at this address
    EXPECT_REFUSAL(Protocol.Save(), "Грешка при получаването на данни");
    EXPECT_EQ(std::pair(Left(Lot1), Documents()), std::pair(20, 0));
    EXPECT_TRUE(Protocol.IsNew());
    GeneralOptions->WorkingMode.SetWSServerAddress(Service);

    TIzpisvane Quicker(ikProtocol, false);
    Quicker.PrepareNew("друга");
    Give(Quicker, Lot1, 15);
    Quicker.Save();
    EXPECT_THROW(Protocol.Save(), EUnableToDecreaseQLeftException);
    EXPECT_TRUE(Protocol.IsNew()) << "nothing is stored, so nothing may be handed out";
    Give(Quicker, Lot1, 0);
    Quicker.Save();

    Chain.Fault = TSimulatedChain::EFault::Lost;
    EXPECT_REFUSAL(Protocol.Save(), "Грешка при получаването на данни");
    EXPECT_EQ(std::pair(Left(Lot1), Documents()), std::pair(10, 1)) << "the card may have paid for them";
    EXPECT_TRUE(Protocol.IsReadOnly());
    EXPECT_REFUSAL(SettleLoyaltyIssues(), "Грешка при получаването на данни");
    Chain.Fault = TSimulatedChain::EFault::None;
    Change("UPDATE LOYALTY_BONUS_ARTICLE SET PACK_QUANTITY = 0");
    Answers.Click("OK");
    SettleLoyaltyIssues();
    EXPECT_THAT(Answers.Last(), HasSubstr("Не е известно")) << "others may spend their points";
    Change("UPDATE LOYALTY_BONUS_ARTICLE SET PACK_QUANTITY = 2");
    Answers.Click("OK");
    SettleLoyaltyIssues();
    EXPECT_THAT(Answers.Last(), HasSubstr("Не изписвайте стоките втори път"));
    SettleLoyaltyIssues();
    EXPECT_EQ(RowsOf("LOYALTY_INV_COR WHERE LOYALTY_EVENT_ID = 1000 AND LOYALTY_POINTS_USED = 25"), 1);
    EXPECT_EQ(CheckLoyaltyCustomerCard("7700000012").Points, 95) << "120 less 25, once";
    EXPECT_FALSE(Protocol.IsReadOnly());
}

TEST_F(IssueDocument, AnEmptiedProtocolDoesNotTakeItsPaymentsWithIt)
{
    Give(Protocol, Lot1, 8);
    Protocol.Save();
    Change("INSERT INTO INV_COR_PAYMENT VALUES (-1, :ID, CURRENT_DATE, 1)", {{"ID", Protocol.ID}});
    Give(Protocol, Lot1, 0);
    EXPECT_REFUSAL(Protocol.Save(), "По протокола има въведени плащания");
    EXPECT_EQ(std::pair(Left(Lot1), Protocol.HasPayments()), std::pair(12, true));
}

TEST_F(IssueDocument, AnOrderIsSpreadOverTheLotsAndItsShortfallTold)
{
    const int Other = Receive(Tablets, 10, dkFreeSale, "П2");
    EmptyShelf(Syrup);
    const TPharmacyOrderInvCorInfo Order{.Items = {{Tablets.ID(), 5}, {Syrup.ID(), 2}, {Tablets.ID(), 20}}};
    EXPECT_THAT(
        ImportPharmacyOrder(Protocol, Order).join('|').toStdString(),
        testing::EndsWith("Тусивенда сироп 150 мл -> Недостатъчно количество (Заявено 2 / Отпуснато 0)"));
    const auto Sent = BuildCentralTransfer(Protocol, Order).Articles;
    ASSERT_EQ(Sent.size(), 1);
    EXPECT_EQ(std::pair(Sent[0].Lots.last().DeliveryItemID, Sent[0].Lots.last().Quantity),
              std::pair(Other, 5));
}

TEST_F(IssueDocument, TheDeliveryFileHasWholePacks)
{
    Give(Protocol, Lot1, 15);
    Protocol.Articles[0].Items[0].SupplierUnitPrice = 11;
    AppOptions->SetUseSupplierUnitPriceInDischargeExports(true);
    const QString File = Pharmacy.Path() + ".S$$";
    EXPECT_THAT(ExportToDeliveryFile(Protocol, File).last().toStdString(),
                HasSubstr("Партида: П1 Количество: 15"));
    EXPECT_EQ(ReadFile(File), QByteArray::number(Tablets.ID()) + ToWin1251(u"S\tМигренелан табл. х 10\t2\t") +
                                  ToMik(u"БР") + "\t11.00\t10.00\t" +
                                  N18Date().addYears(2).toString("yyyyMMdd").toLatin1() +
                                  ToWin1251(u"\tП1\t\t15.00\t\r\n"));
}
