#pragma once

#include "Src/fiscal/devices/DatecsFamilyPrinter.h"

// The Eltrade devices. A receipt with a unique sale number is opened by the operator's name instead of his
// number and password.
class TEltradeFiscalPrinter : public TDatecsFamilyPrinter {
public:
    TEltradeFiscalPrinter();

    TFiscalResult OpenFiscalReceipt(const TReceiptOpening& Opening, TReceiptNumbers& Numbers) override;
    TFiscalResult OpenStornoReceipt(const TReceiptOpening& Opening, int StornoCode,
                                    const TFiscalDeviceStornoSettings& Storno,
                                    TReceiptNumbers& Numbers) override;
    TFiscalResult PrintClientData(const TFiscalClientData& Client) override;

    // What a bit of the status means: bytes 0 to 5, bits 0 to 7.
    static QString GetStatusBitText(int ByteIndex, int Bit);

protected:
    QString CodeOfPayment(int PaymentIndex) const override;
};
