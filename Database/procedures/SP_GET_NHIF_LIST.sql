-- The period whose list of that kind (see NHIF_LIST) held on a day; null for the present one. That also holds in a period
-- which brought no list, until one for a later period is taken over: then the newest that had begun by the day counts.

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
