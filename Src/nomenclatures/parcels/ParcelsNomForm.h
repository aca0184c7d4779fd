#pragma once

#include "Platform/db/Query.h"
#include "Src/shared-ui/lists/GridForm.h"

// The makers' batches that have been delivered. A blocked batch can't be sold until it is freed.
class TParcelsNomForm : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrParcels,
            {
                {"ARTICLE_ID", "Код", 7},
                {"CYR_NAME", "Стока", 44},
                {"PARCEL_NO", "Партида", 16},
                {"EXPIRY_DATE", "Годност", 11, "dd.mm.yyyy"},
                {"PACKS_LEFT", "Налични опаковки", 10, "0.##"},
                {"IS_BLOCKED", "Блокирана", 10, CheckBox()},
            });

public:
    ACTION(acBlock, "&Блокирай", "F6");
    ACTION(acFree, "&Освободи", "F7");
    ACTION(acClose, "&Затвори", "Esc");

    explicit TParcelsNomForm(QWidget* Owner = nullptr);

protected:
    void DatabaseChanged() override { FParcels->Refresh(); }
    void PrintRows() override;

private:
    void SetBlocked(bool Blocked);
    void acBlockExecute() { SetBlocked(true); }
    void acFreeExecute() { SetBlocked(false); }
    void acCloseExecute() { CloseWith(mrCancel); }

    std::unique_ptr<TQuery> FParcels;
};
