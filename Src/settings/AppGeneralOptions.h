#pragma once

#include "Platform/settings/Secret.h"
#include "Platform/values/Currency.h"
#include "Src/core/CutoverDates.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/workstation/Colors.h"
#include "Src/core/workstation/Setting.h"
#include "Src/settings/ArticlesMarkSigns.h"
#include "Src/settings/VATLevels.h"
#include "Src/settings/WorkingMode.h"

// A column of COMPANY_DATA, declared like any other setting.
#define COLUMN(Type, Name, ...)                                                                              \
    SETTING(Type, Name, Type(), __VA_ARGS__)                                                                 \
private:                                                                                                     \
    const bool Column##Name = KeepInColumn(#Name);                                                           \
                                                                                                             \
public:

// A column that nobody sets by hand.
#define HIDDEN_COLUMN(Type, Name)                                                                            \
    PUBLISHED(Type, Name)                                                                                    \
private:                                                                                                     \
    const bool Column##Name = KeepInColumn(#Name);                                                           \
                                                                                                             \
public:

// A setting that is declared elsewhere as a TEnvVar, because it is read afresh each time.
#define LISTED(Variable, ...)                                                                                \
private:                                                                                                     \
    const bool Has##Variable = List(Variable, __VA_ARGS__);                                                  \
                                                                                                             \
public:

// Where new lots get their sale price from, in the order of the texts below.
enum class EPriceSource { File, Overrate, LastLot, Article, Supplier };
inline OneOf PriceSources()
{
    return {"от файла", "надценка", "последната партида", "цената на стоката", "цената на доставчика"};
}

// The settings that all workstations of the pharmacy share: the one row of COMPANY_DATA, the named settings
// of TVN_ENV_VARS, the VAT levels, the colours of marked articles and the working mode. The program loads
// them after the login; GeneralOptions->Load() reads what others have changed since.
//
//     if (GeneralOptions->IS_TAX_REGISTERED()) ...
//     GeneralOptions->SetLoyaltyProgramIsActive(true);
//     GeneralOptions->Save(); // only what was changed here
class TAppGeneralOptions : public TPublishedObject, public TSettingTable {
    Q_OBJECT

    QSet<QString> FColumns; // of COMPANY_DATA

    PAGE("Аптека")
    GROUP("Фирма")
    COLUMN(QString, NAME, "Име на фирмата")
    COLUMN(QString, ADDRESS, "Адрес")
    COLUMN(QString, TEL, "Телефон")
    COLUMN(QString, EMAIL_ACCOUNT, "Ел. поща")
    COLUMN(QString, MOL, "МОЛ")
    COLUMN(QString, BULSTAT, "ЕИК / Булстат")
    COLUMN(QString, TAX_NO, "Данъчен номер")
    GROUP("Аптека")
    COLUMN(QString, PHARMACY_NAME, "Име на аптеката")
    COLUMN(QString, PHARMACY_ADDRESS, "Адрес на аптеката")
    COLUMN(QString, PHARMACY_NO, "Номер в НЗОК")
    COLUMN(QString, LICENCE, "Разрешение за търговия")
    COLUMN(QString, LICENCE_DRUGS, "Лиценз за наркотични вещества")
    COLUMN(QString, MANAGER_NAME, "Управител")
    COLUMN(QString, MANAGER_EGN, "ЕГН на управителя")
    GROUP("Програма")
    SETTING(QString, ApplicationTitle, "Таворин", "Заглавие на програмата")
    SETTING(bool, UseNeutralTitle, false, "Името на аптеката се показва без „АПТЕКА“ пред него")
    SETTING(QString, ChainName, "", "Име на веригата")

    PAGE("Банкови сметки")
    GROUP("Сметка на фирмата")
    COLUMN(QString, BANK_NAME, "Банка")
    COLUMN(QString, BANK_BRANCH, "Клон")
    COLUMN(QString, IBAN_BANK_CODE, "BIC")
    COLUMN(QString, IBAN_BANK_ACCOUNT, "IBAN")
    GROUP("Сметка за плащания от НЗОК")
    SETTING(QString, CompanyNZOKBankName, "", "Банка", DefaultFrom("BANK_NAME"))
    SETTING(QString, CompanyNZOKBankBranch, "", "Клон", DefaultFrom("BANK_BRANCH"))
    SETTING(QString, CompanyNZOKIBANBankCode, "", "BIC", DefaultFrom("IBAN_BANK_CODE"))
    SETTING(QString, CompanyNZOKIBANBankAccount, "", "IBAN", DefaultFrom("IBAN_BANK_ACCOUNT"))

    PAGE("ДДС")
    GROUP("Регистрация")
    COLUMN(bool, IS_TAX_REGISTERED, "Аптеката е регистрирана по ДДС")
    COLUMN(QString, VAT_ID, "Номер по ДДС")

    PAGE("Цени и надценки")
    GROUP("Надценки при свободна продажба")
    COLUMN(Currency, OVERRATE_GROUP_A, "Група А", "%", Between(0, 1000))
    COLUMN(Currency, OVERRATE_GROUP_B, "Група Б", "%", Between(0, 1000))
    COLUMN(Currency, OVERRATE_GROUP_C, "Група В", "%", Between(0, 1000))
    COLUMN(Currency, OVERRATE_GROUP_D, "Група Г", "%", Between(0, 1000))
    GROUP("Надценки по НЗОК")
    COLUMN(Currency, OVERRATE_NZOK_GROUP_A, "Група А", "%", Between(0, 1000))
    COLUMN(Currency, OVERRATE_NZOK_GROUP_B, "Група Б", "%", Between(0, 1000))
    COLUMN(Currency, OVERRATE_NZOK_GROUP_C, "Група В", "%", Between(0, 1000))
    COLUMN(Currency, OVERRATE_NZOK_GROUP_D, "Група Г", "%", Between(0, 1000))
    GROUP("Продажна цена на новите партиди")
    COLUMN(int, SALE_PRICE_CALC_TYPE, "Надценката е върху",
           OneOf({{"цената на доставчика", 0}, {"доставната цена", 1}}))
    COLUMN(int, AD_PRICE_SOURCE, "Автоматична доставка, свободна продажба", PriceSources())
    COLUMN(int, AD_NZOK_PRICE_SOURCE, "Автоматична доставка, НЗОК", PriceSources())
    HIDDEN_COLUMN(int, PROFIT_METHOD)

    PAGE("Отстъпки и промоции")
    GROUP("Стандартни отстъпки")
    COLUMN(Currency, SALE_STANDARD_DISCOUNT, "Свободна продажба", "%", Between(-100, 100))
    COLUMN(Currency, PRESCR_STANDARD_DISCOUNT, "Рецепти по НЗОК", "%", Between(-100, 100))
    COLUMN(int, SALE_DISCOUNT_METHOD, "Метод на отстъпката", OneOf({"търговски", "математически"}))
    GROUP("Допълнителна отстъпка")
    SETTING(Currency, AdditionalDiscountDirectSale, 0, "Директни продажби", "%", Between(0, 100))
    SETTING(Currency, AdditionalDiscountNZOK, 0, "Рецепти НЗОК", "%", Between(0, 100))
    GROUP("Подаръци")
    COLUMN(int, GIFT_PROMOTION_SALE_COUNT, "Подарък на всяка n-та продажба (0 = няма)", Between(0, 100000))
    COLUMN(int, GIFT_PROMOTION_PRESCR_COUNT, "Подарък на всяка n-та рецепта (0 = няма)", Between(0, 100000))
    GROUP("Ограничения")
    SETTING(int, SingleArticlePromOptions, 0, "Ограничаване на прод. цена",
            OneOf({"до цената на доставчика", "без ограничение", "според настройката на стоката"}))
    SETTING(int, ArticlePromotionDiscountLimitationOptions, 0, "Ограничаване на процент отстъпка",
            OneOf({"без ограничение", "само отстъпката от промоцията", "според настройката на стоката"}))

