-- Finds the parcel of this number and expiry date for a lot, or adds it.
-- If the batch is on the shelf with another date, that date is taken over, unless IS_AGREED says that all of
-- the batch shall get the new one. Without a date the last known one is taken. A parcel that other lots have,
-- too, keeps its date otherwise: then the batch gets a second parcel. Goods without a real number
-- (FN_NAMED_BATCH) get a parcel for each date, and one that blocked goods have left keeps its own.

SET TERM ^;

CREATE PROCEDURE SP_FIND_PARCEL (ARTICLE_ID INTEGER, PARCEL_NO VARCHAR(50), EXPIRY_DATE DATE, IS_AGREED CHAR(1), LOT_ID INTEGER)
RETURNS (PARCEL_ID INTEGER, SETTLED_EXPIRY DATE)
AS
BEGIN
    SETTLED_EXPIRY = EXPIRY_DATE;
    IF (IS_AGREED = 'F' OR EXPIRY_DATE IS NULL) THEN
        SETTLED_EXPIRY = COALESCE(FN_KNOWN_EXPIRY(ARTICLE_ID, PARCEL_NO, LOT_ID, EXPIRY_DATE), EXPIRY_DATE,
                                  (SELECT MAX(EXPIRY_DATE) FROM PARCEL
                                   WHERE ARTICLE_ID = :ARTICLE_ID AND BATCH = FN_NAMED_BATCH(:PARCEL_NO)));

    PARCEL_ID = (SELECT FIRST 1 ID
                 FROM PARCEL P
                 WHERE ARTICLE_ID = :ARTICLE_ID AND PARCEL_NO IS NOT DISTINCT FROM :PARCEL_NO
                   AND (EXPIRY_DATE IS NOT DISTINCT FROM :SETTLED_EXPIRY
                        OR PARCEL_NO IS NOT NULL
                           AND (:IS_AGREED = 'T' OR EXPIRY_DATE IS NULL AND BATCH = FN_NAMED_BATCH(:PARCEL_NO)
                                OR NOT EXISTS (SELECT 1 FROM DELIVERY_ITEM WHERE PARCEL_ID = P.ID AND ID IS DISTINCT FROM :LOT_ID)
                                   AND (IS_BLOCKED = 'F' OR BATCH = FN_NAMED_BATCH(:PARCEL_NO)
                                        OR EXISTS (SELECT 1 FROM DELIVERY_ITEM WHERE PARCEL_ID = P.ID))))
                 ORDER BY IIF(EXPIRY_DATE IS NOT DISTINCT FROM :SETTLED_EXPIRY, 0, 1), ID);
    IF (PARCEL_ID IS NULL) THEN
        INSERT INTO PARCEL (ID, ARTICLE_ID, PARCEL_NO, EXPIRY_DATE)
        VALUES (NEXT VALUE FOR PARCEL_ID, :ARTICLE_ID, :PARCEL_NO, :SETTLED_EXPIRY)
        RETURNING ID INTO PARCEL_ID;
    UPDATE PARCEL SET EXPIRY_DATE = :SETTLED_EXPIRY
    WHERE ARTICLE_ID = :ARTICLE_ID AND (ID = :PARCEL_ID OR :IS_AGREED = 'T' AND BATCH = FN_NAMED_BATCH(:PARCEL_NO))
      AND EXPIRY_DATE IS DISTINCT FROM :SETTLED_EXPIRY;
    SUSPEND;
END^

SET TERM ;^
