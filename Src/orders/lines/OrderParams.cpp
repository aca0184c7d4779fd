#include "Src/orders/lines/OrderParams.h"

#include "Src/core/ProgramClock.h"

TOrderPeriod Today()
{
    const QDateTime Start = N18Date().startOfDay();
    return {Start, Start};
}
