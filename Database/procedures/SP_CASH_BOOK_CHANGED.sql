-- To be called when the cash of a day has changed, or has moved from one day to another. The book's later
-- pages had begun with a balance that no longer holds: they are deleted, and made anew from the last one that
-- stays. Days before the first page don't count.

SET TERM ^;

CREATE PROCEDURE SP_CASH_BOOK_CHANGED (OLD_DAY DATE, NEW_DAY DATE)
AS
    DECLARE FIRST_PAGE DATE;
    DECLARE CHANGED DATE;
BEGIN
    CHANGED = MINVALUE(COALESCE(OLD_DAY, NEW_DAY), COALESCE(NEW_DAY, OLD_DAY));
    IF (NOT EXISTS (SELECT 1 FROM CASH_BOOK WHERE SALDO_DATE > :CHANGED)) THEN
        EXIT;
    FIRST_PAGE = (SELECT MIN(SALDO_DATE) FROM CASH_BOOK);
    IF (OLD_DAY >= FIRST_PAGE OR NEW_DAY >= FIRST_PAGE) THEN
        DELETE FROM CASH_BOOK WHERE SALDO_DATE > MAXVALUE(:CHANGED, :FIRST_PAGE);
END^

SET TERM ;^
