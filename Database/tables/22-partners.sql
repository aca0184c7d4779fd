-- Manufacturers' card programmes, the shared product list, reports to the drug agency (SESPA).

-- A sale with a manufacturer's card.
CREATE TABLE FUND_SALE (
    ID             INTEGER NOT NULL REFERENCES SALE ON DELETE CASCADE,
    FUND_ID        INTEGER NOT NULL,  -- 1 Pfizer, 2 Merz
    CARD_NUMBER    VARCHAR(20),
    CASHREG_ID     INTEGER,
    TRANSACTION_ID VARCHAR(50),
    PRIMARY KEY (ID, FUND_ID)
);

CREATE TABLE FUND_SALE_ITEM (
    ID                        INTEGER NOT NULL PRIMARY KEY,  -- the SALE_ITEM
    FUND_ID                   INTEGER DEFAULT 1 NOT NULL,    -- the programme, as in FUND_SALE
    SALE_ID                   INTEGER,
    DISCOUNT                  DOUBLE PRECISION,
    DISCOUNT_SUM              NUMERIC(18,4),
    STANDARD_ARTICLE_DISCOUNT DOUBLE PRECISION,
    PRODUCT_CODE              VARCHAR(50),
    USP_DISCOUNT_SUM          NUMERIC(18,4),                 -- for a pack
    MAX_PACK_QUANTITY         DOUBLE PRECISION
);
CREATE INDEX FUND_SALE_ITEM_SALE ON FUND_SALE_ITEM (SALE_ID);

CREATE TABLE PFIZER_ARTS_NEW (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    PRODUCT_CODE        VARCHAR(50),
    ARTICLE_ID          INTEGER REFERENCES ARTICLE ON DELETE SET NULL,
    PRODUCT_DESCRIPTION VARCHAR(200),
    NZOK_CODE           VARCHAR(10),
    BARCODE1            VARCHAR(20),
    BARCODE2            VARCHAR(20),
    UNIQUE (PRODUCT_CODE)
);
CREATE SEQUENCE PFIZER_ARTS_NEW_ID;

CREATE TABLE MERZ_ARTS_NEW (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    PRODUCT_CODE        VARCHAR(50),
    ARTICLE_ID          INTEGER REFERENCES ARTICLE ON DELETE SET NULL,
    PRODUCT_DESCRIPTION VARCHAR(200),
    NZOK_CODE           VARCHAR(10),
    BARCODE1            VARCHAR(20),
    BARCODE2            VARCHAR(20),
    UNIQUE (PRODUCT_CODE)
);
CREATE SEQUENCE MERZ_ARTS_NEW_ID;

-- The older card programme has the tables from here to PFIZER_SALE_ITEM.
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

CREATE TABLE PFIZER_BLOCKED (
    CARD_NUMBER             VARCHAR(20),
    START_DEACTIVATION_DATE DATE,
    END_DEACTIVATION_DATE   DATE
);

CREATE TABLE PFIZER_LIMIT (
    PRODUCT_CODE       VARCHAR(20),
    MAX_PACK_QUANTITY  DOUBLE PRECISION,
    PACK_QUANTITY_LEFT DOUBLE PRECISION
);

CREATE TABLE PFIZER_SALE (
    ID          INTEGER,  -- the SALE
    CARD_NUMBER VARCHAR(20)
);

CREATE TABLE PFIZER_SALE_ITEM (
    ID           INTEGER,  -- the SALE_ITEM
    SALE_ID      INTEGER,
    PRODUCT_CODE VARCHAR(20),
    DISCOUNT     DOUBLE PRECISION,
    DISCOUNT_SUM NUMERIC(18,4)
);

-- What a producer pays the staff for selling an article.
CREATE TABLE ARTICLE_PRODUCER_PROMO (
    ID                   INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID           INTEGER REFERENCES ARTICLE ON DELETE CASCADE,
    START_DATE           DATE,
    END_DATE             DATE,
    AMOUNT               NUMERIC(18,4),  -- for a pack
    TARGET_PACK_QUANTITY NUMERIC(18,4),  -- the quantity from which it is paid
    REMARK               VARCHAR(200)
);
CREATE SEQUENCE ARTICLE_PRODUCER_PROMO_ID;

