-- The customers who came often enough in a period, whose end is left out, with the discount of the highest tier
-- that they reach. Who has brought everything back hasn't come. A tier that asks for 0 is not in use.

SET TERM ^;

CREATE PROCEDURE SP_SPR_PROM_BY_VISITS (
    START_DATE DATE, END_DATE DATE, GOOD_DISCOUNT NUMERIC(18,4), GOOD_VISITS INTEGER, REGULAR_DISCOUNT NUMERIC(18,4),
    REGULAR_VISITS INTEGER, VIP_DISCOUNT NUMERIC(18,4), VIP_VISITS INTEGER)
RETURNS (ID INTEGER, NAME TYPE OF COLUMN CUSTOMER.NAME, VISITS INTEGER, DISCOUNT NUMERIC(18,4))
AS
BEGIN
    FOR SELECT C.ID, C.NAME, S.VISITS
        FROM (SELECT CUSTOMER_ID, COUNT(*) VISITS
              FROM SALE
              WHERE SALE_DATE >= :START_DATE AND SALE_DATE < :END_DATE AND CUSTOMER_ID + 0 > 1
                AND EXISTS (SELECT 1 FROM SALE_ITEM WHERE SALE_ID = SALE.ID)
                AND (NOT EXISTS (SELECT 1 FROM SALE_COR WHERE SALE_ID = SALE.ID)
                     OR EXISTS (SELECT 1
                                FROM SALE_ITEM I
                                WHERE I.SALE_ID = SALE.ID
                                  AND I.GIVEN_QUANTITY > (SELECT COALESCE(-SUM(C.DELTA_QUANTITY), 0)
                                                          FROM SALE_COR_ITEM C
                                                          WHERE C.SALE_ITEM_ID = I.ID)))
              GROUP BY CUSTOMER_ID) S
        JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID
        WHERE S.VISITS >= :GOOD_VISITS
        INTO ID, NAME, VISITS
    DO
    BEGIN
        DISCOUNT = CASE WHEN VIP_VISITS > 0 AND VISITS >= VIP_VISITS THEN VIP_DISCOUNT
                        WHEN REGULAR_VISITS > 0 AND VISITS >= REGULAR_VISITS THEN REGULAR_DISCOUNT
                        ELSE GOOD_DISCOUNT END;
        SUSPEND;
    END
END^

SET TERM ;^
