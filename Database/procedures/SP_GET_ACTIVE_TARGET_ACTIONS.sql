-- The distributor's target actions that an order for this store can take part in today.

SET TERM ^;

CREATE PROCEDURE SP_GET_ACTIVE_TARGET_ACTIONS (
    TYPE_ID INTEGER)
RETURNS (
    ID         INTEGER,
    NAME       VARCHAR(200),
    START_DATE TIMESTAMP,
    END_DATE   TIMESTAMP)
AS
BEGIN
    FOR SELECT T.ID, T.NAME, T.START_DATE, T.END_DATE
        FROM ORVEL_TARGETACTION T
        WHERE (T.START_DATE IS NULL OR T.START_DATE <= CURRENT_TIMESTAMP)
              AND (T.END_DATE IS NULL OR T.END_DATE >= CURRENT_DATE)
              AND COALESCE(T.IS_WEB_DENIED, 0) = 0
              AND (:TYPE_ID <> 2
                   OR EXISTS (SELECT 1
                              FROM ARTICLE_ORVEL_TARGETACTION G
                              JOIN ARTICLE_ORVEL A ON A.ID = G.ID
                              WHERE G.TARGETACTION_ID = T.ID AND A.NZOK_CODE IS NOT NULL))
        ORDER BY T.PRIORITY, T.NAME
        INTO ID, NAME, START_DATE, END_DATE
    DO
        SUSPEND;
END^

SET TERM ;^
