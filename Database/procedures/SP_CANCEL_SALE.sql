-- Gives up a stored sale that has no receipt. Its goods go back to their lots, its lines and payments are
-- deleted, and SALE keeps the row with its unique number, marked as reversed. The caller writes the void log.
-- Foreign keys refuse a sale that has a credit note. A second call changes nothing.

SET TERM ^;

CREATE PROCEDURE SP_CANCEL_SALE (ASALE_ID INTEGER)
AS
    DECLARE ITEM_ID INTEGER;
BEGIN
    FOR SELECT ID FROM SALE_ITEM WHERE SALE_ID = :ASALE_ID INTO ITEM_ID DO
        EXECUTE PROCEDURE SP_REMOVE_SALE_ITEM(ITEM_ID);
    DELETE FROM SALE_MIXED_PAYMENT WHERE SALE_ID = :ASALE_ID;
    DELETE FROM PARTNER_SALE WHERE ID = :ASALE_ID; -- frees the partner's order for another sale
    UPDATE OR INSERT INTO N18_SALE (ID, IS_STORNED) VALUES (:ASALE_ID, 'T');
    UPDATE PRESCRIPTION SET PRESCRIPTION_NO = 0 WHERE ID = :ASALE_ID;
    UPDATE DRUG_SALE SET SALE_DOC_NO = 0 WHERE ID = :ASALE_ID;
END^

SET TERM ;^
