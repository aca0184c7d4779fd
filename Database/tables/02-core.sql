-- Users and their rights, locks between workstations, named settings, stored files, logs.

-- Helper table with exactly one row, selected from for generators, the server clock and constants
CREATE TABLE DUMMY (
    ID INTEGER
);

-- Application locks between workstations, taken and released only through SP_LOCK_RESOURCE and SP_UNLOCK_RESOURCE.
-- Each number that the program uses has its row.
CREATE TABLE LOCKS (
    ID            INTEGER NOT NULL PRIMARY KEY,
    IS_LOCKED     CHAR(1) DEFAULT 'F' NOT NULL,
    CONNECTION_ID BIGINT,        -- the connection that holds it
    WORKSTATION   VARCHAR(255),  -- its computer; null when the database is on the same one
    USER_ID       INTEGER,       -- who was logged in there
    LOCK_TIME     TIMESTAMP
);

-- Named pharmacy-wide settings kept as text
CREATE TABLE TVN_ENV_VARS (
    ID        INTEGER NOT NULL PRIMARY KEY,
    VAR_NAME  VARCHAR(255),  -- name, compared exactly and case-sensitively
    VAR_VALUE VARCHAR(8000)  -- text; flags T/F, dates dd.MM.yyyy[ HH:mm:ss], decimal point; may be null
);
CREATE SEQUENCE TVN_ENV_VARS_ID;
CREATE INDEX TVN_ENV_VARS_VAR_NAME ON TVN_ENV_VARS (VAR_NAME);

-- Users and user groups
CREATE TABLE APP_USER (
    ID       INTEGER NOT NULL PRIMARY KEY,       -- key; user 2 writes the imported documents
    NAME     VARCHAR(100),                       -- user or group name; shown at login
    GROUP_ID INTEGER REFERENCES APP_USER,        -- user group; null for groups themselves
    PWD      VARCHAR(255) CHARACTER SET OCTETS,  -- password data; null for groups and users who cannot log in
    SEC      INTEGER,
    USER_UIN VARCHAR(20),                        -- pharmacist's UIN; may be null
    PWD2     VARCHAR(255) CHARACTER SET OCTETS,
    COMMENT  VARCHAR(255)
);
CREATE SEQUENCE APP_USER_ID;
CREATE INDEX APP_USER_NAME ON APP_USER (NAME);

-- Right
CREATE TABLE OBJECT (
    ID        INTEGER NOT NULL PRIMARY KEY,  -- identifier; 2420 is the parent of all report rights
    PARENT_ID INTEGER REFERENCES OBJECT,     -- parent right; null at the root
    NAME      VARCHAR(255),
    COMMENT   VARCHAR(255),
    SEC       INTEGER
);
CREATE SEQUENCE OBJECT_ID;

-- Grants of rights to users and groups, with the rights 200-2999 checked by number
CREATE TABLE LICENCE (
    ID           INTEGER NOT NULL PRIMARY KEY,
    USER_ID      INTEGER REFERENCES APP_USER ON DELETE CASCADE,
    OBJECT_ID    INTEGER REFERENCES OBJECT ON DELETE CASCADE,
    IS_GRANTED   CHAR(1),
    PERIOD_START TIMESTAMP,  -- validity; null = open
    PERIOD_END   TIMESTAMP,  -- validity; null = open
    DESCRIPTION  VARCHAR(255),
    SEC          INTEGER,
    UNIQUE (USER_ID, OBJECT_ID)
);
CREATE SEQUENCE LICENCE_ID;
CREATE INDEX LICENCE_OBJECT_USER ON LICENCE (OBJECT_ID, USER_ID);

-- Finished work period of a user
CREATE TABLE LOGIN_INFO (
    ID          INTEGER NOT NULL PRIMARY KEY,
    LOGIN_TIME  TIMESTAMP,
    LOGOUT_TIME TIMESTAMP,
    USER_ID     INTEGER
);
CREATE SEQUENCE LOGIN_INFO_ID;
CREATE INDEX LOGIN_INFO_USER ON LOGIN_INFO (USER_ID);

-- Last program start and close per workstation
CREATE TABLE LOGIN_STATS (
    RN          VARCHAR(50) NOT NULL PRIMARY KEY,  -- workstation key: serial number of its cash register (CashRegisterSN1)
    LOGIN_TIME  TIMESTAMP,
    LOGOUT_TIME TIMESTAMP                          -- server time of the last close; null while running
);

-- Stored files of the fund exchange
CREATE TABLE FILE_STORE (
    ID          INTEGER NOT NULL PRIMARY KEY,
    FILE_ID     VARCHAR(500),
    FILE_DATA   BLOB SUB_TYPE BINARY,  -- content: 32-bit size and a zlib stream
    MODIFY_DATE TIMESTAMP              -- set when the content is replaced; null (or the database default) on insert
);
CREATE SEQUENCE FILE_STORE_ID;

-- Patch tried on this database
CREATE TABLE TVN_AUTO_PATCHER (
    PATCH_NAME    VARCHAR(100) NOT NULL PRIMARY KEY,  -- name of the patch, one row each
    APPLIED       CHAR(1),                            -- T applied or given up, F not applied
    DATE_EXECUTED TIMESTAMP,                          -- last change; bound as a time of day
    ERROR         VARCHAR(1000)                       -- MARKED_STARTED while it runs, message of a failure, empty after success
);