    PAGE("Продажби и фактури")
    GROUP("Продажби")
    COLUMN(bool, PRINT_TICKET_REQUIRED, "Касовата бележка е задължителна")
    SETTING(bool, WholeSalerMode, false, "Аптеката работи като търговец на едро")
    SETTING(QString, TicketDiscountDescriptionText,
            "Вие спестихте:", "Текст за отстъпката в касовата бележка")
    SETTING(QString, TicketLoyaltyPointsText, "Натрупани точки:", "Текст за точките в касовата бележка")
    GROUP("Фактури")
    COLUMN(bool, ISSUE_INVOICES_FROM_PROGRAM, "Програмата номерира фактурите")
    LISTED(IsUseBlankInvNoLowerThanMaxOn, "Може да се ползва свободен номер под най-големия")
    SETTING(bool, ShowShipmentAddressInDirectSaleInvoices, false,
            "Адрес на доставка във фактурите от директни продажби")

    PAGE("Маркирани стоки")
    GROUP("Знак в името")
    SETTING(bool, MarkSpecialArticles, false, "Показвай в цвят стоките с особен знак в името")
    SETTING(QString, SpecialArticlesMarkSigns, "[$]", "Знак в името")
    SETTING(int, SpecialArticlesMarkColor, clWindowText, "Цвят", TEntry::Color)

    PAGE("НЗОК")
    GROUP("Отчитане")
    COLUMN(int, NZOK_REPORT_TYPE, "Вид на отчета", OneOf({"с фактури", "с финансови отчети"}))
    LISTED(NZOKFinReportType, "Вид на финансовия отчет", OneOf({"тип 0", "тип 1"}))
    COLUMN(int, NZOK_NEXT_EXPORT_NO, "Номер на следващия отчет", Between(1, 999999999))
    SETTING(bool, AutoRecalcNZOKNextReportNo, false, "Програмата преизчислява номера на следващия отчет")
    SETTING(QDate, NZOKReportNoGenStartDate, CutoverDate20090601, "Номерацията започва от")
    SETTING(int, NZOKReportIsDoneLessThanNumOfDaysBeforePeriodEnds, 3,
            "Напомняй за отчета преди края на периода", "дни", Between(1, 15))
    LISTED(IsNZOKInvoiceNoFormatted, "Номерът на фактурата се допълва с нули")
    LISTED(IsNZOKReportForPreviousPeriodAllowed, "Може да се прави отчет и за по-стар период")
    GROUP("Рецепти")
    COLUMN(int, PRESCR_QNT_DISTRIBUTE_TYPE, "Разпределяне на количествата",
           OneOf({"по стикери", "по доставки"}))
    COLUMN(bool, PRESCR_DEF_PRICE_FROM_DELS, "Цената на рецептата е от доставките")
    COLUMN(bool, CHECK_DAILY_DOSE, "Проверявай дневната доза")
    SETTING(int, NZOKPrescriptionPeriod, 15, "Валидност на обикновена рецепта", "дни", Between(1, 365))
    SETTING(int, DrugPrescriptionPeriod, 7, "Валидност на рецепта за наркотични вещества", "дни",
            Between(1, 365))
    LISTED(NZOKChecksPeriod, "Проверките гледат назад", "дни", Between(0, 3650))
    GROUP("Договор с РЗОК")
    SETTING(QString, FundContractNo, "", "Договор №")
    SETTING(QDate, FundContractDate, QDate(), "от дата")
    SETTING(QString, FundOfficeAddress, "", "Адрес на РЗОК")
    SETTING(QString, FundOfficeBulstat, "", "ЕИК на РЗОК")
    GROUP("Договор с РЗОК за ветерани и военноинвалиди")
    SETTING(QString, RZOKVeteranContractNo, "", "Ветерани, договор №")
    SETTING(QDate, RZOKVeteranContractDate, QDate(), "от дата")
    SETTING(QString, RZOKWarSufferedContractNo, "", "Военноинвалиди и пострадали, договор №")
    SETTING(QDate, RZOKWarSufferedContractDate, QDate(), "от дата")

    PAGE("Данни за спецификации")
    GROUP("Ръководител на аптеката")
    SETTING(QString, SpecMasterPharmacistName, "", "Магистър-фармацевт")
    SETTING(QString, SpecMasterPharmacistUIN, "", "УИН")
    GROUP("Адрес на аптеката")
    SETTING(QString, SpecDistrict, "", "Област")
    SETTING(QString, SpecMunicipality, "", "Община")
    SETTING(QString, SpecCity, "", "Населено място")
    SETTING(QString, SpecResidentialArea, "", "Жилищен комплекс")
    SETTING(QString, SpecStreet, "", "Улица")
    SETTING(QString, SpecStreetNo, "", "№")
    SETTING(QString, SpecBlock, "", "Блок")
    SETTING(QString, SpecEntrance, "", "Вход")
    SETTING(QString, SpecFloor, "", "Етаж")
    SETTING(QString, SpecApartment, "", "Апартамент")

    PAGE("Услуги")
    GROUP("Заявки към дистрибутора")
    COLUMN(QString, AUTOMATIC_ORDER_ADDRESS, "Адрес на сървъра за заявки")
    SETTING(QString, AutomaticOrderSecondaryAddress, "", "Резервен адрес")
    COLUMN(TSecret, AUTOMATIC_ORDER_PASS, "Парола")
    GROUP("Лоялност")
    SETTING(bool, LoyaltyProgramIsActive, false, "Аптеката участва в програмата за лоялни клиенти")
    SETTING(QString, LoyaltyProgramUserName, "", "Потребител")
    SETTING(TSecret, LoyaltyProgramPassword, TSecret(), "Парола")
    SETTING(bool, LoyaltyProgramSynchCustomers, false, "Изпращай клиентите към програмата")
    GROUP("Проверка на здравноосигурителен статус")
    SETTING(QString, NRAHltInsCheck51User, "", "Потребител")
    SETTING(TSecret, NRAHltInsCheck51Password, TSecret(), "Парола")
    SETTING(QString, NRAHltInsCheck51Bulstat, "", "ЕИК / Булстат")
    SETTING(bool, NRAUseNewVerionCheck, false, "Ползвай новата версия на услугата")
    GROUP("Услуги на НЗОК")
    SETTING(bool, NhifServicesActive, false, "Електронните услуги на НЗОК са включени")
    SETTING(int, NhifServicesAuthType, 0, "Подпис", OneOf({"със смарт карта", "с файл на сертификат"}))
    SETTING(int, NhifServicesSignatureType, 0, "Подписва се от името на",
            OneOf({"аптеката", "физическо лице"}))
    SETTING(QString, NhifServicesSignatureEgn, "", "ЕГН на подписващия")
    SETTING(QString, NhifServicesPath, "", "Файл на сертификата", TEntry::File)
    SETTING(TSecret, NhifServicesNonsense, TSecret(),
            "ПИН или парола на подписа\n(до шлюз на друг компютър само през https://)")

