-- People of the sample pharmacy. Their passwords:
--     Мария Петрова   maria   manager, may do everything
--     Иван Георгиев   ivan    pharmacist
--     Елена Димитрова elena   pharmacist
--     Стефан Колев    stefan  helper at the till, sells and looks up
--     Администратор   1234

UPDATE APP_USER SET PWD = '8P6p4j2Qwhn' WHERE ID = 2;
INSERT INTO APP_USER (ID, NAME, GROUP_ID, PWD, USER_UIN) VALUES (11, 'Мария Петрова',   1, 'fJmNu`cdnBG\J',   '0300010011');
INSERT INTO APP_USER (ID, NAME, GROUP_ID, PWD, USER_UIN) VALUES (12, 'Иван Георгиев',   3, 'rKd^xqjYwb^',     '0300010012');
INSERT INTO APP_USER (ID, NAME, GROUP_ID, PWD, USER_UIN) VALUES (13, 'Елена Димитрова', 3, 'farOhwncf^QZG',   '0300010013');
INSERT INTO APP_USER (ID, NAME, GROUP_ID, PWD)           VALUES (14, 'Стефан Колев',    4, 'tDfFjihNvotoGDT');
ALTER SEQUENCE APP_USER_ID RESTART WITH 14;

INSERT INTO N18_EMPLOYEE_POSITION (ID, NAME, IS_ACTIVE) VALUES (1, 'Управител', 'T');
INSERT INTO N18_EMPLOYEE_POSITION (ID, NAME, IS_ACTIVE) VALUES (2, 'Магистър-фармацевт', 'T');
INSERT INTO N18_EMPLOYEE_POSITION (ID, NAME, IS_ACTIVE) VALUES (3, 'Помощник-фармацевт', 'T');
ALTER SEQUENCE N18_EMPLOYEE_POSITION_ID RESTART WITH 3;
UPDATE N18_APP_USER
SET FULL_NAME = (SELECT NAME FROM APP_USER WHERE APP_USER.ID = N18_APP_USER.ID),
    EMPLOYEE_POSITION_ID = DECODE(ID, 11, 1, 14, 3, 2)
WHERE ID > 10;

INSERT INTO N18_WORKSTATION (ID, NAME, WORKSTATION_NUMBER, IS_ACTIVE) VALUES (1, 'Каса 1', 1, 'T');
INSERT INTO N18_WORKSTATION (ID, NAME, WORKSTATION_NUMBER, IS_ACTIVE) VALUES (2, 'Каса 2', 2, 'T');
ALTER SEQUENCE N18_WORKSTATION_ID RESTART WITH 2;
