#include "Src/special-sales/wholesale/WholesaleLaunchers.h"

#include "Src/sale/Sale.h"
#include "Src/special-sales/wholesale/WholeSaleEditDlgForm.h"
#include "Src/special-sales/wholesale/WholeSaleFinishDialog.h"

void ConnectWholesale()
{
    SalesListHooks.NewWholesale = [] {
        TWholeSaleEditDlgForm Editor;
        return Editor.Outcome(Editor.ExecuteAndFinish());
    };
    SalesListHooks.EditWholesale = [](int SaleID) {
        TWholeSaleEditDlgForm Editor;
        Editor.LoadSale(SaleID);
        Editor.ExecuteAndFinish();
    };
    SalesListHooks.FinishWholesale = [](TSale& Sale) { TWholeSaleFinishDialog(Sale).ShowModal(); };
}
