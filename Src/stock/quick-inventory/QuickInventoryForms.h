#pragma once

#include "Library/Controls/ValueControls.h"
#include "Platform/grid/Grid.h"
#include "Src/stock/counting/CountingListForm.h"
#include "Src/stock/quick-inventory/QuickInventory.h"

TGridColumns QuickInventoryColumns();

// Chooses what a quick inventory counts, and opens its protocol.
class TInventorizationImediateStartForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVCombo, cbStore);
    CONTROL(TDVText, edRemark);
    CONTROL(TDVCheck, cbxAllShelves, "Всички рафтове");
    CONTROL(TKeyCheckList, clbShelves);
    CONTROL(TDVCheck, cbxAllGroups, "Всички групи");
    CONTROL(TKeyCheckList, clbGroups);
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TInventorizationImediateStartForm(QWidget* Owner = nullptr);

private:
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }
};

// Counts a quick inventory: the user scans or finds an article, and types how much is there of each lot.
// Counted lots stand below, the latest first.
class TQuickCountForm : public TCountingListForm {
    Q_OBJECT
    CONTROL(TGrid, dgrLots, QuickInventoryColumns());

public:
    explicit TQuickCountForm(QWidget* Owner = nullptr);

protected:
    bool IsRunning() const override { return QuickInventoryID() != 0; }
    int FindArticle(const QString& Text) override;
    void Count(int ArticleID) override;
};

// Shows what a quick inventory has counted and what is still to be counted, and ends it.
class TInventorizationImediateEndForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrLots, QuickInventoryColumns());
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TInventorizationImediateEndForm(QWidget* Owner = nullptr);

private:
    void acConfirmExecute() { CloseWith(ConfirmInventoryEnd() ? mrOk : mrCancel); }
    void acCancelExecute() { CloseWith(mrCancel); }

    const std::unique_ptr<TQuery> FLots;
};
