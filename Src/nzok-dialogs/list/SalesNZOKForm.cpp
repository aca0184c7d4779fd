#include "Src/nzok-dialogs/list/SalesNZOKForm.h"

#include "Platform/grid/GridFilter.h"
#include "Src/core/DailyLog.h"
#include "Src/core/Messages.h"
#include "Src/core/N18Mode.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/Services.h"
#include "Src/core/users/Rights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/people/EarlierSales.h"
#include "Src/counter/saving/SaleEditNoFrm.h"
#include "Src/customers/Customers.h"
#include "Src/customers/documents/OpenDocument.h"
#include "Src/customers/privacy/PersonalData.h"
#include "Src/documents/FundReports.h"
#include "Src/e-prescriptions/EPrescriptions.h"
#include "Src/fiscal/users/N18Auditor.h"
#include "Src/nzok-calculators/Calculators.h"
#include "Src/nzok-dialogs/editor/SaleNZOKEditDlgForm.h"
#include "Src/nzok-dialogs/NZOKDialogs.h"
#include "Src/nzok-prescriptions/blanks/Blanks.h"
#include "Src/nzok-prescriptions/periods/FundPeriods.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Src/sale/Sale.h"
#include "Src/shared-ui/choosing/SelectFromList.h"

#include <QFileInfo>

namespace {

constexpr std::pair<const char*, const char*> FundFilters[] = {
    {"Всички", "TRUE"},
    {"Непроверени", "PA.IS_CHECKED = 'F'"},
    {"Непотвърдени", "S.CUSTOMER_ID + 0 = 0"},
    {"Електронни", R"((EXISTS (SELECT 1 FROM NHIS_SALE NHS WHERE NHS.SALE_ID = S.ID)
                       OR EXISTS (SELECT 1 FROM E_PRESCRIPTION E WHERE E.ID = S.ID AND E.BARCODE <> '')))"},
};

} // namespace

TSalesNZOKForm::TSalesNZOKForm(QWidget* Owner)
    : TSaleListForm({.Caption = "Рецепти НЗОК",
                     .SaleType = stFundSale,
                     .SeeRight = raPrescriptionList,
                     .AllSellersRight = raPrescriptionsOfOthers,
                     .TicketMarkRight = raChangePrescriptionReceiptMark,
                     .ChangeRight = raDeletePrescriptions},
                    Owner)
{
    setObjectName("SalesNZOKForm");
    for (const auto& [Caption, Condition] : FundFilters)
        cbxPrescriptions->addItem(Caption);
    connect(cbxPrescriptions, &QComboBox::activated, this, [this] { Guarded([this] { LoadSales(true); }); });
    dgrSales->Change("SALE_TOTAL_DISCOUNTED", SumOfKept("PATIENT_KEPT"));
    dgrSales->Change("REIMBURSATION_TOTAL", SumOfKept("FUND_KEPT"));
    SetUpActions();
    List(dgrSales, {"Рецепти :", cbxPrescriptions},
         {acAdd, acAddNextPart, acAddFromNHIS, acAddFromHub, acCalculator, acPriceCalculator, nullptr, acEdit,
          acDelete, nullptr, acPrintBlank, acPrint, acPrintSaleTicket, acPrintDuplicateReceipt, nullptr,
          acSalesByCustomer, acFreePrescriptionCount, acLots, acDeleteSaleInvoice},
         {acAdd, acAddNextPart, acEdit, acDelete, nullptr, acPrintBlank, acPrintSaleTicket,
          acRegisterVoidSale, acShowStornoSales, acCancelNHISDispense, nullptr, acChangeTicketPrinted,
          acChangeSalePaymentType, acChangePrescriptionNo, acShowLogs});
}

