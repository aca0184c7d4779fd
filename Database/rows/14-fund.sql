-- The regional offices of the fund. The first two digits of a pharmacy's number name its own, whose contract is filled in.
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 1, 'РЗОК Благоевград', 'Благоевград');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 2, 'РЗОК Бургас', 'Бургас');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 3, 'РЗОК Варна', 'Варна');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 4, 'РЗОК Велико Търново', 'Велико Търново');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 5, 'РЗОК Видин', 'Видин');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 6, 'РЗОК Враца', 'Враца');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 7, 'РЗОК Габрово', 'Габрово');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 8, 'РЗОК Добрич', 'Добрич');
INSERT INTO RZOK (ID, NAME, CITY) VALUES ( 9, 'РЗОК Кърджали', 'Кърджали');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (10, 'РЗОК Кюстендил', 'Кюстендил');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (11, 'РЗОК Ловеч', 'Ловеч');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (12, 'РЗОК Монтана', 'Монтана');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (13, 'РЗОК Пазарджик', 'Пазарджик');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (14, 'РЗОК Перник', 'Перник');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (15, 'РЗОК Плевен', 'Плевен');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (16, 'РЗОК Пловдив', 'Пловдив');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (17, 'РЗОК Разград', 'Разград');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (18, 'РЗОК Русе', 'Русе');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (19, 'РЗОК Силистра', 'Силистра');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (20, 'РЗОК Сливен', 'Сливен');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (21, 'РЗОК Смолян', 'Смолян');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (22, 'РЗОК София-град', 'София');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (23, 'РЗОК София-област', 'София');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (24, 'РЗОК Стара Загора', 'Стара Загора');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (25, 'РЗОК Търговище', 'Търговище');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (26, 'РЗОК Хасково', 'Хасково');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (27, 'РЗОК Шумен', 'Шумен');
INSERT INTO RZOK (ID, NAME, CITY) VALUES (28, 'РЗОК Ямбол', 'Ямбол');

-- The same offices as recipients of electronic invoices.
INSERT INTO N_RZOK_INFO (RZOK_CODE, RZOK_NAME)
SELECT LPAD(ID, 2, '0'), NAME FROM RZOK;

-- Kinds of monthly notices. NAME is the fund's code, by which a notice is recognised, and PIS_FILE_PURPOSE the word that goes
-- with the invoice to it; where they are empty, a notice that names an earlier invoice is the correction, and its own code
-- goes with the invoice.
INSERT INTO N_MONTHNOTIF_FILE_TYPE (ID, DESCRIPTION) VALUES (5, 'Полумесечно известие');
INSERT INTO N_MONTHNOTIF_FILE_TYPE (ID, DESCRIPTION) VALUES (2, 'Известие след контрол');
