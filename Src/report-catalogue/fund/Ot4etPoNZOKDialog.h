#pragma once

#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/report-catalogue/parameters/RptCommonParamDialog.h"

// The period of a report to the fund, by halves of a month. The form of these reports changed on 1 June 2009,
// and each kind keeps to its side of that day. Dates that are set before it opens are what it begins with.
class TOt4etPoNZOKDialog : public TRptCommonParamDialog {
public:
    enum EKind { OldForm = 1, NewForm, ForeignersOnly };

    PARAMETER(int, PrescriptionType, "Тип рецепта:", 0, TKeyItems()); // only for the old form
    PARAMETER(bool, UseStornedPrescriptionItems, "Включвай сторнираните позиции");

    explicit TOt4etPoNZOKDialog(EKind Kind, bool ShowStornoOption = false);

    // What of the claim the report lists. Part 1 has medicines and foods, part 2 medical devices, 0 both.
    TFundClaim::TWhich Listed(int SpecPart = 0) const;

private:
    void CheckForm() override;

    const EKind FKind;
};
