-- Sales of every kind, their payments and credit notes.

CREATE TABLE N_PAYMENT_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,
    NAME VARCHAR(100)
);

-- Sales of every kind. A row with the same ID in PRESCRIPTION, DRUG_SALE, VETERAN_SALE or PRESCRIPTION_SALE
-- tells the kind.
CREATE TABLE SALE (
    ID                INTEGER NOT NULL PRIMARY KEY,
    SALE_TYPE_ID      INTEGER NOT NULL,           -- 1 free sale of any kind, 2 paid by the fund
    SALE_DATE         TIMESTAMP NOT NULL,
    DOCUMENT_NO       INTEGER,           -- counts within SALE_TYPE_ID
    CUSTOMER_ID       INTEGER,
    USER_ID           INTEGER,
    PAYMENT_TYPE_ID   INTEGER,
    IS_TICKET_PRINTED FLAG,
    INVOICE_NO        BIGINT,
    DISCOUNT          DOUBLE PRECISION,  -- of the whole sale, in per cent; a surcharge when below 0
    DISCOUNT_METHOD   INTEGER,           -- 1 multiplies by 1 - d, else divides by 1 + d
    IS_TAXED          FLAG,
    INVOICE_DATE      TIMESTAMP,
    PAYMENT_DATE      DATE,              -- due date
    MODIFIED_DATE     TIMESTAMP,
    ENTRY_KEY         BIGINT,            -- random; after a crash the workstation finds its own sale by it
    INVOICE_TOTAL     NUMERIC(18,2),     -- with the next: as issued; null without an invoice number
    INVOICE_TAX_BASE  NUMERIC(18,2),
    ROUNDING          SMALLINT           -- the settings by which it was rounded, as bits (ESaleRounding); null: none
);
CREATE SEQUENCE SALE_ID;
CREATE INDEX SALE_CUSTOMER ON SALE (CUSTOMER_ID, SALE_DATE);
CREATE INDEX SALE_SALE_DATE ON SALE (SALE_DATE);
CREATE DESCENDING INDEX SALE_USER ON SALE (USER_ID, ID);
CREATE DESCENDING INDEX SALE_SALE_TYPE_DOCUMENT_NO ON SALE (SALE_TYPE_ID, DOCUMENT_NO);
CREATE INDEX SALE_INVOICE_NO ON SALE (INVOICE_NO);
CREATE UNIQUE INDEX SALE_ENTRY_KEY ON SALE (ENTRY_KEY);

-- What a line of a sale takes from one lot.
CREATE TABLE SALE_ITEM (
    ID                INTEGER NOT NULL PRIMARY KEY,
    SALE_ID           INTEGER NOT NULL REFERENCES SALE,
    ARTICLE_ID        INTEGER NOT NULL REFERENCES ARTICLE,
    GIVEN_QUANTITY    INTEGER NOT NULL,
    UNIT_SALE_PRICE   NUMERIC(18,4) NOT NULL,  -- for a pack
    DELIVERY_ITEM_ID  INTEGER NOT NULL REFERENCES DELIVERY_ITEM,
    DISCOUNT          DOUBLE PRECISION,
    MEASURE_ID        INTEGER,        -- in which it was sold; -1 = none
    VAT               DOUBLE PRECISION,
    IS_STORNED        FLAG,
    CONSIGN_REPORT_ID INTEGER,        -- the report that settled the line
    SOLD_AT           TIMESTAMP,      -- for a line from a merged sale, when that was made; null: with this sale
    INVOICED_NAME     VARCHAR(200),   -- the article's name on the invoice or credit note; null: none was issued
    SOLD_AS           VARCHAR(10)     -- the fund's code of the article that was sold, when another article has replaced it since
);
CREATE SEQUENCE SALE_ITEM_ID;
CREATE INDEX SALE_ITEM_SOLD_AT ON SALE_ITEM (SOLD_AT);

CREATE TABLE SALE_EXT_INFO (
    ID      INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    S_INDEX INTEGER  -- above 0: an official prescription
);

CREATE TABLE SALE_INVOICE_INFO (
    ID             INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    INVOICE_REMARK VARCHAR(200),
    NO_VAT_REASON  VARCHAR(200)  -- the ground for a rate of zero
);

-- The parts of a sale that is paid in several ways.
CREATE TABLE SALE_MIXED_PAYMENT (
    ID              INTEGER NOT NULL PRIMARY KEY,
    SALE_ID         INTEGER NOT NULL REFERENCES SALE ON DELETE CASCADE,
    PAYMENT_TYPE_ID INTEGER,
    PAYMENT_AMOUNT  NUMERIC(18,4) NOT NULL
);
CREATE SEQUENCE SALE_MIXED_PAYMENT_ID;

-- Payments of a debt, made after the sale.
CREATE TABLE SALE_PAYMENT (
    ID           INTEGER NOT NULL PRIMARY KEY,
    SALE_ID      INTEGER NOT NULL REFERENCES SALE ON DELETE CASCADE,
    PAYMENT_DATE DATE,
    AMOUNT       NUMERIC(18,4) NOT NULL
);
CREATE SEQUENCE SALE_PAYMENT_ID;
CREATE INDEX SALE_PAYMENT_DATE ON SALE_PAYMENT (PAYMENT_DATE);

