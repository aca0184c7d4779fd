#include "Src/main-window/menu/MainMenu.h"

#include "Platform/forms/HeldTimers.h"
#include "Src/back-office/BackOffice.h"
#include "Src/chain/orders/ChainOrders.h"
#include "Src/core/CutoverDates.h"
#include "Src/core/database/DatabaseBackup.h"
#include "Src/customers/Customers.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/fiscal/Fiscal.h"
#include "Src/fiscal/users/AdminPassword.h"
#include "Src/main-window/MainFrm.h"
#include "Src/main-window/menu/MainActions.h"
#include "Src/main-window/menu/MenuConditions.h"
#include "Src/maker/Maker.h"
#include "Src/nomenclatures/Nomenclatures.h"
#include "Src/nzok-calculators/Calculators.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Src/nzok-lists/FundLists.h"
#include "Src/nzok-reporting/FundReporting.h"
#include "Src/orders/Orders.h"
#include "Src/partners/Partners.h"
#include "Src/report-catalogue/fund/Specification.h"
#include "Src/report-catalogue/ReportCatalogue.h"
#include "Src/reports/OverallBalance.h"
#include "Src/reports/Reports.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Src/sale/payments/CustomerPayments.h"
#include "Src/sale/Sale.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/special-sales/SpecialSales.h"
#include "Src/stock/Stock.h"
#include "Src/verification/Verification.h"
#include "Src/WS/gateway/HealthSystemCalls.h"
#include "Src/WS/gateway/ServiceCheck.h"
#include "Src/WS/gateway/UserSettings.h"

static TMainItem::TPart Specifies(TOt4etPoNZOKDialog::EKind Kind, bool IsCorrection)
{
    return [=](TMainItem& Item) {
        Item.Report = NZOKSpecificationTitle(Kind, IsCorrection);
        Item.Work = [=](TMainForm&) { RunNZOKSpecification(Kind, IsCorrection); };
    };
}

static TMainItem::TPart ListsAll(TOt4etPoNZOKDialog::EKind Kind)
{
    return [=](TMainItem& Item) {
        Item.Report = NZOKSpecificationTitle(Kind, false, CutoverDate20090601);
        Item.Work = [=](TMainForm&) { RunExtendedSpecification(Kind); };
    };
}

// Other menus have reports, too, whose lines are off while those are missing.
static void RefreshReportsAndMenus(TMainForm& Main)
{
    RefreshReports();
    Main.Actions().RefreshShown();
}

