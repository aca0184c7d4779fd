-- Whether two parcels of an article are of one batch, however their numbers were typed. Goods without a number of their own ("1",
-- "-") are told apart by their expiry, of which packs and many files name only the month.

SET TERM ^;

CREATE FUNCTION FN_IS_SAME_BATCH (PARCEL_NO VARCHAR(50), EXPIRY_DATE DATE, OTHER_NO VARCHAR(50), OTHER_EXPIRY DATE)
RETURNS BOOLEAN DETERMINISTIC
AS
BEGIN
    RETURN FN_BATCH(PARCEL_NO) IS NOT DISTINCT FROM FN_BATCH(OTHER_NO)
           AND (FN_NAMED_BATCH(PARCEL_NO) IS NOT NULL
                OR COALESCE(DATEDIFF(MONTH FROM EXPIRY_DATE TO OTHER_EXPIRY) = 0, EXPIRY_DATE IS NOT DISTINCT FROM OTHER_EXPIRY));
END^

SET TERM ;^
