-- Prescriptions of the health fund (NZOK).

-- Prescription types
CREATE TABLE N_PRESCRIPTION_TYPE (
    ID   INTEGER NOT NULL PRIMARY KEY,  -- 3 and 4 are not offered for articles
    NAME VARCHAR(100)
);

-- NZOK prescription of a sale
CREATE TABLE PRESCRIPTION (
    ID                   INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    PRESCRIPTION_NO      INTEGER,       -- prescription number; set to 0 by a storno
    PROTOCOL_NO          VARCHAR(100),  -- NZOK protocol number, null without protocol
    PROTOCOL_TYPE_ID     INTEGER,       -- 1 no protocol, others priced at the protocol fee
    DOCTOR_ID            INTEGER,
    PRESCRIPTION_TYPE_ID INTEGER,       -- 1 ordinary, 2 yellow and 5 green opiate form, 3 and 4 by protocol, 6 three-part chronic
    PRESCRIPTION_DATE    DATE,          -- day the doctor wrote the prescription (bound as date-time, whole day)
    PROTOCOL_DATE        DATE,          -- protocol date; null when none
    FORM_NO              VARCHAR(50),   -- number of the special form; null unless type 2 or 5
    BLANK_RECIPIENT_EGN  VARCHAR(20),   -- who took the medicine; may be null
    PRESCRIPTION_PERIOD  INTEGER,       -- days: 15, 45 (part 2), 75 (part 3)
    AMB_SHEET_NO         VARCHAR(20),   -- ambulatory sheet number; empty text when none
    AMB_SHEET_PRESCR_NO  VARCHAR(20),   -- number within the sheet; empty text when none
    PART_ID              INTEGER,       -- part 1 to 3 of a type-6 prescription, else 0
    DISP_DATE_PREV_PART  DATE,          -- dispensing date of the previous part; date 0 or null = none
    PATIENT_BOOKLET_ID   INTEGER        -- booklet; may be null
);
CREATE INDEX PRESCRIPTION_DOCTOR ON PRESCRIPTION (DOCTOR_ID);
CREATE INDEX PRESCRIPTION_PRESCRIPTION_TYPE ON PRESCRIPTION (PRESCRIPTION_TYPE_ID);
CREATE INDEX PRESCRIPTION_PRESCRIPTION_NO ON PRESCRIPTION (PRESCRIPTION_NO);

-- Further data of an NZOK prescription
CREATE TABLE PRESCRIPTION_ADD (
    ID             INTEGER NOT NULL PRIMARY KEY REFERENCES SALE ON DELETE CASCADE,
    PHARMACIST_UIN VARCHAR(20),   -- null when none
    IS_CHECKED     CHAR(1),       -- F: unchecked, only reported as a remark
    REMARK         VARCHAR(2000)  -- remark, null when empty
);

-- Prescription data of a lot part, same identifier as its SALE_ITEM row
CREATE TABLE PRESCRIPTION_ITEM (
    ID                       INTEGER NOT NULL PRIMARY KEY REFERENCES SALE_ITEM ON DELETE CASCADE,  -- key, SALE_ITEM.ID
    UNIT_REIMBURSATION_PRICE NUMERIC(18,4),
    PRESCRIBED_QUANTITY      INTEGER,                             -- prescribed quantity of the line, smallest units
    MKB                      VARCHAR(10),                         -- diagnosis code of the line, upper case
    PERIOD                   INTEGER
);

-- Link of a prescription sale to a patient's NZOK protocol
CREATE TABLE PRESCRIPTION_PROTOCOL (
    ID                  INTEGER NOT NULL PRIMARY KEY,
    PRESCRIPTION_ID     INTEGER,
    PATIENT_PROTOCOL_ID INTEGER
);
CREATE SEQUENCE PRESCRIPTION_PROTOCOL_ID;
CREATE INDEX PRESCRIPTION_PROTOCOL_PRESCRIPT ON PRESCRIPTION_PROTOCOL (PRESCRIPTION_ID);

-- Templates of printed prescription blanks
CREATE TABLE NZOK_BLANKS (
    ID           INTEGER NOT NULL PRIMARY KEY,
    BLANK_NUMBER INTEGER,  -- position in the list, from 1
    DISPLAY_NAME VARCHAR(150),
    SHEETS_COUNT INTEGER,  -- number of sheets, at least 1
    REPORT_NAME  VARCHAR(150)
);
CREATE SEQUENCE NZOK_BLANKS_ID;

-- NZOK codes of R03AC drugs that do not count in the COPD rules
CREATE TABLE LABA_EXCEPTION (
    ID        INTEGER,
    NZOK_CODE VARCHAR(5)
);
