-- Suppliers' ordering services: settings, catalogues, promotions, orders sent.

-- Ordering-service settings, one row per supplier
CREATE TABLE WS_ORDER_SETTINGS (
    ID                   INTEGER NOT NULL PRIMARY KEY,  -- key; 0 keeps its values at a reset
    SUPPLIER_ID          INTEGER,
    LAST_NOM_UPDATE_DATE TIMESTAMP,                     -- last refresh of the supplier's catalogue, null when never
    SERVER_URL1          VARCHAR(255),
    SERVER_URL2          VARCHAR(255),                  -- second address, used by no operation
    USER_NAME            VARCHAR(255),                  -- user; null when not set
    PWD                  VARCHAR(255),                  -- service password, stored as typed
    CUSTOMER_CODE        VARCHAR(50),                   -- customer code; null when not set
    STORE_CODE           VARCHAR(10),                   -- store; 1 after a reset
    IS_ACTIVE_FOR_ORDERS CHAR(1),                       -- T or F; F after a reset
    UNIQUE (SUPPLIER_ID)
);
CREATE SEQUENCE WS_ORDER_SETTINGS_ID;

-- Chain pharmacy with ordering credentials
CREATE TABLE WS_ORDER_CHAIN_OBJECT (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(200)  -- site name, unique by exact text in the program
);
CREATE SEQUENCE WS_ORDER_CHAIN_OBJECT_ID;

-- A site's credentials at one supplier: supplier, user name, password, customer code, store code
CREATE TABLE WS_ORDER_CO_SETTINGS (
    ID                       INTEGER NOT NULL PRIMARY KEY,
    WS_ORDER_CHAIN_OBJECT_ID INTEGER REFERENCES WS_ORDER_CHAIN_OBJECT ON DELETE CASCADE,
    SUPPLIER_ID              INTEGER,
    USER_NAME                VARCHAR(255),
    PWD                      VARCHAR(255),  -- service password, plain text
    CUSTOMER_CODE            VARCHAR(20),
    STORE_CODE               VARCHAR(10)
);
CREATE SEQUENCE WS_ORDER_CO_SETTINGS_ID;
CREATE INDEX WS_ORDER_CO_SETTINGS_SUPPLIER ON WS_ORDER_CO_SETTINGS (SUPPLIER_ID);

-- Orders sent over an ordering service
CREATE TABLE WS_ORDER (
    ID                INTEGER NOT NULL PRIMARY KEY,  -- key; also the reference number sent to the supplier
    DOCUMENT_DATE     TIMESTAMP,
    SUPPLIER_ID       INTEGER,
    DELIVERY_TYPE_ID  INTEGER,                       -- 1 free sale, 2 NZOK
    GEN_TYPE          INTEGER,                       -- 0 manual, 1 reserves, 2 sales, 3 sales and stock, 4 denials
    SUPPLIER_ORDER_ID VARCHAR(20),                   -- the supplier's order number, null until answered
    SUPPLIER_DOC_NO   VARCHAR(20),                   -- the supplier's invoice number, null until delivered
    SUPPLIER_DOC_DATE DATE,
    DISCOUNT_AMOUNT   NUMERIC(18,4),
    NET_AMOUNT_NO_VAT NUMERIC(18,4),
    VAT_AMOUNT        NUMERIC(18,4),
    NET_AMOUNT        NUMERIC(18,4),
    DOCUMENT_DATA     BLOB SUB_TYPE BINARY           -- the delivery document as packed import text, null until fetched
);
CREATE SEQUENCE WS_ORDER_ID;
CREATE INDEX WS_ORDER_DELIVERY_TYPE ON WS_ORDER (DELIVERY_TYPE_ID);
CREATE INDEX WS_ORDER_SUPPLIER_SUPPLIER_ORDE ON WS_ORDER (SUPPLIER_ID, SUPPLIER_ORDER_ID);
CREATE INDEX WS_ORDER_SUPPLIER_DOCUMENT_DATE ON WS_ORDER (SUPPLIER_ID, DOCUMENT_DATE);

-- Lines of an ordering-service order
CREATE TABLE WS_ORDER_ITEM (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    WS_ORDER_ID         INTEGER REFERENCES WS_ORDER ON DELETE CASCADE,
    ARTICLE_ID          INTEGER,      -- pharmacy article, null when none
    SUPPLIER_ARTICLE_ID VARCHAR(30),  -- the supplier's article code, null when none
    QUANTITY            INTEGER,
    SUPPLIER_PRICE      NUMERIC(18,4)
);
CREATE SEQUENCE WS_ORDER_ITEM_ID;

