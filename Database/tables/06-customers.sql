-- Customers, patients and their invoice data; cards, groups, personal-data records.

-- Customer group
CREATE TABLE CUSTOMER_GROUP (
    ID                    INTEGER NOT NULL PRIMARY KEY,  -- generator CUSTOMER_GROUP_ID; 0 = undefined, reserved
    NAME                  VARCHAR(100),                  -- name, may repeat
    DEFAULT_DISCOUNT      DOUBLE PRECISION,              -- per cent, default 0
    DEFAULT_DISCOUNT_NZOK DOUBLE PRECISION               -- per cent, default 0
);
CREATE SEQUENCE CUSTOMER_GROUP_ID;

-- Region tree
CREATE TABLE CUSTOMER_REGION (
    ID       INTEGER NOT NULL PRIMARY KEY,
    NAME     VARCHAR(100),
    GROUP_ID INTEGER  -- parent region, null at the top
);
CREATE INDEX CUSTOMER_REGION_GROUP ON CUSTOMER_REGION (GROUP_ID);

-- Customer types
CREATE TABLE N_CUSTOMER_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

-- Veteran groups
CREATE TABLE VETERAN_GROUP (
    ID                    INTEGER NOT NULL PRIMARY KEY,  -- key; rows with ID 0 or below are never listed
    NAME                  VARCHAR(100),                  -- name, unique ignoring case
    DEFAULT_DISCOUNT      DOUBLE PRECISION,              -- default discount per cent
    SKIP_REQ_TICKET_PRINT CHAR(1),                       -- T receipt is optional for this group
    NHIF_CATEGORY         INTEGER                        -- 1 war veterans, 2 war invalids, 3 war-suffered
);
CREATE SEQUENCE VETERAN_GROUP_ID;

-- Generic names allowed on veterans' prescriptions
CREATE TABLE VETERAN_GENERICA (
    ID       INTEGER NOT NULL PRIMARY KEY,
    GENERICA VARCHAR(255),  -- generic name, searched with LIKE in upper case
    UNIQUE (GENERICA)
);
CREATE SEQUENCE VETERAN_GENERICA_ID;

-- Person or firm served by the pharmacy
CREATE TABLE CUSTOMER (
    ID                 INTEGER NOT NULL PRIMARY KEY,  -- key; 0 and below hidden, 1 the default walk-in customer
    NAME               VARCHAR(200),                  -- name; searched in upper case
    ADDRESS            VARCHAR(255),                  -- address; empty text allowed
    BARCODE            VARCHAR(50),                   -- card number; null or blank when no card
    DISCOUNT           DOUBLE PRECISION,              -- card discount per cent, may be negative
    SOCIAL_STATUS      VARCHAR(100),
    NUMBER_OF_CHILDREN VARCHAR(50),                   -- personal data, free text
    DIAGNOSIS          VARCHAR(500),                  -- personal data, free text
    DESCRIPTION        VARCHAR(2000)
);
CREATE SEQUENCE CUSTOMER_ID;
CREATE INDEX CUSTOMER_BARCODE ON CUSTOMER (BARCODE);
CREATE INDEX CUSTOMER_NAME ON CUSTOMER (NAME);

-- Veteran, contact, region, type, group and consent data of a customer, one row each
CREATE TABLE CUSTOMER_ADD (
    ID                   INTEGER NOT NULL PRIMARY KEY REFERENCES CUSTOMER ON DELETE CASCADE,
    IS_VETERAN           CHAR(1),           -- T: beneficiary of the veterans' scheme
    VETERAN_DISCOUNT     DOUBLE PRECISION,  -- the person's own discount per cent
    VETERAN_BOOKLET_NO   VARCHAR(50),
    VETERAN_GROUP_ID     INTEGER,           -- VETERAN_GROUP row, null unless veteran
    CUSTOMER_REMARK      VARCHAR(200),
    SHIPMENT_ADDRESS     VARCHAR(200),
    IS_INNER_CUSTOMER    CHAR(1),           -- 'T'/'F'
    EMAIL_ACCOUNT        VARCHAR(100),
    VETERAN_BOOKLET_DATE DATE,
    TELK_RESOLUTION_NO   VARCHAR(50),       -- medical board decision, null unless veteran
    TELK_RESOLUTION_DATE DATE,
    DISAB_PERCENT        DOUBLE PRECISION,  -- reduced working capacity, null unless veteran
    VET_CERTIFICATE_NO   VARCHAR(50),
    VET_CERTIFICATE_DATE DATE,
    CUSTOMER_REGION_ID   INTEGER,           -- CUSTOMER_REGION row, null none
    CUSTOMER_TYPE_ID     INTEGER,           -- N_CUSTOMER_TYPE row, null none
    CUSTOMER_GROUP_ID    INTEGER,           -- CUSTOMER_GROUP row, null none
    GDPR_AGREEMENT       CHAR(1),           -- 'T' consent given, null = 'F'
    GDPR_MODIFIER        INTEGER,           -- user who recorded it, null without consent
    GDPR_MODIFY_DATE     TIMESTAMP          -- when, null without consent
);
CREATE INDEX CUSTOMER_ADD_CUSTOMER_GROUP ON CUSTOMER_ADD (CUSTOMER_GROUP_ID);

