#pragma once

#include "Library/Controls/ValueControls.h"
#include "Library/DVObjectDataSet/ObjectView.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"
#include "Src/shared-ui/lists/GridScan.h"
#include "Src/stock/transfers/LinkedLots.h"

// The base of windows in which the user says how much each lot of a list shall give to one article of the
// fund. Confirming moves all of that. Each window has its own controls above the list.
class TLinkedLotsForm : public TTVNForm {
    Q_OBJECT

protected:
    CONTROL(QCheckBox, cbxUsePackQuantities, "Показвай количествата в опаковки");
    CONTROL(TGrid, dgrLinkedArticles,
            {
                {"ARTICLE_ID", "Код", 5},
                {"NZOK_CODE", "НЗОК код", 6},
                {"ARTICLE_CYR_NAME", "Наименование", 36},
                {"QUANTITY_LEFT", "Нал. кол.", 8},
                {"GIVEN_QUANTITY", "Изп. кол.", 8, Sum()},
                {"QUANTITY_LEFT_PACKS", "Нал. кол. (опак.)", 14, Aligned(Qt::AlignRight),
                 SortedBy("QUANTITY_LEFT")},
                {"GIVEN_QUANTITY_PACKS", "Изп. кол. (опак.)", 14, Aligned(Qt::AlignRight),
                 SortedBy("GIVEN_QUANTITY")},
                {"PARCEL_NO", "Партида", 9},
                {"EXPIRY_DATE", "Ср. годност", 10, "dd.mm.yyyy"},
                {"DELIVERY_NO", "Дост. номер", 6},
                {"DEL_TYPE_NAME", "Тип", 8},
                {"SALE_PRICE", "Прод. цена", 7, "0.00"},
                {"SHELF_NAME", "Рафт", 8},
            });
    ACTION(acAddPack, "Добави опаковка", "");
    ACTION(acRemovePack, "Премахни опаковка", "");
    ACTION(acAddUnit, "Добави таблетка", "");
    ACTION(acRemoveUnit, "Премахни таблетка", "");
    ACTION(acKeys, "?", "");
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

    TLinkedLotsForm(const QString& Caption, TLinkedLots& Lots, QWidget* Owner);

    void LayUnder(const TLayoutRow& Head);
    void Read(const std::function<void()>& Load); // loads the lots, and shows that it is at work
    void GoToLots(QWidget* Otherwise); // sets the focus on the lots, or on Otherwise when there are none

    bool KeyPreview(QKeyEvent& Key) override;

    TLinkedLots& FLots;

private:
    void ShowQuantitiesInPacks(bool InPacks);
    void Step(void (TLinkedLots::*Add)(TLinkedLot&, int) const, int Count);
    void acAddPackExecute() { Step(&TLinkedLots::AddPacks, 1); }
    void acRemovePackExecute() { Step(&TLinkedLots::AddPacks, -1); }
    void acAddUnitExecute() { Step(&TLinkedLots::AddUnits, 1); }
    void acRemoveUnitExecute() { Step(&TLinkedLots::AddUnits, -1); }
    void acKeysExecute();
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TObjectView& FView;
    TGridScan FScan{*dgrLinkedArticles};
};

// Moves the lots, and shows that it is at work. False after a failure, which the user has seen.
bool TransferLinkedLots(TLinkedLots& Lots);
