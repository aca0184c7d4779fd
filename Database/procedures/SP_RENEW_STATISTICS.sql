-- Tells the optimizer what the tables hold now. It plans by what each index held when this last ran: in a database that has
-- grown since, reports and lists read thousands of times too much. Connections that are open keep their plans. Of two that
-- run this at once the second gets a conflict.

SET TERM ^;

CREATE PROCEDURE SP_RENEW_STATISTICS
AS
    DECLARE INDEX_NAME VARCHAR(31);
BEGIN
    FOR SELECT TRIM(RDB$INDEX_NAME) FROM RDB$INDICES WHERE RDB$SYSTEM_FLAG = 0 INTO INDEX_NAME DO
        EXECUTE STATEMENT 'SET STATISTICS INDEX "' || INDEX_NAME || '"';
END^

SET TERM ;^
