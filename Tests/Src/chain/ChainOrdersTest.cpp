#include "Src/chain/orders/ChainOrders.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Tests/Peers/chain/ChainFixture.h"
#include "Tests/Support/Keys.h"

#include <QSpinBox>

class ChainOrders : public TOpenPharmacyTest, protected TAtTheKeyboard {
protected:
    // An article that is in stock.
    int FindArticle()
    {
        return There(R"(SELECT FIRST 1 I.ARTICLEID
                        FROM DELIVERY_ITEM I
                        INNER JOIN DELIVERY D ON D.ID = I.DELIVERY_ID
                        WHERE D.DEL_TYPE_ID = 1 AND I.QUANTITY_LEFT > 0)")
            .toInt();
    }

    TTestChain Chain;
};

TEST_F(ChainOrders, AreNotAskedForAgainWhenAnotherWindowOpens)
{
    const std::unique_ptr<TForm> List(NewPharmacyOrdersForm());
    const auto Asked = [&] {
        return Chain.Look([](TSimulatedChain& Server) { return Server.Asked.size(); });
    };
    List->show();
    const auto Before = Asked();
    EXPECT_GT(Before, 0);
    List->hide();
    List->show();
    EXPECT_EQ(Asked(), Before);
}

TEST_F(ChainOrders, TheStoreGrantsWhatItHasOrRefuses)
{
    const int Article = FindArticle();
    const int Left = GetArticleQuantityLeft(Article, dkFreeSale);
    ASSERT_GT(Left, 0);
    Chain.Look([&](TSimulatedChain& Server) {
        Server.Orders.insert(701, {900, 1, "Спешно", {{Article, 90000}}});
    });

    const std::unique_ptr<TForm> List(NewPharmacyOrdersForm());
    List->show();
    TDataSet& Orders = GridRows(*List);
    ASSERT_TRUE(QTest::qWaitFor([&] { return !Orders.IsEmpty(); }));
    EXPECT_EQ(Orders["CLIENT_PHARM_NAME"].AsString(), "Аптека 17");

    Answers.Do([&](TForm& Order) {
        TDataSet& Items = GridRows(Order);
        Answers.CloseWith(mrOk);
        RunAction(Order, "acOk");
        EXPECT_TRUE(Answers.Seen().last().contains("Няма избрани позиции"));

        Return(Order);
        Find<TGrid>(Order, "dgrItems")->setFocus();
        Find<TGrid>(Order, "dgrItems")->SetCurrentField("IS_MARKED");
        Answers.Click("OK");
        ScanAt(Order, "3809990000086");
        EXPECT_EQ(Items["IS_MARKED"].AsString(), "F");
        Return(Order);
        Press(Qt::Key_Return);
        EXPECT_EQ(std::pair(Items["GIVEN_QUANTITY"].AsInteger(), Items["IS_MARKED"].AsString()),
                  std::pair(Left, QString("T")));
        EnterCell(Items, 0, "GIVEN_PACK_QUANTITY", "0");
        EXPECT_EQ(Items["IS_MARKED"].AsString(), "F");
        EnterCell(Items, 0, "GIVEN_QUANTITY", Left + 1);
        EXPECT_EQ(Items["GIVEN_QUANTITY"].AsInteger(), Left);

        Answers.CloseWith(mrYes);
        Answers.CloseWith(mrOk); // without a remark
        Answers.CloseWith(mrOk);
        RunAction(Order, "acReject");
    });
    RunAction(*List, "acPreview");
    EXPECT_EQ(Chain.Look([](TSimulatedChain& Server) { return Server.Orders[701].Status; }), 3);
    EXPECT_EQ(Orders["ORDER_STATUS"].AsString(), "Отказана");
}

TEST_F(ChainOrders, AllAreGrantedAlsoWhereTheListIsSortedByThat)
{
    QMap<int, int> Ordered;
    for (const QString& ID :
         FillStringsFromQuery("SELECT FIRST 5 ID FROM ARTICLE_STOCK WHERE FREE_LEFT > 0", "ID"))
        Ordered[ID.toInt()] = 1;
    Chain.Look([&](TSimulatedChain& Server) {
        Server.Orders.insert(701, {900, 1, "<b>Спешно</b>", Ordered});
    });
    const std::unique_ptr<TForm> List(NewPharmacyOrdersForm());
    List->show();
    ASSERT_TRUE(QTest::qWaitFor([&] { return !GridRows(*List).IsEmpty(); }));
    Answers.Do([&](TForm& Order) {
        GridRows(Order).SortBy("IS_MARKED");
        RunAction(Order, "acSelectAll");
        ASSERT_EQ(GridRows(Order).RowCount(), Ordered.size());
        for (int Row = 0; Row < Ordered.size(); ++Row)
            EXPECT_EQ(GridRows(Order).Value(Row, "IS_MARKED"), "T") << Row;
        for (const QLabel* Label : Order.findChildren<QLabel*>())
            EXPECT_EQ(Label->textFormat(), Qt::PlainText) << Label->text().toStdString();
        Order.CloseWith(mrCancel);
    });
    RunAction(*List, "acPreview");
}