// clang-format off
const std::vector<TMainItem>& MainMenu()
{
    static const std::vector<TMainItem> Items = {
        Menu("&Доставки", {
            {"acFreeDelivery", "Складова разписка ...", {201, 2100}, Runs(ReceiveFreeSaleGoods)},
            {"acAutoDelivery", "Автоматично завеждане ...", {201, 2110}, Opens("AutomaticDeliveryForm", NewAutomaticDeliveryForm)},
            {"acDeliveryCorrection", "Корекционна скл. разписка  ...", {201, 2120}, Runs(CorrectFreeSaleDelivery)},
            {"acSupplierCorrection", "Стойностно кредитно известие от доставчик", {201, 2120}, Runs(EnterSupplierCreditNote)},
            {"acProducerCompensation", "Компенсация от производител", {201, 2120}, Runs(EnterProducerCompensation)},
            Line(),
            {"acOrder", "Заявка за доставка ...", {201, 2130}, Runs(OpenSupplierOrder, {"OrderForm"})},
            {"acAutomaticOrders", "Заявки през Интернет...", {201, 2190}, Runs(StartInternetOrders, {"AutomaticOrderForm", "WSAutomaticOrder"})},
            {"acCheckInternetOrder", "Проверка за изпълнена 'Заявка през Интернет' ...", {201, 2195}, Runs(CheckInternetOrder), If(NoDeliveryCheckRuns)},
            {"acOnlineClaims", "Онлайн рекламации...", {}, Runs(OpenOnlineClaims)},
            Line(),
            {"acDenials", "Откази", {2135}, Opens("DenialsForm", NewDenialsForm)},
            Line(),
            {"acPayToSupplier", "Плащания към доставчиците ...", {201, 2140}, Runs(PaySuppliers, {"PaymentForm"})},
            Menu("Промяна на продажни цени", {
                {"acChangeSalePrices", "Промяна на продажни цени - стока ...", {201, 2150}, Opens("ChangeSalePricesForm", NewChangeSalePricesForm)},
                {"acChangeStockPrices", "Промяна на продажни цени - групи стоки...", {201, 2150}, Runs(StartStockPriceChanger)},
                {"acViewOldSalePriceCorProtocol", "Покажи стар протокол", {201, 2151}, Opens("SalePriceCorrectionOldProtocolForm", NewOldSalePriceProtocolsForm)},
            }),
            {"acExpenses", "Въвеждане на разходи ...", {201, 2155}, Opens("ExpensesForm", NewExpensesForm)},
            Line(),
            {"acExternalAutoOrder", "Заявка за доставка към собствен склад", {201, 2190}, ShownIf(HasOwnWarehouse), Runs(StartWarehouseOrder)},
            {"acExternalAutoDeliveryCheck", "Проверка за изпълнена заявка към собствен доставчик", {201, 2195}, ShownIf(HasOwnWarehouse), Runs(CheckWarehouseDeliveries)},
            {"acExternalAutoOrderStatusCheck", "Статус на заявка към собствен доставчик", {201, 2190}, ShownIf(HasOwnWarehouse), Runs(ShowWarehouseOrderStatus)},
        }),
        Menu("&Продажби", {
            {"acDirectSales", "Директни продажби ...", {202, 2200}, Opens("SalesForm", NewSalesForm)},
            Line(),
            {"acDiscardArticles", "Бракуване на стоки ...", {202, 2210}, Runs(DiscardArticles)},
            {"acDiscardArticleSample", "Изписване за мостра ...", {202, 2220}, Runs(DiscardSamples)},
            {"acDiscardArticleProtokol", "Изписване протокол ...", {202, 2230}, Runs(DiscardWithProtocol)},
            {"acDiscardMissingArticles", "Изписване на липси ...", {202, 2230}, Runs(DiscardMissingArticles)},
            Line(),
            {"acSalePayments", "Плащания от клиенти ...", {202, 2250}, Opens("SalePaymentForm", NewSalePaymentForm)},
            {"acDirectSaleCorrection", "Корекция / Рекламация / Кредитно известие ...", {202, 2240}, Runs(OpenSaleCorrection)},
            {"acInvCorPayments", "Плащания към изписване протокол", {202, 2252}, ShownIf(OutsideN18), Opens("InvCorPaymentForm", NewInvCorPaymentForm)},
            Line(),
            {"acVeteranReport", "Отчет - Ветерани", {2340}, Runs(ReportVeterans)},
            {"acWarSufferedReport", "Отчет - Военноинвалиди и военнопострадали", {2340}, Runs(ReportWarSuffered)},
            Line(),
            {"acShowCashBook", "Касова книга", {201, 2155}, ShownIf(Option(&TAppGeneralOptions::ShowCashBookInMenu)), Opens("CashBookForm", NewCashBookForm)},
        }),
        Menu("Н&ЗОК", {
            {"acNZOKDelivery", "Складова разписка НЗОК ...", {203, 2300}, Runs(ReceiveNZOKGoods)},
            {"acDeliveryCorrectionNZOK", "Корекционна скл. разписка ...", {203, 2310}, Runs(CorrectNZOKDelivery)},
            {"acSupplierCorrectionNZOK", "Стойностно кредитно известие към доставчик", {203, 2310}, Runs(EnterNZOKSupplierCreditNote)},
            Line(),
            {"acDiscardArticleNZOK", "Бракуване на стоки ...", {203, 2320}, Runs(DiscardArticlesNZOK)},
            {"acDiscardArticleProtokolNZOK", "Изписване протокол ...", {203, 2380}, Runs(DiscardWithProtocolNZOK)},
            {"acDiscardMissingArticlesNZOK", "Изписване на липси ...", {203, 2380}, Runs(DiscardMissingArticlesNZOK)},
            {"acNZOKSales", "Рецепти НЗОК ...", {203, 2330}, Opens("SalesNZOKForm", NewSalesNZOKForm)},
            Line(),
            {"acEReportNZOK2019", "Е - отчет към НЗОК", {203, 2350}, Opens("NZOKReportDocumentsForm", NewNZOKReportDocumentsForm)},
            Line(),
            Menu("Актуализация НЗОК", {
                {"acApplyActualizationGroup", "Прилагане на група от актуализации...", {203, 2361, 2360}, If(OutsidePharmacyServer), Runs(ShowNZOKFilesUpdater)},
                Line(),
                {"acDoNZOKUpdateFilesCompare", "Сравняване на актуализационни файлове", {203, 2361, 2360}, If(OutsidePharmacyServer), Runs(StartUpdateFilesComparer)},
                Line(),
                {"acActualiseDrugs", "Актуализация на номенклатурата на лекарствата (*.ndu)", {203, 2361, 2360}, If(OutsidePharmacyServer), Runs(ActualiseDrugs)},
                {"acActualiseDrugDisease", "Актуализация на връзката Лекарство - Заболяване (*.idl)", {203, 2362, 2360}, If(OutsidePharmacyServer), Runs(ActualiseDrugDisease)},
                {"acActualizeDrugPrescription", "Актуализация на връзката Лекарство - Тип рецепта (*.dpu)", {203, 2368, 2360}, If(OutsidePharmacyServer), Runs(ActualizeDrugPrescription)},
                {"acActualizeDrugAge", "Актуализация на връзката Лекарство - Възраст на пациента (*.dau)", {203, 2369, 2360}, If(OutsidePharmacyServer), Runs(ActualizeDrugAge)},
                {"acActualiseDiseases", "Актуализация на номенклатурата на заболяванията (*.niu)", {203, 2363, 2360}, If(OutsidePharmacyServer), Runs(ActualiseDiseases)},
                {"acActualiseSuppliers", "Актуализация на номенклатурата на доставчиците (*.ddu)", {203, 2364, 2360}, If(OutsidePharmacyServer), Runs(ActualiseSuppliers)},
                {"acActualisePractices", "Актуализация на кодовете на лекарските практики (*.dpu)", {203, 2365, 2360}, If(OutsidePharmacyServer), Runs(ActualisePractices)},
                {"acActualiseDelimiDrugs", "Актуализация на номенклатурата на делимите лекарства (*.dlu)", {203, 2366, 2360}, If(OutsidePharmacyServer), Runs(ActualiseDelimiDrugs)},
                Line(),
                {"acActualiseVoidPatients", "Актуализация на лицата с нарушени здравно осигурителни права (*.txt)", {203, 2367, 2360}, Runs(ActualiseVoidPatients)},
            }),
            Line(),
            Menu("Отчети преди НРД 2019", {
                Menu("Отчет по НЗОК", {
                    {"acSprOt4etNZOKNewType", "Отчет по НЗОК", {203, 2341}, Specifies(TOt4etPoNZOKDialog::NewForm, false)},
                    {"acSprOt4etNZOKNewTypeOnlyForeigners", "Отчет по НЗОК (само за чужденци)", {203, 2342}, Specifies(TOt4etPoNZOKDialog::ForeignersOnly, false)},
                    {"acSprOtchetNZOK", "Отчет по НЗОК (преди 01.06.2009)", {203, 2340}, Prints("Отчет по НЗОК")},
                    Line(),
                    {"acSprCorOt4etNZOKNewType", "Коригираща спецификация", {203, 2341}, Specifies(TOt4etPoNZOKDialog::NewForm, true)},
                    {"acSprCorOt4etNZOKNewTypeOnlyForeigners", "Коригираща спецификация (само чужденци)", {203, 2342}, Specifies(TOt4etPoNZOKDialog::ForeignersOnly, true)},
                }),
                {"acExport", "Дискета за НЗОК ...", {203, 2350}, Runs(ReportOnPaper)},
                Line(),
                {"acNZOKCorrectionInvoice", "Кредитно / дебитно известие", {2381}, Runs(EditFundNote)},
            }),
            Menu("Справки НЗОК", {
                {"acSprPrilojenie10", "Приход на лекарства (Приложение 10)", {203, 2371, 2370}, Prints("Приход на лекарства - НЗОК")},
                {"acSprPrilojenie11", "Приход, разход и наличност на лекарства (Приложение 11)", {203, 2372, 2370}, Prints("Приход, разход, наличност на лекарства - НЗОК")},
                {"acSprPrilojenie12", "Отпуснати опаковки лекарства от списъка на НЗОК (Приложение 12)", {203, 2370}, Prints("Отпуснати опаковки лекарства от списъка на НЗОК по код на ТЕ")},
                {"acSprOpisLekSredstva", "Опис на продадените лекарствени средства", {203, 2375, 2370}, Prints("Опис на продадените лекарства - НЗОК")},
                {"acOt4eteniProduktiPoReceptiNaNZOK", "Отчетени продукти по рецепти на НЗОК", {203, 2388, 2370}, Prints("Отчетени продукти по рецепти на НЗОК")},
                Menu("Справка за изпълнени рецепти", {
                    {"acSpravkaZaIzpylneniReceptiNZOKStartEndNZOKCode", "от лек. до лек.", {203, 2389, 2370}, Prints("Справка за изпълнени рецепти - от лек. до лек.")},
                    {"acSpravkaZaIzpylneniReceptiNZOKMultipleArticleSelection", "за няколко лекарства", {203, 2389, 2370}, Prints("Справка за изпълнени рецепти - за няколко лекарства")},
                }),
                Menu("Справка за изписв. на кол. от налич. на лек. по НЗОК", {
                    {"acSpravkaZaIzpisvaneNaKolOtNalNaLekZaNZOKStartEndNZOKCode", "от лек. до лек.", {203, 2391, 2370}, Prints("Справка за изписв. на кол. от налич. на лек. по НЗОК - от лек. до лек.")},
                    {"acSpravkaZaIzpisvaneNaKolOtNalNaLekZaNZOKMultipleArticleSelection", "за няколко лекарства", {203, 2391, 2370}, Prints("Справка за изписв. на кол. от налич. на лек. по НЗОК - за няколко лекарства")},
                }),
                Line(),
                {"acSprDrugDoctor", "Лекарства изписани от лекар", {203, 2373, 2370}, Prints("Отпуснати лекарства от лекар - НЗОК")},
                Menu("Статистика на оборота по лекари", {
                    {"acSpravkaZaOborotaPoLekari", "Справка за оборота по лекари", {203, 2385, 2370}, Prints("Справка за оборота по лекари")},
                    {"acSpravkaZaOborotaNaLekar", "Справка за оборота на лекар", {203, 2386, 2370}, Prints("Справка за оборота на лекар")},
                }),
                Line(),
                {"acSprDrugPatient", "Лекарства изписани на пациент", {203, 2374, 2370}, Prints("Отпуснати лекарства на пациент - НЗОК")},
                {"acSprStornedArticles", "Сторнирани стоки от НЗОК", {203, 2377, 2370}, Prints("Справка за сторнирани стоки - НЗОК")},
                {"acSprOtpadnaliOtSpisukaNaNZOK", "Лекарства отпаднали от списъка на НЗОК", {203, 2376, 2370}, Prints("Лекарства, отпаднали от списъка на НЗОК")},
                {"acSprOborotnaVedomostPoLekarstva", "Оборотна ведомост по лекарства", {203, 2378, 2370}, Prints("Оборотна ведомост по лекарства")},
                {"acSprObob6tenaSprawka", "Обобщена справка за наличните кол. от лек. продукти, заплащани на доставчик", {203, 2382, 2370}, Prints("Обобщена справка за движението на лекарствени средства по НЗОК")},
                {"acSprNZOKPriceDifferences", "Разлики в цените по НЗОК", {203, 2379, 2370}, Prints("Разлики в цените по НЗОК")},
                {"acSprOpisNaFakturiPoNZOK", "Опис на фактури по НЗОК", {203, 2383, 2370}, Prints("Опис на фактури към НЗОК")},
                {"acCenorazpisNZOK", "Цени, наличности и реимбурсация на лек. продукти по НЗОК", {203, 2384, 2370}, Prints("цени, наличности и реимбурсация на лек. продукти по НЗОК")},
                Line(),
                Menu("Разширена справка за изпълнените рецепти ", {
                    {"acNZOKPrescriptionsExtendedReport", "Разширена справка за изпълнените рецепти", {203, 2341}, ListsAll(TOt4etPoNZOKDialog::NewForm)},
                    {"acNZOKPrescriptionsExtendedForeignersReport", "Разширена справка за изпълнените рецепти - чужденци", {203, 2342}, ListsAll(TOt4etPoNZOKDialog::ForeignersOnly)},
                }),
            }),
            {"acLastNZOKUpdateInfo", "Приложени актуализации...", {}, Runs(ShowLastNZOKUpdateInfo)},
            Line(),
            {"acDenialsNZOK", "Откази НЗОК", {2390}, Opens("DenialsNZOKForm", NewDenialsNZOKForm)},
            Line(),
            {"acInvCorPaymentsNZOK", "Плащания към изписване протокол", {203, 2392}, ShownIf(OutsideN18), Opens("InvCorPaymentForm", NewInvCorPaymentFormNZOK)},
        }),
        Menu("&Консигнация", {
            {"acConsignDelivery", "Вземане на консигнация ...", {2160}, Runs(ReceiveConsignmentGoods)},
            Line(),
            {"acConsignReversion", "Връщане от консигнация ...", {2170}, Runs(ReturnConsignmentGoods)},
            Line(),
            {"acConsignReport", "Отчет по консигнация ...", {2196}, Runs(ShowConsignmentReports, {"ConsignReportsForm"})},
            Line(),
            {"acConsignPayments", "Плащания по консигнация ...", {2180}, Runs(PayConsignors)},
        }),
        Menu("&Справки", {
            {"acReportsEdit", "&Редакция на справките ...", {204, 2400}, Opens("ReportEditForm", NewReportEditForm), CalledIf(UnderN18, "Преглед на справките ...")},
            {"acReportsRefresh", "&Опресняване на списъка ...", {204, 2410}, Runs(RefreshReportsAndMenus)},
        }),
        Menu("Н&астройки", {
            Menu("Номенклатури", {
                {"acNomArticles", "Стоки", {205, 2501, 2500}, Opens("ArticleNomForm", NewArticlesForm)},
                {"acNomArticleGroups", "Групи", {205, 2502, 2500}, Opens("GroupNomForm", NewArticleGroupsForm)},
                {"acNomSuppliers", "Доставчици", {205, 2506, 2500}, Opens("SuppliersNomForm", NewSuppliersForm)},
                {"acNomProducers", "Производители", {205, 2515, 2500}, Opens("ProducersNomForm", NewProducersForm)},
                {"acNomMeasures", "Мерни единици", {205, 2503, 2500}, Opens("MeasureNomForm", NewMeasureNamesForm)},
                {"acNomParcels", "Партиди", {205, 2504, 2500}, Opens("ParcelsNomForm", NewParcelsForm)},
                {"acNomShelf", "Рафтове", {205, 2505, 2500}, Opens("ShelfNomForm", NewShelvesForm)},
                {"acNomCustomers", "Клиенти, пациенти, фактури", {205, 2507, 2500}, Opens("CustomersPatientsInvoicesNomForm", NewCustomersForm)},
                {"acNomDoctors", "Лекари", {205, 2508, 2500}, Opens("DoctorNomForm", NewDoctorsForm)},
                {"acNomExpenseType", "Типове разходи", {205, 3000, 2500}, Opens("ExpenseTypeNomForm", NewExpenseTypesForm)},
                {"acNomVeteranGroup", "Групи ветерани", {205, 4000, 2500}, Opens("VeteranGroupNomForm", NewVeteranGroupsForm)},
                Line(),
                Menu("СУПТО (Н18)", {
                    {"acN18WorkstationsNomShow", "Работни места", {2600, 2601}, Opens("N18WorkstationNomForm", NewN18WorkstationsForm)},
                    {"acN18EmployeePositionsNomShow", "Длъжности", {2600, 2602}, Opens("N18EmployeePositionNomForm", NewN18EmployeePositionsForm)},
                }),
                Line(),
                {"acNomArticleOrvel", "Стоки (КВАРНЕЛ)", {205, 2509, 2500}, Opens("ArticleOrvelNomForm", NewDistributorCatalogueForm)},
                Line(),
                {"acShowVeteranGenericaNom", "Генерични наименования - Ветерани", {205, 2501, 2500}, ShownIf(ChecksVeteranGenerica), Opens("VeteranGenericaNomForm", NewVeteranGenericsForm)},
                Line(),
                {"acShowPfizerNomNew", "Стоки (Pfizer)", {}, Opens("ArticlePfizerNomNewForm", NewPfizerProductsForm), ShownIf(Option(&TAppGeneralOptions::HasPfizerContractNew))},
                {"acShowPfizerNom", "Стоки (Pfizer)", {}, Opens("ArticlePfizerNomForm", NewOlderPfizerProductsForm), ShownIf(Option(&TAppGeneralOptions::HasPfizerContract))},
                Line(),
                {"acShowMerzNomNew", "Стоки (Merz - Red Card)", {}, Opens("ArticleMerzNomNewForm", NewMerzProductsForm), ShownIf(Option(&TAppGeneralOptions::HasMerzContractNew))},
                Line(),
                {"acShowSulfanylUreasProductsNom", "Сулфанилурейни продукти - НЗОК", {205, 2501, 2500}, Opens("SulfanylUreaProductsForm", NewSulfanylUreaProductsForm)},
                Line(),
                {"acShowSupplierPriceList", "Ценови листи", {}, Opens("SupplierPriceListsForm", NewSupplierPriceListsForm), ShownIf(Option(&TAppGeneralOptions::ShowSupplierPriceLists))},
                Line(),
                {"acShowUPLProductsNom", "Единни номенклатури (UPL) - продукти", {}, ShownIf(Option(&TAppGeneralOptions::UPLIsActive)), Opens("UPLNomsFormProducts", NewUPLProductsForm)},
                {"acShowUPLManufacturersNom", "Единни номенклатури (UPL) - производители", {}, ShownIf(Option(&TAppGeneralOptions::UPLIsActive)), Opens("UPLNomsFormManufacturers", NewUPLManufacturersForm)},
                {"acShowUPLSuppliersNom", "Единни номенклатури (UPL) - доставчици", {}, ShownIf(Option(&TAppGeneralOptions::UPLIsActive)), Opens("UPLNomsFormSuppliers", NewUPLSuppliersForm)},
                {"acShowUPLLocalMappings", "Единни номенклатури (UPL) - съответствия", {}, ShownIf(Option(&TAppGeneralOptions::UPLIsActive)), Opens("UPLNomsFormLocalMappings", NewUPLLocalMappingsForm)},
            }),
            Line(),
            Menu("Инвентаризация", {
                {"acStartInv", "Режим на инвентаризация", {205, 2511, 2510}, If(NoFastInventoryRuns), Runs(StartOrShowInventory, {"InvProtocolForm"})},
                {"acViewOldInvs", "Покажи стар инв. протокол", {205, 2513, 2510}, Opens("InvOldProtocolForm", NewOldInventoriesForm)},
                {"acEndInv", "Приключване на инвентаризация", {205, 2512, 2510}, If(InventoryRuns), Runs(EndInventory)},
                Line(),
                {"acStartFastInv", "Начало на бърза инвентаризация", {205, 2511, 2510}, If(NoInventoryRuns), Runs(StartQuickInventory)},
                {"acEditQuinto", "Режим на бърза инвентаризация", {205, 2511, 2510}, If(FastInventoryRuns), Runs(CountQuickInventory, {"QuickCountForm"})},
                {"acEndFastInv", "Приключване на бърза инвентаризация", {205, 2512}, If(FastInventoryRuns), Runs(EndQuickInventory)},
            }),
            Line(),
            {"acArticleAvailability", "Наличности, цени и движение на стоки ...", {2585}, Opens("ArticleAvailabilityForm", NewArticleAvailabilityForm), Key("Ctrl+F7")},
            Menu("Експорт към счет. програми", {
                {"acExportMicroinvest", "Микроинвест", {2560}, Runs(StartMicroinvestExport)},
                {"acExportBN", "Бизнес навигатор", {2560}, Runs(StartBusinessNavigatorExport)},
                {"acExportWorkFlow", "Work Flow", {2560}, Runs(StartWorkFlowExport)},
                {"acExportAJUR", "AJUR", {2560}, Runs(StartAJURExport)},
            }),
            {"acSUsers", "Потребители ...", {2520}, Runs(EditUsers)},
            Line(),
            {"acSDBArhive", "Архивиране на Базата Данни ...", {205, 2530}, Runs(BackupDatabaseByHand)},
            {"acSDBRestore", "Възстановяване на Базата Данни ...", {205, 2540}, Runs(&TMainForm::RestoreDatabase)},
            {"acSDBClear", "Нулиране на Базата Данни ...", {205, 2550}, Runs(&TMainForm::ClearDatabase)},
            Line(),
            {"acSOptions", "Локални настройки ...", {Always}, If(NobodyOrWithLocalSettings), Runs(&TMainForm::ShowLocalSettings)},
            {"acSGeneralOptions", "Общи настройки ...", {2570}, Runs(&TMainForm::ShowGeneralSettings)},
            Line(),
            {"acN18FDOperations", "Фискално устройство (операции)", {2650}, Runs(OpenN18FDOperations)},
            Menu("Шлюз (TVNConnect)", {
                {"acTvncAppUserSettings", "Персонален е-подпис ...", {}, Runs([](TMainForm&) { EditTvncAppUserSettings(); })},
                {"acTVNConnectRestart", "Рестартиране на услугата", {2570}, Runs(RequestTVNConnectRestart)},
                {"acTestNHIS", "НЗИС тест ...", {2570}, If([] { return bool(BuildNhisSignableCallRequest); }), Runs(ShowNHISTestDialog)},
            }),
            Line(),
            Menu("СЕСПА (ИАЛ)", {
                {"acIALSespaReport", "Отчет СЕСПА ...", {}, Runs(ShowAgencyReport)},
                Line(),
                {"acIALSespaNomenclature", "Номенклатура (ИАЛ)", {}, Opens("IALArticlesNomForm", NewAgencyNomenclatureForm)},
                Line(),
                {"acIALSespaSettings", "Настройки СЕСПА ...", {}, Runs(ShowAgencySettings)},
            }),
            Menu("НЗИС (Е-рецепта)", {
                {"acNHISEPrescription", "Е-рецепта ...", {}, Runs(ShowEPrescriptionLookup)},
                Line(),
                {"acNHISNomenclatures", "Номенклатури (НЗИС) ...", {}, Opens("NHISNomenclaturesForm", NewNHISNomenclaturesForm)},
            }),
        }),
        Menu("Помо&щ", {
            {"acHUserManual", "Ръководство за работа ...", {Always}, Runs(ShowUserManual)},
            {"acHWhatsNew", "Какво ново ...", {Always}, Runs(ShowWhatsNew)},
            {"acHowto", "Знаете ли как...", {Always}, Runs(ShowHowTo)},
            {"acOnlineSupportCenter", "Център за онлайн поддръжка", {Always}, Runs(ShowOnlineSupportCenter)},
            Line(),
            {"acHAbout", "&За програмата ...", {Always}, Runs(&TMainForm::ShowAbout)},
            {"acCheckNewVersion", "Проверка за нова версия", {Always}, Runs(CheckNewVersion)},
            Line(),
            Menu("Логове", {
                {"acNHISLogs", "НЗИС Събития", {}, Runs(ShowNHISLogs)},
            }),
        }),
        Menu("&Изход", {
            {"acExitApplication", "&Изход от програмата", {Always}, Runs(&TMainForm::Exit)},
            {"acLogin", "&Смяна на потребителя", {Always}, Runs(&TMainForm::ChangeUser)},
        }),
    };
    return Items;
}

