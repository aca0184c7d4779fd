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
