-- Packs checked with the medicines verification system (EMVS).

-- Verification client identities of workstations
CREATE TABLE EMVS_CLIENT (
    ID        INTEGER NOT NULL PRIMARY KEY,
    CLIENT_ID VARCHAR(100),
    LK        VARCHAR(50),
    UNIQUE (CLIENT_ID, LK)
);
CREATE SEQUENCE EMVS_CLIENT_ID;

-- Bulk verification requests with their state and reply
CREATE TABLE EMVS_BULK_OPERATION (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    BULK_REQUEST_DATE      TIMESTAMP,
    EMVS_BULK_STATUS_ID    INTEGER,              -- 0 registered for later, 1 connection error sending, 2 refused, 3 connection error polling
    PROCESSING_DATE        TIMESTAMP,
    EMVS_COMMAND_TYPE_ID   INTEGER,              -- 1, 2, 3 or 8
    RESULTS_LOCATION       VARCHAR(200),
    ETA                    VARCHAR(50),
    EXPIRES                VARCHAR(50),
    EMVS_PRODUCTS_STATE_ID INTEGER,              -- target product state; 0 = none
    OPERATION_CODE         VARCHAR(10),
    RESPONSE_INFO          BLOB SUB_TYPE BINARY  -- reply as XML, packed
);
CREATE SEQUENCE EMVS_BULK_OPERATION_ID;

-- Bulk requests deferred for a later retry from any workstation
CREATE TABLE EMVS_OFFLINE_BULK_OPERATION (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    EMVS_BULK_OPERATION_ID INTEGER,
    IS_PROCESSED           CHAR(1),    -- 'F' at insert, 'T' when done or older than 24 hours
    REGISTER_DATE          TIMESTAMP,
    PROCESSING_DATE        TIMESTAMP,  -- null until processed
    DOCUMENT_TYPE_ID       INTEGER,    -- 1 delivery, 2 sale, 3 issue document, 4 sale correction, 0 none
    DOCUMENT_ID            INTEGER,
    LOCK_DATE              TIMESTAMP,  -- when a workstation locked the row; null = free
    LOCKER_ID              INTEGER,
    EMVS_CLIENT_ID         INTEGER,
    WARNING_COUNT          INTEGER,    -- counts of the results; 0 at insert
    ALERT_COUNT            INTEGER     -- counts of the results; 0 at insert
);
CREATE SEQUENCE EMVS_OFFLINE_BULK_OPERATION_ID;
CREATE INDEX EMVS_OFFLINE_BULK_OPERATION_EMV ON EMVS_OFFLINE_BULK_OPERATION (EMVS_BULK_OPERATION_ID);

-- Registry of scanned packs, one row per distinct product code, serial, batch and expiry
CREATE TABLE EMVS_PACK (
    ID            INTEGER NOT NULL PRIMARY KEY,
    PRODUCT_CODE  VARCHAR(50),  -- values as scanned, cut to 50
    SERIAL_NUMBER VARCHAR(50),  -- values as scanned, cut to 50
    BATCH_ID      VARCHAR(50),  -- values as scanned, cut to 50
    EXPIRY_DATE   VARCHAR(20),  -- YYMMDD as scanned, text
    BARCODE_TEXT  VARCHAR(500),
    REGISTER_DATE TIMESTAMP,
    USER_ID       INTEGER
);
CREATE SEQUENCE EMVS_PACK_ID;
CREATE INDEX EMVS_PACK_PRODUCT_CODE_SERIAL_N ON EMVS_PACK (PRODUCT_CODE, SERIAL_NUMBER, BATCH_ID, EXPIRY_DATE);

