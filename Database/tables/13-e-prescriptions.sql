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