    EXPERT_PAGE("Доставки")
    GROUP("Права и проверки")
    SETTING(bool, PayAttentionToTheDaysPastWhenNoRightToEditPrevDelivery, false,
            "Доставки от минали дни могат да се редактират без право за кратко")
    SETTING(int, DenyDeliveryPrevDayEditMoreThanSpecifiedDays, 2, "Редакция без право до", "дни",
            Between(0, 3650))
    SETTING(bool, AllowMoreThanOneDelPriceInvCor, false,
            "Може да има повече от една ценова корекция на партида")
    SETTING(bool, IsDeliveryItemNotForSaleByDefault, false, "Новите партиди не са за продажба")
    SETTING(bool, ShowBasicDataOfDeliveryOnPrint, false, "Основни данни на доставката при печат")
    SETTING(bool, UseFirstSalePricesInDeliveryPreview, false,
            "Складовата разписка показва първите продажни цени")
    SETTING(bool, UseDelBP3DigitsAfterSign, false, "Доставни цени с три знака след запетаята")
    GROUP("Ръчно въвеждане")
    SETTING(bool, UseSalePriceSourceForFreeHandDelivery, false,
            "Свободна продажба: цена по избрания източник")
    SETTING(bool, UseSalePriceSourceForNZOKHandDelivery, false, "НЗОК: цена по избрания източник")
    SETTING(Currency, AdditionalPriceToDeliverySalePriceDirectSale, 0,
            "Добавка към цената при свободна продажба", "лв.", Between(0, 1000))
    SETTING(Currency, AdditionalPriceToDeliverySalePriceNZOK, 0, "Добавка към цената при НЗОК", "лв.",
            Between(0, 1000))
    SETTING(bool, UseRabatPercentForDelItemDiscount, false, "Рабатът се записва като отстъпка на реда")
    SETTING(bool, UseDeliveryPricingForNZOKDeliveries, false, "Предлагай надценка и при доставки по НЗОК")
    GROUP("Складове")
    SETTING(int, MaxStoreTransferDocItemsCount, 200, "Редове в документ за прехвърляне", Between(1, 100000))
    SETTING(int, MaxStoreTransferInvCorAgeInMins, 1440,
            "Документ за прехвърляне се допълва до (0 = без ограничение)", "мин.", Between(0, 525600))
    SETTING(int, AutoTransferCustomerID, -1, "Код на клиент за прехвърляне (празно = няма)",
            Between(-1, 999999999))
    SETTING(int, AutoTransferSupplierID, -1, "Код на доставчик за прехвърляне (празно = няма)",
            Between(-1, 999999999))
    SETTING(bool, UseDSADPriceSourceInStoreTransfer, false,
            "От свободна продажба към НЗОК: цена като при автоматична доставка")
    SETTING(bool, UseNZADPriceSourceInStoreTransfer, false,
            "От НЗОК към свободна продажба: цена като при автоматична доставка")
    SETTING(bool, UseLastNZOKDelPriceForStoreTransfer, false, "Към НЗОК: цена от последната партида по НЗОК")
    SETTING(bool, UseLastFreeDelPriceForBackStoreTransfer, false,
            "Към свободна продажба: цена от последната свободна партида")
    SETTING(bool, UseSrcShelfIDInStoreTransfer, false, "Прехвърлената партида запазва рафта")
    SETTING(int, NZOKPseudoSaleItemsSupplierID, -1, "Код на доставчик за служебни доставки (празно = няма)",
            Between(-1, 999999999))

    EXPERT_PAGE("Автоматична доставка")
    GROUP("Проверки")
    SETTING(int, ADParcelDateCheckPeriod, 180, "Отбелязвай партиди със срок под (0 = не)", "дни",
            Between(0, 3650))
    SETTING(bool, IsAllowedToAssignSuppCodeToMoreThenOneArticle, false,
            "Един код на доставчик за няколко стоки")
    SETTING(bool, UseAutoDeliveryMeasureIDForAVDFiles, true, "Мярка според файла на доставчика")
    SETTING(bool, AutoDeleteSupplCodesToMissingOrvelArticles, false,
            "Изтривай кодовете на стоки, които веригата вече няма")
    GROUP("Цени")
    SETTING(bool, LimitSalePriceToADelItemSalePrice, false, "Продажната цена не надвишава цената от файла")
    SETTING(bool, UseLastSalePriceForRabatDeliveries, false, "Рабатни доставки: последната продажна цена")
    SETTING(bool, UseAvgBuyPricesForRebateAutoDel, false, "Рабатни доставки: средна доставна цена")
    SETTING(Currency, ArticleOrvelPriceAdditionalDiscount, 0, "Допълнителна отстъпка от цените на веригата",
            "%", Between(0, 100))
    GROUP("Свободна продажба, лекарства по рецепта")
    SETTING(bool, ADDSUseHardOverratePrescrArtsBuyPrice, false, "Твърда надценка при скъпи лекарства")
    SETTING(Currency, ADDSHardOverratePrescrArtsBuyPrice, 0, "При доставна цена от", "лв.",
            Between(0, 1000000))
    SETTING(Currency, ADDSHardOverratePrescrArtsOverrateAmount, 0, "Надценка", "лв.", Between(0, 1000000))
    SETTING(bool, ADDSUseZeroOverrateForFullyPaid, false, "Без надценка за напълно платените лекарства")
    GROUP("НЗОК, лекарства по рецепта")
    SETTING(bool, ADNZUseHardOverratePrescrArtsBuyPrice, false, "Твърда надценка при скъпи лекарства")
    SETTING(Currency, ADNZHardOverratePrescrArtsBuyPrice, 0, "При доставна цена от", "лв.",
            Between(0, 1000000))
    SETTING(Currency, ADNZHardOverratePrescrArtsOverrateAmount, 0, "Надценка", "лв.", Between(0, 1000000))
    SETTING(bool, ADNZUseZeroOverrateForFullyPaid, false, "Без надценка за напълно платените лекарства")

