-- Electronic prescriptions and the national health information system (NHIS).

-- Electronic prescription of a prescription sale
CREATE TABLE E_PRESCRIPTION (
    ID       INTEGER NOT NULL PRIMARY KEY,
    BARCODE  VARCHAR(50),
    RAW_DATA BLOB SUB_TYPE BINARY  -- the electronic prescription as received: 32-bit size and zlib stream
);

-- Messages and numbers of e-prescription dispenses of a sale
CREATE TABLE NHIS_SALE (
    ID               INTEGER NOT NULL PRIMARY KEY,  -- key; the highest is the latest
    SALE_ID          INTEGER,                       -- sale; -1 possible before the sale is stored
    NRN_PRESCRIPTION VARCHAR(50),
    NRN_DISPENSATION VARCHAR(50),
    IS_DISPENSED     CHAR(1)                        -- T dispensed (latest row counts)
);
CREATE INDEX NHIS_SALE_SALE ON NHIS_SALE (SALE_ID);

-- Who received the medicines of a dispensed prescription
CREATE TABLE SALE_RECEIVER (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    IS_SAME_AS_CUSTOMER CHAR(1),  -- T patient is the receiver (default)
    IDENTIFIER          VARCHAR(255),
    IDENTIFIER_TYPE     INTEGER,  -- 1 EGN, others keys of NHIS_CL004; below 1 reads as 1
    FIRST_NAME          VARCHAR(255),
    LAST_NAME           VARCHAR(255)
);

-- Substitution of the prescribed article by a lot part's line
CREATE TABLE SALE_ITEM_SUBSTITUTION (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID          INTEGER,      -- the prescribed article that was substituted; -1 when unknown
    SEQUENCE_ID         VARCHAR(10),  -- sequence of the prescription line, default 0
    SUBSTITUTION_TYPE   VARCHAR(10),  -- type, default 'G'
    SUBSTITUTION_REASON VARCHAR(2000)
);

-- Log of NHIS messages
CREATE TABLE NHIS_LOG (
    ID INTEGER NOT NULL PRIMARY KEY
);

-- Health system's list of identifier types
CREATE TABLE NHIS_CL004 (
    KEY_DATA VARCHAR(50),  -- key, must convert to a whole number
    DATA2    VARCHAR(255)
);

-- Article nomenclature of the national system
CREATE TABLE NHIS_CL009 (
    KEY_DATA VARCHAR(50),
    DATA1    VARCHAR(500),  -- data 1
    DATA2    VARCHAR(500)   -- data 2
);
CREATE INDEX NHIS_CL009_KEY_DATA ON NHIS_CL009 (KEY_DATA);

-- Per-user settings of the personal e-signature and gateway
CREATE TABLE TVNC_APP_USER_SETTINGS (
    ID                  INTEGER NOT NULL PRIMARY KEY REFERENCES APP_USER ON DELETE CASCADE,
    USE_PERSONAL_E_SIGN CHAR(1),       -- 'T' signs with a personal e-signature; default 'F'
    TVNC_IP_ADDRESS     VARCHAR(200),  -- address of the user's gateway; default 127.0.0.1
    TVNC_PORT           INTEGER,       -- port of the user's gateway; default 8090
    E_SIGN_DLL_PATH     VARCHAR(260),
    CERTIFICATE_INDEX   INTEGER,       -- which certificate of the device; default 1
    CERTIFICATE_PIN     VARCHAR(20)    -- the device's PIN, stored as typed
);
