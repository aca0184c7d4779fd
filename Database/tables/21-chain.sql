-- A pharmacy in a chain: central services, transfers, imports, loyalty programme.

-- The single row of the pharmacy working mode settings
CREATE TABLE PHARMACY_WORKING_MODE (
    ID                    INTEGER NOT NULL PRIMARY KEY,  -- always 1
    USE_VIRELAN           CHAR(1),                       -- 'T' when the pharmacy works with the chain's central server, default 'F'
    VIRELAN_INET_ADDRESS  VARCHAR(255),                  -- central server address, default 127.0.0.1, null when empty
    VIRELAN_PHARMACY_ID   INTEGER,                       -- pharmacy identifier at the central server, null when none
    VIRELAN_PHARMACY_PASS VARCHAR(100),                  -- pharmacy password at the central server, null when empty
    WS_SERVER_ADDRESS     VARCHAR(255),                  -- host of the chain's web service, default 127.0.0.1
    WS_USER_NAME          VARCHAR(100),                  -- user; null when not set
    WS_PASSWORD           VARCHAR(255)                   -- password of the chain's web service, scrambled
);

-- Nomenclature change request to the pharmacy server
CREATE TABLE NOM_UPDATE_REQUEST (
    ID              INTEGER NOT NULL PRIMARY KEY,
    USER_ID         INTEGER,
    NOMENCLATURE_ID INTEGER,               -- 1 article, 2 article group, 3 supplier, 4 producer, 5 measure name, 6 SQL data pack
    UPDATE_ACTION   INTEGER,               -- 1 add, 2 edit, 3 delete
    DATE_CREATED    TIMESTAMP,
    DESCRIPTION     VARCHAR(200),          -- login name, ": ", explanation
    NOM_OBJECT_DATA BLOB SUB_TYPE BINARY,  -- packed record: 32-bit size, zlib stream
    IS_SEND         CHAR(1)
);
CREATE SEQUENCE NOM_UPDATE_REQUEST_ID;
CREATE INDEX NOM_UPDATE_REQUEST_NOMENCLATURE ON NOM_UPDATE_REQUEST (NOMENCLATURE_ID, IS_SEND);

-- Quantities in the chain's central store, replaced at every download
CREATE TABLE CENTRAL_AVAILABLE_ARTICLE (
    ID            INTEGER NOT NULL PRIMARY KEY,  -- generator reset to 0 at every refresh
    ARTICLE_ID    INTEGER,
    QUANTITY_LEFT INTEGER,
    DEL_TYPE_ID   INTEGER
);
CREATE SEQUENCE CENTRAL_AVAILABLE_ARTICLE_ID;
CREATE INDEX CENTRAL_AVAILABLE_ARTICLE_ARTIC ON CENTRAL_AVAILABLE_ARTICLE (ARTICLE_ID);

-- Transfers from other pharmacies of the chain
CREATE TABLE CENTRAL_TRANSFER (
    EVENT_DATE  TIMESTAMP,  -- date and time of the transfer; list sorted by it descending
    PHARM_NAME  VARCHAR(200),
    DELIVERY_ID INTEGER     -- delivery document it created here; may point to a deleted one
);
CREATE INDEX CENTRAL_TRANSFER_EVENT_DATE ON CENTRAL_TRANSFER (EVENT_DATE);

-- Sale made from a chain partner's order
CREATE TABLE PARTNER_SALE (
    ID               INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,  -- = SALE.ID
    PARTNER_ORDER_ID INTEGER
);

-- Loyalty data registered for a sale
CREATE TABLE LOYALTY_SALE (
    ID                            INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,  -- = SALE.ID
    LOYALTY_EVENT_ID              INTEGER,
    LOYALTY_DISCOUNT_SUM          NUMERIC(18,4),
    LOYALTY_POINTS_GENERATED      DOUBLE PRECISION,
    LOYALTY_DISCOUNT_SUM_EVENT_ID INTEGER                         -- event of the points discount; null when none
);

-- Issue document registered with the loyalty service
CREATE TABLE LOYALTY_INV_COR (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    LOYALTY_EVENT_ID    INTEGER,
    LOYALTY_POINTS_USED DOUBLE PRECISION
);

-- Article obtainable for loyalty points, as last fetched
CREATE TABLE LOYALTY_BONUS_ARTICLE (
    ID            INTEGER NOT NULL PRIMARY KEY,  -- = article identifier, may be unknown locally (no foreign key)
    PACK_QUANTITY NUMERIC(18,4),
    BONUS_POINTS  NUMERIC(18,4)
);

-- Imported central data package
CREATE TABLE IMPORT_DATA (
    ID          INTEGER NOT NULL PRIMARY KEY,
    FILE_NAME   VARCHAR(255),
    IMPORT_DATE TIMESTAMP
);
CREATE SEQUENCE IMPORT_DATA_ID;

