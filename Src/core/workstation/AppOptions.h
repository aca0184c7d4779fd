#pragma once

#include "Library/settings/DVOptions.h"
#include "Platform/settings/Secret.h"
#include "Src/core/workstation/AppAdvancedOptions.h"
#include "Src/core/workstation/Colors.h"

inline OneOf BaudRates()
{
    TKeyItems Items;
    for (int Rate : {1200, 2400, 4800, 9600, 19200, 38400, 57600, 115200})
        Items.push_back({QString::number(Rate), Rate});
    return Items;
}

inline OneOf PaperWidths()
{
    return {"тясна", "средна", "широка", "най-широка"};
}

// The settings of this workstation. They live in the registry, or in the file that "-s" names; every saving
// leaves a copy in the user's folder, from which they can be brought back.
//
//     TAppOptionsOwner Options = OpenAppOptions(IniFile); // once, before the database is connected
//     if (AppOptions->IsCashRegisterConnected()) ...
class TAppOptions : public TDVOptions, public TSettingTable {
    Q_OBJECT

    PAGE("База данни")
    GROUP("Връзка")
    SETTING(QString, DatabaseHostName, "", "Сървър (празно = този компютър)")
    SETTING(QString, DatabaseFolder, "", "Папка на базата данни на сървъра")
    SETTING(bool, UseLocalIfServer, false, "Отваряй файла направо, когато базата данни е на този компютър")
    SETTING(QString, DatabaseUser, "SYSDBA", "Потребител на базата данни")
    SETTING(TSecret, DatabasePassword, TSecret("Plov7Drun"), "Парола")
    GROUP("Архив")
    SETTING(QString, BackupDir, "", "Папка за архиви", TEntry::Folder)
    SETTING(int, AutoBackupDayInterval, 1, "Архивирай при изход на всеки", "дни", Between(0, 365))
    SETTING(bool, UseNZOKUpdateBackupConfirmation, true, "Предлагай архив преди актуализация по НЗОК")
    SETTING(bool, UseRecoveryCheck, true, "Проверявай дали базата данни не е стара")
    SETTING(int, RecoveryCheckInterval, 120000, "Проверка на всеки", "мсек.", Between(1000, 86400000))

    PAGE("Фискално устройство")
    GROUP("Връзка")
    SETTING(bool, N18FiscalDeviceConnected, false, "Свързано е фискално устройство по Наредба Н-18")
    SETTING(int, N18FDDeviceType, 0, "Устройство", Between(0, 6))
    SETTING(int, N18FDComPort, 1, "Сериен порт COM", Between(1, 255))
    SETTING(int, N18FDCOMBaudRate, 115200, "Скорост", BaudRates())
    SETTING(int, N18WorkStationID, 0, "Работно място", Between(0, 999999999))
    SETTING(int, N18FDPaperIndex, 0, "Ширина на лентата", PaperWidths())
    SETTING(bool, N18FDUseSingleComConnection, true, "Портът остава отворен между командите")
    SETTING(int, N18FDSleepCommandCount, 0, "Проверки на състоянието между командите", Between(0, 100))
    GROUP("Плащания")
    SETTING(bool, N18FDUseCashRegNZOKPaymentTicket, true, "Сумата на НЗОК е отделно плащане в бележката")
    SETTING(int, N18FDCashRegisterNZOKPaymentType, 4, "Плащане от НЗОК", Between(0, 19))
    SETTING(int, N18FDVaucherTicketPaymentType, 1, "Плащане с ваучер", Between(0, 255))
    SETTING(int, N18OverrideEltradeCardPaymentNumber, 0,
            "Eltrade: номер на плащане с карта (0 = без промяна)", Between(0, 255))
    SETTING(int, N18OverrideZekaCardPaymentNumber, 0, "Tremol: номер на плащане с карта (0 = без промяна)",
            Between(0, 255))
    GROUP("Особености")
    SETTING(bool, N18UseArticleNameInSLine, false, "Име на стоката в реда за продажба")
    SETTING(bool, N18UseDaisyDateTimeFormat2, false, "Daisy: датата на часовника е с точки")
    SETTING(bool, UseN18FDCommForNonSupto, false, "Ползвай устройството и извън режим СУПТО")
    SETTING(bool, N18LogFPCommands, false, "Записвай командите в дневник")
    SETTING(bool, N18LogFPCommandsExt, false, "Записвай и обмена с устройството")

