-- Draws the next number of the sequence that all invoices of the pharmacy share. The caller commits at once;
-- when another workstation draws at the same moment, one of the two gets a lock conflict and tries again.

SET TERM ^;

CREATE PROCEDURE SP_GET_NEXT_INVOICE_NO
RETURNS (INVOICE_NO BIGINT)
AS
BEGIN
    UPDATE COMPANY_DATA
    SET NEXT_INVOICE_NO = MAXVALUE(COALESCE(NEXT_INVOICE_NO, 0), 1) + 1
    RETURNING NEW.NEXT_INVOICE_NO - 1 INTO INVOICE_NO;
    SUSPEND;
END^

SET TERM ;^
