-- What a credit note for a free sale gives back, below 0, rounded as the program does it (Src/sale/corrections). It counts
-- from the quantities and prices that earlier notes have left, and with the last goods it gives all that is left of the
-- money. Always one row.

SET TERM ^;

CREATE PROCEDURE SP_SALE_COR_TOTAL (SALE_COR_ID INTEGER)
RETURNS (TOTAL NUMERIC(18,2))
AS
    DECLARE SALE_ID INTEGER;
    DECLARE EARLIER_ID INTEGER;
BEGIN
    SALE_ID = (SELECT SALE_ID FROM SALE_COR WHERE ID = :SALE_COR_ID);
    IF ((SELECT SUM(GIVEN_QUANTITY) FROM SALE_ITEM WHERE SALE_ID = :SALE_ID) =
        (SELECT -SUM(I.DELTA_QUANTITY)
         FROM SALE_COR C
         INNER JOIN SALE_COR_ITEM I ON I.SALE_COR_ID = C.ID + 0
         WHERE C.SALE_ID = :SALE_ID AND C.ID + 0 <= :SALE_COR_ID)) THEN
    BEGIN
        TOTAL = (SELECT -TOTAL FROM SP_SALE_TOTAL(:SALE_ID));
        FOR SELECT ID FROM SALE_COR WHERE SALE_ID = :SALE_ID AND ID + 0 < :SALE_COR_ID INTO EARLIER_ID DO
            TOTAL = TOTAL - (SELECT TOTAL FROM SP_SALE_COR_TOTAL(:EARLIER_ID));
        TOTAL = MINVALUE(TOTAL, 0);
        SUSPEND;
        EXIT;
    END

    SELECT COALESCE(SUM(CAST(CAST(UNITS / FACTOR * FN_DISCOUNTED_PRICE(:SALE_ID, PRICE, DISCOUNT)
                                  AS NUMERIC(18,4)) AS NUMERIC(18,2))), 0)
    FROM (SELECT I.DISCOUNT, CAST(COALESCE(M.FACTOR, 1) AS DOUBLE PRECISION) FACTOR,
                 IIF(C.DELTA_QUANTITY < 0,
                     I.UNIT_SALE_PRICE + (SELECT COALESCE(SUM(E.DELTA_PRICE), 0)
                                          FROM SALE_COR_ITEM E
                                          WHERE E.SALE_ITEM_ID = I.ID AND E.SALE_COR_ID + 0 < :SALE_COR_ID),
                     -C.DELTA_PRICE) PRICE,
                 IIF(C.DELTA_QUANTITY < 0,
                     -C.DELTA_QUANTITY,
                     I.GIVEN_QUANTITY + (SELECT COALESCE(SUM(E.DELTA_QUANTITY), 0)
                                         FROM SALE_COR_ITEM E
                                         WHERE E.SALE_ITEM_ID = I.ID AND E.SALE_COR_ID + 0 < :SALE_COR_ID)) UNITS
          FROM SALE_COR_ITEM C
          INNER JOIN SALE_ITEM I ON I.ID = C.SALE_ITEM_ID
          LEFT JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
          WHERE C.SALE_COR_ID = :SALE_COR_ID)
    INTO TOTAL;

    TOTAL = -FN_DISCOUNTED_TOTAL(SALE_ID, TOTAL);
    TOTAL = MAXVALUE(TOTAL, (SELECT -TOTAL FROM SP_SALE_TOTAL(:SALE_ID)));  -- never more than was paid
    SUSPEND;
END^

SET TERM ;^