    PAGE("Касова бележка")
    GROUP("Печат")
    SETTING(bool, IsCashRegisterConnected, false, "Свързан е касов апарат")
    SETTING(bool, PrintInvoicesOnCashRegister, false, "Фактурите се печатат на касовия апарат")
    SETTING(bool, PrintTexts, false, "Свободни текстове в бележката")
    SETTING(bool, ShowDocNoInTickets, false, "Номер на документа в бележката")
    SETTING(bool, PrintNZOKTicket, false, "Отделна бележка за сумата на НЗОК")
    SETTING(bool, AllowPrescDefaulPrices, false, "Рецепти: цена по подразбиране в бележката")

    PAGE("Стар касов апарат")
    GROUP("Апарат")
    SETTING(int, CashRegisterType, 0, "Модел",
            OneOf({"Zeka / Карат", "Datecs (MP500); Елка 752; Samsung ER250", "Eltrade Елка 803/053",
                   "Фискален принтер на Datecs", "Елка (Електрон)", "Eltrade Samsung, Epson фиск.принтер",
                   "Daisy Micro; Daisy Expert; ProfiPrint; FX1200", "Елка 2000 (Оргтехника)"}))
    SETTING(QString, CashRegisterSN, "", "Сериен номер за драйвера")
    SETTING(QString, CashRegisterSN1, "", "Сериен номер на касовия апарат")
    SETTING(int, COMPort, 1, "Сериен порт COM", Between(1, 255))
    SETTING(int, COMBaudRate, 9600, "Скорост", BaudRates())
    SETTING(int, CashRegisterPaperIndex, 0, "Ширина на лентата", PaperWidths())
    SETTING(int, CashRegisterPaperWidthFix, 0, "По-малко знаци на ред", Between(0, 100))
    SETTING(int, CashRegisterPaperWidthPosFix, 0, "Повече знаци на ред", Between(0, 100))
    SETTING(int, NextTicketDelay, 0, "Пауза преди следващата бележка", "сек.", Between(0, 600))
    GROUP("Драйвер")
    SETTING(bool, UseExternalDriver, false, "Печатай с външен драйвер")
    SETTING(QString, ExternalDriver, "", "Програма на драйвера", TEntry::File)
    SETTING(QString, TicketFilePath, "", "Папка за касови бележки", TEntry::Folder)
    SETTING(TSecret, FP3530OperatorPassword, TSecret("7316"), "Datecs FP3530: парола на оператора")
    GROUP("Номера на плащанията (0 = без промяна)")
    SETTING(bool, UseCashRegNZOKPaymentTicket, false, "Сумата на НЗОК е отделно плащане в бележката")
    SETTING(int, CashRegNZOKPaymentTypeID, 4, "Плащане от НЗОК", Between(0, 255))
    SETTING(int, VaucherTickerPaymentType, 0, "Плащане с ваучер", Between(0, 255))
    SETTING(int, DefaultCardPaymentIdForNewTypePayments, 2, "Нови видове плащания се отчитат като",
            Between(0, 255))
    SETTING(bool, OverrideDatecsCardPayment, false, "Datecs: собствен номер на плащане с карта")
    SETTING(int, OverrideDatecsCardPaymentNum, 0, "Datecs: номер на плащане с карта", Between(0, 255))
    SETTING(int, OverrideDatecsNZOKPaymentNum, 0, "Datecs: номер на плащане от НЗОК", Between(0, 255))
    SETTING(int, OverrideZekaCardPaymentNum, 0, "Карат: номер на плащане с карта", Between(0, 255))
    SETTING(int, OverrideZekaNZOKPaymentNum, 0, "Карат: номер на плащане от НЗОК", Between(0, 255))
    GROUP("Протокол")
    SETTING(int, NumberOfPrefixRowsForDatecsCaimp, 0, "Datecs: празни редове преди бележката",
            Between(0, 100))
    SETTING(bool, FDPrintUnitSalePrice, false, "Datecs: ред с единичната цена")
    SETTING(bool, ChangeSystemDecSepForEltrade, false, "Eltrade: точка вместо запетая в числата")
    SETTING(bool, IsEltradeElkaMikro, false, "Eltrade: интервал пред коментарите")

