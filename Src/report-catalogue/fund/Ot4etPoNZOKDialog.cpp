#include "Src/report-catalogue/fund/Ot4etPoNZOKDialog.h"

#include "Platform/values/Errors.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/ProgramClock.h"

#include <algorithm>

namespace {

const QDate NZOKNewReportDate(2009, 6, 1);

using TClaimed = TFundClaim::TPrescription;

bool IsPaid(const TClaimed& P, std::initializer_list<int> Types)
{
    return !P.IsFree() && std::ranges::find(Types, P.TypeID) != Types.end();
}

const std::pair<const char*, bool (*)(const TClaimed& P)> PrescriptionTypes[] = {
    {"Всички", [](const TClaimed&) { return true; }},
    {"Пълен опис",
     [](const TClaimed& P) {
         return IsPaid(P, {1, 2, 5});
     }},
    {"Скъпо струващи по протокол - НЗОК", [](const TClaimed& P) { return IsPaid(P, {4}); }},
    {"Скъпо струващи по протокол - специалист", [](const TClaimed& P) { return IsPaid(P, {3}); }},
    {"Животоспасяващи и животоподдържащи", [](const TClaimed& P) { return P.IsFree(); }},
    {"Всички без животоспасяващи и животоподдържащи", [](const TClaimed& P) { return !P.IsFree(); }},
    {"Скъпо струващи по протокол (всички)",
     [](const TClaimed& P) {
         return IsPaid(P, {3, 4});
     }},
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

TFundClaim::TWhich TOt4etPoNZOKDialog::Listed(int SpecPart) const
{
    if (FKind != OldForm)
        return TFundClaim::Of(SpecPart, FKind == NewForm ? EPatients::WithEGN : EPatients::Foreign);
    return [IsOfType = PrescriptionTypes[PrescriptionType()].second](
               const TClaimed& P, const TFundClaim::TLine&) { return IsOfType(P); };
}
