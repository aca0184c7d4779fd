#include "Src/special-sales/wholesale/WholesaleLaunchers.h"

#include "Src/sale/Sale.h"
#include "Src/special-sales/wholesale/WholeSaleEditDlgForm.h"
#include "Src/special-sales/wholesale/WholeSaleFinishDialog.h"

void ConnectWholesale()
{
    SalesListHooks.NewWholesale = [](std::unique_ptr<TSaleSource> Source) {
        TWholeSaleEditDlgForm Editor;
        Editor.SetSource(std::move(Source));
        return Editor.Outcome(Editor.ExecuteAndFinish());
    };
    SalesListHooks.EditWholesale = [](int SaleID) {
        TWholeSaleEditDlgForm Editor;
        Editor.LoadSale(SaleID);
        Editor.ExecuteAndFinish();
    };
    SalesListHooks.FinishWholesale = [](TSale& Sale) { TWholeSaleFinishDialog(Sale).ShowModal(); };
}
