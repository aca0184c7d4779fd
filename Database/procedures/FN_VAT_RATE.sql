-- The rate of VAT that an article had at a moment. Its next sale tells it, since each line stores its own; if
-- there is none, the present rate holds.

SET TERM ^;

CREATE FUNCTION FN_VAT_RATE (ARTICLE_ID INTEGER, MOMENT TIMESTAMP)
RETURNS DOUBLE PRECISION
AS
BEGIN
    RETURN COALESCE((SELECT FIRST 1 I.VAT
                     FROM SALE_ITEM I
                     LEFT JOIN SALE S ON S.ID = I.SALE_ID
                     WHERE I.ARTICLE_ID = :ARTICLE_ID AND S.SALE_DATE + 0 >= :MOMENT AND S.IS_TAXED = 'T'
                     ORDER BY S.SALE_DATE + 0, I.ID),
                    (SELECT VAT FROM ARTICLE WHERE ID = :ARTICLE_ID), 0);
END^

SET TERM ;^
