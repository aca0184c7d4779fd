#pragma once

#include "Library/Controls/ValueControls.h"
#include "Platform/db/Query.h"
#include "Src/shared-ui/lists/GridForm.h"

// The health system's lists of codes as the pharmacy has them, and their renewal.
class TNHISNomenclaturesForm : public TGridForm {
    Q_OBJECT
    CONTROL(TDVCombo, cbxNomenclature);
    CONTROL(TGrid, dgrCodes,
            {
                {"KEY_DATA", "Код", 12, Count("0 кода|1 код")},
                {"DATA2", "Наименование", 45},
                {"DATA1", "На английски", 40},
                {"DATA3", "Код по НЗОК", 12},
            });
    ACTION(acDownload, "&Обнови от НЗИС", "F5");
    ACTION(acClose, "&Затвори", "Esc");

public:
    TNHISNomenclaturesForm();

private:
    void LoadCodes();
    void acDownloadExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    std::unique_ptr<TQuery> FCodes;
};
