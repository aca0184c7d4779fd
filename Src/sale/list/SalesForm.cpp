#include "Src/sale/list/SalesForm.h"

#include "Platform/grid/GridFilter.h"
#include "Platform/grid/TitleHints.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/StockLedger.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/users/Rights.h"
#include "Src/core/users/Users.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/saving/SaleRecords.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/fiscal/users/N18Auditor.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"
#include "Src/sale/editor/SaleEditDlgForm.h"
#include "Src/sale/list/ComboBoxSelectForm.h"
#include "Src/sale/list/CustomerSalesSelectForm.h"
#include "Src/sale/list/SaleLaunchers.h"
#include "Src/sale/text-mode/DOSSaleEditDlgForm.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/shared-ui/forms/ComingBack.h"

namespace {

struct TPrescriptionFilter {
    const char* Caption;
    const char* Condition;
};

constexpr TPrescriptionFilter PrescriptionFilters[] = {
    {"Всички", "TRUE"},
    {"Опиати", "DS.DRUG_TYPE_ID IS NOT NULL"},
    {"Нормална", "PS.PRESCRIPTION_NO IS NOT NULL AND COALESCE(VS.IS_VETERAN_SALE, 'F') = 'F'"},
    {"Ветеран", "PS.PRESCRIPTION_NO IS NOT NULL AND COALESCE(VS.IS_VETERAN_SALE, 'F') = 'T'"},
    {"Продажба без рецепта", "PS.PRESCRIPTION_NO IS NULL AND DS.DRUG_TYPE_ID IS NULL"},
    {"Е-рецепта (НЗИС)", "EXISTS (SELECT 1 FROM NHIS_SALE NHS WHERE NHS.SALE_ID = S.ID)"},
};

} // namespace

TSalesForm::TSalesForm(QWidget* Owner)
    : TSaleListForm({.Caption = "Директни продажби",
                     .SaleType = stFreeSale,
                     .SeeRight = raSalesList,
                     .AllSellersRight = raSalesOfOthers,
                     .TicketMarkRight = raChangeReceiptMark},
                    Owner)
{
    setObjectName("SalesForm");
    OnComingBack(*this, [this] { LookForInterruptedSale(); });
    for (const TPrescriptionFilter& Filter : PrescriptionFilters)
        cbxPrescriptionType->addItem(Filter.Caption);
    connect(cbxPrescriptionType, &QComboBox::activated, this,
            [this] { Guarded([this] { LoadSales(true); }); });
    if (AppOptions->AdvancedOptions()->ShowSaleDiscountSumColumnOnDirectSaleGrid())
        dgrSales->AddColumn({"SALE_DISCOUNT_SUM", "TO", 8, "0.00", Sum()}, 4);
    SetTitleHints(*dgrSales, {{"SALE_TOTAL_DISCOUNTED", "Крайна сума на продажбата с приложена отстъпка"},
                              {"SALE_DISCOUNT_SUM", "Сума на приложена търговска отстъпка"},
                              {"SALE_USER_NAME", "Име на служителя извършил продажбата"}});
    dgrSales->Change("SALE_TOTAL_DISCOUNTED", SumOfKept("SALE_KEPT"));
    SetUpActions();
    List(dgrSales, {"Тип рецепта :", cbxPrescriptionType},
         {acAdd, acEdit, acDelete, nullptr, acAddDrugSale, acAddVetSale, acPartnerOrder, nullptr,
          acLastSaleTotal, acSalesByCustomer, nullptr, acPrint, acPrintSaleTicket, acPrintDuplicateReceipt,
          acDeleteSaleInvoice},
         {acAdd, acEdit, acDelete, nullptr, acSalesByCustomer, nullptr, acChangeTicketPrinted,
          acChangeSalePaymentType, acShowStornoSales, acPrintSaleTicket, nullptr, acRegisterLoyaltySale,
          acCombineSales, acCancelNHISDispense});
}

