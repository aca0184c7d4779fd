-- What a credit note for a free sale gives back, below 0, rounded as the program does it
-- (Src/sale/corrections). It starts from the quantities and prices that earlier notes have left. It never
-- gives back more money than is left, and with the last goods all that is left. Always one row.

SET TERM ^;

CREATE PROCEDURE SP_SALE_COR_TOTAL (SALE_COR_ID INTEGER)
RETURNS (TOTAL NUMERIC(18,2))
AS
    DECLARE SALE_ID INTEGER;
    DECLARE NOTE_ID INTEGER;
    DECLARE GOODS_LEFT BIGINT;
    DECLARE MONEY_LEFT NUMERIC(18,2);
BEGIN
    SALE_ID = (SELECT SALE_ID FROM SALE_COR WHERE ID = :SALE_COR_ID);
    MONEY_LEFT = (SELECT MAXVALUE(TOTAL, 0) FROM SP_SALE_TOTAL(:SALE_ID));
    GOODS_LEFT = (SELECT SUM(GIVEN_QUANTITY) FROM SALE_ITEM WHERE SALE_ID = :SALE_ID);
    TOTAL = 0;
    FOR SELECT ID FROM SALE_COR WHERE SALE_ID = :SALE_ID AND ID + 0 <= :SALE_COR_ID ORDER BY ID + 0 INTO NOTE_ID DO
    BEGIN
        GOODS_LEFT = GOODS_LEFT + (SELECT COALESCE(SUM(DELTA_QUANTITY), 0) FROM SALE_COR_ITEM WHERE SALE_COR_ID = :NOTE_ID);
        IF (GOODS_LEFT = 0) THEN
            TOTAL = -MONEY_LEFT;
        ELSE
        BEGIN
            SELECT COALESCE(SUM(CAST(CAST(UNITS / FACTOR * FN_DISCOUNTED_PRICE(:SALE_ID, PRICE, DISCOUNT)
                                          AS NUMERIC(18,4)) AS NUMERIC(18,2))), 0)
            FROM (SELECT I.DISCOUNT, CAST(COALESCE(M.FACTOR, 1) AS DOUBLE PRECISION) FACTOR,
                         IIF(C.DELTA_QUANTITY < 0,
                             I.UNIT_SALE_PRICE + (SELECT COALESCE(SUM(E.DELTA_PRICE), 0)
                                                  FROM SALE_COR_ITEM E
                                                  WHERE E.SALE_ITEM_ID = I.ID AND E.SALE_COR_ID + 0 < :NOTE_ID),
                             -C.DELTA_PRICE) PRICE,
                         IIF(C.DELTA_QUANTITY < 0,
                             -C.DELTA_QUANTITY,
                             I.GIVEN_QUANTITY + (SELECT COALESCE(SUM(E.DELTA_QUANTITY), 0)
                                                 FROM SALE_COR_ITEM E
                                                 WHERE E.SALE_ITEM_ID = I.ID AND E.SALE_COR_ID + 0 < :NOTE_ID)) UNITS
                  FROM SALE_COR_ITEM C
                  INNER JOIN SALE_ITEM I ON I.ID = C.SALE_ITEM_ID
                  LEFT JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
                  WHERE C.SALE_COR_ID = :NOTE_ID)
            INTO TOTAL;
            TOTAL = -FN_DISCOUNTED_TOTAL(SALE_ID, TOTAL);
            TOTAL = MAXVALUE(TOTAL, -MONEY_LEFT);
        END
        MONEY_LEFT = MONEY_LEFT + TOTAL;
    END
    SUSPEND;
END^

SET TERM ;^
