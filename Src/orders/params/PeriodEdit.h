#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Platform/forms/FormPart.h"
#include "Src/orders/lines/OrderParams.h"

#include <QTimeEdit>

// Two moments, each by its day and time.
class TPeriodEdit : public TFormPart {
    Q_OBJECT

public:
    TPeriodEdit();

    CONTROL(TDVObjectDateTimePicker, dtpStartDate);
    CONTROL(QTimeEdit, dtpStartTime);
    CONTROL(TDVObjectDateTimePicker, dtpEndDate, TSince(dtpStartDate));
    CONTROL(QTimeEdit, dtpEndTime);

    TOrderPeriod Period() const;
    void Show(const TOrderPeriod& Period);
};
