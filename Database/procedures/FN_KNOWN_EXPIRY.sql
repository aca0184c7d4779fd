-- The expiry date that a batch has on the shelf; if it has several, the one
-- nearest to the entered date. Null when no other lot of the batch is left,
-- or none has a date. Numbers like "1" or "-" name no batch (FN_NAMED_BATCH).

SET TERM ^;

CREATE FUNCTION FN_KNOWN_EXPIRY (ARTICLE_ID INTEGER, PARCEL_NO VARCHAR(50), EXCEPT_LOT_ID INTEGER, ENTERED DATE)
RETURNS DATE
AS
BEGIN
    RETURN (SELECT FIRST 1 EXPIRY_DATE
            FROM PARCEL P
            WHERE ARTICLE_ID = :ARTICLE_ID AND BATCH = FN_NAMED_BATCH(:PARCEL_NO) AND EXPIRY_DATE IS NOT NULL
              AND EXISTS (SELECT 1 FROM DELIVERY_ITEM
                          WHERE PARCEL_ID = P.ID AND QUANTITY_LEFT > 0 AND ID IS DISTINCT FROM :EXCEPT_LOT_ID)
            ORDER BY ABS(EXPIRY_DATE - :ENTERED), ID);
END^

SET TERM ;^
