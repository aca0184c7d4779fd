-- Links the articles that have none to the drug agency's active medicine with their code of the health fund, where only one
-- has it. Those for veterans (the second letter is V) on demand. Answers how many.

SET TERM ^;

CREATE PROCEDURE SP_SESPA_FIX_NZOK_LINKS (WITH_VETERANS CHAR(1))
RETURNS (ARES INTEGER)
AS
BEGIN
    INSERT INTO SESPA_CODE (ARTICLE_ID, SESPA_PLS_DRUG_ID)
    SELECT Z.ID, P.DRUG_ID
    FROM (SELECT NHIF_CODE, MIN(DRUG_ID) DRUG_ID
          FROM SESPA_PLS
          WHERE IS_ACTIVE = 'T' AND NHIF_CODE <> '' AND DRUG_ID <> ''
          GROUP BY NHIF_CODE
          HAVING COUNT(*) = 1) P
    JOIN ARTICLE_NZOK Z ON Z.NZOK_CODE = P.NHIF_CODE
    WHERE (:WITH_VETERANS = 'T' OR SUBSTRING(Z.NZOK_CODE FROM 2 FOR 1) <> 'V')
      AND NOT EXISTS (SELECT 1 FROM SESPA_CODE WHERE ARTICLE_ID = Z.ID);
    ARES = ROW_COUNT;
    SUSPEND;
END^

SET TERM ;^
