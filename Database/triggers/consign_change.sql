-- A sale can still be changed or given up after a consignment report has settled
-- it. The difference is kept for the supplier's next report. A new atomic
-- measure changes the quantities, but not the goods, so it makes no difference.

SET TERM ^;

CREATE TRIGGER SALE_ITEM_SETTLED FOR SALE_ITEM AFTER UPDATE OR DELETE
AS
BEGIN
    IF (OLD.CONSIGN_REPORT_ID > 0 AND OLD.GIVEN_QUANTITY <> COALESCE(NEW.GIVEN_QUANTITY, 0)
        AND RDB$GET_CONTEXT('USER_TRANSACTION', 'IS_NEW_MEASURE') IS NULL) THEN
        INSERT INTO CONSIGN_CHANGE (ID, DELIVERY_ITEM_ID, QUANTITY, SETTLED_BY)
        VALUES (NEXT VALUE FOR CONSIGN_CHANGE_ID, OLD.DELIVERY_ITEM_ID,
                COALESCE(NEW.GIVEN_QUANTITY, 0) - OLD.GIVEN_QUANTITY, OLD.CONSIGN_REPORT_ID);
END^

SET TERM ;^
