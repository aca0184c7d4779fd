#include "Src/sale/editor/OpeningSale.h"

#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/counter/saving/SaleRecords.h"
#include "Src/fiscal/checks/UniqueNumber.h"
#include "Src/fiscal/users/N18Auditor.h"
#include "Src/sale/model/RetailSale.h"
#include "Src/settings/AppGeneralOptions.h"

bool BeginNewSale(TSale& Sale)
{
    if (!AssignN18DocumentUNP(Sale.N18Document, Sale.UserID()))
        return false;
    Sale.SetDocumentNo(NextDocumentNo(stFreeSale));
    Sale.SetDiscountMethod(TDiscountMethod(GeneralOptions->SALE_DISCOUNT_METHOD()));
    Check(Sale.Customer.Load(DefaultCustomerID),
          QString("Unable to load the default customer with ID=%1").arg(DefaultCustomerID));
    return true;
}

bool MayChangeStoredSale(const TSale& Sale)
{
    return UserHasRight(GetCurrentUserID(), raChangeStoredSales) && !IsN18AuditorLoggedIn &&
           !Sale.HasCorrection && Sale.LoyaltyEventID() == -1 &&
           (Sale.PaymentType() == ptCash || Sale.PaymentType() == ptMixed) && !Sale.HasCard();
}