-- Requests about single packs, with the reply
CREATE TABLE EMVS_PACK_OPERATION (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    OPERATION_RESULT       CHAR(1),               -- T good, F failed, empty not answered yet
    EMVS_PRODUCT_STATE_ID  INTEGER,               -- target pack state: 2 Supplied, 3 Stolen, 4 Sample, 8 Destroyed
    EMVS_PACK_ID           INTEGER REFERENCES EMVS_PACK,
    EMVS_TRANS_DATE        TIMESTAMP,
    EMVS_BULK_OPERATION_ID INTEGER,               -- bulk request it went out in; null = none
    COLOR_INDEX            INTEGER,               -- 0 to 4, colour of the reply; null without reply
    ALERT_ID               VARCHAR(200),          -- alert; null = none
    EMVS_COMMAND_TYPE_ID   INTEGER,               -- 1 verify, 2 reactivate, 3 supply, 8 decommission (4 to 7 bulk, 9, 10 HTTP)
    OPERATION_CODE         VARCHAR(50),
    RESPONSE_INFO          BLOB SUB_TYPE BINARY,  -- reply as XML, packed: 32-bit size and zlib stream
    EMVS_CLIENT_ID         INTEGER                -- EMVS_CLIENT row of the workstation; -1 possible when never registered
);
CREATE SEQUENCE EMVS_PACK_OPERATION_ID;
CREATE INDEX EMVS_PACK_OPERATION_EMVS_BULK_O ON EMVS_PACK_OPERATION (EMVS_BULK_OPERATION_ID);

-- Packs scanned for a delivery line
CREATE TABLE EMVS_DELIVERY_ITEM_INFO (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    DELIVERY_ITEM_ID       INTEGER,
    EMVS_PACK_OPERATION_ID INTEGER
);
CREATE SEQUENCE EMVS_DELIVERY_ITEM_INFO_ID;
CREATE INDEX EMVS_DELIVERY_ITEM_INFO_DELIVER ON EMVS_DELIVERY_ITEM_INFO (DELIVERY_ITEM_ID);
CREATE INDEX EMVS_DELIVERY_ITEM_INFO_EMVS_PA ON EMVS_DELIVERY_ITEM_INFO (EMVS_PACK_OPERATION_ID);

-- Verification packs scanned for a sale line, under the SALE_ITEM ID of its first lot part
CREATE TABLE EMVS_SALE_ITEM_INFO (
    ID                     INTEGER NOT NULL PRIMARY KEY,  -- identifier; rows are deleted by it
    SALE_ITEM_ID           INTEGER,
    EMVS_PACK_OPERATION_ID INTEGER                        -- pack operation; null read as -1
);
CREATE SEQUENCE EMVS_SALE_ITEM_INFO_ID;
CREATE INDEX EMVS_SALE_ITEM_INFO_SALE_ITEM ON EMVS_SALE_ITEM_INFO (SALE_ITEM_ID);
CREATE INDEX EMVS_SALE_ITEM_INFO_EMVS_PACK_O ON EMVS_SALE_ITEM_INFO (EMVS_PACK_OPERATION_ID);

-- Scanned verification packs of a credit note line
CREATE TABLE EMVS_SALE_COR_ITEM_INFO (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    SALE_COR_ITEM_ID       INTEGER,
    EMVS_PACK_OPERATION_ID INTEGER
);
CREATE SEQUENCE EMVS_SALE_COR_ITEM_INFO_ID;
CREATE INDEX EMVS_SALE_COR_ITEM_INFO_SALE_CO ON EMVS_SALE_COR_ITEM_INFO (SALE_COR_ITEM_ID);
CREATE INDEX EMVS_SALE_COR_ITEM_INFO_EMVS_PA ON EMVS_SALE_COR_ITEM_INFO (EMVS_PACK_OPERATION_ID);

-- Verification pack stored against an issue document line
CREATE TABLE EMVS_INV_COR_ITEM_INFO (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    INV_COR_ITEM_ID        INTEGER,
    EMVS_PACK_OPERATION_ID INTEGER
);
CREATE SEQUENCE EMVS_INV_COR_ITEM_INFO_ID;
CREATE INDEX EMVS_INV_COR_ITEM_INFO_INV_COR_ ON EMVS_INV_COR_ITEM_INFO (INV_COR_ITEM_ID);
CREATE INDEX EMVS_INV_COR_ITEM_INFO_EMVS_PAC ON EMVS_INV_COR_ITEM_INFO (EMVS_PACK_OPERATION_ID);
