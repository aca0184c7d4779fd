-- Goods that leave the stock without a sale, and corrections of deliveries.

CREATE TABLE N_INV_COR_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

CREATE TABLE N_INV_COR_REASON (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(200)
);

CREATE TABLE N_INV_COR_PAYMENT_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

-- All documents that move stock and are neither deliveries nor sales. DOCUMENT_TYPE_ID tells the kind, the second number
-- of a pair that it is of the fund's goods: 1, 6 correction of a delivery; 3, 7 write-off; 4, 8 sample; 10, 11 protocol;
-- 17, 18 shortage; 12, 13 quick inventory (14 of all stores); 2 inventory; 5 return to a consignor; 9 turned into a sale.
CREATE TABLE INV_COR (
    ID               INTEGER NOT NULL PRIMARY KEY,
    DOCUMENT_TYPE_ID INTEGER NOT NULL,
    DOCUMENT_DATE    TIMESTAMP NOT NULL,
    CUSTOMER_ID      INTEGER,
    USER_ID          INTEGER,
    DELIVERY_ID      INTEGER,       -- the delivery that is corrected, or whose goods go back to the consignor
    DOCUMENT_NO      INTEGER,       -- counts within DOCUMENT_TYPE_ID
    REMARK           VARCHAR(2000),
    INVOICE_NO       VARCHAR(50),
    INVOICE_DATE     DATE,
    SHELFS           VARCHAR(2000), -- of a quick inventory, parted by commas
    DEL_PAYMENT_TYPE_ID INTEGER    -- how the supplier settles it; null = as its delivery
);
CREATE SEQUENCE INV_COR_ID;
CREATE UNIQUE DESCENDING INDEX INV_COR_TYPE_DOCUMENT_NO ON INV_COR (DOCUMENT_TYPE_ID, DOCUMENT_NO);
CREATE INDEX INV_COR_DELIVERY ON INV_COR (DELIVERY_ID);
CREATE INDEX INV_COR_CUSTOMER ON INV_COR (CUSTOMER_ID);
CREATE INDEX INV_COR_DOCUMENT_DATE ON INV_COR (DOCUMENT_DATE);

CREATE TABLE INV_COR_ADD (
    ID                  INTEGER NOT NULL PRIMARY KEY REFERENCES INV_COR ON DELETE CASCADE,
    REASON_ID           INTEGER,
    INV_PAYMENT_DATE    DATE,  -- null = the day of the document
    INV_PAYMENT_TYPE_ID INTEGER
);

-- The pharmacy's own invoice for goods given out with a protocol.
CREATE TABLE INV_COR_INVOICE (
    ID                 INTEGER NOT NULL PRIMARY KEY REFERENCES INV_COR ON DELETE CASCADE,
    INNER_INVOICE_NO   BIGINT,
    INNER_INVOICE_DATE DATE,
    TOTAL              NUMERIC(18,2), -- with the next: as issued; null without an invoice number
    TAX_BASE           NUMERIC(18,2)
);
CREATE INDEX INV_COR_INVOICE_INNER_NO ON INV_COR_INVOICE (INNER_INVOICE_NO);

CREATE TABLE INV_COR_ITEM (
    ID                INTEGER NOT NULL PRIMARY KEY,
    INV_COR_ID        INTEGER NOT NULL REFERENCES INV_COR,
    DELIVERY_ITEM_ID  INTEGER NOT NULL REFERENCES DELIVERY_ITEM,
    DELTA_PRICE       NUMERIC(18,4),               -- change of the buy price, for a pack
    QUANTITY          INTEGER DEFAULT 0 NOT NULL,  -- change of the lot; below 0 when goods leave
    OLD_QUANTITY_LEFT INTEGER,                     -- of the lot, before this line
    COUNTED_AT        TIMESTAMP,                   -- for a quick inventory, which may last for days; null: with the document
    INVOICED_PRICE    NUMERIC(18,4),               -- for a pack, on the pharmacy's own invoice; null: not invoiced
    INVOICED_VAT      DOUBLE PRECISION,
    INVOICED_NAME     VARCHAR(200)                 -- the article's name there
);
CREATE SEQUENCE INV_COR_ITEM_ID;
CREATE INDEX INV_COR_ITEM_COUNTED_AT ON INV_COR_ITEM (COUNTED_AT);

