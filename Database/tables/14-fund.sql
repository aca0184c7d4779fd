-- The health fund: its lists with their history, reports and invoices to it, veterans.

-- Regional fund office of the pharmacy with its contract
CREATE TABLE RZOK (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    COMPANY_CONTRACT_NO   VARCHAR(50),  -- number of the pharmacy's contract; null when none
    COMPANY_CONTRACT_DATE DATE,         -- its date; null when none
    NAME                  VARCHAR(200),
    CITY                  VARCHAR(100),
    ADDRESS               VARCHAR(200),
    MOL                   VARCHAR(100)
);

-- Regional fund offices as recipients of e-invoices
CREATE TABLE N_RZOK_INFO (
    RZOK_CODE    VARCHAR(2) NOT NULL PRIMARY KEY,
    RZOK_NAME    VARCHAR(200),
    RZOK_ADDRESS VARCHAR(500),
    RZOK_EIK     VARCHAR(20)
);

-- Invoice or financial report to the fund, one per half-month period
CREATE TABLE RZOK_INVOICE (
    ID            INTEGER NOT NULL PRIMARY KEY,
    INVOICE_NO    BIGINT,       -- compared by MAX as a number; null when none
    INVOICE_DATE  DATE,         -- invoice date; may be null
    CONTRACT_NO   VARCHAR(50),  -- number of the contract at that time; may be null
    CONTRACT_DATE DATE,         -- its date; may be null
    PERIOD_START  TIMESTAMP,
    PERIOD_END    TIMESTAMP,
    IS_INVOICE    CHAR(1),      -- T invoice, F financial report
    RZOK_ID       INTEGER,
    IS_TAXED      CHAR(1)       -- T: with VAT
);
CREATE SEQUENCE RZOK_INVOICE_ID;
CREATE INDEX RZOK_INVOICE_RZOK ON RZOK_INVOICE (RZOK_ID);
CREATE INDEX RZOK_INVOICE_PERIOD_START ON RZOK_INVOICE (PERIOD_START);

-- Credit or debit note to a fund invoice or financial report
CREATE TABLE RZOK_COR_INVOICE (
    ID                    INTEGER NOT NULL PRIMARY KEY,
    INVOICE_NO            BIGINT,         -- issue number; floating parameter; 0 when none
    INVOICE_DATE          TIMESTAMP,
    RZOK_INVOICE_ID       INTEGER REFERENCES RZOK_INVOICE,
    USER_ID               INTEGER,
    DOCUMENT_NO           INTEGER,
    DOCUMENT_DATE         TIMESTAMP,
    REMARK                VARCHAR(500),
    TYPE1_QUANTITY        INTEGER,        -- count of type 1
    PART1_TYPE1_QUANTITY  INTEGER,        -- part 1: count of type 1
    PART2_TYPE1_QUANTITY  INTEGER,        -- part 2: count of type 1
    TYPE2_QUANTITY        INTEGER,        -- count of type 2
    PART1_TYPE2_QUANTITY  INTEGER,        -- part 1: count of type 2
    PART2_TYPE2_QUANTITY  INTEGER,        -- part 2: count of type 2
    TYPE3_QUANTITY        INTEGER,        -- count of type 3
    PART1_TYPE3_QUANTITY  INTEGER,        -- part 1: count of type 3
    PART2_TYPE3_QUANTITY  INTEGER,        -- part 2: count of type 3
    TYPE1_PRICE           NUMERIC(18,4),  -- their sum without VAT, signed
    PART1_TYPE1_PRICE     NUMERIC(18,4),  -- part 1: amount of type 1 (item 2 of the financial report)
    PART2_TYPE1_PRICE     NUMERIC(18,4),  -- part 2: amount of type 1 (item 2 of the financial report)
    TYPE2_PRICE           NUMERIC(18,4),  -- their sum without VAT, signed
    PART1_TYPE2_PRICE     NUMERIC(18,4),  -- part 1: amount of type 2 (item 1.1)
    PART2_TYPE2_PRICE     NUMERIC(18,4),  -- part 2: amount of type 2 (item 1.1)
    TYPE3_PRICE           NUMERIC(18,4),  -- their sum without VAT, signed
    PART1_TYPE3_PRICE     NUMERIC(18,4),  -- part 1: amount of type 3 (item 3)
    PART2_TYPE3_PRICE     NUMERIC(18,4),  -- part 2: amount of type 3 (item 3)
    TOTAL_PRICE           NUMERIC(18,4),  -- total without VAT; signed in financial-report mode
    PART1_TOTAL_PRICE     NUMERIC(18,4),  -- part 1: total without VAT; signed in financial-report mode
    PART2_TOTAL_PRICE     NUMERIC(18,4),  -- part 2: total without VAT; signed in financial-report mode
    TOTAL_PRICE_VAT       NUMERIC(18,4),
    PART1_TOTAL_PRICE_VAT NUMERIC(18,4),  -- part 1: VAT
    PART2_TOTAL_PRICE_VAT NUMERIC(18,4)   -- part 2: VAT
);
CREATE SEQUENCE RZOK_COR_INVOICE_ID;

