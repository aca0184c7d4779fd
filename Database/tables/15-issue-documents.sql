-- Goods that leave the stock without a sale, and corrections of deliveries.

-- Kinds of issue and correction documents
CREATE TABLE N_INV_COR_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,  -- document type, as INV_COR.DOCUMENT_TYPE_ID
    NAME VARCHAR(100)                   -- name, copied into the deletion log
);

-- Reasons of an NZOK stock correction
CREATE TABLE N_INV_COR_REASON (
    ID   INTEGER NOT NULL PRIMARY KEY,  -- key; 0 is not offered
    NAME VARCHAR(200)
);

-- Payment types of protocols
CREATE TABLE N_INV_COR_PAYMENT_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

-- Stock correction document
CREATE TABLE INV_COR (
    ID               INTEGER NOT NULL PRIMARY KEY,
    DOCUMENT_TYPE_ID INTEGER,       -- kind of the document; 2 inventory protocol
    DOCUMENT_DATE    TIMESTAMP,
    CUSTOMER_ID      INTEGER,       -- customer, null when none, -100 special
    USER_ID          INTEGER,
    DELIVERY_ID      INTEGER,       -- corrected delivery, null for other kinds
    DOCUMENT_NO      INTEGER,       -- number, unique per DOCUMENT_TYPE_ID
    REMARK           VARCHAR(2000),
    INVOICE_NO       VARCHAR(50),   -- number of the correction invoice; null when none
    INVOICE_DATE     DATE,          -- its date; null when none
    SHELFS           VARCHAR(2000)  -- shelf IDs of an immediate inventory, comma-separated; null otherwise
);
CREATE SEQUENCE INV_COR_ID;
CREATE INDEX INV_COR_DOCUMENT_TYPE_DOCUMENT_ ON INV_COR (DOCUMENT_TYPE_ID, DOCUMENT_NO);
CREATE INDEX INV_COR_DELIVERY ON INV_COR (DELIVERY_ID);
CREATE INDEX INV_COR_CUSTOMER ON INV_COR (CUSTOMER_ID);
CREATE INDEX INV_COR_DOCUMENT_DATE ON INV_COR (DOCUMENT_DATE);

-- Reason and payment data of an issue document
CREATE TABLE INV_COR_ADD (
    ID                  INTEGER NOT NULL PRIMARY KEY REFERENCES INV_COR ON DELETE CASCADE,  -- key, INV_COR.ID
    REASON_ID           INTEGER,                                  -- N_INV_COR_REASON; null when none
    INV_PAYMENT_DATE    DATE,                                     -- when a protocol is to be paid; null read as the document date
    INV_PAYMENT_TYPE_ID INTEGER                                   -- N_INV_COR_PAYMENT_TYPE; null read as 1
);

-- Internal invoice of a protocol
CREATE TABLE INV_COR_INVOICE (
    ID                 INTEGER NOT NULL PRIMARY KEY REFERENCES INV_COR ON DELETE CASCADE,
    INNER_INVOICE_NO   BIGINT,  -- invoice number issued by the pharmacy, null none
    INNER_INVOICE_DATE DATE     -- invoice date, null when none
);

-- Line of an issue document
CREATE TABLE INV_COR_ITEM (
    ID                INTEGER NOT NULL PRIMARY KEY,
    INV_COR_ID        INTEGER REFERENCES INV_COR,
    DELIVERY_ITEM_ID  INTEGER REFERENCES DELIVERY_ITEM,  -- lot; lines go with a deleted lot
    DELTA_PRICE       NUMERIC(18,4),                     -- price difference, null when none
    QUANTITY          INTEGER,                           -- corrected quantity, taken off the sold quantity
    OLD_QUANTITY_LEFT INTEGER                            -- quantity left at a price correction; null for returns
);
CREATE SEQUENCE INV_COR_ITEM_ID;

-- Payment of a customer on an issue protocol
CREATE TABLE INV_COR_PAYMENT (
    ID           INTEGER NOT NULL PRIMARY KEY,
    INV_COR_ID   INTEGER REFERENCES INV_COR ON DELETE CASCADE,
    PAYMENT_DATE DATE,
    AMOUNT       NUMERIC(18,4)  -- amount above 0
);
CREATE SEQUENCE INV_COR_PAYMENT_ID;

-- Mark of a protocol that was transferred
CREATE TABLE INV_COR_TRANSFER (
    ID         INTEGER,
    INV_COR_ID INTEGER
);

-- Mark of a protocol turned into a direct sale
CREATE TABLE INV_COR_TRANSFORM (
    ID             INTEGER NOT NULL PRIMARY KEY,
    INV_COR_ID     INTEGER,
    SALE_ID        INTEGER,
    SVC_INV_COR_ID INTEGER  -- service protocol (type 9) that put the goods back
);
CREATE SEQUENCE INV_COR_TRANSFORM_ID;

-- Deletion log: one deleted document line
CREATE TABLE DELETED_ITEM (
    ID                 INTEGER NOT NULL PRIMARY KEY,  -- key, by GEN_ID(DELETED_ITEM_ID, 1)
    USER_NAME          VARCHAR(100),
    DELETION_DATE      TIMESTAMP,
    DOCUMENT_NO        INTEGER,
    DOCUMENT_DATE      TIMESTAMP,
    DOCUMENT_TYPE_NAME VARCHAR(100),                  -- credit notes: "кредитно продажба"
    ARTICLE_CYR_NAME   VARCHAR(100),
    QUANTITY           INTEGER,                       -- quantity as stored (negative), smallest unit
    MEASURE_NAME       VARCHAR(100),
    TOTAL_SALE_PRICE   NUMERIC(18,4)
);
CREATE SEQUENCE DELETED_ITEM_ID;
CREATE INDEX DELETED_ITEM_DELETION_DATE ON DELETED_ITEM (DELETION_DATE);
