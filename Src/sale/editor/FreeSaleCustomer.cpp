#include "Src/sale/editor/FreeSaleCustomer.h"

#include "Library/texts/Texts.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/customers/Customers.h"
#include "Src/sale/entry/SaleDiscounts.h"
#include "Src/sale/model/RetailSale.h"

static bool MeetUnknownCustomer(TCustomer& Customer, const QString& Typed, EUnknownName UnknownName)
{
    const QString Quoted = "'" + QString(Typed).replace("'", "''") + "'!";
    if (IsDigitsOnly(Typed))
        throw EError("Не е открит клиент с баркод " + Quoted);
    if (UnknownName == EUnknownName::NewCustomer) {
        CheckMayAddCustomer();
        Customer.Load(DefaultCustomerID);
        Customer.SetName(Typed);
        return true;
    }
    if (!QueryHasRows("SELECT 1 FROM CUSTOMER WHERE UPPER(NAME) STARTING WITH :NAME",
                      {{"NAME", Typed.toUpper()}}))
        throw EError("Не е открит клиент с име " + Quoted);
    int ID = Customer.ID();
    return SelectClientWithVeteranBooklet(ID, false, Typed) && Customer.Load(ID);
}

void CheckMayAddCustomer()
{
    if (!UserHasRight(GetCurrentUserID(), raCustomers))
        throw EError("Нямате права за добавяне на нов клиент!");
}

TPersonRules FreeSaleCustomer(TCustomer& Customer, EUnknownName UnknownName, bool AlsoByEGN)
{
    return {
        .Find =
            [&Customer, AlsoByEGN](const QString& Typed) {
                return AlsoByEGN ? Customer.LoadByIDEGNBarcodeOrName(Typed)
                                 : Customer.LoadByIDBarcodeOrName(Typed);
            },
        .Unknown = [&Customer, UnknownName](
                       const QString& Typed) { return MeetUnknownCustomer(Customer, Typed, UnknownName); },
        .Select =
            [](int& ID) {
                return AppOptions->ShowVetBookletNoInCustomSelDirSale() ? SelectClientWithVeteranBooklet(ID)
                                                                        : SelectClient(ID);
            },
    };
}

void TreatVeteranAsCustomer(TSale& Sale)
{
    if (!Sale.Customer.IsVeteran())
        return;
    Sale.SetIsVeteranSale(false);
    ApplyVeteranDiscountRules(Sale);
}
