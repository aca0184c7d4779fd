-- Kinds of documents that take goods out, put them back or change their prices.
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 1, 'Корекция на доставка');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 2, 'Инвентаризация');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 3, 'Бракуване');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 4, 'Мостра');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 5, 'Връщане от консигнация');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 6, 'Корекция на доставка НЗОК');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 7, 'Бракуване НЗОК');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 8, 'Мостра НЗОК');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES ( 9, 'Трансформиране към продажба');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES (10, 'Протокол');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES (11, 'Протокол НЗОК');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES (12, 'Бърза инвентаризация');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES (13, 'Бърза инвентаризация НЗОК');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES (14, 'Бърза инвентаризация на всички складове');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES (17, 'Липси');
INSERT INTO N_INV_COR_TYPE (ID, NAME) VALUES (18, 'Липси НЗОК');

INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (0, 'Без причина');
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (1, 'Изтекъл срок на годност');
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (2, 'Нарушена опаковка');
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (3, 'Бракуване и унищожаване');  -- of every write-off of the fund's goods
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (4, 'Прехвърляне с протокол');
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (5, 'Корекция на доставка');     -- of every correction of the fund's deliveries
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (6, 'Връщане на доставчика');
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (7, 'Блокирана партида');
INSERT INTO N_INV_COR_REASON (ID, NAME) VALUES (8, 'Кражба');                   -- packs are reported as stolen

INSERT INTO N_INV_COR_PAYMENT_TYPE (ID, NAME) VALUES (1, 'В брой');
INSERT INTO N_INV_COR_PAYMENT_TYPE (ID, NAME) VALUES (2, 'Банково');
