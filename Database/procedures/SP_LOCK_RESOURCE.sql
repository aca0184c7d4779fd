-- Takes an application lock for the connection that asks: 'T' when it is taken now, 'F' when somebody holds it,
-- the same connection included. A lock whose connection is gone counts as free.
--
-- To be run in a short transaction of its own (read committed) that commits at once: until then nobody else knows
-- the answer, and MON$ATTACHMENTS shows every transaction the connections as they were when it first looked.

SET TERM ^;

CREATE PROCEDURE SP_LOCK_RESOURCE (ARESOURCE_ID INTEGER)
RETURNS (ALOCK_SUCCESS CHAR(1))
AS
    DECLARE HOLDER BIGINT;
BEGIN
    ALOCK_SUCCESS = 'F';

    SELECT IIF(IS_LOCKED = 'T', CONNECTION_ID, NULL) FROM LOCKS WHERE ID = :ARESOURCE_ID INTO HOLDER;
    IF (HOLDER IS NOT NULL AND EXISTS (SELECT * FROM MON$ATTACHMENTS WHERE MON$ATTACHMENT_ID = :HOLDER)) THEN
        EXIT;

    UPDATE LOCKS
    SET IS_LOCKED = 'T',
        CONNECTION_ID = CURRENT_CONNECTION,
        WORKSTATION = COALESCE(RDB$GET_CONTEXT('SYSTEM', 'CLIENT_HOST'), RDB$GET_CONTEXT('SYSTEM', 'CLIENT_ADDRESS')),
        USER_ID = RDB$GET_CONTEXT('USER_SESSION', 'CurrentLoggedUser'),
        LOCK_TIME = CURRENT_TIMESTAMP
    WHERE ID = :ARESOURCE_ID
      AND IIF(IS_LOCKED = 'T', CONNECTION_ID, NULL) IS NOT DISTINCT FROM :HOLDER;
    IF (ROW_COUNT = 1) THEN
        ALOCK_SUCCESS = 'T';

    -- Another workstation was faster, or a unit of work holds the row.
    WHEN GDSCODE deadlock, GDSCODE lock_timeout, GDSCODE lock_conflict, GDSCODE update_conflict DO
        ALOCK_SUCCESS = 'F';
END^

SET TERM ;^