    PAGE("Директни продажби")
    GROUP("Начин на работа")
    SETTING(int, DirectSaleType, 0, "Вид продажба",
            OneOf({"автоматични партиди, веднага", "автоматични партиди", "ръчен избор на партиди",
                   "само с клавиатура"}))
    SETTING(bool, UseParcelsWhichExpirationDateIsEarliestInDirectSale, false,
            "Първо партидите с най-кратък срок")
    SETTING(int, SaleAutoSaveIntervalInSeconds, 120, "Пази незавършените документи на всеки", "сек.",
            Between(5, 3600))
    SETTING(bool, ShowRestoInDOSSales, false, "Показвай рестото при продажба с клавиатура")
    SETTING(bool, ShowPrescriptionNoOnConfirm, false, "Показвай номера след потвърждаване")
    SETTING(int, PrescriptionNoAutoCloseDelay, 0, "Номерът се скрива след (0 = с клавиш)", "сек.",
            Between(0, 600))
    GROUP("Стоки")
    SETTING(bool, ShowArticleShelfF1SaleEditDlg, false, "Рафт при избор на стока")
    SETTING(bool, ShowArticleAdditionalInfoF1SaleEditDlg, false, "Допълнителна информация при избор на стока")
    SETTING(bool, DisplayAvailQInDirectSaleAndDrugSaleWithDelimitter, false, "Наличност като опаковки/бройки")
    SETTING(bool, ShowDeliveryNoInSaleQntDistribDialog, false, "Номер на доставката при избор на партиди")
    SETTING(bool, IlluminateSaleItemInDridWhenMeasureFactorIsNot1, false, "Отбелязвай редовете в друга мярка")
    SETTING(bool, DoNotShowWithPrescrOnlyWarning, false, "Без предупреждение за лекарство по рецепта")
    SETTING(bool, AllowDIBC, false, "Баркодове на партиди")
    SETTING(bool, DenyNewBarcodeAssignment, false, "Без добавяне на непознати баркодове към стоки")
    GROUP("Клиенти и отстъпки")
    SETTING(bool, AllowSettingDirectSaleDiscountToBuyPrice, false, "Отстъпка до доставната цена")
    SETTING(bool, ShowVetBookletNoInCustomSelDirSale, false, "Номер на книжката при избор на клиент")
    SETTING(int, CustomerStatisticsCheckPeriod, 30, "Покупки на клиента за последните", "дни",
            Between(1, 3650))
    SETTING(int, PopUpFrameColor, clInfoBk, "Цвят на известията", TEntry::Color)
    GROUP("Ветерани")
    SETTING(bool, DisablePosTOForVeteranSale, false, "Без отстъпки по редове")
    SETTING(bool, CheckVeteranArticleGenerica, false, "Проверявай генеричното име на лекарството")
    SETTING(bool, WarnForEmptyArtGenericaInVeteranPresc, false, "Предупреждавай за липсващо генерично име")
    SETTING(bool, CheckForMoreThan3PrescToVeteran, false, "Предупреждавай за повече от три рецепти")
    GROUP("Фактури")
    SETTING(int, NumberOfCopiesOfDirectSaleInvoice, 0, "Допълнителни копия на фактурата", Between(0, 20))
    GROUP("Наркотични вещества")
    SETTING(bool, ShowArticleShelfF1SaleDrugEditDlg, false, "Рафт при избор на стока")
    SETTING(bool, ShowArticleAdditionalInfoF1SaleDrugEditDlg, false,
            "Допълнителна информация при избор на стока")

