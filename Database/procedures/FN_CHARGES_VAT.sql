-- Whether the pharmacy charged VAT at a moment: the next sale tells, since each keeps that; without one, as it is now.

SET TERM ^;

CREATE FUNCTION FN_CHARGES_VAT (MOMENT TIMESTAMP)
RETURNS BOOLEAN
AS
BEGIN
    RETURN COALESCE((SELECT FIRST 1 IS_TAXED FROM SALE WHERE SALE_DATE >= :MOMENT ORDER BY SALE_DATE),
                    (SELECT MAX(IS_TAX_REGISTERED) FROM COMPANY_DATA), 'F') = 'T';
END^

SET TERM ;^
