#pragma once

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/shared-ui/lists/GridForm.h"

// The barcodes of an article beyond its two main ones. Each change is stored at once.
class TArticleAdditionalBarcodesForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrAdditionalBarcodes, {{"BARCODE", "Баркод", 24}});

public:
    ACTION(acAdd, "Добави", "F5");
    ACTION(acDelete, "Изтрий", "F8");
    ACTION(acClose, "Затвори", "Esc");

    TArticleAdditionalBarcodesForm(int ArticleID, bool CanEdit, QWidget* Owner = nullptr);

private:
    void acAddExecute();
    void acDeleteExecute();
    void acCloseExecute() { CloseWith(mrCancel); }
    void CopyBarcode();

    const int FArticleID;
    std::unique_ptr<TQuery> FBarcodes;
};
