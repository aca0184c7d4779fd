#pragma once

#include "Src/core/documents/DeliveryKind.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"

// Choosing an article from what a supplier offers now, for an order: the distributor's catalogue, or that of
// a supplier who takes orders over the internet. The store decides which prices are shown; for the health
// fund's store the list has only its goods. In both lookups the chosen row has the columns
//
//     CODE  NZOK_CODE  NAME  PRICE  DISCOUNT  PROMO_DISCOUNT  PROMO_QUANTITY  IS_DRUG  EXPIRY_DATE
//
// and with groups, which are those of the pharmacy's own article, GROUP_NAME and PRODUCER_NAME.
TPickedRow SelectOrvelArticle(TDeliveryKind Store);
TPickedRow SelectOrvelArticleWithGroup(int DistributorID, TDeliveryKind Store);
TPickedRow SelectSupplierArticle(int SupplierID, TDeliveryKind Store);
TPickedRow SelectSupplierArticleWithGroup(int SupplierID, TDeliveryKind Store);