TEST_F(ChainOrders, TheStoresGoodsGoOutByAProtocol)
{
    const int Article = FindArticle();
    Chain.Look([&](TSimulatedChain& Server) { Server.Orders.insert(701, {900, 1, "", {{Article, 1}}}); });
    const std::unique_ptr<TForm> List(NewPharmacyOrdersForm());
    List->show();
    TDataSet& Orders = GridRows(*List);
    ASSERT_TRUE(QTest::qWaitFor([&] { return !Orders.IsEmpty(); }));

    Answers.Do([&](TForm& Order) {
        RunAction(Order, "acSelectAll");
        RunAction(Order, "acOk");
    });
    Answers.Do([&](TForm& Protocol) {
        const auto Send = [&] {
            Answers.CloseWith(mrOk); // without a remark
            Answers.CloseWith(mrOk);
            RunAction(Protocol, "acClose");
        };
        Chain.OnAsked = [&] {
            if (Chain.Asked.last().startsWith("processOrder"))
                Chain.Fault = TSimulatedChain::EFault::Lost;
        };
        Send();
        EXPECT_TRUE(Protocol.isVisible());
        Chain.OnAsked = {};
        Chain.Fault = TSimulatedChain::EFault::None;
        Send();
        EXPECT_FALSE(Protocol.isVisible()) << "the goods are on their way";
    });
    RunAction(*List, "acPreview");
    EXPECT_EQ(Orders["ORDER_STATUS"].AsString(), "Обработена");

    Answers.CloseWith(mrOk);
    Answers.Do([](TForm& Order) {
        Rest();
        EXPECT_FALSE(Find<TAction>(Order, "acOk")->isEnabled());
        Order.CloseWith(mrCancel);
    });
    RunAction(*List, "acPreview");
}

TEST_F(ChainOrders, OursAtTheStoreLeadToTheirDeliveries)
{
    const int Delivery = There("SELECT MAX(ID) FROM DELIVERY WHERE DEL_TYPE_ID = 1").toInt();
    Chain.Look([&](TSimulatedChain& Server) {
        Server.Orders = {{701, {900, 1, "", {}, 2, Delivery}},
                         {702, {900, 1, "", {}, 2, 999999}}, // a delivery that was deleted since
                         {703, {900, 1, "", {}, 3, -1}}};
    });
    const std::unique_ptr<TForm> List(NewCentralStoreOrdersForm());
    List->show();
    TDataSet& Orders = GridRows(*List);
    ASSERT_TRUE(QTest::qWaitFor([&] { return Orders.KnownRows() == 3; }));

    const TAction& Preview = *Find<TAction>(*List, "acPreview");
    EXPECT_EQ(Orders["ORDER_ID"].AsInteger(), 703) << "the newest is the first";
    EXPECT_TRUE(Orders["TOTAL_AMOUNT"].IsNull()) << "it was refused";
    ASSERT_TRUE(Orders.Locate("ORDER_ID", 702));
    Answers.CloseWith(mrOk);
    RunAction(*List, "acPreview");
    EXPECT_TRUE(Answers.Seen().last().contains("бил изтрит"));
    ASSERT_TRUE(Orders.Locate("ORDER_ID", 701));
    EXPECT_TRUE(Preview.isEnabled());
    EXPECT_EQ(Orders["DELIVERY_NO"].Value(),
              There(QString("SELECT DOCUMENT_NO FROM DELIVERY WHERE ID = %1").arg(Delivery)));
}

TEST_F(ChainOrders, APartnersOrderIsListedWithItsSale)
{
    const int Sale = There("SELECT MAX(ID) FROM SALE WHERE SALE_TYPE_ID = 1").toInt();
    Change("INSERT INTO PARTNER_SALE (ID, PARTNER_ORDER_ID) VALUES (:ID, 502)", {{"ID", Sale}});
    Chain.Look([&](TSimulatedChain& Server) {
        Server.PartnerOrders = {{501, {{{1, 2}}}}, {502, {{{1, 2}}, 2, Sale}}};
    });
    const std::unique_ptr<TForm> List(NewPartnerOrdersForm());
    List->show();
    TDataSet& Orders = GridRows(*List);
    ASSERT_TRUE(QTest::qWaitFor([&] { return Orders.KnownRows() == 2; }));
    EXPECT_EQ(Orders["SALE_DOCUMENT_NO"].Value(),
              There(QString("SELECT DOCUMENT_NO FROM SALE WHERE ID = %1").arg(Sale)));
    EXPECT_EQ(Orders["ORDER_STATUS"].AsString(), "Изпълнена частично");
    EXPECT_NEAR(Orders["ORDER_DATE"].AsDateTime().secsTo(QDateTime::currentDateTime()), 0, 60);
    ASSERT_TRUE(Orders.Locate("ORDER_ID", 501));
    EXPECT_TRUE(Orders["SALE_DATE"].IsNull());
    EXPECT_EQ(Orders["ORDER_TOTAL"].AsCurrency(), Currency(20.4));
}

TEST_F(ChainOrders, WhatOthersHaveSentOpensAsADelivery)
{
    Change(R"(INSERT INTO CENTRAL_TRANSFER (EVENT_DATE, PHARM_NAME, DELIVERY_ID)
              SELECT FIRST 12 DATEADD(-ID MINUTE TO TIMESTAMP '2026-03-01 12:00'), 'Аптека 17',
                     IIF(DEL_TYPE_ID = 1, ID, -1)
              FROM DELIVERY
              ORDER BY ID)");
    Answers.Do([](TForm& Form) {
        TDataSet& Transfers = GridRows(Form);
        const TAction& Preview = *Find<TAction>(Form, "acPreview");
        EXPECT_EQ(Transfers.KnownRows(), 10);
        for (Transfers.First(); !Transfers.IsEof(); Transfers.Next()) {
            Rest();
            const bool IsThere = !Transfers["DOCUMENT_NO"].IsNull();
            EXPECT_EQ(Preview.isEnabled(), IsThere);
            EXPECT_EQ(Transfers["DEL_TYPE_NAME"].AsString() == "Изтрит документ", !IsThere);
        }
        Find<QSpinBox>(Form, "edShowLastXEvents")->setValue(0);
        EXPECT_EQ(Transfers.KnownRows(), 1);
        Form.CloseWith(mrOk);
    });
    ShowCentralTransfers();
}
