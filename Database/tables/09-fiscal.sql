-- Fiscal devices, workstations and the records that Ordinance N-18 asks for.

-- N-18 employee position
CREATE TABLE N18_EMPLOYEE_POSITION (
    ID        INTEGER NOT NULL PRIMARY KEY,
    NAME      VARCHAR(100),
    IS_ACTIVE CHAR(1)  -- 'T' active; 'F' instead of deletion
);
CREATE SEQUENCE N18_EMPLOYEE_POSITION_ID;

-- N-18 data of a user
CREATE TABLE N18_APP_USER (
    ID                   INTEGER NOT NULL PRIMARY KEY REFERENCES APP_USER ON DELETE CASCADE,
    N18_CREATE_DATE      TIMESTAMP,
    N18_MODIFY_DATE      TIMESTAMP,
    FULL_NAME            VARCHAR(255),
    EMPLOYEE_POSITION_ID INTEGER  -- N18_EMPLOYEE_POSITION row
);

-- Workplaces of the N-18 nomenclature
CREATE TABLE N18_WORKSTATION (
    ID                 INTEGER NOT NULL PRIMARY KEY,
    NAME               VARCHAR(100),
    WORKSTATION_NUMBER INTEGER,  -- number used in the UNP and sent to the device; proposed as row count + 1
    IS_ACTIVE          CHAR(1)   -- 'T' active
);
CREATE SEQUENCE N18_WORKSTATION_ID;

-- Fiscal device: one row per serial number and fiscal memory number, with its sale counter
CREATE TABLE N18_FISCAL_DEVICE (
    ID                         INTEGER NOT NULL PRIMARY KEY,  -- from generator N18_FISCAL_DEVICE_ID
    SERIAL_NUMBER              VARCHAR(20),                   -- 8 characters when valid
    FM_NUMBER                  VARCHAR(20),
    SALE_NO                    INTEGER,                       -- next sequence number, from 1, wraps after 9999999
    SALE_OPERATOR_ID           VARCHAR(50),                   -- operator number as text (Eltrade: operator name)
    SALE_OPERATOR_PASSWORD     VARCHAR(50),
    SALE_COR_OPERATOR_ID       VARCHAR(50),
    SALE_COR_OPERATOR_PASSWORD VARCHAR(50),
    UNIQUE (SERIAL_NUMBER, FM_NUMBER)
);
CREATE SEQUENCE N18_FISCAL_DEVICE_ID;

-- A user's own operator settings on a fiscal device
CREATE TABLE N18_FD_USER_SETTINGS (
    ID                         INTEGER NOT NULL PRIMARY KEY,
    USER_ID                    INTEGER REFERENCES APP_USER ON DELETE CASCADE,
    FISCAL_DEVICE_ID           INTEGER REFERENCES N18_FISCAL_DEVICE ON DELETE CASCADE,  -- N18_FISCAL_DEVICE
    SALE_OPERATOR_ID           VARCHAR(50),
    SALE_OPERATOR_PASSWORD     VARCHAR(50),
    SALE_COR_OPERATOR_ID       VARCHAR(50),
    SALE_COR_OPERATOR_PASSWORD VARCHAR(50),
    UNIQUE (USER_ID, FISCAL_DEVICE_ID)
);
CREATE SEQUENCE N18_FD_USER_SETTINGS_ID;

-- N-18 record of a sale
CREATE TABLE N18_SALE (
    ID               INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,  -- key, SALE.ID; a sale may have none
    UNP              VARCHAR(30),                                 -- unique sale number, serial-user-sequence, may be empty
    REGISTER_DATE    TIMESTAMP,
    IS_STORNED       CHAR(1),                                     -- T: receipt cancelled; no row or F = valid
    FD_DOCUMENT_NO   INTEGER,                                     -- number the device gave the fiscal document; 0 until printed
    FISCAL_DEVICE_ID INTEGER,                                     -- N18_FISCAL_DEVICE row; program's default -1 when none
    WORKSTATION_ID   INTEGER,                                     -- N18_WORKSTATION row; program's default -1 when none
    START_DATE       TIMESTAMP
);

-- N-18 record of a credit note
CREATE TABLE N18_SALE_COR (
    ID               INTEGER NOT NULL PRIMARY KEY REFERENCES SALE_COR ON DELETE CASCADE,
    UNP              VARCHAR(30),
    REGISTER_DATE    TIMESTAMP,
    FD_DOCUMENT_NO   INTEGER,  -- number the device gave the fiscal document; 0 until printed
    FISCAL_DEVICE_ID INTEGER,  -- N18_FISCAL_DEVICE row; program's default -1 when none
    WORKSTATION_ID   INTEGER,  -- N18_WORKSTATION row; program's default -1 when none
    START_DATE       TIMESTAMP
);

-- Void records of unfinished sales: unique sale number, fiscal device, workstation, start date, void date, user
CREATE TABLE N18_VOID_SALE (
    ID                INTEGER NOT NULL PRIMARY KEY,  -- from generator N18_VOID_SALE_ID
    UNP               VARCHAR(30),
    FISCAL_DEVICE_ID  INTEGER,                       -- N18_FISCAL_DEVICE; may be -1
    WORKSTATION_ID    INTEGER,                       -- N18_WORKSTATION; may be -1
    START_DATE        TIMESTAMP,
    VOID_DATE         TIMESTAMP,
    USER_ID           INTEGER,
    CORRECTED_SALE_ID INTEGER,                       -- voided credit note: the sale it corrects; else null
    UNIQUE (UNP)
);
CREATE SEQUENCE N18_VOID_SALE_ID;

-- Lines of void records: article id and name, quantity, atomic measure factor, unit sale price, discount, discount amount, VAT percent, VAT, total, void date
CREATE TABLE N18_VOID_SALE_ITEM (
    ID               INTEGER NOT NULL PRIMARY KEY,  -- from generator N18_VOID_SALE_ITEM_ID
    N18_VOID_SALE_ID INTEGER REFERENCES N18_VOID_SALE ON DELETE CASCADE,
    ARTICLE_ID       INTEGER,
    ARTICLE_NAME     VARCHAR(100),
    QUANTITY         INTEGER,                       -- smallest units
    ATOMIC_FACTOR    INTEGER,                       -- smallest units per pack, at least 1
    UNIT_SALE_PRICE  NUMERIC(18,4),
    DISCOUNT         DOUBLE PRECISION,              -- percent, line plus sale
    DISCOUNT_AMOUNT  NUMERIC(18,4),
    VAT              DOUBLE PRECISION,
    VAT_AMOUNT       NUMERIC(18,4),
    TOTAL_AMOUNT     NUMERIC(18,4),
    VOID_DATE        TIMESTAMP
);
CREATE SEQUENCE N18_VOID_SALE_ITEM_ID;
