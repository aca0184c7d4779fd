-- Links articles that have no medicine of the drug agency to the active one whose product code is among their
-- barcodes, with or without the zero that packs carry before it. Articles that would match several are left
-- out. Answers how many were linked.

SET TERM ^;

CREATE PROCEDURE SP_SESPA_FIX_BARCODE_LINKS
RETURNS (ARES INTEGER)
AS
BEGIN
    INSERT INTO SESPA_CODE (ARTICLE_ID, SESPA_PLS_DRUG_ID)
    SELECT A.ID, MIN(P.DRUG_ID)
    FROM (SELECT DRUG_ID, TRIM(LEADING '0' FROM PRODUCT_CODE) CODE
          FROM SESPA_PLS
          WHERE IS_ACTIVE = 'T' AND DRUG_ID <> '' AND TRIM(LEADING '0' FROM PRODUCT_CODE) <> '') P
    JOIN (SELECT ID, BARCODE1 BARCODE FROM ARTICLE
          UNION ALL
          SELECT ID, BARCODE2 FROM ARTICLE
          UNION ALL
          SELECT ARTICLE_ID, BARCODE FROM ARTICLE_BARCODE) A ON A.BARCODE = P.CODE OR A.BARCODE = '0' || P.CODE
    WHERE NOT EXISTS (SELECT 1 FROM SESPA_CODE WHERE ARTICLE_ID = A.ID)
    GROUP BY A.ID
    HAVING COUNT(DISTINCT P.DRUG_ID) = 1;
    ARES = ROW_COUNT;
    SUSPEND;
END^

SET TERM ;^