-- The free sales that make a debt: those with days for
-- paying, whatever their payment type, and the deferred ones.
CREATE VIEW SALE_ON_CREDIT AS
SELECT S.*
FROM SALE S
WHERE S.SALE_TYPE_ID + 0 = 1
  AND (S.PAYMENT_DATE > CAST(S.SALE_DATE AS DATE) OR S.PAYMENT_TYPE_ID + 0 = 6
       OR EXISTS (SELECT 1 FROM SALE_PAYMENT P WHERE P.SALE_ID = S.ID));

-- Credit notes.
CREATE TABLE SALE_COR (
    ID            INTEGER NOT NULL PRIMARY KEY,
    USER_ID       INTEGER,
    SALE_ID       INTEGER NOT NULL REFERENCES SALE,
    DOCUMENT_NO   INTEGER,
    DOCUMENT_DATE TIMESTAMP NOT NULL,
    INVOICE_NO    BIGINT,  -- of the credit note itself
    INVOICE_DATE  TIMESTAMP,
    REMARK        VARCHAR(200),
    TOTAL         NUMERIC(18,2),  -- with the next: as issued, below 0
    TAX_BASE      NUMERIC(18,2),
    UNIQUE (DOCUMENT_NO) USING DESCENDING INDEX SALE_COR_DOCUMENT_NO
);
CREATE SEQUENCE SALE_COR_ID;
CREATE INDEX SALE_COR_DOCUMENT_DATE ON SALE_COR (DOCUMENT_DATE);
CREATE INDEX SALE_COR_INVOICE_NO ON SALE_COR (INVOICE_NO);

CREATE TABLE SALE_COR_ITEM (
    ID                INTEGER NOT NULL PRIMARY KEY,
    SALE_ITEM_ID      INTEGER NOT NULL REFERENCES SALE_ITEM,
    DELTA_QUANTITY    INTEGER,        -- 0 or below
    SALE_COR_ID       INTEGER NOT NULL REFERENCES SALE_COR,
    DELTA_PRICE       NUMERIC(18,4),  -- 0 or below, for a pack
    CONSIGN_REPORT_ID INTEGER         -- the report that took the line off what the supplier is owed
);
CREATE SEQUENCE SALE_COR_ITEM_ID;

-- A free sale on a prescription.
CREATE TABLE PRESCRIPTION_SALE (
    ID                INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    PRESCRIPTION_NO   INTEGER,  -- counts within a year
    DOCTOR_ID         INTEGER,
    PHARMACIST_UIN    VARCHAR(20),
    REMARK            VARCHAR(255),
    PATIENT_AGE       DOUBLE PRECISION,
    PRESCRIPTION_DATE DATE
);
CREATE INDEX PRESCRIPTION_SALE_DOCTOR ON PRESCRIPTION_SALE (DOCTOR_ID);
CREATE INDEX PRESCRIPTION_SALE_NO ON PRESCRIPTION_SALE (PRESCRIPTION_NO);

-- A sale of controlled drugs. It is read in one row with SALE, so only ID may have a name that SALE has, too.
CREATE TABLE DRUG_SALE (
    ID                INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    DRUG_TYPE_ID      INTEGER,
    SALE_DOC_NO       INTEGER,      -- number in the register of controlled drugs
    PRESCRIPTION_DATE DATE,
    DOCTOR_ID         INTEGER,
    FORM_NO           VARCHAR(20),  -- of the special blank
    DISPENSER_UIN     VARCHAR(20)   -- pharmacist
);
CREATE INDEX DRUG_SALE_DOCTOR ON DRUG_SALE (DOCTOR_ID);
CREATE DESCENDING INDEX DRUG_SALE_NO ON DRUG_SALE (SALE_DOC_NO);
CREATE INDEX DRUG_SALE_FORM ON DRUG_SALE (FORM_NO);

-- A sale to a veteran or war invalid.
CREATE TABLE VETERAN_SALE (
    ID                  INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    IS_VETERAN_SALE     FLAG,
    AMB_SHEET_NO        VARCHAR(50),  -- of the doctor's sheet
    AMB_SHEET_PRESCR_NO VARCHAR(50),
    PATIENT_BOOKLET_NO  VARCHAR(50),
    VETERAN_GROUP_ID    INTEGER       -- kept here once the customer's data are erased; before that CUSTOMER_ADD tells it
);

CREATE TABLE VET_PRESCR_ITEM (
    ID                       INTEGER NOT NULL PRIMARY KEY REFERENCES SALE_ITEM ON DELETE CASCADE,
    PRESCRIBED_QUANTITY      INTEGER NOT NULL,
    MKB                      VARCHAR(10),
    UNIT_REIMBURSATION_PRICE NUMERIC(18,4) NOT NULL,
    PERIOD                   INTEGER,  -- days
    IS_NEVER_BILLED          FLAG      -- T: the fund had refused the line before the invoice, so a return owes it nothing
);

-- Who changed the mark that a receipt was printed.
CREATE TABLE TICKET_PRINTED_CHANGE_LOG (
    ID               INTEGER NOT NULL PRIMARY KEY,
    USER_ID          INTEGER,
    SALE_ID          INTEGER,  -- may be deleted since
    DOCUMENT_NO      INTEGER,
    SALE_DATE        TIMESTAMP,
    CHANGE_DATE      TIMESTAMP,
    SALE_TOTAL_PRICE NUMERIC(18,4),
    NOTE             VARCHAR(100),
    SALE_TYPE_ID     INTEGER,
    CHANGED_TO       FLAG
);
CREATE SEQUENCE TICKET_PRINTED_CHANGE_LOG_ID;
