#include "Src/stock/issues/ProtocolToSale.h"
#include "Tests/Src/stock/issues/Issuing.h"

// The protocol has given out eight of the twenty tablets.
class ProtocolToSale : public TIssuingTest {
protected:
    ProtocolToSale()
    {
        Give(Protocol, Lot1, 8);
        Protocol.Save();
    }

    auto State() // the lot's quantity, what other tills may sell, whether the protocol is closed
    {
        const int ForOthers =
            There(
                QString(
                    R"(SELECT IIF(FN_MAY_BE_SOLD(ID, IS_NOT_FOR_SALE, 'F', NULL), FN_LOT_PRESENT(ID, NULL), 0)
                       FROM DELIVERY_ITEM
                       WHERE ID = %1)")
                    .arg(Lot1))
                .toInt();
        return std::tuple(Left(Lot1), ForOthers, Protocol.IsReadOnly());
    }

    int SellTablets(int Quantity)
    {
        Sell(Lot1, Quantity);
        return GetMaxValue("ID", "SALE");
    }

    static void BeFoundGone()
    {
        Change("UPDATE INV_COR_TRANSFORM SET CONNECTION_ID = -CONNECTION_ID");
        SettleInterruptedProtocolSales();
    }
};

TEST_F(ProtocolToSale, OnlyWhatASaleTakesComesBackFromTheProtocol)
{
    const auto Demanded = [this] { return There("SELECT SUM(UNITS) FROM DEMANDED_LINE").toInt(); };
    const int OutByProtocol = Demanded();
    EXPECT_THROW(TransformProtocolToSale(Protocol, [](int) -> int { throw EError("Срив"); }), EError);
    TransformProtocolToSale(Protocol, [&](int) {
        SettleInterruptedProtocolSales(); // must leave a sale alone that is being made
        EXPECT_EQ(State(), std::tuple(20, 12, true));
        return -1;
    });
    EXPECT_EQ(State(), std::tuple(12, 12, false));
    EXPECT_EQ(RowsOf("INV_COR WHERE DOCUMENT_TYPE_ID = 9"), 0);

    Answers.Click("No", "остават в наличност");
    TransformProtocolToSale(Protocol, [&](int) { return SellTablets(5); });
    EXPECT_EQ(State(), std::tuple(12, 12, true));
    TIzpisvane Rest(ikProtocol, false);
    Rest.Load(GetMaxValue("ID", "INV_COR"));
    EXPECT_EQ(std::tuple(Rest.ArticleFor(Tablets.ID()).GivenQuantity(), Rest.CustomerID, Rest.IsReadOnly()),
              std::tuple(3, Protocol.CustomerID, false))
        << "what the customer keeps can still be billed";
    EXPECT_EQ(Demanded(), OutByProtocol) << "an order replaces once what is gone";
    EXPECT_REFUSAL(TransformProtocolToSale(Protocol, [](int) { return -1; }),
                   "Протоколът вече е прехвърлен в продажба");
    Protocol.WantsInvoice = true;
    EXPECT_REFUSAL(Protocol.Save(), "Протоколът е прехвърлен в продажба") << "the sale has the invoice";
}

TEST_F(ProtocolToSale, WhatTheCustomerBringsBackIsInStockAgain)
{
    Answers.Click("Yes", Tablets.CYR_NAME());
    TransformProtocolToSale(Protocol, [&](int) { return SellTablets(5); });
    EXPECT_EQ(State(), std::tuple(15, 15, true));
}

TEST_F(ProtocolToSale, OtherTillsSellWhatTheCustomerDoesNotHave)
{
    const auto TakeElsewhere = [this](int Quantity) {
        const QVariant IsTaken =
            There(QString("EXECUTE PROCEDURE SP_TAKE_QUANTITY(%1, %2)").arg(Lot1).arg(Quantity));
        Pharmacy.Transaction().Rollback();
        return IsTaken == "T";
    };
    TransformProtocolToSale(Protocol, [&](int) {
        EXPECT_EQ(std::pair(TakeElsewhere(12), TakeElsewhere(13)), std::pair(true, false));
        return SellTablets(20);
    });
    EXPECT_EQ(Left(Lot1), 0);
}

TEST_F(ProtocolToSale, OneThatIsPartlyPaidOrInvoicedIsNotSoldOnceMore)
{
    Change("INSERT INTO INV_COR_PAYMENT VALUES (-1, :ID, CURRENT_DATE, 1)", {{"ID", Protocol.ID}});
    EXPECT_REFUSAL(TransformProtocolToSale(Protocol, [&](int) { return SellTablets(8); }),
                   "По протокола има въведени плащания");
    Change("DELETE FROM INV_COR_PAYMENT");
    Change("UPDATE INV_COR_INVOICE SET INNER_INVOICE_NO = 7 WHERE ID = :ID", {{"ID", Protocol.ID}});
    EXPECT_REFUSAL(TransformProtocolToSale(Protocol, [&](int) { return SellTablets(8); }),
                   "Към протокола е издадена фактура");
    EXPECT_EQ(State(), std::tuple(12, 12, false));
}

TEST_F(ProtocolToSale, ACrashBeforeTheSaleIsStoredLeavesTheProtocolAsItWas)
{
    Change("UPDATE DELIVERY_ITEM SET IS_NOT_FOR_SALE = 'T' WHERE ID = :ID", {{"ID", Lot1}});
    TransformProtocolToSale(Protocol, [&](int ID) {
        AnnounceSaleOfProtocol(ID, NextID("SALE_ID"));
        BeFoundGone();
        EXPECT_EQ(State(), std::tuple(12, 0, false));
        return -1;
    });
}

TEST_F(ProtocolToSale, ACrashAfterTheSaleIsStoredKeepsWhatItTook)
{
    TransformProtocolToSale(Protocol, [&](int ID) {
        const int SaleID = SellTablets(3);
        AnnounceSaleOfProtocol(ID, SaleID);
        BeFoundGone();
        EXPECT_EQ(State(), std::tuple(12, 12, true));
        return SaleID;
    });
    EXPECT_EQ(Left(Lot1), 12);
}

TEST_F(ProtocolToSale, AWorkstationThatWasOnlyCutOffDoesNotTakeTheGoodsTwice)
{
    TransformProtocolToSale(Protocol, [&](int) {
        BeFoundGone();
        return SellTablets(5);
    });
    EXPECT_EQ(State(), std::tuple(12, 12, true));
}
