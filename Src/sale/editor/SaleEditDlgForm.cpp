#include "Src/sale/editor/SaleEditDlgForm.h"

#include "Library/texts/Texts.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/Session.h"
#include "Src/core/users/UserRights.h"
#include "Src/customers/Customers.h"
#include "Src/sale/entry/SaleDiscounts.h"
#include "Src/settings/AppOptions.h"

namespace {

// A name that nobody has is that of a new customer, who is stored with the sale.
bool NameNewCustomer(TCustomer& Customer, const QString& Typed)
{
    Customer.Load(DefaultCustomerID);
    Customer.SetName(Typed);
    return true;
}

bool MeetUnknownCustomer(TCustomer& Customer, const QString& Typed)
{
    const QString Quoted = "'" + QString(Typed).replace("'", "''") + "'!";
    if (IsDigitsOnly(Typed))
        throw EError("Не е открит клиент с баркод " + Quoted);
    if (!AppOptions->AdvancedOptions()->UseNewTypeSearchCustomerDirectSale())
        return NameNewCustomer(Customer, Typed);
    if (!QueryHasRows("SELECT 1 FROM CUSTOMER WHERE UPPER(NAME) STARTING WITH :NAME",
                      {{"NAME", Typed.toUpper()}}))
        throw EError("Не е открит клиент с име " + Quoted);
    int ID = Customer.ID();
    return SelectClientWithVeteranBooklet(ID, false, Typed) && Customer.Load(ID);
}

TPersonRules RetailCustomer(TCustomer& Customer)
{
    return {
        .Find =
            [&Customer](const QString& Typed) {
                if (!UserHasRight(GetCurrentUserID(), 2507))
                    throw EError("Нямате права за добавяне на нов клиент!");
                return Customer.LoadByIDBarcodeOrName(Typed);
            },
        .Unknown = [&Customer](const QString& Typed) { return MeetUnknownCustomer(Customer, Typed); },
        .Select =
            [](int& ID) {
                return AppOptions->ShowVetBookletNoInCustomSelDirSale() ? SelectClientWithVeteranBooklet(ID)
                                                                        : SelectClient(ID);
            },
    };
}

// A veteran who buys here pays for himself; his prescriptions have a window of their own.
void TreatVeteranAsCustomer(TSale& Sale)
{
    if (!Sale.Customer.IsVeteran())
        return;
    Sale.SetIsVeteranSale(false);
    ApplyVeteranDiscountRules(Sale);
}

} // namespace

TSaleEditDlgForm::TSaleEditDlgForm(QWidget* Owner)
    : TSaleEditorForm({.Kind = ESaleKind::Retail,
                       .Caption = "Директна продажба",
                       .RecoveryFileName = RetailRecoveryFileName,
                       .Customer = RetailCustomer,
                       .CustomerBrings = TreatVeteranAsCustomer,
                       .IsFreeDateChange = [](QDate From, QDate To) { return To >= From; }},
                      Owner)
{
    setObjectName("SaleEditDlgForm");
}

void TSaleEditDlgForm::Opened()
{
    if (FTransferInfo && !ApplyDocumentTransfer())
        CloseWith(mrCancel);
}

bool TSaleEditDlgForm::ApplyDocumentTransfer()
{
    if (FTransferInfo->CustomerID > 0)
        SetCustomer(FTransferInfo->CustomerID);
    QStringList Warnings;
    for (const TDocumentToSaleTransferItemInfo& Entry : FTransferInfo->Items)
        if (const QString Why = FSale.AddItemFromTransfer(Entry); !Why.isEmpty())
            Warnings << Format("Стока %d ", {Entry.ArticleID}) + Why;
    Refresh();
    ShowWarnings("Предупреждения при генериране", Warnings);
    return Warnings.isEmpty();
}
