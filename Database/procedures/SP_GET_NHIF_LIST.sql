-- The period whose list of that kind (see NHIF_LIST) held on a day; null for the present one. That also holds in a period
-- which brought no list, until one for a later period is taken over: then the newest that had begun by the day counts.

SET TERM ^;

CREATE PROCEDURE SP_GET_NHIF_LIST (KIND VARCHAR(9), DOC_DATE DATE)
RETURNS (PERIOD_ID INTEGER)
AS
    DECLARE END_DATE DATE;
BEGIN
    SELECT FIRST 1 NHIF_PERIOD_ID, END_DATE FROM NHIF_LIST WHERE KIND = :KIND AND START_DATE <= :DOC_DATE
    ORDER BY START_DATE DESC
    INTO PERIOD_ID, END_DATE;
    IF (END_DATE < DOC_DATE AND NOT EXISTS (SELECT 1 FROM NHIF_LIST WHERE KIND = :KIND AND START_DATE > :DOC_DATE)) THEN
        PERIOD_ID = NULL;
    SUSPEND;
END^

SET TERM ;^
