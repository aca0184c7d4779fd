-- The pharmacy itself: one row of general options, and its VAT levels.

-- Single row of pharmacy-wide options
CREATE TABLE COMPANY_DATA (
    COMPANY_BARCODE               INTEGER,           -- random 0 to 65534 put in at start when null
    PHARMACY_NAME                 VARCHAR(200),
    AUTOMATIC_ORDER_ADDRESS       VARCHAR(255),      -- host of the distributor's order server
    VER_MAJOR                     INTEGER,           -- version number, sent as vendor version in order requests
    VER_MINOR                     INTEGER,
    VER_RELEASE                   INTEGER,
    VER_BUILD                     INTEGER,           -- not compared; shown in the about box
    GIFT_PROMOTION_SALE_COUNT     INTEGER,           -- 0 = no gift promotion for retail sales
    GIFT_PROMOTION_PRESCR_COUNT   INTEGER,           -- gift on every n-th prescription, 0 off
    NAME                          VARCHAR(200),
    ADDRESS                       VARCHAR(200),      -- company address; may be null
    TEL                           VARCHAR(50),       -- telephone; may be null
    MOL                           VARCHAR(100),
    MANAGER_EGN                   VARCHAR(10),
    PHARMACY_NO                   VARCHAR(30),       -- pharmacy number as text; sent compacted
    LICENCE                       VARCHAR(100),      -- licence; may be null
    TAX_NO                        VARCHAR(20),
    BULSTAT                       VARCHAR(20),       -- company identifier
    IS_TAX_REGISTERED             CHAR(1),
    OVERRATE_GROUP_A              DOUBLE PRECISION,  -- free-sale overrate per cent, price group A
    OVERRATE_GROUP_B              DOUBLE PRECISION,
    OVERRATE_GROUP_C              DOUBLE PRECISION,
    OVERRATE_GROUP_D              DOUBLE PRECISION,
    OVERRATE_NZOK_GROUP_A         DOUBLE PRECISION,  -- NZOK overrate per cent, price group A
    OVERRATE_NZOK_GROUP_B         DOUBLE PRECISION,
    OVERRATE_NZOK_GROUP_C         DOUBLE PRECISION,
    OVERRATE_NZOK_GROUP_D         DOUBLE PRECISION,
    SALE_PRICE_CALC_TYPE          INTEGER,           -- 1 = overrate on the buy price, else on the supplier price
    AD_PRICE_SOURCE               INTEGER,
    AD_NZOK_PRICE_SOURCE          INTEGER,
    AUTOMATIC_ORDER_PASS          VARCHAR(100),      -- password of the distributor's order server; may be null
    SALE_STANDARD_DISCOUNT        DOUBLE PRECISION,  -- standard discount per cent of new sales
    PRESCR_STANDARD_DISCOUNT      DOUBLE PRECISION,  -- standard prescription discount, per cent
    SALE_DISCOUNT_METHOD          INTEGER,           -- 0 commercial, 1 mathematical
    GIFT_PROMOTION_SALE_COUNTER   INTEGER,
    GIFT_PROMOTION_PRESCR_COUNTER INTEGER,
    GIFT_PROMOTION_LAST_DATE      TIMESTAMP,
    PRINT_TICKET_REQUIRED         CHAR(1),           -- T: a fiscal receipt is obligatory
    ISSUE_INVOICES_FROM_PROGRAM   CHAR(1),           -- T invoices numbered by the program
    NEXT_INVOICE_NO               BIGINT,            -- next invoice number; 0 after a reset
    PRESCR_QNT_DISTRIBUTE_TYPE    INTEGER,           -- 0 distribution by stickers, else by deliveries (1)
    PRESCR_DEF_PRICE_FROM_DELS    CHAR(1),
    CHECK_DAILY_DOSE              CHAR(1),
    PHARMACY_ADDRESS              VARCHAR(200),      -- pharmacy address; may be null
    VAT_ID                        VARCHAR(20),
    NZOK_NEXT_EXPORT_NO           INTEGER,           -- next number of the monthly report file; text form wraps at 4095
    NZOK_REPORT_TYPE              INTEGER,           -- kind of fund report; 1 financial report
    INVENTORY_INFO                VARCHAR(10),
    LICENCE_DRUGS                 VARCHAR(100),      -- licence for narcotic drugs; may be null
    MANAGER_NAME                  VARCHAR(100),
    EMAIL_ACCOUNT                 VARCHAR(100),      -- e-mail; may be null
    BANK_NAME                     VARCHAR(100),      -- bank; may be null
    BANK_BRANCH                   VARCHAR(100),      -- bank branch; may be null
    BANK_MUNICIPALITY             VARCHAR(100),      -- municipality of the branch; may be null
    IBAN_BANK_CODE                VARCHAR(20),       -- BIC; may be null
    IBAN_BANK_ACCOUNT             VARCHAR(34),       -- IBAN; may be null
    PROFIT_METHOD                 INTEGER            -- profit method, handed to the layouts
);

-- VAT levels
CREATE TABLE VAT_LEVEL (
    ID           INTEGER NOT NULL PRIMARY KEY,
    VAT          DOUBLE PRECISION NOT NULL,
    DESCRIPTION  VARCHAR(100),
    FD_TAX_GROUP INTEGER NOT NULL  -- group on the fiscal device: 0 = А, 1 = Б and so on
);
