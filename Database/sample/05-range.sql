-- Articles: name, group, producer, smallest unit (MEASURE_NAME), how many in a pack, blisters, price,
-- substance, strength, ATC code, prescription. Names are made up.

-- Лекарства без рецепта
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Тервадол 500 мг табл. х 20', 1, 1, 2, 20, 2, 4.20, 'парацетамол', '500 мг', 'N02BE01', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Тервадол сироп 120 мг/5 мл 100 мл', 1, 1, 7, 1, 0, 6.80, 'парацетамол', '120 мг/5 мл', 'N02BE01', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Ибрелан 400 мг табл. х 20', 1, 2, 2, 20, 2, 7.90, 'ибупрофен', '400 мг', 'M01AE01', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Ибрелан Кидс суспензия 100 мл', 1, 2, 7, 1, 0, 9.40, 'ибупрофен', '100 мг/5 мл', 'M01AE01', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Мигренелан табл. х 10', 1, 2, 2, 10, 1, 6.30, 'парацетамол, кофеин', '', 'N02BE51', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Назовелин спрей 10 мл', 1, 3, 7, 1, 0, 7.20, 'ксилометазолин', '0,1 %', 'R01AA07', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Назовелин Бебе капки 10 мл', 1, 3, 7, 1, 0, 6.90, 'ксилометазолин', '0,05 %', 'R01AA07', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Тусивенда сироп 150 мл', 1, 9, 7, 1, 0, 11.50, 'бръшлян, сух екстракт', '', 'R05CA12', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Бронхелирин 200 мг саше х 20', 1, 3, 6, 20, 0, 10.90, 'ацетилцистеин', '200 мг', 'R05CB01', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Бронхелирин 600 мг ефф. табл. х 10', 1, 3, 2, 10, 0, 12.40, 'ацетилцистеин', '600 мг', 'R05CB01', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Гърлевита табл. за смучене х 24', 1, 4, 2, 24, 2, 9.80, 'флурбипрофен', '8,75 мг', 'R02AX01', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Фаренсалва спрей 30 мл', 1, 4, 7, 1, 0, 10.70, 'бензидамин', '0,15 %', 'A01AD02', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Лопервена 2 мг капс. х 10', 1, 1, 4, 10, 1, 5.60, 'лоперамид', '2 мг', 'A07DA03', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Киселвира дъвч. табл. х 20', 1, 5, 2, 20, 2, 7.10, 'калциев карбонат, магнезиев карбонат', '', 'A02AX', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Омезорина 20 мг капс. х 14', 1, 5, 4, 14, 2, 11.20, 'омепразол', '20 мг', 'A02BC01', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Сеналинда табл. х 20', 1, 9, 2, 20, 2, 4.90, 'сена', '', 'A06AB06', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Алервинта 10 мг табл. х 10', 1, 6, 2, 10, 1, 5.90, 'лоратадин', '10 мг', 'R06AX13', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Цетирависта 10 мг табл. х 20', 1, 6, 2, 20, 2, 9.30, 'цетиризин', '10 мг', 'R06AE07', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Венорулина гел 50 г', 1, 7, 8, 1, 0, 8.70, 'троксерутин', '2 %', 'C05CA04', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Диклорентис гел 100 г', 1, 7, 8, 1, 0, 12.30, 'диклофенак', '1 %', 'M02AA15', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Хепарелика гел 50 г', 1, 7, 8, 1, 0, 9.60, 'хепарин', '1000 IU/г', 'C05BA03', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Очелия капки за очи 10 мл', 1, 8, 7, 1, 0, 13.20, 'натриев хиалуронат', '0,2 %', 'S01XA20', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Микозанта крем 15 г', 1, 8, 8, 1, 0, 6.40, 'клотримазол', '1 %', 'D01AC01', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Херпенилия крем 5 г', 1, 8, 8, 1, 0, 7.80, 'ацикловир', '5 %', 'D06BB03', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Дилянка Велма капки 20 мл', 1, 9, 7, 1, 0, 4.10, 'валериана', '', 'N05CM09', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Спазменелия 40 мг табл. х 20', 1, 1, 2, 20, 2, 6.20, 'дротаверин', '40 мг', 'A03AD02', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Хидросолва саше х 10', 1, 5, 6, 10, 0, 8.30, 'натриев хлорид, калиев хлорид, глюкоза', '', 'A07CA', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Пушенела дъвки 2 мг х 30', 1, 6, 8, 30, 3, 21.90, 'никотин', '2 мг', 'N07BA01', 'F');