const std::vector<TMainItem>& OtherItems()
{
    static const std::vector<TMainItem> Items = {
        // The counter
        {"acDirectSale", "Свободна продажба", {202, 2200}, Runs(OpenDirectSaleEditor)},
        {"acDrugSale", "Рец. опиати", {202, 2200}, Runs(OpenDrugSaleEditor)},
        {"acVeteranSale", "Рецепта на ветеран", {202, 2200}, Runs(OpenVeteranSaleEditor)},
        {"acNZOKSale", "Рецепта НЗОК", {203, 2330}, Runs(OpenNZOKSaleEditor)},
        {"acPrescriptionCalc", "Рецептурен калкулатор", {203, 2330}, Runs(ExecutePrescriptionCalc)},
        {"acPrescriptionPriceCalc", "Рецептурен калкулатор 2", {203, 2330}, Runs(ExecutePrescriptionPriceCalc), ShownIf(HasPriceCalculator)},
        {"acSaleTotalDialog", "&Тек. сума F9", {}, Runs(ShowSaleTotals), Key("F9")},
        {"acClearSaleTotalDialog", "Изчисти текущата сума", {}, Runs(&TMainForm::ClearSaleTotal)},
        {"acArticleDescription", "Справочник", {}, Runs(ShowArticleCards)},

        // Deliveries and orders
        {"acNZOKArticlesTransfer", "Прехвърляне на наличности по стоки НЗОК", {203, 2300}, Runs(TransferNZOKArticles)},
        {"acInternetOrder", "Заявка през Интернет", {201, 2190}, Runs([](TMainForm&) { OpenDistributorOrder(); })},
        {"acWSInternetOrder", "Заявка към доставчик", {201, 2190}, Runs(StartInternetOrders)},
        {"acWSOrderStatuses", "Статус на заявките", {201, 2190}, Opens("WSOrderStatusForm", NewServiceOrdersForm)},
        {"acAutoOrdersAndDenials", "Заявки и откази", {201, 2190}, Opens("AutoOrdersDenialsForm", NewSentOrdersForm)},
        {"acRabatCheck", "Проверка на рабат", {201, 2190}, Runs(CheckDueRebate)},
        {"acAutoOrderReport", "Проверка за изпълнение на интернет заявки", {201, 2190}, Runs(ShowOrderedShare)},

        // Notices of the toolbar
        {"acEMVSMethodsForm", "Верификация", {}, Opens("EMVSMethodsForm", NewEMVSMethodsForm)},
        {"acEMVSOfflineBulkOperations", "Отложени операции по верификация", {}, Runs(ShowBgMVOOfflineBulkOperationsForm)},
        // The notice is put out first: one that comes while the window is open is a new one.
        {"acCentralTransfer", "Трансфер на стоки", {}, Runs([](TMainForm& Main) { CallSoon(&Main, ShowCentralTransfers); })},
        {"acPartnerOrder", "Заявки от партньори", {}, Opens("PartnerOrdersForm", NewPartnerOrdersForm)},
        {"acCentralStoreOrders", "Заявки към централен склад", {}, Opens("CentralStoreOrdersForm", NewCentralStoreOrdersForm)},
        {"acPharmacyOrders", "Заявки от аптеки", {}, Opens("PharmacyOrdersForm", NewPharmacyOrdersForm)},
        {"acReceivedDeliveryFiles", "Получени файлове за автоматично завеждане", {201, 2110}, Runs(OfferWaitingDeliveryFiles)},
        {"acNews", "Новини", {Always}, Runs(&TMainForm::ShowNews)},
        {"acRemoteSupport", "Поддръжка", {Always}, Runs(ShowSupportCenter)},

        // Management
        {"acShowOverallBalanceReport", "Общ баланс", {204}, Runs(ShowOverallBalanceReport)},
        {"acLoginStatistics", "Статистика на влизанията", {2570}, Runs(&TMainForm::ShowLoginStatistics)},
        {"acShowTvnEnvVars", "Разширени общи настройки ...", {2570}, Runs(&TMainForm::EditExtendedSetting)},
        {"acShowCashBookOption", "Касова книга в меню Продажби", {2570}, Runs(&TMainForm::ToggleCashBookInMenu)},
        {"acShowSuppliersPriceListOption", "Ценови листи в меню Настройки", {2570}, Runs(&TMainForm::TogglePriceListsInMenu)},
        {"acShowEMVSSettings", "Локални настройки за верификация", {2565}, Runs([](TMainForm&) { ExecuteAppOptionsBgMVODialog(true); })},
        {"acShowNRAHealthStatusCheckSettingsForm", "Проверка на здравноосигурителния статус - настройки", {2575}, Runs(ShowNRAHealthStatusCheckSettings)},
        {"acIALSespaInitialReport", "Начален отчет СЕСПА", {}, Runs(ShowInitialAgencyReport)},
        {"acTestPfizerUpdate", "Pfizer, стара програма: обнови стоките", {}, Runs(TestOlderPfizerUpdate), ShownIf(Option(&TAppGeneralOptions::HasPfizerContractNew))},
        {"acTestPfizerReport", "Pfizer, стара програма: изпрати отчета", {}, Runs(TestOlderPfizerReport), ShownIf(Option(&TAppGeneralOptions::HasPfizerContractNew))},
        {"acImportRodev", "Импортиране на данни", {205, 2550}, Runs(&TMainForm::ImportData)},
        {"acSQLEditor", "SQL Редактор", {}, Opens("SQLEditorDetailForm", [] { return NewSQLEditorForm(CheckAdminPassword); })},
        {"acStartBrandel", "Стартиране на административния модул", {205, 2570}, Runs(StartAdministrationServer)},
        {"acStopBrandel", "Затваряне на административния модул", {205, 2570}, Runs(StopAdministrationServer)},
        {"acShowShortcutsForm", "Бърз достъп", {}, Runs(&TMainForm::ShowShortcuts), Key("Shift+Esc")},
    };
    return Items;
}

