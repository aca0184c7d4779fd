-- The movements of the stock ledger as the drug agency is told of them.

-- The movements that concern the agency; queries reach the view as they do STOCK_MOVE. Those without a
-- DRUG_CODE aren't told. Goods that move from one store to another stay in the pharmacy, so neither the
-- protocol that takes them out nor the new lot counts. Goods that are sold as another article keep the
-- DRUG_CODE of the article that was delivered.
CREATE VIEW SESPA_MOVE AS
SELECT M.*, C.SESPA_PLS_DRUG_ID DRUG_CODE
FROM TURNOVER_MOVE M
LEFT JOIN SESPA_CODE C ON C.ARTICLE_ID = COALESCE(IIF(
    EXISTS (SELECT 1 FROM STORE_TRANSFER_ITEM WHERE DEST_DEL_ITEM_ID = M.LOT_ID),  -- as few lots do
    (WITH RECURSIVE PAST AS (
         SELECT SRC_DEL_ITEM_ID ID FROM STORE_TRANSFER_ITEM WHERE DEST_DEL_ITEM_ID = M.LOT_ID
         UNION ALL
         SELECT T.SRC_DEL_ITEM_ID FROM PAST P JOIN STORE_TRANSFER_ITEM T ON T.DEST_DEL_ITEM_ID = P.ID)
     SELECT ARTICLEID FROM DELIVERY_ITEM WHERE ID = (SELECT MIN(ID) FROM PAST)), NULL), M.ARTICLE_ID)
WHERE M.QUANTITY <> 0 AND M.HEADING <> 11
  AND NOT (M.SOURCE = 3 AND EXISTS (SELECT 1 FROM STORE_TRANSFER T WHERE T.SRC_DOC_ID = M.DOC_ID));

-- The movements that are told, with the type that the document names for the agency, and with the agency's
-- answer. IS_OURS is F where the supplier reports his deliveries himself. IS_STORNO is T for a credit note
-- that takes back what was told of its sale; a wholesaler's is a movement like others.
CREATE VIEW SESPA_LINE AS
SELECT M.*,
       CASE M.SOURCE WHEN 3 THEN (SELECT SESPA_INV_COR_TYPE_ID FROM SESPA_INV_COR WHERE ID = M.DOC_ID)
                     WHEN 4 THEN (SELECT SESPA_SALE_COR_TYPE_ID FROM SESPA_SALE_COR WHERE ID = M.DOC_ID) END COR_TYPE_ID,
       IIF(M.SOURCE = 4 AND NOT EXISTS (SELECT 1 FROM SESPA_SALE_COR C
                                        JOIN N_SESPA_TRN_TYPE N ON N.INV_COR_TYPE_ID = C.SESPA_SALE_COR_TYPE_ID
                                        WHERE C.ID = M.DOC_ID AND N.DIRECTION = 1), 'T', 'F') IS_STORNO,
       IIF(M.SOURCE = 1 AND EXISTS (SELECT 1 FROM DELIVERY D
                                    JOIN SESPA_SUPPLIER S ON S.ID = D.SUPPLIER_ID
                                    WHERE D.ID = M.DOC_ID AND S.DO_NOT_REPORT_DELIVERIES = 'T'), 'F', 'T') IS_OURS,
       T.ID TOLD_ID, T.SESPA_TRANSACTION_ID, T.STATUS, T.ERROR_STATUS, T.QUANTITY TOLD
FROM SESPA_MOVE M
LEFT JOIN SESPA_TRANSACTION T ON T.LOCAL_TABLE_INDEX = M.SOURCE AND T.LOCAL_DOCUMENT_ITEM_ID = M.LINE_ID
WHERE M.DRUG_CODE IS NOT NULL;
