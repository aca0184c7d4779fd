#include "Platform/db/Statement.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"
#include "Src/core/users/UserRights.h"
#include "Src/nomenclatures/parcels/MissingBatches.h"
#include "Src/partners/agency/AgencyReport.h"
#include "Src/partners/agency/DataChecks.h"
#include "Src/shared-ui/messages/ProgressMessage.h"

#include <QSet>

int CountLotsWithoutBatch(const TSespaPeriod& Period)
{
    return GetQueryValue(
               R"(SELECT COUNT(*)
                  FROM SP_SPR_SESPA_PARCEL_DATA_CHECK1(:FROM_DATE, :TO_DATE, :DEL_TYPE_ID, :TRADE_OBJECT_TYPE)
                  WHERE PARCEL_NO = '')",
               SespaParams(Period))
        .toInt();
}

int CheckSespaParcelData(const TSespaPeriod& Period)
{
    TMissingBatches Batches("SespaLotDataCheck", !HasRight(raEditDeliveries));
    {
        const TProgressMessage Progress("Проверка на данни за партиди ...");
        QSet<int> Parcels;
        ForEachRow(DM->MainTransaction,
                   R"(SELECT DELIVERY_ITEM_ID, PARCEL_ID
                      FROM SP_SPR_SESPA_PARCEL_DATA_CHECK1(:FROM_DATE, :TO_DATE, :DEL_TYPE_ID, :TRADE_OBJECT_TYPE))",
                   SespaParams(Period), [&](const TStatement& Found) {
                       const int Parcel = Found.Value(1).toInt();
                       if (!Parcels.contains(Parcel))
                           Batches.AddLot(Found.Value(0).toInt());
                       Parcels << Parcel;
                   });
    }
    if (Batches.Rows.IsEmpty())
        return 0;
    Batches.Execute();
    return CountLotsWithoutBatch(Period); // a row may stand for several lots, and the number is that of one
}
