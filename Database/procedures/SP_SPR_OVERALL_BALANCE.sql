-- The overall balance as lines of HTML: the stock before and after a period, and what moved it in between,
-- for both stores. The stock before has the prices of the day before, so that a period begins with the sums
-- by which the last one ended. All else has the prices at the period's end; what prices have changed stands
-- with the corrections.

SET TERM ^;

CREATE PROCEDURE SP_SPR_OVERALL_BALANCE (FROM_DATE TIMESTAMP, TO_DATE TIMESTAMP)
RETURNS (ARES VARCHAR(4000))
AS
DECLARE FUNCTION DAY_TEXT (MOMENT TIMESTAMP) RETURNS VARCHAR(10) AS
BEGIN
    RETURN LPAD(EXTRACT(DAY FROM MOMENT), 2, '0') || '.' || LPAD(EXTRACT(MONTH FROM MOMENT), 2, '0') || '.'
           || EXTRACT(YEAR FROM MOMENT);
END
DECLARE FUNCTION CELL (AMOUNT DOUBLE PRECISION) RETURNS VARCHAR(60) AS
BEGIN
    -- Half a stotinka is rounded up, whatever the order of the sum has left in its last digits.
    RETURN '<td align="right">' || REPLACE(CAST(CAST(COALESCE(AMOUNT, 0) AS NUMERIC(18,4)) AS NUMERIC(18,2)), '.', ',') || '</td>';
END
BEGIN
    ARES = '<h3>Общ баланс от ' || DAY_TEXT(FROM_DATE) || ' до ' || DAY_TEXT(TO_DATE) || ' г., в лева с ДДС</h3>'
           || '<table width="100%" border="1" cellspacing="0" cellpadding="4" style="border-collapse: collapse">'
           || '<tr><th rowspan="2"></th><th colspan="2">Свободна продажба</th><th colspan="2">НЗОК</th></tr>'
           || '<tr><th>покупни цени</th><th>продажни цени</th><th>покупни цени</th><th>продажни цени</th></tr>';
    SUSPEND;

    -- The present stock is added to both ends of the period. Movements after an end are taken off it again.
    FOR WITH MOVED AS (SELECT LOT_ID, SUM(QUANTITY) QUANTITY, IIF(MOVED_AT > :TO_DATE, -1, SOURCE) KIND
                       FROM STOCK_MOVE
                       WHERE MOVED_AT >= :FROM_DATE
                       GROUP BY 1, 3
                       UNION ALL
                       SELECT ID, QUANTITY_LEFT, 0 FROM DELIVERY_ITEM WHERE QUANTITY_LEFT <> 0),
             WORTH AS (SELECT M.KIND, D.DEL_TYPE_ID = 2 IS_FUND,
                              SUM(M.QUANTITY * 1e0 / COALESCE(U.FACTOR, 1)
                                  * (L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(:TO_DATE, L.ID)))) BOUGHT,
                              SUM(M.QUANTITY * 1e0 / COALESCE(U.FACTOR, 1)
                                  * (SELECT DEL_ITEM_SALE_PRICE FROM SP_GET_DI_SALE_PRICE(L.ID, :TO_DATE))) SOLD,
                              SUM(M.QUANTITY * 1e0 / COALESCE(U.FACTOR, 1)
                                  * (L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(:FROM_DATE - 1, L.ID)))) BOUGHT_BEFORE,
                              SUM(M.QUANTITY * 1e0 / COALESCE(U.FACTOR, 1)
                                  * (SELECT DEL_ITEM_SALE_PRICE FROM SP_GET_DI_SALE_PRICE(L.ID, DATEADD(-1 MILLISECOND TO :FROM_DATE)))) SOLD_BEFORE
                       FROM MOVED M
                       LEFT JOIN DELIVERY_ITEM L ON L.ID = M.LOT_ID
                       LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                       LEFT JOIN MEASURE U ON U.ARTICLE_ID = L.ARTICLEID AND U.IS_ATOMIC = 'T'
                       GROUP BY 1, 2),
             LINES (PLACE, CAPTION) AS (SELECT 0, '<b>Наличност в началото</b>' FROM RDB$DATABASE
                                        UNION ALL SELECT 1, 'Доставки' FROM RDB$DATABASE
                                        UNION ALL SELECT 2, 'Продажби' FROM RDB$DATABASE
                                        UNION ALL SELECT 3, 'Протоколи и корекции' FROM RDB$DATABASE
                                        UNION ALL SELECT 4, 'Върнати от клиенти' FROM RDB$DATABASE
                                        UNION ALL SELECT 5, '<b>Наличност в края</b>' FROM RDB$DATABASE),
             SHARES AS (SELECT N.PLACE, N.CAPTION, W.IS_FUND, W.BOUGHT, W.SOLD, W.BOUGHT - W.BOUGHT_BEFORE BUY_CHANGE,
                               W.SOLD - W.SOLD_BEFORE SALE_CHANGE,
                               -- Whether the change of prices is taken off (the
                               -- stock before) or added (the corrections).
                               DECODE(N.PLACE, 0, -1, 3, 1, 0) * IIF(W.KIND = 0, 1, -1) CHANGED,
                               CASE WHEN N.PLACE BETWEEN 1 AND 4 THEN IIF(W.KIND = N.PLACE, 1, 0)
                                    WHEN W.KIND = 0 THEN 1
                                    WHEN W.KIND = -1 OR N.PLACE = 0 THEN -1
                                    ELSE 0 END SHARE
                        FROM WORTH W
                        LEFT JOIN LINES N ON TRUE)
        SELECT '<tr><td>' || TRIM(CAPTION) || '</td>'
               || CELL(SUM(IIF(IS_FUND, 0, SHARE * BOUGHT + CHANGED * BUY_CHANGE)))
               || CELL(SUM(IIF(IS_FUND, 0, SHARE * SOLD + CHANGED * SALE_CHANGE)))
               || CELL(SUM(IIF(IS_FUND, SHARE * BOUGHT + CHANGED * BUY_CHANGE, 0)))
               || CELL(SUM(IIF(IS_FUND, SHARE * SOLD + CHANGED * SALE_CHANGE, 0))) || '</tr>'
        FROM SHARES
        GROUP BY PLACE, CAPTION
        ORDER BY PLACE
        INTO ARES
    DO
        SUSPEND;

    ARES = '</table>';
    SUSPEND;
END^

SET TERM ;^
