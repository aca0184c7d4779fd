-- The medicines that were sold for the fund in a period, and whose packs have another number of units here
-- than the fund says, both in the list of that time and in the present one. Packs that have changed with a
-- list are converted by the report itself. END_DATE is the first moment after the period.

SET TERM ^;

CREATE PROCEDURE SP_CHECK_ART_NZOK_QNT_PER_PACK (START_DATE TIMESTAMP, END_DATE TIMESTAMP)
RETURNS (NZOK_CODE VARCHAR(10), AARTICLE_CYR_NAME VARCHAR(200))
AS
    DECLARE PERIOD_ID INTEGER;
BEGIN
    SELECT PERIOD_ID FROM SP_GET_NHIF_LIST('MEDICINES', :START_DATE) INTO PERIOD_ID;
    FOR SELECT DISTINCT AN.NZOK_CODE, A.CYR_NAME
        FROM SALE S
        JOIN SALE_ITEM SI ON SI.SALE_ID = S.ID
        JOIN ARTICLE A ON A.ID = SI.ARTICLE_ID
        JOIN ARTICLE_NZOK AN ON AN.ID = A.ID
        JOIN MEASURE M ON M.ARTICLE_ID = A.ID AND M.IS_ATOMIC = 'T'
        WHERE S.SALE_TYPE_ID + 0 = 2 AND S.SALE_DATE >= :START_DATE AND S.SALE_DATE < :END_DATE
          AND M.FACTOR IS DISTINCT FROM AN.QUANTITY_PER_PACK
          AND NOT EXISTS (SELECT 1 FROM NHIF_ART_NZOK_HIST H
                          WHERE H.NHIF_PERIOD_ID = :PERIOD_ID AND H.NZOK_CODE = AN.NZOK_CODE AND H.QUANTITY_PER_PACK = M.FACTOR)
        INTO NZOK_CODE, AARTICLE_CYR_NAME
    DO
        SUSPEND;
END^

SET TERM ;^
