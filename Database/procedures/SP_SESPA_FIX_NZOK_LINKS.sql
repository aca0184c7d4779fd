-- Links articles that have no medicine of the drug agency to the active one with the same code of the health
-- fund. Articles that would match several are left out, and so are those for veterans (the second letter is
-- V), unless they are asked for. Answers how many were linked.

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
