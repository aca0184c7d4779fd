#pragma once

#include "Src/counter/blank/LotGrid.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/shared-ui/forms/TVNForm.h"

// The window around a TLotGrid. A kind of sale derives
// its own, proposes the lots and applies them afterwards:
//
//     Propose(Quantity, "доставки");
//     if (ShowModal() == mrOk) ...
class TLotsForm : public TTVNForm {
    Q_OBJECT
    ACTION(acOK, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");
    ACTION(acShowHelp, "?", "F1");

protected:
    // The lots need not be loaded yet. More takes the kind's own buttons.
    TLotsForm(const TArticle& Article, QList<TLot>& Lots, QWidget* Owner);
    void LayOut(const std::vector<TAction*>& More = {});

    void Propose(int Required, const QString& DistributedBy); // shows the lots as they are now

    bool KeyPreview(QKeyEvent& Key) override;

    TLotGrid* const FGrid;

private:
    void acOKExecute();
    void acCancelExecute() { CloseWith(mrCancel); }
    void acShowHelpExecute();
    QString PackName() const;

    const TArticle& FArticle;
    const QList<TLot>& FLots;
    QList<TLot> FBeforeKeys;
    TStrayScans FStray;
};
