#include "Src/nzok-calculators/Calculators.h"

#include "Src/counter/closing/KeysAhead.h"
#include "Src/counter/saving/RightToSell.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/nzok-calculators/PrescriptionCalcForm.h"
#include "Src/nzok-calculators/PrescriptionPriceCalcDlgForm.h"
#include "Src/sale/Sale.h"
#include "Src/settings/SettingsNews.h"

// F5 or a scan during its receipt begins a direct sale.
template <typename TWindow>
static void RunCalculator()
{
    CheckRightToSell({});
    TKeysAhead Keys;
    if (CheckN18DeviceBeforeSale() && TWindow().Execute() && Keys.CallForNextSale())
        EnterCalledSales(Keys);
}

void ExecutePrescriptionCalc()
{
    RunCalculator<TPrescriptionCalcForm>();
}

void ExecutePrescriptionPriceCalc()
{
    CheckRightToSell({});
    TKeysAhead Keys;
    while (CheckN18DeviceBeforeSale() && TPrescriptionPriceCalcDlgForm().Execute())
        TakeNewSettings();
}

void ExecuteOnePrescriptionPriceCalc()
{
    RunCalculator<TPrescriptionPriceCalcDlgForm>();
}
