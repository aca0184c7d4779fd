-- By how much the supplier has corrected the buy price of a lot, up to and including a day. It holds for all
-- lots that transfers have made of it. Always one row. A document is priced by its own day, the present stock
-- by CURRENT_DATE; null is refused.

SET TERM ^;

CREATE PROCEDURE SP_SPR_ARTICLE_PRICE_COR (TO_DATE DATE NOT NULL, DELIVERY_ITEM_ID INTEGER)
RETURNS (DELTA_PRICE NUMERIC(18,4))
AS
BEGIN
    IF (EXISTS (SELECT 1 FROM STORE_TRANSFER_ITEM WHERE DEST_DEL_ITEM_ID = :DELIVERY_ITEM_ID)) THEN  -- as few lots do
        DELIVERY_ITEM_ID = FN_FIRST_LOT(DELIVERY_ITEM_ID);
    SELECT COALESCE(SUM(I.DELTA_PRICE), 0)
    FROM INV_COR_ITEM I
    WHERE I.DELIVERY_ITEM_ID = :DELIVERY_ITEM_ID
      AND I.DELTA_PRICE <> 0 AND (SELECT DOCUMENT_DATE FROM INV_COR WHERE ID = I.INV_COR_ID) < :TO_DATE + 1
    INTO DELTA_PRICE;
    SUSPEND;
END^

SET TERM ;^
