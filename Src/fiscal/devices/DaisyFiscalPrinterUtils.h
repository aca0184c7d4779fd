#pragma once

#include "Src/fiscal/devices/DatecsFamilyPrinter.h"

// The Daisy devices.
class TDaisyFiscalPrinter : public TDatecsFamilyPrinter {
public:
    TDaisyFiscalPrinter();

    TFiscalResult OpenFiscalReceipt(const TReceiptOpening& Opening, TReceiptNumbers& Numbers) override;
    TFiscalResult OpenStornoReceipt(const TReceiptOpening& Opening, int StornoCode,
                                    const TFiscalDeviceStornoSettings& Storno,
                                    TReceiptNumbers& Numbers) override;
    TFiscalResult PrintClientData(const TFiscalClientData& Client) override;

protected:
    QStringList DateTimeFormats() const override;
};
