-- The type of payment by which a credit note gives money back. What was paid at the counter is refunded in
-- cash, even if it was paid by card. A debt or a bank transfer keeps its type.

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