-- The product list that suppliers share.
CREATE TABLE UPL_PRODUCT (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    UPC                 VARCHAR(50),
    NAME                VARCHAR(255),
    MANUFACTURER_ID     INTEGER,
    BARCODE1            VARCHAR(20),
    BARCODE2            VARCHAR(20),
    NHIF_CODE           VARCHAR(10),
    SHORT_NAME          VARCHAR(255),
    UNIT                VARCHAR(100),
    FORM                VARCHAR(100),
    QUANTITY_IN_PACKAGE INTEGER,
    IS_COLD_CHAIN       FLAG,
    IS_ACTIVE           FLAG,
    UNIQUE (UPC)
);
CREATE SEQUENCE UPL_PRODUCT_ID;

CREATE TABLE UPL_MANUFACTURER (
    ID         INTEGER NOT NULL PRIMARY KEY,
    NAME       VARCHAR(255),
    SHORT_NAME VARCHAR(255),
    IS_ACTIVE  FLAG
);

CREATE TABLE UPL_SUPPLIER (
    ID        INTEGER NOT NULL PRIMARY KEY,
    NAME      VARCHAR(255),
    EIK       VARCHAR(30),  -- company number, as SUPPLIER.BULSTAT
    IS_ACTIVE FLAG
);

CREATE TABLE UPL_MAPPING (
    ID                INTEGER NOT NULL PRIMARY KEY,
    UPC               VARCHAR(50),
    UPL_SUPPLIER_ID   INTEGER,
    UPL_SUPPLIER_CODE VARCHAR(50),
    UNIQUE (UPC, UPL_SUPPLIER_ID)
);
CREATE SEQUENCE UPL_MAPPING_ID;

CREATE TABLE SESPA_SETTINGS (
    ID           INTEGER NOT NULL PRIMARY KEY,
    SETTING_NAME VARCHAR(100),
    SETTING_DATA VARCHAR(1000),
    UNIQUE (SETTING_NAME)
);
CREATE SEQUENCE SESPA_SETTINGS_ID;

-- The agency's list of medicines.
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
    IS_ACTIVE                    FLAG,
    PRODUCER_NAME                VARCHAR(200),
    PLS_PUBLISH_DATE             TIMESTAMP,
    BG_DRUG_TRADE_NAME           VARCHAR(200),
    BG_FORMA                     VARCHAR(100),
    MERCHANT_FINAL_PRICE         NUMERIC(18,4),
    RETAILER_FINAL_PRICE         NUMERIC(18,4),
    PRODUCT_CODE                 VARCHAR(50)
);
CREATE SEQUENCE SESPA_PLS_ID;
CREATE UNIQUE INDEX SESPA_PLS_DRUG ON SESPA_PLS (DRUG_ID);
CREATE INDEX SESPA_PLS_NSCRLP_CODE ON SESPA_PLS (NSCRLP_CODE);

-- The agency's medicine that an article is. It has one only, or each movement would be told twice.
CREATE TABLE SESPA_CODE (
    ARTICLE_ID        INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,
    SESPA_PLS_DRUG_ID VARCHAR(20) NOT NULL
);
CREATE INDEX SESPA_CODE_SESPA_PLS_DRUG ON SESPA_CODE (SESPA_PLS_DRUG_ID);

CREATE TABLE SESPA_SUPPLIER (
    ID                       INTEGER NOT NULL PRIMARY KEY,  -- the supplier
    POST_CODE                VARCHAR(10),
    LICENCE                  VARCHAR(20),
    LICENCE_DRUGS            VARCHAR(20),
    DO_NOT_REPORT_DELIVERIES FLAG
);

CREATE TABLE SESPA_CUSTOMER (
    ID        INTEGER NOT NULL PRIMARY KEY,  -- the customer
    POST_CODE VARCHAR(10)
);

CREATE TABLE N_SESPA_INV_COR_TYPE (
    ID            INTEGER NOT NULL PRIMARY KEY,
    NAME          VARCHAR(200),
    DOCUMENT_TYPE INTEGER  -- the kind of document where it can be chosen; 0 = any
);

CREATE TABLE SESPA_SALE (
    ID                  INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    COUNTRY_CODE        VARCHAR(20),
    EXPORT_PLANNED_DATE TIMESTAMP
);