    EXPERT_PAGE("Ценообразуване")
    GROUP("Ред на източниците")
    SETTING(QString, FreeSalePricingPriorityList, "1/2/3", "Източници на надценката, разделени с /")
    SETTING(bool, UseBuyPriceForObtainingPharmOverrate, false,
            "Надценката на аптеката е върху доставната цена")
    SETTING(bool, CheckDelLastPricesAfterDefPricesFreeSale, false,
            "Свободна продажба: последните цени са след зададените")
    SETTING(bool, CheckDelLastPricesAfterDefPricesNZOK, false, "НЗОК: последните цени са след зададените")
    SETTING(bool, LimitDelPriceCalcSaleNZOKToArticleMaxPrice, false,
            "НЗОК: не повече от пределната цена на стоката")
    LISTED(UseMinistryPricing, "Цени по регистъра на министерството")
    GROUP("Най-висока надценка на доставчика")
    SETTING(Currency, MaxSupplierOverrateMinistryGroupA, 9, "Група А", "%", Between(0, 1000))
    SETTING(Currency, MaxSupplierOverrateMinistryGroupB, 9, "Група Б", "%", Between(0, 1000))
    SETTING(Currency, MaxSupplierOverrateMinistryGroupC, 8, "Група В", "%", Between(0, 1000))
    SETTING(Currency, MaxSupplierOverrateMinistryGroupD, 6, "Група Г", "%", Between(0, 1000))
    GROUP("Най-висока надценка на аптеката")
    SETTING(Currency, MaxPharmacyOverrateForMinistryGroupA, 22, "Група А", "%", Between(0, 1000))
    SETTING(Currency, MaxPharmacyOverrateForMinistryGroupB, 22, "Група Б", "%", Between(0, 1000))
    SETTING(Currency, MaxPharmacyOverrateForMinistryGroupC, 20, "Група В", "%", Between(0, 1000))
    SETTING(Currency, MaxPharmacyOverrateForMinistryGroupD, 18, "Група Г", "%", Between(0, 1000))
    GROUP("Граници на групите по основна цена")
    SETTING(Currency, UpperLimitPriceGroupA, 1, "Група А до", "лв.", Between(0, 1000000))
    SETTING(Currency, UpperLimitPriceGroupB, 10, "Група Б до", "лв.", Between(0, 1000000))
    SETTING(Currency, UpperLimitPriceGroupC, 30, "Група В до", "лв.", Between(0, 1000000))
    GROUP("Граници при доставчик, регистриран по ДДС")
    SETTING(Currency, MaxBuyPriceFromTaxRegSuppForMinGroupA, Currency::FromUnits(13000), "Група А до", "лв.",
            Between(0, 1000000))
    SETTING(Currency, MaxBuyPriceFromTaxRegSuppForMinGroupB, Currency::FromUnits(129700), "Група Б до", "лв.",
            Between(0, 1000000))
    SETTING(Currency, MaxBuyPriceFromTaxRegSuppForMinGroupC, Currency::FromUnits(381700), "Група В до", "лв.",
            Between(0, 1000000))
    GROUP("Граници при доставчик без регистрация по ДДС")
    SETTING(Currency, MaxBuyPriceFromNonTaxRegSuppForMinGroupA, Currency::FromUnits(12900), "Група А до",
            "лв.", Between(0, 1000000))
    SETTING(Currency, MaxBuyPriceFromNonTaxRegSuppForMinGroupB, Currency::FromUnits(129000), "Група Б до",
            "лв.", Between(0, 1000000))
    SETTING(Currency, MaxBuyPriceFromNonTaxRegSuppForMinGroupC, Currency::FromUnits(378100), "Група В до",
            "лв.", Between(0, 1000000))

    EXPERT_PAGE("Директни продажби")
    GROUP("Отстъпки")
    SETTING(bool, AllowNegativeDiscountInSale, false, "Може да има отрицателна отстъпка")
    SETTING(bool, AllowNegativeDiscountInSaleDeliveries, false, "Може да има отрицателна отстъпка по партиди")
    SETTING(bool, NegativeCustomerDiscountPriority, false, "Отрицателната отстъпка на клиента е с предимство")
    SETTING(bool, IncludeNegativeDiscountToSalePrice, false, "Отрицателната отстъпка се включва в цената")
    SETTING(bool, UseNegativeDiscountToBuyPriceOverrate, false,
            "Отрицателната отстъпка е надценка върху доставната цена")
    SETTING(bool, UseNegativeDiscountToSUPriceVATOverrate, false,
            "Отрицателната отстъпка е надценка върху ЦТЕ с ДДС")
    SETTING(bool, UsePosDiscountPercentRound2, false, "Закръгляй процента на реда до два знака")
    SETTING(bool, UseRnd2ForMerchantRoundInDirectSale, false, "Закръгляй единичната цена след отстъпката")
    SETTING(QDate, WholeSalerRoundFixAfterDate2019, QDate(2019, 9, 1), "Търговец на едро: ново закръгляне от")
    SETTING(bool, UseStrictCustomerGroupDiscount, false, "Отстъпката на клиентската група е окончателна")
    GROUP("Без отстъпка под дадено количество")
    SETTING(bool, IgnoreSaleDiscountWhenQuantityIsLessThan, false,
            "Не давай отстъпка под минимално количество")
    SETTING(Currency, SoldQuantityLimitForIgnoringSaleDiscount, 1, "Минимално количество", "опак.",
            Between(0, 1000))
    SETTING(bool, EnableSaleDiscountIgnorationPeriod, false, "Само извън часовете на отстъпката")
    SETTING(QTime, IgnoringSaleDiscountBeforeTime, QTime(8, 0), "Отстъпката важи от")
    SETTING(QTime, IgnoringSaleDiscountAfterTime, QTime(22, 0), "до")
    SETTING(bool, ShowIgnoringSaleDiscountPopUpFrame, true, "Съобщавай, когато отстъпката отпада")
    GROUP("Граница на продажната цена")
    SETTING(bool, LimitSalePriceToSupplierPriceInDirectSale, false, "Не под цената на доставчика")
    SETTING(bool, UseBuyPriceForLimitInDirectSale, false, "Границата е доставната цена вместо ЦТЕ с ДДС")
    SETTING(Currency, SalePriceLimitDirectSaleOverrate, 0, "Надценка над границата", "%", Between(0, 1000))
    SETTING(Currency, SalePriceLimitDirectSaleOverratePrice, 0, "Добавка над границата", "лв.",
            Between(0, 1000))
    SETTING(bool, UsePrevSUPriceVatByRabateDelItemsPriceLimit, true,
            "За рабатни партиди границата е от предишната доставка")
    SETTING(bool, LimitDirectSaleTOInAddToPosTOLimits, false,
            "Отстъпката на продажбата спазва границите на редовете")
    SETTING(bool, UseConfirmationForDirectSaleTOLimits, false, "Питай, преди отстъпката да бъде намалена")
    SETTING(bool, UseStrictDefauktDirectSalePrice, false,
            "Зададената цена на стоката е с предимство пред партидата")
    GROUP("Списъци и проверки")
    SETTING(bool, ShowConsignQntsInDirectSale, true, "Показвай стоките на консигнация")
    SETTING(bool, HideBarcodeCustomersInF1DirectSale, false, "Скривай клиентите с карта при избор на клиент")
    SETTING(bool, ShowBonusInfoPopupInFreeSale, false, "Показвай бонусите на производителите")
    SETTING(bool, UseCentralAvailableArticlesInfo, false, "Показвай наличностите в централния склад")
    SETTING(bool, UseAutoRecalcForQntLeftInSalesF1, false, "Преизчислявай наличностите веднъж на ден")
    SETTING(bool, UseSalesDisplayPeriodRestrictedUser, false,
            "Служители без право виждат само последните продажби")
    SETTING(QTime, SalesDisplayPeriodRestrictedUser, QTime(2, 0), "Последните", "часа")
    SETTING(bool, NZOKCheckVeteranArtsInDirectSale, true, "Проверявай стоките за ветерани")
    LISTED(IsFutureSalesWarningOn, "Предупреждавай за продажби с бъдеща дата")
    GROUP("Плащане и корекции")
    SETTING(bool, DeactivateDelayedCashPayments, false, "Без отложено плащане в брой")
    SETTING(bool, DeactivateDelayedPayments, false, "Без отложено плащане",
            DefaultFrom("DeactivateDelayedCashPayments"))
    SETTING(bool, AllowSecondarySaleCor, false, "Може да се коригира вече коригирана продажба")
    SETTING(bool, AllowSaleCorrectionForLoyaltySale, false, "Може да се коригира продажба с точки")

