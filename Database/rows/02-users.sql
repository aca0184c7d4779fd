-- Groups, each with the rights of the group above it, and the one user of a new pharmacy,
-- "Администратор". He gets his password when the database is made.

INSERT INTO APP_USER (ID, NAME) VALUES (1, 'Администратори');
INSERT INTO APP_USER (ID, NAME) VALUES (4, 'Персонал');
INSERT INTO APP_USER (ID, NAME, GROUP_ID) VALUES (3, 'Фармацевти', 4);
INSERT INTO APP_USER (ID, NAME) VALUES (5, 'Бивши служители');
INSERT INTO APP_USER (ID, NAME, GROUP_ID) VALUES (2, 'Администратор', 1);
ALTER SEQUENCE APP_USER_ID RESTART WITH 10;

INSERT INTO LICENCE (ID, USER_ID, OBJECT_ID, IS_GRANTED)
SELECT NEXT VALUE FOR LICENCE_ID, 1, ID, 'T' FROM OBJECT;

-- Sells, and looks up what there is.
INSERT INTO LICENCE (ID, USER_ID, OBJECT_ID, IS_GRANTED)
SELECT NEXT VALUE FOR LICENCE_ID, 4, ID, 'T' FROM OBJECT
WHERE ID IN (200, 202, 2200, 2201, 2651, 2585);

-- All of the daily work; not prices, discounts of customers, settings and other people's sales.
INSERT INTO LICENCE (ID, USER_ID, OBJECT_ID, IS_GRANTED)
SELECT NEXT VALUE FOR LICENCE_ID, 3, ID, 'T' FROM OBJECT
WHERE ID NOT IN (200, 202, 2200, 2201, 2651, 2585)
  AND ID NOT IN (1, 1010, 1011, 2105, 2305, 2150, 2155, 2202, 2333, 2209, 2260, 2400, 2415, 2514, 2516, 2583,
                 2520, 2560, 2530, 2540, 2550, 2565, 2570, 2575, 2586, 2600, 2601, 2602);
