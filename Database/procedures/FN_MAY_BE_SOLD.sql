-- Whether goods of a lot may be sold at a connection, or anywhere (null). While a protocol is being turned into a sale, the
-- customer has its goods: they wait for that sale, whatever else holds them back, and are nobody else's.

SET TERM ^;

CREATE FUNCTION FN_MAY_BE_SOLD (LOT_ID INTEGER, IS_NOT_FOR_SALE FLAG, IS_BLOCKED FLAG, AT_CONNECTION BIGINT)
RETURNS BOOLEAN
AS
BEGIN
    IF (EXISTS (SELECT 1 FROM INV_COR_TRANSFORM_LOT WHERE DELIVERY_ITEM_ID = :LOT_ID)) THEN
        RETURN EXISTS (SELECT 1 FROM INV_COR_TRANSFORM_LOT H
                       JOIN INV_COR_TRANSFORM T ON T.ID = H.TRANSFORM_ID
                       WHERE H.DELIVERY_ITEM_ID = :LOT_ID AND T.CONNECTION_ID = :AT_CONNECTION);
    RETURN IS_BLOCKED = 'F' AND IS_NOT_FOR_SALE IS DISTINCT FROM 'T';
END^

SET TERM ;^
