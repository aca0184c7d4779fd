-- Takes a quantity from a lot, or gives one below 0 back. Answers F, and changes nothing, when the lot is
-- missing, or when too little is left beside what is kept for somebody else. Whether the lot may be sold is
-- for the caller to check.

SET TERM ^;

CREATE PROCEDURE SP_TAKE_QUANTITY (ADEL_ITEM_ID INTEGER, QNT INTEGER)
RETURNS (ARES CHAR(1))
AS
    DECLARE IN_LOT INTEGER;
BEGIN
    SELECT QUANTITY_LEFT FROM DELIVERY_ITEM WHERE ID = :ADEL_ITEM_ID WITH LOCK INTO IN_LOT;
    ARES = IIF(IN_LOT IS NOT NULL AND (QNT <= 0 OR QNT <= FN_LOT_PRESENT(:ADEL_ITEM_ID, CURRENT_CONNECTION)), 'T', 'F');
    IF (ARES = 'T' AND QNT <> 0) THEN
        UPDATE DELIVERY_ITEM SET QUANTITY_LEFT = QUANTITY_LEFT - :QNT WHERE ID = :ADEL_ITEM_ID;
    SUSPEND;
END^

SET TERM ;^
