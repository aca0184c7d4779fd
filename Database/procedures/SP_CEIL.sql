-- The number rounded up to a whole one; always one row, so that it can be joined to any query.

SET TERM ^;

CREATE PROCEDURE SP_CEIL (AVALUE DOUBLE PRECISION)
RETURNS (ARES INTEGER)
AS
BEGIN
    ARES = CEIL(AVALUE);
    SUSPEND;
END^

SET TERM ;^
