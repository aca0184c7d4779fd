#pragma once

#include "Src/orders/internet/InternetOrderForm.h"

#include <QListWidget>
#include <QMenu>

// Several orders in one window: lines beyond the pharmacy's limits begin the next one. The orders stand in a
// list beside the lines, which can be moved between them.
class TSeveralOrders : public QObject, public TOrderAddOn {
public:
    explicit TSeveralOrders(TInternetOrderForm& Window);

    void Opened() override { ShowList(); }
    void BeforeAdd(const TOrderLine& Line) override;
    void LineChanged(TOrderLine&) override { ShowList(); }
    void LineDeleted(const TOrderLine&) override;

private:
    void ShowList();
    void EditLimits();
    void FillMenu();
    void Move(const std::vector<TOrderLine*>& Lines, int To);
    std::vector<TOrderLine*> Selected() const;
    void GatherTargets();

    TInternetOrderForm& FWindow;
    QListWidget* const FList;
    QMenu* const FMenu;
};
