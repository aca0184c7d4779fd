#pragma once

#include "Library/Controls/DVEdit.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/sale/model/Distribution.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QScrollArea>

class QGridLayout;
class QToolButton;

// The lots of an article side by side, for the user to say how much each one gives. The buttons at the head
// of the rows sort them, with Ctrl by several criteria; the order is kept for the next time.
class TSaleQntDistributeDlgForm : public TTVNForm {
    Q_OBJECT
    CONTROL(QScrollArea, sbxLots);
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TSaleQntDistributeDlgForm(TSaleItem& Line, QWidget* Owner = nullptr);

    // True when the line has got its parts. Without stock it has none, and the window doesn't show.
    bool Execute();

private:
    void RestoreOrder(TSettings& R);
    void SortBy(TLotOrder Criterion, bool KeepOthers);
    void ShowLots();
    QToolButton* SortButton(TLotOrder Criterion);
    void AddColumn(QGridLayout& Table, qsizetype Index);
    void ShowQuantities();
    void Choose(qsizetype Index, const QString& Text);

    void DoAfterShow() override;
    bool KeyPreview(QKeyEvent& Key) override { return FStray.Refuse(Key, focusWidget()); }
    void acConfirmExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }

    TSaleItem& FLine;
    TQuantityDistribution FDistribution{FLine};
    QList<TLotOrder> FOrder{loDeliveryDate};
    QList<TDVEdit*> FQuantities;
    TStrayScans FStray;
};