-- Invoice data of a customer
CREATE TABLE INVOICE (
    ID                      INTEGER NOT NULL PRIMARY KEY REFERENCES CUSTOMER ON DELETE CASCADE,  -- key, CUSTOMER.ID
    BULSTAT                 VARCHAR(30),                          -- company number, trimmed on load
    COMPANY_NAME            VARCHAR(255),
    COMPANY_ADDRESS         VARCHAR(255),
    TAX_NO                  VARCHAR(30),                          -- tax number, trimmed on load
    RECIPIENT_NAME          VARCHAR(200),
    RECIPIENT_PASSPORT_NO   VARCHAR(100),                         -- recipient's identity card; also the drug-agency permit number
    RECIPIENT_PASSPORT_DATE TIMESTAMP,
    RECIPIENT_EGN           VARCHAR(20),
    MOL                     VARCHAR(200),
    VAT_ID                  VARCHAR(30)
);

-- Maternity types
CREATE TABLE N_PATIENT_MATERNITY_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

-- Patient data of a customer
CREATE TABLE PATIENT (
    ID                INTEGER NOT NULL PRIMARY KEY REFERENCES CUSTOMER ON DELETE CASCADE,  -- = CUSTOMER.ID; 0 for the default patient
    EGN               VARCHAR(20),                                -- personal number; 0000000000 for foreign and unconfirmed patients
    TEL               VARCHAR(50),                                -- null in the default row
    BARCODE_BOOK      VARCHAR(50),                                -- barcode of the prescription booklet, null when empty
    DISCOUNT_NZOK     DOUBLE PRECISION,                           -- discount on NZOK sales, per cent
    MATERNITY_TYPE_ID INTEGER,                                    -- 1 pregnant, 2 breast-feeding, null none
    BOOKLET_NO        VARCHAR(20)                                 -- booklet number, null when empty
);
CREATE INDEX PATIENT_EGN ON PATIENT (EGN);
CREATE INDEX PATIENT_BARCODE_BOOK ON PATIENT (BARCODE_BOOK);

-- Entitlement data of a patient insured in the EU, at most one row
CREATE TABLE PATIENT_EU_INFO (
    ID                 INTEGER NOT NULL PRIMARY KEY REFERENCES CUSTOMER ON DELETE CASCADE,
    COUNTRY_CODE       VARCHAR(10),  -- ISO country code, null when empty
    COUNTRY_ID_NO      VARCHAR(50),  -- insuring institution, null when empty
    CERTIFICATE_TYPE   VARCHAR(50),  -- kind of certificate: ID or name of N_CERTIFICATE_DOC_TYPE
    ISSUE_DATE         DATE,
    VALID_FROM_DATE    DATE,
    VALID_TO_DATE      DATE,         -- valid to; year 2200 and later = no end
    CERTIFICATE_NUMBER VARCHAR(50),
    PERSONAL_ID_NO     VARCHAR(50),
    FIRST_NAME         VARCHAR(100),
    MIDDLE_NAME        VARCHAR(100),
    LAST_NAME          VARCHAR(100),
    BIRTH_DATE         DATE,
    SEX                INTEGER       -- 0 male, 1 female
);

-- Prescription booklet of a patient
CREATE TABLE PATIENT_BOOKLET (
    ID         INTEGER NOT NULL PRIMARY KEY,  -- key; target of PRESCRIPTION.PATIENT_BOOKLET_ID
    PATIENT_ID INTEGER,
    BOOKLET_NO VARCHAR(20)                    -- booklet number, 7 digits padded with 0
);
CREATE SEQUENCE PATIENT_BOOKLET_ID;
CREATE INDEX PATIENT_BOOKLET_PATIENT ON PATIENT_BOOKLET (PATIENT_ID);

