-- What a specification to the fund holds for some whole days: a row for each prescription (IS_DETAIL 0), followed by one
-- for each of its medicines (1). Part 1 has medicines and foods, part 2 medical devices, part 0 both.
--
-- A line is storned when the fund has refused it after it was reported. A sale that the patient has brought back is not
-- claimed, so only such lines of it appear; nor is one that still waits for its patient. Ten zeros stand for no EGN.

SET TERM ^;

CREATE PROCEDURE SP_NZOK_SPEC_ROWS (FROM_DATE DATE, TO_DATE DATE, SPEC_PART_NO INTEGER, WITH_CLAIMED BOOLEAN,
                                    WITH_STORNED BOOLEAN)
RETURNS (IS_DETAIL INTEGER, SALE_ID INTEGER, PATIENT_EGN VARCHAR(10), ARTICLE_ID INTEGER)
AS
BEGIN
    FOR SELECT DISTINCT S.ID, COALESCE(NULLIF(TRIM(PT.EGN), ''), '0000000000') EGN, I.ARTICLE_ID
        FROM SALE S
        LEFT JOIN N18_SALE N ON N.ID = S.ID
        LEFT JOIN PATIENT PT ON PT.ID = S.CUSTOMER_ID
        JOIN PRESCRIPTION P ON P.ID = S.ID
        JOIN SALE_ITEM I ON I.SALE_ID = S.ID
        LEFT JOIN ARTICLE_NZOK A ON A.ID = I.ARTICLE_ID
        WHERE S.SALE_DATE >= :FROM_DATE AND S.SALE_DATE < :TO_DATE + 1 AND S.CUSTOMER_ID + 0 > 0
          AND :SPEC_PART_NO IN (0, IIF(A.PRODUCT_GROUP_ID = 2, 2, 1))
          AND IIF(I.IS_STORNED = 'T', :WITH_STORNED, :WITH_CLAIMED AND N.IS_STORNED IS DISTINCT FROM 'T')
        ORDER BY S.ID, I.ARTICLE_ID
        AS CURSOR L
    DO
    BEGIN
        IF (L.ID IS DISTINCT FROM SALE_ID) THEN
        BEGIN
            IS_DETAIL = 0;
            SALE_ID = L.ID;
            PATIENT_EGN = L.EGN;
            ARTICLE_ID = NULL;
            SUSPEND;
        END
        IS_DETAIL = 1;
        ARTICLE_ID = L.ARTICLE_ID;
        SUSPEND;
    END
END^

SET TERM ;^
