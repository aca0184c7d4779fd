-- The customers who bought enough in a period, whose end is left out, with the discount of the highest tier that
-- they reach. What they brought back doesn't count. A tier that asks for 0 is not in use. Without a sale type, sales of
-- both kinds count.

SET TERM ^;

CREATE PROCEDURE SP_SPR_PROM_BY_TURNOVER (
    START_DATE DATE, END_DATE DATE, SALE_TYPE_ID INTEGER, GOOD_TURNOVER NUMERIC(18,4), GOOD_DISCOUNT NUMERIC(18,4),
    REGULAR_TURNOVER NUMERIC(18,4), REGULAR_DISCOUNT NUMERIC(18,4), VIP_TURNOVER NUMERIC(18,4), VIP_DISCOUNT NUMERIC(18,4))
RETURNS (ID INTEGER, NAME TYPE OF COLUMN CUSTOMER.NAME, TURNOVER NUMERIC(18,4), DISCOUNT NUMERIC(18,4))
AS
BEGIN
    FOR SELECT C.ID, C.NAME, T.TURNOVER
        FROM (SELECT S.CUSTOMER_ID, SUM(V.TOTAL + COALESCE((SELECT SUM(R.TOTAL)
                                                              FROM SALE_COR C
                                                              LEFT JOIN SP_SALE_COR_TOTAL(C.ID) R ON TRUE
                                                              WHERE C.SALE_ID = S.ID), 0)) TURNOVER
              FROM SALE S
              LEFT JOIN N18_SALE N ON N.ID = S.ID AND S.SALE_TYPE_ID = 2
              LEFT JOIN SP_PURCHASE_VALUE(S.ID) V ON TRUE
              WHERE S.SALE_DATE >= :START_DATE AND S.SALE_DATE < :END_DATE AND S.CUSTOMER_ID + 0 > 1
                AND N.IS_STORNED IS DISTINCT FROM 'T'
                AND (:SALE_TYPE_ID IS NULL OR S.SALE_TYPE_ID = :SALE_TYPE_ID)
              GROUP BY S.CUSTOMER_ID) T
        JOIN CUSTOMER C ON C.ID = T.CUSTOMER_ID
        WHERE T.TURNOVER >= :GOOD_TURNOVER
        INTO ID, NAME, TURNOVER
    DO
    BEGIN
        DISCOUNT = CASE WHEN VIP_TURNOVER > 0 AND TURNOVER >= VIP_TURNOVER THEN VIP_DISCOUNT
                        WHEN REGULAR_TURNOVER > 0 AND TURNOVER >= REGULAR_TURNOVER THEN REGULAR_DISCOUNT
                        ELSE GOOD_DISCOUNT END;
        SUSPEND;
    END
END^

SET TERM ;^
