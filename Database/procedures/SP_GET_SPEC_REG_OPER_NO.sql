-- The movements of all controlled drugs, with the numbers of their operations in the register. They begin
-- with the year of START_DATE and end before END_DATE. FURTHER_ARTICLE_ID adds an article that isn't
-- controlled; its number is 0.
-- What one document does with one drug is an operation. Each year counts its operations from 1. Those that
-- the register has shown already keep their numbers (DRUG_OPERATION); the others follow behind them in the
-- order of time. Drugs that are no longer controlled have only the operations that have kept a number.

SET TERM ^;

CREATE PROCEDURE SP_GET_SPEC_REG_OPER_NO (START_DATE DATE, END_DATE DATE, FURTHER_ARTICLE_ID INTEGER)
RETURNS (
    OPERATION_NO INTEGER, ARTICLE_ID INTEGER, MOVED_AT TIMESTAMP, SOURCE INTEGER, DOC_ID INTEGER, DOC_TYPE_ID INTEGER,
    LINE_ID INTEGER, LOT_ID INTEGER, DEL_TYPE_ID INTEGER, QUANTITY INTEGER)
AS
BEGIN
    FOR SELECT IIF(M.IS_DRUG = 'T', COALESCE(O.OPERATION_NO,
                       (SELECT COALESCE(MAX(OPERATION_NO), 0) FROM DRUG_OPERATION WHERE YEAR_NO = M.YEAR_NO)
                       + DENSE_RANK() OVER (PARTITION BY M.IS_DRUG, M.YEAR_NO, IIF(O.OPERATION_NO IS NULL, 0, 1)
                                            ORDER BY M.BEGUN_AT, M.SOURCE, M.DOC_ID, M.ARTICLE_ID)),
                   COALESCE(O.OPERATION_NO, 0)),
               M.ARTICLE_ID, M.MOVED_AT, M.SOURCE, M.DOC_ID, M.DOC_TYPE_ID, M.LINE_ID, M.LOT_ID, M.DEL_TYPE_ID, M.QUANTITY
        FROM (SELECT A.IS_DRUG, EXTRACT(YEAR FROM S.MOVED_AT) YEAR_NO, S.*,
                     MIN(S.MOVED_AT) OVER (PARTITION BY EXTRACT(YEAR FROM S.MOVED_AT), S.SOURCE, S.DOC_ID, S.ARTICLE_ID) BEGUN_AT
              FROM (SELECT ID, IS_DRUG FROM ARTICLE WHERE NULLIF(IS_DRUG, 'F') = 'T' OR ID = :FURTHER_ARTICLE_ID
                    UNION
                    SELECT A.ID, A.IS_DRUG
                    FROM DRUG_OPERATION K
                    JOIN ARTICLE A ON A.ID = K.ARTICLE_ID
                    WHERE K.YEAR_NO BETWEEN EXTRACT(YEAR FROM :START_DATE) AND EXTRACT(YEAR FROM :END_DATE)) A
              LEFT JOIN STOCK_MOVE S ON S.ARTICLE_ID = A.ID
              WHERE S.QUANTITY <> 0
                AND S.MOVED_AT + 0 >= :START_DATE - EXTRACT(YEARDAY FROM :START_DATE) AND S.MOVED_AT + 0 < :END_DATE) M
        LEFT JOIN DRUG_OPERATION O ON O.YEAR_NO = M.YEAR_NO AND O.SOURCE = M.SOURCE AND O.DOC_ID = M.DOC_ID
                                      AND O.ARTICLE_ID = M.ARTICLE_ID
        WHERE M.IS_DRUG = 'T' OR M.ARTICLE_ID = :FURTHER_ARTICLE_ID OR O.OPERATION_NO IS NOT NULL
        INTO OPERATION_NO, ARTICLE_ID, MOVED_AT, SOURCE, DOC_ID, DOC_TYPE_ID, LINE_ID, LOT_ID, DEL_TYPE_ID, QUANTITY
    DO
        SUSPEND;
END^

SET TERM ;^
