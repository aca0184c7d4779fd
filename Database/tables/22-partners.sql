-- Manufacturers' card programmes, the shared product list, reports to the drug agency (SESPA).

-- Manufacturer card data of a controlled-drug sale
CREATE TABLE FUND_SALE (
    ID             INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    FUND_ID        INTEGER,  -- programme: 1 Pfizer, 2 Merz
    CARD_NUMBER    VARCHAR(20),
    CASHREG_ID     INTEGER,  -- 0 on insert
    TRANSACTION_ID VARCHAR(50),
    UNIQUE (ID, FUND_ID)
);

-- Programme discount of a lot part, under its SALE_ITEM identifier
CREATE TABLE FUND_SALE_ITEM (
    ID                        INTEGER NOT NULL PRIMARY KEY,
    SALE_ID                   INTEGER,
    DISCOUNT                  DOUBLE PRECISION,  -- programme discount of the part, per cent
    DISCOUNT_SUM              NUMERIC(18,4),
    STANDARD_ARTICLE_DISCOUNT DOUBLE PRECISION,  -- the programme's standard discount per cent of the article
    PRODUCT_CODE              VARCHAR(50),
    USP_DISCOUNT_SUM          NUMERIC(18,4),
    MAX_PACK_QUANTITY         DOUBLE PRECISION   -- most packs the card may buy; read truncated
);
CREATE INDEX FUND_SALE_ITEM_SALE ON FUND_SALE_ITEM (SALE_ID);

-- Products of the Pfizer programme, rebuilt from its service
CREATE TABLE PFIZER_ARTS_NEW (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    PRODUCT_CODE        VARCHAR(50),
    ARTICLE_ID          INTEGER,      -- linked article, null when none
    PRODUCT_DESCRIPTION VARCHAR(200),
    NZOK_CODE           VARCHAR(10),
    BARCODE1            VARCHAR(20),  -- first barcode, null when empty
    BARCODE2            VARCHAR(20)   -- second barcode, null when empty
);
CREATE SEQUENCE PFIZER_ARTS_NEW_ID;
CREATE INDEX PFIZER_ARTS_NEW_ARTICLE ON PFIZER_ARTS_NEW (ARTICLE_ID);

-- Products of the Merz programme, rebuilt from its service
CREATE TABLE MERZ_ARTS_NEW (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    PRODUCT_CODE        VARCHAR(50),
    ARTICLE_ID          INTEGER,      -- linked article, null when none
    PRODUCT_DESCRIPTION VARCHAR(200),
    NZOK_CODE           VARCHAR(10),
    BARCODE1            VARCHAR(20),  -- first barcode, null when empty
    BARCODE2            VARCHAR(20)   -- second barcode, null when empty
);
CREATE SEQUENCE MERZ_ARTS_NEW_ID;
CREATE INDEX MERZ_ARTS_NEW_ARTICLE ON MERZ_ARTS_NEW (ARTICLE_ID);

-- Product of the older Pfizer programme with discount and card range
CREATE TABLE PFIZER_NOM (
    PRODUCT_CODE        VARCHAR(20),
    PRODUCT_DESCRIPTION VARCHAR(200),
    DISCOUNT            DOUBLE PRECISION,
    DISCOUNT_NZOK       DOUBLE PRECISION,
    START_CARD_RANGE    VARCHAR(20),
    END_CARD_RANGE      VARCHAR(20),
    START_DATE          DATE,
    END_DATE            DATE
);

-- Blocked card of the older Pfizer programme
CREATE TABLE PFIZER_BLOCKED (
    CARD_NUMBER             VARCHAR(20),
    START_DEACTIVATION_DATE DATE,
    END_DEACTIVATION_DATE   DATE
);

-- Pack quantity limit of a product of the older Pfizer programme
CREATE TABLE PFIZER_LIMIT (
    PRODUCT_CODE       VARCHAR(20),
    MAX_PACK_QUANTITY  DOUBLE PRECISION,
    PACK_QUANTITY_LEFT DOUBLE PRECISION  -- packs left; equals the limit after a refresh
);

-- Sale with a card of the older Pfizer programme
CREATE TABLE PFIZER_SALE (
    ID          INTEGER,
    CARD_NUMBER VARCHAR(20)
);
CREATE INDEX PFIZER_SALE_ID ON PFIZER_SALE (ID);

-- Programme line of such a sale
CREATE TABLE PFIZER_SALE_ITEM (
    ID           INTEGER,
    SALE_ID      INTEGER,
    PRODUCT_CODE VARCHAR(20),
    DISCOUNT     DOUBLE PRECISION,  -- discount per cent
    DISCOUNT_SUM NUMERIC(18,4)
);
CREATE INDEX PFIZER_SALE_ITEM_ID ON PFIZER_SALE_ITEM (ID);

