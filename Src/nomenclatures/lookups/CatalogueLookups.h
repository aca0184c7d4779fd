#pragma once

#include "Src/shared-ui/choosing/DocumentLookup.h"

// Choosing an article from what a supplier offers now, for an order: the distributor's catalogue, or that of
// a supplier who takes orders over the internet. The delivery type decides about prices: 1 free sale, 2 the
// health fund, which narrows the list to its goods. The chosen row has, for both, the columns
//
//     CODE  NZOK_CODE  NAME  PRICE  DISCOUNT  PROMO_DISCOUNT  PROMO_QUANTITY  IS_DRUG  EXPIRY_DATE
//
// and with groups, which are those of the pharmacy's own article, GROUP_NAME and PRODUCER_NAME.
TPickedRow SelectOrvelArticle(int DeliveryType);
TPickedRow SelectOrvelArticleWithGroup(int DistributorID, int DeliveryType);
TPickedRow SelectSupplierArticle(int SupplierID, int DeliveryType);
TPickedRow SelectSupplierArticleWithGroup(int SupplierID, int DeliveryType);
