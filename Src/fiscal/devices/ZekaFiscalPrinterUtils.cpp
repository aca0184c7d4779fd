#include "Src/fiscal/devices/ZekaFiscalPrinterUtils.h"

#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"
#include "Src/fiscal/devices/FiscalTexts.h"
#include "Src/fiscal/devices/PaymentCodes.h"
#include "Src/fiscal/devices/TremolTexts.h"
#include "Src/fiscal/wire/FiscalDevicePort.h"
#include "Src/fiscal/wire/TremolLink.h"

namespace {

constexpr int StatusCommand = 32;
constexpr quint8 NoError = 0x30;

constexpr int StatusSize = 7;

// The sixth byte of the seven says nothing.
TFiscalStatus StatusOf(const QByteArray& Data)
{
    TFiscalStatus Status{};
    std::copy_n(Data.begin(), 5, Status.begin());
    Status[5] = static_cast<quint8>(Data[6]);
    return Status;
}

QString OperatorFields(const TReceiptOpening& Opening)
{
    return QString::number(Opening.OperatorNumber) + ";" + Opening.Password;
}

} // namespace

TFiscalResult TTremolFiscalPrinter::Execute(int Cmd, const QString& Text, QByteArray* Data)
{
    const QByteArray Frame = BuildTremolFrame(Cmd, DeviceBytes(Text));
    QByteArray Reply;
    TFiscalResult Result;
    Result.ErrorText = UseFDComPort([&](TSerialPort& Port) { Reply = ExchangeTremolFrame(Port, Frame); });
    if (!Result.ErrorText.isEmpty())
        return Result;
    const auto Response = ParseTremolReply(Reply, Cmd);
    if (!Response) {
        Result.ErrorText = IsTremolRejection(Reply) ? RejectedText : NoAnswerText;
        return Result;
    }
    Result.Answered = true;
    if (Response->IsAcknowledgement) {
        const auto [DeviceError, CommandError] = Response->Errors;
        Result.Status = {DeviceError, CommandError};
        Result.Done = DeviceError == NoError && CommandError == NoError;
        Result.ErrorText = TremolDeviceErrorText(DeviceError) + " / " + TremolCommandErrorText(CommandError);
        return Result;
    }
    Result.Done = true;
    if (Data)
        *Data = Response->Data;
    return Result;
}

TFiscalResult TTremolFiscalPrinter::Query(int Cmd, const QString& Text, QByteArray& Data)
{
    TFiscalResult Result = Execute(Cmd, Text, &Data);
    if (Result && Result.Status[0] == NoError) {
        Result.Done = false;
        Result.ErrorText = NoAnswerText;
    }
    return Result;
}

TFiscalResult TTremolFiscalPrinter::ReadStatus()
{
    QByteArray Data;
    TFiscalResult Result = Query(StatusCommand, {}, Data);
    if (Result && Data.size() < StatusSize) {
        Result.Done = false;
        Result.ErrorText = NoAnswerText;
    } else if (Result) {
        Result.Status = StatusOf(Data);
        Result.ErrorText = TremolStatusText(Result.Status);
    }
    return Result;
}

TFiscalResult TTremolFiscalPrinter::ReadDateTime(QString& Text)
{
    QByteArray Data;
    const TFiscalResult Result = Query(104, {}, Data);
    Text = FromWin1251(Data);
    return Result ? ReadStatus() : Result;
}

QStringList TTremolFiscalPrinter::DateTimeFormats() const
{
    return {"dd-MM-yyyy hh:mm", "dd-MM-yyyy hh:mm:ss", "dd-MM-yy hh:mm", "dd-MM-yy hh:mm:ss"};
}

TFiscalResult TTremolFiscalPrinter::SetDateTime(const QDateTime& DateTime)
{
    const TFiscalResult Result = Execute(72, DateTimeText(DateTime));
    return Result ? ReadStatus() : Result;
}

TFiscalResult TTremolFiscalPrinter::GetFiscalTransactionStatus(bool, TTransactionStatus& Transaction)
{
    const TFiscalResult Result = ReadStatus();
    Transaction = {};
    Transaction.IsFiscal = IsFiscalReceiptOpen(dtTremol, Result.Status);
    Transaction.IsOpen = Transaction.IsFiscal || StatusBit(Result.Status, 2, 0);
    return Result;
}

TFiscalResult TTremolFiscalPrinter::OpenFiscalReceipt(const TReceiptOpening& Opening, TReceiptNumbers&)
{
    return Execute(48, OperatorFields(Opening) + ";0;1;0" + (Opening.UNP.isEmpty() ? "" : "$" + Opening.UNP));
}

