-- The days of a period for which the drug agency has no movement, neither to be told now nor told before a
-- document got another date. Only days that are over count, since a day can't be changed once it was
-- registered as empty.

SET TERM ^;

CREATE PROCEDURE SP_SPR_SESPA_ZERO_DATE (FROM_DATE TIMESTAMP, TO_DATE TIMESTAMP, DEL_TYPE_ID INTEGER, TRADE_OBJECT_TYPE INTEGER)
RETURNS (REPORT_DATE DATE, DAY_OF_WEEK VARCHAR(20), ZERO_DATE_ID INTEGER, ZERO_REPORT_NO VARCHAR(20))
AS
    DECLARE MIDNIGHT TIMESTAMP;
    DECLARE NEXT_MIDNIGHT TIMESTAMP;
BEGIN
    REPORT_DATE = CAST(FROM_DATE AS DATE);
    WHILE (REPORT_DATE <= CAST(TO_DATE AS DATE) AND REPORT_DATE < CURRENT_DATE) DO
    BEGIN
        MIDNIGHT = REPORT_DATE;
        NEXT_MIDNIGHT = REPORT_DATE + 1;
        IF (NOT EXISTS (SELECT 1 FROM SESPA_LINE
                        WHERE MOVED_AT >= :MIDNIGHT AND MOVED_AT < :NEXT_MIDNIGHT AND IS_OURS = 'T'
                          AND (IS_STORNO = 'F' OR :TRADE_OBJECT_TYPE = 1)
                          AND (:DEL_TYPE_ID = 0 OR DEL_TYPE_ID = :DEL_TYPE_ID))
            AND NOT EXISTS (SELECT 1 FROM SESPA_TRANSACTION
                            WHERE REPORT_DATE >= :MIDNIGHT AND REPORT_DATE < :NEXT_MIDNIGHT AND QUANTITY <> 0
                              AND SESPA_TRANSACTION_ID IS NOT NULL)) THEN
        BEGIN
            DAY_OF_WEEK = TRIM(DECODE(EXTRACT(WEEKDAY FROM REPORT_DATE), 0, 'Неделя', 1, 'Понеделник', 2, 'Вторник',
                                      3, 'Сряда', 4, 'Четвъртък', 5, 'Петък', 'Събота'));
            ZERO_DATE_ID = NULL;
            ZERO_REPORT_NO = NULL;
            SELECT ID, ZERO_REPORT_NO FROM SESPA_ZERO_DATE WHERE REPORT_DATE = :REPORT_DATE INTO ZERO_DATE_ID, ZERO_REPORT_NO;
            SUSPEND;
        END
        REPORT_DATE = REPORT_DATE + 1;
    END
END^

SET TERM ;^
