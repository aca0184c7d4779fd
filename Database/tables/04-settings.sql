-- The pharmacy itself: one row of general options, and its VAT levels.

-- One row: the pharmacy, its owner and the options that all workstations share.
CREATE TABLE COMPANY_DATA (
    COMPANY_BARCODE               INTEGER,           -- random, marks the pharmacy's own barcodes
    PHARMACY_NAME                 VARCHAR(200),
    AUTOMATIC_ORDER_ADDRESS       VARCHAR(255),      -- order server of the distributor
    VER_MAJOR                     INTEGER,           -- version of the program that the database fits
    VER_MINOR                     INTEGER,
    VER_RELEASE                   INTEGER,
    VER_BUILD                     INTEGER,
    GIFT_PROMOTION_SALE_COUNT     INTEGER,           -- a gift for every n-th sale; 0 = none
    GIFT_PROMOTION_PRESCR_COUNT   INTEGER,
    NAME                          VARCHAR(200),
    ADDRESS                       VARCHAR(200),
    TEL                           VARCHAR(50),
    MOL                           VARCHAR(100),      -- who answers for the firm
    MANAGER_EGN                   VARCHAR(10),
    PHARMACY_NO                   VARCHAR(30),       -- the fund's number; its first two digits are the regional office
    LICENCE                       VARCHAR(100),
    TAX_NO                        VARCHAR(20),
    BULSTAT                       VARCHAR(20),       -- company number
    IS_TAX_REGISTERED             FLAG,
    OVERRATE_GROUP_A              DOUBLE PRECISION,  -- free sale, by price group
    OVERRATE_GROUP_B              DOUBLE PRECISION,
    OVERRATE_GROUP_C              DOUBLE PRECISION,
    OVERRATE_GROUP_D              DOUBLE PRECISION,
    OVERRATE_NZOK_GROUP_A         DOUBLE PRECISION,  -- the same for the fund's medicines
    OVERRATE_NZOK_GROUP_B         DOUBLE PRECISION,
    OVERRATE_NZOK_GROUP_C         DOUBLE PRECISION,
    OVERRATE_NZOK_GROUP_D         DOUBLE PRECISION,
    SALE_PRICE_CALC_TYPE          INTEGER,           -- 1 = overrate on the buy price, else on the supplier's
    AD_PRICE_SOURCE               INTEGER,           -- 0 file, 1 overrate, 2 last lot, 3 article, 4 supplier's
    AD_NZOK_PRICE_SOURCE          INTEGER,
    AUTOMATIC_ORDER_PASS          VARCHAR(255),      -- scrambled
    SALE_STANDARD_DISCOUNT        DOUBLE PRECISION,
    PRESCR_STANDARD_DISCOUNT      DOUBLE PRECISION,
    SALE_DISCOUNT_METHOD          INTEGER,           -- 1 multiplies by 1 - d, else divides by 1 + d
    GIFT_PROMOTION_SALE_COUNTER   INTEGER,
    GIFT_PROMOTION_PRESCR_COUNTER INTEGER,
    GIFT_PROMOTION_LAST_DATE      TIMESTAMP,
    PRINT_TICKET_REQUIRED         FLAG,
    ISSUE_INVOICES_FROM_PROGRAM   FLAG,
    NEXT_INVOICE_NO               BIGINT,
    PRESCR_QNT_DISTRIBUTE_TYPE    INTEGER,           -- 0 by stickers, 1 by deliveries
    PRESCR_DEF_PRICE_FROM_DELS    FLAG,
    CHECK_DAILY_DOSE              FLAG,
    PHARMACY_ADDRESS              VARCHAR(200),
    VAT_ID                        VARCHAR(20),
    NZOK_NEXT_EXPORT_NO           INTEGER,
    NZOK_REPORT_TYPE              INTEGER,           -- 0 invoices, 1 financial reports
    INVENTORY_INFO                VARCHAR(10),       -- which stock the running inventory counts
    LICENCE_DRUGS                 VARCHAR(100),      -- for controlled drugs
    MANAGER_NAME                  VARCHAR(100),
    EMAIL_ACCOUNT                 VARCHAR(100),
    BANK_NAME                     VARCHAR(100),
    BANK_BRANCH                   VARCHAR(100),
    BANK_MUNICIPALITY             VARCHAR(100),
    IBAN_BANK_CODE                VARCHAR(20),
    IBAN_BANK_ACCOUNT             VARCHAR(34),
    PROFIT_METHOD                 INTEGER,
    LAST_FUND_DOCUMENT_NO         BIGINT,            -- the highest number before a restore; the restored data may lack it
    ARE_NUMBERS_LOST              FLAG               -- T after a restore when nobody could tell the numbers given out before it
);

CREATE TABLE VAT_LEVEL (
    ID           INTEGER NOT NULL PRIMARY KEY,
    VAT          DOUBLE PRECISION NOT NULL,
    DESCRIPTION  VARCHAR(100),
    FD_TAX_GROUP INTEGER NOT NULL  -- on the fiscal device: 0 = А, 1 = Б and so on
);
CREATE SEQUENCE VAT_LEVEL_ID;

-- VAT rates from before the law changed them: goods sold at an old rate can still come back.
CREATE TABLE FORMER_VAT_RATE (
    VAT          DOUBLE PRECISION NOT NULL PRIMARY KEY,
    FD_TAX_GROUP INTEGER NOT NULL
);
