-- The lots in which the goods of a lot are now: the lot itself, and all that transfers to other stores and
-- articles have made of it.

SET TERM ^;

CREATE PROCEDURE SP_TRANSFERRED_LOTS (LOT_ID INTEGER)
RETURNS (PRESENT_LOT_ID INTEGER)
AS
BEGIN
    FOR WITH RECURSIVE PRESENT AS (
            SELECT ID FROM DELIVERY_ITEM WHERE ID = :LOT_ID
            UNION ALL
            SELECT T.DEST_DEL_ITEM_ID
            FROM PRESENT P
            JOIN STORE_TRANSFER_ITEM T ON T.SRC_DEL_ITEM_ID = P.ID)
        SELECT ID FROM PRESENT
        INTO PRESENT_LOT_ID
    DO
        SUSPEND;
END^

SET TERM ;^