    PAGE("Рецепти")
    GROUP("Бланки")
    SETTING(int, PrescriptionPrinterType, 0, "Принтер",
            OneOf({"матричен принтер - двете бланки се отпечатват на веднъж",
                   "мастилено-струен - бланките се разделят и отпечатват на два пъти"}))
    SETTING(QString, PrescriptionPrinterName, "", "Принтер за рецепти", TEntry::Printer)
    GROUP("Изпълнение")
    SETTING(bool, AllowPrescStickerChange, false, "Стикерът на партидата може да се променя")
    SETTING(bool, UseDefNZOKDiscountAfterKey, false, "Отстъпката на стоката се въвежда с клавиш")
    SETTING(double, SaleNZOKBuyPriceTotalKoef, 1, "Коефициент за сумата по доставни цени",
            Between(0.0001, 1000))
    SETTING(bool, ShowColorForChronicPrescrPart, false, "Частите на тройните рецепти са в различен цвят")
    GROUP("Калкулатор")
    SETTING(bool, EnableRCDisplay, false, "Калкулаторът за цени по НЗОК е в менюто")
    SETTING(bool, UseUncommittedPrescriptions, false, "Пази изчислените рецепти като непотвърдени")
    SETTING(bool, AlwaysPrintTicketInCalculator2, false, "Винаги печатай касова бележка")
    SETTING(bool, AllowPrescrCalcBarcodeSelection, false, "Избор на стока по баркод")
    GROUP("Верификация")
    SETTING(QString, EMVSClientID, "", "Идентификатор")
    SETTING(TSecret, EMVSClientSecret, TSecret(), "Парола")
    SETTING(bool, EMVSUseRealtimeCheck, true, "Проверявай сканираните опаковки веднага")

    PAGE("Доставки")
    GROUP("Избор на стока")
    SETTING(bool, ShowArticleShelfF1DeliveryEditDlg, false, "Рафт")
    SETTING(bool, ShowArticleAdditionalInfoF1DeliveryEditDlg, false, "Допълнителна информация")
    SETTING(bool, ShowBarcodesInDeliveryArticleF1, false, "Баркодове")
    GROUP("Редове")
    SETTING(bool, ShowArticleGroupInsteadOfBasePriceInDeliveryEdit, false,
            "Група на стоката вместо основна цена")
    SETTING(bool, ShowArticleQuantityLeftInDeliveryEdit, false, "Наличност на стоката")
    SETTING(bool, ShowBeforeLastArticlePricesInDelivery, false, "Цените и от предпоследната доставка")
    SETTING(bool, MarkDeliveryArticlesWithDefaultGroup, false, "Отбелязвай стоките без определена група")
    SETTING(int, MarkDeliveryItemsWithShortExpiryDate, 0, "Отбелязвай срок на годност под (0 = не)", "дни",
            Between(0, 3650))
    SETTING(bool, DeliveryPaymentTypeMustBeBankWhenDelayed, false, "Отложеното плащане е само по банков път")
    GROUP("Автоматична доставка")
    SETTING(bool, UseAutoDelExtPricingInfo, false, "Показвай как е получена цената")
    SETTING(bool, MarkAutoDelBuyPriceDiff, false, "Отбелязвай разлика в доставната цена")
    SETTING(bool, MarkAutoDelSalePriceDiff, false, "Отбелязвай разлика в продажната цена")
    SETTING(double, MinAutoDelBuyPriceDiff, 0, "Разлика над", "лв.", Between(0, 100000))
    SETTING(bool, EnableAutoDeliverySalePriceChanges, false,
            "Бутон за промяна на цените на наличните партиди")
    GROUP("Разходни документи")
    SETTING(int, InvCorMaxDaysForEditing, 30, "Могат да се редактират до (0 = без ограничение)", "дни",
            Between(0, 3650))
    SETTING(bool, UseSupplierUnitPriceInDischargeExports, false, "Експортът е с цената на доставчика")
    SETTING(bool, UseExtendedDischargePreview, false, "Разширен печат")

