-- The movements of all controlled drugs, and of one further article if it is named, from the new year before START_DATE up
-- to END_DATE, the first day that is left out. What one document does with one drug is an operation; each year counts them
-- from 1. An article that is not controlled has the number 0.

SET TERM ^;

CREATE PROCEDURE SP_GET_SPEC_REG_OPER_NO (START_DATE DATE, END_DATE DATE, FURTHER_ARTICLE_ID INTEGER)
RETURNS (
    OPERATION_NO INTEGER, ARTICLE_ID INTEGER, MOVED_AT TIMESTAMP, SOURCE INTEGER, DOC_ID INTEGER, DOC_TYPE_ID INTEGER,
    LINE_ID INTEGER, LOT_ID INTEGER, DEL_TYPE_ID INTEGER, QUANTITY INTEGER)
AS
BEGIN
    FOR SELECT IIF(A.IS_DRUG = 'T', DENSE_RANK() OVER (PARTITION BY A.IS_DRUG, EXTRACT(YEAR FROM M.MOVED_AT)
                                                       ORDER BY M.MOVED_AT, M.SOURCE, M.DOC_ID, A.ID), 0),
               A.ID, M.MOVED_AT, M.SOURCE, M.DOC_ID, M.DOC_TYPE_ID, M.LINE_ID, M.LOT_ID, M.DEL_TYPE_ID, M.QUANTITY
        FROM ARTICLE A
        LEFT JOIN STOCK_MOVE M ON M.ARTICLE_ID = A.ID
        WHERE (NULLIF(A.IS_DRUG, 'F') = 'T' OR A.ID = :FURTHER_ARTICLE_ID) AND M.QUANTITY <> 0
          AND M.MOVED_AT + 0 >= :START_DATE - EXTRACT(YEARDAY FROM :START_DATE) AND M.MOVED_AT + 0 < :END_DATE
        INTO OPERATION_NO, ARTICLE_ID, MOVED_AT, SOURCE, DOC_ID, DOC_TYPE_ID, LINE_ID, LOT_ID, DEL_TYPE_ID, QUANTITY
    DO
        SUSPEND;
END^

SET TERM ;^
