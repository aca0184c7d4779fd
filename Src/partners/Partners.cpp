#include "Src/partners/Partners.h"

#include "Src/core/Services.h"
#include "Src/partners/agency/Agency.h"
#include "Src/partners/cards/ProductList.h"

void ConnectPartners()
{
    ConnectAgency();
    Services.UpdateCardProducts = UpdateDueProducts;
}