void TSalesNZOKForm::SetUpActions()
{
    const bool MaySell = !IsN18AuditorLoggedIn;
    for (TAction* Action : {acAdd, acAddNextPart, acAddFromNHIS, acAddFromHub, acCalculator})
        When(Action, [=] { return MaySell; });
    When(acEdit, [this] { return May(raSeePrescriptions) && HasRow(); });
    When(acPrintBlank, [this] { return May(raSeePrescriptions) && HasRow(); });
    When(acFreePrescriptionCount, [] { return bool(FundListHooks.ShowFreePrescriptionCount); });
    When(acLots, [] { return bool(FundListHooks.ShowLotDataCheck); });
    When(acChangePrescriptionNo, [=] { return MaySell && May(raChangeStoredPrescriptions); });
    When(acPriceCalculator, [=, this] { return MaySell && acPriceCalculator->isVisible(); });
    acPriceCalculator->setVisible(AppOptions->EnableRCDisplay());
    acAddNextPart->setToolTip("Следваща част на избраната хронична рецепта, или на рецепта на пациент");
    if (N18Mode)
        acDelete->setText("Сторнирай F8");
}

QString TSalesNZOKForm::Select(const QString& Conditions) const
{
    return QString(R"(
        SELECT S.ID SALE_ID, S.DOCUMENT_NO SALE_DOCUMENT_NO, S.SALE_DATE, S.INVOICE_NO SALE_INVOICE_NO,
               COALESCE(S.IS_TICKET_PRINTED, 'F') IS_TICKET_PRINTED, T.PATIENT_TOTAL SALE_TOTAL_DISCOUNTED,
               T.REIMBURSATION_TOTAL, IIF(R.SALE_ID IS NULL, T.PATIENT_TOTAL, 0) PATIENT_KEPT,
               IIF(R.SALE_ID IS NULL, T.REIMBURSATION_TOTAL, 0) FUND_KEPT, S.PAYMENT_TYPE_ID SALE_PAYMENT_TYPE_ID, PT.NAME SALE_PAYMENT_TYPE_NAME,
               U.NAME SALE_USER_NAME, S.CUSTOMER_ID, C.NAME CUSTOMER_NAME, D.NAME DOCTOR_NAME,
               P.PRESCRIPTION_NO, P.PRESCRIPTION_DATE, P.PRESCRIPTION_TYPE_ID, NT.NAME PRESCRIPTION_TYPE_NAME, P.PART_ID,
               DECODE(P.PART_ID, 1, 'A', 2, 'B', 3, 'C') PART_NAME, COALESCE(PA.IS_CHECKED, 'T') IS_CHECKED,
               NHS1.NRN_PRESCRIPTION, NHS1.NRN_DISPENSATION, N18S.IS_STORNED N18_IS_STORNED, N18S.ID N18_SALE_ID
        FROM SALE S
        LEFT JOIN SP_PRESCRIPTION_TOTAL(S.ID) T ON TRUE
        LEFT JOIN PRESCRIPTION P ON P.ID = S.ID
        LEFT JOIN PRESCRIPTION_ADD PA ON PA.ID = S.ID
        LEFT JOIN N_PRESCRIPTION_TYPE NT ON NT.ID = P.PRESCRIPTION_TYPE_ID
        LEFT JOIN N_PAYMENT_TYPE PT ON PT.ID = S.PAYMENT_TYPE_ID
        LEFT JOIN APP_USER U ON U.ID = S.USER_ID
        LEFT JOIN CUSTOMER C ON C.ID = S.CUSTOMER_ID
        LEFT JOIN DOCTOR D ON D.ID = P.DOCTOR_ID
        LEFT JOIN NHIS_SALE NHS1 ON NHS1.SALE_ID = S.ID AND NHS1.IS_DISPENSED = 'T'
        LEFT JOIN N18_SALE N18S ON N18S.ID = S.ID
        LEFT JOIN SALE_COR R  -- it goes back whole
             ON R.ID = (SELECT MIN(C.ID) FROM SALE_COR C WHERE C.SALE_ID = S.ID AND C.DOCUMENT_DATE <= :END_DATE)
        WHERE %1 AND %2)")
        .arg(Conditions, FundFilters[cbxPrescriptions->currentIndex()].second);
}

void TSalesNZOKForm::PaintRow(TGridCell& Cell) const
{
    const TFundBlank Type{Cell["PRESCRIPTION_TYPE_ID"].toInt()};
    if (Type != fbChronic || AppOptions->ShowColorForChronicPrescrPart())
        Cell.Background = PrescriptionColour(Type, Cell["PART_ID"].toInt());
    Cell.Font.setItalic(Cell["CUSTOMER_ID"] == 0); // an unconfirmed prescription still lacks its patient
}