-- Лекарства с рецепта
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Корвизанта 5 мг табл. х 30', 2, 1, 2, 30, 3, 6.70, 'амлодипин', '5 мг', 'C08CA01', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Корвизанта 10 мг табл. х 30', 2, 1, 2, 30, 3, 9.20, 'амлодипин', '10 мг', 'C08CA01', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Еналвиста 10 мг табл. х 28', 2, 1, 2, 28, 2, 4.80, 'еналаприл', '10 мг', 'C09AA02', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Лосаринда 50 мг табл. х 28', 2, 2, 2, 28, 2, 8.10, 'лозартан', '50 мг', 'C09CA01', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Бисовелинта 5 мг табл. х 30', 2, 2, 2, 30, 3, 7.40, 'бисопролол', '5 мг', 'C07AB07', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Индапренда SR 1,5 мг табл. х 30', 2, 2, 2, 30, 3, 6.90, 'индапамид', '1,5 мг', 'C03BA11', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Аторвелинда 20 мг табл. х 30', 2, 3, 2, 30, 3, 11.60, 'аторвастатин', '20 мг', 'C10AA05', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Розукаленда 10 мг табл. х 30', 2, 3, 2, 30, 3, 13.80, 'розувастатин', '10 мг', 'C10AA07', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Глимовертина 850 мг табл. х 60', 2, 5, 2, 60, 6, 8.90, 'метформин', '850 мг', 'A10BA02', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Гликладерна MR 60 мг табл. х 30', 2, 5, 2, 30, 2, 12.20, 'гликлазид', '60 мг', 'A10BB09', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Гларжелиста 100 IU/мл писалки 5 х 3 мл', 2, 5, 8, 5, 0, 92.40, 'инсулин гларжин', '100 IU/мл', 'A10AE04', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Левотирелда 50 мкг табл. х 50', 2, 6, 2, 50, 2, 6.10, 'левотироксин', '50 мкг', 'H03AA01', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Клопитанела 75 мг табл. х 28', 2, 6, 2, 28, 2, 13.50, 'клопидогрел', '75 мг', 'B01AC04', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Варфелинда 5 мг табл. х 30', 2, 6, 2, 30, 3, 5.20, 'варфарин', '5 мг', 'B01AA03', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Амоксидарна 1000 мг табл. х 14', 2, 4, 2, 14, 2, 17.80, 'амоксицилин, клавуланова киселина', '875 мг/125 мг', 'J01CR02', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Азитровенда 500 мг табл. х 3', 2, 4, 2, 3, 1, 9.90, 'азитромицин', '500 мг', 'J01FA10', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Цефурелинда 500 мг табл. х 10', 2, 4, 2, 10, 1, 15.40, 'цефуроксим', '500 мг', 'J01DC02', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Ципровелда 500 мг табл. х 10', 2, 4, 2, 10, 1, 8.80, 'ципрофлоксацин', '500 мг', 'J01MA02', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Доксанелида 100 мг капс. х 14', 2, 4, 4, 14, 2, 7.30, 'доксициклин', '100 мг', 'J01AA02', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Сертравелина 50 мг табл. х 28', 2, 7, 2, 28, 2, 12.90, 'сертралин', '50 мг', 'N06AB06', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Есциталенда 10 мг табл. х 28', 2, 7, 2, 28, 2, 14.60, 'есциталопрам', '10 мг', 'N06AB10', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Кветаринда 25 мг табл. х 30', 2, 7, 2, 30, 3, 13.10, 'кветиапин', '25 мг', 'N05AH04', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Габаторелда 300 мг капс. х 50', 2, 7, 4, 50, 5, 18.70, 'габапентин', '300 мг', 'N02BF01', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Трамаворинда 50 мг капс. х 20', 2, 7, 4, 20, 2, 7.60, 'трамадол', '50 мг', 'N02AX02', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Монтелависа 10 мг табл. х 28', 2, 3, 2, 28, 4, 16.20, 'монтелукаст', '10 мг', 'R03DC03', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Бронтамерда инхалатор 200 дози', 2, 3, 8, 1, 0, 9.10, 'салбутамол', '100 мкг/доза', 'R03AC02', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Флутимеронда дискус 60 дози', 2, 3, 8, 1, 0, 48.30, 'флутиказон, салметерол', '250/50 мкг', 'R03AK06', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Тиотревелда капс. за инхалация х 30', 2, 3, 4, 30, 3, 71.20, 'тиотропий', '18 мкг', 'R03BB04', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Пантолеринда 40 мг табл. х 28', 2, 5, 2, 28, 2, 12.50, 'пантопразол', '40 мг', 'A02BC02', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Тамсувертина 0,4 мг капс. х 30', 2, 6, 4, 30, 3, 13.40, 'тамсулозин', '0,4 мг', 'G04CA02', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Финадоренда 5 мг табл. х 28', 2, 6, 2, 28, 2, 14.10, 'финастерид', '5 мг', 'G04CB01', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Преднизавела 5 мг табл. х 30', 2, 8, 2, 30, 3, 4.90, 'преднизолон', '5 мг', 'H02AB06', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Дексаверинда 4 мг/мл амп. х 25', 2, 8, 5, 25, 5, 22.50, 'дексаметазон', '4 мг/мл', 'H02AB02', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Латафилерна капки за очи 2,5 мл', 2, 8, 7, 1, 0, 15.70, 'латанопрост', '50 мкг/мл', 'S01EE01', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Двулистна 21 табл. х 21', 2, 8, 2, 21, 1, 18.20, 'етинилестрадиол, дроспиренон', '', 'G03AA12', 'T');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Диазеларна 10 мг табл. х 20', 2, 7, 2, 20, 2, 4.60, 'диазепам', '10 мг', 'N05BA01', '1');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Морфелинта 10 мг/мл амп. х 10', 2, 7, 5, 10, 2, 19.60, 'морфин', '10 мг/мл', 'N02AA01', '2');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Фентарелда пластири 25 мкг/ч х 5', 2, 7, 8, 5, 0, 38.90, 'фентанил', '25 мкг/ч', 'N02AB03', '2');

