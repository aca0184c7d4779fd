#include "Src/nzok-calculators/Calculators.h"

#include "Src/counter/closing/KeysAhead.h"
#include "Src/fiscal/checks/DeviceChecks.h"
#include "Src/nzok-calculators/PrescriptionCalcForm.h"
#include "Src/nzok-calculators/PrescriptionPriceCalcDlgForm.h"

template <typename TWindow>
static bool RunCalculator()
{
    TKeysAhead Keys;
    return CheckN18DeviceBeforeSale() && TWindow().Execute();
}

void ExecutePrescriptionCalc()
{
    RunCalculator<TPrescriptionCalcForm>();
}

void ExecutePrescriptionPriceCalc()
{
    while (RunCalculator<TPrescriptionPriceCalcDlgForm>()) {
    }
}

void ExecuteOnePrescriptionPriceCalc()
{
    RunCalculator<TPrescriptionPriceCalcDlgForm>();
}
