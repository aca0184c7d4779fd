#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/db/Query.h"
#include "Src/shared-ui/lists/GridForm.h"

// What was sent to the health system in a period, what it answered, and who has looked at it.
class TNHISLogsForm : public TGridForm {
    Q_OBJECT
    CONTROL(TDVObjectDateTimePicker, dtpStartDate);
    CONTROL(TDVObjectDateTimePicker, dtpEndDate, TSince(dtpStartDate));
    CONTROL(TGrid, dgrEvents,
            {
                {"LOG_DATE", "Време", 20, "dd.mm.yyyy hh:nn:ss"},
                {"EVENT_ID", "Събитие", 44, Aligned(Qt::AlignLeft)},
                {"USER_NAME", "Потребител", 28},
            });
    ACTION(acDetails, "&Детайли", "F6");
    ACTION(acClose, "&Затвори", "Esc");

public:
    TNHISLogsForm();

protected:
    void OpenRow() override { acDetails->Execute(); }

private:
    void LoadEvents();
    void acDetailsExecute();
    void acCloseExecute() { CloseWith(mrCancel); }

    std::unique_ptr<TQuery> FEvents;
};
