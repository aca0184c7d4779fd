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