-- Хранителни добавки
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Витаренда C 1000 ефф. табл. х 20', 3, 3, 2, 20, 0, 7.50, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Витаренда D3 2000 IU капс. х 60', 3, 3, 4, 60, 4, 14.90, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Магнезида Форте саше х 20', 3, 3, 6, 20, 0, 13.20, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Цинкоренда 25 мг табл. х 60', 3, 3, 2, 60, 4, 9.90, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Омегаленда 1000 мг капс. х 90', 3, 10, 4, 90, 0, 24.50, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Колагеника прах 300 г', 3, 10, 1, 1, 0, 39.90, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Флоравелда капс. х 10', 3, 10, 4, 10, 1, 14.20, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Имуноринта капс. х 30', 3, 10, 4, 30, 3, 19.80, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Желязовелда течно 250 мл', 3, 10, 7, 1, 0, 17.60, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Гинкорелда капс. х 60', 3, 9, 4, 60, 4, 18.40, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Сънелина 3 мг табл. х 30', 3, 9, 2, 30, 3, 12.10, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Ставоленда табл. х 60', 3, 10, 2, 60, 4, 27.90, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Мултивеста Сеньор табл. х 30', 3, 3, 2, 30, 2, 16.70, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Мултивеста Кидс дъвчащи мечета х 60', 3, 3, 8, 60, 0, 15.80, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Флоравелда Бебе капки 8 мл', 3, 10, 7, 1, 0, 21.30, '', '', '', 'F');

-- Козметика
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Дермалеста крем за лице 50 мл', 4, 8, 1, 1, 0, 24.90, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Дермалеста мицеларна вода 400 мл', 4, 8, 1, 1, 0, 19.50, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Солвелина крем SPF 50 50 мл', 4, 8, 1, 1, 0, 28.90, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Солвелина спрей за деца SPF 50 200 мл', 4, 8, 1, 1, 0, 36.40, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Капилеста шампоан против пърхот 250 мл', 4, 8, 1, 1, 0, 17.20, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Капилеста ампули за коса х 12', 4, 8, 5, 12, 0, 44.00, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Дентарелина паста за зъби 75 мл', 4, 4, 1, 1, 0, 7.90, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Дентарелина вода за уста 250 мл', 4, 4, 1, 1, 0, 9.80, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Ръчелинка крем за ръце 75 мл', 4, 9, 1, 1, 0, 6.50, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Акнелеста гел 30 мл', 4, 8, 1, 1, 0, 15.60, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Устелинка балсам за устни', 4, 9, 1, 1, 0, 4.30, '', '', '', 'F');

