#pragma once

#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"

class TAccDocument;

// Edits how much of each line of an invoice a note gives back, or adds. A note can't do both.
class TAccDocumentEditDialog : public TTVNForm {
    Q_OBJECT
    CONTROL(TGrid, dgrItems,
            {
                {"ITEM_NAME", "Наименование", 45},
                {"ITEM_TOTAL", "Общо прод.цени с ДДС", 16, "0.00"},
                {"ITEM_TOTAL_COR", "Корекция прод.цени с ДДС", 16, "0.00", Editable()},
            });
    ACTION(acConfirm, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    TAccDocumentEditDialog(TAccDocument& Note, const TAccDocument& Invoice, QWidget* Owner = nullptr);

private:
    void acConfirmExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TAccDocument& FNote;
};