-- Catalogue/price list of a supplier with an ordering service
CREATE TABLE SUPPLIER_ARTICLE (
    ID                            INTEGER NOT NULL PRIMARY KEY,  -- key, from a generator
    SUPPLIER_ID                   INTEGER,
    SUPPLIER_ARTICLE_ID           VARCHAR(50),                   -- the supplier's article code; may repeat for other suppliers
    NAME                          VARCHAR(255),                  -- article name, Cyrillic name
    IS_DRUG                       CHAR(1),                       -- 'T' = opiate for the supplier
    PROMO_DESCRIPTION_FREE        VARCHAR(4000),                 -- promotion text for free sale, may hold <br>
    PROMO_DESCRIPTION_NZOK        VARCHAR(4000),                 -- promotion text for NZOK; null = no promotion; used in GROUP BY, so no BLOB
    SALE_PRICE                    NUMERIC(18,4),
    DISCOUNT_PERCENT              DOUBLE PRECISION,              -- free-sale discount per cent
    SALE_PRICE_WITH_DISCOUNT      DOUBLE PRECISION,
    NZOK_SALE_PRICE               NUMERIC(18,4),
    NZOK_DISCOUNT_PERCENT         DOUBLE PRECISION,              -- NZOK discount per cent
    NZOK_SALE_PRICE_WITH_DISCOUNT DOUBLE PRECISION,
    NZOK_CODE                     VARCHAR(10),                   -- health-fund code
    SUPPLIER_PRODUCER_NAME        VARCHAR(255),
    CYR_NAME                      VARCHAR(200),                  -- article name, Cyrillic name
    SUPPLIER_PRODUCER_ID          VARCHAR(30),                   -- supplier's producer code, 0 when not a number
    MEASURE_NAME                  VARCHAR(100),
    NZOK_RETAILER_MAX_PRICE       NUMERIC(18,4),
    IN_STOCK                      CHAR(1),                       -- 'T' = in stock at the supplier
    IS_REJECTION_DELIVERED        CHAR(1),                       -- 'T' = delivered after an earlier refusal
    IS_IN_TARGET_ACTION           CHAR(1),                       -- 'T' = in a target action; null counts as 'F'
    EXPIRY_DATE                   DATE,                          -- expiry date, null when none
    PROMO_QUANTITY                INTEGER,
    PROMO_RABAT_QUANTITY          INTEGER,
    PROMO_RABAT_ARTICLE_ID        VARCHAR(30),
    PROMO_DISCOUNT_PERCENT        DOUBLE PRECISION,              -- promotion discount per cent
    PROMO_RABAT_NAME              VARCHAR(200),
    BARCODE1                      VARCHAR(20),                   -- always null here
    BARCODE2                      VARCHAR(20)                    -- always null here
);
CREATE SEQUENCE SUPPLIER_ARTICLE_ID;
CREATE INDEX SUPPLIER_ARTICLE_SUPPLIER_SUPPL ON SUPPLIER_ARTICLE (SUPPLIER_ID, SUPPLIER_ARTICLE_ID);
CREATE INDEX SUPPLIER_ARTICLE_SUPPLIER_ARTIC ON SUPPLIER_ARTICLE (SUPPLIER_ARTICLE_ID);

