-- The protocols of a period by which a customer got goods, with what he has paid and what he still owes. The
-- amounts are those on the printed protocol.
-- Protocols without days for paying were paid at once. Those that had become a sale by AT_DATE (null: by now)
-- are paid with the sale. Both appear only if they have payments of their own. SECOND_PASS isn't used.

SET TERM ^;

CREATE PROCEDURE SP_INV_COR_PAYMENT (START_DATE DATE, END_DATE DATE, CUSTOMER_ID INTEGER, SECOND_PASS CHAR(1), AT_DATE DATE = NULL)
RETURNS (INV_COR_ID INTEGER, DOCUMENT_TYPE_ID INTEGER, DOCUMENT_NO INTEGER, INVOICE_NO BIGINT, DOCUMENT_DATE TIMESTAMP,
         PAYMENT_DATE DATE, PAID NUMERIC(18,4), NOT_PAID NUMERIC(18,4))
AS
BEGIN
    FOR SELECT C.ID, C.DOCUMENT_TYPE_ID, C.DOCUMENT_NO, N.INNER_INVOICE_NO, C.DOCUMENT_DATE,
               COALESCE(A.INV_PAYMENT_DATE, CAST(C.DOCUMENT_DATE AS DATE))
        FROM INV_COR C
        LEFT JOIN INV_COR_INVOICE N ON N.ID = C.ID
        LEFT JOIN INV_COR_ADD A ON A.ID = C.ID
        WHERE C.CUSTOMER_ID = :CUSTOMER_ID AND C.DOCUMENT_TYPE_ID + 0 IN (10, 11)
          AND C.DOCUMENT_DATE >= :START_DATE AND C.DOCUMENT_DATE < :END_DATE + 1
          AND (A.INV_PAYMENT_DATE > CAST(C.DOCUMENT_DATE AS DATE)
               AND NOT EXISTS (SELECT 1 FROM INV_COR_TRANSFORM T
                               LEFT JOIN INV_COR B ON B.ID = T.SVC_INV_COR_ID  -- the document that put the goods back for the sale
                               WHERE T.INV_COR_ID = C.ID AND T.CONNECTION_ID IS NULL
                                 AND (:AT_DATE IS NULL OR B.DOCUMENT_DATE < :AT_DATE + 1))
               OR EXISTS (SELECT 1 FROM INV_COR_PAYMENT P WHERE P.INV_COR_ID = C.ID))
        INTO INV_COR_ID, DOCUMENT_TYPE_ID, DOCUMENT_NO, INVOICE_NO, DOCUMENT_DATE, PAYMENT_DATE
    DO
    BEGIN
        PAID = (SELECT COALESCE(SUM(AMOUNT), 0) FROM INV_COR_PAYMENT WHERE INV_COR_ID = :INV_COR_ID);
        NOT_PAID = (SELECT TOTAL FROM SP_INV_COR_TOTAL(:INV_COR_ID)) - PAID;
        SUSPEND;
    END
END^

SET TERM ;^