    PAGE("Заявки")
    GROUP("Добавяне на стоки")
    SETTING(int, DeliveryOrderArticleInsertMode, 1, "Избор на стоки", OneOf({"по една", "няколко наведнъж"}))
    SETTING(bool, ShowArticleGroupAndProducerWhileChoosingArticleInDeliveryOrder, false,
            "Група и производител при избора")
    SETTING(bool, DontShowDelOrderAddMultipleArticleConfirmMessages, false,
            "Без въпрос, когато стоката вече е в заявката")
    SETTING(int, DelOrderAddMultipleArticleDeniedDefActionAsInt, 0, "Тогава количеството",
            OneOf({"се добавя", "се заменя", "остава"}))
    SETTING(bool, UseVetArtsOrderAutoGen, true, "Включвай стоките за ветерани")
    SETTING(int, MarkOrderItemsWithQuantityLeft, 0, "Отбелязвай стоки с наличност от (0 = не)",
            Between(0, 1000000))
    SETTING(bool, AutoOrderMarkArticlesWithSoonerExpiryDate, false,
            "Отбелязвай стоки с кратък срок на годност")
    SETTING(int, AutoOrderArticleIsWithExpiryDateWhenUnderOrEqualInDays, 180, "Кратък е срокът до", "дни",
            Between(0, 3650))
    GROUP("Доставчици")
    SETTING(bool, AllowInnerSupplierReordering, false, "Вътрешният доставчик може да не е първи")
    SETTING(bool, UseExtOrderPriceComparison, false, "Сравнявай цените за свободна продажба и НЗОК")
    SETTING(int, CentralOrderExportFileSupplierID, 0, "Централна заявка с кодовете на доставчик (0 = не)",
            Between(0, 999999999))
    SETTING(bool, CentralOrderUseExtendedExportData, false, "Централна заявка с имена и кодове по НЗОК")
    GROUP("Запазване")
    SETTING(bool, DoDeliveryOrderAutoRecoverFile, true, "Пази незавършената заявка")
    SETTING(int, AutoOrderSaveItemsTimerIntervalInSeconds, 60, "Пази интернет заявката на всеки", "сек.",
            Between(5, 3600))
    GROUP("Връзка със сървъра за заявки")
    SETTING(int, TCPClientConnTimeOut, 10000, "Свързване", "мсек.", Between(100, 600000))
    SETTING(int, TCPClientCommonReadTimeOut, 30000, "Отговор", "мсек.", Between(100, 600000))
    SETTING(int, TCPClientRabatReadTimeOut, 60000, "Отговор за рабати", "мсек.", Between(100, 600000))
    SETTING(int, TCPClientArticleOrvelReadTimeOut, 120000, "Изтегляне на каталога", "мсек.",
            Between(100, 3600000))
    SETTING(int, TcpMaxConnAttsCount, 10, "Опити за връзка", Between(1, 1000))
    SETTING(int, TcpConnAttsSleepInt, 1000, "Пауза между опитите", "мсек.", Between(1, 600000))
    SETTING(int, TcpMaxStsCodeRfrshAttsCount, 3, "Опити за състоянието на заявката", Between(1, 1000))
    SETTING(int, TcpStsCodeRfrshAttsSleepInt, 15000, "Пауза между тях", "мсек.", Between(1, 600000))

    PAGE("Справки и печат")
    GROUP("Печат")
    SETTING(bool, PrintToMatrixPrinter, false, "Справките се печатат на матричен принтер")
    SETTING(int, ZoomLevelOnNzokStatusReportPreview, 100, "Мащаб на отчета за състоянието", "%",
            Between(10, 500))
    SETTING(bool, DoNotCheckForExcelInstallVetExport, false, "Таблицата за ветерани се прави без Excel")
    GROUP("Етикети с баркод")
    SETTING(int, LabelPrinterComPort, 0, "Принтер за етикети на порт COM (0 = няма)", Between(0, 255))
    SETTING(int, LabelPrinterBaudRate, 9600, "Скорост", BaudRates())
    SETTING(QString, LabelPrinterName, "", "Друг принтер (празно = програмата за етикети)", TEntry::Printer)

