-- What the pharmacy sells, from whom, and who prescribes it.

CREATE TABLE SHELF (
    ID          INTEGER NOT NULL PRIMARY KEY,  -- 1 = any; lots without a shelf are not sold
    NAME        VARCHAR(200),
    DESCRIPTION VARCHAR(500)
);
CREATE SEQUENCE SHELF_ID;

CREATE TABLE PRODUCER (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    NAME                VARCHAR(200),
    IS_ACTIVE           FLAG,
    PRODUCER_OVERRATE   DOUBLE PRECISION,  -- price group A
    PRODUCER_OVERRATE_B DOUBLE PRECISION,
    PRODUCER_OVERRATE_C DOUBLE PRECISION,
    ADDRESS             VARCHAR(255),
    TEL                 VARCHAR(100),
    EMAIL               VARCHAR(100),
    TAX_NO              VARCHAR(30),
    BULSTAT             VARCHAR(30),
    BANK_NAME           VARCHAR(100),
    BANK_ACCOUNT        VARCHAR(50),
    BANK_CODE           VARCHAR(30),
    IBAN_BANK_CODE      VARCHAR(30),
    IBAN_BANK_ACCOUNT   VARCHAR(50),
    IBAN_VAT_ACCOUNT    VARCHAR(50),
    VAT_ID              VARCHAR(30)
);
CREATE SEQUENCE PRODUCER_ID;
CREATE INDEX PRODUCER_UPPER_NAME ON PRODUCER COMPUTED BY (UPPER(NAME));

-- 997345 is no group: it stands for all of them in stored choices.
CREATE TABLE ARTICLE_GROUP (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    NAME                  VARCHAR(200),
    TICKET_GROUP          INTEGER,           -- on receipts, 1 to 4
    MAX_OVERRATE          DOUBLE PRECISION,  -- 0 = no limit
    DEFAULT_DISCOUNT      DOUBLE PRECISION,
    DEFAULT_NZOK_DISCOUNT DOUBLE PRECISION,
    CUSTOM_CARDS_DISCOUNT DOUBLE PRECISION
);
CREATE SEQUENCE ARTICLE_GROUP_ID;

CREATE TABLE SUPPLIER (
    ID                INTEGER NOT NULL PRIMARY KEY,
    NAME              VARCHAR(200),
    STICKER           VARCHAR(10),  -- two letters on packs: LA = the distributor, 00 = from before the program
    BULSTAT           VARCHAR(30),
    IS_TAX_REGISTERED FLAG,
    PHARMACY_CODE     VARCHAR(20),  -- what the supplier calls the pharmacy
    DISCOUNT_METHOD   INTEGER,      -- 1 multiplies by 1 - d, else divides by 1 + d
    ADDRESS           VARCHAR(200),
    TEL               VARCHAR(20),
    TAX_NO            VARCHAR(30),
    BANK_NAME         VARCHAR(100),
    BANK_ACCOUNT      VARCHAR(10),
    BRANCH_NO         VARCHAR(100),
    BANK_ADDRESS      VARCHAR(200),
    BANK_CODE         VARCHAR(8),
    IBAN_BANK_CODE    VARCHAR(8),
    IBAN_VAT_ACCOUNT  VARCHAR(22),
    IBAN_BANK_ACCOUNT VARCHAR(22),
    VAT_ID            VARCHAR(20),
    EMAIL             VARCHAR(50),
    IS_NZOK_SUPPLIER  FLAG,
    SUPPLIER_OVERRATE DOUBLE PRECISION,
    IS_SPECIAL        FLAG          -- its goods are for special prescriptions (UseSpecialSupplierForNZOKPrescr)
);
CREATE SEQUENCE SUPPLIER_ID;
CREATE INDEX SUPPLIER_STICKER ON SUPPLIER (STICKER);
CREATE INDEX SUPPLIER_UPPER_NAME ON SUPPLIER COMPUTED BY (UPPER(NAME));

CREATE TABLE SUPPLIER_ADD (
    ID  INTEGER NOT NULL PRIMARY KEY REFERENCES SUPPLIER ON DELETE CASCADE,
    GLN VARCHAR(35)  -- global location number
);
CREATE INDEX SUPPLIER_ADD_GLN ON SUPPLIER_ADD (GLN);

