#include "Src/fiscal/devices/FiscalStatus.h"

bool IsStatusClear(const TFiscalStatus& Status)
{
    return Status == TFiscalStatus{};
}

QString FormatStatusBits(const TFiscalStatus& Status)
{
    if (IsStatusClear(Status))
        return "(0,0,0,0,0,0)";
    QStringList Bits;
    for (int Byte = 0; Byte < 6; ++Byte) {
        for (int Bit = 0; Bit < 8; ++Bit) {
            if (StatusBit(Status, Byte, Bit))
                Bits += QString("%1.%2").arg(Byte).arg(Bit);
        }
    }
    return "(" + Bits.join(", ") + ")";
}

bool IsClockNotSet(TFiscalDeviceType Family, const TFiscalStatus& Status)
{
    return StatusBit(Status, 0, Family == dtTremol ? 3 : 2);
}

bool IsRefusedByMode(TFiscalDeviceType Family, const TFiscalStatus& Status)
{
    return (Family == dtDatecs || Family == dtDatecsX) && StatusBit(Status, 1, 1);
}

bool IsFiscalReceiptOpen(TFiscalDeviceType Family, const TFiscalStatus& Status)
{
    return StatusBit(Status, 2, 3) || (Family == dtTremol && StatusBit(Status, 2, 1));
}

bool IsJournalNearlyFull(TFiscalDeviceType Family, const TFiscalStatus& Status)
{
    return Family != dtTremol && StatusBit(Status, 2, 2) && !StatusBit(Status, 0, 5) &&
           !StatusBit(Status, 4, 5);
}

bool IsPaperOut(TFiscalDeviceType Family, const TFiscalStatus& Status)
{
    return StatusBit(Status, Family == dtTremol ? 1 : 2, 0);
}

const TStatusFault* FindFault(std::span<const TStatusFault> Faults, std::span<const quint8> Status)
{
    for (const TStatusFault& Fault : Faults) {
        if (StatusBit(Status, Fault.Together) && StatusBit(Status, Fault.Bit))
            return &Fault;
    }
    return nullptr;
}
