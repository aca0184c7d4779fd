#pragma once

#include "Src/fiscal/DatecsFamilyPrinter.h"

// The Daisy devices.
class TDaisyFiscalPrinter : public TDatecsFamilyPrinter {
public:
    TDaisyFiscalPrinter();

    QString DateTimeFormat() const override;
    TFiscalResult OpenFiscalReceipt(const TReceiptOpening& Opening, TReceiptNumbers& Numbers) override;
    TFiscalResult OpenStornoReceipt(const TReceiptOpening& Opening, int StornoCode,
                                    const TFiscalDeviceStornoSettings& Storno,
                                    TReceiptNumbers& Numbers) override;
    TFiscalResult PrintClientData(const TFiscalClientData& Client) override;
};
