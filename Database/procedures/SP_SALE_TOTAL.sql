-- What the customer pays for a free sale, and what it would cost without any discount (GROSS). It is rounded
-- step by step as the counter does it (Src/sale/model). Controlled drugs are rounded once for all lots of a
-- line (Src/special-sales/drugs). With MERGED_OF only the lines of the merged sale of that moment count.
-- Always one row.

SET TERM ^;

CREATE PROCEDURE SP_SALE_TOTAL (SALE_ID INTEGER, MERGED_OF TIMESTAMP = NULL)
RETURNS (TOTAL NUMERIC(18,2), GROSS NUMERIC(18,2),
         REIMBURSED NUMERIC(18,2))  -- the discount of a veteran, which the fund pays
AS
    DECLARE IS_DRUG_SALE BOOLEAN;
    DECLARE OF_LINES NUMERIC(18,2);
BEGIN
    IS_DRUG_SALE = EXISTS (SELECT 1 FROM DRUG_SALE WHERE ID = :SALE_ID);
    SELECT COALESCE(SUM(LINE_TOTAL), 0), COALESCE(SUM(LINE_GROSS), 0)
    FROM (SELECT CAST(SUM(CAST(PACKS * FN_DISCOUNTED_PRICE(:SALE_ID, PRICE, DISCOUNT) AS NUMERIC(18,4))) AS NUMERIC(18,2)) LINE_TOTAL,
                 CAST(SUM(CAST(PACKS * PRICE AS NUMERIC(18,4))) AS NUMERIC(18,2)) LINE_GROSS
          FROM (SELECT SI.ARTICLE_ID, SI.UNIT_SALE_PRICE PRICE, SI.DISCOUNT,
                       IIF(:IS_DRUG_SALE,
                           (SELECT IIF(MIN(L.ID) = SI.ID, SUM(L.GIVEN_QUANTITY), 0)  -- the first lot stands for all
                            FROM SALE_ITEM L
                            WHERE L.SALE_ID = SI.SALE_ID AND L.ARTICLE_ID + 0 = SI.ARTICLE_ID),
                           SI.GIVEN_QUANTITY) / CAST(COALESCE(M.FACTOR, 1) AS DOUBLE PRECISION) PACKS
                FROM SALE_ITEM SI
                LEFT JOIN MEASURE M ON M.ARTICLE_ID = SI.ARTICLE_ID AND M.IS_ATOMIC = 'T'
                WHERE SI.SALE_ID = :SALE_ID AND (:MERGED_OF IS NULL OR SI.SOLD_AT + 0 = :MERGED_OF))
          GROUP BY ARTICLE_ID + 0)
    INTO OF_LINES, GROSS;

    TOTAL = FN_DISCOUNTED_TOTAL(SALE_ID, OF_LINES);
    REIMBURSED = 0;
    IF (TOTAL < OF_LINES AND EXISTS (SELECT 1 FROM VETERAN_SALE WHERE ID = :SALE_ID AND IS_VETERAN_SALE = 'T')) THEN
        REIMBURSED = OF_LINES - TOTAL;
    SUSPEND;
END^

SET TERM ;^
