-- How many units of each article were demanded in a time, less what came back. If TO_TIME is 00:00, that
-- whole day counts, since a period of days is given by its dates. Any other TO_TIME is exact, so that two
-- orders on one day don't count a sale twice.

SET TERM ^;

CREATE PROCEDURE SP_DEMAND (STORE INTEGER, FROM_TIME TIMESTAMP, TO_TIME TIMESTAMP, ONLY_ARTICLE_ID INTEGER = NULL)
RETURNS (ARTICLE_ID INTEGER, UNITS INTEGER)
AS
    DECLARE UNTIL TIMESTAMP;
BEGIN
    UNTIL = IIF(CAST(TO_TIME AS TIME) = TIME '00:00', TO_TIME + 1, TO_TIME);

    IF (ONLY_ARTICLE_ID IS NOT NULL) THEN
    BEGIN
        ARTICLE_ID = ONLY_ARTICLE_ID;
        SELECT COALESCE(SUM(UNITS), 0)
        FROM DEMANDED_LINE
        WHERE ARTICLE_ID = :ONLY_ARTICLE_ID AND STORE + 0 = :STORE AND DEMANDED_AT >= :FROM_TIME AND DEMANDED_AT < :UNTIL
        INTO UNITS;
        SUSPEND;
    END
    ELSE
        FOR SELECT ARTICLE_ID, SUM(UNITS)
            FROM DEMANDED_LINE
            WHERE STORE + 0 = :STORE AND DEMANDED_AT >= :FROM_TIME AND DEMANDED_AT < :UNTIL
            GROUP BY ARTICLE_ID
            INTO ARTICLE_ID, UNITS
        DO
            SUSPEND;
END^

SET TERM ;^
