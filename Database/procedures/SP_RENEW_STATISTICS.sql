-- Tells the optimizer how much the tables hold now. It plans by the numbers of the last time this ran: when a
-- database has grown since, reports and lists read thousands of times too much. Open connections keep their
-- plans. If two connections run this at once, the second gets a conflict.

SET TERM ^;

CREATE PROCEDURE SP_RENEW_STATISTICS
AS
    DECLARE INDEX_NAME VARCHAR(31);
BEGIN
    FOR SELECT TRIM(RDB$INDEX_NAME) FROM RDB$INDICES WHERE RDB$SYSTEM_FLAG = 0 INTO INDEX_NAME DO
        EXECUTE STATEMENT 'SET STATISTICS INDEX "' || INDEX_NAME || '"';
END^

SET TERM ;^
