-- What was sold from one moment up to another, lot by lot, and what credit notes of that time took back,
-- below 0. All reports take the worth of a line from here.
--
-- A line is paid by the CLIENT, who gets the discounts, by the FUND, and by the state for a VETERAN.
-- PACK_PRICE is what they pay together for a pack. Money is with VAT; divide by WITH_VAT for the net.
--
-- The rows of a document add up to its receipt. If rounding leaves a difference, it follows the last line as
-- a row without quantity. Lines of a merged sale have the moment when they were sold, and add up to the
-- receipt of that sale. The lots of a prescription's medicine add up to its line; a prescription is only
-- taken back as a whole.
--
-- COST has the corrections of suppliers up to the day of the row. COST_NET is without VAT where the pharmacy
-- deducted it. Callers that need neither the cost nor the store save half of the time without WITH_COST.

SET TERM ^;

CREATE PROCEDURE SP_SPR_STAT_NA_PRODAVBITE (
    SINCE TIMESTAMP, UNTIL TIMESTAMP, ONLY_CREDITED BOOLEAN = FALSE, ONLY_SALE_ID INTEGER = NULL,
    WITH_COST BOOLEAN = TRUE)
RETURNS (
    SALE_ID INTEGER, SALE_COR_ID INTEGER, SALE_DATE TIMESTAMP, N_SALE_TYPE_ID INTEGER, SALE_IS_TAXED CHAR(1),
    IS_TICKET_PRINTED CHAR(1), SALE_ITEM_ID INTEGER, LOT_ID INTEGER, ARTICLE_ID INTEGER, DELIVERY_TYPE_ID INTEGER,
    QUANTITY INTEGER, PACKS DOUBLE PRECISION, GROSS NUMERIC(18,2), CLIENT NUMERIC(18,2), FUND NUMERIC(18,2),
    VETERAN NUMERIC(18,2), TOTAL NUMERIC(18,2), WITH_VAT DOUBLE PRECISION, COST DOUBLE PRECISION, COST_NET DOUBLE PRECISION,
    PACK_PRICE NUMERIC(18,4))
AS
    DECLARE MERGED_OF TIMESTAMP;  -- the moment of the merged sale whose lines are read; else null
    DECLARE SALE_DISCOUNT DOUBLE PRECISION;
    DECLARE METHOD INTEGER;
    DECLARE IS_VETERAN BOOLEAN;
    DECLARE IS_ROUNDED BOOLEAN;  -- whether rounding can leave a difference between the lines and the receipt
    DECLARE CLIENT_SUM NUMERIC(18,2);
    DECLARE FUND_SUM NUMERIC(18,2);
    DECLARE UNITS INTEGER;
    DECLARE FACTOR DOUBLE PRECISION;
    DECLARE PRICE NUMERIC(18,4);
    DECLARE EARLIER_UNITS INTEGER;
    DECLARE LOWERED_BY NUMERIC(18,4);
    DECLARE DISCOUNT DOUBLE PRECISION;
    DECLARE KEPT DOUBLE PRECISION;  -- the part of a price that the discount of the sale leaves
    DECLARE EXACT DOUBLE PRECISION;
    DECLARE BUY_PRICE NUMERIC(18,4);
    DECLARE BOUGHT_WITH_VAT DOUBLE PRECISION;

    -- The worth of an article in a free sale, rounded as on its line, after
    -- a document has been counted up to an item. NOTE_ID is a credit note,
    -- whose items are taken off all that was sold; null is the sale itself.
    DECLARE FUNCTION WORTH_SO_FAR (SALE_ID INTEGER, ARTICLE_ID INTEGER, NOTE_ID INTEGER, ITEM_ID INTEGER)
    RETURNS NUMERIC(18,2) AS
    BEGIN
        RETURN (SELECT COALESCE(SUM(CAST(UNITS * FN_DISCOUNTED_PRICE(:SALE_ID, PRICE, DISCOUNT) / FACTOR AS NUMERIC(18,4))), 0)
                FROM (SELECT I.DISCOUNT, CAST(COALESCE(MAX(M.FACTOR), 1) AS DOUBLE PRECISION) FACTOR,
                             I.GIVEN_QUANTITY + COALESCE(SUM(C.DELTA_QUANTITY), 0) UNITS,
                             I.UNIT_SALE_PRICE + COALESCE(SUM(C.DELTA_PRICE), 0) PRICE
                      FROM SALE_ITEM I
                      LEFT JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
                      LEFT JOIN SALE_COR_ITEM C ON C.SALE_ITEM_ID = I.ID
                          AND (C.SALE_COR_ID < :NOTE_ID OR (C.SALE_COR_ID = :NOTE_ID AND I.ID <= :ITEM_ID))
                      WHERE I.SALE_ID = :SALE_ID AND I.ARTICLE_ID + 0 = :ARTICLE_ID AND (:NOTE_ID IS NOT NULL OR I.ID <= :ITEM_ID)
                      GROUP BY I.ID, I.DISCOUNT, I.GIVEN_QUANTITY, I.UNIT_SALE_PRICE));
    END
