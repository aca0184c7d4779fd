-- A restored database counts its connections from 1 again, and the backup may hold locks of connections that
-- are long gone. Whoever gets such a connection's number frees its locks.

SET TERM ^;

CREATE TRIGGER LOCKS_OF_FORMER_CONNECTION ON CONNECT
AS
BEGIN
    UPDATE LOCKS SET IS_LOCKED = 'F' WHERE IS_LOCKED = 'T' AND CONNECTION_ID = CURRENT_CONNECTION;
END^

SET TERM ;^
