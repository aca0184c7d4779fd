#include "Src/chain/orders/ChainOrders.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Tests/Peers/chain/ChainFixture.h"

class ChainOrders : public TOpenPharmacyTest {
protected:
    TTestChain Chain;
};

TEST_F(ChainOrders, TheStoreGrantsWhatItHasOrRefuses)
{
    const int Article = There(R"(SELECT FIRST 1 I.ARTICLEID
                                 FROM DELIVERY_ITEM I
                                 INNER JOIN DELIVERY D ON D.ID = I.DELIVERY_ID
                                 WHERE D.DEL_TYPE_ID = 1 AND I.QUANTITY_LEFT > 0)")
                            .toInt();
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

        RunAction(Order, "acSelectAll");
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
    EXPECT_EQ(Chain.Look([](TSimulatedChain& Server) { return Server.Orders[701].Status; }), 2);
    EXPECT_EQ(Orders["ORDER_STATUS"].AsString(), "Отказана");
}

TEST_F(ChainOrders, OursAtTheStoreLeadToTheirDeliveries)
{
    const int Delivery = There("SELECT MAX(ID) FROM DELIVERY WHERE DEL_TYPE_ID = 1").toInt();
    Chain.Look([&](TSimulatedChain& Server) {
        Server.Orders = {{701, {900, 1, "", {}, 2, Delivery}},
                         {702, {900, 1, "", {}, 2, 999999}}, // deleted since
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
