-- Keeps a VAT rate that the law has changed, or whose level
-- was deleted: goods sold at that rate can still come back.

SET TERM ^;

CREATE TRIGGER VAT_LEVEL_FORMER_RATE FOR VAT_LEVEL AFTER UPDATE OR DELETE
AS
BEGIN
    IF (DELETING OR NEW.VAT <> OLD.VAT) THEN
        UPDATE OR INSERT INTO FORMER_VAT_RATE (VAT, FD_TAX_GROUP)
        VALUES (OLD.VAT, OLD.FD_TAX_GROUP);
END^

SET TERM ;^