void TSalesForm::SetUpActions()
{
    const bool MaySell = !IsN18AuditorLoggedIn;
    const auto MaySellDrugs = [=] { return MaySell && May(raDrugSales); };
    When(acAdd, [=] { return MaySell; });
    When(acAddVetSale, [=] { return MaySell && SalesListHooks.NewVeteranSale; });
    When(acAddDrugSale, [=] { return MaySellDrugs() && SalesListHooks.NewDrugSale; });
    When(acPartnerOrder, [=] { return MaySell && SalesListHooks.SelectPartnerOrder; });
    When(acChangeSaleDrugNo, [=] { return MaySellDrugs() && SalesListHooks.RenumberDrugSales; });
    When(acEdit, [this] { return HasRow(); });
    When(acDelete, [this] { return MayTakeBackRow() && (N18Mode || !HasLoyaltyEvent()); });
    When(acEditSaleDealer, [this] { return HasRow() && MayChangeSales(); });
    When(acCombineSales, [this] { return acCombineSales->isVisible() && HasRow() && MayChangeSales(); });
    When(acRegisterLoyaltySale, [this] {
        return HasRow() && May(raChangeStoredSales) && !HasLoyaltyEvent() &&
               !Row("CUSTOMER_BARCODE").AsString().isEmpty() && SalesListHooks.RegisterLoyaltySale;
    });
    acRegisterLoyaltySale->setVisible(GeneralOptions->LoyaltyProgramIsActive());
    acCombineSales->setVisible(!N18Mode && GeneralOptions->WholeSalerMode());
    acDelete->setToolTip("Анулиране на продажбата");
    acPartnerOrder->setToolTip("Заявки от партньори");
    if (N18Mode) {
        acDelete->setText("Сторнирай F8");
        acEdit->setText("Преглед F6");
    }
}

QString TSalesForm::Select(const QString& Conditions) const
{
    return QString(R"(
        SELECT S.ID SALE_ID, S.DOCUMENT_NO SALE_DOCUMENT_NO, S.SALE_DATE, S.INVOICE_NO SALE_INVOICE_NO,
               S.DISCOUNT SALE_DISCOUNT, COALESCE(S.IS_TICKET_PRINTED, 'F') IS_TICKET_PRINTED,
               T.TOTAL SALE_TOTAL_DISCOUNTED, T.GROSS - T.TOTAL SALE_DISCOUNT_SUM,
               T.TOTAL + COALESCE((SELECT SUM(R.TOTAL)
                                   FROM SALE_COR R
                                   WHERE R.SALE_ID = S.ID AND R.DOCUMENT_DATE <= :END_DATE), 0) SALE_KEPT,
               S.PAYMENT_TYPE_ID SALE_PAYMENT_TYPE_ID, PT.NAME SALE_PAYMENT_TYPE_NAME, S.USER_ID,
               U.NAME SALE_USER_NAME, S.CUSTOMER_ID, C.NAME CUSTOMER_NAME, C.BARCODE CUSTOMER_BARCODE, D.NAME NAME,
               DS.DRUG_TYPE_ID, DS.SALE_DOC_NO, COALESCE(DS.PRESCRIPTION_DATE, PS.PRESCRIPTION_DATE) PRESCRIPTION_DATE,
               IIF(VS.IS_VETERAN_SALE = 'T', NULL, PS.PRESCRIPTION_NO) FREE_PRESCRIPTION_NO,
               IIF(VS.IS_VETERAN_SALE = 'T', PS.PRESCRIPTION_NO, NULL) VET_PRESCRIPTION_NO,
               VS.IS_VETERAN_SALE, LS.LOYALTY_EVENT_ID, NHS1.NRN_PRESCRIPTION, NHS1.NRN_DISPENSATION,
               CASE WHEN N18S.IS_STORNED = 'T'
                         AND EXISTS (SELECT 1
                                     FROM SALE_ITEM I
                                     WHERE I.SALE_ID = S.ID
                                       AND I.GIVEN_QUANTITY > (SELECT COALESCE(-SUM(C.DELTA_QUANTITY), 0)
                                                               FROM SALE_COR_ITEM C
                                                               WHERE C.SALE_ITEM_ID = I.ID))
                    THEN 'P'
                    ELSE N18S.IS_STORNED
               END N18_IS_STORNED, N18S.ID N18_SALE_ID
        FROM SALE S
        LEFT JOIN SP_SALE_TOTAL(S.ID) T ON TRUE
        LEFT JOIN N_PAYMENT_TYPE PT ON PT.ID = S.PAYMENT_TYPE_ID
        LEFT JOIN APP_USER U ON U.ID = S.USER_ID
        LEFT JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID
        LEFT JOIN DRUG_SALE DS ON DS.ID = S.ID
        LEFT JOIN PRESCRIPTION_SALE PS ON PS.ID = S.ID
        LEFT JOIN DOCTOR D ON D.ID = COALESCE(DS.DOCTOR_ID, PS.DOCTOR_ID)
        LEFT JOIN VETERAN_SALE VS ON VS.ID = S.ID
        LEFT JOIN LOYALTY_SALE LS ON LS.ID = S.ID
        LEFT JOIN NHIS_SALE NHS1  -- merged sales may have several
             ON NHS1.ID = (SELECT MAX(N.ID) FROM NHIS_SALE N WHERE N.SALE_ID = S.ID AND N.IS_DISPENSED = 'T')
        LEFT JOIN N18_SALE N18S ON N18S.ID = S.ID
        WHERE %1 AND %2)")
        .arg(Conditions, PrescriptionFilters[cbxPrescriptionType->currentIndex()].Condition);
}

