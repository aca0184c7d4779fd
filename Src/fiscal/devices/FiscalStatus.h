#pragma once

#include "Src/fiscal/FiscalDeviceSettings.h"

#include <array>
#include <span>

// The status bytes that a device sends with its replies. Bit 3 of byte 2 is written 2.3.
using TFiscalStatus = std::array<quint8, 6>;

struct TStatusBit {
    int Byte;
    int Bit;
};

inline bool StatusBit(std::span<const quint8> Status, int Byte, int Bit)
{
    return (Status[static_cast<size_t>(Byte)] >> Bit & 1) != 0;
}

inline bool StatusBit(std::span<const quint8> Status, TStatusBit At)
{
    return StatusBit(Status, At.Byte, At.Bit);
}

bool IsStatusClear(const TFiscalStatus& Status);

// The set bits: "(0.2, 4.5)".
QString FormatStatusBits(const TFiscalStatus& Status);

// These know where each family keeps the flags that everybody asks for.
bool IsClockNotSet(TFiscalDeviceType Family, const TFiscalStatus& Status);
bool IsRefusedByMode(TFiscalDeviceType Family, const TFiscalStatus& Status);
bool IsFiscalReceiptOpen(TFiscalDeviceType Family, const TFiscalStatus& Status);
bool IsJournalNearlyFull(TFiscalDeviceType Family, const TFiscalStatus& Status); // and nothing worse
bool IsPaperOut(TFiscalDeviceType Family, const TFiscalStatus& Status);

// A fault that ends a command: the bit itself, and the bit that must be set as well for it to count.
struct TStatusFault {
    TStatusBit Together;
    TStatusBit Bit;
    const char* Message;
};

// Some devices say no more than that their fiscal memory has a fault.
inline constexpr char OtherMemoryFault[] =
    "Грешка във фискалната памет. Обърнете се към сервиза на устройството.";

// The first fault of the list that the status shows; nullptr when the command may count as done.
const TStatusFault* FindFault(std::span<const TStatusFault> Faults, std::span<const quint8> Status);
