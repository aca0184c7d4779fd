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

TEST_F(StockLedger, TheBooksMissNoEmptyDocumentAndNoNumberGivenTwice)
{
    Change(R"(INSERT INTO SALE (ID, SALE_TYPE_ID, SALE_DATE, DOCUMENT_NO)
              SELECT FIRST 1 -1, SALE_TYPE_ID, SALE_DATE, DOCUMENT_NO FROM SALE WHERE DOCUMENT_NO > 0)");
    Change("INSERT INTO DELIVERY (ID, DEL_TYPE_ID, DEL_DATE, SUPPLIER_ID) VALUES (-1, 1, CURRENT_DATE, 1)");
    EXPECT_THAT(FaultsInBooks(Pharmacy.Database()), testing::SizeIs(3));
    Change("DELETE FROM SALE WHERE ID = -1");
    Change("DELETE FROM DELIVERY WHERE ID = -1");
}

TEST_F(StockLedger, TheDatabaseRefusesWhatMustNeverBe)
{
    constexpr int NotValid = -625, FailedCheck = -297, NoParent = -530, Twice = -803;
    Change("INSERT INTO ARTICLE_BARCODE (ID, ARTICLE_ID, BARCODE) VALUES (-1, 1, '1')");
    const std::pair<const char*, int> Cases[] = {
        {"UPDATE DELIVERY_ITEM SET QUANTITY_LEFT = -5 WHERE ID = 1", FailedCheck},
        {"UPDATE PARCEL SET IS_BLOCKED = 'Y' WHERE ID = 1", NotValid},
        {"UPDATE MEASURE SET FACTOR = 0 WHERE ID = 1", FailedCheck},
        {"UPDATE ARTICLE SET PRODUCER_ID = 9999 WHERE ID = 1", NoParent},
        {"UPDATE DELIVERY SET SUPPLIER_ID = 9999 WHERE ID = 1", NoParent},
        {"UPDATE PARCEL SET ARTICLE_ID = 9999 WHERE ID = 1", NoParent},
        {"INSERT INTO INVENTORY_CHECK (ID, ARTICLE_ID) VALUES (-1, 9999)", NoParent},
        {"INSERT INTO CUST_GROUP_ARTICLE (ID, ARTICLE_ID) VALUES (-1, 9999)", NoParent},
        {"DELETE FROM ARTICLE_GROUP WHERE ID = 1", NoParent},
        {"UPDATE ARTICLE SET BARCODE1 = '3800000000017' WHERE ID IN (1, 2)", Twice},
        {"UPDATE ARTICLE SET BARCODE2 = '3800000000017' WHERE ID IN (1, 2)", Twice},
        {"INSERT INTO ARTICLE_BARCODE (ID, ARTICLE_ID, BARCODE) VALUES (-2, 2, '1')", Twice},
        {"UPDATE ARTICLE_NZOK SET NZOK_CODE = 'AF001'", Twice},
        {"UPDATE DELIVERY SET DOCUMENT_NO = 1", Twice},
        {R"(INSERT INTO SALE_COR (ID, SALE_ID, DOCUMENT_DATE, DOCUMENT_NO)
            SELECT -ID, SALE_ID, DOCUMENT_DATE, DOCUMENT_NO FROM SALE_COR)",
         Twice},
        {"UPDATE INV_COR SET DOCUMENT_NO = 1, DOCUMENT_TYPE_ID = 3", Twice},
    };
    const auto Refusal = [](const QString& Sql) {
        try {
            Change(Sql);
            return 0;
        } catch (const EDatabaseError& Error) {
            return Error.SqlCode();
        }
    };
    for (const auto& [Sql, Why] : Cases)
        EXPECT_EQ(Refusal(Sql), Why) << Sql;

    const std::pair<QString, QString> Required[] = {
        {"PARCEL", "ARTICLE_ID"},
        {"DELIVERY_ITEM", "DELIVERY_ID PARCEL_ID QUANTITY BUY_PRICE SALE_PRICE"},
        {"SALE_ITEM", "SALE_ID ARTICLE_ID DELIVERY_ITEM_ID GIVEN_QUANTITY UNIT_SALE_PRICE"},
        {"SALE_COR_ITEM", "SALE_COR_ID SALE_ITEM_ID"},
        {"INV_COR_ITEM", "INV_COR_ID DELIVERY_ITEM_ID QUANTITY"},
        {"SALE_PRICE_COR_ITEM",
         "SALE_PRICE_COR_ID DELIVERY_ITEM_ID QUANTITY_LEFT OLD_SALE_PRICE NEW_SALE_PRICE"},
        {"INVENTORIZED_ITEMS", "INV_COR_ID ARTICLE_ID"},
    };
    for (const auto& [Table, Columns] : Required)
        for (const QString& Column : Columns.split(' ')) {
            const QString Sql = QString("UPDATE %1 SET %2 = NULL").arg(Table, Column);
            EXPECT_EQ(Refusal(Sql), NotValid) << qPrintable(Sql);
        }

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
