#pragma once

#include "Platform/values/Errors.h"
#include "Src/fiscal/devices/FiscalPrinter.h"

// The workstation's fiscal device, whatever its family. Each operation goes to the family's driver, settles
// the answers that a family gives ambiguously, and raises EFiscalDevice when it was not done.

class EFiscalDevice : public EError {
public:
    EFiscalDevice(const QString& Message, const TFiscalResult& Result)
        : EError(Message), Answered(Result.Answered), Status(Result.Status)
    {}

    bool Answered; // the device has refused; else nobody knows whether it acted
    TFiscalStatus Status;
};

// Raises when the operation was not done. A label stands before the reason in the message.
void RequireDone(const TFiscalResult& Result, const QString& Label = {});

TFiscalPrinter& CurrentFiscalPrinter();

// Takes family, port and workstation number from the local settings; the operators stay.
void ApplyFDOptions();

// Asks the device who it is, into FDComSettings.
void ReadFDSerialNumbers();
bool IsUNPOfCurrentDevice(const QString& UNP);

// Waits while the windows stay alive.
void PauseForDevice(int Milliseconds);

// Call it between commands. Some Datecs devices lose those that come too fast: they are asked for their state
// in between, as often as the settings say.
void ThrottleCommands();

// Whether the device may have refused a receipt because it waits for yesterday's report: most say nothing
// more about it.
bool MayWaitForReport(const EFiscalDevice& Refusal);

void FPOpenFiscalReceipt(const QString& UNP);
void FPOpenStornoReceipt(const QString& UNP, const TFiscalDeviceStornoSettings& Storno);
void FPRegisterSale(const TFiscalSaleLine& Line);
void FPPrintText(const QString& Text);
void FPFeedPaper(int Lines);
std::optional<Currency> FPOpenReceiptTotal();             // none where the family doesn't tell it
void FPCalculateTotal(int PaymentIndex, Currency Amount); // see DevicePayments.h; 0 pays what is left
void FPCloseFiscalReceipt();
int FPGetLastDocumentNo();
std::optional<int> FPTryGetLastDocumentNo();

// What became of a fiscal receipt that was found open.
enum class ELeftReceipt { None, Annulled, PaidAndClosed };

// Leaves no receipt open. A receipt whose payment has begun
// can't be annulled any more: its rest is paid in cash.
ELeftReceipt FPCloseOpenTransaction();

// When these two return, the device has done it. The answer is what it complains about besides.
QString FPPrintReport(bool Zeroing);
QString FPServiceAmount(Currency Amount); // below 0: cash is taken out
void FPOpenDrawer();
void FPPrintDuplicate();
