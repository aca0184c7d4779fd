#pragma once

#include "Platform/grid/Grid.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/shared-ui/forms/TVNForm.h"

// When each workstation of the pharmacy last began and ended its work; this one stands out.
class TLoginStatsDialog : public TTVNForm {
    Q_OBJECT
    CONTROL(TGrid, dgrStats,
            {{"RN", "Рег. Но", 20},
             {"LOGIN_TIME", "Влизане", 22, "dd.mm.yyyy - hh:nn:ss"},
             {"LOGOUT_TIME", "Излизане", 22, "dd.mm.yyyy - hh:nn:ss"}});
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TLoginStatsDialog(QWidget* Owner = nullptr);

private:
    void acCloseExecute() { CloseWith(mrCancel); }

    std::unique_ptr<TQuery> FStats;
};
