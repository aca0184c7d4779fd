-- How much of a lot is on the shelf. While a protocol is being turned into a sale, its goods are in the books
-- again, but the customer has them. They count only for the connection that makes this sale.

SET TERM ^;

CREATE FUNCTION FN_LOT_PRESENT (LOT_ID INTEGER, AT_CONNECTION BIGINT)
RETURNS INTEGER
AS
BEGIN
    RETURN (SELECT L.QUANTITY_LEFT - COALESCE((
                       SELECT SUM(MAXVALUE(0, I.QUANTITY - (SELECT COALESCE(SUM(S.GIVEN_QUANTITY), 0)
                                                            FROM SALE_ITEM S
                                                            WHERE S.SALE_ID = T.SALE_ID AND S.DELIVERY_ITEM_ID + 0 = L.ID)))
                       FROM INV_COR_TRANSFORM_LOT H
                       JOIN INV_COR_TRANSFORM T ON T.ID = H.TRANSFORM_ID
                       JOIN INV_COR_ITEM I ON I.INV_COR_ID = T.SVC_INV_COR_ID AND I.DELIVERY_ITEM_ID + 0 = L.ID
                       WHERE H.DELIVERY_ITEM_ID = L.ID AND T.CONNECTION_ID IS DISTINCT FROM :AT_CONNECTION), 0)
            FROM DELIVERY_ITEM L
            WHERE L.ID = :LOT_ID);
END^

SET TERM ;^
