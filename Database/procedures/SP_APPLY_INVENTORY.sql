-- Writes the differences that the running inventory has found for an article into its protocol, and changes
-- the lots. Where several lots were counted as one, a surplus goes to the newest of them. A shortage is taken
-- from the oldest ones first, then from the parcel's other lots, never below 0.

SET TERM ^;

CREATE PROCEDURE SP_APPLY_INVENTORY (PROTOCOL_ID INTEGER, ARTICLE_ID INTEGER, STORE INTEGER)
AS
    DECLARE REST INTEGER;
    DECLARE DELTA INTEGER;
    DECLARE HAS_MOVED BOOLEAN = FALSE;
BEGIN
    FOR SELECT T.*
        FROM PARCEL P
        LEFT JOIN INVENTORY_TEMP T ON T.PARCEL_ID = P.ID
        WHERE P.ARTICLE_ID = :ARTICLE_ID AND (T.QUANTITY_DELTA <> 0 OR T.SHELF_ID IS NOT NULL)
        AS CURSOR T
    DO
    BEGIN
        REST = T.QUANTITY_DELTA;
        -- CLOSENESS is 1 for the lots that were counted. If prices have changed since, no lot is like them,
        -- and all of the parcel have 1.
        FOR SELECT ID, QUANTITY_LEFT, FROM_NEWEST, CLOSENESS
            FROM (SELECT ID, QUANTITY_LEFT, DEL_DATE,
                         RANK() OVER (ORDER BY IS_ALIKE DESC) CLOSENESS,
                         ROW_NUMBER() OVER (ORDER BY IS_ALIKE DESC, DEL_DATE DESC, ID DESC) FROM_NEWEST
                  FROM (SELECT I.ID, I.QUANTITY_LEFT, D.DEL_DATE,
                               I.BUY_PRICE = :T.BUY_PRICE AND I.SALE_PRICE = :T.SALE_PRICE IS_ALIKE
                        FROM DELIVERY_ITEM I
                        LEFT JOIN DELIVERY D ON D.ID = I.DELIVERY_ID
                        WHERE I.PARCEL_ID = :T.PARCEL_ID AND D.SUPPLIER_ID + 0 = :T.SUPPLIER_ID
                          AND D.DEL_TYPE_ID + 0 = :T.DELIVERY_TYPE_ID
                          AND (:STORE <> 1 OR I.IS_NOT_FOR_SALE IS DISTINCT FROM 'T')))
            WHERE CLOSENESS = 1 OR :T.QUANTITY_DELTA < 0
            ORDER BY CLOSENESS, FROM_NEWEST DESC
            AS CURSOR L
        DO
        BEGIN
            DELTA = IIF(REST < 0, MAXVALUE(REST, MINVALUE(-FN_LOT_PRESENT(L.ID, NULL), 0)), IIF(L.FROM_NEWEST = 1, REST, 0));
            REST = REST - DELTA;
            HAS_MOVED = HAS_MOVED OR DELTA <> 0;
            IF (DELTA <> 0 OR (L.CLOSENESS = 1 AND T.SHELF_ID IS NOT NULL)) THEN
                UPDATE DELIVERY_ITEM
                SET QUANTITY_LEFT = QUANTITY_LEFT + :DELTA, SHELF_ID = COALESCE(:T.SHELF_ID, SHELF_ID)
                WHERE ID = :L.ID;
            IF (DELTA <> 0) THEN
                INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, QUANTITY, OLD_QUANTITY_LEFT)
                VALUES (NEXT VALUE FOR INV_COR_ITEM_ID, :PROTOCOL_ID, :L.ID, :DELTA, :L.QUANTITY_LEFT);
        END
    END

    INSERT INTO INVENTORIZED_ITEMS (ID, ARTICLE_ID, INV_COR_ID)
    VALUES (NEXT VALUE FOR INVENTORIZED_ITEMS_ID, :ARTICLE_ID, :PROTOCOL_ID);
    IF (NOT HAS_MOVED) THEN  -- for lots that have moved, triggers did it
        EXECUTE PROCEDURE SP_FIX_SINGLE_ART_DENORM_VALUES (ARTICLE_ID);
END^

SET TERM ;^
