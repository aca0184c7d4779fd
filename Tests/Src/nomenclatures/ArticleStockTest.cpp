#include "Src/nomenclatures/articles/ArticleStock.h"

#include "Tests/Support/Pharmacy.h"

using ArticleStock = TPharmacyTest;

TEST_F(ArticleStock, CountsWhatCanBeSoldOfEachKind)
{
    const int Article = 900001;
    Change("INSERT INTO ARTICLE (ID, NAME, CYR_NAME) VALUES (900001, 'STOCK', 'ЗАПАС')");
    EXPECT_EQ(GetArticleQuantityLeft(Article, dkFreeSale), 0);
    const struct {
        int Type, Left, Price;
        const char *Blocked, *Held;
    } Lots[] = {{1, 1, 10, "F", "F"}, {3, 2, 20, "F", "F"},  {2, 4, 7, "F", "F"},
                {1, 8, 99, "T", "F"}, {1, 16, 99, "F", "T"}, {1, 0, 99, "F", "F"}};
    int ID = 900000;
    for (const auto& Lot : Lots) {
        ++ID;
        ChangeDatabase({lkStock}, [&] {
            ExecSQL(R"(INSERT INTO DELIVERY (ID, DEL_TYPE_ID, DOCUMENT_NO, DEL_DATE, SUPPLIER_ID)
                       VALUES (:ID, :TYPE, :ID, CURRENT_TIMESTAMP, 2))",
                    {{"ID", ID}, {"TYPE", Lot.Type}});
            ExecSQL("INSERT INTO PARCEL (ID, ARTICLE_ID, IS_BLOCKED) VALUES (:ID, :ARTICLE, :BLOCKED)",
                    {{"ID", ID}, {"ARTICLE", Article}, {"BLOCKED", Lot.Blocked}});
            ExecSQL(
                R"(INSERT INTO DELIVERY_ITEM (ID, DELIVERY_ID, PARCEL_ID, QUANTITY, QUANTITY_LEFT, IS_NOT_FOR_SALE,
                                              SALE_PRICE, BUY_PRICE, SUPPLIER_UNIT_PRICE, VAT)
                   VALUES (:ID, :ID, :ID, :N, :N, :HELD, :PRICE, 1, 1, 20))",
                {{"ID", ID}, {"N", Lot.Left}, {"HELD", Lot.Held}, {"PRICE", Lot.Price}});
        });
    }
    EXPECT_EQ(GetArticleQuantityLeft(Article, dkFreeSale), 3);
    EXPECT_EQ(GetArticleQuantityLeft(Article, dkConsignment), 2);
    EXPECT_EQ(GetArticleQuantityLeft(Article, dkNZOK), 4);
    EXPECT_EQ(GetArticleQuantityLeft(Article, dkNZOK, true), 7);
    EXPECT_EQ(GetArticleAvgSalePrice(Article, dkFreeSale), Currency(15));
    EXPECT_EQ(GetDeliveryItemQuantityLeft(900003), 4);
    EXPECT_EQ(GetDeliveryItemQuantityLeft(900004) + GetDeliveryItemQuantityLeft(900005), 0);
}
