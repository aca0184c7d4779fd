-- The lot from the supplier whose goods are in this lot now, after transfers between stores and articles.
-- Without transfers it is the lot itself.

SET TERM ^;

CREATE FUNCTION FN_FIRST_LOT (LOT_ID INTEGER)
RETURNS INTEGER
AS
    DECLARE SOURCE_ID INTEGER;
BEGIN
    SOURCE_ID = LOT_ID;
    WHILE (SOURCE_ID IS NOT NULL) DO
    BEGIN
        LOT_ID = SOURCE_ID;
        SOURCE_ID = (SELECT MAX(SRC_DEL_ITEM_ID)
                     FROM STORE_TRANSFER_ITEM
                     WHERE DEST_DEL_ITEM_ID = :LOT_ID AND SRC_DEL_ITEM_ID < :LOT_ID);
    END
    RETURN LOT_ID;
END^

SET TERM ;^