-- Санитарни материали
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Марля стерилна 10 х 10 см х 10', 5, 0, 8, 10, 0, 2.10, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Бинт марлен 10 см х 5 м', 5, 0, 1, 1, 0, 1.20, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Лейкопласт 2,5 см х 5 м', 5, 0, 1, 1, 0, 2.60, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Пластири асорти х 20', 5, 0, 8, 20, 0, 3.40, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Памук 100 г', 5, 0, 1, 1, 0, 2.30, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Спирт 70 % 100 мл', 5, 1, 7, 1, 0, 1.90, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Кислородна вода 3 % 100 мл', 5, 1, 7, 1, 0, 1.70, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Маски трислойни х 50', 5, 0, 8, 50, 0, 6.90, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Ръкавици нитрилни M х 100', 5, 0, 8, 100, 0, 14.50, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Спринцовка 5 мл', 5, 0, 1, 1, 0, 0.30, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Превръзка за рани 9 х 10 см х 5', 5, 0, 8, 5, 0, 8.20, '', '', '', 'F');

-- Медицински изделия
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Апарат за кръвно налягане Тензолина A2', 6, 4, 1, 1, 0, 89.00, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Термометър дигитален Термелина', 6, 4, 1, 1, 0, 9.90, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Тест-ленти Глукелина х 50', 6, 5, 8, 50, 0, 32.00, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Игли за писалки 5 мм х 100', 6, 5, 8, 100, 0, 24.00, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Инхалатор компресорен Аеролеста', 6, 4, 1, 1, 0, 95.00, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Тест за бременност Двелинка', 6, 4, 1, 1, 0, 4.90, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Наколенка еластична M', 6, 0, 1, 1, 0, 19.90, '', '', '', 'F');

-- За детето
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Адаптирано мляко Млечинка 1 400 г', 7, 10, 1, 1, 0, 22.90, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Адаптирано мляко Млечинка 2 400 г', 7, 10, 1, 1, 0, 21.90, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Пелени Сухелинка 4 х 44', 7, 0, 8, 44, 0, 27.50, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Мокри кърпички Сухелинка х 72', 7, 0, 1, 1, 0, 4.20, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Биберон силиконов 0-6 м.', 7, 0, 1, 1, 0, 7.60, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Крем против подсичане Дупелинка 75 мл', 7, 8, 1, 1, 0, 9.10, '', '', '', 'F');

-- Билки и чайове
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Чай лайка х 20', 8, 9, 6, 20, 0, 2.20, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Чай мента х 20', 8, 9, 6, 20, 0, 2.20, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Чай Спокойна вечер х 20', 8, 9, 6, 20, 0, 3.60, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Сироп от иглика 200 мл', 8, 9, 7, 1, 0, 8.40, '', '', '', 'F');
EXECUTE PROCEDURE SAMPLE_ARTICLE ('Шипка плод 100 г', 8, 9, 1, 1, 0, 3.10, '', '', '', 'F');

