#pragma once

#include "Src/fiscal/devices/FiscalStatus.h"

// What the codes and bits of the Tremol devices mean.

QString TremolDeviceErrorText(quint8 Code);
QString TremolCommandErrorText(quint8 Code);

// Why a device is not ready; empty for a byte that says nothing of the kind.
QString TremolReadinessText(quint8 Byte);

// All that a status reports: " | липсва хартия,  | пълна ФП, ".
QString TremolStatusText(const TFiscalStatus& Status);