    PAGE("Изглед")
    GROUP("Прозорци")
    SETTING(QString, MessageFontName, "", "Шрифт на съобщенията", TEntry::Font)
    SETTING(int, MessageFontSize, 9, "Размер", "pt", Between(6, 36))
    SETTING(double, FormScallingFactor, 1, "Увеличение на буквите (1,3 = 130 %)", "пъти", Between(0.5, 4))
    SETTING(double, GridFontSize, 0, "Шрифт на таблиците (0 = като останалия)", "pt", Between(0, 36))
    GROUP("Фон на главния прозорец")
    SETTING(bool, UseBackgroundPicture, false, "Показвай картина")
    SETTING(QString, BackgroundPicture, "", "Картина", TEntry::File)
    SETTING(int, PictureDisplayType, 0, "Разположение", OneOf({"разтеглена", "в средата"}))

    PAGE("Админ")
    GROUP("Стартиране")
    SETTING(bool, AllowMultipleInstance, false, "Програмата може да се отваря повече от веднъж")
    SETTING(bool, CloseApplicationAfterExternalCall, false, "Затваряй я след работа за друга програма")
    SETTING(int, RUDMode, 0, "Партньорски вариант", Between(0, 999999))
    GROUP("Проверки")
    SETTING(bool, EnableNewsCheck, true, "Новини")
    SETTING(bool, CheckAutomaticallyForANewReleasedVersion, true, "Нова версия")
    SETTING(bool, CheckAutomaticallyForANewPatch, true, "Обновявания")
    SETTING(bool, EnableAutoNZOKUnAppliedActualizationsChecker, true, "Актуализации по НЗОК")
    SETTING(bool, CheckAutomaticallyForSespaReportData, false, "Неизпратени данни към ИАЛ")
    GROUP("Аптечен робот")
    SETTING(int, GollmannDefaultDestNumber, 0, "Изход на робота за този компютър", Between(0, 999))

    // What the program itself remembers.
    PUBLISHED(QString, LastLoginName)
    PUBLISHED(QDate, LastAutoBackupDate)
    PUBLISHED(int, AutomaticOrderFileNo)  // order files sent
    PUBLISHED(int, AutoOrderFilesCheckNo) // delivery files awaited

    PUBLISHED_OBJECT(TAppAdvancedOptions, AdvancedOptions)

public:
    TAppOptions(TRegistryRoot RootKey, const QString& RegistryPath, const QString& IniFileName);
    ~TAppOptions() override;

    bool IsLocalDatabaseHost() const { return IsLocalHost(DatabaseHostName()); }
    QString GetDatabasePath() const
    {
        return MakeDatabasePath(DatabaseHostName(), DatabaseFolder(), UseLocalIfServer());
    }
    static QString MakeDatabasePath(const QString& Host, QString Folder, bool UseLocal);

    // The folders have no separator at the end. What the
    // program exchanges with others lies beside its own folder.
    static QString ProgramFolder();
    static QString ReportsFolder() { return Beside("reports"); }
    static QString OrdersFolder() { return Beside("Zaqvki"); }
    static QString NZOKUpdatesFolder() { return Beside("NZOK_Updates"); }
    QString BackupFolder() const { return BackupDir().isEmpty() ? Beside("backup") : BackupDir(); }

    void SaveWithBackup();

    // Whether the settings are lost and only their copy is
    // left. The user decides; after that he isn't asked again.
    bool IsRestoreOffered() const;
    void RestoreFromBackup();
    static void MarkRestoreChecked();

    void TakeEffect(); // called after they have changed

    inline static decltype(DialogClass) NewDialog; // Src/settings fills it

signals:
    void Changed();

protected:
    void ReadCustomSettings(const TSettings& Store) override;

private:
    static bool IsLocalHost(const QString& Host);
    static QString Beside(const QString& Folder);

    QVariantMap FDefaults;
};

using TAppOptionsOwner = std::unique_ptr<TAppOptions, TOptionsSaver>;

// The settings live in the file that "-s" names, or without one in the registry.
TAppOptionsOwner OpenAppOptions(const QString& IniFileName = {});

extern TAppOptions* AppOptions;
