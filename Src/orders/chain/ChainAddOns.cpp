#include "Src/orders/chain/ChainAddOns.h"

#include "Src/orders/chain/CentralStoreGoods.h"
#include "Src/orders/chain/LineAvailability.h"
#include "Src/orders/chain/SiteFiles.h"
#include "Src/orders/chain/SiteGoods.h"
#include "Src/settings/AppGeneralOptions.h"

template <typename T>
static TOrderAddOnMaker ForSupplierOrder(bool (*IsWanted)())
{
    return [=](TOrderWindow& Window) -> std::unique_ptr<TOrderAddOn> {
        auto* Order = qobject_cast<TOrderForm*>(&Window);
        return Order && IsWanted() ? std::make_unique<T>(*Order) : nullptr;
    };
}

std::vector<TOrderAddOnMaker> ChainOrderAddOns()
{
    return {ForSupplierOrder<TSiteFiles>([] { return true; }), ForSupplierOrder<TCentralStoreGoods>([] {
                return IsVirelanMode() && GeneralOptions->EnableCentralStoreQuantityInOrders();
            }),
            ForSupplierOrder<TSiteGoods>(IsVirelanMode),
            ForSupplierOrder<TLineAvailability>([] { return IsVirelanMode() && MayAskTheChain(); })};
}
