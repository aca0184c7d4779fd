-- The cash at the beginning of a day; 0 before the book's first page. It is the balance with which the last
-- page before has begun, and all cash since then. The balance at that page's end isn't used: somebody may
-- have looked at the page before the day was over.

SET TERM ^;

CREATE PROCEDURE SP_CASH_BOOK_OPENING (START_DATE DATE)
RETURNS (SALDO NUMERIC(18,2))
AS
    DECLARE LAST_PAGE DATE;
BEGIN
    SALDO = 0;
    SELECT FIRST 1 SALDO_DATE, NACHALNO_SALDO
    FROM CASH_BOOK
    WHERE SALDO_DATE < :START_DATE
    ORDER BY SALDO_DATE DESC
    INTO LAST_PAGE, SALDO;
    IF (LAST_PAGE IS NOT NULL) THEN
        SALDO = SALDO + (SELECT COALESCE(SUM(AMOUNT), 0) FROM SP_CASH_MOVES(:LAST_PAGE, :START_DATE - 1));
    SUSPEND;
END^

SET TERM ;^
