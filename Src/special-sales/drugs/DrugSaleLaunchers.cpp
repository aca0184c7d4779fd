#include "Src/special-sales/drugs/DrugSaleLaunchers.h"

#include "Src/counter/saving/SaleEditNoFrm.h"
#include "Src/counter/saving/SalePaper.h"
#include "Src/sale/corrections/CreditNotes.h"
#include "Src/sale/Sale.h"
#include "Src/special-sales/drugs/DrugSaleEditDlgForm.h"

void ConnectDrugSales()
{
    SalesListHooks.NewDrugSale = [] { TDrugSaleEditDlgForm().Execute(); };
    SalesListHooks.EditDrugSale = [](int SaleID) { TDrugSaleEditDlgForm(SaleID).Execute(); };
    SalesListHooks.PrintDrugSaleReceipt = [](int SaleID) {
        TDrugSale Sale(SaleID);
        return PrintStoredSaleReceipt(Sale);
    };
    SalesListHooks.VoidDrugSale = [](int SaleID) {
        TDrugSale Sale(SaleID);
        return VoidN18Sale(Sale);
    };
    SalesListHooks.RenumberDrugSales = [] { TSaleEditNoFrm(ERenumbered::DrugSales).ShowModal(); };
    CreditNoteHooks.LoadDrugSale = [](int SaleID) { return std::make_unique<TDrugSale>(SaleID); };
}
