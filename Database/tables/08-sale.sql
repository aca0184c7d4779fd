-- Sales of every kind, their payments and credit notes.

-- Payment type of a sale
CREATE TABLE N_PAYMENT_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,  -- 1 cash; 2 to 4 and 7 to 13 non-cash; 5, 6 and 14 also occur
    NAME VARCHAR(100)
);

-- One sale document of any kind
CREATE TABLE SALE (
    ID                INTEGER NOT NULL PRIMARY KEY,  -- from generator SALE_ID; -1 in memory until stored
    SALE_TYPE_ID      INTEGER,                       -- 1 free sale, 2 fund prescription; up to 5 in use
    SALE_DATE         TIMESTAMP,
    DOCUMENT_NO       INTEGER,                       -- number; not unique in imported history
    CUSTOMER_ID       INTEGER,                       -- customer; 1 walk-in, 0 default patient
    USER_ID           INTEGER,
    PAYMENT_TYPE_ID   INTEGER,                       -- N_PAYMENT_TYPE; 1 cash, 14 mixed
    IS_TICKET_PRINTED CHAR(1),                       -- 'T' when the receipt was printed
    INVOICE_NO        BIGINT,                        -- invoice number; null when none
    DISCOUNT          DOUBLE PRECISION,              -- whole-sale discount percent, may be negative; default 0
    DISCOUNT_METHOD   INTEGER,                       -- 1 multiply by (1-d/100), others (0) divide by (1+d/100)
    IS_TAXED          CHAR(1),                       -- T/F sold as VAT-registered seller
    INVOICE_DATE      TIMESTAMP,                     -- invoice date; null when none
    PAYMENT_DATE      DATE,                          -- payment date; the sale date for prescriptions
    MODIFIED_DATE     TIMESTAMP                      -- null when never changed
);
CREATE SEQUENCE SALE_ID;
CREATE INDEX SALE_CUSTOMER ON SALE (CUSTOMER_ID);
CREATE INDEX SALE_SALE_DATE ON SALE (SALE_DATE);
CREATE INDEX SALE_USER ON SALE (USER_ID);
CREATE INDEX SALE_PAYMENT_TYPE ON SALE (PAYMENT_TYPE_ID);
CREATE INDEX SALE_SALE_TYPE_DOCUMENT_NO ON SALE (SALE_TYPE_ID, DOCUMENT_NO);
CREATE INDEX SALE_INVOICE_NO ON SALE (INVOICE_NO);

-- One batch part of a sale line: goods taken from one delivery batch
CREATE TABLE SALE_ITEM (
    ID                INTEGER NOT NULL PRIMARY KEY,
    SALE_ID           INTEGER REFERENCES SALE,           -- the sale; changed by merging (8.151)
    ARTICLE_ID        INTEGER REFERENCES ARTICLE,
    GIVEN_QUANTITY    INTEGER,                           -- quantity in the article's smallest unit
    UNIT_SALE_PRICE   NUMERIC(18,6),                     -- below 0.001 = given free
    DELIVERY_ITEM_ID  INTEGER REFERENCES DELIVERY_ITEM,  -- the batch; at most one row per sale and batch
    DISCOUNT          DOUBLE PRECISION,                  -- discount per cent of the line
    MEASURE_ID        INTEGER,                           -- measure sold in (MEASURE.ID); -1 when the article has none
    VAT               DOUBLE PRECISION,                  -- VAT per cent of the line
    IS_STORNED        CHAR(1),                           -- T credited back; F
    CONSIGN_REPORT_ID INTEGER                            -- consignment report that settled it; null when none
);
CREATE SEQUENCE SALE_ITEM_ID;
CREATE INDEX SALE_ITEM_MEASURE ON SALE_ITEM (MEASURE_ID);
CREATE INDEX SALE_ITEM_SALE_DELIVERY_ITEM ON SALE_ITEM (SALE_ID, DELIVERY_ITEM_ID);
CREATE INDEX SALE_ITEM_CONSIGN_REPORT ON SALE_ITEM (CONSIGN_REPORT_ID);

-- Further data of a sale, one row per sale
CREATE TABLE SALE_EXT_INFO (
    ID      INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    S_INDEX INTEGER  -- S index of the prescription; 0 without a row
);

-- Invoice remark of a sale
CREATE TABLE SALE_INVOICE_INFO (
    ID             INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    INVOICE_REMARK VARCHAR(200)  -- text cut to 200 by the editor
);

-- One payment of a sale paid in several ways
CREATE TABLE SALE_MIXED_PAYMENT (
    ID              INTEGER NOT NULL PRIMARY KEY,
    SALE_ID         INTEGER REFERENCES SALE ON DELETE CASCADE,
    PAYMENT_TYPE_ID INTEGER,  -- N_PAYMENT_TYPE, not 14
    PAYMENT_AMOUNT  NUMERIC(18,4)
);
CREATE SEQUENCE SALE_MIXED_PAYMENT_ID;
CREATE INDEX SALE_MIXED_PAYMENT_PAYMENT_TYPE ON SALE_MIXED_PAYMENT (PAYMENT_TYPE_ID);