-- The program inserts rows without naming columns.
CREATE TABLE INV_COR_PAYMENT (
    ID           INTEGER NOT NULL PRIMARY KEY,
    INV_COR_ID   INTEGER NOT NULL REFERENCES INV_COR ON DELETE CASCADE,
    PAYMENT_DATE DATE,
    AMOUNT       NUMERIC(18,4) NOT NULL
);
CREATE SEQUENCE INV_COR_PAYMENT_ID;

CREATE TABLE INV_COR_TRANSFER (
    ID         INTEGER NOT NULL PRIMARY KEY,
    INV_COR_ID INTEGER
);
CREATE SEQUENCE INV_COR_TRANSFER_ID;

-- Protocols that became a sale. Where that was given up, the
-- row has only the SALE_ID that the sale would have got.
CREATE TABLE INV_COR_TRANSFORM (
    ID             INTEGER NOT NULL PRIMARY KEY,
    INV_COR_ID     INTEGER,
    SALE_ID        INTEGER,
    SVC_INV_COR_ID INTEGER, -- the document that put the goods back first
    CONNECTION_ID  BIGINT   -- the workstation that has the sale still open
);
CREATE SEQUENCE INV_COR_TRANSFORM_ID;
CREATE INDEX INV_COR_TRANSFORM_INV_COR ON INV_COR_TRANSFORM (INV_COR_ID);
CREATE INDEX INV_COR_TRANSFORM_CONNECTION ON INV_COR_TRANSFORM (CONNECTION_ID);

-- The lots of a protocol whose sale is still open: other tills can't take these goods.
CREATE TABLE INV_COR_TRANSFORM_LOT (
    TRANSFORM_ID     INTEGER NOT NULL REFERENCES INV_COR_TRANSFORM ON DELETE CASCADE,
    DELIVERY_ITEM_ID INTEGER NOT NULL,
    PRIMARY KEY (TRANSFORM_ID, DELIVERY_ITEM_ID)
);
CREATE INDEX INV_COR_TRANSFORM_LOT_HELD ON INV_COR_TRANSFORM_LOT (DELIVERY_ITEM_ID);

-- Lines that somebody deleted from a document. They are kept in words, since their rows are gone.
CREATE TABLE DELETED_ITEM (
    ID                 INTEGER NOT NULL PRIMARY KEY,
    USER_NAME          VARCHAR(100),
    DELETION_DATE      TIMESTAMP,
    DOCUMENT_NO        INTEGER,
    DOCUMENT_DATE      TIMESTAMP,
    DOCUMENT_TYPE_NAME VARCHAR(100),
    ARTICLE_CYR_NAME   VARCHAR(200),
    QUANTITY           INTEGER,
    MEASURE_NAME       VARCHAR(100),
    TOTAL_SALE_PRICE   NUMERIC(18,4)
);
CREATE SEQUENCE DELETED_ITEM_ID;
CREATE INDEX DELETED_ITEM_DELETION_DATE ON DELETED_ITEM (DELETION_DATE);

-- The numbers of invoices and credit notes of all kinds, which share one sequence.
CREATE VIEW ISSUED_INVOICE (INVOICE_NO) AS
    SELECT INVOICE_NO FROM SALE
    UNION ALL SELECT INVOICE_NO FROM SALE_COR
    UNION ALL SELECT INNER_INVOICE_NO FROM INV_COR_INVOICE
    UNION ALL SELECT INVOICE_NO FROM ACC_DOCUMENT
    UNION ALL SELECT INVOICE_NO FROM RZOK_INVOICE WHERE IS_INVOICE = 'T'
    UNION ALL SELECT C.INVOICE_NO FROM RZOK_COR_INVOICE C JOIN RZOK_INVOICE I ON I.ID = C.RZOK_INVOICE_ID WHERE I.IS_INVOICE = 'T';
