-- What the pharmacy sells, from whom, and who prescribes it.

-- Shelves
CREATE TABLE SHELF (
    ID          INTEGER NOT NULL PRIMARY KEY,  -- key; 1 stays for ever, 0 is not offered
    NAME        VARCHAR(200),                  -- name; usually 5 characters, shelf 1 takes an uncut one
    DESCRIPTION VARCHAR(500)                   -- description; usually cut to 200, shelf 1 takes an uncut one
);
CREATE SEQUENCE SHELF_ID;

-- Producers
CREATE TABLE PRODUCER (
    ID                  INTEGER NOT NULL PRIMARY KEY,  -- rows with ID 0 or less are not offered
    NAME                VARCHAR(200),                  -- name; found or created (active) by the drugs update
    IS_ACTIVE           CHAR(1),                       -- 'T' active, null = 'F'
    PRODUCER_OVERRATE   DOUBLE PRECISION,              -- overrate per cent, price group A
    PRODUCER_OVERRATE_B DOUBLE PRECISION,
    PRODUCER_OVERRATE_C DOUBLE PRECISION
);
CREATE SEQUENCE PRODUCER_ID;

-- Article groups
CREATE TABLE ARTICLE_GROUP (
    ID                    INTEGER NOT NULL PRIMARY KEY,  -- key; 0 stays for ever; 997345 is never used (means all groups in dialogs)
    NAME                  VARCHAR(200),
    TICKET_GROUP          INTEGER,                       -- tax group on the fiscal receipt; 1
    MAX_OVERRATE          DOUBLE PRECISION,              -- greatest mark-up per cent; 0
    DEFAULT_DISCOUNT      DOUBLE PRECISION,              -- discount per cent of free sales; 0
    DEFAULT_NZOK_DISCOUNT DOUBLE PRECISION,              -- discount per cent of fund sales; 0
    CUSTOM_CARDS_DISCOUNT DOUBLE PRECISION               -- discount per cent of customer cards; 0
);
CREATE SEQUENCE ARTICLE_GROUP_ID;

-- Suppliers
CREATE TABLE SUPPLIER (
    ID                INTEGER NOT NULL PRIMARY KEY,  -- generator SUPPLIER_ID; -100 reserved
    NAME              VARCHAR(200),                  -- found by exact name cut to 100
    STICKER           VARCHAR(10),                   -- two-letter sticker, unique when not empty, trimmed on load
    BULSTAT           VARCHAR(30),                   -- company identifier; null when none
    IS_TAX_REGISTERED CHAR(1),                       -- 'T' registered for VAT
    PHARMACY_CODE     VARCHAR(20),                   -- the pharmacy's code at this supplier; read as an integer, 0 when not a number
    DISCOUNT_METHOD   INTEGER,                       -- 1 mathematical discount, else commercial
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
    VAT_ID            VARCHAR(20),                   -- VAT number, behind SUPPLIER_VAT_ID of the purchase ledger
    EMAIL             VARCHAR(50),
    IS_NZOK_SUPPLIER  CHAR(1),                       -- T: registered distributor of the fund
    SUPPLIER_OVERRATE DOUBLE PRECISION,              -- overrate per cent, 0 none
    IS_SPECIAL        CHAR(1)                        -- 'T' special way of writing out
);
CREATE SEQUENCE SUPPLIER_ID;
CREATE INDEX SUPPLIER_STICKER ON SUPPLIER (STICKER);

-- Additional data of a supplier
CREATE TABLE SUPPLIER_ADD (
    ID  INTEGER NOT NULL PRIMARY KEY REFERENCES SUPPLIER ON DELETE CASCADE,  -- = SUPPLIER.ID
    GLN VARCHAR(35)                                               -- global location number; may be empty
);
CREATE INDEX SUPPLIER_ADD_GLN ON SUPPLIER_ADD (GLN);

-- Controlled-drug prescription forms
CREATE TABLE N_DRUG_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

-- Ways of prescribing
CREATE TABLE N_NZOK_GROUP (
    ID   INTEGER NOT NULL PRIMARY KEY,  -- only rows above 0 are offered
    NAME VARCHAR(100)
);