-- Fund's number of the report file uploaded for a fund document
CREATE TABLE RZOK_SERVICES (
    ID               INTEGER NOT NULL PRIMARY KEY,
    RZOK_TRACKING_NO VARCHAR(200)
);

-- Statistics row written each time the report export window closes
CREATE TABLE RZOK_REPORT_STAT (
    ID                            INTEGER NOT NULL PRIMARY KEY,
    INVOICE_NO                    BIGINT,
    INVOICE_DATE                  DATE,
    GEN_DATE                      TIMESTAMP,
    PERIOD_START                  DATE,
    PERIOD_END                    DATE,
    NZOK_LAST_UPDATE_DRUGS        DATE,
    NZOK_LAST_UPDATE_DISEASE      DATE,
    NZOK_LAST_UPDATE_DRUG_DISEASE DATE,
    NZOK_LAST_UPDATE_DRUG_PRESC   DATE,
    NZOK_LAST_UPDATE_DRUG_AGE     DATE,
    NZOK_LAST_UPDATE_STICKERS     DATE
);
CREATE SEQUENCE RZOK_REPORT_STAT_ID;

-- Half-month periods of the fund for which updates were applied
CREATE TABLE NHIF_PERIOD (
    ID         INTEGER NOT NULL PRIMARY KEY,
    START_DATE DATE,
    END_DATE   DATE,
    UNIQUE (START_DATE)
);

-- Fund data of an NZOK code per fund period
CREATE TABLE NHIF_ART_NZOK_HIST (
    ID                          INTEGER NOT NULL PRIMARY KEY,  -- key; an update gives the row a new ID
    NHIF_PERIOD_ID              INTEGER,                       -- fund period of article data loaded for a date; below 0 when loaded without one
    NZOK_CODE                   VARCHAR(5),
    REINBURSEMENT               NUMERIC(18,4),
    MAX_PRICE                   NUMERIC(18,4),
    MAX_PATIENT_PRICE           NUMERIC(18,4),
    PRESCRIPTION_TYPE_ID        INTEGER,                       -- as ARTICLE_NZOK; 8 is left out of the changed-codes list
    NZOK_GROUP                  INTEGER,
    QUANTITY_PER_PACK           INTEGER,
    MAX_PRICE_OLD               NUMERIC(18,4),
    REINBURSEMENT_OLD           NUMERIC(18,4),
    MIN_RESERVE_NZOK            INTEGER,
    MIN_RESERVE_NZOK_MEASURE_ID INTEGER,
    MAX_RESERVE_NZOK            INTEGER,
    IS_FREE                     CHAR(1),
    HAS_STICKER                 CHAR(1),
    IS_DIVISIBLE                CHAR(1),
    DAY_DOSE_ALLOWED            DOUBLE PRECISION,
    IS_ACTIVE                   CHAR(1),                       -- T: listed in the period's drugs file
    NZOK_SHELF_ID               INTEGER,
    IS_STANDALONE               CHAR(1),
    IS_CONTROLLED_DOSE          CHAR(1),
    MIN_AGE                     NUMERIC(9,2),
    MAX_AGE                     NUMERIC(9,2),
    DEFAULT_DISCOUNT_NZOK       DOUBLE PRECISION,
    PRESCRIPTION_PERIOD         INTEGER,
    PRODUCT_GROUP_ID            INTEGER,                       -- 0 is written as 1
    MEDICAL_ARTICLE_TYPE_ID     INTEGER,
    IS_FULLY_PAID               CHAR(1),
    IS_CONTRACT_DISCOUNTED      CHAR(1),
    QUANTITY_LEFT_SALE_NZOK     INTEGER
);
CREATE SEQUENCE NHIF_ART_NZOK_HIST_ID;
CREATE INDEX NHIF_ART_NZOK_HIST_NHIF_PERIOD_ ON NHIF_ART_NZOK_HIST (NHIF_PERIOD_ID, NZOK_CODE);

