#include "Src/fiscal/communicator/FPCommunicator.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/communicator/DevicePayments.h"
#include "Src/fiscal/wire/FiscalDevicePort.h"

namespace {

constexpr int StateQueries = 10;
constexpr int StateQueryPause = 500;

TFiscalDeviceType CurrentFamily()
{
    return FDComSettings().DeviceType;
}

bool IsDatecs()
{
    return CurrentFamily() == dtDatecs || CurrentFamily() == dtDatecsX;
}

// Asks for the state of the receipt until it is as expected: Datecs devices say "not in this mode" also to a
// command that they are still carrying out.
TFiscalResult WaitForReceiptState(bool Open, TFiscalResult Failed)
{
    for (int Query = 1; Query <= StateQueries; ++Query) {
        TTransactionStatus Transaction;
        const TFiscalResult Asked = CurrentFiscalPrinter().GetFiscalTransactionStatus(true, Transaction);
        if (!Asked) {
            Failed.Done = CurrentFamily() == dtDatecsX && !Open && Asked.Answered &&
                          !StatusBit(Asked.Status, 2, 3) && !StatusBit(Asked.Status, 2, 5);
            Failed.ErrorText += "\r\n" + Asked.ErrorText;
            break;
        }
        Failed.Done = Transaction.IsOpen == Open;
        if (Failed.Done)
            break;
        if (Query < StateQueries)
            PauseForDevice(StateQueryPause);
    }
    return Failed;
}

TFiscalResult ConfirmedByState(bool Open, const TFiscalResult& Result)
{
    return !Result && IsRefusedByMode(CurrentFamily(), Result.Status) ? WaitForReceiptState(Open, Result)
                                                                      : Result;
}

TReceiptOpening OpeningFor(const QString& UNP, bool IsStorno)
{
    const TFiscalDeviceComSettings& Settings = FDComSettings();
    return {
        .OperatorName = Settings.OperatorName,
        .OperatorNumber = IsStorno ? Settings.SaleCorOperatorNumber : Settings.OperatorNumber,
        .Password = IsStorno ? Settings.SaleCorOperatorPassword : Settings.OperatorPassword,
        .WorkStationNumber = Settings.WorkStationNumber,
        .UNP = UNP,
    };
}

int MapStornoType(TFDStornoType Type)
{
    if (CurrentFamily() == dtDaisy && Type != stTaxBaseReduction)
        return Type == stOperatorError ? 1 : 0;
    return Type;
}

TFiscalResult SendPayment(int PaymentIndex, Currency Amount)
{
    int Code = MapFDPaymentIndex(PaymentIndex);
    if (CurrentFamily() == dtDatecsX && (Code == 1 || Code == 2)) // by the terminal or without it
        Code = FDComSettings().UsePinPad ? 2 : 1;
    TPaidTotal Paid;
    return CurrentFiscalPrinter().CalculateTotal({.PaymentIndex = Code, .Amount = Amount}, Paid);
}

// Only the close decides whether this has worked: a receipt that is paid already refuses a payment, and only
// an invoice takes a buyer.
void PayAndClose()
{
    if (const TFiscalResult Paid = SendPayment(0, 0); !Paid.Answered)
        RequireDone(Paid, "Изчисляване на тотал");
    if (const TFiscalResult Told = CurrentFiscalPrinter().PrintClientData({.Identifier = "0000000000"});
        !Told.Answered)
        RequireDone(Told, "Отпечатване на данни за фактура");
    FPCloseFiscalReceipt();
}

} // namespace

void RequireDone(const TFiscalResult& Result, const QString& Label)
{
    if (Result)
        return;
    if (Label.isEmpty())
        throw EFiscalDevice(Result.ErrorText, Result);
    throw EFiscalDevice(Label + ": \r\n" + Result.ErrorText, Result); // the log shows the status, too
}

bool MayWaitForReport(const EFiscalDevice& Refusal)
{
    return CurrentFamily() == dtTremol ? Refusal.Message().contains("без дневен отчет")
                                       : Refusal.Answered && StatusBit(Refusal.Status, 1, 1);
}

TFiscalPrinter& CurrentFiscalPrinter()
{
    return FiscalPrinter(CurrentFamily());
}

void ApplyFDOptions()
{
    ReleaseFDComPort();
    TFiscalDeviceComSettings& Settings = FDComSettings();
    Settings.DeviceType = N18DeviceTypeToFamily(AppOptions->N18FDDeviceType(), Settings.IsKeyPadFiscalDevice);
    Settings.ComPort = QString("COM%1").arg(AppOptions->N18FDComPort());
    Settings.BaudRate = AppOptions->N18FDCOMBaudRate();
    Settings.OpenDrawerOnCashPayments = AppOptions->AdvancedOptions()->OpenDrawerOnCashPayments();
    const QVariant Number = GetQueryValue("SELECT WORKSTATION_NUMBER FROM N18_WORKSTATION WHERE ID = :ID",
                                          {{"ID", AppOptions->N18WorkStationID()}});
    Settings.WorkStationNumber = Number.isNull() ? 1 : Number.toInt();
}

void ReadFDSerialNumbers()
{
    TFiscalDeviceComSettings& Settings = FDComSettings();
    Settings.FPSerialNumber.clear();
    Settings.FPFiscalModuleNumber.clear();
    TDiagnosticInfo Device;
    TFiscalResult Result = CurrentFiscalPrinter().ReadDiagnosticInfo(false, Device);
    if (!Result.Answered)
        Result.ErrorText +=
            QString("\r\nПроверете дали устройството е включено и свързано към %1, и дали в Локални "
                    "настройки е избран неговият вид.")
                .arg(Settings.ComPort);
    RequireDone(Result);
    Settings.FPSerialNumber = Device.SerialNumber;
    Settings.FPFiscalModuleNumber = Device.FiscalMemoryNumber;
}