const std::vector<TToolItem>& MainToolbar()
{
    static const std::vector<TToolItem> Items = {
        {"acFreeDelivery", "Доставка", "Box", "Складова разписка"},
        {"acNZOKDelivery", "НЗОК", "BoxWithCross", "Складова разписка НЗОК"},
        {"acAutoDelivery", "Авт. дост.", "BoxWithArrow", "Автоматично завеждане на доставки"},
        {"acCheckInternetOrder", "Изпълнени", "Truck", "Свързване със сървъра за автоматични заявки за доставка, и проверка за изпълнени такива. Получаване на файлове за автоматично завеждане."},
        {"acAutomaticOrders", "Заявки", "Cart", "Заявки през Интернет..."},
        {},
        {"acDirectSales", "Продажби", "Receipt", "Директни продажби"},
        {"acNZOKSales", "Рецепти", "Prescription", "Рецепти НЗОК"},
        {"acNHISEPrescription", "Е-рецепта", "Tablet", "Е-рецепта (НЗИС) ..."},
        {},
        {"acSOptions", "Настройки", "Sliders", "Локални настройки", false, true},
        {},
        {"acArticleAvailability", "Наличности", "Shelves", "Наличности, цени и движение на стоки"},
        {"acArticleDescription", "Справочник", "Book", "Карти на стоките"},
        {},
        {"acRemoteSupport", "Помощ", "Buoy", "Помощ от екипа за поддръжка", false, true},
        {"acHAbout", "Относно", "Letter", "Версия на програмата", false, true},
        {"acEMVSMethodsForm", "Вериф.", "Shield", "Верификация на лекарства", true},
        {"acEMVSOfflineBulkOperations", "Отложени", "Clock", "Отложени операции по верификация", true, true},
        {"acCentralTransfer", "Трансфер", "Transfer", "Трансфер на стоки от други обекти от веригата ...", true},
        {"acPartnerOrder", "Партньори", "Shop", "Заявки от партньори", true, true},
        {"acCentralStoreOrders", "Ц. склад", "Store", "Обработени заявки от централния склад", true, true},
        {"acPharmacyOrders", "Аптеки", "Pharmacy", "Заявки от аптеки", true, true},
        {"acReceivedDeliveryFiles", "Получени данни!", "BoxWithArrow", "Получени файлове за авт. завеждане!", true},
        {"acNews", "Новини", "Bell", "Новини"},
    };
    return Items;
}
