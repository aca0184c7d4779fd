-- The period whose list of this kind (see NHIF_LIST) held on a day: the newest one that had begun by then.
-- Null means the present list. That holds after the last period which has a list, until a list for a later
-- period is taken over.

SET TERM ^;

CREATE PROCEDURE SP_GET_NHIF_LIST (KIND VARCHAR(9), DOC_DATE DATE)
RETURNS (PERIOD_ID INTEGER)
AS
    DECLARE ID INTEGER;
    DECLARE END_DATE DATE;
BEGIN
    FOR SELECT ID, END_DATE FROM NHIF_PERIOD WHERE START_DATE <= :DOC_DATE ORDER BY START_DATE DESC
        INTO ID, END_DATE
    DO
        IF (EXISTS (SELECT 1 FROM NHIF_LIST WHERE NHIF_PERIOD_ID = :ID AND KIND = :KIND)) THEN
        BEGIN
            PERIOD_ID = ID;
            LEAVE;
        END
    IF (END_DATE < DOC_DATE AND NOT EXISTS (SELECT 1 FROM NHIF_LIST WHERE KIND = :KIND AND START_DATE > :DOC_DATE)) THEN
        PERIOD_ID = NULL;
    SUSPEND;
END^

SET TERM ;^
