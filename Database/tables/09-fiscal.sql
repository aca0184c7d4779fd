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
