-- Gives up a stored sale that has no receipt: the goods go back, lines and money go, and the header stays, marked, with its
-- unique number. The caller writes the void log. The keys of a credit note refuse it; a second call changes nothing.

SET TERM ^;

CREATE PROCEDURE SP_CANCEL_SALE (ASALE_ID INTEGER)
AS
    DECLARE ITEM_ID INTEGER;
BEGIN
    FOR SELECT ID FROM SALE_ITEM WHERE SALE_ID = :ASALE_ID INTO ITEM_ID DO
        EXECUTE PROCEDURE SP_REMOVE_SALE_ITEM(ITEM_ID);
    DELETE FROM SALE_MIXED_PAYMENT WHERE SALE_ID = :ASALE_ID;
    DELETE FROM PARTNER_SALE WHERE ID = :ASALE_ID; -- somebody else may sell the order
    UPDATE OR INSERT INTO N18_SALE (ID, IS_STORNED) VALUES (:ASALE_ID, 'T');
    UPDATE PRESCRIPTION SET PRESCRIPTION_NO = 0 WHERE ID = :ASALE_ID;
    UPDATE DRUG_SALE SET SALE_DOC_NO = 0 WHERE ID = :ASALE_ID;
END^

SET TERM ;^
