-- The main distributor's catalogue with its promotions; every download replaces it.

-- Distributor's catalogue article with price and promotion data
CREATE TABLE ARTICLE_ORVEL (
    ID                    INTEGER NOT NULL PRIMARY KEY,  -- key: the distributor's article code (not generated)
    NAME                  VARCHAR(100),
    NZOK_CODE             VARCHAR(10),                   -- health-fund code; null when none
    PRICE                 NUMERIC(18,4),                 -- lowered by a percentage and cast to numeric(15,2)
    NZOK_PRICE            NUMERIC(18,4),                 -- NZOK price after discount, null when none
    ZEMMY_TYPE            INTEGER,                       -- above 0 = article of the Zemmy programme; optional in old databases, create it
    BASE_PRICE            NUMERIC(18,4),                 -- base price, free sale
    DISCOUNT              DOUBLE PRECISION,              -- regular discount per cent, free sale
    NZOK_BASE_PRICE       NUMERIC(18,4),                 -- base prices and prices before discount; 0 stored as null
    NZOK_DISCOUNT         DOUBLE PRECISION,              -- discount per cent; 0 stored as null
    IS_DRUG               CHAR(1),                       -- 'T' controlled drug, else 'F'
    PRICE_NODISCOUNT      DOUBLE PRECISION,              -- base prices and prices before discount; 0 stored as null
    NZOK_PRICE_NODISCOUNT DOUBLE PRECISION,              -- base prices and prices before discount; 0 stored as null
    EXPIRY_DATE           DATE,                          -- expiry date, may be null
    PRODUCER_ID           VARCHAR(30),                   -- producer in PRODUCER_ORVEL, no enforced reference (tables are replaced one by one)
    INTERNET_PROHIBITION  INTEGER,                       -- internet ordering forbidden when not 0, may be null
    AKCIQ_DISCOUNT        DOUBLE PRECISION,              -- promotion discount per cent, free sale
    AKCIQ_QUANTITY        INTEGER,                       -- quantity from which the promotion applies, free sale
    AKCIQ_NZOK_DISCOUNT   DOUBLE PRECISION,              -- promotion discount per cent, NZOK
    AKCIQ_NZOK_QUANTITY   INTEGER                        -- promotion quantity, NZOK
);
CREATE INDEX ARTICLE_ORVEL_NZOK_CODE ON ARTICLE_ORVEL (NZOK_CODE);

-- Promotions of a chain article, slots 1 to 5
CREATE TABLE ACTION_ARTICLE_ORVEL (
    ID                     INTEGER NOT NULL PRIMARY KEY,  -- article code (ARTICLE_ORVEL.ID), one row per article
    QUANTITY1              INTEGER,                       -- free sale, level 1: quantity, may be null
    PERCENT_DISCOUNT1      DOUBLE PRECISION,              -- slot 1: discount per cent; table as QUANTITY1
    REBATE_DISCOUNT1       INTEGER,                       -- tier 1 free units, free sale
    NZOK_QUANTITY1         INTEGER,                       -- NZOK, level 1: quantity, may be null
    NZOK_PERCENT_DISCOUNT1 DOUBLE PRECISION,              -- NZOK, level 1: discount per cent, may be null
    NZOK_REBATE_DISCOUNT1  INTEGER,                       -- tier 1 free units, NZOK
    QUANTITY2              INTEGER,                       -- free sale, level 2: quantity, may be null
    PERCENT_DISCOUNT2      DOUBLE PRECISION,              -- slot 2: discount per cent; table as QUANTITY2
    REBATE_DISCOUNT2       INTEGER,                       -- tier 2 free units, free sale
    NZOK_QUANTITY2         INTEGER,                       -- NZOK, level 2: quantity, may be null
    NZOK_PERCENT_DISCOUNT2 DOUBLE PRECISION,              -- NZOK, level 2: discount per cent, may be null
    NZOK_REBATE_DISCOUNT2  INTEGER,                       -- tier 2 free units, NZOK
    QUANTITY3              INTEGER,                       -- free sale, level 3: quantity, may be null
    PERCENT_DISCOUNT3      DOUBLE PRECISION,              -- slot 3: discount per cent; table as QUANTITY3
    REBATE_DISCOUNT3       INTEGER,                       -- tier 3 free units, free sale
    NZOK_QUANTITY3         INTEGER,                       -- NZOK, level 3: quantity, may be null
    NZOK_PERCENT_DISCOUNT3 DOUBLE PRECISION,              -- NZOK, level 3: discount per cent, may be null
    NZOK_REBATE_DISCOUNT3  INTEGER,                       -- tier 3 free units, NZOK
    QUANTITY4              INTEGER,                       -- free sale, level 4: quantity, may be null
    PERCENT_DISCOUNT4      DOUBLE PRECISION,              -- slot 4: discount per cent; table as QUANTITY4
    REBATE_DISCOUNT4       INTEGER,                       -- tier 4 free units, free sale
    NZOK_QUANTITY4         INTEGER,                       -- NZOK, level 4: quantity, may be null
    NZOK_PERCENT_DISCOUNT4 DOUBLE PRECISION,              -- NZOK, level 4: discount per cent, may be null
    NZOK_REBATE_DISCOUNT4  INTEGER                        -- tier 4 free units, NZOK
);

