-- The catalogue of reports: the menu with its groups, then the printouts that a window runs by their names.
-- DATACLASS is the code behind a report, given here where it is not called like the report.

INSERT INTO REPORT (ID, MENU_ITEM_NAME) VALUES (1, 'Стоки и наличности');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (2, 'Стоки и наличности', 'Картон на стока - пълен', 'Картон на стока');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (3, 'Стоки и наличности', 'Картон на стока - опростен', 'Картон на стока');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (4, 'Стоки и наличности', 'Оборотна ведомост');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (5, 'Стоки и наличности', 'Справка за изтекъл срок на годност');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (6, 'Стоки и наличности', 'Справка за свръхналичности според продажбите');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (7, 'Стоки и наличности', 'Ценоразпис');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (8, 'Стоки и наличности', 'Статистика на инвентаризациите');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (9, 'Стоки и наличности', 'Стокова наличност по стоки');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (10, 'Стоки и наличности', 'Стокова наличност по стоки (блок. позиции)', 'Стокова наличност по стоки');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (11, 'Стоки и наличности', 'Стокова наличност');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (12, 'Стоки и наличности', 'Стокова наличност по партиди (блок. позиции)', 'Стокова наличност');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (13, 'Стоки и наличности', 'Откази');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (14, 'Стоки и наличности', 'Стоки с нулева наличност');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (15, 'Стоки и наличности', 'Стоки с първа доставка след дата');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (16, 'Стоки и наличности', 'Оборотна ведомост - Вътрешен оборот');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (17, 'Стоки и наличности', 'Справка вътрешен оборот');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (18, 'Стоки и наличности', 'Справка за минимален и максимален запас');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (19, 'Стоки и наличности', 'Оборотна ведомост - допълнителни данни');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (20, 'Стоки и наличности', 'Изтрити документи');

INSERT INTO REPORT (ID, MENU_ITEM_NAME) VALUES (21, 'Справки за продажби');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (22, 'Справки за продажби', 'Дневен опис на продажбите - Подробно');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (23, 'Справки за продажби', 'Дневен опис на продажбите - Обобщено');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (24, 'Справки за продажби', 'Реализация за период от време - По дни');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (25, 'Справки за продажби', 'Реализация за период от време - По дни с редакции');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (26, 'Справки за продажби', 'Реализация за период от време - По позиции');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (27, 'Справки за продажби', 'Справка за сторнирани стоки - НЗОК', 'Сторниране');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (28, 'Справки за продажби', 'Статистика на корекциите');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (29, 'Справки за продажби', 'Плащания от клиенти');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (30, 'Справки за продажби', 'Задължения на клиенти - неплатени');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (31, 'Справки за продажби', 'Задължения на клиенти - просрочени (към дата)');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (32, 'Справки за продажби', 'Опис на фактури към продажби');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (33, 'Справки за продажби', 'Справка за рентабилност по стоки');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (34, 'Справки за продажби', 'Дневен опис на продажбите - обобщено + ветерани, военноинв. и военнопостр.');

INSERT INTO REPORT (ID, MENU_ITEM_NAME) VALUES (35, 'Справки за покупки');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (36, 'Справки за покупки', 'Задължения към доставчиците - Към дата просрочени');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (37, 'Справки за покупки', 'Задължения към доставчиците - Неплатени');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (38, 'Справки за покупки', 'Дневник на покупките');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (39, 'Справки за покупки', 'Дневник на покупките - счетоводен', 'Дневник на покупките');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (40, 'Справки за покупки', 'Дневник на покупките - рабат');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (41, 'Справки за покупки', 'Статистика на разходите');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (42, 'Справки за покупки', 'Рекапитулация');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (43, 'Справки за покупки', 'Статистика на доставките');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (44, 'Справки за покупки', 'Статистика на доставките по позиции');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (45, 'Справки за покупки', 'Статистика на корекциите към доставки - по позиции');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (46, 'Справки за покупки', 'Справка за рентабилност по доставчици');

