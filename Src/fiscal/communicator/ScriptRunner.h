#pragma once

#include "Src/fiscal/FiscalDeviceSettings.h"
#include "Src/fiscal/receipts/PendingReceipt.h"

struct TScriptRun {
    EReceipt Outcome = EReceipt::NotPrinted;
    int DocumentNo = 0;         // the device's; 0 when it didn't tell
    QString ErrorText = {};     // also when the receipt was printed in spite of it
    bool MayLackReport = false; // the device may wait for the report of the day before
};

// Opens a receipt on the device, or a storno receipt when Storno tells what it refunds, executes the script
// (see ReceiptScript.h) and closes it. After a failure it leaves no receipt open, as far as the device can be
// reached, and the answer tells whether it was printed. It raises nothing.
TScriptRun RunReceiptScript(const QStringList& Script, const QString& UNP,
                            const TFiscalDeviceStornoSettings* Storno = nullptr);