-- Article-quantity file of an imported package
CREATE TABLE IMPORT_DATA_ITEM (
    ID             INTEGER NOT NULL PRIMARY KEY,
    IMPORT_DATA_ID INTEGER REFERENCES IMPORT_DATA ON DELETE CASCADE,
    FILE_NAME      VARCHAR(255),  -- file name; carries delivery type marker and number
    FILE_DATA      BLOB SUB_TYPE BINARY,
    IS_IMPORTED    CHAR(1),       -- 'F' stored, 'T' delivery made; null reads as 'F'
    DELIVERY_ID    INTEGER        -- newest delivery made from it, null before
);
CREATE SEQUENCE IMPORT_DATA_ITEM_ID;

-- Quantity rounded while converting measures in a central import
CREATE TABLE IMPORT_QUANTITY_COR (
    ID                  INTEGER,
    IMPORT_DATA_ITEM_ID INTEGER REFERENCES IMPORT_DATA_ITEM ON DELETE CASCADE,
    IMP_QUANTITY        INTEGER,
    IMP_ATOMIC_FACTOR   INTEGER,
    QUANTITY            INTEGER,  -- quantity booked, local atomic units
    ATOMIC_FACTOR       INTEGER,
    DELIVERY_ITEM_ID    INTEGER   -- lot booked; the lot may be deleted later (no enforced reference)
);
CREATE SEQUENCE IMPORT_QUANTITY_COR_ID;

-- Staging: article group of a central data package
CREATE TABLE IMPORT_ARTICLE_GROUP (
    ID                    INTEGER,
    IMPORT_DATA_ID        INTEGER REFERENCES IMPORT_DATA ON DELETE CASCADE,
    IMP_ARTICLE_GROUP_ID  INTEGER,
    NAME                  VARCHAR(200),
    MAX_OVERRATE          DOUBLE PRECISION,
    DEFAULT_DISCOUNT      DOUBLE PRECISION,
    TICKET_GROUP          INTEGER,
    DEFAULT_NZOK_DISCOUNT DOUBLE PRECISION,
    CUSTOM_CARDS_DISCOUNT DOUBLE PRECISION
);
CREATE SEQUENCE IMPORT_ARTICLE_GROUP_ID;
CREATE INDEX IMPORT_ARTICLE_GROUP_IMPORT_DAT ON IMPORT_ARTICLE_GROUP (IMPORT_DATA_ID, IMP_ARTICLE_GROUP_ID);

-- Staging: producer of a central data package
CREATE TABLE IMPORT_PRODUCER (
    ID                INTEGER,
    IMPORT_DATA_ID    INTEGER REFERENCES IMPORT_DATA ON DELETE CASCADE,
    IMP_PRODUCER_ID   INTEGER,
    NAME              VARCHAR(200),
    IS_ACTIVE         CHAR(1),  -- 'T' active
    ADDRESS           VARCHAR(255),
    TEL               VARCHAR(100),
    EMAIL             VARCHAR(100),
    TAX_NO            VARCHAR(30),
    BULSTAT           VARCHAR(30),
    BANK_NAME         VARCHAR(100),
    BANK_ACCOUNT      VARCHAR(50),
    BANK_CODE         VARCHAR(30),
    IBAN_BANK_CODE    VARCHAR(30),
    IBAN_BANK_ACCOUNT VARCHAR(50),
    IBAN_VAT_ACCOUNT  VARCHAR(50),
    VAT_ID            VARCHAR(30)
);
CREATE SEQUENCE IMPORT_PRODUCER_ID;
CREATE INDEX IMPORT_PRODUCER_IMPORT_DATA_IMP ON IMPORT_PRODUCER (IMPORT_DATA_ID, IMP_PRODUCER_ID);

-- Staging: shelf of a central data package
CREATE TABLE IMPORT_SHELF (
    ID             INTEGER,
    IMPORT_DATA_ID INTEGER REFERENCES IMPORT_DATA ON DELETE CASCADE,
    IMP_SHELF_ID   INTEGER,
    NAME           VARCHAR(200),
    DESCRIPTION    VARCHAR(500)
);
CREATE SEQUENCE IMPORT_SHELF_ID;
CREATE INDEX IMPORT_SHELF_IMPORT_DATA_IMP_SH ON IMPORT_SHELF (IMPORT_DATA_ID, IMP_SHELF_ID);

-- Supplier code of an article in a central data import
CREATE TABLE IMPORT_SUPPLIER_CODE (
    ID                INTEGER,
    IMPORT_DATA_ID    INTEGER REFERENCES IMPORT_DATA ON DELETE CASCADE,
    IMPORT_ARTICLE_ID INTEGER,
    SUPPLIER_ID       INTEGER,
    SUPPLIER_CODE     VARCHAR(30)
);
CREATE SEQUENCE IMPORT_SUPPLIER_CODE_ID;
CREATE INDEX IMPORT_SUPPLIER_CODE_IMPORT_DAT ON IMPORT_SUPPLIER_CODE (IMPORT_DATA_ID, IMPORT_ARTICLE_ID);
