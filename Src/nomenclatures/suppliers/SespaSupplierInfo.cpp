#include "Src/nomenclatures/suppliers/SespaSupplierInfo.h"

#include "Src/nomenclatures/suppliers/Supplier.h"

TDialogControls TSespaSupplierInfo::GetDialogControls() const
{
    return {{"PostCode", "Пощ. код", MaxLength(10)},
            {"Licence", "Лиценз", MaxLength(20)},
            {"LicenceDrugs", "Лиценз опиати", MaxLength(20)},
            {"DoNotReportDeliveries", "Не отчитай доставки"}};
}

TDialogActions TSespaSupplierInfo::GetDialogActions()
{
    if (!SearchSespaWholesaler)
        return {};
    return {{"acSearchSupplierNomenclatureInfo", "Търсене", "F1", [this] { SearchSespaWholesaler(*this); }}};
}

bool EditSespaSupplierInfo(TSupplier& Supplier, QWidget* Owner)
{
    TSespaSupplierInfo Info;
    Info.SetPostCode(Supplier.SespaPostCode());
    Info.SetLicence(Supplier.SespaLicence());
    Info.SetLicenceDrugs(Supplier.SespaLicenceDrugs());
    Info.SetDoNotReportDeliveries(Supplier.SespaDoNoReportDeliveries());
    Info.SetWholesalerName(Supplier.Name());
    Info.SetWarehouseAddress(Supplier.Address());
    Info.SetEIK(Supplier.Bulstat());
    if (!Info.Execute(Owner))
        return false;
    Supplier.SetSespaPostCode(Info.PostCode().left(10));
    Supplier.SetSespaLicence(Info.Licence().left(20));
    Supplier.SetSespaLicenceDrugs(Info.LicenceDrugs().left(20));
    Supplier.SetSespaDoNoReportDeliveries(Info.DoNotReportDeliveries());
    if (!Info.EIK().isEmpty())
        Supplier.SetBulstat(Info.EIK());
    if (!Info.WarehouseAddress().isEmpty())
        Supplier.SetAddress(Info.WarehouseAddress());
    return true;
}
