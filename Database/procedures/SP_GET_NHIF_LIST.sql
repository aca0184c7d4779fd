-- The period whose list of this kind (see FN_HAS_FUND_LIST) held on a day: the newest one that had begun by then.
-- Null means the present list. That holds after the last period which has a list, until a list for a later
-- period is taken over.

SET TERM ^;

CREATE PROCEDURE SP_GET_NHIF_LIST (KIND VARCHAR(9), DOC_DATE DATE)
RETURNS (PERIOD_ID INTEGER)
AS
    DECLARE END_DATE DATE;
BEGIN
    SELECT FIRST 1 ID, END_DATE
    FROM NHIF_PERIOD
    WHERE START_DATE <= :DOC_DATE AND FN_HAS_FUND_LIST(:KIND, ID)
    ORDER BY START_DATE DESC
    INTO PERIOD_ID, END_DATE;
    IF (END_DATE < DOC_DATE
        AND NOT EXISTS (SELECT 1 FROM NHIF_PERIOD WHERE START_DATE > :DOC_DATE AND FN_HAS_FUND_LIST(:KIND, ID))) THEN
        PERIOD_ID = NULL;
    SUSPEND;
END^

SET TERM ;^
