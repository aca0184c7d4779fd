-- The fee that the fund pays on a day for a prescription with a fully paid
-- medicine, without a protocol (ARES) and with one. The settings have one
-- fee for both, and the fee that was in force before. Always one row.

SET TERM ^;

CREATE PROCEDURE SP_GET_NHIF_BONUS_AMOUNT (DOCUMENT_DATE DATE)
RETURNS (ARES NUMERIC(18,4), ARES_PROTOCOL NUMERIC(18,4))
AS
    DECLARE SINCE DATE = '2012-01-01';
BEGIN
    SELECT CAST(LEFT(VAR_VALUE, 10) AS DATE)
    FROM TVN_ENV_VARS
    WHERE VAR_NAME = 'FullyPaidArtsBonusAmountStartDate' AND VAR_VALUE SIMILAR TO '[0-9]{2}.[0-9]{2}.[0-9]{4}%'
    INTO SINCE;

    ARES = 0;
    SELECT CAST(VAR_VALUE AS NUMERIC(18,4))
    FROM TVN_ENV_VARS
    WHERE VAR_NAME = IIF(:DOCUMENT_DATE < :SINCE, 'FullyPaidArtsBonusAmountBefore', 'Tvn2NZOKBonusFixedAmount')
      AND VAR_VALUE SIMILAR TO '[0-9]+(.[0-9]+)?'
    INTO ARES;
    ARES_PROTOCOL = ARES;
    SUSPEND;
END^

SET TERM ;^
