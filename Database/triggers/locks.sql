-- A restored database counts its connections from 1 again. Whoever gets the number of a former holder
-- frees that one's locks, which were in the backup.

SET TERM ^;

CREATE TRIGGER LOCKS_OF_FORMER_CONNECTION ON CONNECT
AS
BEGIN
    UPDATE LOCKS SET IS_LOCKED = 'F' WHERE IS_LOCKED = 'T' AND CONNECTION_ID = CURRENT_CONNECTION;
END^

SET TERM ;^