-- Producer's bonus for selling an article in a period
CREATE TABLE ARTICLE_PRODUCER_PROMO (
    ID                   INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID           INTEGER,
    START_DATE           DATE,           -- validity, both ends included
    END_DATE             DATE,           -- validity, both ends included
    AMOUNT               NUMERIC(18,4),
    TARGET_PACK_QUANTITY NUMERIC(18,4),  -- target in packs; null counts as 0
    REMARK               VARCHAR(200)
);
CREATE SEQUENCE ARTICLE_PRODUCER_PROMO_ID;
CREATE INDEX ARTICLE_PRODUCER_PROMO_ARTICLE ON ARTICLE_PRODUCER_PROMO (ARTICLE_ID);

-- Product of the shared product list
CREATE TABLE UPL_PRODUCT (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    UPC                 VARCHAR(50),  -- product's unique code, key of all replies
    NAME                VARCHAR(255),
    MANUFACTURER_ID     INTEGER,      -- UPL_MANUFACTURER.ID; 0 when unknown (no enforced reference)
    BARCODE1            VARCHAR(20),
    BARCODE2            VARCHAR(20),
    NHIF_CODE           VARCHAR(10),
    SHORT_NAME          VARCHAR(255),
    UNIT                VARCHAR(100),
    FORM                VARCHAR(100),
    QUANTITY_IN_PACKAGE INTEGER,
    IS_COLD_CHAIN       CHAR(1),      -- 'T' cold chain, else 'F'
    IS_ACTIVE           CHAR(1),      -- 'T' active, else 'F'
    UNIQUE (UPC)
);
CREATE SEQUENCE UPL_PRODUCT_ID;

-- Manufacturer of the shared product list
CREATE TABLE UPL_MANUFACTURER (
    ID         INTEGER NOT NULL PRIMARY KEY,
    NAME       VARCHAR(255),
    SHORT_NAME VARCHAR(255),
    IS_ACTIVE  CHAR(1)  -- 'T' active, else 'F'
);

-- Supplier of the shared product list
CREATE TABLE UPL_SUPPLIER (
    ID        INTEGER NOT NULL PRIMARY KEY,
    NAME      VARCHAR(255),
    EIK       VARCHAR(30),  -- company number, matched with SUPPLIER.BULSTAT
    IS_ACTIVE CHAR(1)       -- 'T' active, else 'F'
);

-- Supplier's own code of a shared-list product
CREATE TABLE UPL_MAPPING (
    ID                INTEGER NOT NULL PRIMARY KEY,
    UPC               VARCHAR(50),
    UPL_SUPPLIER_ID   INTEGER,
    UPL_SUPPLIER_CODE VARCHAR(50),
    UNIQUE (UPC, UPL_SUPPLIER_ID)
);
CREATE SEQUENCE UPL_MAPPING_ID;

-- Named setting of the drug-agency reporting
CREATE TABLE SESPA_SETTINGS (
    ID           INTEGER NOT NULL PRIMARY KEY,
    SETTING_NAME VARCHAR(100),  -- name, one row per name (looked up with a parameter of up to 300 characters)
    SETTING_DATA VARCHAR(1000),
    UNIQUE (SETTING_NAME)
);
CREATE SEQUENCE SESPA_SETTINGS_ID;

-- Drug-agency nomenclature
CREATE TABLE SESPA_PLS (
    ID                           INTEGER NOT NULL PRIMARY KEY,
    DRUG_ID                      VARCHAR(20),
    NHIF_CODE                    VARCHAR(10),
    NSCRLP_CODE                  VARCHAR(20),
    NSCRLP_DRUG_ID               VARCHAR(20),
    ATC_CODE                     VARCHAR(100),
    INN                          VARCHAR(200),
    DRUG_TRADE_NAME              VARCHAR(200),
    FORMA                        VARCHAR(100),
    ACTIVE_SUBSTANCE             VARCHAR(100),
    ACTIVE_SUBSTANCE_MEASUREMENT VARCHAR(100),
    NUMBER_IN_PACKAGE            VARCHAR(100),
    VALID_FROM                   TIMESTAMP,
    VALID_TO                     TIMESTAMP,
    OWNERS_OWNER_ID              INTEGER,
    IS_ACTIVE                    CHAR(1),        -- as the agency sends it ('T' or 'Y' active, to be settled)
    PRODUCER_NAME                VARCHAR(200),
    PLS_PUBLISH_DATE             TIMESTAMP,
    BG_DRUG_TRADE_NAME           VARCHAR(200),
    BG_FORMA                     VARCHAR(100),
    MERCHANT_FINAL_PRICE         NUMERIC(18,4),  -- wholesale price, -1 unreadable
    RETAILER_FINAL_PRICE         NUMERIC(18,4),  -- retail price, -1 unreadable
    PRODUCT_CODE                 VARCHAR(50)
);
CREATE SEQUENCE SESPA_PLS_ID;
CREATE INDEX SESPA_PLS_DRUG ON SESPA_PLS (DRUG_ID);
CREATE INDEX SESPA_PLS_NSCRLP_CODE ON SESPA_PLS (NSCRLP_CODE);

