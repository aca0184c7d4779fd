-- Rounds a number up to a whole one. Always one row, so that any query can join it.

SET TERM ^;

CREATE PROCEDURE SP_CEIL (AVALUE DOUBLE PRECISION)
RETURNS (ARES INTEGER)
AS
BEGIN
    ARES = CEIL(AVALUE);
    SUSPEND;
END^

SET TERM ;^
