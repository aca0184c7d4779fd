-- The lines of sales and credit notes for which a supplier of consignment goods is owed money: those that a
-- report has settled, or for CONS_REPORT_ID -1 those that the next report will settle.
-- The next report takes the sales from START_DATE to END_DATE. It also takes off what customers have brought
-- back, or what was changed, of these sales and of those that were settled before: such goods are on the
-- shelf again, and are owed when they are sold anew.
-- Goods that went on to another store or article stay the
-- supplier's. LOT_ID is the lot that he has delivered.

SET TERM ^;

CREATE PROCEDURE SP_CONSIGN_LINES (START_DATE DATE, END_DATE DATE, SUPPLIER_ID INTEGER, CONS_REPORT_ID INTEGER)
RETURNS (LOT_ID INTEGER, SALE_ITEM_ID INTEGER, SALE_COR_ITEM_ID INTEGER, CHANGE_ID INTEGER,  -- a row has one of these three
         QUANTITY INTEGER)
AS
    DECLARE PRESENT_LOT_ID INTEGER;
BEGIN
    FOR SELECT L.ID, P.PRESENT_LOT_ID
        FROM DELIVERY D
        LEFT JOIN DELIVERY_ITEM L ON L.DELIVERY_ID = D.ID
        LEFT JOIN SP_TRANSFERRED_LOTS(L.ID) P ON TRUE
        WHERE D.DEL_TYPE_ID = 3 AND D.SUPPLIER_ID = :SUPPLIER_ID
          AND NOT EXISTS (SELECT 1 FROM STORE_TRANSFER_ITEM WHERE DEST_DEL_ITEM_ID = L.ID)
        INTO LOT_ID, PRESENT_LOT_ID
    DO
    BEGIN
        FOR SELECT I.ID, I.GIVEN_QUANTITY, COALESCE(I.CONSIGN_REPORT_ID, -1) REPORT_ID
            FROM SALE_ITEM I
            LEFT JOIN SALE S ON S.ID = I.SALE_ID
            WHERE I.DELIVERY_ITEM_ID = :PRESENT_LOT_ID
              AND (I.CONSIGN_REPORT_ID IS NOT NULL OR (COALESCE(I.SOLD_AT, S.SALE_DATE) >= :START_DATE
                                                       AND COALESCE(I.SOLD_AT, S.SALE_DATE) < :END_DATE + 1))
            AS CURSOR I
        DO
        BEGIN
            SALE_ITEM_ID = I.ID;
            QUANTITY = I.GIVEN_QUANTITY;
            IF (I.REPORT_ID = CONS_REPORT_ID) THEN
                SUSPEND;

            SALE_ITEM_ID = NULL;
            FOR SELECT ID, DELTA_QUANTITY
                FROM SALE_COR_ITEM
                WHERE SALE_ITEM_ID = :I.ID AND DELTA_QUANTITY <> 0 AND COALESCE(CONSIGN_REPORT_ID, -1) = :CONS_REPORT_ID
                INTO SALE_COR_ITEM_ID, QUANTITY
            DO
                SUSPEND;
            SALE_COR_ITEM_ID = NULL;
        END

        FOR SELECT ID, IIF(SETTLED_BY = :CONS_REPORT_ID, -QUANTITY, QUANTITY)
            FROM CONSIGN_CHANGE
            WHERE DELIVERY_ITEM_ID = :PRESENT_LOT_ID
              AND :CONS_REPORT_ID IN (SETTLED_BY, COALESCE(CONSIGN_REPORT_ID, -1))
            INTO CHANGE_ID, QUANTITY
        DO
            SUSPEND;
        CHANGE_ID = NULL;
    END
END^

SET TERM ;^
