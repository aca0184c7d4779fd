-- The same as FN_BATCH for numbers that tell a batch from others. Null for a single sign or dashes, which
-- suppliers write when they have no number.

SET TERM ^;

CREATE FUNCTION FN_NAMED_BATCH (PARCEL_NO VARCHAR(50))
RETURNS VARCHAR(50) DETERMINISTIC
AS
    DECLARE BATCH VARCHAR(50);
BEGIN
    BATCH = FN_BATCH(PARCEL_NO);
    RETURN IIF(CHAR_LENGTH(BATCH) = 1 OR TRIM(BOTH '-' FROM BATCH) = '', NULL, BATCH);
END^

SET TERM ;^
