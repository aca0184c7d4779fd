#include "Src/nzok-reporting/claim/LotDataCheck.h"

#include "Src/core/database/DataModule.h"
#include "Src/core/Messages.h"
#include "Src/nomenclatures/parcels/MissingBatches.h"
#include "Src/nzok-reporting/claim/FundClaim.h"
#include "Src/shared-ui/messages/ProgressMessage.h"

#include <QSet>

static void FillWithMissing(TMissingBatches& Batches, QDate First, QDate Last)
{
    const TProgressMessage Progress("Проверка на данни за партиди ...");
    QSet<int> Listed;
    const TFundClaim Claim(DM->MainTransaction, First, Last);
    for (const auto& P : Claim.Prescriptions())
        for (const auto& Line : P.Lines)
            for (const TSoldPack& Pack : Line.Packs) {
                if (!Pack.BatchID.isEmpty() || Listed.contains(Pack.DeliveryItemID))
                    continue;
                Listed << Pack.DeliveryItemID;
                Batches.AddLot(Pack.DeliveryItemID, {P.No, P.SaleDate});
            }
}

void ShowNZOKLotDataCheck(bool ReadOnly, QDate Last, QDate First)
{
    TMissingBatches Batches("NZOKLotDataCheck", ReadOnly,
                            {{"PRESCRIPTION_NO", TFieldType::Integer}, {"SALE_DATE", TFieldType::DateTime}},
                            {{"PRESCRIPTION_NO", "Рецепта|Номер", 8},
                             {"SALE_DATE", "Рецепта|Дата на обсл.", 15, "dd.mm.yyyy hh:nn"}});
    FillWithMissing(Batches, First, Last);
    if (Batches.Rows.IsEmpty())
        ShowInfo(Format("Няма позиции с липсващи данни за партидни номера за период %s - %s!",
                        {First.toString("dd.MM.yyyy"), Last.toString("dd.MM.yyyy")}));
    else
        Batches.Execute();
}
