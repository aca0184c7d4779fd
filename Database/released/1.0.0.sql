-- Users and their rights, locks between workstations, named settings, stored files, logs.

-- Yes or no; null counts as no.
CREATE DOMAIN FLAG AS CHAR(1) CHECK (VALUE IS NULL OR VALUE IN ('T', 'F'));

-- Holds one row, for queries that need no table.
CREATE TABLE DUMMY (
    ID INTEGER
);

-- What only one workstation may do at a time. A unit of work locks the row itself until it ends.
-- SP_LOCK_RESOURCE marks in the row those locks that outlast a commit, and those of other programs. Each kind
-- of lock excludes the other.
CREATE TABLE LOCKS (
    ID            INTEGER NOT NULL PRIMARY KEY,
    IS_LOCKED     FLAG DEFAULT 'F' NOT NULL,
    CONNECTION_ID BIGINT,        -- the connection that holds it
    WORKSTATION   VARCHAR(255),  -- its computer; null when the database is on the same one
    USER_ID       INTEGER,       -- who was logged in there
    LOCK_TIME     TIMESTAMP
);

-- The last unit of work of each run of the program, committed together with it. When the answer to a commit
-- gets lost, the program finds out here whether the commit was carried out.
CREATE TABLE LAST_UNIT (
    PROGRAM BIGINT NOT NULL PRIMARY KEY,
    UNIT    BIGINT NOT NULL
);

-- Settings of the whole pharmacy by name; the program adds a missing one with its default.
CREATE TABLE TVN_ENV_VARS (
    ID        INTEGER NOT NULL PRIMARY KEY,
    VAR_NAME  VARCHAR(255),
    VAR_VALUE VARCHAR(8000),  -- dates as dd.MM.yyyy, numbers with a point, yes and no as T and F
    UNIQUE (VAR_NAME)
);
CREATE SEQUENCE TVN_ENV_VARS_ID;

-- Users, and the groups that they belong to. A group has no password.
CREATE TABLE APP_USER (
    ID       INTEGER NOT NULL PRIMARY KEY,
    NAME     VARCHAR(100),
    GROUP_ID INTEGER REFERENCES APP_USER,
    PWD      VARCHAR(255) CHARACTER SET OCTETS,  -- scrambled; any bytes
    SEC      INTEGER,                            -- check value
    USER_UIN VARCHAR(20),                        -- number of the pharmacist
    PWD2     VARCHAR(255) CHARACTER SET OCTETS,
    COMMENT  VARCHAR(255)
);
CREATE SEQUENCE APP_USER_ID;
CREATE INDEX APP_USER_NAME ON APP_USER (NAME);

-- What can be allowed, as a tree. The program inserts rows without naming columns.
CREATE TABLE OBJECT (
    ID        INTEGER NOT NULL PRIMARY KEY,
    PARENT_ID INTEGER REFERENCES OBJECT,
    NAME      VARCHAR(255),
    COMMENT   VARCHAR(255),
    SEC       INTEGER  -- check value
);
CREATE SEQUENCE OBJECT_ID;

-- Who may do what. The program inserts rows without naming columns.
CREATE TABLE LICENCE (
    ID           INTEGER NOT NULL PRIMARY KEY,
    USER_ID      INTEGER REFERENCES APP_USER ON DELETE CASCADE,
    OBJECT_ID    INTEGER REFERENCES OBJECT ON DELETE CASCADE,
    IS_GRANTED   FLAG,     -- F takes away what a group grants
    PERIOD_START TIMESTAMP,
    PERIOD_END   TIMESTAMP,
    DESCRIPTION  VARCHAR(255),
    SEC          INTEGER,  -- check value
    UNIQUE (USER_ID, OBJECT_ID)
);
CREATE SEQUENCE LICENCE_ID;

-- Who worked when.
CREATE TABLE LOGIN_INFO (
    ID          INTEGER NOT NULL PRIMARY KEY,
    LOGIN_TIME  TIMESTAMP,
    LOGOUT_TIME TIMESTAMP,
    USER_ID     INTEGER
);
CREATE SEQUENCE LOGIN_INFO_ID;
CREATE INDEX LOGIN_INFO_USER ON LOGIN_INFO (USER_ID);

-- Last start and end of the program on each workstation.
CREATE TABLE LOGIN_STATS (
    RN          VARCHAR(50) NOT NULL PRIMARY KEY,  -- serial number of its cash register
    LOGIN_TIME  TIMESTAMP,
    LOGOUT_TIME TIMESTAMP
);

-- Files kept for the exchange with the fund, packed: 32-bit size, then a zlib stream.
CREATE TABLE FILE_STORE (
    ID          INTEGER NOT NULL PRIMARY KEY,
    FILE_ID     VARCHAR(500),
    FILE_DATA   BLOB SUB_TYPE BINARY,
    MODIFY_DATE TIMESTAMP
);
CREATE SEQUENCE FILE_STORE_ID;

-- Patches that were tried on this database.
CREATE TABLE TVN_AUTO_PATCHER (
    PATCH_NAME    VARCHAR(100) NOT NULL PRIMARY KEY,
    APPLIED       FLAG,     -- T also when it was given up
    DATE_EXECUTED TIMESTAMP,
    ERROR         VARCHAR(1000)
);
COMMIT;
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
COMMIT;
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
COMMIT;
-- Customers, patients and their invoice data; cards, groups, personal-data records.

CREATE TABLE CUSTOMER_GROUP (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    NAME                  VARCHAR(100),
    DEFAULT_DISCOUNT      DOUBLE PRECISION,
    DEFAULT_DISCOUNT_NZOK DOUBLE PRECISION
);
CREATE SEQUENCE CUSTOMER_GROUP_ID;

CREATE TABLE CUSTOMER_REGION (
    ID       INTEGER NOT NULL PRIMARY KEY,
    NAME     VARCHAR(100),
    GROUP_ID INTEGER  -- the region around it
);
CREATE SEQUENCE CUSTOMER_REGION_ID;
CREATE INDEX CUSTOMER_REGION_GROUP ON CUSTOMER_REGION (GROUP_ID);

CREATE TABLE N_CUSTOMER_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

-- The program inserts rows without naming columns.
CREATE TABLE VETERAN_GROUP (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    NAME                  VARCHAR(100),
    DEFAULT_DISCOUNT      DOUBLE PRECISION,
    SKIP_REQ_TICKET_PRINT FLAG,     -- receipt only on request
    NHIF_CATEGORY         INTEGER   -- 1 veterans, 2 war invalids, 3 those who suffered in a war
);
CREATE SEQUENCE VETERAN_GROUP_ID;

-- Substances that veterans get.
CREATE TABLE VETERAN_GENERICA (
    ID       INTEGER NOT NULL PRIMARY KEY,
    GENERICA VARCHAR(255),
    UNIQUE (GENERICA)
);
CREATE SEQUENCE VETERAN_GENERICA_ID;

-- Everybody whom the pharmacy serves: 1 is whoever buys without a name, 0 and below are no real people.
CREATE TABLE CUSTOMER (
    ID                 INTEGER NOT NULL PRIMARY KEY,
    NAME               VARCHAR(200),
    ADDRESS            VARCHAR(255),
    BARCODE            VARCHAR(50),       -- of the card
    DISCOUNT           DOUBLE PRECISION,  -- per cent; a surcharge when below 0
    SOCIAL_STATUS      VARCHAR(100),
    NUMBER_OF_CHILDREN VARCHAR(50),
    DIAGNOSIS          VARCHAR(500),
    DESCRIPTION        VARCHAR(2000)
);
CREATE SEQUENCE CUSTOMER_ID;
CREATE INDEX CUSTOMER_BARCODE ON CUSTOMER (BARCODE);
CREATE INDEX CUSTOMER_NAME ON CUSTOMER (NAME);
CREATE INDEX CUSTOMER_UPPER_NAME ON CUSTOMER COMPUTED BY (UPPER(NAME));

-- More about a customer.
CREATE TABLE CUSTOMER_ADD (
    ID                   INTEGER NOT NULL PRIMARY KEY REFERENCES CUSTOMER ON DELETE CASCADE,
    IS_VETERAN           FLAG,
    VETERAN_DISCOUNT     DOUBLE PRECISION,
    VETERAN_BOOKLET_NO   VARCHAR(50),
    VETERAN_GROUP_ID     INTEGER REFERENCES VETERAN_GROUP,
    CUSTOMER_REMARK      VARCHAR(200),
    SHIPMENT_ADDRESS     VARCHAR(200),
    IS_INNER_CUSTOMER    FLAG,
    EMAIL_ACCOUNT        VARCHAR(100),
    VETERAN_BOOKLET_DATE DATE,
    TELK_RESOLUTION_NO   VARCHAR(50),  -- of the medical board that found the disability
    TELK_RESOLUTION_DATE DATE,
    DISAB_PERCENT        DOUBLE PRECISION,
    VET_CERTIFICATE_NO   VARCHAR(50),
    VET_CERTIFICATE_DATE DATE,
    CUSTOMER_REGION_ID   INTEGER,
    CUSTOMER_TYPE_ID     INTEGER,
    CUSTOMER_GROUP_ID    INTEGER,
    GDPR_AGREEMENT       FLAG,         -- consent
    GDPR_MODIFIER        INTEGER,      -- user who noted it
    GDPR_MODIFY_DATE     TIMESTAMP
);
CREATE INDEX CUSTOMER_ADD_CUSTOMER_GROUP ON CUSTOMER_ADD (CUSTOMER_GROUP_ID);

-- What to write on a customer's invoices.
CREATE TABLE INVOICE (
    ID                      INTEGER NOT NULL PRIMARY KEY REFERENCES CUSTOMER ON DELETE CASCADE,
    BULSTAT                 VARCHAR(30),
    COMPANY_NAME            VARCHAR(255),
    COMPANY_ADDRESS         VARCHAR(255),
    TAX_NO                  VARCHAR(30),
    RECIPIENT_NAME          VARCHAR(200),
    RECIPIENT_PASSPORT_NO   VARCHAR(100),  -- identity card; for firms the licence
    RECIPIENT_PASSPORT_DATE TIMESTAMP,
    RECIPIENT_EGN           VARCHAR(20),
    MOL                     VARCHAR(200),
    VAT_ID                  VARCHAR(30)
);
CREATE INDEX INVOICE_RECIPIENT_EGN ON INVOICE (RECIPIENT_EGN);

CREATE TABLE N_PATIENT_MATERNITY_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

-- A customer who brings prescriptions.
CREATE TABLE PATIENT (
    ID                INTEGER NOT NULL PRIMARY KEY REFERENCES CUSTOMER ON DELETE CASCADE,
    EGN               VARCHAR(20),  -- personal number; 0000000000 for foreigners
    TEL               VARCHAR(50),
    BARCODE_BOOK      VARCHAR(50),  -- of the prescription booklet
    DISCOUNT_NZOK     DOUBLE PRECISION,
    MATERNITY_TYPE_ID INTEGER,
    BOOKLET_NO        VARCHAR(20)
);
CREATE INDEX PATIENT_EGN ON PATIENT (EGN);
CREATE INDEX PATIENT_BARCODE_BOOK ON PATIENT (BARCODE_BOOK);

-- Who insures a patient from another country of the EU. The program inserts rows without naming columns.
CREATE TABLE PATIENT_EU_INFO (
    ID                 INTEGER NOT NULL PRIMARY KEY REFERENCES CUSTOMER ON DELETE CASCADE,
    COUNTRY_CODE       VARCHAR(10),
    COUNTRY_ID_NO      VARCHAR(50),  -- number of the insurer
    CERTIFICATE_TYPE   VARCHAR(50),  -- name from N_CERTIFICATE_DOC_TYPE
    ISSUE_DATE         DATE,
    VALID_FROM_DATE    DATE,
    VALID_TO_DATE      DATE,         -- from 2200 on: without end
    CERTIFICATE_NUMBER VARCHAR(50),
    PERSONAL_ID_NO     VARCHAR(50),
    FIRST_NAME         VARCHAR(100),
    MIDDLE_NAME        VARCHAR(100),
    LAST_NAME          VARCHAR(100),
    BIRTH_DATE         DATE,
    SEX                INTEGER       -- 0 male, 1 female
);

CREATE TABLE PATIENT_BOOKLET (
    ID         INTEGER NOT NULL PRIMARY KEY,
    PATIENT_ID INTEGER,
    BOOKLET_NO VARCHAR(20)  -- 7 digits
);
CREATE SEQUENCE PATIENT_BOOKLET_ID;
CREATE INDEX PATIENT_BOOKLET_PATIENT ON PATIENT_BOOKLET (PATIENT_ID);

CREATE TABLE PATIENT_DISEASE (
    ID         INTEGER NOT NULL PRIMARY KEY,
    PATIENT_ID INTEGER,
    MKB        VARCHAR(10)
);
CREATE SEQUENCE PATIENT_DISEASE_ID;
CREATE INDEX PATIENT_DISEASE_PATIENT ON PATIENT_DISEASE (PATIENT_ID);

-- What the fund has approved for a patient.
CREATE TABLE PATIENT_PROTOCOL (
    ID               INTEGER NOT NULL PRIMARY KEY,
    PATIENT_ID       INTEGER,
    PROTOCOL_NO      VARCHAR(100),
    BEGIN_DATE       DATE,
    END_DATE         DATE,
    ALLOWED_QUANTITY INTEGER  -- 0 = no limit
);
CREATE SEQUENCE PATIENT_PROTOCOL_ID;
CREATE INDEX PATIENT_PROTOCOL_PATIENT ON PATIENT_PROTOCOL (PATIENT_ID);

-- Papers that prove an insurance in the EU.
CREATE TABLE N_CERTIFICATE_DOC_TYPE (
    ID          INTEGER NOT NULL PRIMARY KEY,
    NAME        VARCHAR(100),
    DESCRIPTION VARCHAR(255),
    IS_ACTIVE   FLAG
);

CREATE TABLE N_ISO_COUNTRY_CODE (
    ID           INTEGER NOT NULL PRIMARY KEY,
    COUNTRY_CODE VARCHAR(10),
    COUNTRY_NAME VARCHAR(100)
);

CREATE TABLE CUSTOMER_FILES (
    ID            INTEGER NOT NULL PRIMARY KEY,
    CUSTOMER_ID   INTEGER REFERENCES CUSTOMER ON DELETE CASCADE,
    NAME          VARCHAR(100),
    DESCRIPTION   VARCHAR(200),
    FILE_SIZE     VARCHAR(20),  -- as text: 12.34kB
    UPLOAD_DATE   TIMESTAMP,
    UPLOADED_FILE BLOB SUB_TYPE BINARY,
    FILE_NAME     VARCHAR(255)
);
CREATE SEQUENCE CUSTOMER_FILES_ID;

-- Kinds of cards, told apart by how their barcode begins.
CREATE TABLE CUSTOMER_CARD_TYPE (
    ID             INTEGER NOT NULL PRIMARY KEY,
    BARCODE_PREFIX VARCHAR(20),
    DISPLAY_NAME   VARCHAR(100)
);
CREATE SEQUENCE CUSTOMER_CARD_TYPE_ID;

CREATE TABLE CUST_CARD_GROUP_DISCOUNT (
    ID           INTEGER NOT NULL PRIMARY KEY,
    CARD_TYPE_ID INTEGER REFERENCES CUSTOMER_CARD_TYPE ON DELETE CASCADE,
    GROUP_ID     INTEGER,
    DISCOUNT     DOUBLE PRECISION,
    UNIQUE (CARD_TYPE_ID, GROUP_ID)
);
CREATE SEQUENCE CUST_CARD_GROUP_DISCOUNT_ID;

CREATE TABLE CUST_GROUP_ARTICLE (
    ID                INTEGER NOT NULL PRIMARY KEY,
    CUSTOMER_GROUP_ID INTEGER REFERENCES CUSTOMER_GROUP ON DELETE CASCADE,
    ARTICLE_ID        INTEGER NOT NULL REFERENCES ARTICLE ON DELETE CASCADE,
    DISCOUNT          DOUBLE PRECISION,
    UNIQUE (CUSTOMER_GROUP_ID, ARTICLE_ID)
);
CREATE SEQUENCE CUST_GROUP_ARTICLE_ID;

-- Who added, changed or deleted which customer's personal data. The rows outlive the customer.
CREATE TABLE GDPR_EVENT (
    ID          INTEGER NOT NULL PRIMARY KEY,
    EVENT_DATE  TIMESTAMP,
    USER_ID     INTEGER,
    CUSTOMER_ID INTEGER,
    ACTION_TYPE INTEGER  -- 1 made, 2 changed, 3 deleted
);
CREATE SEQUENCE GDPR_EVENT_ID;

-- Warnings shown about customers without consent.
CREATE TABLE GDPR_POPUP (
    ID         INTEGER NOT NULL PRIMARY KEY,
    USER_ID    INTEGER,
    POPUP_DATE TIMESTAMP,
    INFO       INTEGER  -- number of such customers
);
CREATE SEQUENCE GDPR_POPUP_ID;

-- How the rules on personal data stand with each real customer. GDPR_STATUS: 0 he has data here that need a
-- consent, but hasn't given it; 1 he has neither; 2 he has consented.
CREATE VIEW CUSTOMER_CONSENT (CUSTOMER_ID, GDPR_PROPS_COUNT, NZOK_PROPS_COUNT, HAS_EGN_DATA, AGREEMENT, GDPR_STATUS) AS
SELECT ID, PERSONAL, OF_FUND, HAS_EGN, AGREEMENT, IIF(AGREEMENT = 'T', 2, IIF(PERSONAL > 0, 0, 1))
FROM (SELECT C.ID,
             IIF(C.SOCIAL_STATUS <> '', 1, 0) + IIF(C.NUMBER_OF_CHILDREN <> '', 1, 0) + IIF(C.DIAGNOSIS <> '', 1, 0)
                 + IIF(P.TEL <> '', 1, 0) + IIF(I.RECIPIENT_NAME <> '', 1, 0) + IIF(I.RECIPIENT_EGN <> '', 1, 0)
                 + IIF(A.SHIPMENT_ADDRESS <> '', 1, 0) + IIF(A.EMAIL_ACCOUNT <> '', 1, 0)
                 + IIF(A.CUSTOMER_REGION_ID IS NULL, 0, 1) PERSONAL,
             IIF(P.EGN <> '', 1, 0) + IIF(P.BOOKLET_NO <> '', 1, 0) + IIF(P.BARCODE_BOOK <> '', 1, 0) OF_FUND,
             IIF(P.EGN <> '', 'T', 'F') HAS_EGN,
             COALESCE(A.GDPR_AGREEMENT, 'F') AGREEMENT
      FROM CUSTOMER C
      LEFT JOIN PATIENT P ON P.ID = C.ID
      LEFT JOIN INVOICE I ON I.ID = C.ID
      LEFT JOIN CUSTOMER_ADD A ON A.ID = C.ID
      WHERE C.ID > 1);
COMMIT;
-- Deliveries and their lots: the stock. Papers and payments of suppliers, price lists.

-- The types of delivery, which are also the stores: free sale, the fund, consignment.
CREATE TABLE N_DELIVERY_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

CREATE TABLE N_DEL_PAYMENT_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

CREATE TABLE DELIVERY (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    DEL_TYPE_ID         INTEGER NOT NULL,
    DEL_DATE            TIMESTAMP NOT NULL,
    DOCUMENT_NO         INTEGER,      -- counts within DEL_TYPE_ID
    INVOICE_NO          VARCHAR(50),  -- of the supplier
    SUPPLIER_ID         INTEGER NOT NULL REFERENCES SUPPLIER,
    USER_ID             INTEGER,
    IS_TAXED            FLAG,         -- the supplier charges VAT
    INVOICE_DATE        DATE,
    REMARK              VARCHAR(2000),
    PAYMENT_DATE        DATE,         -- due date; the day of DEL_DATE = paid at once
    SUPPLIER_DISCOUNT   DOUBLE PRECISION,
    IS_REBATE           FLAG,         -- discounts are given back later
    SPECIAL_FORM_NO     VARCHAR(20),  -- for controlled drugs
    SPECIAL_FORM_DATE   TIMESTAMP,
    TOTAL_BUY_PRICE     NUMERIC(18,4),
    TOTAL_BUY_PRICE_VAT NUMERIC(18,4),
    REBATE_AMOUNT       NUMERIC(18,4),
    DEL_PAYMENT_TYPE_ID INTEGER,
    SENDER_NAME         VARCHAR(200),  -- with the next two: the supplier's firm as it was then; null = as it is now
    SENDER_BULSTAT      VARCHAR(30),
    SENDER_VAT_ID       VARCHAR(20),
    IS_FROM_OWN_FIRM    FLAG,          -- null = compare the present company numbers
    UNIQUE (DEL_TYPE_ID, DOCUMENT_NO) USING DESCENDING INDEX DELIVERY_DOCUMENT_NO
);
CREATE SEQUENCE DELIVERY_ID;
CREATE INDEX DELIVERY_DEL_DATE ON DELIVERY (DEL_DATE);
CREATE INDEX DELIVERY_SUPPLIER_INVOICE_NO ON DELIVERY (SUPPLIER_ID, INVOICE_NO);

-- The sender of each delivery as he was then. Goods from the pharmacy's own firm were not bought.
CREATE VIEW DELIVERY_SENDER (ID, SUPPLIER_ID, NAME, BULSTAT, VAT_ID, IS_OWN_FIRM) AS
SELECT D.ID, S.ID, COALESCE(D.SENDER_NAME, S.NAME), IIF(D.SENDER_NAME IS NULL, S.BULSTAT, D.SENDER_BULSTAT),
       IIF(D.SENDER_NAME IS NULL, S.VAT_ID, D.SENDER_VAT_ID),
       COALESCE(D.IS_FROM_OWN_FIRM = 'T', S.BULSTAT = (SELECT NULLIF(MAX(BULSTAT), '') FROM COMPANY_DATA), FALSE)
FROM DELIVERY D
LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID;

-- Who released the lines of a delivery that had been held back from sale.
CREATE TABLE DELIVERY_AUTHORIZATION (
    ID      INTEGER NOT NULL PRIMARY KEY REFERENCES DELIVERY ON DELETE CASCADE,
    USER_ID INTEGER,
    REMARK  VARCHAR(200)
);

-- A maker's batch of an article.
CREATE TABLE PARCEL (
    ID          INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID  INTEGER NOT NULL REFERENCES ARTICLE,
    IS_BLOCKED  FLAG DEFAULT 'F' NOT NULL,     -- none of it may be sold
    PARCEL_NO   VARCHAR(50),
    BATCH       VARCHAR(50),  -- PARCEL_NO in the spelling of FN_BATCH, kept by a trigger
    EXPIRY_DATE DATE
);
CREATE SEQUENCE PARCEL_ID;
CREATE INDEX PARCEL_ARTICLE_PARCEL_NO ON PARCEL (ARTICLE_ID, PARCEL_NO);
CREATE INDEX PARCEL_ARTICLE_BATCH ON PARCEL (ARTICLE_ID, BATCH);

-- A line of a delivery and at the same time a lot: what is left of all lots is the stock. Prices are for a
-- pack, with VAT.
CREATE TABLE DELIVERY_ITEM (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    DELIVERY_ID         INTEGER NOT NULL REFERENCES DELIVERY,
    PARCEL_ID           INTEGER NOT NULL REFERENCES PARCEL,
    ARTICLEID           INTEGER NOT NULL,        -- the parcel's article, kept by a trigger
    QUANTITY_LEFT       INTEGER NOT NULL,
    IS_NOT_FOR_SALE     FLAG,           -- held back
    SALE_PRICE          NUMERIC(18,4) NOT NULL,
    BUY_PRICE           NUMERIC(18,4) NOT NULL,
    SUPPLIER_UNIT_PRICE NUMERIC(18,4),  -- before discount and VAT
    VAT                 DOUBLE PRECISION,
    SHELF_ID            INTEGER,
    QUANTITY            INTEGER NOT NULL,
    MEASURE_ID          INTEGER,        -- in which the line was entered; -1 = none
    SUPPLIER_DISCOUNT   DOUBLE PRECISION,
    OVERRATE            DOUBLE PRECISION,
    CERTIFICATE_NO      VARCHAR(50),
    CERTIFICATE_DATE    DATE,
    STICKER             VARCHAR(20),    -- of the wholesaler whose sticker is on the packs
    REBATE              DOUBLE PRECISION,
    CONSTRAINT LOT_NOT_OVERDRAWN CHECK (QUANTITY_LEFT >= MINVALUE(QUANTITY, 0))  -- opening stock may come in below 0
);
CREATE SEQUENCE DELIVERY_ITEM_ID;
CREATE INDEX DELIVERY_ITEM_SHELF ON DELIVERY_ITEM (SHELF_ID);
CREATE INDEX DELIVERY_ITEM_ARTICLE_LEFT ON DELIVERY_ITEM (ARTICLEID, QUANTITY_LEFT);

-- A lot with its batch, its delivery and who supplied it.
CREATE VIEW LOT AS
SELECT
    L.ID, L.ARTICLEID AS ARTICLE_ID, L.QUANTITY, L.QUANTITY_LEFT, L.IS_NOT_FOR_SALE, L.SALE_PRICE, L.BUY_PRICE, L.VAT, L.SHELF_ID,
    L.STICKER, L.PARCEL_ID, P.PARCEL_NO, P.EXPIRY_DATE, P.IS_BLOCKED,
    L.DELIVERY_ID, D.DEL_TYPE_ID, D.DEL_DATE, D.DOCUMENT_NO, D.INVOICE_NO, D.INVOICE_DATE,
    D.SUPPLIER_ID, S.NAME AS SUPPLIER_NAME, S.STICKER AS SUPPLIER_STICKER, S.BULSTAT AS SUPPLIER_BULSTAT
FROM DELIVERY_ITEM L
JOIN PARCEL P ON P.ID = L.PARCEL_ID
JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID;

-- Lots that somebody has checked.
CREATE TABLE DELIVERY_ITEM_CHECK (
    ID INTEGER NOT NULL PRIMARY KEY REFERENCES DELIVERY_ITEM ON DELETE CASCADE
);

CREATE TABLE DELIVERY_PAYMENT (
    ID               INTEGER NOT NULL PRIMARY KEY,
    DOCUMENT_ID      INTEGER NOT NULL,
    DOCUMENT_TYPE_ID INTEGER NOT NULL,        -- 1 DELIVERY, 2 INV_COR, 3 SUPPLIER_INV_COR, 4 PRODUCER_COMPENSATION
    PAYMENT_DATE     DATE,
    AMOUNT           NUMERIC(18,4) NOT NULL,  -- below 0 for credits
    PAYMENT_TYPE_ID  INTEGER
);
CREATE SEQUENCE DELIVERY_PAYMENT_ID;
CREATE INDEX DELIVERY_PAYMENT_DOCUMENT ON DELIVERY_PAYMENT (DOCUMENT_TYPE_ID, DOCUMENT_ID);
CREATE INDEX DELIVERY_PAYMENT_DATE ON DELIVERY_PAYMENT (PAYMENT_DATE);

-- The payments for deliveries only.
CREATE VIEW PAYMENT AS
SELECT ID, DOCUMENT_ID AS DELIVERY_ID, PAYMENT_DATE, AMOUNT FROM DELIVERY_PAYMENT WHERE DOCUMENT_TYPE_ID = 1;

-- Changes of sale prices.
CREATE TABLE SALE_PRICE_COR (
    ID            INTEGER NOT NULL PRIMARY KEY,
    USER_ID       INTEGER,
    DOCUMENT_NO   INTEGER,
    DOCUMENT_DATE TIMESTAMP,
    REMARK        VARCHAR(2000),
    UNIQUE (DOCUMENT_NO)
);
CREATE SEQUENCE SALE_PRICE_COR_ID;

CREATE TABLE SALE_PRICE_COR_ITEM (
    ID                INTEGER NOT NULL PRIMARY KEY,
    SALE_PRICE_COR_ID INTEGER NOT NULL REFERENCES SALE_PRICE_COR ON DELETE CASCADE,
    DELIVERY_ITEM_ID  INTEGER NOT NULL,
    QUANTITY_LEFT     INTEGER NOT NULL,
    OLD_SALE_PRICE    NUMERIC(18,4) NOT NULL,
    NEW_SALE_PRICE    NUMERIC(18,4) NOT NULL
);
CREATE SEQUENCE SALE_PRICE_COR_ITEM_ID;
CREATE INDEX SPCI_DELIVERY_ITEM ON SALE_PRICE_COR_ITEM (DELIVERY_ITEM_ID);

-- Credit notes of suppliers over a sum, not over goods.
CREATE TABLE SUPPLIER_INV_COR (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    DOCUMENT_NO         INTEGER,
    DOCUMENT_DATE       DATE,
    SUPPLIER_ID         INTEGER REFERENCES SUPPLIER,
    INVOICE_NO          VARCHAR(20),
    INVOICE_DATE        DATE,
    NOTE                VARCHAR(200),
    AMOUNT              NUMERIC(18,4),
    DEL_PAYMENT_TYPE_ID INTEGER,
    DEL_TYPE_ID         INTEGER,
    USER_ID             INTEGER,
    UNIQUE (DEL_TYPE_ID, DOCUMENT_NO)
);
CREATE SEQUENCE SUPPLIER_INV_COR_ID;

-- Money back from a producer for what was sold in a period.
CREATE TABLE PRODUCER_COMPENSATION (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    DOCUMENT_NO         INTEGER,
    DOCUMENT_DATE       DATE,
    START_DATE          DATE,
    END_DATE            DATE,
    PRODUCER_ID         INTEGER REFERENCES PRODUCER,
    INVOICE_NO          VARCHAR(20),
    INVOICE_DATE        DATE,
    NOTE                VARCHAR(200),
    AMOUNT              NUMERIC(18,4),
    DEL_PAYMENT_TYPE_ID INTEGER,
    DEL_TYPE_ID         INTEGER,
    USER_ID             INTEGER,
    UNIQUE (DEL_TYPE_ID, DOCUMENT_NO)
);
CREATE SEQUENCE PRODUCER_COMPENSATION_ID;

-- Price lists of suppliers.
CREATE TABLE ARTICLE_SUPPLIER (
    ID                       INTEGER NOT NULL PRIMARY KEY,
    SUPPLIER_ID              INTEGER REFERENCES SUPPLIER ON DELETE CASCADE,
    NAME                     VARCHAR(255),
    PRICE                    NUMERIC(18,4),
    DISCOUNT                 DOUBLE PRECISION,
    PRICE_WITH_DISCOUNT      NUMERIC(18,4),
    SUPPLIER_CODE            VARCHAR(50),
    NZOK_PRICE               NUMERIC(18,4),
    NZOK_DISCOUNT            DOUBLE PRECISION,
    NZOK_PRICE_WITH_DISCOUNT NUMERIC(18,4),
    NZOK_CODE                VARCHAR(10),
    PRODUCER_NAME            VARCHAR(300)
);
CREATE SEQUENCE ARTICLE_SUPPLIER_ID;
CREATE INDEX ARTICLE_SUPPLIER_CODE ON ARTICLE_SUPPLIER (SUPPLIER_ID, SUPPLIER_CODE);

-- Which column of a supplier's price list holds what.
CREATE TABLE SUPPLIER_PRICELIST_FORMATS (
    ID                       INTEGER NOT NULL PRIMARY KEY REFERENCES SUPPLIER ON DELETE CASCADE,  -- the supplier
    NAME                     VARCHAR(300),
    CODE                     VARCHAR(300),
    PRODUCER                 VARCHAR(300),
    PRICE                    VARCHAR(300),
    DISCOUNT                 VARCHAR(300),
    PRICE_WITH_DISCOUNT      VARCHAR(300),
    NZOK_CODE                VARCHAR(300),
    NZOK_PRICE               VARCHAR(300),
    NZOK_DISCOUNT            VARCHAR(300),
    NZOK_PRICE_WITH_DISCOUNT VARCHAR(300),
    USE_NZOK_PRICE_LINE      FLAG,                          -- the fund's prices stand in rows of their own
    NZOK_PRICE_LINE          VARCHAR(300),                  -- column that marks such a row
    NZOK_PRICE_LINE_VALUE    VARCHAR(100),
    CSV_DELIMITER            VARCHAR(5),                    -- t = tab
    REMOVE_QUOTING_SYMBOLS   FLAG,
    LAST_PRICELIST_UPDATE    TIMESTAMP
);

-- Deliveries that the program made to cover goods sold before they were entered.
CREATE TABLE Z_AUTOGEN_DELIVERY (
    ID           INTEGER NOT NULL PRIMARY KEY,
    DELIVERY_ID  INTEGER,
    AUTOGEN_DATE DATE,
    DEL_TYPE_ID  INTEGER,
    GEN_TYPE_ID  INTEGER
);
CREATE SEQUENCE Z_AUTOGEN_DELIVERY_ID;
CREATE INDEX Z_AUTOGEN_DELIVERY_AUTOGEN_DATE ON Z_AUTOGEN_DELIVERY (AUTOGEN_DATE);

CREATE TABLE Z_AUTOGEN_DELIVERY_ITEM (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    Z_AUTOGEN_DELIVERY_ID INTEGER NOT NULL REFERENCES Z_AUTOGEN_DELIVERY ON DELETE CASCADE,
    USER_ID               INTEGER,
    GENERATION_DATE       TIMESTAMP,
    DELIVERY_ITEM_ID      INTEGER NOT NULL,
    QUANTITY              INTEGER NOT NULL,
    BUY_PRICE             NUMERIC(18,4) NOT NULL,
    SALE_PRICE            NUMERIC(18,4) NOT NULL
);
CREATE SEQUENCE Z_AUTOGEN_DELIVERY_ITEM_ID;

-- Recovery files of workstations whose document has been saved.
-- A row stays until the workstation has deleted its file.
CREATE TABLE SAVED_FILE (
    DIGEST      VARCHAR(64) NOT NULL PRIMARY KEY,  -- SHA-256 of its content
    DOCUMENT_NO INTEGER NOT NULL                   -- the number that the document got
);
COMMIT;
-- Sales of every kind, their payments and credit notes.

CREATE TABLE N_PAYMENT_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

-- Sales of every kind. A row with the same ID in PRESCRIPTION, DRUG_SALE, VETERAN_SALE or PRESCRIPTION_SALE
-- tells the kind.
CREATE TABLE SALE (
    ID                INTEGER NOT NULL PRIMARY KEY,
    SALE_TYPE_ID      INTEGER NOT NULL,           -- 1 free sale of any kind, 2 paid by the fund
    SALE_DATE         TIMESTAMP NOT NULL,
    DOCUMENT_NO       INTEGER,           -- counts within SALE_TYPE_ID
    CUSTOMER_ID       INTEGER,
    USER_ID           INTEGER,
    PAYMENT_TYPE_ID   INTEGER,
    IS_TICKET_PRINTED FLAG,
    INVOICE_NO        BIGINT,
    DISCOUNT          DOUBLE PRECISION,  -- of the whole sale, in per cent; a surcharge when below 0
    DISCOUNT_METHOD   INTEGER,           -- 1 multiplies by 1 - d, else divides by 1 + d
    IS_TAXED          FLAG,
    INVOICE_DATE      TIMESTAMP,
    PAYMENT_DATE      DATE,              -- due date
    MODIFIED_DATE     TIMESTAMP,
    ENTRY_KEY         BIGINT,            -- random; after a crash the workstation finds its own sale by it
    INVOICE_TOTAL     NUMERIC(18,2),     -- with the next: as issued; null without an invoice number
    INVOICE_TAX_BASE  NUMERIC(18,2),
    ROUNDING          SMALLINT           -- the settings by which it was rounded, as bits (ESaleRounding); null: none
);
CREATE SEQUENCE SALE_ID;
CREATE INDEX SALE_CUSTOMER ON SALE (CUSTOMER_ID, SALE_DATE);
CREATE INDEX SALE_SALE_DATE ON SALE (SALE_DATE);
CREATE DESCENDING INDEX SALE_USER ON SALE (USER_ID, ID);
CREATE DESCENDING INDEX SALE_SALE_TYPE_DOCUMENT_NO ON SALE (SALE_TYPE_ID, DOCUMENT_NO);
CREATE INDEX SALE_INVOICE_NO ON SALE (INVOICE_NO);
CREATE UNIQUE INDEX SALE_ENTRY_KEY ON SALE (ENTRY_KEY);

-- What a line of a sale takes from one lot.
CREATE TABLE SALE_ITEM (
    ID                INTEGER NOT NULL PRIMARY KEY,
    SALE_ID           INTEGER NOT NULL REFERENCES SALE,
    ARTICLE_ID        INTEGER NOT NULL REFERENCES ARTICLE,
    GIVEN_QUANTITY    INTEGER NOT NULL,
    UNIT_SALE_PRICE   NUMERIC(18,4) NOT NULL,  -- for a pack
    DELIVERY_ITEM_ID  INTEGER NOT NULL REFERENCES DELIVERY_ITEM,
    DISCOUNT          DOUBLE PRECISION,
    MEASURE_ID        INTEGER,        -- in which it was sold; -1 = none
    VAT               DOUBLE PRECISION,
    IS_STORNED        FLAG,
    CONSIGN_REPORT_ID INTEGER,        -- the report that settled the line
    SOLD_AT           TIMESTAMP,      -- for a line from a merged sale, when that was made; null: with this sale
    INVOICED_NAME     VARCHAR(200),   -- the article's name on the invoice or credit note; null: none was issued
    SOLD_AS           VARCHAR(10)     -- the fund's code of the article that was sold, when another article has replaced it since
);
CREATE SEQUENCE SALE_ITEM_ID;
CREATE INDEX SALE_ITEM_SOLD_AT ON SALE_ITEM (SOLD_AT);

CREATE TABLE SALE_EXT_INFO (
    ID      INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    S_INDEX INTEGER  -- above 0: an official prescription
);

CREATE TABLE SALE_INVOICE_INFO (
    ID             INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    INVOICE_REMARK VARCHAR(200),
    NO_VAT_REASON  VARCHAR(200)  -- the ground for a rate of zero
);

-- The parts of a sale that is paid in several ways.
CREATE TABLE SALE_MIXED_PAYMENT (
    ID              INTEGER NOT NULL PRIMARY KEY,
    SALE_ID         INTEGER NOT NULL REFERENCES SALE ON DELETE CASCADE,
    PAYMENT_TYPE_ID INTEGER,
    PAYMENT_AMOUNT  NUMERIC(18,4) NOT NULL
);
CREATE SEQUENCE SALE_MIXED_PAYMENT_ID;

-- Payments of a debt, made after the sale.
CREATE TABLE SALE_PAYMENT (
    ID           INTEGER NOT NULL PRIMARY KEY,
    SALE_ID      INTEGER NOT NULL REFERENCES SALE ON DELETE CASCADE,
    PAYMENT_DATE DATE,
    AMOUNT       NUMERIC(18,4) NOT NULL
);
CREATE SEQUENCE SALE_PAYMENT_ID;
CREATE INDEX SALE_PAYMENT_DATE ON SALE_PAYMENT (PAYMENT_DATE);

-- The free sales that make a debt: those with days for
-- paying, whatever their payment type, and the deferred ones.
CREATE VIEW SALE_ON_CREDIT AS
SELECT S.*
FROM SALE S
WHERE S.SALE_TYPE_ID + 0 = 1
  AND (S.PAYMENT_DATE > CAST(S.SALE_DATE AS DATE) OR S.PAYMENT_TYPE_ID + 0 = 6
       OR EXISTS (SELECT 1 FROM SALE_PAYMENT P WHERE P.SALE_ID = S.ID));

-- Credit notes.
CREATE TABLE SALE_COR (
    ID            INTEGER NOT NULL PRIMARY KEY,
    USER_ID       INTEGER,
    SALE_ID       INTEGER NOT NULL REFERENCES SALE,
    DOCUMENT_NO   INTEGER,
    DOCUMENT_DATE TIMESTAMP NOT NULL,
    INVOICE_NO    BIGINT,  -- of the credit note itself
    INVOICE_DATE  TIMESTAMP,
    REMARK        VARCHAR(200),
    TOTAL         NUMERIC(18,2),  -- with the next: as issued, below 0
    TAX_BASE      NUMERIC(18,2),
    UNIQUE (DOCUMENT_NO) USING DESCENDING INDEX SALE_COR_DOCUMENT_NO
);
CREATE SEQUENCE SALE_COR_ID;
CREATE INDEX SALE_COR_DOCUMENT_DATE ON SALE_COR (DOCUMENT_DATE);
CREATE INDEX SALE_COR_INVOICE_NO ON SALE_COR (INVOICE_NO);

CREATE TABLE SALE_COR_ITEM (
    ID                INTEGER NOT NULL PRIMARY KEY,
    SALE_ITEM_ID      INTEGER NOT NULL REFERENCES SALE_ITEM,
    DELTA_QUANTITY    INTEGER,        -- 0 or below
    SALE_COR_ID       INTEGER NOT NULL REFERENCES SALE_COR,
    DELTA_PRICE       NUMERIC(18,4),  -- 0 or below, for a pack
    CONSIGN_REPORT_ID INTEGER         -- the report that took the line off what the supplier is owed
);
CREATE SEQUENCE SALE_COR_ITEM_ID;

-- A free sale on a prescription.
CREATE TABLE PRESCRIPTION_SALE (
    ID                INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    PRESCRIPTION_NO   INTEGER,  -- counts within a year
    DOCTOR_ID         INTEGER,
    PHARMACIST_UIN    VARCHAR(20),
    REMARK            VARCHAR(255),
    PATIENT_AGE       DOUBLE PRECISION,
    PRESCRIPTION_DATE DATE
);
CREATE INDEX PRESCRIPTION_SALE_DOCTOR ON PRESCRIPTION_SALE (DOCTOR_ID);
CREATE INDEX PRESCRIPTION_SALE_NO ON PRESCRIPTION_SALE (PRESCRIPTION_NO);

-- A sale of controlled drugs. It is read in one row with SALE, so only ID may have a name that SALE has, too.
CREATE TABLE DRUG_SALE (
    ID                INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    DRUG_TYPE_ID      INTEGER,
    SALE_DOC_NO       INTEGER,      -- number in the register of controlled drugs
    PRESCRIPTION_DATE DATE,
    DOCTOR_ID         INTEGER,
    FORM_NO           VARCHAR(20),  -- of the special blank
    DISPENSER_UIN     VARCHAR(20)   -- pharmacist
);
CREATE INDEX DRUG_SALE_DOCTOR ON DRUG_SALE (DOCTOR_ID);
CREATE DESCENDING INDEX DRUG_SALE_NO ON DRUG_SALE (SALE_DOC_NO);
CREATE INDEX DRUG_SALE_FORM ON DRUG_SALE (FORM_NO);

-- A sale to a veteran or war invalid.
CREATE TABLE VETERAN_SALE (
    ID                  INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    IS_VETERAN_SALE     FLAG,
    AMB_SHEET_NO        VARCHAR(50),  -- of the doctor's sheet
    AMB_SHEET_PRESCR_NO VARCHAR(50),
    PATIENT_BOOKLET_NO  VARCHAR(50),
    VETERAN_GROUP_ID    INTEGER       -- kept here once the customer's data are erased; before that CUSTOMER_ADD tells it
);

CREATE TABLE VET_PRESCR_ITEM (
    ID                       INTEGER NOT NULL PRIMARY KEY REFERENCES SALE_ITEM ON DELETE CASCADE,
    PRESCRIBED_QUANTITY      INTEGER NOT NULL,
    MKB                      VARCHAR(10),
    UNIT_REIMBURSATION_PRICE NUMERIC(18,4) NOT NULL,
    PERIOD                   INTEGER,  -- days
    IS_NEVER_BILLED          FLAG      -- T: the fund had refused the line before the invoice, so a return owes it nothing
);

-- Who changed the mark that a receipt was printed.
CREATE TABLE TICKET_PRINTED_CHANGE_LOG (
    ID               INTEGER NOT NULL PRIMARY KEY,
    USER_ID          INTEGER,
    SALE_ID          INTEGER,  -- may be deleted since
    DOCUMENT_NO      INTEGER,
    SALE_DATE        TIMESTAMP,
    CHANGE_DATE      TIMESTAMP,
    SALE_TOTAL_PRICE NUMERIC(18,4),
    NOTE             VARCHAR(100),
    SALE_TYPE_ID     INTEGER,
    CHANGED_TO       FLAG
);
CREATE SEQUENCE TICKET_PRINTED_CHANGE_LOG_ID;
COMMIT;
-- Fiscal devices, workstations and the records that Ordinance N-18 asks for.

CREATE TABLE N18_EMPLOYEE_POSITION (
    ID        INTEGER NOT NULL PRIMARY KEY,
    NAME      VARCHAR(100),
    IS_ACTIVE FLAG
);
CREATE SEQUENCE N18_EMPLOYEE_POSITION_ID;

-- What N-18 asks for about a user. A trigger adds the row together with the user.
CREATE TABLE N18_APP_USER (
    ID                   INTEGER NOT NULL PRIMARY KEY REFERENCES APP_USER ON DELETE CASCADE,
    N18_CREATE_DATE      TIMESTAMP,
    N18_MODIFY_DATE      TIMESTAMP,
    FULL_NAME            VARCHAR(255),
    EMPLOYEE_POSITION_ID INTEGER
);

-- Who worked with the program and when, for auditors.
CREATE TABLE N18_SESSION (
    ID            INTEGER NOT NULL PRIMARY KEY,
    USER_ID       INTEGER,
    CONNECTION_ID BIGINT,
    LOGIN_TIME    TIMESTAMP,
    LOGOUT_TIME   TIMESTAMP  -- null when the program did not end properly
);
CREATE SEQUENCE N18_SESSION_ID;
CREATE INDEX N18_SESSION_CONNECTION ON N18_SESSION (CONNECTION_ID);

CREATE TABLE N18_WORKSTATION (
    ID                 INTEGER NOT NULL PRIMARY KEY,
    NAME               VARCHAR(100),
    WORKSTATION_NUMBER INTEGER,
    IS_ACTIVE          FLAG
);
CREATE SEQUENCE N18_WORKSTATION_ID;

CREATE TABLE N18_FISCAL_DEVICE (
    ID                         INTEGER NOT NULL PRIMARY KEY,
    SERIAL_NUMBER              VARCHAR(20),
    FM_NUMBER                  VARCHAR(20),  -- of the fiscal memory
    SALE_NO                    INTEGER,      -- the next number, 1 to 9999999
    SALE_OPERATOR_ID           VARCHAR(50),
    SALE_OPERATOR_PASSWORD     VARCHAR(100), -- scrambled
    SALE_COR_OPERATOR_ID       VARCHAR(50),  -- for credit notes
    SALE_COR_OPERATOR_PASSWORD VARCHAR(100),
    IS_COUNT_LOST              FLAG,         -- the device has sold more than this database knows
    UNIQUE (SERIAL_NUMBER, FM_NUMBER)
);
CREATE SEQUENCE N18_FISCAL_DEVICE_ID;

-- Operators that single users have on a device, instead of the device's own.
CREATE TABLE N18_FD_USER_SETTINGS (
    ID                         INTEGER NOT NULL PRIMARY KEY,
    USER_ID                    INTEGER REFERENCES APP_USER ON DELETE CASCADE,
    FISCAL_DEVICE_ID           INTEGER REFERENCES N18_FISCAL_DEVICE ON DELETE CASCADE,
    SALE_OPERATOR_ID           VARCHAR(50),
    SALE_OPERATOR_PASSWORD     VARCHAR(100), -- scrambled
    SALE_COR_OPERATOR_ID       VARCHAR(50),
    SALE_COR_OPERATOR_PASSWORD VARCHAR(100),
    UNIQUE (USER_ID, FISCAL_DEVICE_ID)
);
CREATE SEQUENCE N18_FD_USER_SETTINGS_ID;

CREATE TABLE N18_SALE (
    ID               INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    UNP              VARCHAR(30),  -- unique sale number: device, workstation, count
    REGISTER_DATE    TIMESTAMP,    -- when its receipt came out
    IS_STORNED       FLAG,
    FD_DOCUMENT_NO   INTEGER,      -- the number of the receipt; 0 = not printed yet
    FISCAL_DEVICE_ID INTEGER,      -- of the receipt, until then of the sale's window; -1 = none, also in the next
    WORKSTATION_ID   INTEGER,
    START_DATE       TIMESTAMP
);

CREATE TABLE N18_SALE_COR (
    ID                INTEGER NOT NULL PRIMARY KEY REFERENCES SALE_COR ON DELETE CASCADE,
    UNP               VARCHAR(30),
    REGISTER_DATE     TIMESTAMP,
    FD_DOCUMENT_NO    INTEGER,
    FISCAL_DEVICE_ID  INTEGER,
    WORKSTATION_ID    INTEGER,
    START_DATE        TIMESTAMP,
    IS_TICKET_PRINTED FLAG  -- whether the storno receipt was printed
);

-- Receipts that were begun and whose end is not stored yet.
-- A row that stays tells of a power cut or a silent device.
CREATE TABLE PENDING_RECEIPT (
    DOCUMENT_TYPE         SMALLINT NOT NULL,  -- 0 SALE, 1 SALE_COR
    DOCUMENT_ID           INTEGER NOT NULL,
    WORKSTATION           VARCHAR(100),       -- computer and N18_WORKSTATION
    BEGUN_AT              TIMESTAMP,
    DEVICE_SERIAL         VARCHAR(20),        -- none for an older cash register
    LAST_DOCUMENT_NO      INTEGER,            -- the device's, before this receipt; null when it didn't tell
    FREES_PRESCRIPTION_NO FLAG,               -- a storno that sets the refunded prescription's number to 0
    IS_OWED               FLAG,               -- the document is stored, and its receipt not yet begun
    PRIMARY KEY (DOCUMENT_TYPE, DOCUMENT_ID)
);

-- Sales that got a unique number and were given up.
CREATE TABLE N18_VOID_SALE (
    ID                INTEGER NOT NULL PRIMARY KEY,
    UNP               VARCHAR(30),
    FISCAL_DEVICE_ID  INTEGER,
    WORKSTATION_ID    INTEGER,
    START_DATE        TIMESTAMP,
    VOID_DATE         TIMESTAMP,
    USER_ID           INTEGER,
    CORRECTED_SALE_ID INTEGER,  -- the corrected sale, when a credit note was given up
    UNIQUE (UNP)
);
CREATE SEQUENCE N18_VOID_SALE_ID;

CREATE TABLE N18_VOID_SALE_ITEM (
    ID               INTEGER NOT NULL PRIMARY KEY,
    N18_VOID_SALE_ID INTEGER NOT NULL REFERENCES N18_VOID_SALE ON DELETE CASCADE,
    ARTICLE_ID       INTEGER,
    ARTICLE_NAME     VARCHAR(100),
    QUANTITY         INTEGER NOT NULL,
    ATOMIC_FACTOR    INTEGER,  -- smallest units in a pack
    UNIT_SALE_PRICE  NUMERIC(18,4) NOT NULL,
    DISCOUNT         DOUBLE PRECISION,
    DISCOUNT_AMOUNT  NUMERIC(18,4),
    VAT              DOUBLE PRECISION,
    VAT_AMOUNT       NUMERIC(18,4),
    TOTAL_AMOUNT     NUMERIC(18,4),
    VOID_DATE        TIMESTAMP
);
CREATE SEQUENCE N18_VOID_SALE_ITEM_ID;
COMMIT;
-- Prescriptions of the health fund (NZOK).

CREATE TABLE N_PRESCRIPTION_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

-- A sale on a prescription that the fund pays.
CREATE TABLE PRESCRIPTION (
    ID                   INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    PRESCRIPTION_NO      INTEGER,      -- counts within a year; 0 after a storno
    PROTOCOL_NO          VARCHAR(100),
    PROTOCOL_TYPE_ID     INTEGER,      -- 1 = none
    DOCTOR_ID            INTEGER,
    PRESCRIPTION_TYPE_ID INTEGER,
    PRESCRIPTION_DATE    DATE,
    PROTOCOL_DATE        DATE,
    FORM_NO              VARCHAR(50),  -- of a green or yellow blank
    BLANK_RECIPIENT_EGN  VARCHAR(20),  -- who took the medicines
    PRESCRIPTION_PERIOD  INTEGER,      -- days
    AMB_SHEET_NO         VARCHAR(20),  -- of the doctor's sheet
    AMB_SHEET_PRESCR_NO  VARCHAR(20),
    PART_ID              INTEGER,      -- 1 to 3 of a chronic prescription in parts, else 0
    DISP_DATE_PREV_PART  DATE,
    PATIENT_BOOKLET_ID   INTEGER,      -- -1 = none
    SALE_YEAR            INTEGER,      -- kept by a trigger
    WAS_FOREIGNERS       FLAG          -- kept here once the customer's data are erased; before that PATIENT tells it
);
CREATE INDEX PRESCRIPTION_RECIPIENT ON PRESCRIPTION (BLANK_RECIPIENT_EGN);
CREATE INDEX PRESCRIPTION_DOCTOR ON PRESCRIPTION (DOCTOR_ID);
CREATE INDEX PRESCRIPTION_SHEET ON PRESCRIPTION COMPUTED BY (TRIM(AMB_SHEET_NO));
CREATE INDEX IDX_PRESCR_PRESCRIPTION_NO ON PRESCRIPTION (PRESCRIPTION_NO);
CREATE DESCENDING INDEX PRESCRIPTION_YEAR_NO ON PRESCRIPTION (SALE_YEAR, PRESCRIPTION_NO);

CREATE TABLE PRESCRIPTION_ADD (
    ID             INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    PHARMACIST_UIN VARCHAR(20),
    IS_CHECKED     FLAG,     -- T also when the row is missing
    REMARK         VARCHAR(2000)
);

CREATE TABLE PRESCRIPTION_ITEM (
    ID                       INTEGER NOT NULL PRIMARY KEY REFERENCES SALE_ITEM ON DELETE CASCADE,
    UNIT_REIMBURSATION_PRICE NUMERIC(18,4) NOT NULL,  -- what the fund pays for a pack
    PRESCRIBED_QUANTITY      INTEGER NOT NULL,
    MKB                      VARCHAR(10),
    PERIOD                   INTEGER         -- days
);

CREATE TABLE PRESCRIPTION_PROTOCOL (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    PRESCRIPTION_ID     INTEGER,
    PATIENT_PROTOCOL_ID INTEGER
);
CREATE SEQUENCE PRESCRIPTION_PROTOCOL_ID;
CREATE INDEX PP_PRESCRIPTION ON PRESCRIPTION_PROTOCOL (PRESCRIPTION_ID);

-- Blanks that can be printed. The program inserts rows without naming columns.
CREATE TABLE NZOK_BLANKS (
    ID           INTEGER NOT NULL PRIMARY KEY,
    BLANK_NUMBER INTEGER,
    DISPLAY_NAME VARCHAR(150),
    SHEETS_COUNT INTEGER,
    REPORT_NAME  VARCHAR(150)
);
CREATE SEQUENCE NZOK_BLANKS_ID;

-- Codes that do not count when the rules for lung diseases look at R03AC drugs.
CREATE TABLE LABA_EXCEPTION (
    ID        INTEGER NOT NULL PRIMARY KEY,
    NZOK_CODE VARCHAR(5)
);
CREATE SEQUENCE LABA_EXCEPTION_ID;
COMMIT;
-- Electronic prescriptions and the national health information system (NHIS).

-- An electronic prescription as it came, packed: 32-bit size, then a zlib stream.
CREATE TABLE E_PRESCRIPTION (
    ID       INTEGER NOT NULL PRIMARY KEY,
    BARCODE  VARCHAR(50),
    RAW_DATA BLOB SUB_TYPE BINARY
);

-- What the health system was told about a sale; the newest row counts.
CREATE TABLE NHIS_SALE (
    ID                INTEGER NOT NULL PRIMARY KEY,
    SALE_ID           INTEGER,      -- until the sale is stored, the ID reserved for it
    NRN_PRESCRIPTION  VARCHAR(50),  -- national number, as the next
    NRN_DISPENSATION  VARCHAR(50),
    DISPENSATION_DATE TIMESTAMP,
    IS_DISPENSED      FLAG,         -- null while no answer has come
    IS_ANNULMENT_SENT FLAG,         -- T while the outcome of an annulment is not known
    P004_XML          BLOB SUB_TYPE TEXT,  -- the prescription as it was right before the dispensation
    ANNULMENT_XML     BLOB SUB_TYPE TEXT,  -- the prescription as it was right before the annulment
    P005_XML          BLOB SUB_TYPE TEXT,
    P006_XML          BLOB SUB_TYPE TEXT,
    P099_XML          BLOB SUB_TYPE TEXT
);
CREATE SEQUENCE NHIS_SALE_ID;
CREATE INDEX NHIS_SALE_SALE ON NHIS_SALE (SALE_ID);
CREATE INDEX NHIS_SALE_PRESCRIPTION ON NHIS_SALE (NRN_PRESCRIPTION);

-- What the health system wants to know about the pharmacist who dispenses.
CREATE TABLE NHIS_PHARMACIST (
    UIN        VARCHAR(20) NOT NULL PRIMARY KEY,
    CHAMBER_NO VARCHAR(10)  -- the regional chamber
);

-- Who took the medicines of a sale.
CREATE TABLE SALE_RECEIVER (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    IS_SAME_AS_CUSTOMER FLAG,
    IDENTIFIER          VARCHAR(255),
    IDENTIFIER_TYPE     INTEGER,  -- key of NHIS_CL004
    FIRST_NAME          VARCHAR(255),
    LAST_NAME           VARCHAR(255)
);
CREATE INDEX SALE_RECEIVER_IDENTIFIER ON SALE_RECEIVER (IDENTIFIER);

-- Lines that give another medicine than the prescribed one.
CREATE TABLE SALE_ITEM_SUBSTITUTION (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID          INTEGER,  -- the prescribed article; -1 = unknown
    SEQUENCE_ID         VARCHAR(10),
    SUBSTITUTION_TYPE   VARCHAR(10),
    SUBSTITUTION_REASON VARCHAR(2000)
);

CREATE TABLE NHIS_LOG (
    ID        INTEGER,
    LOG_DATE  TIMESTAMP,
    EVENT_ID  INTEGER,
    USER_ID   INTEGER,
    EVENT_XML BLOB SUB_TYPE TEXT
);
CREATE SEQUENCE NHIS_LOG_ID;
CREATE INDEX NHIS_LOG_DATE ON NHIS_LOG (LOG_DATE);

-- The health system's lists of codes: DATA1 is the English
-- name, DATA2 the Bulgarian one. This one has the sexes.
CREATE TABLE NHIS_CL001 (
    KEY_DATA VARCHAR(50),
    DATA1    VARCHAR(500),
    DATA2    VARCHAR(500)
);

-- Kinds of personal numbers.
CREATE TABLE NHIS_CL004 (
    KEY_DATA VARCHAR(50),
    DATA1    VARCHAR(500),
    DATA2    VARCHAR(500)
);

-- Specialties of doctors.
CREATE TABLE NHIS_CL006 (
    KEY_DATA VARCHAR(50),
    DATA1    VARCHAR(500),
    DATA2    VARCHAR(500),
    DATA3    VARCHAR(500)   -- the fund's code
);

-- Medicines.
CREATE TABLE NHIS_CL009 (
    KEY_DATA VARCHAR(50),
    DATA1    VARCHAR(500),
    DATA2    VARCHAR(500)
);
CREATE INDEX NHIS_CL009_KEY_DATA ON NHIS_CL009 (KEY_DATA);

-- A user's own signature and gateway.
CREATE TABLE TVNC_APP_USER_SETTINGS (
    ID                  INTEGER NOT NULL PRIMARY KEY REFERENCES APP_USER ON DELETE CASCADE,
    USE_PERSONAL_E_SIGN FLAG,
    TVNC_IP_ADDRESS     VARCHAR(200),
    TVNC_PORT           INTEGER,
    E_SIGN_DLL_PATH     VARCHAR(260),  -- driver of the signing device
    CERTIFICATE_INDEX   INTEGER,       -- which one on the device, from 1
    CERTIFICATE_PIN     VARCHAR(200)   -- scrambled
);
COMMIT;
-- The health fund: its lists with their history, reports and invoices to it, veterans.

-- Regional offices of the fund; the pharmacy has its contract with one of them.
CREATE TABLE RZOK (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    COMPANY_CONTRACT_NO   VARCHAR(50),
    COMPANY_CONTRACT_DATE DATE,
    NAME                  VARCHAR(200),
    CITY                  VARCHAR(100),
    ADDRESS               VARCHAR(200),
    MOL                   VARCHAR(100)
);

CREATE TABLE N_RZOK_INFO (
    RZOK_CODE    VARCHAR(2) NOT NULL PRIMARY KEY,
    RZOK_NAME    VARCHAR(200),
    RZOK_ADDRESS VARCHAR(500),
    RZOK_EIK     VARCHAR(20)
);

-- Invoices and financial reports to the fund, each for half a month.
CREATE TABLE RZOK_INVOICE (
    ID            INTEGER NOT NULL PRIMARY KEY,
    INVOICE_NO    BIGINT,
    INVOICE_DATE  DATE,
    CONTRACT_NO   VARCHAR(50),  -- the contract of that time
    CONTRACT_DATE DATE,
    PERIOD_START  TIMESTAMP,
    PERIOD_END    TIMESTAMP,
    IS_INVOICE    FLAG,         -- F = financial report
    RZOK_ID       INTEGER,
    IS_TAXED      FLAG
);
CREATE SEQUENCE RZOK_INVOICE_ID;
CREATE INDEX RZOK_INVOICE_RZOK ON RZOK_INVOICE (RZOK_ID);
CREATE INDEX RZOK_INVOICE_PERIOD_START ON RZOK_INVOICE (PERIOD_START);

-- Credit and debit notes to the documents in RZOK_INVOICE. Sums are without VAT; type 1 is ordinary, 2 by
-- protocol, 3 life-saving medicines.
CREATE TABLE RZOK_COR_INVOICE (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    INVOICE_NO            BIGINT,
    INVOICE_DATE          TIMESTAMP,
    RZOK_INVOICE_ID       INTEGER REFERENCES RZOK_INVOICE,
    USER_ID               INTEGER,
    DOCUMENT_NO           INTEGER,
    DOCUMENT_DATE         TIMESTAMP,
    REMARK                VARCHAR(500),
    TYPE1_QUANTITY        INTEGER,
    PART1_TYPE1_QUANTITY  INTEGER,
    PART2_TYPE1_QUANTITY  INTEGER,
    TYPE2_QUANTITY        INTEGER,
    PART1_TYPE2_QUANTITY  INTEGER,
    PART2_TYPE2_QUANTITY  INTEGER,
    TYPE3_QUANTITY        INTEGER,
    PART1_TYPE3_QUANTITY  INTEGER,
    PART2_TYPE3_QUANTITY  INTEGER,
    TYPE1_PRICE           NUMERIC(18,4),
    PART1_TYPE1_PRICE     NUMERIC(18,4),
    PART2_TYPE1_PRICE     NUMERIC(18,4),
    TYPE2_PRICE           NUMERIC(18,4),
    PART1_TYPE2_PRICE     NUMERIC(18,4),
    PART2_TYPE2_PRICE     NUMERIC(18,4),
    TYPE3_PRICE           NUMERIC(18,4),
    PART1_TYPE3_PRICE     NUMERIC(18,4),
    PART2_TYPE3_PRICE     NUMERIC(18,4),
    TOTAL_PRICE           NUMERIC(18,4),
    PART1_TOTAL_PRICE     NUMERIC(18,4),
    PART2_TOTAL_PRICE     NUMERIC(18,4),
    TOTAL_PRICE_VAT       NUMERIC(18,4),
    PART1_TOTAL_PRICE_VAT NUMERIC(18,4),
    PART2_TOTAL_PRICE_VAT NUMERIC(18,4)
);
CREATE SEQUENCE RZOK_COR_INVOICE_ID;

-- The fund's number for a report that was uploaded.
CREATE TABLE RZOK_SERVICES (
    ID               INTEGER NOT NULL PRIMARY KEY,  -- of the RZOK_INVOICE
    RZOK_TRACKING_NO VARCHAR(200),
    SENDING_SINCE    TIMESTAMP                      -- when an upload began whose answer is not known
);

-- When reports were made and from which lists. The program inserts rows without naming columns.
CREATE TABLE RZOK_REPORT_STAT (
    ID                            INTEGER NOT NULL PRIMARY KEY,
    INVOICE_NO                    BIGINT,
    INVOICE_DATE                  DATE,
    GEN_DATE                      TIMESTAMP,
    PERIOD_START                  DATE,
    PERIOD_END                    DATE,
    NZOK_LAST_UPDATE_DRUGS        DATE,
    NZOK_LAST_UPDATE_DISEASE      DATE,
    NZOK_LAST_UPDATE_DRUG_DISEASE DATE,
    NZOK_LAST_UPDATE_DRUG_PRESC   DATE,
    NZOK_LAST_UPDATE_DRUG_AGE     DATE,
    NZOK_LAST_UPDATE_STICKERS     DATE
);
CREATE SEQUENCE RZOK_REPORT_STAT_ID;

-- The files of the reports in RZOK_REPORT_STAT. With their lines they tell what has come to the fund, however
-- it came there.
CREATE TABLE FUND_REPORT (
    ID         INTEGER NOT NULL PRIMARY KEY,  -- same as in RZOK_REPORT_STAT
    FIRST_DAY  DATE,
    LAST_DAY   DATE,
    FILE_NAME  VARCHAR(100),
    IS_SAVED   FLAG,  -- saved in a folder, from where the user may have uploaded it himself
    IS_AT_FUND FLAG   -- it has come to the fund, or may have, and no later file has replaced it
);
CREATE INDEX FUND_REPORT_FIRST_DAY ON FUND_REPORT (FIRST_DAY);

CREATE TABLE FUND_REPORT_LINE (
    SALE_ID        INTEGER NOT NULL,
    FUND_REPORT_ID INTEGER NOT NULL REFERENCES FUND_REPORT ON DELETE CASCADE,
    NZOK_CODE      VARCHAR(10) NOT NULL,
    PRIMARY KEY (SALE_ID, FUND_REPORT_ID, NZOK_CODE)
);

CREATE VIEW LINE_AT_FUND (SALE_ID, NZOK_CODE, FIRST_DAY, LAST_DAY) AS
SELECT L.SALE_ID, L.NZOK_CODE, R.FIRST_DAY, R.LAST_DAY
FROM FUND_REPORT R
JOIN FUND_REPORT_LINE L ON L.FUND_REPORT_ID = R.ID
WHERE R.IS_AT_FUND = 'T';

-- The half months for which lists of the fund are known.
CREATE TABLE NHIF_PERIOD (
    ID         INTEGER NOT NULL PRIMARY KEY,
    START_DATE DATE,
    END_DATE   DATE,
    IS_KEPT    FLAG,  -- T: the fund sent no list for it, and it keeps the one that held then
    UNIQUE (START_DATE)
);
CREATE SEQUENCE NHIF_PERIOD_ID;
CREATE DESCENDING INDEX NHIF_PERIOD_NEWEST ON NHIF_PERIOD (START_DATE);

-- ARTICLE_NZOK as it was in a period.
CREATE TABLE NHIF_ART_NZOK_HIST (
    ID                          INTEGER NOT NULL PRIMARY KEY,
    NHIF_PERIOD_ID              INTEGER,
    NZOK_CODE                   VARCHAR(5),
    REINBURSEMENT               NUMERIC(18,4),
    MAX_PRICE                   NUMERIC(18,4),
    MAX_PATIENT_PRICE           NUMERIC(18,4),
    PRESCRIPTION_TYPE_ID        INTEGER,
    NZOK_GROUP                  INTEGER,
    QUANTITY_PER_PACK           INTEGER,
    MAX_PRICE_OLD               NUMERIC(18,4),
    REINBURSEMENT_OLD           NUMERIC(18,4),
    MIN_RESERVE_NZOK            INTEGER,
    MIN_RESERVE_NZOK_MEASURE_ID INTEGER,
    MAX_RESERVE_NZOK            INTEGER,
    IS_FREE                     FLAG,
    HAS_STICKER                 FLAG,
    IS_DIVISIBLE                FLAG,
    DAY_DOSE_ALLOWED            DOUBLE PRECISION,
    IS_ACTIVE                   FLAG,
    NZOK_SHELF_ID               INTEGER,
    IS_STANDALONE               FLAG,
    IS_CONTROLLED_DOSE          FLAG,
    MIN_AGE                     NUMERIC(9,2),
    MAX_AGE                     NUMERIC(9,2),
    DEFAULT_DISCOUNT_NZOK       DOUBLE PRECISION,
    PRESCRIPTION_PERIOD         INTEGER,
    PRODUCT_GROUP_ID            INTEGER,
    MEDICAL_ARTICLE_TYPE_ID     INTEGER,
    IS_FULLY_PAID               FLAG,
    IS_CONTRACT_DISCOUNTED      FLAG,
    QUANTITY_LEFT_SALE_NZOK     INTEGER
);
CREATE SEQUENCE NHIF_ART_NZOK_HIST_ID;
CREATE INDEX NHIF_ART_NZOK_HIST_NZOK_CODE ON NHIF_ART_NZOK_HIST (NHIF_PERIOD_ID, NZOK_CODE);

CREATE TABLE NHIF_ART_NZOK_NAME_HIST (
    ID              INTEGER NOT NULL PRIMARY KEY,
    NHIF_PERIOD_ID  INTEGER,
    NZOK_CODE       VARCHAR(5),
    TRADE_NAME      VARCHAR(100),
    ACTIVE_QUANTITY VARCHAR(50),
    PACKING         VARCHAR(50),
    DRUG_FORM       VARCHAR(100),
    FULL_NAME       VARCHAR(200)
);
CREATE SEQUENCE NHIF_ART_NZOK_NAME_HIST_ID;
CREATE INDEX NANNH_NHIF_PERIOD ON NHIF_ART_NZOK_NAME_HIST (NHIF_PERIOD_ID);

CREATE TABLE NHIF_DIS_HIST (
    ID             INTEGER NOT NULL PRIMARY KEY,
    NHIF_PERIOD_ID INTEGER,
    MKB            VARCHAR(10),
    NAME           VARCHAR(500),
    IS_ACTIVE      FLAG,
    IS_CHRONIC     FLAG
);
CREATE SEQUENCE NHIF_DIS_HIST_ID;
CREATE INDEX NHIF_DIS_HIST_NHIF_PERIOD_MKB ON NHIF_DIS_HIST (NHIF_PERIOD_ID, MKB);

CREATE TABLE NHIF_DRUG_DIS_HIST (
    ID             INTEGER NOT NULL PRIMARY KEY,
    NHIF_PERIOD_ID INTEGER,
    MKB            VARCHAR(10),
    NZOK_CODE      VARCHAR(5)
);
CREATE SEQUENCE NHIF_DRUG_DIS_HIST_ID;
CREATE INDEX NHIF_DRUG_DIS_HIST_NHIF_PERIOD ON NHIF_DRUG_DIS_HIST (NHIF_PERIOD_ID, NZOK_CODE);

CREATE TABLE NHIF_DRUG_DIS_AGE_HIST (
    ID             INTEGER NOT NULL PRIMARY KEY,
    MKB            VARCHAR(10),
    NZOK_CODE      VARCHAR(5),
    MIN_AGE        INTEGER,  -- months
    MAX_AGE        INTEGER,
    NHIF_PERIOD_ID INTEGER
);
CREATE SEQUENCE NHIF_DRUG_DIS_AGE_HIST_ID;
CREATE INDEX NDDAH_NHIF_PERIOD ON NHIF_DRUG_DIS_AGE_HIST (NHIF_PERIOD_ID);

-- The suppliers from whom the fund's medicines may come.
CREATE TABLE NHIF_SUPPLIER_HIST (
    ID             INTEGER NOT NULL PRIMARY KEY,
    NHIF_PERIOD_ID INTEGER,
    STICKER        VARCHAR(10)
);
CREATE SEQUENCE NHIF_SUPPLIER_HIST_ID;
CREATE INDEX NHIF_SUPPLIER_HIST_NHIF_PERIOD ON NHIF_SUPPLIER_HIST (NHIF_PERIOD_ID);

-- The diagnoses for which the fund pays a medicine.
CREATE TABLE DRUG_DISEASE (
    ID        INTEGER NOT NULL PRIMARY KEY,
    NZOK_CODE VARCHAR(10),
    MKB       VARCHAR(10)
);
CREATE INDEX DRUG_DISEASE_NZOK_CODE_MKB ON DRUG_DISEASE (NZOK_CODE, MKB);

CREATE TABLE DRUG_DISEASE_AGE (
    ID        INTEGER NOT NULL PRIMARY KEY,
    MKB       VARCHAR(10),
    NZOK_CODE VARCHAR(5),
    MIN_AGE   INTEGER,  -- months
    MAX_AGE   INTEGER
);
CREATE INDEX DRUG_DISEASE_AGE_NZOK_CODE ON DRUG_DISEASE_AGE (NZOK_CODE);

-- Update files that were applied.
CREATE TABLE NZOK_UPDATE_FIX (
    ID          INTEGER NOT NULL PRIMARY KEY,
    UPDATE_DATE DATE,
    FIX_INDEX   INTEGER,  -- 0 = the update itself, else a fix to it
    FILE_NAME   VARCHAR(255),
    APPLY_DATE  TIMESTAMP
);
CREATE SEQUENCE NZOK_UPDATE_FIX_ID;
CREATE INDEX NZOK_UPDATE_FIX_UPDATE_DATE ON NZOK_UPDATE_FIX (UPDATE_DATE);

CREATE TABLE NZOK_INACTIVE_AFTER_DATE (
    NZOK_CODE VARCHAR(5)
);

CREATE TABLE NZOK_INACTIVE_DRUG_DISEASE (
    NZOK_CODE VARCHAR(5),
    MKB       VARCHAR(10)
);
CREATE INDEX NZOK_INACTIVE_DRUG_DISEASE_MKB ON NZOK_INACTIVE_DRUG_DISEASE (NZOK_CODE, MKB);

-- Codes of the same product, which can replace each other.
CREATE TABLE NHIF_MAPPING (
    NZOK_CODE VARCHAR(10),
    CPR_CODE  VARCHAR(20)  -- common to the codes of one product
);
CREATE INDEX NHIF_MAPPING_NZOK_CODE ON NHIF_MAPPING (NZOK_CODE);
CREATE INDEX NHIF_MAPPING_CPR_CODE ON NHIF_MAPPING (CPR_CODE);

CREATE TABLE NHIF_MKB_RESTRICTION (
    MKB                 VARCHAR(10),
    RUBRIC_GROUP_ID     INTEGER,
    RUBRIC_NAME         VARCHAR(500),
    RUBRIC_RESTRICTION1 VARCHAR(2000),
    RUBRIC_RESTRICTION2 VARCHAR(2000)
);

-- Sulphonylurea products.
CREATE TABLE NHIF_SU_GROUP (
    NZOK_CODE VARCHAR(5)
);

CREATE TABLE NHIF_XLS_INFO (
    ID        INTEGER NOT NULL PRIMARY KEY,
    NZOK_CODE VARCHAR(5),
    INFO_TEXT VARCHAR(2000)
);
CREATE INDEX NHIF_XLS_INFO_NZOK_CODE ON NHIF_XLS_INFO (NZOK_CODE);

-- People whose insurance is interrupted.
CREATE TABLE VOID_PATIENTS (
    EGN VARCHAR(10)
);
CREATE INDEX IDX_VOID_PATIENTS_EGN ON VOID_PATIENTS (EGN);

-- What electronic documents say about the pharmacy.
CREATE TABLE NHIF_EDOC_SETTINGS (
    ID           INTEGER NOT NULL PRIMARY KEY,
    NAME         VARCHAR(300),
    DESCRIPTION  VARCHAR(2000),
    SETTING_DATA VARCHAR(2000),
    COPIED_DATA  VARCHAR(2000),  -- from the general settings; SETTING_DATA follows them while it equals this copy
    MIN_LENGTH   INTEGER,
    MAX_LENGTH   INTEGER,
    UNIQUE (NAME)
);
CREATE SEQUENCE NHIF_EDOC_SETTINGS_ID;

CREATE TABLE N_MONTHNOTIF_FILE_TYPE (
    ID               INTEGER NOT NULL PRIMARY KEY,
    NAME             VARCHAR(100),  -- the fund's code for the kind of notice
    DESCRIPTION      VARCHAR(200),
    PIS_FILE_PURPOSE VARCHAR(100)   -- the fund's code of purpose for the upload of the invoice
);

-- Monthly notices of the fund and the electronic invoices that answer them.
CREATE TABLE NHIF_REPORT_MN_DATA (
    ID                              INTEGER NOT NULL PRIMARY KEY,
    DATE_FROM                       TIMESTAMP,
    DATE_TO                         TIMESTAMP,
    NOM_BUDGET_PAR_ROW_CODE         INTEGER,       -- 24 insured here, 25 foreigners
    MONTHNOTIF_FILE_TYPE_ID         INTEGER,
    E_INV_FILE_STORE_ID             INTEGER,       -- null until issued
    E_INV_NUMBER                    BIGINT,
    ACC_DATE                        TIMESTAMP,
    CLAIM_ID_HASH                   VARCHAR(200),
    MONTHNOTIF_ID_HASH              VARCHAR(200),
    CLAIM_STATUS_CODE               VARCHAR(200),
    CONTRACT_NO                     VARCHAR(50),
    CONTRACT_DATE                   TIMESTAMP,
    MSP_CODE                        VARCHAR(10),
    MONTHNOTIF_FILE_STORE_ID        INTEGER,
    MN_NUMBER                       VARCHAR(10),
    MN_TOTAL                        NUMERIC(18,4),
    E_INV_DATE                      TIMESTAMP,
    MONTHNOTIF_PIS_FILE_ID          VARCHAR(200),  -- the fund's number of the uploaded invoice
    E_INV_PIS_RESULTS_FILE_STORE_ID INTEGER,
    E_INV_PIS_RESULTS_STATUS_CODE   VARCHAR(10),   -- 7 refused, 63 waits for the signature, 63_6 signed
    SENDING_SINCE                   TIMESTAMP,     -- when an upload of the invoice began whose answer is not known
    UNIQUE (CLAIM_ID_HASH, MONTHNOTIF_ID_HASH)
);
CREATE SEQUENCE NHIF_REPORT_MN_DATA_ID;

-- The numbers of all documents to the fund that share one sequence: financial reports, their notes and
-- electronic invoices. Reports from before 2007 had a sequence of their own.
CREATE VIEW FUND_DOCUMENT (DOCUMENT_NO) AS
    SELECT INVOICE_NO
    FROM RZOK_INVOICE
    WHERE IS_INVOICE = 'F' AND (INVOICE_DATE <= DATE '2007-01-01') IS NOT TRUE
    UNION ALL
    SELECT C.INVOICE_NO
    FROM RZOK_INVOICE I
    JOIN RZOK_COR_INVOICE C ON C.RZOK_INVOICE_ID = I.ID
    WHERE I.IS_INVOICE = 'F' AND (I.INVOICE_DATE <= DATE '2007-01-01') IS NOT TRUE
    UNION ALL
    SELECT E_INV_NUMBER
    FROM NHIF_REPORT_MN_DATA;

-- Monthly reports to the fund.
CREATE TABLE NHIF_REPORT_XML_DATA (
    ID                        INTEGER NOT NULL PRIMARY KEY,
    FROM_DATE                 TIMESTAMP,
    TO_DATE                   TIMESTAMP,
    XML_FILE_STORE_ID         INTEGER,
    XML_GENERATE_DATE         TIMESTAMP,
    XML_LOG_FILE_STORE_ID     INTEGER,
    XML_TOTAL                 NUMERIC(18,4),
    XML_TOTAL_REIMB           NUMERIC(18,4),
    PIS_RESULTS_FILE_STORE_ID INTEGER,
    PIS_FILE_ID               VARCHAR(200),  -- the fund's number; null until sent
    SENDING_SINCE             TIMESTAMP,     -- when an upload began whose answer is not known
    LAST_NOTICE_ID            INTEGER,       -- the newest row of NHIF_REPORT_MN_DATA then: later ones may answer this report
    FUND_REPORT_ID            INTEGER,
    PIS_RESULTS_STATUS_CODE   VARCHAR(10)    -- 7 refused
);
CREATE SEQUENCE NHIF_REPORT_XML_DATA_ID;

-- Invoices and notes to the fund for veterans.
CREATE TABLE ACC_DOCUMENT (
    ID                 INTEGER NOT NULL PRIMARY KEY,
    INVOICE_DATE       DATE,
    INVOICE_NO         BIGINT,
    DOC_TYPE_ID        INTEGER,  -- 1 veterans, 2 war invalids and those who suffered
    REMARK             VARCHAR(200),
    COR_DOC_ID         INTEGER,  -- the document that a note corrects
    TOTAL_PRICE        NUMERIC(18,4),
    TOTAL_PRICE_NO_VAT NUMERIC(18,4),
    TOTAL_VAT          NUMERIC(18,4),
    CONTRACT_NO        VARCHAR(50),   -- with the fund, on that day
    CONTRACT_DATE      DATE
);
CREATE SEQUENCE ACC_DOCUMENT_ID;
CREATE INDEX ACC_DOCUMENT_COR_DOC ON ACC_DOCUMENT (COR_DOC_ID);
CREATE INDEX ACC_DOCUMENT_INVOICE_NO ON ACC_DOCUMENT (INVOICE_NO);

CREATE TABLE ACC_DOCUMENT_ITEM (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    ACC_DOCUMENT_ID        INTEGER NOT NULL REFERENCES ACC_DOCUMENT ON DELETE CASCADE,
    ITEM_NAME              VARCHAR(200),
    ITEM_QUANTITY          NUMERIC(18,4) NOT NULL,
    ITEM_PRICE             NUMERIC(18,4) NOT NULL,
    ITEM_TOTAL_NO_VAT      NUMERIC(18,4),
    ITEM_PRICE_NO_VAT      NUMERIC(18,4),
    ITEM_TOTAL             NUMERIC(18,4),
    ITEM_BUY_PRICE         NUMERIC(18,4),
    ITEM_PRICE_NO_DISCOUNT NUMERIC(18,4),
    ITEM_DISCOUNT_PERCENT  DOUBLE PRECISION,
    ITEM_TYPE              INTEGER, -- disability of war invalids: 1 below, 2 from 50 %; else 0
    PRESCRIPTIONS          INTEGER
);
CREATE SEQUENCE ACC_DOCUMENT_ITEM_ID;

CREATE TABLE VETERAN_REPORT (
    ID              INTEGER NOT NULL PRIMARY KEY,
    START_DATE      DATE,
    END_DATE        DATE,
    ACC_DOCUMENT_ID INTEGER,
    CREATE_DATE     TIMESTAMP
);
CREATE SEQUENCE VETERAN_REPORT_ID;
CREATE INDEX VETERAN_REPORT_ACC_DOCUMENT ON VETERAN_REPORT (ACC_DOCUMENT_ID);
COMMIT;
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
COMMIT;
-- Inventories, transfers between stores, consignment, refused sales.

-- Where the running inventory has found more or less than the
-- stock. One row for all lots that differ only in their ID.
CREATE TABLE INVENTORY_TEMP (
    ID               INTEGER NOT NULL PRIMARY KEY,
    PARCEL_ID        INTEGER NOT NULL,
    SUPPLIER_ID      INTEGER NOT NULL REFERENCES SUPPLIER ON DELETE CASCADE,
    BUY_PRICE        NUMERIC(18,4) NOT NULL,
    SALE_PRICE       NUMERIC(18,4) NOT NULL,
    QUANTITY_DELTA   INTEGER NOT NULL,        -- found less expected
    SHELF_ID         INTEGER,
    DELIVERY_TYPE_ID INTEGER,
    DELTA_PRICE      NUMERIC(15,2),  -- corrections of the buy price
    UNIQUE (PARCEL_ID, SUPPLIER_ID, BUY_PRICE, SALE_PRICE, DELIVERY_TYPE_ID)
);
CREATE SEQUENCE INVENTORY_TEMP_ID;

-- The articles that the running inventory has counted.
CREATE TABLE INVENTORY_CHECK (
    ID         INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID INTEGER NOT NULL UNIQUE REFERENCES ARTICLE ON DELETE CASCADE
);
CREATE SEQUENCE INVENTORY_CHECK_ID;

-- The articles of a finished inventory.
CREATE TABLE INVENTORIZED_ITEMS (
    ID         INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID INTEGER NOT NULL REFERENCES ARTICLE ON DELETE CASCADE,
    INV_COR_ID INTEGER NOT NULL
);
CREATE SEQUENCE INVENTORIZED_ITEMS_ID;
CREATE INDEX INVENTORIZED_ITEMS_INV_COR ON INVENTORIZED_ITEMS (INV_COR_ID, ARTICLE_ID);

CREATE TABLE INVENT_PROCESS_INFO (
    ID             INTEGER NOT NULL PRIMARY KEY REFERENCES INV_COR ON DELETE CASCADE,
    ARTICLE_GROUPS VARCHAR(2000),
    START_DATE     TIMESTAMP
);

-- Everything that an inventory counted, not only the differences.
CREATE TABLE INVENTORY_FULL_INFO (
    ID               INTEGER NOT NULL PRIMARY KEY,
    INV_COR_ID       INTEGER,
    ARTICLE_ID       INTEGER NOT NULL,  -- the count outlives an article that is merged away and deleted
    DELIVERY_ITEM_ID INTEGER,
    SHELF_ID         INTEGER,
    QUANTITY_LEFT    INTEGER NOT NULL,
    QUANTITY_FOUND   INTEGER NOT NULL,
    BUY_PRICE        NUMERIC(18,4) NOT NULL,
    SALE_PRICE       NUMERIC(18,4) NOT NULL
);
CREATE SEQUENCE INVENTORY_FULL_INFO_ID;
CREATE INDEX INVENTORY_FULL_INFO_INV_COR ON INVENTORY_FULL_INFO (INV_COR_ID);

-- Goods moved between free sale and the fund: one document takes them out, another one brings them in.
CREATE TABLE STORE_TRANSFER (
    ID               INTEGER NOT NULL PRIMARY KEY,
    TRANSFER_DATE    DATE,
    SRC_DEL_TYPE_ID  INTEGER,
    DEST_DEL_TYPE_ID INTEGER,
    SRC_DOC_ID       INTEGER,  -- INV_COR
    DEST_DOC_ID      INTEGER,  -- DELIVERY
    REMARK           VARCHAR(2000)
);
CREATE SEQUENCE STORE_TRANSFER_ID;
CREATE INDEX STORE_TRANSFER_SRC_DOC ON STORE_TRANSFER (SRC_DOC_ID);
CREATE INDEX STORE_TRANSFER_DEST_DOC ON STORE_TRANSFER (DEST_DOC_ID);

CREATE TABLE STORE_TRANSFER_ITEM (
    ID                INTEGER NOT NULL PRIMARY KEY,
    STORE_TRANSFER_ID INTEGER NOT NULL REFERENCES STORE_TRANSFER ON DELETE CASCADE,
    SRC_DEL_ITEM_ID   INTEGER NOT NULL,
    DEST_DEL_ITEM_ID  INTEGER NOT NULL
);
CREATE SEQUENCE STORE_TRANSFER_ITEM_ID;
CREATE INDEX STORE_TRANSFER_ITEM_SRC ON STORE_TRANSFER_ITEM (SRC_DEL_ITEM_ID);
CREATE INDEX STORE_TRANSFER_ITEM_DEST ON STORE_TRANSFER_ITEM (DEST_DEL_ITEM_ID);

-- What was sold of a supplier's consignment goods.
CREATE TABLE CONSIGN_REPORT (
    ID              INTEGER NOT NULL PRIMARY KEY,
    SUPPLIER_ID     INTEGER REFERENCES SUPPLIER,
    REPORT_DATE     TIMESTAMP,
    BEGIN_DATE      TIMESTAMP,
    END_DATE        TIMESTAMP,
    TOTAL_BUY_PRICE NUMERIC(18,4)
);
CREATE SEQUENCE CONSIGN_REPORT_ID;
CREATE INDEX CONSIGN_REPORT_SUPPLIER ON CONSIGN_REPORT (SUPPLIER_ID);

-- The buy prices in a consignment report. Those of the deliveries may be corrected afterwards.
CREATE TABLE CONSIGN_REPORT_PRICE (
    CONSIGN_REPORT_ID INTEGER NOT NULL REFERENCES CONSIGN_REPORT,
    DELIVERY_ITEM_ID  INTEGER NOT NULL,
    BUY_PRICE         NUMERIC(18,4),
    PRIMARY KEY (CONSIGN_REPORT_ID, DELIVERY_ITEM_ID)
);

-- Changes of a sale's line after a consignment report has
-- settled it. The report still states the line as it was.
CREATE TABLE CONSIGN_CHANGE (
    ID                INTEGER NOT NULL PRIMARY KEY,
    DELIVERY_ITEM_ID  INTEGER NOT NULL,
    QUANTITY          INTEGER NOT NULL,  -- below 0 for goods that came back
    SETTLED_BY        INTEGER NOT NULL,  -- the report that had settled the line
    CONSIGN_REPORT_ID INTEGER            -- the later report that includes the change
);
CREATE SEQUENCE CONSIGN_CHANGE_ID;
CREATE INDEX CONSIGN_CHANGE_LOT ON CONSIGN_CHANGE (DELIVERY_ITEM_ID);

-- Articles that customers asked for and didn't get.
CREATE TABLE DENIAL (
    ID              INTEGER NOT NULL PRIMARY KEY,
    USER_ID         INTEGER,
    ARTICLE_ID      INTEGER REFERENCES ARTICLE ON DELETE CASCADE,
    DENIED_QUANTITY INTEGER,
    DENIAL_DATE     TIMESTAMP,
    BUY_PRICE_STAT  NUMERIC(18,4),  -- the last buy price before
    DEL_TYPE_ID     INTEGER
);
CREATE SEQUENCE DENIAL_ID;
CREATE INDEX DENIAL_ARTICLE ON DENIAL (ARTICLE_ID);
COMMIT;
-- Packs checked with the medicines verification system (EMVS).

CREATE TABLE EMVS_CLIENT (
    ID        INTEGER NOT NULL PRIMARY KEY,
    CLIENT_ID VARCHAR(100),
    LK        VARCHAR(50),  -- name of the workstation
    UNIQUE (CLIENT_ID, LK)
);
CREATE SEQUENCE EMVS_CLIENT_ID;

-- Requests about many packs.
CREATE TABLE EMVS_BULK_OPERATION (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    BULK_REQUEST_DATE      TIMESTAMP,
    EMVS_BULK_STATUS_ID    INTEGER,              -- 0 later, 1, 3 offline, 2 refused, 4 running, 5 lost, 6 done, 7 given up
    PROCESSING_DATE        TIMESTAMP,
    EMVS_COMMAND_TYPE_ID   INTEGER,              -- 1 verify, 2 reactivate, 3 supply, 8 decommission
    RESULTS_LOCATION       VARCHAR(200),
    ETA                    VARCHAR(50),
    EXPIRES                VARCHAR(50),
    EMVS_PRODUCTS_STATE_ID INTEGER,
    OPERATION_CODE         VARCHAR(10),
    RESPONSE_INFO          BLOB SUB_TYPE BINARY  -- XML, packed
);
CREATE SEQUENCE EMVS_BULK_OPERATION_ID;

-- Requests that any workstation may repeat later.
CREATE TABLE EMVS_OFFLINE_BULK_OPERATION (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    EMVS_BULK_OPERATION_ID INTEGER,
    IS_PROCESSED           FLAG,
    REGISTER_DATE          TIMESTAMP,
    PROCESSING_DATE        TIMESTAMP,
    DOCUMENT_TYPE_ID       INTEGER,  -- 1 delivery, 2 sale, 3 issue document, 4 credit note
    DOCUMENT_ID            INTEGER,
    LOCK_DATE              TIMESTAMP,
    LOCKER_ID              INTEGER,  -- the EMVS_CLIENT that repeats it now
    EMVS_CLIENT_ID         INTEGER,
    WARNING_COUNT          INTEGER,
    ALERT_COUNT            INTEGER
);
CREATE SEQUENCE EMVS_OFFLINE_BULK_OPERATION_ID;
CREATE INDEX EOBO_EMVS_BULK_OPERATION ON EMVS_OFFLINE_BULK_OPERATION (EMVS_BULK_OPERATION_ID);

-- Each pack that was scanned has one row.
CREATE TABLE EMVS_PACK (
    ID            INTEGER NOT NULL PRIMARY KEY,
    PRODUCT_CODE  VARCHAR(50),
    SERIAL_NUMBER VARCHAR(50),
    BATCH_ID      VARCHAR(50),
    EXPIRY_DATE   VARCHAR(20),  -- YYMMDD, as scanned
    BARCODE_TEXT  VARCHAR(500),
    REGISTER_DATE TIMESTAMP,
    USER_ID       INTEGER,
    LOST_ANSWER   FLAG           -- T: it may have been given out, though no saved document says so
);
CREATE SEQUENCE EMVS_PACK_ID;
CREATE INDEX EMVS_PACK_EXPIRY_DATE ON EMVS_PACK (PRODUCT_CODE, SERIAL_NUMBER, BATCH_ID, EXPIRY_DATE);

-- What the system was asked about a pack, and its answer.
CREATE TABLE EMVS_PACK_OPERATION (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    OPERATION_RESULT       FLAG,                  -- null = no answer yet
    EMVS_PRODUCT_STATE_ID  INTEGER,               -- 2 supplied, 3 stolen, 4 sample, 8 destroyed
    EMVS_PACK_ID           INTEGER REFERENCES EMVS_PACK,
    EMVS_TRANS_DATE        TIMESTAMP,
    EMVS_BULK_OPERATION_ID INTEGER,
    COLOR_INDEX            INTEGER,               -- how the answer is shown, 0 to 4
    ALERT_ID               VARCHAR(200),
    EMVS_COMMAND_TYPE_ID   INTEGER,               -- 1 verify, 2 reactivate, 3 supply, 8 decommission
    OPERATION_CODE         VARCHAR(50),
    RESPONSE_INFO          BLOB SUB_TYPE BINARY,  -- XML, packed
    EMVS_CLIENT_ID         INTEGER                -- -1 = none
);
CREATE SEQUENCE EMVS_PACK_OPERATION_ID;
CREATE INDEX EPO_EMVS_BULK_OPERATION ON EMVS_PACK_OPERATION (EMVS_BULK_OPERATION_ID);

CREATE TABLE EMVS_DELIVERY_ITEM_INFO (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    DELIVERY_ITEM_ID       INTEGER,
    EMVS_PACK_OPERATION_ID INTEGER
);
CREATE SEQUENCE EMVS_DELIVERY_ITEM_INFO_ID;
CREATE INDEX EDII_DELIVERY_ITEM ON EMVS_DELIVERY_ITEM_INFO (DELIVERY_ITEM_ID);
CREATE INDEX EDII_EMVS_PACK_OPERATION ON EMVS_DELIVERY_ITEM_INFO (EMVS_PACK_OPERATION_ID);

-- Packs of a sale's line. SALE_ITEM_ID is the first of the line's rows.
CREATE TABLE EMVS_SALE_ITEM_INFO (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    SALE_ITEM_ID           INTEGER,
    EMVS_PACK_OPERATION_ID INTEGER
);
CREATE SEQUENCE EMVS_SALE_ITEM_INFO_ID;
CREATE INDEX EMVS_SALE_ITEM_INFO_SALE_ITEM ON EMVS_SALE_ITEM_INFO (SALE_ITEM_ID);
CREATE INDEX ESII_EMVS_PACK_OPERATION ON EMVS_SALE_ITEM_INFO (EMVS_PACK_OPERATION_ID);

CREATE TABLE EMVS_SALE_COR_ITEM_INFO (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    SALE_COR_ITEM_ID       INTEGER,
    EMVS_PACK_OPERATION_ID INTEGER
);
CREATE SEQUENCE EMVS_SALE_COR_ITEM_INFO_ID;
CREATE INDEX ESCII_SALE_COR_ITEM ON EMVS_SALE_COR_ITEM_INFO (SALE_COR_ITEM_ID);
CREATE INDEX ESCII_EMVS_PACK_OPERATION ON EMVS_SALE_COR_ITEM_INFO (EMVS_PACK_OPERATION_ID);

CREATE TABLE EMVS_INV_COR_ITEM_INFO (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    INV_COR_ITEM_ID        INTEGER,
    EMVS_PACK_OPERATION_ID INTEGER
);
CREATE SEQUENCE EMVS_INV_COR_ITEM_INFO_ID;
CREATE INDEX EICII_INV_COR_ITEM ON EMVS_INV_COR_ITEM_INFO (INV_COR_ITEM_ID);
CREATE INDEX EICII_EMVS_PACK_OPERATION ON EMVS_INV_COR_ITEM_INFO (EMVS_PACK_OPERATION_ID);
COMMIT;
-- Orders to suppliers.

-- The program inserts rows without naming columns, here and in DELIVERY_ORDER_ITEM.
CREATE TABLE DELIVERY_ORDER (
    ID            INTEGER NOT NULL PRIMARY KEY,
    SUPPLIER_ID   INTEGER REFERENCES SUPPLIER,
    ORDER_TYPE_ID INTEGER,      -- N_DELIVERY_TYPE
    DOCUMENT_NO   INTEGER,
    PARAMS        VARCHAR(500), -- how the lines were worked out; twelve fields parted by bars
    UNIQUE (DOCUMENT_NO) USING DESCENDING INDEX DELIVERY_ORDER_DOCUMENT_NO
);
CREATE SEQUENCE DELIVERY_ORDER_ID;

CREATE TABLE DELIVERY_ORDER_ITEM (
    ID                INTEGER NOT NULL PRIMARY KEY,
    DELIVERY_ORDER_ID INTEGER NOT NULL REFERENCES DELIVERY_ORDER ON DELETE CASCADE,
    ARTICLE_ID        INTEGER NOT NULL REFERENCES ARTICLE,
    QUANTITY_EXIST    INTEGER NOT NULL,  -- stock at that time
    QUANTITY_ORDERED  INTEGER NOT NULL CHECK (QUANTITY_ORDERED >= 0),
    BUY_PRICE_STAT    NUMERIC(18,4) NOT NULL
);
CREATE SEQUENCE DELIVERY_ORDER_ITEM_ID;

CREATE TABLE DELIVERY_ORDER_INV_SETTINGS (
    ID               INTEGER NOT NULL PRIMARY KEY,
    DOCUMENT_TYPE_ID INTEGER,
    IS_ACTIVE        FLAG     -- whether such documents count as demand
);
CREATE SEQUENCE DELIVERY_ORDER_INV_SETTINGS_ID;

-- Stock and sales of the chain's other pharmacies, while an order for all of them is made.
CREATE TABLE ORDER_CHAIN_INFO (
    LOCAL_CLIENT_ID  INTEGER NOT NULL,
    ORDER_SIGNATURE  VARCHAR(20) NOT NULL,  -- of the order being made
    PHARM_ID         INTEGER NOT NULL,
    ARTICLE_ID       INTEGER NOT NULL,
    QUANTITY_LEFT1   INTEGER,               -- for free sale; those with 2 are for the fund
    QUANTITY_LEFT2   INTEGER,
    QUANTITY_ORDERED INTEGER,
    MIN_EXPIRY_DATE  TIMESTAMP,
    GIVEN_QUANTITY1  INTEGER,               -- sold
    GIVEN_QUANTITY2  INTEGER,
    PRIMARY KEY (LOCAL_CLIENT_ID, ORDER_SIGNATURE, ARTICLE_ID, PHARM_ID)
);
COMMIT;
-- The main distributor's catalogue with its promotions; every download replaces it.

-- Prices are per pack; those of the fund begin with NZOK.
CREATE TABLE ARTICLE_ORVEL (
    ID                    INTEGER NOT NULL PRIMARY KEY,  -- the distributor's code
    NAME                  VARCHAR(100),
    NZOK_CODE             VARCHAR(10),
    PRICE                 NUMERIC(18,4),
    NZOK_PRICE            NUMERIC(18,4),
    ZEMMY_TYPE            INTEGER,                       -- above 0: in that programme
    BASE_PRICE            NUMERIC(18,4),
    DISCOUNT              DOUBLE PRECISION,
    NZOK_BASE_PRICE       NUMERIC(18,4),
    NZOK_DISCOUNT         DOUBLE PRECISION,
    IS_DRUG               FLAG,
    PRICE_NODISCOUNT      NUMERIC(18,4),
    NZOK_PRICE_NODISCOUNT NUMERIC(18,4),
    EXPIRY_DATE           DATE,
    PRODUCER_ID           VARCHAR(30),
    INTERNET_PROHIBITION  INTEGER,                       -- above 0: only by telephone
    AKCIQ_DISCOUNT        DOUBLE PRECISION,              -- promotion, from AKCIQ_QUANTITY on
    AKCIQ_QUANTITY        INTEGER,
    AKCIQ_NZOK_DISCOUNT   DOUBLE PRECISION,
    AKCIQ_NZOK_QUANTITY   INTEGER
);
CREATE INDEX ARTICLE_ORVEL_NZOK_CODE ON ARTICLE_ORVEL (NZOK_CODE);

-- Promotions by quantity: from QUANTITY on, a discount or free packs (REBATE). Five steps, the fifth in the next table.
CREATE TABLE ACTION_ARTICLE_ORVEL (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    QUANTITY1              INTEGER,
    PERCENT_DISCOUNT1      DOUBLE PRECISION,
    REBATE_DISCOUNT1       INTEGER,
    NZOK_QUANTITY1         INTEGER,
    NZOK_PERCENT_DISCOUNT1 DOUBLE PRECISION,
    NZOK_REBATE_DISCOUNT1  INTEGER,
    QUANTITY2              INTEGER,
    PERCENT_DISCOUNT2      DOUBLE PRECISION,
    REBATE_DISCOUNT2       INTEGER,
    NZOK_QUANTITY2         INTEGER,
    NZOK_PERCENT_DISCOUNT2 DOUBLE PRECISION,
    NZOK_REBATE_DISCOUNT2  INTEGER,
    QUANTITY3              INTEGER,
    PERCENT_DISCOUNT3      DOUBLE PRECISION,
    REBATE_DISCOUNT3       INTEGER,
    NZOK_QUANTITY3         INTEGER,
    NZOK_PERCENT_DISCOUNT3 DOUBLE PRECISION,
    NZOK_REBATE_DISCOUNT3  INTEGER,
    QUANTITY4              INTEGER,
    PERCENT_DISCOUNT4      DOUBLE PRECISION,
    REBATE_DISCOUNT4       INTEGER,
    NZOK_QUANTITY4         INTEGER,
    NZOK_PERCENT_DISCOUNT4 DOUBLE PRECISION,
    NZOK_REBATE_DISCOUNT4  INTEGER
);

CREATE TABLE ACTION_ARTICLE_ORVEL2 (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    REBATE_ARTICLE_ID1     INTEGER,  -- what is given free
    REBATE_ARTICLE_ID2     INTEGER,
    REBATE_ARTICLE_ID3     INTEGER,
    REBATE_ARTICLE_ID4     INTEGER,
    REBATE_ARTICLE_ID5     INTEGER,
    REBATE_ARTICLE_NAME1   VARCHAR(100),
    REBATE_ARTICLE_NAME2   VARCHAR(100),
    REBATE_ARTICLE_NAME3   VARCHAR(100),
    REBATE_ARTICLE_NAME4   VARCHAR(100),
    REBATE_ARTICLE_NAME5   VARCHAR(100),
    QUANTITY5              INTEGER,
    PERCENT_DISCOUNT5      DOUBLE PRECISION,
    REBATE_DISCOUNT5       INTEGER,
    NZOK_QUANTITY5         INTEGER,
    NZOK_PERCENT_DISCOUNT5 DOUBLE PRECISION,
    NZOK_REBATE_DISCOUNT5  INTEGER
);

CREATE TABLE PRODUCER_ORVEL (
    ID   VARCHAR(30) NOT NULL PRIMARY KEY,
    NAME VARCHAR(200)
);

-- Promotions for reaching a quantity or sum.
CREATE TABLE ORVEL_TARGETACTION (
    ID             INTEGER NOT NULL PRIMARY KEY,
    NAME           VARCHAR(200),
    START_DATE     TIMESTAMP,
    END_DATE       TIMESTAMP,
    TARGET_AMOUNT  NUMERIC(18,4),
    PRIORITY       INTEGER,
    IS_WEB_DENIED  INTEGER,
    ACTION_TYPE_ID INTEGER,
    MIN_QTY        INTEGER,
    MAX_QTY        INTEGER,
    REBATE_QTY     INTEGER
);

CREATE TABLE ORVEL_TARGETACTION_ITEM (
    ID               INTEGER NOT NULL PRIMARY KEY,
    TARGETACTION_ID  INTEGER,
    PRODUCER_ID      VARCHAR(30),  -- either this or ARTICLE_ID
    ARTICLE_ID       INTEGER,
    MIN_QTY          INTEGER,
    MAX_QTY          INTEGER,
    DISCOUNT_TYPE_ID INTEGER,
    DISCOUNT_PERCENT DOUBLE PRECISION,
    TARGET_AMOUNT    NUMERIC(18,4)
);

CREATE TABLE ORVEL_TARGETACTION_RABAT (
    ID              INTEGER NOT NULL PRIMARY KEY,
    TARGETACTION_ID INTEGER,
    ARTICLE_ID      INTEGER,
    QTY             INTEGER
);

CREATE TABLE ARTICLE_ORVEL_TARGETACTION (
    ID              INTEGER,
    TARGETACTION_ID INTEGER
);
CREATE INDEX ARTICLE_ORVEL_TARGETACTION_ID ON ARTICLE_ORVEL_TARGETACTION (ID);
COMMIT;
-- Suppliers' ordering services: settings, catalogues, promotions, orders sent.

-- One row for each supplier that has an ordering service.
CREATE TABLE WS_ORDER_SETTINGS (
    ID                   INTEGER NOT NULL PRIMARY KEY,
    SUPPLIER_ID          INTEGER REFERENCES SUPPLIER ON DELETE CASCADE,
    LAST_NOM_UPDATE_DATE TIMESTAMP,
    SERVER_URL1          VARCHAR(255),
    SERVER_URL2          VARCHAR(255),
    USER_NAME            VARCHAR(255),
    PWD                  VARCHAR(255),
    CUSTOMER_CODE        VARCHAR(50),
    STORE_CODE           VARCHAR(10),
    IS_ACTIVE_FOR_ORDERS FLAG,
    UNIQUE (SUPPLIER_ID)
);
CREATE SEQUENCE WS_ORDER_SETTINGS_ID;

-- Pharmacies that order under their own names.
CREATE TABLE WS_ORDER_CHAIN_OBJECT (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(200)
);
CREATE SEQUENCE WS_ORDER_CHAIN_OBJECT_ID;

CREATE TABLE WS_ORDER_CO_SETTINGS (
    ID                       INTEGER NOT NULL PRIMARY KEY,
    WS_ORDER_CHAIN_OBJECT_ID INTEGER REFERENCES WS_ORDER_CHAIN_OBJECT ON DELETE CASCADE,
    SUPPLIER_ID              INTEGER REFERENCES SUPPLIER ON DELETE CASCADE,
    USER_NAME                VARCHAR(255),
    PWD                      VARCHAR(255),
    CUSTOMER_CODE            VARCHAR(20),
    STORE_CODE               VARCHAR(10),
    UNIQUE (WS_ORDER_CHAIN_OBJECT_ID, SUPPLIER_ID)
);
CREATE SEQUENCE WS_ORDER_CO_SETTINGS_ID;

CREATE TABLE WS_ORDER (
    ID                INTEGER NOT NULL PRIMARY KEY,  -- also the number that the supplier sees
    WS_ORDER_CHAIN_OBJECT_ID INTEGER,                -- the pharmacy in whose name it was ordered; null: this one
    DOCUMENT_DATE     TIMESTAMP,
    SUPPLIER_ID       INTEGER REFERENCES SUPPLIER,
    DELIVERY_TYPE_ID  INTEGER,
    GEN_TYPE          INTEGER,                       -- 0 by hand, 1 reserves, 2 sales, 3 sales and stock, 4 refusals
    SUPPLIER_ORDER_ID VARCHAR(50),
    SUPPLIER_DOC_NO   VARCHAR(20),                   -- the invoice; null until delivered
    SUPPLIER_DOC_DATE DATE,
    DISCOUNT_AMOUNT   NUMERIC(18,4),
    NET_AMOUNT_NO_VAT NUMERIC(18,4),
    VAT_AMOUNT        NUMERIC(18,4),
    NET_AMOUNT        NUMERIC(18,4),
    DOCUMENT_DATA     BLOB SUB_TYPE BINARY           -- the delivery, packed
);
CREATE SEQUENCE WS_ORDER_ID;
CREATE INDEX WS_ORDER_SUPPLIER_ORDER ON WS_ORDER (SUPPLIER_ID, SUPPLIER_ORDER_ID);
CREATE INDEX WS_ORDER_SUPPLIER_DOCUMENT_DATE ON WS_ORDER (SUPPLIER_ID, DOCUMENT_DATE);

CREATE TABLE WS_ORDER_ITEM (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    WS_ORDER_ID         INTEGER NOT NULL REFERENCES WS_ORDER ON DELETE CASCADE,
    ARTICLE_ID          INTEGER REFERENCES ARTICLE ON DELETE SET NULL,
    SUPPLIER_ARTICLE_ID VARCHAR(30),
    QUANTITY            INTEGER NOT NULL CHECK (QUANTITY >= 0),  -- in the measure of orders
    SUPPLIER_PRICE      NUMERIC(18,4) NOT NULL
);
CREATE SEQUENCE WS_ORDER_ITEM_ID;

-- The catalogues of suppliers with an ordering service.
CREATE TABLE SUPPLIER_ARTICLE (
    ID                            INTEGER NOT NULL PRIMARY KEY,
    SUPPLIER_ID                   INTEGER REFERENCES SUPPLIER ON DELETE CASCADE,
    SUPPLIER_ARTICLE_ID           VARCHAR(50),  -- the supplier's code
    NAME                          VARCHAR(255),
    IS_DRUG                       FLAG,
    PROMO_DESCRIPTION_FREE        VARCHAR(4000),
    PROMO_DESCRIPTION_NZOK        VARCHAR(4000),
    SALE_PRICE                    NUMERIC(18,4),
    DISCOUNT_PERCENT              DOUBLE PRECISION,
    SALE_PRICE_WITH_DISCOUNT      NUMERIC(18,4),
    NZOK_SALE_PRICE               NUMERIC(18,4),
    NZOK_DISCOUNT_PERCENT         DOUBLE PRECISION,
    NZOK_SALE_PRICE_WITH_DISCOUNT NUMERIC(18,4),
    NZOK_CODE                     VARCHAR(10),
    SUPPLIER_PRODUCER_NAME        VARCHAR(255),
    CYR_NAME                      VARCHAR(200),
    SUPPLIER_PRODUCER_ID          VARCHAR(30),
    MEASURE_NAME                  VARCHAR(100),
    NZOK_RETAILER_MAX_PRICE       NUMERIC(18,4),
    IN_STOCK                      FLAG,
    IS_REJECTION_DELIVERED        FLAG,
    IS_IN_TARGET_ACTION           FLAG,
    EXPIRY_DATE                   DATE,
    PROMO_QUANTITY                INTEGER,
    PROMO_RABAT_QUANTITY          INTEGER,
    PROMO_RABAT_ARTICLE_ID        VARCHAR(30),  -- what is given free
    PROMO_DISCOUNT_PERCENT        DOUBLE PRECISION,
    PROMO_RABAT_NAME              VARCHAR(200),
    BARCODE1                      VARCHAR(20),
    BARCODE2                      VARCHAR(20)
);
CREATE SEQUENCE SUPPLIER_ARTICLE_ID;
CREATE INDEX SA_SUPPLIER_SUPPLIER_ARTICLE ON SUPPLIER_ARTICLE (SUPPLIER_ID, SUPPLIER_ARTICLE_ID);
CREATE INDEX SA_SUPPLIER_ARTICLE ON SUPPLIER_ARTICLE (SUPPLIER_ARTICLE_ID);

-- What the distributor's service tells about its articles.
CREATE TABLE QUARNEL_ARTICLE (
    ID                      INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID              VARCHAR(30),  -- the distributor's code
    CYR_NAME                VARCHAR(200),
    LAT_NAME                VARCHAR(200),
    PRODUCER_NAME           VARCHAR(200),
    MEASURE_NAME            VARCHAR(100),
    PRODUCER_CODE           VARCHAR(30),
    SALE_PRICE              NUMERIC(18,4),
    BASE_PRICE              NUMERIC(18,4),
    MAX_PRICE               NUMERIC(18,4),
    NHIF_SALE_PRICE         NUMERIC(18,4),
    NHIF_BASE_PRICE         NUMERIC(18,4),
    NHIF_MAX_PRICE          NUMERIC(18,4),
    NHIF_CODE               VARCHAR(10),
    IS_MEDICAL_PRESCRIPTION FLAG,
    IS_WEB_SALE_PROHIBITION FLAG,
    IS_DRUGSTORE_ALLOWED    FLAG,
    IS_DRUG                 FLAG,
    IS_FOR_REFRIGERATOR     FLAG,
    ADVERTISMENT_TEXT       BLOB SUB_TYPE TEXT,
    DESCRIPTION             BLOB SUB_TYPE TEXT,
    BARCODE1                VARCHAR(20),
    BARCODE2                VARCHAR(20),
    OVERRATE_GROUP_ID       INTEGER
);
CREATE SEQUENCE QUARNEL_ARTICLE_ID;

CREATE TABLE QUARNEL_PROMOTION (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    PROMO_NAME             VARCHAR(200),
    INTERNAL_NAME          VARCHAR(200),
    ARTICLE_ID             VARCHAR(30),  -- the distributor's code
    START_DATE             TIMESTAMP,
    END_DATE               TIMESTAMP,
    IS_EXCLUSIVE           FLAG,
    IS_QUARNEL_ACTION      FLAG,
    IS_ZEMMY               FLAG,
    IS_WEB_DENIED          FLAG,
    IS_DAILY_PROMO         FLAG,
    IS_TOP_OFFER           FLAG,
    PRODUCT_PROMO_ID       INTEGER,
    TARGET_PROMO_ID        INTEGER,
    PROMO_QUANTITY         INTEGER,
    PROMO_DISCOUNT_TYPE    NUMERIC(18,4),
    PROMO_RABAT_QUANTITY   INTEGER,
    PROMO_RABAT_ARTICLE_ID VARCHAR(30),
    PROMO_DISCOUNT_PERCENT DOUBLE PRECISION,
    TARGET_AMOUNT          NUMERIC(18,4),
    TARGET_MIN_QUANTITY    INTEGER,
    TARGET_MAX_QUANTITY    INTEGER,
    TARGET_RABAT_QUANTITY  INTEGER,
    MIN_QUANTITY           INTEGER,
    MAX_QUANTITY           INTEGER,
    INFO_TEXT              BLOB SUB_TYPE TEXT,
    ORDER_TYPE_RESTRICTION INTEGER
);
CREATE SEQUENCE QUARNEL_PROMOTION_ID;
CREATE INDEX QUARNEL_PROMOTION_ARTICLE ON QUARNEL_PROMOTION (ARTICLE_ID);

CREATE TABLE QUARNEL_PROMO_REBATE (
    ID               INTEGER NOT NULL PRIMARY KEY,
    TARGET_PROMO_ID  INTEGER,
    RABAT_ARTICLE_ID VARCHAR(30),
    RABAT_QUANTITY   INTEGER,
    ARTICLE_ID       VARCHAR(30),
    PRODUCT_PROMO_ID INTEGER
);
CREATE SEQUENCE QUARNEL_PROMO_REBATE_ID;
COMMIT;
-- A pharmacy in a chain: central services, transfers, imports, loyalty programme.

-- Holds one row: how this pharmacy works with its chain's server.
CREATE TABLE PHARMACY_WORKING_MODE (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    USE_VIRELAN           FLAG,         -- master data belongs to the chain's server
    VIRELAN_INET_ADDRESS  VARCHAR(255),
    VIRELAN_PHARMACY_ID   INTEGER,
    VIRELAN_PHARMACY_PASS VARCHAR(100),
    WS_SERVER_ADDRESS     VARCHAR(255),
    WS_USER_NAME          VARCHAR(100),
    WS_PASSWORD           VARCHAR(255) CHARACTER SET OCTETS  -- scrambled; any bytes
);

-- Changes of master data that the chain's server has to approve.
CREATE TABLE NOM_UPDATE_REQUEST (
    ID              INTEGER NOT NULL PRIMARY KEY,
    USER_ID         INTEGER,
    NOMENCLATURE_ID INTEGER,               -- 1 article, 2 group, 3 supplier, 4 producer, 5 measure, 6 statements
    UPDATE_ACTION   INTEGER,               -- 1 add, 2 change, 3 delete
    DATE_CREATED    TIMESTAMP,
    DESCRIPTION     VARCHAR(200),
    NOM_OBJECT_DATA BLOB SUB_TYPE BINARY,  -- the record, packed
    IS_SEND         FLAG
);
CREATE SEQUENCE NOM_UPDATE_REQUEST_ID;
CREATE INDEX NOM_UPDATE_REQUEST_IS_SEND ON NOM_UPDATE_REQUEST (NOMENCLATURE_ID, IS_SEND);

-- The stock of the chain's central store.
CREATE TABLE CENTRAL_AVAILABLE_ARTICLE (
    ID            INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID    INTEGER,
    QUANTITY_LEFT INTEGER,
    DEL_TYPE_ID   INTEGER
);
CREATE SEQUENCE CENTRAL_AVAILABLE_ARTICLE_ID;
CREATE INDEX CAA_ARTICLE ON CENTRAL_AVAILABLE_ARTICLE (ARTICLE_ID);

-- Goods that another pharmacy sent.
CREATE TABLE CENTRAL_TRANSFER (
    EVENT_DATE  TIMESTAMP,
    PHARM_NAME  VARCHAR(200),
    DELIVERY_ID INTEGER  -- the delivery that it became here
);
CREATE INDEX CENTRAL_TRANSFER_EVENT_DATE ON CENTRAL_TRANSFER (EVENT_DATE);

CREATE TABLE PARTNER_SALE (
    ID               INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    PARTNER_ORDER_ID INTEGER
);
CREATE UNIQUE INDEX PARTNER_SALE_ORDER ON PARTNER_SALE (PARTNER_ORDER_ID);

CREATE TABLE LOYALTY_SALE (
    ID                            INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    LOYALTY_EVENT_ID              INTEGER,
    LOYALTY_DISCOUNT_SUM          NUMERIC(18,4),  -- paid with points
    LOYALTY_POINTS_GENERATED      DOUBLE PRECISION,
    LOYALTY_DISCOUNT_SUM_EVENT_ID INTEGER
);

-- The card by which the chain still knows a customer who has got another one.
CREATE TABLE LOYALTY_CHANGED_CARD (
    CUSTOMER_ID INTEGER NOT NULL PRIMARY KEY REFERENCES CUSTOMER ON DELETE CASCADE,
    KNOWN_CARD  VARCHAR(50) NOT NULL
);

-- Points that a card has given, or may have given, for a discount. A row belongs to one sale, which may still
-- change until it is stored with that discount.
CREATE TABLE LOYALTY_SPENT_POINTS (
    ENTRY_KEY     BIGINT NOT NULL PRIMARY KEY,  -- the sale's
    CARD          VARCHAR(50) NOT NULL,
    POINTS_BEFORE DOUBLE PRECISION,             -- on the card
    POINTS_GIVEN  DOUBLE PRECISION,
    DISCOUNT_SUM  NUMERIC(18,4),
    EVENT_ID      INTEGER,                      -- null: the service hasn't answered
    SPENT_ON      TIMESTAMP,
    CONNECTION_ID BIGINT                        -- of the workstation
);
CREATE INDEX LOYALTY_SPENT_POINTS_CARD ON LOYALTY_SPENT_POINTS (CARD);

CREATE TABLE LOYALTY_INV_COR (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    LOYALTY_EVENT_ID    INTEGER,
    LOYALTY_POINTS_USED DOUBLE PRECISION
);

-- Articles that can be bought with points.
CREATE TABLE LOYALTY_BONUS_ARTICLE (
    ID            INTEGER NOT NULL PRIMARY KEY,  -- the article, which may be unknown here
    PACK_QUANTITY NUMERIC(18,4),
    BONUS_POINTS  NUMERIC(18,4)
);

-- Packages of data from another pharmacy. IMP_ columns hold its identifiers and numbers.
CREATE TABLE IMPORT_DATA (
    ID          INTEGER NOT NULL PRIMARY KEY,
    FILE_NAME   VARCHAR(255),
    IMPORT_DATE TIMESTAMP
);
CREATE SEQUENCE IMPORT_DATA_ID;

CREATE TABLE IMPORT_DATA_ITEM (
    ID             INTEGER NOT NULL PRIMARY KEY,
    IMPORT_DATA_ID INTEGER REFERENCES IMPORT_DATA ON DELETE CASCADE,
    FILE_NAME      VARCHAR(255),
    FILE_DATA      BLOB SUB_TYPE BINARY,
    IS_IMPORTED    FLAG,
    DELIVERY_ID    INTEGER  -- the newest delivery made from this file
);
CREATE SEQUENCE IMPORT_DATA_ITEM_ID;

-- Quantities that an import had to round.
CREATE TABLE IMPORT_QUANTITY_COR (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    IMPORT_DATA_ITEM_ID INTEGER REFERENCES IMPORT_DATA_ITEM ON DELETE CASCADE,
    IMP_QUANTITY        INTEGER,
    IMP_ATOMIC_FACTOR   INTEGER,
    QUANTITY            INTEGER,
    ATOMIC_FACTOR       INTEGER,
    DELIVERY_ITEM_ID    INTEGER
);
CREATE SEQUENCE IMPORT_QUANTITY_COR_ID;

CREATE TABLE IMPORT_ARTICLE_GROUP (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    IMPORT_DATA_ID        INTEGER REFERENCES IMPORT_DATA ON DELETE CASCADE,
    IMP_ARTICLE_GROUP_ID  INTEGER,
    NAME                  VARCHAR(200),
    MAX_OVERRATE          DOUBLE PRECISION,
    DEFAULT_DISCOUNT      DOUBLE PRECISION,
    TICKET_GROUP          INTEGER,
    DEFAULT_NZOK_DISCOUNT DOUBLE PRECISION,
    CUSTOM_CARDS_DISCOUNT DOUBLE PRECISION
);
CREATE SEQUENCE IMPORT_ARTICLE_GROUP_ID;
CREATE INDEX IAG_IMP_ARTICLE_GROUP ON IMPORT_ARTICLE_GROUP (IMPORT_DATA_ID, IMP_ARTICLE_GROUP_ID);

CREATE TABLE IMPORT_PRODUCER (
    ID                INTEGER NOT NULL PRIMARY KEY,
    IMPORT_DATA_ID    INTEGER REFERENCES IMPORT_DATA ON DELETE CASCADE,
    IMP_PRODUCER_ID   INTEGER,
    NAME              VARCHAR(200),
    IS_ACTIVE         FLAG,
    ADDRESS           VARCHAR(255),
    TEL               VARCHAR(100),
    EMAIL             VARCHAR(100),
    TAX_NO            VARCHAR(30),
    BULSTAT           VARCHAR(30),
    BANK_NAME         VARCHAR(100),
    BANK_ACCOUNT      VARCHAR(50),
    BANK_CODE         VARCHAR(30),
    IBAN_BANK_CODE    VARCHAR(30),
    IBAN_BANK_ACCOUNT VARCHAR(50),
    IBAN_VAT_ACCOUNT  VARCHAR(50),
    VAT_ID            VARCHAR(30)
);
CREATE SEQUENCE IMPORT_PRODUCER_ID;
CREATE INDEX IMPORT_PRODUCER_IMP_PRODUCER ON IMPORT_PRODUCER (IMPORT_DATA_ID, IMP_PRODUCER_ID);

CREATE TABLE IMPORT_SHELF (
    ID             INTEGER NOT NULL PRIMARY KEY,
    IMPORT_DATA_ID INTEGER REFERENCES IMPORT_DATA ON DELETE CASCADE,
    IMP_SHELF_ID   INTEGER,
    NAME           VARCHAR(200),
    DESCRIPTION    VARCHAR(500)
);
CREATE SEQUENCE IMPORT_SHELF_ID;
CREATE INDEX IMPORT_SHELF_IMP_SHELF ON IMPORT_SHELF (IMPORT_DATA_ID, IMP_SHELF_ID);

CREATE TABLE IMPORT_SUPPLIER_CODE (
    ID                INTEGER NOT NULL PRIMARY KEY,
    IMPORT_DATA_ID    INTEGER REFERENCES IMPORT_DATA ON DELETE CASCADE,
    IMPORT_ARTICLE_ID INTEGER,
    SUPPLIER_ID       INTEGER REFERENCES SUPPLIER ON DELETE CASCADE,
    SUPPLIER_CODE     VARCHAR(30)
);
CREATE SEQUENCE IMPORT_SUPPLIER_CODE_ID;
CREATE INDEX ISC_IMPORT_DATA_IMPORT_ARTICLE ON IMPORT_SUPPLIER_CODE (IMPORT_DATA_ID, IMPORT_ARTICLE_ID);
COMMIT;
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
COMMIT;
-- Catalogue of reports with their layouts; statements of the SQL editor.

-- A report with its layout, or a group of the reports menu, which has no DATACLASS.
CREATE TABLE REPORT (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    IS_STATIC             FLAG,          -- a printout that windows run by its name; not in the menu
    MENU_ITEM_NAME        VARCHAR(200),
    SORT_NO               INTEGER,
    PARENT_MENU_ITEM_NAME VARCHAR(200),
    DATACLASS             VARCHAR(200),
    REPORT_NAME           VARCHAR(200),  -- the name by which the program finds it
    TEMPLATE              BLOB SUB_TYPE BINARY,
    OBJECT_ID             INTEGER,
    IS_MODIFIED           FLAG,          -- the layout was changed in this pharmacy
    UNIQUE (REPORT_NAME),
    UNIQUE (MENU_ITEM_NAME)
);
CREATE SEQUENCE REPORT_ID;
CREATE INDEX REPORT_OBJECT ON REPORT (OBJECT_ID);

CREATE TABLE N_REPORT_CATEGORY (
    ID      INTEGER NOT NULL PRIMARY KEY,
    NAME    VARCHAR(100),
    SORT_NO INTEGER
);

CREATE TABLE REPORT_CATEGORY (
    DATA_CLASS    VARCHAR(100),
    CATEGORY_NAME VARCHAR(100),
    UNIQUE (DATA_CLASS)
);

-- Reports of the grid-report program.
CREATE TABLE GR_REPORT (
    ID           INTEGER NOT NULL PRIMARY KEY,
    DISPLAY_NAME VARCHAR(200),
    CATEGORY1    VARCHAR(100),
    CATEGORY2    VARCHAR(100),
    CATEGORY3    VARCHAR(100),
    NAME         VARCHAR(200)  -- N18_ begins those for auditors
);

CREATE TABLE SQL_TEMPLATES (
    ID                 INTEGER NOT NULL PRIMARY KEY,
    TEMPLATE_NAME      VARCHAR(200),
    SQL_TEXT           BLOB SUB_TYPE TEXT,
    IS_TEMPLATE_ACTIVE FLAG
);
CREATE SEQUENCE SQL_TEMPLATES_ID;

-- The program inserts rows without naming columns.
CREATE TABLE SQL_EDITOR_LOG (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    SQL_EDITOR_USER_ID  INTEGER,
    SCRIPT_EXECUTE_TIME TIMESTAMP,
    SCRIPT_TEXT         BLOB SUB_TYPE TEXT
);
CREATE SEQUENCE SQL_EDITOR_LOG_ID;
COMMIT;
-- Cash book, expenses, backups, traces of a data import.

CREATE TABLE EXPENSE_TYPE (
    ID        INTEGER NOT NULL PRIMARY KEY,
    PARENT_ID INTEGER REFERENCES EXPENSE_TYPE,
    NAME      VARCHAR(200)
);
CREATE SEQUENCE EXPENSE_TYPE_ID;

CREATE TABLE EXPENSE (
    ID              INTEGER NOT NULL PRIMARY KEY,
    EXPENSE_TYPE_ID INTEGER REFERENCES EXPENSE_TYPE,
    EXPENSE_DATE    DATE,
    AMOUNT          NUMERIC(18,4),  -- without VAT; below 0 is an income
    VAT             DOUBLE PRECISION,
    REMARK          VARCHAR(500)
);
CREATE SEQUENCE EXPENSE_ID;
CREATE INDEX EXPENSE_EXPENSE_DATE ON EXPENSE (EXPENSE_DATE);

-- The cash at the beginning of a day, and when the day's page was last looked at.
CREATE TABLE CASH_BOOK (
    SALDO_DATE     DATE NOT NULL PRIMARY KEY,
    KRAINO_SALDO   NUMERIC(18,4) NOT NULL,
    NACHALNO_SALDO NUMERIC(18,4) NOT NULL
);

-- Which workstation makes backups, and when.
CREATE TABLE BACKUP_TASK (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    STATION_ID            VARCHAR(100),  -- the workstation
    BACKUP_TIME           TIME,
    DEST_FOLDER           VARCHAR(500),
    LAST_BACKUP_TIMESTAMP TIMESTAMP,
    LAST_BACKUP_FILE_NAME VARCHAR(500),
    LAST_BACKUP_INFO      VARCHAR(100),  -- size in bytes
    UNIQUE (STATION_ID)
);
CREATE SEQUENCE BACKUP_TASK_ID;

-- Foreign patients taken over from another program.
CREATE TABLE TEMP_EU_IMPORT (
    ID    INTEGER NOT NULL PRIMARY KEY,
    EU_ID INTEGER  -- number in the other program
);
CREATE INDEX TEMP_EU_IMPORT_EU ON TEMP_EU_IMPORT (EU_ID);
COMMIT;
-- The stock ledger: every movement of goods in one view, and the totals per article.

-- All movements of goods, a row for each line of a document that changes a lot. QUANTITY is in the smallest unit, and above 0 for
-- goods that come in.
--
--   SOURCE  LINE_ID        DOC_ID    DOC_TYPE_ID
--   1       DELIVERY_ITEM  DELIVERY  DEL_TYPE_ID
--   2       SALE_ITEM      SALE      SALE_TYPE_ID
--   3       INV_COR_ITEM   INV_COR   DOCUMENT_TYPE_ID
--   4       SALE_COR_ITEM  SALE_COR  0
--
-- DEL_TYPE_ID is the store of the lot, whatever the document says. All rows count, whatever flags their documents have: a storno
-- is a movement of its own. The stock at a past moment is the QUANTITY_LEFT of the lots less the movements since.
--
-- To be fast, compare MOVED_AT without CAST, and reach the view by WHERE, a subquery or LEFT JOIN: an inner join from a table reads
-- all movements.
CREATE VIEW STOCK_MOVE (SOURCE, LINE_ID, DOC_ID, DOC_TYPE_ID, MOVED_AT, LOT_ID, ARTICLE_ID, DEL_TYPE_ID, QUANTITY) AS
SELECT 1, L.ID, D.ID, D.DEL_TYPE_ID, D.DEL_DATE, L.ID, L.ARTICLEID, D.DEL_TYPE_ID, L.QUANTITY
FROM DELIVERY_ITEM L
JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
UNION ALL
SELECT 2, I.ID, H.ID, H.SALE_TYPE_ID, H.SALE_DATE, L.ID, L.ARTICLEID, D.DEL_TYPE_ID, -I.GIVEN_QUANTITY
FROM SALE_ITEM I
JOIN SALE H ON H.ID = I.SALE_ID
JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
-- "+ 0" keeps the index out: nearly all lines are like this.
WHERE I.SOLD_AT + 0 IS NULL
UNION ALL
SELECT 2, I.ID, H.ID, H.SALE_TYPE_ID, I.SOLD_AT, L.ID, L.ARTICLEID, D.DEL_TYPE_ID, -I.GIVEN_QUANTITY
FROM SALE_ITEM I
LEFT JOIN SALE H ON H.ID = I.SALE_ID  -- LEFT JOIN makes the few merged lines be read by the index of SOLD_AT
LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
WHERE I.SOLD_AT > '1900-01-01'
UNION ALL
SELECT 3, I.ID, H.ID, H.DOCUMENT_TYPE_ID, H.DOCUMENT_DATE, L.ID, L.ARTICLEID, D.DEL_TYPE_ID, I.QUANTITY
FROM INV_COR_ITEM I
JOIN INV_COR H ON H.ID = I.INV_COR_ID
JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
WHERE I.COUNTED_AT IS NULL
UNION ALL
SELECT 3, I.ID, H.ID, H.DOCUMENT_TYPE_ID, I.COUNTED_AT, L.ID, L.ARTICLEID, D.DEL_TYPE_ID, I.QUANTITY
FROM INV_COR_ITEM I
JOIN INV_COR H ON H.ID = I.INV_COR_ID
JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
WHERE I.COUNTED_AT IS NOT NULL
UNION ALL
SELECT 4, I.ID, H.ID, 0, H.DOCUMENT_DATE, L.ID, L.ARTICLEID, D.DEL_TYPE_ID, -COALESCE(I.DELTA_QUANTITY, 0)
FROM SALE_COR_ITEM I
JOIN SALE_COR H ON H.ID = I.SALE_COR_ID
JOIN SALE_ITEM S ON S.ID = I.SALE_ITEM_ID
JOIN DELIVERY_ITEM L ON L.ID = S.DELIVERY_ITEM_ID
LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID;

-- The numbers of operations in the register of controlled drugs (SP_GET_SPEC_REG_OPER_NO). They stay when the
-- document changes or goes.
CREATE TABLE DRUG_OPERATION (
    YEAR_NO      INTEGER NOT NULL,
    OPERATION_NO INTEGER NOT NULL,
    SOURCE       INTEGER NOT NULL,  -- with the next: as in STOCK_MOVE
    DOC_ID       INTEGER NOT NULL,
    ARTICLE_ID   INTEGER NOT NULL,
    DRUG_TYPE_ID INTEGER,           -- the article's type then; it may have left the list of controlled drugs since
    PRIMARY KEY (YEAR_NO, OPERATION_NO)
);
CREATE INDEX DRUG_OPERATION_DOC ON DRUG_OPERATION (DOC_ID, ARTICLE_ID);

-- The movements with their HEADING in turnover reports:
--
--   1 bought              4, 5  corrections in, out    8 written off             11 came from another store of the pharmacy
--   2 sold                6, 7  inventories in, out    9 given as samples        12 issued with a protocol
--   3 credited                                        10 back to the consignor   13, 14  changes of that, in and out
CREATE VIEW TURNOVER_MOVE AS
SELECT M.*, CASE WHEN SOURCE = 1 THEN IIF(EXISTS (SELECT 1 FROM STORE_TRANSFER WHERE DEST_DOC_ID = DOC_ID), 11, 1)
                 WHEN SOURCE = 2 THEN 2
                 WHEN SOURCE = 4 THEN 3
                 WHEN DOC_TYPE_ID IN (2, 12, 13, 14, 17, 18) THEN IIF(QUANTITY > 0, 6, 7)
                 WHEN DOC_TYPE_ID IN (3, 7) THEN 8
                 WHEN DOC_TYPE_ID IN (4, 8) THEN 9
                 WHEN DOC_TYPE_ID = 5 THEN 10
                 WHEN DOC_TYPE_ID IN (10, 11) THEN 12
                 WHEN DOC_TYPE_ID IN (1, 6) THEN IIF(QUANTITY > 0, 4, 5)
                 WHEN DOC_TYPE_ID = 9 THEN IIF(QUANTITY > 0, 13, 14) END HEADING
FROM STOCK_MOVE M;

-- What may be sold of each article: the sum of its lots that are neither held
-- back nor blocked. Triggers keep it in a table of its own, so that a sale
-- needn't write ARTICLE. Lists read it; code that takes goods reads the lots.
CREATE TABLE ARTICLE_STOCK (
    ID        INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,
    FREE_LEFT INTEGER DEFAULT 0 NOT NULL,  -- for free sale and on consignment
    NZOK_LEFT INTEGER DEFAULT 0 NOT NULL   -- for the fund
);
COMMIT;
-- What orders to suppliers know of our articles, and what was demanded of them.

-- Articles as they are ordered for a STORE: 1 free sale, 2 the fund. All quantities are in the smallest unit,
-- of which ATOMIC_FACTOR make a pack. Orders count in a measure of which AUTO_DELIVERY_MEASURE_FACTOR make a
-- pack. QUANTITY_LEFT is what may be sold.
-- Queries name the STORE, and reach the view by WHERE or LEFT JOIN; otherwise they are slow.
CREATE VIEW ORDERED_ARTICLE AS
SELECT
    T.ID AS STORE, A.ID AS ARTICLE_ID, A.CYR_NAME, Z.NZOK_CODE, A.GENERICA, A.ACTIVE_QUANTITY, A.GROUP_ID,
    G.NAME AS ARTICLE_GROUP_NAME, A.PRODUCER_ID, P.NAME AS PRODUCER_NAME, I.ADDITIONAL_INFO, H.NAME AS SHELF_NAME,
    COALESCE(U.FACTOR, 1) AS ATOMIC_FACTOR, COALESCE(M.FACTOR, 1) AS AUTO_DELIVERY_MEASURE_FACTOR,
    N.NAME AS AUTO_DELIVERY_MEASURE_NAME,
    CAST(ROUND(IIF(T.ID = 2, Z.MIN_RESERVE_NZOK, A.MIN_RESERVE) * COALESCE(U.FACTOR, 1) / COALESCE(R.FACTOR, 1)) AS INTEGER)
        AS QUANTITY_MIN_RESERVE,
    CAST(ROUND(IIF(T.ID = 2, Z.MAX_RESERVE_NZOK, A.MAX_RESERVE) * COALESCE(U.FACTOR, 1) / COALESCE(R.FACTOR, 1)) AS INTEGER)
        AS QUANTITY_MAX_RESERVE,
    CASE WHEN EXISTS (SELECT 1 FROM TVN_ENV_VARS WHERE VAR_NAME = 'UseGeneralQuantityLeftInOrders' AND VAR_VALUE = 'T')
         THEN S.FREE_LEFT + S.NZOK_LEFT
         WHEN T.ID = 2 THEN S.NZOK_LEFT
         ELSE S.FREE_LEFT END AS QUANTITY_LEFT,
    COALESCE(Z.IS_FREE, 'F') AS ARTICLE_NZOK_IS_FREE, Z.IS_ACTIVE AS NZOK_IS_ACTIVE, Z.PRESCRIPTION_TYPE_ID, A.DRUG_TYPE_ID,
    A.IS_SALABLE, COALESCE(I.BLOCK_ORDERS_AND_DELS, 'F') AS IS_BLOCKED,
    (SELECT N.CYR_NAME || ' (код ' || N.ID || ')'
     FROM ARTICLE_SUCCESSOR S
     JOIN ARTICLE N ON N.ID = S.SUCCESSOR_ID
     WHERE S.ID = A.ID) AS REPLACED_BY
FROM ARTICLE A
LEFT JOIN N_DELIVERY_TYPE T ON T.ID IN (1, 2)
LEFT JOIN ARTICLE_NZOK Z ON Z.ID = A.ID
LEFT JOIN ARTICLE_STOCK S ON S.ID = A.ID
LEFT JOIN ARTICLE_INFO I ON I.ID = A.ID
LEFT JOIN ARTICLE_GROUP G ON G.ID = A.GROUP_ID
LEFT JOIN PRODUCER P ON P.ID = A.PRODUCER_ID
LEFT JOIN SHELF H ON H.ID = IIF(T.ID = 2, Z.NZOK_SHELF_ID, A.SHELF_ID)
LEFT JOIN MEASURE U ON U.ARTICLE_ID = A.ID AND U.IS_ATOMIC = 'T'
LEFT JOIN MEASURE M ON M.ID = A.AUTO_DELIVERY_MEASURE_ID
LEFT JOIN MEASURE_NAME N ON N.ID = M.MEASURE_NAME_ID
LEFT JOIN MEASURE R ON R.ID = IIF(T.ID = 2, Z.MIN_RESERVE_NZOK_MEASURE_ID, A.MIN_RESERVE_MEASURE_ID);

-- The demand on which orders are based: each line that takes goods, or brings them back.
-- Issue documents count if DELIVERY_ORDER_INV_SETTINGS says so. The setting UseAutoTransferQuantitiesInOrders
-- can leave out those that carry goods over to another article or store (their CUSTOMER_ID is -100, or the
-- customer of transfers). A document of type 9 brings back the goods of a protocol (10) that becomes a sale,
-- so it counts where protocols do.
CREATE VIEW DEMANDED_LINE (STORE, ARTICLE_ID, DEMANDED_AT, UNITS) AS
SELECT S.SALE_TYPE_ID, I.ARTICLE_ID, S.SALE_DATE, I.GIVEN_QUANTITY
FROM SALE_ITEM I
JOIN SALE S ON S.ID = I.SALE_ID
WHERE I.SOLD_AT + 0 IS NULL
-- Lines of merged sales, less what came back. They are few, and are read by their index.
UNION ALL
SELECT S.SALE_TYPE_ID, I.ARTICLE_ID, I.SOLD_AT,
       I.GIVEN_QUANTITY + COALESCE((SELECT SUM(DELTA_QUANTITY) FROM SALE_COR_ITEM WHERE SALE_ITEM_ID = I.ID), 0)
FROM SALE_ITEM I
LEFT JOIN SALE S ON S.ID = I.SALE_ID
WHERE I.SOLD_AT > '1900-01-01'
UNION ALL
SELECT S.SALE_TYPE_ID, I.ARTICLE_ID, S.SALE_DATE, COALESCE(C.DELTA_QUANTITY, 0)
FROM SALE_COR H
JOIN SALE_COR_ITEM C ON C.SALE_COR_ID = H.ID
JOIN SALE_ITEM I ON I.ID = C.SALE_ITEM_ID
JOIN SALE S ON S.ID = H.SALE_ID
WHERE I.SOLD_AT + 0 IS NULL
UNION ALL
SELECT IIF(D.DEL_TYPE_ID = 2, 2, 1), L.ARTICLEID, H.DOCUMENT_DATE, -I.QUANTITY
FROM INV_COR_ITEM I
JOIN INV_COR H ON H.ID = I.INV_COR_ID
JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
WHERE IIF(H.DOCUMENT_TYPE_ID = 9, 10, H.DOCUMENT_TYPE_ID)
      IN (SELECT DOCUMENT_TYPE_ID FROM DELIVERY_ORDER_INV_SETTINGS WHERE IS_ACTIVE = 'T')
  AND (COALESCE(H.CUSTOMER_ID, -1) = -1
       OR NOT EXISTS (SELECT 1 FROM TVN_ENV_VARS WHERE VAR_NAME = 'UseAutoTransferQuantitiesInOrders' AND VAR_VALUE = 'F')
       OR H.CUSTOMER_ID <> -100
          AND NOT EXISTS (SELECT 1 FROM TVN_ENV_VARS
                          WHERE VAR_NAME = 'AutoTransferCustomerID' AND VAR_VALUE = CAST(H.CUSTOMER_ID AS VARCHAR(12))));

-- What the chain's other pharmacies have of the articles of an order, in packs, for each STORE.
CREATE VIEW ORDER_CHAIN_STOCK AS
SELECT
    T.ID AS STORE, C.LOCAL_CLIENT_ID, C.ORDER_SIGNATURE, C.PHARM_ID, C.ARTICLE_ID, C.MIN_EXPIRY_DATE,
    IIF(T.ID = 2, C.QUANTITY_LEFT2, C.QUANTITY_LEFT1) / COALESCE(U.FACTOR, 1E0) AS QUANTITY_LEFT_PACKS,
    IIF(T.ID = 2, C.GIVEN_QUANTITY2, C.GIVEN_QUANTITY1) / COALESCE(U.FACTOR, 1E0) AS QUANTITY_SOLD_PACKS,
    C.QUANTITY_ORDERED / COALESCE(U.FACTOR, 1E0) AS QUANTITY_ORDERED_PACKS
FROM ORDER_CHAIN_INFO C
LEFT JOIN N_DELIVERY_TYPE T ON T.ID IN (1, 2)
LEFT JOIN MEASURE U ON U.ARTICLE_ID = C.ARTICLE_ID AND U.IS_ATOMIC = 'T';
COMMIT;
-- The movements of the stock ledger as the drug agency is told of them.

-- The movements that concern the agency; queries reach the view as they do STOCK_MOVE. Those without a
-- DRUG_CODE aren't told. Goods that move from one store to another stay in the pharmacy, so neither the
-- protocol that takes them out nor the new lot counts. Goods that are sold as another article keep the
-- DRUG_CODE of the article that was delivered.
CREATE VIEW SESPA_MOVE AS
SELECT M.*, C.SESPA_PLS_DRUG_ID DRUG_CODE
FROM TURNOVER_MOVE M
LEFT JOIN SESPA_CODE C ON C.ARTICLE_ID = COALESCE(IIF(
    EXISTS (SELECT 1 FROM STORE_TRANSFER_ITEM WHERE DEST_DEL_ITEM_ID = M.LOT_ID),  -- as few lots do
    (WITH RECURSIVE PAST AS (
         SELECT SRC_DEL_ITEM_ID ID FROM STORE_TRANSFER_ITEM WHERE DEST_DEL_ITEM_ID = M.LOT_ID
         UNION ALL
         SELECT T.SRC_DEL_ITEM_ID FROM PAST P JOIN STORE_TRANSFER_ITEM T ON T.DEST_DEL_ITEM_ID = P.ID)
     SELECT ARTICLEID FROM DELIVERY_ITEM WHERE ID = (SELECT MIN(ID) FROM PAST)), NULL), M.ARTICLE_ID)
WHERE M.QUANTITY <> 0 AND M.HEADING <> 11
  AND NOT (M.SOURCE = 3 AND EXISTS (SELECT 1 FROM STORE_TRANSFER T WHERE T.SRC_DOC_ID = M.DOC_ID));

-- The movements that are told, with the type that the document names for the agency, and with the agency's
-- answer. IS_OURS is F where the supplier reports his deliveries himself. IS_STORNO is T for a credit note
-- that takes back what was told of its sale; a wholesaler's is a movement like others.
CREATE VIEW SESPA_LINE AS
SELECT M.*,
       CASE M.SOURCE WHEN 3 THEN (SELECT SESPA_INV_COR_TYPE_ID FROM SESPA_INV_COR WHERE ID = M.DOC_ID)
                     WHEN 4 THEN (SELECT SESPA_SALE_COR_TYPE_ID FROM SESPA_SALE_COR WHERE ID = M.DOC_ID) END COR_TYPE_ID,
       IIF(M.SOURCE = 4 AND NOT EXISTS (SELECT 1 FROM SESPA_SALE_COR C
                                        JOIN N_SESPA_TRN_TYPE N ON N.INV_COR_TYPE_ID = C.SESPA_SALE_COR_TYPE_ID
                                        WHERE C.ID = M.DOC_ID AND N.DIRECTION = 1), 'T', 'F') IS_STORNO,
       IIF(M.SOURCE = 1 AND EXISTS (SELECT 1 FROM DELIVERY D
                                    JOIN SESPA_SUPPLIER S ON S.ID = D.SUPPLIER_ID
                                    WHERE D.ID = M.DOC_ID AND S.DO_NOT_REPORT_DELIVERIES = 'T'), 'F', 'T') IS_OURS,
       T.ID TOLD_ID, T.SESPA_TRANSACTION_ID, T.STATUS, T.ERROR_STATUS, T.QUANTITY TOLD
FROM SESPA_MOVE M
LEFT JOIN SESPA_TRANSACTION T ON T.LOCAL_TABLE_INDEX = M.SOURCE AND T.LOCAL_DOCUMENT_ITEM_ID = M.LINE_ID
WHERE M.DRUG_CODE IS NOT NULL;
COMMIT;
-- The number of a batch in one spelling, however it was typed: in capitals, with Latin letters for the
-- Cyrillic ones that look alike. Null without a number.

SET TERM ^;

CREATE FUNCTION FN_BATCH (PARCEL_NO VARCHAR(50))
RETURNS VARCHAR(50) DETERMINISTIC
AS
    DECLARE CYRILLIC VARCHAR(12) = 'АВЕКМНОРСТУХ';
    DECLARE LATIN VARCHAR(12) = 'ABEKMHOPCTYX';
    DECLARE AT_LETTER INTEGER = 1;
BEGIN
    PARCEL_NO = NULLIF(UPPER(TRIM(PARCEL_NO)), '');
    WHILE (AT_LETTER <= CHAR_LENGTH(CYRILLIC)) DO
    BEGIN
        PARCEL_NO = REPLACE(PARCEL_NO, SUBSTRING(CYRILLIC FROM AT_LETTER FOR 1), SUBSTRING(LATIN FROM AT_LETTER FOR 1));
        AT_LETTER = AT_LETTER + 1;
    END
    RETURN PARCEL_NO;
END^

SET TERM ;^
COMMIT;
-- The share of a sale's money that is cash, from 0 to 1. For a mixed payment its parts tell it.

SET TERM ^;

CREATE FUNCTION FN_CASH_SHARE (SALE_ID INTEGER)
RETURNS DOUBLE PRECISION
AS
BEGIN
    RETURN (SELECT DECODE(PAYMENT_TYPE_ID, 1, 1,
                          14, (SELECT SUM(IIF(M.PAYMENT_TYPE_ID = 1, M.PAYMENT_AMOUNT, 0)) * 1E0 / NULLIF(SUM(M.PAYMENT_AMOUNT), 0)
                               FROM SALE_MIXED_PAYMENT M
                               WHERE M.SALE_ID = :SALE_ID), 0)
            FROM SALE
            WHERE ID = :SALE_ID);
END^

SET TERM ;^
COMMIT;
-- Whether the pharmacy charged VAT at a moment. The next sale tells it, since each sale stores that; if there
-- is none, the present setting holds.

SET TERM ^;

CREATE FUNCTION FN_CHARGES_VAT (MOMENT TIMESTAMP)
RETURNS BOOLEAN
AS
BEGIN
    IF (MOMENT IS NULL) THEN
        RETURN NULL;  -- the query would look at all sales
    RETURN COALESCE((SELECT FIRST 1 IS_TAXED FROM SALE WHERE SALE_DATE >= :MOMENT ORDER BY SALE_DATE),
                    (SELECT MAX(IS_TAX_REGISTERED) FROM COMPANY_DATA), 'F') = 'T';
END^

SET TERM ;^
COMMIT;
-- The lot from the supplier whose goods are in this lot now, after transfers between stores and articles.
-- Without transfers it is the lot itself.

SET TERM ^;

CREATE FUNCTION FN_FIRST_LOT (LOT_ID INTEGER)
RETURNS INTEGER
AS
    DECLARE SOURCE_ID INTEGER;
BEGIN
    SOURCE_ID = LOT_ID;
    WHILE (SOURCE_ID IS NOT NULL) DO
    BEGIN
        LOT_ID = SOURCE_ID;
        SOURCE_ID = (SELECT MAX(SRC_DEL_ITEM_ID)
                     FROM STORE_TRANSFER_ITEM
                     WHERE DEST_DEL_ITEM_ID = :LOT_ID AND SRC_DEL_ITEM_ID < :LOT_ID);
    END
    RETURN LOT_ID;
END^

SET TERM ;^
COMMIT;
-- Whether a list of the fund is stored for a period. Its parts come in files of their own, so each is asked
-- about by its kind. SP_GET_NHIF_LIST tells which list held on a day.

SET TERM ^;

CREATE FUNCTION FN_HAS_FUND_LIST (KIND VARCHAR(9), PERIOD_ID INTEGER)
RETURNS BOOLEAN
AS
BEGIN
    RETURN CASE KIND
               WHEN 'MEDICINES' THEN (EXISTS (SELECT 1 FROM NHIF_ART_NZOK_HIST WHERE NHIF_PERIOD_ID = :PERIOD_ID))
               WHEN 'LINKS' THEN (EXISTS (SELECT 1 FROM NHIF_DRUG_DIS_HIST WHERE NHIF_PERIOD_ID = :PERIOD_ID))
               WHEN 'AGES' THEN (EXISTS (SELECT 1 FROM NHIF_DRUG_DIS_AGE_HIST WHERE NHIF_PERIOD_ID = :PERIOD_ID))
               WHEN 'DISEASES' THEN (EXISTS (SELECT 1 FROM NHIF_DIS_HIST WHERE NHIF_PERIOD_ID = :PERIOD_ID))
               WHEN 'SUPPLIERS' THEN (EXISTS (SELECT 1 FROM NHIF_SUPPLIER_HIST WHERE NHIF_PERIOD_ID = :PERIOD_ID))
           END;
END^

SET TERM ;^
COMMIT;
-- An amount less so many per cent, by the DISCOUNT_METHOD of a sale. Not rounded.

SET TERM ^;

CREATE FUNCTION FN_LESS_DISCOUNT (AMOUNT DOUBLE PRECISION, DISCOUNT DOUBLE PRECISION, METHOD INTEGER)
RETURNS DOUBLE PRECISION
AS
BEGIN
    RETURN IIF(METHOD = 1, AMOUNT * (1 - COALESCE(DISCOUNT, 0) / 100), AMOUNT / (1 + COALESCE(DISCOUNT, 0) / 100));
END^

SET TERM ;^
COMMIT;
-- How much of a lot is on the shelf. While a protocol is being turned into a sale, its goods are in the books
-- again, but the customer has them. They count only for the connection that makes this sale.

SET TERM ^;

CREATE FUNCTION FN_LOT_PRESENT (LOT_ID INTEGER, AT_CONNECTION BIGINT)
RETURNS INTEGER
AS
BEGIN
    RETURN (SELECT L.QUANTITY_LEFT - COALESCE((
                       SELECT SUM(MAXVALUE(0, I.QUANTITY - (SELECT COALESCE(SUM(S.GIVEN_QUANTITY), 0)
                                                            FROM SALE_ITEM S
                                                            WHERE S.SALE_ID = T.SALE_ID AND S.DELIVERY_ITEM_ID + 0 = L.ID)))
                       FROM INV_COR_TRANSFORM_LOT H
                       JOIN INV_COR_TRANSFORM T ON T.ID = H.TRANSFORM_ID
                       JOIN INV_COR_ITEM I ON I.INV_COR_ID = T.SVC_INV_COR_ID AND I.DELIVERY_ITEM_ID + 0 = L.ID
                       WHERE H.DELIVERY_ITEM_ID = L.ID AND T.CONNECTION_ID IS DISTINCT FROM :AT_CONNECTION), 0)
            FROM DELIVERY_ITEM L
            WHERE L.ID = :LOT_ID);
END^

SET TERM ;^
COMMIT;
-- The documents for which a lot's line has to stay in the delivery, in words: sales, transfers or invoices.
-- Null when there are none.

SET TERM ^;

CREATE FUNCTION FN_LOT_WENT_ON (LOT_ID INTEGER)
RETURNS VARCHAR(100)
AS
BEGIN
    RETURN TRIM(CASE
        WHEN EXISTS (SELECT 1 FROM SALE_ITEM WHERE DELIVERY_ITEM_ID = :LOT_ID) THEN 'продажби'
        WHEN EXISTS (SELECT 1 FROM STORE_TRANSFER_ITEM WHERE SRC_DEL_ITEM_ID = :LOT_ID OR DEST_DEL_ITEM_ID = :LOT_ID)
            THEN 'трансфери между складовете'
        WHEN EXISTS (SELECT 1 FROM INV_COR_ITEM I
                     JOIN INV_COR_INVOICE N ON N.ID = I.INV_COR_ID
                     WHERE I.DELIVERY_ITEM_ID = :LOT_ID AND N.INNER_INVOICE_NO IS NOT NULL) THEN 'издадени фактури'
        WHEN EXISTS (SELECT 1 FROM INV_COR_ITEM I
                     JOIN INV_COR_TRANSFER T ON T.INV_COR_ID = I.INV_COR_ID
                     WHERE I.DELIVERY_ITEM_ID = :LOT_ID) THEN 'трансфери в други аптеки' END);
END^

SET TERM ;^
COMMIT;
-- Whether goods of a lot may be sold at a connection, or at any (null). A lot
-- that is blocked or held back can still be sold where a protocol with its
-- goods is being turned into a sale, since the customer has them already.

SET TERM ^;

CREATE FUNCTION FN_MAY_BE_SOLD (LOT_ID INTEGER, IS_NOT_FOR_SALE FLAG, IS_BLOCKED FLAG, AT_CONNECTION BIGINT)
RETURNS BOOLEAN
AS
BEGIN
    IF (IS_BLOCKED = 'F' AND IS_NOT_FOR_SALE IS DISTINCT FROM 'T') THEN
        RETURN TRUE;
    RETURN EXISTS (SELECT 1 FROM INV_COR_TRANSFORM_LOT H
                   JOIN INV_COR_TRANSFORM T ON T.ID = H.TRANSFORM_ID
                   WHERE H.DELIVERY_ITEM_ID = :LOT_ID AND T.CONNECTION_ID = :AT_CONNECTION);
END^

SET TERM ;^
COMMIT;
-- The type of payment by which a credit note gives money back. What was paid at the counter is refunded in
-- cash, even if it was paid by card. A debt or a bank transfer keeps its type.

SET TERM ^;

CREATE FUNCTION FN_REFUND_PAYMENT_TYPE (SALE_ID INTEGER)
RETURNS INTEGER
AS
BEGIN
    RETURN (SELECT IIF(PAYMENT_TYPE_ID IN (5, 6) OR EXISTS (SELECT 1 FROM SALE_ON_CREDIT WHERE ID = :SALE_ID), PAYMENT_TYPE_ID, 1)
            FROM SALE
            WHERE ID = :SALE_ID);
END^

SET TERM ;^
COMMIT;
-- The rate of VAT at which a lot is sold. Its first sale tells it, since each line stores its own; until then it
-- is the present rate of the article.

SET TERM ^;

CREATE FUNCTION FN_VAT_RATE (LOT_ID INTEGER)
RETURNS DOUBLE PRECISION
AS
BEGIN
    RETURN COALESCE((SELECT FIRST 1 VAT FROM SALE_ITEM WHERE DELIVERY_ITEM_ID = :LOT_ID AND VAT > 0 ORDER BY ID + 0),
                    (SELECT A.VAT FROM DELIVERY_ITEM L LEFT JOIN ARTICLE A ON A.ID = L.ARTICLEID WHERE L.ID = :LOT_ID), 0);
END^

SET TERM ;^
COMMIT;
-- Opens the protocol of a quick inventory: type 12 counts free sale, 13 the fund's goods, 14 both. It gets
-- its number when it is finished. Shelves and groups are IDs parted by commas; no groups means all.

SET TERM ^;

CREATE PROCEDURE SP_ADD_IMEDIATE_INV_COR (
    USER_ID INTEGER, DOC_TYPE_ID INTEGER, REMARK VARCHAR(200), A_SHELFS VARCHAR(2000), A_GROUPS VARCHAR(2000),
    START_DATE TIMESTAMP)
AS
    DECLARE PROTOCOL_ID INTEGER;
BEGIN
    PROTOCOL_ID = NEXT VALUE FOR INV_COR_ID;
    INSERT INTO INV_COR (ID, DOCUMENT_TYPE_ID, DOCUMENT_DATE, USER_ID, REMARK, SHELFS)
    VALUES (:PROTOCOL_ID, :DOC_TYPE_ID, :START_DATE, :USER_ID, NULLIF(:REMARK, ''), :A_SHELFS);
    INSERT INTO INVENT_PROCESS_INFO (ID, ARTICLE_GROUPS, START_DATE)
    VALUES (:PROTOCOL_ID, NULLIF(:A_GROUPS, ''), :START_DATE);
END^

SET TERM ;^
COMMIT;
-- Copies what the fund says now about its medicines into a period, for those medicines that the period lacks.

SET TERM ^;

CREATE PROCEDURE SP_ADD_NHIF_ARTICLES (PERIOD_ID INTEGER)
AS
BEGIN
    INSERT INTO NHIF_ART_NZOK_HIST (
        ID, NHIF_PERIOD_ID, NZOK_CODE, REINBURSEMENT, MAX_PRICE, MAX_PATIENT_PRICE, REINBURSEMENT_OLD, MAX_PRICE_OLD,
        IS_FREE, IS_ACTIVE, IS_FULLY_PAID, NZOK_GROUP, DEFAULT_DISCOUNT_NZOK, NZOK_SHELF_ID, QUANTITY_PER_PACK, HAS_STICKER,
        PRODUCT_GROUP_ID, MEDICAL_ARTICLE_TYPE_ID, PRESCRIPTION_TYPE_ID, PRESCRIPTION_PERIOD, DAY_DOSE_ALLOWED,
        MIN_RESERVE_NZOK, MAX_RESERVE_NZOK, MIN_RESERVE_NZOK_MEASURE_ID, QUANTITY_LEFT_SALE_NZOK,
        IS_DIVISIBLE, IS_STANDALONE, IS_CONTROLLED_DOSE, IS_CONTRACT_DISCOUNTED, MIN_AGE, MAX_AGE)
    SELECT
        NEXT VALUE FOR NHIF_ART_NZOK_HIST_ID, :PERIOD_ID,
        NZOK_CODE, REINBURSEMENT, MAX_PRICE, MAX_PATIENT_PRICE, REINBURSEMENT_OLD, MAX_PRICE_OLD,
        IS_FREE, IS_ACTIVE, IS_FULLY_PAID, NZOK_GROUP, DEFAULT_DISCOUNT_NZOK, NZOK_SHELF_ID, QUANTITY_PER_PACK, HAS_STICKER,
        COALESCE(NULLIF(PRODUCT_GROUP_ID, 0), 1), MEDICAL_ARTICLE_TYPE_ID, PRESCRIPTION_TYPE_ID, PRESCRIPTION_PERIOD,
        DAY_DOSE_ALLOWED, MIN_RESERVE_NZOK, MAX_RESERVE_NZOK, MIN_RESERVE_NZOK_MEASURE_ID, QUANTITY_LEFT_SALE_NZOK,
        IS_DIVISIBLE, IS_STANDALONE, IS_CONTROLLED_DOSE, IS_CONTRACT_DISCOUNTED, MIN_AGE, MAX_AGE
    FROM ARTICLE_NZOK A
    WHERE CHAR_LENGTH(NZOK_CODE) = 5
      AND NOT EXISTS (SELECT 1 FROM NHIF_ART_NZOK_HIST H WHERE H.NHIF_PERIOD_ID = :PERIOD_ID AND H.NZOK_CODE = A.NZOK_CODE);
END^

SET TERM ;^
COMMIT;
-- A quantity in the smallest unit as users read it, such as "2/0/5", with the names of the measures. The
-- first one is the given measure, or the pack. Always one row.

SET TERM ^;

CREATE PROCEDURE SP_ARTICLE_QUANTITY_TO_STRING (ARTICLE_ID INTEGER, QUANTITY INTEGER, SEPARATOR VARCHAR(10), MEASURE_ID INTEGER)
RETURNS (QUANTITY_VISUAL VARCHAR(100), MEASURE_NAMES VARCHAR(500), MEASURE_SHORT_NAMES VARCHAR(500))
AS
    DECLARE REST INTEGER;
    DECLARE ATOMIC_FACTOR INTEGER;
    DECLARE FIRST_FACTOR INTEGER;
BEGIN
    REST = ABS(QUANTITY);
    SELECT MAX(FACTOR), COALESCE(MAX(IIF(ID = :MEASURE_ID, FACTOR, NULL)), 1)
    FROM MEASURE
    WHERE ARTICLE_ID = :ARTICLE_ID
    INTO ATOMIC_FACTOR, FIRST_FACTOR;

    FOR SELECT :ATOMIC_FACTOR / M.FACTOR UNITS, COALESCE(N.NAME, '') NAME, COALESCE(N.SHORT_NAME, '') SHORT_NAME
        FROM MEASURE M
        LEFT JOIN MEASURE_NAME N ON N.ID = M.MEASURE_NAME_ID
        WHERE M.ARTICLE_ID = :ARTICLE_ID AND M.FACTOR >= :FIRST_FACTOR
        ORDER BY M.FACTOR
        AS CURSOR M
    DO
    BEGIN
        QUANTITY_VISUAL = COALESCE(QUANTITY_VISUAL || SEPARATOR, IIF(QUANTITY < 0, '-', TRIM(''))) || (REST / M.UNITS);
        MEASURE_NAMES = COALESCE(MEASURE_NAMES || SEPARATOR, '') || M.NAME;
        MEASURE_SHORT_NAMES = COALESCE(MEASURE_SHORT_NAMES || SEPARATOR, '') || M.SHORT_NAME;
        REST = MOD(REST, M.UNITS);
    END
    QUANTITY_VISUAL = COALESCE(QUANTITY_VISUAL, QUANTITY);
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- To be called when the cash of a day has changed, or has moved from one day to another. The book's later
-- pages had begun with a balance that no longer holds: they are deleted, and made anew from the last one that
-- stays. Days before the first page don't count.

SET TERM ^;

CREATE PROCEDURE SP_CASH_BOOK_CHANGED (OLD_DAY DATE, NEW_DAY DATE)
AS
    DECLARE FIRST_PAGE DATE;
    DECLARE CHANGED DATE;
BEGIN
    CHANGED = MINVALUE(COALESCE(OLD_DAY, NEW_DAY), COALESCE(NEW_DAY, OLD_DAY));
    IF (NOT EXISTS (SELECT 1 FROM CASH_BOOK WHERE SALDO_DATE > :CHANGED)) THEN
        EXIT;
    FIRST_PAGE = (SELECT MIN(SALDO_DATE) FROM CASH_BOOK);
    IF (OLD_DAY >= FIRST_PAGE OR NEW_DAY >= FIRST_PAGE) THEN
        DELETE FROM CASH_BOOK WHERE SALDO_DATE > MAXVALUE(:CHANGED, :FIRST_PAGE);
END^

SET TERM ;^
COMMIT;
-- Rounds a number up to a whole one. Always one row, so that any query can join it.

SET TERM ^;

CREATE PROCEDURE SP_CEIL (AVALUE DOUBLE PRECISION)
RETURNS (ARES INTEGER)
AS
BEGIN
    ARES = CEIL(AVALUE);
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Converts the lots and documents of an article to its new atomic measure: with 20 units in a pack instead of
-- 10, every quantity doubles. Answers F, and changes nothing, when a quantity would not be a whole number of
-- the new units.

SET TERM ^;

CREATE PROCEDURE SP_CHANGE_ATOMIC_FACTOR (ARTICLE_ID INTEGER, OLD_FACTOR INTEGER, NEW_FACTOR INTEGER)
RETURNS (ARES CHAR(1))
AS
    DECLARE HOLDER VARCHAR(31);
    DECLARE QUANTITY VARCHAR(31);
    DECLARE OF_ARTICLE VARCHAR(200);
    DECLARE LINK VARCHAR(31);
    DECLARE PASS INTEGER = 1;
    DECLARE FOUND INTEGER;
BEGIN
    ARES = 'F';
    WHILE (PASS <= 2) DO  -- the first pass only checks
    BEGIN
        FOR WITH
            OWNERS AS (  -- they are joined, since IN would read all documents of the pharmacy
                SELECT 1 KIND, 'ARTICLE' T, 'ID' ARTICLE, 'ARTICLE_ID' LINK FROM RDB$DATABASE UNION ALL
                SELECT 2, 'ARTICLE', 'ID', 'ARTICLEID' FROM RDB$DATABASE UNION ALL
                SELECT 3, 'DELIVERY_ITEM', 'ARTICLEID', 'DELIVERY_ITEM_ID' FROM RDB$DATABASE UNION ALL
                SELECT 4, 'SALE_ITEM', 'ARTICLE_ID', 'SALE_ITEM_ID' FROM RDB$DATABASE UNION ALL
                SELECT 5, 'SALE_ITEM', 'ARTICLE_ID', 'ID' FROM RDB$DATABASE UNION ALL
                SELECT 6, 'PARCEL', 'ARTICLE_ID', 'PARCEL_ID' FROM RDB$DATABASE),
            QUANTITIES AS (
                SELECT 'DELIVERY_ITEM' T, 'QUANTITY' Q, 2 KIND FROM RDB$DATABASE UNION ALL
                SELECT 'DELIVERY_ITEM', 'QUANTITY_LEFT', 2 FROM RDB$DATABASE UNION ALL
                SELECT 'SALE_ITEM', 'GIVEN_QUANTITY', 1 FROM RDB$DATABASE UNION ALL
                SELECT 'SALE_COR_ITEM', 'DELTA_QUANTITY', 4 FROM RDB$DATABASE UNION ALL
                SELECT 'PRESCRIPTION_ITEM', 'PRESCRIBED_QUANTITY', 5 FROM RDB$DATABASE UNION ALL
                SELECT 'VET_PRESCR_ITEM', 'PRESCRIBED_QUANTITY', 5 FROM RDB$DATABASE UNION ALL
                SELECT 'INV_COR_ITEM', 'QUANTITY', 3 FROM RDB$DATABASE UNION ALL
                SELECT 'INV_COR_ITEM', 'OLD_QUANTITY_LEFT', 3 FROM RDB$DATABASE UNION ALL
                SELECT 'SALE_PRICE_COR_ITEM', 'QUANTITY_LEFT', 3 FROM RDB$DATABASE UNION ALL
                SELECT 'CONSIGN_CHANGE', 'QUANTITY', 3 FROM RDB$DATABASE UNION ALL
                SELECT 'INVENTORY_FULL_INFO', 'QUANTITY_LEFT', 1 FROM RDB$DATABASE UNION ALL
                SELECT 'INVENTORY_FULL_INFO', 'QUANTITY_FOUND', 1 FROM RDB$DATABASE UNION ALL
                SELECT 'INVENTORY_TEMP', 'QUANTITY_DELTA', 6 FROM RDB$DATABASE UNION ALL
                SELECT 'DELIVERY_ORDER_ITEM', 'QUANTITY_EXIST', 1 FROM RDB$DATABASE UNION ALL
                SELECT 'DELIVERY_ORDER_ITEM', 'QUANTITY_ORDERED', 1 FROM RDB$DATABASE UNION ALL
                SELECT 'Z_AUTOGEN_DELIVERY_ITEM', 'QUANTITY', 3 FROM RDB$DATABASE)
            SELECT TRIM(Q.T), TRIM(Q.Q), '(SELECT ID FROM ' || TRIM(O.T) || ' WHERE ' || TRIM(O.ARTICLE) || ' = ?) O', TRIM(O.LINK)
            FROM QUANTITIES Q
            INNER JOIN OWNERS O ON O.KIND = Q.KIND
            INTO HOLDER, QUANTITY, OF_ARTICLE, LINK
        DO
        BEGIN
            IF (PASS = 1) THEN
            BEGIN
                EXECUTE STATEMENT ('SELECT COUNT(*) FROM ' || OF_ARTICLE || ' INNER JOIN ' || HOLDER || ' H ON H.' || LINK
                    || ' = O.ID WHERE MOD(CAST(H.' || QUANTITY || ' AS BIGINT) * ' || NEW_FACTOR || ', ' || OLD_FACTOR
                    || ') <> 0') (ARTICLE_ID) INTO FOUND;
                IF (FOUND > 0) THEN
                    EXIT;
            END
            ELSE IF (HOLDER <> 'DELIVERY_ITEM') THEN
                EXECUTE STATEMENT ('MERGE INTO ' || HOLDER || ' H USING ' || OF_ARTICLE || ' ON H.' || LINK
                    || ' = O.ID WHEN MATCHED THEN UPDATE SET ' || QUANTITY || ' = CAST(H.' || QUANTITY || ' AS BIGINT) * '
                    || NEW_FACTOR || ' / ' || OLD_FACTOR) (ARTICLE_ID);
        END
        PASS = PASS + 1;
        -- Tells the trigger SALE_ITEM_SETTLED that the goods stay the same.
        FOUND = RDB$SET_CONTEXT('USER_TRANSACTION', 'IS_NEW_MEASURE', IIF(PASS = 2, 'T', NULL));
    END
    UPDATE DELIVERY_ITEM  -- sets both at once, since a constraint compares them
    SET QUANTITY = CAST(QUANTITY AS BIGINT) * :NEW_FACTOR / :OLD_FACTOR,
        QUANTITY_LEFT = CAST(QUANTITY_LEFT AS BIGINT) * :NEW_FACTOR / :OLD_FACTOR
    WHERE ARTICLEID = :ARTICLE_ID;
    UPDATE SESPA_TRANSACTION SET ARTICLE_ID = 0  -- makes the next report to the agency tell the line anew
    WHERE ARTICLE_ID = :ARTICLE_ID AND MOD(CAST(QUANTITY AS BIGINT) * :NEW_FACTOR, :OLD_FACTOR) <> 0;
    UPDATE SESPA_TRANSACTION SET QUANTITY = CAST(QUANTITY AS BIGINT) * :NEW_FACTOR / :OLD_FACTOR, ATOMIC_FACTOR = :NEW_FACTOR
    WHERE ARTICLE_ID = :ARTICLE_ID;
    ARES = 'T';
END^

SET TERM ;^
COMMIT;
-- Sets how a document of a supplier is to be paid. Payments that were made already keep their own types.

SET TERM ^;

CREATE PROCEDURE SP_CHANGE_DOC_PAYTYPE (DOCUMENT_ID INTEGER, DOCUMENT_TYPE_ID INTEGER, PAYMENT_TYPE_ID INTEGER)
AS
BEGIN
    IF (DOCUMENT_TYPE_ID = 1) THEN
        UPDATE DELIVERY SET DEL_PAYMENT_TYPE_ID = :PAYMENT_TYPE_ID WHERE ID = :DOCUMENT_ID;
    IF (DOCUMENT_TYPE_ID = 2) THEN
        UPDATE INV_COR SET DEL_PAYMENT_TYPE_ID = :PAYMENT_TYPE_ID WHERE ID = :DOCUMENT_ID;
    IF (DOCUMENT_TYPE_ID = 3) THEN
        UPDATE SUPPLIER_INV_COR SET DEL_PAYMENT_TYPE_ID = :PAYMENT_TYPE_ID WHERE ID = :DOCUMENT_ID;
    IF (DOCUMENT_TYPE_ID = 4) THEN
        UPDATE PRODUCER_COMPENSATION SET DEL_PAYMENT_TYPE_ID = :PAYMENT_TYPE_ID WHERE ID = :DOCUMENT_ID;
END^

SET TERM ;^
COMMIT;
-- Makes one of a patient's booklets his present one.

SET TERM ^;

CREATE PROCEDURE SP_CHANGE_PAT_BOOKLET_ID (PATIENT_ID INTEGER, BOOKLET_ID INTEGER)
AS
    DECLARE BOOKLET_NO VARCHAR(20);
BEGIN
    FOR SELECT BOOKLET_NO FROM PATIENT_BOOKLET WHERE ID = :BOOKLET_ID AND PATIENT_ID = :PATIENT_ID INTO BOOKLET_NO DO
        UPDATE PATIENT SET BOOKLET_NO = :BOOKLET_NO WHERE ID = :PATIENT_ID;
END^

SET TERM ;^
COMMIT;
-- For each real customer, how his consent stands, and how many documents of each kind name him.

SET TERM ^;

CREATE PROCEDURE SP_CHECK_GDPR_DATA
RETURNS (
    CUSTOMER_ID INTEGER, NZOK_PROPS_COUNT INTEGER, GDPR_PROPS_COUNT INTEGER, FREE_SALES_COUNT INTEGER,
    FREE_INVS_COUNT INTEGER, NZOK_SALES_COUNT INTEGER, VETERAN_SALES_COUNT INTEGER, NZOK_INVS_COUNT INTEGER,
    FREE_PRESCR_COUNT INTEGER, AGREEMENT CHAR(1), HAS_EGN_DATA CHAR(1), GDPR_STATUS INTEGER)
AS
BEGIN
    FOR SELECT CUSTOMER_ID, NZOK_PROPS_COUNT, GDPR_PROPS_COUNT, AGREEMENT, HAS_EGN_DATA, GDPR_STATUS
        FROM CUSTOMER_CONSENT
        INTO CUSTOMER_ID, NZOK_PROPS_COUNT, GDPR_PROPS_COUNT, AGREEMENT, HAS_EGN_DATA, GDPR_STATUS
    DO
    BEGIN
        SELECT COUNT(IIF(S.SALE_TYPE_ID = 2, NULL, 1)), COUNT(IIF(S.SALE_TYPE_ID = 2, 1, NULL)),
               COUNT(IIF(V.IS_VETERAN_SALE = 'T', 1, NULL)), COUNT(COALESCE(P.ID, D.ID))
        FROM SALE S
        LEFT JOIN VETERAN_SALE V ON V.ID = S.ID
        LEFT JOIN PRESCRIPTION_SALE P ON P.ID = S.ID
        LEFT JOIN DRUG_SALE D ON D.ID = S.ID
        WHERE S.CUSTOMER_ID = :CUSTOMER_ID
        INTO FREE_SALES_COUNT, NZOK_SALES_COUNT, VETERAN_SALES_COUNT, FREE_PRESCR_COUNT;

        -- Issue documents of these types take from the fund's store.
        SELECT COUNT(IIF(DOCUMENT_TYPE_ID IN (6, 7, 8, 11, 18), NULL, 1)),
               COUNT(IIF(DOCUMENT_TYPE_ID IN (6, 7, 8, 11, 18), 1, NULL))
        FROM INV_COR
        WHERE CUSTOMER_ID = :CUSTOMER_ID
        INTO FREE_INVS_COUNT, NZOK_INVS_COUNT;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- Tells whether an invoice of the pharmacy has this number, and whether one has a higher number. Each answer
-- is 0 or 1.

SET TERM ^;

CREATE PROCEDURE SP_CHECK_INVOICE_NO (AINVOICE_NO BIGINT)
RETURNS (ANO_EXISTS INTEGER, AHIGHER_EXISTS INTEGER)
AS
BEGIN
    ANO_EXISTS = IIF(EXISTS(SELECT 1 FROM ISSUED_INVOICE WHERE INVOICE_NO = :AINVOICE_NO), 1, 0);
    AHIGHER_EXISTS = IIF(EXISTS(SELECT 1 FROM ISSUED_INVOICE WHERE INVOICE_NO > :AINVOICE_NO), 1, 0);
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Counts a free sale (1) or a prescription of the fund (2). Answers T for every n-th of its kind, which gets a gift.

SET TERM ^;

CREATE PROCEDURE SP_CHECK_PROMOTION_GIFT (ASALE_TYPE_ID INTEGER)
RETURNS (ARES CHAR(1))
AS
DECLARE COUNTED INTEGER;
BEGIN
    IF (ASALE_TYPE_ID = 1) THEN
        UPDATE COMPANY_DATA
        SET GIFT_PROMOTION_SALE_COUNTER = IIF(COALESCE(GIFT_PROMOTION_SALE_COUNTER, 0) + 1 >= GIFT_PROMOTION_SALE_COUNT,
                                              0, COALESCE(GIFT_PROMOTION_SALE_COUNTER, 0) + 1)
        WHERE GIFT_PROMOTION_SALE_COUNT > 0
        RETURNING GIFT_PROMOTION_SALE_COUNTER INTO COUNTED;
    ELSE IF (ASALE_TYPE_ID = 2) THEN
        UPDATE COMPANY_DATA
        SET GIFT_PROMOTION_PRESCR_COUNTER = IIF(COALESCE(GIFT_PROMOTION_PRESCR_COUNTER, 0) + 1 >= GIFT_PROMOTION_PRESCR_COUNT,
                                                0, COALESCE(GIFT_PROMOTION_PRESCR_COUNTER, 0) + 1)
        WHERE GIFT_PROMOTION_PRESCR_COUNT > 0
        RETURNING GIFT_PROMOTION_PRESCR_COUNTER INTO COUNTED;

    ARES = IIF(COUNTED = 0, 'T', 'F');
    IF (ARES = 'T') THEN
        UPDATE COMPANY_DATA SET GIFT_PROMOTION_LAST_DATE = CURRENT_TIMESTAMP;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- What suppliers' ordering services were asked for on a day, of one of our articles or by a supplier's code.
-- Only orders count that the supplier has taken, and that were made in the name of the same pharmacy of the
-- chain; SITE_ID 0 is this one.

SET TERM ^;

CREATE PROCEDURE SP_CHECK_WS_ORDERED (
    FOR_ARTICLE   INTEGER,
    FOR_CODE      VARCHAR(50),
    SUPPLIER_ID   INTEGER,
    ORDER_DATE    DATE,
    SITE_ID       INTEGER = 0)
RETURNS (
    ARTICLE_ID          INTEGER,
    SUPPLIER_ARTICLE_ID VARCHAR(50),
    ARTICLE_NAME        VARCHAR(255),
    QUANTITY            INTEGER,
    SUPPLIER_NAME       VARCHAR(200))
AS
BEGIN
    FOR SELECT I.ARTICLE_ID, I.SUPPLIER_ARTICLE_ID, COALESCE(A.CYR_NAME, C.CYR_NAME, C.NAME), I.QUANTITY, S.NAME
        FROM WS_ORDER O
        JOIN WS_ORDER_ITEM I ON I.WS_ORDER_ID = O.ID
        JOIN SUPPLIER S ON S.ID = O.SUPPLIER_ID
        LEFT JOIN ARTICLE A ON A.ID = I.ARTICLE_ID
        LEFT JOIN SUPPLIER_ARTICLE C ON C.SUPPLIER_ID = O.SUPPLIER_ID AND C.SUPPLIER_ARTICLE_ID = I.SUPPLIER_ARTICLE_ID
        WHERE O.DOCUMENT_DATE >= :ORDER_DATE AND O.DOCUMENT_DATE < DATEADD(1 DAY TO :ORDER_DATE)
              AND O.SUPPLIER_ORDER_ID IS NOT NULL AND COALESCE(O.WS_ORDER_CHAIN_OBJECT_ID, 0) = :SITE_ID
              AND (I.ARTICLE_ID = :FOR_ARTICLE
                   OR (O.SUPPLIER_ID = :SUPPLIER_ID AND I.SUPPLIER_ARTICLE_ID = :FOR_CODE))
        INTO ARTICLE_ID, SUPPLIER_ARTICLE_ID, ARTICLE_NAME, QUANTITY, SUPPLIER_NAME
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Empties the pharmacy of its documents: sales, deliveries with their lots, orders, inventories, reports, expenses. Master
-- data, customers, users and settings stay.

SET TERM ^;

CREATE PROCEDURE SP_CLEANUP_DB
AS
BEGIN
    DELETE FROM SALE_EXT_INFO;
    DELETE FROM SALE_INVOICE_INFO;
    DELETE FROM SALE_MIXED_PAYMENT;
    DELETE FROM SALE_PAYMENT;
    DELETE FROM SALE_COR_ITEM;
    DELETE FROM PRESCRIPTION_SALE;
    DELETE FROM DRUG_SALE;
    DELETE FROM VETERAN_SALE;
    DELETE FROM VET_PRESCR_ITEM;
    DELETE FROM TICKET_PRINTED_CHANGE_LOG;
    DELETE FROM PENDING_RECEIPT;
    DELETE FROM N18_SALE;
    DELETE FROM N18_SALE_COR;
    DELETE FROM N18_VOID_SALE_ITEM;
    DELETE FROM N18_VOID_SALE;
    DELETE FROM PRESCRIPTION;
    DELETE FROM PRESCRIPTION_ADD;
    DELETE FROM PRESCRIPTION_ITEM;
    DELETE FROM SALE_ITEM;
    DELETE FROM PRESCRIPTION_PROTOCOL;
    DELETE FROM E_PRESCRIPTION;
    DELETE FROM NHIS_SALE;
    DELETE FROM SALE_RECEIVER;
    DELETE FROM SALE_ITEM_SUBSTITUTION;
    DELETE FROM NHIS_LOG;
    DELETE FROM DELIVERY_AUTHORIZATION;
    DELETE FROM DELIVERY_ITEM_CHECK;
    DELETE FROM DELIVERY_PAYMENT;
    DELETE FROM SALE_PRICE_COR_ITEM;
    DELETE FROM SALE_PRICE_COR;
    DELETE FROM SUPPLIER_INV_COR;
    DELETE FROM PRODUCER_COMPENSATION;
    DELETE FROM Z_AUTOGEN_DELIVERY_ITEM;
    DELETE FROM Z_AUTOGEN_DELIVERY;
    DELETE FROM RZOK_COR_INVOICE;
    DELETE FROM RZOK_INVOICE;
    DELETE FROM RZOK_REPORT_STAT;
    DELETE FROM FUND_REPORT_LINE;
    DELETE FROM FUND_REPORT;
    DELETE FROM ACC_DOCUMENT_ITEM;
    DELETE FROM ACC_DOCUMENT;
    DELETE FROM NHIF_REPORT_MN_DATA;
    DELETE FROM NHIF_REPORT_XML_DATA;
    DELETE FROM VETERAN_REPORT;
    DELETE FROM INV_COR_ADD;
    DELETE FROM INV_COR_INVOICE;
    DELETE FROM INV_COR_ITEM;
    DELETE FROM INV_COR_TRANSFORM_LOT;
    DELETE FROM IMPORT_QUANTITY_COR;
    DELETE FROM IMPORT_DATA_ITEM;
    DELETE FROM IMPORT_DATA;
    DELETE FROM DELIVERY_ITEM;
    DELETE FROM DELIVERY;
    DELETE FROM PARCEL;
    DELETE FROM INV_COR_PAYMENT;
    DELETE FROM INV_COR_TRANSFER;
    DELETE FROM INV_COR_TRANSFORM;
    DELETE FROM DELETED_ITEM;
    DELETE FROM INVENTORY_TEMP;
    DELETE FROM INVENTORY_CHECK;
    DELETE FROM INVENTORIZED_ITEMS;
    DELETE FROM INVENT_PROCESS_INFO;
    DELETE FROM INV_COR;
    DELETE FROM INVENTORY_FULL_INFO;
    DELETE FROM STORE_TRANSFER_ITEM;
    DELETE FROM STORE_TRANSFER;
    DELETE FROM CONSIGN_CHANGE;
    DELETE FROM CONSIGN_REPORT_PRICE;
    DELETE FROM CONSIGN_REPORT;
    DELETE FROM DENIAL;
    DELETE FROM EMVS_BULK_OPERATION;
    DELETE FROM EMVS_OFFLINE_BULK_OPERATION;
    DELETE FROM EMVS_PACK_OPERATION;
    DELETE FROM EMVS_PACK;
    DELETE FROM EMVS_DELIVERY_ITEM_INFO;
    DELETE FROM EMVS_SALE_ITEM_INFO;
    DELETE FROM EMVS_SALE_COR_ITEM_INFO;
    DELETE FROM EMVS_INV_COR_ITEM_INFO;
    DELETE FROM DELIVERY_ORDER_ITEM;
    DELETE FROM DELIVERY_ORDER;
    DELETE FROM WS_ORDER_ITEM;
    DELETE FROM WS_ORDER;
    DELETE FROM CENTRAL_TRANSFER;
    DELETE FROM PARTNER_SALE;
    DELETE FROM LOYALTY_SALE;
    DELETE FROM LOYALTY_SPENT_POINTS;
    DELETE FROM LOYALTY_INV_COR;
    DELETE FROM FUND_SALE;
    DELETE FROM FUND_SALE_ITEM;
    DELETE FROM PFIZER_SALE;
    DELETE FROM PFIZER_SALE_ITEM;
    DELETE FROM SESPA_SALE;
    DELETE FROM SESPA_SALE_COR;
    DELETE FROM SALE_COR;
    DELETE FROM SALE;
    DELETE FROM SESPA_INV_COR;
    DELETE FROM SESPA_TRANSACTION;
    DELETE FROM SESPA_ZERO_DATE;
    DELETE FROM EXPENSE;
    DELETE FROM CASH_BOOK;
    DELETE FROM DRUG_OPERATION;
    DELETE FROM FILE_STORE;

    UPDATE ARTICLE SET IS_INVENTORISED = 'F' WHERE IS_INVENTORISED = 'T';
END^

SET TERM ;^
COMMIT;
-- Erases those data of a customer that need his consent; what the fund and the invoices need stays. Answers F
-- when there is no such real customer.

SET TERM ^;

CREATE PROCEDURE SP_CLEANUP_GDPR_DATA (CUSTOMER_ID INTEGER)
RETURNS (RES CHAR(1))
AS
BEGIN
    UPDATE CUSTOMER SET SOCIAL_STATUS = '', NUMBER_OF_CHILDREN = '', DIAGNOSIS = '' WHERE ID = :CUSTOMER_ID AND ID > 1;
    RES = IIF(ROW_COUNT = 1, 'T', 'F');
    IF (RES = 'T') THEN
    BEGIN
        UPDATE PATIENT SET TEL = NULL WHERE ID = :CUSTOMER_ID;
        UPDATE INVOICE
        SET RECIPIENT_NAME = '', RECIPIENT_EGN = '',
            RECIPIENT_PASSPORT_NO = IIF(BULSTAT <> '', RECIPIENT_PASSPORT_NO, ''), -- for firms it holds their licence
            RECIPIENT_PASSPORT_DATE = IIF(BULSTAT <> '', RECIPIENT_PASSPORT_DATE, NULL)
        WHERE ID = :CUSTOMER_ID;
        UPDATE CUSTOMER_ADD SET EMAIL_ACCOUNT = '', SHIPMENT_ADDRESS = '', CUSTOMER_REGION_ID = NULL WHERE ID = :CUSTOMER_ID;
    END
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The articles of which a delivery has brought more or less than an order had asked for, in packs.

SET TERM ^;

CREATE PROCEDURE SP_COMPARE_ORDER_DELIVERY (ORDER_ID INTEGER, DELIVERY_ID INTEGER)
RETURNS (
    ARTICLE_ID INTEGER, ARTICLE_NAME TYPE OF COLUMN ARTICLE.CYR_NAME, PACK_QUANTITY_ORDERED NUMERIC(18,4),
    PACK_QUANTITY_DELIVERED NUMERIC(18,4), REMARK VARCHAR(200))
AS
BEGIN
    FOR SELECT A.ID, A.CYR_NAME, Q.ORDERED * 1.0000 / M.FACTOR, Q.DELIVERED * 1.0000 / M.FACTOR,
               TRIM(CASE WHEN Q.DELIVERED = 0 THEN 'не е доставена'
                         WHEN Q.ORDERED = 0 THEN 'не е поръчана'
                         WHEN Q.DELIVERED < Q.ORDERED THEN 'доставено е по-малко'
                         ELSE 'доставено е повече' END)
        FROM (SELECT ID, SUM(ORDERED) ORDERED, SUM(DELIVERED) DELIVERED
              FROM (SELECT ARTICLE_ID ID, COALESCE(QUANTITY_ORDERED, 0) ORDERED, 0 DELIVERED
                    FROM DELIVERY_ORDER_ITEM WHERE DELIVERY_ORDER_ID = :ORDER_ID
                    UNION ALL
                    SELECT ARTICLEID, 0, QUANTITY FROM DELIVERY_ITEM WHERE DELIVERY_ID = :DELIVERY_ID)
              GROUP BY ID) Q
        JOIN ARTICLE A ON A.ID = Q.ID
        JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        WHERE Q.ORDERED <> Q.DELIVERED
        ORDER BY A.CYR_NAME
        INTO ARTICLE_ID, ARTICLE_NAME, PACK_QUANTITY_ORDERED, PACK_QUANTITY_DELIVERED, REMARK DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Deletes a customer. Answers F, and deletes nothing, when
-- documents name him, or when the program itself needs him.

SET TERM ^;

CREATE PROCEDURE SP_DELETE_CUSTOMER (CUSTOMER_ID INTEGER)
RETURNS (ARES CHAR(1))
AS
BEGIN
    ARES = 'F';
    IF (CUSTOMER_ID > 1
        AND NOT EXISTS (SELECT 1 FROM SALE WHERE CUSTOMER_ID = :CUSTOMER_ID)
        AND NOT EXISTS (SELECT 1 FROM INV_COR WHERE CUSTOMER_ID = :CUSTOMER_ID)) THEN
    BEGIN
        DELETE FROM PATIENT_BOOKLET WHERE PATIENT_ID = :CUSTOMER_ID;
        DELETE FROM PATIENT_PROTOCOL WHERE PATIENT_ID = :CUSTOMER_ID;
        DELETE FROM PATIENT_DISEASE WHERE PATIENT_ID = :CUSTOMER_ID;
        DELETE FROM SESPA_CUSTOMER WHERE ID = :CUSTOMER_ID;
        DELETE FROM CUSTOMER WHERE ID = :CUSTOMER_ID;  -- his other rows go with it
        ARES = 'T';
    END
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Deletes a type of expenses. Answers F, and deletes nothing, when it has expenses or subtypes.

SET TERM ^;

CREATE PROCEDURE SP_DELETE_EXPENSE_TYPE (AEXPENSE_TYPE_ID INTEGER)
RETURNS (ARES CHAR(1))
AS
BEGIN
    ARES = IIF(EXISTS (SELECT 1 FROM EXPENSE WHERE EXPENSE_TYPE_ID = :AEXPENSE_TYPE_ID)
               OR EXISTS (SELECT 1 FROM EXPENSE_TYPE WHERE PARENT_ID = :AEXPENSE_TYPE_ID), 'F', 'T');
    IF (ARES = 'T') THEN
        DELETE FROM EXPENSE_TYPE WHERE ID = :AEXPENSE_TYPE_ID;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Deletes a parcel that has no lots any more. Answers F, and keeps it, when it has some, or when it is
-- blocked: the same batch may come again.

SET TERM ^;

CREATE PROCEDURE SP_DELETE_PARCEL (PARCEL_ID INTEGER)
RETURNS (ARES CHAR(1))
AS
BEGIN
    DELETE FROM PARCEL
    WHERE ID = :PARCEL_ID AND IS_BLOCKED IS DISTINCT FROM 'T'
      AND NOT EXISTS (SELECT 1 FROM DELIVERY_ITEM WHERE PARCEL_ID = :PARCEL_ID);
    ARES = IIF(ROW_COUNT > 0, 'T', 'F');
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Deletes a supplier. Answers F, and deletes nothing, when documents name him.

SET TERM ^;

CREATE PROCEDURE SP_DELETE_SUPPLIER (SUPPLIER_ID INTEGER)
RETURNS (ARES CHAR(1))
AS
BEGIN
    ARES = 'F';
    IF (SUPPLIER_ID < 1
        OR EXISTS (SELECT 1 FROM DELIVERY WHERE SUPPLIER_ID = :SUPPLIER_ID)
        OR EXISTS (SELECT 1 FROM SUPPLIER_INV_COR WHERE SUPPLIER_ID = :SUPPLIER_ID)
        OR EXISTS (SELECT 1 FROM CONSIGN_REPORT WHERE SUPPLIER_ID = :SUPPLIER_ID)
        OR EXISTS (SELECT 1 FROM DELIVERY_ORDER WHERE SUPPLIER_ID = :SUPPLIER_ID)
        OR EXISTS (SELECT 1 FROM WS_ORDER WHERE SUPPLIER_ID = :SUPPLIER_ID)) THEN
        EXIT;

    DELETE FROM SESPA_SUPPLIER WHERE ID = :SUPPLIER_ID;
    DELETE FROM SUPPLIER WHERE ID = :SUPPLIER_ID;
    ARES = 'T';
END^

SET TERM ;^
COMMIT;
-- Deletes a group of veterans. Answers F, and deletes nothing, when it has members.

SET TERM ^;

CREATE PROCEDURE SP_DELETE_VET_GROUP (AID INTEGER)
RETURNS (ARES CHAR(1))
AS
BEGIN
    ARES = IIF(EXISTS (SELECT 1 FROM CUSTOMER_ADD WHERE VETERAN_GROUP_ID = :AID), 'F', 'T');
    IF (ARES = 'T') THEN
        DELETE FROM VETERAN_GROUP WHERE ID = :AID;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- How many units of each article were demanded in a time, less what came back. If TO_TIME is 00:00, that
-- whole day counts, since a period of days is given by its dates. Any other TO_TIME is exact, so that two
-- orders on one day don't count a sale twice.

SET TERM ^;

CREATE PROCEDURE SP_DEMAND (STORE INTEGER, FROM_TIME TIMESTAMP, TO_TIME TIMESTAMP, ONLY_ARTICLE_ID INTEGER = NULL)
RETURNS (ARTICLE_ID INTEGER, UNITS INTEGER)
AS
    DECLARE UNTIL TIMESTAMP;
BEGIN
    UNTIL = IIF(CAST(TO_TIME AS TIME) = TIME '00:00', TO_TIME + 1, TO_TIME);

    IF (ONLY_ARTICLE_ID IS NOT NULL) THEN
    BEGIN
        ARTICLE_ID = ONLY_ARTICLE_ID;
        SELECT COALESCE(SUM(UNITS), 0)
        FROM DEMANDED_LINE
        WHERE ARTICLE_ID = :ONLY_ARTICLE_ID AND STORE + 0 = :STORE AND DEMANDED_AT >= :FROM_TIME AND DEMANDED_AT < :UNTIL
        INTO UNITS;
        SUSPEND;
    END
    ELSE
        FOR SELECT ARTICLE_ID, SUM(UNITS)
            FROM DEMANDED_LINE
            WHERE STORE + 0 = :STORE AND DEMANDED_AT >= :FROM_TIME AND DEMANDED_AT < :UNTIL
            GROUP BY ARTICLE_ID
            INTO ARTICLE_ID, UNITS
        DO
            SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The bulk requests to the verification system that were deferred in a period. Requests that were given up
-- without an answer are processed, but have no date for that; they show as expired.

SET TERM ^;

CREATE PROCEDURE SP_EMVS_OFFLINE_BULK_OPERATION (FROM_DATE TIMESTAMP, TO_DATE TIMESTAMP)
RETURNS (
    EMVS_OFFLINE_OPERATION_ID INTEGER, EMVS_BULK_OPERATION_ID INTEGER, IS_PROCESSED CHAR(1), IS_EXPIRED CHAR(1),
    REGISTER_DATE TIMESTAMP, PROCESSING_DATE TIMESTAMP, LOCK_DATE TIMESTAMP, EMVS_COMMAND_TYPE_ID INTEGER,
    DOCUMENT_TYPE_ID INTEGER, DOCUMENT_ID INTEGER, WORKSTATION VARCHAR(50), WARNING_COUNT INTEGER,
    ALERT_COUNT INTEGER)
AS
BEGIN
    FOR SELECT D.ID, D.EMVS_BULK_OPERATION_ID, D.IS_PROCESSED,
               IIF(D.IS_PROCESSED = 'T' AND D.PROCESSING_DATE IS NULL, 'T', 'F'),
               D.REGISTER_DATE, D.PROCESSING_DATE, D.LOCK_DATE, B.EMVS_COMMAND_TYPE_ID,
               D.DOCUMENT_TYPE_ID, NULLIF(D.DOCUMENT_ID, -1), C.LK, D.WARNING_COUNT, D.ALERT_COUNT
        FROM EMVS_OFFLINE_BULK_OPERATION D
        LEFT JOIN EMVS_BULK_OPERATION B ON B.ID = D.EMVS_BULK_OPERATION_ID
        LEFT JOIN EMVS_CLIENT C ON C.ID = D.EMVS_CLIENT_ID
        WHERE D.REGISTER_DATE BETWEEN :FROM_DATE AND :TO_DATE
        ORDER BY D.ID
        INTO :EMVS_OFFLINE_OPERATION_ID, :EMVS_BULK_OPERATION_ID, :IS_PROCESSED, :IS_EXPIRED,
             :REGISTER_DATE, :PROCESSING_DATE, :LOCK_DATE, :EMVS_COMMAND_TYPE_ID,
             :DOCUMENT_TYPE_ID, :DOCUMENT_ID, :WORKSTATION, :WARNING_COUNT, :ALERT_COUNT
    DO SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Erases what is stored about a person outside his own rows: his files, the electronic papers of his
-- prescriptions and the notes on them, and his personal number wherever it stands.

SET TERM ^;

CREATE PROCEDURE SP_ERASE_CUSTOMER_TRACES (CUSTOMER_ID INTEGER)
AS
DECLARE SALE_ID INTEGER;
DECLARE PERSON VARCHAR(50);
BEGIN
    DELETE FROM CUSTOMER_FILES WHERE CUSTOMER_ID = :CUSTOMER_ID;

    FOR SELECT ID FROM SALE WHERE CUSTOMER_ID = :CUSTOMER_ID INTO SALE_ID DO
    BEGIN
        DELETE FROM SALE_RECEIVER WHERE ID = :SALE_ID;
        UPDATE VETERAN_SALE
        SET VETERAN_GROUP_ID = (SELECT VETERAN_GROUP_ID FROM CUSTOMER_ADD WHERE ID = :CUSTOMER_ID)
        WHERE ID = :SALE_ID;
        UPDATE PRESCRIPTION
        SET WAS_FOREIGNERS = IIF(EXISTS (SELECT 1 FROM PATIENT WHERE ID = :CUSTOMER_ID AND TRIM(EGN) NOT IN ('', '0000000000')), 'F', 'T')
        WHERE ID = :SALE_ID;
        UPDATE PRESCRIPTION_SALE SET REMARK = NULL WHERE ID = :SALE_ID;
        UPDATE PRESCRIPTION_ADD SET REMARK = NULL WHERE ID = :SALE_ID;
        UPDATE E_PRESCRIPTION SET RAW_DATA = NULL WHERE ID = :SALE_ID;
        UPDATE NHIS_SALE SET P004_XML = NULL, ANNULMENT_XML = NULL, P005_XML = NULL, P006_XML = NULL, P099_XML = NULL WHERE SALE_ID = :SALE_ID;
    END

    -- All foreigners have the same EGN; their insurer's number tells them apart.
    FOR SELECT EGN FROM PATIENT WHERE ID = :CUSTOMER_ID AND EGN NOT IN ('', '0000000000')
        UNION ALL
        SELECT PERSONAL_ID_NO FROM PATIENT_EU_INFO WHERE ID = :CUSTOMER_ID AND CHAR_LENGTH(PERSONAL_ID_NO) >= 6
        INTO PERSON
    DO
    BEGIN
        UPDATE SALE_RECEIVER SET IDENTIFIER = '', FIRST_NAME = '', LAST_NAME = '' WHERE IDENTIFIER = :PERSON;
        UPDATE PRESCRIPTION SET BLANK_RECIPIENT_EGN = NULL WHERE BLANK_RECIPIENT_EGN = :PERSON;
        UPDATE INVOICE
        SET RECIPIENT_NAME = '', RECIPIENT_EGN = '',
            RECIPIENT_PASSPORT_NO = IIF(BULSTAT <> '', RECIPIENT_PASSPORT_NO, ''), -- for firms it holds their licence
            RECIPIENT_PASSPORT_DATE = IIF(BULSTAT <> '', RECIPIENT_PASSPORT_DATE, NULL)
        WHERE RECIPIENT_EGN = :PERSON;
        DELETE FROM VOID_PATIENTS WHERE EGN = :PERSON;
        UPDATE NHIS_SALE N SET P004_XML = NULL, ANNULMENT_XML = NULL, P005_XML = NULL, P006_XML = NULL, P099_XML = NULL
        WHERE NOT EXISTS (SELECT 1 FROM SALE S WHERE S.ID = N.SALE_ID) AND P004_XML CONTAINING :PERSON;
        UPDATE NHIS_LOG SET EVENT_XML = NULL WHERE EVENT_XML CONTAINING :PERSON;
    END
END^

SET TERM ;^
COMMIT;
-- Closes the open protocol of a quick inventory, which gets the next number of the finished ones. Its lots
-- were changed during the counting.

SET TERM ^;

CREATE PROCEDURE SP_FINISH_IMEDIATE_INVENTORY (END_DATE TIMESTAMP)
AS
BEGIN
    UPDATE INV_COR
    SET DOCUMENT_TYPE_ID = 2, DOCUMENT_DATE = :END_DATE,
        DOCUMENT_NO = (SELECT COALESCE(MAX(DOCUMENT_NO), 0) + 1 FROM INV_COR WHERE DOCUMENT_TYPE_ID = 2)
    WHERE DOCUMENT_TYPE_ID IN (12, 13, 14);
END^

SET TERM ;^
COMMIT;
-- Gives the articles with a ministry's price the base price that they have in the distributor's catalogue.

SET TERM ^;

CREATE PROCEDURE SP_FIX_BASE_PRICE
AS
    DECLARE ARTICLE_ID INTEGER;
    DECLARE PRICE TYPE OF COLUMN ARTICLE.BASE_PRICE;
BEGIN
    FOR SELECT C.ARTICLE_ID, MAX(O.BASE_PRICE)
        FROM SUPPLIER S
        INNER JOIN SUPPLIER_CODE C ON C.SUPPLIER_ID = S.ID
        INNER JOIN ARTICLE_ORVEL O ON O.ID = CASE WHEN TRIM(C.SUPPLIER_CODE) SIMILAR TO '[0-9]{1,9}'
                                                  THEN CAST(C.SUPPLIER_CODE AS INTEGER) END
        WHERE S.STICKER = 'LA' AND O.BASE_PRICE > 0
        GROUP BY C.ARTICLE_ID
        INTO ARTICLE_ID, PRICE
    DO
        UPDATE ARTICLE
        SET BASE_PRICE = :PRICE
        WHERE ID = :ARTICLE_ID AND IS_MINISTRY_PRICE = 'T' AND BASE_PRICE IS DISTINCT FROM :PRICE;
END^

SET TERM ;^
COMMIT;
-- Raises the sequence of every table to the highest ID in use, so that new rows find a free one. Answers a
-- row for each sequence.

SET TERM ^;

CREATE PROCEDURE SP_FIX_GEN
RETURNS (ARES BIGINT)
AS
    DECLARE TABLE_NAME VARCHAR(31);
    DECLARE HIGHEST BIGINT;
BEGIN
    FOR SELECT TRIM(F.RDB$RELATION_NAME)
        FROM RDB$RELATION_FIELDS F
        INNER JOIN RDB$RELATIONS R ON R.RDB$RELATION_NAME = F.RDB$RELATION_NAME AND R.RDB$VIEW_BLR IS NULL
        INNER JOIN RDB$GENERATORS G ON G.RDB$GENERATOR_NAME = TRIM(F.RDB$RELATION_NAME) || '_ID'
        WHERE F.RDB$FIELD_NAME = 'ID'
        INTO TABLE_NAME
    DO
    BEGIN
        EXECUTE STATEMENT 'SELECT COALESCE(MAX(ID), 0) FROM "' || TABLE_NAME || '"' INTO HIGHEST;
        EXECUTE STATEMENT 'SELECT GEN_ID("' || TABLE_NAME || '_ID", 0) FROM RDB$DATABASE' INTO ARES;
        IF (HIGHEST > ARES) THEN
            EXECUTE STATEMENT 'SELECT GEN_ID("' || TABLE_NAME || '_ID", ' || (HIGHEST - ARES) || ') FROM RDB$DATABASE'
                INTO ARES;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- Sets the number of the next report to the fund to EXPORT_NO. If that is null, it is one more than the
-- number of reports written since START_DATE. Answers F, and changes nothing, when there are none.

SET TERM ^;

CREATE PROCEDURE SP_FIX_NZOK_NEXT_EXPORT_NO (EXPORT_NO INTEGER, START_DATE DATE)
RETURNS (ARES CHAR(1), ANEW_NZOK_EXPORT_NO INTEGER)
AS
    DECLARE WRITTEN INTEGER;
BEGIN
    SELECT COUNT(*) FROM RZOK_REPORT_STAT WHERE GEN_DATE >= :START_DATE INTO WRITTEN;
    ARES = IIF(EXPORT_NO IS NULL AND WRITTEN = 0, 'F', 'T');
    IF (ARES = 'T') THEN
        UPDATE COMPANY_DATA SET NZOK_NEXT_EXPORT_NO = COALESCE(:EXPORT_NO, :WRITTEN + 1);
    SELECT NZOK_NEXT_EXPORT_NO FROM COMPANY_DATA INTO ANEW_NZOK_EXPORT_NO;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Sets the lots of an article to the sum of their movements,
-- but not below 0. Answers a row for each lot that was wrong.

SET TERM ^;

CREATE PROCEDURE SP_FIX_SINGLE_ART_QUANT_LEFT (AARTICLE_ID INTEGER)
RETURNS (DELIVERY_ITEM_ID INTEGER, OLD_QUANTITY_LEFT INTEGER, NEW_QUANTITY_LEFT INTEGER)
AS
BEGIN
    FOR SELECT L.ID, L.QUANTITY_LEFT, MAXVALUE((SELECT SUM(M.QUANTITY) FROM STOCK_MOVE M WHERE M.LOT_ID = L.ID), 0)
        FROM DELIVERY_ITEM L
        WHERE L.ARTICLEID = :AARTICLE_ID
        INTO DELIVERY_ITEM_ID, OLD_QUANTITY_LEFT, NEW_QUANTITY_LEFT
    DO
        IF (NEW_QUANTITY_LEFT <> OLD_QUANTITY_LEFT) THEN
        BEGIN
            UPDATE DELIVERY_ITEM SET QUANTITY_LEFT = :NEW_QUANTITY_LEFT WHERE ID = :DELIVERY_ITEM_ID;
            SUSPEND;
        END
END^

SET TERM ;^
COMMIT;
-- Finds the fund's period that begins on START_DATE and sets its last day, or adds the period.

SET TERM ^;

CREATE PROCEDURE SP_GENERATE_NHIF_PERIOD (START_DATE DATE, END_DATE DATE)
RETURNS (NHIF_PERIOD_ID INTEGER)
AS
BEGIN
    UPDATE NHIF_PERIOD SET END_DATE = :END_DATE, IS_KEPT = NULL WHERE START_DATE = :START_DATE RETURNING ID INTO NHIF_PERIOD_ID;
    IF (ROW_COUNT = 0) THEN
        INSERT INTO NHIF_PERIOD (ID, START_DATE, END_DATE) VALUES (NEXT VALUE FOR NHIF_PERIOD_ID, :START_DATE, :END_DATE)
        RETURNING ID INTO NHIF_PERIOD_ID;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The distributor's target actions that an order for this store can take part in today.

SET TERM ^;

CREATE PROCEDURE SP_GET_ACTIVE_TARGET_ACTIONS (
    TYPE_ID INTEGER)
RETURNS (
    ID         INTEGER,
    NAME       VARCHAR(200),
    START_DATE TIMESTAMP,
    END_DATE   TIMESTAMP)
AS
BEGIN
    FOR SELECT T.ID, T.NAME, T.START_DATE, T.END_DATE
        FROM ORVEL_TARGETACTION T
        WHERE (T.START_DATE IS NULL OR T.START_DATE <= CURRENT_TIMESTAMP)
              AND (T.END_DATE IS NULL OR T.END_DATE >= CURRENT_DATE)
              AND COALESCE(T.IS_WEB_DENIED, 0) = 0
              AND (:TYPE_ID <> 2
                   OR EXISTS (SELECT 1
                              FROM ARTICLE_ORVEL_TARGETACTION G
                              JOIN ARTICLE_ORVEL A ON A.ID = G.ID
                              WHERE G.TARGETACTION_ID = T.ID AND A.NZOK_CODE IS NOT NULL))
        ORDER BY T.PRIORITY, T.NAME
        INTO ID, NAME, START_DATE, END_DATE
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- What a target action asks for, and what it gives free, in words.

SET TERM ^;

CREATE PROCEDURE SP_GET_ACTIVE_TA_ITEM_DESCR (
    TA_ID INTEGER)
RETURNS (
    NAME        VARCHAR(200),
    DESCRIPTION VARCHAR(1000))
AS
BEGIN
    FOR SELECT COALESCE(A.NAME, 'Всички стоки на ' || P.NAME, 'Стока ' || I.ARTICLE_ID),
               SUBSTRING(IIF(I.MIN_QTY > 0, ', най-малко ' || I.MIN_QTY || ' бр.', '')
                         || IIF(I.MAX_QTY > 0, ', най-много ' || I.MAX_QTY || ' бр.', '')
                         || IIF(I.TARGET_AMOUNT > 0, ', за ' || CAST(I.TARGET_AMOUNT AS NUMERIC(15,2)) || ' лв.', '')
                         || IIF(I.DISCOUNT_PERCENT > 0,
                                ', отстъпка ' || CAST(I.DISCOUNT_PERCENT AS NUMERIC(9,2)) || ' %', '') FROM 3)
        FROM ORVEL_TARGETACTION_ITEM I
        LEFT JOIN ARTICLE_ORVEL A ON A.ID = I.ARTICLE_ID
        LEFT JOIN PRODUCER_ORVEL P ON P.ID = I.PRODUCER_ID
        WHERE I.TARGETACTION_ID = :TA_ID
        ORDER BY 1
        INTO NAME, DESCRIPTION
    DO
        SUSPEND;

    FOR SELECT COALESCE(A.NAME, 'Стока ' || R.ARTICLE_ID), 'рабат ' || COALESCE(R.QTY, 1) || ' бр.'
        FROM ORVEL_TARGETACTION_RABAT R
        LEFT JOIN ARTICLE_ORVEL A ON A.ID = R.ARTICLE_ID
        WHERE R.TARGETACTION_ID = :TA_ID
        ORDER BY 1
        INTO NAME, DESCRIPTION
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The sale price that a lot had at a moment, as the next change of its price has stored it. Without a moment,
-- the present price.

SET TERM ^;

CREATE PROCEDURE SP_GET_DI_SALE_PRICE (DELIVERY_ITEM_ID INTEGER, MOMENT TIMESTAMP)
RETURNS (DEL_ITEM_SALE_PRICE NUMERIC(18,4))
AS
BEGIN
    SELECT FIRST 1 I.OLD_SALE_PRICE
    FROM SALE_PRICE_COR_ITEM I
    LEFT JOIN SALE_PRICE_COR C ON C.ID = I.SALE_PRICE_COR_ID
    WHERE I.DELIVERY_ITEM_ID = :DELIVERY_ITEM_ID AND C.DOCUMENT_DATE > :MOMENT
    ORDER BY C.DOCUMENT_DATE, I.ID
    INTO DEL_ITEM_SALE_PRICE;

    IF (DEL_ITEM_SALE_PRICE IS NULL) THEN
        DEL_ITEM_SALE_PRICE = (SELECT SALE_PRICE FROM DELIVERY_ITEM WHERE ID = :DELIVERY_ITEM_ID);
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The payments of one document of a supplier.

SET TERM ^;

CREATE PROCEDURE SP_GET_DOC_PAYMENT_DETAILS (DOCUMENT_ID INTEGER, DOCUMENT_TYPE_ID INTEGER)
RETURNS (ID INTEGER, PAYMENT_DATE DATE, AMOUNT NUMERIC(18,4), PAYMENT_TYPE_ID INTEGER)
AS
BEGIN
    FOR SELECT ID, PAYMENT_DATE, AMOUNT, PAYMENT_TYPE_ID
        FROM DELIVERY_PAYMENT
        WHERE DOCUMENT_ID = :DOCUMENT_ID AND DOCUMENT_TYPE_ID = :DOCUMENT_TYPE_ID
        INTO ID, PAYMENT_DATE, AMOUNT, PAYMENT_TYPE_ID DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Draws the next number of the sequence that all invoices of the pharmacy share.
-- A workstation that draws at the same moment waits for the commit.

SET TERM ^;

CREATE PROCEDURE SP_GET_NEXT_INVOICE_NO
RETURNS (INVOICE_NO BIGINT)
AS
BEGIN
    SELECT NEXT_INVOICE_NO FROM COMPANY_DATA WITH LOCK INTO INVOICE_NO;
    UPDATE COMPANY_DATA
    SET NEXT_INVOICE_NO = MAXVALUE(COALESCE(NEXT_INVOICE_NO, 0), 1) + 1
    RETURNING NEW.NEXT_INVOICE_NO - 1 INTO INVOICE_NO;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The fee that the fund pays on a day for a prescription with a fully paid
-- medicine, without a protocol (ARES) and with one. The settings have one
-- fee for both, and the fee that was in force before. Always one row.

SET TERM ^;

CREATE PROCEDURE SP_GET_NHIF_BONUS_AMOUNT (DOCUMENT_DATE DATE)
RETURNS (ARES NUMERIC(18,4), ARES_PROTOCOL NUMERIC(18,4))
AS
    DECLARE SINCE DATE = '2012-01-01';
BEGIN
    SELECT CAST(LEFT(VAR_VALUE, 10) AS DATE)
    FROM TVN_ENV_VARS
    WHERE VAR_NAME = 'FullyPaidArtsBonusAmountStartDate' AND VAR_VALUE SIMILAR TO '[0-9]{2}.[0-9]{2}.[0-9]{4}%'
    INTO SINCE;

    ARES = 0;
    SELECT CAST(VAR_VALUE AS NUMERIC(18,4))
    FROM TVN_ENV_VARS
    WHERE VAR_NAME = IIF(:DOCUMENT_DATE < :SINCE, 'FullyPaidArtsBonusAmountBefore', 'Tvn2NZOKBonusFixedAmount')
      AND VAR_VALUE SIMILAR TO '[0-9]+(.[0-9]+)?'
    INTO ARES;
    ARES_PROTOCOL = ARES;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The fund's period to which a day belongs; no row when there is none.

SET TERM ^;

CREATE PROCEDURE SP_GET_NHIF_PERIOD (DOC_DATE DATE)
RETURNS (PERIOD_ID INTEGER)
AS
BEGIN
    FOR SELECT FIRST 1 ID FROM NHIF_PERIOD
        WHERE :DOC_DATE BETWEEN START_DATE AND COALESCE(END_DATE, :DOC_DATE)
        ORDER BY START_DATE DESC
        INTO PERIOD_ID
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The movements of all controlled drugs, with the numbers of their operations in the register. They begin
-- with the year of START_DATE and end before END_DATE. FURTHER_ARTICLE_ID adds an article that isn't
-- controlled; its number is 0.
-- What one document does with one drug is an operation. Each year counts its operations from 1. Those that
-- the register has shown already keep their numbers (DRUG_OPERATION); the others follow behind them in the
-- order of time. Drugs that are no longer controlled have only the operations that have kept a number.

SET TERM ^;

CREATE PROCEDURE SP_GET_SPEC_REG_OPER_NO (START_DATE DATE, END_DATE DATE, FURTHER_ARTICLE_ID INTEGER)
RETURNS (
    OPERATION_NO INTEGER, ARTICLE_ID INTEGER, MOVED_AT TIMESTAMP, SOURCE INTEGER, DOC_ID INTEGER, DOC_TYPE_ID INTEGER,
    LINE_ID INTEGER, LOT_ID INTEGER, DEL_TYPE_ID INTEGER, QUANTITY INTEGER)
AS
BEGIN
    FOR SELECT IIF(M.IS_DRUG = 'T', COALESCE(O.OPERATION_NO,
                       (SELECT COALESCE(MAX(OPERATION_NO), 0) FROM DRUG_OPERATION WHERE YEAR_NO = M.YEAR_NO)
                       + DENSE_RANK() OVER (PARTITION BY M.IS_DRUG, M.YEAR_NO, IIF(O.OPERATION_NO IS NULL, 0, 1)
                                            ORDER BY M.BEGUN_AT, M.SOURCE, M.DOC_ID, M.ARTICLE_ID)),
                   COALESCE(O.OPERATION_NO, 0)),
               M.ARTICLE_ID, M.MOVED_AT, M.SOURCE, M.DOC_ID, M.DOC_TYPE_ID, M.LINE_ID, M.LOT_ID, M.DEL_TYPE_ID, M.QUANTITY
        FROM (SELECT A.IS_DRUG, EXTRACT(YEAR FROM S.MOVED_AT) YEAR_NO, S.*,
                     MIN(S.MOVED_AT) OVER (PARTITION BY EXTRACT(YEAR FROM S.MOVED_AT), S.SOURCE, S.DOC_ID, S.ARTICLE_ID) BEGUN_AT
              FROM (SELECT ID, IS_DRUG FROM ARTICLE WHERE NULLIF(IS_DRUG, 'F') = 'T' OR ID = :FURTHER_ARTICLE_ID
                    UNION
                    SELECT A.ID, A.IS_DRUG
                    FROM DRUG_OPERATION K
                    JOIN ARTICLE A ON A.ID = K.ARTICLE_ID
                    WHERE K.YEAR_NO BETWEEN EXTRACT(YEAR FROM :START_DATE) AND EXTRACT(YEAR FROM :END_DATE)) A
              LEFT JOIN STOCK_MOVE S ON S.ARTICLE_ID = A.ID
              WHERE S.QUANTITY <> 0
                AND S.MOVED_AT + 0 >= :START_DATE - EXTRACT(YEARDAY FROM :START_DATE) AND S.MOVED_AT + 0 < :END_DATE) M
        LEFT JOIN DRUG_OPERATION O ON O.YEAR_NO = M.YEAR_NO AND O.SOURCE = M.SOURCE AND O.DOC_ID = M.DOC_ID
                                      AND O.ARTICLE_ID = M.ARTICLE_ID
        WHERE M.IS_DRUG = 'T' OR M.ARTICLE_ID = :FURTHER_ARTICLE_ID OR O.OPERATION_NO IS NOT NULL
        INTO OPERATION_NO, ARTICLE_ID, MOVED_AT, SOURCE, DOC_ID, DOC_TYPE_ID, LINE_ID, LOT_ID, DEL_TYPE_ID, QUANTITY
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The goods of a target action (ORD 2) under their heading (1), and what it gives free (4) under another one
-- (3). A producer's conditions hold for all his goods together. They stand in the heading if the action has
-- no other conditions.

SET TERM ^;

CREATE PROCEDURE SP_GET_TARGET_ACTION_ITEMS (
    TARGETACTION_ID INTEGER,
    TYPEID          INTEGER,
    QTY             INTEGER)
RETURNS (
    ORD              INTEGER,
    ARTICLE_ID       INTEGER,
    ARTICLE_NAME     VARCHAR(200),
    DISCOUNT_PERCENT DOUBLE PRECISION,
    TARGET_AMOUNT    NUMERIC(18,4),
    EXPIRY_DATE      DATE,
    SALE_PRICE_NETO  NUMERIC(18,4),
    MIN_QTY          INTEGER,
    MAX_QTY          INTEGER,
    ORDER_QTY        INTEGER,
    SALE_PRICE       NUMERIC(18,4),
    SALE_VALUE       NUMERIC(18,4))
AS
BEGIN
    ORD = 1;
    SELECT IIF(COUNT(*) = 1, MAX('Стоки на ' || P.NAME), NULL),
           IIF(COUNT(*) = 1, MAX(IIF(I.ARTICLE_ID IS NULL, NULLIF(I.TARGET_AMOUNT, 0), NULL)), NULL) * :QTY,
           IIF(COUNT(*) = 1, MAX(IIF(I.ARTICLE_ID IS NULL, NULLIF(I.MIN_QTY, 0), NULL)), NULL) * :QTY,
           IIF(COUNT(*) = 1, MAX(IIF(I.ARTICLE_ID IS NULL, NULLIF(I.MAX_QTY, 0), NULL)), NULL) * :QTY
    FROM ORVEL_TARGETACTION_ITEM I
    LEFT JOIN PRODUCER_ORVEL P ON P.ID = I.PRODUCER_ID AND I.ARTICLE_ID IS NULL
    WHERE I.TARGETACTION_ID = :TARGETACTION_ID
    INTO ARTICLE_NAME, TARGET_AMOUNT, MIN_QTY, MAX_QTY;
    ARTICLE_NAME = COALESCE(ARTICLE_NAME, 'Стоки');
    SUSPEND;

    ORD = 2;
    FOR SELECT A.ID, A.NAME, MAX(I.DISCOUNT_PERCENT), MAX(IIF(I.ARTICLE_ID = A.ID, NULLIF(I.TARGET_AMOUNT, 0), NULL)) * :QTY,
               A.EXPIRY_DATE, MAX(IIF(I.ARTICLE_ID = A.ID, NULLIF(I.MIN_QTY, 0), NULL)) * :QTY,
               MAX(IIF(I.ARTICLE_ID = A.ID, NULLIF(I.MAX_QTY, 0), NULL)) * :QTY,
               IIF(:TYPEID = 2, A.NZOK_PRICE, A.PRICE)
        FROM ARTICLE_ORVEL_TARGETACTION G
        JOIN ARTICLE_ORVEL A ON A.ID = G.ID
        JOIN ORVEL_TARGETACTION_ITEM I ON I.TARGETACTION_ID = G.TARGETACTION_ID
                                          AND (I.ARTICLE_ID = A.ID OR (I.ARTICLE_ID IS NULL AND I.PRODUCER_ID = A.PRODUCER_ID))
        WHERE G.TARGETACTION_ID = :TARGETACTION_ID AND (:TYPEID <> 2 OR A.NZOK_CODE IS NOT NULL)
        GROUP BY A.ID, A.NAME, A.EXPIRY_DATE, A.NZOK_PRICE, A.PRICE
        ORDER BY A.NAME
        INTO ARTICLE_ID, ARTICLE_NAME, DISCOUNT_PERCENT, TARGET_AMOUNT, EXPIRY_DATE, MIN_QTY, MAX_QTY, SALE_PRICE
    DO
    BEGIN
        SALE_PRICE_NETO = CAST(SALE_PRICE * (100 - COALESCE(DISCOUNT_PERCENT, 0)) / 100 AS NUMERIC(15,2));
        ORDER_QTY = IIF(MIN_QTY = MAX_QTY, MIN_QTY, NULL);
        SALE_VALUE = SALE_PRICE * ORDER_QTY;
        SUSPEND;
    END

    ARTICLE_ID = NULL;
    DISCOUNT_PERCENT = NULL;
    TARGET_AMOUNT = NULL;
    EXPIRY_DATE = NULL;
    SALE_PRICE_NETO = NULL;
    SALE_PRICE = NULL;
    SALE_VALUE = NULL;
    MIN_QTY = NULL;
    MAX_QTY = NULL;
    ORDER_QTY = NULL;
    ORD = 3;
    ARTICLE_NAME = 'Рабат';
    IF (EXISTS (SELECT 1 FROM ORVEL_TARGETACTION_RABAT R WHERE R.TARGETACTION_ID = :TARGETACTION_ID)) THEN
        SUSPEND;

    ORD = 4;
    FOR SELECT A.ID, A.NAME, A.EXPIRY_DATE, SUM(COALESCE(R.QTY, 1)) * :QTY
        FROM ORVEL_TARGETACTION_RABAT R
        JOIN ARTICLE_ORVEL A ON A.ID = R.ARTICLE_ID
        WHERE R.TARGETACTION_ID = :TARGETACTION_ID
        GROUP BY A.ID, A.NAME, A.EXPIRY_DATE
        ORDER BY A.NAME
        INTO ARTICLE_ID, ARTICLE_NAME, EXPIRY_DATE, MAX_QTY
    DO
    BEGIN
        MIN_QTY = MAX_QTY;
        ORDER_QTY = MAX_QTY;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The conditions that a target action sets for all its goods together, when it is ordered so many times.

SET TERM ^;

CREATE PROCEDURE SP_GET_TA_MAIN_DESCR (
    AQTY INTEGER,
    ID   INTEGER)
RETURNS (
    DESCR          VARCHAR(2000),
    TARGET_MIN_QTY INTEGER,
    TARGET_MAX_QTY INTEGER,
    TARGET_AMOUNT  NUMERIC(18,4))
AS
BEGIN
    AQTY = COALESCE(AQTY, 1);
    FOR SELECT T.NAME || COALESCE(' (до ' || LPAD(EXTRACT(DAY FROM T.END_DATE), 2, '0') || '.'
                                  || LPAD(EXTRACT(MONTH FROM T.END_DATE), 2, '0') || '.'
                                  || EXTRACT(YEAR FROM T.END_DATE) || ')', ''),
               NULLIF(T.MIN_QTY, 0) * :AQTY, NULLIF(T.MAX_QTY, 0) * :AQTY, NULLIF(T.TARGET_AMOUNT, 0) * :AQTY
        FROM ORVEL_TARGETACTION T
        WHERE T.ID = :ID
        INTO DESCR, TARGET_MIN_QTY, TARGET_MAX_QTY, TARGET_AMOUNT
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- What the running inventory has found of lots that are counted as one, as rows of INVENTORY_TEMP. If a sale
-- price was changed after the count, no lot has the counted price any more. The count then belongs to the
-- newest lot that is alike otherwise.

SET TERM ^;

CREATE PROCEDURE SP_INVENTORY_COUNTS (
    PARCEL_ID INTEGER, SUPPLIER_ID INTEGER, DELIVERY_TYPE_ID INTEGER, BUY_PRICE NUMERIC(18,4), SALE_PRICE NUMERIC(18,4))
RETURNS (ID INTEGER, QUANTITY_DELTA INTEGER, SHELF_ID INTEGER)
AS
BEGIN
    FOR SELECT T.ID, T.QUANTITY_DELTA, T.SHELF_ID
        FROM INVENTORY_TEMP T
        WHERE T.PARCEL_ID = :PARCEL_ID AND T.SUPPLIER_ID = :SUPPLIER_ID AND T.BUY_PRICE = :BUY_PRICE
          AND T.DELIVERY_TYPE_ID = :DELIVERY_TYPE_ID
          AND :SALE_PRICE = (SELECT FIRST 1 L.SALE_PRICE
                             FROM DELIVERY_ITEM L
                             LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                             WHERE L.PARCEL_ID = T.PARCEL_ID AND L.BUY_PRICE = T.BUY_PRICE
                               AND D.SUPPLIER_ID + 0 = T.SUPPLIER_ID AND D.DEL_TYPE_ID + 0 = T.DELIVERY_TYPE_ID
                             ORDER BY L.SALE_PRICE = T.SALE_PRICE DESC, L.ID DESC)
        INTO ID, QUANTITY_DELTA, SHELF_ID
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Splits a text into rows, one for each line. By this a statement can join a list that the program gives it.

SET TERM ^;

CREATE PROCEDURE SP_LISTED (ITEMS VARCHAR(32000))
RETURNS (ITEM VARCHAR(100))
AS
    DECLARE AT_CHAR INTEGER = 1;
    DECLARE NEXT_BREAK INTEGER;
    DECLARE LINE_END CHAR(1);
BEGIN
    LINE_END = ASCII_CHAR(10);
    WHILE (AT_CHAR <= CHAR_LENGTH(ITEMS)) DO
    BEGIN
        NEXT_BREAK = POSITION(LINE_END, ITEMS, AT_CHAR);
        IF (NEXT_BREAK = 0) THEN
            NEXT_BREAK = CHAR_LENGTH(ITEMS) + 1;
        ITEM = SUBSTRING(ITEMS FROM AT_CHAR FOR NEXT_BREAK - AT_CHAR);
        SUSPEND;
        AT_CHAR = NEXT_BREAK + 1;
    END
END^

SET TERM ;^
COMMIT;
-- What a user has run in the SQL editor, the newest first.

SET TERM ^;

CREATE PROCEDURE SP_LOAD_SQL_EDITOR_LOG (USER_ID INTEGER)
RETURNS (SCRIPT_EXECUTE_TIME TIMESTAMP, SCRIPT_TEXT BLOB SUB_TYPE TEXT)
AS
BEGIN
    FOR SELECT SCRIPT_EXECUTE_TIME, SCRIPT_TEXT
        FROM SQL_EDITOR_LOG
        WHERE SQL_EDITOR_USER_ID = :USER_ID
        ORDER BY ID DESC
        INTO SCRIPT_EXECUTE_TIME, SCRIPT_TEXT
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Takes an application lock for the connection that asks: 'T' when it is taken now, 'F' when somebody holds it,
-- the same connection included. A lock whose connection is gone counts as free.
--
-- To be run in a short transaction of its own (read committed) that commits at once: until then nobody else knows
-- the answer, and MON$ATTACHMENTS shows every transaction the connections as they were when it first looked.

SET TERM ^;

CREATE PROCEDURE SP_LOCK_RESOURCE (ARESOURCE_ID INTEGER)
RETURNS (ALOCK_SUCCESS CHAR(1))
AS
    DECLARE HOLDER BIGINT;
BEGIN
    ALOCK_SUCCESS = 'F';

    SELECT IIF(IS_LOCKED = 'T', CONNECTION_ID, NULL) FROM LOCKS WHERE ID = :ARESOURCE_ID INTO HOLDER;
    IF (HOLDER IS NOT NULL AND EXISTS (SELECT * FROM MON$ATTACHMENTS WHERE MON$ATTACHMENT_ID = :HOLDER)) THEN
        EXIT;

    UPDATE LOCKS
    SET IS_LOCKED = 'T',
        CONNECTION_ID = CURRENT_CONNECTION,
        WORKSTATION = COALESCE(RDB$GET_CONTEXT('SYSTEM', 'CLIENT_HOST'), RDB$GET_CONTEXT('SYSTEM', 'CLIENT_ADDRESS')),
        USER_ID = RDB$GET_CONTEXT('USER_SESSION', 'CurrentLoggedUser'),
        LOCK_TIME = CURRENT_TIMESTAMP
    WHERE ID = :ARESOURCE_ID
      AND IIF(IS_LOCKED = 'T', CONNECTION_ID, NULL) IS NOT DISTINCT FROM :HOLDER;
    IF (ROW_COUNT = 1) THEN
        ALOCK_SUCCESS = 'T';

    -- Another workstation was faster, or a unit of work holds the row.
    WHEN GDSCODE deadlock, GDSCODE lock_timeout, GDSCODE lock_conflict, GDSCODE update_conflict DO
        ALOCK_SUCCESS = 'F';
END^

SET TERM ;^
COMMIT;
-- Notes who took an invoice or a credit note out of the series of invoices.

SET TERM ^;

CREATE PROCEDURE SP_LOG_DELETED_INVOICE (AINVOICE_NO BIGINT, AINVOICE_DATE TIMESTAMP, AKIND_NAME VARCHAR(100),
                                         ADOCUMENT_NO INTEGER, AUSER_ID INTEGER)
AS
BEGIN
    INSERT INTO DELETED_ITEM (ID, USER_NAME, DELETION_DATE, DOCUMENT_NO, DOCUMENT_DATE, DOCUMENT_TYPE_NAME, ARTICLE_CYR_NAME,
                              QUANTITY, TOTAL_SALE_PRICE)
    VALUES (NEXT VALUE FOR DELETED_ITEM_ID, (SELECT NAME FROM APP_USER WHERE ID = :AUSER_ID), CURRENT_TIMESTAMP,
            :ADOCUMENT_NO, :AINVOICE_DATE, :AKIND_NAME, '№ ' || LPAD(:AINVOICE_NO, 10, '0'), 0, 0);
END^

SET TERM ;^
COMMIT;
-- Notes that the user named by the session variable CurrentLoggedUser begins to work on this connection.

SET TERM ^;

CREATE PROCEDURE SP_N18_LOGIN
AS
BEGIN
    INSERT INTO N18_SESSION (ID, USER_ID, CONNECTION_ID, LOGIN_TIME)
    VALUES (NEXT VALUE FOR N18_SESSION_ID, RDB$GET_CONTEXT('USER_SESSION', 'CurrentLoggedUser'), CURRENT_CONNECTION, CURRENT_TIMESTAMP);
END^

SET TERM ;^
COMMIT;
-- Notes that the user named by the session variable CurrentLoggedUser has ended the work on this connection.

SET TERM ^;

CREATE PROCEDURE SP_N18_LOGOUT
AS
BEGIN
    UPDATE N18_SESSION
    SET LOGOUT_TIME = CURRENT_TIMESTAMP
    WHERE CONNECTION_ID = CURRENT_CONNECTION
      AND USER_ID = RDB$GET_CONTEXT('USER_SESSION', 'CurrentLoggedUser')
      AND LOGOUT_TIME IS NULL;
END^

SET TERM ;^
COMMIT;
-- Tells every workstation that listens for the event, as soon as the caller commits.

SET TERM ^;

CREATE PROCEDURE SP_NOTIFY_ALL_OF (AEVENT_NAME VARCHAR(127))
AS
BEGIN
    POST_EVENT AEVENT_NAME;
END^

SET TERM ;^
COMMIT;
-- The first three medicines of a prescription, the fund's or a veteran's, side by side. Always one row.

SET TERM ^;

CREATE PROCEDURE SP_PRESCRIBED_LINES (SALE_ID INTEGER)
RETURNS (IS_STORNED CHAR(1),
         MKB1 VARCHAR(10), NZOK_CODE1 VARCHAR(10), PRESCRIBED_QUANTITY1 INTEGER, GIVEN_QUANTITY1 INTEGER,
         MKB2 VARCHAR(10), NZOK_CODE2 VARCHAR(10), PRESCRIBED_QUANTITY2 INTEGER, GIVEN_QUANTITY2 INTEGER,
         MKB3 VARCHAR(10), NZOK_CODE3 VARCHAR(10), PRESCRIBED_QUANTITY3 INTEGER, GIVEN_QUANTITY3 INTEGER)
AS
BEGIN
    SELECT MIN(IS_STORNED),
           MAX(IIF(PLACE = 1, MKB, NULL)), MAX(IIF(PLACE = 1, CODE, NULL)),
           MAX(IIF(PLACE = 1, PRESCRIBED, NULL)), MAX(IIF(PLACE = 1, GIVEN, NULL)),
           MAX(IIF(PLACE = 2, MKB, NULL)), MAX(IIF(PLACE = 2, CODE, NULL)),
           MAX(IIF(PLACE = 2, PRESCRIBED, NULL)), MAX(IIF(PLACE = 2, GIVEN, NULL)),
           MAX(IIF(PLACE = 3, MKB, NULL)), MAX(IIF(PLACE = 3, CODE, NULL)),
           MAX(IIF(PLACE = 3, PRESCRIBED, NULL)), MAX(IIF(PLACE = 3, GIVEN, NULL))
    FROM (SELECT ROW_NUMBER() OVER (ORDER BY MIN(SI.ID)) PLACE, MAX(COALESCE(P.MKB, V.MKB)) MKB, MAX(COALESCE(SI.SOLD_AS, N.NZOK_CODE)) CODE,
                 MAX(COALESCE(P.PRESCRIBED_QUANTITY, V.PRESCRIBED_QUANTITY)) PRESCRIBED, SUM(SI.GIVEN_QUANTITY) GIVEN,
                 MIN(COALESCE(SI.IS_STORNED, 'F')) IS_STORNED
          FROM SALE_ITEM SI
          LEFT JOIN PRESCRIPTION_ITEM P ON P.ID = SI.ID
          LEFT JOIN VET_PRESCR_ITEM V ON V.ID = SI.ID
          LEFT JOIN ARTICLE_NZOK N ON N.ID = SI.ARTICLE_ID
          WHERE SI.SALE_ID = :SALE_ID
          GROUP BY SI.ARTICLE_ID)
    INTO IS_STORNED,
         MKB1, NZOK_CODE1, PRESCRIBED_QUANTITY1, GIVEN_QUANTITY1,
         MKB2, NZOK_CODE2, PRESCRIBED_QUANTITY2, GIVEN_QUANTITY2,
         MKB3, NZOK_CODE3, PRESCRIBED_QUANTITY3, GIVEN_QUANTITY3;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- What the patient and the fund pay for each medicine of a prescription, rounded step by step as the counter does it
-- (Src/nzok-prescriptions/model/FundArithmetic.cpp). The discount of the whole prescription is not taken off yet.
--
-- It counts in whole numbers: prices and per cent in ten-thousandths, the price of a unit in hundred-thousandths, shares
-- in cents.

SET TERM ^;

CREATE PROCEDURE SP_PRESCRIPTION_LINES (SALE_ID INTEGER, ONLY_ARTICLE_ID INTEGER = NULL)
RETURNS (UNITS INTEGER, PATIENT_PRICE NUMERIC(18,2), REIMBURSATION_PRICE NUMERIC(18,2))
AS
    DECLARE WHOLE BIGINT = 1000000;  -- 100 %
    DECLARE IS_MULTIPLYING BOOLEAN;
    DECLARE FIVE_SIGNS BOOLEAN;
    DECLARE ROUNDS_PATIENT BOOLEAN;
    DECLARE CUTS_FUND BOOLEAN;
    DECLARE PRICE BIGINT;  -- for a pack, after the line's discount
    DECLARE FUND BIGINT;
    DECLARE LINE BIGINT;

    DECLARE FUNCTION HALF_UP (N BIGINT, D BIGINT) RETURNS BIGINT AS
    BEGIN
        RETURN SIGN(N) * ((2 * ABS(N) + D) / (2 * D));
    END

    DECLARE FUNCTION HALF_EVEN (N BIGINT, D BIGINT) RETURNS BIGINT AS
    BEGIN
        RETURN SIGN(N) * ((2 * ABS(N) + D - 1 + MOD(ABS(N) / D, 2)) / (2 * D));
    END
BEGIN
    SELECT DISCOUNT_METHOD IS NOT DISTINCT FROM 1, BIN_AND(COALESCE(ROUNDING, 0), 1) <> 0, BIN_AND(COALESCE(ROUNDING, 0), 2) <> 0,
           BIN_AND(COALESCE(ROUNDING, 0), 4) <> 0
    FROM SALE
    WHERE ID = :SALE_ID
    INTO IS_MULTIPLYING, FIVE_SIGNS, ROUNDS_PATIENT, CUTS_FUND;

    FOR SELECT CAST(MAX(I.UNIT_SALE_PRICE) * 10000 AS BIGINT) SALE_PRICE,
               CAST(COALESCE(MAX(P.UNIT_REIMBURSATION_PRICE), 0) * 10000 AS BIGINT) FUND_PRICE,
               CAST(COALESCE(MAX(I.DISCOUNT), 0) * 10000 AS BIGINT) RATE,
               SUM(I.GIVEN_QUANTITY) UNITS, COALESCE(MAX(M.FACTOR), 1) FACTOR
        FROM SALE_ITEM I
        LEFT JOIN PRESCRIPTION_ITEM P ON P.ID = I.ID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
        WHERE I.SALE_ID = :SALE_ID AND (:ONLY_ARTICLE_ID IS NULL OR I.ARTICLE_ID + 0 = :ONLY_ARTICLE_ID)
        GROUP BY I.ARTICLE_ID + 0
        AS CURSOR L
    DO
    BEGIN
        IF (IS_MULTIPLYING) THEN
            PRICE = L.SALE_PRICE - 100 * HALF_UP(HALF_EVEN((L.SALE_PRICE - L.FUND_PRICE) * L.RATE, WHOLE), 100);
        ELSE
            PRICE = L.FUND_PRICE + 100 * HALF_UP(HALF_EVEN((L.SALE_PRICE - L.FUND_PRICE) * WHOLE, WHOLE + L.RATE), 100);

        IF (FIVE_SIGNS) THEN
        BEGIN
            FUND = HALF_UP(L.FUND_PRICE * 10 / L.FACTOR * L.UNITS, 1000);
            LINE = HALF_UP(PRICE * 10 / L.FACTOR * L.UNITS, 1000);
        END
        ELSE
        BEGIN
            FUND = HALF_EVEN(IIF(CUTS_FUND, HALF_UP(L.FUND_PRICE * 10, L.FACTOR), L.FUND_PRICE * 10 / L.FACTOR) * L.UNITS, 10);
            FUND = IIF(CUTS_FUND AND NOT ROUNDS_PATIENT, FUND / 100, HALF_UP(FUND, 100));
            LINE = IIF(ROUNDS_PATIENT, HALF_EVEN(PRICE * 10 / L.FACTOR * L.UNITS, 1000),
                       HALF_EVEN(PRICE * L.UNITS, L.FACTOR) / 100);
        END
        UNITS = L.UNITS;
        PATIENT_PRICE = MAXVALUE(LINE - FUND, 0) * 0.01;
        REIMBURSATION_PRICE = FUND * 0.01;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- Adds up a delivery anew, after a change to one of its lots.

SET TERM ^;

CREATE PROCEDURE SP_RECALC_DEL_TOTAL_BUY_PRICE (DELIVERY_ID INTEGER)
AS
    DECLARE TOTAL NUMERIC(18,4);
    DECLARE TOTAL_VAT NUMERIC(18,4);
BEGIN
    SELECT SUM(AMOUNT), SUM(AMOUNT - AMOUNT / (1 + VAT / 100))
    FROM (SELECT DI.BUY_PRICE * DI.QUANTITY / COALESCE(M.FACTOR, 1) AMOUNT, COALESCE(DI.VAT, 0) VAT
          FROM DELIVERY_ITEM DI
          LEFT JOIN MEASURE M ON M.ARTICLE_ID = DI.ARTICLEID AND M.IS_ATOMIC = 'T'
          WHERE DI.DELIVERY_ID = :DELIVERY_ID)
    INTO TOTAL, TOTAL_VAT;

    UPDATE DELIVERY
    SET TOTAL_BUY_PRICE = ROUND(COALESCE(:TOTAL, 0), 2), TOTAL_BUY_PRICE_VAT = ROUND(COALESCE(:TOTAL_VAT, 0), 2)
    WHERE ID = :DELIVERY_ID;
END^

SET TERM ;^
COMMIT;
-- Stores what another pharmacy of the chain has of an article that is being ordered. A second call leaves the
-- quantity that was ordered there.

SET TERM ^;

CREATE PROCEDURE SP_REG_ORDER_CHAIN_INFO (
    ORDER_SIGNATURE VARCHAR(20), ARTICLE_ID INTEGER, QUANTITY_LEFT1 INTEGER, QUANTITY_LEFT2 INTEGER,
    MIN_EXPIRY_DATE TIMESTAMP, GIVEN_QUANTITY1 INTEGER, GIVEN_QUANTITY2 INTEGER, PHARM_ID INTEGER, LOCAL_CLIENT_ID INTEGER
)
AS
BEGIN
    UPDATE OR INSERT INTO ORDER_CHAIN_INFO (
        LOCAL_CLIENT_ID, ORDER_SIGNATURE, PHARM_ID, ARTICLE_ID, QUANTITY_LEFT1, QUANTITY_LEFT2, MIN_EXPIRY_DATE,
        GIVEN_QUANTITY1, GIVEN_QUANTITY2)
    VALUES (
        :LOCAL_CLIENT_ID, :ORDER_SIGNATURE, :PHARM_ID, :ARTICLE_ID, :QUANTITY_LEFT1, :QUANTITY_LEFT2, :MIN_EXPIRY_DATE,
        :GIVEN_QUANTITY1, :GIVEN_QUANTITY2);
END^

SET TERM ;^
COMMIT;
-- Tells the optimizer how much the tables hold now. It plans by the numbers of the last time this ran: when a
-- database has grown since, reports and lists read thousands of times too much. Open connections keep their
-- plans. If two connections run this at once, the second gets a conflict.

SET TERM ^;

CREATE PROCEDURE SP_RENEW_STATISTICS
AS
    DECLARE INDEX_NAME VARCHAR(31);
BEGIN
    FOR SELECT TRIM(RDB$INDEX_NAME) FROM RDB$INDICES WHERE RDB$SYSTEM_FLAG = 0 INTO INDEX_NAME DO
        EXECUTE STATEMENT 'SET STATISTICS INDEX "' || INDEX_NAME || '"';
END^

SET TERM ;^
COMMIT;
-- Links articles that have no medicine of the drug agency to the active one whose product code is among their
-- barcodes, with or without the zero that packs carry before it. Articles that would match several are left
-- out. Answers how many were linked.

SET TERM ^;

CREATE PROCEDURE SP_SESPA_FIX_BARCODE_LINKS
RETURNS (ARES INTEGER)
AS
BEGIN
    INSERT INTO SESPA_CODE (ARTICLE_ID, SESPA_PLS_DRUG_ID)
    SELECT A.ID, MIN(P.DRUG_ID)
    FROM (SELECT DRUG_ID, TRIM(LEADING '0' FROM PRODUCT_CODE) CODE
          FROM SESPA_PLS
          WHERE IS_ACTIVE = 'T' AND DRUG_ID <> '' AND TRIM(LEADING '0' FROM PRODUCT_CODE) <> '') P
    JOIN (SELECT ID, BARCODE1 BARCODE FROM ARTICLE
          UNION ALL
          SELECT ID, BARCODE2 FROM ARTICLE
          UNION ALL
          SELECT ARTICLE_ID, BARCODE FROM ARTICLE_BARCODE) A ON A.BARCODE = P.CODE OR A.BARCODE = '0' || P.CODE
    WHERE NOT EXISTS (SELECT 1 FROM SESPA_CODE WHERE ARTICLE_ID = A.ID)
    GROUP BY A.ID
    HAVING COUNT(DISTINCT P.DRUG_ID) = 1;
    ARES = ROW_COUNT;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Links articles that have no medicine of the drug agency to the active one with the same code of the health
-- fund. Articles that would match several are left out, and so are those for veterans (the second letter is
-- V), unless they are asked for. Answers how many were linked.

SET TERM ^;

CREATE PROCEDURE SP_SESPA_FIX_NZOK_LINKS (WITH_VETERANS CHAR(1))
RETURNS (ARES INTEGER)
AS
BEGIN
    INSERT INTO SESPA_CODE (ARTICLE_ID, SESPA_PLS_DRUG_ID)
    SELECT Z.ID, P.DRUG_ID
    FROM (SELECT NHIF_CODE, MIN(DRUG_ID) DRUG_ID
          FROM SESPA_PLS
          WHERE IS_ACTIVE = 'T' AND NHIF_CODE <> '' AND DRUG_ID <> ''
          GROUP BY NHIF_CODE
          HAVING COUNT(*) = 1) P
    JOIN ARTICLE_NZOK Z ON Z.NZOK_CODE = P.NHIF_CODE
    WHERE (:WITH_VETERANS = 'T' OR SUBSTRING(Z.NZOK_CODE FROM 2 FOR 1) <> 'V')
      AND NOT EXISTS (SELECT 1 FROM SESPA_CODE WHERE ARTICLE_ID = Z.ID);
    ARES = ROW_COUNT;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Packs with a producer's bonus that were sold from one moment up to another, by seller, article and bonus
-- period. Packs that came back in that time count below 0, with the bonus of the day on which they were sold.

SET TERM ^;

CREATE PROCEDURE SP_SPR_ARTICLE_PRODUCER_PROMO (START_DATE TIMESTAMP, END_DATE TIMESTAMP)
RETURNS (
    SALE_USER_ID INTEGER, SALE_USER_NAME VARCHAR(100), PRODUCER_NAME VARCHAR(200), ARTICLE_ID INTEGER, ARTICLE_NAME VARCHAR(200),
    GIVEN_PACK_QUANTITY NUMERIC(18,4), APP_AMOUNT NUMERIC(18,4), APP_START_DATE DATE, APP_END_DATE DATE,
    TARGET_PACK_QUANTITY NUMERIC(18,4))
AS
BEGIN
    FOR SELECT M.USER_ID, U.NAME, R.NAME, A.ID, A.CYR_NAME, M.UNITS / CAST(COALESCE(F.FACTOR, 1) AS DOUBLE PRECISION),
               COALESCE(P.AMOUNT, 0), P.START_DATE, P.END_DATE, COALESCE(P.TARGET_PACK_QUANTITY, 0)
        FROM (SELECT USER_ID, BONUS_ID, SUM(UNITS) UNITS
              FROM (SELECT S.USER_ID, P.ID BONUS_ID, I.GIVEN_QUANTITY UNITS
                    FROM SALE S
                    JOIN SALE_ITEM I ON I.SALE_ID = S.ID
                    JOIN ARTICLE_PRODUCER_PROMO P ON P.ARTICLE_ID = I.ARTICLE_ID
                                                  AND CAST(S.SALE_DATE AS DATE) BETWEEN P.START_DATE AND P.END_DATE
                    WHERE S.SALE_DATE >= :START_DATE AND S.SALE_DATE < :END_DATE AND I.SOLD_AT + 0 IS NULL
                    UNION ALL  -- lines of merged sales; they are few, and are read by their index
                    SELECT S.USER_ID, P.ID, I.GIVEN_QUANTITY
                    FROM SALE_ITEM I
                    LEFT JOIN SALE S ON S.ID = I.SALE_ID
                    LEFT JOIN ARTICLE_PRODUCER_PROMO P ON P.ARTICLE_ID = I.ARTICLE_ID
                                                       AND CAST(I.SOLD_AT AS DATE) BETWEEN P.START_DATE AND P.END_DATE
                    WHERE I.SOLD_AT >= :START_DATE AND I.SOLD_AT < :END_DATE
                    UNION ALL
                    SELECT S.USER_ID, P.ID, C.DELTA_QUANTITY
                    FROM SALE_COR H
                    JOIN SALE_COR_ITEM C ON C.SALE_COR_ID = H.ID
                    JOIN SALE_ITEM I ON I.ID = C.SALE_ITEM_ID
                    JOIN SALE S ON S.ID = I.SALE_ID
                    JOIN ARTICLE_PRODUCER_PROMO P ON P.ARTICLE_ID = I.ARTICLE_ID
                                                  AND CAST(COALESCE(I.SOLD_AT, S.SALE_DATE) AS DATE) BETWEEN P.START_DATE AND P.END_DATE
                    WHERE H.DOCUMENT_DATE >= :START_DATE AND H.DOCUMENT_DATE < :END_DATE)
              GROUP BY USER_ID, BONUS_ID
              HAVING SUM(UNITS) <> 0) M
        JOIN ARTICLE_PRODUCER_PROMO P ON P.ID = M.BONUS_ID
        JOIN ARTICLE A ON A.ID = P.ARTICLE_ID
        LEFT JOIN MEASURE F ON F.ARTICLE_ID = A.ID AND F.IS_ATOMIC = 'T'
        LEFT JOIN PRODUCER R ON R.ID = A.PRODUCER_ID
        LEFT JOIN APP_USER U ON U.ID = M.USER_ID
        INTO SALE_USER_ID, SALE_USER_NAME, PRODUCER_NAME, ARTICLE_ID, ARTICLE_NAME, GIVEN_PACK_QUANTITY, APP_AMOUNT,
             APP_START_DATE, APP_END_DATE, TARGET_PACK_QUANTITY
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- What customers paid of their debts from one day to another, both included. DOC_TYPE_ID is 1 for a sale, and 10 or 11 for a
-- protocol.

SET TERM ^;

CREATE PROCEDURE SP_SPR_CUSTOMER_PAYMENTS (START_DATE DATE, END_DATE DATE)
RETURNS (
    PAYMENT_DATE DATE, PAYMENT_AMOUNT NUMERIC(18,4), DOC_TYPE_ID INTEGER, DOCUMENT_NO INTEGER, SALE_DATE TIMESTAMP,
    INVOICE_NO BIGINT, INVOICE_DATE DATE, SALE_TYPE_ID INTEGER, SALE_TYPE_NAME VARCHAR(30), CUSTOMER_ID INTEGER,
    CUSTOMER_NAME VARCHAR(255), PAYMENT_TYPE_NAME VARCHAR(100))
AS
    DECLARE PAYMENT_TYPE_ID INTEGER;
BEGIN
    FOR SELECT P.PAYMENT_DATE, P.AMOUNT, 1, S.DOCUMENT_NO, S.SALE_DATE, NULLIF(S.INVOICE_NO, 0), CAST(S.INVOICE_DATE AS DATE),
               S.SALE_TYPE_ID, S.CUSTOMER_ID, S.PAYMENT_TYPE_ID
        FROM SALE_PAYMENT P
        LEFT JOIN SALE S ON S.ID = P.SALE_ID
        WHERE P.PAYMENT_DATE BETWEEN :START_DATE AND :END_DATE
        UNION ALL
        SELECT P.PAYMENT_DATE, P.AMOUNT, H.DOCUMENT_TYPE_ID, H.DOCUMENT_NO, H.DOCUMENT_DATE, NULLIF(N.INNER_INVOICE_NO, 0),
               N.INNER_INVOICE_DATE, IIF(H.DOCUMENT_TYPE_ID = 11, 2, 1), H.CUSTOMER_ID, COALESCE(A.INV_PAYMENT_TYPE_ID, 1)
        FROM INV_COR_PAYMENT P
        LEFT JOIN INV_COR H ON H.ID = P.INV_COR_ID
        LEFT JOIN INV_COR_INVOICE N ON N.ID = H.ID
        LEFT JOIN INV_COR_ADD A ON A.ID = H.ID
        WHERE P.PAYMENT_DATE BETWEEN :START_DATE AND :END_DATE
        INTO PAYMENT_DATE, PAYMENT_AMOUNT, DOC_TYPE_ID, DOCUMENT_NO, SALE_DATE, INVOICE_NO, INVOICE_DATE, SALE_TYPE_ID, CUSTOMER_ID,
             PAYMENT_TYPE_ID
    DO
    BEGIN
        SALE_TYPE_NAME = TRIM(IIF(DOC_TYPE_ID = 1, 'Продажба', 'Протокол')) || TRIM(TRAILING FROM IIF(SALE_TYPE_ID = 2, ' НЗОК', ''));
        CUSTOMER_NAME = (SELECT NAME FROM CUSTOMER WHERE ID = :CUSTOMER_ID);
        PAYMENT_TYPE_NAME = IIF(DOC_TYPE_ID = 1, (SELECT NAME FROM N_PAYMENT_TYPE WHERE ID = :PAYMENT_TYPE_ID),
                                (SELECT NAME FROM N_INV_COR_PAYMENT_TYPE WHERE ID = :PAYMENT_TYPE_ID));
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- What customers asked for and didn't get, by article: from any stock (0), in free sale (1) or from the
-- fund's stock (2); of one group or, for -1, of all. END_DATE is the first day after the period.

SET TERM ^;

CREATE PROCEDURE SP_SPR_DENIALS (START_DATE DATE, END_DATE DATE, DEL_TYPE_ID INTEGER, IN_GROUP_ID INTEGER)
RETURNS (
    ARTICLE_ID INTEGER, ARTICLE_CYR_NAME VARCHAR(200), NZOK_CODE VARCHAR(10), OUT_GROUP_ID INTEGER, TOTAL_QUANTITY INTEGER,
    TOTAL_BUY_PRICE NUMERIC(18,2), LAST_DATE TIMESTAMP)
AS
BEGIN
    FOR SELECT A.ID, A.CYR_NAME, Z.NZOK_CODE, A.GROUP_ID, SUM(D.DENIED_QUANTITY), SUM(D.DENIED_QUANTITY * D.BUY_PRICE_STAT),
               MAX(D.DENIAL_DATE)
        FROM DENIAL D
        JOIN ARTICLE A ON A.ID = D.ARTICLE_ID + 0
        LEFT JOIN ARTICLE_NZOK Z ON Z.ID = A.ID
        WHERE D.DENIAL_DATE >= :START_DATE AND D.DENIAL_DATE < :END_DATE
          AND :DEL_TYPE_ID IN (0, IIF(D.DEL_TYPE_ID = 2, 2, 1)) AND :IN_GROUP_ID IN (-1, A.GROUP_ID)
        GROUP BY 1, 2, 3, 4
        INTO ARTICLE_ID, ARTICLE_CYR_NAME, NZOK_CODE, OUT_GROUP_ID, TOTAL_QUANTITY, TOTAL_BUY_PRICE, LAST_DATE
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The prescriptions for controlled drugs that were filled in a period and not taken back as a whole: green
-- (1), yellow (2) or both (0); in free sale (1), for the fund (2) or both (0). The mark of a storno doesn't
-- tell that: a sale also gets it when the patient has kept a part.

SET TERM ^;

CREATE PROCEDURE SP_SPR_DRUG_PRESCRIPTIONS (START_DATE DATE, END_DATE DATE, DRUG_TYPE_ID INTEGER, SALE_TYPE_ID INTEGER)
RETURNS (
    SALE_ID INTEGER, DOCUMENT_NO INTEGER, SALE_DATE TIMESTAMP, FORM_NO VARCHAR(50), NAME VARCHAR(200), EGN VARCHAR(20),
    NZOK_PRESCRIPTION_NO INTEGER, PRESCRIPTION_DATE DATE, SALE_DOC_NO INTEGER, DOCTOR_ID INTEGER,
    USER_UIN VARCHAR(20))
AS
BEGIN
    FOR SELECT S.ID, S.DOCUMENT_NO, S.SALE_DATE, COALESCE(G.FORM_NO, R.FORM_NO), C.NAME, P.EGN, R.PRESCRIPTION_NO,
               COALESCE(G.PRESCRIPTION_DATE, R.PRESCRIPTION_DATE), G.SALE_DOC_NO, COALESCE(G.DOCTOR_ID, R.DOCTOR_ID),
               IIF(G.ID IS NULL, (SELECT USER_UIN FROM APP_USER WHERE ID = S.USER_ID), G.DISPENSER_UIN)
        FROM SALE S
        LEFT JOIN DRUG_SALE G ON G.ID = S.ID
        LEFT JOIN PRESCRIPTION R ON R.ID = S.ID AND R.PRESCRIPTION_TYPE_ID + 0 IN (2, 5)
        LEFT JOIN N18_SALE N ON N.ID = S.ID
        LEFT JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID
        LEFT JOIN PATIENT P ON P.ID = C.ID
        WHERE S.SALE_DATE >= :START_DATE AND S.SALE_DATE < :END_DATE + 1 AND COALESCE(G.ID, R.ID) IS NOT NULL
          AND (N.IS_STORNED IS DISTINCT FROM 'T'
               OR (SELECT SUM(GIVEN_QUANTITY) FROM SALE_ITEM WHERE SALE_ID = S.ID) >
                  (SELECT -SUM(B.DELTA_QUANTITY) FROM SALE_COR K LEFT JOIN SALE_COR_ITEM B ON B.SALE_COR_ID = K.ID WHERE K.SALE_ID = S.ID))
          AND :SALE_TYPE_ID IN (0, IIF(G.ID IS NULL, 2, 1))
          AND :DRUG_TYPE_ID IN (0, COALESCE(G.DRUG_TYPE_ID, DECODE(R.PRESCRIPTION_TYPE_ID, 5, 1, 2, 2)))
        INTO SALE_ID, DOCUMENT_NO, SALE_DATE, FORM_NO, NAME, EGN, NZOK_PRESCRIPTION_NO, PRESCRIPTION_DATE, SALE_DOC_NO, DOCTOR_ID,
             USER_UIN
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- What an inventory should have found and what it has found, with the columns of SP_SPR_INVENTORIZATION.

SET TERM ^;

CREATE PROCEDURE SP_SPR_INVENTORY_FULL_INFO (INV_COR_ID INTEGER)
RETURNS (
    ARTICLE_ID INTEGER, ARTICLE_CYR_NAME TYPE OF COLUMN ARTICLE.CYR_NAME, PARCEL_NO VARCHAR(50), EXPIRY_DATE DATE,
    DEL_TYPE_NAME VARCHAR(100), PACKS_LEFT DOUBLE PRECISION, PACKS_FOUND DOUBLE PRECISION, PACKS_DELTA DOUBLE PRECISION,
    BUY_PRICE NUMERIC(18,4), SALE_PRICE NUMERIC(18,4), BUY_DELTA DOUBLE PRECISION, SALE_DELTA DOUBLE PRECISION)
AS
BEGIN
    FOR SELECT A.ID, A.CYR_NAME, P.PARCEL_NO, P.EXPIRY_DATE, T.NAME, I.QUANTITY_LEFT * 1E0 / COALESCE(M.FACTOR, 1),
               I.QUANTITY_FOUND * 1E0 / COALESCE(M.FACTOR, 1), I.BUY_PRICE, I.SALE_PRICE
        FROM INVENTORY_FULL_INFO I
        LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
        LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        LEFT JOIN N_DELIVERY_TYPE T ON T.ID = D.DEL_TYPE_ID
        LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
        LEFT JOIN ARTICLE A ON A.ID = I.ARTICLE_ID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        WHERE I.INV_COR_ID = :INV_COR_ID
        INTO ARTICLE_ID, ARTICLE_CYR_NAME, PARCEL_NO, EXPIRY_DATE, DEL_TYPE_NAME, PACKS_LEFT, PACKS_FOUND, BUY_PRICE, SALE_PRICE
    DO
    BEGIN
        PACKS_DELTA = PACKS_FOUND - PACKS_LEFT;
        BUY_DELTA = PACKS_DELTA * BUY_PRICE;
        SALE_DELTA = PACKS_DELTA * SALE_PRICE;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The head of an article's stock card.

SET TERM ^;

CREATE PROCEDURE SP_SPR_KARTON_STOKA_ART_INFO (ID INTEGER)
RETURNS (
    ARTICLE_ID INTEGER, ARTICLE_CYR_NAME VARCHAR(200), NZOK_CODE VARCHAR(10), GROUP_NAME TYPE OF COLUMN ARTICLE_GROUP.NAME,
    PRODUCER_NAME TYPE OF COLUMN PRODUCER.NAME, MEASURE_NAME TYPE OF COLUMN MEASURE_NAME.NAME)
AS
BEGIN
    FOR SELECT A.ID, A.CYR_NAME, Z.NZOK_CODE, G.NAME, P.NAME, N.NAME
        FROM ARTICLE A
        LEFT JOIN ARTICLE_NZOK Z ON Z.ID = A.ID
        LEFT JOIN ARTICLE_GROUP G ON G.ID = A.GROUP_ID
        LEFT JOIN PRODUCER P ON P.ID = A.PRODUCER_ID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        LEFT JOIN MEASURE_NAME N ON N.ID = M.MEASURE_NAME_ID
        WHERE A.ID = :ID
        INTO ARTICLE_ID, ARTICLE_CYR_NAME, NZOK_CODE, GROUP_NAME, PRODUCER_NAME, MEASURE_NAME
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The stock of an article when a day begins, in a range of
-- stores; consignment counts as free sale. Always one row.

SET TERM ^;

CREATE PROCEDURE SP_SPR_KARTON_STOKA_NACH_SALDO (ARTICLE_ID INTEGER, START_DATE DATE, FROM_DEL_TYPE_ID INTEGER, TO_DEL_TYPE_ID INTEGER)
RETURNS (NACHALNO_SALDO INTEGER)
AS
BEGIN
    SELECT COALESCE(SUM(QUANTITY), 0)
    FROM (SELECT D.DEL_TYPE_ID, L.QUANTITY_LEFT QUANTITY
          FROM DELIVERY_ITEM L
          LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
          WHERE L.ARTICLEID = :ARTICLE_ID
          UNION ALL
          SELECT DEL_TYPE_ID, -QUANTITY
          FROM STOCK_MOVE
          WHERE ARTICLE_ID = :ARTICLE_ID AND MOVED_AT + 0 >= :START_DATE)  -- reads by the article, not all sales since the day
    WHERE DEL_TYPE_ID + 0 BETWEEN :FROM_DEL_TYPE_ID AND :TO_DEL_TYPE_ID OR (DEL_TYPE_ID + 0 = 3 AND :FROM_DEL_TYPE_ID = 1)
    INTO NACHALNO_SALDO;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The lines of a correction to a delivery as they are printed. AMOUNT is the change in the value of a lot:
-- the corrected packs at the new buy price, and the change of price for the packs that the lot had before.

SET TERM ^;

CREATE PROCEDURE SP_SPR_KOR_SKLAD_RAZPISKA (INV_COR_ID INTEGER)
RETURNS (
    ARTICLE_ID INTEGER, ARTICLE_CYR_NAME TYPE OF COLUMN ARTICLE.CYR_NAME, PARCEL_NO VARCHAR(50), EXPIRY_DATE DATE, DELIVERED_PACKS DOUBLE PRECISION,
    PACKS DOUBLE PRECISION, BUY_PRICE NUMERIC(18,4), DELTA_PRICE NUMERIC(18,4), AMOUNT NUMERIC(18,2), LOT_ID INTEGER,
    QUANTITY INTEGER)
AS
BEGIN
    FOR SELECT A.ID, A.CYR_NAME, P.PARCEL_NO, P.EXPIRY_DATE, (DI.QUANTITY + COALESCE(EARLIER.QUANTITY, 0)) * 1E0 / M.FACTOR,
               I.QUANTITY * 1E0 / M.FACTOR, DI.BUY_PRICE + COALESCE(EARLIER.DELTA_PRICE, 0), COALESCE(I.DELTA_PRICE, 0),
               DI.ID, COALESCE(I.QUANTITY, 0)
        FROM INV_COR_ITEM I
        LEFT JOIN DELIVERY_ITEM DI ON DI.ID = I.DELIVERY_ITEM_ID
        LEFT JOIN PARCEL P ON P.ID = DI.PARCEL_ID
        LEFT JOIN ARTICLE A ON A.ID = DI.ARTICLEID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        LEFT JOIN (SELECT E.DELIVERY_ITEM_ID, SUM(E.QUANTITY) QUANTITY, SUM(E.DELTA_PRICE) DELTA_PRICE
                   FROM INV_COR_ITEM E
                   JOIN INV_COR C ON C.ID = E.INV_COR_ID
                   WHERE C.DOCUMENT_TYPE_ID IN (1, 6) AND C.ID + 0 < :INV_COR_ID
                   GROUP BY E.DELIVERY_ITEM_ID) EARLIER ON EARLIER.DELIVERY_ITEM_ID = DI.ID
        WHERE I.INV_COR_ID = :INV_COR_ID
        ORDER BY I.ID
        INTO ARTICLE_ID, ARTICLE_CYR_NAME, PARCEL_NO, EXPIRY_DATE, DELIVERED_PACKS, PACKS, BUY_PRICE, DELTA_PRICE, LOT_ID,
             QUANTITY DO
    BEGIN
        AMOUNT = PACKS * (BUY_PRICE + DELTA_PRICE) + DELIVERED_PACKS * DELTA_PRICE;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The articles below their minimum reserve for free sale (1) or for the fund (2), and what is lacking to the minimum and the
-- maximum. All quantities are in the measure of the reserve.

SET TERM ^;

CREATE PROCEDURE SP_SPR_MIN_MAX_RESERVE (STORE INTEGER, WITH_DELIVERIES_ONLY CHAR(1))
RETURNS (
    ARTICLE_ID INTEGER, ARTICLE_GROUP_ID INTEGER, ARTICLE_NAME VARCHAR(200), ARTICLE_CYR_NAME VARCHAR(200),
    ARTICLE_NZOK_CODE VARCHAR(10), QUANTITY_MIN_RESERVE DOUBLE PRECISION, QUANTITY_MAX_RESERVE DOUBLE PRECISION,
    RESERVE_MEASURE_FACTOR INTEGER, RESERVE_MEASURE_NAME TYPE OF COLUMN MEASURE_NAME.NAME, MEASURE_ATOMIC_FACTOR INTEGER,
    ARTICLE_QUANTITY_LEFT DOUBLE PRECISION, MIN_RESERVE_ORDER_QUANTITY DOUBLE PRECISION, MAX_RESERVE_ORDER_QUANTITY DOUBLE PRECISION)
AS
    DECLARE UNITS INTEGER;
    DECLARE PER_MEASURE DOUBLE PRECISION;
BEGIN
    FOR SELECT A.ID, A.GROUP_ID, A.NAME, A.CYR_NAME, Z.NZOK_CODE, IIF(:STORE = 2, Z.MIN_RESERVE_NZOK, A.MIN_RESERVE),
               IIF(:STORE = 2, Z.MAX_RESERVE_NZOK, A.MAX_RESERVE), R.FACTOR, N.NAME, M.FACTOR
        FROM ARTICLE A
        LEFT JOIN ARTICLE_NZOK Z ON Z.ID = A.ID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        LEFT JOIN MEASURE R ON R.ID = IIF(:STORE = 2, Z.MIN_RESERVE_NZOK_MEASURE_ID, A.MIN_RESERVE_MEASURE_ID)
        LEFT JOIN MEASURE_NAME N ON N.ID = R.MEASURE_NAME_ID
        WHERE IIF(:STORE = 2, Z.IS_ACTIVE = 'T' AND Z.MIN_RESERVE_NZOK <> 0, A.MIN_RESERVE <> 0)
        INTO ARTICLE_ID, ARTICLE_GROUP_ID, ARTICLE_NAME, ARTICLE_CYR_NAME, ARTICLE_NZOK_CODE, QUANTITY_MIN_RESERVE,
             QUANTITY_MAX_RESERVE, RESERVE_MEASURE_FACTOR, RESERVE_MEASURE_NAME, MEASURE_ATOMIC_FACTOR
    DO
    BEGIN
        SELECT SUM(L.QUANTITY_LEFT)
        FROM DELIVERY_ITEM L
        LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        WHERE L.ARTICLEID = :ARTICLE_ID AND IIF(D.DEL_TYPE_ID = 2, 2, 1) = :STORE
        INTO UNITS;
        IF (UNITS IS NULL AND WITH_DELIVERIES_ONLY = 'T') THEN
            CONTINUE;
        UNITS = COALESCE(UNITS, 0);
        PER_MEASURE = MEASURE_ATOMIC_FACTOR * 1E0 / RESERVE_MEASURE_FACTOR;
        ARTICLE_QUANTITY_LEFT = UNITS / PER_MEASURE;
        MIN_RESERVE_ORDER_QUANTITY = (ROUND(QUANTITY_MIN_RESERVE * PER_MEASURE) - UNITS) / PER_MEASURE;
        MAX_RESERVE_ORDER_QUANTITY = MAXVALUE(ROUND(QUANTITY_MAX_RESERVE * PER_MEASURE) - UNITS, 0) / PER_MEASURE;
        IF (MIN_RESERVE_ORDER_QUANTITY > 0) THEN
            SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The customers who came often enough in a period, whose end is left out, with the discount of the highest tier
-- that they reach. Who has brought everything back hasn't come. A tier that asks for 0 is not in use.

SET TERM ^;

CREATE PROCEDURE SP_SPR_PROM_BY_VISITS (
    START_DATE DATE, END_DATE DATE, GOOD_DISCOUNT NUMERIC(18,4), GOOD_VISITS INTEGER, REGULAR_DISCOUNT NUMERIC(18,4),
    REGULAR_VISITS INTEGER, VIP_DISCOUNT NUMERIC(18,4), VIP_VISITS INTEGER)
RETURNS (ID INTEGER, NAME TYPE OF COLUMN CUSTOMER.NAME, VISITS INTEGER, DISCOUNT NUMERIC(18,4))
AS
BEGIN
    FOR SELECT C.ID, C.NAME, S.VISITS
        FROM (SELECT CUSTOMER_ID, COUNT(*) VISITS
              FROM SALE
              WHERE SALE_DATE >= :START_DATE AND SALE_DATE < :END_DATE AND CUSTOMER_ID + 0 > 1
                AND EXISTS (SELECT 1 FROM SALE_ITEM WHERE SALE_ID = SALE.ID)
                AND (NOT EXISTS (SELECT 1 FROM SALE_COR WHERE SALE_ID = SALE.ID)
                     OR EXISTS (SELECT 1
                                FROM SALE_ITEM I
                                WHERE I.SALE_ID = SALE.ID
                                  AND I.GIVEN_QUANTITY > (SELECT COALESCE(-SUM(C.DELTA_QUANTITY), 0)
                                                          FROM SALE_COR_ITEM C
                                                          WHERE C.SALE_ITEM_ID = I.ID)))
              GROUP BY CUSTOMER_ID) S
        JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID
        WHERE S.VISITS >= :GOOD_VISITS
        INTO ID, NAME, VISITS
    DO
    BEGIN
        DISCOUNT = CASE WHEN VIP_VISITS > 0 AND VISITS >= VIP_VISITS THEN VIP_DISCOUNT
                        WHEN REGULAR_VISITS > 0 AND VISITS >= REGULAR_VISITS THEN REGULAR_DISCOUNT
                        ELSE GOOD_DISCOUNT END;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The articles that are linked to a medicine of the drug agency's list.

SET TERM ^;

CREATE PROCEDURE SP_SPR_SESPA_LINKS_INFO (SESPA_PLS_DRUG_ID VARCHAR(20))
RETURNS (ARTICLE_ID INTEGER, NZOK_CODE VARCHAR(10), ARTICLE_CYR_NAME VARCHAR(200), ARTICLE_NAME VARCHAR(200))
AS
BEGIN
    FOR SELECT A.ID, Z.NZOK_CODE, A.CYR_NAME, A.NAME
        FROM SESPA_CODE C
        JOIN ARTICLE A ON A.ID = C.ARTICLE_ID
        LEFT JOIN ARTICLE_NZOK Z ON Z.ID = A.ID
        WHERE C.SESPA_PLS_DRUG_ID = :SESPA_PLS_DRUG_ID
        INTO ARTICLE_ID, NZOK_CODE, ARTICLE_CYR_NAME, ARTICLE_NAME
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- How many medicines of the drug agency's list have an article
-- here: of all (0), of the active (1) or of the others (2).

SET TERM ^;

CREATE PROCEDURE SP_SPR_SESPA_LINKS_STATUS_INFO (ACTIVE_STATUS INTEGER)
RETURNS (LINKED_COUNT INTEGER, NOT_LINKED_COUNT INTEGER)
AS
BEGIN
    SELECT COUNT(IIF(IS_LINKED, 1, NULL)), COUNT(IIF(IS_LINKED, NULL, 1))
    FROM (SELECT EXISTS (SELECT 1 FROM SESPA_CODE WHERE SESPA_PLS_DRUG_ID = P.DRUG_ID) IS_LINKED
          FROM SESPA_PLS P
          WHERE :ACTIVE_STATUS = 0 OR COALESCE(IS_ACTIVE, 'F') = IIF(:ACTIVE_STATUS = 1, 'T', 'F'))
    INTO LINKED_COUNT, NOT_LINKED_COUNT;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The lots that moved in a period, that the drug agency is
-- told of, and whose batch has no number or no expiry date.

SET TERM ^;

CREATE PROCEDURE SP_SPR_SESPA_PARCEL_DATA_CHECK1 (FROM_DATE TIMESTAMP, TO_DATE TIMESTAMP, DEL_TYPE_ID INTEGER, TRADE_OBJECT_TYPE INTEGER)
RETURNS (DELIVERY_ITEM_ID INTEGER, DOCUMENT_NO INTEGER, DEL_TYPE_NAME VARCHAR(100), DEL_DATE TIMESTAMP, INVOICE_NO VARCHAR(50),
         INVOICE_DATE DATE, PARCEL_ID INTEGER, PARCEL_NO VARCHAR(50), EXPIRY_DATE DATE, ARTICLE_ID INTEGER,
         ARTICLE_NAME VARCHAR(200), NZOK_CODE VARCHAR(10))
AS
    DECLARE SINCE TIMESTAMP;
    DECLARE UNTIL TIMESTAMP;
BEGIN
    SINCE = CAST(FROM_DATE AS DATE);
    UNTIL = CAST(TO_DATE AS DATE) + 1;
    FOR SELECT L.ID, L.DOCUMENT_NO, N.NAME, L.DEL_DATE, L.INVOICE_NO, L.INVOICE_DATE, L.PARCEL_ID, COALESCE(L.PARCEL_NO, ''),
               L.EXPIRY_DATE, L.ARTICLE_ID, A.CYR_NAME, Z.NZOK_CODE
        FROM (SELECT DISTINCT LOT_ID
              FROM SESPA_LINE
              WHERE MOVED_AT >= :SINCE AND MOVED_AT < :UNTIL AND IS_OURS = 'T' AND SESPA_TRANSACTION_ID IS NULL
                AND (IS_STORNO = 'F' OR :TRADE_OBJECT_TYPE = 1) AND (:DEL_TYPE_ID = 0 OR DEL_TYPE_ID = :DEL_TYPE_ID)) M
        LEFT JOIN LOT L ON L.ID = M.LOT_ID
        LEFT JOIN N_DELIVERY_TYPE N ON N.ID = L.DEL_TYPE_ID
        LEFT JOIN ARTICLE A ON A.ID = L.ARTICLE_ID
        LEFT JOIN ARTICLE_NZOK Z ON Z.ID = L.ARTICLE_ID
        WHERE COALESCE(L.PARCEL_NO, '') = '' OR L.EXPIRY_DATE IS NULL
        ORDER BY L.DEL_DATE, L.ID
        INTO DELIVERY_ITEM_ID, DOCUMENT_NO, DEL_TYPE_NAME, DEL_DATE, INVOICE_NO, INVOICE_DATE, PARCEL_ID, PARCEL_NO, EXPIRY_DATE,
             ARTICLE_ID, ARTICLE_NAME, NZOK_CODE
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- What the drug agency is told about a period of whole days, a row for each
-- line, with its answer. Without a period: the lines of any date that have to be
-- told again, were refused, or must be settled by the user (SESPA_TRANSACTION).
--
-- Quantities are in the smallest unit, of which ATOMIC_FACTOR make a pack; MOVED and TOLD have the sign of
-- the movement. DEL_TYPE_ID 0 means all stores. TRADE_OBJECT_TYPE is 1 for a wholesaler. Lines with
-- P_TRANSACTION_TYPE 0 aren't sent: they take back a part of their sale.
--
-- DOC_TYPE_INFO_ID: 1 delivery, 2 document with a supplier, 3 other issue document, 4 sale, 5 fund's sale, 6
-- credit note, 0 deleted document.

SET TERM ^;

CREATE PROCEDURE SP_SPR_SESPA_PERIOD_REPORT (FROM_DATE TIMESTAMP, TO_DATE TIMESTAMP, DEL_TYPE_ID INTEGER, TRADE_OBJECT_TYPE INTEGER)
RETURNS (
    LOCAL_TABLE_INDEX INTEGER, LOCAL_DOCUMENT_ITEM_ID INTEGER, TOLD_ID INTEGER, SESPA_TRANSACTION_ID VARCHAR(20),
    STATUS INTEGER, ERROR_STATUS VARCHAR(50), TOLD INTEGER,
    P_REPORT_DATE TIMESTAMP, P_DRUG_CODE VARCHAR(20), P_QUANTITY INTEGER, P_TRANSACTION_TYPE INTEGER,
    P_RECIPIENT_CODE VARCHAR(100), P_AVAILABLE_QTY INTEGER, P_NOTES VARCHAR(200), P_COUNTRY VARCHAR(20),
    P_BATCH_NO VARCHAR(50), P_EXPORT_PLANNED_DATE TIMESTAMP, P_ACTOR_TRN_NO BIGINT, P_POSTCODE VARCHAR(10),
    P_RCPT_POSTCODE VARCHAR(10), ATOMIC_FACTOR INTEGER,
    ARTICLE_ID INTEGER, MOVED INTEGER, SUPPLIER_ID INTEGER, CUSTOMER_ID INTEGER,
    DOC_TYPE_INFO_ID INTEGER, DOC_TYPE_NAME VARCHAR(100), DOC_ID INTEGER)
AS
    DECLARE SINCE TIMESTAMP;
    DECLARE UNTIL TIMESTAMP;
    DECLARE HEADING INTEGER;
    DECLARE COR_TYPE_ID INTEGER;
    DECLARE DOC_TYPE_ID INTEGER;
    DECLARE LOT_ID INTEGER;
    DECLARE LATER BIGINT;
    DECLARE IS_DRUG CHAR(1);
    DECLARE OWN_LICENCE VARCHAR(100);
BEGIN
    SINCE = CAST(FROM_DATE AS DATE);
    UNTIL = CAST(TO_DATE AS DATE) + 1;
    P_POSTCODE = COALESCE((SELECT LEFT(TRIM(SETTING_DATA), 10) FROM SESPA_SETTINGS WHERE SETTING_NAME = 'CompanyPostCode'), '');
    OWN_LICENCE = COALESCE((SELECT LEFT(TRIM(SETTING_DATA), 100) FROM SESPA_SETTINGS WHERE SETTING_NAME = 'CompanyLicenseNumber'), '');

    FOR SELECT L.SOURCE, L.LINE_ID, L.TOLD_ID, L.SESPA_TRANSACTION_ID, L.STATUS, L.ERROR_STATUS, L.TOLD, L.MOVED_AT, L.DRUG_CODE,
               L.ARTICLE_ID, L.QUANTITY, L.HEADING, L.COR_TYPE_ID, L.DOC_ID, L.DOC_TYPE_ID, L.LOT_ID, L.LATER
        FROM (SELECT M.*, SUM(M.QUANTITY) OVER (PARTITION BY M.ARTICLE_ID ORDER BY M.MOVED_AT DESC, M.SOURCE DESC, M.LINE_ID DESC)
                          - M.QUANTITY LATER
              FROM SESPA_LINE M
              WHERE M.MOVED_AT >= :SINCE) L
        WHERE L.MOVED_AT < :UNTIL AND L.IS_OURS = 'T' AND (:DEL_TYPE_ID = 0 OR L.DEL_TYPE_ID = :DEL_TYPE_ID)
        UNION ALL
        SELECT T.LOCAL_TABLE_INDEX, T.LOCAL_DOCUMENT_ITEM_ID, T.ID, T.SESPA_TRANSACTION_ID, T.STATUS, T.ERROR_STATUS, T.QUANTITY, L.MOVED_AT,
               COALESCE(L.DRUG_CODE, (SELECT SESPA_PLS_DRUG_ID FROM SESPA_CODE WHERE ARTICLE_ID = T.ARTICLE_ID)),
               COALESCE(L.ARTICLE_ID, T.ARTICLE_ID), COALESCE(L.QUANTITY, T.QUANTITY), L.HEADING, L.COR_TYPE_ID, L.DOC_ID, L.DOC_TYPE_ID,
               L.LOT_ID,
               COALESCE((SELECT SUM(QUANTITY) FROM STOCK_MOVE WHERE ARTICLE_ID = L.ARTICLE_ID AND MOVED_AT > L.MOVED_AT), 0)
        FROM SESPA_TRANSACTION T
        LEFT JOIN SESPA_LINE L ON L.SOURCE = T.LOCAL_TABLE_INDEX AND L.LINE_ID = T.LOCAL_DOCUMENT_ITEM_ID
        WHERE :SINCE IS NULL AND (T.SESPA_TRANSACTION_ID IS NULL OR T.STATUS IS NOT NULL)
          AND (T.STATUS < 0 OR L.IS_OURS IS DISTINCT FROM 'F')
        INTO LOCAL_TABLE_INDEX, LOCAL_DOCUMENT_ITEM_ID, TOLD_ID, SESPA_TRANSACTION_ID, STATUS, ERROR_STATUS, TOLD,
             P_REPORT_DATE, P_DRUG_CODE, ARTICLE_ID, MOVED, HEADING, COR_TYPE_ID, DOC_ID, DOC_TYPE_ID, LOT_ID, LATER
    DO
    BEGIN
        IF (LOCAL_TABLE_INDEX = 4 AND TRADE_OBJECT_TYPE = 1) THEN
            COR_TYPE_ID = (SELECT FIRST 1 INV_COR_TYPE_ID FROM N_SESPA_TRN_TYPE WHERE DIRECTION = 1 AND INV_COR_TYPE_ID > 0);
        P_TRANSACTION_TYPE = NULL;
        SELECT FIRST 1 CODE FROM N_SESPA_TRN_TYPE
        WHERE DIRECTION = SIGN(:MOVED)
          AND (INV_COR_TYPE_ID = :COR_TYPE_ID OR HEADING = :HEADING OR HEADING = IIF(:MOVED > 0, 4, 5))
        ORDER BY IIF(INV_COR_TYPE_ID = :COR_TYPE_ID, 0, IIF(HEADING = :HEADING, 1, 2))
        INTO P_TRANSACTION_TYPE;

        P_QUANTITY = ABS(MOVED);
        P_ACTOR_TRN_NO = CAST(LOCAL_TABLE_INDEX || '' || LOCAL_DOCUMENT_ITEM_ID AS BIGINT);
        P_AVAILABLE_QTY = COALESCE((SELECT SUM(QUANTITY_LEFT) FROM DELIVERY_ITEM WHERE ARTICLEID = :ARTICLE_ID), 0) - LATER;
        ATOMIC_FACTOR = COALESCE((SELECT FIRST 1 FACTOR FROM MEASURE WHERE ARTICLE_ID = :ARTICLE_ID AND IS_ATOMIC = 'T'), 1);
        IS_DRUG = (SELECT IS_DRUG FROM ARTICLE WHERE ID = :ARTICLE_ID);
        P_NOTES = '';
        P_BATCH_NO = '';
        P_COUNTRY = NULL;
        P_EXPORT_PLANNED_DATE = NULL;
        CUSTOMER_ID = NULL;
        SUPPLIER_ID = NULL;
        SELECT COALESCE(P.PARCEL_NO, ''), D.SUPPLIER_ID
        FROM DELIVERY_ITEM L
        LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
        LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        WHERE L.ID = :LOT_ID
        INTO P_BATCH_NO, SUPPLIER_ID;

        IF (DOC_ID IS NULL) THEN
        BEGIN
            DOC_TYPE_INFO_ID = 0;
            DOC_TYPE_NAME = 'Изтрит документ';
        END
        ELSE IF (LOCAL_TABLE_INDEX = 1) THEN
        BEGIN
            DOC_TYPE_INFO_ID = 1;
            DOC_TYPE_NAME = 'Доставка';
        END
        ELSE IF (LOCAL_TABLE_INDEX = 3) THEN
        BEGIN
            SELECT C.CUSTOMER_ID, N.NAME, S.COUNTRY_CODE
            FROM INV_COR C
            LEFT JOIN N_INV_COR_TYPE N ON N.ID = C.DOCUMENT_TYPE_ID
            LEFT JOIN SESPA_INV_COR S ON S.ID = C.ID
            WHERE C.ID = :DOC_ID
            INTO CUSTOMER_ID, DOC_TYPE_NAME, P_COUNTRY;
            DOC_TYPE_INFO_ID = IIF(HEADING IN (4, 5, 10), 2, 3);
        END
        ELSE
        BEGIN
            SELECT S.CUSTOMER_ID, X.COUNTRY_CODE, X.EXPORT_PLANNED_DATE
            FROM SALE S
            LEFT JOIN SESPA_SALE X ON X.ID = S.ID
            WHERE S.ID = IIF(:LOCAL_TABLE_INDEX = 2, :DOC_ID, (SELECT SALE_ID FROM SALE_COR WHERE ID = :DOC_ID))
            INTO CUSTOMER_ID, P_COUNTRY, P_EXPORT_PLANNED_DATE;
            DOC_TYPE_INFO_ID = IIF(LOCAL_TABLE_INDEX = 4, 6, IIF(DOC_TYPE_ID = 2, 5, 4));
            DOC_TYPE_NAME = TRIM(DECODE(DOC_TYPE_INFO_ID, 4, 'Продажба', 5, 'Продажба НЗОК', 'Кредитно известие'));
        END

        -- The other party: a supplier, a firm, or the pharmacy itself. People aren't named.
        P_RECIPIENT_CODE = '';
        P_RCPT_POSTCODE = '';
        IF (DOC_TYPE_INFO_ID IN (1, 2)) THEN
        BEGIN
            CUSTOMER_ID = NULL;
            SELECT COALESCE(IIF(:IS_DRUG = 'T' AND LICENCE_DRUGS <> '', LICENCE_DRUGS, LICENCE), ''), COALESCE(POST_CODE, '')
            FROM SESPA_SUPPLIER
            WHERE ID = :SUPPLIER_ID
            INTO P_RECIPIENT_CODE, P_RCPT_POSTCODE;
        END
        ELSE
        BEGIN
            SUPPLIER_ID = NULL;
            SELECT COALESCE(I.RECIPIENT_PASSPORT_NO, ''), COALESCE(C.POST_CODE, '')
            FROM INVOICE I
            LEFT JOIN SESPA_CUSTOMER C ON C.ID = I.ID
            WHERE I.ID = :CUSTOMER_ID AND (I.BULSTAT <> '' OR I.VAT_ID <> '')
            INTO P_RECIPIENT_CODE, P_RCPT_POSTCODE;
            IF (HEADING IN (6, 7, 8)) THEN
            BEGIN
                P_RECIPIENT_CODE = OWN_LICENCE;
                P_RCPT_POSTCODE = P_POSTCODE;
            END
        END
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The drug agency's list of medicines, each with the number of articles that are linked to it.

SET TERM ^;

CREATE PROCEDURE SP_SPR_SESPA_PLS
RETURNS (ID INTEGER, DRUG_ID VARCHAR(20), NHIF_CODE VARCHAR(10), DRUG_TRADE_NAME VARCHAR(200), BG_DRUG_TRADE_NAME VARCHAR(200),
         INN VARCHAR(200), FORMA VARCHAR(100), ACTIVE_SUBSTANCE_SIGNATURE VARCHAR(201), NUMBER_IN_PACKAGE VARCHAR(100),
         NSCRLP_CODE VARCHAR(20), NSCRLP_DRUG_ID VARCHAR(20), IS_ACTIVE CHAR(1), LINKS_COUNT INTEGER)
AS
BEGIN
    FOR SELECT ID, DRUG_ID, NHIF_CODE, DRUG_TRADE_NAME, BG_DRUG_TRADE_NAME, INN, FORMA,
               TRIM(COALESCE(ACTIVE_SUBSTANCE, '') || ' ' || COALESCE(ACTIVE_SUBSTANCE_MEASUREMENT, '')), NUMBER_IN_PACKAGE,
               NSCRLP_CODE, NSCRLP_DRUG_ID, COALESCE(IS_ACTIVE, 'F'),
               (SELECT COUNT(*) FROM SESPA_CODE WHERE SESPA_PLS_DRUG_ID = P.DRUG_ID)
        FROM SESPA_PLS P
        INTO ID, DRUG_ID, NHIF_CODE, DRUG_TRADE_NAME, BG_DRUG_TRADE_NAME, INN, FORMA, ACTIVE_SUBSTANCE_SIGNATURE,
             NUMBER_IN_PACKAGE, NSCRLP_CODE, NSCRLP_DRUG_ID, IS_ACTIVE, LINKS_COUNT
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Says which medicine of the drug agency's list an article is; an earlier link is replaced.

SET TERM ^;

CREATE PROCEDURE SP_SPR_SESPA_REG_LINK (ARTICLE_ID INTEGER, SESPA_PLS_DRUG_ID VARCHAR(20))
AS
BEGIN
    UPDATE OR INSERT INTO SESPA_CODE (ARTICLE_ID, SESPA_PLS_DRUG_ID) VALUES (:ARTICLE_ID, :SESPA_PLS_DRUG_ID);
END^

SET TERM ;^
COMMIT;
-- The days of a period for which the drug agency has no movement, neither to be told now nor told before a
-- document got another date. Only days that are over count, since a day can't be changed once it was
-- registered as empty.

SET TERM ^;

CREATE PROCEDURE SP_SPR_SESPA_ZERO_DATE (FROM_DATE TIMESTAMP, TO_DATE TIMESTAMP, DEL_TYPE_ID INTEGER, TRADE_OBJECT_TYPE INTEGER)
RETURNS (REPORT_DATE DATE, DAY_OF_WEEK VARCHAR(20), ZERO_DATE_ID INTEGER, ZERO_REPORT_NO VARCHAR(20))
AS
    DECLARE MIDNIGHT TIMESTAMP;
    DECLARE NEXT_MIDNIGHT TIMESTAMP;
BEGIN
    REPORT_DATE = CAST(FROM_DATE AS DATE);
    WHILE (REPORT_DATE <= CAST(TO_DATE AS DATE) AND REPORT_DATE < CURRENT_DATE) DO
    BEGIN
        MIDNIGHT = REPORT_DATE;
        NEXT_MIDNIGHT = REPORT_DATE + 1;
        IF (NOT EXISTS (SELECT 1 FROM SESPA_LINE
                        WHERE MOVED_AT >= :MIDNIGHT AND MOVED_AT < :NEXT_MIDNIGHT AND IS_OURS = 'T'
                          AND (IS_STORNO = 'F' OR :TRADE_OBJECT_TYPE = 1)
                          AND (:DEL_TYPE_ID = 0 OR DEL_TYPE_ID = :DEL_TYPE_ID))
            AND NOT EXISTS (SELECT 1 FROM SESPA_TRANSACTION
                            WHERE REPORT_DATE >= :MIDNIGHT AND REPORT_DATE < :NEXT_MIDNIGHT AND QUANTITY <> 0
                              AND SESPA_TRANSACTION_ID IS NOT NULL)) THEN
        BEGIN
            DAY_OF_WEEK = TRIM(DECODE(EXTRACT(WEEKDAY FROM REPORT_DATE), 0, 'Неделя', 1, 'Понеделник', 2, 'Вторник',
                                      3, 'Сряда', 4, 'Четвъртък', 5, 'Петък', 'Събота'));
            ZERO_DATE_ID = NULL;
            ZERO_REPORT_NO = NULL;
            SELECT ID, ZERO_REPORT_NO FROM SESPA_ZERO_DATE WHERE REPORT_DATE = :REPORT_DATE INTO ZERO_DATE_ID, ZERO_REPORT_NO;
            SUSPEND;
        END
        REPORT_DATE = REPORT_DATE + 1;
    END
END^

SET TERM ;^
COMMIT;
-- The lines of a goods receipt as they are printed. FACTOR atomic units make a pack.

SET TERM ^;

CREATE PROCEDURE SP_SPR_SKLADOVA_RAZPISKA (DELIVERY_ID INTEGER)
RETURNS (
    DELIVERY_ITEM_ID INTEGER, ARTICLE_ID INTEGER, ARTICLE_CYR_NAME TYPE OF COLUMN ARTICLE.CYR_NAME, NZOK_CODE VARCHAR(10), PARCEL_NO VARCHAR(50),
    EXPIRY_DATE DATE, SHELF_NAME VARCHAR(100), FACTOR INTEGER, PACKS DOUBLE PRECISION, SUPPLIER_UNIT_PRICE NUMERIC(18,4),
    SUPPLIER_DISCOUNT DOUBLE PRECISION, BUY_PRICE NUMERIC(18,4), SALE_PRICE NUMERIC(18,4))
AS
BEGIN
    FOR SELECT DI.ID, A.ID, A.CYR_NAME, AN.NZOK_CODE, P.PARCEL_NO, P.EXPIRY_DATE, S.NAME, M.FACTOR,
               DI.QUANTITY * 1E0 / M.FACTOR, DI.SUPPLIER_UNIT_PRICE, DI.SUPPLIER_DISCOUNT, DI.BUY_PRICE, DI.SALE_PRICE
        FROM DELIVERY_ITEM DI
        LEFT JOIN PARCEL P ON P.ID = DI.PARCEL_ID
        LEFT JOIN ARTICLE A ON A.ID = DI.ARTICLEID
        LEFT JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        LEFT JOIN SHELF S ON S.ID = DI.SHELF_ID
        WHERE DI.DELIVERY_ID = :DELIVERY_ID
        ORDER BY DI.ID
        INTO DELIVERY_ITEM_ID, ARTICLE_ID, ARTICLE_CYR_NAME, NZOK_CODE, PARCEL_NO, EXPIRY_DATE, SHELF_NAME, FACTOR, PACKS,
             SUPPLIER_UNIT_PRICE, SUPPLIER_DISCOUNT, BUY_PRICE, SALE_PRICE DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- All that the pharmacy has of each article of a delivery, in atomic units.

SET TERM ^;

CREATE PROCEDURE SP_SPR_SKL_RAZ_QNTS (DELIVERY_ID INTEGER)
RETURNS (ARTICLE_ID INTEGER, TOTAL_QUANTITY_LEFT INTEGER)
AS
BEGIN
    FOR SELECT DISTINCT ARTICLEID FROM DELIVERY_ITEM WHERE DELIVERY_ID = :DELIVERY_ID INTO ARTICLE_ID DO
    BEGIN
        SELECT COALESCE(SUM(QUANTITY_LEFT), 0) FROM DELIVERY_ITEM
        WHERE ARTICLEID = :ARTICLE_ID AND QUANTITY_LEFT > 0
        INTO TOTAL_QUANTITY_LEFT;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The lots in which the goods of a lot are now: the lot itself, and all that transfers to other stores and
-- articles have made of it.

SET TERM ^;

CREATE PROCEDURE SP_TRANSFERRED_LOTS (LOT_ID INTEGER)
RETURNS (PRESENT_LOT_ID INTEGER)
AS
BEGIN
    FOR WITH RECURSIVE PRESENT AS (
            SELECT ID FROM DELIVERY_ITEM WHERE ID = :LOT_ID
            UNION ALL
            SELECT T.DEST_DEL_ITEM_ID
            FROM PRESENT P
            JOIN STORE_TRANSFER_ITEM T ON T.SRC_DEL_ITEM_ID = P.ID)
        SELECT ID FROM PRESENT
        INTO PRESENT_LOT_ID
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Releases an application lock if this connection holds it.

SET TERM ^;

CREATE PROCEDURE SP_UNLOCK_RESOURCE (ARESOURCE_ID INTEGER)
AS
BEGIN
    UPDATE LOCKS
    SET IS_LOCKED = 'F', CONNECTION_ID = NULL, WORKSTATION = NULL, USER_ID = NULL, LOCK_TIME = NULL
    WHERE ID = :ARESOURCE_ID AND IS_LOCKED = 'T' AND CONNECTION_ID = CURRENT_CONNECTION;
END^

SET TERM ;^
COMMIT;
-- Stores the newest price in free sale, after a lot has come or changed. The totals are counted by triggers.
-- The quantities that callers pass aren't used.

SET TERM ^;

CREATE PROCEDURE SP_UPDATE_ARTICLE_DENORM_VALUES (AARTICLE_ID INTEGER, AQUANTITY_DELTA INTEGER, ALAST_PRICE NUMERIC(18,4))
AS
    DECLARE PRICE NUMERIC(18,4);
    DECLARE HELD INTEGER;
BEGIN
    SELECT FIRST 1 L.SALE_PRICE
    FROM DELIVERY_ITEM L
    LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
    WHERE L.ARTICLEID = :AARTICLE_ID AND D.DEL_TYPE_ID + 0 IN (1, 3)
    ORDER BY L.ID + 0 DESC
    INTO PRICE;

    FOR SELECT ID FROM ARTICLE
        WHERE ID = :AARTICLE_ID AND :PRICE IS NOT NULL AND LAST_DELIVERY_ITEM_SALE_PRICE IS DISTINCT FROM :PRICE
        WITH LOCK INTO HELD
    DO
        UPDATE ARTICLE SET LAST_DELIVERY_ITEM_SALE_PRICE = :PRICE WHERE ID = :HELD;
END^

SET TERM ;^
COMMIT;
-- Notes in MODIFIED_DATE that a stored sale has just got its invoice.

SET TERM ^;

CREATE PROCEDURE SP_UPDATE_INVOICE_STATUS (ASALE_ID INTEGER)
AS
BEGIN
    UPDATE SALE SET MODIFIED_DATE = CURRENT_TIMESTAMP WHERE ID = :ASALE_ID AND INVOICE_NO IS NOT NULL;
END^

SET TERM ;^
COMMIT;
-- Stores the suppliers' codes of articles that are linked to the shared product list. Codes and articles that
-- have a link with the supplier already keep it.

SET TERM ^;

CREATE PROCEDURE SP_UPL_INSERT_SUPPLIER_CODES
RETURNS (ACOUNT INTEGER)
AS
    DECLARE ARTICLE_ID INTEGER;
    DECLARE SUPPLIER_ID INTEGER;
    DECLARE CODE VARCHAR(50);
BEGIN
    ACOUNT = 0;
    FOR SELECT I.ID, S.ID, M.UPL_SUPPLIER_CODE
        FROM UPL_MAPPING M
        JOIN ARTICLE_INFO I ON I.UPC = M.UPC
        JOIN UPL_SUPPLIER U ON U.ID = M.UPL_SUPPLIER_ID AND U.EIK <> ''
        JOIN SUPPLIER S ON S.BULSTAT = U.EIK
        WHERE M.UPL_SUPPLIER_CODE <> ''
        ORDER BY I.ID, S.ID
        INTO ARTICLE_ID, SUPPLIER_ID, CODE
    DO
        IF (NOT EXISTS (SELECT 1 FROM SUPPLIER_CODE
                        WHERE SUPPLIER_ID = :SUPPLIER_ID AND (SUPPLIER_CODE = :CODE OR ARTICLE_ID = :ARTICLE_ID))) THEN
        BEGIN
            INSERT INTO SUPPLIER_CODE (ID, ARTICLE_ID, SUPPLIER_ID, SUPPLIER_CODE)
            VALUES (NEXT VALUE FOR SUPPLIER_CODE_ID, :ARTICLE_ID, :SUPPLIER_ID, :CODE);
            ACOUNT = ACOUNT + 1;
        END
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Links an article with its product in the shared list; null ends the link.

SET TERM ^;

CREATE PROCEDURE SP_UPL_REG_UPC (ARTICLE_ID INTEGER, UPC VARCHAR(50))
AS
BEGIN
    UPDATE OR INSERT INTO ARTICLE_INFO (ID, UPC) VALUES (:ARTICLE_ID, :UPC) MATCHING (ID);
END^

SET TERM ;^
COMMIT;
-- The products of Pfizer's older card programme, each with the first of our articles that has the product's
-- code as a barcode.

SET TERM ^;

CREATE PROCEDURE SP_VIEW_PFIZER_NOM
RETURNS (PRODUCT_CODE VARCHAR(20), PRODUCT_DESCRIPTION VARCHAR(200), AARTICLE_ID INTEGER, AARTICLE_CYR_NAME VARCHAR(200),
         AARTICLE_NZOK_CODE VARCHAR(10))
AS
BEGIN
    FOR SELECT P.PRODUCT_CODE, P.PRODUCT_DESCRIPTION, A.ID, A.CYR_NAME, N.NZOK_CODE
        FROM PFIZER_NOM P
        LEFT JOIN ARTICLE A ON A.ID = (SELECT MIN(B.ID) FROM ARTICLE B
                                       WHERE P.PRODUCT_CODE <> '' AND (B.BARCODE1 = P.PRODUCT_CODE OR B.BARCODE2 = P.PRODUCT_CODE))
        LEFT JOIN ARTICLE_NZOK N ON N.ID = A.ID
        INTO PRODUCT_CODE, PRODUCT_DESCRIPTION, AARTICLE_ID, AARTICLE_CYR_NAME, AARTICLE_NZOK_CODE
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The same as FN_BATCH for numbers that tell a batch from others. Null for a single sign or dashes, which
-- suppliers write when they have no number.

SET TERM ^;

CREATE FUNCTION FN_NAMED_BATCH (PARCEL_NO VARCHAR(50))
RETURNS VARCHAR(50) DETERMINISTIC
AS
    DECLARE BATCH VARCHAR(50);
BEGIN
    BATCH = FN_BATCH(PARCEL_NO);
    RETURN IIF(CHAR_LENGTH(BATCH) = 1 OR TRIM(BOTH '-' FROM BATCH) = '', NULL, BATCH);
END^

SET TERM ;^
COMMIT;
-- The types of expenses below TYPE_ID, or all for null, with what was spent from one day to another. Each
-- stands before its subtypes, and its sums include theirs. TYPE_ID itself is listed, too, if it has expenses
-- of its own or no subtypes. EXPENSE_COST is without VAT only where the pharmacy deducts it.

SET TERM ^;

CREATE PROCEDURE SP_SPR_EXPENSE_TREE (START_DATE DATE, END_DATE DATE, TYPE_ID INTEGER, IS_BELOW BOOLEAN = FALSE)
RETURNS (DEPTH INTEGER, EXPENSE_TYPE_NAME VARCHAR(200), EXPENSE_AMOUNT NUMERIC(18,4), EXPENSE_AMOUNT_NO_VAT NUMERIC(18,4),
         EXPENSE_COST NUMERIC(18,4))
AS
    DECLARE ID INTEGER;
    DECLARE IS_LISTED BOOLEAN;
BEGIN
    IS_LISTED = NOT IS_BELOW AND TYPE_ID IS NOT NULL
        AND (NOT EXISTS (SELECT 1 FROM EXPENSE_TYPE WHERE PARENT_ID = :TYPE_ID)
             OR EXISTS (SELECT 1 FROM EXPENSE WHERE EXPENSE_TYPE_ID = :TYPE_ID AND EXPENSE_DATE BETWEEN :START_DATE AND :END_DATE));
    FOR SELECT 0, ID, NAME
        FROM EXPENSE_TYPE
        WHERE IIF(:IS_LISTED, ID, PARENT_ID) IS NOT DISTINCT FROM :TYPE_ID
        ORDER BY NAME
        INTO DEPTH, ID, EXPENSE_TYPE_NAME
    DO
    BEGIN
        WITH RECURSIVE KINDS AS (SELECT ID FROM EXPENSE_TYPE WHERE ID = :ID
                                 UNION ALL
                                 SELECT T.ID FROM KINDS K JOIN EXPENSE_TYPE T ON T.PARENT_ID = K.ID)
        SELECT COALESCE(SUM(CAST(E.AMOUNT * (1 + COALESCE(E.VAT, 0) / 100) AS NUMERIC(18,2))), 0), COALESCE(SUM(E.AMOUNT), 0),
               COALESCE(SUM(E.AMOUNT * (1 + IIF(FN_CHARGES_VAT(E.EXPENSE_DATE), 0, COALESCE(E.VAT, 0)) / 100)), 0)
        FROM KINDS K
        LEFT JOIN EXPENSE E ON E.EXPENSE_TYPE_ID = K.ID AND E.EXPENSE_DATE BETWEEN :START_DATE AND :END_DATE
        INTO EXPENSE_AMOUNT, EXPENSE_AMOUNT_NO_VAT, EXPENSE_COST;
        SUSPEND;

        FOR SELECT DEPTH + 1, EXPENSE_TYPE_NAME, EXPENSE_AMOUNT, EXPENSE_AMOUNT_NO_VAT, EXPENSE_COST
            FROM SP_SPR_EXPENSE_TREE(:START_DATE, :END_DATE, :ID, TRUE)
            INTO DEPTH, EXPENSE_TYPE_NAME, EXPENSE_AMOUNT, EXPENSE_AMOUNT_NO_VAT, EXPENSE_COST
        DO
            SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The newest lots of an article in one stock, the fund's or that for free sale with consignment, but for those of
-- one delivery. Quantities are in the measure in which a lot was entered.

SET TERM ^;

CREATE PROCEDURE SP_SPR_GET_ART_DELS_INFO (HOW_MANY INTEGER, DEL_TYPE_ID INTEGER, EXCEPT_DELIVERY_ID INTEGER, ARTICLE_ID INTEGER)
RETURNS (
    ADELIVERY_ITEM_ID INTEGER, ADOCUMENT_NO INTEGER, ADEL_DATE TIMESTAMP, APARCEL_NO VARCHAR(50), APARCEL_EXPIRY_DATE DATE,
    ADEL_ITEM_M_QNT DOUBLE PRECISION, ADEL_ITEM_M_QNT_LEFT DOUBLE PRECISION, AMEASURE_NAME VARCHAR(100),
    ASUPPLIER_UNIT_PRICE NUMERIC(18,4), ABUY_PRICE NUMERIC(18,4), ASALE_PRICE NUMERIC(18,4), ASUPPLIER_NAME VARCHAR(200))
AS
BEGIN
    FOR SELECT FIRST (:HOW_MANY) DI.ID, D.DOCUMENT_NO, D.DEL_DATE, P.PARCEL_NO, P.EXPIRY_DATE,
               DI.QUANTITY * 1E0 * COALESCE(M.FACTOR, 1) / MA.FACTOR, DI.QUANTITY_LEFT * 1E0 * COALESCE(M.FACTOR, 1) / MA.FACTOR,
               MN.NAME, DI.SUPPLIER_UNIT_PRICE, DI.BUY_PRICE, DI.SALE_PRICE,
               (SELECT SUPPLIER_NAME FROM LOT WHERE ID = FN_FIRST_LOT(DI.ID))
        FROM DELIVERY_ITEM DI
        LEFT JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
        LEFT JOIN PARCEL P ON P.ID = DI.PARCEL_ID
        LEFT JOIN MEASURE MA ON MA.ARTICLE_ID = DI.ARTICLEID AND MA.IS_ATOMIC = 'T'
        LEFT JOIN MEASURE M ON M.ID = DI.MEASURE_ID
        LEFT JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID
        WHERE DI.ARTICLEID = :ARTICLE_ID AND D.ID <> :EXCEPT_DELIVERY_ID AND (D.DEL_TYPE_ID = 2) = (:DEL_TYPE_ID = 2)
        ORDER BY D.DEL_DATE DESC, DI.ID DESC
        INTO ADELIVERY_ITEM_ID, ADOCUMENT_NO, ADEL_DATE, APARCEL_NO, APARCEL_EXPIRY_DATE, ADEL_ITEM_M_QNT,
             ADEL_ITEM_M_QNT_LEFT, AMEASURE_NAME, ASUPPLIER_UNIT_PRICE, ABUY_PRICE, ASALE_PRICE, ASUPPLIER_NAME DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The articles that came for the first time on a day or later, to any store (0), for free sale (1) or for the
-- fund (2), with that first delivery and the packs that are left there now.

SET TERM ^;

CREATE PROCEDURE SP_SPR_FIRST_ARTICLE_DELIVERY (AFTER_DATE DATE, STORE INTEGER, IS_SECOND_PASS_LOGIN CHAR(1))
RETURNS (
    ARTICLE_ID INTEGER, ARTICLE_CYR_NAME VARCHAR(200), ARTICLE_NZOK_CODE VARCHAR(10), ARTICLE_IS_SALABLE CHAR(1),
    QUANTITY_LEFT DOUBLE PRECISION, DELIVERY_DATE TIMESTAMP, DELIVERY_TYPE_ID INTEGER, DELIVERY_DOCUMENT_NO INTEGER,
    SUPPLIER_NAME VARCHAR(200))
AS
BEGIN
    FOR SELECT A.ID, A.CYR_NAME, Z.NZOK_CODE, COALESCE(A.IS_SALABLE, 'F'), T.UNITS * 1E0 / COALESCE(M.FACTOR, 1), T.DEL_DATE,
               T.DEL_TYPE_ID, T.DOCUMENT_NO,
               (SELECT SUPPLIER_NAME FROM LOT WHERE ID = FN_FIRST_LOT(T.ID))
        FROM (SELECT L.ID, L.ARTICLEID, D.DEL_DATE, D.DEL_TYPE_ID, D.DOCUMENT_NO,
                     SUM(L.QUANTITY_LEFT) OVER (PARTITION BY L.ARTICLEID) UNITS,
                     ROW_NUMBER() OVER (PARTITION BY L.ARTICLEID ORDER BY D.DEL_DATE, L.ID) PLACE
              FROM DELIVERY_ITEM L
              LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
              WHERE :STORE IN (0, IIF(D.DEL_TYPE_ID = 2, 2, 1)) AND (:IS_SECOND_PASS_LOGIN = 'F' OR D.INVOICE_NO IS NOT NULL)) T
        LEFT JOIN ARTICLE A ON A.ID = T.ARTICLEID
        LEFT JOIN ARTICLE_NZOK Z ON Z.ID = A.ID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        WHERE T.PLACE = 1 AND T.DEL_DATE >= :AFTER_DATE
        INTO ARTICLE_ID, ARTICLE_CYR_NAME, ARTICLE_NZOK_CODE, ARTICLE_IS_SALABLE, QUANTITY_LEFT, DELIVERY_DATE, DELIVERY_TYPE_ID,
             DELIVERY_DOCUMENT_NO, SUPPLIER_NAME
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- By how much the supplier has corrected the buy price of a lot, up to and including a day. It holds for all
-- lots that transfers have made of it. Always one row. A document is priced by its own day, the present stock
-- by CURRENT_DATE; null is refused.

SET TERM ^;

CREATE PROCEDURE SP_SPR_ARTICLE_PRICE_COR (TO_DATE DATE NOT NULL, DELIVERY_ITEM_ID INTEGER)
RETURNS (DELTA_PRICE NUMERIC(18,4))
AS
BEGIN
    IF (EXISTS (SELECT 1 FROM STORE_TRANSFER_ITEM WHERE DEST_DEL_ITEM_ID = :DELIVERY_ITEM_ID)) THEN  -- as few lots do
        DELIVERY_ITEM_ID = FN_FIRST_LOT(DELIVERY_ITEM_ID);
    SELECT COALESCE(SUM(I.DELTA_PRICE), 0)
    FROM INV_COR_ITEM I
    WHERE I.DELIVERY_ITEM_ID = :DELIVERY_ITEM_ID
      AND I.DELTA_PRICE <> 0 AND (SELECT DOCUMENT_DATE FROM INV_COR WHERE ID = I.INV_COR_ID) < :TO_DATE + 1
    INTO DELTA_PRICE;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The rows of SESPA_TRANSACTION whose line has changed since the drug agency was told of it: its article,
-- quantity, day, batch or supplier. Lines of all times count, except those that the user has still to settle.
-- Credit notes that the agency was told of as a smaller sale are taken off that sale. An article that is
-- linked to another medicine now counts as changed, but not when the agency has given up the old one: then
-- the medicine only has a new code.
-- This reads the tables themselves, since the ledger's
-- view would take three times as long for a million lines.

SET TERM ^;

CREATE PROCEDURE SP_SESPA_CHANGED_LINES
RETURNS (TOLD_ID INTEGER)
AS
    DECLARE AGENCYS_ID VARCHAR(20);
BEGIN
    FOR WITH
        TOLD AS (
            SELECT * FROM SESPA_TRANSACTION
            WHERE (QUANTITY <> 0 OR QUANTITY = 0 AND SESPA_TRANSACTION_ID IS NOT NULL) AND STATUS IS DISTINCT FROM -1),
        LINE AS (
            SELECT T.*, L.ID NOW_LOT, L.PARCEL_ID NOW_PARCEL, L.DELIVERY_ID NOW_DELIVERY, L.ARTICLEID NOW_ARTICLE,
                   L.QUANTITY NOW_QUANTITY, D.DEL_DATE NOW_DATE
            FROM TOLD T
            LEFT JOIN DELIVERY_ITEM L ON L.ID = T.LOCAL_DOCUMENT_ITEM_ID
            LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
            WHERE T.LOCAL_TABLE_INDEX = 1
            UNION ALL
            SELECT T.*, L.ID, L.PARCEL_ID, L.DELIVERY_ID, L.ARTICLEID,
                   -I.GIVEN_QUANTITY + COALESCE((SELECT SUM(-C.DELTA_QUANTITY)
                                                 FROM SALE_COR_ITEM C
                                                 JOIN SESPA_TRANSACTION N ON N.LOCAL_TABLE_INDEX = 4 AND N.LOCAL_DOCUMENT_ITEM_ID = C.ID
                                                 WHERE C.SALE_ITEM_ID = I.ID AND N.SESPA_TRANSACTION_ID = '0'), 0),
                   COALESCE(I.SOLD_AT, S.SALE_DATE)
            FROM TOLD T
            LEFT JOIN SALE_ITEM I ON I.ID = T.LOCAL_DOCUMENT_ITEM_ID
            LEFT JOIN SALE S ON S.ID = I.SALE_ID
            LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
            WHERE T.LOCAL_TABLE_INDEX = 2
            UNION ALL
            SELECT T.*, L.ID, L.PARCEL_ID, L.DELIVERY_ID, L.ARTICLEID, I.QUANTITY, COALESCE(I.COUNTED_AT, H.DOCUMENT_DATE)
            FROM TOLD T
            LEFT JOIN INV_COR_ITEM I ON I.ID = T.LOCAL_DOCUMENT_ITEM_ID
            LEFT JOIN INV_COR H ON H.ID = I.INV_COR_ID
            LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
            WHERE T.LOCAL_TABLE_INDEX = 3
            UNION ALL
            SELECT T.*, L.ID, L.PARCEL_ID, L.DELIVERY_ID, L.ARTICLEID, -C.DELTA_QUANTITY, N.DOCUMENT_DATE
            FROM TOLD T
            LEFT JOIN SALE_COR_ITEM C ON C.ID = T.LOCAL_DOCUMENT_ITEM_ID
            LEFT JOIN SALE_COR N ON N.ID = C.SALE_COR_ID
            LEFT JOIN SALE_ITEM I ON I.ID = C.SALE_ITEM_ID
            LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
            WHERE T.LOCAL_TABLE_INDEX = 4 AND T.QUANTITY > 0)
        SELECT ID, SESPA_TRANSACTION_ID
        FROM LINE T
        WHERE NOW_ARTICLE IS NULL OR NOW_ARTICLE <> ARTICLE_ID OR NOW_QUANTITY <> QUANTITY
           OR CAST(NOW_DATE AS DATE) <> CAST(REPORT_DATE AS DATE)
           OR BATCH_NO <> (SELECT COALESCE(TRIM(PARCEL_NO), '') FROM PARCEL WHERE ID = T.NOW_PARCEL)
           OR SUPPLIER_ID IS NOT NULL AND SUPPLIER_ID <> (SELECT SUPPLIER_ID FROM DELIVERY WHERE ID = T.NOW_DELIVERY)
           OR DRUG_CODE IS NOT NULL
              AND DRUG_CODE IS DISTINCT FROM (SELECT SESPA_PLS_DRUG_ID FROM SESPA_CODE WHERE ARTICLE_ID = T.NOW_ARTICLE)
              AND DRUG_CODE IS DISTINCT FROM (SELECT C.SESPA_PLS_DRUG_ID
                                              FROM DELIVERY_ITEM F
                                              LEFT JOIN SESPA_CODE C ON C.ARTICLE_ID = F.ARTICLEID
                                              WHERE F.ID = FN_FIRST_LOT(T.NOW_LOT))
              AND NOT EXISTS (SELECT 1 FROM SESPA_PLS WHERE DRUG_ID = T.DRUG_CODE AND IS_ACTIVE = 'F')
        INTO TOLD_ID, AGENCYS_ID
    DO
        IF (NOT EXISTS (SELECT 1 FROM SESPA_TRANSACTION WHERE STATUS = -1 AND SESPA_TRANSACTION_ID = :AGENCYS_ID)) THEN
            SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The period whose list of this kind (see FN_HAS_FUND_LIST) held on a day: the newest one that had begun by then.
-- Null means the present list. That holds after the last period which has a list, until a list for a later
-- period is taken over.

SET TERM ^;

CREATE PROCEDURE SP_GET_NHIF_LIST (KIND VARCHAR(9), DOC_DATE DATE)
RETURNS (PERIOD_ID INTEGER)
AS
    DECLARE END_DATE DATE;
BEGIN
    SELECT FIRST 1 ID, END_DATE
    FROM NHIF_PERIOD
    WHERE START_DATE <= :DOC_DATE AND FN_HAS_FUND_LIST(:KIND, ID)
    ORDER BY START_DATE DESC
    INTO PERIOD_ID, END_DATE;
    IF (END_DATE < DOC_DATE
        AND NOT EXISTS (SELECT 1 FROM NHIF_PERIOD WHERE START_DATE > :DOC_DATE AND FN_HAS_FUND_LIST(:KIND, ID))) THEN
        PERIOD_ID = NULL;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The price list: articles in stock for free sale (AKIND 1) or for the fund
-- (2), of one group or of all. A label asks for one article only. The price
-- is that of the dearest lot that is left, since the counter takes no more.
-- With promotions there is also the price that the counter makes of them (the lowest price less the highest
-- discount), and the time in which all of them hold.

SET TERM ^;

CREATE PROCEDURE SP_SPR_CENORAZPIS_WITH_PROMO (
    AKIND INTEGER, AGROUP_ID INTEGER, AMOMENT TIMESTAMP, ONLY_ARTICLE_ID INTEGER DEFAULT NULL)
RETURNS (
    AARTICLE_ID INTEGER, ARTICLE_CYR_NAME VARCHAR(200), SALE_PRICE NUMERIC(18,4), SALE_PRICE_PROMO NUMERIC(18,4),
    PROMO_START_DATE TIMESTAMP, PROMO_END_DATE TIMESTAMP)
AS
    DECLARE PROMO_PRICE NUMERIC(18,4);
    DECLARE DISCOUNT DOUBLE PRECISION;
    DECLARE METHOD INTEGER;
BEGIN
    METHOD = (SELECT FIRST 1 SALE_DISCOUNT_METHOD FROM COMPANY_DATA);
    FOR SELECT A.ID, A.CYR_NAME, LOTS.SALE_PRICE
        FROM (SELECT L.ARTICLEID, MAX(L.SALE_PRICE) SALE_PRICE
              FROM DELIVERY_ITEM L INNER JOIN DELIVERY D ON D.ID = L.DELIVERY_ID INNER JOIN PARCEL P ON P.ID = L.PARCEL_ID
              WHERE L.QUANTITY_LEFT > 0 AND COALESCE(L.IS_NOT_FOR_SALE, 'F') = 'F' AND P.IS_BLOCKED = 'F'
                AND IIF(D.DEL_TYPE_ID = 2, 2, 1) = :AKIND
                AND L.ARTICLEID BETWEEN COALESCE(:ONLY_ARTICLE_ID, 0) AND COALESCE(:ONLY_ARTICLE_ID, 2147483647)
              GROUP BY L.ARTICLEID) LOTS
        INNER JOIN ARTICLE A ON A.ID = LOTS.ARTICLEID
        WHERE :AGROUP_ID IS NULL OR A.GROUP_ID = :AGROUP_ID
        ORDER BY A.CYR_NAME
        INTO AARTICLE_ID, ARTICLE_CYR_NAME, SALE_PRICE
    DO
    BEGIN
        SELECT MIN(NULLIF(PROMOTION_SALE_PRICE, 0)), MAX(DISCOUNT_PERCENT), MAX(START_DATE), MIN(END_DATE)
        FROM ARTICLE_PROMOTIONS
        WHERE ARTICLE_ID = :AARTICLE_ID AND START_DATE <= :AMOMENT
          AND COALESCE(IIF(CAST(END_DATE AS TIME) = TIME '0:00', DATEADD(86399999 MILLISECOND TO END_DATE), END_DATE), :AMOMENT)
              >= :AMOMENT  -- an end without a time means the end of that day
        INTO PROMO_PRICE, DISCOUNT, PROMO_START_DATE, PROMO_END_DATE;
        PROMO_PRICE = MINVALUE(COALESCE(PROMO_PRICE, SALE_PRICE), SALE_PRICE);
        SALE_PRICE_PROMO = IIF(METHOD = 1,
                               PROMO_PRICE - CAST(CAST(PROMO_PRICE * COALESCE(DISCOUNT, 0) / 100 AS NUMERIC(18,4)) AS NUMERIC(18,2)),
                               CAST(FN_LESS_DISCOUNT(PROMO_PRICE, DISCOUNT, METHOD) + 1e-9 AS NUMERIC(18,2)));
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- A sum of lines after the discount of their whole sale, rounded as the counter does it for this kind of
-- sale. It holds for what a customer pays and for what he gets back.

SET TERM ^;

CREATE FUNCTION FN_DISCOUNTED_TOTAL (SALE_ID INTEGER, AMOUNT NUMERIC(18,2))
RETURNS NUMERIC(18,2)
AS
    DECLARE SALE_TYPE_ID INTEGER;
    DECLARE DISCOUNT DOUBLE PRECISION;
    DECLARE METHOD INTEGER;
    DECLARE RATE NUMERIC(9,4);  -- decimal, since the fund's arithmetic is exact
    DECLARE EXACT DOUBLE PRECISION;
BEGIN
    SELECT SALE_TYPE_ID, DISCOUNT, DISCOUNT_METHOD FROM SALE WHERE ID = :SALE_ID INTO SALE_TYPE_ID, DISCOUNT, METHOD;
    IF (COALESCE(DISCOUNT, 0) = 0) THEN
        RETURN AMOUNT;

    IF (SALE_TYPE_ID = 2) THEN
    BEGIN
        RATE = DISCOUNT;
        RETURN IIF(METHOD = 1, ROUND(AMOUNT * (100 - RATE) * 0.01, 2), ROUND(ROUND(AMOUNT * 100 / (100 + RATE), 3), 2));
    END

    EXACT = FN_LESS_DISCOUNT(AMOUNT, DISCOUNT, METHOD);
    IF (EXISTS (SELECT 1 FROM VETERAN_SALE WHERE ID = :SALE_ID AND IS_VETERAN_SALE = 'T')) THEN
        RETURN TRUNC(EXACT * 100 + 1e-6) / 100;
    RETURN CAST(EXACT AS NUMERIC(18,4));
END^

SET TERM ;^
COMMIT;
-- The price of a pack in a free sale after the discount of its line,
-- rounded as the counter does it (Src/sale/model, Src/special-sales/drugs):
-- DISCOUNT_METHOD 1 rounds the discount, the other method rounds the price.

SET TERM ^;

CREATE FUNCTION FN_DISCOUNTED_PRICE (SALE_ID INTEGER, PRICE NUMERIC(18,4), DISCOUNT DOUBLE PRECISION)
RETURNS NUMERIC(18,4)
AS
    DECLARE METHOD INTEGER;
    DECLARE NUDGE DOUBLE PRECISION = 1e-9;  -- a price this near below a half stotinka is rounded up
BEGIN
    DISCOUNT = COALESCE(DISCOUNT, 0);
    IF (DISCOUNT = 0 AND PRICE = ROUND(PRICE, 2)) THEN
        RETURN PRICE;

    METHOD = (SELECT DISCOUNT_METHOD FROM SALE WHERE ID = :SALE_ID);
    IF (METHOD = 1) THEN
        RETURN MAXVALUE(PRICE - CAST(CAST(PRICE * (DISCOUNT / 100) AS NUMERIC(18,4)) AS NUMERIC(18,2)), 0);

    IF (EXISTS (SELECT 1 FROM DRUG_SALE WHERE ID = :SALE_ID)
        OR EXISTS (SELECT 1 FROM SALE WHERE ID = :SALE_ID AND BIN_AND(ROUNDING, 8) <> 0)) THEN
        NUDGE = 5e-5;
    RETURN CAST(FN_LESS_DISCOUNT(PRICE, DISCOUNT, METHOD) + NUDGE AS NUMERIC(18,2));
END^

SET TERM ;^
COMMIT;
-- Takes a quantity from a lot, or gives one below 0 back. Answers F, and changes nothing, when the lot is
-- missing, or when too little is left beside what is kept for somebody else. Whether the lot may be sold is
-- for the caller to check.

SET TERM ^;

CREATE PROCEDURE SP_TAKE_QUANTITY (ADEL_ITEM_ID INTEGER, QNT INTEGER)
RETURNS (ARES CHAR(1))
AS
    DECLARE IN_LOT INTEGER;
BEGIN
    SELECT QUANTITY_LEFT FROM DELIVERY_ITEM WHERE ID = :ADEL_ITEM_ID WITH LOCK INTO IN_LOT;
    ARES = IIF(IN_LOT IS NOT NULL AND (QNT <= 0 OR QNT <= FN_LOT_PRESENT(:ADEL_ITEM_ID, CURRENT_CONNECTION)), 'T', 'F');
    IF (ARES = 'T' AND QNT <> 0) THEN
        UPDATE DELIVERY_ITEM SET QUANTITY_LEFT = QUANTITY_LEFT - :QNT WHERE ID = :ADEL_ITEM_ID;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The lots of an article that a full inventory counts in a store: 0 all, 1 free sale and consignment without
-- what is held back, 2 the fund's.

SET TERM ^;

CREATE PROCEDURE SP_INVENTORY_LOTS (ARTICLE_ID INTEGER, STORE INTEGER)
RETURNS (
    ID INTEGER, PARCEL_ID INTEGER, SUPPLIER_ID INTEGER, BUY_PRICE NUMERIC(18,4), SALE_PRICE NUMERIC(18,4),
    DELIVERY_TYPE_ID INTEGER, QUANTITY_LEFT INTEGER, SHELF_ID INTEGER, DEL_DATE TIMESTAMP)
AS
BEGIN
    FOR SELECT L.ID, L.PARCEL_ID, D.SUPPLIER_ID, L.BUY_PRICE, L.SALE_PRICE, D.DEL_TYPE_ID, FN_LOT_PRESENT(L.ID, NULL), L.SHELF_ID,
               D.DEL_DATE
        FROM DELIVERY_ITEM L
        LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        WHERE L.ARTICLEID = :ARTICLE_ID
          AND DECODE(:STORE, 0, TRUE,
                     1, D.DEL_TYPE_ID IN (1, 3) AND L.IS_NOT_FOR_SALE IS DISTINCT FROM 'T',
                     D.DEL_TYPE_ID = :STORE)
        INTO ID, PARCEL_ID, SUPPLIER_ID, BUY_PRICE, SALE_PRICE, DELIVERY_TYPE_ID, QUANTITY_LEFT, SHELF_ID, DEL_DATE
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Counts the totals of an article anew from its lots. Nothing else writes them; triggers call this when a lot changes.

SET TERM ^;

CREATE PROCEDURE SP_COUNT_ARTICLE_STOCK (AARTICLE_ID INTEGER)
AS
    DECLARE HELD INTEGER;
    DECLARE FREE INTEGER;
    DECLARE NZOK INTEGER;
    DECLARE NZOK_WITH_BLOCKED INTEGER;
BEGIN
    -- A lock waits for another workstation, where a bare UPDATE would end in a conflict.
    SELECT ID FROM ARTICLE_STOCK WHERE ID = :AARTICLE_ID WITH LOCK INTO HELD;

    SELECT COALESCE(SUM(IIF(D.DEL_TYPE_ID IN (1, 3) AND P.IS_BLOCKED = 'F', FN_LOT_PRESENT(L.ID, NULL), 0)), 0),
           COALESCE(SUM(IIF(D.DEL_TYPE_ID = 2 AND P.IS_BLOCKED = 'F', FN_LOT_PRESENT(L.ID, NULL), 0)), 0),
           COALESCE(SUM(IIF(D.DEL_TYPE_ID = 2, FN_LOT_PRESENT(L.ID, NULL), 0)), 0)
    FROM DELIVERY_ITEM L
    LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
    LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
    WHERE L.ARTICLEID = :AARTICLE_ID AND L.QUANTITY_LEFT > 0
      AND FN_MAY_BE_SOLD(L.ID, L.IS_NOT_FOR_SALE, 'F', NULL)
    INTO FREE, NZOK, NZOK_WITH_BLOCKED;

    UPDATE ARTICLE_STOCK SET FREE_LEFT = :FREE, NZOK_LEFT = :NZOK
    WHERE ID = :AARTICLE_ID AND (FREE_LEFT <> :FREE OR NZOK_LEFT <> :NZOK);

    FOR SELECT ID FROM ARTICLE_NZOK
        WHERE ID = :AARTICLE_ID AND QUANTITY_LEFT_SALE_NZOK IS DISTINCT FROM :NZOK_WITH_BLOCKED
        WITH LOCK INTO HELD
    DO
        UPDATE ARTICLE_NZOK SET QUANTITY_LEFT_SALE_NZOK = :NZOK_WITH_BLOCKED WHERE ID = :HELD;
END^

SET TERM ;^
COMMIT;
-- Which articles an order should hold, and how much of each.
--
--   KIND 1  articles below their minimum reserve: what is lacking to the maximum, or to the minimum where there is no maximum
--        2  what was demanded in the time
--        3  what was demanded in the time, less the stock
--        4  what customers asked for and didn't get; this is in packs, the others are in the smallest unit

SET TERM ^;

CREATE PROCEDURE SP_ORDER_NEED (KIND INTEGER, STORE INTEGER, FROM_TIME TIMESTAMP, TO_TIME TIMESTAMP)
RETURNS (ARTICLE_ID INTEGER, NEEDED INTEGER, DEMANDED INTEGER)
AS
BEGIN
    IF (KIND = 1) THEN
    BEGIN
        DEMANDED = 0;
        FOR SELECT ARTICLE_ID, MAXVALUE(QUANTITY_MIN_RESERVE, COALESCE(QUANTITY_MAX_RESERVE, 0)) - QUANTITY_LEFT
            FROM ORDERED_ARTICLE
            WHERE STORE = :STORE AND QUANTITY_MIN_RESERVE > QUANTITY_LEFT AND (STORE = 1 OR NZOK_IS_ACTIVE = 'T')
            INTO ARTICLE_ID, NEEDED
        DO
            SUSPEND;
    END
    ELSE IF (KIND = 2) THEN
        FOR SELECT ARTICLE_ID, UNITS, UNITS
            FROM SP_DEMAND(:STORE, :FROM_TIME, :TO_TIME)
            WHERE UNITS > 0
            INTO ARTICLE_ID, NEEDED, DEMANDED
        DO
            SUSPEND;
    ELSE IF (KIND = 3) THEN
        FOR SELECT D.ARTICLE_ID, D.UNITS - O.QUANTITY_LEFT, D.UNITS
            FROM SP_DEMAND(:STORE, :FROM_TIME, :TO_TIME) D
            LEFT JOIN ORDERED_ARTICLE O ON O.STORE = :STORE AND O.ARTICLE_ID = D.ARTICLE_ID
            WHERE D.UNITS > O.QUANTITY_LEFT
            INTO ARTICLE_ID, NEEDED, DEMANDED
        DO
            SUSPEND;
    ELSE
        FOR SELECT R.ARTICLE_ID, R.PACKS, D.UNITS
            FROM (SELECT ARTICLE_ID, SUM(DENIED_QUANTITY) PACKS
                  FROM DENIAL
                  WHERE IIF(DEL_TYPE_ID = 2, 2, 1) = :STORE AND DENIAL_DATE >= :FROM_TIME
                    AND DENIAL_DATE < IIF(CAST(:TO_TIME AS TIME) = TIME '00:00', :TO_TIME + 1, :TO_TIME)
                  GROUP BY ARTICLE_ID) R
            LEFT JOIN SP_DEMAND(:STORE, :FROM_TIME, :TO_TIME, R.ARTICLE_ID) D ON 1 = 1
            WHERE R.PACKS > 0
            INTO ARTICLE_ID, NEEDED, DEMANDED
        DO
            SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Sets all lots to the sum of their movements, but not below 0. Answers a row for each lot that was wrong.

SET TERM ^;

CREATE PROCEDURE SP_FIX_QUANTITY_LEFT
RETURNS (DELIVERY_ITEM_ID INTEGER, OLD_QUANTITY_LEFT INTEGER, NEW_QUANTITY_LEFT INTEGER)
AS
BEGIN
    FOR SELECT F.DELIVERY_ITEM_ID, F.OLD_QUANTITY_LEFT, F.NEW_QUANTITY_LEFT
        FROM ARTICLE A
        LEFT JOIN SP_FIX_SINGLE_ART_QUANT_LEFT(A.ID) F ON TRUE
        INTO DELIVERY_ITEM_ID, OLD_QUANTITY_LEFT, NEW_QUANTITY_LEFT
    DO
        IF (DELIVERY_ITEM_ID IS NOT NULL) THEN
            SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The fee that a prescription earns if the fund paid at least one of its medicines in full on the day of the
-- sale; otherwise 0. A prescription that was taken back earns none. Always one row.

SET TERM ^;

CREATE PROCEDURE SP_GET_IS_FULLY_PAID_STATUS (ASALE_ID INTEGER)
RETURNS (BONUS_AMOUNT NUMERIC(18,4))
AS
BEGIN
    BONUS_AMOUNT = 0;
    SELECT IIF(R.PROTOCOL_TYPE_ID > 1, B.ARES_PROTOCOL, B.ARES)
    FROM SALE S
    JOIN PRESCRIPTION R ON R.ID = S.ID
    LEFT JOIN SP_GET_NHIF_BONUS_AMOUNT(CAST(S.SALE_DATE AS DATE)) B ON TRUE
    WHERE S.ID = :ASALE_ID
      AND NOT EXISTS (SELECT 1 FROM N18_SALE N WHERE N.ID = S.ID AND N.IS_STORNED = 'T')
      AND EXISTS (SELECT 1
                  FROM SALE_ITEM I
                  JOIN ARTICLE_NZOK A ON A.ID = I.ARTICLE_ID
                  WHERE I.SALE_ID = S.ID
                    AND COALESCE((SELECT FIRST 1 H.IS_FULLY_PAID
                                  FROM NHIF_ART_NZOK_HIST H
                                  WHERE H.NHIF_PERIOD_ID = (SELECT PERIOD_ID FROM SP_GET_NHIF_PERIOD(S.SALE_DATE))
                                    AND H.NZOK_CODE = COALESCE(I.SOLD_AS, A.NZOK_CODE)),
                                 A.IS_FULLY_PAID) = 'T')
    INTO BONUS_AMOUNT;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- What kind of medical device a code of the fund was on a day; what it is now when that day's period does not know it.

SET TERM ^;

CREATE PROCEDURE SP_GET_ART_NZOK_HIST (DOC_DATE TIMESTAMP, NZOK_CODE VARCHAR(10))
RETURNS (MEDICAL_ARTICLE_TYPE_ID INTEGER)
AS
BEGIN
    SELECT FIRST 1 MEDICAL_ARTICLE_TYPE_ID FROM NHIF_ART_NZOK_HIST
    WHERE NHIF_PERIOD_ID = (SELECT PERIOD_ID FROM SP_GET_NHIF_PERIOD(:DOC_DATE)) AND NZOK_CODE = :NZOK_CODE
    INTO MEDICAL_ARTICLE_TYPE_ID;
    IF (MEDICAL_ARTICLE_TYPE_ID IS NULL) THEN
        SELECT FIRST 1 MEDICAL_ARTICLE_TYPE_ID FROM ARTICLE_NZOK WHERE NZOK_CODE = :NZOK_CODE INTO MEDICAL_ARTICLE_TYPE_ID;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Stores the numbers that the register of controlled drugs shows
-- for the operations up to a day. They never change again.

SET TERM ^;

CREATE PROCEDURE SP_KEEP_DRUG_OPERATIONS (START_DATE DATE, END_DATE DATE)
AS
BEGIN
    INSERT INTO DRUG_OPERATION (YEAR_NO, SOURCE, DOC_ID, ARTICLE_ID, OPERATION_NO, DRUG_TYPE_ID)
    SELECT DISTINCT EXTRACT(YEAR FROM M.MOVED_AT), M.SOURCE, M.DOC_ID, M.ARTICLE_ID, M.OPERATION_NO,
                    (SELECT DRUG_TYPE_ID FROM ARTICLE WHERE ID = M.ARTICLE_ID)
    FROM SP_GET_SPEC_REG_OPER_NO(:START_DATE, :END_DATE + 1, NULL) M
    WHERE NOT EXISTS (SELECT 1 FROM DRUG_OPERATION
                      WHERE YEAR_NO = EXTRACT(YEAR FROM M.MOVED_AT) AND OPERATION_NO = M.OPERATION_NO);
END^

SET TERM ;^
COMMIT;
-- Takes an invoice number from the document that has it, and answers with a sentence for the user. No stock
-- moves. It looks among the sales of that kind (1 free, 2 the fund's), then among issue documents. For kind 1
-- it also finds an invoice to the fund for veterans, and deletes that as a whole.

SET TERM ^;

CREATE PROCEDURE SP_DELETE_SALE_INVOICE (AINVOICE_NO BIGINT, AKIND INTEGER, AUSER_ID INTEGER)
RETURNS (ARES VARCHAR(200))
AS
    DECLARE FOUND_ID INTEGER;
    DECLARE DOCUMENT_NO INTEGER;
    DECLARE INVOICE_DATE TIMESTAMP;
BEGIN
    IF (AKIND = 1 AND EXISTS (SELECT 1 FROM ACC_DOCUMENT D INNER JOIN ACC_DOCUMENT N ON N.COR_DOC_ID = D.ID
                              WHERE D.INVOICE_NO = :AINVOICE_NO)) THEN
    BEGIN
        ARES = 'Към фактурата има издадено известие. Изтрийте първо него.';
        SUSPEND;
        EXIT;
    END

    UPDATE SALE
    SET INVOICE_NO = NULL, INVOICE_DATE = NULL, INVOICE_TOTAL = NULL, INVOICE_TAX_BASE = NULL, MODIFIED_DATE = CURRENT_TIMESTAMP
    WHERE INVOICE_NO = :AINVOICE_NO AND SALE_TYPE_ID + 0 = :AKIND
    ROWS 1
    RETURNING ID, DOCUMENT_NO, OLD.INVOICE_DATE INTO FOUND_ID, DOCUMENT_NO, INVOICE_DATE;
    UPDATE SALE_ITEM SET INVOICED_NAME = NULL WHERE SALE_ID = :FOUND_ID;

    IF (FOUND_ID IS NULL) THEN
    BEGIN
        DELETE FROM INV_COR_INVOICE WHERE INNER_INVOICE_NO = :AINVOICE_NO
        ROWS 1
        RETURNING ID, INNER_INVOICE_DATE INTO FOUND_ID, INVOICE_DATE;
        DOCUMENT_NO = (SELECT DOCUMENT_NO FROM INV_COR WHERE ID = :FOUND_ID);
        UPDATE INV_COR_ITEM SET INVOICED_PRICE = NULL, INVOICED_VAT = NULL, INVOICED_NAME = NULL WHERE INV_COR_ID = :FOUND_ID;
    END

    IF (FOUND_ID IS NULL AND AKIND = 1) THEN
    BEGIN
        DELETE FROM ACC_DOCUMENT WHERE INVOICE_NO = :AINVOICE_NO
        ROWS 1
        RETURNING ID, INVOICE_DATE INTO FOUND_ID, INVOICE_DATE;
        UPDATE VETERAN_REPORT SET ACC_DOCUMENT_ID = NULL WHERE ACC_DOCUMENT_ID = :FOUND_ID;
    END

    IF (FOUND_ID IS NOT NULL) THEN
        EXECUTE PROCEDURE SP_LOG_DELETED_INVOICE(AINVOICE_NO, INVOICE_DATE, 'фактура', DOCUMENT_NO, AUSER_ID);
    ARES = TRIM(IIF(FOUND_ID IS NULL, 'Няма фактура с такъв номер.', 'ФАКТУРАТА Е ИЗТРИТА!'));
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Takes the invoice number from a credit note, and logs who did it. No stock moves.

SET TERM ^;

CREATE PROCEDURE SP_DELETE_SALE_COR_INVOICE (AINVOICE_NO BIGINT, AUSER_ID INTEGER)
AS
    DECLARE DOCUMENT_NO INTEGER;
    DECLARE INVOICE_DATE TIMESTAMP;
BEGIN
    UPDATE SALE_COR SET INVOICE_NO = NULL, INVOICE_DATE = NULL
    WHERE INVOICE_NO = :AINVOICE_NO
    ROWS 1
    RETURNING DOCUMENT_NO, OLD.INVOICE_DATE INTO DOCUMENT_NO, INVOICE_DATE;
    IF (DOCUMENT_NO IS NOT NULL) THEN
        EXECUTE PROCEDURE SP_LOG_DELETED_INVOICE(AINVOICE_NO, INVOICE_DATE, 'кредитно известие', DOCUMENT_NO, AUSER_ID);
END^

SET TERM ;^
COMMIT;
-- The prescriptions that a veteran was given, each with its first three medicines side by side.

SET TERM ^;

CREATE PROCEDURE SP_GET_PATIENT_PRESCR_INFO1 (CUSTOMER_ID INTEGER)
RETURNS (SALE_ID INTEGER, SALE_DATE TIMESTAMP, PRESCRIPTION_NO INTEGER, PRESCRIPTION_DATE DATE,
         PRESCRIPTION_TYPE_NAME VARCHAR(100), DOCTOR_UIN VARCHAR(20), DOCTOR_PRACTICE_NO VARCHAR(10),
         MKB1 VARCHAR(10), NZOK_CODE1 VARCHAR(10), PRESCRIBED_QUANTITY1 INTEGER, GIVEN_QUANTITY1 INTEGER,
         MKB2 VARCHAR(10), NZOK_CODE2 VARCHAR(10), PRESCRIBED_QUANTITY2 INTEGER, GIVEN_QUANTITY2 INTEGER,
         MKB3 VARCHAR(10), NZOK_CODE3 VARCHAR(10), PRESCRIBED_QUANTITY3 INTEGER, GIVEN_QUANTITY3 INTEGER)
AS
BEGIN
    FOR SELECT S.ID, S.SALE_DATE, P.PRESCRIPTION_NO, P.PRESCRIPTION_DATE, T.NAME, D.UIN, D.PRACTICE_NO,
               L.MKB1, L.NZOK_CODE1, L.PRESCRIBED_QUANTITY1, L.GIVEN_QUANTITY1,
               L.MKB2, L.NZOK_CODE2, L.PRESCRIBED_QUANTITY2, L.GIVEN_QUANTITY2,
               L.MKB3, L.NZOK_CODE3, L.PRESCRIBED_QUANTITY3, L.GIVEN_QUANTITY3
        FROM SALE S
        JOIN VETERAN_SALE V ON V.ID = S.ID AND V.IS_VETERAN_SALE = 'T'
        LEFT JOIN PRESCRIPTION_SALE P ON P.ID = S.ID
        LEFT JOIN N_PRESCRIPTION_TYPE T ON T.ID = 8
        LEFT JOIN DOCTOR D ON D.ID = P.DOCTOR_ID
        LEFT JOIN SP_PRESCRIBED_LINES(S.ID) L ON TRUE
        WHERE S.CUSTOMER_ID = :CUSTOMER_ID AND L.GIVEN_QUANTITY1 IS NOT NULL
        INTO SALE_ID, SALE_DATE, PRESCRIPTION_NO, PRESCRIPTION_DATE, PRESCRIPTION_TYPE_NAME, DOCTOR_UIN, DOCTOR_PRACTICE_NO,
            MKB1, NZOK_CODE1, PRESCRIBED_QUANTITY1, GIVEN_QUANTITY1,
            MKB2, NZOK_CODE2, PRESCRIBED_QUANTITY2, GIVEN_QUANTITY2,
            MKB3, NZOK_CODE3, PRESCRIBED_QUANTITY3, GIVEN_QUANTITY3
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The fund's prescriptions that a patient was given, each with its medicines side by side.

SET TERM ^;

CREATE PROCEDURE SP_GET_PATIENT_PRESCR_INFO (CUSTOMER_ID INTEGER)
RETURNS (SALE_ID INTEGER, SALE_DATE TIMESTAMP, PRESCRIPTION_NO INTEGER, PRESCRIPTION_DATE DATE,
         PRESCRIPTION_TYPE_NAME VARCHAR(100), DOCTOR_UIN VARCHAR(20), DOCTOR_PRACTICE_NO VARCHAR(10),
         PRESCRIPTION_TYPE_ID INTEGER, PRESCRIPTION_PART_ID INTEGER, IS_STORNED CHAR(1),
         MKB1 VARCHAR(10), NZOK_CODE1 VARCHAR(10), PRESCRIBED_QUANTITY1 INTEGER, GIVEN_QUANTITY1 INTEGER,
         MKB2 VARCHAR(10), NZOK_CODE2 VARCHAR(10), PRESCRIBED_QUANTITY2 INTEGER, GIVEN_QUANTITY2 INTEGER,
         MKB3 VARCHAR(10), NZOK_CODE3 VARCHAR(10), PRESCRIBED_QUANTITY3 INTEGER, GIVEN_QUANTITY3 INTEGER)
AS
BEGIN
    FOR SELECT S.ID, S.SALE_DATE, P.PRESCRIPTION_NO, P.PRESCRIPTION_DATE, T.NAME, D.UIN, D.PRACTICE_NO,
               P.PRESCRIPTION_TYPE_ID, P.PART_ID, IIF(N.IS_STORNED = 'T', 'T', L.IS_STORNED),
               L.MKB1, L.NZOK_CODE1, L.PRESCRIBED_QUANTITY1, L.GIVEN_QUANTITY1,
               L.MKB2, L.NZOK_CODE2, L.PRESCRIBED_QUANTITY2, L.GIVEN_QUANTITY2,
               L.MKB3, L.NZOK_CODE3, L.PRESCRIBED_QUANTITY3, L.GIVEN_QUANTITY3
        FROM SALE S
        LEFT JOIN PRESCRIPTION P ON P.ID = S.ID
        LEFT JOIN N_PRESCRIPTION_TYPE T ON T.ID = P.PRESCRIPTION_TYPE_ID
        LEFT JOIN DOCTOR D ON D.ID = P.DOCTOR_ID
        LEFT JOIN N18_SALE N ON N.ID = S.ID
        LEFT JOIN SP_PRESCRIBED_LINES(S.ID) L ON TRUE
        WHERE S.CUSTOMER_ID = :CUSTOMER_ID AND S.SALE_TYPE_ID + 0 = 2 AND L.GIVEN_QUANTITY1 IS NOT NULL
        INTO SALE_ID, SALE_DATE, PRESCRIPTION_NO, PRESCRIPTION_DATE, PRESCRIPTION_TYPE_NAME, DOCTOR_UIN, DOCTOR_PRACTICE_NO,
            PRESCRIPTION_TYPE_ID, PRESCRIPTION_PART_ID, IS_STORNED,
            MKB1, NZOK_CODE1, PRESCRIBED_QUANTITY1, GIVEN_QUANTITY1,
            MKB2, NZOK_CODE2, PRESCRIBED_QUANTITY2, GIVEN_QUANTITY2,
            MKB3, NZOK_CODE3, PRESCRIBED_QUANTITY3, GIVEN_QUANTITY3
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Adds up all deliveries anew.

SET TERM ^;

CREATE PROCEDURE SP_RECALC_DELIVERY_TOTALS
AS
    DECLARE DELIVERY_ID INTEGER;
BEGIN
    FOR SELECT ID FROM DELIVERY INTO DELIVERY_ID DO
        EXECUTE PROCEDURE SP_RECALC_DEL_TOTAL_BUY_PRICE(DELIVERY_ID);
END^

SET TERM ;^
COMMIT;
-- The register of the controlled drugs in a range of articles, or of any single article,
-- in a range of stores; consignment counts as free sale. Each article has its opening
-- balance, then its movements in the order of time, in the smallest unit: QUANTITY came
-- in, GIVEN_QUANTITY went out, NACHALNO_SALDO is what was there afterwards.
--
-- DOCUMENT_TYPE_INFO_ID: 0 opening balance, 1 delivery, 2 another document that brings goods, 3 one that
-- takes them, 4 free sale, 5 the fund's prescription, 6 credit note.

SET TERM ^;

CREATE PROCEDURE SP_SPR_SPECIALEN_REGISTYR (
    FROM_ARTICLE_ID INTEGER, TO_ARTICLE_ID INTEGER, BEGIN_DATE DATE, END_DATE DATE, FROM_DEL_TYPE_ID INTEGER, TO_DEL_TYPE_ID INTEGER)
RETURNS (
    ROW_NO INTEGER, OPERATION_NO INTEGER, ARTICLE_ID INTEGER, ARTICLE_NAME VARCHAR(200),
    MEASURE_NAME TYPE OF COLUMN MEASURE_NAME.NAME, DOCUMENT_TYPE_INFO_ID INTEGER, DOCUMENT_TYPE_INFO VARCHAR(100),
    DOCUMENT_NO_SALE_DELIV_INV_COR INTEGER, DOCUMENT_DATE TIMESTAMP, QUANTITY INTEGER, GIVEN_QUANTITY INTEGER,
    NACHALNO_SALDO INTEGER, DELIVERY_TYPE_ID INTEGER, DELIVERY_INVOICE_NO VARCHAR(50), INVOICE_DATE DATE,
    DELIVERY_SPECIAL_FORM_NO VARCHAR(20), DELIVERY_SPECIAL_FORM_DATE DATE, DRUG_PRESCRIPTION_FORM_NO VARCHAR(50),
    SUPPLIER_OR_CUSTOMER_NAME VARCHAR(200), SUPPLIER_OR_CUSTOMER_ADDRESS VARCHAR(255), EGN_BULSTAT_SUPPLIER_CUSTOMER VARCHAR(30),
    USER_ID INTEGER, DELIVERY_ID INTEGER, SALE_ID INTEGER, SALE_COR_ID INTEGER, INV_COR_ID INTEGER)
AS
BEGIN
    ROW_NO = 0;
    FOR SELECT *
        FROM (SELECT 0 OPERATION_NO, ID ARTICLE_ID, CAST(:BEGIN_DATE AS TIMESTAMP) MOVED_AT, 0 SOURCE, 0 DOC_ID, 0 DOC_TYPE_ID,
                     0 LINE_ID, NULL DEL_TYPE_ID, 0 QUANTITY
              FROM ARTICLE
              WHERE ID + 0 BETWEEN :FROM_ARTICLE_ID AND :TO_ARTICLE_ID
                AND (NULLIF(IS_DRUG, 'F') = 'T' OR ID = IIF(:FROM_ARTICLE_ID = :TO_ARTICLE_ID, :TO_ARTICLE_ID, NULL))
              UNION ALL
              SELECT DISTINCT 0, A.ID, CAST(:BEGIN_DATE AS TIMESTAMP), 0, 0, 0, 0, NULL, 0  -- drugs that are no longer controlled
              FROM DRUG_OPERATION K
              JOIN ARTICLE A ON A.ID = K.ARTICLE_ID AND A.IS_DRUG IS DISTINCT FROM 'T'
              WHERE K.YEAR_NO BETWEEN EXTRACT(YEAR FROM :BEGIN_DATE) AND EXTRACT(YEAR FROM :END_DATE)
                AND A.ID BETWEEN :FROM_ARTICLE_ID AND :TO_ARTICLE_ID AND :FROM_ARTICLE_ID <> :TO_ARTICLE_ID
              UNION ALL
              SELECT OPERATION_NO, ARTICLE_ID, MOVED_AT, SOURCE, DOC_ID, DOC_TYPE_ID, LINE_ID, DEL_TYPE_ID, QUANTITY
              FROM SP_GET_SPEC_REG_OPER_NO(:BEGIN_DATE, :END_DATE + 1, IIF(:FROM_ARTICLE_ID = :TO_ARTICLE_ID, :TO_ARTICLE_ID, NULL))
              WHERE ARTICLE_ID BETWEEN :FROM_ARTICLE_ID AND :TO_ARTICLE_ID AND MOVED_AT >= :BEGIN_DATE
                AND (DEL_TYPE_ID BETWEEN :FROM_DEL_TYPE_ID AND :TO_DEL_TYPE_ID OR (DEL_TYPE_ID = 3 AND :FROM_DEL_TYPE_ID = 1)))
        ORDER BY ARTICLE_ID, MOVED_AT, SOURCE, DOC_ID, LINE_ID
        AS CURSOR M
    DO
    BEGIN
        ROW_NO = ROW_NO + 1;
        OPERATION_NO = M.OPERATION_NO;
        DOCUMENT_DATE = M.MOVED_AT;
        DELIVERY_TYPE_ID = M.DEL_TYPE_ID;
        QUANTITY = MAXVALUE(M.QUANTITY, 0);
        GIVEN_QUANTITY = MAXVALUE(-M.QUANTITY, 0);
        NACHALNO_SALDO = NACHALNO_SALDO + M.QUANTITY;
        DOCUMENT_TYPE_INFO_ID = DECODE(M.SOURCE, 2, IIF(M.DOC_TYPE_ID = 2, 5, 4), 3, IIF(QUANTITY > 0, 2, 3), 4, 6, M.SOURCE);
        DELIVERY_ID = IIF(M.SOURCE = 1, M.DOC_ID, NULL);
        INV_COR_ID = IIF(M.SOURCE = 3, M.DOC_ID, NULL);
        SALE_COR_ID = IIF(M.SOURCE = 4, M.DOC_ID, NULL);
        SALE_ID = IIF(M.SOURCE = 2, M.DOC_ID, (SELECT SALE_ID FROM SALE_COR WHERE ID = :SALE_COR_ID));

        IF (M.SOURCE = 0) THEN
            SELECT A.ARTICLE_ID, A.ARTICLE_CYR_NAME, A.MEASURE_NAME,
                   (SELECT NACHALNO_SALDO
                    FROM SP_SPR_KARTON_STOKA_NACH_SALDO(:M.ARTICLE_ID, :BEGIN_DATE, :FROM_DEL_TYPE_ID, :TO_DEL_TYPE_ID))
            FROM SP_SPR_KARTON_STOKA_ART_INFO(:M.ARTICLE_ID) A
            INTO ARTICLE_ID, ARTICLE_NAME, MEASURE_NAME, NACHALNO_SALDO;

        SELECT DECODE(:DOCUMENT_TYPE_INFO_ID, 0, 'Начално салдо',
                      1, IIF(EXISTS (SELECT 1 FROM STORE_TRANSFER WHERE DEST_DOC_ID = D.ID), 'Трансфер', 'Доставка'),
                      4, 'Продажба', 5, 'Рецепта по НЗОК', 6, 'Кредитно известие', IIF(X.ID IS NULL, T.NAME, 'Трансфер')),
               COALESCE(D.DOCUMENT_NO, I.DOCUMENT_NO, N.DOCUMENT_NO, S.DOCUMENT_NO),
               COALESCE(D.USER_ID, I.USER_ID, N.USER_ID, S.USER_ID), COALESCE(D.INVOICE_NO, I.INVOICE_NO),
               COALESCE(D.INVOICE_DATE, I.INVOICE_DATE), D.SPECIAL_FORM_NO, D.SPECIAL_FORM_DATE,
               COALESCE(G.FORM_NO, R.FORM_NO), COALESCE(V.NAME, C.NAME), COALESCE(U.ADDRESS, C.ADDRESS),
               COALESCE(V.BULSTAT, NULLIF(P.EGN, ''), F.BULSTAT)
        FROM RDB$DATABASE
        LEFT JOIN DELIVERY D ON D.ID = :DELIVERY_ID
        LEFT JOIN INV_COR I ON I.ID = :INV_COR_ID
        LEFT JOIN STORE_TRANSFER X ON X.SRC_DOC_ID = I.ID  -- transfers name no customer
        LEFT JOIN DELIVERY_SENDER V ON V.ID = COALESCE(D.ID, I.DELIVERY_ID)
        LEFT JOIN SUPPLIER U ON U.ID = V.SUPPLIER_ID
        LEFT JOIN N_INV_COR_TYPE T ON T.ID = I.DOCUMENT_TYPE_ID
        LEFT JOIN SALE_COR N ON N.ID = :SALE_COR_ID
        LEFT JOIN SALE S ON S.ID = :SALE_ID
        LEFT JOIN DRUG_SALE G ON G.ID = S.ID
        LEFT JOIN PRESCRIPTION R ON R.ID = S.ID
        LEFT JOIN CUSTOMER C ON C.ID = COALESCE(S.CUSTOMER_ID, IIF(I.DOCUMENT_TYPE_ID IN (9, 10, 11) AND X.ID IS NULL, I.CUSTOMER_ID, NULL))
        LEFT JOIN PATIENT P ON P.ID = C.ID
        LEFT JOIN INVOICE F ON F.ID = C.ID
        INTO DOCUMENT_TYPE_INFO, DOCUMENT_NO_SALE_DELIV_INV_COR, USER_ID, DELIVERY_INVOICE_NO, INVOICE_DATE,
             DELIVERY_SPECIAL_FORM_NO, DELIVERY_SPECIAL_FORM_DATE, DRUG_PRESCRIPTION_FORM_NO, SUPPLIER_OR_CUSTOMER_NAME,
             SUPPLIER_OR_CUSTOMER_ADDRESS, EGN_BULSTAT_SUPPLIER_CUSTOMER;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The turnover in packs of the drugs for green (1) or yellow (2) prescriptions, in all stores (0), for free
-- sale (1) or for the fund (2). What customers gave back is taken off the sales. Protocols, returns to a
-- consignor and transfers from another store of the pharmacy count as corrections.

SET TERM ^;

CREATE PROCEDURE SP_SPR_OT4ET_UPOIWA6TI_PSIHOTR (START_DATE DATE, END_DATE DATE, DELIVERY_TYPE_ID INTEGER, DRUG_TYPE_ID INTEGER)
RETURNS (
    ARTICLE_ID INTEGER, ARTICLE_CYR_NAME VARCHAR(200), ARTICLE_IS_SALABLE CHAR(1), KOL_NACHALNO_SALDO DOUBLE PRECISION,
    ZAKUPENO_KOLICHESTWO DOUBLE PRECISION, PRODADENO_KOLICHESTWO DOUBLE PRECISION, KOL_KOREKCIONNI_DEBIT DOUBLE PRECISION,
    KOL_KOREKCIONNI_KREDIT DOUBLE PRECISION, KOL_INVENTARIZACII_DEBIT DOUBLE PRECISION, KOL_INVENTARIZACII_KREDIT DOUBLE PRECISION,
    KOL_IZPISWANE_BRAK DOUBLE PRECISION, KOL_IZPISWANE_MOSTRI DOUBLE PRECISION, KRAJNO_SALDO_KOL DOUBLE PRECISION)
AS
    DECLARE FACTOR DOUBLE PRECISION;
    DECLARE FIRST_STORE INTEGER;
    DECLARE LAST_STORE INTEGER;
BEGIN
    FIRST_STORE = MAXVALUE(DELIVERY_TYPE_ID, 1);
    LAST_STORE = IIF(DELIVERY_TYPE_ID = 0, 3, DELIVERY_TYPE_ID);
    FOR SELECT A.ID, A.CYR_NAME, A.IS_SALABLE, COALESCE(U.FACTOR, 1)
        FROM ARTICLE A
        LEFT JOIN MEASURE U ON U.ARTICLE_ID = A.ID AND U.IS_ATOMIC = 'T'
        WHERE NULLIF(A.DRUG_TYPE_ID, 0) = :DRUG_TYPE_ID
        UNION
        SELECT A.ID, A.CYR_NAME, A.IS_SALABLE, COALESCE(U.FACTOR, 1)  -- drugs that have left the list since
        FROM DRUG_OPERATION K
        JOIN ARTICLE A ON A.ID = K.ARTICLE_ID AND COALESCE(A.DRUG_TYPE_ID, 0) = 0
        LEFT JOIN MEASURE U ON U.ARTICLE_ID = A.ID AND U.IS_ATOMIC = 'T'
        WHERE K.YEAR_NO BETWEEN EXTRACT(YEAR FROM :START_DATE) AND EXTRACT(YEAR FROM :END_DATE)
          AND K.DRUG_TYPE_ID = :DRUG_TYPE_ID
        INTO ARTICLE_ID, ARTICLE_CYR_NAME, ARTICLE_IS_SALABLE, FACTOR
    DO
        FOR SELECT SUM(IIF(H = 0, Q, 0)) / :FACTOR, SUM(IIF(H = 1, Q, 0)) / :FACTOR, SUM(IIF(H IN (2, 3), -Q, 0)) / :FACTOR,
                   SUM(IIF(H IN (4, 11, 13), Q, 0)) / :FACTOR, SUM(IIF(H IN (5, 10, 12, 14), -Q, 0)) / :FACTOR,
                   SUM(IIF(H = 6, Q, 0)) / :FACTOR, SUM(IIF(H = 7, -Q, 0)) / :FACTOR, SUM(IIF(H = 8, -Q, 0)) / :FACTOR,
                   SUM(IIF(H = 9, -Q, 0)) / :FACTOR, SUM(Q) / :FACTOR
            FROM (SELECT 0 H, NACHALNO_SALDO Q
                  FROM SP_SPR_KARTON_STOKA_NACH_SALDO(:ARTICLE_ID, :START_DATE, :FIRST_STORE, :LAST_STORE)
                  UNION ALL
                  SELECT HEADING, QUANTITY
                  FROM TURNOVER_MOVE
                  WHERE ARTICLE_ID = :ARTICLE_ID  -- reads by the article, not all sales of the period
                    AND MOVED_AT + 0 >= :START_DATE AND MOVED_AT + 0 < :END_DATE + 1
                    AND :DELIVERY_TYPE_ID IN (0, IIF(DEL_TYPE_ID = 2, 2, 1)))
            HAVING SUM(ABS(Q)) > 0
            INTO KOL_NACHALNO_SALDO, ZAKUPENO_KOLICHESTWO, PRODADENO_KOLICHESTWO, KOL_KOREKCIONNI_DEBIT, KOL_KOREKCIONNI_KREDIT,
                 KOL_INVENTARIZACII_DEBIT, KOL_INVENTARIZACII_KREDIT, KOL_IZPISWANE_BRAK, KOL_IZPISWANE_MOSTRI, KRAJNO_SALDO_KOL
        DO
            SUSPEND;
END^

SET TERM ;^
COMMIT;
-- What was bought from one day to another, both included, lot by lot: the lines of deliveries, and with an
-- INV_COR_ID the changes by corrections and by returns to a consignor. IS_TRANSFER marks goods from another
-- store of the pharmacy, which weren't bought. A lot that cost nothing is a rebate in goods. Sale prices are
-- those of the document's day. MARGIN is what they leave, without the VAT that the pharmacy pays or deducts.

SET TERM ^;

CREATE PROCEDURE SP_SPR_STAT_NA_DOST_PO_POZICII (START_DATE DATE, END_DATE DATE)
RETURNS (
    DELIVERY_ID INTEGER, INV_COR_ID INTEGER, SUPPLIER_ID INTEGER, DELIVERY_TYPE_ID INTEGER, LOT_ID INTEGER, ARTICLE_ID INTEGER,
    QUANTITY INTEGER, PACKS DOUBLE PRECISION, UNIT_BUY_PRICE NUMERIC(18,4), UNIT_DELTA_PRICE NUMERIC(18,4), IS_REBATE BOOLEAN,
    TOTAL_SUPPLIER_PRICE DOUBLE PRECISION, TOTAL_BUY_PRICE DOUBLE PRECISION, TOTAL_SALE_PRICE DOUBLE PRECISION,
    BOUGHT_WITH_VAT DOUBLE PRECISION, SOLD_WITH_VAT DOUBLE PRECISION, MARGIN DOUBLE PRECISION, IS_TRANSFER BOOLEAN)
AS
    DECLARE MOMENT TIMESTAMP;
    DECLARE IS_TAXED CHAR(1);
    DECLARE VAT DOUBLE PRECISION;
    DECLARE LIST_PRICE DOUBLE PRECISION;
    DECLARE WE_CHARGE_VAT BOOLEAN;
BEGIN
    FOR SELECT ID, NULL, DEL_DATE, SUPPLIER_ID, DEL_TYPE_ID, IS_TAXED
        FROM DELIVERY
        WHERE DEL_DATE >= :START_DATE AND DEL_DATE < :END_DATE + 1
        UNION ALL
        SELECT D.ID, C.ID, C.DOCUMENT_DATE, D.SUPPLIER_ID, D.DEL_TYPE_ID, D.IS_TAXED
        FROM INV_COR C
        LEFT JOIN DELIVERY D ON D.ID = C.DELIVERY_ID
        WHERE C.DOCUMENT_DATE >= :START_DATE AND C.DOCUMENT_DATE < :END_DATE + 1 AND C.DOCUMENT_TYPE_ID + 0 IN (1, 5, 6)
        INTO DELIVERY_ID, INV_COR_ID, MOMENT, SUPPLIER_ID, DELIVERY_TYPE_ID, IS_TAXED
    DO
    BEGIN
        WE_CHARGE_VAT = FN_CHARGES_VAT(MOMENT);
        IS_TRANSFER = EXISTS (SELECT 1 FROM STORE_TRANSFER WHERE DEST_DOC_ID = :DELIVERY_ID);
        FOR SELECT L.ID, L.ARTICLEID, L.QUANTITY, L.QUANTITY * 1E0 / COALESCE(M.FACTOR, 1), L.BUY_PRICE, 0, NULL, L.BUY_PRICE = 0,
                   L.SUPPLIER_UNIT_PRICE, L.VAT
            FROM DELIVERY_ITEM L
            LEFT JOIN MEASURE M ON M.ARTICLE_ID = L.ARTICLEID AND M.IS_ATOMIC = 'T'
            WHERE L.DELIVERY_ID = IIF(:INV_COR_ID IS NULL, :DELIVERY_ID, NULL)
            UNION ALL
            SELECT L.ID, L.ARTICLEID, C.QUANTITY, COALESCE(C.PACKS, 0), C.BUY_PRICE, C.DELTA_PRICE, C.AMOUNT, L.BUY_PRICE = 0,
                   L.SUPPLIER_UNIT_PRICE, L.VAT
            FROM SP_SPR_KOR_SKLAD_RAZPISKA(:INV_COR_ID) C
            LEFT JOIN DELIVERY_ITEM L ON L.ID = C.LOT_ID
            INTO LOT_ID, ARTICLE_ID, QUANTITY, PACKS, UNIT_BUY_PRICE, UNIT_DELTA_PRICE, TOTAL_BUY_PRICE, IS_REBATE, LIST_PRICE, VAT
        DO
        BEGIN
            BOUGHT_WITH_VAT = 1 + IIF(IS_TAXED = 'T', COALESCE(VAT, 0), 0) / 100;
            IF (IS_TAXED IS DISTINCT FROM 'T') THEN  -- then the pharmacy charges the VAT of the article
                VAT = FN_VAT_RATE(LOT_ID);
            SOLD_WITH_VAT = 1 + IIF(WE_CHARGE_VAT, COALESCE(VAT, 0), 0) / 100;
            TOTAL_BUY_PRICE = COALESCE(TOTAL_BUY_PRICE, PACKS * UNIT_BUY_PRICE);
            LIST_PRICE = LIST_PRICE * BOUGHT_WITH_VAT;
            IF (LIST_PRICE IS NULL OR ABS(LIST_PRICE - UNIT_BUY_PRICE) < 0.0061) THEN  -- they differ only by rounding
                LIST_PRICE = UNIT_BUY_PRICE;
            TOTAL_SUPPLIER_PRICE = PACKS * LIST_PRICE;
            TOTAL_SALE_PRICE = PACKS * (SELECT DEL_ITEM_SALE_PRICE FROM SP_GET_DI_SALE_PRICE(:LOT_ID, :MOMENT));
            MARGIN = TOTAL_SALE_PRICE / SOLD_WITH_VAT - TOTAL_BUY_PRICE / IIF(WE_CHARGE_VAT, BOUGHT_WITH_VAT, 1);
            SUSPEND;
        END
    END
END^

SET TERM ;^
COMMIT;
-- What the report to the drug agency lacks, a row for each item: NOM_TYPE 1 for a supplier, 2 for a customer,
-- 0 for the pharmacy's own settings. Only a wholesaler has to report data of his customers.

SET TERM ^;

CREATE PROCEDURE SP_SPR_SESPA_DATA_CHECK1 (FROM_DATE TIMESTAMP, TO_DATE TIMESTAMP, DEL_TYPE_ID INTEGER, TRADE_OBJECT_TYPE INTEGER)
RETURNS (NOM_TYPE INTEGER, SUPPLIER_ID INTEGER, CUSTOMER_ID INTEGER, CONTRAGENT_NAME VARCHAR(200),
         ISSUE_DESCRIPTION VARCHAR(100), NOM_DESCRIPTION VARCHAR(100))
AS
    DECLARE SINCE TIMESTAMP;
    DECLARE UNTIL TIMESTAMP;
    DECLARE LACKS_CODE INTEGER;
    DECLARE LACKS_POSTCODE INTEGER;
BEGIN
    SINCE = CAST(FROM_DATE AS DATE);
    UNTIL = CAST(TO_DATE AS DATE) + 1;
    NOM_TYPE = 1;
    NOM_DESCRIPTION = 'Доставчици';
    -- Begins with documents that can name a supplier, since a period has many more sales.
    FOR SELECT D.SUPPLIER_ID, MAX(IIF(S.POST_CODE <> '', 0, 1)),
               MAX(IIF(S.LICENCE <> '' OR (A.IS_DRUG = 'T' AND S.LICENCE_DRUGS <> ''), 0, 1))
        FROM (SELECT 1 SOURCE, ID FROM DELIVERY WHERE DEL_DATE >= :SINCE AND DEL_DATE < :UNTIL
              UNION ALL
              SELECT 3, ID FROM INV_COR WHERE DOCUMENT_DATE >= :SINCE AND DOCUMENT_DATE < :UNTIL) H
        LEFT JOIN SESPA_LINE M ON M.SOURCE = H.SOURCE AND M.DOC_ID = H.ID
        LEFT JOIN DELIVERY_ITEM L ON L.ID = M.LOT_ID
        LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        LEFT JOIN SESPA_SUPPLIER S ON S.ID = D.SUPPLIER_ID
        LEFT JOIN ARTICLE A ON A.ID = M.ARTICLE_ID
        WHERE M.LOT_ID > 0  -- leaves out documents without lines, for which IS_OURS and HEADING aren't null
          AND M.IS_OURS = 'T' AND M.SESPA_TRANSACTION_ID IS NULL AND M.HEADING IN (1, 4, 5, 10)
          AND (:DEL_TYPE_ID = 0 OR M.DEL_TYPE_ID = :DEL_TYPE_ID)
        GROUP BY 1
        INTO SUPPLIER_ID, LACKS_POSTCODE, LACKS_CODE
    DO
    BEGIN
        CONTRAGENT_NAME = (SELECT NAME FROM SUPPLIER WHERE ID = :SUPPLIER_ID);
        ISSUE_DESCRIPTION = 'Липсва пощенски код';
        IF (LACKS_POSTCODE = 1) THEN
            SUSPEND;
        ISSUE_DESCRIPTION = 'Липсва номер на лиценз';
        IF (LACKS_CODE = 1) THEN
            SUSPEND;
    END
    IF (TRADE_OBJECT_TYPE = 1) THEN
    BEGIN
        NOM_TYPE = 2;
        NOM_DESCRIPTION = 'Клиенти';
        SUPPLIER_ID = NULL;
        FOR SELECT CUSTOMER_ID, MAX(IIF(P_RECIPIENT_CODE = '', 1, 0)), MAX(IIF(P_RCPT_POSTCODE = '', 1, 0))
            FROM SP_SPR_SESPA_PERIOD_REPORT(:FROM_DATE, :TO_DATE, :DEL_TYPE_ID, :TRADE_OBJECT_TYPE)
            WHERE SESPA_TRANSACTION_ID IS NULL AND P_TRANSACTION_TYPE <> 0 AND CUSTOMER_ID > 1
            GROUP BY 1
            INTO CUSTOMER_ID, LACKS_CODE, LACKS_POSTCODE
        DO
        BEGIN
            CONTRAGENT_NAME = (SELECT NAME FROM CUSTOMER WHERE ID = :CUSTOMER_ID);
            ISSUE_DESCRIPTION = 'Липсва пощенски код';
            IF (LACKS_POSTCODE = 1) THEN
                SUSPEND;
            ISSUE_DESCRIPTION = 'Липсва номер на лиценз';
            IF (LACKS_CODE = 1) THEN
                SUSPEND;
        END
    END
    IF (NOT EXISTS (SELECT 1 FROM SESPA_SETTINGS WHERE SETTING_NAME = 'CompanyPostCode' AND TRIM(SETTING_DATA) <> '')) THEN
    BEGIN
        NOM_TYPE = 0;
        SUPPLIER_ID = NULL;
        CUSTOMER_ID = NULL;
        CONTRAGENT_NAME = (SELECT FIRST 1 NAME FROM COMPANY_DATA);
        ISSUE_DESCRIPTION = 'Липсва пощенски код на обекта';
        NOM_DESCRIPTION = 'Настройки СЕСПА';
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The lines of a goods receipt with the sale prices that they had before their first change.

SET TERM ^;

CREATE PROCEDURE SP_SPR_SKLADOVA_RAZPISKA1 (DELIVERY_ID INTEGER)
RETURNS (
    DELIVERY_ITEM_ID INTEGER, ARTICLE_ID INTEGER, ARTICLE_CYR_NAME TYPE OF COLUMN ARTICLE.CYR_NAME, NZOK_CODE VARCHAR(10), PARCEL_NO VARCHAR(50),
    EXPIRY_DATE DATE, SHELF_NAME VARCHAR(100), FACTOR INTEGER, PACKS DOUBLE PRECISION, SUPPLIER_UNIT_PRICE NUMERIC(18,4),
    SUPPLIER_DISCOUNT DOUBLE PRECISION, BUY_PRICE NUMERIC(18,4), SALE_PRICE NUMERIC(18,4))
AS
BEGIN
    FOR SELECT * FROM SP_SPR_SKLADOVA_RAZPISKA (:DELIVERY_ID)
        INTO DELIVERY_ITEM_ID, ARTICLE_ID, ARTICLE_CYR_NAME, NZOK_CODE, PARCEL_NO, EXPIRY_DATE, SHELF_NAME, FACTOR, PACKS,
             SUPPLIER_UNIT_PRICE, SUPPLIER_DISCOUNT, BUY_PRICE, SALE_PRICE DO
    BEGIN
        SELECT FIRST 1 OLD_SALE_PRICE FROM SALE_PRICE_COR_ITEM
        WHERE DELIVERY_ITEM_ID = :DELIVERY_ITEM_ID
        ORDER BY ID
        INTO SALE_PRICE;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- By how much suppliers have corrected, between two moments, the prices of goods that were gone by the day of
-- the correction; below 0 for a credit. Goods that were still there have the new price from that day on.

SET TERM ^;

CREATE PROCEDURE SP_SPR_CREDITS_OF_GONE (SINCE TIMESTAMP, UNTIL TIMESTAMP)
RETURNS (MADE_AT TIMESTAMP, ARTICLE_ID INTEGER, DELIVERY_TYPE_ID INTEGER, COST DOUBLE PRECISION, COST_NET DOUBLE PRECISION)
AS
    DECLARE WITH_VAT DOUBLE PRECISION;
BEGIN
    FOR SELECT H.DOCUMENT_DATE, L.ARTICLEID, D.DEL_TYPE_ID, 1 + IIF(D.IS_TAXED = 'T', COALESCE(L.VAT, 0), 0) / 100,
               I.DELTA_PRICE * 1E0 / COALESCE(M.FACTOR, 1) * (
                   SELECT -SUM(S.QUANTITY)
                   FROM STOCK_MOVE S
                   WHERE S.LOT_ID = L.ID AND S.MOVED_AT + 0 < CAST(H.DOCUMENT_DATE AS DATE)
                     AND (S.SOURCE IN (2, 4)
                          OR (S.SOURCE = 3 AND S.DOC_TYPE_ID NOT IN (1, 5, 6)  -- without what the supplier took back
                              AND NOT EXISTS (SELECT 1 FROM STORE_TRANSFER WHERE SRC_DOC_ID = S.DOC_ID))))
        FROM INV_COR H
        LEFT JOIN INV_COR_ITEM I ON I.INV_COR_ID = H.ID AND I.DELTA_PRICE <> 0
        LEFT JOIN SP_TRANSFERRED_LOTS(I.DELIVERY_ITEM_ID) P ON TRUE
        LEFT JOIN DELIVERY_ITEM L ON L.ID = P.PRESENT_LOT_ID
        LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = L.ARTICLEID AND M.IS_ATOMIC = 'T'
        WHERE H.DOCUMENT_DATE >= :SINCE AND H.DOCUMENT_DATE < :UNTIL AND L.ID IS NOT NULL
          AND NOT EXISTS (SELECT 1 FROM STORE_TRANSFER_ITEM WHERE DEST_DEL_ITEM_ID = I.DELIVERY_ITEM_ID)
        INTO MADE_AT, ARTICLE_ID, DELIVERY_TYPE_ID, WITH_VAT, COST
    DO
    BEGIN
        COST_NET = COST / IIF(FN_CHARGES_VAT(MADE_AT), WITH_VAT, 1);
        IF (COST <> 0) THEN
            SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The lines of sales and credit notes for which a supplier of consignment goods is owed money: those that a
-- report has settled, or for CONS_REPORT_ID -1 those that the next report will settle.
-- The next report takes the sales from START_DATE to END_DATE. It also takes off what customers have brought
-- back, or what was changed, of these sales and of those that were settled before: such goods are on the
-- shelf again, and are owed when they are sold anew.
-- Goods that went on to another store or article stay the
-- supplier's. LOT_ID is the lot that he has delivered.

SET TERM ^;

CREATE PROCEDURE SP_CONSIGN_LINES (START_DATE DATE, END_DATE DATE, SUPPLIER_ID INTEGER, CONS_REPORT_ID INTEGER)
RETURNS (LOT_ID INTEGER, SALE_ITEM_ID INTEGER, SALE_COR_ITEM_ID INTEGER, CHANGE_ID INTEGER,  -- a row has one of these three
         QUANTITY INTEGER)
AS
    DECLARE PRESENT_LOT_ID INTEGER;
BEGIN
    FOR SELECT L.ID, P.PRESENT_LOT_ID
        FROM DELIVERY D
        LEFT JOIN DELIVERY_ITEM L ON L.DELIVERY_ID = D.ID
        LEFT JOIN SP_TRANSFERRED_LOTS(L.ID) P ON TRUE
        WHERE D.DEL_TYPE_ID = 3 AND D.SUPPLIER_ID = :SUPPLIER_ID
          AND NOT EXISTS (SELECT 1 FROM STORE_TRANSFER_ITEM WHERE DEST_DEL_ITEM_ID = L.ID)
        INTO LOT_ID, PRESENT_LOT_ID
    DO
    BEGIN
        FOR SELECT I.ID, I.GIVEN_QUANTITY, COALESCE(I.CONSIGN_REPORT_ID, -1) REPORT_ID
            FROM SALE_ITEM I
            LEFT JOIN SALE S ON S.ID = I.SALE_ID
            WHERE I.DELIVERY_ITEM_ID = :PRESENT_LOT_ID
              AND (I.CONSIGN_REPORT_ID IS NOT NULL OR (COALESCE(I.SOLD_AT, S.SALE_DATE) >= :START_DATE
                                                       AND COALESCE(I.SOLD_AT, S.SALE_DATE) < :END_DATE + 1))
            AS CURSOR I
        DO
        BEGIN
            SALE_ITEM_ID = I.ID;
            QUANTITY = I.GIVEN_QUANTITY;
            IF (I.REPORT_ID = CONS_REPORT_ID) THEN
                SUSPEND;

            SALE_ITEM_ID = NULL;
            FOR SELECT ID, DELTA_QUANTITY
                FROM SALE_COR_ITEM
                WHERE SALE_ITEM_ID = :I.ID AND DELTA_QUANTITY <> 0 AND COALESCE(CONSIGN_REPORT_ID, -1) = :CONS_REPORT_ID
                INTO SALE_COR_ITEM_ID, QUANTITY
            DO
                SUSPEND;
            SALE_COR_ITEM_ID = NULL;
        END

        FOR SELECT ID, IIF(SETTLED_BY = :CONS_REPORT_ID, -QUANTITY, QUANTITY)
            FROM CONSIGN_CHANGE
            WHERE DELIVERY_ITEM_ID = :PRESENT_LOT_ID
              AND :CONS_REPORT_ID IN (SETTLED_BY, COALESCE(CONSIGN_REPORT_ID, -1))
            INTO CHANGE_ID, QUANTITY
        DO
            SUSPEND;
        CHANGE_ID = NULL;
    END
END^

SET TERM ;^
COMMIT;
-- Links articles with products of the shared list: 1 by the fund's code, 2 by barcodes. A pair is linked only
-- if neither of the two has a link or another match.

SET TERM ^;

CREATE PROCEDURE SP_UPL_SAVE_AUTOMATCHING (MATCH_TYPE INTEGER)
RETURNS (ACOUNT INTEGER)
AS
    DECLARE ARTICLE_ID INTEGER;
    DECLARE UPC VARCHAR(50);
BEGIN
    ACOUNT = 0;
    FOR WITH PAIR AS (
            SELECT N.ID ARTICLE_ID, P.UPC
            FROM UPL_PRODUCT P
            JOIN ARTICLE_NZOK N ON N.NZOK_CODE = P.NHIF_CODE
            WHERE :MATCH_TYPE = 1 AND P.NHIF_CODE <> '' AND P.IS_ACTIVE = 'T'
            UNION
            SELECT A.ID, P.UPC
            FROM (SELECT UPC, BARCODE1 BARCODE FROM UPL_PRODUCT WHERE IS_ACTIVE = 'T' AND BARCODE1 <> ''
                  UNION
                  SELECT UPC, BARCODE2 FROM UPL_PRODUCT WHERE IS_ACTIVE = 'T' AND BARCODE2 <> '') P
            JOIN ARTICLE A ON A.BARCODE1 = P.BARCODE OR A.BARCODE2 = P.BARCODE
            WHERE :MATCH_TYPE = 2
        ), FREE_PAIR AS (
            SELECT R.ARTICLE_ID, R.UPC,
                   COUNT(*) OVER (PARTITION BY R.ARTICLE_ID) PRODUCTS, COUNT(*) OVER (PARTITION BY R.UPC) ARTICLES
            FROM PAIR R
            JOIN ARTICLE A ON A.ID = R.ARTICLE_ID AND A.IS_SALABLE = 'T'
            LEFT JOIN ARTICLE_INFO I ON I.ID = R.ARTICLE_ID
            WHERE I.UPC IS NULL AND NOT EXISTS (SELECT 1 FROM ARTICLE_INFO T WHERE T.UPC = R.UPC)
        )
        SELECT ARTICLE_ID, UPC FROM FREE_PAIR WHERE PRODUCTS = 1 AND ARTICLES = 1
        ORDER BY ARTICLE_ID
        INTO ARTICLE_ID, UPC
    DO
    BEGIN
        EXECUTE PROCEDURE SP_UPL_REG_UPC (ARTICLE_ID, UPC);
        ACOUNT = ACOUNT + 1;
    END
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The expiry date that a batch has on the shelf; if it has several, the one
-- nearest to the entered date. Null when no other lot of the batch is left,
-- or none has a date. Numbers like "1" or "-" name no batch (FN_NAMED_BATCH).

SET TERM ^;

CREATE FUNCTION FN_KNOWN_EXPIRY (ARTICLE_ID INTEGER, PARCEL_NO VARCHAR(50), EXCEPT_LOT_ID INTEGER, ENTERED DATE)
RETURNS DATE
AS
BEGIN
    RETURN (SELECT FIRST 1 EXPIRY_DATE
            FROM PARCEL P
            WHERE ARTICLE_ID = :ARTICLE_ID AND BATCH = FN_NAMED_BATCH(:PARCEL_NO) AND EXPIRY_DATE IS NOT NULL
              AND EXISTS (SELECT 1 FROM DELIVERY_ITEM
                          WHERE PARCEL_ID = P.ID AND QUANTITY_LEFT > 0 AND ID IS DISTINCT FROM :EXCEPT_LOT_ID)
            ORDER BY ABS(EXPIRY_DATE - :ENTERED), ID);
END^

SET TERM ;^
COMMIT;
-- Whether two parcels of an article are of one batch, however their numbers were typed. Goods without a number of their own ("1",
-- "-") are told apart by their expiry, of which packs and many files name only the month.

SET TERM ^;

CREATE FUNCTION FN_IS_SAME_BATCH (PARCEL_NO VARCHAR(50), EXPIRY_DATE DATE, OTHER_NO VARCHAR(50), OTHER_EXPIRY DATE)
RETURNS BOOLEAN DETERMINISTIC
AS
BEGIN
    RETURN FN_BATCH(PARCEL_NO) IS NOT DISTINCT FROM FN_BATCH(OTHER_NO)
           AND (FN_NAMED_BATCH(PARCEL_NO) IS NOT NULL
                OR COALESCE(DATEDIFF(MONTH FROM EXPIRY_DATE TO OTHER_EXPIRY) = 0, EXPIRY_DATE IS NOT DISTINCT FROM OTHER_EXPIRY));
END^

SET TERM ;^
COMMIT;
-- The articles of which more is in stock than was sold since a day, less what came back; in all stores (0),
-- for free sale (1) or for the fund (2); of one group or, for null, of all. Quantities are packs. The surplus
-- is valued at the mean buy price of the stock.

SET TERM ^;

CREATE PROCEDURE SP_SPR_SVRYHNALI4NOSTI (ADATE DATE, ADEL_TYPE_ID INTEGER, AGROUP_ID INTEGER)
RETURNS (
    ARTICLE_ID INTEGER, ARTICLE_NAME VARCHAR(200), ARTICLE_CYR_NAME VARCHAR(200), NZOK_CODE VARCHAR(10), GROUP_ID INTEGER,
    SHELF VARCHAR(200), SHELF_ID INTEGER, QUANTITY_LEFT DOUBLE PRECISION, GIVEN_QUANTITY DOUBLE PRECISION,
    SUM_DELIVERY_PRICE DOUBLE PRECISION, SUM_SALE_PRICE DOUBLE PRECISION, QUANTITY_EXTRA DOUBLE PRECISION,
    SUM_PRICE_EXTRA DOUBLE PRECISION)
AS
BEGIN
    FOR SELECT A.ID, A.NAME, A.CYR_NAME, Z.NZOK_CODE, A.GROUP_ID, S.NAME, S.ID, T.UNITS / COALESCE(M.FACTOR, 1),
               T.SOLD / COALESCE(M.FACTOR, 1), T.COST / COALESCE(M.FACTOR, 1), T.WORTH / COALESCE(M.FACTOR, 1)
        FROM (SELECT ARTICLE_ID, SUM(UNITS) * 1E0 UNITS, MAXVALUE(SUM(SOLD), 0) * 1E0 SOLD, SUM(UNITS * BUY_PRICE) * 1E0 COST,
                     SUM(UNITS * SALE_PRICE) * 1E0 WORTH
              FROM (SELECT G.ID ARTICLE_ID, (SELECT DEL_TYPE_ID FROM DELIVERY WHERE ID = L.DELIVERY_ID) STORE, L.QUANTITY_LEFT UNITS,
                           0 SOLD, L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(CURRENT_DATE, L.ID)) BUY_PRICE, L.SALE_PRICE
                    FROM ARTICLE G
                    JOIN DELIVERY_ITEM L ON L.ARTICLEID = G.ID + 0 AND L.QUANTITY_LEFT > 0
                    WHERE :AGROUP_ID IS NULL OR G.GROUP_ID = :AGROUP_ID
                    UNION ALL
                    SELECT ARTICLE_ID, DEL_TYPE_ID, 0, -QUANTITY, 0, 0
                    FROM STOCK_MOVE
                    WHERE MOVED_AT >= :ADATE AND SOURCE IN (2, 4))
              WHERE :ADEL_TYPE_ID IN (0, IIF(STORE = 2, 2, 1))
              GROUP BY ARTICLE_ID
              HAVING SUM(UNITS) > MAXVALUE(SUM(SOLD), 0)) T
        LEFT JOIN ARTICLE A ON A.ID = T.ARTICLE_ID
        LEFT JOIN ARTICLE_NZOK Z ON Z.ID = A.ID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        LEFT JOIN SHELF S ON S.ID = IIF(:ADEL_TYPE_ID = 2, Z.NZOK_SHELF_ID, A.SHELF_ID)
        INTO ARTICLE_ID, ARTICLE_NAME, ARTICLE_CYR_NAME, NZOK_CODE, GROUP_ID, SHELF, SHELF_ID, QUANTITY_LEFT, GIVEN_QUANTITY,
             SUM_DELIVERY_PRICE, SUM_SALE_PRICE
    DO
    BEGIN
        QUANTITY_EXTRA = QUANTITY_LEFT - GIVEN_QUANTITY;
        SUM_PRICE_EXTRA = SUM_DELIVERY_PRICE * QUANTITY_EXTRA / QUANTITY_LEFT;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The lots in stock that expire by a day, or that have fewer than AMIN_DAYS left on it; of one producer or,
-- for null, of all.

SET TERM ^;

CREATE PROCEDURE SP_SPR_SROK_NA_GODNOST (AEXPIRY_DATE DATE, AMIN_DAYS INTEGER, PRODUCER_ID INTEGER)
RETURNS (
    ARTICLE_ID INTEGER, ARTICLE_NAME VARCHAR(200), ARTICLE_GROUP_ID INTEGER, ARTICLE_IS_SALABLE CHAR(1), PARCEL_NO VARCHAR(50),
    PARCEL_EXPIRY_DATE DATE, DELIVERY_TYPE_ID INTEGER, SUPPLIER_NAME VARCHAR(200), PACKS DOUBLE PRECISION,
    SALE_PRICE NUMERIC(18,4), SUMA_POKUPNI_CENI DOUBLE PRECISION, SUMA_PRODAVNI_CENI DOUBLE PRECISION)
AS
    DECLARE BUY_PRICE NUMERIC(18,4);
BEGIN
    FOR SELECT A.ID, A.CYR_NAME, A.GROUP_ID, COALESCE(A.IS_SALABLE, 'F'), L.PARCEL_NO, L.EXPIRY_DATE, D.DEL_TYPE_ID, S.NAME,
               L.QUANTITY_LEFT * 1E0 / COALESCE(M.FACTOR, 1), L.SALE_PRICE,
               L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(CURRENT_DATE, L.ID))
        FROM (SELECT I.*, P.PARCEL_NO, P.EXPIRY_DATE
              FROM DELIVERY_ITEM I
              JOIN PARCEL P ON P.ID = I.PARCEL_ID + 0
              WHERE I.QUANTITY_LEFT > 0 AND P.EXPIRY_DATE < :AEXPIRY_DATE + MAXVALUE(:AMIN_DAYS, 1)) L
        LEFT JOIN ARTICLE A ON A.ID = L.ARTICLEID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
        WHERE (:PRODUCER_ID IS NULL OR A.PRODUCER_ID = :PRODUCER_ID)
        INTO ARTICLE_ID, ARTICLE_NAME, ARTICLE_GROUP_ID, ARTICLE_IS_SALABLE, PARCEL_NO, PARCEL_EXPIRY_DATE, DELIVERY_TYPE_ID,
             SUPPLIER_NAME, PACKS, SALE_PRICE, BUY_PRICE
    DO
    BEGIN
        SUMA_POKUPNI_CENI = PACKS * BUY_PRICE;
        SUMA_PRODAVNI_CENI = PACKS * SALE_PRICE;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The overall balance as lines of HTML: the stock before and after a period, and what moved it in between,
-- for both stores. The stock before has the prices of the day before, so that a period begins with the sums
-- by which the last one ended. All else has the prices at the period's end; what prices have changed stands
-- with the corrections.

SET TERM ^;

CREATE PROCEDURE SP_SPR_OVERALL_BALANCE (FROM_DATE TIMESTAMP, TO_DATE TIMESTAMP)
RETURNS (ARES VARCHAR(4000))
AS
DECLARE FUNCTION DAY_TEXT (MOMENT TIMESTAMP) RETURNS VARCHAR(10) AS
BEGIN
    RETURN LPAD(EXTRACT(DAY FROM MOMENT), 2, '0') || '.' || LPAD(EXTRACT(MONTH FROM MOMENT), 2, '0') || '.'
           || EXTRACT(YEAR FROM MOMENT);
END
DECLARE FUNCTION CELL (AMOUNT DOUBLE PRECISION) RETURNS VARCHAR(60) AS
BEGIN
    -- Half a stotinka is rounded up, whatever the order of the sum has left in its last digits.
    RETURN '<td align="right">' || REPLACE(CAST(CAST(COALESCE(AMOUNT, 0) AS NUMERIC(18,4)) AS NUMERIC(18,2)), '.', ',') || '</td>';
END
BEGIN
    ARES = '<h3>Общ баланс от ' || DAY_TEXT(FROM_DATE) || ' до ' || DAY_TEXT(TO_DATE) || ' г., в лева с ДДС</h3>'
           || '<table width="100%" border="1" cellspacing="0" cellpadding="4" style="border-collapse: collapse">'
           || '<tr><th rowspan="2"></th><th colspan="2">Свободна продажба</th><th colspan="2">НЗОК</th></tr>'
           || '<tr><th>покупни цени</th><th>продажни цени</th><th>покупни цени</th><th>продажни цени</th></tr>';
    SUSPEND;

    -- The present stock is added to both ends of the period. Movements after an end are taken off it again.
    FOR WITH MOVED AS (SELECT LOT_ID, SUM(QUANTITY) QUANTITY, IIF(MOVED_AT > :TO_DATE, -1, SOURCE) KIND
                       FROM STOCK_MOVE
                       WHERE MOVED_AT >= :FROM_DATE
                       GROUP BY 1, 3
                       UNION ALL
                       SELECT ID, QUANTITY_LEFT, 0 FROM DELIVERY_ITEM WHERE QUANTITY_LEFT <> 0),
             WORTH AS (SELECT M.KIND, D.DEL_TYPE_ID = 2 IS_FUND,
                              SUM(M.QUANTITY * 1e0 / COALESCE(U.FACTOR, 1)
                                  * (L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(:TO_DATE, L.ID)))) BOUGHT,
                              SUM(M.QUANTITY * 1e0 / COALESCE(U.FACTOR, 1)
                                  * (SELECT DEL_ITEM_SALE_PRICE FROM SP_GET_DI_SALE_PRICE(L.ID, :TO_DATE))) SOLD,
                              SUM(M.QUANTITY * 1e0 / COALESCE(U.FACTOR, 1)
                                  * (L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(:FROM_DATE - 1, L.ID)))) BOUGHT_BEFORE,
                              SUM(M.QUANTITY * 1e0 / COALESCE(U.FACTOR, 1)
                                  * (SELECT DEL_ITEM_SALE_PRICE FROM SP_GET_DI_SALE_PRICE(L.ID, DATEADD(-1 MILLISECOND TO :FROM_DATE)))) SOLD_BEFORE
                       FROM MOVED M
                       LEFT JOIN DELIVERY_ITEM L ON L.ID = M.LOT_ID
                       LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                       LEFT JOIN MEASURE U ON U.ARTICLE_ID = L.ARTICLEID AND U.IS_ATOMIC = 'T'
                       GROUP BY 1, 2),
             LINES (PLACE, CAPTION) AS (SELECT 0, '<b>Наличност в началото</b>' FROM RDB$DATABASE
                                        UNION ALL SELECT 1, 'Доставки' FROM RDB$DATABASE
                                        UNION ALL SELECT 2, 'Продажби' FROM RDB$DATABASE
                                        UNION ALL SELECT 3, 'Протоколи и корекции' FROM RDB$DATABASE
                                        UNION ALL SELECT 4, 'Върнати от клиенти' FROM RDB$DATABASE
                                        UNION ALL SELECT 5, '<b>Наличност в края</b>' FROM RDB$DATABASE),
             SHARES AS (SELECT N.PLACE, N.CAPTION, W.IS_FUND, W.BOUGHT, W.SOLD, W.BOUGHT - W.BOUGHT_BEFORE BUY_CHANGE,
                               W.SOLD - W.SOLD_BEFORE SALE_CHANGE,
                               -- Whether the change of prices is taken off (the
                               -- stock before) or added (the corrections).
                               DECODE(N.PLACE, 0, -1, 3, 1, 0) * IIF(W.KIND = 0, 1, -1) CHANGED,
                               CASE WHEN N.PLACE BETWEEN 1 AND 4 THEN IIF(W.KIND = N.PLACE, 1, 0)
                                    WHEN W.KIND = 0 THEN 1
                                    WHEN W.KIND = -1 OR N.PLACE = 0 THEN -1
                                    ELSE 0 END SHARE
                        FROM WORTH W
                        LEFT JOIN LINES N ON TRUE)
        SELECT '<tr><td>' || TRIM(CAPTION) || '</td>'
               || CELL(SUM(IIF(IS_FUND, 0, SHARE * BOUGHT + CHANGED * BUY_CHANGE)))
               || CELL(SUM(IIF(IS_FUND, 0, SHARE * SOLD + CHANGED * SALE_CHANGE)))
               || CELL(SUM(IIF(IS_FUND, SHARE * BOUGHT + CHANGED * BUY_CHANGE, 0)))
               || CELL(SUM(IIF(IS_FUND, SHARE * SOLD + CHANGED * SALE_CHANGE, 0))) || '</tr>'
        FROM SHARES
        GROUP BY PLACE, CAPTION
        ORDER BY PLACE
        INTO ARES
    DO
        SUSPEND;

    ARES = '</table>';
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The articles that have run out, each with its newest lot: in free sale, to which consignment belongs, or
-- for the fund.

SET TERM ^;

CREATE PROCEDURE SP_SPR_NUL_NALICH_PO_STOKI RETURNS (
    ARTICLE_ID INTEGER, ARTICLE_CYR_NAME VARCHAR(200), ANZOK_NZOK_CODE VARCHAR(10), ARTICLE_GROUP_ID INTEGER,
    ARTICLE_IS_SALABLE CHAR(1), SHELF_ID INTEGER, SHELF_NAME VARCHAR(200), DELIVERY_TYPE_ID INTEGER, DELIVERY_DEL_DATE TIMESTAMP,
    DELIVERY_INVOICE_NO VARCHAR(50), SUPPLIER_NAME VARCHAR(200), BUY_PRICE NUMERIC(18,4), SALE_PRICE NUMERIC(18,4))
AS
BEGIN
    FOR SELECT A.ID, A.CYR_NAME, Z.NZOK_CODE, A.GROUP_ID, COALESCE(A.IS_SALABLE, 'F'), S.ID, S.NAME, D.DEL_TYPE_ID, D.DEL_DATE,
               D.INVOICE_NO, U.NAME,
               L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(CURRENT_DATE, L.ID)), L.SALE_PRICE
        FROM (SELECT MAX(L.ID) ID
              FROM DELIVERY_ITEM L
              LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
              GROUP BY L.ARTICLEID + 0, IIF(D.DEL_TYPE_ID = 2, 2, 1)
              HAVING SUM(L.QUANTITY_LEFT) <= 0) NEWEST
        LEFT JOIN DELIVERY_ITEM L ON L.ID = NEWEST.ID
        LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        LEFT JOIN SUPPLIER U ON U.ID = D.SUPPLIER_ID
        LEFT JOIN ARTICLE A ON A.ID = L.ARTICLEID
        LEFT JOIN ARTICLE_NZOK Z ON Z.ID = A.ID
        LEFT JOIN SHELF S ON S.ID = IIF(D.DEL_TYPE_ID = 2, Z.NZOK_SHELF_ID, A.SHELF_ID)
        INTO ARTICLE_ID, ARTICLE_CYR_NAME, ANZOK_NZOK_CODE, ARTICLE_GROUP_ID, ARTICLE_IS_SALABLE, SHELF_ID, SHELF_NAME,
             DELIVERY_TYPE_ID, DELIVERY_DEL_DATE, DELIVERY_INVOICE_NO, SUPPLIER_NAME, BUY_PRICE, SALE_PRICE
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The differences that an inventory has found. Without an INV_COR_ID: those of all inventories in a period,
-- whose END_DATE is the first day after it, and also shortages, write-offs and samples. The last two can be
-- left out by HIDE_DISCHARGES_AND_REJECTS.
-- Only inventories know what was left and what was found. Prices are those of the document's day. A quick
-- inventory lasts for days, so each of its lines belongs to the day of its count.

SET TERM ^;

CREATE PROCEDURE SP_SPR_INVENTORIZATION (INV_COR_ID INTEGER, START_DATE DATE, END_DATE DATE, HIDE_DISCHARGES_AND_REJECTS CHAR(1))
RETURNS (
    ARTICLE_ID INTEGER, ARTICLE_CYR_NAME TYPE OF COLUMN ARTICLE.CYR_NAME, PARCEL_NO VARCHAR(50), EXPIRY_DATE DATE,
    DEL_TYPE_NAME VARCHAR(100), PACKS_LEFT DOUBLE PRECISION, PACKS_FOUND DOUBLE PRECISION, PACKS_DELTA DOUBLE PRECISION,
    BUY_PRICE NUMERIC(18,4), SALE_PRICE NUMERIC(18,4), BUY_DELTA DOUBLE PRECISION, SALE_DELTA DOUBLE PRECISION,
    DOCUMENT_TYPE_ID INTEGER, DOCUMENT_NO INTEGER, DOCUMENT_DATE TIMESTAMP)
AS
    DECLARE PROTOCOL_ID INTEGER;
    DECLARE PROTOCOL_DATE TIMESTAMP;
BEGIN
    FOR SELECT ID, DOCUMENT_TYPE_ID, DOCUMENT_NO, DOCUMENT_DATE
        FROM INV_COR
        WHERE ID = :INV_COR_ID
           OR ((DOCUMENT_DATE >= :START_DATE AND DOCUMENT_DATE < :END_DATE
                OR ID IN (SELECT INV_COR_ID FROM INV_COR_ITEM WHERE COUNTED_AT >= :START_DATE AND COUNTED_AT < :END_DATE))
               AND (DOCUMENT_TYPE_ID + 0 IN (2, 12, 13, 14, 17, 18)
                    OR (DOCUMENT_TYPE_ID + 0 IN (3, 4, 7, 8) AND :HIDE_DISCHARGES_AND_REJECTS = 'F')))
        INTO PROTOCOL_ID, DOCUMENT_TYPE_ID, DOCUMENT_NO, PROTOCOL_DATE
    DO
        FOR SELECT A.ID, A.CYR_NAME, P.PARCEL_NO, P.EXPIRY_DATE, T.NAME, I.OLD_QUANTITY_LEFT * 1E0 / COALESCE(M.FACTOR, 1),
                   I.QUANTITY * 1E0 / COALESCE(M.FACTOR, 1), COALESCE(I.COUNTED_AT, :PROTOCOL_DATE), L.BUY_PRICE + C.DELTA_PRICE, S.DEL_ITEM_SALE_PRICE
            FROM INV_COR_ITEM I
            LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
            LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
            LEFT JOIN N_DELIVERY_TYPE T ON T.ID = D.DEL_TYPE_ID
            LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
            LEFT JOIN ARTICLE A ON A.ID = L.ARTICLEID
            LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
            LEFT JOIN SP_SPR_ARTICLE_PRICE_COR(COALESCE(I.COUNTED_AT, :PROTOCOL_DATE), L.ID) C ON TRUE
            LEFT JOIN SP_GET_DI_SALE_PRICE(L.ID, COALESCE(I.COUNTED_AT, :PROTOCOL_DATE)) S ON TRUE
            WHERE I.INV_COR_ID = :PROTOCOL_ID
              AND (:INV_COR_ID IS NOT NULL OR (COALESCE(I.COUNTED_AT, :PROTOCOL_DATE) >= :START_DATE
                                               AND COALESCE(I.COUNTED_AT, :PROTOCOL_DATE) < :END_DATE))
            INTO ARTICLE_ID, ARTICLE_CYR_NAME, PARCEL_NO, EXPIRY_DATE, DEL_TYPE_NAME, PACKS_LEFT, PACKS_DELTA, DOCUMENT_DATE,
                 BUY_PRICE, SALE_PRICE
        DO
        BEGIN
            PACKS_FOUND = PACKS_LEFT + PACKS_DELTA;
            BUY_DELTA = PACKS_DELTA * BUY_PRICE;
            SALE_DELTA = PACKS_DELTA * SALE_PRICE;
            SUSPEND;
        END
END^

SET TERM ;^
COMMIT;
-- The documents of the internal turnover between two moments, at buy prices:
-- deliveries from the pharmacy's own firm or from another of its stores
-- (DOC_TYPE 1), and protocols (2). 0 stands for any supplier or customer.

SET TERM ^;

CREATE PROCEDURE SP_SPR_INNER_MOVEMENT (
    ASTART_DATE TIMESTAMP, AEND_DATE TIMESTAMP, ASHOW_DELIVERIES CHAR(1), ASHOW_DISCHARGES CHAR(1), ASUPPLIER_ID INTEGER,
    ACUSTOMER_ID INTEGER)
RETURNS (
    DOC_TYPE INTEGER, DOCUMENT_NO INTEGER, DOCUMENT_DATE TIMESTAMP, SUPPLIER_ID INTEGER, CUSTOMER_ID INTEGER,
    DELIVERY_TYPE_ID INTEGER, AMOUNT NUMERIC(18,2))
AS
BEGIN
    FOR SELECT IIF(M.SOURCE = 1, 1, 2), MAX(COALESCE(D.DOCUMENT_NO, C.DOCUMENT_NO)), MAX(M.MOVED_AT), MAX(D.SUPPLIER_ID),
               MAX(C.CUSTOMER_ID), MIN(M.DEL_TYPE_ID),
               SUM(IIF(M.SOURCE = 1, 1, -1) * (L.BUY_PRICE + (
                       SELECT DELTA_PRICE
                       FROM SP_SPR_ARTICLE_PRICE_COR(M.MOVED_AT, IIF(M.SOURCE <> 1, L.ID, (  -- a delivery keeps its prices
                           SELECT MAX(SRC_DEL_ITEM_ID) FROM STORE_TRANSFER_ITEM WHERE DEST_DEL_ITEM_ID = L.ID)))))
                   * 1E0 * M.QUANTITY / COALESCE(U.FACTOR, 1))
        FROM (SELECT *
              FROM STOCK_MOVE
              WHERE MOVED_AT BETWEEN :ASTART_DATE AND :AEND_DATE
                AND ((SOURCE = 1 AND :ASHOW_DELIVERIES = 'T')
                     OR (SOURCE = 3 AND DOC_TYPE_ID + 0 IN (10, 11) AND :ASHOW_DISCHARGES = 'T'))) M
        LEFT JOIN DELIVERY D ON D.ID = IIF(M.SOURCE = 1, M.DOC_ID, NULL)
        LEFT JOIN INV_COR C ON C.ID = IIF(M.SOURCE = 3, M.DOC_ID, NULL)
        LEFT JOIN DELIVERY_ITEM L ON L.ID = M.LOT_ID
        LEFT JOIN MEASURE U ON U.ARTICLE_ID = M.ARTICLE_ID AND U.IS_ATOMIC = 'T'
        WHERE IIF(M.SOURCE = 1,
                  ((SELECT IS_OWN_FIRM FROM DELIVERY_SENDER WHERE ID = D.ID)
                   OR EXISTS (SELECT 1 FROM STORE_TRANSFER WHERE DEST_DOC_ID = D.ID)) AND :ASUPPLIER_ID IN (0, D.SUPPLIER_ID),
                  :ACUSTOMER_ID IN (0, C.CUSTOMER_ID))
        GROUP BY M.SOURCE, M.DOC_ID
        INTO DOC_TYPE, DOCUMENT_NO, DOCUMENT_DATE, SUPPLIER_ID, CUSTOMER_ID, DELIVERY_TYPE_ID, AMOUNT
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- What a customer pays for a protocol. Its invoice tells it. Without an invoice it is the sum of the lots'
-- buy prices, with the corrections up to the protocol's day, rounded for each article. Always one row.

SET TERM ^;

CREATE PROCEDURE SP_INV_COR_TOTAL (INV_COR_ID INTEGER)
RETURNS (TOTAL NUMERIC(18,2))
AS
BEGIN
    TOTAL = (SELECT TOTAL FROM INV_COR_INVOICE WHERE ID = :INV_COR_ID);
    IF (TOTAL IS NULL) THEN
        SELECT COALESCE(SUM(LINE_TOTAL), 0)
        FROM (SELECT ROUND(SUM(-I.QUANTITY * COALESCE(ROUND(L.BUY_PRICE, 2) + NULLIF(C.DELTA_PRICE, 0), L.BUY_PRICE))
                           / COALESCE(M.FACTOR, 1), 2) LINE_TOTAL
              FROM INV_COR H
              INNER JOIN INV_COR_ITEM I ON I.INV_COR_ID = H.ID
              INNER JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
              LEFT JOIN MEASURE M ON M.ARTICLE_ID = L.ARTICLEID AND M.IS_ATOMIC = 'T'
              LEFT JOIN SP_SPR_ARTICLE_PRICE_COR(H.DOCUMENT_DATE, L.ID) C ON TRUE
              WHERE H.ID = :INV_COR_ID
              GROUP BY L.ARTICLEID, M.FACTOR)
        INTO TOTAL;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- What a pack of an article cost for free sale (1) or for the fund (2), and the name of the supplier. It is
-- the last purchase, or with USE_BEST_DELIVERY_PRICES the cheapest one of a period, whose ends may be null.
-- Goods that came free aren't taken for the cheapest.

SET TERM ^;

CREATE PROCEDURE SP_GET_LAST_ARTICLE_DEL_ITEM (
    ARTICLE_ID INTEGER, DELIVERY_TYPE_ID INTEGER, USE_BEST_DELIVERY_PRICES CHAR(1), BEST_PRICES_START_DATE TIMESTAMP,
    BEST_PRICES_END_DATE TIMESTAMP)
RETURNS (BUY_PRICE NUMERIC(18,4), SUPPLIER_NAME TYPE OF COLUMN SUPPLIER.NAME)
AS
    DECLARE LOT_ID INTEGER;
    DECLARE UNTIL TIMESTAMP;
BEGIN
    IF (USE_BEST_DELIVERY_PRICES = 'T') THEN
    BEGIN
        UNTIL = IIF(CAST(BEST_PRICES_END_DATE AS TIME) = TIME '00:00', BEST_PRICES_END_DATE + 1, BEST_PRICES_END_DATE);
        SELECT FIRST 1 PRICE, ID
        FROM (SELECT L.ID, D.DEL_DATE, L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(CURRENT_DATE, L.ID)) PRICE
              FROM DELIVERY_ITEM L
              LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
              WHERE L.ARTICLEID = :ARTICLE_ID AND IIF(D.DEL_TYPE_ID = 2, 2, 1) = :DELIVERY_TYPE_ID
                AND (:BEST_PRICES_START_DATE IS NULL OR D.DEL_DATE >= :BEST_PRICES_START_DATE)
                AND (:UNTIL IS NULL OR D.DEL_DATE < :UNTIL))
        WHERE PRICE > 0
        ORDER BY PRICE, DEL_DATE DESC, ID DESC
        INTO BUY_PRICE, LOT_ID;
    END
    ELSE
    BEGIN
        SELECT FIRST 1 L.ID, L.BUY_PRICE
        FROM DELIVERY_ITEM L
        LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        WHERE L.ARTICLEID = :ARTICLE_ID AND IIF(D.DEL_TYPE_ID = 2, 2, 1) = :DELIVERY_TYPE_ID
        ORDER BY D.DEL_DATE DESC, L.ID DESC
        INTO LOT_ID, BUY_PRICE;
        BUY_PRICE = BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(CURRENT_DATE, :LOT_ID));
    END
    LOT_ID = FN_FIRST_LOT(LOT_ID);
    SELECT SUPPLIER_NAME FROM LOT WHERE ID = :LOT_ID INTO SUPPLIER_NAME;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- A supplier's documents of a period, both days included, with what was paid for each
-- and what is still owed: deliveries, their corrections, returns from consignment,
-- and his credit notes, which are below 0. ORIG_ columns name the delivery that is
-- corrected. Supplier -1 stands for all producers, with their compensations.
-- A delivery without days for paying was paid on the spot, unless payments say otherwise. Consignment goods
-- are owed when they are sold, from whatever store: those sold up to AT_DATE (null: today), at the prices of
-- that day. Goods that go back to the consignor were never owed. Goods from the pharmacy's own firm aren't
-- owed either; such documents appear only if something was paid for them.

SET TERM ^;

CREATE PROCEDURE SP_DELIVERY_DOCS_PAYMENT (START_DATE DATE, END_DATE DATE, SUPPLIER_ID INTEGER, AT_DATE DATE = NULL)
RETURNS (
    DOCUMENT_ID INTEGER, DOCUMENT_TYPE_ID INTEGER, DOCUMENT_TYPE_NAME VARCHAR(100), DOCUMENT_NO INTEGER, DOCUMENT_DATE DATE,
    INVOICE_NO VARCHAR(50), DEL_TYPE_ID INTEGER, N_DELIVERY_TYPE VARCHAR(100), PAYMENT_DATE DATE, DEL_PAYMENT_TYPE_ID INTEGER,
    REMARK VARCHAR(2000), PAID NUMERIC(18,4), NOT_PAID NUMERIC(18,4),
    ORIG_DOCUMENT_ID INTEGER, ORIG_DOCUMENT_NO INTEGER, ORIG_INVOICE_NO VARCHAR(50))
AS
    DECLARE TOTAL NUMERIC(18,4);
BEGIN
    AT_DATE = COALESCE(AT_DATE, CURRENT_DATE);
    FOR SELECT ID, 1, 'Складова разписка', DOCUMENT_NO, DEL_DATE, INVOICE_NO, DEL_TYPE_ID, PAYMENT_DATE, DEL_PAYMENT_TYPE_ID,
               REMARK, IIF(DEL_TYPE_ID <> 3, TOTAL_BUY_PRICE, (
                   SELECT SUM(CAST((SELECT -SUM(S.QUANTITY)
                                    FROM SP_TRANSFERRED_LOTS(L.ID) P
                                    LEFT JOIN STOCK_MOVE S ON S.LOT_ID = P.PRESENT_LOT_ID AND S.SOURCE IN (2, 4)
                                                           AND S.MOVED_AT + 0 < :AT_DATE + 1)
                                   * CAST(L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(:AT_DATE, L.ID))
                                          AS DOUBLE PRECISION)
                                   / M.FACTOR AS NUMERIC(18,2)))
                   FROM DELIVERY_ITEM L
                   JOIN MEASURE M ON M.ARTICLE_ID = L.ARTICLEID AND M.IS_ATOMIC = 'T'
                   WHERE L.DELIVERY_ID = DELIVERY.ID
                     AND NOT EXISTS (SELECT 1 FROM STORE_TRANSFER_ITEM WHERE DEST_DEL_ITEM_ID = L.ID))), NULL, NULL, NULL
        FROM DELIVERY
        WHERE SUPPLIER_ID = :SUPPLIER_ID AND DEL_DATE >= :START_DATE AND DEL_DATE < :END_DATE + 1

        UNION ALL
        SELECT C.ID, 2, (SELECT NAME FROM N_INV_COR_TYPE WHERE ID = C.DOCUMENT_TYPE_ID), C.DOCUMENT_NO, C.DOCUMENT_DATE,
               C.INVOICE_NO, D.DEL_TYPE_ID, D.PAYMENT_DATE, COALESCE(C.DEL_PAYMENT_TYPE_ID, D.DEL_PAYMENT_TYPE_ID),
               C.REMARK, (SELECT SUM(AMOUNT) FROM SP_SPR_KOR_SKLAD_RAZPISKA (C.ID)), D.ID, D.DOCUMENT_NO, D.INVOICE_NO
        FROM INV_COR C
        JOIN DELIVERY D ON D.ID = C.DELIVERY_ID
        WHERE C.DOCUMENT_TYPE_ID IN (1, 5, 6) AND D.SUPPLIER_ID = :SUPPLIER_ID AND D.DEL_TYPE_ID <> 3
          AND C.DOCUMENT_DATE >= :START_DATE AND C.DOCUMENT_DATE < :END_DATE + 1

        UNION ALL
        SELECT ID, 3, 'Кредитно известие', DOCUMENT_NO, CAST(DOCUMENT_DATE AS TIMESTAMP), INVOICE_NO, DEL_TYPE_ID, DOCUMENT_DATE,
               DEL_PAYMENT_TYPE_ID, NOTE, -AMOUNT, NULL, NULL, NULL
        FROM SUPPLIER_INV_COR
        WHERE SUPPLIER_ID = :SUPPLIER_ID AND DOCUMENT_DATE BETWEEN :START_DATE AND :END_DATE

        UNION ALL
        SELECT C.ID, 4, 'Компенсация', C.DOCUMENT_NO, CAST(C.DOCUMENT_DATE AS TIMESTAMP), C.INVOICE_NO, C.DEL_TYPE_ID,
               C.DOCUMENT_DATE, C.DEL_PAYMENT_TYPE_ID, P.NAME || COALESCE(': ' || NULLIF(C.NOTE, ''), ''), -C.AMOUNT,
               NULL, NULL, NULL
        FROM PRODUCER_COMPENSATION C
        JOIN PRODUCER P ON P.ID = C.PRODUCER_ID
        WHERE :SUPPLIER_ID = -1 AND C.DOCUMENT_DATE BETWEEN :START_DATE AND :END_DATE

        INTO DOCUMENT_ID, DOCUMENT_TYPE_ID, DOCUMENT_TYPE_NAME, DOCUMENT_NO, DOCUMENT_DATE, INVOICE_NO, DEL_TYPE_ID, PAYMENT_DATE,
             DEL_PAYMENT_TYPE_ID, REMARK, TOTAL, ORIG_DOCUMENT_ID, ORIG_DOCUMENT_NO, ORIG_INVOICE_NO DO
    BEGIN
        PAID = (SELECT COALESCE(SUM(AMOUNT), 0) FROM SP_GET_DOC_PAYMENT_DETAILS (:DOCUMENT_ID, :DOCUMENT_TYPE_ID));
        IF (DOCUMENT_TYPE_ID IN (1, 2)
            AND (SELECT IS_OWN_FIRM FROM DELIVERY_SENDER WHERE ID = COALESCE(:ORIG_DOCUMENT_ID, :DOCUMENT_ID))) THEN
        BEGIN
            IF (PAID = 0) THEN
                CONTINUE;
            TOTAL = PAID;
        END
        DOCUMENT_TYPE_NAME = TRIM(DOCUMENT_TYPE_NAME);
        N_DELIVERY_TYPE = (SELECT T.NAME FROM N_DELIVERY_TYPE T WHERE T.ID = :DEL_TYPE_ID);
        IF (DOCUMENT_TYPE_ID = 1 AND DEL_TYPE_ID <> 3 AND PAYMENT_DATE = DOCUMENT_DATE AND PAID = 0) THEN
            PAID = COALESCE(TOTAL, 0);
        NOT_PAID = ROUND(COALESCE(TOTAL, 0) - PAID, 2);
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The stickers of the suppliers from whom the fund's medicines could come on a day.

SET TERM ^;

CREATE PROCEDURE SP_GET_NHIF_SUPPLIER (DOC_DATE DATE)
RETURNS (STICKER VARCHAR(10))
AS
    DECLARE LIST INTEGER;
BEGIN
    SELECT PERIOD_ID FROM SP_GET_NHIF_LIST('SUPPLIERS', :DOC_DATE) INTO LIST;

    FOR SELECT STICKER FROM NHIF_SUPPLIER_HIST WHERE NHIF_PERIOD_ID = :LIST
        UNION ALL
        SELECT STICKER FROM SUPPLIER WHERE :LIST IS NULL AND IS_NZOK_SUPPLIER = 'T'
        INTO STICKER
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The diagnoses for which the fund paid its medicines on a day; with a code or a diagnosis, only those.
-- Medicines that had left the fund's list by then weren't paid, even if their diagnoses are still stored.

SET TERM ^;

CREATE PROCEDURE SP_GET_NHIF_DRUG_DISEASE (DOC_DATE DATE, ONLY_CODE VARCHAR(10) = '', ONLY_MKB VARCHAR(10) = '')
RETURNS (NZOK_CODE VARCHAR(10), MKB VARCHAR(10))
AS
    DECLARE LINKS INTEGER;
    DECLARE MEDICINES INTEGER;
BEGIN
    SELECT PERIOD_ID FROM SP_GET_NHIF_LIST('LINKS', :DOC_DATE) INTO LINKS;
    SELECT PERIOD_ID FROM SP_GET_NHIF_LIST('MEDICINES', :DOC_DATE) INTO MEDICINES;

    FOR SELECT NZOK_CODE, MKB
        FROM (SELECT NZOK_CODE, MKB FROM NHIF_DRUG_DIS_HIST
              WHERE NHIF_PERIOD_ID = :LINKS AND NZOK_CODE STARTING WITH :ONLY_CODE AND :ONLY_MKB IN ('', MKB)
              UNION ALL
              SELECT NZOK_CODE, MKB FROM DRUG_DISEASE
              WHERE :LINKS IS NULL AND NZOK_CODE STARTING WITH :ONLY_CODE AND :ONLY_MKB IN ('', MKB)) L
        WHERE NOT EXISTS (SELECT 1 FROM NHIF_ART_NZOK_HIST H
                          WHERE H.NHIF_PERIOD_ID = :MEDICINES AND H.NZOK_CODE = L.NZOK_CODE AND H.IS_ACTIVE = 'F')
          AND NOT EXISTS (SELECT 1 FROM ARTICLE_NZOK A
                          WHERE :MEDICINES IS NULL AND A.NZOK_CODE = L.NZOK_CODE AND A.IS_ACTIVE = 'F')
        INTO NZOK_CODE, MKB
    DO
        IF (ONLY_CODE IN ('', NZOK_CODE)) THEN
            SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The fund's diagnoses as they were on a day; with a code only that one.

SET TERM ^;

CREATE PROCEDURE SP_GET_NHIF_DISEASE (DOC_DATE DATE, ONLY_MKB VARCHAR(10) = '')
RETURNS (ID INTEGER, MKB VARCHAR(10), NAME VARCHAR(500), IS_ACTIVE CHAR(1), IS_CHRONIC CHAR(1))
AS
    DECLARE LIST INTEGER;
BEGIN
    SELECT PERIOD_ID FROM SP_GET_NHIF_LIST('DISEASES', :DOC_DATE) INTO LIST;

    FOR SELECT ID, MKB, NAME, IS_ACTIVE, IS_CHRONIC FROM NHIF_DIS_HIST
        WHERE NHIF_PERIOD_ID = :LIST AND MKB STARTING WITH :ONLY_MKB
        UNION ALL
        SELECT ID, MKB, NAME, IS_ACTIVE, IS_CHRONIC FROM DISEASE WHERE :LIST IS NULL AND MKB STARTING WITH :ONLY_MKB
        INTO ID, MKB, NAME, IS_ACTIVE, IS_CHRONIC
    DO
        IF (ONLY_MKB IN ('', MKB)) THEN
            SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The ages, in months, between which the fund paid a medicine on a day, for each diagnosis.

SET TERM ^;

CREATE PROCEDURE SP_GET_DRUG_DIS_AGE_HIST (DOC_DATE DATE, NZOK_CODE VARCHAR(10))
RETURNS (MKB VARCHAR(10), MIN_AGE INTEGER, MAX_AGE INTEGER)
AS
    DECLARE LIST INTEGER;
BEGIN
    SELECT PERIOD_ID FROM SP_GET_NHIF_LIST('AGES', :DOC_DATE) INTO LIST;

    -- If only later periods have such a list, there were no limits on that day.
    FOR SELECT MKB, MIN_AGE, MAX_AGE FROM NHIF_DRUG_DIS_AGE_HIST WHERE NHIF_PERIOD_ID = :LIST AND NZOK_CODE = :NZOK_CODE
        UNION ALL
        SELECT MKB, MIN_AGE, MAX_AGE FROM DRUG_DISEASE_AGE
        WHERE :LIST IS NULL AND NZOK_CODE = :NZOK_CODE
          AND NOT EXISTS (SELECT 1 FROM NHIF_PERIOD WHERE START_DATE > :DOC_DATE AND FN_HAS_FUND_LIST('AGES', ID))
        INTO MKB, MIN_AGE, MAX_AGE
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The medicines that were sold for the fund in a period, and whose packs have another number of units here
-- than the fund says, both in the list of that time and in the present one. Packs that have changed with a
-- list are converted by the report itself. END_DATE is the first moment after the period.

SET TERM ^;

CREATE PROCEDURE SP_CHECK_ART_NZOK_QNT_PER_PACK (START_DATE TIMESTAMP, END_DATE TIMESTAMP)
RETURNS (NZOK_CODE VARCHAR(10), AARTICLE_CYR_NAME VARCHAR(200))
AS
    DECLARE PERIOD_ID INTEGER;
BEGIN
    SELECT PERIOD_ID FROM SP_GET_NHIF_LIST('MEDICINES', :START_DATE) INTO PERIOD_ID;
    FOR SELECT DISTINCT AN.NZOK_CODE, A.CYR_NAME
        FROM SALE S
        JOIN SALE_ITEM SI ON SI.SALE_ID = S.ID
        JOIN ARTICLE A ON A.ID = SI.ARTICLE_ID
        JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
        JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        WHERE S.SALE_TYPE_ID + 0 = 2 AND S.SALE_DATE >= :START_DATE AND S.SALE_DATE < :END_DATE
          AND M.FACTOR IS DISTINCT FROM AN.QUANTITY_PER_PACK
          AND NOT EXISTS (SELECT 1 FROM NHIF_ART_NZOK_HIST H
                          WHERE H.NHIF_PERIOD_ID = :PERIOD_ID AND H.NZOK_CODE = AN.NZOK_CODE AND H.QUANTITY_PER_PACK = M.FACTOR)
        INTO NZOK_CODE, AARTICLE_CYR_NAME
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Whether the fund pays for an article on a day (T, F), as its list of that day says. If somebody has changed
-- the present mark by hand since the newest list, the mark counts instead. Null for articles that are no
-- medicines of the fund.

SET TERM ^;

CREATE FUNCTION FN_IS_LISTED (ARTICLE_ID INTEGER, ON_DAY DATE)
RETURNS CHAR(1)
AS
    DECLARE CODE TYPE OF COLUMN ARTICLE_NZOK.NZOK_CODE;
    DECLARE IS_ACTIVE CHAR(1);
    DECLARE PERIOD_ID INTEGER;
BEGIN
    SELECT NZOK_CODE, COALESCE(IS_ACTIVE, 'F') FROM ARTICLE_NZOK WHERE ID = :ARTICLE_ID INTO CODE, IS_ACTIVE;
    PERIOD_ID = (SELECT FIRST 1 ID FROM NHIF_PERIOD WHERE FN_HAS_FUND_LIST('MEDICINES', ID) ORDER BY START_DATE DESC);
    IF (IS_ACTIVE = (SELECT FIRST 1 COALESCE(IS_ACTIVE, 'F') FROM NHIF_ART_NZOK_HIST
                     WHERE NHIF_PERIOD_ID = :PERIOD_ID AND NZOK_CODE = :CODE)) THEN
    BEGIN
        SELECT PERIOD_ID FROM SP_GET_NHIF_LIST('MEDICINES', :ON_DAY) INTO PERIOD_ID;
        IS_ACTIVE = COALESCE((SELECT FIRST 1 COALESCE(IS_ACTIVE, 'F') FROM NHIF_ART_NZOK_HIST
                              WHERE NHIF_PERIOD_ID = :PERIOD_ID AND NZOK_CODE = :CODE), IS_ACTIVE);
    END
    RETURN IS_ACTIVE;
END^

SET TERM ;^
COMMIT;
-- The price list without promotions, for free sale (1) or for the fund (2), of one group or, for null, of all.

SET TERM ^;

CREATE PROCEDURE SP_SPR_CENORAZPIS (DELIVERY_TYPE_ID INTEGER, ARTICLE_GROUP_ID INTEGER)
RETURNS (
    ARTICLE_ID INTEGER, ARTICLE_CYR_NAME VARCHAR(200), ARTICLE_GROUP_NAME TYPE OF COLUMN ARTICLE_GROUP.NAME,
    SALE_PRICE NUMERIC(18,4))
AS
BEGIN
    FOR SELECT A.ID, A.CYR_NAME, G.NAME, P.SALE_PRICE
        FROM SP_SPR_CENORAZPIS_WITH_PROMO(:DELIVERY_TYPE_ID, :ARTICLE_GROUP_ID, NULL) P
        LEFT JOIN ARTICLE A ON A.ID = P.AARTICLE_ID
        LEFT JOIN ARTICLE_GROUP G ON G.ID = A.GROUP_ID
        INTO ARTICLE_ID, ARTICLE_CYR_NAME, ARTICLE_GROUP_NAME, SALE_PRICE
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- What the patient and the fund pay for a prescription, as the counter has it: the sums of its lines, the patient's less
-- the discount of the whole. Always one row.

SET TERM ^;

CREATE PROCEDURE SP_PRESCRIPTION_TOTAL (SALE_ID INTEGER)
RETURNS (PATIENT_TOTAL NUMERIC(18,2), REIMBURSATION_TOTAL NUMERIC(18,2))
AS
BEGIN
    SELECT FN_DISCOUNTED_TOTAL(:SALE_ID, COALESCE(SUM(PATIENT_PRICE), 0)), COALESCE(SUM(REIMBURSATION_PRICE), 0)
    FROM SP_PRESCRIPTION_LINES(:SALE_ID)
    INTO PATIENT_TOTAL, REIMBURSATION_TOTAL;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- What the customer pays for a free sale, and what it would cost without any discount (GROSS). It is rounded
-- step by step as the counter does it (Src/sale/model). Controlled drugs are rounded once for all lots of a
-- line (Src/special-sales/drugs). With MERGED_OF only the lines of the merged sale of that moment count.
-- Always one row.

SET TERM ^;

CREATE PROCEDURE SP_SALE_TOTAL (SALE_ID INTEGER, MERGED_OF TIMESTAMP = NULL)
RETURNS (TOTAL NUMERIC(18,2), GROSS NUMERIC(18,2),
         REIMBURSED NUMERIC(18,2))  -- the discount of a veteran, which the fund pays
AS
    DECLARE IS_DRUG_SALE BOOLEAN;
    DECLARE OF_LINES NUMERIC(18,2);
BEGIN
    IS_DRUG_SALE = EXISTS (SELECT 1 FROM DRUG_SALE WHERE ID = :SALE_ID);
    SELECT COALESCE(SUM(LINE_TOTAL), 0), COALESCE(SUM(LINE_GROSS), 0)
    FROM (SELECT CAST(SUM(CAST(PACKS * FN_DISCOUNTED_PRICE(:SALE_ID, PRICE, DISCOUNT) AS NUMERIC(18,4))) AS NUMERIC(18,2)) LINE_TOTAL,
                 CAST(SUM(CAST(PACKS * PRICE AS NUMERIC(18,4))) AS NUMERIC(18,2)) LINE_GROSS
          FROM (SELECT SI.ARTICLE_ID, SI.UNIT_SALE_PRICE PRICE, SI.DISCOUNT,
                       IIF(:IS_DRUG_SALE,
                           (SELECT IIF(MIN(L.ID) = SI.ID, SUM(L.GIVEN_QUANTITY), 0)  -- the first lot stands for all
                            FROM SALE_ITEM L
                            WHERE L.SALE_ID = SI.SALE_ID AND L.ARTICLE_ID + 0 = SI.ARTICLE_ID),
                           SI.GIVEN_QUANTITY) / CAST(COALESCE(M.FACTOR, 1) AS DOUBLE PRECISION) PACKS
                FROM SALE_ITEM SI
                LEFT JOIN MEASURE M ON M.ARTICLE_ID = SI.ARTICLE_ID AND M.IS_ATOMIC = 'T'
                WHERE SI.SALE_ID = :SALE_ID AND (:MERGED_OF IS NULL OR SI.SOLD_AT + 0 = :MERGED_OF))
          GROUP BY ARTICLE_ID + 0)
    INTO OF_LINES, GROSS;

    TOTAL = FN_DISCOUNTED_TOTAL(SALE_ID, OF_LINES);
    REIMBURSED = 0;
    IF (TOTAL < OF_LINES AND EXISTS (SELECT 1 FROM VETERAN_SALE WHERE ID = :SALE_ID AND IS_VETERAN_SALE = 'T')) THEN
        REIMBURSED = OF_LINES - TOTAL;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Gives the goods of a sale's line back to their lot, and deletes the line with all that belongs to it.
-- Foreign keys refuse a line that a credit note corrects.

SET TERM ^;

CREATE PROCEDURE SP_REMOVE_SALE_ITEM (ASALE_ITEM_ID INTEGER)
AS
    DECLARE LOT_ID INTEGER;
    DECLARE QUANTITY INTEGER;
    DECLARE TAKEN CHAR(1);
BEGIN
    DELETE FROM FUND_SALE_ITEM WHERE ID = :ASALE_ITEM_ID;
    DELETE FROM SALE_ITEM_SUBSTITUTION WHERE ID = :ASALE_ITEM_ID;
    DELETE FROM EMVS_SALE_ITEM_INFO WHERE SALE_ITEM_ID = :ASALE_ITEM_ID;
    DELETE FROM SALE_ITEM WHERE ID = :ASALE_ITEM_ID RETURNING DELIVERY_ITEM_ID, GIVEN_QUANTITY INTO LOT_ID, QUANTITY;
    SELECT ARES FROM SP_TAKE_QUANTITY(:LOT_ID, -:QUANTITY) INTO TAKEN;
END^

SET TERM ;^
COMMIT;
-- Deletes a line of a credit note, and takes the goods that it had brought back out of their lot again.
-- Answers F, and changes nothing, when they are gone.

SET TERM ^;

CREATE PROCEDURE SP_DELETE_SALE_COR_ITEM (ASALE_COR_ITEM_ID INTEGER)
RETURNS (ARES CHAR(1))
AS
    DECLARE LOT_ID INTEGER;
    DECLARE RETURNED INTEGER;
BEGIN
    ARES = 'T';
    SELECT I.DELIVERY_ITEM_ID, -C.DELTA_QUANTITY
    FROM SALE_COR_ITEM C
    INNER JOIN SALE_ITEM I ON I.ID = C.SALE_ITEM_ID
    WHERE C.ID = :ASALE_COR_ITEM_ID
    INTO LOT_ID, RETURNED;
    IF (RETURNED > 0) THEN
        SELECT ARES FROM SP_TAKE_QUANTITY(:LOT_ID, :RETURNED) INTO ARES;
    IF (ARES = 'T') THEN
    BEGIN
        DELETE FROM EMVS_SALE_COR_ITEM_INFO WHERE SALE_COR_ITEM_ID = :ASALE_COR_ITEM_ID;
        DELETE FROM SALE_COR_ITEM WHERE ID = :ASALE_COR_ITEM_ID;
    END
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The articles of the running inventory by their names, with what the store should hold of each and what was found.
-- SHELF_ID is one of the shelves that were chosen while counting.

SET TERM ^;

CREATE PROCEDURE SP_INVENTORY_INFO_NEW (DELIVERY_TYPE INTEGER)
RETURNS (
    ARTICLE_ID INTEGER, NZOK_CODE TYPE OF COLUMN ARTICLE_NZOK.NZOK_CODE, ARTICLE_NAME TYPE OF COLUMN ARTICLE.NAME,
    ARTICLE_CYR_NAME TYPE OF COLUMN ARTICLE.CYR_NAME, BARCODE1 TYPE OF COLUMN ARTICLE.BARCODE1,
    BARCODE2 TYPE OF COLUMN ARTICLE.BARCODE2, GROUP_ID INTEGER, SHELF_ID INTEGER, QUANTITY_LEFT INTEGER,
    QUANTITY_FOUND INTEGER)
AS
BEGIN
    FOR SELECT A.ID, N.NZOK_CODE, A.NAME, A.CYR_NAME, A.BARCODE1, A.BARCODE2, A.GROUP_ID
        FROM ARTICLE A
        LEFT JOIN ARTICLE_NZOK N ON N.ID = A.ID
        WHERE A.IS_INVENTORISED = 'T'
        ORDER BY A.CYR_NAME
        INTO ARTICLE_ID, NZOK_CODE, ARTICLE_NAME, ARTICLE_CYR_NAME, BARCODE1, BARCODE2, GROUP_ID
    DO
    BEGIN
        QUANTITY_LEFT = (SELECT COALESCE(SUM(QUANTITY_LEFT), 0) FROM SP_INVENTORY_LOTS(:ARTICLE_ID, :DELIVERY_TYPE));
        SELECT :QUANTITY_LEFT + COALESCE(SUM(T.QUANTITY_DELTA), 0), MAX(T.SHELF_ID)
        FROM (SELECT DISTINCT PARCEL_ID FROM DELIVERY_ITEM WHERE ARTICLEID = :ARTICLE_ID) L
        LEFT JOIN INVENTORY_TEMP T ON T.PARCEL_ID = L.PARCEL_ID
        INTO QUANTITY_FOUND, SHELF_ID;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- An article's lots as an inventory counts them: those that are alike in parcel, supplier, prices and store
-- are one row. QUANTITY_DELTA and SHELF_ID are what was found so far. DELTA_PRICE is the mean of the
-- suppliers' corrections of the buy price.

SET TERM ^;

CREATE PROCEDURE SP_INVENTORY_GROUPS (ARTICLE_ID INTEGER, STORE INTEGER)
RETURNS (
    PARCEL_ID INTEGER, SUPPLIER_ID INTEGER, BUY_PRICE NUMERIC(18,4), SALE_PRICE NUMERIC(18,4), DELIVERY_TYPE_ID INTEGER,
    DELTA_PRICE NUMERIC(18,4), QUANTITY_LEFT INTEGER, LOT_ID INTEGER,  -- the newest of these lots
    QUANTITY_DELTA INTEGER, SHELF_ID INTEGER)
AS
BEGIN
    FOR SELECT L.PARCEL_ID, L.SUPPLIER_ID, L.BUY_PRICE, L.SALE_PRICE, L.DELIVERY_TYPE_ID,
               COALESCE(SUM(C.DELTA_PRICE * 1E0 * L.QUANTITY_LEFT) / NULLIF(SUM(L.QUANTITY_LEFT), 0), AVG(C.DELTA_PRICE)),
               SUM(L.QUANTITY_LEFT), MAX(L.ID)
        FROM SP_INVENTORY_LOTS(:ARTICLE_ID, :STORE) L
        LEFT JOIN SP_SPR_ARTICLE_PRICE_COR(CURRENT_DATE, L.ID) C ON TRUE
        GROUP BY 1, 2, 3, 4, 5
        INTO PARCEL_ID, SUPPLIER_ID, BUY_PRICE, SALE_PRICE, DELIVERY_TYPE_ID, DELTA_PRICE, QUANTITY_LEFT, LOT_ID
    DO
    BEGIN
        SELECT COALESCE(SUM(QUANTITY_DELTA), 0), MAX(SHELF_ID)
        FROM SP_INVENTORY_COUNTS(:PARCEL_ID, :SUPPLIER_ID, :DELIVERY_TYPE_ID, :BUY_PRICE, :SALE_PRICE)
        INTO QUANTITY_DELTA, SHELF_ID;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- Corrects what an article's row repeats of its lots: the totals, and the newest price in free sale.

SET TERM ^;

CREATE PROCEDURE SP_FIX_SINGLE_ART_DENORM_VALUES (AARTICLE_ID INTEGER)
AS
BEGIN
    EXECUTE PROCEDURE SP_COUNT_ARTICLE_STOCK (AARTICLE_ID);
    EXECUTE PROCEDURE SP_UPDATE_ARTICLE_DENORM_VALUES (AARTICLE_ID, NULL, NULL);
END^

SET TERM ;^
COMMIT;
-- Counts the stock totals of all articles anew. Answers the articles whose totals were wrong.

SET TERM ^;

CREATE PROCEDURE SP_CHECK_QNT_LEFT_DENORM
RETURNS (ARTICLE_ID INTEGER)
AS
    DECLARE FREE INTEGER;
    DECLARE NZOK INTEGER;
    DECLARE NZOK_WITH_BLOCKED INTEGER;
BEGIN
    FOR SELECT S.ID, S.FREE_LEFT, S.NZOK_LEFT, Z.QUANTITY_LEFT_SALE_NZOK
        FROM ARTICLE_STOCK S
        LEFT JOIN ARTICLE_NZOK Z ON Z.ID = S.ID
        INTO ARTICLE_ID, FREE, NZOK, NZOK_WITH_BLOCKED
    DO
    BEGIN
        EXECUTE PROCEDURE SP_COUNT_ARTICLE_STOCK (ARTICLE_ID);
        IF (NOT EXISTS (SELECT 1
                        FROM ARTICLE_STOCK S
                        LEFT JOIN ARTICLE_NZOK Z ON Z.ID = S.ID
                        WHERE S.ID = :ARTICLE_ID AND S.FREE_LEFT = :FREE AND S.NZOK_LEFT = :NZOK
                          AND Z.QUANTITY_LEFT_SALE_NZOK IS NOT DISTINCT FROM :NZOK_WITH_BLOCKED)) THEN
            SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- A consignment report lot by lot: the lines of SP_CONSIGN_LINES at the buy prices that the report had, and the next one at
-- those of today, as the consignor has corrected them.

SET TERM ^;

CREATE PROCEDURE SP_SPR_CONSIGN_REPORT (START_DATE DATE, END_DATE DATE, SUPPLIER_ID INTEGER, CONS_REPORT_ID INTEGER)
RETURNS (
    DELIVERY_ITEM_ID INTEGER, DELIVERY_DOCUMENT_NO INTEGER, DEL_DATE TIMESTAMP, ARTICLE_ID INTEGER,
    ARTICLE_CYR_NAME TYPE OF COLUMN ARTICLE.CYR_NAME, PARCEL_NO VARCHAR(50), PACKS DOUBLE PRECISION, BUY_PRICE NUMERIC(18,4),
    TOTAL_BUY_PRICE NUMERIC(18,2))
AS
    DECLARE SOLD BIGINT;
    DECLARE FACTOR INTEGER;
BEGIN
    FOR SELECT L.ID, D.DOCUMENT_NO, D.DEL_DATE, A.ID, A.CYR_NAME, P.PARCEL_NO, S.SOLD, COALESCE(M.FACTOR, 1),
               COALESCE(R.BUY_PRICE, L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(CURRENT_DATE, L.ID)))
        FROM (SELECT LOT_ID, SUM(QUANTITY) SOLD
              FROM SP_CONSIGN_LINES(:START_DATE, :END_DATE, :SUPPLIER_ID, :CONS_REPORT_ID)
              GROUP BY LOT_ID
              HAVING SUM(QUANTITY) <> 0) S
        LEFT JOIN DELIVERY_ITEM L ON L.ID = S.LOT_ID
        LEFT JOIN CONSIGN_REPORT_PRICE R ON R.CONSIGN_REPORT_ID = :CONS_REPORT_ID AND R.DELIVERY_ITEM_ID = L.ID
        LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
        LEFT JOIN ARTICLE A ON A.ID = L.ARTICLEID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        INTO DELIVERY_ITEM_ID, DELIVERY_DOCUMENT_NO, DEL_DATE, ARTICLE_ID, ARTICLE_CYR_NAME, PARCEL_NO, SOLD, FACTOR, BUY_PRICE
    DO
    BEGIN
        PACKS = SOLD * 1E0 / FACTOR;
        TOTAL_BUY_PRICE = BUY_PRICE * SOLD / FACTOR;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- Finds the parcel of this number and expiry date for a lot, or adds it.
-- If the batch is on the shelf with another date, that date is taken over, unless IS_AGREED says that all of
-- the batch shall get the new one. Without a date the last known one is taken. A parcel that other lots have,
-- too, keeps its date otherwise: then the batch gets a second parcel. Goods without a real number
-- (FN_NAMED_BATCH) get a parcel for each date, and one that blocked goods have left keeps its own.

SET TERM ^;

CREATE PROCEDURE SP_FIND_PARCEL (ARTICLE_ID INTEGER, PARCEL_NO VARCHAR(50), EXPIRY_DATE DATE, IS_AGREED CHAR(1), LOT_ID INTEGER)
RETURNS (PARCEL_ID INTEGER, SETTLED_EXPIRY DATE)
AS
BEGIN
    SETTLED_EXPIRY = EXPIRY_DATE;
    IF (IS_AGREED = 'F' OR EXPIRY_DATE IS NULL) THEN
        SETTLED_EXPIRY = COALESCE(FN_KNOWN_EXPIRY(ARTICLE_ID, PARCEL_NO, LOT_ID, EXPIRY_DATE), EXPIRY_DATE,
                                  (SELECT MAX(EXPIRY_DATE) FROM PARCEL
                                   WHERE ARTICLE_ID = :ARTICLE_ID AND BATCH = FN_NAMED_BATCH(:PARCEL_NO)));

    PARCEL_ID = (SELECT FIRST 1 ID
                 FROM PARCEL P
                 WHERE ARTICLE_ID = :ARTICLE_ID AND PARCEL_NO IS NOT DISTINCT FROM :PARCEL_NO
                   AND (EXPIRY_DATE IS NOT DISTINCT FROM :SETTLED_EXPIRY
                        OR PARCEL_NO IS NOT NULL
                           AND (:IS_AGREED = 'T' OR EXPIRY_DATE IS NULL AND BATCH = FN_NAMED_BATCH(:PARCEL_NO)
                                OR NOT EXISTS (SELECT 1 FROM DELIVERY_ITEM WHERE PARCEL_ID = P.ID AND ID IS DISTINCT FROM :LOT_ID)
                                   AND (IS_BLOCKED = 'F' OR BATCH = FN_NAMED_BATCH(:PARCEL_NO)
                                        OR EXISTS (SELECT 1 FROM DELIVERY_ITEM WHERE PARCEL_ID = P.ID))))
                 ORDER BY IIF(EXPIRY_DATE IS NOT DISTINCT FROM :SETTLED_EXPIRY, 0, 1), ID);
    IF (PARCEL_ID IS NULL) THEN
        INSERT INTO PARCEL (ID, ARTICLE_ID, PARCEL_NO, EXPIRY_DATE)
        VALUES (NEXT VALUE FOR PARCEL_ID, :ARTICLE_ID, :PARCEL_NO, :SETTLED_EXPIRY)
        RETURNING ID INTO PARCEL_ID;
    UPDATE PARCEL SET EXPIRY_DATE = :SETTLED_EXPIRY
    WHERE ARTICLE_ID = :ARTICLE_ID AND (ID = :PARCEL_ID OR :IS_AGREED = 'T' AND BATCH = FN_NAMED_BATCH(:PARCEL_NO))
      AND EXPIRY_DATE IS DISTINCT FROM :SETTLED_EXPIRY;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The protocols of a period by which a customer got goods, with what he has paid and what he still owes. The
-- amounts are those on the printed protocol.
-- Protocols without days for paying were paid at once. Those that had become a sale by AT_DATE (null: by now)
-- are paid with the sale. Both appear only if they have payments of their own. SECOND_PASS isn't used.

SET TERM ^;

CREATE PROCEDURE SP_INV_COR_PAYMENT (START_DATE DATE, END_DATE DATE, CUSTOMER_ID INTEGER, SECOND_PASS CHAR(1), AT_DATE DATE = NULL)
RETURNS (INV_COR_ID INTEGER, DOCUMENT_TYPE_ID INTEGER, DOCUMENT_NO INTEGER, INVOICE_NO BIGINT, DOCUMENT_DATE TIMESTAMP,
         PAYMENT_DATE DATE, PAID NUMERIC(18,4), NOT_PAID NUMERIC(18,4))
AS
BEGIN
    FOR SELECT C.ID, C.DOCUMENT_TYPE_ID, C.DOCUMENT_NO, N.INNER_INVOICE_NO, C.DOCUMENT_DATE,
               COALESCE(A.INV_PAYMENT_DATE, CAST(C.DOCUMENT_DATE AS DATE))
        FROM INV_COR C
        LEFT JOIN INV_COR_INVOICE N ON N.ID = C.ID
        LEFT JOIN INV_COR_ADD A ON A.ID = C.ID
        WHERE C.CUSTOMER_ID = :CUSTOMER_ID AND C.DOCUMENT_TYPE_ID + 0 IN (10, 11)
          AND C.DOCUMENT_DATE >= :START_DATE AND C.DOCUMENT_DATE < :END_DATE + 1
          AND (A.INV_PAYMENT_DATE > CAST(C.DOCUMENT_DATE AS DATE)
               AND NOT EXISTS (SELECT 1 FROM INV_COR_TRANSFORM T
                               LEFT JOIN INV_COR B ON B.ID = T.SVC_INV_COR_ID  -- the document that put the goods back for the sale
                               WHERE T.INV_COR_ID = C.ID AND T.CONNECTION_ID IS NULL
                                 AND (:AT_DATE IS NULL OR B.DOCUMENT_DATE < :AT_DATE + 1))
               OR EXISTS (SELECT 1 FROM INV_COR_PAYMENT P WHERE P.INV_COR_ID = C.ID))
        INTO INV_COR_ID, DOCUMENT_TYPE_ID, DOCUMENT_NO, INVOICE_NO, DOCUMENT_DATE, PAYMENT_DATE
    DO
    BEGIN
        PAID = (SELECT COALESCE(SUM(AMOUNT), 0) FROM INV_COR_PAYMENT WHERE INV_COR_ID = :INV_COR_ID);
        NOT_PAID = (SELECT TOTAL FROM SP_INV_COR_TOTAL(:INV_COR_ID)) - PAID;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The documents of all suppliers from one day to another, with what was still
-- owed for each at the end of AT_DATE (null: now). ORIG_DOCUMENT_ID is the
-- delivery that a correction belongs to; a delivery has its own ID there.

SET TERM ^;

CREATE PROCEDURE SP_SPR_DELPEY_NEPL_ZADYLJ (START_DATE DATE, END_DATE DATE, AT_DATE DATE)
RETURNS (
    SUPPLIER_ID INTEGER, SUPPLIER_NAME VARCHAR(255), DOCUMENT_TYPE_ID INTEGER, DOCUMENT_TYPE_NAME VARCHAR(100),
    DOCUMENT_NO INTEGER, DEL_DATE DATE, INVOICE_NO VARCHAR(50), DELIVERY_TYPE_ID INTEGER, PAYMENT_DATE DATE,
    DEL_PAYMENT_TYPE_ID INTEGER, ORIG_DOCUMENT_ID INTEGER, TOTAL NUMERIC(18,2), PAID NUMERIC(18,2), NOT_PAID NUMERIC(18,2))
AS
BEGIN
    FOR SELECT R.ID, R.NAME, D.DOCUMENT_TYPE_ID, D.DOCUMENT_TYPE_NAME, D.DOCUMENT_NO, D.DOCUMENT_DATE, D.INVOICE_NO, D.DEL_TYPE_ID,
               D.PAYMENT_DATE, COALESCE(D.DEL_PAYMENT_TYPE_ID, 1), COALESCE(D.ORIG_DOCUMENT_ID, D.DOCUMENT_ID), D.NOT_PAID + D.PAID,
               D.PAID - (SELECT COALESCE(SUM(AMOUNT), 0)
                         FROM SP_GET_DOC_PAYMENT_DETAILS(D.DOCUMENT_ID, D.DOCUMENT_TYPE_ID)
                         WHERE PAYMENT_DATE > :AT_DATE)
        FROM SUPPLIER R
        LEFT JOIN SP_DELIVERY_DOCS_PAYMENT(:START_DATE, :END_DATE, R.ID, :AT_DATE) D ON TRUE
        WHERE R.ID > 0 AND D.DOCUMENT_ID IS NOT NULL
        INTO SUPPLIER_ID, SUPPLIER_NAME, DOCUMENT_TYPE_ID, DOCUMENT_TYPE_NAME, DOCUMENT_NO, DEL_DATE, INVOICE_NO, DELIVERY_TYPE_ID,
             PAYMENT_DATE, DEL_PAYMENT_TYPE_ID, ORIG_DOCUMENT_ID, TOTAL, PAID
    DO
    BEGIN
        IF (DELIVERY_TYPE_ID = 2 AND DOCUMENT_TYPE_ID <> 2) THEN  -- corrections have it in their name
            DOCUMENT_TYPE_NAME = DOCUMENT_TYPE_NAME || ' НЗОК';
        NOT_PAID = TOTAL - PAID;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The articles that the pharmacy no longer sells or the fund no longer lists, with what could be sold of them, in their
-- smallest unit.

SET TERM ^;

CREATE PROCEDURE SP_SPR_ALL_INACTIVE
RETURNS (ARTICLE_ID INTEGER, CYR_NAME TYPE OF COLUMN ARTICLE.CYR_NAME, NAME TYPE OF COLUMN ARTICLE.NAME,
         NZOK_CODE TYPE OF COLUMN ARTICLE_NZOK.NZOK_CODE, QNT_FREE INTEGER, QNT_NZOK INTEGER,
         MEASURE_NAME TYPE OF COLUMN MEASURE_NAME.NAME)
AS
BEGIN
    FOR SELECT A.ID, A.CYR_NAME, A.NAME, AN.NZOK_CODE, COALESCE(S.FREE_LEFT, 0), COALESCE(S.NZOK_LEFT, 0), MN.NAME
        FROM ARTICLE A
        LEFT JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
        LEFT JOIN ARTICLE_STOCK S ON S.ID = A.ID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        LEFT JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID
        WHERE A.IS_SALABLE IS DISTINCT FROM 'T' OR (AN.ID IS NOT NULL AND AN.IS_ACTIVE IS DISTINCT FROM 'T'
              AND FN_IS_LISTED(A.ID, CURRENT_DATE) IS DISTINCT FROM 'T')
        INTO ARTICLE_ID, CYR_NAME, NAME, NZOK_CODE, QNT_FREE, QNT_NZOK, MEASURE_NAME
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- What a credit note for a free sale gives back, below 0, rounded as the program does it
-- (Src/sale/corrections). It starts from the quantities and prices that earlier notes have left. It never
-- gives back more money than is left, and with the last goods all that is left. Always one row.

SET TERM ^;

CREATE PROCEDURE SP_SALE_COR_TOTAL (SALE_COR_ID INTEGER)
RETURNS (TOTAL NUMERIC(18,2))
AS
    DECLARE SALE_ID INTEGER;
    DECLARE NOTE_ID INTEGER;
    DECLARE GOODS_LEFT BIGINT;
    DECLARE MONEY_LEFT NUMERIC(18,2);
BEGIN
    SALE_ID = (SELECT SALE_ID FROM SALE_COR WHERE ID = :SALE_COR_ID);
    MONEY_LEFT = (SELECT MAXVALUE(TOTAL, 0) FROM SP_SALE_TOTAL(:SALE_ID));
    GOODS_LEFT = (SELECT SUM(GIVEN_QUANTITY) FROM SALE_ITEM WHERE SALE_ID = :SALE_ID);
    TOTAL = 0;
    FOR SELECT ID FROM SALE_COR WHERE SALE_ID = :SALE_ID AND ID + 0 <= :SALE_COR_ID ORDER BY ID + 0 INTO NOTE_ID DO
    BEGIN
        GOODS_LEFT = GOODS_LEFT + (SELECT COALESCE(SUM(DELTA_QUANTITY), 0) FROM SALE_COR_ITEM WHERE SALE_COR_ID = :NOTE_ID);
        IF (GOODS_LEFT = 0) THEN
            TOTAL = -MONEY_LEFT;
        ELSE
        BEGIN
            SELECT COALESCE(SUM(CAST(CAST(UNITS / FACTOR * FN_DISCOUNTED_PRICE(:SALE_ID, PRICE, DISCOUNT)
                                          AS NUMERIC(18,4)) AS NUMERIC(18,2))), 0)
            FROM (SELECT I.DISCOUNT, CAST(COALESCE(M.FACTOR, 1) AS DOUBLE PRECISION) FACTOR,
                         IIF(C.DELTA_QUANTITY < 0,
                             I.UNIT_SALE_PRICE + (SELECT COALESCE(SUM(E.DELTA_PRICE), 0)
                                                  FROM SALE_COR_ITEM E
                                                  WHERE E.SALE_ITEM_ID = I.ID AND E.SALE_COR_ID + 0 < :NOTE_ID),
                             -C.DELTA_PRICE) PRICE,
                         IIF(C.DELTA_QUANTITY < 0,
                             -C.DELTA_QUANTITY,
                             I.GIVEN_QUANTITY + (SELECT COALESCE(SUM(E.DELTA_QUANTITY), 0)
                                                 FROM SALE_COR_ITEM E
                                                 WHERE E.SALE_ITEM_ID = I.ID AND E.SALE_COR_ID + 0 < :NOTE_ID)) UNITS
                  FROM SALE_COR_ITEM C
                  INNER JOIN SALE_ITEM I ON I.ID = C.SALE_ITEM_ID
                  LEFT JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
                  WHERE C.SALE_COR_ID = :NOTE_ID)
            INTO TOTAL;
            TOTAL = -FN_DISCOUNTED_TOTAL(SALE_ID, TOTAL);
            TOTAL = MAXVALUE(TOTAL, -MONEY_LEFT);
        END
        MONEY_LEFT = MONEY_LEFT + TOTAL;
    END
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- What a sale costs after all discounts, and how much of that
-- the fund pays. Discounts lower only the patient's share.

SET TERM ^;

CREATE PROCEDURE SP_PURCHASE_VALUE (SALE_ID INTEGER)
RETURNS (TOTAL NUMERIC(18,2), REIMBURSED NUMERIC(18,2))
AS
BEGIN
    IF ((SELECT SALE_TYPE_ID FROM SALE WHERE ID = :SALE_ID) = 2) THEN
        SELECT PATIENT_TOTAL + REIMBURSATION_TOTAL, REIMBURSATION_TOTAL
        FROM SP_PRESCRIPTION_TOTAL(:SALE_ID)
        INTO TOTAL, REIMBURSED;
    ELSE
        SELECT TOTAL, 0 FROM SP_SALE_TOTAL(:SALE_ID) INTO TOTAL, REIMBURSED;
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The free sales to a customer; prescription and doctor are null where there was none.

SET TERM ^;

CREATE PROCEDURE SP_GET_CUSTOMER_SALES_INFO (CUSTOMER_ID INTEGER)
RETURNS (SALE_ID INTEGER, SALE_DATE TIMESTAMP, ITEMS_COUNT INTEGER, SALE_TOTAL NUMERIC(18,4), INVOICE_NO BIGINT,
         INVOICE_DATE TIMESTAMP, PRESCRIPTION_NO INTEGER, PRESCRIPTION_DATE DATE, DOCTOR_UIN VARCHAR(20),
         DOCTOR_PRACTICE_NO VARCHAR(10))
AS
BEGIN
    FOR SELECT S.ID, S.SALE_DATE, (SELECT COUNT(DISTINCT SI.ARTICLE_ID) FROM SALE_ITEM SI WHERE SI.SALE_ID = S.ID), T.TOTAL,
               S.INVOICE_NO, IIF(S.INVOICE_NO IS NULL, NULL, S.INVOICE_DATE), COALESCE(DS.SALE_DOC_NO, P.PRESCRIPTION_NO),
               COALESCE(DS.PRESCRIPTION_DATE, P.PRESCRIPTION_DATE), D.UIN, D.PRACTICE_NO
        FROM SALE S
        LEFT JOIN SP_SALE_TOTAL(S.ID) T ON TRUE
        LEFT JOIN PRESCRIPTION_SALE P ON P.ID = S.ID
        LEFT JOIN DRUG_SALE DS ON DS.ID = S.ID
        LEFT JOIN DOCTOR D ON D.ID = COALESCE(DS.DOCTOR_ID, P.DOCTOR_ID)
        WHERE S.CUSTOMER_ID = :CUSTOMER_ID AND S.SALE_TYPE_ID + 0 = 1
        INTO SALE_ID, SALE_DATE, ITEMS_COUNT, SALE_TOTAL, INVOICE_NO, INVOICE_DATE, PRESCRIPTION_NO, PRESCRIPTION_DATE,
            DOCTOR_UIN, DOCTOR_PRACTICE_NO
    DO
        IF (ITEMS_COUNT > 0) THEN
            SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Deletes a line of a sale of any kind, gives its goods back, and logs who did it.

SET TERM ^;

CREATE PROCEDURE SP_DELETE_SALE_ITEM (ASALE_ITEM_ID INTEGER, AUSER_ID INTEGER)
AS
BEGIN
    INSERT INTO DELETED_ITEM (ID, USER_NAME, DELETION_DATE, DOCUMENT_NO, DOCUMENT_DATE, DOCUMENT_TYPE_NAME,
                              ARTICLE_CYR_NAME, QUANTITY, MEASURE_NAME, TOTAL_SALE_PRICE)
    SELECT NEXT VALUE FOR DELETED_ITEM_ID, (SELECT NAME FROM APP_USER WHERE ID = :AUSER_ID), CURRENT_TIMESTAMP,
           S.DOCUMENT_NO, S.SALE_DATE, TRIM(IIF(S.SALE_TYPE_ID = 2, 'продажба по НЗОК', 'свободна продажба')),
           LEFT(A.CYR_NAME, 100), I.GIVEN_QUANTITY, N.NAME,
           ROUND(I.UNIT_SALE_PRICE * I.GIVEN_QUANTITY / COALESCE(M.FACTOR, 1), 2)
    FROM SALE_ITEM I
    INNER JOIN SALE S ON S.ID = I.SALE_ID
    INNER JOIN ARTICLE A ON A.ID = I.ARTICLE_ID
    LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
    LEFT JOIN MEASURE_NAME N ON N.ID = M.MEASURE_NAME_ID
    WHERE I.ID = :ASALE_ITEM_ID;

    EXECUTE PROCEDURE SP_REMOVE_SALE_ITEM(ASALE_ITEM_ID);
END^

SET TERM ;^
COMMIT;
-- Gives up a stored sale that has no receipt. Its goods go back to their lots, its lines and payments are
-- deleted, and SALE keeps the row with its unique number, marked as reversed. The caller writes the void log.
-- Foreign keys refuse a sale that has a credit note. A second call changes nothing.

SET TERM ^;

CREATE PROCEDURE SP_CANCEL_SALE (ASALE_ID INTEGER)
AS
    DECLARE ITEM_ID INTEGER;
BEGIN
    FOR SELECT ID FROM SALE_ITEM WHERE SALE_ID = :ASALE_ID INTO ITEM_ID DO
        EXECUTE PROCEDURE SP_REMOVE_SALE_ITEM(ITEM_ID);
    DELETE FROM SALE_MIXED_PAYMENT WHERE SALE_ID = :ASALE_ID;
    DELETE FROM PARTNER_SALE WHERE ID = :ASALE_ID; -- frees the partner's order for another sale
    UPDATE OR INSERT INTO N18_SALE (ID, IS_STORNED) VALUES (:ASALE_ID, 'T');
    UPDATE PRESCRIPTION SET PRESCRIPTION_NO = 0 WHERE ID = :ASALE_ID;
    UPDATE DRUG_SALE SET SALE_DOC_NO = 0 WHERE ID = :ASALE_ID;
END^

SET TERM ;^
COMMIT;
-- Deletes a credit note with all its lines. If the goods that a line brought back are gone, it changes
-- nothing, and answers F with that line. When it was the sale's only note, the sale loses its mark of a
-- storno. The caller writes the log.

SET TERM ^;

CREATE PROCEDURE SP_DELETE_SALE_COR (ASALE_COR_ID INTEGER)
RETURNS (ARES CHAR(1), ASALE_COR_ITEM_ID INTEGER)
AS
    DECLARE ITEM_ID INTEGER;
    DECLARE SALE_ID INTEGER;
BEGIN
    SELECT FIRST 1 MIN(C.ID)
    FROM SALE_COR_ITEM C
    INNER JOIN SALE_ITEM I ON I.ID = C.SALE_ITEM_ID
    INNER JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
    WHERE C.SALE_COR_ID = :ASALE_COR_ID AND C.DELTA_QUANTITY < 0
    GROUP BY L.ID, L.QUANTITY_LEFT
    HAVING L.QUANTITY_LEFT + SUM(C.DELTA_QUANTITY) < 0
    INTO ASALE_COR_ITEM_ID;

    ARES = IIF(ASALE_COR_ITEM_ID IS NULL, 'T', 'F');
    IF (ARES = 'T') THEN
    BEGIN
        FOR SELECT ID FROM SALE_COR_ITEM WHERE SALE_COR_ID = :ASALE_COR_ID INTO ITEM_ID DO
            SELECT ARES FROM SP_DELETE_SALE_COR_ITEM(:ITEM_ID) INTO ARES;
        DELETE FROM SALE_COR WHERE ID = :ASALE_COR_ID RETURNING SALE_ID INTO SALE_ID;
        UPDATE N18_SALE SET IS_STORNED = 'F'
        WHERE ID = :SALE_ID AND NOT EXISTS (SELECT 1 FROM SALE_COR WHERE SALE_ID = :SALE_ID);
    END
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Stores what the running inventory should find and what it has found, even where nothing was wrong. To be
-- called before SP_APPLY_INVENTORY changes the lots.

SET TERM ^;

CREATE PROCEDURE SP_SAVE_FULL_INVENTORY_INFO (PROTOCOL_ID INTEGER, DELIVERY_TYPE INTEGER)
AS
BEGIN
    INSERT INTO INVENTORY_FULL_INFO (ID, INV_COR_ID, ARTICLE_ID, DELIVERY_ITEM_ID, SHELF_ID, QUANTITY_LEFT, QUANTITY_FOUND,
                                     BUY_PRICE, SALE_PRICE)
    SELECT NEXT VALUE FOR INVENTORY_FULL_INFO_ID, :PROTOCOL_ID, A.ID, G.LOT_ID, G.SHELF_ID, G.QUANTITY_LEFT,
           G.QUANTITY_LEFT + G.QUANTITY_DELTA, G.BUY_PRICE + G.DELTA_PRICE, G.SALE_PRICE
    FROM ARTICLE A
    LEFT JOIN SP_INVENTORY_GROUPS(A.ID, :DELIVERY_TYPE) G ON TRUE
    WHERE A.IS_INVENTORISED = 'T' AND (G.QUANTITY_LEFT <> 0 OR G.QUANTITY_DELTA <> 0);
END^

SET TERM ;^
COMMIT;
-- Gives the lots, sales, orders and denials of an article to the one that replaces it. Both must have the
-- same measures. Its barcodes and its suppliers' codes go along. Where a supplier has a code for each of the
-- two, that of the source is kept, or with KEEP_DESTINATION_CODES the other one. A batch that is blocked for
-- one of them is blocked for both. Answers T; or F and a sentence when nothing was changed.

SET TERM ^;

CREATE PROCEDURE SP_TRANSFER_ARTICLE_INTO_OTHER (SOURCE_ARTICLE_ID INTEGER, DESTINATION_ARTICLE_ID INTEGER,
                                                 KEEP_DESTINATION_CODES CHAR(1) = 'F')
RETURNS (RESULT CHAR(1), DESCRIPTION VARCHAR(300))
AS
    DECLARE OLD_MEASURE INTEGER;
    DECLARE NEW_MEASURE INTEGER;
    DECLARE AGENCYS_CODE VARCHAR(20);
BEGIN
    SELECT FIRST 1 'Стоката с код ' || A.ID
                   || TRIM(TRAILING FROM IIF(A.IS_INVENTORISED = 'T', ' е в режим на инвентаризация.', ' е заключена централно.'))
    FROM ARTICLE A
    LEFT JOIN ARTICLE_CENTRAL_LOCK L ON L.ID = A.ID
    WHERE A.ID IN (:SOURCE_ARTICLE_ID, :DESTINATION_ARTICLE_ID) AND (A.IS_INVENTORISED = 'T' OR L.IS_CENTRAL_LOCKED = 'T')
    ORDER BY IIF(A.ID = :SOURCE_ARTICLE_ID, 0, 1)
    INTO DESCRIPTION;

    IF ((SELECT COUNT(*) FROM ARTICLE WHERE ID IN (:SOURCE_ARTICLE_ID, :DESTINATION_ARTICLE_ID)) <> 2) THEN
        DESCRIPTION = 'Движението се прехвърля между две различни съществуващи стоки.';
    IF (DESCRIPTION IS NULL AND EXISTS (SELECT 1 FROM MEASURE
                                        WHERE ARTICLE_ID IN (:SOURCE_ARTICLE_ID, :DESTINATION_ARTICLE_ID)
                                        GROUP BY FACTOR, COALESCE(IS_ATOMIC, 'F')
                                        HAVING COUNT(DISTINCT ARTICLE_ID) <> 2)) THEN
        DESCRIPTION = 'Мерките на двете стоки не съответстват!';
    IF (DESCRIPTION IS NOT NULL) THEN
    BEGIN
        RESULT = 'F';
        DESCRIPTION = 'Отказано прехвърляне! Причина: ' || DESCRIPTION;
        SUSPEND;
        EXIT;
    END

    FOR SELECT S.ID, D.ID
        FROM MEASURE S
        JOIN MEASURE D ON D.FACTOR = S.FACTOR
        WHERE S.ARTICLE_ID = :SOURCE_ARTICLE_ID AND D.ARTICLE_ID = :DESTINATION_ARTICLE_ID
        INTO OLD_MEASURE, NEW_MEASURE
    DO
    BEGIN
        UPDATE DELIVERY_ITEM SET MEASURE_ID = :NEW_MEASURE WHERE ARTICLEID = :SOURCE_ARTICLE_ID AND MEASURE_ID = :OLD_MEASURE;
        UPDATE SALE_ITEM SET MEASURE_ID = :NEW_MEASURE WHERE ARTICLE_ID = :SOURCE_ARTICLE_ID AND MEASURE_ID = :OLD_MEASURE;
    END

    UPDATE DELIVERY_ORDER_ITEM SET ARTICLE_ID = :DESTINATION_ARTICLE_ID WHERE ARTICLE_ID = :SOURCE_ARTICLE_ID;
    UPDATE DENIAL SET ARTICLE_ID = :DESTINATION_ARTICLE_ID WHERE ARTICLE_ID = :SOURCE_ARTICLE_ID;
    UPDATE INVENTORY_CHECK SET ARTICLE_ID = :DESTINATION_ARTICLE_ID WHERE ARTICLE_ID = :SOURCE_ARTICLE_ID;
    UPDATE PARCEL SET ARTICLE_ID = :DESTINATION_ARTICLE_ID WHERE ARTICLE_ID = :SOURCE_ARTICLE_ID;  -- a trigger changes its lots
    UPDATE PARCEL P
    SET IS_BLOCKED = 'T'
    WHERE ARTICLE_ID = :DESTINATION_ARTICLE_ID AND IS_BLOCKED IS DISTINCT FROM 'T'
      AND EXISTS (SELECT 1 FROM PARCEL B
                  WHERE B.ARTICLE_ID = P.ARTICLE_ID AND B.IS_BLOCKED = 'T'
                    AND FN_IS_SAME_BATCH(B.PARCEL_NO, B.EXPIRY_DATE, P.PARCEL_NO, P.EXPIRY_DATE));
    UPDATE SALE_ITEM
    SET ARTICLE_ID = :DESTINATION_ARTICLE_ID,
        SOLD_AS = COALESCE(SOLD_AS, (SELECT NULLIF(NZOK_CODE, '') FROM ARTICLE_NZOK WHERE ID = :SOURCE_ARTICLE_ID))
    WHERE ARTICLE_ID = :SOURCE_ARTICLE_ID;

    INSERT INTO ARTICLE_BARCODE (ID, ARTICLE_ID, BARCODE)
    SELECT NEXT VALUE FOR ARTICLE_BARCODE_ID, :DESTINATION_ARTICLE_ID, BARCODE
    FROM (SELECT BARCODE1 BARCODE FROM ARTICLE WHERE ID = :SOURCE_ARTICLE_ID
          UNION
          SELECT BARCODE2 FROM ARTICLE WHERE ID = :SOURCE_ARTICLE_ID) S
    WHERE BARCODE <> '' AND NOT EXISTS (SELECT 1 FROM ARTICLE_BARCODE B WHERE B.BARCODE = S.BARCODE);
    UPDATE ARTICLE SET BARCODE1 = NULL, BARCODE2 = NULL WHERE ID = :SOURCE_ARTICLE_ID;
    UPDATE ARTICLE_BARCODE SET ARTICLE_ID = :DESTINATION_ARTICLE_ID WHERE ARTICLE_ID = :SOURCE_ARTICLE_ID;

    DELETE FROM SUPPLIER_CODE C
    WHERE ARTICLE_ID = IIF(:KEEP_DESTINATION_CODES = 'T', :SOURCE_ARTICLE_ID, :DESTINATION_ARTICLE_ID)
      AND EXISTS (SELECT 1 FROM SUPPLIER_CODE O
                  WHERE O.ARTICLE_ID = IIF(:KEEP_DESTINATION_CODES = 'T', :DESTINATION_ARTICLE_ID, :SOURCE_ARTICLE_ID)
                    AND O.SUPPLIER_ID = C.SUPPLIER_ID);
    UPDATE SUPPLIER_CODE SET ARTICLE_ID = :DESTINATION_ARTICLE_ID WHERE ARTICLE_ID = :SOURCE_ARTICLE_ID;
    UPDATE PFIZER_ARTS_NEW SET ARTICLE_ID = :DESTINATION_ARTICLE_ID
    WHERE ARTICLE_ID = :SOURCE_ARTICLE_ID AND NOT EXISTS (SELECT 1 FROM PFIZER_ARTS_NEW WHERE ARTICLE_ID = :DESTINATION_ARTICLE_ID);
    UPDATE MERZ_ARTS_NEW SET ARTICLE_ID = :DESTINATION_ARTICLE_ID
    WHERE ARTICLE_ID = :SOURCE_ARTICLE_ID AND NOT EXISTS (SELECT 1 FROM MERZ_ARTS_NEW WHERE ARTICLE_ID = :DESTINATION_ARTICLE_ID);

    UPDATE DRUG_OPERATION O SET ARTICLE_ID = :DESTINATION_ARTICLE_ID
    WHERE ARTICLE_ID = :SOURCE_ARTICLE_ID
      AND NOT EXISTS (SELECT 1 FROM DRUG_OPERATION
                      WHERE YEAR_NO = O.YEAR_NO AND SOURCE = O.SOURCE AND DOC_ID = O.DOC_ID AND ARTICLE_ID = :DESTINATION_ARTICLE_ID);

    -- Takes over what the agency was told, if both articles are the same medicine: it needn't be told anew.
    AGENCYS_CODE = (SELECT SESPA_PLS_DRUG_ID FROM SESPA_CODE WHERE ARTICLE_ID = :SOURCE_ARTICLE_ID);
    UPDATE SESPA_CODE SET ARTICLE_ID = :DESTINATION_ARTICLE_ID
    WHERE ARTICLE_ID = :SOURCE_ARTICLE_ID AND NOT EXISTS (SELECT 1 FROM SESPA_CODE WHERE ARTICLE_ID = :DESTINATION_ARTICLE_ID);
    IF (AGENCYS_CODE = (SELECT SESPA_PLS_DRUG_ID FROM SESPA_CODE WHERE ARTICLE_ID = :DESTINATION_ARTICLE_ID)) THEN
        UPDATE SESPA_TRANSACTION SET ARTICLE_ID = :DESTINATION_ARTICLE_ID WHERE ARTICLE_ID = :SOURCE_ARTICLE_ID;

    DELETE FROM ARTICLE_SUCCESSOR WHERE ID = :DESTINATION_ARTICLE_ID;
    UPDATE OR INSERT INTO ARTICLE_SUCCESSOR (ID, SUCCESSOR_ID) VALUES (:SOURCE_ARTICLE_ID, :DESTINATION_ARTICLE_ID);

    EXECUTE PROCEDURE SP_FIX_SINGLE_ART_DENORM_VALUES (DESTINATION_ARTICLE_ID);

    RESULT = 'T';
    DESCRIPTION = 'Стока ' || SOURCE_ARTICLE_ID || ' към ' || DESTINATION_ARTICLE_ID
                  || ' : Успешно прехвърляне на движението на стоката!';
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Settles a protocol that was turned into a sale. A service protocol has put all of its goods back for the
-- sale. What the sale hasn't taken is still with the customer, so it leaves the lots and the service protocol
-- again, unless KEEPS_ALL. A service protocol that becomes empty is deleted. Answers how much has left.

SET TERM ^;

CREATE PROCEDURE SP_FIX_SVC_PROT_QNTS_TO_SALE (SVC_INV_COR_ID INTEGER, SALE_ID INTEGER, KEEPS_ALL FLAG DEFAULT 'F')
RETURNS (UNSOLD_QUANTITY INTEGER)
AS
    DECLARE LINE_ID INTEGER;
    DECLARE LOT_ID INTEGER;
    DECLARE ARTICLE_ID INTEGER;
    DECLARE UNSOLD INTEGER;
BEGIN
    UNSOLD_QUANTITY = 0;
    FOR SELECT I.ID, L.ID, L.ARTICLEID,
               MINVALUE(L.QUANTITY_LEFT, I.QUANTITY - (SELECT COALESCE(SUM(GIVEN_QUANTITY), 0) FROM SALE_ITEM
                                                       WHERE SALE_ID = :SALE_ID AND DELIVERY_ITEM_ID + 0 = L.ID))
        FROM INV_COR_ITEM I
        JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
        WHERE I.INV_COR_ID = :SVC_INV_COR_ID
        INTO LINE_ID, LOT_ID, ARTICLE_ID, UNSOLD
    DO
    BEGIN
        IF (UNSOLD > 0 AND KEEPS_ALL = 'F') THEN
        BEGIN
            UPDATE DELIVERY_ITEM SET QUANTITY_LEFT = QUANTITY_LEFT - :UNSOLD WHERE ID = :LOT_ID;
            UPDATE INV_COR_ITEM SET QUANTITY = QUANTITY - :UNSOLD WHERE ID = :LINE_ID;
            UNSOLD_QUANTITY = UNSOLD_QUANTITY + UNSOLD;
        END
        EXECUTE PROCEDURE SP_FIX_SINGLE_ART_DENORM_VALUES (ARTICLE_ID);
    END

    DELETE FROM INV_COR_ITEM WHERE INV_COR_ID = :SVC_INV_COR_ID AND QUANTITY = 0;
    DELETE FROM INV_COR
    WHERE ID = :SVC_INV_COR_ID AND NOT EXISTS (SELECT 1 FROM INV_COR_ITEM WHERE INV_COR_ID = :SVC_INV_COR_ID);
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Corrects what the rows of all articles repeat of their lots.

SET TERM ^;

CREATE PROCEDURE SP_FIX_ARTICLE_DENORM_VALUES
AS
    DECLARE ARTICLE_ID INTEGER;
BEGIN
    FOR SELECT ID FROM ARTICLE INTO ARTICLE_ID DO
        EXECUTE PROCEDURE SP_FIX_SINGLE_ART_DENORM_VALUES (ARTICLE_ID);
END^

SET TERM ;^
COMMIT;
-- Deletes a lot with the lines that corrected it, and logs that. Answers F, and changes nothing, when other
-- documents need the lot (FN_LOT_WENT_ON).

SET TERM ^;

CREATE PROCEDURE SP_DELETE_DELIVERY_ITEM (DELIVERY_ITEM_ID INTEGER, AUSER_ID INTEGER)
RETURNS (ARES CHAR(1))
AS
    DECLARE ARTICLE_ID INTEGER;
BEGIN
    ARES = IIF(FN_LOT_WENT_ON(DELIVERY_ITEM_ID) IS NULL, 'T', 'F');
    IF (ARES = 'T') THEN
    BEGIN
        INSERT INTO DELETED_ITEM (
            ID, USER_NAME, DELETION_DATE, DOCUMENT_NO, DOCUMENT_DATE, DOCUMENT_TYPE_NAME, ARTICLE_CYR_NAME,
            QUANTITY, MEASURE_NAME, TOTAL_SALE_PRICE)
        SELECT NEXT VALUE FOR DELETED_ITEM_ID, (SELECT NAME FROM APP_USER WHERE ID = :AUSER_ID), CURRENT_TIMESTAMP,
               D.DOCUMENT_NO, D.DEL_DATE, 'Доставка - ' || T.NAME, A.CYR_NAME,
               DI.QUANTITY, MN.NAME, DI.SALE_PRICE * DI.QUANTITY / COALESCE(M.FACTOR, 1)
        FROM DELIVERY_ITEM DI
        LEFT JOIN DELIVERY D ON D.ID = DI.DELIVERY_ID
        LEFT JOIN N_DELIVERY_TYPE T ON T.ID = D.DEL_TYPE_ID
        LEFT JOIN ARTICLE A ON A.ID = DI.ARTICLEID
        LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        LEFT JOIN MEASURE_NAME MN ON MN.ID = M.MEASURE_NAME_ID
        WHERE DI.ID = :DELIVERY_ITEM_ID;

        DELETE FROM INV_COR_ITEM WHERE DELIVERY_ITEM_ID = :DELIVERY_ITEM_ID;
        DELETE FROM SALE_PRICE_COR_ITEM WHERE DELIVERY_ITEM_ID = :DELIVERY_ITEM_ID;
        DELETE FROM DELIVERY_ITEM WHERE ID = :DELIVERY_ITEM_ID RETURNING ARTICLEID INTO ARTICLE_ID;
        EXECUTE PROCEDURE SP_FIX_SINGLE_ART_DENORM_VALUES (ARTICLE_ID);
    END
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Writes the differences that the running inventory has found for an article into its protocol, and changes
-- the lots. Where several lots were counted as one, a surplus goes to the newest of them. A shortage is taken
-- from the oldest ones first, then from the parcel's other lots, never below 0.

SET TERM ^;

CREATE PROCEDURE SP_APPLY_INVENTORY (PROTOCOL_ID INTEGER, ARTICLE_ID INTEGER, STORE INTEGER)
AS
    DECLARE REST INTEGER;
    DECLARE DELTA INTEGER;
    DECLARE HAS_MOVED BOOLEAN = FALSE;
BEGIN
    FOR SELECT T.*
        FROM PARCEL P
        LEFT JOIN INVENTORY_TEMP T ON T.PARCEL_ID = P.ID
        WHERE P.ARTICLE_ID = :ARTICLE_ID AND (T.QUANTITY_DELTA <> 0 OR T.SHELF_ID IS NOT NULL)
        AS CURSOR T
    DO
    BEGIN
        REST = T.QUANTITY_DELTA;
        -- CLOSENESS is 1 for the lots that were counted. If prices have changed since, no lot is like them,
        -- and all of the parcel have 1.
        FOR SELECT ID, QUANTITY_LEFT, FROM_NEWEST, CLOSENESS
            FROM (SELECT ID, QUANTITY_LEFT, DEL_DATE,
                         RANK() OVER (ORDER BY IS_ALIKE DESC) CLOSENESS,
                         ROW_NUMBER() OVER (ORDER BY IS_ALIKE DESC, DEL_DATE DESC, ID DESC) FROM_NEWEST
                  FROM (SELECT I.ID, I.QUANTITY_LEFT, D.DEL_DATE,
                               I.BUY_PRICE = :T.BUY_PRICE AND I.SALE_PRICE = :T.SALE_PRICE IS_ALIKE
                        FROM DELIVERY_ITEM I
                        LEFT JOIN DELIVERY D ON D.ID = I.DELIVERY_ID
                        WHERE I.PARCEL_ID = :T.PARCEL_ID AND D.SUPPLIER_ID + 0 = :T.SUPPLIER_ID
                          AND D.DEL_TYPE_ID + 0 = :T.DELIVERY_TYPE_ID
                          AND (:STORE <> 1 OR I.IS_NOT_FOR_SALE IS DISTINCT FROM 'T')))
            WHERE CLOSENESS = 1 OR :T.QUANTITY_DELTA < 0
            ORDER BY CLOSENESS, FROM_NEWEST DESC
            AS CURSOR L
        DO
        BEGIN
            DELTA = IIF(REST < 0, MAXVALUE(REST, MINVALUE(-FN_LOT_PRESENT(L.ID, NULL), 0)), IIF(L.FROM_NEWEST = 1, REST, 0));
            REST = REST - DELTA;
            HAS_MOVED = HAS_MOVED OR DELTA <> 0;
            IF (DELTA <> 0 OR (L.CLOSENESS = 1 AND T.SHELF_ID IS NOT NULL)) THEN
                UPDATE DELIVERY_ITEM
                SET QUANTITY_LEFT = QUANTITY_LEFT + :DELTA, SHELF_ID = COALESCE(:T.SHELF_ID, SHELF_ID)
                WHERE ID = :L.ID;
            IF (DELTA <> 0) THEN
                INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, QUANTITY, OLD_QUANTITY_LEFT)
                VALUES (NEXT VALUE FOR INV_COR_ITEM_ID, :PROTOCOL_ID, :L.ID, :DELTA, :L.QUANTITY_LEFT);
        END
    END

    INSERT INTO INVENTORIZED_ITEMS (ID, ARTICLE_ID, INV_COR_ID)
    VALUES (NEXT VALUE FOR INVENTORIZED_ITEMS_ID, :ARTICLE_ID, :PROTOCOL_ID);
    IF (NOT HAS_MOVED) THEN  -- for lots that have moved, triggers did it
        EXECUTE PROCEDURE SP_FIX_SINGLE_ART_DENORM_VALUES (ARTICLE_ID);
END^

SET TERM ;^
COMMIT;
-- The purchases from one day to another, both included, a row for each of these:
--
--   a delivery
--   a correction of a delivery, with its INV_COR_ID
--   a change of sale prices, for each store that it touched, with SUPPLIER_ID 0
--   a supplier's credit note over a sum (IS_CREDIT_NOTE), at the standard rate of VAT
--   with CONSIGNED_AS_REPORTED a report about consignment goods, at what was sold of them, instead of their deliveries
--
-- With a PRODUCER_ID only his goods count. SUM_RABAT_ columns are the rebate in goods, at the supplier's
-- prices and at the sale prices; SUM_SRABAT is the rebate in money, which comes later. IS_INNER marks goods
-- that nobody has invoiced: those from the pharmacy's own firm, from another of its stores, and from before
-- the program. MARGIN is what the sale prices leave, without the VAT that the pharmacy pays or deducts.

SET TERM ^;

CREATE PROCEDURE SP_SPR_DNEVNIK_NA_POKUPKITE (START_DATE DATE, END_DATE DATE, PRODUCER_ID INTEGER = NULL,
                                             CONSIGNED_AS_REPORTED BOOLEAN = FALSE)
RETURNS (
    DELIVERY_ID INTEGER, INV_COR_ID INTEGER, IS_SALE_PRICE_COR_PROTOCOL CHAR(1), DELIVERY_TYPE_ID INTEGER, DELIVERY_DATE DATE,
    DELIVERY_IS_TAXED CHAR(1), DOCUMENT_NO INTEGER, INV_COR_DOCUMENT_NO INTEGER, INVOICE_NO VARCHAR(50), INVOICE_DATE DATE,
    PAYMENT_DATE DATE, DEL_PAYMENT_TYPE_ID INTEGER, USER_ID INTEGER, SUPPLIER_ID INTEGER, SUM_SUPPLIER_PRICE NUMERIC(18,2),
    TOTAL_BUY_PRICE NUMERIC(18,2), TOTAL_BUY_PRICE_NO_VAT NUMERIC(18,2), SUM_SALE_PRICE NUMERIC(18,2),
    SUM_SALE_PRICE_NO_VAT NUMERIC(18,2), MARGIN NUMERIC(18,2), SUM_RABAT_BUY_PRICE NUMERIC(18,2), SUM_RABAT_BUY_PRICE_NO_VAT NUMERIC(18,2),
    SUM_RABAT_SALE_PRICE NUMERIC(18,2), SUM_RABAT_SALE_PRICE_NO_VAT NUMERIC(18,2), SUM_SRABAT NUMERIC(18,2),
    DOCUMENT_NAME VARCHAR(30), PAYMENT_TYPE_NAME VARCHAR(100), USER_NAME VARCHAR(100), SUPPLIER_NAME VARCHAR(255),
    SUPPLIER_BULSTAT VARCHAR(30), SUPPLIER_TAX_NO VARCHAR(30), SUPPLIER_VAT_ID VARCHAR(20), IS_INNER BOOLEAN, IS_TRANSFER BOOLEAN,
    IS_CREDIT_NOTE BOOLEAN)
AS
    DECLARE MADE_AT TIMESTAMP;
BEGIN
    FOR SELECT D.ID, C.ID, 'F', D.DEL_TYPE_ID, COALESCE(C.DOCUMENT_DATE, D.DEL_DATE), D.IS_TAXED,
               COALESCE(C.DOCUMENT_NO, D.DOCUMENT_NO), IIF(C.ID IS NULL, NULL, D.DOCUMENT_NO),
               IIF(C.ID IS NULL, D.INVOICE_NO, C.INVOICE_NO), IIF(C.ID IS NULL, D.INVOICE_DATE, C.INVOICE_DATE), D.PAYMENT_DATE,
               COALESCE(C.DEL_PAYMENT_TYPE_ID, D.DEL_PAYMENT_TYPE_ID, 1), COALESCE(C.USER_ID, D.USER_ID), D.SUPPLIER_ID, T.LISTED,
               IIF(T.IS_AS_INVOICED, D.TOTAL_BUY_PRICE, T.BUY),
               IIF(T.IS_AS_INVOICED, D.TOTAL_BUY_PRICE - IIF(D.IS_TAXED = 'T', COALESCE(D.TOTAL_BUY_PRICE_VAT, 0), 0), T.BUY_NET),
               T.SALE, T.SALE_NET, T.FREE, T.FREE_NET, T.FREE_SALE, T.FREE_SALE_NET,
               IIF(T.IS_AS_INVOICED, COALESCE(D.REBATE_AMOUNT, 0), 0), T.IS_TRANSFER, FALSE
        FROM (SELECT DELIVERY_ID, INV_COR_ID, IS_TRANSFER, INV_COR_ID IS NULL AND :PRODUCER_ID IS NULL IS_AS_INVOICED,
                     SUM(TOTAL_SUPPLIER_PRICE) LISTED, SUM(TOTAL_BUY_PRICE) BUY, SUM(TOTAL_BUY_PRICE / BOUGHT_WITH_VAT) BUY_NET,
                     SUM(TOTAL_SALE_PRICE) SALE, SUM(TOTAL_SALE_PRICE / SOLD_WITH_VAT) SALE_NET,
                     SUM(IIF(IS_REBATE, TOTAL_SUPPLIER_PRICE, 0)) FREE,
                     SUM(IIF(IS_REBATE, TOTAL_SUPPLIER_PRICE / BOUGHT_WITH_VAT, 0)) FREE_NET,
                     SUM(IIF(IS_REBATE, TOTAL_SALE_PRICE, 0)) FREE_SALE,
                     SUM(IIF(IS_REBATE, TOTAL_SALE_PRICE / SOLD_WITH_VAT, 0)) FREE_SALE_NET
              FROM SP_SPR_STAT_NA_DOST_PO_POZICII(:START_DATE, :END_DATE) L
              WHERE :PRODUCER_ID IS NULL OR :PRODUCER_ID = (SELECT PRODUCER_ID FROM ARTICLE WHERE ID = L.ARTICLE_ID)
              GROUP BY DELIVERY_ID, INV_COR_ID, IS_TRANSFER) T
        LEFT JOIN DELIVERY D ON D.ID = T.DELIVERY_ID
        LEFT JOIN INV_COR C ON C.ID = T.INV_COR_ID
        WHERE NOT :CONSIGNED_AS_REPORTED OR D.DEL_TYPE_ID <> 3 OR T.IS_TRANSFER

        UNION ALL
        SELECT NULL, NULL, 'F', 3, MAX(MADE_AT), MAX(IS_TAXED), ID, NULL, NULL, NULL, CAST(MAX(MADE_AT) AS DATE), 1, NULL, SUPPLIER_ID,
               SUM(BUY), SUM(BUY), SUM(BUY / BOUGHT_WITH_VAT), SUM(SALE), SUM(SALE / SOLD_WITH_VAT), 0, 0, 0, 0, 0, FALSE, FALSE
        FROM (SELECT R.ID, R.REPORT_DATE MADE_AT, R.SUPPLIER_ID, D.IS_TAXED, C.TOTAL_BUY_PRICE BUY,
                     1 + IIF(D.IS_TAXED = 'T', COALESCE(L.VAT, 0), 0) / 100 BOUGHT_WITH_VAT,
                     C.PACKS * (SELECT DEL_ITEM_SALE_PRICE FROM SP_GET_DI_SALE_PRICE(L.ID, R.REPORT_DATE)) SALE,
                     1 + IIF(FN_CHARGES_VAT(R.REPORT_DATE), FN_VAT_RATE(L.ID), 0) / 100 SOLD_WITH_VAT
              FROM CONSIGN_REPORT R
              LEFT JOIN SP_SPR_CONSIGN_REPORT(R.BEGIN_DATE, R.END_DATE, R.SUPPLIER_ID, R.ID) C ON TRUE
              LEFT JOIN DELIVERY_ITEM L ON L.ID = C.DELIVERY_ITEM_ID
              LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
              LEFT JOIN ARTICLE A ON A.ID = L.ARTICLEID
              WHERE :CONSIGNED_AS_REPORTED AND R.REPORT_DATE >= :START_DATE AND R.REPORT_DATE < :END_DATE + 1
                AND (:PRODUCER_ID IS NULL OR A.PRODUCER_ID = :PRODUCER_ID))
        GROUP BY ID, SUPPLIER_ID

        UNION ALL
        SELECT NULL, NULL, 'T', DEL_TYPE_ID, DOCUMENT_DATE, NULL, DOCUMENT_NO, NULL, NULL, NULL, NULL, NULL, USER_ID, 0, 0, 0, 0,
               SUM(DEARER), SUM(DEARER / WITH_VAT), 0, 0, 0, 0, 0, FALSE, FALSE
        FROM (SELECT C.DOCUMENT_NO, C.DOCUMENT_DATE, C.USER_ID, D.DEL_TYPE_ID,
                     (I.NEW_SALE_PRICE - I.OLD_SALE_PRICE) * (I.QUANTITY_LEFT * 1E0 / COALESCE(M.FACTOR, 1)) DEARER,
                     1 + IIF(FN_CHARGES_VAT(C.DOCUMENT_DATE),
                             COALESCE(IIF(D.IS_TAXED = 'T', L.VAT, FN_VAT_RATE(L.ID)), 0), 0) / 100 WITH_VAT
              FROM SALE_PRICE_COR C
              LEFT JOIN SALE_PRICE_COR_ITEM I ON I.SALE_PRICE_COR_ID = C.ID
              LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
              LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
              LEFT JOIN MEASURE M ON M.ARTICLE_ID = L.ARTICLEID AND M.IS_ATOMIC = 'T'
              WHERE C.DOCUMENT_DATE >= :START_DATE AND C.DOCUMENT_DATE < :END_DATE + 1 AND L.ID IS NOT NULL
                AND (:PRODUCER_ID IS NULL OR :PRODUCER_ID = (SELECT PRODUCER_ID FROM ARTICLE WHERE ID = L.ARTICLEID)))
        GROUP BY DEL_TYPE_ID, DOCUMENT_DATE, DOCUMENT_NO, USER_ID

        UNION ALL
        SELECT NULL, NULL, 'F', DEL_TYPE_ID, CAST(DOCUMENT_DATE AS TIMESTAMP), 'T', DOCUMENT_NO, NULL, INVOICE_NO, INVOICE_DATE, DOCUMENT_DATE,
               COALESCE(DEL_PAYMENT_TYPE_ID, 1), USER_ID, SUPPLIER_ID, 0, -AMOUNT, -AMOUNT / 1.2E0, 0, 0, 0, 0, 0, 0, 0, FALSE, TRUE
        FROM SUPPLIER_INV_COR
        WHERE DOCUMENT_DATE BETWEEN :START_DATE AND :END_DATE AND :PRODUCER_ID IS NULL

        INTO DELIVERY_ID, INV_COR_ID, IS_SALE_PRICE_COR_PROTOCOL, DELIVERY_TYPE_ID, MADE_AT, DELIVERY_IS_TAXED, DOCUMENT_NO,
             INV_COR_DOCUMENT_NO, INVOICE_NO, INVOICE_DATE, PAYMENT_DATE, DEL_PAYMENT_TYPE_ID, USER_ID, SUPPLIER_ID,
             SUM_SUPPLIER_PRICE, TOTAL_BUY_PRICE, TOTAL_BUY_PRICE_NO_VAT, SUM_SALE_PRICE, SUM_SALE_PRICE_NO_VAT, SUM_RABAT_BUY_PRICE,
             SUM_RABAT_BUY_PRICE_NO_VAT, SUM_RABAT_SALE_PRICE, SUM_RABAT_SALE_PRICE_NO_VAT, SUM_SRABAT, IS_TRANSFER, IS_CREDIT_NOTE
    DO
    BEGIN
        DELIVERY_DATE = MADE_AT;
        DOCUMENT_NAME = TRIM(IIF(DELIVERY_ID IS NULL,
                                 IIF(IS_CREDIT_NOTE, 'Кредитно известие', IIF(SUPPLIER_ID = 0, 'Нови цени', 'Отчет')),
                                 IIF(INV_COR_ID IS NOT NULL, 'Корекция', IIF(IS_TRANSFER, 'Трансфер', 'Доставка'))))
            || DECODE(DELIVERY_TYPE_ID, 2, ' НЗОК', 3, ' конс.', '');  -- since each store has its own numbers
        PAYMENT_TYPE_NAME = (SELECT NAME FROM N_DEL_PAYMENT_TYPE WHERE ID = :DEL_PAYMENT_TYPE_ID);
        USER_NAME = (SELECT NAME FROM APP_USER WHERE ID = :USER_ID);
        SUPPLIER_NAME = 'Промяна на продажни цени';
        SUPPLIER_BULSTAT = NULL;
        SUPPLIER_TAX_NO = NULL;
        SUPPLIER_VAT_ID = NULL;
        IS_INNER = FALSE;
        IF (SUPPLIER_ID <> 0) THEN
            SELECT COALESCE(D.NAME, S.NAME), IIF(D.ID IS NULL, S.BULSTAT, D.BULSTAT), S.TAX_NO, IIF(D.ID IS NULL, S.VAT_ID, D.VAT_ID),
                   :IS_TRANSFER OR COALESCE(S.STICKER = '00', FALSE) OR COALESCE(D.IS_OWN_FIRM, FALSE)
            FROM SUPPLIER S
            LEFT JOIN DELIVERY_SENDER D ON D.ID = :DELIVERY_ID
            WHERE S.ID = :SUPPLIER_ID
            INTO SUPPLIER_NAME, SUPPLIER_BULSTAT, SUPPLIER_TAX_NO, SUPPLIER_VAT_ID, IS_INNER;
        MARGIN = SUM_SALE_PRICE_NO_VAT - IIF(FN_CHARGES_VAT(MADE_AT), TOTAL_BUY_PRICE_NO_VAT, TOTAL_BUY_PRICE);
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- Makes a supplier's next consignment report and marks the lines that it settles. Answers -1, and stores nothing, when it
-- would be worth nothing.

SET TERM ^;

CREATE PROCEDURE SP_SAVE_CONSIGN_REPORT (START_DATE DATE, END_DATE DATE, SUPPLIER_ID INTEGER, REPORT_DATE TIMESTAMP)
RETURNS (REPORT_ID INTEGER)
AS
    DECLARE TOTAL NUMERIC(18,2);
BEGIN
    REPORT_ID = -1;
    TOTAL = (SELECT SUM(TOTAL_BUY_PRICE) FROM SP_SPR_CONSIGN_REPORT(:START_DATE, :END_DATE, :SUPPLIER_ID, -1));
    IF (TOTAL <> 0) THEN
    BEGIN
        REPORT_ID = NEXT VALUE FOR CONSIGN_REPORT_ID;
        INSERT INTO CONSIGN_REPORT (ID, SUPPLIER_ID, REPORT_DATE, BEGIN_DATE, END_DATE, TOTAL_BUY_PRICE)
        VALUES (:REPORT_ID, :SUPPLIER_ID, :REPORT_DATE, :START_DATE, :END_DATE + TIME '23:59:59', :TOTAL);
        INSERT INTO CONSIGN_REPORT_PRICE (CONSIGN_REPORT_ID, DELIVERY_ITEM_ID, BUY_PRICE)
        SELECT :REPORT_ID, DELIVERY_ITEM_ID, BUY_PRICE
        FROM SP_SPR_CONSIGN_REPORT(:START_DATE, :END_DATE, :SUPPLIER_ID, -1);
        -- Sorted, so that all lines are read before the first is marked.
        FOR SELECT * FROM SP_CONSIGN_LINES(:START_DATE, :END_DATE, :SUPPLIER_ID, -1) ORDER BY LOT_ID AS CURSOR L DO
        BEGIN
            UPDATE SALE_ITEM SET CONSIGN_REPORT_ID = :REPORT_ID WHERE ID = :L.SALE_ITEM_ID;
            UPDATE SALE_COR_ITEM SET CONSIGN_REPORT_ID = :REPORT_ID WHERE ID = :L.SALE_COR_ITEM_ID;
            UPDATE CONSIGN_CHANGE SET CONSIGN_REPORT_ID = :REPORT_ID WHERE ID = :L.CHANGE_ID;
        END
    END
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- A customer's free sales of a period that are paid later, with what is paid, credited (below 0) and still
-- open. SECOND_PASS isn't used.

SET TERM ^;

CREATE PROCEDURE SP_SALE_PAYMENT (START_DATE DATE, END_DATE DATE, CUSTOMER_ID INTEGER, SECOND_PASS CHAR(1))
RETURNS (SALE_ID INTEGER, DOCUMENT_NO INTEGER, INVOICE_NO BIGINT, SALE_DATE TIMESTAMP, PAYMENT_DATE DATE,
         PAID NUMERIC(18,4), NOT_PAID NUMERIC(18,4), COR_SUM NUMERIC(18,4))
AS
BEGIN
    FOR SELECT S.ID, S.DOCUMENT_NO, S.INVOICE_NO, S.SALE_DATE, S.PAYMENT_DATE
        FROM SALE_ON_CREDIT S
        WHERE S.CUSTOMER_ID = :CUSTOMER_ID
          AND S.SALE_DATE >= :START_DATE AND S.SALE_DATE < :END_DATE + 1
          AND EXISTS (SELECT 1 FROM SALE_ITEM I WHERE I.SALE_ID = S.ID)
        INTO SALE_ID, DOCUMENT_NO, INVOICE_NO, SALE_DATE, PAYMENT_DATE
    DO
    BEGIN
        PAID = (SELECT COALESCE(SUM(AMOUNT), 0) FROM SALE_PAYMENT WHERE SALE_ID = :SALE_ID);
        COR_SUM = (SELECT COALESCE(SUM((SELECT TOTAL FROM SP_SALE_COR_TOTAL(C.ID))), 0) FROM SALE_COR C WHERE C.SALE_ID = :SALE_ID);
        NOT_PAID = (SELECT TOTAL FROM SP_SALE_TOTAL(:SALE_ID)) + COR_SUM - PAID;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- What was sold from one moment up to another, lot by lot, and what credit notes of that time took back,
-- below 0. All reports take the worth of a line from here.
--
-- A line is paid by the CLIENT, who gets the discounts, by the FUND, and by the state for a VETERAN.
-- PACK_PRICE is what they pay together for a pack. Money is with VAT; divide by WITH_VAT for the net.
--
-- The rows of a document add up to its receipt. If rounding leaves a difference, it follows the last line as
-- a row without quantity. Lines of a merged sale have the moment when they were sold, and add up to the
-- receipt of that sale. The lots of a prescription's medicine add up to its line; a prescription is only
-- taken back as a whole.
--
-- COST has the corrections of suppliers up to the day of the row. COST_NET is without VAT where the pharmacy
-- deducted it. Callers that need neither the cost nor the store save half of the time without WITH_COST.

SET TERM ^;

CREATE PROCEDURE SP_SPR_STAT_NA_PRODAVBITE (
    SINCE TIMESTAMP, UNTIL TIMESTAMP, ONLY_CREDITED BOOLEAN = FALSE, ONLY_SALE_ID INTEGER = NULL,
    WITH_COST BOOLEAN = TRUE)
RETURNS (
    SALE_ID INTEGER, SALE_COR_ID INTEGER, SALE_DATE TIMESTAMP, N_SALE_TYPE_ID INTEGER, SALE_IS_TAXED CHAR(1),
    IS_TICKET_PRINTED CHAR(1), SALE_ITEM_ID INTEGER, LOT_ID INTEGER, ARTICLE_ID INTEGER, DELIVERY_TYPE_ID INTEGER,
    QUANTITY INTEGER, PACKS DOUBLE PRECISION, GROSS NUMERIC(18,2), CLIENT NUMERIC(18,2), FUND NUMERIC(18,2),
    VETERAN NUMERIC(18,2), TOTAL NUMERIC(18,2), WITH_VAT DOUBLE PRECISION, COST DOUBLE PRECISION, COST_NET DOUBLE PRECISION,
    PACK_PRICE NUMERIC(18,4))
AS
    DECLARE MERGED_OF TIMESTAMP;  -- the moment of the merged sale whose lines are read; else null
    DECLARE SALE_DISCOUNT DOUBLE PRECISION;
    DECLARE METHOD INTEGER;
    DECLARE IS_VETERAN BOOLEAN;
    DECLARE IS_ROUNDED BOOLEAN;  -- whether rounding can leave a difference between the lines and the receipt
    DECLARE CLIENT_SUM NUMERIC(18,2);
    DECLARE FUND_SUM NUMERIC(18,2);
    DECLARE UNITS INTEGER;
    DECLARE FACTOR DOUBLE PRECISION;
    DECLARE PRICE NUMERIC(18,4);
    DECLARE EARLIER_UNITS INTEGER;
    DECLARE LOWERED_BY NUMERIC(18,4);
    DECLARE DISCOUNT DOUBLE PRECISION;
    DECLARE KEPT DOUBLE PRECISION;  -- the part of a price that the discount of the sale leaves
    DECLARE EXACT DOUBLE PRECISION;
    DECLARE BUY_PRICE NUMERIC(18,4);
    DECLARE BOUGHT_WITH_VAT DOUBLE PRECISION;

    -- The worth of an article in a free sale, rounded as on its line, after
    -- a document has been counted up to an item. NOTE_ID is a credit note,
    -- whose items are taken off all that was sold; null is the sale itself.
    DECLARE FUNCTION WORTH_SO_FAR (SALE_ID INTEGER, ARTICLE_ID INTEGER, NOTE_ID INTEGER, ITEM_ID INTEGER)
    RETURNS NUMERIC(18,2) AS
    BEGIN
        RETURN (SELECT COALESCE(SUM(CAST(UNITS * FN_DISCOUNTED_PRICE(:SALE_ID, PRICE, DISCOUNT) / FACTOR AS NUMERIC(18,4))), 0)
                FROM (SELECT I.DISCOUNT, CAST(COALESCE(MAX(M.FACTOR), 1) AS DOUBLE PRECISION) FACTOR,
                             I.GIVEN_QUANTITY + COALESCE(SUM(C.DELTA_QUANTITY), 0) UNITS,
                             I.UNIT_SALE_PRICE + COALESCE(SUM(C.DELTA_PRICE), 0) PRICE
                      FROM SALE_ITEM I
                      LEFT JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
                      LEFT JOIN SALE_COR_ITEM C ON C.SALE_ITEM_ID = I.ID
                          AND (C.SALE_COR_ID < :NOTE_ID OR (C.SALE_COR_ID = :NOTE_ID AND I.ID <= :ITEM_ID))
                      WHERE I.SALE_ID = :SALE_ID AND I.ARTICLE_ID + 0 = :ARTICLE_ID AND (:NOTE_ID IS NOT NULL OR I.ID <= :ITEM_ID)
                      GROUP BY I.ID, I.DISCOUNT, I.GIVEN_QUANTITY, I.UNIT_SALE_PRICE));
    END
BEGIN
    FOR SELECT ID, NULL, SALE_DATE, NULL, SALE_TYPE_ID, COALESCE(IS_TAXED, 'F'), COALESCE(IS_TICKET_PRINTED, 'F'),
               COALESCE(DISCOUNT, 0), DISCOUNT_METHOD
        FROM SALE
        WHERE SALE_DATE >= :SINCE AND SALE_DATE < IIF(:ONLY_CREDITED, :SINCE, :UNTIL) AND ID + 0 = COALESCE(:ONLY_SALE_ID, ID)
        UNION ALL
        SELECT S.ID, NULL, M.SOLD_AT, M.SOLD_AT, S.SALE_TYPE_ID, COALESCE(S.IS_TAXED, 'F'), COALESCE(S.IS_TICKET_PRINTED, 'F'),
               COALESCE(S.DISCOUNT, 0), S.DISCOUNT_METHOD
        FROM (SELECT DISTINCT SALE_ID, SOLD_AT
              FROM SALE_ITEM
              WHERE SOLD_AT >= :SINCE AND SOLD_AT < IIF(:ONLY_CREDITED, :SINCE, :UNTIL)
                AND SALE_ID + 0 = COALESCE(:ONLY_SALE_ID, SALE_ID)) M
        LEFT JOIN SALE S ON S.ID = M.SALE_ID
        UNION ALL
        SELECT S.ID, C.ID, C.DOCUMENT_DATE, NULL, S.SALE_TYPE_ID, COALESCE(S.IS_TAXED, 'F'), COALESCE(S.IS_TICKET_PRINTED, 'F'),
               COALESCE(S.DISCOUNT, 0), S.DISCOUNT_METHOD
        FROM SALE_COR C
        LEFT JOIN SALE S ON S.ID = C.SALE_ID
        WHERE C.DOCUMENT_DATE >= :SINCE AND C.DOCUMENT_DATE < :UNTIL AND C.SALE_ID + 0 = COALESCE(:ONLY_SALE_ID, C.SALE_ID)
        INTO SALE_ID, SALE_COR_ID, SALE_DATE, MERGED_OF, N_SALE_TYPE_ID, SALE_IS_TAXED, IS_TICKET_PRINTED, SALE_DISCOUNT, METHOD
    DO
    BEGIN
        IS_VETERAN = SALE_DISCOUNT <> 0 AND EXISTS (SELECT 1 FROM VETERAN_SALE WHERE ID = :SALE_ID AND IS_VETERAN_SALE = 'T');
        IS_ROUNDED = SALE_COR_ID IS NOT NULL;
        KEPT = IIF(SALE_DISCOUNT = 0, 1, FN_LESS_DISCOUNT(1, SALE_DISCOUNT, METHOD));
        CLIENT_SUM = 0;
        FUND_SUM = 0;
        QUANTITY = NULL;

        FOR SELECT I.ID, I.DELIVERY_ITEM_ID, I.ARTICLE_ID, I.GIVEN_QUANTITY, I.UNIT_SALE_PRICE, COALESCE(I.DISCOUNT, 0),
                   1 + IIF(:SALE_IS_TAXED = 'T', COALESCE(I.VAT, 0), 0) / 100, COALESCE(M.FACTOR, 1)
            FROM SALE_ITEM I
            LEFT JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
            WHERE I.SALE_ID = :SALE_ID
              AND IIF(:SALE_COR_ID IS NULL, I.SOLD_AT IS NOT DISTINCT FROM :MERGED_OF,
                      EXISTS (SELECT 1 FROM SALE_COR_ITEM WHERE SALE_ITEM_ID = I.ID AND SALE_COR_ID + 0 = :SALE_COR_ID))
            INTO SALE_ITEM_ID, LOT_ID, ARTICLE_ID, UNITS, PRICE, DISCOUNT, WITH_VAT, FACTOR
        DO
        BEGIN
            QUANTITY = UNITS;
            IF (SALE_COR_ID IS NOT NULL) THEN  -- goods come back or get cheaper, starting from what earlier notes have left
            BEGIN
                SELECT SUM(IIF(SALE_COR_ID = :SALE_COR_ID, COALESCE(DELTA_QUANTITY, 0), 0)),
                       SUM(IIF(SALE_COR_ID = :SALE_COR_ID, -COALESCE(DELTA_PRICE, 0), 0)),
                       :UNITS + SUM(IIF(SALE_COR_ID < :SALE_COR_ID, COALESCE(DELTA_QUANTITY, 0), 0)),
                       :PRICE + SUM(IIF(SALE_COR_ID < :SALE_COR_ID, COALESCE(DELTA_PRICE, 0), 0))
                FROM SALE_COR_ITEM
                WHERE SALE_ITEM_ID = :SALE_ITEM_ID
                INTO QUANTITY, LOWERED_BY, UNITS, PRICE;
                UNITS = IIF(QUANTITY < 0, QUANTITY, -UNITS);
                PRICE = IIF(QUANTITY < 0, PRICE, LOWERED_BY);
            END

            EXACT = UNITS / FACTOR * PRICE;
            GROSS = EXACT;
            CLIENT = GROSS;
            FUND = 0;
            VETERAN = 0;
            PACK_PRICE = PRICE;
            IF (N_SALE_TYPE_ID = 2 AND QUANTITY <> 0) THEN
            BEGIN
                SELECT COALESCE(SUM(GIVEN_QUANTITY), 0)
                FROM SALE_ITEM
                WHERE SALE_ID = :SALE_ID AND ARTICLE_ID + 0 = :ARTICLE_ID AND ID + 0 < :SALE_ITEM_ID
                INTO EARLIER_UNITS;
                UNITS = EARLIER_UNITS + ABS(QUANTITY);
                SELECT SIGN(:QUANTITY) * (PATIENT_PRICE * :UNITS / L.UNITS - PATIENT_PRICE * :EARLIER_UNITS / L.UNITS),
                       SIGN(:QUANTITY) * (REIMBURSATION_PRICE * :UNITS / L.UNITS - REIMBURSATION_PRICE * :EARLIER_UNITS / L.UNITS)
                FROM SP_PRESCRIPTION_LINES(:SALE_ID, :ARTICLE_ID) L
                INTO CLIENT, FUND;
                CLIENT = CLIENT * KEPT;
                PACK_PRICE = (CLIENT + FUND) * FACTOR / QUANTITY;
                IS_ROUNDED = SALE_DISCOUNT <> 0;
            END
            ELSE IF (DISCOUNT <> 0 OR SALE_DISCOUNT <> 0) THEN
            BEGIN
                PRICE = FN_DISCOUNTED_PRICE(SALE_ID, PRICE, DISCOUNT);
                PACK_PRICE = PRICE * IIF(IS_VETERAN, 1, KEPT);
                EXACT = UNITS / FACTOR * PRICE;
                CLIENT = EXACT * KEPT;
                IF (IS_VETERAN) THEN  -- rounded for the whole article, whatever its lots and credit notes
                    VETERAN = WORTH_SO_FAR(SALE_ID, ARTICLE_ID, SALE_COR_ID, SALE_ITEM_ID)
                              - WORTH_SO_FAR(SALE_ID, ARTICLE_ID, SALE_COR_ID, SALE_ITEM_ID - 1) - CLIENT;
                IS_ROUNDED = TRUE;
            END
            ELSE IF (ABS(EXACT - GROSS) > 1e-7 OR PRICE <> ROUND(PRICE, 2)) THEN
                IS_ROUNDED = TRUE;

            TOTAL = CLIENT + FUND + VETERAN;
            CLIENT_SUM = CLIENT_SUM + CLIENT;
            FUND_SUM = FUND_SUM + FUND;
            PACKS = QUANTITY / FACTOR;
            IF (WITH_COST) THEN
            BEGIN
                SELECT D.DEL_TYPE_ID, 1 + IIF(D.IS_TAXED = 'T', COALESCE(L.VAT, 0), 0) / 100,
                       L.BUY_PRICE + (SELECT DELTA_PRICE FROM SP_SPR_ARTICLE_PRICE_COR(:SALE_DATE, L.ID))
                FROM DELIVERY_ITEM L
                LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                WHERE L.ID = :LOT_ID
                INTO DELIVERY_TYPE_ID, BOUGHT_WITH_VAT, BUY_PRICE;
                COST = PACKS * BUY_PRICE;
                COST_NET = COST / IIF(SALE_IS_TAXED = 'T', BOUGHT_WITH_VAT, 1);
            END
            SUSPEND;
        END
        IF (QUANTITY IS NULL OR NOT IS_ROUNDED) THEN
            CONTINUE;

        FUND = FUND_SUM;
        IF (N_SALE_TYPE_ID <> 2) THEN
        BEGIN
            CLIENT = IIF(SALE_COR_ID IS NULL, (SELECT TOTAL FROM SP_SALE_TOTAL(:SALE_ID, :MERGED_OF)),
                         (SELECT TOTAL FROM SP_SALE_COR_TOTAL(:SALE_COR_ID)));
            IF (SALE_COR_ID IS NULL AND MERGED_OF IS NULL) THEN
                CLIENT = CLIENT - (SELECT COALESCE(SUM((SELECT TOTAL FROM SP_SALE_TOTAL(:SALE_ID, M.SOLD_AT))), 0)
                                   FROM (SELECT DISTINCT SOLD_AT FROM SALE_ITEM WHERE SALE_ID = :SALE_ID) M
                                   WHERE M.SOLD_AT IS NOT NULL);
        END
        ELSE IF (SALE_COR_ID IS NULL) THEN
            SELECT TOTAL - REIMBURSED, REIMBURSED FROM SP_PURCHASE_VALUE(:SALE_ID) INTO CLIENT, FUND;
        ELSE IF ((SELECT SUM(GIVEN_QUANTITY) FROM SALE_ITEM WHERE SALE_ID = :SALE_ID) =
                 (SELECT -SUM(DELTA_QUANTITY) FROM SALE_COR_ITEM WHERE SALE_COR_ID = :SALE_COR_ID)) THEN
            SELECT REIMBURSED - TOTAL, -REIMBURSED FROM SP_PURCHASE_VALUE(:SALE_ID) INTO CLIENT, FUND;
        ELSE
            CONTINUE;

        CLIENT = CLIENT - CLIENT_SUM;
        FUND = FUND - FUND_SUM;
        VETERAN = IIF(IS_VETERAN, -CLIENT, 0);
        TOTAL = CLIENT + FUND + VETERAN;
        QUANTITY = 0;
        PACKS = 0;
        GROSS = 0;
        COST = 0;
        COST_NET = 0;
        IF (CLIENT <> 0 OR FUND <> 0) THEN
            SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The customers who bought enough in a period, whose end is left out, with the discount of the highest tier that
-- they reach. What they brought back doesn't count. A tier that asks for 0 is not in use. Without a sale type, sales of
-- both kinds count.

SET TERM ^;

CREATE PROCEDURE SP_SPR_PROM_BY_TURNOVER (
    START_DATE DATE, END_DATE DATE, SALE_TYPE_ID INTEGER, GOOD_TURNOVER NUMERIC(18,4), GOOD_DISCOUNT NUMERIC(18,4),
    REGULAR_TURNOVER NUMERIC(18,4), REGULAR_DISCOUNT NUMERIC(18,4), VIP_TURNOVER NUMERIC(18,4), VIP_DISCOUNT NUMERIC(18,4))
RETURNS (ID INTEGER, NAME TYPE OF COLUMN CUSTOMER.NAME, TURNOVER NUMERIC(18,4), DISCOUNT NUMERIC(18,4))
AS
BEGIN
    FOR SELECT C.ID, C.NAME, T.TURNOVER
        FROM (SELECT S.CUSTOMER_ID, SUM(V.TOTAL + COALESCE((SELECT SUM(R.TOTAL)
                                                              FROM SALE_COR C
                                                              LEFT JOIN SP_SALE_COR_TOTAL(C.ID) R ON TRUE
                                                              WHERE C.SALE_ID = S.ID), 0)) TURNOVER
              FROM SALE S
              LEFT JOIN N18_SALE N ON N.ID = S.ID AND S.SALE_TYPE_ID = 2
              LEFT JOIN SP_PURCHASE_VALUE(S.ID) V ON TRUE
              WHERE S.SALE_DATE >= :START_DATE AND S.SALE_DATE < :END_DATE AND S.CUSTOMER_ID + 0 > 1
                AND N.IS_STORNED IS DISTINCT FROM 'T'
                AND (:SALE_TYPE_ID IS NULL OR S.SALE_TYPE_ID = :SALE_TYPE_ID)
              GROUP BY S.CUSTOMER_ID) T
        JOIN CUSTOMER C ON C.ID = T.CUSTOMER_ID
        WHERE T.TURNOVER >= :GOOD_TURNOVER
        INTO ID, NAME, TURNOVER
    DO
    BEGIN
        DISCOUNT = CASE WHEN VIP_TURNOVER > 0 AND TURNOVER >= VIP_TURNOVER THEN VIP_DISCOUNT
                        WHEN REGULAR_TURNOVER > 0 AND TURNOVER >= REGULAR_TURNOVER THEN REGULAR_DISCOUNT
                        ELSE GOOD_DISCOUNT END;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- All cash that came in (above 0) or went out from the first day to the last, a row for each document; all
-- sales of a seller are one row. Payments by card or through a bank are no cash, nor are deferred sales. A
-- debt is cash on the days of its payments. Goods that only move inside the firm cost nothing.

SET TERM ^;

CREATE PROCEDURE SP_CASH_MOVES (FIRST_DAY DATE, LAST_DAY DATE)
RETURNS (CODE VARCHAR(30), AMOUNT NUMERIC(18,2), NAME VARCHAR(255), KIND VARCHAR(200), USER_NAME VARCHAR(100))
AS
BEGIN
    FOR SELECT MIN(S.DOCUMENT_NO) || IIF(COUNT(*) > 1, ' - ' || MAX(S.DOCUMENT_NO), ''),
               SUM(CASE WHEN S.PAYMENT_TYPE_ID = 14 THEN
                            (SELECT SUM(PAYMENT_AMOUNT) FROM SALE_MIXED_PAYMENT WHERE SALE_ID = S.ID AND PAYMENT_TYPE_ID = 1)
                        WHEN S.SALE_TYPE_ID = 2 THEN (SELECT TOTAL - REIMBURSED FROM SP_PURCHASE_VALUE(S.ID))
                        ELSE (SELECT TOTAL FROM SP_SALE_TOTAL(S.ID)) END),
               COALESCE(U.NAME, ''), TRIM(IIF(S.SALE_TYPE_ID = 2, 'Рецепти НЗОК', 'Свободна продажба')), U.NAME
        FROM SALE S
        LEFT JOIN APP_USER U ON U.ID = S.USER_ID
        WHERE S.SALE_DATE >= :FIRST_DAY AND S.SALE_DATE < :LAST_DAY + 1 AND S.PAYMENT_TYPE_ID IN (1, 14)
          AND NOT EXISTS (SELECT 1 FROM SALE_ON_CREDIT WHERE ID = S.ID)
        GROUP BY S.SALE_TYPE_ID, U.NAME

        UNION ALL  -- merged sales that were paid on another day than the sale they are in now
        SELECT S.DOCUMENT_NO,
               SUM(IIF(M.SOLD_AT >= :FIRST_DAY AND M.SOLD_AT < :LAST_DAY + 1, 1, -1)
                   * CAST((SELECT TOTAL FROM SP_SALE_TOTAL(M.SALE_ID, M.SOLD_AT)) * FN_CASH_SHARE(S.ID) AS NUMERIC(18,2))),
               COALESCE(U.NAME, ''), 'Обединени продажби', U.NAME
        FROM (SELECT DISTINCT SALE_ID, SOLD_AT FROM SALE_ITEM WHERE SOLD_AT > '1900-01-01') M
        LEFT JOIN SALE S ON S.ID = M.SALE_ID
        LEFT JOIN APP_USER U ON U.ID = S.USER_ID
        WHERE S.PAYMENT_TYPE_ID IN (1, 14) AND NOT EXISTS (SELECT 1 FROM SALE_ON_CREDIT WHERE ID = S.ID)
          AND IIF(M.SOLD_AT >= :FIRST_DAY AND M.SOLD_AT < :LAST_DAY + 1, 1, 0)
              <> IIF(S.SALE_DATE >= :FIRST_DAY AND S.SALE_DATE < :LAST_DAY + 1, 1, 0)
        GROUP BY S.DOCUMENT_NO, U.NAME

        UNION ALL  -- payments of debts, with the share of cash that the sale has
        SELECT S.DOCUMENT_NO, CAST(P.AMOUNT * FN_CASH_SHARE(S.ID) AS NUMERIC(18,2)), COALESCE(C.NAME, ''), 'Плащане от клиент', NULL
        FROM SALE_PAYMENT P
        LEFT JOIN SALE S ON S.ID = P.SALE_ID
        LEFT JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID
        WHERE P.PAYMENT_DATE BETWEEN :FIRST_DAY AND :LAST_DAY AND S.PAYMENT_TYPE_ID + 0 IN (1, 14)

        UNION ALL  -- refunds of what was paid at the counter, for a prescription always as a whole; a debt just shrinks
        SELECT C.DOCUMENT_NO,
               IIF(S.SALE_TYPE_ID = 2, (SELECT REIMBURSED - TOTAL FROM SP_PURCHASE_VALUE(S.ID)),
                   (SELECT TOTAL FROM SP_SALE_COR_TOTAL(C.ID))),
               'Продажба № ' || S.DOCUMENT_NO, 'Сторно', U.NAME
        FROM SALE_COR C
        LEFT JOIN SALE S ON S.ID = C.SALE_ID
        LEFT JOIN APP_USER U ON U.ID = C.USER_ID
        WHERE C.DOCUMENT_DATE >= :FIRST_DAY AND C.DOCUMENT_DATE < :LAST_DAY + 1 AND FN_REFUND_PAYMENT_TYPE(S.ID) = 1
          AND NOT EXISTS (SELECT 1 FROM SALE_ON_CREDIT WHERE ID = S.ID)

        UNION ALL  -- protocols that were invoiced and paid on the spot
        SELECT H.DOCUMENT_NO, (SELECT TOTAL FROM SP_INV_COR_TOTAL(H.ID)), COALESCE(C.NAME, ''), 'Протокол', NULL
        FROM INV_COR H
        LEFT JOIN INV_COR_INVOICE N ON N.ID = H.ID
        LEFT JOIN INV_COR_ADD A ON A.ID = H.ID
        LEFT JOIN CUSTOMER C ON C.ID = H.CUSTOMER_ID
        WHERE H.DOCUMENT_DATE >= :FIRST_DAY AND H.DOCUMENT_DATE < :LAST_DAY + 1 AND N.INNER_INVOICE_NO + 0 > 0
          AND COALESCE(A.INV_PAYMENT_TYPE_ID, 1) = 1 AND COALESCE(A.INV_PAYMENT_DATE <= H.DOCUMENT_DATE, TRUE)
          AND NOT EXISTS (SELECT 1 FROM INV_COR_PAYMENT WHERE INV_COR_ID = H.ID)

        UNION ALL
        SELECT H.DOCUMENT_NO, P.AMOUNT, COALESCE(C.NAME, ''), 'Плащане по протокол', NULL
        FROM INV_COR_PAYMENT P
        LEFT JOIN INV_COR H ON H.ID = P.INV_COR_ID
        LEFT JOIN INV_COR_ADD A ON A.ID = H.ID
        LEFT JOIN CUSTOMER C ON C.ID = H.CUSTOMER_ID
        WHERE P.PAYMENT_DATE BETWEEN :FIRST_DAY AND :LAST_DAY AND COALESCE(A.INV_PAYMENT_TYPE_ID, 1) = 1

        UNION ALL  -- deliveries that were paid on the spot
        SELECT D.DOCUMENT_NO, -D.TOTAL_BUY_PRICE, R.NAME, 'Доставка', U.NAME
        FROM DELIVERY D
        LEFT JOIN SUPPLIER R ON R.ID = D.SUPPLIER_ID
        LEFT JOIN APP_USER U ON U.ID = D.USER_ID
        WHERE D.DEL_DATE >= :FIRST_DAY AND D.DEL_DATE < :LAST_DAY + 1
          AND COALESCE(D.DEL_PAYMENT_TYPE_ID, 1) = 1 AND D.PAYMENT_DATE = CAST(D.DEL_DATE AS DATE) AND D.DEL_TYPE_ID <> 3
          AND R.STICKER IS DISTINCT FROM '00' AND NOT EXISTS (SELECT 1 FROM Z_AUTOGEN_DELIVERY WHERE DELIVERY_ID = D.ID)
          AND NOT EXISTS (SELECT 1 FROM STORE_TRANSFER WHERE DEST_DOC_ID = D.ID)
          AND NOT (SELECT IS_OWN_FIRM FROM DELIVERY_SENDER WHERE ID = D.ID)
          AND NOT EXISTS (SELECT 1 FROM PAYMENT WHERE DELIVERY_ID = D.ID)

        UNION ALL
        SELECT P.ID, -P.AMOUNT, COALESCE(R.NAME, M.NAME, ''), 'Плащане към доставчик', NULL
        FROM DELIVERY_PAYMENT P
        LEFT JOIN INV_COR H ON P.DOCUMENT_TYPE_ID = 2 AND H.ID = P.DOCUMENT_ID
        LEFT JOIN DELIVERY D ON D.ID = IIF(P.DOCUMENT_TYPE_ID = 1, P.DOCUMENT_ID, H.DELIVERY_ID)
        LEFT JOIN SUPPLIER_INV_COR N ON P.DOCUMENT_TYPE_ID = 3 AND N.ID = P.DOCUMENT_ID
        LEFT JOIN SUPPLIER R ON R.ID = COALESCE(D.SUPPLIER_ID, N.SUPPLIER_ID)
        LEFT JOIN PRODUCER_COMPENSATION K ON P.DOCUMENT_TYPE_ID = 4 AND K.ID = P.DOCUMENT_ID
        LEFT JOIN PRODUCER M ON M.ID = K.PRODUCER_ID
        WHERE P.PAYMENT_DATE BETWEEN :FIRST_DAY AND :LAST_DAY AND P.PAYMENT_TYPE_ID = 1

        UNION ALL
        SELECT E.ID, -E.AMOUNT * (1 + COALESCE(E.VAT, 0) / 100), LEFT(COALESCE(E.REMARK, ''), 255), T.NAME, NULL
        FROM EXPENSE E
        LEFT JOIN EXPENSE_TYPE T ON T.ID = E.EXPENSE_TYPE_ID
        WHERE E.EXPENSE_DATE BETWEEN :FIRST_DAY AND :LAST_DAY
        INTO CODE, AMOUNT, NAME, KIND, USER_NAME
    DO
    BEGIN
        KIND = TRIM(KIND);
        IF (AMOUNT <> 0) THEN
            SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- Deletes a sale of any kind with its payments, and gives its goods back. Foreign keys refuse a sale that has
-- a credit note.

SET TERM ^;

CREATE PROCEDURE SP_DELETE_SALE (ASALE_ID INTEGER, AUSER_ID INTEGER)
AS
    DECLARE ITEM_ID INTEGER;
BEGIN
    FOR SELECT ID FROM SALE_ITEM WHERE SALE_ID = :ASALE_ID INTO ITEM_ID DO
        EXECUTE PROCEDURE SP_DELETE_SALE_ITEM(ITEM_ID, AUSER_ID);
    DELETE FROM PRESCRIPTION_PROTOCOL WHERE PRESCRIPTION_ID = :ASALE_ID;
    DELETE FROM E_PRESCRIPTION WHERE ID = :ASALE_ID;
    DELETE FROM SALE_RECEIVER WHERE ID = :ASALE_ID;
    -- The loyalty programme gives the points back that were paid for the sale.
    DELETE FROM LOYALTY_SPENT_POINTS WHERE ENTRY_KEY = (SELECT ENTRY_KEY FROM SALE WHERE ID = :ASALE_ID);
    DELETE FROM SALE WHERE ID = :ASALE_ID;
END^

SET TERM ;^
COMMIT;
-- Deletes a line of a fund's prescription. It is the same as for any sale.

SET TERM ^;

CREATE PROCEDURE SP_DELETE_PRESCRIPTION_ITEM (ASALE_ITEM_ID INTEGER, AUSER_ID INTEGER)
AS
BEGIN
    EXECUTE PROCEDURE SP_DELETE_SALE_ITEM(ASALE_ITEM_ID, AUSER_ID);
END^

SET TERM ;^
COMMIT;
-- The sales and protocols from one day to another for which something was still owed at the end of AT_DATE
-- (null: now). DOC_TYPE is 1 for a sale, and 10 or 11 for a protocol. COR_SUM is what was credited, below 0.

SET TERM ^;

CREATE PROCEDURE SP_SPR_NEPLATENI_KL_ZADYLJENIQ (START_DATE DATE, END_DATE DATE, AT_DATE DATE)
RETURNS (
    CUSTOMER_ID INTEGER, CUSTOMER_NAME VARCHAR(255), DOC_TYPE INTEGER, SALE_TYPE_ID INTEGER, DOCUMENT_NO INTEGER,
    INVOICE_NO BIGINT, SALE_DATE TIMESTAMP, PAYMENT_DATE DATE, TOTAL NUMERIC(18,2), COR_SUM NUMERIC(18,2), PAID NUMERIC(18,2),
    NOT_PAID NUMERIC(18,2))
AS
BEGIN
    FOR SELECT CUSTOMER_ID FROM SALE_ON_CREDIT WHERE SALE_DATE >= :START_DATE AND SALE_DATE < :END_DATE + 1
        UNION
        SELECT CUSTOMER_ID
        FROM INV_COR
        WHERE DOCUMENT_DATE >= :START_DATE AND DOCUMENT_DATE < :END_DATE + 1 AND DOCUMENT_TYPE_ID + 0 IN (10, 11)
        INTO CUSTOMER_ID
    DO
    BEGIN
        CUSTOMER_NAME = (SELECT NAME FROM CUSTOMER WHERE ID = :CUSTOMER_ID);
        FOR SELECT 1, DOCUMENT_NO, NULLIF(INVOICE_NO, 0), SALE_DATE, PAYMENT_DATE, NOT_PAID + PAID - COR_SUM,
                   COR_SUM - (SELECT COALESCE(SUM((SELECT TOTAL FROM SP_SALE_COR_TOTAL(C.ID))), 0)
                              FROM SALE_COR C
                              WHERE C.SALE_ID = S.SALE_ID AND C.DOCUMENT_DATE + 0 >= :AT_DATE + 1),
                   PAID - (SELECT COALESCE(SUM(AMOUNT), 0)
                           FROM SALE_PAYMENT P
                           WHERE P.SALE_ID = S.SALE_ID AND P.PAYMENT_DATE + 0 > :AT_DATE)
            FROM SP_SALE_PAYMENT(:START_DATE, :END_DATE, :CUSTOMER_ID, 'F') S
            UNION ALL
            SELECT DOCUMENT_TYPE_ID, DOCUMENT_NO, NULLIF(INVOICE_NO, 0), DOCUMENT_DATE, PAYMENT_DATE, NOT_PAID + PAID, 0,
                   PAID - (SELECT COALESCE(SUM(AMOUNT), 0)
                           FROM INV_COR_PAYMENT P
                           WHERE P.INV_COR_ID = H.INV_COR_ID AND P.PAYMENT_DATE + 0 > :AT_DATE)
            FROM SP_INV_COR_PAYMENT(:START_DATE, :END_DATE, :CUSTOMER_ID, 'F', :AT_DATE) H
            INTO DOC_TYPE, DOCUMENT_NO, INVOICE_NO, SALE_DATE, PAYMENT_DATE, TOTAL, COR_SUM, PAID
        DO
        BEGIN
            SALE_TYPE_ID = IIF(DOC_TYPE = 11, 2, 1);
            NOT_PAID = TOTAL + COR_SUM - PAID;
            IF (NOT_PAID <> 0) THEN
                SUSPEND;
        END
    END
END^

SET TERM ;^
COMMIT;
-- The fund's medicines that were dispensed in a period, its last day included, on the prescriptions of a
-- doctor or to a patient. What was brought back doesn't count.

SET TERM ^;

CREATE PROCEDURE SP_SPR_LEKARSTVA_NZOK (DOCTOR_ID INTEGER, PATIENT_ID INTEGER, START_DATE DATE, END_DATE DATE)
RETURNS (PRESCRIPTION_NO INTEGER, SALE_DATE TIMESTAMP, ARTICLE_NAME VARCHAR(200), NZOK_CODE VARCHAR(10), MKB VARCHAR(20),
         DISEASE_NAME VARCHAR(500), DOCTOR_NAME VARCHAR(100), PATIENT_NAME VARCHAR(200), PACKS DOUBLE PRECISION,
         FUND_TOTAL NUMERIC(18,2))
AS
BEGIN
    FOR SELECT PRESCRIPTION_NO, SALE_DATE, CYR_NAME, NZOK_CODE, MKB, DISEASE_NAME, DOCTOR_NAME, PATIENT_NAME, PACKS,
               FUND
        FROM (SELECT S.PRESCRIPTION_NO, S.SALE_DATE, A.CYR_NAME, COALESCE(I.SOLD_AS, AN.NZOK_CODE) NZOK_CODE, PI.MKB,
                     (SELECT FIRST 1 NAME FROM SP_GET_NHIF_DISEASE(CAST(S.SALE_DATE AS DATE), PI.MKB)) DISEASE_NAME,
                     S.DOCTOR_NAME,
                     C.NAME PATIENT_NAME, V.FUND,
                     CAST(I.GIVEN_QUANTITY + (SELECT COALESCE(SUM(DELTA_QUANTITY), 0) FROM SALE_COR_ITEM
                                              WHERE SALE_ITEM_ID = I.ID) AS DOUBLE PRECISION)
                         / COALESCE(M.FACTOR, 1) PACKS
              FROM (SELECT S.ID, S.SALE_DATE, S.CUSTOMER_ID, P.PRESCRIPTION_NO, D.NAME DOCTOR_NAME  -- only these are valued
                    FROM SALE S
                    JOIN PRESCRIPTION P ON P.ID = S.ID
                    LEFT JOIN DOCTOR D ON D.ID = P.DOCTOR_ID
                    WHERE S.SALE_DATE >= :START_DATE AND S.SALE_DATE < :END_DATE + 1 AND S.SALE_TYPE_ID + 0 = 2
                      AND (P.DOCTOR_ID = :DOCTOR_ID OR S.CUSTOMER_ID = :PATIENT_ID
                           OR D.UIN = (SELECT NULLIF(UIN, '') FROM DOCTOR WHERE ID = :DOCTOR_ID))) S  -- at another practice
              LEFT JOIN SP_SPR_STAT_NA_PRODAVBITE(S.SALE_DATE, DATEADD(1 MILLISECOND TO S.SALE_DATE), FALSE, S.ID, FALSE) V ON TRUE
              LEFT JOIN SALE_ITEM I ON I.ID = V.SALE_ITEM_ID AND V.QUANTITY > 0
              LEFT JOIN PRESCRIPTION_ITEM PI ON PI.ID = I.ID
              LEFT JOIN ARTICLE A ON A.ID = I.ARTICLE_ID
              LEFT JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
              LEFT JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
              LEFT JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID)
        WHERE PACKS > 0
        INTO PRESCRIPTION_NO, SALE_DATE, ARTICLE_NAME, NZOK_CODE, MKB, DISEASE_NAME, DOCTOR_NAME, PATIENT_NAME, PACKS, FUND_TOTAL
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The movements of an article from one day to another, both included, in the order of time. QUANTITY came in,
-- GIVEN_QUANTITY went out. Corrections of deliveries and credit notes stand in the column of what they
-- correct, below 0.
--
-- DOCUMENT_TYPE_INFO_ID: 1 delivery, 2 sale, 3 any other document, 6 credit note. All prices are those of the
-- movement's moment, with the corrections made by then. SALE_ITEM_SPR_UNIT_TOTAL_PRICE is the price of a pack
-- after all discounts; for a credit note it is the value of the whole line.

SET TERM ^;

CREATE PROCEDURE SP_SPR_KARTON_NA_STOKA_MAIN (ARTICLE_ID INTEGER, START_DATE DATE, END_DATE DATE)
RETURNS (
    DOCUMENT_TYPE_INFO_ID INTEGER, DOCUMENT_NO_SALE_DELIV_INV_COR INTEGER, DOCUMENT_DATE TIMESTAMP, USER_ID INTEGER,
    SUPPLIER_OR_CUSTOMER_NAME VARCHAR(400), PARCEL_NO VARCHAR(50), DELIVERY_INVOICE_NO VARCHAR(50), INVOICE_DATE DATE,
    DELIVERY_TYPE_ID INTEGER, N_DELIVERY_TYPE_NAME VARCHAR(100), BUY_PRICE NUMERIC(18,4),
    DELIVERY_ITEM_SALE_PRICE NUMERIC(18,4), SALE_ITEM_UNIT_SALE_PRICE NUMERIC(18,4),
    SALE_ITEM_SPR_UNIT_TOTAL_PRICE NUMERIC(18,4), QUANTITY INTEGER, GIVEN_QUANTITY INTEGER, DELTA_PRICE NUMERIC(18,4),
    OLD_QUANTITY_LEFT INTEGER)
AS
    DECLARE SOLD_LINE_ID INTEGER;
    DECLARE SOLD_WITH_ID INTEGER;
BEGIN
    FOR SELECT M.SOURCE, M.LINE_ID, M.DOC_ID, M.DOC_TYPE_ID, M.MOVED_AT, M.LOT_ID, M.QUANTITY
        FROM STOCK_MOVE M
        WHERE M.ARTICLE_ID = :ARTICLE_ID  -- reads by the article, not all sales of the period
          AND M.MOVED_AT + 0 >= :START_DATE AND M.MOVED_AT + 0 < :END_DATE + 1
        ORDER BY M.MOVED_AT, M.SOURCE, M.LINE_ID
        AS CURSOR M
    DO
    BEGIN
        SELECT D.DOCUMENT_NO, D.USER_ID, S.NAME, P.PARCEL_NO, D.INVOICE_NO, D.INVOICE_DATE, D.DEL_TYPE_ID, T.NAME,
               L.BUY_PRICE + (SELECT COALESCE(SUM(I.DELTA_PRICE), 0)
                              FROM INV_COR_ITEM I
                              WHERE I.DELIVERY_ITEM_ID = FN_FIRST_LOT(L.ID) AND (:M.SOURCE > 1 OR I.DELIVERY_ITEM_ID <> L.ID)
                                AND (SELECT DOCUMENT_DATE FROM INV_COR WHERE ID = I.INV_COR_ID) <= :M.MOVED_AT),
               H.DEL_ITEM_SALE_PRICE, H.DEL_ITEM_SALE_PRICE, H.DEL_ITEM_SALE_PRICE, 0, NULL
        FROM DELIVERY_ITEM L
        LEFT JOIN SP_GET_DI_SALE_PRICE(L.ID, :M.MOVED_AT) H ON TRUE
        LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
        LEFT JOIN SUPPLIER S ON S.ID = D.SUPPLIER_ID
        LEFT JOIN PARCEL P ON P.ID = L.PARCEL_ID
        LEFT JOIN N_DELIVERY_TYPE T ON T.ID = D.DEL_TYPE_ID
        WHERE L.ID = :M.LOT_ID
        INTO DOCUMENT_NO_SALE_DELIV_INV_COR, USER_ID, SUPPLIER_OR_CUSTOMER_NAME, PARCEL_NO, DELIVERY_INVOICE_NO, INVOICE_DATE,
             DELIVERY_TYPE_ID, N_DELIVERY_TYPE_NAME, BUY_PRICE, DELIVERY_ITEM_SALE_PRICE, SALE_ITEM_UNIT_SALE_PRICE,
             SALE_ITEM_SPR_UNIT_TOTAL_PRICE, DELTA_PRICE, OLD_QUANTITY_LEFT;
        DOCUMENT_TYPE_INFO_ID = IIF(M.SOURCE = 4, 6, M.SOURCE);
        DOCUMENT_DATE = M.MOVED_AT;
        QUANTITY = IIF(M.SOURCE = 1 OR (M.SOURCE = 3 AND (M.DOC_TYPE_ID IN (1, 6) OR M.QUANTITY > 0)), M.QUANTITY, 0);
        GIVEN_QUANTITY = QUANTITY - M.QUANTITY;

        IF (M.SOURCE = 3) THEN
            SELECT H.DOCUMENT_NO, H.USER_ID, T.NAME || COALESCE(': ' || C.NAME, ''), COALESCE(I.DELTA_PRICE, 0),
                   I.OLD_QUANTITY_LEFT
            FROM INV_COR_ITEM I
            LEFT JOIN INV_COR H ON H.ID = I.INV_COR_ID
            LEFT JOIN N_INV_COR_TYPE T ON T.ID = H.DOCUMENT_TYPE_ID
            LEFT JOIN CUSTOMER C ON C.ID = NULLIF(H.CUSTOMER_ID, 1)  -- 1 is whoever buys without a name
            WHERE I.ID = :M.LINE_ID
            INTO DOCUMENT_NO_SALE_DELIV_INV_COR, USER_ID, SUPPLIER_OR_CUSTOMER_NAME, DELTA_PRICE, OLD_QUANTITY_LEFT;

        IF (M.SOURCE IN (2, 4)) THEN
        BEGIN
            SOLD_LINE_ID = IIF(M.SOURCE = 2, M.LINE_ID, (SELECT SALE_ITEM_ID FROM SALE_COR_ITEM WHERE ID = :M.LINE_ID));
            SELECT S.DOCUMENT_NO, S.USER_ID, C.NAME, I.UNIT_SALE_PRICE, S.ID
            FROM SALE_ITEM I
            LEFT JOIN SALE S ON S.ID = I.SALE_ID
            LEFT JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID
            WHERE I.ID = :SOLD_LINE_ID
            INTO DOCUMENT_NO_SALE_DELIV_INV_COR, USER_ID, SUPPLIER_OR_CUSTOMER_NAME, SALE_ITEM_UNIT_SALE_PRICE, SOLD_WITH_ID;
            SELECT FIRST 1 IIF(SALE_COR_ID IS NULL, PACK_PRICE, TOTAL)
            FROM SP_SPR_STAT_NA_PRODAVBITE(:DOCUMENT_DATE, DATEADD(1 MILLISECOND TO :DOCUMENT_DATE), :M.SOURCE = 4, :SOLD_WITH_ID)
            WHERE SALE_ITEM_ID = :SOLD_LINE_ID AND COALESCE(SALE_COR_ID, SALE_ID) = :M.DOC_ID
            INTO SALE_ITEM_SPR_UNIT_TOTAL_PRICE;
        END

        IF (M.SOURCE = 4) THEN  -- the price that earlier credit notes have left
            SELECT DOCUMENT_NO, USER_ID,
                   :SALE_ITEM_UNIT_SALE_PRICE + (SELECT COALESCE(SUM(DELTA_PRICE), 0)
                                                 FROM SALE_COR_ITEM
                                                 WHERE SALE_ITEM_ID = :SOLD_LINE_ID AND SALE_COR_ID + 0 < :M.DOC_ID)
            FROM SALE_COR
            WHERE ID = :M.DOC_ID
            INTO DOCUMENT_NO_SALE_DELIV_INV_COR, USER_ID, SALE_ITEM_UNIT_SALE_PRICE;
        SUSPEND;
    END
END^

SET TERM ;^
COMMIT;
-- The left side of a day's page in the cash book.

SET TERM ^;

CREATE PROCEDURE SP_SPR_CASH_BOOK_INCOMES (START_DATE DATE)
RETURNS (PKO_CODE VARCHAR(30), TOTAL NUMERIC(18,2), NAME VARCHAR(255), INCOME_TYPE VARCHAR(200))
AS
BEGIN
    FOR SELECT CODE, AMOUNT, NAME, KIND
        FROM SP_CASH_MOVES(:START_DATE, :START_DATE)
        WHERE AMOUNT > 0
        INTO PKO_CODE, TOTAL, NAME, INCOME_TYPE
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The right side of a day's page in the cash book.

SET TERM ^;

CREATE PROCEDURE SP_SPR_CASH_BOOK_EXPENSES (START_DATE DATE)
RETURNS (RKO_CODE VARCHAR(30), AMOUNT_PAID NUMERIC(18,2), EXPENSE_NAME VARCHAR(460), USER_NAME VARCHAR(100))
AS
BEGIN
    FOR SELECT CODE, -AMOUNT, KIND || IIF(NAME = '', '', ': ' || NAME), USER_NAME
        FROM SP_CASH_MOVES(:START_DATE, :START_DATE)
        WHERE AMOUNT < 0
        INTO RKO_CODE, AMOUNT_PAID, EXPENSE_NAME, USER_NAME
    DO
        SUSPEND;
END^

SET TERM ;^
COMMIT;
-- The cash at the beginning of a day; 0 before the book's first page. It is the balance with which the last
-- page before has begun, and all cash since then. The balance at that page's end isn't used: somebody may
-- have looked at the page before the day was over.

SET TERM ^;

CREATE PROCEDURE SP_CASH_BOOK_OPENING (START_DATE DATE)
RETURNS (SALDO NUMERIC(18,2))
AS
    DECLARE LAST_PAGE DATE;
BEGIN
    SALDO = 0;
    SELECT FIRST 1 SALDO_DATE, NACHALNO_SALDO
    FROM CASH_BOOK
    WHERE SALDO_DATE < :START_DATE
    ORDER BY SALDO_DATE DESC
    INTO LAST_PAGE, SALDO;
    IF (LAST_PAGE IS NOT NULL) THEN
        SALDO = SALDO + (SELECT COALESCE(SUM(AMOUNT), 0) FROM SP_CASH_MOVES(:LAST_PAGE, :START_DATE - 1));
    SUSPEND;
END^

SET TERM ;^
COMMIT;
-- Stores a day's page of the cash book. If the day lies before all pages, they are deleted, since they had
-- begun without its cash.

SET TERM ^;

CREATE PROCEDURE SP_CALC_CASH_BOOK_SALDO (START_DATE DATE, NACHALNO_SALDO NUMERIC(18,4))
AS
BEGIN
    IF (NOT EXISTS (SELECT 1 FROM CASH_BOOK WHERE SALDO_DATE <= :START_DATE)) THEN
        DELETE FROM CASH_BOOK;
    UPDATE OR INSERT INTO CASH_BOOK (SALDO_DATE, NACHALNO_SALDO, KRAINO_SALDO)
    VALUES (:START_DATE, :NACHALNO_SALDO,
            :NACHALNO_SALDO + (SELECT COALESCE(SUM(AMOUNT), 0) FROM SP_CASH_MOVES(:START_DATE, :START_DATE)));
END^

SET TERM ;^
COMMIT;
-- Every user and group gets a row for N-18 as soon as it is added.

SET TERM ^;

CREATE TRIGGER APP_USER_N18 FOR APP_USER AFTER INSERT
AS
BEGIN
    INSERT INTO N18_APP_USER (ID, N18_CREATE_DATE, N18_MODIFY_DATE)
    VALUES (NEW.ID, CURRENT_TIMESTAMP, CURRENT_TIMESTAMP);
END^

SET TERM ;^
COMMIT;
-- An article that needs a special form is a controlled drug.

SET TERM ^;

CREATE TRIGGER ARTICLE_IS_DRUG FOR ARTICLE BEFORE INSERT OR UPDATE
AS
BEGIN
    NEW.IS_DRUG = IIF(NEW.DRUG_TYPE_ID > 0, 'T', 'F');
END^

SET TERM ;^
-- An article that was merged into another one comes back under its own name when somebody, or the fund's
-- list, makes it active again.

SET TERM ^;

CREATE TRIGGER ARTICLE_IS_BACK FOR ARTICLE AFTER UPDATE
AS
BEGIN
    IF (NEW.IS_SALABLE = 'T' AND OLD.IS_SALABLE IS DISTINCT FROM 'T') THEN
        DELETE FROM ARTICLE_SUCCESSOR WHERE ID = NEW.ID;
END^

CREATE TRIGGER MEDICINE_IS_BACK FOR ARTICLE_NZOK AFTER UPDATE
AS
BEGIN
    IF (NEW.IS_ACTIVE = 'T' AND OLD.IS_ACTIVE IS DISTINCT FROM 'T') THEN
        DELETE FROM ARTICLE_SUCCESSOR WHERE ID = NEW.ID;
END^

SET TERM ;^
COMMIT;
-- These count the totals of an article anew when anything changes that decides whether its lots may be sold.

SET TERM ^;

CREATE TRIGGER ARTICLE_STOCK_ROW FOR ARTICLE AFTER INSERT
AS
BEGIN
    INSERT INTO ARTICLE_STOCK (ID) VALUES (NEW.ID);
END^

CREATE TRIGGER ARTICLE_NZOK_STOCK FOR ARTICLE_NZOK AFTER INSERT
AS
BEGIN
    EXECUTE PROCEDURE SP_COUNT_ARTICLE_STOCK (NEW.ID);
END^

CREATE TRIGGER DELIVERY_ITEM_STOCK FOR DELIVERY_ITEM AFTER INSERT OR UPDATE OR DELETE
AS
BEGIN
    IF (COALESCE(OLD.QUANTITY_LEFT, 0) = 0 AND COALESCE(NEW.QUANTITY_LEFT, 0) = 0) THEN
        EXIT;
    IF (OLD.QUANTITY_LEFT = NEW.QUANTITY_LEFT AND OLD.IS_NOT_FOR_SALE IS NOT DISTINCT FROM NEW.IS_NOT_FOR_SALE
        AND OLD.PARCEL_ID = NEW.PARCEL_ID AND OLD.ARTICLEID = NEW.ARTICLEID AND OLD.DELIVERY_ID = NEW.DELIVERY_ID) THEN
        EXIT;

    IF (NOT DELETING) THEN
        EXECUTE PROCEDURE SP_COUNT_ARTICLE_STOCK (NEW.ARTICLEID);
    IF (NOT INSERTING AND OLD.ARTICLEID IS DISTINCT FROM NEW.ARTICLEID) THEN
        EXECUTE PROCEDURE SP_COUNT_ARTICLE_STOCK (OLD.ARTICLEID);
END^

CREATE TRIGGER HELD_LOT_STOCK FOR INV_COR_TRANSFORM_LOT AFTER INSERT OR DELETE
AS
BEGIN
    EXECUTE PROCEDURE SP_COUNT_ARTICLE_STOCK (
        (SELECT ARTICLEID FROM DELIVERY_ITEM WHERE ID = COALESCE(NEW.DELIVERY_ITEM_ID, OLD.DELIVERY_ITEM_ID)));
END^

CREATE TRIGGER PARCEL_STOCK FOR PARCEL AFTER UPDATE POSITION 1
AS
BEGIN
    IF (NEW.IS_BLOCKED <> OLD.IS_BLOCKED) THEN
        EXECUTE PROCEDURE SP_COUNT_ARTICLE_STOCK (NEW.ARTICLE_ID);
END^

CREATE TRIGGER DELIVERY_STOCK FOR DELIVERY AFTER UPDATE
AS
    DECLARE ARTICLE_ID INTEGER;
BEGIN
    IF (NEW.DEL_TYPE_ID <> OLD.DEL_TYPE_ID) THEN
        FOR SELECT DISTINCT ARTICLEID FROM DELIVERY_ITEM WHERE DELIVERY_ID = NEW.ID INTO ARTICLE_ID DO
            EXECUTE PROCEDURE SP_COUNT_ARTICLE_STOCK (ARTICLE_ID);
END^

SET TERM ;^
COMMIT;
-- Documents that SP_CASH_MOVES reads tell the cash book when they change.

SET TERM ^;

CREATE TRIGGER SALE_CASH FOR SALE AFTER INSERT OR UPDATE OR DELETE
AS
BEGIN
    EXECUTE PROCEDURE SP_CASH_BOOK_CHANGED (OLD.SALE_DATE, NEW.SALE_DATE);
    IF (OLD.PAYMENT_TYPE_ID <> NEW.PAYMENT_TYPE_ID) THEN  -- merged sales of earlier days change with it
        EXECUTE PROCEDURE SP_CASH_BOOK_CHANGED ((SELECT MIN(SOLD_AT) FROM SALE_ITEM WHERE SALE_ID = NEW.ID), NULL);
END^

CREATE TRIGGER SALE_PAYMENT_CASH FOR SALE_PAYMENT AFTER INSERT OR UPDATE OR DELETE
AS
BEGIN
    EXECUTE PROCEDURE SP_CASH_BOOK_CHANGED (OLD.PAYMENT_DATE, NEW.PAYMENT_DATE);
END^

CREATE TRIGGER SALE_COR_CASH FOR SALE_COR AFTER INSERT OR UPDATE OR DELETE
AS
BEGIN
    EXECUTE PROCEDURE SP_CASH_BOOK_CHANGED (OLD.DOCUMENT_DATE, NEW.DOCUMENT_DATE);
END^

CREATE TRIGGER INV_COR_CASH FOR INV_COR AFTER INSERT OR UPDATE OR DELETE
AS
BEGIN
    EXECUTE PROCEDURE SP_CASH_BOOK_CHANGED (OLD.DOCUMENT_DATE, NEW.DOCUMENT_DATE);
END^

CREATE TRIGGER INV_COR_INVOICE_CASH FOR INV_COR_INVOICE AFTER INSERT OR UPDATE OR DELETE
AS
BEGIN
    IF (NEW.INNER_INVOICE_NO IS DISTINCT FROM OLD.INNER_INVOICE_NO) THEN
        EXECUTE PROCEDURE SP_CASH_BOOK_CHANGED (
            (SELECT DOCUMENT_DATE FROM INV_COR WHERE ID = COALESCE(NEW.ID, OLD.ID)), NULL);
END^

CREATE TRIGGER INV_COR_PAYMENT_CASH FOR INV_COR_PAYMENT AFTER INSERT OR UPDATE OR DELETE
AS
BEGIN
    EXECUTE PROCEDURE SP_CASH_BOOK_CHANGED (OLD.PAYMENT_DATE, NEW.PAYMENT_DATE);
END^

CREATE TRIGGER DELIVERY_CASH FOR DELIVERY AFTER INSERT OR UPDATE OR DELETE
AS
BEGIN
    EXECUTE PROCEDURE SP_CASH_BOOK_CHANGED (OLD.DEL_DATE, NEW.DEL_DATE);
END^

CREATE TRIGGER DELIVERY_PAYMENT_CASH FOR DELIVERY_PAYMENT AFTER INSERT OR UPDATE OR DELETE
AS
BEGIN
    EXECUTE PROCEDURE SP_CASH_BOOK_CHANGED (OLD.PAYMENT_DATE, NEW.PAYMENT_DATE);
END^

CREATE TRIGGER EXPENSE_CASH FOR EXPENSE AFTER INSERT OR UPDATE OR DELETE
AS
BEGIN
    EXECUTE PROCEDURE SP_CASH_BOOK_CHANGED (OLD.EXPENSE_DATE, NEW.EXPENSE_DATE);
END^

SET TERM ;^
COMMIT;
-- A sale can still be changed or given up after a consignment report has settled
-- it. The difference is kept for the supplier's next report. A new atomic
-- measure changes the quantities, but not the goods, so it makes no difference.

SET TERM ^;

CREATE TRIGGER SALE_ITEM_SETTLED FOR SALE_ITEM AFTER UPDATE OR DELETE
AS
BEGIN
    IF (OLD.CONSIGN_REPORT_ID > 0 AND OLD.GIVEN_QUANTITY <> COALESCE(NEW.GIVEN_QUANTITY, 0)
        AND RDB$GET_CONTEXT('USER_TRANSACTION', 'IS_NEW_MEASURE') IS NULL) THEN
        INSERT INTO CONSIGN_CHANGE (ID, DELIVERY_ITEM_ID, QUANTITY, SETTLED_BY)
        VALUES (NEXT VALUE FOR CONSIGN_CHANGE_ID, OLD.DELIVERY_ITEM_ID,
                COALESCE(NEW.GIVEN_QUANTITY, 0) - OLD.GIVEN_QUANTITY, OLD.CONSIGN_REPORT_ID);
END^

SET TERM ;^
COMMIT;
-- Lots repeat the article of their parcel, since most lists of stock start from the article.
-- A lot that a transfer has made repeats what the delivery says about its goods. When that is corrected in
-- the first lot, the second one follows, except where somebody has given it a value of its own.

SET TERM ^;

CREATE TRIGGER DELIVERY_ITEM_ARTICLE FOR DELIVERY_ITEM BEFORE INSERT OR UPDATE
AS
BEGIN
    IF (INSERTING OR NEW.PARCEL_ID IS DISTINCT FROM OLD.PARCEL_ID OR NEW.ARTICLEID IS DISTINCT FROM OLD.ARTICLEID) THEN
        NEW.ARTICLEID = (SELECT ARTICLE_ID FROM PARCEL WHERE ID = NEW.PARCEL_ID);
END^

CREATE TRIGGER PARCEL_ARTICLE FOR PARCEL AFTER UPDATE
AS
BEGIN
    IF (NEW.ARTICLE_ID <> OLD.ARTICLE_ID) THEN
        UPDATE DELIVERY_ITEM SET ARTICLEID = NEW.ARTICLE_ID WHERE PARCEL_ID = NEW.ID;
END^

CREATE TRIGGER DELIVERY_ITEM_TRANSFERRED FOR DELIVERY_ITEM AFTER UPDATE
AS
    DECLARE LOT_ID INTEGER;
    DECLARE DELIVERY_ID INTEGER;
    DECLARE ARTICLE_ID INTEGER;
    DECLARE PARCEL_ID INTEGER;
    DECLARE OLD_PARCEL_ID INTEGER;
    DECLARE IS_SAME_BATCH BOOLEAN;
    DECLARE IS_SAME_NO BOOLEAN;
    DECLARE IS_SAME_PRICE BOOLEAN;
    DECLARE IS_DELETED CHAR(1);
    DECLARE NEW_NO TYPE OF COLUMN PARCEL.PARCEL_NO;
    DECLARE NEW_EXPIRY DATE;
BEGIN
    IF (NEW.PARCEL_ID = OLD.PARCEL_ID AND NEW.STICKER IS NOT DISTINCT FROM OLD.STICKER
        AND NEW.IS_NOT_FOR_SALE IS NOT DISTINCT FROM OLD.IS_NOT_FOR_SALE AND NEW.VAT IS NOT DISTINCT FROM OLD.VAT
        AND NEW.CERTIFICATE_NO IS NOT DISTINCT FROM OLD.CERTIFICATE_NO
        AND NEW.CERTIFICATE_DATE IS NOT DISTINCT FROM OLD.CERTIFICATE_DATE AND NEW.BUY_PRICE = OLD.BUY_PRICE
        AND NEW.SUPPLIER_UNIT_PRICE IS NOT DISTINCT FROM OLD.SUPPLIER_UNIT_PRICE
        AND NEW.SUPPLIER_DISCOUNT IS NOT DISTINCT FROM OLD.SUPPLIER_DISCOUNT) THEN
        EXIT;

    FOR SELECT L.ID, L.DELIVERY_ID, L.ARTICLEID, L.PARCEL_ID,
               P.BATCH IS NOT DISTINCT FROM O.BATCH AND P.EXPIRY_DATE IS NOT DISTINCT FROM O.EXPIRY_DATE
                   AND (N.PARCEL_NO IS DISTINCT FROM O.PARCEL_NO OR N.EXPIRY_DATE IS DISTINCT FROM O.EXPIRY_DATE),
               N.PARCEL_NO IS NOT DISTINCT FROM O.PARCEL_NO OR FN_NAMED_BATCH(O.PARCEL_NO) IS NULL,
               L.BUY_PRICE = OLD.BUY_PRICE, N.PARCEL_NO, N.EXPIRY_DATE
        FROM STORE_TRANSFER_ITEM T
        JOIN DELIVERY_ITEM L ON L.ID = T.DEST_DEL_ITEM_ID
        JOIN PARCEL P ON P.ID = L.PARCEL_ID
        JOIN PARCEL O ON O.ID = OLD.PARCEL_ID
        JOIN PARCEL N ON N.ID = NEW.PARCEL_ID
        WHERE T.SRC_DEL_ITEM_ID = NEW.ID
        INTO LOT_ID, DELIVERY_ID, ARTICLE_ID, OLD_PARCEL_ID, IS_SAME_BATCH, IS_SAME_NO, IS_SAME_PRICE, NEW_NO, NEW_EXPIRY
    DO
    BEGIN
        PARCEL_ID = IIF(OLD_PARCEL_ID = OLD.PARCEL_ID, NEW.PARCEL_ID, OLD_PARCEL_ID);
        IF (PARCEL_ID = OLD_PARCEL_ID AND IS_SAME_BATCH) THEN  -- the same batch, as a parcel of another article
        BEGIN
            SELECT PARCEL_ID FROM SP_FIND_PARCEL(:ARTICLE_ID, :NEW_NO, :NEW_EXPIRY, 'F', :LOT_ID) INTO PARCEL_ID;
            IF (IS_SAME_NO) THEN
                UPDATE PARCEL SET IS_BLOCKED = 'T'
                WHERE ID = :PARCEL_ID AND IS_BLOCKED = 'F'
                  AND EXISTS (SELECT 1 FROM PARCEL WHERE ID = :OLD_PARCEL_ID AND IS_BLOCKED = 'T');
        END
        UPDATE DELIVERY_ITEM L
        SET PARCEL_ID = :PARCEL_ID,
            STICKER = IIF(L.STICKER IS NOT DISTINCT FROM OLD.STICKER, NEW.STICKER, L.STICKER),
            IS_NOT_FOR_SALE = IIF(L.IS_NOT_FOR_SALE IS NOT DISTINCT FROM OLD.IS_NOT_FOR_SALE, NEW.IS_NOT_FOR_SALE, L.IS_NOT_FOR_SALE),
            VAT = IIF(L.VAT IS NOT DISTINCT FROM OLD.VAT, NEW.VAT, L.VAT),
            CERTIFICATE_NO = IIF(L.CERTIFICATE_NO IS NOT DISTINCT FROM OLD.CERTIFICATE_NO, NEW.CERTIFICATE_NO, L.CERTIFICATE_NO),
            CERTIFICATE_DATE = IIF(L.CERTIFICATE_DATE IS NOT DISTINCT FROM OLD.CERTIFICATE_DATE, NEW.CERTIFICATE_DATE,
                                   L.CERTIFICATE_DATE),
            BUY_PRICE = IIF(:IS_SAME_PRICE, NEW.BUY_PRICE, L.BUY_PRICE),
            SUPPLIER_UNIT_PRICE = IIF(:IS_SAME_PRICE, NEW.SUPPLIER_UNIT_PRICE, L.SUPPLIER_UNIT_PRICE),
            SUPPLIER_DISCOUNT = IIF(:IS_SAME_PRICE, NEW.SUPPLIER_DISCOUNT, L.SUPPLIER_DISCOUNT),
            OVERRATE = IIF(:IS_SAME_PRICE AND L.SALE_PRICE = NEW.SALE_PRICE, NEW.OVERRATE, L.OVERRATE)
        WHERE L.ID = :LOT_ID;
        IF (PARCEL_ID <> OLD_PARCEL_ID) THEN
            EXECUTE PROCEDURE SP_DELETE_PARCEL (OLD_PARCEL_ID) RETURNING_VALUES IS_DELETED;
        EXECUTE PROCEDURE SP_RECALC_DEL_TOTAL_BUY_PRICE (DELIVERY_ID);
    END
END^

SET TERM ;^
COMMIT;
-- When the batch or supplier of a lot is corrected, the running inventory's
-- count goes along. If other lots were counted together with it, nobody
-- knows what was found of which: then the article has to be counted anew.

SET TERM ^;

CREATE TRIGGER COUNTED_BATCH FOR DELIVERY_ITEM AFTER UPDATE POSITION 1
AS
BEGIN
    IF (NEW.PARCEL_ID = OLD.PARCEL_ID OR NOT EXISTS (SELECT 1 FROM INVENTORY_TEMP WHERE PARCEL_ID = OLD.PARCEL_ID)) THEN
        EXIT;
    IF (EXISTS (SELECT 1 FROM DELIVERY_ITEM WHERE PARCEL_ID = OLD.PARCEL_ID AND QUANTITY_LEFT <> 0)
        OR EXISTS (SELECT 1 FROM INVENTORY_TEMP WHERE PARCEL_ID = NEW.PARCEL_ID)) THEN
    BEGIN
        DELETE FROM INVENTORY_TEMP WHERE PARCEL_ID IN (OLD.PARCEL_ID, NEW.PARCEL_ID);
        DELETE FROM INVENTORY_CHECK WHERE ARTICLE_ID IN (OLD.ARTICLEID, NEW.ARTICLEID);
    END
    ELSE
        UPDATE INVENTORY_TEMP SET PARCEL_ID = NEW.PARCEL_ID WHERE PARCEL_ID = OLD.PARCEL_ID;
END^

CREATE TRIGGER COUNTED_SUPPLIER FOR DELIVERY AFTER UPDATE POSITION 1
AS
    DECLARE PARCEL_ID INTEGER;
    DECLARE ARTICLE_ID INTEGER;
BEGIN
    IF (NEW.SUPPLIER_ID IS NOT DISTINCT FROM OLD.SUPPLIER_ID) THEN
        EXIT;
    FOR SELECT DISTINCT L.PARCEL_ID, L.ARTICLEID
        FROM DELIVERY_ITEM L
        JOIN INVENTORY_TEMP T ON T.PARCEL_ID = L.PARCEL_ID AND T.SUPPLIER_ID + 0 = OLD.SUPPLIER_ID
        WHERE L.DELIVERY_ID = NEW.ID
        INTO PARCEL_ID, ARTICLE_ID
    DO
        IF (EXISTS (SELECT 1
                    FROM DELIVERY_ITEM L
                    JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                    WHERE L.PARCEL_ID = :PARCEL_ID AND L.QUANTITY_LEFT <> 0 AND D.ID <> NEW.ID
                      AND D.SUPPLIER_ID + 0 IN (OLD.SUPPLIER_ID, NEW.SUPPLIER_ID))) THEN
        BEGIN
            DELETE FROM INVENTORY_TEMP WHERE PARCEL_ID = :PARCEL_ID;
            DELETE FROM INVENTORY_CHECK WHERE ARTICLE_ID = :ARTICLE_ID;
        END
        ELSE
            UPDATE INVENTORY_TEMP SET SUPPLIER_ID = NEW.SUPPLIER_ID
            WHERE PARCEL_ID = :PARCEL_ID AND SUPPLIER_ID + 0 = OLD.SUPPLIER_ID;
END^

SET TERM ;^
COMMIT;
-- A restored database counts its connections from 1 again, and the backup may hold locks of connections that
-- are long gone. Whoever gets such a connection's number frees its locks.

SET TERM ^;

CREATE TRIGGER LOCKS_OF_FORMER_CONNECTION ON CONNECT
AS
BEGIN
    UPDATE LOCKS SET IS_LOCKED = 'F' WHERE IS_LOCKED = 'T' AND CONNECTION_ID = CURRENT_CONNECTION;
END^

SET TERM ;^
COMMIT;
-- A batch whose number was typed in several ways ("R100", "r100") is blocked and freed as one. Goods that were transferred to
-- another article stay of their batch: they are blocked with it, and expire with it.

SET TERM ^;

CREATE TRIGGER PARCEL_BATCH FOR PARCEL BEFORE INSERT OR UPDATE
AS
BEGIN
    NEW.BATCH = FN_BATCH(NEW.PARCEL_NO);
    IF (INSERTING AND EXISTS (SELECT 1 FROM PARCEL
                              WHERE ARTICLE_ID = NEW.ARTICLE_ID AND IS_BLOCKED = 'T'
                                AND FN_IS_SAME_BATCH(PARCEL_NO, EXPIRY_DATE, NEW.PARCEL_NO, NEW.EXPIRY_DATE))) THEN
        NEW.IS_BLOCKED = 'T';
END^

CREATE TRIGGER PARCEL_BLOCKED FOR PARCEL AFTER UPDATE POSITION 2
AS
    DECLARE OTHER_ID INTEGER;
BEGIN
    IF (NEW.IS_BLOCKED <> OLD.IS_BLOCKED) THEN
        UPDATE PARCEL SET IS_BLOCKED = NEW.IS_BLOCKED
        WHERE ARTICLE_ID = NEW.ARTICLE_ID AND IS_BLOCKED <> NEW.IS_BLOCKED
          AND FN_IS_SAME_BATCH(PARCEL_NO, EXPIRY_DATE, NEW.PARCEL_NO, NEW.EXPIRY_DATE);
    IF (NEW.IS_BLOCKED <> OLD.IS_BLOCKED OR NEW.EXPIRY_DATE IS DISTINCT FROM OLD.EXPIRY_DATE) THEN
        FOR SELECT DISTINCT G.PARCEL_ID
            FROM DELIVERY_ITEM L
            LEFT JOIN STORE_TRANSFER_ITEM T ON L.ID IN (T.SRC_DEL_ITEM_ID, T.DEST_DEL_ITEM_ID)
            LEFT JOIN DELIVERY_ITEM G ON G.ID IN (T.SRC_DEL_ITEM_ID, T.DEST_DEL_ITEM_ID)
            WHERE L.PARCEL_ID = NEW.ID AND G.PARCEL_ID <> NEW.ID
            INTO OTHER_ID
        DO
            UPDATE PARCEL
            SET IS_BLOCKED = IIF(NEW.IS_BLOCKED <> OLD.IS_BLOCKED, NEW.IS_BLOCKED, IS_BLOCKED),
                EXPIRY_DATE = IIF(NEW.EXPIRY_DATE IS DISTINCT FROM OLD.EXPIRY_DATE, NEW.EXPIRY_DATE, EXPIRY_DATE)
            WHERE ID = :OTHER_ID AND BATCH = NEW.BATCH
              AND (IS_BLOCKED <> NEW.IS_BLOCKED OR EXPIRY_DATE IS DISTINCT FROM NEW.EXPIRY_DATE);
END^

SET TERM ;^
COMMIT;
-- Prescriptions are numbered by the year of their sale, which this keeps beside the number.

SET TERM ^;

CREATE TRIGGER PRESCRIPTION_YEAR FOR PRESCRIPTION BEFORE INSERT OR UPDATE
AS
BEGIN
    NEW.SALE_YEAR = (SELECT EXTRACT(YEAR FROM SALE_DATE) FROM SALE WHERE ID = NEW.ID);
END^

CREATE TRIGGER SALE_PRESCRIPTION_YEAR FOR SALE AFTER UPDATE
AS
BEGIN
    IF (EXTRACT(YEAR FROM NEW.SALE_DATE) <> EXTRACT(YEAR FROM OLD.SALE_DATE)) THEN
        UPDATE PRESCRIPTION SET ID = ID WHERE ID = NEW.ID;
END^

SET TERM ;^
COMMIT;
-- Keeps a VAT rate that the law has changed, or whose level
-- was deleted: goods sold at that rate can still come back.

SET TERM ^;

CREATE TRIGGER VAT_LEVEL_FORMER_RATE FOR VAT_LEVEL AFTER UPDATE OR DELETE
AS
BEGIN
    IF (DELETING OR NEW.VAT <> OLD.VAT) THEN
        UPDATE OR INSERT INTO FORMER_VAT_RATE (VAT, FD_TAX_GROUP)
        VALUES (OLD.VAT, OLD.FD_TAX_GROUP);
END^

SET TERM ;^
COMMIT;
-- One row, from which values without a table are selected.
INSERT INTO DUMMY (ID) VALUES (1);

-- Application locks and what each guards.
INSERT INTO LOCKS (ID) VALUES ( 1);  -- sales
INSERT INTO LOCKS (ID) VALUES ( 2);  -- quantities of lots
INSERT INTO LOCKS (ID) VALUES ( 3);  -- issue and correction documents
INSERT INTO LOCKS (ID) VALUES ( 4);  -- articles
INSERT INTO LOCKS (ID) VALUES ( 5);  -- credit notes, consignment reports
INSERT INTO LOCKS (ID) VALUES ( 6);  -- inventories
INSERT INTO LOCKS (ID) VALUES ( 7);  -- refused sales
INSERT INTO LOCKS (ID) VALUES ( 8);  -- consignment reports
INSERT INTO LOCKS (ID) VALUES ( 9);  -- changes of sale prices
INSERT INTO LOCKS (ID) VALUES (10);
INSERT INTO LOCKS (ID) VALUES (11);
INSERT INTO LOCKS (ID) VALUES (12);  -- named settings, the N-18 auditor
INSERT INTO LOCKS (ID) VALUES (13);  -- the distributor's catalogue
INSERT INTO LOCKS (ID) VALUES (14);  -- patients' protocols
INSERT INTO LOCKS (ID) VALUES (15);  -- prescription blanks
INSERT INTO LOCKS (ID) VALUES (16);  -- requests for changed nomenclatures
INSERT INTO LOCKS (ID) VALUES (17);  -- patients' booklets
INSERT INTO LOCKS (ID) VALUES (18);  -- documents that move stock; taken last
INSERT INTO LOCKS (ID) VALUES (19);  -- barcodes, NHIS records
INSERT INTO LOCKS (ID) VALUES (20);  -- verification: packs
INSERT INTO LOCKS (ID) VALUES (21);  -- verification: lines of any document
INSERT INTO LOCKS (ID) VALUES (22);  -- verification: delivery lines
INSERT INTO LOCKS (ID) VALUES (23);  -- verification: bulk operations
INSERT INTO LOCKS (ID) VALUES (24);  -- verification: sale lines
INSERT INTO LOCKS (ID) VALUES (25);  -- verification: issue lines
INSERT INTO LOCKS (ID) VALUES (26);  -- verification: credit note lines
INSERT INTO LOCKS (ID) VALUES (27);  -- verification: second stage of bulk operations
INSERT INTO LOCKS (ID) VALUES (28);  -- fiscal devices
INSERT INTO LOCKS (ID) VALUES (29);  -- workstations
INSERT INTO LOCKS (ID) VALUES (30);  -- employee positions
INSERT INTO LOCKS (ID) VALUES (31);  -- log of abandoned sales
INSERT INTO LOCKS (ID) VALUES (32);  -- patches of the maker
INSERT INTO LOCKS (ID) VALUES (33);  -- orders to suppliers
INSERT INTO LOCKS (ID) VALUES (34);  -- reports to the drug agency
INSERT INTO LOCKS (ID) VALUES (35);  -- products of the Pfizer programme
INSERT INTO LOCKS (ID) VALUES (36);  -- products of the Merz programme
COMMIT;
-- What a user can be allowed to do. Windows and actions ask for these numbers; each hangs under the one above it.


-- Общи
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (1, NULL, 'Запомняне на УИН, въведен в рецепта');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (200, NULL, 'Работа с програмата');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (1010, 200, 'Промяна на датата на продажба');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (1011, 200, 'Връщане на датата на продажба назад');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (1012, 200, 'Проверка за наличност във веригата');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (90000, 200, 'Справки в табличен вид');

-- Доставки
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (201, NULL, 'Доставки');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2100, 201, 'Складова разписка');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2105, 2100, 'Редакция на доставки от предишни дни');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2106, 2100, 'Редакция на доставки');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2107, 2100, 'Нова доставка');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2193, 2100, 'Разрешаване на задържани позиции');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2110, 201, 'Автоматично завеждане');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2120, 201, 'Корекция на доставка, компенсация, кредитно известие от доставчик');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2130, 201, 'Заявка за доставка');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2135, 201, 'Откази');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2140, 201, 'Плащания към доставчиците');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2150, 201, 'Промяна на продажни цени');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2151, 201, 'Протоколи за промяна на цени');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2155, 201, 'Разходи и касова книга');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2160, 201, 'Вземане на консигнация');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2170, 201, 'Връщане от консигнация');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2180, 201, 'Плащания по консигнация');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2196, 201, 'Отчет по консигнация');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2190, 201, 'Заявки през Интернет');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2195, 201, 'Проверка за изпълнена заявка през Интернет');

-- Продажби
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (202, NULL, 'Продажби');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2200, 202, 'Свободна продажба');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2201, 2200, 'Списък на продажбите');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2202, 2200, 'Продажби на всички продавачи');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2203, 2200, 'Продажби по рецепти за опиати');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2204, 2200, 'Промяна на отметката за касов бон');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2579, 2200, 'Промяна на отметката за касов бон от предишни дни');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2205, 2200, 'Отваряне на продажба от предишен ден');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2206, 2200, 'Редакция на запазена продажба');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2207, 2200, 'Отстъпка на цялата продажба');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2208, 2200, 'Отстъпка по партиди');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2251, 2200, 'Промяна на единична цена');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2209, 2200, 'Изтриване на продажби, които не са в брой');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2260, 2200, 'Изтриване на фактури');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2210, 202, 'Бракуване на стоки');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2211, 2210, 'Редакция на бракуване');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2220, 202, 'Изписване за мостра');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2221, 2220, 'Редакция на мостра');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2230, 202, 'Изписване с протокол, липси');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2231, 2230, 'Редакция на протокол');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2240, 202, 'Кредитно известие, рекламация');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2250, 202, 'Плащания от клиенти');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2252, 202, 'Плащания към протоколи');

-- НЗОК
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (203, NULL, 'НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2300, 203, 'Складова разписка НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2305, 2300, 'Редакция на доставки НЗОК от предишни дни');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2306, 2300, 'Нова доставка НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2355, 2300, 'Разрешаване на задържани позиции НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2310, 203, 'Корекция на доставка НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2320, 203, 'Бракуване на стоки НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2321, 2320, 'Редакция на бракуване НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2380, 203, 'Изписване с протокол НЗОК, липси');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2387, 2380, 'Редакция на протокол НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2392, 203, 'Плащания към протоколи НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2390, 203, 'Откази НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2330, 203, 'Рецепти НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2331, 2330, 'Списък на рецептите');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2332, 2330, 'Редакция на запазена рецепта');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2333, 2330, 'Рецепти на всички продавачи');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2334, 2330, 'Промяна на отметката за касов бон на рецепта');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2335, 2330, 'Отваряне на рецепта от предишен ден');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2336, 2330, 'Отстъпка на цялата рецепта');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2337, 2330, 'Отстъпка по позиции на рецепта');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2338, 2330, 'Изтриване на рецепта');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2339, 2330, 'Преглед на рецепта');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2581, 2330, 'Продажба по НЗОК от склада за свободна продажба');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2577, 2330, 'Проверка на здравноосигурителния статус');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2575, 2330, 'Настройки на проверката на здравноосигурителния статус');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2340, 203, 'Отчети за ветерани и военноинвалиди');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2341, 203, 'Отчет по НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2342, 203, 'Отчет по НЗОК (само за чужденци)');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2350, 203, 'Електронен отчет към НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2381, 203, 'Кредитно и дебитно известие към НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2360, 203, 'Актуализация НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2361, 2360, 'Лекарства');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2362, 2360, 'Връзка лекарство - заболяване');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2363, 2360, 'Заболявания');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2364, 2360, 'Доставчици');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2365, 2360, 'Лекарски практики');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2366, 2360, 'Делими лекарства');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2367, 2360, 'Лица с нарушени осигурителни права');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2368, 2360, 'Връзка лекарство - тип рецепта');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2369, 2360, 'Връзка лекарство - възраст');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2370, 203, 'Справки НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2371, 2370, 'Приход на лекарства (Приложение 10)');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2372, 2370, 'Приход, разход и наличност на лекарства (Приложение 11)');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2373, 2370, 'Лекарства, изписани от лекар');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2374, 2370, 'Лекарства, изписани на пациент');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2375, 2370, 'Опис на продадените лекарствени средства');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2376, 2370, 'Лекарства, отпаднали от списъка на НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2377, 2370, 'Сторнирани стоки');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2378, 2370, 'Оборотна ведомост по лекарства');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2379, 2370, 'Разлики в цените');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2382, 2370, 'Обобщена справка за движението на лекарства');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2383, 2370, 'Опис на фактури към НЗОК');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2384, 2370, 'Цени, наличности и реимбурсация');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2385, 2370, 'Оборот по лекари');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2386, 2370, 'Оборот на лекар');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2388, 2370, 'Отчетени продукти по рецепти');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2389, 2370, 'Изпълнени рецепти');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2391, 2370, 'Изписване на количества от наличност');

-- Справки
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (204, NULL, 'Справки');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2400, 204, 'Редакция на справките');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2410, 204, 'Опресняване на списъка');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2415, 204, 'Справки за всички потребители');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2420, 204, 'Справки от каталога');

-- Настройки
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (205, NULL, 'Настройки');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2500, 205, 'Номенклатури');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2501, 2500, 'Стоки');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2514, 2501, 'Активна и неактивна стока');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2516, 2501, 'Продажни цени по подразбиране');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2582, 2501, 'Бонуси от производители');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2502, 2500, 'Групи стоки');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2503, 2500, 'Мерни единици');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2504, 2500, 'Партиди');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2505, 2500, 'Рафтове');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2506, 2500, 'Доставчици');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2507, 2500, 'Клиенти, пациенти, фактури');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2583, 2507, 'Отстъпки на клиенти');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2508, 2500, 'Лекари');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2509, 2500, 'Стоки на дистрибутора');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2515, 2500, 'Производители');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (3000, 2500, 'Типове разходи');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (4000, 2500, 'Групи ветерани');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2510, 205, 'Инвентаризация');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2511, 2510, 'Начало на инвентаризация');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2512, 2510, 'Приключване на инвентаризация');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2513, 2510, 'Инвентаризационни протоколи');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2585, 205, 'Наличности, цени и движение на стоки');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2520, 205, 'Редактор на потребителите');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2560, 205, 'Експорт към счетоводни програми');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2530, 205, 'Архивиране на базата данни');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2540, 205, 'Възстановяване на базата данни');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2550, 205, 'Нулиране на базата данни');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2565, 205, 'Локални настройки');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2570, 205, 'Общи настройки');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2600, 205, 'СУПТО (Н18)');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2601, 2600, 'Работни места');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2602, 2600, 'Длъжности');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2586, 2600, 'Журнал на СУПТО');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2650, 205, 'Фискално устройство');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2651, 2650, 'Дневен отчет без нулиране');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2652, 2650, 'Дневен отчет с нулиране');
INSERT INTO OBJECT (ID, PARENT_ID, NAME) VALUES (2653, 2650, 'Служебно въведени и изведени суми');

ALTER SEQUENCE OBJECT_ID RESTART WITH 100000;
COMMIT;
-- Groups, each with the rights of the group above it, and the one user of a new pharmacy,
-- "Администратор". He gets his password when the database is made.

INSERT INTO APP_USER (ID, NAME) VALUES (1, 'Администратори');
INSERT INTO APP_USER (ID, NAME) VALUES (4, 'Персонал');
INSERT INTO APP_USER (ID, NAME, GROUP_ID) VALUES (3, 'Фармацевти', 4);
INSERT INTO APP_USER (ID, NAME) VALUES (5, 'Бивши служители');
INSERT INTO APP_USER (ID, NAME, GROUP_ID) VALUES (2, 'Администратор', 1);
ALTER SEQUENCE APP_USER_ID RESTART WITH 10;

INSERT INTO LICENCE (ID, USER_ID, OBJECT_ID, IS_GRANTED)
SELECT NEXT VALUE FOR LICENCE_ID, 1, ID, 'T' FROM OBJECT;

-- Sells, and looks up what there is.
INSERT INTO LICENCE (ID, USER_ID, OBJECT_ID, IS_GRANTED)
SELECT NEXT VALUE FOR LICENCE_ID, 4, ID, 'T' FROM OBJECT
WHERE ID IN (200, 202, 2200, 2201, 2651, 2585);

-- All of the daily work; not prices, discounts of customers, settings and other people's sales.
INSERT INTO LICENCE (ID, USER_ID, OBJECT_ID, IS_GRANTED)
SELECT NEXT VALUE FOR LICENCE_ID, 3, ID, 'T' FROM OBJECT
WHERE ID NOT IN (200, 202, 2200, 2201, 2651, 2585)
  AND ID NOT IN (1, 1010, 1011, 2105, 2305, 2150, 2155, 2202, 2333, 2209, 2260, 2400, 2415, 2514, 2516, 2583,
                 2520, 2560, 2530, 2540, 2550, 2565, 2570, 2575, 2586, 2600, 2601, 2602);
COMMIT;
-- The pharmacy, to be filled in by its owner. The program asks for exactly one row.
INSERT INTO COMPANY_DATA (
    NAME, MOL, VAT_ID, IS_TAX_REGISTERED,
    PHARMACY_NAME, PHARMACY_NO, MANAGER_NAME, MANAGER_EGN,
    OVERRATE_GROUP_A, OVERRATE_GROUP_B, OVERRATE_GROUP_C, OVERRATE_GROUP_D,
    OVERRATE_NZOK_GROUP_A, OVERRATE_NZOK_GROUP_B, OVERRATE_NZOK_GROUP_C, OVERRATE_NZOK_GROUP_D,
    SALE_PRICE_CALC_TYPE, AD_PRICE_SOURCE, AD_NZOK_PRICE_SOURCE, PROFIT_METHOD,
    SALE_STANDARD_DISCOUNT, PRESCR_STANDARD_DISCOUNT, SALE_DISCOUNT_METHOD,
    GIFT_PROMOTION_SALE_COUNT, GIFT_PROMOTION_PRESCR_COUNT,
    GIFT_PROMOTION_SALE_COUNTER, GIFT_PROMOTION_PRESCR_COUNTER,
    PRINT_TICKET_REQUIRED, ISSUE_INVOICES_FROM_PROGRAM, NEXT_INVOICE_NO,
    PRESCR_QNT_DISTRIBUTE_TYPE, PRESCR_DEF_PRICE_FROM_DELS, CHECK_DAILY_DOSE,
    NZOK_NEXT_EXPORT_NO, NZOK_REPORT_TYPE)
VALUES (
    '', '', '', 'T',
    '', '010001', '', '',
    25, 22, 20, 18,
    20, 18, 16, 16,
    1, 1, 0, 0,
    0, 0, 1,
    0, 0,
    0, 0,
    'T', 'F', 0,
    1, 'T', 'F',
    1, 1);

-- The letter is the group on fiscal devices: 0 = А, 1 = Б and so on.
INSERT INTO VAT_LEVEL (ID, VAT, DESCRIPTION, FD_TAX_GROUP) VALUES (1,  0, 'Освободени от ДДС (А)', 0);
INSERT INTO VAT_LEVEL (ID, VAT, DESCRIPTION, FD_TAX_GROUP) VALUES (2, 20, 'Стандартна ставка (Б)', 1);
INSERT INTO VAT_LEVEL (ID, VAT, DESCRIPTION, FD_TAX_GROUP) VALUES (3,  9, 'Намалена ставка (Г)', 3);
ALTER SEQUENCE VAT_LEVEL_ID RESTART WITH 3;
COMMIT;
-- Rows that stand for "none" and are never deleted.
INSERT INTO SHELF (ID, NAME, DESCRIPTION) VALUES (0, '', '');
INSERT INTO SHELF (ID, NAME, DESCRIPTION) VALUES (1, 'Общ', 'Общ рафт');
INSERT INTO PRODUCER (ID, NAME, IS_ACTIVE) VALUES (0, 'Без производител', 'T');
INSERT INTO ARTICLE_GROUP (ID, NAME, TICKET_GROUP, MAX_OVERRATE, DEFAULT_DISCOUNT, DEFAULT_NZOK_DISCOUNT, CUSTOM_CARDS_DISCOUNT)
    VALUES (0, 'Без група', 1, 0, 0, 0, 0);
INSERT INTO N_DOCTOR_SPECIALTY (ID, NAME) VALUES (0, 'Без специалност');
INSERT INTO DOCTOR (ID, NAME, UIN, PRACTICE_NO, SPECIALTY_ID)
    VALUES (0, 'Лекар - непотвърдени рецепти', '0000000000', '0000000000', 0);
INSERT INTO SUPPLIER (ID, NAME, IS_TAX_REGISTERED, DISCOUNT_METHOD) VALUES (0, 'Без доставчик', 'T', 0);
ALTER SEQUENCE SHELF_ID RESTART WITH 1;

-- Found by their stickers: the stock that a new pharmacy starts with, and the main distributor.
INSERT INTO SUPPLIER (ID, NAME, STICKER, IS_TAX_REGISTERED, DISCOUNT_METHOD, IS_NZOK_SUPPLIER)
    VALUES (1, 'НАЧАЛНО ЗАВЕЖДАНЕ', '00', 'T', 0, 'F');
INSERT INTO SUPPLIER (ID, NAME, STICKER, IS_TAX_REGISTERED, DISCOUNT_METHOD, IS_NZOK_SUPPLIER, PHARMACY_CODE)
    VALUES (2, 'КВАРНЕЛ Фарма', 'LA', 'T', 1, 'T', '0');
ALTER SEQUENCE SUPPLIER_ID RESTART WITH 2;

INSERT INTO MEASURE_NAME (ID, NAME, SHORT_NAME) VALUES (1, 'Опаковка', 'Опак.');
INSERT INTO MEASURE_NAME (ID, NAME, SHORT_NAME) VALUES (2, 'Таблетка', 'Табл.');
INSERT INTO MEASURE_NAME (ID, NAME, SHORT_NAME) VALUES (3, 'Блистер', 'Блист.');
INSERT INTO MEASURE_NAME (ID, NAME, SHORT_NAME) VALUES (4, 'Капсула', 'Капс.');
INSERT INTO MEASURE_NAME (ID, NAME, SHORT_NAME) VALUES (5, 'Ампула', 'Амп.');
INSERT INTO MEASURE_NAME (ID, NAME, SHORT_NAME) VALUES (6, 'Саше', 'Саше');
INSERT INTO MEASURE_NAME (ID, NAME, SHORT_NAME) VALUES (7, 'Флакон', 'Флак.');
INSERT INTO MEASURE_NAME (ID, NAME, SHORT_NAME) VALUES (8, 'Брой', 'Бр.');
ALTER SEQUENCE MEASURE_NAME_ID RESTART WITH 8;

INSERT INTO N_DRUG_TYPE (ID, NAME) VALUES (1, 'Зелена рецепта');
INSERT INTO N_DRUG_TYPE (ID, NAME) VALUES (2, 'Жълта рецепта');

INSERT INTO N_NZOK_GROUP (ID, NAME) VALUES (1, 'Без протокол');
INSERT INTO N_NZOK_GROUP (ID, NAME) VALUES (2, 'С протокол IA');
INSERT INTO N_NZOK_GROUP (ID, NAME) VALUES (3, 'С протокол IB');
INSERT INTO N_NZOK_GROUP (ID, NAME) VALUES (4, 'С протокол IC');

INSERT INTO N_PRODUCT_GROUP (ID, NAME) VALUES (1, 'Лекарствени продукти');
INSERT INTO N_PRODUCT_GROUP (ID, NAME) VALUES (2, 'Медицински изделия');
INSERT INTO N_PRODUCT_GROUP (ID, NAME) VALUES (3, 'Диетични храни');

INSERT INTO N_MEDICAL_ARTICLE_TYPE (ID, NAME) VALUES (0, 'Не е медицинско изделие');
INSERT INTO N_MEDICAL_ARTICLE_TYPE (ID, NAME) VALUES (1, 'Глюкомер');
INSERT INTO N_MEDICAL_ARTICLE_TYPE (ID, NAME) VALUES (5, 'Консумативи за инсулинова помпа');
INSERT INTO N_MEDICAL_ARTICLE_TYPE (ID, NAME) VALUES (8, 'Сензори за инсулинова помпа');
COMMIT;
-- The countries of ISO 3166.
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (1, 'AD', 'Андора');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (2, 'AE', 'Обединени арабски емирства');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (3, 'AF', 'Афганистан');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (4, 'AG', 'Антигуа и Барбуда');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (5, 'AI', 'Ангуила');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (6, 'AL', 'Албания');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (7, 'AM', 'Армения');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (8, 'AO', 'Ангола');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (9, 'AQ', 'Антарктика');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (10, 'AR', 'Аржентина');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (11, 'AS', 'Американска Самоа');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (12, 'AT', 'Австрия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (13, 'AU', 'Австралия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (14, 'AW', 'Аруба');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (15, 'AX', 'Оландски острови');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (16, 'AZ', 'Азербайджан');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (17, 'BA', 'Босна и Херцеговина');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (18, 'BB', 'Барбадос');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (19, 'BD', 'Бангладеш');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (20, 'BE', 'Белгия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (21, 'BF', 'Буркина Фасо');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (22, 'BG', 'България');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (23, 'BH', 'Бахрейн');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (24, 'BI', 'Бурунди');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (25, 'BJ', 'Бенин');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (26, 'BL', 'Сен Бартелеми');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (27, 'BM', 'Бермудски острови');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (28, 'BN', 'Бруней Даруссалам');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (29, 'BO', 'Боливия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (30, 'BQ', 'Карибска Нидерландия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (31, 'BR', 'Бразилия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (32, 'BS', 'Бахамски острови');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (33, 'BT', 'Бутан');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (34, 'BV', 'остров Буве');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (35, 'BW', 'Ботсвана');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (36, 'BY', 'Беларус');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (37, 'BZ', 'Белиз');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (38, 'CA', 'Канада');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (39, 'CC', 'Кокосови острови (острови Кийлинг)');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (40, 'CD', 'Конго (Киншаса)');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (41, 'CF', 'Централноафриканска република');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (42, 'CG', 'Конго (Бразавил)');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (43, 'CH', 'Швейцария');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (44, 'CI', 'Кот д’Ивоар');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (45, 'CK', 'острови Кук');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (46, 'CL', 'Чили');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (47, 'CM', 'Камерун');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (48, 'CN', 'Китай');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (49, 'CO', 'Колумбия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (50, 'CR', 'Коста Рика');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (51, 'CU', 'Куба');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (52, 'CV', 'Кабо Верде');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (53, 'CW', 'Кюрасао');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (54, 'CX', 'остров Рождество');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (55, 'CY', 'Кипър');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (56, 'CZ', 'Чехия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (57, 'DE', 'Германия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (58, 'DJ', 'Джибути');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (59, 'DK', 'Дания');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (60, 'DM', 'Доминика');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (61, 'DO', 'Доминиканска република');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (62, 'DZ', 'Алжир');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (63, 'EC', 'Еквадор');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (64, 'EE', 'Естония');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (65, 'EG', 'Египет');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (66, 'EH', 'Западна Сахара');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (67, 'ER', 'Еритрея');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (68, 'ES', 'Испания');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (69, 'ET', 'Етиопия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (70, 'FI', 'Финландия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (71, 'FJ', 'Фиджи');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (72, 'FK', 'Фолкландски острови');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (73, 'FM', 'Микронезия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (74, 'FO', 'Фарьорски острови');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (75, 'FR', 'Франция');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (76, 'GA', 'Габон');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (77, 'GB', 'Обединеното кралство');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (78, 'GD', 'Гренада');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (79, 'GE', 'Грузия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (80, 'GF', 'Френска Гвиана');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (81, 'GG', 'Гърнзи');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (82, 'GH', 'Гана');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (83, 'GI', 'Гибралтар');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (84, 'GL', 'Гренландия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (85, 'GM', 'Гамбия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (86, 'GN', 'Гвинея');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (87, 'GP', 'Гваделупа');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (88, 'GQ', 'Екваториална Гвинея');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (89, 'GR', 'Гърция');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (90, 'GS', 'Южна Джорджия и Южни Сандвичеви острови');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (91, 'GT', 'Гватемала');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (92, 'GU', 'Гуам');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (93, 'GW', 'Гвинея-Бисау');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (94, 'GY', 'Гаяна');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (95, 'HK', 'Хонконг, САР на Китай');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (96, 'HM', 'острови Хърд и Макдоналд');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (97, 'HN', 'Хондурас');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (98, 'HR', 'Хърватия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (99, 'HT', 'Хаити');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (100, 'HU', 'Унгария');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (101, 'ID', 'Индонезия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (102, 'IE', 'Ирландия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (103, 'IL', 'Израел');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (104, 'IM', 'остров Ман');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (105, 'IN', 'Индия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (106, 'IO', 'Британска територия в Индийския океан');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (107, 'IQ', 'Ирак');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (108, 'IR', 'Иран');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (109, 'IS', 'Исландия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (110, 'IT', 'Италия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (111, 'JE', 'Джърси');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (112, 'JM', 'Ямайка');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (113, 'JO', 'Йордания');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (114, 'JP', 'Япония');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (115, 'KE', 'Кения');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (116, 'KG', 'Киргизстан');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (117, 'KH', 'Камбоджа');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (118, 'KI', 'Кирибати');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (119, 'KM', 'Коморски острови');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (120, 'KN', 'Сейнт Китс и Невис');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (121, 'KP', 'Северна Корея');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (122, 'KR', 'Южна Корея');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (123, 'KW', 'Кувейт');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (124, 'KY', 'Кайманови острови');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (125, 'KZ', 'Казахстан');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (126, 'LA', 'Лаос');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (127, 'LB', 'Ливан');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (128, 'LC', 'Сейнт Лусия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (129, 'LI', 'Лихтенщайн');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (130, 'LK', 'Шри Ланка');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (131, 'LR', 'Либерия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (132, 'LS', 'Лесото');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (133, 'LT', 'Литва');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (134, 'LU', 'Люксембург');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (135, 'LV', 'Латвия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (136, 'LY', 'Либия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (137, 'MA', 'Мароко');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (138, 'MC', 'Монако');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (139, 'MD', 'Молдова');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (140, 'ME', 'Черна гора');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (141, 'MF', 'Сен Мартен');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (142, 'MG', 'Мадагаскар');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (143, 'MH', 'Маршалови острови');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (144, 'MK', 'Северна Македония');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (145, 'ML', 'Мали');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (146, 'MM', 'Мианмар (Бирма)');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (147, 'MN', 'Монголия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (148, 'MO', 'Макао, САР на Китай');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (149, 'MP', 'Северни Мариански острови');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (150, 'MQ', 'Мартиника');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (151, 'MR', 'Мавритания');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (152, 'MS', 'Монтсерат');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (153, 'MT', 'Малта');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (154, 'MU', 'Мавриций');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (155, 'MV', 'Малдиви');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (156, 'MW', 'Малави');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (157, 'MX', 'Мексико');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (158, 'MY', 'Малайзия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (159, 'MZ', 'Мозамбик');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (160, 'NA', 'Намибия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (161, 'NC', 'Нова Каледония');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (162, 'NE', 'Нигер');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (163, 'NF', 'остров Норфолк');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (164, 'NG', 'Нигерия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (165, 'NI', 'Никарагуа');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (166, 'NL', 'Нидерландия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (167, 'NO', 'Норвегия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (168, 'NP', 'Непал');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (169, 'NR', 'Науру');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (170, 'NU', 'Ниуе');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (171, 'NZ', 'Нова Зеландия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (172, 'OM', 'Оман');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (173, 'PA', 'Панама');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (174, 'PE', 'Перу');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (175, 'PF', 'Френска Полинезия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (176, 'PG', 'Папуа-Нова Гвинея');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (177, 'PH', 'Филипини');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (178, 'PK', 'Пакистан');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (179, 'PL', 'Полша');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (180, 'PM', 'Сен Пиер и Микелон');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (181, 'PN', 'Острови Питкерн');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (182, 'PR', 'Пуерто Рико');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (183, 'PS', 'Палестински територии');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (184, 'PT', 'Португалия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (185, 'PW', 'Палау');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (186, 'PY', 'Парагвай');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (187, 'QA', 'Катар');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (188, 'RE', 'Реюнион');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (189, 'RO', 'Румъния');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (190, 'RS', 'Сърбия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (191, 'RU', 'Русия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (192, 'RW', 'Руанда');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (193, 'SA', 'Саудитска Арабия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (194, 'SB', 'Соломонови острови');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (195, 'SC', 'Сейшели');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (196, 'SD', 'Судан');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (197, 'SE', 'Швеция');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (198, 'SG', 'Сингапур');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (199, 'SH', 'Света Елена');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (200, 'SI', 'Словения');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (201, 'SJ', 'Свалбард и Ян Майен');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (202, 'SK', 'Словакия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (203, 'SL', 'Сиера Леоне');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (204, 'SM', 'Сан Марино');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (205, 'SN', 'Сенегал');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (206, 'SO', 'Сомалия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (207, 'SR', 'Суринам');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (208, 'SS', 'Южен Судан');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (209, 'ST', 'Сао Томе и Принсипи');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (210, 'SV', 'Салвадор');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (211, 'SX', 'Синт Мартен');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (212, 'SY', 'Сирия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (213, 'SZ', 'Есватини');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (214, 'TC', 'острови Търкс и Кайкос');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (215, 'TD', 'Чад');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (216, 'TF', 'Френски южни територии');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (217, 'TG', 'Того');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (218, 'TH', 'Тайланд');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (219, 'TJ', 'Таджикистан');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (220, 'TK', 'Токелау');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (221, 'TL', 'Тимор Лесте');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (222, 'TM', 'Туркменистан');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (223, 'TN', 'Тунис');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (224, 'TO', 'Тонга');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (225, 'TR', 'Турция');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (226, 'TT', 'Тринидад и Тобаго');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (227, 'TV', 'Тувалу');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (228, 'TW', 'Тайван');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (229, 'TZ', 'Танзания');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (230, 'UA', 'Украйна');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (231, 'UG', 'Уганда');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (232, 'UM', 'Отдалечени острови на САЩ');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (233, 'US', 'Съединени щати');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (234, 'UY', 'Уругвай');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (235, 'UZ', 'Узбекистан');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (236, 'VA', 'Ватикан');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (237, 'VC', 'Сейнт Винсънт и Гренадини');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (238, 'VE', 'Венецуела');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (239, 'VG', 'Британски Вирджински острови');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (240, 'VI', 'Американски Вирджински острови');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (241, 'VN', 'Виетнам');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (242, 'VU', 'Вануату');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (243, 'WF', 'Уолис и Футуна');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (244, 'WS', 'Самоа');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (245, 'YE', 'Йемен');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (246, 'YT', 'Майот');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (247, 'ZA', 'Южна Африка');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (248, 'ZM', 'Замбия');
INSERT INTO N_ISO_COUNTRY_CODE (ID, COUNTRY_CODE, COUNTRY_NAME) VALUES (249, 'ZW', 'Зимбабве');
COMMIT;
INSERT INTO CUSTOMER_GROUP (ID, NAME, DEFAULT_DISCOUNT, DEFAULT_DISCOUNT_NZOK) VALUES (0, 'Неопр.', 0, 0);

INSERT INTO N_CUSTOMER_TYPE (ID, NAME) VALUES (1, 'Физическо лице');
INSERT INTO N_CUSTOMER_TYPE (ID, NAME) VALUES (2, 'Аптека');
INSERT INTO N_CUSTOMER_TYPE (ID, NAME) VALUES (3, 'Лечебно заведение');
INSERT INTO N_CUSTOMER_TYPE (ID, NAME) VALUES (4, 'Друга фирма');

INSERT INTO N_PATIENT_MATERNITY_TYPE (ID, NAME) VALUES (0, 'Не');
INSERT INTO N_PATIENT_MATERNITY_TYPE (ID, NAME) VALUES (1, 'Бременна');
INSERT INTO N_PATIENT_MATERNITY_TYPE (ID, NAME) VALUES (2, 'Майка-кърмачка');

-- 1 buys when nobody is named; 0 has the prescriptions that nobody confirmed; -10 took the place of erased people.
INSERT INTO CUSTOMER (ID, NAME, ADDRESS, DISCOUNT, SOCIAL_STATUS, NUMBER_OF_CHILDREN, DIAGNOSIS, DESCRIPTION)
    VALUES (1, 'Клиент', '', 0, '', '', '', '');
INSERT INTO CUSTOMER (ID, NAME, ADDRESS, DISCOUNT, SOCIAL_STATUS, NUMBER_OF_CHILDREN, DIAGNOSIS, DESCRIPTION)
    VALUES (0, 'Пациент - непотвърдени рецепти', '', 0, '', '', '', '');
INSERT INTO CUSTOMER (ID, NAME, ADDRESS, DISCOUNT, SOCIAL_STATUS, NUMBER_OF_CHILDREN, DIAGNOSIS, DESCRIPTION)
    VALUES (-10, 'GDPR ИЗТРИТИ ДАННИ', '', 0, '', '', '', '');
INSERT INTO PATIENT (ID, EGN, DISCOUNT_NZOK) VALUES (0, '0000000000', 0);
INSERT INTO PATIENT (ID, EGN, DISCOUNT_NZOK) VALUES (-10, '1111111111', 0);
ALTER SEQUENCE CUSTOMER_ID RESTART WITH 1;

-- Of category 1 are veterans, of 2 war invalids, of 3 those who suffered in a war.
INSERT INTO VETERAN_GROUP (ID, NAME, DEFAULT_DISCOUNT, SKIP_REQ_TICKET_PRINT, NHIF_CATEGORY) VALUES (1, 'Ветеран', 100, 'T', 1);
INSERT INTO VETERAN_GROUP (ID, NAME, DEFAULT_DISCOUNT, SKIP_REQ_TICKET_PRINT, NHIF_CATEGORY) VALUES (2, 'Военноинвалид', 100, 'T', 2);
INSERT INTO VETERAN_GROUP (ID, NAME, DEFAULT_DISCOUNT, SKIP_REQ_TICKET_PRINT, NHIF_CATEGORY) VALUES (3, 'Военнопострадал', 100, 'T', 3);
ALTER SEQUENCE VETERAN_GROUP_ID RESTART WITH 3;

INSERT INTO N_CERTIFICATE_DOC_TYPE (ID, NAME, DESCRIPTION, IS_ACTIVE) VALUES (1, 'EHIC', 'Европейска здравноосигурителна карта', 'T');
INSERT INTO N_CERTIFICATE_DOC_TYPE (ID, NAME, DESCRIPTION, IS_ACTIVE) VALUES (2, 'PRC', 'Удостоверение, временно заместващо картата', 'T');
INSERT INTO N_CERTIFICATE_DOC_TYPE (ID, NAME, DESCRIPTION, IS_ACTIVE) VALUES (3, 'S1', 'Удостоверение S1 (E106, E109, E120, E121)', 'T');
INSERT INTO N_CERTIFICATE_DOC_TYPE (ID, NAME, DESCRIPTION, IS_ACTIVE) VALUES (4, 'S2', 'Удостоверение S2 (E112)', 'T');
INSERT INTO N_CERTIFICATE_DOC_TYPE (ID, NAME, DESCRIPTION, IS_ACTIVE) VALUES (5, 'DA1', 'Удостоверение DA1 (E123)', 'T');

COMMIT;
INSERT INTO N_DELIVERY_TYPE (ID, NAME) VALUES (1, 'своб. продажба');
INSERT INTO N_DELIVERY_TYPE (ID, NAME) VALUES (2, 'НЗОК');
INSERT INTO N_DELIVERY_TYPE (ID, NAME) VALUES (3, 'консигнация');

INSERT INTO N_DEL_PAYMENT_TYPE (ID, NAME) VALUES (1, 'В брой');
INSERT INTO N_DEL_PAYMENT_TYPE (ID, NAME) VALUES (2, 'Банково');
COMMIT;
-- 5 and 6 go through a bank; all others get a fiscal receipt. A new kind also needs a place in PaymentTypes.h and
-- DevicePayments.cpp. A sale of kind 14 keeps its parts in SALE_MIXED_PAYMENT.
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 1, 'в брой');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 2, 'с карта');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 3, 'с карта (втори терминал)');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 4, 'с фирмена карта');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 5, 'по банков път');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 6, 'отложено плащане');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 7, 'през интернет');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 8, 'наложен платеж');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 9, 'здравен фонд');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES (10, 'с талони');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES (11, 'резерв 1');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES (12, 'резерв 2');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES (13, 'с ваучер');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES (14, 'смесено');
COMMIT;
INSERT INTO N_PRESCRIPTION_TYPE (ID, NAME) VALUES (1, 'Обикновена');
INSERT INTO N_PRESCRIPTION_TYPE (ID, NAME) VALUES (2, 'Жълта');
INSERT INTO N_PRESCRIPTION_TYPE (ID, NAME) VALUES (3, 'С протокол А');  -- until 1.6.2009
INSERT INTO N_PRESCRIPTION_TYPE (ID, NAME) VALUES (4, 'С протокол В');  -- until 1.6.2009
INSERT INTO N_PRESCRIPTION_TYPE (ID, NAME) VALUES (5, 'Зелена');
INSERT INTO N_PRESCRIPTION_TYPE (ID, NAME) VALUES (6, 'Хронична в три части');
INSERT INTO N_PRESCRIPTION_TYPE (ID, NAME) VALUES (7, 'Хронична');
INSERT INTO N_PRESCRIPTION_TYPE (ID, NAME) VALUES (8, 'За ветерани');
COMMIT;
INSERT INTO NHIS_CL001 (KEY_DATA, DATA1, DATA2) VALUES ('1', 'Male', 'Мъж');
INSERT INTO NHIS_CL001 (KEY_DATA, DATA1, DATA2) VALUES ('2', 'Female', 'Жена');

INSERT INTO NHIS_CL004 (KEY_DATA, DATA2) VALUES ('1', 'ЕГН');
INSERT INTO NHIS_CL004 (KEY_DATA, DATA2) VALUES ('2', 'ЛНЧ');
INSERT INTO NHIS_CL004 (KEY_DATA, DATA2) VALUES ('3', 'Социален номер');
INSERT INTO NHIS_CL004 (KEY_DATA, DATA2) VALUES ('4', 'Паспорт');
INSERT INTO NHIS_CL004 (KEY_DATA, DATA2) VALUES ('5', 'Друг документ');
INSERT INTO NHIS_CL004 (KEY_DATA, DATA2) VALUES ('6', 'Новородено');
COMMIT;
-- The regional offices of the fund. The first two digits of a pharmacy's number name its own, whose contract is filled in.
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 1, 'РЗОК Благоевград', 'Благоевград');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 2, 'РЗОК Бургас', 'Бургас');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 3, 'РЗОК Варна', 'Варна');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 4, 'РЗОК Велико Търново', 'Велико Търново');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 5, 'РЗОК Видин', 'Видин');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 6, 'РЗОК Враца', 'Враца');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 7, 'РЗОК Габрово', 'Габрово');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 8, 'РЗОК Добрич', 'Добрич');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 9, 'РЗОК Кърджали', 'Кърджали');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (10, 'РЗОК Кюстендил', 'Кюстендил');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (11, 'РЗОК Ловеч', 'Ловеч');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (12, 'РЗОК Монтана', 'Монтана');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (13, 'РЗОК Пазарджик', 'Пазарджик');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (14, 'РЗОК Перник', 'Перник');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (15, 'РЗОК Плевен', 'Плевен');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (16, 'РЗОК Пловдив', 'Пловдив');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (17, 'РЗОК Разград', 'Разград');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (18, 'РЗОК Русе', 'Русе');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (19, 'РЗОК Силистра', 'Силистра');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (20, 'РЗОК Сливен', 'Сливен');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (21, 'РЗОК Смолян', 'Смолян');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (22, 'РЗОК София-град', 'София');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (23, 'РЗОК София-област', 'София');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (24, 'РЗОК Стара Загора', 'Стара Загора');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (25, 'РЗОК Търговище', 'Търговище');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (26, 'РЗОК Хасково', 'Хасково');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (27, 'РЗОК Шумен', 'Шумен');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (28, 'РЗОК Ямбол', 'Ямбол');

-- The same offices as recipients of electronic invoices.
INSERT INTO N_RZOK_INFO (RZOK_CODE, RZOK_NAME)
SELECT LPAD(ID, 2, '0'), NAME FROM RZOK;

-- Kinds of monthly notices. NAME is the fund's code, by which a notice is recognised, and PIS_FILE_PURPOSE the word that goes
-- with the invoice to it; where they are empty, a notice that names an earlier invoice is the correction, and its own code
-- goes with the invoice.
INSERT INTO N_MONTHNOTIF_FILE_TYPE (ID, DESCRIPTION) VALUES (5, 'Полумесечно известие');
INSERT INTO N_MONTHNOTIF_FILE_TYPE (ID, DESCRIPTION) VALUES (2, 'Известие след контрол');
COMMIT;
-- Kinds of documents that take goods out, put them back or change their prices.
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 1, 'Корекция на доставка');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 2, 'Инвентаризация');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 3, 'Бракуване');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 4, 'Мостра');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 5, 'Връщане от консигнация');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 6, 'Корекция на доставка НЗОК');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 7, 'Бракуване НЗОК');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 8, 'Мостра НЗОК');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 9, 'Трансформиране към продажба');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES (10, 'Протокол');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES (11, 'Протокол НЗОК');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES (12, 'Бърза инвентаризация');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES (13, 'Бърза инвентаризация НЗОК');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES (14, 'Бърза инвентаризация на всички складове');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES (17, 'Липси');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES (18, 'Липси НЗОК');

INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (0, 'Без причина');
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (1, 'Изтекъл срок на годност');
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (2, 'Нарушена опаковка');
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (3, 'Бракуване и унищожаване');  -- of every write-off of the fund's goods
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (4, 'Прехвърляне с протокол');
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (5, 'Корекция на доставка');     -- of every correction of the fund's deliveries
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (6, 'Връщане на доставчика');
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (7, 'Блокирана партида');
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (8, 'Кражба');                   -- packs are reported as stolen

INSERT INTO N_INV_COR_PAYMENT_TYPE (ID, NAME) VALUES (1, 'В брой');
INSERT INTO N_INV_COR_PAYMENT_TYPE (ID, NAME) VALUES (2, 'Банково');
COMMIT;
-- Issue documents that count as demand when an order is worked out from sales.
INSERT INTO DELIVERY_ORDER_INV_SETTINGS (ID, DOCUMENT_TYPE_ID, IS_ACTIVE)
SELECT NEXT VALUE FOR DELIVERY_ORDER_INV_SETTINGS_ID, ID, IIF(ID IN (10, 11), 'T', 'F')
FROM N_INV_COR_TYPE
WHERE ID IN (3, 4, 7, 8, 10, 11, 17, 18)
ORDER BY ID;
COMMIT;
-- A pharmacy on its own.
INSERT INTO PHARMACY_WORKING_MODE (ID, USE_VIRELAN, VIRELAN_INET_ADDRESS, WS_SERVER_ADDRESS)
    VALUES (1, 'F', '127.0.0.1', '127.0.0.1');
COMMIT;
-- Where a kind may be chosen: 0 everywhere, 1 issue documents, 2 those of wholesalers, 3 corrections of deliveries, 4 credit notes.
INSERT INTO N_SESPA_INV_COR_TYPE (ID, NAME, DOCUMENT_TYPE) VALUES (0, 'Не е избран', 0);
INSERT INTO N_SESPA_INV_COR_TYPE (ID, NAME, DOCUMENT_TYPE) VALUES (1, 'Бракуване', 1);
INSERT INTO N_SESPA_INV_COR_TYPE (ID, NAME, DOCUMENT_TYPE) VALUES (2, 'Липса или кражба', 1);
INSERT INTO N_SESPA_INV_COR_TYPE (ID, NAME, DOCUMENT_TYPE) VALUES (3, 'Дарение', 1);
INSERT INTO N_SESPA_INV_COR_TYPE (ID, NAME, DOCUMENT_TYPE) VALUES (4, 'Износ', 2);
INSERT INTO N_SESPA_INV_COR_TYPE (ID, NAME, DOCUMENT_TYPE) VALUES (5, 'Връщане към доставчик', 3);
INSERT INTO N_SESPA_INV_COR_TYPE (ID, NAME, DOCUMENT_TYPE) VALUES (6, 'Връщане от клиент', 4);

-- The codes 0 and 38 are the agency's own. The others stand for its list, and are to be replaced by it.
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES ( 1,  1, 'Доставка', 1, 1, NULL);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES ( 2,  2, 'Продажба', -1, 2, NULL);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES ( 3,  0, 'Сторниране на продажба', 1, 3, NULL);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES ( 4, 11, 'Корекция, увеличение', 1, 4, NULL);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES ( 5, 12, 'Корекция, намаление', -1, 5, NULL);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES ( 6, 13, 'Излишък при инвентаризация', 1, 6, NULL);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES ( 7, 14, 'Липса', -1, 7, NULL);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES ( 8, 15, 'Бракуване', -1, 8, NULL);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES ( 9, 16, 'Мостра', -1, 9, NULL);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES (10, 17, 'Връщане към доставчик', -1, 10, NULL);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES (11, 18, 'Предаване с протокол', -1, 12, NULL);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES (12, 11, 'Връщане от протокол', 1, 13, NULL);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES (13, 12, 'Корекция на протокол', -1, 14, NULL);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES (21, 15, 'Бракуване', -1, NULL, 1);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES (22, 14, 'Липса или кражба', -1, NULL, 2);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES (23, 19, 'Дарение', -1, NULL, 3);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES (24, 20, 'Износ', -1, NULL, 4);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES (25, 17, 'Връщане към доставчик', -1, NULL, 5);
INSERT INTO N_SESPA_TRN_TYPE (ID, CODE, NAME, DIRECTION, HEADING, INV_COR_TYPE_ID) VALUES (26, 38, 'Връщане от клиент', 1, NULL, 6);

-- What was on the shelves when the pharmacy came to this program, the agency knows already.
INSERT INTO SESPA_SUPPLIER (ID, DO_NOT_REPORT_DELIVERIES) SELECT ID, 'T' FROM SUPPLIER WHERE STICKER = '00';
COMMIT;
-- The catalogue of reports: the menu with its groups, then the printouts that a window runs by their names.
-- DATACLASS is the code behind a report, given here where it is not called like the report.

INSERT INTO REPORT (ID, MENU_ITEM_NAME) VALUES (1, 'Стоки и наличности');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (2, 'Стоки и наличности', 'Картон на стока - пълен', 'Картон на стока');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (3, 'Стоки и наличности', 'Картон на стока - опростен', 'Картон на стока');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (4, 'Стоки и наличности', 'Оборотна ведомост');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (5, 'Стоки и наличности', 'Справка за изтекъл срок на годност');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (6, 'Стоки и наличности', 'Справка за свръхналичности според продажбите');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (7, 'Стоки и наличности', 'Ценоразпис');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (8, 'Стоки и наличности', 'Статистика на инвентаризациите');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (9, 'Стоки и наличности', 'Стокова наличност по стоки');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (10, 'Стоки и наличности', 'Стокова наличност по стоки (блок. позиции)', 'Стокова наличност по стоки');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (11, 'Стоки и наличности', 'Стокова наличност');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (12, 'Стоки и наличности', 'Стокова наличност по партиди (блок. позиции)', 'Стокова наличност');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (13, 'Стоки и наличности', 'Откази');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (14, 'Стоки и наличности', 'Стоки с нулева наличност');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (15, 'Стоки и наличности', 'Стоки с първа доставка след дата');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (16, 'Стоки и наличности', 'Оборотна ведомост - Вътрешен оборот');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (17, 'Стоки и наличности', 'Справка вътрешен оборот');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (18, 'Стоки и наличности', 'Справка за минимален и максимален запас');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (19, 'Стоки и наличности', 'Оборотна ведомост - допълнителни данни');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (20, 'Стоки и наличности', 'Изтрити документи');

INSERT INTO REPORT (ID, MENU_ITEM_NAME) VALUES (21, 'Справки за продажби');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (22, 'Справки за продажби', 'Дневен опис на продажбите - Подробно');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (23, 'Справки за продажби', 'Дневен опис на продажбите - Обобщено');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (24, 'Справки за продажби', 'Реализация за период от време - По дни');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (25, 'Справки за продажби', 'Реализация за период от време - По дни с редакции');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (26, 'Справки за продажби', 'Реализация за период от време - По позиции');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (27, 'Справки за продажби', 'Справка за сторнирани стоки - НЗОК', 'Сторниране');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (28, 'Справки за продажби', 'Статистика на корекциите');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (29, 'Справки за продажби', 'Плащания от клиенти');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (30, 'Справки за продажби', 'Задължения на клиенти - неплатени');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (31, 'Справки за продажби', 'Задължения на клиенти - просрочени (към дата)');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (32, 'Справки за продажби', 'Опис на фактури към продажби');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (33, 'Справки за продажби', 'Справка за рентабилност по стоки');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (34, 'Справки за продажби', 'Дневен опис на продажбите - обобщено + ветерани, военноинв. и военнопостр.');

INSERT INTO REPORT (ID, MENU_ITEM_NAME) VALUES (35, 'Справки за покупки');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (36, 'Справки за покупки', 'Задължения към доставчиците - Към дата просрочени');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (37, 'Справки за покупки', 'Задължения към доставчиците - Неплатени');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (38, 'Справки за покупки', 'Дневник на покупките');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (39, 'Справки за покупки', 'Дневник на покупките - счетоводен', 'Дневник на покупките');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (40, 'Справки за покупки', 'Дневник на покупките - рабат');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (41, 'Справки за покупки', 'Статистика на разходите');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (42, 'Справки за покупки', 'Рекапитулация');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (43, 'Справки за покупки', 'Статистика на доставките');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (44, 'Справки за покупки', 'Статистика на доставките по позиции');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (45, 'Справки за покупки', 'Статистика на корекциите към доставки - по позиции');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (46, 'Справки за покупки', 'Справка за рентабилност по доставчици');

INSERT INTO REPORT (ID, MENU_ITEM_NAME) VALUES (47, 'Справки по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (48, 'Справки по НЗОК', 'Приход на лекарства - НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (49, 'Справки по НЗОК', 'Приход, разход, наличност на лекарства - НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (50, 'Справки по НЗОК', 'Опис на продадените лекарства - НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (51, 'Справки по НЗОК', 'Отчет по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (52, 'Справки по НЗОК', 'Лекарства, отпаднали от списъка на НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (53, 'Справки по НЗОК', 'Отпуснати опаковки лекарства от списъка на НЗОК по код на ТЕ');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (54, 'Справки по НЗОК', 'Оборотна ведомост по лекарства');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (55, 'Справки по НЗОК', 'Разлики в цените по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (56, 'Справки по НЗОК', 'Обобщена справка за движението на лекарствени средства по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (57, 'Справки по НЗОК', 'Опис на фактури към НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (58, 'Справки по НЗОК', 'цени, наличности и реимбурсация на лек. продукти по НЗОК', 'Цени, наличности и реимбурсация на лек. продукти по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (59, 'Справки по НЗОК', 'Отчет по НЗОК (само чужденци от 01.06.2009 г.)');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (60, 'Справки по НЗОК', 'Отчет по НЗОК (от 01.06.2009 г.)');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (61, 'Справки по НЗОК', 'Коригираща спецификация');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (62, 'Справки по НЗОК', 'Коригираща спецификация (само чужденци)');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (63, 'Справки по НЗОК', 'Справка за оборота на лекар', 'Справка за оборота на лекар по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (64, 'Справки по НЗОК', 'Справка за оборота по лекари', 'Справка за оборота по лекари по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (65, 'Справки по НЗОК', 'Отчетени продукти по рецепти на НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (66, 'Справки по НЗОК', 'Справка за изпълнени рецепти - от лек. до лек.', 'Справка за изпълнени рецепти');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (67, 'Справки по НЗОК', 'Справка за изпълнени рецепти - за няколко лекарства', 'Справка за изпълнени рецепти');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (68, 'Справки по НЗОК', 'Справка за изписв. на кол. от налич. на лек. по НЗОК - от лек. до лек.', 'Справка за изписване на кол. от наличността на лек. по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (69, 'Справки по НЗОК', 'Справка за изписв. на кол. от налич. на лек. по НЗОК - за няколко лекарства', 'Справка за изписване на кол. от наличността на лек. по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (70, 'Справки по НЗОК', 'Справка здравноосигурителен статус');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (71, 'Справки по НЗОК', 'Отчет по НЗОК (от 01.04.2016 г.)');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (72, 'Справки по НЗОК', 'Коригираща спецификация (от 01.04.2016 г.)');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (73, 'Справки по НЗОК', 'Отпуснати лекарства от лекар - НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (74, 'Справки по НЗОК', 'Отпуснати лекарства на пациент - НЗОК');

INSERT INTO REPORT (ID, MENU_ITEM_NAME) VALUES (75, 'Опиати');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (76, 'Опиати', 'Отчет за упойващи и психотропни вещества');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (77, 'Опиати', 'Специален регистър');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (78, 'Опиати', 'Списък на рецептите за опиати');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (79, 'Опиати', 'Опис на специалните формуляри');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (80, 'Опиати', 'Опис втори екземпляри от специалните рецептурни бланки');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (81, 'Опиати', 'Специален регистър 2');

INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (82, 'Инвентаризационен протокол', 'Инвентаризация');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (83, 'Заявка за доставка');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (84, 'Складова разписка');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (85, 'Складова разписка - количества', 'Складова разписка');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (86, 'Директна продажба - фактура 07', 'Директна продажба 07');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (87, 'Рецепта - фактура 07', 'Рецепта 07');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (88, 'Автоматична доставка');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (89, 'Единично изписване');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (90, 'Директна продажба (опиати) - фактура 07', 'Директна продажба - рецепта наркотични в-ва 07');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (91, 'Кредитно известие - данъчно', 'Корекционна фактура');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (92, 'Кредитно известие - опростено', 'Корекционна фактура');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (93, 'Рецептурна бланка', 'Бланки');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (94, 'Връщане от консигнация');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (95, 'Отчет по консигнация');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (96, 'Складова разписка - Заявка');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (97, 'Корекционна складова разписка');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (98, 'Протокол за промяна на продажни цени');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (99, 'Директна продажба - на екран', 'Директна продажба');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (100, 'Директна продажба - опаковъчен лист', 'Директна продажба');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (101, 'Директна продажба - данъчна фактура', 'Директна продажба');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (102, 'Директна продажба - опростена фактура', 'Директна продажба');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (103, 'Рецепта - данъчна фактура', 'Рецепта');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (104, 'Рецепта - опростена фактура', 'Рецепта');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (105, 'Директна продажба (опиати) - данъчна фактура', 'Директна продажба - рецепта наркотични в-ва');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (106, 'Директна продажба (опиати) - опростена фактура', 'Директна продажба - рецепта наркотични в-ва');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (107, 'Кредитно известие - НЗОК');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (108, 'Кредитно известие фин.отчет - НЗОК', 'Кредитно известие - НЗОК');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (109, 'Бланка за печат на рец. за опиати', 'Бланки за рец. опиати');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (110, 'Фактура - ветерани');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (111, 'Спецификация - ветерани');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (112, 'Спецификация - военноинвалиди и военнопострадали');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (113, 'Коригираща спецификация - ветерани');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (114, 'Спецификация - военноинвалиди и военнопострадали - след 01.04.2013');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (115, 'Коригираща спецификация - военноинвалиди и военнопострадали - след 01.04.2013');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (116, 'Коригираща спецификация - военноинвалиди и военнопострадали');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (117, 'Кредитно известие фин.отчет - НЗОК след 01.05.2014', 'Кредитно известие - НЗОК след 01052014');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (118, 'Стойностно кредитно известие');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (119, 'Фактура към НЗОК');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (120, 'Финансов отчет към НЗОК', 'Фактура към НЗОК');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (121, 'Фин. отчет към НЗОК след 01052014', 'Фактура към НЗОК след 01052014');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (122, 'Единично изписване - по партиди');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (123, 'Номенклатура на стоките на КВАРНЕЛ Фарма', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (124, 'Списък на видимите разходи', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (125, 'Списък на видимите директни продажби', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (126, 'Номенклатура на стоките', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (127, 'Групи стоки', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (128, 'Мерни единици', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (129, 'Партиди', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (130, 'Рафтове', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (131, 'Доставчици', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (132, 'Производители', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (133, 'Клиенти', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (134, 'Лекари', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (135, 'Складова разписка - основни данни', 'Складова разписка');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (136, 'Списък на видимите рецепти НЗОК', 'Номенклатури');

UPDATE REPORT
SET DATACLASS = COALESCE(DATACLASS, REPORT_NAME),
    MENU_ITEM_NAME = COALESCE(MENU_ITEM_NAME, UPPER(LEFT(REPORT_NAME, 1)) || SUBSTRING(REPORT_NAME FROM 2)),
    IS_STATIC = IIF(REPORT_NAME IS NULL OR PARENT_MENU_ITEM_NAME IS NOT NULL, 'F', 'T'),
    IS_MODIFIED = 'F';
UPDATE REPORT R
SET SORT_NO = (SELECT COUNT(*) FROM REPORT E
               WHERE E.ID < R.ID AND E.IS_STATIC = R.IS_STATIC
                 AND E.PARENT_MENU_ITEM_NAME IS NOT DISTINCT FROM R.PARENT_MENU_ITEM_NAME);
SET TERM ^;
EXECUTE BLOCK
AS
    DECLARE LAST_ID BIGINT;
BEGIN
    SELECT GEN_ID(REPORT_ID, MAX(ID) - GEN_ID(REPORT_ID, 0)) FROM REPORT INTO LAST_ID;
END^
SET TERM ;^

-- Each report of the menu is a right of its own, which administrators and pharmacists have.
INSERT INTO OBJECT (ID, PARENT_ID, NAME)
SELECT 10000 + ID, 2420, REPORT_NAME FROM REPORT WHERE PARENT_MENU_ITEM_NAME IS NOT NULL;
UPDATE REPORT SET OBJECT_ID = 10000 + ID WHERE PARENT_MENU_ITEM_NAME IS NOT NULL;
INSERT INTO LICENCE (ID, USER_ID, OBJECT_ID, IS_GRANTED)
SELECT NEXT VALUE FOR LICENCE_ID, U.ID, O.ID, 'T'
FROM OBJECT O, APP_USER U
WHERE O.PARENT_ID = 2420 AND U.ID IN (1, 3);

INSERT INTO NZOK_BLANKS (ID, BLANK_NUMBER, DISPLAY_NAME, SHEETS_COUNT, REPORT_NAME)
    VALUES (1, 1, 'Рецептурна бланка', 1, 'Рецептурна бланка');
ALTER SEQUENCE NZOK_BLANKS_ID RESTART WITH 1;

-- With categories the menu can be shown in another way; what has none goes to this one.
INSERT INTO N_REPORT_CATEGORY (ID, NAME, SORT_NO) VALUES (1, 'Други', 1);
COMMIT;
UPDATE COMPANY_DATA SET VER_MAJOR = 1, VER_MINOR = 0, VER_RELEASE = 0, VER_BUILD = 0;