INSERT INTO REPORT (ID, MENU_ITEM_NAME) VALUES (47, 'Справки по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (48, 'Справки по НЗОК', 'Приход на лекарства - НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (49, 'Справки по НЗОК', 'Приход, разход, наличност на лекарства - НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (50, 'Справки по НЗОК', 'Опис на продадените лекарства - НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (51, 'Справки по НЗОК', 'Отчет по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (52, 'Справки по НЗОК', 'Лекарства, отпаднали от списъка на НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (53, 'Справки по НЗОК', 'Отпуснати опаковки лекарства от списъка на НЗОК по код на ТЕ');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (54, 'Справки по НЗОК', 'Оборотна ведомост по лекарства');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (55, 'Справки по НЗОК', 'Разлики в цените по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (56, 'Справки по НЗОК', 'Обобщена справка за движението на лекарствени средства по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (57, 'Справки по НЗОК', 'Опис на фактури към НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (58, 'Справки по НЗОК', 'цени, наличности и реимбурсация на лек. продукти по НЗОК', 'Цени, наличности и реимбурсация на лек. продукти по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (59, 'Справки по НЗОК', 'Отчет по НЗОК (само чужденци от 01.06.2009 г.)');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (60, 'Справки по НЗОК', 'Отчет по НЗОК (от 01.06.2009 г.)');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (61, 'Справки по НЗОК', 'Коригираща спецификация');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (62, 'Справки по НЗОК', 'Коригираща спецификация (само чужденци)');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (63, 'Справки по НЗОК', 'Справка за оборота на лекар', 'Справка за оборота на лекар по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (64, 'Справки по НЗОК', 'Справка за оборота по лекари', 'Справка за оборота по лекари по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (65, 'Справки по НЗОК', 'Отчетени продукти по рецепти на НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (66, 'Справки по НЗОК', 'Справка за изпълнени рецепти - от лек. до лек.', 'Справка за изпълнени рецепти');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (67, 'Справки по НЗОК', 'Справка за изпълнени рецепти - за няколко лекарства', 'Справка за изпълнени рецепти');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (68, 'Справки по НЗОК', 'Справка за изписв. на кол. от налич. на лек. по НЗОК - от лек. до лек.', 'Справка за изписване на кол. от наличността на лек. по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME, DATACLASS) VALUES (69, 'Справки по НЗОК', 'Справка за изписв. на кол. от налич. на лек. по НЗОК - за няколко лекарства', 'Справка за изписване на кол. от наличността на лек. по НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (70, 'Справки по НЗОК', 'Справка здравноосигурителен статус');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (71, 'Справки по НЗОК', 'Отчет по НЗОК (от 01.04.2016 г.)');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (72, 'Справки по НЗОК', 'Коригираща спецификация (от 01.04.2016 г.)');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (73, 'Справки по НЗОК', 'Отпуснати лекарства от лекар - НЗОК');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (74, 'Справки по НЗОК', 'Отпуснати лекарства на пациент - НЗОК');

INSERT INTO REPORT (ID, MENU_ITEM_NAME) VALUES (75, 'Опиати');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (76, 'Опиати', 'Отчет за упойващи и психотропни вещества');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (77, 'Опиати', 'Специален регистър');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (78, 'Опиати', 'Списък на рецептите за опиати');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (79, 'Опиати', 'Опис на специалните формуляри');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (80, 'Опиати', 'Опис втори екземпляри от специалните рецептурни бланки');
INSERT INTO REPORT (ID, PARENT_MENU_ITEM_NAME, REPORT_NAME) VALUES (81, 'Опиати', 'Специален регистър 2');

INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (82, 'Инвентаризационен протокол', 'Инвентаризация');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (83, 'Заявка за доставка');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (84, 'Складова разписка');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (85, 'Складова разписка - количества', 'Складова разписка');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (86, 'Директна продажба - фактура 07', 'Директна продажба 07');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (87, 'Рецепта - фактура 07', 'Рецепта 07');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (88, 'Автоматична доставка');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (89, 'Единично изписване');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (90, 'Директна продажба (опиати) - фактура 07', 'Директна продажба - рецепта наркотични в-ва 07');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (91, 'Кредитно известие - данъчно', 'Корекционна фактура');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (92, 'Кредитно известие - опростено', 'Корекционна фактура');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (93, 'Рецептурна бланка', 'Бланки');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (94, 'Връщане от консигнация');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (95, 'Отчет по консигнация');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (96, 'Складова разписка - Заявка');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (97, 'Корекционна складова разписка');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (98, 'Протокол за промяна на продажни цени');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (99, 'Директна продажба - на екран', 'Директна продажба');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (100, 'Директна продажба - опаковъчен лист', 'Директна продажба');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (101, 'Директна продажба - данъчна фактура', 'Директна продажба');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (102, 'Директна продажба - опростена фактура', 'Директна продажба');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (103, 'Рецепта - данъчна фактура', 'Рецепта');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (104, 'Рецепта - опростена фактура', 'Рецепта');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (105, 'Директна продажба (опиати) - данъчна фактура', 'Директна продажба - рецепта наркотични в-ва');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (106, 'Директна продажба (опиати) - опростена фактура', 'Директна продажба - рецепта наркотични в-ва');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (107, 'Кредитно известие - НЗОК');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (108, 'Кредитно известие фин.отчет - НЗОК', 'Кредитно известие - НЗОК');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (109, 'Бланка за печат на рец. за опиати', 'Бланки за рец. опиати');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (110, 'Фактура - ветерани');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (111, 'Спецификация - ветерани');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (112, 'Спецификация - военноинвалиди и военнопострадали');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (113, 'Коригираща спецификация - ветерани');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (114, 'Спецификация - военноинвалиди и военнопострадали - след 01.04.2013');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (115, 'Коригираща спецификация - военноинвалиди и военнопострадали - след 01.04.2013');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (116, 'Коригираща спецификация - военноинвалиди и военнопострадали');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (117, 'Кредитно известие фин.отчет - НЗОК след 01.05.2014', 'Кредитно известие - НЗОК след 01052014');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (118, 'Стойностно кредитно известие');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (119, 'Фактура към НЗОК');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (120, 'Финансов отчет към НЗОК', 'Фактура към НЗОК');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (121, 'Фин. отчет към НЗОК след 01052014', 'Фактура към НЗОК след 01052014');
INSERT INTO REPORT (ID, REPORT_NAME) VALUES (122, 'Единично изписване - по партиди');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (123, 'Номенклатура на стоките на КВАРНЕЛ Фарма', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (124, 'Списък на видимите разходи', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (125, 'Списък на видимите директни продажби', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (126, 'Номенклатура на стоките', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (127, 'Групи стоки', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (128, 'Мерни единици', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (129, 'Партиди', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (130, 'Рафтове', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (131, 'Доставчици', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (132, 'Производители', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (133, 'Клиенти', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (134, 'Лекари', 'Номенклатури');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (135, 'Складова разписка - основни данни', 'Складова разписка');
INSERT INTO REPORT (ID, REPORT_NAME, DATACLASS) VALUES (136, 'Списък на видимите рецепти НЗОК', 'Номенклатури');

UPDATE REPORT
SET DATACLASS = COALESCE(DATACLASS, REPORT_NAME),
    MENU_ITEM_NAME = COALESCE(MENU_ITEM_NAME, UPPER(LEFT(REPORT_NAME, 1)) || SUBSTRING(REPORT_NAME FROM 2)),
    IS_STATIC = IIF(REPORT_NAME IS NULL OR PARENT_MENU_ITEM_NAME IS NOT NULL, 'F', 'T'),
    IS_MODIFIED = 'F';
UPDATE REPORT R
SET SORT_NO = (SELECT COUNT(*) FROM REPORT E
               WHERE E.ID < R.ID AND E.IS_STATIC = R.IS_STATIC
                 AND E.PARENT_MENU_ITEM_NAME IS NOT DISTINCT FROM R.PARENT_MENU_ITEM_NAME);
SET TERM ^;
EXECUTE BLOCK
AS
    DECLARE LAST_ID BIGINT;
BEGIN
    SELECT GEN_ID(REPORT_ID, MAX(ID) - GEN_ID(REPORT_ID, 0)) FROM REPORT INTO LAST_ID;
END^
SET TERM ;^

-- Each report of the menu is a right of its own, which administrators and pharmacists have.
INSERT INTO OBJECT (ID, PARENT_ID, NAME)
SELECT 10000 + ID, 2420, REPORT_NAME FROM REPORT WHERE PARENT_MENU_ITEM_NAME IS NOT NULL;
UPDATE REPORT SET OBJECT_ID = 10000 + ID WHERE PARENT_MENU_ITEM_NAME IS NOT NULL;
INSERT INTO LICENCE (ID, USER_ID, OBJECT_ID, IS_GRANTED)
SELECT NEXT VALUE FOR LICENCE_ID, U.ID, O.ID, 'T'
FROM OBJECT O, APP_USER U
WHERE O.PARENT_ID = 2420 AND U.ID IN (1, 3);

INSERT INTO NZOK_BLANKS (ID, BLANK_NUMBER, DISPLAY_NAME, SHEETS_COUNT, REPORT_NAME)
    VALUES (1, 1, 'Рецептурна бланка', 1, 'Рецептурна бланка');
ALTER SEQUENCE NZOK_BLANKS_ID RESTART WITH 1;

-- With categories the menu can be shown in another way; what has none goes to this one.
INSERT INTO N_REPORT_CATEGORY (ID, NAME, SORT_NO) VALUES (1, 'Други', 1);
