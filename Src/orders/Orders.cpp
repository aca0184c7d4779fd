#include "Src/orders/Orders.h"

#include "Src/back-office/BackOffice.h"
#include "Src/core/DeliveryFiles.h"
#include "Src/nomenclatures/distributor/CatalogueRefresh.h"
#include "Src/nomenclatures/suppliers/SuppliersNomDetailForm.h"
#include "Src/orders/distributor/CatalogueFiles.h"
#include "Src/orders/distributor/DeliveryFiles.h"
#include "Src/orders/distributor/DeliveryFilesForm.h"
#include "Src/orders/internet/ServiceOrder.h"
#include "Src/orders/services/ServiceSettings.h"

void ConnectOrders()
{
    CheckDeliveryFiles = CheckDeliveriesInBackground;
    OfferDeliveryFiles = OfferReceivedFiles;
    DownloadDistributorCatalogue = DownloadCatalogueFiles;
    EditSupplierOrderSettings = EditServiceSettings;
    InternetOrderWindows.Order = [](const TInternetOrderChoice&) { OpenDistributorOrder(); };
    InternetOrderWindows.ServiceOrder = [](const TInternetOrderChoice& Choice) {
        OpenServiceOrder(Choice.SupplierID);
    };
}