-- Forms for controlled drugs.
CREATE TABLE N_DRUG_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

-- The fund's groups of medicines, by whether they need a protocol.
CREATE TABLE N_NZOK_GROUP (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

CREATE TABLE N_PRODUCT_GROUP (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

CREATE TABLE N_MEDICAL_ARTICLE_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

-- Anything that is sold.
CREATE TABLE ARTICLE (
    ID                              INTEGER NOT NULL PRIMARY KEY,
    NAME                            VARCHAR(200),      -- in Latin letters
    CYR_NAME                        VARCHAR(200),      -- the one that is shown
    BARCODE1                        VARCHAR(20),
    BARCODE2                        VARCHAR(20),
    PRINT_BARCODE                   FLAG,
    DRUG_TYPE_ID                    INTEGER,           -- 0 = no controlled drug
    GROUP_ID                        INTEGER REFERENCES ARTICLE_GROUP,
    DEFAULT_DIRECT_SALE_PRICE       NUMERIC(18,4),
    DEFAULT_NZOK_SALE_PRICE         NUMERIC(18,4),
    IS_INVENTORISED                 FLAG,              -- T while it is counted; nothing may move it
    IS_SALABLE                      FLAG,
    VAT                             DOUBLE PRECISION,
    DESCRIPTION                     VARCHAR(2000),
    PRODUCER_ID                     INTEGER REFERENCES PRODUCER,
    SHELF_ID                        INTEGER,           -- for free sale
    BASE_PRICE                      NUMERIC(18,4),     -- from which the ministry's rules start
    IS_MINISTRY_PRICE               FLAG,
    MAX_OVERRATE                    DOUBLE PRECISION,  -- 0 = no limit
    DIRECT_SALE_MAX_PRICE           NUMERIC(18,4),     -- 0 = no limit
    DEFAULT_DISCOUNT                DOUBLE PRECISION,
    DO_NOT_USE_CLIENT_CARD_DISCOUNT FLAG,
    LAST_DELIVERY_ITEM_SALE_PRICE   NUMERIC(18,4),     -- of the newest lot for free sale, kept by the procedures
    IS_MEDICINE                     FLAG,
    IS_DRUG                         FLAG,              -- controlled; follows DRUG_TYPE_ID
    WITH_PRESCRIPTION_ONLY          FLAG,
    SALE_DEFAULT_MEASURE_ID         INTEGER,           -- 0 until the measures are stored
    MIN_RESERVE                     DOUBLE PRECISION,  -- in MIN_RESERVE_MEASURE_ID
    MAX_RESERVE                     DOUBLE PRECISION,
    MIN_RESERVE_MEASURE_ID          INTEGER,
    AUTO_DELIVERY_MEASURE_ID        INTEGER,           -- also that of orders
    GENERICA                        VARCHAR(255),      -- substances, parted by commas or semicolons
    ACTIVE_QUANTITY                 VARCHAR(100),      -- strength
    ATC_CODE                        VARCHAR(100),
    EXPORT_TO_SERVICES              FLAG
);
CREATE SEQUENCE ARTICLE_ID;
CREATE INDEX ARTICLE_BARCODE1 ON ARTICLE (BARCODE1);
CREATE INDEX ARTICLE_BARCODE2 ON ARTICLE (BARCODE2);
CREATE UNIQUE INDEX ARTICLE_BARCODE1_ONCE ON ARTICLE COMPUTED BY (NULLIF(BARCODE1, ''));
CREATE UNIQUE INDEX ARTICLE_BARCODE2_ONCE ON ARTICLE COMPUTED BY (NULLIF(BARCODE2, ''));
CREATE INDEX ARTICLE_SHELF ON ARTICLE (SHELF_ID);
CREATE INDEX ARTICLE_DRUG_TYPE ON ARTICLE COMPUTED BY (NULLIF(DRUG_TYPE_ID, 0));  -- the few controlled drugs
CREATE INDEX ARTICLE_IS_DRUG ON ARTICLE COMPUTED BY (NULLIF(IS_DRUG, 'F'));
CREATE INDEX ARTICLE_CYR_NAME ON ARTICLE (CYR_NAME);
CREATE INDEX ARTICLE_UPPER_CYR_NAME ON ARTICLE COMPUTED BY (UPPER(CYR_NAME));
CREATE INDEX ARTICLE_UPPER_NAME ON ARTICLE COMPUTED BY (UPPER(NAME));

-- What the fund says about an article that it pays for, and how the pharmacy keeps such goods.
CREATE TABLE ARTICLE_NZOK (
    ID                          INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,
    NZOK_CODE                   VARCHAR(10),       -- the second letter is V for veterans
    REINBURSEMENT               NUMERIC(18,4),     -- what the fund pays for a pack
    MAX_PRICE                   NUMERIC(18,4),
    IS_FREE                     FLAG,              -- the fund pays the supplier
    IS_ACTIVE                   FLAG,              -- in the current list
    NZOK_GROUP                  INTEGER,
    QUANTITY_LEFT_SALE_NZOK     INTEGER,           -- of the lots not held back, kept like ARTICLE_STOCK
    IS_FULLY_PAID               FLAG,
    DEFAULT_DISCOUNT_NZOK       DOUBLE PRECISION,
    NZOK_SHELF_ID               INTEGER,
    QUANTITY_PER_PACK           INTEGER,           -- as the fund counts
    HAS_STICKER                 FLAG,              -- packs show by whom they were delivered
    PRODUCT_GROUP_ID            INTEGER,
    MEDICAL_ARTICLE_TYPE_ID     INTEGER,
    PRESCRIPTION_TYPE_ID        INTEGER,
    PRESCRIPTION_PERIOD         INTEGER,           -- days
    MAX_PATIENT_PRICE           NUMERIC(18,4),
    DAY_DOSE_ALLOWED            DOUBLE PRECISION,  -- 0 = no limit
    MIN_RESERVE_NZOK            DOUBLE PRECISION,  -- in MIN_RESERVE_NZOK_MEASURE_ID
    MAX_RESERVE_NZOK            DOUBLE PRECISION,
    MIN_RESERVE_NZOK_MEASURE_ID INTEGER,
    IS_DIVISIBLE                FLAG,              -- parts of a pack may be given
    IS_STANDALONE               FLAG,              -- nothing else on the same prescription
    IS_CONTROLLED_DOSE          FLAG,
    IS_CONTRACT_DISCOUNTED      FLAG,
    MIN_AGE                     NUMERIC(9,2),      -- years; 0 = no limit
    MAX_AGE                     NUMERIC(9,2),
    REINBURSEMENT_OLD           NUMERIC(18,4),     -- before the last update
    MAX_PRICE_OLD               NUMERIC(18,4)
);
CREATE INDEX ARTICLE_NZOK_NZOK_CODE ON ARTICLE_NZOK (NZOK_CODE);
CREATE UNIQUE INDEX ARTICLE_NZOK_CODE_ONCE ON ARTICLE_NZOK COMPUTED BY (NULLIF(NZOK_CODE, ''));
CREATE INDEX ARTICLE_NZOK_NZOK_SHELF ON ARTICLE_NZOK (NZOK_SHELF_ID);

-- Articles whose goods another one has taken over: nothing more comes in for them.
CREATE TABLE ARTICLE_SUCCESSOR (
    ID           INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,
    SUCCESSOR_ID INTEGER NOT NULL REFERENCES ARTICLE ON DELETE CASCADE
);

CREATE TABLE ARTICLE_INFO (
    ID                    INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,
    ADDITIONAL_INFO       VARCHAR(2000),
    SHOW_INFO_DIRECT_SALE FLAG,
    SHOW_INFO_SALE_NZOK   FLAG,
    EMVS_PRODUCT          FLAG,        -- packs are verified
    BLOCK_ORDERS_AND_DELS FLAG,
    UPC                   VARCHAR(50)  -- its code in the shared product list
);
CREATE INDEX ARTICLE_INFO_UPC ON ARTICLE_INFO (UPC);

-- What the drug agency (IAL) and the price register (NSCRLP) know about an article.
CREATE TABLE ARTICLE_IAL_INFO (
    ID               INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,
    NSCRLP_MAX_PRICE NUMERIC(18,4),  -- 0 = none
    NSCRLP_CODE      VARCHAR(50),
    NSCRLP_IS_PRIL1  FLAG,           -- in annex 1 of the register
    NSCRLP_IS_PRIL2  FLAG,
    NSCRLP_IS_PRIL3  FLAG,
    NSCRLP_IS_PRIL4  FLAG,
    IAL_NAME         VARCHAR(200),
    IAL_INN          VARCHAR(200),
    IAL_PRU          VARCHAR(200)
);

CREATE TABLE MEASURE_NAME (
    ID         INTEGER NOT NULL PRIMARY KEY,
    NAME       VARCHAR(100),
    SHORT_NAME VARCHAR(100)
);
CREATE SEQUENCE MEASURE_NAME_ID;

-- Each article has its pack, of factor 1, and its smallest unit, in which stock is counted; both may be one row.
CREATE TABLE MEASURE (
    ID              INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID      INTEGER NOT NULL REFERENCES ARTICLE ON DELETE CASCADE,
    FACTOR          INTEGER NOT NULL CHECK (FACTOR >= 1),  -- how many make a pack
    IS_ATOMIC       FLAG,     -- the smallest unit
    MEASURE_NAME_ID INTEGER   -- -1 = none
);
CREATE SEQUENCE MEASURE_ID;

-- Measures in which an article may not be sold freely.
CREATE TABLE BLOCKED_DSALE_MEASURE (
    ID              INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID      INTEGER REFERENCES ARTICLE ON DELETE CASCADE,
    MEASURE_NAME_ID INTEGER
);
CREATE SEQUENCE BLOCKED_DSALE_MEASURE_ID;

-- In which measure a supplier's files count an article.
CREATE TABLE SUPPLIER_AUTO_DEL_MEASURE (
    ID          INTEGER NOT NULL PRIMARY KEY,
    MEASURE_ID  INTEGER,
    ARTICLE_ID  INTEGER REFERENCES ARTICLE ON DELETE CASCADE,
    SUPPLIER_ID INTEGER REFERENCES SUPPLIER ON DELETE CASCADE
);
CREATE SEQUENCE SUPPLIER_AUTO_DEL_MEASURE_ID;

-- Barcodes beyond the two of the article.
CREATE TABLE ARTICLE_BARCODE (
    ID         INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID INTEGER NOT NULL REFERENCES ARTICLE ON DELETE CASCADE,
    BARCODE    VARCHAR(20)
);
CREATE SEQUENCE ARTICLE_BARCODE_ID;
CREATE UNIQUE INDEX ARTICLE_BARCODE_BARCODE ON ARTICLE_BARCODE (BARCODE);

-- What suppliers call our articles. The program inserts rows without naming columns.
CREATE TABLE SUPPLIER_CODE (
    ID            INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID    INTEGER REFERENCES ARTICLE ON DELETE CASCADE,
    SUPPLIER_ID   INTEGER REFERENCES SUPPLIER ON DELETE CASCADE,
    SUPPLIER_CODE VARCHAR(50)
);
CREATE SEQUENCE SUPPLIER_CODE_ID;
CREATE INDEX SUPPLIER_CODE_ARTICLE ON SUPPLIER_CODE (ARTICLE_ID, SUPPLIER_ID);
CREATE INDEX SUPPLIER_CODE_SUPPLIER_CODE ON SUPPLIER_CODE (SUPPLIER_ID, SUPPLIER_CODE);
CREATE INDEX SUPPLIER_CODE_UPPER ON SUPPLIER_CODE COMPUTED BY (UPPER(SUPPLIER_CODE));

-- Articles that can be offered instead of another one.
CREATE TABLE SUBSTITUDE_ARTICLE (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID            INTEGER REFERENCES ARTICLE ON DELETE CASCADE,
    SUBSTITUDE_ARTICLE_ID INTEGER REFERENCES ARTICLE ON DELETE CASCADE
);
CREATE SEQUENCE SUBSTITUDE_ARTICLE_ID;

CREATE TABLE ARTICLE_PREF_SUPPLIER (
    ARTICLE_ID  INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,
    SUPPLIER_ID INTEGER REFERENCES SUPPLIER ON DELETE CASCADE
);

-- A price or a discount for a limited time. When several hold at once, the counter takes the lowest price and
-- the highest discount.
CREATE TABLE ARTICLE_PROMOTIONS (
    ID                             INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID                     INTEGER REFERENCES ARTICLE ON DELETE CASCADE,
    START_DATE                     TIMESTAMP,
    END_DATE                       TIMESTAMP,
    PROMOTION_SALE_PRICE           NUMERIC(18,4),  -- 0 = none
    DISCOUNT_PERCENT               DOUBLE PRECISION,
    IS_S_PR_LIMITTED_TO_SUPP_PRICE FLAG,           -- not below the supplier's price with VAT
    IS_HARD_DISCOUNT_PERCENT       FLAG            -- instead of the customer's discounts, not beside them
);
CREATE SEQUENCE ARTICLE_PROMOTIONS_ID;

-- A promotion that comes back every week or day. The program inserts rows without naming columns.
CREATE TABLE ARTICLE_REPEAT_PROM (
    ID               INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,
    PROMOTION_PARAMS BLOB SUB_TYPE TEXT  -- lines of name=value
);

-- Signs in names that colour an article in lists.
CREATE TABLE ARTICLE_MARK_COLOR (
    ID         INTEGER NOT NULL PRIMARY KEY,
    MARK_SIGNS VARCHAR(200),
    MARK_COLOR VARCHAR(20)  -- red,green,blue
);
CREATE SEQUENCE ARTICLE_MARK_COLOR_ID;

-- Articles that the chain has locked: nothing may move them.
CREATE TABLE ARTICLE_CENTRAL_LOCK (
    ID                INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,
    IS_CENTRAL_LOCKED FLAG
);

-- The same under a second name that some queries use.
CREATE VIEW ARTICLE_CENTRAL_LOCKED AS SELECT ID, IS_CENTRAL_LOCKED FROM ARTICLE_CENTRAL_LOCK;

CREATE TABLE N_DOCTOR_SPECIALTY (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(255)
);

-- One row for each practice that a doctor works at.
CREATE TABLE DOCTOR (
    ID           INTEGER NOT NULL PRIMARY KEY,
    UIN          VARCHAR(20),  -- ten digits
    PRACTICE_NO  VARCHAR(10),
    NAME         VARCHAR(100),
    EGN          VARCHAR(20),
    ADDRESS      VARCHAR(255),
    TEL          VARCHAR(50),
    SPECIALTY_ID INTEGER
);
CREATE SEQUENCE DOCTOR_ID;
CREATE INDEX DOCTOR_UIN_PRACTICE_NO ON DOCTOR (UIN, PRACTICE_NO);
CREATE INDEX DOCTOR_UPPER_NAME ON DOCTOR COMPUTED BY (UPPER(NAME));

-- Practices that the fund knows.
CREATE TABLE DOCTOR_PRACTICE (
    ID        INTEGER NOT NULL PRIMARY KEY,
    IS_ACTIVE FLAG,
    NUMBER    VARCHAR(10),
    NAME      VARCHAR(200)
);
CREATE SEQUENCE DOCTOR_PRACTICE_ID;
CREATE INDEX DOCTOR_PRACTICE_NUMBER ON DOCTOR_PRACTICE (NUMBER);

-- Diagnoses by their ICD-10 code (MKB).
CREATE TABLE DISEASE (
    ID         INTEGER NOT NULL PRIMARY KEY,
    MKB        VARCHAR(10),
    NAME       VARCHAR(500),
    IS_ACTIVE  FLAG,
    IS_CHRONIC FLAG
);
CREATE SEQUENCE DISEASE_ID;
CREATE INDEX DISEASE_MKB ON DISEASE (MKB);
