-- Inventories, transfers between stores, consignment, refused sales.

-- Differences found in the running full inventory, one row per lot group
CREATE TABLE INVENTORY_TEMP (
    ID               INTEGER NOT NULL PRIMARY KEY,
    PARCEL_ID        INTEGER,
    SUPPLIER_ID      INTEGER,
    BUY_PRICE        NUMERIC(18,4),  -- prices of the group, compared for equality with DELIVERY_ITEM's
    SALE_PRICE       NUMERIC(18,4),  -- prices of the group, compared for equality with DELIVERY_ITEM's
    QUANTITY_DELTA   INTEGER,        -- found minus left, smallest units
    SHELF_ID         INTEGER,        -- chosen shelf; null = none
    DELIVERY_TYPE_ID INTEGER,
    DELTA_PRICE      NUMERIC(15,2),
    UNIQUE (PARCEL_ID, SUPPLIER_ID, BUY_PRICE, SALE_PRICE, DELIVERY_TYPE_ID, DELTA_PRICE)
);
CREATE SEQUENCE INVENTORY_TEMP_ID;

-- Articles counted in the running full inventory
CREATE TABLE INVENTORY_CHECK (
    ID         INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID INTEGER
);
CREATE SEQUENCE INVENTORY_CHECK_ID;

-- Articles that took part in an inventory protocol
CREATE TABLE INVENTORIZED_ITEMS (
    ID         INTEGER NOT NULL PRIMARY KEY,
    ARTICLE_ID INTEGER,
    INV_COR_ID INTEGER
);

-- Running inventory process, beside its INV_COR row
CREATE TABLE INVENT_PROCESS_INFO (
    ID             INTEGER NOT NULL PRIMARY KEY REFERENCES INV_COR ON DELETE CASCADE,  -- = INV_COR.ID
    ARTICLE_GROUPS VARCHAR(2000),
    START_DATE     TIMESTAMP
);

-- Full information row of an inventory protocol
CREATE TABLE INVENTORY_FULL_INFO (
    ID         INTEGER NOT NULL PRIMARY KEY,
    INV_COR_ID INTEGER
);

-- Stock transfer between delivery types or articles
CREATE TABLE STORE_TRANSFER (
    ID               INTEGER NOT NULL PRIMARY KEY,
    TRANSFER_DATE    DATE,
    SRC_DEL_TYPE_ID  INTEGER,
    DEST_DEL_TYPE_ID INTEGER,
    SRC_DOC_ID       INTEGER,       -- INV_COR.ID of the issue document; the document may have been deleted
    DEST_DOC_ID      INTEGER,       -- DELIVERY.ID of the goods receipt; the document may have been deleted
    REMARK           VARCHAR(2000)  -- read, never written
);
CREATE SEQUENCE STORE_TRANSFER_ID;

-- Line of a stock transfer
CREATE TABLE STORE_TRANSFER_ITEM (
    ID                INTEGER NOT NULL PRIMARY KEY,
    STORE_TRANSFER_ID INTEGER REFERENCES STORE_TRANSFER ON DELETE CASCADE,
    SRC_DEL_ITEM_ID   INTEGER,
    DEST_DEL_ITEM_ID  INTEGER
);
CREATE SEQUENCE STORE_TRANSFER_ITEM_ID;

-- Consignment reports: reported sales of one supplier's consignment goods in a period
CREATE TABLE CONSIGN_REPORT (
    ID              INTEGER NOT NULL PRIMARY KEY,
    SUPPLIER_ID     INTEGER,
    REPORT_DATE     TIMESTAMP,
    BEGIN_DATE      TIMESTAMP,
    END_DATE        TIMESTAMP,
    TOTAL_BUY_PRICE NUMERIC(18,4)
);
CREATE SEQUENCE CONSIGN_REPORT_ID;
CREATE INDEX CONSIGN_REPORT_SUPPLIER ON CONSIGN_REPORT (SUPPLIER_ID);

-- Refused sales: id from DENIAL_ID, user, article, quantity 1, date, last buy price
CREATE TABLE DENIAL (
    ID              INTEGER NOT NULL PRIMARY KEY,
    USER_ID         INTEGER,
    ARTICLE_ID      INTEGER,
    DENIED_QUANTITY INTEGER,        -- smallest units, 1
    DENIAL_DATE     TIMESTAMP,
    BUY_PRICE_STAT  NUMERIC(18,4),  -- last buy price then; 0 when never delivered
    DEL_TYPE_ID     INTEGER         -- 1 free sale, 2 NZOK, 3 consignment
);
CREATE SEQUENCE DENIAL_ID;
CREATE INDEX DENIAL_ARTICLE ON DENIAL (ARTICLE_ID);
