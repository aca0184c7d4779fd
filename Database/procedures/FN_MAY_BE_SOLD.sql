-- Whether goods of a lot may be sold at a connection, or at any (null). A lot
-- that is blocked or held back can still be sold where a protocol with its
-- goods is being turned into a sale, since the customer has them already.

SET TERM ^;

CREATE FUNCTION FN_MAY_BE_SOLD (LOT_ID INTEGER, IS_NOT_FOR_SALE FLAG, IS_BLOCKED FLAG, AT_CONNECTION BIGINT)
RETURNS BOOLEAN
AS
BEGIN
    IF (IS_BLOCKED = 'F' AND IS_NOT_FOR_SALE IS DISTINCT FROM 'T') THEN
        RETURN TRUE;
    RETURN EXISTS (SELECT 1 FROM INV_COR_TRANSFORM_LOT H
                   JOIN INV_COR_TRANSFORM T ON T.ID = H.TRANSFORM_ID
                   WHERE H.DELIVERY_ITEM_ID = :LOT_ID AND T.CONNECTION_ID = :AT_CONNECTION);
END^

SET TERM ;^
