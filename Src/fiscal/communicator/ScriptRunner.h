#pragma once

#include "Src/fiscal/FiscalDeviceSettings.h"
#include "Src/fiscal/receipts/PendingReceipt.h"

struct TScriptRun {
    EReceipt Outcome = EReceipt::NotPrinted;
    int DocumentNo = 0;         // the device's; 0 when it didn't tell
    QString ErrorText = {};     // also of a receipt that was printed in spite of it
    bool MayLackReport = false; // that of the day before, for which the device waits
};

// Opens a receipt on the device, a storno one when it is told what that refunds, executes the script (see
// ReceiptScript.h) and closes it. After a failure it leaves no receipt open, as far as the device can be
// reached, and answers what that led to. It raises nothing.
TScriptRun RunReceiptScript(const QStringList& Script, const QString& UNP,
                            const TFiscalDeviceStornoSettings* Storno = nullptr);