-- Fund product groups
CREATE TABLE N_PRODUCT_GROUP (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

-- Kinds of medical articles
CREATE TABLE N_MEDICAL_ARTICLE_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

-- Articles
CREATE TABLE ARTICLE (
    ID                              INTEGER NOT NULL PRIMARY KEY,  -- primary key; generator ARTICLE_ID
    NAME                            VARCHAR(200),                 -- Latin name; matching key of the changed-codes list
    CYR_NAME                        VARCHAR(200),                 -- Cyrillic name, the name shown everywhere
    BARCODE1                        VARCHAR(20),                  -- article barcodes; null when none
    BARCODE2                        VARCHAR(20),                  -- article barcodes; null when none
    PRINT_BARCODE                   CHAR(1),                      -- 'T' = marked for barcode printing
    DRUG_TYPE_ID                    INTEGER,                      -- N_DRUG_TYPE row; 0 not a controlled drug
    GROUP_ID                        INTEGER,                      -- ARTICLE_GROUP row; 0 or less = default group
    DEFAULT_DIRECT_SALE_PRICE       NUMERIC(18,4),
    DEFAULT_NZOK_SALE_PRICE         NUMERIC(18,4),
    IS_INVENTORISED                 CHAR(1),                      -- T or F; F for imported articles
    IS_SALABLE                      CHAR(1),                      -- 'T' = for sale; 'F' = inactive
    VAT                             DOUBLE PRECISION,             -- VAT per cent; 20 for imported articles
    DESCRIPTION                     VARCHAR(2000),                -- drug-reference text; from XML delivery files cut to 2000
    PRODUCER_ID                     INTEGER,                      -- producer, null or 0 when none
    SHELF_ID                        INTEGER,                      -- shelf of free-sale goods; 1 by default
    BASE_PRICE                      NUMERIC(18,4),
    IS_MINISTRY_PRICE               CHAR(1),                      -- 'T' priced by the ministry rules
    MAX_OVERRATE                    DOUBLE PRECISION,             -- highest overrate per cent, 0 none
    DIRECT_SALE_MAX_PRICE           NUMERIC(18,4),                -- highest free-sale price of a non-prescription medicine, 0 none
    DEFAULT_DISCOUNT                DOUBLE PRECISION,             -- default free-sale discount per cent; rewritten from the article group
    DO_NOT_USE_CLIENT_CARD_DISCOUNT CHAR(1),                      -- 'T' no card or customer discount
    LAST_DELIVERY_ITEM_SALE_PRICE   NUMERIC(18,4),                -- sale price of the last delivery, shown in the sale editors
    IS_MEDICINE                     CHAR(1),                      -- 'T' medicine
    IS_DRUG                         CHAR(1),                      -- T for a controlled (opiate) drug, else F
    WITH_PRESCRIPTION_ONLY          CHAR(1),                      -- 'T' only on prescription
    SALE_DEFAULT_MEASURE_ID         INTEGER,                      -- measure offered at a sale (MEASURE.ID), no foreign key: 0 is written first
    MIN_RESERVE                     DOUBLE PRECISION,             -- minimum reserve in units of MIN_RESERVE_MEASURE_ID; import default 1
    MAX_RESERVE                     DOUBLE PRECISION,             -- maximum reserve; import default 1
    MIN_RESERVE_MEASURE_ID          INTEGER,                      -- measure of the reserve (MEASURE.ID), no foreign key: 0 is written first
    AUTO_DELIVERY_MEASURE_ID        INTEGER,                      -- measure of automatic deliveries (MEASURE.ID), no foreign key: 0 is written first
    GENERICA                        VARCHAR(255),                 -- generic name; parts separated by comma or semicolon
    ACTIVE_QUANTITY                 VARCHAR(100),
    ATC_CODE                        VARCHAR(100),
    EXPORT_TO_SERVICES              CHAR(1)                       -- 'T' exported to outside services
);
CREATE SEQUENCE ARTICLE_ID;
CREATE INDEX ARTICLE_BARCODE1 ON ARTICLE (BARCODE1);
CREATE INDEX ARTICLE_BARCODE2 ON ARTICLE (BARCODE2);
CREATE INDEX ARTICLE_SHELF ON ARTICLE (SHELF_ID);
CREATE INDEX ARTICLE_GROUP ON ARTICLE (GROUP_ID);
CREATE INDEX ARTICLE_PRODUCER ON ARTICLE (PRODUCER_ID);
CREATE INDEX ARTICLE_AUTO_DELIVERY_MEASURE ON ARTICLE (AUTO_DELIVERY_MEASURE_ID);
CREATE INDEX ARTICLE_MIN_RESERVE_MEASURE ON ARTICLE (MIN_RESERVE_MEASURE_ID);

-- Fund data of an article, one row per fund article
CREATE TABLE ARTICLE_NZOK (
    ID                          INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,  -- key = ARTICLE.ID
    NZOK_CODE                   VARCHAR(10),                      -- health-fund code; null/empty when none
    REINBURSEMENT               NUMERIC(18,4),                    -- amount the fund reimburses; null read as 0
    MAX_PRICE                   NUMERIC(18,4),                    -- price limit and reimbursed sum; equal = 100 % reimbursed
    IS_FREE                     CHAR(1),                          -- 'T' free article, sale price 0 allowed
    IS_ACTIVE                   CHAR(1),                          -- T in the current list, F dropped out
    NZOK_GROUP                  INTEGER,                          -- N_NZOK_GROUP row, way of prescribing
    QUANTITY_LEFT_SALE_NZOK     INTEGER,                          -- stock kept with the article, fund store
    IS_FULLY_PAID               CHAR(1),                          -- 'T' fully paid by the fund
    DEFAULT_DISCOUNT_NZOK       DOUBLE PRECISION,                 -- default line discount on prescriptions, per cent
    NZOK_SHELF_ID               INTEGER,                          -- shelf of fund goods; 1 by default
    QUANTITY_PER_PACK           INTEGER,                          -- smallest units per pack set by the fund
    HAS_STICKER                 CHAR(1),                          -- T: lots carry the supplier's sticker
    PRODUCT_GROUP_ID            INTEGER,                          -- N_PRODUCT_GROUP row; 1 = medicines
    MEDICAL_ARTICLE_TYPE_ID     INTEGER,                          -- N_MEDICAL_ARTICLE_TYPE row; 0 none
    PRESCRIPTION_TYPE_ID        INTEGER,                          -- kind of prescription; 8 = veterans
    PRESCRIPTION_PERIOD         INTEGER,
    MAX_PATIENT_PRICE           NUMERIC(18,4),
    DAY_DOSE_ALLOWED            DOUBLE PRECISION,                 -- allowed daily dose in smallest units, a number; 0 none
    MIN_RESERVE_NZOK            DOUBLE PRECISION,                 -- minimum reserve of fund goods; import default 1
    MAX_RESERVE_NZOK            DOUBLE PRECISION,                 -- maximum reserve of fund goods; 0
    MIN_RESERVE_NZOK_MEASURE_ID INTEGER,                          -- measure of that reserve (MEASURE.ID), no foreign key: 0 is written first
    IS_DIVISIBLE                CHAR(1),                          -- T: the fund allows parts of a pack
    IS_STANDALONE               CHAR(1),                          -- 'T' must stand alone on a prescription
    IS_CONTROLLED_DOSE          CHAR(1),                          -- 'T' the fund pays a limited dose
    IS_CONTRACT_DISCOUNTED      CHAR(1),                          -- T: discounted by contract
    MIN_AGE                     NUMERIC(9,2),                     -- lowest age in years, 0 none
    MAX_AGE                     NUMERIC(9,2),                     -- highest age in years, 0 none
    REINBURSEMENT_OLD           NUMERIC(18,4),
    MAX_PRICE_OLD               NUMERIC(18,4)
);
CREATE INDEX ARTICLE_NZOK_NZOK_CODE ON ARTICLE_NZOK (NZOK_CODE);
CREATE INDEX ARTICLE_NZOK_NZOK_SHELF ON ARTICLE_NZOK (NZOK_SHELF_ID);
CREATE INDEX ARTICLE_NZOK_MIN_RESERVE_NZOK_M ON ARTICLE_NZOK (MIN_RESERVE_NZOK_MEASURE_ID);

-- Additional data of an article
CREATE TABLE ARTICLE_INFO (
    ID                    INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,
    ADDITIONAL_INFO       VARCHAR(2000),  -- additional information; null = none
    SHOW_INFO_DIRECT_SALE CHAR(1),        -- 'T' show the note at a free sale
    SHOW_INFO_SALE_NZOK   CHAR(1),        -- 'T' show the note at an NZOK sale
    EMVS_PRODUCT          CHAR(1),        -- T subject to medicines verification; missing row counts as F
    BLOCK_ORDERS_AND_DELS CHAR(1),        -- 'T' left out of orders and deliveries; missing row = 'F'
    UPC                   VARCHAR(50)     -- UPC of the linked shared-list product, null when not linked
);
CREATE INDEX ARTICLE_INFO_UPC ON ARTICLE_INFO (UPC);

-- Drug-agency and price-register data of an article
CREATE TABLE ARTICLE_IAL_INFO (
    ID               INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,  -- = ARTICLE.ID
    NSCRLP_MAX_PRICE NUMERIC(18,4),                               -- maximum price of the national price register, 0 none
    NSCRLP_CODE      VARCHAR(50),                                 -- KEY_DATA of NHIS_CL009
    NSCRLP_IS_PRIL1  CHAR(1),                                     -- register annex 1
    NSCRLP_IS_PRIL2  CHAR(1),                                     -- register annex 2
    NSCRLP_IS_PRIL3  CHAR(1),                                     -- register annex 3
    NSCRLP_IS_PRIL4  CHAR(1),                                     -- register annex 4
    IAL_NAME         VARCHAR(200),
    IAL_INN          VARCHAR(200),
    IAL_PRU          VARCHAR(200)
);

-- Name of a unit of measure
CREATE TABLE MEASURE_NAME (
    ID         INTEGER NOT NULL PRIMARY KEY,  -- key from generator MEASURE_NAME_ID; the text import also writes 0
    NAME       VARCHAR(100),                  -- measure name; "БР" or "Опаковка" stand in when missing
    SHORT_NAME VARCHAR(100)
);
CREATE SEQUENCE MEASURE_NAME_ID;

-- Measures of an article, from the pack down
CREATE TABLE MEASURE (
    ID              INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID      INTEGER REFERENCES ARTICLE ON DELETE CASCADE,
    FACTOR          INTEGER,  -- how many make one pack: pack 1, smallest unit the greatest
    IS_ATOMIC       CHAR(1),  -- 'T' for the article's smallest measure
    MEASURE_NAME_ID INTEGER   -- MEASURE_NAME; -1 when the pack name is missing, so no foreign key
);
CREATE SEQUENCE MEASURE_ID;
CREATE INDEX MEASURE_MEASURE_NAME ON MEASURE (MEASURE_NAME_ID);

-- Measure of an article not allowed in free sales
CREATE TABLE BLOCKED_DSALE_MEASURE (
    ID              INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID      INTEGER,
    MEASURE_NAME_ID INTEGER
);
CREATE SEQUENCE BLOCKED_DSALE_MEASURE_ID;
CREATE INDEX BLOCKED_DSALE_MEASURE_ARTICLE ON BLOCKED_DSALE_MEASURE (ARTICLE_ID);

-- Measure of a supplier's automatic deliveries
CREATE TABLE SUPPLIER_AUTO_DEL_MEASURE (
    ID          INTEGER NOT NULL PRIMARY KEY,
    MEASURE_ID  INTEGER,  -- MEASURE row; may point to a deleted one (no foreign key)
    ARTICLE_ID  INTEGER,
    SUPPLIER_ID INTEGER   -- supplier; may point to a deleted one (no foreign key)
);
CREATE SEQUENCE SUPPLIER_AUTO_DEL_MEASURE_ID;
CREATE INDEX SUPPLIER_AUTO_DEL_MEASURE_ARTIC ON SUPPLIER_AUTO_DEL_MEASURE (ARTICLE_ID);

-- Additional barcodes of an article, compared cut to 20 characters
CREATE TABLE ARTICLE_BARCODE (
    ID         INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID INTEGER REFERENCES ARTICLE ON DELETE CASCADE,
    BARCODE    VARCHAR(20)
);
CREATE SEQUENCE ARTICLE_BARCODE_ID;
CREATE INDEX ARTICLE_BARCODE_BARCODE ON ARTICLE_BARCODE (BARCODE);

-- A supplier's own code of an article
CREATE TABLE SUPPLIER_CODE (
    ID            INTEGER NOT NULL PRIMARY KEY,                  -- key; the import takes the highest plus one
    ARTICLE_ID    INTEGER REFERENCES ARTICLE ON DELETE CASCADE,  -- article; one code for each supplier and article
    SUPPLIER_ID   INTEGER REFERENCES SUPPLIER ON DELETE CASCADE,
    SUPPLIER_CODE VARCHAR(50)                                    -- text; for the distributor a number
);
CREATE SEQUENCE SUPPLIER_CODE_ID;
CREATE INDEX SUPPLIER_CODE_SUPPLIER_SUPPLIER ON SUPPLIER_CODE (SUPPLIER_ID, SUPPLIER_CODE);
CREATE INDEX SUPPLIER_CODE_ARTICLE_SUPPLIER ON SUPPLIER_CODE (ARTICLE_ID, SUPPLIER_ID);

-- Substitute of an article
CREATE TABLE SUBSTITUDE_ARTICLE (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID            INTEGER,
    SUBSTITUDE_ARTICLE_ID INTEGER
);
CREATE SEQUENCE SUBSTITUDE_ARTICLE_ID;
CREATE INDEX SUBSTITUDE_ARTICLE_ARTICLE ON SUBSTITUDE_ARTICLE (ARTICLE_ID);

-- Preferred supplier of an article, one row per article
CREATE TABLE ARTICLE_PREF_SUPPLIER (
    ARTICLE_ID  INTEGER,
    SUPPLIER_ID INTEGER
);

-- Promotion set on an article
CREATE TABLE ARTICLE_PROMOTIONS (
    ID                             INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID                     INTEGER REFERENCES ARTICLE ON DELETE CASCADE,
    START_DATE                     TIMESTAMP,
    END_DATE                       TIMESTAMP,         -- end, null = open-ended
    PROMOTION_SALE_PRICE           NUMERIC(18,4),     -- promotional price, 0 none
    DISCOUNT_PERCENT               DOUBLE PRECISION,  -- per cent, 0 none
    IS_S_PR_LIMITTED_TO_SUPP_PRICE CHAR(1),           -- 'T' price not below the supplier price with VAT
    IS_HARD_DISCOUNT_PERCENT       CHAR(1)            -- 'T' customer and group discounts ignored
);
CREATE SEQUENCE ARTICLE_PROMOTIONS_ID;

-- Recurring promotion of an article
CREATE TABLE ARTICLE_REPEAT_PROM (
    ID               INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,  -- = ARTICLE.ID
    PROMOTION_PARAMS BLOB SUB_TYPE TEXT                           -- name=value lines, CR LF
);

-- Sign texts in article names with their colours
CREATE TABLE ARTICLE_MARK_COLOR (
    ID         INTEGER NOT NULL PRIMARY KEY,
    MARK_SIGNS VARCHAR(200),
    MARK_COLOR VARCHAR(20)  -- red,green,blue in decimal
);
CREATE SEQUENCE ARTICLE_MARK_COLOR_ID;

-- Central lock of an article
CREATE TABLE ARTICLE_CENTRAL_LOCK (
    ID                INTEGER NOT NULL PRIMARY KEY REFERENCES ARTICLE ON DELETE CASCADE,  -- = ARTICLE.ID
    IS_CENTRAL_LOCKED CHAR(1)                                     -- 'T' no handling of the article allowed
);

-- Article locked by the chain
CREATE TABLE ARTICLE_CENTRAL_LOCKED (
    ID                INTEGER NOT NULL PRIMARY KEY,  -- = ARTICLE.ID
    IS_CENTRAL_LOCKED CHAR(1)                        -- T locked; missing row or null = F
);

-- Prescriber specialties
CREATE TABLE N_DOCTOR_SPECIALTY (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(255)
);

-- Doctor
CREATE TABLE DOCTOR (
    ID           INTEGER NOT NULL PRIMARY KEY,  -- key; -1 in the program means none
    UIN          VARCHAR(20),                   -- doctor's number, ten digits
    PRACTICE_NO  VARCHAR(10),                   -- practice number; UIN and practice together find a doctor
    NAME         VARCHAR(100),
    EGN          VARCHAR(20),
    ADDRESS      VARCHAR(255),
    TEL          VARCHAR(50),
    SPECIALTY_ID INTEGER                        -- specialty; 0 for the default doctor (a foreign key would need a row 0)
);
CREATE SEQUENCE DOCTOR_ID;
CREATE INDEX DOCTOR_UIN_PRACTICE_NO ON DOCTOR (UIN, PRACTICE_NO);

-- Practice numbers known to the fund
CREATE TABLE DOCTOR_PRACTICE (
    ID        INTEGER NOT NULL PRIMARY KEY,
    IS_ACTIVE CHAR(1),      -- T: in the last practices file
    NUMBER    VARCHAR(10),  -- practice number (characters 5 to 7 of a doctor's practice number are looked up here)
    NAME      VARCHAR(200)
);
CREATE SEQUENCE DOCTOR_PRACTICE_ID;
CREATE INDEX DOCTOR_PRACTICE_NUMBER ON DOCTOR_PRACTICE (NUMBER);

-- Diseases by ICD code
CREATE TABLE DISEASE (
    ID         INTEGER NOT NULL PRIMARY KEY,
    MKB        VARCHAR(10),  -- ICD-10 code, upper case
    NAME       VARCHAR(500),
    IS_ACTIVE  CHAR(1),      -- T: in the last diseases file
    IS_CHRONIC CHAR(1)       -- T: chronic
);
CREATE SEQUENCE DISEASE_ID;
CREATE INDEX DISEASE_MKB ON DISEASE (MKB);
