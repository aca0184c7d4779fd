-- The share of a sale's money that is cash, from 0 to 1. For a mixed payment its parts tell it.

SET TERM ^;

CREATE FUNCTION FN_CASH_SHARE (SALE_ID INTEGER)
RETURNS DOUBLE PRECISION
AS
BEGIN
    RETURN (SELECT DECODE(PAYMENT_TYPE_ID, 1, 1,
                          14, (SELECT SUM(IIF(M.PAYMENT_TYPE_ID = 1, M.PAYMENT_AMOUNT, 0)) * 1E0 / NULLIF(SUM(M.PAYMENT_AMOUNT), 0)
                               FROM SALE_MIXED_PAYMENT M
                               WHERE M.SALE_ID = :SALE_ID), 0)
            FROM SALE
            WHERE ID = :SALE_ID);
END^

SET TERM ;^