-- Trade name of a fund article in one period
CREATE TABLE NHIF_ART_NZOK_NAME_HIST (
    ID              INTEGER NOT NULL PRIMARY KEY,
    NHIF_PERIOD_ID  INTEGER,
    NZOK_CODE       VARCHAR(5),
    TRADE_NAME      VARCHAR(100),
    ACTIVE_QUANTITY VARCHAR(50),
    PACKING         VARCHAR(50),
    DRUG_FORM       VARCHAR(100),
    FULL_NAME       VARCHAR(200)  -- trade name, quantity, packing and form
);
CREATE SEQUENCE NHIF_ART_NZOK_NAME_HIST_ID;
CREATE INDEX NHIF_ART_NZOK_NAME_HIST_NHIF_PE ON NHIF_ART_NZOK_NAME_HIST (NHIF_PERIOD_ID);

-- Diagnoses per fund period
CREATE TABLE NHIF_DIS_HIST (
    ID             INTEGER NOT NULL PRIMARY KEY,
    NHIF_PERIOD_ID INTEGER,  -- fund period, highest = latest
    MKB            VARCHAR(10),
    NAME           VARCHAR(500),
    IS_ACTIVE      CHAR(1),  -- T: listed in the period's file
    IS_CHRONIC     CHAR(1)   -- T: chronic
);
CREATE SEQUENCE NHIF_DIS_HIST_ID;
CREATE INDEX NHIF_DIS_HIST_MKB_NHIF_PERIOD ON NHIF_DIS_HIST (MKB, NHIF_PERIOD_ID);
CREATE INDEX NHIF_DIS_HIST_NHIF_PERIOD_MKB ON NHIF_DIS_HIST (NHIF_PERIOD_ID, MKB);

-- Drug and disease links in a period
CREATE TABLE NHIF_DRUG_DIS_HIST (
    ID             INTEGER NOT NULL PRIMARY KEY,
    NHIF_PERIOD_ID INTEGER,
    MKB            VARCHAR(10),
    NZOK_CODE      VARCHAR(5)
);
CREATE SEQUENCE NHIF_DRUG_DIS_HIST_ID;
CREATE INDEX NHIF_DRUG_DIS_HIST_NHIF_PERIOD ON NHIF_DRUG_DIS_HIST (NHIF_PERIOD_ID);

-- Drug-disease age limits per fund period
CREATE TABLE NHIF_DRUG_DIS_AGE_HIST (
    ID             INTEGER NOT NULL PRIMARY KEY,
    MKB            VARCHAR(10),
    NZOK_CODE      VARCHAR(5),
    MIN_AGE        INTEGER,
    MAX_AGE        INTEGER,
    NHIF_PERIOD_ID INTEGER
);
CREATE SEQUENCE NHIF_DRUG_DIS_AGE_HIST_ID;
CREATE INDEX NHIF_DRUG_DIS_AGE_HIST_NHIF_PER ON NHIF_DRUG_DIS_AGE_HIST (NHIF_PERIOD_ID);