    EXPERT_PAGE("Рецепти по НЗОК")
    GROUP("Отстъпки и цени")
    SETTING(bool, AllowNZOKPosDiscountForSUPriceVat, false, "Отстъпка до ЦТЕ с ДДС")
    SETTING(bool, AllowNZOKPosDiscountMar, false, "Отстъпка за сметка на надценката")
    SETTING(bool, LimitSalePriceToSupplierPriceInSaleNZOK, false, "Не под цената на доставчика")
    SETTING(bool, UseBuyPriceForLimitInSaleNZOK, false, "Границата е доставната цена вместо ЦТЕ с ДДС")
    SETTING(Currency, SalePriceLimitSaleNZOKOverrate, 0, "Надценка над границата", "%", Between(0, 1000))
    SETTING(Currency, SalePriceLimitSaleNZOKOverratePrice, 0, "Добавка над границата", "лв.",
            Between(0, 1000))
    SETTING(bool, UseStrictDefaultNZOKSalePrice, false,
            "Зададената цена на стоката е с предимство пред партидата")
    SETTING(bool, DoNotAskForPrescrSalePriceChange, false, "Цената се намалява до пределната без въпрос")
    SETTING(bool, NZOKLimitPricesOnlyForMedArticles, true, "Пределни цени само за лекарства")
    GROUP("Реимбурсация")
    SETTING(bool, NHIFRoundUpReimb, true, "Закръгляй сумата на фонда по правилата на НЗОК")
    SETTING(bool, AllowRoundArtReimbInPrescr, false, "Закръгляй сумата на фонда за опаковка")
    SETTING(bool, PrescrItemCalc5SignsNZOK2019, false, "Изчислявай с пет знака след запетаята")
    SETTING(Currency, ReimbursationLimitForZ433andZ432, 200, "Граница за Z43.2 и Z43.3", "лв.",
            Between(0, 100000))
    SETTING(Currency, ReimbursationLimitForZ435andZ436, Currency::FromUnits(2064000),
            "Граница за Z43.5 и Z43.6", "лв.", Between(0, 100000))
    SETTING(Currency, ReimbursationLimitInsulinSetsAndTanks, 259, "Граница за инсулинови помпи", "лв.",
            Between(0, 100000))
    SETTING(Currency, ReimbursationLimitInsulinPumpSensors, Currency::FromUnits(1368000),
            "Граница за сензори", "лв.", Between(0, 100000))
    SETTING(QDate, FullyPaidArtsBonusAmountStartDate, QDate(2012, 1, 1), "Нова такса за платена рецепта от")
    SETTING(Currency, Tvn2NZOKBonusFixedAmount, 0, "Такса за платена рецепта", "лв.", Between(0, 1000))
    SETTING(Currency, FullyPaidArtsBonusAmountBefore, 0, "Такса преди тази дата", "лв.", Between(0, 1000))
    GROUP("Разпределяне на количествата")
    SETTING(bool, DistributeNZOKQntFromParcelsWhichExpirationDateIsEarliest, false,
            "Първо партидите с най-кратък срок")
    SETTING(bool, AutoTransferPrescrQts, false, "Прехвърляй липсващите количества без въпрос")
    SETTING(bool, NHIFAutoConfirmI10Transfer, true, "Потвърждавай прехвърлянето към свързана стока")
    SETTING(bool, UseSpecialSupplierForNZOKPrescr, false, "Отделни доставчици за специалните рецепти")
    SETTING(bool, UseGeneralStoreForNZOK, false, "Ползвай и партидите за свободна продажба")
    SETTING(bool, PrescrNZOKSearchForGenerica, false, "Предлагай други лекарства за диагнозата")
    SETTING(bool, SearchCustomerByIdSaleNZOK, false, "Търси пациента и по код")
    GROUP("Калкулатори")
    SETTING(int, PrescriptionCalcUnitSalePriceSource, 2, "Цена в калкулатора",
            OneOf({"пределната", "от последната партида", "от последната налична партида",
                   "от първата налична партида"}))
    SETTING(bool, AutoFillPosDiscountsInPrescrCalc, true, "Попълвай отстъпките")
    SETTING(bool, UseFreeDelInfoPrescrCalcSalePrice, false, "Цена и от партидите за свободна продажба")
    SETTING(bool, PrescCalcUseLastDelItemSalePrice, false, "Ползвай цената на последната доставка")
    SETTING(bool, UsePackAvailQtysInPrescriptions, false, "Показвай наличностите в опаковки")
    GROUP("Пациентски протоколи")
    SETTING(bool, UseAtomicQuantityInPatientProtocol, false, "Количества в най-малката мярка")
    SETTING(int, PatientProtocolDefaultPeriodInDays, 0, "Срок на нов протокол", "дни", Between(0, 3650))