void TSalesForm::PaintRow(TGridCell& Cell) const
{
    Cell.Background = SaleKindColour(Cell["DRUG_TYPE_ID"].toInt(), Cell["IS_VETERAN_SALE"] == "T");
    if (AppOptions->AdvancedOptions()->ChangeLoyaltySalesColorInGrids() &&
        GeneralOptions->LoyaltyProgramIsActive() && !Cell["LOYALTY_EVENT_ID"].isNull()) {
        Cell.Background = QColor(0, 164, 138);
        Cell.Colour = Qt::white;
    }
}

void TSalesForm::DoAfterShow()
{
    CheckGDPRData();
    if (const QDate Today = N18Date(); GeneralOptions->UseAutoRecalcForQntLeftInSalesF1() &&
                                       LastArtDenormAutoRecalcDate(Today.addDays(-1)) < Today) {
        RecalcDenormalizedQuantities();
        ChangeDatabase({}, [&] { LastArtDenormAutoRecalcDate.Write(Today); });
    }
    TSaleListForm::DoAfterShow();
    CallWhenFree(this, [this] { LookForInterruptedSale(); });
}

void TSalesForm::SellScanned(TKeyPresses Scan)
{
    EnterDirectSales([this] { ShowNewestSale(); }, std::move(Scan));
}

// Offers an interrupted sale, only once: the window becomes active again as soon as the question has gone.
// Who puts the question aside with Esc hears it again when he begins a sale.
void TSalesForm::LookForInterruptedSale()
{
    if (std::exchange(FIsResumingPutAside, true))
        return;
    if (OfferInterruptedSale())
        ShowNewestSale();
    FIsResumingPutAside = false;
}

void TSalesForm::acAddExecute()
{
    EnterDirectSales([this] { ShowNewestSale(); });
}

void TSalesForm::acAddVetSaleExecute()
{
    EnterVeteranSales([this] { ShowNewestSale(); });
}

void TSalesForm::acAddDrugSaleExecute()
{
    OpenDrugSaleEditor();
    ShowNewestSale();
}

void TSalesForm::acPartnerOrderExecute()
{
    if (std::unique_ptr<TSaleSource> Order = SalesListHooks.SelectPartnerOrder())
        OpenDirectSaleEditorFor(std::move(Order));
}

