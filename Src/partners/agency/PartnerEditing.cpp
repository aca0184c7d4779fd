#include "Src/partners/agency/PartnerEditing.h"

#include "Src/core/users/UserRights.h"
#include "Src/customers/record/Customer.h"
#include "Src/nomenclatures/suppliers/SuppliersNomDetailForm.h"

bool MayEditSespaSuppliers()
{
    return HasRight(raSettings) && HasRight(raSuppliers) && HasRight(raNomenclatures);
}

bool MayEditSespaCustomers()
{
    return HasRight(raSettings) && HasRight(raCustomers) && HasRight(raNomenclatures);
}

bool EditSespaSupplier(int SupplierID)
{
    if (!MayEditSespaSuppliers())
        throw EError("Нямате право за редакция на номенклатура \"Доставчици\"!");
    TSupplier Supplier;
    return Supplier.Load(SupplierID) && TSuppliersNomDetailForm(Supplier).ShowModal() == mrOk;
}

bool EditSespaCustomer(int CustomerID)
{
    if (!MayEditSespaCustomers())
        throw EError("Нямате право за редакция на номенклатура \"Клиенти\"!");
    TCustomer Customer;
    return Customer.Load(CustomerID) && Customer.EditWithDialog();
}