-- What the fund pays for: code, per cent, kind of prescription, diagnosis.
EXECUTE PROCEDURE SAMPLE_FUND ('Корвизанта 5 мг табл. х 30', 'CF101', 75, 7, 'I10');
EXECUTE PROCEDURE SAMPLE_FUND ('Корвизанта 10 мг табл. х 30', 'CF102', 75, 7, 'I10');
EXECUTE PROCEDURE SAMPLE_FUND ('Еналвиста 10 мг табл. х 28', 'CF110', 75, 7, 'I10');
EXECUTE PROCEDURE SAMPLE_FUND ('Лосаринда 50 мг табл. х 28', 'CF115', 75, 7, 'I10');
EXECUTE PROCEDURE SAMPLE_FUND ('Бисовелинта 5 мг табл. х 30', 'CF121', 75, 7, 'I10');
EXECUTE PROCEDURE SAMPLE_FUND ('Индапренда SR 1,5 мг табл. х 30', 'CF130', 50, 7, 'I10');
EXECUTE PROCEDURE SAMPLE_FUND ('Аторвелинда 20 мг табл. х 30', 'CF141', 50, 7, 'E78.0');
EXECUTE PROCEDURE SAMPLE_FUND ('Розукаленда 10 мг табл. х 30', 'CF142', 50, 7, 'E78.0');
EXECUTE PROCEDURE SAMPLE_FUND ('Клопитанела 75 мг табл. х 28', 'BF105', 50, 7, 'I25.1');
EXECUTE PROCEDURE SAMPLE_FUND ('Глимовертина 850 мг табл. х 60', 'AF101', 100, 7, 'E11.9');
EXECUTE PROCEDURE SAMPLE_FUND ('Гликладерна MR 60 мг табл. х 30', 'AF112', 75, 7, 'E11.9');
EXECUTE PROCEDURE SAMPLE_FUND ('Гларжелиста 100 IU/мл писалки 5 х 3 мл', 'AF120', 100, 1, 'E10.9');
EXECUTE PROCEDURE SAMPLE_FUND ('Левотирелда 50 мкг табл. х 50', 'HF101', 75, 7, 'E03.9');
EXECUTE PROCEDURE SAMPLE_FUND ('Монтелависа 10 мг табл. х 28', 'RF101', 50, 1, 'J45.0');
EXECUTE PROCEDURE SAMPLE_FUND ('Бронтамерда инхалатор 200 дози', 'RF105', 75, 1, 'J45.0');
EXECUTE PROCEDURE SAMPLE_FUND ('Флутимеронда дискус 60 дози', 'RF110', 100, 1, 'J45.0');
EXECUTE PROCEDURE SAMPLE_FUND ('Тиотревелда капс. за инхалация х 30', 'RF120', 75, 1, 'J44.8');
EXECUTE PROCEDURE SAMPLE_FUND ('Тамсувертина 0,4 мг капс. х 30', 'GF101', 50, 7, 'N40');
EXECUTE PROCEDURE SAMPLE_FUND ('Финадоренда 5 мг табл. х 28', 'GF102', 50, 7, 'N40');
EXECUTE PROCEDURE SAMPLE_FUND ('Латафилерна капки за очи 2,5 мл', 'SF101', 75, 1, 'H40.1');
EXECUTE PROCEDURE SAMPLE_FUND ('Тест-ленти Глукелина х 50', 'AF901', 100, 1, 'E10.9');

-- One medicine comes with a second maker's barcode, too, and one supplier's files count it in tablets.
INSERT INTO ARTICLE_BARCODE (ID, ARTICLE_ID, BARCODE) VALUES (NEXT VALUE FOR ARTICLE_BARCODE_ID, 17, '3809992000176');
INSERT INTO SUPPLIER_AUTO_DEL_MEASURE (ID, ARTICLE_ID, MEASURE_ID, SUPPLIER_ID)
SELECT NEXT VALUE FOR SUPPLIER_AUTO_DEL_MEASURE_ID, ARTICLE_ID, ID, 4 FROM MEASURE WHERE ARTICLE_ID = 17 AND IS_ATOMIC = 'T';
-- It has a substitute, and is on offer for a month.
INSERT INTO SUBSTITUDE_ARTICLE (ID, ARTICLE_ID, SUBSTITUDE_ARTICLE_ID) VALUES (NEXT VALUE FOR SUBSTITUDE_ARTICLE_ID, 17, 18);
INSERT INTO ARTICLE_PROMOTIONS (
    ID, ARTICLE_ID, START_DATE, END_DATE, PROMOTION_SALE_PRICE, DISCOUNT_PERCENT, IS_S_PR_LIMITTED_TO_SUPP_PRICE, IS_HARD_DISCOUNT_PERCENT)
VALUES (NEXT VALUE FOR ARTICLE_PROMOTIONS_ID, 17, CURRENT_DATE, CURRENT_DATE + 30 + TIME '23:59:59', 0, 10, 'F', 'F');
