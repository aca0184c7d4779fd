-- The price of a pack in a free sale, less the discount of its line and rounded as the counter does it (Src/sale/model,
-- Src/special-sales/drugs): the one method rounds the discount, the other the price.

SET TERM ^;

CREATE FUNCTION FN_DISCOUNTED_PRICE (SALE_ID INTEGER, PRICE NUMERIC(18,4), DISCOUNT DOUBLE PRECISION)
RETURNS NUMERIC(18,4)
AS
    DECLARE METHOD INTEGER;
    DECLARE NUDGE DOUBLE PRECISION = 1e-9;  -- what a divided price may lack of a half cent and still go up
BEGIN
    DISCOUNT = COALESCE(DISCOUNT, 0);
    IF (DISCOUNT = 0 AND PRICE = ROUND(PRICE, 2)) THEN
        RETURN PRICE;

    METHOD = (SELECT DISCOUNT_METHOD FROM SALE WHERE ID = :SALE_ID);
    IF (METHOD = 1) THEN
        RETURN MAXVALUE(PRICE - CAST(CAST(PRICE * (DISCOUNT / 100) AS NUMERIC(18,4)) AS NUMERIC(18,2)), 0);

    IF (EXISTS (SELECT 1 FROM DRUG_SALE WHERE ID = :SALE_ID)
        OR EXISTS (SELECT 1 FROM SALE WHERE ID = :SALE_ID AND BIN_AND(ROUNDING, 8) <> 0)) THEN
        NUDGE = 5e-5;
    RETURN CAST(FN_LESS_DISCOUNT(PRICE, DISCOUNT, METHOD) + NUDGE AS NUMERIC(18,2));
END^

SET TERM ;^
