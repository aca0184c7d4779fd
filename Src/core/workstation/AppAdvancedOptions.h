#pragma once

#include "Src/core/workstation/Setting.h"

// The finer settings of a workstation, reached as AppOptions->AdvancedOptions().
class TAppAdvancedOptions : public TPublishedObject, public TSettingTable {
    Q_OBJECT

    PAGE("Директни продажби")
    GROUP("Потвърждаване")
    SETTING(bool, ShowPaymentTypeDialogAtDirectSaleConfirm, false,
            "Избор на начин на плащане при потвърждаване")
    SETTING(bool, AutoShowRestoDlgInDirectSale, false, "Показвай прозореца за рестото")
    SETTING(bool, ClearTotalSaleValueOnClientChange, false,
            "Сумата от продажбите започва отново при друг клиент")
    SETTING(bool, AutoAddToDenialsOnSaleSave, false, "Изчерпаните стоки се записват като откази")
    SETTING(bool, AddArticleToDenialsList, false, "Стоките без наличност се предлагат за списъка с откази")
    GROUP("Стоки и количества")
    SETTING(bool, AutoAddPackDirectSaleHandSelectMode, false, "Сканираната стока се добавя по една опаковка")
    SETTING(bool, HideQntDistributeDlgDirectSale, false, "Без прозорец за партиди, когато партидата е една")
    SETTING(bool, EnableNZOKToFreeSaleTransfer, false, "Прехвърляне от НЗОК при липса в свободна продажба")
    SETTING(bool, EnableAutoNZOKToFreeSaleTransfer, false, "Прехвърляй от НЗОК автоматично")
    SETTING(bool, ShowQuantityLeftNZOKInDirectSale, false, "Показвай наличността по НЗОК")
    SETTING(bool, ShowDeliveredButNotAvailableArticlesInDirectSale, false,
            "Показвай и доставяните стоки без наличност")
    SETTING(bool, ShowSaleDeliveryItemSupplierInvoiceNoAndDate, false,
            "Показвай фактурата на доставчика за партидата")
    SETTING(bool, ShowMonthlyExpiringParcelsWarningInDirectSales, false,
            "Предупреждавай за партиди с изтичащ срок")
    SETTING(bool, ShowPopUpFrameIfArticleHasActivePromotionInDirectSale, false,
            "Съобщавай за стока в промоция")
    GROUP("Клиенти и отстъпки")
    SETTING(bool, UseNewTypeSearchCustomerDirectSale, false, "Търсене на клиент и по книжка на ветеран")
    SETTING(bool, ShowCustomerStatistics, false, "Показвай покупките на клиента")
    SETTING(bool, ShowCustomerSalesTotal, false, "Показвай общата сума на покупките")
    SETTING(bool, ShowSaleItemsDiscountChangeWarning, true,
            "Предупреждавай, че смяната на клиента сменя отстъпките")
    SETTING(bool, ShowSaleDiscountSumColumnOnDirectSaleGrid, false, "Колона със сумата на отстъпката")
    SETTING(bool, DoNotShowTOInDirectSaleTotal, false, "Без отстъпката в общата сума")
    GROUP("Списък на продажбите")
    SETTING(bool, LimitSalesForLastHour, false, "Списъкът започва от последния час")
    SETTING(bool, ChangeLoyaltySalesColorInGrids, false, "Продажбите с точки са в друг цвят")

    PAGE("Рецепти")
    GROUP("Проверки")
    SETTING(bool, UseUncheckedPrescriptionsMode, false, "Работа с непроверени рецепти")
    SETTING(bool, UseCheckedDefaultStateInUncheckedMode, false, "Новите рецепти са проверени")
    SETTING(bool, ExtPrescriptionItemPeriodCheck, false,
            "Проверявай предишни рецепти, чийто период не е изтекъл")
    SETTING(bool, NRAStatusCheckAfterMKBCheckPrescrCalc, false,
            "Здравноосигурителен статус след проверката на МКБ")
    SETTING(bool, CheckAtomicMeasuresConsistencyOnNZOKReportGen, false,
            "Проверявай мерките при отчета по НЗОК")
    GROUP("Калкулатор")
    SETTING(bool, ShowPrescriptionBuyPriceTotal, false, "Показвай сумата по доставни цени")
    SETTING(bool, IncludePfizerDiscountInPrescBuyPriceTotal, false, "С отстъпката от програмата на Pfizer")
    SETTING(bool, ShowUnavailableArticlesInPrescrCalcF1, false, "Показвай и стоките без наличност")
    GROUP("Наркотични вещества")
    SETTING(bool, AllowDelItemSelectInDrugSale, false, "Избор на партиди")