-- Disease for which a fund drug is reimbursed
CREATE TABLE DRUG_DISEASE (
    ID        INTEGER NOT NULL PRIMARY KEY,  -- running number from 1 per applied file
    NZOK_CODE VARCHAR(10),
    MKB       VARCHAR(10)                    -- diagnosis code, compared in upper case
);
CREATE INDEX DRUG_DISEASE_NZOK_CODE_MKB ON DRUG_DISEASE (NZOK_CODE, MKB);

-- Current age limits per fund drug and disease
CREATE TABLE DRUG_DISEASE_AGE (
    ID        INTEGER NOT NULL PRIMARY KEY,  -- running number from 1 per applied file
    MKB       VARCHAR(10),
    NZOK_CODE VARCHAR(5),
    MIN_AGE   INTEGER,
    MAX_AGE   INTEGER
);
CREATE INDEX DRUG_DISEASE_AGE_NZOK_CODE ON DRUG_DISEASE_AGE (NZOK_CODE);

-- Log of applied fund update files
CREATE TABLE NZOK_UPDATE_FIX (
    ID          INTEGER NOT NULL PRIMARY KEY,  -- key; order of application
    UPDATE_DATE DATE,
    FIX_INDEX   INTEGER,                       -- fix index of a fix file, else 0
    FILE_NAME   VARCHAR(255),
    APPLY_DATE  TIMESTAMP
);
CREATE SEQUENCE NZOK_UPDATE_FIX_ID;
CREATE INDEX NZOK_UPDATE_FIX_UPDATE_DATE ON NZOK_UPDATE_FIX (UPDATE_DATE);

-- Fund articles that become inactive after a date, one row per article
CREATE TABLE NZOK_INACTIVE_AFTER_DATE (
    NZOK_CODE VARCHAR(5)
);

-- Drug-disease links that become inactive after a date
CREATE TABLE NZOK_INACTIVE_DRUG_DISEASE (
    NZOK_CODE VARCHAR(5),
    MKB       VARCHAR(10)
);
CREATE INDEX NZOK_INACTIVE_DRUG_DISEASE_NZOK ON NZOK_INACTIVE_DRUG_DISEASE (NZOK_CODE, MKB);

-- Fund code and its common code
CREATE TABLE NHIF_MAPPING (
    NZOK_CODE VARCHAR(10),
    CPR_CODE  VARCHAR(20)
);
CREATE INDEX NHIF_MAPPING_NZOK_CODE ON NHIF_MAPPING (NZOK_CODE);
CREATE INDEX NHIF_MAPPING_CPR_CODE ON NHIF_MAPPING (CPR_CODE);

-- Appendix 6 restrictions of diagnosis codes
CREATE TABLE NHIF_MKB_RESTRICTION (
    MKB                 VARCHAR(10),
    RUBRIC_GROUP_ID     INTEGER,
    RUBRIC_NAME         VARCHAR(500),
    RUBRIC_RESTRICTION1 VARCHAR(2000),
    RUBRIC_RESTRICTION2 VARCHAR(2000)
);

-- Fund's sulfonylurea group list, refilled by a download
CREATE TABLE NHIF_SU_GROUP (
    NZOK_CODE VARCHAR(5)
);

-- Fund's list information per drug, refilled by a download
CREATE TABLE NHIF_XLS_INFO (
    ID        INTEGER NOT NULL PRIMARY KEY,
    NZOK_CODE VARCHAR(5),
    INFO_TEXT VARCHAR(2000)
);
CREATE INDEX NHIF_XLS_INFO_NZOK_CODE ON NHIF_XLS_INFO (NZOK_CODE);

-- Persons with interrupted insurance rights
CREATE TABLE VOID_PATIENTS (
    EGN VARCHAR(10)  -- personal number; an empty one is stored too
);
CREATE INDEX VOID_PATIENTS_EGN ON VOID_PATIENTS (EGN);

