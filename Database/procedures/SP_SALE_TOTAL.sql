-- What the customer pays for a free sale, rounded step by step as the counter does it (Src/sale/model), and
-- what it would cost without any discount. A controlled drug has one price, and is rounded once for all its lots
-- (Src/special-sales/drugs). Always one row.

SET TERM ^;

CREATE PROCEDURE SP_SALE_TOTAL (SALE_ID INTEGER)
RETURNS (TOTAL NUMERIC(18,2), GROSS NUMERIC(18,2),
         REIMBURSED NUMERIC(18,2))  -- the discount of a veteran, which the fund makes up
AS
DECLARE IS_MULTIPLYING BOOLEAN;
DECLARE IS_VETERAN BOOLEAN;
DECLARE IS_DRUG_SALE BOOLEAN;
DECLARE DISCOUNT DOUBLE PRECISION;
DECLARE NUDGE DOUBLE PRECISION = 1e-9;  -- what a divided price may lack of a half cent and still go up
DECLARE EXACT DOUBLE PRECISION;
BEGIN
    SELECT S.DISCOUNT_METHOD IS NOT DISTINCT FROM 1, COALESCE(S.DISCOUNT, 0),
           V.IS_VETERAN_SALE IS NOT DISTINCT FROM 'T', D.ID IS NOT NULL
    FROM SALE S
    LEFT JOIN VETERAN_SALE V ON V.ID = S.ID
    LEFT JOIN DRUG_SALE D ON D.ID = S.ID
    WHERE S.ID = :SALE_ID
    INTO IS_MULTIPLYING, DISCOUNT, IS_VETERAN, IS_DRUG_SALE;

    IF (IS_DRUG_SALE) THEN
        NUDGE = 5e-5;
    ELSE IF (NOT IS_MULTIPLYING) THEN
        SELECT 5e-5
        FROM TVN_ENV_VARS
        WHERE VAR_NAME = 'UseRnd2ForMerchantRoundInDirectSale' AND VAR_VALUE = 'T'
        INTO NUDGE;

    SELECT COALESCE(SUM(LINE_TOTAL), 0), COALESCE(SUM(LINE_GROSS), 0)
    FROM (SELECT CAST(SUM(CAST(PACKS * IIF(:IS_MULTIPLYING,
                                           PRICE - CAST(CAST(PRICE * RATE AS NUMERIC(18,4)) AS NUMERIC(18,2)),
                                           CAST(PRICE / (1 + RATE) + :NUDGE AS NUMERIC(18,2)))
                               AS NUMERIC(18,4))) AS NUMERIC(18,2)) LINE_TOTAL,
                 CAST(SUM(CAST(PACKS * PRICE AS NUMERIC(18,4))) AS NUMERIC(18,2)) LINE_GROSS
          FROM (SELECT SI.ARTICLE_ID, SI.UNIT_SALE_PRICE PRICE, COALESCE(SI.DISCOUNT, 0) / 100 RATE,
                       IIF(:IS_DRUG_SALE,
                           (SELECT IIF(MIN(L.ID) = SI.ID, SUM(L.GIVEN_QUANTITY), 0)  -- all with the first lot
                            FROM SALE_ITEM L
                            WHERE L.SALE_ID = SI.SALE_ID AND L.ARTICLE_ID + 0 = SI.ARTICLE_ID),
                           SI.GIVEN_QUANTITY) / CAST(COALESCE(M.FACTOR, 1) AS DOUBLE PRECISION) PACKS
                FROM SALE_ITEM SI
                LEFT JOIN MEASURE M ON M.ARTICLE_ID = SI.ARTICLE_ID AND M.IS_ATOMIC = 'T'
                WHERE SI.SALE_ID = :SALE_ID)
          GROUP BY ARTICLE_ID + 0)
    INTO TOTAL, GROSS;

    EXACT = IIF(IS_MULTIPLYING, TOTAL * (1 - DISCOUNT / 100), TOTAL / (1 + DISCOUNT / 100));
    REIMBURSED = 0;
    IF (IS_VETERAN) THEN
    BEGIN
        EXACT = TRUNC(EXACT * 100 + 1e-6) / 100;
        REIMBURSED = MAXVALUE(TOTAL - EXACT, 0);
        TOTAL = EXACT;
    END
    ELSE
        TOTAL = CAST(EXACT AS NUMERIC(18,4));
    SUSPEND;
END^

SET TERM ;^