-- The distributor's article descriptions from its ordering service
CREATE TABLE QUARNEL_ARTICLE (
    ID                      INTEGER NOT NULL PRIMARY KEY,  -- from QUARNEL_ARTICLE_ID, which restarts at each refresh
    ARTICLE_ID              VARCHAR(30),                   -- distributor's article code without check digit, 0 when not a number
    CYR_NAME                VARCHAR(200),
    LAT_NAME                VARCHAR(200),
    PRODUCER_NAME           VARCHAR(200),
    MEASURE_NAME            VARCHAR(100),
    PRODUCER_CODE           VARCHAR(30),
    SALE_PRICE              NUMERIC(18,4),                 -- sale price, null when 0
    BASE_PRICE              NUMERIC(18,4),                 -- base price, null when 0
    MAX_PRICE               NUMERIC(18,4),                 -- highest price, null when 0
    NHIF_SALE_PRICE         NUMERIC(18,4),                 -- fund sale price, null when 0
    NHIF_BASE_PRICE         NUMERIC(18,4),                 -- fund base price, null when 0
    NHIF_MAX_PRICE          NUMERIC(18,4),                 -- fund highest price, null when 0
    NHIF_CODE               VARCHAR(10),                   -- health-fund code, null when empty
    IS_MEDICAL_PRESCRIPTION CHAR(1),                       -- 'T'/'F' on prescription only
    IS_WEB_SALE_PROHIBITION CHAR(1),                       -- 'T'/'F' no web sale
    IS_DRUGSTORE_ALLOWED    CHAR(1),                       -- 'T'/'F' drugstores may sell it
    IS_DRUG                 CHAR(1),                       -- 'T'/'F' opiate
    IS_FOR_REFRIGERATOR     CHAR(1),                       -- 'T'/'F' keep cool
    ADVERTISMENT_TEXT       BLOB SUB_TYPE TEXT,            -- whole text, null when empty
    DESCRIPTION             BLOB SUB_TYPE TEXT,
    BARCODE1                VARCHAR(20),                   -- barcode, null when empty
    BARCODE2                VARCHAR(20),                   -- barcode, null when empty
    OVERRATE_GROUP_ID       INTEGER
);
CREATE SEQUENCE QUARNEL_ARTICLE_ID;

-- The distributor's promotion master data from its ordering service
CREATE TABLE QUARNEL_PROMOTION (
    ID                     INTEGER NOT NULL PRIMARY KEY,  -- from QUARNEL_PROMOTION_ID, which restarts at each refresh
    PROMO_NAME             VARCHAR(200),
    INTERNAL_NAME          VARCHAR(200),
    ARTICLE_ID             VARCHAR(30),                   -- distributor's article code as text; compared with ARTICLE_ORVEL.ID (integer)
    START_DATE             TIMESTAMP,
    END_DATE               TIMESTAMP,
    IS_EXCLUSIVE           CHAR(1),                       -- 'T'/'F'
    IS_QUARNEL_ACTION      CHAR(1),                       -- 'T'/'F'
    IS_ZEMMY               CHAR(1),                       -- 'T'/'F'
    IS_WEB_DENIED          CHAR(1),                       -- 'T'/'F'
    IS_DAILY_PROMO         CHAR(1),                       -- 'T'/'F' daily promotion
    IS_TOP_OFFER           CHAR(1),                       -- 'T'/'F' top offer
    PRODUCT_PROMO_ID       INTEGER,                       -- product promotion, null when 0
    TARGET_PROMO_ID        INTEGER,                       -- target promotion, null when 0
    PROMO_QUANTITY         INTEGER,                       -- null when 0
    PROMO_DISCOUNT_TYPE    NUMERIC(18,4),                 -- decimal in the reply, null when 0
    PROMO_RABAT_QUANTITY   INTEGER,                       -- null when 0
    PROMO_RABAT_ARTICLE_ID VARCHAR(30),                   -- null when 0
    PROMO_DISCOUNT_PERCENT DOUBLE PRECISION,              -- discount per cent
    TARGET_AMOUNT          NUMERIC(18,4),                 -- null when 0
    TARGET_MIN_QUANTITY    INTEGER,                       -- null when 0
    TARGET_MAX_QUANTITY    INTEGER,                       -- null when 0
    TARGET_RABAT_QUANTITY  INTEGER,                       -- null when 0
    MIN_QUANTITY           INTEGER,                       -- null when 0
    MAX_QUANTITY           INTEGER,                       -- null when 0
    INFO_TEXT              BLOB SUB_TYPE TEXT,
    ORDER_TYPE_RESTRICTION INTEGER
);
CREATE SEQUENCE QUARNEL_PROMOTION_ID;
CREATE INDEX QUARNEL_PROMOTION_ARTICLE ON QUARNEL_PROMOTION (ARTICLE_ID);

-- Free goods of the distributor's promotions
CREATE TABLE QUARNEL_PROMO_REBATE (
    ID               INTEGER NOT NULL PRIMARY KEY,  -- from QUARNEL_PROMO_REBATE_ID, which restarts at each refresh
    TARGET_PROMO_ID  INTEGER,                       -- null when 0
    RABAT_ARTICLE_ID VARCHAR(30),                   -- free article's code, 0 when not a number
    RABAT_QUANTITY   INTEGER,                       -- free quantity, null when 0
    ARTICLE_ID       VARCHAR(30),
    PRODUCT_PROMO_ID INTEGER                        -- null when 0
);
CREATE SEQUENCE QUARNEL_PROMO_REBATE_ID;
