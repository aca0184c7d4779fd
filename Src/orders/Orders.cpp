#include "Src/orders/Orders.h"

#include "Src/back-office/BackOffice.h"
#include "Src/core/DeliveryFiles.h"
#include "Src/nomenclatures/distributor/CatalogueRefresh.h"
#include "Src/nomenclatures/suppliers/SuppliersNomDetailForm.h"
#include "Src/orders/catalogues/OfferedGoods.h"
#include "Src/orders/catalogues/SupplierArticleNomForm.h"
#include "Src/orders/chain/ChainAddOns.h"
#include "Src/orders/distributor/CatalogueFiles.h"
#include "Src/orders/distributor/DeliveryFiles.h"
#include "Src/orders/distributor/DeliveryFilesForm.h"
#include "Src/orders/dividing/DividedOrder.h"
#include "Src/orders/internet/DistributorStockCheck.h"
#include "Src/orders/internet/SeveralOrders.h"
#include "Src/orders/services/ServiceSettings.h"
#include "Src/orders/window/OrderForm.h"
#include "Src/settings/AppGeneralOptions.h"

#include <algorithm>

// Makes an add-on only for order windows whose rules ask for it.
template <typename T>
static TOrderAddOnMaker Where(bool TInternetOrderRules::*IsWanted)
{
    return [=](TOrderWindow& Window) -> std::unique_ptr<TOrderAddOn> {
        auto* Order = qobject_cast<TInternetOrderForm*>(&Window);
        return Order && Order->Rules().*IsWanted ? std::make_unique<T>(*Order) : nullptr;
    };
}

static std::unique_ptr<TOrderAddOn> OfferGoods(TOrderWindow& Window)
{
    auto* Order = qobject_cast<TInternetOrderForm*>(&Window);
    return Order ? std::make_unique<TOfferedGoods>(*Order) : nullptr;
}

static std::unique_ptr<TOrderAddOn> Divide(TOrderWindow& Window)
{
    auto* Order = qobject_cast<TOrderForm*>(&Window);
    return Order && GeneralOptions->ShowSupplierPriceLists() ? std::make_unique<TDividedOrder>(*Order)
                                                             : nullptr;
}

void ConnectOrders()
{
    OrderAddOns = {Where<TSeveralOrders>(&TInternetOrderRules::MayBeSeveral),
                   Where<TDistributorStockCheck>(&TInternetOrderRules::AsksStock), OfferGoods, Divide};
    std::ranges::copy(ChainOrderAddOns(), std::back_inserter(OrderAddOns));
    CheckDeliveryFiles = CheckDeliveriesInBackground;
    OfferDeliveryFiles = OfferReceivedFiles;
    DownloadDistributorCatalogue = DownloadCatalogueFiles;
    EditSupplierOrderSettings = EditServiceSettings;
    OpenSupplierCatalogue = ShowSupplierCatalogue;
}
