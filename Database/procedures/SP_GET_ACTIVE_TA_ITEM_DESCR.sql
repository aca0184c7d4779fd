-- What a target action asks for, and what it gives free, in words.

SET TERM ^;

CREATE PROCEDURE SP_GET_ACTIVE_TA_ITEM_DESCR (
    TA_ID INTEGER)
RETURNS (
    NAME        VARCHAR(200),
    DESCRIPTION VARCHAR(1000))
AS
BEGIN
    FOR SELECT COALESCE(A.NAME, 'Всички стоки на ' || P.NAME, 'Стока ' || I.ARTICLE_ID),
               SUBSTRING(IIF(I.MIN_QTY > 0, ', най-малко ' || I.MIN_QTY || ' бр.', '')
                         || IIF(I.MAX_QTY > 0, ', най-много ' || I.MAX_QTY || ' бр.', '')
                         || IIF(I.TARGET_AMOUNT > 0, ', за ' || CAST(I.TARGET_AMOUNT AS NUMERIC(15,2)) || ' лв.', '')
                         || IIF(I.DISCOUNT_PERCENT > 0,
                                ', отстъпка ' || CAST(I.DISCOUNT_PERCENT AS NUMERIC(9,2)) || ' %', '') FROM 3)
        FROM ORVEL_TARGETACTION_ITEM I
        LEFT JOIN ARTICLE_ORVEL A ON A.ID = I.ARTICLE_ID
        LEFT JOIN PRODUCER_ORVEL P ON P.ID = I.PRODUCER_ID
        WHERE I.TARGETACTION_ID = :TA_ID
        ORDER BY 1
        INTO NAME, DESCRIPTION
    DO
        SUSPEND;

    FOR SELECT COALESCE(A.NAME, 'Стока ' || R.ARTICLE_ID), 'рабат ' || COALESCE(R.QTY, 1) || ' бр.'
        FROM ORVEL_TARGETACTION_RABAT R
        LEFT JOIN ARTICLE_ORVEL A ON A.ID = R.ARTICLE_ID
        WHERE R.TARGETACTION_ID = :TA_ID
        ORDER BY 1
        INTO NAME, DESCRIPTION
    DO
        SUSPEND;
END^

SET TERM ;^
