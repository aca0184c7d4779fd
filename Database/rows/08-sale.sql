-- 5 and 6 go through a bank; all others get a fiscal receipt. A new kind also needs a place in PaymentTypes.h and
-- DevicePayments.cpp. A sale of kind 14 keeps its parts in SALE_MIXED_PAYMENT.
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 1, 'в брой');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 2, 'с карта');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 3, 'с карта (втори терминал)');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 4, 'с фирмена карта');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 5, 'по банков път');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 6, 'отложено плащане');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 7, 'през интернет');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 8, 'наложен платеж');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES ( 9, 'здравен фонд');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES (10, 'с талони');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES (11, 'резерв 1');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES (12, 'резерв 2');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES (13, 'с ваучер');
INSERT INTO N_PAYMENT_TYPE (ID, NAME) VALUES (14, 'смесено');
