-- Which articles an order should hold, and how much of each.
--
--   KIND 1  articles below their minimum reserve: what is lacking to the maximum, or to the minimum where there is no maximum
--        2  what was demanded in the time
--        3  what was demanded in the time, less the stock
--        4  what customers asked for and didn't get; this is in packs, the others are in the smallest unit

SET TERM ^;

CREATE PROCEDURE SP_ORDER_NEED (KIND INTEGER, STORE INTEGER, FROM_TIME TIMESTAMP, TO_TIME TIMESTAMP)
RETURNS (ARTICLE_ID INTEGER, NEEDED INTEGER, DEMANDED INTEGER)
AS
BEGIN
    IF (KIND = 1) THEN
    BEGIN
        DEMANDED = 0;
        FOR SELECT ARTICLE_ID, MAXVALUE(QUANTITY_MIN_RESERVE, COALESCE(QUANTITY_MAX_RESERVE, 0)) - QUANTITY_LEFT
            FROM ORDERED_ARTICLE
            WHERE STORE = :STORE AND QUANTITY_MIN_RESERVE > QUANTITY_LEFT AND (STORE = 1 OR NZOK_IS_ACTIVE = 'T')
            INTO ARTICLE_ID, NEEDED
        DO
            SUSPEND;
    END
    ELSE IF (KIND = 2) THEN
        FOR SELECT ARTICLE_ID, UNITS, UNITS
            FROM SP_DEMAND(:STORE, :FROM_TIME, :TO_TIME)
            WHERE UNITS > 0
            INTO ARTICLE_ID, NEEDED, DEMANDED
        DO
            SUSPEND;
    ELSE IF (KIND = 3) THEN
        FOR SELECT D.ARTICLE_ID, D.UNITS - O.QUANTITY_LEFT, D.UNITS
            FROM SP_DEMAND(:STORE, :FROM_TIME, :TO_TIME) D
            LEFT JOIN ORDERED_ARTICLE O ON O.STORE = :STORE AND O.ARTICLE_ID = D.ARTICLE_ID
            WHERE D.UNITS > O.QUANTITY_LEFT
            INTO ARTICLE_ID, NEEDED, DEMANDED
        DO
            SUSPEND;
    ELSE
        FOR SELECT R.ARTICLE_ID, R.PACKS, D.UNITS
            FROM (SELECT ARTICLE_ID, SUM(DENIED_QUANTITY) PACKS
                  FROM DENIAL
                  WHERE IIF(DEL_TYPE_ID = 2, 2, 1) = :STORE AND DENIAL_DATE >= :FROM_TIME
                    AND DENIAL_DATE < IIF(CAST(:TO_TIME AS TIME) = TIME '00:00', :TO_TIME + 1, :TO_TIME)
                  GROUP BY ARTICLE_ID) R
            LEFT JOIN SP_DEMAND(:STORE, :FROM_TIME, :TO_TIME, R.ARTICLE_ID) D ON 1 = 1
            WHERE R.PACKS > 0
            INTO ARTICLE_ID, NEEDED, DEMANDED
        DO
            SUSPEND;
END^

SET TERM ;^
