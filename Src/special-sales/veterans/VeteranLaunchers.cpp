#include "Src/special-sales/veterans/VeteranLaunchers.h"

#include "Src/sale/Sale.h"
#include "Src/special-sales/SpecialSales.h"
#include "Src/special-sales/veterans/VeteranGenericaNomForm.h"
#include "Src/special-sales/veterans/VeteranGroupNomForm.h"
#include "Src/special-sales/veterans/VetSaleEditDlgForm.h"

void ConnectVeteranSales()
{
    SalesListHooks.NewVeteranSale = [] {
        TVetSaleEditDlgForm Editor;
        return Editor.Outcome(Editor.Execute());
    };
    SalesListHooks.EditVeteranSale = [](int SaleID) {
        TVetSaleEditDlgForm Editor;
        Editor.LoadSale(SaleID);
        Editor.Execute();
    };
    SalesListHooks.ResumeVeteranSale = [] {
        TVetSaleEditDlgForm Editor;
        Editor.LoadAutoRecover();
        Editor.Execute();
    };
}

TForm* NewVeteranGroupsForm()
{
    return new TVeteranGroupNomForm;
}

TForm* NewVeteranGenericsForm()
{
    return new TVeteranGenericaNomForm;
}
