#include "Src/core/database/StockLedger.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Tests/Support/Pharmacy.h"

#include <gmock/gmock-matchers.h>

namespace {

class StockLedger : public TPharmacyTest {
protected:
    // A lot in the fund's store that can be sold.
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

// Without a heading, a kind of document would be missing from
// all turnover reports and from the report to the drug agency.
TEST_F(StockLedger, EveryKindOfDocumentHasItsHeading)
{
    Change(R"(INSERT INTO INV_COR (ID, DOCUMENT_TYPE_ID, DOCUMENT_NO, DOCUMENT_DATE)
              SELECT -ID, ID, 90000 + ID, CURRENT_TIMESTAMP FROM N_INV_COR_TYPE)");
    Change(R"(INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, QUANTITY)
              SELECT -ID, -ID, :LOT, 0 FROM N_INV_COR_TYPE)",
           {{"LOT", LotID}});
    EXPECT_EQ(
        GetQueryValue("SELECT LIST(DOC_TYPE_ID) FROM TURNOVER_MOVE WHERE DOC_ID < 0 AND HEADING IS NULL")
            .toString(),
        QString());
    EXPECT_EQ(GetQueryValue("SELECT COUNT(*) FROM TURNOVER_MOVE WHERE DOC_ID < 0"),
              GetQueryValue("SELECT COUNT(*) FROM N_INV_COR_TYPE"));
}

TEST_F(StockLedger, TotalsFollowWhatMayBeSold)
{
    const struct {
        const char* Sql;
        int Free, Fund, FundWithBlocked; // changes of the totals, in whole lots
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

TEST_F(StockLedger, ADeletedLineOfAPrescriptionGivesItsGoodsBack)
{
    const QVariantList Line = GetQueryValue(R"(SELECT FIRST 1 I.ID, I.GIVEN_QUANTITY, I.DELIVERY_ITEM_ID
                                               FROM PRESCRIPTION_ITEM P
                                               JOIN SALE_ITEM I ON I.ID = P.ID
                                               WHERE (SELECT COUNT(*) FROM SALE_ITEM WHERE SALE_ID = I.SALE_ID) > 1
                                                 AND I.ID NOT IN (SELECT SALE_ITEM_ID FROM SALE_COR_ITEM))")
                                  .toList();
    const QString LeftOfLot = "SELECT QUANTITY_LEFT FROM DELIVERY_ITEM WHERE ID = " + Line[2].toString();
    const int Before = There(LeftOfLot).toInt();
    ChangeDatabase({lkStock}, [&] {
        ExecSQL("EXECUTE PROCEDURE SP_DELETE_PRESCRIPTION_ITEM(:ID, 1)", {{"ID", Line[0]}});
    });
    EXPECT_EQ(There(LeftOfLot), Before + Line[1].toInt());
    EXPECT_EQ(RowsOf("PRESCRIPTION_ITEM WHERE ID = " + Line[0].toString()), 0);
    EXPECT_EQ(GetQueryValue("SELECT FIRST 1 DOCUMENT_TYPE_NAME, QUANTITY FROM DELETED_ITEM ORDER BY ID DESC"),
              (QVariantList{"продажба по НЗОК", Line[1]}));
}

TEST_F(StockLedger, ASpecialFormMakesAControlledDrug)
{
    for (const int Form : {2, 0}) {
        Change("UPDATE ARTICLE SET DRUG_TYPE_ID = :FORM WHERE ID = 1", {{"FORM", Form}});
        EXPECT_EQ(There("SELECT IS_DRUG FROM ARTICLE WHERE ID = 1"), Form ? "T" : "F");
    }
}
