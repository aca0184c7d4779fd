#include "Src/core/documents/DeliveryKind.h"

#include "Platform/values/Errors.h"

TDeliveryKind KindOfStore(int ID)
{
    if (ID < StoreID(dkFreeSale) || ID > StoreID(dkConsignment))
        throw EError(QString("Няма склад с номер %1.").arg(ID));
    return static_cast<TDeliveryKind>(ID);
}