-- Certified diagnosis of a patient
CREATE TABLE PATIENT_DISEASE (
    ID         INTEGER NOT NULL PRIMARY KEY,
    PATIENT_ID INTEGER,
    MKB        VARCHAR(10)  -- ICD-10 code, upper case, need not exist in DISEASE
);
CREATE SEQUENCE PATIENT_DISEASE_ID;
CREATE INDEX PATIENT_DISEASE_PATIENT ON PATIENT_DISEASE (PATIENT_ID);

-- NZOK protocols of patients
CREATE TABLE PATIENT_PROTOCOL (
    ID               INTEGER NOT NULL PRIMARY KEY,
    PATIENT_ID       INTEGER,
    PROTOCOL_NO      VARCHAR(100),
    BEGIN_DATE       DATE,    -- first day, no time
    END_DATE         DATE,    -- last day, no time
    ALLOWED_QUANTITY INTEGER  -- highest quantity, null = 0
);
CREATE SEQUENCE PATIENT_PROTOCOL_ID;
CREATE INDEX PATIENT_PROTOCOL_PATIENT ON PATIENT_PROTOCOL (PATIENT_ID);

-- Kinds of insurance certificate of EU patients
CREATE TABLE N_CERTIFICATE_DOC_TYPE (
    ID          INTEGER NOT NULL PRIMARY KEY,
    NAME        VARCHAR(100),  -- name, such as EHIC
    DESCRIPTION VARCHAR(255),
    IS_ACTIVE   CHAR(1)        -- 'T' offered
);

-- Countries
CREATE TABLE N_ISO_COUNTRY_CODE (
    ID           INTEGER NOT NULL PRIMARY KEY,
    COUNTRY_CODE VARCHAR(10),
    COUNTRY_NAME VARCHAR(100)
);

-- Document stored with a customer
CREATE TABLE CUSTOMER_FILES (
    ID            INTEGER NOT NULL PRIMARY KEY,
    CUSTOMER_ID   INTEGER REFERENCES CUSTOMER ON DELETE CASCADE,
    NAME          VARCHAR(100),
    DESCRIPTION   VARCHAR(200),
    FILE_SIZE     VARCHAR(20),  -- size as text, e.g. 12.34kB
    UPLOAD_DATE   TIMESTAMP,
    UPLOADED_FILE BLOB SUB_TYPE BINARY,
    FILE_NAME     VARCHAR(255)
);
CREATE SEQUENCE CUSTOMER_FILES_ID;

-- Customer card type by barcode prefix
CREATE TABLE CUSTOMER_CARD_TYPE (
    ID             INTEGER NOT NULL PRIMARY KEY,
    BARCODE_PREFIX VARCHAR(20),
    DISPLAY_NAME   VARCHAR(100)
);
CREATE SEQUENCE CUSTOMER_CARD_TYPE_ID;

-- Discount of a card type for an article group
CREATE TABLE CUST_CARD_GROUP_DISCOUNT (
    ID           INTEGER NOT NULL PRIMARY KEY,
    CARD_TYPE_ID INTEGER REFERENCES CUSTOMER_CARD_TYPE ON DELETE CASCADE,
    GROUP_ID     INTEGER,
    DISCOUNT     DOUBLE PRECISION,  -- per cent
    UNIQUE (CARD_TYPE_ID, GROUP_ID)
);
CREATE SEQUENCE CUST_CARD_GROUP_DISCOUNT_ID;

-- Discount of an article for a customer group
CREATE TABLE CUST_GROUP_ARTICLE (
    ID                INTEGER NOT NULL PRIMARY KEY,
    CUSTOMER_GROUP_ID INTEGER REFERENCES CUSTOMER_GROUP ON DELETE CASCADE,
    ARTICLE_ID        INTEGER,
    DISCOUNT          DOUBLE PRECISION,  -- per cent
    UNIQUE (CUSTOMER_GROUP_ID, ARTICLE_ID)
);
CREATE SEQUENCE CUST_GROUP_ARTICLE_ID;

-- Log of changes to customers' personal data
CREATE TABLE GDPR_EVENT (
    ID          INTEGER NOT NULL PRIMARY KEY,
    EVENT_DATE  TIMESTAMP,
    USER_ID     INTEGER,
    CUSTOMER_ID INTEGER,  -- customer, also one deleted since (no foreign key)
    ACTION_TYPE INTEGER   -- 1 created, 2 changed, 3 deleted
);
CREATE SEQUENCE GDPR_EVENT_ID;

-- Shown warning about customers without agreement
CREATE TABLE GDPR_POPUP (
    ID         INTEGER NOT NULL PRIMARY KEY,
    USER_ID    INTEGER,
    POPUP_DATE TIMESTAMP,
    INFO       INTEGER
);
CREATE SEQUENCE GDPR_POPUP_ID;
