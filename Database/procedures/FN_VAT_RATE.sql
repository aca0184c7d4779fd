-- The rate of VAT at which a lot is sold. Its first sale tells it, since each line stores its own; until then it
-- is the present rate of the article.

SET TERM ^;

CREATE FUNCTION FN_VAT_RATE (LOT_ID INTEGER)
RETURNS DOUBLE PRECISION
AS
BEGIN
    RETURN COALESCE((SELECT FIRST 1 VAT FROM SALE_ITEM WHERE DELIVERY_ITEM_ID = :LOT_ID AND VAT > 0 ORDER BY ID + 0),
                    (SELECT A.VAT FROM DELIVERY_ITEM L LEFT JOIN ARTICLE A ON A.ID = L.ARTICLEID WHERE L.ID = :LOT_ID), 0);
END^

SET TERM ;^
