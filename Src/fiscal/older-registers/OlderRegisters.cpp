#include "Src/fiscal/older-registers/OlderRegisters.h"

#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/communicator/FPCommunicator.h"
#include "Src/fiscal/older-registers/RegisterFile.h"
#include "Src/fiscal/windows/N18Messages.h"

namespace {

void PrintOne(const TReceipt& Receipt)
{
    // TCashRegisterType has the same order.
    static const QList<void (*)(const TReceipt&)> Printers{
        PrintOnCarat,    PrintOnDatecs,      PrintOnEltrade, PrintOnDatecsFisk,
        PrintOnElektron, PrintOnEltradeFisk, PrintOnDaisy,   PrintOnElka2000,
    };
    const auto Print = Printers.value(AppOptions->CashRegisterType());
    if (!Print)
        throw EError("Изберете модела на касовия апарат в локалните настройки.");
    Print(Receipt);
}

// The register must have taken the last file before the next one replaces it.
void PrintAfterDelay(const TReceipt& Receipt)
{
    if (AppOptions->NextTicketDelay() > 0) {
        const TProgressMessage Progress("В изчакване...");
        PauseForDevice(AppOptions->NextTicketDelay() * 1000);
    }
    PrintOne(Receipt);
}

// The patient's receipt is out already, so the sale counts as printed whatever becomes of this one. Otherwise
// it could be voided though paid, or get the patient's receipt a second time.
void PrintFundShare(const TReceipt& Receipt)
{
    for (;;) {
        try {
            return PrintAfterDelay(Receipt);
        } catch (const EError& Error) {
            const bool IsInDoubt = dynamic_cast<const EDriverStopped*>(&Error);
            if (!AskN18Warning(Error.Message() +
                               "\r\n\r\nБележката на пациента е отпечатана, а тази за сумата на НЗОК " +
                               (IsInDoubt ? "може и да не е. Погледнете хартията." : "не е.") +
                               " Без нов опит трябва да я маркирате на апарата ръчно.\r\n"
                               "Желаете ли нов опит само за нея?"))
                return;
        }
    }
}

} // namespace

void PrintOnOlderRegister(TReceipt Receipt)
{
    if (Receipt.Source.Invoice) {
        PrintAfterDelay(Receipt);
        Receipt.IsCopy = true;
        return PrintAfterDelay(Receipt);
    }
    PrintOne(Receipt);
    Receipt.IsFundShare = Receipt.Source.Kind == EReceiptKind::Prescription &&
                          AppOptions->PrintNZOKTicket() && Receipt.FundTotal > 0;
    if (Receipt.IsFundShare)
        PrintFundShare(Receipt);
}

int GetLegacyFundPaymentNumber(TCashRegisterType Register)
{
    const TPaymentType Type{AppOptions->CashRegNZOKPaymentTypeID()};
    if (Type == ptVoucher && AppOptions->VaucherTickerPaymentType() > 0)
        return AppOptions->VaucherTickerPaymentType();
    if (Register != crCarat && Register != crDatecs && Register != crDatecsFisk)
        return int(Type);
    if (Type < ptCash || Type > ptVoucher)
        throw EError("Касовият апарат не познава плащането от НЗОК, указано в локалните настройки.");
    if (Type == ptCash)
        return Register == crDatecs ? 1 : 0;
    if (Type == ptDeferred && Register == crCarat)
        return 1;
    return Type == ptBank ? 2 : 3;
}
