#include "Src/report-catalogue/fund/Ot4etPoNZOKDialog.h"

#include "Platform/values/Errors.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/ProgramClock.h"

namespace {

const QDate NZOKNewReportDate(2009, 6, 1);

const std::pair<const char*, const char*> PrescriptionTypes[] = {
    {"Всички", "1 = 1"},
    {"Пълен опис", "PRESCRIPTION_TYPE_ID IN (1, 2, 5) AND FREE_DRUG = 'F'"},
    {"Скъпо струващи по протокол - НЗОК", "PRESCRIPTION_TYPE_ID = 4 AND FREE_DRUG = 'F'"},
    {"Скъпо струващи по протокол - специалист", "PRESCRIPTION_TYPE_ID = 3 AND FREE_DRUG = 'F'"},
    {"Животоспасяващи и животоподдържащи", "FREE_DRUG = 'T'"},
    {"Всички без животоспасяващи и животоподдържащи", "FREE_DRUG = 'F'"},
    {"Скъпо струващи по протокол (всички)", "PRESCRIPTION_TYPE_ID IN (3, 4) AND FREE_DRUG = 'F'"},
};

} // namespace

TOt4etPoNZOKDialog::TOt4etPoNZOKDialog(EKind Kind, bool ShowStornoOption)
    : TRptCommonParamDialog({riHalfMonth, riOwn}), FKind(Kind)
{
    Caption = Kind == OldForm   ? "Отчет за НЗОК"
              : Kind == NewForm ? "Отчет по НЗОК"
                                : "Отчет по НЗОК (само чужденци)";
    SettingsName = "Ot4etPoNZOK" + QString::number(Kind);
    NotRemembered = {"UseStornedPrescriptionItems"};
    for (const auto& [Name, Condition] : PrescriptionTypes)
        PrescriptionType.Items.push_back({Name, static_cast<int>(PrescriptionType.Items.size())});
    PrescriptionType.Visible = Kind == OldForm;
    UseStornedPrescriptionItems.Visible = ShowStornoOption;
    const QDate Today = N18Date(), LastOldDay = NZOKNewReportDate.addDays(-1);
    GetHalfMonthPeriod(Kind == OldForm ? std::min(Today, LastOldDay) : std::max(Today, NZOKNewReportDate),
                       StartDate, EndDate);
}

void TOt4etPoNZOKDialog::CheckForm()
{
    TRptCommonParamDialog::CheckForm();
    const TReportChoices Shown = Entered();
    const QString Refusal = "Избраният отчет по НЗОК не може да обхваща избраният период!\r";
    if (FKind != OldForm && Shown.StartDate < NZOKNewReportDate)
        throw EError(Refusal + "Изберете начална дата на периода след " +
                     NZOKNewReportDate.toString("dd.MM.yyyy") + " включително!");
    if (FKind == OldForm && Shown.EndDate >= NZOKNewReportDate)
        throw EError(Refusal + "Изберете крайна дата по-малка от " +
                     NZOKNewReportDate.addDays(-1).toString("dd.MM.yyyy") + " включително!");
}

QString TOt4etPoNZOKDialog::EndSQL() const
{
    if (FKind == ForeignersOnly)
        return {};
    const QString Condition =
        FKind == OldForm ? PrescriptionTypes[PrescriptionType()].second : "SPR.PATIENT_EGN <> '0000000000'";
    return " WHERE " + Condition + " ORDER BY PRESCRIPTION_NO, IS_DETAIL DESC, MIN_SALE_ITEM_ID";
}
