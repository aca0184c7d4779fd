#include "Src/report-catalogue/fund/Specification.h"

#include "Src/core/CutoverDates.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/core/ProgramClock.h"
#include "Src/documents/FundReports.h"
#include "Src/nzok-prescriptions/periods/FundCounters.h"
#include "Src/nzok-reporting/documents/ReportAtFund.h"
#include "Src/nzok-reporting/FundReporting.h"
#include "Src/nzok-reporting/notices/EInvoice.h"
#include "Src/nzok-reporting/notices/Notices.h"
#include "Src/nzok-reporting/notices/SettingsForms.h"
#include "Src/report-catalogue/common/CatalogueReport.h"
#include "Src/reports/NamedReports.h"
#include "Src/reports/ReportParameters.h"
#include "Src/settings/AppGeneralOptions.h"

#include <QScopedValueRollback>
#include <QScopeGuard>

namespace {

int BudgetRow(bool OfForeigners)
{
    return OfForeigners ? BudgetRowOfForeigners : BudgetRowOfInsured;
}

// The electronic invoice of the fund's newest notice for the period that has one.
std::optional<TFundInvoiceData> ElectronicInvoice(const TReportChoices& Period, bool OfForeigners,
                                                  bool IsCorrection)
{
    const QVariant File = GetQueryValue(
        R"(
        SELECT FIRST 1 E_INV_FILE_STORE_ID
        FROM NHIF_REPORT_MN_DATA
        WHERE DATE_FROM >= :SINCE AND DATE_TO < :UNTIL AND E_INV_FILE_STORE_ID IS NOT NULL
          AND NOM_BUDGET_PAR_ROW_CODE = :BUDGET_ROW AND MONTHNOTIF_FILE_TYPE_ID = :FILE_TYPE
        ORDER BY ID DESC)",
        Period.Moments() + TParams{{"BUDGET_ROW", BudgetRow(OfForeigners)},
                                   {"FILE_TYPE", IsCorrection ? CorrectionNotice : ReportNotice}});
    if (File.isNull())
        return {};
    if (!SpecificationHooks.ReadStoredFundEInvoice)
        throw EError("За периода има електронна фактура към НЗОК, която програмата още не може да прочете.");
    return SpecificationHooks.ReadStoredFundEInvoice(File.toInt());
}

// The numbers and days in the period's financial report;
// where it names no contract, those of the present one.
TFundInvoiceData PaperInvoice(const TReportChoices& Period, bool OfForeigners)
{
    TFundInvoiceData Data;
    Data.InvoiceDate = Data.ContractDate = Data.CorInvoiceDate = N18Date();
    const auto Take = [](const QVariantList& Row, int At, QString& No, QDate& Date) {
        if (Row.value(At).isNull())
            return;
        No = Row[At].toString();
        Date = Row[At + 1].toDate();
    };
    const QVariantList Report =
        GetQueryValue(R"(
        SELECT FIRST 1 I.INVOICE_NO, I.INVOICE_DATE, NULLIF(I.CONTRACT_NO, ''), I.CONTRACT_DATE,
               CAST((SELECT LIST(INVOICE_NO, ', ') FROM RZOK_COR_INVOICE WHERE RZOK_INVOICE_ID = I.ID) AS VARCHAR(200)),
               (SELECT MAX(INVOICE_DATE) FROM RZOK_COR_INVOICE WHERE RZOK_INVOICE_ID = I.ID)
        FROM RZOK_INVOICE I
        LEFT JOIN NHIF_REPORT_MN_DATA N ON N.E_INV_NUMBER = I.INVOICE_NO
        WHERE I.PERIOD_START = :START_DATE AND I.PERIOD_END = :END_DATE AND I.IS_INVOICE = 'F'
          AND COALESCE(N.NOM_BUDGET_PAR_ROW_CODE, :BUDGET_ROW) = :BUDGET_ROW
        ORDER BY I.ID)",
                      Period.Days() + TParams{{"BUDGET_ROW", BudgetRow(OfForeigners)}})
            .toList();
    Take(Report, 0, Data.InvoiceNo, Data.InvoiceDate);
    Take(Report, 2, Data.ContractNo, Data.ContractDate);
    Take(Report, 4, Data.CorInvoiceNo, Data.CorInvoiceDate);
    if (Data.ContractNo.isEmpty())
        Take(GetQueryValue("SELECT COMPANY_CONTRACT_NO, COMPANY_CONTRACT_DATE FROM RZOK WHERE ID = :ID",
                           {{"ID", GeneralOptions->PHARMACY_NO().left(2).toInt()}})
                 .toList(),
             0, Data.ContractNo, Data.ContractDate);
    return Data;
}

