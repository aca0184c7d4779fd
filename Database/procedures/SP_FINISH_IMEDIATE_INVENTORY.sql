-- Closes the open protocol of a quick inventory, which gets the next number of the finished ones. Its lots
-- were changed during the counting.

SET TERM ^;

CREATE PROCEDURE SP_FINISH_IMEDIATE_INVENTORY (END_DATE TIMESTAMP)
AS
BEGIN
    UPDATE INV_COR
    SET DOCUMENT_TYPE_ID = 2, DOCUMENT_DATE = :END_DATE,
        DOCUMENT_NO = (SELECT COALESCE(MAX(DOCUMENT_NO), 0) + 1 FROM INV_COR WHERE DOCUMENT_TYPE_ID = 2)
    WHERE DOCUMENT_TYPE_ID IN (12, 13, 14);
END^

SET TERM ;^
