-- The documents for which a lot's line has to stay in the delivery, in words: sales, transfers or invoices.
-- Null when there are none.

SET TERM ^;

CREATE FUNCTION FN_LOT_WENT_ON (LOT_ID INTEGER)
RETURNS VARCHAR(100)
AS
BEGIN
    RETURN TRIM(CASE
        WHEN EXISTS (SELECT 1 FROM SALE_ITEM WHERE DELIVERY_ITEM_ID = :LOT_ID) THEN 'продажби'
        WHEN EXISTS (SELECT 1 FROM STORE_TRANSFER_ITEM WHERE SRC_DEL_ITEM_ID = :LOT_ID OR DEST_DEL_ITEM_ID = :LOT_ID)
            THEN 'трансфери между складовете'
        WHEN EXISTS (SELECT 1 FROM INV_COR_ITEM I
                     JOIN INV_COR_INVOICE N ON N.ID = I.INV_COR_ID
                     WHERE I.DELIVERY_ITEM_ID = :LOT_ID AND N.INNER_INVOICE_NO IS NOT NULL) THEN 'издадени фактури'
        WHEN EXISTS (SELECT 1 FROM INV_COR_ITEM I
                     JOIN INV_COR_TRANSFER T ON T.INV_COR_ID = I.INV_COR_ID
                     WHERE I.DELIVERY_ITEM_ID = :LOT_ID) THEN 'трансфери в други аптеки' END);
END^

SET TERM ;^
