-- Notes that the user named by the session variable CurrentLoggedUser has ended the work on this connection.

SET TERM ^;

CREATE PROCEDURE SP_N18_LOGOUT
AS
BEGIN
    UPDATE N18_SESSION
    SET LOGOUT_TIME = CURRENT_TIMESTAMP
    WHERE CONNECTION_ID = CURRENT_CONNECTION
      AND USER_ID = RDB$GET_CONTEXT('USER_SESSION', 'CurrentLoggedUser')
      AND LOGOUT_TIME IS NULL;
END^

SET TERM ;^
