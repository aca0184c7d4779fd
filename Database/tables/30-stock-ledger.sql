-- The stock ledger: every movement of goods in one view, and the totals per article.

-- A row for each line that moves a lot; its QUANTITY, in the smallest unit, is above 0 for what comes in.
--
--   SOURCE  LINE_ID        DOC_ID    DOC_TYPE_ID
--   1       DELIVERY_ITEM  DELIVERY  DEL_TYPE_ID
--   2       SALE_ITEM      SALE      SALE_TYPE_ID
--   3       INV_COR_ITEM   INV_COR   DOCUMENT_TYPE_ID
--   4       SALE_COR_ITEM  SALE_COR  0
--
-- DEL_TYPE_ID is the store: that of the lot, whatever the document. No flag cancels a movement; a storno is one of its own.
-- The stock at a moment is QUANTITY_LEFT less the movements since. Compare MOVED_AT without CAST, and reach the view by
-- WHERE, a subquery or LEFT JOIN: an inner join from a table reads all of it.
CREATE VIEW STOCK_MOVE (SOURCE, LINE_ID, DOC_ID, DOC_TYPE_ID, MOVED_AT, LOT_ID, ARTICLE_ID, DEL_TYPE_ID, QUANTITY) AS
SELECT 1, L.ID, D.ID, D.DEL_TYPE_ID, D.DEL_DATE, L.ID, L.ARTICLEID, D.DEL_TYPE_ID, L.QUANTITY
FROM DELIVERY_ITEM L
JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
UNION ALL
SELECT 2, I.ID, H.ID, H.SALE_TYPE_ID, H.SALE_DATE, L.ID, L.ARTICLEID, D.DEL_TYPE_ID, -I.GIVEN_QUANTITY
FROM SALE_ITEM I
JOIN SALE H ON H.ID = I.SALE_ID
JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
WHERE I.SOLD_AT + 0 IS NULL  -- nearly all: an index would only cost time
UNION ALL
SELECT 2, I.ID, H.ID, H.SALE_TYPE_ID, I.SOLD_AT, L.ID, L.ARTICLEID, D.DEL_TYPE_ID, -I.GIVEN_QUANTITY
FROM SALE_ITEM I
LEFT JOIN SALE H ON H.ID = I.SALE_ID  -- so these few are read by their index, whatever is asked for
LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
WHERE I.SOLD_AT > '1900-01-01'
UNION ALL
SELECT 3, I.ID, H.ID, H.DOCUMENT_TYPE_ID, H.DOCUMENT_DATE, L.ID, L.ARTICLEID, D.DEL_TYPE_ID, I.QUANTITY
FROM INV_COR_ITEM I
JOIN INV_COR H ON H.ID = I.INV_COR_ID
JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
WHERE I.COUNTED_AT IS NULL
UNION ALL
SELECT 3, I.ID, H.ID, H.DOCUMENT_TYPE_ID, I.COUNTED_AT, L.ID, L.ARTICLEID, D.DEL_TYPE_ID, I.QUANTITY
FROM INV_COR_ITEM I
JOIN INV_COR H ON H.ID = I.INV_COR_ID
JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
WHERE I.COUNTED_AT IS NOT NULL
UNION ALL
SELECT 4, I.ID, H.ID, 0, H.DOCUMENT_DATE, L.ID, L.ARTICLEID, D.DEL_TYPE_ID, -COALESCE(I.DELTA_QUANTITY, 0)
FROM SALE_COR_ITEM I
JOIN SALE_COR H ON H.ID = I.SALE_COR_ID
JOIN SALE_ITEM S ON S.ID = I.SALE_ITEM_ID
JOIN DELIVERY_ITEM L ON L.ID = S.DELIVERY_ITEM_ID
LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID;

-- The numbers that operations with controlled drugs have got in the register (SP_GET_SPEC_REG_OPER_NO). They stay, whatever
-- becomes of the document.
CREATE TABLE DRUG_OPERATION (
    YEAR_NO      INTEGER NOT NULL,
    OPERATION_NO INTEGER NOT NULL,
    SOURCE       INTEGER NOT NULL,  -- as in STOCK_MOVE, like the next
    DOC_ID       INTEGER NOT NULL,
    ARTICLE_ID   INTEGER NOT NULL,
    DRUG_TYPE_ID INTEGER,           -- of the article then: it may have left the list of controlled drugs since
    PRIMARY KEY (YEAR_NO, OPERATION_NO)
);
CREATE INDEX DRUG_OPERATION_DOC ON DRUG_OPERATION (DOC_ID, ARTICLE_ID);

-- The movements, each with the HEADING under which a turnover counts it:
--
--   1 bought              4, 5  corrections in, out    8 written off       11 came from another store of the pharmacy
--   2 sold, 3 credited    6, 7  inventories in, out    9 samples           12 issued with a protocol
--                                                     10 to the consignor  13, 14  its corrections in, out
CREATE VIEW TURNOVER_MOVE AS
SELECT M.*, CASE WHEN SOURCE = 1 THEN IIF(EXISTS (SELECT 1 FROM STORE_TRANSFER WHERE DEST_DOC_ID = DOC_ID), 11, 1)
                 WHEN SOURCE = 2 THEN 2
                 WHEN SOURCE = 4 THEN 3
                 WHEN DOC_TYPE_ID IN (2, 12, 13, 14, 17, 18) THEN IIF(QUANTITY > 0, 6, 7)
                 WHEN DOC_TYPE_ID IN (3, 7) THEN 8
                 WHEN DOC_TYPE_ID IN (4, 8) THEN 9
                 WHEN DOC_TYPE_ID = 5 THEN 10
                 WHEN DOC_TYPE_ID IN (10, 11) THEN 12
                 WHEN DOC_TYPE_ID IN (1, 6) THEN IIF(QUANTITY > 0, 4, 5)
                 WHEN DOC_TYPE_ID = 9 THEN IIF(QUANTITY > 0, 13, 14) END HEADING
FROM STOCK_MOVE M;

-- What may be sold of each article: its lots that are neither held back nor blocked. Lookups read this; whoever takes goods
-- reads the lots. Triggers keep it, so that a sale never writes ARTICLE.
CREATE TABLE ARTICLE_STOCK (
    ID        INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,
    FREE_LEFT INTEGER DEFAULT 0 NOT NULL,  -- for free sale and on consignment
    NZOK_LEFT INTEGER DEFAULT 0 NOT NULL   -- for the fund
);