BEGIN
    FOR SELECT ID, NULL, SALE_DATE, NULL, SALE_TYPE_ID, COALESCE(IS_TAXED, 'F'), COALESCE(IS_TICKET_PRINTED, 'F'),
               COALESCE(DISCOUNT, 0), DISCOUNT_METHOD
        FROM SALE
        WHERE SALE_DATE >= :SINCE AND SALE_DATE < IIF(:ONLY_CREDITED, :SINCE, :UNTIL) AND ID + 0 = COALESCE(:ONLY_SALE_ID, ID)
        UNION ALL
        SELECT S.ID, NULL, M.SOLD_AT, M.SOLD_AT, S.SALE_TYPE_ID, COALESCE(S.IS_TAXED, 'F'), COALESCE(S.IS_TICKET_PRINTED, 'F'),
               COALESCE(S.DISCOUNT, 0), S.DISCOUNT_METHOD
        FROM (SELECT DISTINCT SALE_ID, SOLD_AT
              FROM SALE_ITEM
              WHERE SOLD_AT >= :SINCE AND SOLD_AT < IIF(:ONLY_CREDITED, :SINCE, :UNTIL)
                AND SALE_ID + 0 = COALESCE(:ONLY_SALE_ID, SALE_ID)) M
        LEFT JOIN SALE S ON S.ID = M.SALE_ID
        UNION ALL
        SELECT S.ID, C.ID, C.DOCUMENT_DATE, NULL, S.SALE_TYPE_ID, COALESCE(S.IS_TAXED, 'F'), COALESCE(S.IS_TICKET_PRINTED, 'F'),
               COALESCE(S.DISCOUNT, 0), S.DISCOUNT_METHOD
        FROM SALE_COR C
        LEFT JOIN SALE S ON S.ID = C.SALE_ID
        WHERE C.DOCUMENT_DATE >= :SINCE AND C.DOCUMENT_DATE < :UNTIL AND C.SALE_ID + 0 = COALESCE(:ONLY_SALE_ID, C.SALE_ID)
        INTO SALE_ID, SALE_COR_ID, SALE_DATE, MERGED_OF, N_SALE_TYPE_ID, SALE_IS_TAXED, IS_TICKET_PRINTED, SALE_DISCOUNT, METHOD
    DO
    BEGIN
        IS_VETERAN = SALE_DISCOUNT <> 0 AND EXISTS (SELECT 1 FROM VETERAN_SALE WHERE ID = :SALE_ID AND IS_VETERAN_SALE = 'T');
        IS_ROUNDED = SALE_COR_ID IS NOT NULL;
        KEPT = IIF(SALE_DISCOUNT = 0, 1, FN_LESS_DISCOUNT(1, SALE_DISCOUNT, METHOD));
        CLIENT_SUM = 0;
        FUND_SUM = 0;
        QUANTITY = NULL;

        FOR SELECT I.ID, I.DELIVERY_ITEM_ID, I.ARTICLE_ID, I.GIVEN_QUANTITY, I.UNIT_SALE_PRICE, COALESCE(I.DISCOUNT, 0),
                   1 + IIF(:SALE_IS_TAXED = 'T', COALESCE(I.VAT, 0), 0) / 100, COALESCE(M.FACTOR, 1)
            FROM SALE_ITEM I
            LEFT JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
            WHERE I.SALE_ID = :SALE_ID
              AND IIF(:SALE_COR_ID IS NULL, I.SOLD_AT IS NOT DISTINCT FROM :MERGED_OF,
                      EXISTS (SELECT 1 FROM SALE_COR_ITEM WHERE SALE_ITEM_ID = I.ID AND SALE_COR_ID + 0 = :SALE_COR_ID))
            INTO SALE_ITEM_ID, LOT_ID, ARTICLE_ID, UNITS, PRICE, DISCOUNT, WITH_VAT, FACTOR
        DO
        BEGIN
            QUANTITY = UNITS;
            IF (SALE_COR_ID IS NOT NULL) THEN  -- goods come back or get cheaper, starting from what earlier notes have left
            BEGIN
                SELECT SUM(IIF(SALE_COR_ID = :SALE_COR_ID, COALESCE(DELTA_QUANTITY, 0), 0)),
                       SUM(IIF(SALE_COR_ID = :SALE_COR_ID, -COALESCE(DELTA_PRICE, 0), 0)),
                       :UNITS + SUM(IIF(SALE_COR_ID < :SALE_COR_ID, COALESCE(DELTA_QUANTITY, 0), 0)),
                       :PRICE + SUM(IIF(SALE_COR_ID < :SALE_COR_ID, COALESCE(DELTA_PRICE, 0), 0))
                FROM SALE_COR_ITEM
                WHERE SALE_ITEM_ID = :SALE_ITEM_ID
                INTO QUANTITY, LOWERED_BY, UNITS, PRICE;
                UNITS = IIF(QUANTITY < 0, QUANTITY, -UNITS);
                PRICE = IIF(QUANTITY < 0, PRICE, LOWERED_BY);
            END

            EXACT = UNITS / FACTOR * PRICE;
            GROSS = EXACT;
            CLIENT = GROSS;
            FUND = 0;
            VETERAN = 0;
            PACK_PRICE = PRICE;
            IF (N_SALE_TYPE_ID = 2 AND QUANTITY <> 0) THEN
            BEGIN
                SELECT COALESCE(SUM(GIVEN_QUANTITY), 0)
                FROM SALE_ITEM
                WHERE SALE_ID = :SALE_ID AND ARTICLE_ID + 0 = :ARTICLE_ID AND ID + 0 < :SALE_ITEM_ID
                INTO EARLIER_UNITS;
                UNITS = EARLIER_UNITS + ABS(QUANTITY);
                SELECT SIGN(:QUANTITY) * (PATIENT_PRICE * :UNITS / L.UNITS - PATIENT_PRICE * :EARLIER_UNITS / L.UNITS),
                       SIGN(:QUANTITY) * (REIMBURSATION_PRICE * :UNITS / L.UNITS - REIMBURSATION_PRICE * :EARLIER_UNITS / L.UNITS)
                FROM SP_PRESCRIPTION_LINES(:SALE_ID, :ARTICLE_ID) L
                INTO CLIENT, FUND;
                CLIENT = CLIENT * KEPT;
                PACK_PRICE = (CLIENT + FUND) * FACTOR / QUANTITY;
                IS_ROUNDED = SALE_DISCOUNT <> 0;
            END
            ELSE IF (DISCOUNT <> 0 OR SALE_DISCOUNT <> 0) THEN
            BEGIN
                PRICE = FN_DISCOUNTED_PRICE(SALE_ID, PRICE, DISCOUNT);
                PACK_PRICE = PRICE * IIF(IS_VETERAN, 1, KEPT);
                EXACT = UNITS / FACTOR * PRICE;
                CLIENT = EXACT * KEPT;
                IF (IS_VETERAN) THEN  -- rounded for the whole article, whatever its lots and credit notes
                    VETERAN = WORTH_SO_FAR(SALE_ID, ARTICLE_ID, SALE_COR_ID, SALE_ITEM_ID)
                              - WORTH_SO_FAR(SALE_ID, ARTICLE_ID, SALE_COR_ID, SALE_ITEM_ID - 1) - CLIENT;
                IS_ROUNDED = TRUE;
            END
            ELSE IF (ABS(EXACT - GROSS) > 1e-7 OR PRICE <> ROUND(PRICE, 2)) THEN
                IS_ROUNDED = TRUE;

            TOTAL = CLIENT + FUND + VETERAN;
            CLIENT_SUM = CLIENT_SUM + CLIENT;
            FUND_SUM = FUND_SUM + FUND;
            PACKS = QUANTITY / FACTOR;
            IF (WITH_COST) THEN
            BEGIN
                SELECT D.DEL_TYPE_ID, 1 + IIF(D.IS_TAXED = 'T', COALESCE(L.VAT, 0), 0) / 100,
                       L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(:SALE_DATE, L.ID))
                FROM DELIVERY_ITEM L
                LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                WHERE L.ID = :LOT_ID
                INTO DELIVERY_TYPE_ID, BOUGHT_WITH_VAT, BUY_PRICE;
                COST = PACKS * BUY_PRICE;
                COST_NET = COST / IIF(SALE_IS_TAXED = 'T', BOUGHT_WITH_VAT, 1);
            END
            SUSPEND;
        END
        IF (QUANTITY IS NULL OR NOT IS_ROUNDED) THEN
            CONTINUE;

        FUND = FUND_SUM;
        IF (N_SALE_TYPE_ID <> 2) THEN
        BEGIN
            CLIENT = IIF(SALE_COR_ID IS NULL, (SELECT TOTAL FROM SP_SALE_TOTAL(:SALE_ID, :MERGED_OF)),
                         (SELECT TOTAL FROM SP_SALE_COR_TOTAL(:SALE_COR_ID)));
            IF (SALE_COR_ID IS NULL AND MERGED_OF IS NULL) THEN
                CLIENT = CLIENT - (SELECT COALESCE(SUM((SELECT TOTAL FROM SP_SALE_TOTAL(:SALE_ID, M.SOLD_AT))), 0)
                                   FROM (SELECT DISTINCT SOLD_AT FROM SALE_ITEM WHERE SALE_ID = :SALE_ID) M
                                   WHERE M.SOLD_AT IS NOT NULL);
        END
        ELSE IF (SALE_COR_ID IS NULL) THEN
            SELECT TOTAL - REIMBURSED, REIMBURSED FROM SP_PURCHASE_VALUE(:SALE_ID) INTO CLIENT, FUND;
        ELSE IF ((SELECT SUM(GIVEN_QUANTITY) FROM SALE_ITEM WHERE SALE_ID = :SALE_ID) =
                 (SELECT -SUM(DELTA_QUANTITY) FROM SALE_COR_ITEM WHERE SALE_COR_ID = :SALE_COR_ID)) THEN
            SELECT REIMBURSED - TOTAL, -REIMBURSED FROM SP_PURCHASE_VALUE(:SALE_ID) INTO CLIENT, FUND;
        ELSE
            CONTINUE;

        CLIENT = CLIENT - CLIENT_SUM;
        FUND = FUND - FUND_SUM;
        VETERAN = IIF(IS_VETERAN, -CLIENT, 0);
        TOTAL = CLIENT + FUND + VETERAN;
        QUANTITY = 0;
        PACKS = 0;
        GROSS = 0;
        COST = 0;
        COST_NET = 0;
        IF (CLIENT <> 0 OR FUND <> 0) THEN
            SUSPEND;
    END
END^

SET TERM ;^
