-- Deletes a parcel that has no lots any more. Answers F, and keeps it, when it has some, or when it is
-- blocked: the same batch may come again.

SET TERM ^;

CREATE PROCEDURE SP_DELETE_PARCEL (PARCEL_ID INTEGER)
RETURNS (ARES CHAR(1))
AS
BEGIN
    DELETE FROM PARCEL
    WHERE ID = :PARCEL_ID AND IS_BLOCKED IS DISTINCT FROM 'T'
      AND NOT EXISTS (SELECT 1 FROM DELIVERY_ITEM WHERE PARCEL_ID = :PARCEL_ID);
    ARES = IIF(ROW_COUNT > 0, 'T', 'F');
    SUSPEND;
END^

SET TERM ;^
