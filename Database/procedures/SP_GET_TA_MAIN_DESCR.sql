-- The conditions that a target action sets for all its goods together, when it is ordered so many times.

SET TERM ^;

CREATE PROCEDURE SP_GET_TA_MAIN_DESCR (
    AQTY INTEGER,
    ID   INTEGER)
RETURNS (
    DESCR          VARCHAR(2000),
    TARGET_MIN_QTY INTEGER,
    TARGET_MAX_QTY INTEGER,
    TARGET_AMOUNT  NUMERIC(18,4))
AS
BEGIN
    AQTY = COALESCE(AQTY, 1);
    FOR SELECT T.NAME || COALESCE(' (до ' || LPAD(EXTRACT(DAY FROM T.END_DATE), 2, '0') || '.'
                                  || LPAD(EXTRACT(MONTH FROM T.END_DATE), 2, '0') || '.'
                                  || EXTRACT(YEAR FROM T.END_DATE) || ')', ''),
               NULLIF(T.MIN_QTY, 0) * :AQTY, NULLIF(T.MAX_QTY, 0) * :AQTY, NULLIF(T.TARGET_AMOUNT, 0) * :AQTY
        FROM ORVEL_TARGETACTION T
        WHERE T.ID = :ID
        INTO DESCR, TARGET_MIN_QTY, TARGET_MAX_QTY, TARGET_AMOUNT
    DO
        SUSPEND;
END^

SET TERM ;^
