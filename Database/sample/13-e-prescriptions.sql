-- The national codes of the medicines that the simulated gateway's prescriptions name, and of some that may stand in.
INSERT INTO ARTICLE_IAL_INFO (ID, NSCRLP_MAX_PRICE, NSCRLP_CODE)
SELECT ID, 0, CODE
FROM (SELECT ID, DECODE(CYR_NAME,
                        'Амоксидарна 1000 мг табл. х 14', '10101',
                        'Ципровелда 500 мг табл. х 10', '10103',
                        'Варфелинда 5 мг табл. х 30', '10104',
                        'Корвизанта 5 мг табл. х 30', '10201',
                        'Бисовелинта 5 мг табл. х 30', '10202',
                        'Еналвиста 10 мг табл. х 28', '10203') CODE
      FROM ARTICLE)
WHERE CODE IS NOT NULL;

INSERT INTO NHIS_CL009 (KEY_DATA, DATA1, DATA2)
SELECT I.NSCRLP_CODE, A.NAME, A.CYR_NAME
FROM ARTICLE_IAL_INFO I
JOIN ARTICLE A ON A.ID = I.ID;

INSERT INTO NHIS_CL006 (KEY_DATA, DATA1, DATA2, DATA3) VALUES ('1043', 'General medicine', 'Обща медицина', '1');

INSERT INTO NHIS_PHARMACIST (UIN, CHAMBER_NO) SELECT USER_UIN, '22' FROM APP_USER WHERE USER_UIN IS NOT NULL;
