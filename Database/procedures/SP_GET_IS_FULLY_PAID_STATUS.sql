-- The fee that a prescription earns if the fund paid at least one of its medicines in full on the day of the
-- sale; otherwise 0. A prescription that was taken back earns none. Always one row.

SET TERM ^;

CREATE PROCEDURE SP_GET_IS_FULLY_PAID_STATUS (ASALE_ID INTEGER)
RETURNS (BONUS_AMOUNT NUMERIC(18,4))
AS
BEGIN
    BONUS_AMOUNT = 0;
    SELECT IIF(R.PROTOCOL_TYPE_ID > 1, B.ARES_PROTOCOL, B.ARES)
    FROM SALE S
    JOIN PRESCRIPTION R ON R.ID = S.ID
    LEFT JOIN SP_GET_NHIF_BONUS_AMOUNT(CAST(S.SALE_DATE AS DATE)) B ON TRUE
    WHERE S.ID = :ASALE_ID
      AND NOT EXISTS (SELECT 1 FROM N18_SALE N WHERE N.ID = S.ID AND N.IS_STORNED = 'T')
      AND EXISTS (SELECT 1
                  FROM SALE_ITEM I
                  JOIN ARTICLE_NZOK A ON A.ID = I.ARTICLE_ID
                  WHERE I.SALE_ID = S.ID
                    AND COALESCE((SELECT FIRST 1 H.IS_FULLY_PAID
                                  FROM NHIF_ART_NZOK_HIST H
                                  WHERE H.NHIF_PERIOD_ID = (SELECT PERIOD_ID FROM SP_GET_NHIF_PERIOD(S.SALE_DATE))
                                    AND H.NZOK_CODE = COALESCE(I.SOLD_AS, A.NZOK_CODE)),
                                 A.IS_FULLY_PAID) = 'T')
    INTO BONUS_AMOUNT;
    SUSPEND;
END^

SET TERM ;^
