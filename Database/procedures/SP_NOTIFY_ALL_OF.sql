-- Tells every workstation that listens for the event, as soon as the caller commits.

SET TERM ^;

CREATE PROCEDURE SP_NOTIFY_ALL_OF (AEVENT_NAME VARCHAR(127))
AS
BEGIN
    POST_EVENT AEVENT_NAME;
END^

SET TERM ;^
