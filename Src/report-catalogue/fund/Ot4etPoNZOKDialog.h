#pragma once

#include "Src/report-catalogue/parameters/RptCommonParamDialog.h"

// The period of a report to the fund, by halves of a month. The form of these reports changed on 1 June 2009,
// and each kind keeps to its side of that day. Dates that are set before it opens are what it begins with.
class TOt4etPoNZOKDialog : public TRptCommonParamDialog {
public:
    enum EKind { OldForm = 1, NewForm, ForeignersOnly };

    PARAMETER(int, PrescriptionType, "Тип рецепта:", 0, TKeyItems()); // only for the old form
    PARAMETER(bool, UseStornedPrescriptionItems, "Включвай сторнираните позиции");

    explicit TOt4etPoNZOKDialog(EKind Kind, bool ShowStornoOption = false);

    // WHERE and ORDER BY for the rows SPR of the report's procedure.
    QString EndSQL() const;

private:
    void CheckForm() override;

    const EKind FKind;
};
