#include "Src/core/database/StockLedger.h"
#include "Platform/db/DatabaseError.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Tests/Support/Pharmacy.h"

#include <gmock/gmock-matchers.h>

namespace {

class StockLedger : public TPharmacyTest {
protected:
    // A lot of the fund's store that may be sold.
    const QVariantList Lot = GetQueryValue(R"(SELECT FIRST 1 L.ID, L.QUANTITY_LEFT, L.ARTICLEID
                                              FROM DELIVERY_ITEM L
                                              JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                                              WHERE D.DEL_TYPE_ID = 2 AND L.QUANTITY_LEFT > 0
                                              ORDER BY L.ID)")
                                 .toList();
    const int LotID = Lot[0].toInt(), Left = Lot[1].toInt();

    void ChangeLot(const QString& Sql) { Change(Sql, {{"LOT", LotID}}); }
    QVariantList Totals()
    {
        return GetQueryValue(R"(SELECT S.FREE_LEFT, S.NZOK_LEFT, Z.QUANTITY_LEFT_SALE_NZOK
                                FROM ARTICLE_STOCK S
                                JOIN ARTICLE_NZOK Z ON Z.ID = S.ID
                                WHERE S.ID = :ID)",
                             {{"ID", Lot[2]}})
            .toList();
    }
};

} // namespace

TEST_F(StockLedger, ALotGivesNoMoreThanItHolds)
{
    ChangeDatabase({lkStock}, [&] {
        EXPECT_FALSE(TakeQuantity(LotID, Left + 1));
        EXPECT_FALSE(TakeQuantity(-7, -1));
        EXPECT_TRUE(TakeQuantity(LotID, Left));
        EXPECT_FALSE(TakeQuantity(LotID, 1));
        EXPECT_TRUE(TakeQuantity(LotID, -Left));
    });
}

TEST_F(StockLedger, TotalsFollowWhatMayBeSold)
{
    const struct {
        const char* Sql;
        int Free, Fund, FundWithBlocked; // changes, in whole lots
    } Cases[] = {
        {"UPDATE DELIVERY_ITEM SET IS_NOT_FOR_SALE = 'T' WHERE ID = :LOT", 0, -1, -1},
        {"UPDATE DELIVERY_ITEM SET IS_NOT_FOR_SALE = NULL WHERE ID = :LOT", 0, 0, 0},
        {"UPDATE PARCEL SET IS_BLOCKED = 'T' WHERE ID = (SELECT PARCEL_ID FROM DELIVERY_ITEM WHERE ID = :LOT)",
         0, -1, 0},
        {"UPDATE PARCEL SET IS_BLOCKED = 'F' WHERE ID = (SELECT PARCEL_ID FROM DELIVERY_ITEM WHERE ID = :LOT)",
         0, 0, 0},
        {R"(UPDATE DELIVERY SET DEL_TYPE_ID = 3, DOCUMENT_NO = 1000
            WHERE ID = (SELECT DELIVERY_ID FROM DELIVERY_ITEM WHERE ID = :LOT))",
         1, -1, -1},
    };
    const QVariantList Before = Totals();
    for (const auto& Case : Cases) {
        ChangeLot(Case.Sql);
        EXPECT_EQ(Totals(),
                  (QVariantList{Before[0].toInt() + Case.Free * Left, Before[1].toInt() + Case.Fund * Left,
                                Before[2].toInt() + Case.FundWithBlocked * Left}))
            << Case.Sql;
    }
}

TEST_F(StockLedger, WhatWentWrongIsFoundAndPutRight)
{
    ChangeLot("UPDATE DELIVERY_ITEM SET QUANTITY_LEFT = QUANTITY_LEFT + 3 WHERE ID = :LOT");
    Change("UPDATE ARTICLE_STOCK SET FREE_LEFT = FREE_LEFT + 1 WHERE ID = 1");
    EXPECT_THAT(FaultsInBooks(Pharmacy.Database()), testing::SizeIs(2));

    ChangeDatabase({lkStock}, [&] {
        EXPECT_EQ(
            GetQueryValue(
                "SELECT COUNT(*), MAX(DELIVERY_ITEM_ID), MAX(NEW_QUANTITY_LEFT) FROM SP_FIX_QUANTITY_LEFT"),
            (QVariantList{1, LotID, Left}));
    });
    const QVariantList Right = Totals();
    Change("UPDATE ARTICLE_NZOK SET QUANTITY_LEFT_SALE_NZOK = NULL");
    RecalcDenormalizedQuantities();
    EXPECT_EQ(Totals(), Right);
    EXPECT_EQ(LastArtDenormAutoRecalcDate(), N18Date());
}

TEST_F(StockLedger, TheDatabaseRefusesWhatMustNeverBe)
{
    for (const char* Sql : {
             "UPDATE DELIVERY_ITEM SET QUANTITY_LEFT = -5 WHERE ID = 1",
             "UPDATE DELIVERY_ITEM SET DELIVERY_ID = NULL WHERE ID = 1",
             "UPDATE DELIVERY_ITEM SET SALE_PRICE = NULL WHERE ID = 1",
             "UPDATE PARCEL SET ARTICLE_ID = NULL WHERE ID = 1",
             "UPDATE PARCEL SET IS_BLOCKED = 'Y' WHERE ID = 1",
             "UPDATE SALE_ITEM SET GIVEN_QUANTITY = NULL",
             "UPDATE SALE_ITEM SET DELIVERY_ITEM_ID = NULL",
             "UPDATE MEASURE SET FACTOR = 0 WHERE ID = 1",
             "UPDATE ARTICLE SET PRODUCER_ID = 9999 WHERE ID = 1",
             "UPDATE ARTICLE SET BARCODE1 = '3800000000017' WHERE ID IN (1, 2)",
             "UPDATE ARTICLE_NZOK SET NZOK_CODE = 'AF001'",
             "UPDATE DELIVERY SET DOCUMENT_NO = 1",
             "DELETE FROM ARTICLE_GROUP WHERE ID = 1",
         })
        EXPECT_THROW(Change(Sql), EDatabaseError) << Sql;

    Change("UPDATE ARTICLE SET BARCODE1 = '' WHERE ID IN (1, 2)");
    Change(
        R"(INSERT INTO DELIVERY_ITEM (ID, DELIVERY_ID, PARCEL_ID, QUANTITY, QUANTITY_LEFT, BUY_PRICE, SALE_PRICE)
              VALUES (NEXT VALUE FOR DELIVERY_ITEM_ID, 1, 1, -5, -5, 1, 2))"); // opening stock
}

TEST_F(StockLedger, ASpecialFormMakesAControlledDrug)
{
    for (const int Form : {2, 0}) {
        Change("UPDATE ARTICLE SET DRUG_TYPE_ID = :FORM WHERE ID = 1", {{"FORM", Form}});
        EXPECT_EQ(There("SELECT IS_DRUG FROM ARTICLE WHERE ID = 1"), Form ? "T" : "F");
    }
}
