#pragma once

#include "Src/fiscal/devices/DatecsFamilyPrinter.h"

// The Datecs printers, and the Datecs cash registers with
// a keypad, which write several commands in their own way.
class TDatecsFiscalPrinter : public TDatecsFamilyPrinter {
public:
    TDatecsFiscalPrinter();

    TFiscalResult OpenFiscalReceipt(const TReceiptOpening& Opening, TReceiptNumbers& Numbers) override;
    TFiscalResult OpenStornoReceipt(const TReceiptOpening& Opening, int StornoCode,
                                    const TFiscalDeviceStornoSettings& Storno,
                                    TReceiptNumbers& Numbers) override;
    TFiscalResult PrintFiscalText(const QString& Text, const std::optional<TFiscalTextStyle>& Style) override;
    TFiscalResult PrintClientData(const TFiscalClientData& Client) override;

protected:
    TFiscalLinkTimes Times() const override;
};

// The faults of the Datecs printers, which the Eltrade devices share but for one.
std::span<const TStatusFault> DatecsFaults();

// The buyer's data as printers take them.
QString PrinterClientText(const TFiscalClientData& Client, const QString& Identifier);
