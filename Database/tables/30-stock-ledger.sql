-- The stock ledger: every movement of goods in one view, and the totals per article.

-- All movements of goods, a row for each line of a document that changes a lot. QUANTITY is in the smallest unit, and above 0 for
-- goods that come in.
--
--   SOURCE  LINE_ID        DOC_ID    DOC_TYPE_ID
--   1       DELIVERY_ITEM  DELIVERY  DEL_TYPE_ID
--   2       SALE_ITEM      SALE      SALE_TYPE_ID
--   3       INV_COR_ITEM   INV_COR   DOCUMENT_TYPE_ID
--   4       SALE_COR_ITEM  SALE_COR  0
--
-- DEL_TYPE_ID is the store of the lot, whatever the document says. All rows count, whatever flags their documents have: a storno
-- is a movement of its own. The stock at a past moment is the QUANTITY_LEFT of the lots less the movements since.
--
-- To be fast, compare MOVED_AT without CAST, and reach the view by WHERE, a subquery or LEFT JOIN: an inner join from a table reads
-- all movements.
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
-- "+ 0" keeps the index out: nearly all lines are like this.
WHERE I.SOLD_AT + 0 IS NULL
UNION ALL
SELECT 2, I.ID, H.ID, H.SALE_TYPE_ID, I.SOLD_AT, L.ID, L.ARTICLEID, D.DEL_TYPE_ID, -I.GIVEN_QUANTITY
FROM SALE_ITEM I
LEFT JOIN SALE H ON H.ID = I.SALE_ID  -- LEFT JOIN makes the few merged lines be read by the index of SOLD_AT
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

-- The numbers of operations in the register of controlled drugs (SP_GET_SPEC_REG_OPER_NO). They stay when the
-- document changes or goes.
CREATE TABLE DRUG_OPERATION (
    YEAR_NO      INTEGER NOT NULL,
    OPERATION_NO INTEGER NOT NULL,
    SOURCE       INTEGER NOT NULL,  -- with the next: as in STOCK_MOVE
    DOC_ID       INTEGER NOT NULL,
    ARTICLE_ID   INTEGER NOT NULL,
    DRUG_TYPE_ID INTEGER,           -- the article's type then; it may have left the list of controlled drugs since
    PRIMARY KEY (YEAR_NO, OPERATION_NO)
);
CREATE INDEX DRUG_OPERATION_DOC ON DRUG_OPERATION (DOC_ID, ARTICLE_ID);

-- The movements with their HEADING in turnover reports:
--
--   1 bought              4, 5  corrections in, out    8 written off             11 came from another store of the pharmacy
--   2 sold                6, 7  inventories in, out    9 given as samples        12 issued with a protocol
--   3 credited                                        10 back to the consignor   13, 14  changes of that, in and out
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

-- What may be sold of each article: the sum of its lots that are neither held
-- back nor blocked. Triggers keep it in a table of its own, so that a sale
-- needn't write ARTICLE. Lists read it; code that takes goods reads the lots.
CREATE TABLE ARTICLE_STOCK (
    ID        INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,
    FREE_LEFT INTEGER DEFAULT 0 NOT NULL,  -- for free sale and on consignment
    NZOK_LEFT INTEGER DEFAULT 0 NOT NULL   -- for the fund
);