// Warns where the program can only read, and answers whether it did.
bool TSalesForm::WarnIfReadOnly() const
{
    QStringList Reasons;
    if (!N18Mode && HasReceipt())
        Reasons << "За тази продажба съществува отпечатан фискален бон!\r\nНе се разрешава модифицирането на "
                   "продажби, за които съществува отпечатан фискален бон.";
    else if (!N18Mode && GetFirstCorrectionNo(SaleID()) > 0)
        Reasons << "Към тази продажба съществува издадена корекционна разписка!\r\nНе се разрешава "
                   "модифицирането на продажби, за които съществува издадена корекционна разписка.";
    else if (HasLoyaltyEvent())
        Reasons
            << "Тази продажба е по програма \"Лоялност\"!\r\nНе се разрешава модифицирането на продажби от "
               "такъв тип.";
    if (!N18Mode && PaymentType() != ptCash)
        Reasons
            << "Плащането по тази продажба е по банков път!\r\nНе се разрешава модифицирането на продажби, по "
               "които е осъществено такъв тип плащане.";
    for (const QString& Reason : Reasons)
        ShowWarning(Reason);
    return !Reasons.isEmpty();
}

void TSalesForm::acEditExecute()
{
    const int ID = SaleID();
    if (Row("SALE_DATE").AsDateTime().date() != N18Date() && !May(raOpenOlderSales))
        throw EError("Нямате право да редактирате тази продажба!\r\nНаправена е на предишен ден.");
    const bool IsReadOnly = WarnIfReadOnly();
    const bool IsVeteranSale = Row("IS_VETERAN_SALE").AsString() == "T";
    if (IsDrugSale() || IsVeteranSale) {
        const auto& Open = IsDrugSale() ? SalesListHooks.EditDrugSale : SalesListHooks.EditVeteranSale;
        if (!Open)
            throw EError("Тази версия на програмата не отваря продажби от този вид.");
        Open(ID);
    } else if (AppOptions->DirectSaleType() == dstTextMode) {
        TDOSSaleEditDlgForm Editor;
        Editor.LoadSale(ID, IsReadOnly);
        Editor.Execute();
    } else if (GeneralOptions->WholeSalerMode() && SalesListHooks.EditWholesale) {
        SalesListHooks.EditWholesale(ID);
    } else {
        TSaleEditDlgForm Editor;
        Editor.LoadSale(ID);
        Editor.Execute();
    }
    ShowNewestSale(false);
}

void TSalesForm::acDeleteExecute()
{
    N18Mode ? acStornSale->Execute() : DeleteRow();
}

bool TSalesForm::PrintReceiptOfRow()
{
    const auto& OfDrugs = SalesListHooks.PrintDrugSaleReceipt;
    return IsDrugSale() && OfDrugs ? OfDrugs(SaleID()) : TSale::PrintTicket(SaleID());
}

bool TSalesForm::VoidRow()
{
    const auto& OfDrugs = SalesListHooks.VoidDrugSale;
    return IsDrugSale() && OfDrugs ? OfDrugs(SaleID()) : VoidN18SaleById(SaleID());
}

void TSalesForm::PrintRows()
{
    TNomenclatureReportContext List(TNomenclatureReportContext::Sales, *dgrSales);
    List.StartDate = Start().date();
    List.EndDate = End().date();
    List.NZOKOnly = !dgrSales->ColumnRect("IS_TICKET_PRINTED").isEmpty(); // the layout has this one flag
    PreviewReport("Списък на видимите директни продажби", &List);
}

void TSalesForm::acLastSaleTotalExecute()
{
    ShowSaleTotals();
}

void TSalesForm::acEditSaleDealerExecute()
{
    int UserID = Row("USER_ID").AsInteger();
    if (!TComboBoxSelectForm::Execute("Редактиране на дилър на продажба", "Изберете дилър:", UserID,
                                      CurrentStaff()))
        return;
    ChangeDatabase({lkSales}, [&] {
        ExecSQL("UPDATE SALE SET USER_ID = :USER_ID WHERE ID = :ID", {{"USER_ID", UserID}, {"ID", SaleID()}});
    });
    LoadSales(false);
}

void TSalesForm::acChangeSaleDrugNoExecute()
{
    SalesListHooks.RenumberDrugSales();
    LoadSales(false);
}

void TSalesForm::acCombineSalesExecute()
{
    if (TCustomerSalesSelectForm(Row("CUSTOMER_ID").AsInteger(), Start(), End(), this).Execute())
        LoadSales(false);
}

void TSalesForm::acRegisterLoyaltySaleExecute()
{
    SalesListHooks.RegisterLoyaltySale(SaleID());
    LoadSales(false);
}
