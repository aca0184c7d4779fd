-- Deliveries and their lots: the stock. Papers and payments of suppliers, price lists.

-- Names of the delivery types
CREATE TABLE N_DELIVERY_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,  -- 1 free sale, 2 NZOK, 3 consignment
    NAME VARCHAR(100)
);

-- Payment types of supplier documents
CREATE TABLE N_DEL_PAYMENT_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

-- Delivery header
CREATE TABLE DELIVERY (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    DEL_TYPE_ID         INTEGER,                      -- 1 direct sale, 2 NZOK, 3 consignment
    DEL_DATE            TIMESTAMP,                    -- delivery date; default order of batches
    DOCUMENT_NO         INTEGER,                      -- number, highest of its type plus one
    INVOICE_NO          VARCHAR(50),                  -- supplier's invoice number; null when none
    SUPPLIER_ID         INTEGER REFERENCES SUPPLIER,  -- supplier; null rows are left out of the distribution
    USER_ID             INTEGER,
    IS_TAXED            CHAR(1),                      -- T from a supplier registered for VAT
    INVOICE_DATE        DATE,                         -- invoice date; null when none
    REMARK              VARCHAR(2000),                -- remark; may be null
    PAYMENT_DATE        DATE,                         -- due date; equal to the day of DEL_DATE means paid at once
    SUPPLIER_DISCOUNT   DOUBLE PRECISION,             -- discount of the whole invoice, per cent
    IS_REBATE           CHAR(1),                      -- 'T' discounts given as rebate
    SPECIAL_FORM_NO     VARCHAR(20),                  -- special form for controlled drugs, null none
    SPECIAL_FORM_DATE   TIMESTAMP,                    -- its date; null when none
    TOTAL_BUY_PRICE     NUMERIC(18,4),
    TOTAL_BUY_PRICE_VAT NUMERIC(18,4),
    REBATE_AMOUNT       NUMERIC(18,4),
    DEL_PAYMENT_TYPE_ID INTEGER,                      -- N_DEL_PAYMENT_TYPE; 1 cash
    UNIQUE (DEL_TYPE_ID, DOCUMENT_NO)
);
CREATE SEQUENCE DELIVERY_ID;
CREATE INDEX DELIVERY_DEL_DATE ON DELIVERY (DEL_DATE);
CREATE INDEX DELIVERY_SUPPLIER_INVOICE_NO ON DELIVERY (SUPPLIER_ID, INVOICE_NO);
CREATE INDEX DELIVERY_INVOICE_NO_SUPPLIER ON DELIVERY (INVOICE_NO, SUPPLIER_ID);

-- Who released a delivery's held lines for sale
CREATE TABLE DELIVERY_AUTHORIZATION (
    ID      INTEGER NOT NULL PRIMARY KEY REFERENCES DELIVERY ON DELETE CASCADE,  -- = DELIVERY.ID; must not block deleting the delivery
    USER_ID INTEGER,
    REMARK  VARCHAR(200)                                          -- remark, null when empty
);

-- Lot record: number and expiry date of an article's lot
CREATE TABLE PARCEL (
    ID          INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID  INTEGER REFERENCES ARTICLE,
    IS_BLOCKED  CHAR(1),      -- 'T' its lots are not stock; 'F' on insert
    PARCEL_NO   VARCHAR(50),  -- lot number; table not said outright
    EXPIRY_DATE DATE          -- expiry date; null or 0 = none
);
CREATE SEQUENCE PARCEL_ID;
CREATE INDEX PARCEL_ARTICLE_PARCEL_NO ON PARCEL (ARTICLE_ID, PARCEL_NO);

