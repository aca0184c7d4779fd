-- What a customer pays for a protocol. Its invoice tells it. Without an invoice it is the sum of the lots'
-- buy prices, with the corrections up to the protocol's day, rounded for each article. Always one row.

SET TERM ^;

CREATE PROCEDURE SP_INV_COR_TOTAL (INV_COR_ID INTEGER)
RETURNS (TOTAL NUMERIC(18,2))
AS
BEGIN
    TOTAL = (SELECT TOTAL FROM INV_COR_INVOICE WHERE ID = :INV_COR_ID);
    IF (TOTAL IS NULL) THEN
        SELECT COALESCE(SUM(LINE_TOTAL), 0)
        FROM (SELECT ROUND(SUM(-I.QUANTITY * COALESCE(ROUND(L.BUY_PRICE, 2) + NULLIF(C.DELTA_PRICE, 0), L.BUY_PRICE))
                           / COALESCE(M.FACTOR, 1), 2) LINE_TOTAL
              FROM INV_COR H
              INNER JOIN INV_COR_ITEM I ON I.INV_COR_ID = H.ID
              INNER JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
              LEFT JOIN MEASURE M ON M.ARTICLE_ID = L.ARTICLEID AND M.IS_ATOMIC = 'T'
              LEFT JOIN SP_SPR_ARTICLE_PRICE_COR(H.DOCUMENT_DATE, L.ID) C ON TRUE
              WHERE H.ID = :INV_COR_ID
              GROUP BY L.ARTICLEID, M.FACTOR)
        INTO TOTAL;
    SUSPEND;
END^

SET TERM ;^
