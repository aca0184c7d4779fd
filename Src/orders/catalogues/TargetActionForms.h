#pragma once

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Platform/db/Query.h"
#include "Src/orders/catalogues/TargetAction.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QTimer>

// The target actions in which an order can take part, each with what it asks for.
class TDisplayActiveTADlg : public TGridForm {
    Q_OBJECT

public:
    CONTROL(TGrid, dbgrdActiveTA,
            {
                {"ID", "Код", 8},
                {"NAME", "Име", 50},
                {"START_DATE", "Начало", 11, "dd.mm.yyyy"},
                {"END_DATE", "Край", 11, "dd.mm.yyyy"},
            });
    CONTROL(TGrid, dgrdItems,
            {
                {"NAME", "Наименование", 50},
                {"DESCRIPTION", "Условия", 50},
            });
    ACTION(acOK, "&Избери", "Return");
    ACTION(acCancel, "&Отказ", "Esc");

    explicit TDisplayActiveTADlg(TDeliveryKind Store, QWidget* Owner = nullptr);

    int Chosen() const { return (*FActions)["ID"].AsInteger(); }

protected:
    void OpenRow() override { acOK->Execute(); }

private:
    void ShowItems();
    void acOKExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }

    const std::unique_ptr<TQuery> FActions, FItems;
    QTimer FRest;
};

// The goods of one target action, to be ordered in quantities that fulfil its conditions.
class TSaleTargetActionForm : public TGridForm {
    Q_OBJECT

public:
    CONTROL(TGrid, dgrItems);
    ACTION(acContinue, "&Продължи", "Ctrl+Return");
    ACTION(acExit, "&Изход", "");

    explicit TSaleTargetActionForm(TTargetAction& Action, QWidget* Owner = nullptr);

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    void GoToNext();
    void acContinueExecute();
    void acExitExecute() { CloseWith(mrCancel); }

    TTargetAction& FAction;
    TObjectView FView;
    bool FIsTyped = false;
};