-- Link between an article and a product of the agency's list
CREATE TABLE SESPA_CODE (
    ARTICLE_ID        INTEGER,
    SESPA_PLS_DRUG_ID VARCHAR(20)
);
CREATE INDEX SESPA_CODE_ARTICLE ON SESPA_CODE (ARTICLE_ID);
CREATE INDEX SESPA_CODE_SESPA_PLS_DRUG ON SESPA_CODE (SESPA_PLS_DRUG_ID);

-- Drug-agency data of a supplier
CREATE TABLE SESPA_SUPPLIER (
    ID                       INTEGER NOT NULL PRIMARY KEY,  -- = SUPPLIER.ID
    POST_CODE                VARCHAR(10),
    LICENCE                  VARCHAR(20),
    LICENCE_DRUGS            VARCHAR(20),
    DO_NOT_REPORT_DELIVERIES CHAR(1)                        -- 'T' deliveries are not reported
);

-- Drug-agency post code of a customer
CREATE TABLE SESPA_CUSTOMER (
    ID        INTEGER NOT NULL PRIMARY KEY,  -- = CUSTOMER.ID
    POST_CODE VARCHAR(10)
);

-- Drug agency's protocol types of issue and correction documents
CREATE TABLE N_SESPA_INV_COR_TYPE (
    ID            INTEGER NOT NULL PRIMARY KEY,  -- identifier; 0 = not set
    NAME          VARCHAR(200),
    DOCUMENT_TYPE INTEGER                        -- 0 valid everywhere, 1 issue documents, 2 issue documents of wholesalers
);

-- Export data of a sale for the drug agency
CREATE TABLE SESPA_SALE (
    ID                  INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    COUNTRY_CODE        VARCHAR(10),
    EXPORT_PLANNED_DATE TIMESTAMP
);

-- Drug-agency correction type of a credit note
CREATE TABLE SESPA_SALE_COR (
    ID                     INTEGER NOT NULL PRIMARY KEY REFERENCES SALE_COR ON DELETE CASCADE,
    SESPA_SALE_COR_TYPE_ID INTEGER  -- correction type, default 0
);

-- Drug-agency data of an issue document
CREATE TABLE SESPA_INV_COR (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    SESPA_INV_COR_TYPE_ID INTEGER,     -- N_SESPA_INV_COR_TYPE row, 0 none
    COUNTRY_CODE          VARCHAR(20)  -- country, null when empty
);
CREATE INDEX SESPA_INV_COR_SESPA_INV_COR_TYP ON SESPA_INV_COR (SESPA_INV_COR_TYPE_ID);

-- Drug agency's answer for one reported document line
CREATE TABLE SESPA_TRANSACTION (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    LOCAL_TABLE_INDEX      INTEGER,      -- kind of the line: 2 SALE_ITEM, 4 SALE_COR_ITEM
    LOCAL_DOCUMENT_ITEM_ID INTEGER,
    SESPA_TRANSACTION_ID   VARCHAR(20),  -- agency's transaction id
    STATUS                 INTEGER,      -- null accepted, 1 or more a problem
    ERROR_STATUS           VARCHAR(50),  -- agency's error codes separated by ";", null when none
    UNIQUE (LOCAL_TABLE_INDEX, LOCAL_DOCUMENT_ITEM_ID)
);
CREATE SEQUENCE SESPA_TRANSACTION_ID;

-- Day without movements of agency-listed medicines
CREATE TABLE SESPA_ZERO_DATE (
    ID             INTEGER NOT NULL PRIMARY KEY,
    REPORT_DATE    DATE,
    REGISTER_DATE  TIMESTAMP,
    ZERO_REPORT_NO VARCHAR(20),  -- agency's number; null until registered there
    REPORTED_DATE  TIMESTAMP,
    UNIQUE (REPORT_DATE)
);
CREATE SEQUENCE SESPA_ZERO_DATE_ID;
