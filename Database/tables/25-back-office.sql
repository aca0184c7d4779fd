-- Cash book, expenses, backups, traces of a data import.

-- Expense type
CREATE TABLE EXPENSE_TYPE (
    ID        INTEGER NOT NULL PRIMARY KEY,
    PARENT_ID INTEGER REFERENCES EXPENSE_TYPE,  -- parent type; null directly under the root
    NAME      VARCHAR(200)
);
CREATE SEQUENCE EXPENSE_TYPE_ID;

-- Expense
CREATE TABLE EXPENSE (
    ID              INTEGER NOT NULL PRIMARY KEY,
    EXPENSE_TYPE_ID INTEGER REFERENCES EXPENSE_TYPE,
    EXPENSE_DATE    DATE,
    AMOUNT          NUMERIC(18,4),     -- without VAT, not 0; negative is an income
    VAT             DOUBLE PRECISION,  -- VAT per cent
    REMARK          VARCHAR(500)       -- null when empty
);
CREATE SEQUENCE EXPENSE_ID;
CREATE INDEX EXPENSE_EXPENSE_DATE ON EXPENSE (EXPENSE_DATE);

-- Closing balance of one day
CREATE TABLE CASH_BOOK (
    SALDO_DATE   DATE NOT NULL PRIMARY KEY,  -- day, one row each
    KRAINO_SALDO NUMERIC(18,4)
);

-- Daily backup of one workstation
CREATE TABLE BACKUP_TASK (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    STATION_ID            VARCHAR(100),  -- text that identifies the workstation; one row each
    BACKUP_TIME           TIME,          -- time of day; new row: latest of all plus 15 minutes, 10:00 when first
    DEST_FOLDER           VARCHAR(500),
    LAST_BACKUP_TIMESTAMP TIMESTAMP,     -- when the last backup was recorded; null before
    LAST_BACKUP_FILE_NAME VARCHAR(500),  -- full path of the last backup file; null before
    LAST_BACKUP_INFO      VARCHAR(100),  -- size of that file in bytes as text; null before
    UNIQUE (STATION_ID)
);
CREATE SEQUENCE BACKUP_TASK_ID;

-- Customer made for a foreign patient of the imported program
CREATE TABLE TEMP_EU_IMPORT (
    ID    INTEGER NOT NULL PRIMARY KEY,  -- key, CUSTOMER.ID
    EU_ID INTEGER
);
CREATE INDEX TEMP_EU_IMPORT_EU ON TEMP_EU_IMPORT (EU_ID);
