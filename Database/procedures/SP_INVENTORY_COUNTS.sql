-- What the running inventory has found of lots that are counted as one, as rows of INVENTORY_TEMP. If a sale
-- price was changed after the count, no lot has the counted price any more. The count then belongs to the
-- newest lot that is alike otherwise.

SET TERM ^;

CREATE PROCEDURE SP_INVENTORY_COUNTS (
    PARCEL_ID INTEGER, SUPPLIER_ID INTEGER, DELIVERY_TYPE_ID INTEGER, BUY_PRICE NUMERIC(18,4), SALE_PRICE NUMERIC(18,4))
RETURNS (ID INTEGER, QUANTITY_DELTA INTEGER, SHELF_ID INTEGER)
AS
BEGIN
    FOR SELECT T.ID, T.QUANTITY_DELTA, T.SHELF_ID
        FROM INVENTORY_TEMP T
        WHERE T.PARCEL_ID = :PARCEL_ID AND T.SUPPLIER_ID = :SUPPLIER_ID AND T.BUY_PRICE = :BUY_PRICE
          AND T.DELIVERY_TYPE_ID = :DELIVERY_TYPE_ID
          AND :SALE_PRICE = (SELECT FIRST 1 L.SALE_PRICE
                             FROM DELIVERY_ITEM L
                             LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                             WHERE L.PARCEL_ID = T.PARCEL_ID AND L.BUY_PRICE = T.BUY_PRICE
                               AND D.SUPPLIER_ID + 0 = T.SUPPLIER_ID AND D.DEL_TYPE_ID + 0 = T.DELIVERY_TYPE_ID
                             ORDER BY L.SALE_PRICE = T.SALE_PRICE DESC, L.ID DESC)
        INTO ID, QUANTITY_DELTA, SHELF_ID
    DO
        SUSPEND;
END^

SET TERM ;^