    PAGE("Доставки")
    GROUP("Съобщения")
    SETTING(bool, DoNotAskForAlreadyExistingDelInvoiceNo, false,
            "Без въпрос при повтарящ се номер на фактура")
    SETTING(bool, ShowDeliveryItemShelfNotSelectedMsg, false, "Предупреждавай за стоки без рафт")
    SETTING(bool, ShowDeliveryNoBasePrice, true, "Предупреждавай за стоки без основна цена")
    SETTING(bool, DoNotShowDeliveryNoMedicMaxPrice, false, "Без предупреждение за липсваща пределна цена")
    GROUP("Въвеждане")
    SETTING(bool, AutomaticallySelectCertificateFieldsInDelivery, false, "Отивай и в полетата за сертификат")
    SETTING(bool, ShowDeliveryEditDlgArticleSalePriceChangeButton, false,
            "Бутон за промяна на продажната цена")
    SETTING(bool, ShowReimbursementInDelivery, false, "Показвай реимбурсацията")
    SETTING(bool, DontMarkInRedFullyPaidArtsInFreeDels, false, "Напълно платените лекарства не са в червено")
    SETTING(bool, ShowArtQLeftInAutoDelConfirmDlg, false, "Наличност в прозореца на автоматичната доставка")
    GROUP("Печат")
    SETTING(bool, ShowTotalArticleQuantityLeftInDeliveryPreview, false,
            "Складовата разписка е с наличностите")
    SETTING(bool, ShowDeliveryArticleNamesAlphabeticallyOnScreenReport, false,
            "Стоките в разписката са по азбучен ред")
    SETTING(bool, UseBoldLinesWhenArticleHasbarcodeInSingleDeliveryReport, false,
            "Стоките с баркод са с удебелен шрифт")
    SETTING(bool, DisplayBarcodeInsteadOfShelfInSingleDeliveryReport, false, "Баркод вместо рафт")

    PAGE("Заявки")
    GROUP("Заявки към доставчици")
    SETTING(bool, StorePreviouslyMarkedGroupsInOrders, false, "Помни отбелязаните групи стоки")
    SETTING(bool, TransferArticlesToInternetOrderOnDBClickInOrders, false,
            "Двойно щракване прехвърля стоката в интернет заявката")
    SETTING(bool, ArticlesOrvelAutomaticUpdate, false, "Обновявай каталога преди всяка интернет заявка")
    GROUP("Известия")
    SETTING(bool, EnablePartnerOrdersNotifications, false, "Нови заявки от партньори")
    SETTING(bool, EnablePharmacyOrdersNotifications, false, "Нови заявки от аптеки")
    SETTING(bool, EnableCSProcessedOrdersNotifications, false, "Обработени заявки към централния склад")

    PAGE("Касова бележка")
    GROUP("Съдържание")
    SETTING(bool, DoNotAllowDirectSaleTicketPrinting, false, "Без касова бележка от директни продажби")
    SETTING(bool, OpenDrawerOnCashPayments, false, "Отваряй чекмеджето при плащане в брой")
    SETTING(bool, ShowUserInfoInTicket, false, "Име на служителя")
    SETTING(bool, ShowLoyaltyPointsTextInTicket, false, "Натрупани точки")
    SETTING(bool, ShowDiscountDescriptionTextInTicket, false, "Текст за отстъпката")
    SETTING(bool, DoNotShowDiscountsInTickets, false, "Без отстъпки в директните продажби")
    SETTING(bool, DoNotShowDiscountsInNZOKTickets, false, "Без отстъпки в рецептите по НЗОК")
    SETTING(bool, StoreTicketInfoAboutFullyPaidBonus, false, "Такса за напълно платените лекарства")
    SETTING(bool, DoNotEnterNoteOnTicketPrintedChange, false, "Без бележка при промяна на „отпечатана“")
    GROUP("Редове")
    SETTING(bool, UseGroupedBySaleItemTickets, false, "Еднаквите стоки са на един ред")
    SETTING(bool, ShowAritclesByGroupsInTicket, false, "Редове по групи стоки")
    SETTING(bool, GroupArticlesByTicketGroup, false, "Редове по касови групи вместо по данъчни")

    PAGE("Стар касов апарат")
    GROUP("Протокол")
    SETTING(bool, UseDatecs2016Protocol, false, "Datecs: протокол от 2016 г.")
    SETTING(bool, DontUseComServerForDatecsFPNoExternalDriver, false, "Datecs: без COM сървър")
    SETTING(bool, UseNewProtSyntaxForCaratFisk, false, "Карат: нов запис на редовете")
    SETTING(bool, UseShorterPrefixForDocNoWhenTicketPrinterIsZekaCarat, false,
            "Карат: къс номер на документа")
    SETTING(bool, IsElkaMicroCashReg, false, "Eltrade: Елка Микро")

    PAGE("Справки и печат")
    GROUP("Справки")
    SETTING(bool, AutoShowReportParamDialog, false, "След справката се показват отново параметрите ѝ")
    SETTING(bool, OrganizeReportsByCategory, false, "Справките в менюто са по категории")
    SETTING(bool, StrikeNotSalableArticlesInStokovaNali4nostReports, false,
            "Зачертавай стоките, които не са за продажба")
    SETTING(bool, UseCustomZoomLevelOnNzokStatusReportPreview, false,
            "Собствен мащаб на отчета за състоянието")
    GROUP("Печат")
    SETTING(bool, SortDirectSalePreviewByArticleName, false, "Директна продажба: по име на стоката")
    SETTING(bool, SortPackingListPreviewByShelfName, false, "Опаковъчен лист: по рафт")

    PAGE("Админ")
    GROUP("Работа")
    SETTING(bool, ShowNonSalableArtsInArtDescDialog, false,
            "Справочникът показва и стоките, които не са за продажба")
    SETTING(bool, EnableInvCorReadOnlyModeAfterXDays, false, "Старите разходни документи са само за четене")
    SETTING(bool, DoLocalBackupCopy, false, "Този компютър архивира по график")
    SETTING(bool, UseNoCacheType2, false, "При изтегляне добавяй време към адреса")

public:
    using TPublishedObject::TPublishedObject;
};