-- Settings of the electronic documents
CREATE TABLE NHIF_EDOC_SETTINGS (
    ID           INTEGER NOT NULL PRIMARY KEY,
    NAME         VARCHAR(300),  -- setting key (inserted up to 100, looked up with 300 characters)
    DESCRIPTION  VARCHAR(2000),
    SETTING_DATA VARCHAR(2000),
    MIN_LENGTH   INTEGER,       -- 0 no limit
    MAX_LENGTH   INTEGER,       -- 0 no limit
    UNIQUE (NAME)
);
CREATE SEQUENCE NHIF_EDOC_SETTINGS_ID;

-- Types of monthly notice
CREATE TABLE N_MONTHNOTIF_FILE_TYPE (
    ID               INTEGER NOT NULL PRIMARY KEY,
    NAME             VARCHAR(100),
    DESCRIPTION      VARCHAR(200),
    PIS_FILE_PURPOSE VARCHAR(100)
);

-- Row of the fund's monthly notice
CREATE TABLE NHIF_REPORT_MN_DATA (
    ID                              INTEGER NOT NULL PRIMARY KEY,
    DATE_FROM                       TIMESTAMP,
    DATE_TO                         TIMESTAMP,
    NOM_BUDGET_PAR_ROW_CODE         INTEGER,       -- 24 ordinary report, 25 foreigners
    MONTHNOTIF_FILE_TYPE_ID         INTEGER,       -- 5 report, 2 correction
    E_INV_FILE_STORE_ID             INTEGER,       -- e-invoice file; null until issued
    E_INV_NUMBER                    BIGINT,        -- e-invoice number
    ACC_DATE                        TIMESTAMP,
    CLAIM_ID_HASH                   VARCHAR(200),  -- fund's claim identifier; null after a file load
    MONTHNOTIF_ID_HASH              VARCHAR(200),  -- fund's notice identifier; null after a file load
    CLAIM_STATUS_CODE               VARCHAR(200),  -- fund's claim status; '0' after a file load
    CONTRACT_NO                     VARCHAR(50),
    CONTRACT_DATE                   TIMESTAMP,
    MSP_CODE                        VARCHAR(10),
    MONTHNOTIF_FILE_STORE_ID        INTEGER,       -- notice file; null until downloaded
    MN_NUMBER                       VARCHAR(10),
    MN_TOTAL                        NUMERIC(18,4),
    E_INV_DATE                      TIMESTAMP,
    MONTHNOTIF_PIS_FILE_ID          VARCHAR(200),  -- fund's number of the uploaded e-invoice; null until sent and after a re-issue
    E_INV_PIS_RESULTS_FILE_STORE_ID INTEGER,       -- last status log; null when none
    E_INV_PIS_RESULTS_STATUS_CODE   VARCHAR(10)    -- last status code: 7 fatal errors, 63... waits for signature, 63_6 signed
);
CREATE SEQUENCE NHIF_REPORT_MN_DATA_ID;
CREATE INDEX NHIF_REPORT_MN_DATA_E_INV_FILE_ ON NHIF_REPORT_MN_DATA (E_INV_FILE_STORE_ID);
CREATE INDEX NHIF_REPORT_MN_DATA_MONTHNOTIF_ ON NHIF_REPORT_MN_DATA (MONTHNOTIF_FILE_STORE_ID);
CREATE INDEX NHIF_REPORT_MN_DATA_E_INV_PIS_R ON NHIF_REPORT_MN_DATA (E_INV_PIS_RESULTS_FILE_STORE_ID);

