-- The turnover from one day to another, both included: a row for each lot that was there at the start and for each movement;
-- the TAKINGS of sales come in rows of their own.
-- QUANTITY and COST are above 0 for what comes in, so their sums are the stock at the end and its worth. HEADING:
--
--   0 opening balance    4, 5  corrections in, out    8 written off       11      from the pharmacy's own firm
--   1 bought             6, 7  inventories in, out    9 samples           12      issued with a protocol
--   2 sold, 3 credited                               10 to the consignor  13, 14  corrections of these two in, out
--
-- The opening balance has the buy prices of its day and a delivery those of its invoice; what goes out has those of the last
-- day. A correction without quantity makes up the difference. With IS_SECOND_PASS only lots with an invoice count.

SET TERM ^;

CREATE PROCEDURE SP_SPR_IN_OBOROTNA_WEDOMOST1 (START_DATE DATE, END_DATE DATE, IS_SECOND_PASS CHAR(1), SUPPLIER_ID INTEGER)
RETURNS (
    ARTICLE_ID INTEGER, MEASURE_FACTOR INTEGER, HEADING SMALLINT, QUANTITY INTEGER, COST DOUBLE PRECISION,
    COST_NET DOUBLE PRECISION, TAKINGS DOUBLE PRECISION, TAKINGS_NET DOUBLE PRECISION, DELIVERY_TYPE_ID INTEGER,
    DELIVERY_IS_TAXED CHAR(1), SALE_IS_TAXED CHAR(1), IS_TICKET_PRINTED CHAR(1))
AS
    DECLARE OWN_BULSTAT VARCHAR(30);
    DECLARE LOT_ID INTEGER = 0;
    DECLARE IS_WANTED BOOLEAN;
    DECLARE IS_INTERNAL BOOLEAN;
    DECLARE WITH_VAT DOUBLE PRECISION;
    DECLARE INVOICED_PRICE DOUBLE PRECISION;
    DECLARE FIRST_PRICE DOUBLE PRECISION;
    DECLARE LAST_PRICE DOUBLE PRECISION;
    DECLARE PRICE DOUBLE PRECISION;
BEGIN
    OWN_BULSTAT = (SELECT NULLIF(MAX(BULSTAT), '') FROM COMPANY_DATA);
    FOR SELECT *
        FROM (SELECT LOT_ID, 0 SOURCE, 0 DOC_ID, 0 DOC_TYPE_ID, QUANTITY, 0E0 TAKINGS, 0E0 TAKINGS_NET
              FROM SP_STOCK_AT(:START_DATE)
              UNION ALL
              SELECT LOT_ID, SOURCE, DOC_ID, DOC_TYPE_ID, QUANTITY, 0, 0
              FROM STOCK_MOVE
              WHERE MOVED_AT >= :START_DATE AND MOVED_AT < :END_DATE + 1
              UNION ALL
              SELECT LOT_ID, IIF(SALE_COR_ID IS NULL, 2, 4), COALESCE(SALE_COR_ID, SALE_ID), 0, 0, TOTAL, TOTAL / WITH_VAT
              FROM SP_SPR_STAT_NA_PRODAVBITE(:START_DATE, :END_DATE + 1))
        ORDER BY LOT_ID
        AS CURSOR M
    DO
    BEGIN
        IF (M.LOT_ID <> LOT_ID) THEN
        BEGIN
            LOT_ID = M.LOT_ID;
            SELECT L.ARTICLEID, COALESCE(U.FACTOR, 1), D.DEL_TYPE_ID, COALESCE(D.IS_TAXED, 'F'), L.BUY_PRICE,
                   1 + IIF(D.IS_TAXED = 'T', COALESCE(L.VAT, 0), 0) / 100, COALESCE(S.BULSTAT = :OWN_BULSTAT, FALSE),
                   D.SUPPLIER_ID = COALESCE(:SUPPLIER_ID, D.SUPPLIER_ID) AND (:IS_SECOND_PASS = 'F' OR D.INVOICE_NO IS NOT NULL)
            FROM DELIVERY_ITEM L
            LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
            LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
            LEFT JOIN MEASURE U ON U.ARTICLE_ID = L.ARTICLEID AND U.IS_ATOMIC = 'T'
            WHERE L.ID = :LOT_ID
            INTO ARTICLE_ID, MEASURE_FACTOR, DELIVERY_TYPE_ID, DELIVERY_IS_TAXED, INVOICED_PRICE, WITH_VAT, IS_INTERNAL, IS_WANTED;
            FIRST_PRICE = INVOICED_PRICE;
            LAST_PRICE = INVOICED_PRICE;
            IF (EXISTS (SELECT 1 FROM INV_COR_ITEM WHERE DELIVERY_ITEM_ID = :LOT_ID AND DELTA_PRICE <> 0)) THEN
            BEGIN
                FIRST_PRICE = FIRST_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(:START_DATE - 1, :LOT_ID));
                LAST_PRICE = LAST_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(:END_DATE, :LOT_ID));
            END
        END
        IF (NOT IS_WANTED) THEN
            CONTINUE;

        QUANTITY = M.QUANTITY;
        HEADING = CASE WHEN M.SOURCE = 0 THEN 0
                       WHEN M.SOURCE = 1 THEN IIF(IS_INTERNAL, 11, 1)
                       WHEN M.SOURCE = 2 THEN 2
                       WHEN M.SOURCE = 4 THEN 3
                       WHEN M.DOC_TYPE_ID IN (2, 12, 13, 14, 17, 18) THEN IIF(QUANTITY > 0, 6, 7)
                       WHEN M.DOC_TYPE_ID IN (3, 7) THEN 8
                       WHEN M.DOC_TYPE_ID IN (4, 8) THEN 9
                       WHEN M.DOC_TYPE_ID = 5 THEN 10
                       WHEN M.DOC_TYPE_ID IN (10, 11) THEN 12
                       ELSE IIF(IS_INTERNAL OR M.DOC_TYPE_ID = 9, 13, 4) + IIF(QUANTITY > 0, 0, 1) END;
        PRICE = DECODE(M.SOURCE, 0, FIRST_PRICE, 1, INVOICED_PRICE, LAST_PRICE);
        COST = PRICE * QUANTITY / MEASURE_FACTOR;
        COST_NET = COST / WITH_VAT;
        TAKINGS = M.TAKINGS;
        TAKINGS_NET = M.TAKINGS_NET;
        SALE_IS_TAXED = NULL;
        IS_TICKET_PRINTED = NULL;
        IF (M.SOURCE IN (2, 4)) THEN
            SELECT COALESCE(IS_TAXED, 'F'), COALESCE(IS_TICKET_PRINTED, 'F')
            FROM SALE
            WHERE ID = IIF(:M.SOURCE = 2, :M.DOC_ID, (SELECT SALE_ID FROM SALE_COR WHERE ID = :M.DOC_ID))
            INTO SALE_IS_TAXED, IS_TICKET_PRINTED;
        SUSPEND;

        IF (PRICE <> LAST_PRICE) THEN
        BEGIN
            COST = (LAST_PRICE - PRICE) * QUANTITY / MEASURE_FACTOR;
            COST_NET = COST / WITH_VAT;
            QUANTITY = 0;
            HEADING = IIF(IS_INTERNAL, 13, 4) + IIF(COST > 0, 0, 1);
            SUSPEND;
        END
    END
END^

SET TERM ;^