    EXPERT_PAGE("Проверки по НЗОК")
    GROUP("Срокове на тройните рецепти")
    SETTING(int, NZOKPrescriptionPeriod5APartA, 15, "Част А", "дни", Between(0, 365))
    SETTING(int, NZOKPrescriptionPeriod5APartB, 45, "Част Б", "дни", Between(0, 365))
    SETTING(int, NZOKPrescriptionPeriod5APartC, 75, "Част В", "дни", Between(0, 365))
    SETTING(int, ChronicPrescrPartBStartPeriodDiff, 5, "Част Б може да се изпълни по-рано с", "дни",
            Between(0, 365))
    SETTING(int, ChronicPrescrPartCStartPeriodDiff, 10, "Част В може да се изпълни по-рано с", "дни",
            Between(0, 365))
    GROUP("Проверки на рецептата")
    SETTING(bool, NZOKIgnoreZeroItemPeriod, false, "Приемай редове без период")
    SETTING(bool, SkipPrescriptionItemPeriodCheck, true, "Без проверка на периода на реда при отчитане")
    SETTING(bool, SkipTherapeutistGroupCheck, false, "Без проверка на терапевтичната група")
    SETTING(bool, UseStrictMKBArticleNZOKCheck, false, "Строга проверка на лекарството по МКБ")
    SETTING(bool, CheckPatientDiseasesListInPrescr, false, "Проверявай заверените диагнози на пациента")
    SETTING(bool, CheckNZOKSameATCForPatient, false, "Проверявай за еднакъв ATC код при пациента")
    SETTING(bool, Ignore3SignMKBWarningWhenNo4Sign, true, "Трицифрен МКБ е достатъчен, когато няма по-точен")
    SETTING(bool, CheckPrescrTreatDurationFromXLS, true, "Проверявай продължителността на лечението")
    SETTING(bool, CheckMKBRestrictionsFromPril6, true, "Проверявай ограниченията по Приложение 6")
    SETTING(bool, CheckSulfanylUreaProductsNZOKPrescr, true, "Проверявай сулфанилурейните продукти")
    SETTING(int, SulfanylUreaProductsCheckPeriod, 30, "Период на тази проверка", "дни", Between(0, 365))
    SETTING(bool, AutoUpdateSulfanylUreaProducrsList, true, "Обновявай списъка на сулфанилурейните продукти")
    LISTED(GetNZOKWholesalerCodeNotRequiredStartDate, "Без код на търговеца на едро от")
    GROUP("Отчети")
    SETTING(bool, NZOKIncludeFullyPaidToXMLGrandTotal, false,
            "Таксите за напълно платени рецепти са в общата сума")
    SETTING(bool, IncludeIsFullyPaidDrugsToTotalValueOfDrugsInSpecAndShowIt, false,
            "Таксите са и в спецификациите")
    SETTING(bool, NHIF2019XMLExportEMVSData, false, "Данни от верификацията в месечния отчет")
    SETTING(QDate, NHIFXMLReportEMVSInfoStartDate, QDate(2019, 10, 1), "Данни от верификацията от")
    SETTING(bool, UseNZOKReportQntRecalc2020, false, "Преизчислявай количествата в отчета")
    SETTING(bool, NZOKUseFinOt4et1And4EqualValues, false, "Еднакви суми във финансови отчети 1 и 4")
    SETTING(bool, UseNZOKReimbVatSumCalcType2, false, "ДДС върху общата реимбурсирана сума")
    LISTED(IsNZOKDiskIncl1LevSumToPatSumOn, "Таксата от 1 лв. е в сумата на пациента")
    LISTED(IsNZOKUseMeasureNameInExportOn, "Името на мярката е в отчета")
    SETTING(bool, EnableNHIFXlsInfo, false, "Изтегляй забележките към лекарствените списъци")
    GROUP("Дати на номенклатурите")
    SETTING(QDate, NZOKInactiveAfterPrescriptionDate, CutoverDate20090601,
            "Отпаднали лекарства според датата на рецептата от")
    SETTING(QDate, NZOKInactiveDrugDiseaseAfterPrescrDate, CutoverDate20090816,
            "Отпаднали диагнози според датата на рецептата от")

    EXPERT_PAGE("Ветерани и наркотици")
    GROUP("Продажби на ветерани")
    SETTING(bool, Allow5BArtsOnlyForVetPrescr, true, "Само стоки от списъка за ветерани")
    SETTING(QString, VetArtsVetIDChar, "V", "Знак за ветерани в кода по НЗОК")
    SETTING(QString, VetArtsWarInvChar, "I", "Знак за военноинвалиди")
    SETTING(QString, VetArtsWarSuffChar, "K", "Знак за военнопострадали")
    SETTING(bool, UseAtomicMeasureForVetSales, true, "Продавай в най-малката мярка")
    SETTING(bool, UseIndependentNumberingVetAndVPIPrescr, true, "Отделна номерация за всяка категория")
    SETTING(QString, NHIF7SignBookletPrefix, "2", "Първа цифра на седемцифрените книжки")
    GROUP("Отчети за ветерани")
    SETTING(bool, NZOKShowVatIDInVeteranInvoices, false, "Номер по ДДС във фактурите")
    SETTING(bool, UseVeteranInvoiceRound2Signs, false, "Суми с два знака след запетаята във фактурите")
    SETTING(bool, FixVeteranRoundingErrorsInVat, false, "Изчислявай ДДС от крайната сума")
    SETTING(bool, cFixBrokenVATCalculations, false, "Поправяй разликите от закръгляне на ДДС")
    SETTING(bool, UseSpecDateFormattingInVetXLS, false, "Датите в таблицата са текст")
    SETTING(bool, AlwaysShowTelkInfoInVetXlsExport, false, "Данните от ТЕЛК са винаги в таблицата")
    GROUP("Наркотични вещества")
    SETTING(bool, ResetDrugSaleDocNoCounterEveryYear, false, "Номерацията започва отначало всяка година")

    EXPERT_PAGE("Стоки")
    GROUP("Редакция")
    SETTING(bool, UnlockArticlePropsWhenUserHasNoRights, false,
            "Рафт, описание и кодове се променят и без право")
    SETTING(bool, DoNotLockNZOKProducers, false, "Производителят се променя и при стоки по НЗОК")
    LISTED(GetDisableArticleNZOKActualizationAwareControls, "Заключвай данните, които НЗОК обновява")
    LISTED(IsEditArticleWithInvalidNZOKCodeAllowed, "Може да се редактира стока с невалиден код по НЗОК")
    SETTING(bool, AutoCheckNewArticleNameForExistence, false, "Показвай подобни имена при нова стока")
    SETTING(bool, AllowToDublicateNomenklatureObjectByName, false,
            "Може да има еднакви имена в номенклатурите")
    SETTING(bool, ArticleTransferUseDestinationArticleDataAsValid, false,
            "При сливане остават данните на втората стока")
    GROUP("Баркодове")
    SETTING(int, BarcodeMinLength, 7, "Най-малко цифри в баркод", Between(1, 20))
    LISTED(GetDeliveryItemBarcodeMark, "Първи знак в баркода на партида")
    GROUP("Инвентаризация")
    SETTING(bool, LetDefaultInvFoundQuantityBeZero, false, "Намереното количество започва от 0")
    LISTED(IsGenFullInvInfoProtocolOn, "Пълен протокол")
    LISTED(IsMakeInventoryAutoBackupOn, "Архивирай базата данни преди инвентаризация")

    EXPERT_PAGE("Клиенти и лични данни")
    GROUP("Клиенти")
    SETTING(bool, AllowToUseCustomerBarcodeWithSpaces, false, "Картите могат да съдържат интервали")
    SETTING(bool, UseCustomerGroupArticlesPricing, false, "Отделни цени за клиентските групи")
    SETTING(int, ClientFilesMaxSize, 5, "Най-голям файл към клиент", "MB", Between(1, 1024))
    GROUP("Лични данни")
    SETTING(bool, EnableGDPRDataCheck, true, "Проверявай за клиенти без съгласие")
    SETTING(int, GDPRDataCheckIntervalInSec, 10800, "Проверка на всеки", "сек.", Between(60, 604800))
    SETTING(QString, GDPRAgreementFileName, "GDPRAgreement.rtf", "Файл на декларацията")
    GROUP("Отчет към ИАЛ")
    SETTING(bool, EnableSESPADataCheck, true, "Проверявай за неизпратени данни")
    SETTING(int, SESPADataCheckIntervalInSec, 10800, "Проверка на всеки", "сек.", Between(60, 604800))