bool HasFundReport(QDate First, QDate Last)
{
    return QueryHasRows("SELECT 1 FROM FUND_REPORT WHERE FIRST_DAY = :FIRST AND LAST_DAY = :LAST",
                        {{"FIRST", First}, {"LAST", Last}});
}

void AddInvoiceParameters(const TFundInvoiceData& Data)
{
    TReportParameters& Shared = SharedReportParameters();
    Shared.SetParameterValue("NZOKInvoiceNo", Data.InvoiceNo);
    Shared.SetParameterValue("NZOKInvoiceDate", Data.InvoiceDate);
    Shared.SetParameterValue("CompanyContractNo", Data.ContractNo);
    Shared.SetParameterValue("CompanyContractDate", Data.ContractDate);
    Shared.SetParameterValue("NZOKCorInvoiceNo", Data.CorInvoiceNo);
    Shared.SetParameterValue("NZOKCorInvoiceDate", Data.CorInvoiceDate);
}

// False when the user gives up.
bool AskNZOKReportParameters(TOt4etPoNZOKDialog::EKind Kind, bool IsCorrection)
{
    TReportParameters& Shared = SharedReportParameters();
    TOt4etPoNZOKDialog Dialog(Kind, !IsCorrection);
    if (!Shared.GetParameterValue("OverrideSpecReportDateParams").isNull()) {
        Dialog.StartDate = Shared.GetParameterValue("StartDate").toDate();
        Dialog.EndDate = Shared.GetParameterValue("EndDate").toDate();
    }
    if (!Dialog.Execute())
        return false;

    Shared.Clear();
    Shared.SetParameterValue("StartDate", Dialog.StartDate);
    Shared.SetParameterValue("EndDate", Dialog.EndDate);
    if (!IsCorrection)
        Shared.SetParameterValue("UseStornedPrescriptionItems", FlagText(Dialog.UseStornedPrescriptionItems));

    const bool OfForeigners = Kind != TOt4etPoNZOKDialog::NewForm;
    std::optional<TFundInvoiceData> Electronic = ElectronicInvoice(Dialog, OfForeigners, IsCorrection);
    TFundInvoiceData Data = Electronic ? *Electronic : PaperInvoice(Dialog, OfForeigners);
    if (Data.InvoiceNo.isEmpty() && IsCorrection) { // the corrected electronic invoice has no note yet
        Electronic = ElectronicInvoice(Dialog, OfForeigners, false);
        Data = Electronic.value_or(Data);
    }
    if (Data.InvoiceNo.isEmpty()) {
        const bool IsMade = HasFundReport(Dialog.StartDate, Dialog.EndDate); // only its invoice is missing
        ShowWarning(QString("ВНИМАНИЕ! Все още няма %3 за периода %1 - %2. \n"
                            "Документът няма да съдържа попълнени данни за номер/дата на %4!")
                        .arg(Dialog.StartDate.toString("dd.MM.yyyy"), Dialog.EndDate.toString("dd.MM.yyyy"),
                             IsMade ? "издадена фактура към НЗОК" : "генериран отчет",
                             IsMade ? "фактура" : "отчет"));
    }
    if (const QString Unreported =
            IsCorrection ? QString() : UnreportedPrescriptionNos(Dialog.StartDate, Dialog.EndDate);
        !Unreported.isEmpty())
        ShowWarning(Format("След отчета към НЗОК са въведени рецепти № %s. Те не са в спецификацията.\r\n%s",
                           {Unreported, HowMissingOnesArePaid(Dialog.StartDate, Dialog.EndDate)}));
    if (const QString Returned = IsCorrection || Dialog.UseStornedPrescriptionItems()
                                     ? QString()
                                     : ReturnedAfterReport(Dialog.StartDate, Dialog.EndDate);
        !Returned.isEmpty())
        ShowWarning(
            Format("След отчета към НЗОК са върнати рецепти № %s. Фактурата за периода е и за тях.\r\n"
                   "За да са и в спецификацията, отметнете \"Включвай сторнираните позиции\".",
                   {Returned}));
    AddInvoiceParameters(Data);
    if (Electronic) {
        Shared.SetParameterValue("NZOKPharmacyNo", Electronic->PharmacyNo);
        Shared.SetParameterValue("NZOKUseSpecReportEDocumentData", "1");
    }
    return true;
}