-- Payment of a customer on a deferred sale
CREATE TABLE SALE_PAYMENT (
    ID           INTEGER NOT NULL PRIMARY KEY,
    SALE_ID      INTEGER REFERENCES SALE ON DELETE CASCADE,
    PAYMENT_DATE DATE,
    AMOUNT       NUMERIC(18,4)  -- amount; negative allowed for sales (NUMERIC(18,4) would serve)
);
CREATE SEQUENCE SALE_PAYMENT_ID;

-- Credit note to a sale
CREATE TABLE SALE_COR (
    ID            INTEGER NOT NULL PRIMARY KEY,
    USER_ID       INTEGER,
    SALE_ID       INTEGER REFERENCES SALE,
    DOCUMENT_NO   INTEGER,       -- max+1 over the table
    DOCUMENT_DATE TIMESTAMP,
    INVOICE_NO    BIGINT,        -- credit note's own invoice number; null when the sale has none
    INVOICE_DATE  TIMESTAMP,     -- null without invoice number
    REMARK        VARCHAR(200),  -- null when empty
    UNIQUE (DOCUMENT_NO)
);
CREATE SEQUENCE SALE_COR_ID;
CREATE INDEX SALE_COR_USER ON SALE_COR (USER_ID);

-- Credit note line: returned quantity or lowered price of one SALE_ITEM
CREATE TABLE SALE_COR_ITEM (
    ID             INTEGER NOT NULL PRIMARY KEY,
    SALE_ITEM_ID   INTEGER REFERENCES SALE_ITEM,
    DELTA_QUANTITY INTEGER,       -- 0 or below, smallest units; null when 0
    SALE_COR_ID    INTEGER REFERENCES SALE_COR,
    DELTA_PRICE    NUMERIC(18,4)  -- 0 or below, per pack; null when 0
);
CREATE SEQUENCE SALE_COR_ITEM_ID;

-- Retail sale made on a prescription
CREATE TABLE PRESCRIPTION_SALE (
    ID                INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    PRESCRIPTION_NO   INTEGER,           -- number per year and numbering scope; null without a doctor
    DOCTOR_ID         INTEGER,           -- prescriber, null when none
    PHARMACIST_UIN    VARCHAR(20),       -- null when none
    REMARK            VARCHAR(255),
    PATIENT_AGE       DOUBLE PRECISION,  -- 0 when unknown
    PRESCRIPTION_DATE DATE               -- date of issue; null without a doctor
);
CREATE INDEX PRESCRIPTION_SALE_DOCTOR ON PRESCRIPTION_SALE (DOCTOR_ID);

-- Controlled-drug extension of a sale
CREATE TABLE DRUG_SALE (
    ID                INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    DRUG_TYPE_ID      INTEGER,      -- 1 or 2, kind of the special form
    SALE_DOC_NO       INTEGER,      -- prescription register number, per year or overall
    PRESCRIPTION_DATE DATE,
    DOCTOR_ID         INTEGER,      -- prescribing doctor; null = none
    FORM_NO           VARCHAR(20),  -- number of the special form; may be null
    DISPENSER_UIN     VARCHAR(20)   -- pharmacist identifier, null when none
);
CREATE INDEX DRUG_SALE_DOCTOR ON DRUG_SALE (DOCTOR_ID);

-- Mark and papers of a sale to a war veteran or war invalid
CREATE TABLE VETERAN_SALE (
    ID                  INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,  -- = SALE.ID; no enforced key, DeleteSaleDocument leaves it
    IS_VETERAN_SALE     CHAR(1),                                  -- T/F, missing row counts as F
    AMB_SHEET_NO        VARCHAR(50),
    AMB_SHEET_PRESCR_NO VARCHAR(50),
    PATIENT_BOOKLET_NO  VARCHAR(50)
);

-- Veterans' prescription data of a sale line part
CREATE TABLE VET_PRESCR_ITEM (
    ID                       INTEGER NOT NULL PRIMARY KEY REFERENCES SALE_ITEM ON DELETE CASCADE,
    PRESCRIBED_QUANTITY      INTEGER,        -- smallest units; given quantity when 0
    MKB                      VARCHAR(10),    -- diagnosis (ICD); Z00 when empty
    UNIT_REIMBURSATION_PRICE NUMERIC(18,4),  -- never computed, 0 or the stored value
    PERIOD                   INTEGER
);

-- Log of changes of the receipt flag
CREATE TABLE TICKET_PRINTED_CHANGE_LOG (
    ID               INTEGER NOT NULL PRIMARY KEY,
    USER_ID          INTEGER,
    SALE_ID          INTEGER,  -- no enforced key: sales can be deleted
    DOCUMENT_NO      INTEGER,
    SALE_DATE        TIMESTAMP,
    CHANGE_DATE      TIMESTAMP,
    SALE_TOTAL_PRICE NUMERIC(18,4),
    NOTE             VARCHAR(100),
    SALE_TYPE_ID     INTEGER,  -- 1 retail, 2 fund prescription
    CHANGED_TO       CHAR(1)   -- T or F: new value of the mark
);
CREATE SEQUENCE TICKET_PRINTED_CHANGE_LOG_ID;