    EXPERT_PAGE("Заявки")
    GROUP("Заявки към доставчици")
    SETTING(bool, UseGeneralQuantityLeftInOrders, false, "Наличността включва всички видове доставки")
    SETTING(bool, ShowSupplierPriceLists, false, "Ценови листи на доставчиците")
    SETTING(bool, UseAutoTransferQuantitiesInOrders, true, "Отчитай и прехвърлените количества")
    SETTING(bool, GetDateAndTimeInOrdersSelectFromDB, false,
            "Периодът на продажбите е общ за работните станции")
    SETTING(bool, GetDateAndTimeInAutomaticOrdersSelectFromDB, false, "Общ период и при автоматичните заявки")
    SETTING(bool, GetSameDateAndTimeInAllOrdersSelectFromDB, false, "Един и същ период във всички заявки")
    SETTING(int, ArticleOrvelUpdateDaysInterval, 1, "Обновявай каталога на веригата на всеки", "дни",
            Between(0, 365))
    SETTING(int, ArticleSupplierUpdateDaysInterval, 1, "Обновявай каталозите на доставчиците на всеки", "дни",
            Between(0, 365))
    GROUP("Разделяне на заявката")
    SETTING(bool, SplitAutoOrder, false, "Разделяй заявката")
    SETTING(int, AutoOrderSplitQuantity, 0, "Макс. брой позиции", Between(0, 100000))
    SETTING(double, AutoOrderSplitAmount, 0, "Макс. стойност", "лв.", Between(0, 10000000))
    GROUP("Електронен обмен")
    SETTING(QString, EDIBuyerGLN, "", "GLN на купувача")
    SETTING(QString, EDIDeliveryPointGLN, "", "GLN на мястото на доставка")
    GROUP("Централна услуга на дистрибутора с описания на стоки")
    SETTING(QString, ArticleDescriptionAddress, "", "Адрес на услугата")
    SETTING(QString, ArticleDescriptionUserName, "", "Потребител")
    SETTING(TSecret, ArticleDescriptionPassword, TSecret("K#mipor3"), "Парола")

    EXPERT_PAGE("Верига")
    GROUP("Централен склад")
    SETTING(bool, EnableCentralStoreQuantityInOrders, false, "Показвай наличност от Централен склад в заявка")
    SETTING(int, CentralStorePharmID, 0, "Код на обект - централен склад", Between(0, 999999999))
    SETTING(bool, EnableCentralStoreOrderClient, false, "Аптеката заявява от централния склад")
    SETTING(bool, EnableCentralStoreMode, false, "Тази аптека е централен склад")
    SETTING(QString, QuantityCheckServicePort, "8080", "Порт на услугите на веригата", Between(1, 65535))
    SETTING(bool, UseOvCentralWSAvailOnlineCheck, false, "Проверявай наличностите винаги онлайн")
    GROUP("Заявки на други обекти")
    SETTING(QString, OrderChainObjectName, "", "Име на обекта")
    SETTING(bool, OrderChainObjectExportEnabled, false, "Изнасяй данни за другите обекти")
    SETTING(bool, OrderChainObjectImportEnabled, false, "Приемай данни от другите обекти")
    SETTING(int, ChainOrderSalesDaysPeriod, 60, "Продажби за последните", "дни", Between(1, 3650))
    SETTING(QString, QuarnelOrderTvnCallParams,
            "-user Управител -o[$DEL_TYPE$] [$ORDER_FILE$] -lid [$PH_CODE$] -lpass [$PH_PASS$]",
            "Параметри при стартиране за друг обект")

    EXPERT_PAGE("Партньорски програми")
    GROUP("Pfizer")
    SETTING(bool, HasPfizerContractNew, false, "Аптеката участва")
    SETTING(QString, PfizerServerPrefixNew, "", "Адрес на услугата")
    SETTING(QString, PfizerUserNameNew, "", "Потребител")
    SETTING(TSecret, PfizerPasswordNew, TSecret(), "Парола")
    SETTING(TSecret, PfizerAPICodeNew, TSecret(), "Код за достъп")
    GROUP("Pfizer, стара програма")
    SETTING(bool, HasPfizerContract, false, "Аптеката участва")
    SETTING(QString, PfizerServerAddress, "pfizer.quarnel.example", "Адрес на сървъра")
    SETTING(QString, PfizerPharmacyCode, "0", "Код на аптеката")
    SETTING(QString, PfizerPharmacyChainCode, "0", "Код на веригата")
    SETTING(TSecret, PfizerPharmacyPass, TSecret(), "Парола")
    GROUP("Merz")
    SETTING(bool, HasMerzContractNew, false, "Аптеката участва")
    SETTING(QString, MerzServerPrefixNew, "", "Адрес на услугата")
    SETTING(QString, MerzUserNameNew, "", "Потребител")
    SETTING(TSecret, MerzPasswordNew, TSecret(), "Парола")
    SETTING(TSecret, MerzAPICodeNew, TSecret(), "Код за достъп")
    GROUP("Единни номенклатури (UPL)")
    SETTING(bool, UPLIsActive, false, "Номенклатурите са в менюто")
    SETTING(QString, UPLServerURLPrefix, "", "Адрес на услугата")
    SETTING(QString, UPLUserName, "", "Потребител")
    SETTING(TSecret, UPLPassword, TSecret(), "Парола")
    SETTING(TSecret, UPLApiCode, TSecret(), "Код за достъп")
    GROUP("Аптечен робот")
    SETTING(bool, GollmannLinkActive, false, "Връзката с робота е включена")
    SETTING(QString, GollmannLinkBaseURL, "", "Адрес на робота")
    SETTING(QString, GollmannLinkShelfs, "", "Рафтове на робота")

    EXPERT_PAGE("Верификация и е-услуги")
    GROUP("Верификация на лекарства")
    SETTING(bool, EMVSVerifyGeneral, true, "Верификацията е включена")
    SETTING(bool, EMVSVerifyDeliveries, false, "Доставки")
    SETTING(bool, EMVSVerifySales, true, "Продажби")
    SETTING(bool, EMVSVerifySaleCors, true, "Корекции на продажби")
    SETTING(bool, EMVSVerifyInvCors, true, "Разходни документи")
    SETTING(bool, EMVSVerifyPrescrCalc, true, "Калкулатори за рецепти")
    SETTING(QString, EMVSAuthServerURL, "", "Адрес за вход")
    SETTING(QString, EMVSBaseURL, "", "Адрес на услугата")
    SETTING(int, EMVSOfflineBulkProcessTimeout, 300000, "Изчаквай групова обработка до", "мсек.",
            Between(1000, 3600000))
    GROUP("Баркод скенер")
    SETTING(bool, EMVSKeyScanCheck, true, "Разпознавай кодовете от скенера по клавишите")
    SETTING(bool, EMVSFixCyrChars2, false, "Поправяй кирилските букви според подредбата")
    SETTING(bool, EMVSAutoChangeKbdLayout, false, "Превключвай клавиатурата при сканиране")
    GROUP("Шлюз")
    SETTING(bool, TVNConnectUseRemoteServer, false, "Шлюзът е на друг компютър")
    SETTING(QString, TVNConnectServer, "", "Компютър (с https:// отпред връзката е защитена)")
    SETTING(int, TVNConnectServicePort, 8090, "Порт", Between(1, 65535))
    SETTING(QString, TVNConnectUserName, "@qzApiLoginQa", "Потребител")
    SETTING(TSecret, TVNConnectPassword, TSecret("@kqLmGateKey9v3z40716253b"), "Парола")
    SETTING(TSecret, TVNConnectUpdatePassword, TSecret("QWENT804mk217#"), "Парола на актуализациите")
    GROUP("Услуги на НЗОК")
    SETTING(QString, NhifServicesAddress, "https://pis.nhif.example/ws/PISService", "Адрес на услугата")
    SETTING(int, NhifServicesTimeout, 60, "Изчаквай връзка до", "сек.", Between(60, 3600))
    SETTING(int, NhifServicesReadTimeout, 300, "Изчаквай отговор до", "сек.", Between(60, 3600))
    SETTING(bool, NhifServicesUseRemoteServer, false, "Подписва друг компютър")
    SETTING(QString, NhifServicesServer, "", "Компютър")
    SETTING(bool, NHIFUseEPKDiagnosesCheck, false, "Проверявай диагнозите в електронната книжка")

