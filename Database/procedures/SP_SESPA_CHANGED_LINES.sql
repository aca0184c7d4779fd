-- The rows of SESPA_TRANSACTION whose line has changed since the drug agency was told of it: its article,
-- quantity, day, batch or supplier. Lines of all times count, except those that the user has still to settle.
-- Credit notes that the agency was told of as a smaller sale are taken off that sale. An article that is
-- linked to another medicine now counts as changed, but not when the agency has given up the old one: then
-- the medicine only has a new code.
-- This reads the tables themselves, since the ledger's
-- view would take three times as long for a million lines.

SET TERM ^;

CREATE PROCEDURE SP_SESPA_CHANGED_LINES
RETURNS (TOLD_ID INTEGER)
AS
    DECLARE AGENCYS_ID VARCHAR(20);
BEGIN
    FOR WITH
        TOLD AS (
            SELECT * FROM SESPA_TRANSACTION
            WHERE (QUANTITY <> 0 OR QUANTITY = 0 AND SESPA_TRANSACTION_ID IS NOT NULL) AND STATUS IS DISTINCT FROM -1),
        LINE AS (
            SELECT T.*, L.ID NOW_LOT, L.PARCEL_ID NOW_PARCEL, L.DELIVERY_ID NOW_DELIVERY, L.ARTICLEID NOW_ARTICLE,
                   L.QUANTITY NOW_QUANTITY, D.DEL_DATE NOW_DATE
            FROM TOLD T
            LEFT JOIN DELIVERY_ITEM L ON L.ID = T.LOCAL_DOCUMENT_ITEM_ID
            LEFT JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
            WHERE T.LOCAL_TABLE_INDEX = 1
            UNION ALL
            SELECT T.*, L.ID, L.PARCEL_ID, L.DELIVERY_ID, L.ARTICLEID,
                   -I.GIVEN_QUANTITY + COALESCE((SELECT SUM(-C.DELTA_QUANTITY)
                                                 FROM SALE_COR_ITEM C
                                                 JOIN SESPA_TRANSACTION N ON N.LOCAL_TABLE_INDEX = 4 AND N.LOCAL_DOCUMENT_ITEM_ID = C.ID
                                                 WHERE C.SALE_ITEM_ID = I.ID AND N.SESPA_TRANSACTION_ID = '0'), 0),
                   COALESCE(I.SOLD_AT, S.SALE_DATE)
            FROM TOLD T
            LEFT JOIN SALE_ITEM I ON I.ID = T.LOCAL_DOCUMENT_ITEM_ID
            LEFT JOIN SALE S ON S.ID = I.SALE_ID
            LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
            WHERE T.LOCAL_TABLE_INDEX = 2
            UNION ALL
            SELECT T.*, L.ID, L.PARCEL_ID, L.DELIVERY_ID, L.ARTICLEID, I.QUANTITY, COALESCE(I.COUNTED_AT, H.DOCUMENT_DATE)
            FROM TOLD T
            LEFT JOIN INV_COR_ITEM I ON I.ID = T.LOCAL_DOCUMENT_ITEM_ID
            LEFT JOIN INV_COR H ON H.ID = I.INV_COR_ID
            LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
            WHERE T.LOCAL_TABLE_INDEX = 3
            UNION ALL
            SELECT T.*, L.ID, L.PARCEL_ID, L.DELIVERY_ID, L.ARTICLEID, -C.DELTA_QUANTITY, N.DOCUMENT_DATE
            FROM TOLD T
            LEFT JOIN SALE_COR_ITEM C ON C.ID = T.LOCAL_DOCUMENT_ITEM_ID
            LEFT JOIN SALE_COR N ON N.ID = C.SALE_COR_ID
            LEFT JOIN SALE_ITEM I ON I.ID = C.SALE_ITEM_ID
            LEFT JOIN DELIVERY_ITEM L ON L.ID = I.DELIVERY_ITEM_ID
            WHERE T.LOCAL_TABLE_INDEX = 4 AND T.QUANTITY > 0)
        SELECT ID, SESPA_TRANSACTION_ID
        FROM LINE T
        WHERE NOW_ARTICLE IS NULL OR NOW_ARTICLE <> ARTICLE_ID OR NOW_QUANTITY <> QUANTITY
           OR CAST(NOW_DATE AS DATE) <> CAST(REPORT_DATE AS DATE)
           OR BATCH_NO <> (SELECT COALESCE(TRIM(PARCEL_NO), '') FROM PARCEL WHERE ID = T.NOW_PARCEL)
           OR SUPPLIER_ID IS NOT NULL AND SUPPLIER_ID <> (SELECT SUPPLIER_ID FROM DELIVERY WHERE ID = T.NOW_DELIVERY)
           OR DRUG_CODE IS NOT NULL
              AND DRUG_CODE IS DISTINCT FROM (SELECT SESPA_PLS_DRUG_ID FROM SESPA_CODE WHERE ARTICLE_ID = T.NOW_ARTICLE)
              AND DRUG_CODE IS DISTINCT FROM (SELECT C.SESPA_PLS_DRUG_ID
                                              FROM DELIVERY_ITEM F
                                              LEFT JOIN SESPA_CODE C ON C.ARTICLE_ID = F.ARTICLEID
                                              WHERE F.ID = FN_FIRST_LOT(T.NOW_LOT))
              AND NOT EXISTS (SELECT 1 FROM SESPA_PLS WHERE DRUG_ID = T.DRUG_CODE AND IS_ACTIVE = 'F')
        INTO TOLD_ID, AGENCYS_ID
    DO
        IF (NOT EXISTS (SELECT 1 FROM SESPA_TRANSACTION WHERE STATUS = -1 AND SESPA_TRANSACTION_ID = :AGENCYS_ID)) THEN
            SUSPEND;
END^

SET TERM ;^
