-- Draws the next number of the sequence that all invoices of the pharmacy share.
-- A workstation that draws at the same moment waits for the commit.

SET TERM ^;

CREATE PROCEDURE SP_GET_NEXT_INVOICE_NO
RETURNS (INVOICE_NO BIGINT)
AS
BEGIN
    SELECT NEXT_INVOICE_NO FROM COMPANY_DATA WITH LOCK INTO INVOICE_NO;
    UPDATE COMPANY_DATA
    SET NEXT_INVOICE_NO = MAXVALUE(COALESCE(NEXT_INVOICE_NO, 0), 1) + 1
    RETURNING NEW.NEXT_INVOICE_NO - 1 INTO INVOICE_NO;
    SUSPEND;
END^

SET TERM ;^