    EXPERT_PAGE("Поддръжка")
    GROUP("Архивиране")
    SETTING(bool, EnableScheduledBackups, false, "Работните станции архивират по график")
    SETTING(bool, RequireDatabaseArchive, false, "Архивът на базата данни е задължителен")
    SETTING(int, DatabaseArchiveMaxAgeInDays, 7, "Последният архив е най-много отпреди", "дни",
            Between(1, 365))
    GROUP("Проверка на базата данни")
    SETTING(int, RecoveryCheckDiff, 10, "Предупреждавай при липса на", "документа", Between(1, 100000))
    SETTING(int, PrescriptionBlankFormItemsCountBeforeSettingScrollVisible, 10,
            "Бланки в прозореца за избор без превъртане", Between(1, 100))
    SETTING(bool, ShowCashBookInMenu, true, "Касовата книга е в менюто")
    GROUP("Обновяване")
    LISTED(GetChainHttpFolderURL, "Папка на веригата")
    LISTED(GetWhatsNewBaseURL, "Адрес на новините")
    SETTING(QString, ClaimsIdentification, "", "Идентификация за онлайн рекламации")
    SETTING(TSecret, ClaimsSecurity, TSecret(), "Ключ за онлайн рекламации")
    SETTING(QString, cAutoPatcherUpdatesUrl, "https://update.quarnel.example/m/x/updates/tvn2autopatcher/",
            "Папка с обновяванията")
    SETTING(TSecret, cAutoPatcherUpdatesPass, TSecret("QWENT804mk217#"), "Парола на архивите")
    GROUP("Вградени потребители")
    SETTING(TSecret, AdminPassword, {}, "Парола за административните функции")
    SETTING(TSecret, N18AuditorPassword, {}, "Парола на одитора по Наредба Н-18")

    // The figures of the formula for the number of prescriptions; it has a window of its own.
    PUBLISHED(int, NZOKBMFOne, 0)
    PUBLISHED(int, NZOKBMFOneAndHalf, 1)
    PUBLISHED(int, NZOKBMFHalf, 0)
    PUBLISHED(double, NZOKWorkTime, 8)
    PUBLISHED(double, NZOKWorkDays, 11)
    PUBLISHED(double, NZOKSPOROP, 6)
    PUBLISHED(double, NZOKSPOP, 3)

    // What the program itself remembers.
    HIDDEN_COLUMN(int, VER_MAJOR)
    HIDDEN_COLUMN(int, VER_MINOR)
    HIDDEN_COLUMN(int, VER_RELEASE)
    HIDDEN_COLUMN(int, VER_BUILD)
    PUBLISHED(QDateTime, NZOKLastUpdateDrugs)
    PUBLISHED(QDateTime, NZOKLastUpdateDrugDisease)
    PUBLISHED(QDateTime, NZOKLastUpdateDisease)
    PUBLISHED(QDateTime, NZOKLastUpdateDrugPrescription)
    PUBLISHED(QDateTime, NZOKLastUpdateDrugAge)
    PUBLISHED(QDateTime, NZOKLastUpdateStickers)
    PUBLISHED(QDate, NZOKVoidPeriodStart) // of the last list of people without health insurance
    PUBLISHED(QDate, NZOKVoidPeriodEnd)
    PUBLISHED(QDateTime, LastArticleOrvelUpdateDate)

public:
    TAppGeneralOptions(); // loads the settings
    ~TAppGeneralOptions() override;

    TVATLevels VATLevels;
    TArticlesMarkSigns ArticlesMarkSigns;
    TGeneralOptionsPharmWorkingModeSettings WorkingMode;

    // Reads everything anew from the database; what was changed here and not saved is gone.
    void Load();
    void Save();

    bool Execute(); // shows the window; true when the user confirmed

    // The port of the distributor's order server. The first question stores one that suits the server's
    // address, so it is asked only where the port is needed.
    int ListenerPort() const;

    void ReloadNZOKNextExportNo();
    void ReloadNZOKUpdateDates();

    EPriceSource PriceSource(bool OfFund) const
    {
        return EPriceSource(OfFund ? AD_NZOK_PRICE_SOURCE() : AD_PRICE_SOURCE());
    }
    bool IsEMVSVerifyDeliveriesOn() const { return EMVSVerifyGeneral() && EMVSVerifyDeliveries(); }
    bool IsEMVSVerifySalesOn() const { return EMVSVerifyGeneral() && EMVSVerifySales(); }
    bool IsEMVSVerifySaleCorsOn() const { return EMVSVerifyGeneral() && EMVSVerifySaleCors(); }
    bool IsEMVSVerifyInvCorsOn() const { return EMVSVerifyGeneral() && EMVSVerifyInvCors(); }
    bool IsEMVSVerifyPrescrCalcOn() const { return EMVSVerifyGeneral() && EMVSVerifyPrescrCalc(); }

    // What the fund pays for serving a fully paid prescription on that day.
    Currency GetNHIFBonusAmountForDate(bool Protocol, QDate Date) const;
    Currency GetNHIFBonusAmount(QDate Date) const { return GetNHIFBonusAmountForDate(false, Date); }

    // How many prescriptions the pharmacists can still serve in the half-month that holds the moment.
    int GetNZOKRecipesLeft(const QDateTime& Moment) const;

private:
    template <typename T, typename... TWords>
    bool List(const TEnvVar<T>& Variable, const char* Caption, const TWords&... Words)
    {
        TSetting& Setting = NewSetting(Variable.Name(), Caption);
        Setting.Read = [&Variable] { return QVariant::fromValue(Variable()); };
        Setting.Write = [&Variable](const QVariant& Value) { Variable.Write(Value.value<T>()); };
        (Setting.Add(Words), ...);
        return true;
    }
    bool KeepInColumn(const char* Name);

    void LoadCompanyData();
    void LoadFundOffice();
    void SaveFundOffice();
    void LoadNamedSettings(const QStringList& Names);
    QStringList NamedSettings() const;
    const char* SubstituteOf(const QString& Name) const;
    void SaveCompanyData(const QStringList& Columns);

    QVariantMap FDefaults;
    QVariantMap FStored; // as last read or written
};

// Made after the login.
extern TAppGeneralOptions* GeneralOptions;

// Does the central server of a chain keep the master data? Changes are then requested of it.
inline bool IsVirelanMode()
{
    return GeneralOptions && GeneralOptions->WorkingMode.UseVirelan();
}
