#pragma once

#include "Library/Controls/DVEdit.h"
#include "Platform/db/Query.h"
#include "Src/counter/people/EarlierSales.h"
#include "Src/shared-ui/lists/GridForm.h"

// The latest sales to one person: the user sees what was given before, and may choose one of them.
class TPatientPrescriptionsInfoForm : public TGridForm {
    Q_OBJECT
    CONTROL(TDVEdit, edLastXPrescriptions, etInteger);
    ACTION(acConfirm, "Потвърди", "Ctrl+Return");
    ACTION(acClose, "Затвори", "Esc");

public:
    TPatientPrescriptionsInfoForm(int CustomerID, EEarlierSales Mode, QWidget* Owner = nullptr);

    int SelectedSaleID = -1;

protected:
    void DoAfterShow() override { LoadSales(); }
    void OpenRow() override { acConfirm->Execute(); }

private:
    void LoadSales();
    void acConfirmExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    const int FCustomerID;
    const EEarlierSales FMode;
    const std::unique_ptr<TQuery> qryData;
    TGrid* const dgrData;
};
