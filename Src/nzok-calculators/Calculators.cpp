#include "Src/nzok-calculators/Calculators.h"

#include "Src/counter/closing/KeysAhead.h"
#include "Src/counter/saving/RightToSell.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/nzok-calculators/PrescriptionCalcForm.h"
#include "Src/nzok-calculators/PrescriptionPriceCalcDlgForm.h"
#include "Src/sale/Sale.h"
#include "Src/settings/SettingsNews.h"

// Runs a calculator. If F5 was pressed or a code scanned during its receipt, a direct sale follows.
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