void TSalesNZOKForm::DoAfterShow()
{
    CheckGDPRData();
    LoadRequestedPeriods();
    Run(FundListHooks.RenewRequestedPeriods);
    TSaleListForm::DoAfterShow();
}

void TSalesNZOKForm::SellScanned(TKeyPresses Scan)
{
    TKeysAhead Keys(std::move(Scan));
    EnterCalledSales(Keys);
}

void TSalesNZOKForm::acAddExecute()
{
    ShowNewestSale(OpenNZOKSaleEditorFor(nullptr));
}

// Begins the next part of the current prescription. If that isn't a part that was given before, the user
// finds one by its patient: it is weeks old.
void TSalesNZOKForm::acAddNextPartExecute()
{
    int PatientID = -1, PreviousID = -1;
    if (HasRow() && TFundBlank(Row("PRESCRIPTION_TYPE_ID").AsInteger()) == fbChronic &&
        Row("SALE_DATE").AsDateTime().date() < N18Date())
        PreviousID = SaleID();
    else if (SelectClientByEGN(PatientID, true))
        PreviousID = ExecutePatientPrescriptionsInfo(PatientID, EEarlierSales::OfFund);
    ShowNewestSale(PreviousID >= 0 && OpenNextChronicPart(PreviousID));
}

void TSalesNZOKForm::acAddFromNHISExecute()
{
    ShowEPrescriptionLookup();
    ShowNewestSale();
}

void TSalesNZOKForm::acAddFromHubExecute()
{
    ShowNewestSale(SellEPrescriptionFromHub());
}

void TSalesNZOKForm::acCalculatorExecute()
{
    ExecutePrescriptionCalc();
    ShowNewestSale();
}

void TSalesNZOKForm::acPriceCalculatorExecute()
{
    N18Mode ? ExecuteOnePrescriptionPriceCalc() : ExecutePrescriptionPriceCalc();
    ShowNewestSale();
}

void TSalesNZOKForm::acEditExecute()
{
    if (Row("SALE_DATE").AsDateTime().date() != N18Date() && !May(raOpenOlderPrescriptions))
        throw EError("Нямате право да редактирате тази рецепта!\r\nИзпълнена е на предишен ден.");
    TSaleNZOKEditDlgForm Editor;
    Editor.LoadSale(SaleID());
    Editor.Execute();
    ShowNewestSale(false);
}

void TSalesNZOKForm::acDeleteExecute()
{
    if (N18Mode)
        acStornSale->Execute();
    else if (!IsReportedToFund(SaleID()))
        DeleteRow();
    else if (TakeBackReportedPrescription(SaleID()))
        LoadSales(true);
}

void TSalesNZOKForm::acPrintBlankExecute()
{
    PrintBlank(*LoadPrescription(SaleID()));
}

bool TSalesNZOKForm::PrintReceiptOfRow()
{
    return TPrescription::PrintPrescriptionReceiptByID(SaleID());
}

bool TSalesNZOKForm::VoidRow()
{
    return VoidN18PrescriptionById(SaleID());
}

void TSalesNZOKForm::PrintRows()
{
    TNomenclatureReportContext List(TNomenclatureReportContext::OtherSales, *dgrSales);
    List.StartDate = Start().date();
    List.EndDate = End().date();
    PreviewReport("Списък на видимите рецепти НЗОК", &List);
}

void TSalesNZOKForm::acFreePrescriptionCountExecute()
{
    FundListHooks.ShowFreePrescriptionCount();
}

void TSalesNZOKForm::acLotsExecute()
{
    FundListHooks.ShowLotDataCheck(Start().date(), End().date());
}

void TSalesNZOKForm::acChangePrescriptionNoExecute()
{
    TSaleEditNoFrm(ERenumbered::Prescriptions, this).ShowModal();
    LoadSales(false);
}

void TSalesNZOKForm::acShowLogsExecute()
{
    const int Chosen = SelectFromList("Дневници", {"Заявки към НЗИС", "Дневник на програмата за днес"});
    if (Chosen == 0)
        ShowNHISLogs();
    else if (Chosen == 1 && !QFileInfo::exists(GetDailyLogFileName()))
        ShowInfo("Днес в дневника на програмата няма записи.");
    else if (Chosen == 1)
        OpenDocument(GetDailyLogFileName());
}
