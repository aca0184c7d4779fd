#include "Platform/grid/Grid.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Src/sale/list/MultipleSalesByCustomerForm.h"
#include "Src/sale/payments/CustomerPayments.h"
#include "Tests/Src/sale/model/OwnGoods.h"
#include "Tests/Support/Keys.h"

#include <QDateTimeEdit>
#include <QTest>

class CustomerPayments : public TOwnGoodsTest {
protected:
    CustomerPayments() { Change("INSERT INTO CUSTOMER (ID, NAME) VALUES (9001, 'Длъжник & син')"); }

    void Open(TForm* (*Window)())
    {
        Answers.Do([](TForm& Params) {
            EnterText(Find<QWidget>(Params, "edCustomer"), "Длъжник & син");
            Find<TAction>(Params, "acOk")->Execute();
            EXPECT_EQ(Find<QWidget>(Params, "lblCustomer")->toolTip(), "Длъжник & син");
        });
        Form.reset(Window());
        Form->show();
        ASSERT_TRUE(QTest::qWaitForWindowActive(Form.get()));
    }
    Currency NotPaid() const
    {
        return Find<TGrid>(*Form, "dgrDocuments")->DataSet()->Field("NOT_PAID").AsCurrency();
    }
    Currency AfterPaying(const char* Amount, bool IsRefused = false)
    {
        if (IsRefused)
            Answers.Click("OK");
        auto* Edit = Find<QLineEdit>(*Form, "edAmount");
        Edit->setFocus();
        Edit->selectAll();
        TypeText(Edit, Amount);
        Find<TAction>(*Form, "acPay")->Execute();
        return NotPaid();
    }

    std::unique_ptr<TForm> Form;
};

TEST_F(CustomerPayments, ADeferredSaleIsPaidUpToWhatItsCreditNotesLeave)
{
    const auto Sale = NewSale();
    Sale->Customer.Load(9001);
    Sale->SetPaymentType(ptDeferred);
    Sell(*Sale, Stocked("10"), "5");
    Sale->Save();
    TSaleCorrection Note;
    Note.PrepareForSale(Sale->ID());
    Note.Items[0].SetDeltaQuantity(-1);
    Note.Save();

    Open(NewSalePaymentForm);
    EXPECT_EQ(NotPaid(), 40);
    EXPECT_EQ(AfterPaying("41", true), 40);
    EXPECT_EQ(Find<QLineEdit>(*Form, "edAmount")->text(), "40,00") << "is offered again";
    EXPECT_EQ(AfterPaying("0", true), 40);
    EXPECT_EQ(AfterPaying("30"), 10);
    Answers.Do(
        [](TForm& Question) { QTest::keyClick(Question.focusWidget(), Qt::Key_Return); }); // doesn't agree
    Find<TAction>(*Form, "acDelete")->Execute();
    EXPECT_TRUE(Answers.Seen().last().contains("за 30,00"));
    EXPECT_EQ(NotPaid(), 10);
    Answers.Click("Yes");
    Find<TAction>(*Form, "acDelete")->Execute();
    EXPECT_EQ(AfterPaying("-5", true), 40);

    Change("INSERT INTO SALE_PAYMENT VALUES (-1, :ID, CURRENT_DATE, 35)",
           {{"ID", Sale->ID()}}); // entered at another till
    EXPECT_EQ(AfterPaying("40", true), 5);
    Find<QDateTimeEdit>(*Form, "dtpPaymentDate")->setDate(N18Date().addDays(-1));
    EXPECT_EQ(AfterPaying("1", true), 5);
    EXPECT_TRUE(Answers.Seen().last().contains("по-ранна"));
    Find<QDateTimeEdit>(*Form, "dtpPaymentDate")->setDate(N18Date());

    Change("INSERT INTO SALE_PAYMENT VALUES (-2, :ID, CURRENT_DATE, 25)", {{"ID", Sale->ID()}});
    EXPECT_EQ(AfterPaying("5", true), -20) << "too much was paid";
    EXPECT_EQ(AfterPaying("-5"), -15) << "it goes back in parts";
    EXPECT_EQ(AfterPaying("-20"), 5) << "also what he owed";
    EXPECT_EQ(AfterPaying("-36", true), 5) << "but no more than he has paid";
}

TEST_F(CustomerPayments, TheNextSumIsTypedOverTheOneThatIsLeft)
{
    const auto Sale = NewSale();
    Sale->Customer.Load(9001);
    Sale->SetPaymentType(ptDeferred);
    Sell(*Sale, Stocked("10"));
    Sale->Save();

    Open(NewSalePaymentForm);
    Find<QWidget>(*Form, "edAmount")->setFocus(Qt::TabFocusReason);
    for (const auto& [Typed, Left] : {std::pair{"4", 6}, {"1", 5}}) {
        QTest::keyClicks(Form->focusWidget(), Typed);
        QTest::keyClick(Form->focusWidget(), Qt::Key_F5);
        EXPECT_EQ(NotPaid(), Left);
    }
}

