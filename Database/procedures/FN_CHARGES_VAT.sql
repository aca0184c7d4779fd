-- Whether the pharmacy charged VAT at a moment. The next sale tells it, since each sale stores that; if there
-- is none, the present setting holds.

SET TERM ^;

CREATE FUNCTION FN_CHARGES_VAT (MOMENT TIMESTAMP)
RETURNS BOOLEAN
AS
BEGIN
    IF (MOMENT IS NULL) THEN
        RETURN NULL;  -- the query would look at all sales
    RETURN COALESCE((SELECT FIRST 1 IS_TAXED FROM SALE WHERE SALE_DATE >= :MOMENT ORDER BY SALE_DATE),
                    (SELECT MAX(IS_TAX_REGISTERED) FROM COMPANY_DATA), 'F') = 'T';
END^

SET TERM ;^
