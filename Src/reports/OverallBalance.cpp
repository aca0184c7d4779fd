#include "Src/reports/OverallBalance.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/windows/DateDialogs.h"
#include "Src/shared-ui/messages/ProgressMessage.h"
#include "Src/shared-ui/messages/WSOrderResponseForm.h"

namespace {

QString ReadOverallBalance(QDate First, QDate Last)
{
    const TProgressMessage Progress("Генериране на справка...");
    return FillStringsFromQuery("SELECT ARES FROM SP_SPR_OVERALL_BALANCE(:FROM_DATE, :TO_DATE)", "ARES",
                                {{"FROM_DATE", First.startOfDay()}, {"TO_DATE", Last.endOfDay()}})
        .join("\r\n");
}

} // namespace

void ShowOverallBalanceReport()
{
    QDate First = N18Date().addDays(1 - N18Date().day());
    QDate Last = First.addMonths(1).addDays(-1);
    if (!SelectDatePeriod(First, Last))
        return;
    if (Last < First)
        throw EError("Крайната дата е по-ранна от началната!");
    TWSOrderResponseForm::ShowResponse(ReadOverallBalance(First, Last), "СПРАВКА ОБЩ БАЛАНС");
}