-- Generated XML report of a half-month period
CREATE TABLE NHIF_REPORT_XML_DATA (
    ID                        INTEGER NOT NULL PRIMARY KEY,
    FROM_DATE                 TIMESTAMP,    -- first day 00:00
    TO_DATE                   TIMESTAMP,    -- last day 23:59:59.999
    XML_FILE_STORE_ID         INTEGER,      -- report file; null when none
    XML_GENERATE_DATE         TIMESTAMP,
    XML_LOG_FILE_STORE_ID     INTEGER,      -- log (rtf) file; null when none
    XML_TOTAL                 NUMERIC(18,4),
    XML_TOTAL_REIMB           NUMERIC(18,4),
    PIS_RESULTS_FILE_STORE_ID INTEGER,      -- last processing result log; null until fetched
    PIS_FILE_ID               VARCHAR(200)  -- fund's number of the uploaded file; null until sent
);
CREATE SEQUENCE NHIF_REPORT_XML_DATA_ID;
CREATE INDEX NHIF_REPORT_XML_DATA_XML_FILE_S ON NHIF_REPORT_XML_DATA (XML_FILE_STORE_ID);
CREATE INDEX NHIF_REPORT_XML_DATA_XML_LOG_FI ON NHIF_REPORT_XML_DATA (XML_LOG_FILE_STORE_ID);
CREATE INDEX NHIF_REPORT_XML_DATA_PIS_RESULT ON NHIF_REPORT_XML_DATA (PIS_RESULTS_FILE_STORE_ID);

-- Accounting document of the veterans' reporting: invoice to the fund, or credit/debit note correcting one
CREATE TABLE ACC_DOCUMENT (
    ID                 INTEGER NOT NULL PRIMARY KEY,
    INVOICE_DATE       DATE,     -- issue date, date part only
    INVOICE_NO         BIGINT,   -- number from the program-wide invoice sequence
    DOC_TYPE_ID        INTEGER,  -- 1 war veterans, 2 war invalids and war-suffered
    REMARK             VARCHAR(200),
    COR_DOC_ID         INTEGER,  -- document this one corrects; null for an invoice
    TOTAL_PRICE        NUMERIC(18,4),
    TOTAL_PRICE_NO_VAT NUMERIC(18,4),
    TOTAL_VAT          NUMERIC(18,4)
);
CREATE SEQUENCE ACC_DOCUMENT_ID;
CREATE INDEX ACC_DOCUMENT_COR_DOC ON ACC_DOCUMENT (COR_DOC_ID);
CREATE INDEX ACC_DOCUMENT_INVOICE_NO ON ACC_DOCUMENT (INVOICE_NO);

-- Line of an accounting document of a veterans' report
CREATE TABLE ACC_DOCUMENT_ITEM (
    ID                     INTEGER NOT NULL PRIMARY KEY,
    ACC_DOCUMENT_ID        INTEGER REFERENCES ACC_DOCUMENT ON DELETE CASCADE,
    ITEM_NAME              VARCHAR(200),      -- item name; found by exact name without regard to case
    ITEM_QUANTITY          NUMERIC(18,4),
    ITEM_PRICE             NUMERIC(18,4),
    ITEM_TOTAL_NO_VAT      NUMERIC(18,4),
    ITEM_PRICE_NO_VAT      NUMERIC(18,4),
    ITEM_TOTAL             NUMERIC(18,4),
    ITEM_BUY_PRICE         NUMERIC(18,4),     -- buy price, 0 on veterans' documents
    ITEM_PRICE_NO_DISCOUNT DOUBLE PRECISION,
    ITEM_DISCOUNT_PERCENT  DOUBLE PRECISION,  -- discount per cent
    ITEM_TYPE              INTEGER            -- 0, or disability band of war-invalid lines: 1 below 50 %, 2 from 50 %
);
CREATE SEQUENCE ACC_DOCUMENT_ITEM_ID;

-- Report document on sales to war veterans or war invalids
CREATE TABLE VETERAN_REPORT (
    ID              INTEGER NOT NULL PRIMARY KEY,
    START_DATE      DATE,
    END_DATE        DATE,
    ACC_DOCUMENT_ID INTEGER,
    CREATE_DATE     TIMESTAMP
);
CREATE SEQUENCE VETERAN_REPORT_ID;
CREATE INDEX VETERAN_REPORT_ACC_DOCUMENT ON VETERAN_REPORT (ACC_DOCUMENT_ID);