CREATE TABLE SESPA_SALE_COR (
    ID                     INTEGER NOT NULL PRIMARY KEY REFERENCES SALE_COR ON DELETE CASCADE,
    SESPA_SALE_COR_TYPE_ID INTEGER
);

CREATE TABLE SESPA_INV_COR (
    ID                    INTEGER NOT NULL PRIMARY KEY,  -- the INV_COR
    SESPA_INV_COR_TYPE_ID INTEGER,
    COUNTRY_CODE          VARCHAR(20)
);

-- The types under which movements of goods are told to the agency. The document names the type, or else the
-- movement's heading in TURNOVER_MOVE tells it.
CREATE TABLE N_SESPA_TRN_TYPE (
    ID              INTEGER NOT NULL PRIMARY KEY,
    CODE            INTEGER NOT NULL,  -- the agency's; 0 takes back part of a sale that was told
    NAME            VARCHAR(100),
    DIRECTION       SMALLINT NOT NULL CHECK (DIRECTION IN (-1, 1)),  -- 1 for goods that come in, -1 for those that go out
    HEADING         INTEGER,
    INV_COR_TYPE_ID INTEGER REFERENCES N_SESPA_INV_COR_TYPE
);

-- What the agency knows of a line, by these columns:
--   SESPA_TRANSACTION_ID  STATUS       QUANTITY
--   set                   null         what the agency holds; 0 when credit notes have taken all of it back
--   set                   -1           is being taken back; if no answer comes, the user must settle it
--   set                   -2           the agency has refused to take it back; the next report asks again
--   null                  null         not 0: sent without an answer; the next report sends the same again, whatever its date
--   null                  null         0: to be told with the next report, whatever its date, since the line was taken back after
--                                      a change, or was added to a document that had been told
--   null                  -2           0: the same, but the agency has refused it
--   null                  1 and more   0: refused
--   0                     null         null: a credit note, which has lowered what the agency holds of its sale
--
-- QUANTITY has the sign of the movement. Rows of older versions have null there, and are never compared with the stock. A credit
-- note with a QUANTITY below 0 is just taking so much off its sale, and has the sale's SESPA_TRANSACTION_ID.
CREATE TABLE SESPA_TRANSACTION (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    LOCAL_TABLE_INDEX      INTEGER,      -- SOURCE in STOCK_MOVE; the next is its LINE_ID
    LOCAL_DOCUMENT_ITEM_ID INTEGER,
    SESPA_TRANSACTION_ID   VARCHAR(20),
    STATUS                 INTEGER,
    ERROR_STATUS           VARCHAR(50),
    ARTICLE_ID             INTEGER,      -- with the next two: as the agency was told
    QUANTITY               INTEGER,
    ATOMIC_FACTOR          INTEGER,
    DOC_ID                 INTEGER,      -- DOC_ID in STOCK_MOVE; null for what credit notes take off a sale
    DRUG_CODE              VARCHAR(20),  -- with the next three: as the agency was told; null where that isn't compared
    REPORT_DATE            TIMESTAMP,
    BATCH_NO               VARCHAR(50),
    SUPPLIER_ID            INTEGER,      -- null also where no supplier was told
    UNIQUE (LOCAL_TABLE_INDEX, LOCAL_DOCUMENT_ITEM_ID)
);
CREATE INDEX SESPA_TRANSACTION_AGENCYS_ID ON SESPA_TRANSACTION (SESPA_TRANSACTION_ID);
CREATE INDEX SESPA_TRANSACTION_DOC ON SESPA_TRANSACTION (DOC_ID);
CREATE INDEX SESPA_TRANSACTION_REPORT_DATE ON SESPA_TRANSACTION (REPORT_DATE);
CREATE INDEX SESPA_TRANSACTION_STATUS ON SESPA_TRANSACTION (STATUS);
CREATE SEQUENCE SESPA_TRANSACTION_ID;

-- Days for which the agency was told that nothing moved.
CREATE TABLE SESPA_ZERO_DATE (
    ID             INTEGER NOT NULL PRIMARY KEY,
    REPORT_DATE    DATE,
    REGISTER_DATE  TIMESTAMP,
    ZERO_REPORT_NO VARCHAR(20),
    REPORTED_DATE  TIMESTAMP,
    UNIQUE (REPORT_DATE)
);
CREATE SEQUENCE SESPA_ZERO_DATE_ID;
