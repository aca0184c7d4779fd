#include "Src/core/codes/Identifiers.h"
#include "Src/core/documents/Denials.h"
#include "Src/core/documents/DocumentLogs.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Tests/Support/OpenPharmacy.h"

using DocumentRoutines = TOpenPharmacyTest;

TEST_F(DocumentRoutines, ADenialNotesTheCorrectedPriceOfTheNewestLot)
{
    const auto Lot = OpenQuery(R"(SELECT FIRST 1 DI.ID, DI.ARTICLEID, DI.BUY_PRICE
                                  FROM DELIVERY_ITEM DI
                                  JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
                                  WHERE D.DEL_TYPE_ID = 2
                                  ORDER BY D.DEL_DATE DESC, DI.ID DESC)");
    Change("INSERT INTO INV_COR (ID, DOCUMENT_TYPE_ID, DOCUMENT_DATE) VALUES (901, 6, 'NOW')");
    Change(
        "INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, DELTA_PRICE, QUANTITY) VALUES (901, 901, :LOT, 0.25, 0)",
        {{"LOT", Lot->Field(0).AsInteger()}});
    LogDenial(Lot->Field(1).AsInteger(), dkNZOK, QDateTime({2031, 1, 2}, {3, 4}));
    const auto Denial =
        OpenQuery("SELECT ID, BUY_PRICE_STAT, DEL_TYPE_ID FROM DENIAL WHERE DENIAL_DATE > '2031-01-01'");
    EXPECT_EQ(Denial->Field(1).AsCurrency(), Lot->Field(2).AsCurrency() + Currency(0.25));
    EXPECT_EQ(Denial->Field(2).AsInteger(), 2);
}

TEST_F(DocumentRoutines, OnlyTheCountedStoreHoldsASale)
{
    const int Sale = There("SELECT MAX(ID) FROM SALE WHERE SALE_TYPE_ID = 1").toInt();
    EXPECT_FALSE(SaleHasInventoriedArticles(Sale));
    Change("UPDATE ARTICLE SET IS_INVENTORISED = 'T'");
    for (const auto& [Store, Held] : {std::pair("0", true), {"1", true}, {"2", false}, {"3", true}}) {
        Change("UPDATE COMPANY_DATA SET INVENTORY_INFO = :STORE", {{"STORE", Store}});
        EXPECT_EQ(SaleHasInventoriedArticles(Sale), Held) << Store;
    }
}

TEST_F(DocumentRoutines, APharmacistKeepsTheNumberOfHisLastPrescription)
{
    const int Sale = There("SELECT MAX(ID) FROM SALE WHERE SALE_TYPE_ID = 1").toInt();
    Change("UPDATE APP_USER SET USER_UIN = '0400000001' WHERE ID = 1");
    Change("UPDATE SALE SET USER_ID = 1 WHERE ID = :ID", {{"ID", Sale}});
    EXPECT_EQ(GetPharmacistUIN(1), "0400000001");
    Change("INSERT INTO PRESCRIPTION (ID) VALUES (:ID)", {{"ID", Sale}});
    Change("INSERT INTO PRESCRIPTION_ADD (ID, PHARMACIST_UIN) VALUES (:ID, '0400000002')", {{"ID", Sale}});
    EXPECT_EQ(GetPharmacistUIN(1), "0400000002");
}

TEST_F(DocumentRoutines, LogsNameTheUserAndCutLongTexts)
{
    const QDateTime Day({2031, 1, 2}, {3, 4});
    LogDeletedItem(GetCurrentUserID(), 77, "Корекция", Day, Day, QString(150, u'я'), 2, "оп.", 5);
    LogTicketPrintedChange(GetCurrentUserID(), 1, 77, Day, 5, QString(150, u'я'), false, true);
    EXPECT_EQ(There("SELECT USER_NAME FROM DELETED_ITEM WHERE DOCUMENT_NO = 77"), "Мария Петрова");
    EXPECT_EQ(There("SELECT SALE_TYPE_ID || CHANGED_TO || CHAR_LENGTH(NOTE) FROM TICKET_PRINTED_CHANGE_LOG"),
              "2T100");
}