-- Delivery line = stock lot
CREATE TABLE DELIVERY_ITEM (
    ID                  INTEGER NOT NULL PRIMARY KEY,  -- key; internal lot barcodes carry it
    DELIVERY_ID         INTEGER REFERENCES DELIVERY,   -- delivery; null for a lot of no delivery
    PARCEL_ID           INTEGER REFERENCES PARCEL,
    ARTICLEID           INTEGER,                       -- article, kept beside PARCEL.ARTICLE_ID; written without underscore
    QUANTITY_LEFT       INTEGER,                       -- still in stock, in smallest units
    IS_NOT_FOR_SALE     CHAR(1),                       -- 'T' = not for sale; null counts as 'F'
    SALE_PRICE          NUMERIC(18,4),
    BUY_PRICE           NUMERIC(18,4),                 -- buy price per pack with VAT
    SUPPLIER_UNIT_PRICE NUMERIC(18,4),
    VAT                 DOUBLE PRECISION,              -- VAT per cent, 0 when not taxed
    SHELF_ID            INTEGER,                       -- shelf; rows without shelf are not sold
    QUANTITY            INTEGER,                       -- delivered and left quantity, smallest units
    MEASURE_ID          INTEGER,                       -- measure of the line (MEASURE.ID)
    SUPPLIER_DISCOUNT   DOUBLE PRECISION,              -- line discount per cent
    OVERRATE            DOUBLE PRECISION,              -- pharmacy overrate per cent
    CERTIFICATE_NO      VARCHAR(50),                   -- quality certificate; null when none
    CERTIFICATE_DATE    DATE,                          -- its date; null when none
    STICKER             VARCHAR(20),                   -- two-character code of the wholesaler whose NZOK sticker the packs bear
    REBATE              DOUBLE PRECISION               -- rebate per cent
);
CREATE SEQUENCE DELIVERY_ITEM_ID;
CREATE INDEX DELIVERY_ITEM_ARTICLEID ON DELIVERY_ITEM (ARTICLEID);
CREATE INDEX DELIVERY_ITEM_MEASURE ON DELIVERY_ITEM (MEASURE_ID);
CREATE INDEX DELIVERY_ITEM_SHELF ON DELIVERY_ITEM (SHELF_ID);

-- Mark that a lot was checked
CREATE TABLE DELIVERY_ITEM_CHECK (
    ID INTEGER NOT NULL PRIMARY KEY REFERENCES DELIVERY_ITEM ON DELETE CASCADE  -- = DELIVERY_ITEM.ID
);

-- Payment of a supplier's document
CREATE TABLE DELIVERY_PAYMENT (
    ID               INTEGER NOT NULL PRIMARY KEY,
    DOCUMENT_ID      INTEGER,
    DOCUMENT_TYPE_ID INTEGER,        -- its kind, as SP_DELIVERY_DOCS_PAYMENT reports it
    PAYMENT_DATE     DATE,
    AMOUNT           NUMERIC(18,4),  -- amount, negative for credits
    PAYMENT_TYPE_ID  INTEGER
);
CREATE SEQUENCE DELIVERY_PAYMENT_ID;
CREATE INDEX DELIVERY_PAYMENT_DOCUMENT_TYPE_ ON DELIVERY_PAYMENT (DOCUMENT_TYPE_ID, DOCUMENT_ID);

-- Protocol of changed sale prices
CREATE TABLE SALE_PRICE_COR (
    ID            INTEGER NOT NULL PRIMARY KEY,
    USER_ID       INTEGER,
    DOCUMENT_NO   INTEGER,
    DOCUMENT_DATE TIMESTAMP,
    REMARK        VARCHAR(2000),
    UNIQUE (DOCUMENT_NO)
);
CREATE SEQUENCE SALE_PRICE_COR_ID;

-- Lines of sale-price change protocols
CREATE TABLE SALE_PRICE_COR_ITEM (
    ID                INTEGER NOT NULL PRIMARY KEY,
    SALE_PRICE_COR_ID INTEGER REFERENCES SALE_PRICE_COR ON DELETE CASCADE,
    DELIVERY_ITEM_ID  INTEGER,
    QUANTITY_LEFT     INTEGER,  -- stock at that time, smallest units
    OLD_SALE_PRICE    NUMERIC(18,4),
    NEW_SALE_PRICE    NUMERIC(18,4)
);
CREATE SEQUENCE SALE_PRICE_COR_ITEM_ID;
CREATE INDEX SALE_PRICE_COR_ITEM_DELIVERY_IT ON SALE_PRICE_COR_ITEM (DELIVERY_ITEM_ID);

-- Value credit note of a supplier
CREATE TABLE SUPPLIER_INV_COR (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    DOCUMENT_NO         INTEGER,
    DOCUMENT_DATE       DATE,
    SUPPLIER_ID         INTEGER,
    INVOICE_NO          VARCHAR(20),
    INVOICE_DATE        DATE,
    NOTE                VARCHAR(200),
    AMOUNT              NUMERIC(18,4),  -- amount, may be negative
    DEL_PAYMENT_TYPE_ID INTEGER,        -- payment type, 1 by default
    DEL_TYPE_ID         INTEGER,        -- 1 free sale, 2 NZOK
    USER_ID             INTEGER,
    UNIQUE (DEL_TYPE_ID, DOCUMENT_NO)
);
CREATE SEQUENCE SUPPLIER_INV_COR_ID;

