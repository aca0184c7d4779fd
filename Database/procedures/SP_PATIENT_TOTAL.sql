-- What the patient pays for a prescription of the fund: the prices less the fund's share and his discounts. Always one row.

SET TERM ^;

CREATE PROCEDURE SP_PATIENT_TOTAL (SALE_ID INTEGER)
RETURNS (TOTAL NUMERIC(18,2))
AS
BEGIN
    SELECT COALESCE(SUM(CAST((I.UNIT_SALE_PRICE - COALESCE(P.UNIT_REIMBURSATION_PRICE, 0))
                             * (I.GIVEN_QUANTITY / CAST(COALESCE(M.FACTOR, 1) AS DOUBLE PRECISION))
                             * IIF(S.DISCOUNT_METHOD = 1,
                                   (1 - COALESCE(I.DISCOUNT, 0) / 100) * (1 - COALESCE(S.DISCOUNT, 0) / 100),
                                   1 / (1 + COALESCE(I.DISCOUNT, 0) / 100) / (1 + COALESCE(S.DISCOUNT, 0) / 100))
                             AS NUMERIC(18,2))), 0)
    FROM SALE S
    JOIN SALE_ITEM I ON I.SALE_ID = S.ID
    LEFT JOIN PRESCRIPTION_ITEM P ON P.ID = I.ID
    LEFT JOIN MEASURE M ON M.ARTICLE_ID = I.ARTICLE_ID AND M.IS_ATOMIC = 'T'
    WHERE S.ID = :SALE_ID
    INTO TOTAL;
    SUSPEND;
END^

SET TERM ;^