// Asks for what the form of 2016 wants to know of the pharmacy. The report is printed without it, too.
void RequireNZOKSpecData()
{
    TAppGeneralOptions& G = *GeneralOptions;
    G.Load();
    QString Missing;
    if (G.SpecMasterPharmacistName().isEmpty() || G.SpecMasterPharmacistUIN().isEmpty())
        Missing += " - ръководител на аптеката - магистър-фармацевт\n";
    const QStringList Address{G.SpecDistrict(), G.SpecMunicipality(), G.SpecCity(),  G.SpecResidentialArea(),
                              G.SpecStreet(),   G.SpecStreetNo(),     G.SpecBlock(), G.SpecEntrance(),
                              G.SpecFloor(),    G.SpecApartment()};
    if (Address.join("").isEmpty())
        Missing += " - адрес на аптеката\n";
    if (Missing.isEmpty())
        return;

    ShowWarning("Във връзка с промените във формата на отчетните документи, \n"
                "влизащи в сила от 01.04.2016 год., НЗОК изисква предоставянето на данни \n"
                "за ръководител на аптеката - магистър-фармацевт и подробен адрес.\n\n"
                "В момента в опциите на програмата НЕ СА ВЪВЕДЕНИ ДАННИ за:\n\n" +
                Missing + "\nНатиснете \"ОК\" и ще Ви бъде предоставена възможност да ги въведете!");
    if (SpecificationHooks.ExecuteNZOKSpecDataDialog && SpecificationHooks.ExecuteNZOKSpecDataDialog())
        G.Save();
    else
        ShowWarning("Не въведохте необходимите за документа данни!\nТакива няма да присъстват в него.\n"
                    "Можете да ги въведете по всяко време от: \n"
                    "Настройки -> Общи настройки -> Данни за спецификации");
}

} // namespace

QString NZOKSpecificationTitle(TOt4etPoNZOKDialog::EKind Kind, bool IsCorrection, QDate Start)
{
    if (Kind == TOt4etPoNZOKDialog::ForeignersOnly)
        return IsCorrection ? "Коригираща спецификация (само чужденци)"
                            : "Отчет по НЗОК (само чужденци от 01.06.2009 г.)";
    if (Start.isValid() && !IsNZOKReport2016Period(Start))
        return IsCorrection ? "Коригираща спецификация" : "Отчет по НЗОК (от 01.06.2009 г.)";
    return IsCorrection ? "Коригираща спецификация (от 01.04.2016 г.)" : "Отчет по НЗОК (от 01.04.2016 г.)";
}

void RunNZOKSpecification(TOt4etPoNZOKDialog::EKind Kind, bool IsCorrection)
{
    if (!AskNZOKReportParameters(Kind, IsCorrection))
        return;
    const QDate Start = SharedReportParameters().GetParameterValue("StartDate").toDate();
    if (Kind == TOt4etPoNZOKDialog::NewForm && IsNZOKReport2016Period(Start)) {
        const auto& EnsureFundList = SpecificationHooks.EnsureNZOKArticleUpdateForPeriod;
        if (EnsureFundList && !EnsureFundList(Start))
            return;
        RequireNZOKSpecData();
    }
    const QScopedValueRollback Running(IsNZOKSpecificationRunning, true);
    RunNamedReport(NZOKSpecificationTitle(Kind, IsCorrection, Start));
}

void ConnectNZOKSpecifications()
{
    SpecificationHooks.ExecuteNZOKSpecDataDialog = [] { return ShowNZOKSpecDataWindow(); };
    SpecificationHooks.ReadStoredFundEInvoice = [](int FileStoreID) {
        const TStoredEInvoice Read = ReadEInvoiceHeader(FileStoreID);
        return TFundInvoiceData{Read.InvoiceNo,   Read.ContractNo,   Read.CorrectionNo,  Read.PharmacyNo,
                                Read.InvoiceDate, Read.ContractDate, Read.CorrectionDate};
    };
    FundReportingHooks.RunSpecification = [](bool OfForeigners, bool IsCorrection, QDate First, QDate Last) {
        TReportParameters& Shared = SharedReportParameters();
        const auto Forget = qScopeGuard([&] { Shared.Clear(); });
        Shared.SetParameterValue("StartDate", First);
        Shared.SetParameterValue("EndDate", Last);
        Shared.SetParameterValue("OverrideSpecReportDateParams", "1");
        RunNZOKSpecification(OfForeigners ? TOt4etPoNZOKDialog::ForeignersOnly : TOt4etPoNZOKDialog::NewForm,
                             IsCorrection);
    };
}

void RunExtendedSpecification(TOt4etPoNZOKDialog::EKind Kind)
{
    const QScopedValueRollback Extended(IsNZOKSpecificationExtended, true);
    RunNamedReport(NZOKSpecificationTitle(Kind, false, CutoverDate20090601));
}
