#pragma once

#include "Src/shared-ui/lists/GridForm.h"

#include <QLineEdit>

// The base of windows in which the user takes one row of a list. He types at once, wherever he looks: the
// list narrows to the rows that hold all the words, the arrows move in it, Enter takes the row.
class TPickForm : public TGridForm {
    Q_OBJECT

public:
    CONTROL(QLineEdit, edSearch);
    CONTROL(TGrid, dgrRecords);
    ACTION(acConfirm, "&Избери", "Return");
    ACTION(acCancel, "&Откажи", "Esc");

protected:
    // Place and columns are kept under this key of the program.
    TPickForm(const QString& Caption, const QString& Key, const TGridColumns& Columns, QWidget* Owner);

    // Lays the window out, as the user left it, around rows that are opened afterwards.
    void PickFrom(TDataSet& Rows, const std::vector<TAction*>& More = {});

    void OpenRow() override { acConfirm->Execute(); }
    bool KeyPreview(QKeyEvent& Key) override;

    bool FNeedsChoice = false; // until the user types, moves or clicks, no row counts as chosen

private:
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }
};