bool IsUNPOfCurrentDevice(const QString& UNP)
{
    return UNP.section('-', 0, 0) == FDComSettings().FPSerialNumber;
}

void PauseForDevice(int Milliseconds)
{
    GetFDComPort().Pause(Milliseconds);
}

void ThrottleCommands()
{
    TTransactionStatus Unheeded;
    for (int Query = 0; IsDatecs() && Query < AppOptions->N18FDSleepCommandCount(); ++Query)
        CurrentFiscalPrinter().GetFiscalTransactionStatus(false, Unheeded);
}

void FPOpenFiscalReceipt(const QString& UNP)
{
    TReceiptNumbers Numbers;
    RequireDone(
        ConfirmedByState(true, CurrentFiscalPrinter().OpenFiscalReceipt(OpeningFor(UNP, false), Numbers)));
}

void FPOpenStornoReceipt(const QString& UNP, const TFiscalDeviceStornoSettings& Storno)
{
    TReceiptNumbers Numbers;
    RequireDone(ConfirmedByState(
        true, CurrentFiscalPrinter().OpenStornoReceipt(OpeningFor(UNP, true),
                                                       MapStornoType(Storno.StornoType), Storno, Numbers)));
}

void FPRegisterSale(const TFiscalSaleLine& Line)
{
    RequireDone(CurrentFiscalPrinter().RegisterSale(Line));
}

void FPPrintText(const QString& Text)
{
    RequireDone(CurrentFiscalPrinter().PrintFiscalText(Text));
}

void FPFeedPaper(int Lines)
{
    RequireDone(CurrentFiscalPrinter().FeedPaper(Lines));
}

std::optional<Currency> FPOpenReceiptTotal()
{
    if (CurrentFamily() == dtTremol)
        return {};
    TTransactionStatus Receipt;
    RequireDone(CurrentFiscalPrinter().GetFiscalTransactionStatus(false, Receipt),
                "Проверка на сумата в устройството");
    return Receipt.Amount;
}

void FPCalculateTotal(int PaymentIndex, Currency Amount)
{
    RequireDone(SendPayment(PaymentIndex, Amount), "Изчисляване на тотал");
}

void FPCloseFiscalReceipt()
{
    TReceiptNumbers Numbers;
    const TFiscalResult Result = CurrentFiscalPrinter().CloseFiscalReceipt(Numbers);
    const bool MayBeClosing =
        !Result && IsStatusClear(Result.Status) && (IsDatecs() || CurrentFamily() == dtTremol);
    RequireDone(MayBeClosing ? WaitForReceiptState(false, Result) : ConfirmedByState(false, Result),
                "Затваряне на фискален бон");
}

int FPGetLastDocumentNo()
{
    int Number = 0;
    RequireDone(CurrentFiscalPrinter().GetLastDocumentNumber(Number), "Номер на последен документ");
    return Number;
}

std::optional<int> FPTryGetLastDocumentNo()
{
    int Number = 0;
    if (TTransactionStatus Unheeded; CurrentFamily() == dtDatecsX) // this asks for the number, too
        CurrentFiscalPrinter().GetFiscalTransactionStatus(false, Unheeded);
    return CurrentFiscalPrinter().GetLastDocumentNumber(Number) ? std::optional(Number) : std::nullopt;
}

ELeftReceipt FPCloseOpenTransaction()
{
    TFiscalPrinter& Printer = CurrentFiscalPrinter();
    TTransactionStatus Transaction;
    RequireDone(Printer.GetFiscalTransactionStatus(false, Transaction),
                "Проверка на статус на фискална транзакция");
    if (!Transaction.IsOpen)
        return ELeftReceipt::None;
    if (!Transaction.IsFiscal) {
        int Number = 0;
        RequireDone(ConfirmedByState(false, Printer.CloseNonFiscalReceipt(Number)),
                    "Затваряне на служебен бон");
        return ELeftReceipt::None;
    }
    const TFiscalResult Annulment = Printer.CancelFiscalReceipt();
    const bool IsStillOpen = IsFiscalReceiptOpen(CurrentFamily(), Annulment.Status);
    if (!IsStillOpen && (Annulment || IsRefusedByMode(CurrentFamily(), Annulment.Status)))
        return ELeftReceipt::Annulled;
    if (!IsStillOpen || IsPaperOut(CurrentFamily(), Annulment.Status))
        RequireDone(Annulment, "Анулиране на фискален бон");
    PayAndClose();
    return ELeftReceipt::PaidAndClosed;
}

QString FPPrintReport(bool Zeroing)
{
    QString Reply;
    const TFiscalResult Result = CurrentFiscalPrinter().PrintDailyReport(Zeroing, false, Reply);
    RequireDone(Result);
    return Result.Complaint;
}

QString FPServiceAmount(Currency Amount)
{
    TServiceSums Sums;
    const TFiscalResult Result = CurrentFiscalPrinter().ServiceCashInOut(Amount, Sums);
    RequireDone(Result);
    return Result.Complaint;
}

void FPOpenDrawer()
{
    CurrentFiscalPrinter().OpenDrawer(); // the cashier sees for himself whether it opened
}

void FPPrintDuplicate()
{
    RequireDone(CurrentFiscalPrinter().PrintDuplicate());
}
