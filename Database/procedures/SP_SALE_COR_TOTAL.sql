-- What a credit note for a free sale gives back, below 0, rounded as the program does it (Src/sale/corrections). It counts
-- from the quantities and prices that earlier notes have left, and with the last goods it gives all that is left of the
-- money. Always one row.

SET TERM ^;

CREATE PROCEDURE SP_SALE_COR_TOTAL (SALE_COR_ID INTEGER)
RETURNS (TOTAL NUMERIC(18,2))
AS
    DECLARE SALE_ID INTEGER;
    DECLARE IS_MULTIPLYING BOOLEAN;
    DECLARE DISCOUNT DOUBLE PRECISION;
    DECLARE EARLIER_ID INTEGER;
    DECLARE NUDGE DOUBLE PRECISION = 1e-9;  -- what a divided price may lack of a half cent and still go up
    DECLARE EXACT DOUBLE PRECISION;
BEGIN
    SELECT S.ID, S.DISCOUNT_METHOD IS NOT DISTINCT FROM 1, COALESCE(S.DISCOUNT, 0)
    FROM SALE_COR C
    INNER JOIN SALE S ON S.ID = C.SALE_ID
    WHERE C.ID = :SALE_COR_ID
    INTO SALE_ID, IS_MULTIPLYING, DISCOUNT;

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

    IF (EXISTS (SELECT 1 FROM DRUG_SALE WHERE ID = :SALE_ID)) THEN
        NUDGE = 5e-5;
    ELSE IF (NOT IS_MULTIPLYING) THEN
        SELECT 5e-5
        FROM TVN_ENV_VARS
        WHERE VAR_NAME = 'UseRnd2ForMerchantRoundInDirectSale' AND VAR_VALUE = 'T'
        INTO NUDGE;

    SELECT COALESCE(SUM(CAST(CAST(UNITS / FACTOR * IIF(:IS_MULTIPLYING,
                                                       PRICE - CAST(CAST(PRICE * RATE AS NUMERIC(18,4)) AS NUMERIC(18,2)),
                                                       CAST(PRICE / (1 + RATE) + :NUDGE AS NUMERIC(18,2)))
                                  AS NUMERIC(18,4)) AS NUMERIC(18,2))), 0)
    FROM (SELECT COALESCE(I.DISCOUNT, 0) / 100 RATE, CAST(COALESCE(M.FACTOR, 1) AS DOUBLE PRECISION) FACTOR,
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

    EXACT = IIF(IS_MULTIPLYING, TOTAL * (1 - DISCOUNT / 100), TOTAL / (1 + DISCOUNT / 100));
    IF (EXISTS (SELECT 1 FROM VETERAN_SALE WHERE ID = :SALE_ID AND IS_VETERAN_SALE = 'T')) THEN
        TOTAL = -TRUNC(EXACT * 100 + 1e-6) / 100;
    ELSE
        TOTAL = -CAST(EXACT AS NUMERIC(18,4));
    TOTAL = MAXVALUE(TOTAL, (SELECT -TOTAL FROM SP_SALE_TOTAL(:SALE_ID)));  -- never more than was paid
    SUSPEND;
END^

SET TERM ;^
