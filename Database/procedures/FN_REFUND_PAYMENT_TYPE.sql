-- How the money of a credit note goes back: what was paid at the counter in cash, also what was paid by card; a debt or a
-- transfer as it was to come.

SET TERM ^;

CREATE FUNCTION FN_REFUND_PAYMENT_TYPE (SALE_ID INTEGER)
RETURNS INTEGER
AS
BEGIN
    RETURN (SELECT IIF(PAYMENT_TYPE_ID IN (5, 6) OR EXISTS (SELECT 1 FROM SALE_ON_CREDIT WHERE ID = :SALE_ID), PAYMENT_TYPE_ID, 1)
            FROM SALE
            WHERE ID = :SALE_ID);
END^

SET TERM ;^
