#include "Src/core/database/StockLedger.h"

#include "Library/messages/WaitForm.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"

bool TakeQuantity(int DeliveryItemID, int Quantity)
{
    return GetQueryValue("EXECUTE PROCEDURE SP_TAKE_QUANTITY (:LOT, :QUANTITY)",
                         {{"LOT", DeliveryItemID}, {"QUANTITY", Quantity}}) == "T";
}

void RecalcDenormalizedQuantities()
{
    TDVExecWaitForm Wait("Опресняване на данните...");
    Wait.Show();
    ChangeDatabase({lkSales, lkStock, lkArticles}, [] {
        OpenQuery("SELECT * FROM SP_CHECK_QNT_LEFT_DENORM")->RowCount(); // each row read is one put right
        LastArtDenormAutoRecalcDate.Write(N18Date());
    });
}
