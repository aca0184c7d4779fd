-- Where a kind may be chosen: 0 everywhere, 1 issue documents, 2 those of wholesalers, 3 corrections of deliveries, 4 credit notes.
INSERT INTO N_SESPA_INV_COR_TYPE (ID, NAME, DOCUMENT_TYPE) VALUES (0, 'Не е избран', 0);
INSERT INTO N_SESPA_INV_COR_TYPE (ID, NAME, DOCUMENT_TYPE) VALUES (1, 'Бракуване', 1);
INSERT INTO N_SESPA_INV_COR_TYPE (ID, NAME, DOCUMENT_TYPE) VALUES (2, 'Липса или кражба', 1);
INSERT INTO N_SESPA_INV_COR_TYPE (ID, NAME, DOCUMENT_TYPE) VALUES (3, 'Дарение', 1);
INSERT INTO N_SESPA_INV_COR_TYPE (ID, NAME, DOCUMENT_TYPE) VALUES (4, 'Износ', 2);
INSERT INTO N_SESPA_INV_COR_TYPE (ID, NAME, DOCUMENT_TYPE) VALUES (5, 'Връщане към доставчик', 3);
INSERT INTO N_SESPA_INV_COR_TYPE (ID, NAME, DOCUMENT_TYPE) VALUES (6, 'Връщане от клиент', 4);