TEST_F(CustomerPayments, WhoComesBackToThemSeesWhatWasSoldMeanwhile)
{
    const auto SellOnCredit = [] {
        const auto Sale = NewSale();
        Sale->Customer.Load(9001);
        Sale->SetPaymentType(ptDeferred);
        Sell(*Sale, Stocked("10"));
        Sale->Save();
    };
    SellOnCredit();
    Open(NewSalePaymentForm);
    EnterText(Find<QWidget>(*Form, "edAmount"), "4");
    Find<QWidget>(*Form, "dtpPaymentDate")->setFocus(); // the sum is entered, but not stored yet
    SellOnCredit();
    QEvent ComesBack(QEvent::WindowActivate);
    QApplication::sendEvent(Form.get(), &ComesBack);
    EXPECT_TRUE(
        QTest::qWaitFor([&] { return Find<TGrid>(*Form, "dgrDocuments")->DataSet()->RowCount() == 2; }));
    Find<TAction>(*Form, "acPay")->Execute();
    EXPECT_EQ(NotPaid(), 6) << "of the same document, by what was typed before";
}

TEST_F(CustomerPayments, WhatCameBackIsNotInTheCustomersSumOfTheDay)
{
    const auto Returned = [](int Packs, TPaymentType PaymentType) {
        const auto Sale = NewSale();
        Sale->Customer.Load(9001);
        Sale->SetPaymentType(PaymentType);
        Sell(*Sale, Stocked("10"), "3");
        Sale->Save();
        TSaleCorrection Note;
        Note.PrepareForSale(Sale->ID());
        Note.Items[0].SetDeltaQuantity(-Packs);
        Note.Save();
        return Sale->ID();
    };
    const int Whole = Returned(3, ptCash), InCash = Returned(1, ptCash), Owed = Returned(1, ptDeferred);
    TMultipleSalesByCustomerForm Calculator(9001, N18Date(), N18Date().startOfDay(), N18Date().endOfDay());
    EXPECT_EQ(Find<TGrid>(Calculator, "dgrMarked")->DataSet()->RowCount(), 2);
    TDataSet& Sales = *Find<TGrid>(Calculator, "dgrData")->DataSet();
    for (const auto& [ID, Cash, Bank] : {std::tuple(Whole, 0, 0), {InCash, 20, 0}, {Owed, 0, 20}}) {
        ASSERT_TRUE(Sales.Locate("ID", ID));
        EXPECT_EQ(std::pair(Sales["SALE_TOTAL"].AsCurrency(), Sales["SALE_TOTAL_BANK"].AsCurrency()),
                  std::pair(Currency(Cash), Currency(Bank)));
    }
}

TEST_F(CustomerPayments, DaysForPayingMakeADebtWhateverTheTypeOfPayment)
{
    for (const auto& [Price, Days] : {std::pair{"10", 0}, {"20", 14}}) {
        const auto Sale = NewSale();
        Sale->Customer.Load(9001);
        Sale->SetPaymentType(ptBank);
        Sale->SetPaymentDate(N18Date().addDays(Days));
        Sell(*Sale, Stocked(Price));
        Sale->Save();
    }
    Open(NewSalePaymentForm);
    EXPECT_EQ(Find<TGrid>(*Form, "dgrDocuments")->DataSet()->RowCount(), 1);
    EXPECT_EQ(NotPaid(), 20);
}

TEST_F(CustomerPayments, AProtocolTakesNoMoneyBack)
{
    const int Lot = NewLot(NewArticle(10), 30, 9, 4);
    Change(R"(INSERT INTO INV_COR (ID, DOCUMENT_TYPE_ID, DOCUMENT_NO, DOCUMENT_DATE, CUSTOMER_ID)
              VALUES (9001, 10, 9001, CURRENT_DATE, 9001))");
    Change(
        "INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, QUANTITY) VALUES (9001, 9001, :LOT, -15)",
        {{"LOT", Lot}});
    Change("UPDATE DELIVERY_ITEM SET QUANTITY_LEFT = 15 WHERE ID = :LOT", {{"LOT", Lot}});

    Open(NewInvCorPaymentForm);
    EXPECT_TRUE(Find<TGrid>(*Form, "dgrDocuments")->DataSet()->IsEmpty()) << "it was paid at once";
    Change("INSERT INTO INV_COR_ADD (ID, INV_PAYMENT_DATE) VALUES (9001, CURRENT_DATE + 7)");
    Open(NewInvCorPaymentFormNZOK);
    EXPECT_TRUE(Find<TGrid>(*Form, "dgrDocuments")->DataSet()->IsEmpty());
    Change("INSERT INTO INV_COR_TRANSFORM (ID, INV_COR_ID, SALE_ID) VALUES (9001, 9001, 1)");
    Open(NewInvCorPaymentForm);
    EXPECT_TRUE(Find<TGrid>(*Form, "dgrDocuments")->DataSet()->IsEmpty()) << "its sale is what is owed";
    Change("DELETE FROM INV_COR_TRANSFORM");
    Open(NewInvCorPaymentForm);
    EXPECT_EQ(AfterPaying("-1", true), 6);
    EXPECT_EQ(AfterPaying("6"), 0);
}
