-- Gives every new row of the rights its check value, which the program compares at each start:
-- (first number * 16807 + second number * 48271 + 20011) mod 2147483647, where null counts as 0.
UPDATE APP_USER SET SEC = MOD(CAST(ID AS BIGINT) * 16807 + COALESCE(GROUP_ID, 0) * 48271 + 20011, 2147483647) WHERE SEC IS NULL;
UPDATE LICENCE SET SEC = MOD(CAST(ID AS BIGINT) * 16807 + COALESCE(USER_ID, 0) * 48271 + 20011, 2147483647) WHERE SEC IS NULL;
UPDATE OBJECT SET SEC = MOD(CAST(ID AS BIGINT) * 16807 + COALESCE(PARENT_ID, 0) * 48271 + 20011, 2147483647) WHERE SEC IS NULL;

-- Until now the optimizer knows most indexes as they were when they were empty.
EXECUTE PROCEDURE SP_RENEW_STATISTICS;
