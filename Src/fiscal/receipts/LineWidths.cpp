#include "Src/fiscal/receipts/LineWidths.h"

#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/FiscalDeviceSettings.h"

namespace {

// However it is corrected, the names of the goods have some room.
int CorrectedWidth(int Width)
{
    return std::max(Width - AppOptions->CashRegisterPaperWidthFix() +
                        AppOptions->CashRegisterPaperWidthPosFix(),
                    Width / 2);
}

} // namespace

int GetCashRegisterLineWidth(int CashRegisterType, int PaperIndex)
{
    static const QList<int> Narrow{16, 17, 18, 24, 24, 30, 24, 24};
    static const QList<int> Wide{22, 22, 22, 30, 24, 30, 28, 30};
    return CorrectedWidth((PaperIndex == 0 ? Narrow : Wide).value(CashRegisterType));
}

int GetN18FiscalDeviceLineWidth(int DeviceType, int PaperIndex)
{
    return DeviceType == 0 ? 0 : CorrectedWidth(N18DeviceLineWidth(DeviceType) + PaperIndex);
}
