-- Erases those data of a customer that need his consent; what the fund and the invoices need stays. Answers F
-- when there is no such real customer.

SET TERM ^;

CREATE PROCEDURE SP_CLEANUP_GDPR_DATA (CUSTOMER_ID INTEGER)
RETURNS (RES CHAR(1))
AS
BEGIN
    UPDATE CUSTOMER SET SOCIAL_STATUS = '', NUMBER_OF_CHILDREN = '', DIAGNOSIS = '' WHERE ID = :CUSTOMER_ID AND ID > 1;
    RES = IIF(ROW_COUNT = 1, 'T', 'F');
    IF (RES = 'T') THEN
    BEGIN
        UPDATE PATIENT SET TEL = NULL WHERE ID = :CUSTOMER_ID;
        UPDATE INVOICE
        SET RECIPIENT_NAME = '', RECIPIENT_EGN = '',
            RECIPIENT_PASSPORT_NO = IIF(BULSTAT <> '', RECIPIENT_PASSPORT_NO, ''), -- for firms it holds their licence
            RECIPIENT_PASSPORT_DATE = IIF(BULSTAT <> '', RECIPIENT_PASSPORT_DATE, NULL)
        WHERE ID = :CUSTOMER_ID;
        UPDATE CUSTOMER_ADD SET EMAIL_ACCOUNT = '', SHIPMENT_ADDRESS = '', CUSTOMER_REGION_ID = NULL WHERE ID = :CUSTOMER_ID;
    END
    SUSPEND;
END^

SET TERM ;^