-- Compensation paid by a producer for a period
CREATE TABLE PRODUCER_COMPENSATION (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    DOCUMENT_NO         INTEGER,
    DOCUMENT_DATE       DATE,
    START_DATE          DATE,
    END_DATE            DATE,
    PRODUCER_ID         INTEGER,
    INVOICE_NO          VARCHAR(20),
    INVOICE_DATE        DATE,
    NOTE                VARCHAR(200),
    AMOUNT              NUMERIC(18,4),
    DEL_PAYMENT_TYPE_ID INTEGER,
    DEL_TYPE_ID         INTEGER,  -- 1
    USER_ID             INTEGER,
    UNIQUE (DEL_TYPE_ID, DOCUMENT_NO)
);
CREATE SEQUENCE PRODUCER_COMPENSATION_ID;

-- Link of an article to a supplier
CREATE TABLE ARTICLE_SUPPLIER (
    ID                       INTEGER NOT NULL PRIMARY KEY,
    SUPPLIER_ID              INTEGER,
    NAME                     VARCHAR(255),
    PRICE                    NUMERIC(18,4),
    DISCOUNT                 DOUBLE PRECISION,  -- free-sale discount per cent
    PRICE_WITH_DISCOUNT      DOUBLE PRECISION,
    SUPPLIER_CODE            VARCHAR(50),
    NZOK_PRICE               NUMERIC(18,4),
    NZOK_DISCOUNT            DOUBLE PRECISION,  -- NZOK discount per cent
    NZOK_PRICE_WITH_DISCOUNT DOUBLE PRECISION,
    NZOK_CODE                VARCHAR(10),
    PRODUCER_NAME            VARCHAR(300)
);
CREATE SEQUENCE ARTICLE_SUPPLIER_ID;
CREATE INDEX ARTICLE_SUPPLIER_SUPPLIER ON ARTICLE_SUPPLIER (SUPPLIER_ID);

-- Price-list file layout of a supplier
CREATE TABLE SUPPLIER_PRICELIST_FORMATS (
    ID                       INTEGER NOT NULL PRIMARY KEY,  -- = SUPPLIER.ID
    NAME                     VARCHAR(300),
    CODE                     VARCHAR(300),
    PRODUCER                 VARCHAR(300),
    PRICE                    VARCHAR(300),
    DISCOUNT                 VARCHAR(300),
    PRICE_WITH_DISCOUNT      VARCHAR(300),
    NZOK_CODE                VARCHAR(300),                  -- header, empty = unused
    NZOK_PRICE               VARCHAR(300),                  -- header, empty = unused
    NZOK_DISCOUNT            VARCHAR(300),                  -- header, empty = unused
    NZOK_PRICE_WITH_DISCOUNT VARCHAR(300),                  -- header, empty = unused
    USE_NZOK_PRICE_LINE      CHAR(1),                       -- 'T' NZOK prices stand on a second row
    NZOK_PRICE_LINE          VARCHAR(300),
    NZOK_PRICE_LINE_VALUE    VARCHAR(100),
    CSV_DELIMITER            VARCHAR(5),                    -- "t" = tab; null = ";"
    REMOVE_QUOTING_SYMBOLS   CHAR(1),                       -- 'T'/'F', null = 'T'
    LAST_PRICELIST_UPDATE    TIMESTAMP                      -- last successful import, null none
);

-- Automatically generated delivery
CREATE TABLE Z_AUTOGEN_DELIVERY (
    ID           INTEGER NOT NULL PRIMARY KEY,
    DELIVERY_ID  INTEGER,
    AUTOGEN_DATE DATE,
    DEL_TYPE_ID  INTEGER,
    GEN_TYPE_ID  INTEGER  -- kind of generation, 1
);
CREATE SEQUENCE Z_AUTOGEN_DELIVERY_ID;
CREATE INDEX Z_AUTOGEN_DELIVERY_AUTOGEN_DATE ON Z_AUTOGEN_DELIVERY (AUTOGEN_DATE);

-- Generated lot
CREATE TABLE Z_AUTOGEN_DELIVERY_ITEM (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    Z_AUTOGEN_DELIVERY_ID INTEGER REFERENCES Z_AUTOGEN_DELIVERY ON DELETE CASCADE,
    USER_ID               INTEGER,
    GENERATION_DATE       TIMESTAMP,
    DELIVERY_ITEM_ID      INTEGER,
    QUANTITY              INTEGER,  -- quantity, smallest units
    BUY_PRICE             NUMERIC(18,4),
    SALE_PRICE            NUMERIC(18,4)
);
CREATE SEQUENCE Z_AUTOGEN_DELIVERY_ITEM_ID;