-- Further promotion columns of a chain article, read joined on ID with ACTION_ARTICLE_ORVEL
CREATE TABLE ACTION_ARTICLE_ORVEL2 (
    ID                     INTEGER NOT NULL PRIMARY KEY,  -- article code, one row per article
    REBATE_ARTICLE_ID1     INTEGER,
    REBATE_ARTICLE_ID2     INTEGER,
    REBATE_ARTICLE_ID3     INTEGER,
    REBATE_ARTICLE_ID4     INTEGER,
    REBATE_ARTICLE_ID5     INTEGER,
    REBATE_ARTICLE_NAME1   VARCHAR(100),                  -- article given free with tier 1; no NZOK variant
    REBATE_ARTICLE_NAME2   VARCHAR(100),                  -- article given free with tier 2
    REBATE_ARTICLE_NAME3   VARCHAR(100),                  -- article given free with tier 3
    REBATE_ARTICLE_NAME4   VARCHAR(100),                  -- article given free with tier 4
    REBATE_ARTICLE_NAME5   VARCHAR(100),                  -- article given free with tier 5
    QUANTITY5              INTEGER,                       -- free sale, level 5: quantity, may be null
    PERCENT_DISCOUNT5      DOUBLE PRECISION,              -- free sale, level 5: discount per cent, may be null
    REBATE_DISCOUNT5       INTEGER,                       -- tier 5 free units, free sale
    NZOK_QUANTITY5         INTEGER,                       -- NZOK, level 5: quantity, may be null
    NZOK_PERCENT_DISCOUNT5 DOUBLE PRECISION,              -- NZOK, level 5: discount per cent, may be null
    NZOK_REBATE_DISCOUNT5  INTEGER                        -- tier 5 free units, NZOK
);

-- Producers of the distributor's catalogue
CREATE TABLE PRODUCER_ORVEL (
    ID   VARCHAR(30) NOT NULL PRIMARY KEY,
    NAME VARCHAR(200)
);

-- Target actions of the distributor with their conditions
CREATE TABLE ORVEL_TARGETACTION (
    ID             INTEGER NOT NULL PRIMARY KEY,
    NAME           VARCHAR(200),
    START_DATE     TIMESTAMP,
    END_DATE       TIMESTAMP,
    TARGET_AMOUNT  NUMERIC(18,4),  -- amount to reach; may be null
    PRIORITY       INTEGER,
    IS_WEB_DENIED  INTEGER,        -- 1 not for internet orders, else 0
    ACTION_TYPE_ID INTEGER,
    MIN_QTY        INTEGER,
    MAX_QTY        INTEGER,
    REBATE_QTY     INTEGER
);

-- Producer or article items of a target action
CREATE TABLE ORVEL_TARGETACTION_ITEM (
    ID               INTEGER NOT NULL PRIMARY KEY,  -- running number 1, 2, ... within one update
    TARGETACTION_ID  INTEGER,
    PRODUCER_ID      VARCHAR(30),                   -- producer code, or null for an article item
    ARTICLE_ID       INTEGER,                       -- catalogue article, may be null
    MIN_QTY          INTEGER,
    MAX_QTY          INTEGER,
    DISCOUNT_TYPE_ID INTEGER,
    DISCOUNT_PERCENT DOUBLE PRECISION,              -- discount, per cent
    TARGET_AMOUNT    NUMERIC(18,4)
);

-- Rebate article of a target action
CREATE TABLE ORVEL_TARGETACTION_RABAT (
    ID              INTEGER NOT NULL PRIMARY KEY,  -- running number 1, 2, ... within one update
    TARGETACTION_ID INTEGER,
    ARTICLE_ID      INTEGER,
    QTY             INTEGER
);

-- Distributor article in a target action, one row per article and action
CREATE TABLE ARTICLE_ORVEL_TARGETACTION (
    ID              INTEGER,  -- distributor article code (ARTICLE_ORVEL.ID), not unique
    TARGETACTION_ID INTEGER
);
CREATE INDEX ARTICLE_ORVEL_TARGETACTION_ID ON ARTICLE_ORVEL_TARGETACTION (ID);
