-- Catalogue of reports with their layouts; statements of the SQL editor.

-- Catalogue report with its layout, or a group row of the reports menu
CREATE TABLE REPORT (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    IS_STATIC             CHAR(1),       -- 'T' static report, 'F' added by a user
    MENU_ITEM_NAME        VARCHAR(200),  -- caption in the reports menu; of a group row the group's caption
    SORT_NO               INTEGER,
    PARENT_MENU_ITEM_NAME VARCHAR(200),  -- parent menu item; null for the root "Справки"
    DATACLASS             VARCHAR(200),  -- registered data-class name, null for a group row
    REPORT_NAME           VARCHAR(200),  -- name by which the program finds a report, exact
    TEMPLATE              BLOB SUB_TYPE BINARY,
    OBJECT_ID             INTEGER,       -- rights object (OBJECT.ID), null for a static report
    IS_MODIFIED           CHAR(1),       -- 'T' once the layout was opened in the designer on this site
    UNIQUE (REPORT_NAME),
    UNIQUE (MENU_ITEM_NAME)
);
CREATE SEQUENCE REPORT_ID;
CREATE INDEX REPORT_OBJECT ON REPORT (OBJECT_ID);

-- Report category of the reports menu
CREATE TABLE N_REPORT_CATEGORY (
    ID      INTEGER NOT NULL PRIMARY KEY,
    NAME    VARCHAR(100),
    SORT_NO INTEGER
);

-- Category of a report data class
CREATE TABLE REPORT_CATEGORY (
    DATA_CLASS    VARCHAR(100),
    CATEGORY_NAME VARCHAR(100),
    UNIQUE (DATA_CLASS)
);

-- Data sources of the grid-report program
CREATE TABLE GR_DATASOURCE (
    ID INTEGER NOT NULL PRIMARY KEY
);

-- Grid report of the separate grid-report program
CREATE TABLE GR_REPORT (
    ID           INTEGER NOT NULL PRIMARY KEY,
    DISPLAY_NAME VARCHAR(200),
    CATEGORY1    VARCHAR(100),  -- first submenu, empty none
    CATEGORY2    VARCHAR(100),  -- second submenu, empty none
    CATEGORY3    VARCHAR(100),  -- third submenu, empty none
    NAME         VARCHAR(200)   -- report name; names beginning with N18_ are audit reports
);

-- Stored statement offered in the SQL editor
CREATE TABLE SQL_TEMPLATES (
    ID                 INTEGER NOT NULL PRIMARY KEY,  -- identifier, also the order
    TEMPLATE_NAME      VARCHAR(200),
    SQL_TEXT           BLOB SUB_TYPE TEXT,
    IS_TEMPLATE_ACTIVE CHAR(1)                        -- 'T' offered
);

-- Statement run in the SQL editor
CREATE TABLE SQL_EDITOR_LOG (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    SQL_EDITOR_USER_ID  INTEGER,
    SCRIPT_EXECUTE_TIME TIMESTAMP,
    SCRIPT_TEXT         BLOB SUB_TYPE TEXT
);
CREATE SEQUENCE SQL_EDITOR_LOG_ID;