TFiscalResult TTremolFiscalPrinter::OpenStornoReceipt(const TReceiptOpening& Opening, int StornoCode,
                                                      const TFiscalDeviceStornoSettings& Storno,
                                                      TReceiptNumbers&)
{
    bool IsNumber = false;
    const int DocumentNo = Storno.DocumentNo.trimmed().toInt(&IsNumber);
    if (!IsNumber)
        throw EError(
            QString("Номерът на сторнирания документ \"%1\" не е цяло число.").arg(Storno.DocumentNo));
    const QStringList Fields = {OperatorFields(Opening),
                                "0;1;@",
                                QString::number(StornoCode),
                                QString("%1").arg(DocumentNo, 6, 10, QChar('0')),
                                Storno.StDateTime.toString("dd-MM-yy hh:mm"),
                                Storno.StFMin,
                                Opening.UNP};
    return Execute(48, Fields.join(';'));
}

TFiscalResult TTremolFiscalPrinter::RegisterSale(const TFiscalSaleLine& Line)
{
    const auto Clean = [](QString Text) { return Text.remove(';'); };
    QString Text = JoinLines(Clean(Line.Text1), Clean(Line.Text2), 36).leftJustified(36) + ";" +
                   VatGroupLetter(Line.VatGroup) + ";" + FormatAmount(Line.Price);
    if (Line.Quantity != 1)
        Text += "*" + FormatQuantity(Line.Quantity);
    return Execute(49, Text);
}

TFiscalResult TTremolFiscalPrinter::PrintFiscalText(const QString& Text,
                                                    const std::optional<TFiscalTextStyle>& Style)
{
    return Execute(55, StyledText(Text, Style));
}

TFiscalResult TTremolFiscalPrinter::PrintClientData(const TFiscalClientData&)
{
    TFiscalResult Result;
    Result.Done = true;
    return Result;
}

TFiscalResult TTremolFiscalPrinter::CalculateTotal(const TFiscalPayment& Payment, TPaidTotal&)
{
    const int Index = Payment.PaymentIndex;
    if (Index == 0 && Payment.Amount <= 0)
        return Execute(53, PaymentCode(dtTremol, Index) + ";0;\"");
    const int Chosen = FDOptions().N18OverrideZekaCardPaymentNumber;
    const bool IsChosen = Chosen > 0 && (Index == 7 || Index == 9);
    const QString Code = IsChosen ? QString::number(Chosen) : PaymentCode(dtTremol, Index);
    return Execute(53, Code + ";0;" + FormatAmount(Payment.Amount));
}

TFiscalResult TTremolFiscalPrinter::CancelFiscalReceipt()
{
    // The acknowledgement doesn't say whether the receipt is still open.
    TFiscalResult Result = Execute(57);
    if (!Result.Answered)
        return Result;
    const TFiscalResult After = ReadStatus();
    Result.Status = After.Status;
    return Result;
}

TFiscalResult TTremolFiscalPrinter::CloseNonFiscalReceipt(int&)
{
    return Execute(47);
}

TFiscalResult TTremolFiscalPrinter::SendClose(TReceiptNumbers&)
{
    return Execute(56);
}

TFiscalResult TTremolFiscalPrinter::GetLastDocumentNumber(int& Number)
{
    QByteArray Data;
    TFiscalResult Result = Query(113, {}, Data);
    if (!Result)
        return Result;
    Number = Data.trimmed().toInt(&Result.Done);
    if (!Result)
        Result.ErrorText =
            QString("Устройството не дава номер на последния документ: \"%1\"").arg(FromWin1251(Data));
    return Result;
}

TFiscalResult TTremolFiscalPrinter::ReadDiagnosticInfo(bool Flag, TDiagnosticInfo& Info)
{
    QByteArray Data;
    const TFiscalResult Result = Query(96, Flag ? "1" : "", Data);
    const QString Text = FromWin1251(Data);
    Info = ReadDiagnostic(Text, Text.split(';'));
    return Result;
}

TFiscalResult TTremolFiscalPrinter::PrintDailyReport(bool Zeroing, bool, QString& ReplyText)
{
    QByteArray Data;
    const TFiscalResult Result = Execute(127, Zeroing ? "Z" : "X", &Data);
    ReplyText = FromWin1251(Data);
    return Result;
}

TFiscalResult TTremolFiscalPrinter::ServiceCashInOut(Currency Amount, TServiceSums&)
{
    const TFiscalDeviceComSettings& Settings = FDComSettings();
    return Execute(59, QString("%1;%2;0;%3$1")
                           .arg(QString::number(Settings.OperatorNumber), Settings.OperatorPassword,
                                FormatAmount(Amount)));
}

TFiscalResult TTremolFiscalPrinter::FeedPaper(int Lines)
{
    TFiscalResult Result = Execute(43);
    for (int Line = 0; Line < Lines && Result; ++Line)
        Result = Execute(43);
    return Result;
}

TFiscalResult TTremolFiscalPrinter::OpenDrawer()
{
    return Execute(42);
}

TFiscalResult TTremolFiscalPrinter::PrintDuplicate()
{
    return Execute(58);
}
