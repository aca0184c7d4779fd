-- Orders to suppliers.

-- Supplier orders
CREATE TABLE DELIVERY_ORDER (
    ID            INTEGER NOT NULL PRIMARY KEY,
    SUPPLIER_ID   INTEGER,      -- supplier; may be null; supplier; null = none
    ORDER_TYPE_ID INTEGER,      -- delivery type ordered for: 1 free sale, 2 NZOK
    DOCUMENT_NO   INTEGER,      -- current maximum + 1
    PARAMS        VARCHAR(500)  -- twelve fields joined by a vertical bar: generation parameters and the order signature
);
CREATE SEQUENCE DELIVERY_ORDER_ID;
CREATE INDEX DELIVERY_ORDER_ORDER_TYPE ON DELIVERY_ORDER (ORDER_TYPE_ID);
CREATE INDEX DELIVERY_ORDER_SUPPLIER ON DELIVERY_ORDER (SUPPLIER_ID);

-- Lines of a supplier order
CREATE TABLE DELIVERY_ORDER_ITEM (
    ID                INTEGER NOT NULL PRIMARY KEY,
    DELIVERY_ORDER_ID INTEGER REFERENCES DELIVERY_ORDER ON DELETE CASCADE,
    ARTICLE_ID        INTEGER,
    QUANTITY_EXIST    INTEGER,  -- stock when the line was saved, smallest units
    QUANTITY_ORDERED  INTEGER,  -- ordered, smallest units
    BUY_PRICE_STAT    NUMERIC(18,4)
);
CREATE SEQUENCE DELIVERY_ORDER_ITEM_ID;
CREATE INDEX DELIVERY_ORDER_ITEM_ARTICLE ON DELIVERY_ORDER_ITEM (ARTICLE_ID);

-- Issue-document types that count in order generation and sold quantities
CREATE TABLE DELIVERY_ORDER_INV_SETTINGS (
    ID               INTEGER NOT NULL PRIMARY KEY,
    DOCUMENT_TYPE_ID INTEGER,
    IS_ACTIVE        CHAR(1)  -- 'T' = counts as consumption
);
CREATE SEQUENCE DELIVERY_ORDER_INV_SETTINGS_ID;

-- Stock and demand of an article in a chain pharmacy, kept under an order signature
CREATE TABLE ORDER_CHAIN_INFO (
    LOCAL_CLIENT_ID  INTEGER NOT NULL,      -- local client of that pharmacy
    ORDER_SIGNATURE  VARCHAR(20) NOT NULL,  -- signature of the order being made; texts cut to 20 characters
    PHARM_ID         INTEGER NOT NULL,
    ARTICLE_ID       INTEGER NOT NULL,
    QUANTITY_LEFT1   INTEGER,               -- quantity left, free sale, smallest unit
    QUANTITY_LEFT2   INTEGER,               -- quantity left, NZOK, smallest unit
    QUANTITY_ORDERED INTEGER,               -- quantity ordered for that pharmacy; updated by the supplier order window
    MIN_EXPIRY_DATE  TIMESTAMP,             -- earliest expiry date, null when unknown
    GIVEN_QUANTITY1  INTEGER,               -- quantity given out in the period, free sale
    GIVEN_QUANTITY2  INTEGER,               -- quantity given out in the period, NZOK
    PRIMARY KEY (LOCAL_CLIENT_ID, ORDER_SIGNATURE, ARTICLE_ID, PHARM_ID)
);
