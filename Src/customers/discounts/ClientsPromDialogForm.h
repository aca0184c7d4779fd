#pragma once

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Src/customers/discounts/TierDiscounts.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QTabWidget>

// Asks for the period and the tiers by which regular customers get a discount, and leads on to the list of
// these customers. The workstation remembers the tiers, for free sales and for the fund apart.
class TAppGeneralOptionsClientsPromDialogForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVObjectComboBox, cbSaleType, "", {{"Свободни продажби", 1}, {"Здравна каса", 2}});
    CONTROL(QLabel, lblSubject);
    CONTROL(TDVObjectDateTimePicker, dtpStartDate);
    CONTROL(TDVObjectDateTimePicker, dtpEndDate, TSince(dtpStartDate));
    ACTION(acOK, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TAppGeneralOptionsClientsPromDialogForm(QWidget* Owner = nullptr);

private:
    struct TTiersPage {
        TTiers Tiers;
        std::array<TDVEdit*, 3> Thresholds = {}, Discounts = {};
    };

    TLayoutRows MakeTiersPage(bool ByTurnover);
    void ShowTiers();
    void ChangeSaleType();
    void ForEachKept(const std::function<void(const QString& Key, Currency& Value)>& Work);
    QString KeyPrefix() const { return FIsNZOK ? "NZOK" : "FreeSale"; }
    void acOKExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    std::array<TTiersPage, 2> FModes{{{{Currency(1)}}, {{Currency(0.01)}}}}; // by visits, by turnover
    QTabWidget* FPages = nullptr;
    bool FIsNZOK = false;
};
