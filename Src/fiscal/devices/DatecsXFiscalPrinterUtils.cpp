#include "Src/fiscal/devices/DatecsXFiscalPrinterUtils.h"

#include "Src/fiscal/devices/FiscalTexts.h"
#include "Src/fiscal/devices/PaymentCodes.h"

namespace {

constexpr TStatusFault DatecsXFaults[] = {
    {{0, 5}, {0, 4}, "Механизмът на печатащото устройство има неизправност."},
    {{0, 5}, {0, 1}, "Кодът на получената команда е невалиден."},
    {{0, 5}, {0, 0}, "Получените данни имат синтактична грешка."},
    {{0, 5}, {1, 1}, "Изпълнението на командата не е позволено в текущия фискален режим."},
    {{0, 5}, {2, 0}, "Свършила е хартията."},
    {{4, 5}, {4, 4}, "Фискалната памет е пълна."},
    {{4, 5}, {4, 0}, "Грешка при запис във фискалната памет."},
    {{4, 5}, {4, 5}, OtherMemoryFault},
    {{0, 6}, {0, 6}, "Отворен е капакът на принтера."},
    {{0, 2}, {0, 2}, "Часовникът не е установен."},
    {{1, 0}, {1, 0}, "При изпълнение на командата се е получило препълване на някои полета от сумите."},
    {{2, 2}, {2, 2}, "Край на КЛЕН (по-малко от 1 MB от КЛЕН свободни)."},
};

QString Fields(const QStringList& Texts)
{
    QString Result;
    for (QString Text : Texts)
        Result += Text.remove('\t') + "\t";
    return Result;
}

void CheckResult(const TReplyFields& Reply)
{
    if (Reply.Text(0) != "0")
        throw EFiscalRefusal(QString("Устройството отказва командата (код %1).").arg(Reply.Text(0)));
}

} // namespace

TDatecsXFiscalPrinter::TDatecsXFiscalPrinter()
    : TFramedFiscalPrinter({TFiscalFrame(4), '\t', DatecsXFaults, true})
{}

TFiscalResult TDatecsXFiscalPrinter::ExecuteChecked(const TFiscalCommand& Command, const TReplyReader& Read)
{
    return Execute(Command, [&](const TReplyFields& Reply) {
        CheckResult(Reply);
        if (Read)
            Read(Reply);
    });
}

TFiscalResult TDatecsXFiscalPrinter::ExecuteReceipt(const TFiscalCommand& Command)
{
    return ExecuteChecked(Command, [&](const TReplyFields& Reply) {
        if (Reply.Size() > 1)
            FCurrentReceiptNumber = Reply.Integer(1);
    });
}

TFiscalResult TDatecsXFiscalPrinter::ReadDateTime(QString& Text)
{
    return Execute({.Code = 62, .IsQuery = true}, [&](const TReplyFields& Reply) { Text = Reply.Text(1); });
}

TFiscalResult TDatecsXFiscalPrinter::SetDateTime(const QDateTime& DateTime)
{
    return Execute({.Code = 61, .Text = Fields({DeviceDateTimeText(DateTime)})},
                   [](const TReplyFields& Reply) {
                       if (Reply.Size() > 0)
                           CheckResult(Reply);
                   });
}

TFiscalResult TDatecsXFiscalPrinter::OpenFiscalReceipt(const TReceiptOpening& Opening,
                                                       TReceiptNumbers& Numbers)
{
    FCurrentReceiptNumber = 0;
    QStringList Texts = {QString::number(Opening.OperatorNumber), Opening.Password};
    if (!Opening.UNP.isEmpty())
        Texts += Opening.UNP;
    Texts << QString::number(Opening.WorkStationNumber) << "";
    const TFiscalResult Result =
        ExecuteReceipt({.Code = 48, .Text = Fields(Texts), .Password = Opening.Password});
    Numbers.Number1 = FCurrentReceiptNumber;
    return Result;
}

TFiscalResult TDatecsXFiscalPrinter::OpenStornoReceipt(const TReceiptOpening& Opening, int StornoCode,
                                                       const TFiscalDeviceStornoSettings& Storno,
                                                       TReceiptNumbers& Numbers)
{
    FCurrentReceiptNumber = 0;
    const bool IsInvoice = !Storno.InvoiceNo.isEmpty();
    const QString Password = TruncateText(Opening.Password, 8);
    const QString Text = Fields(
        {QString::number(Opening.OperatorNumber), Password, QString::number(Opening.WorkStationNumber),
         QString::number(StornoCode), Storno.DocumentNo, DeviceDateTimeText(Storno.StDateTime), Storno.StFMin,
         IsInvoice ? "I" : "", Storno.InvoiceNo, IsInvoice ? Storno.StornoReason : "", Opening.UNP});
    const TFiscalResult Result = ExecuteReceipt({.Code = 43, .Text = Text, .Password = Password});
    Numbers.Number1 = FCurrentReceiptNumber;
    return Result;
}

TFiscalResult TDatecsXFiscalPrinter::RegisterSale(const TFiscalSaleLine& Line)
{
    QString Name = Line.Text1;
    return ExecuteReceipt({.Code = 49,
                           .Text = Fields({TruncateText(Name.remove('\t'), 72), VatGroupDigit(Line.VatGroup),
                                           FormatAmount(Line.Price), QString::number(Line.Quantity, 'f', 3),
                                           "0", "", QString::number(Line.Number)})});
}

TFiscalResult TDatecsXFiscalPrinter::PrintFiscalText(const QString& Text,
                                                     const std::optional<TFiscalTextStyle>&)
{
    return ExecuteChecked({.Code = 54, .Text = Fields({Text})});
}

TFiscalResult TDatecsXFiscalPrinter::PrintClientData(const TFiscalClientData& Client)
{
    return ExecuteReceipt(
        {.Code = 57,
         .Text = Fields({TruncateText(Client.BuyerText1, 36), TruncateText(Client.BuyerText2, 36),
                         TruncateText(Client.BuyerText3, 36), TruncateText(Client.BuyerText5, 36),
                         TruncateText(Client.BuyerText6, 36), Client.IdFlag ? "1" : "0",
                         TruncateText(Client.BuyerText4, 13), TruncateText(Client.Identifier, 14)})});
}

TFiscalResult TDatecsXFiscalPrinter::CalculateTotal(const TFiscalPayment& Payment, TPaidTotal& Paid)
{
    const QString Text = Fields({PaymentCode(dtDatecsX, Payment.PaymentIndex), FormatAmount(Payment.Amount)});
    return ExecuteChecked({.Code = 53, .Text = Text}, [&](const TReplyFields& Reply) {
        Paid.PaidAmount = Reply.Text(1) == "D" ? -Reply.Amount(2) : Reply.Amount(2);
    });
}

TFiscalResult TDatecsXFiscalPrinter::CancelFiscalReceipt()
{
    return ExecuteChecked({.Code = 60});
}

TFiscalResult TDatecsXFiscalPrinter::CloseNonFiscalReceipt(int& Number)
{
    return ExecuteChecked(
        {.Code = 39}, [&](const TReplyFields& Reply) { Number = FCurrentReceiptNumber = Reply.Integer(1); });
}

TFiscalResult TDatecsXFiscalPrinter::SendClose(TReceiptNumbers& Numbers)
{
    // The receipt is printed by now: a number that can't be read doesn't make it a failure.
    const TFiscalResult Result = Execute({.Code = 56}, [&](const TReplyFields& Reply) {
        if (Reply.Size() > 0)
            CheckResult(Reply);
        if (Reply.Size() > 1)
            FCurrentReceiptNumber = Reply.Text(1).toInt();
    });
    Numbers.Number1 = FCurrentReceiptNumber;
    return Result;
}

TFiscalResult TDatecsXFiscalPrinter::GetFiscalTransactionStatus(bool, TTransactionStatus& Transaction)
{
    return Execute({.Code = 76, .IsQuery = true, .IsPatient = true}, [&](const TReplyFields& Reply) {
        Reply.Need(6);
        const int State = Reply.Integer(1);
        FCurrentReceiptNumber = Reply.Integer(2); // of the open receipt, else of the last one
        Transaction = {State > 0, State >= 1 && State <= 4, Reply.Integer(3), Reply.Amount(4),
                       Reply.Amount(5)};
    });
}

TFiscalResult TDatecsXFiscalPrinter::GetLastDocumentNumber(int& Number)
{
    Number = FCurrentReceiptNumber;
    TFiscalResult Result;
    Result.Done = Number != 0;
    if (!Result)
        Result.ErrorText = "Грешка при получаване на данни за номер на текущ бон!";
    return Result;
}

TFiscalResult TDatecsXFiscalPrinter::ReadDiagnosticInfo(bool Flag, TDiagnosticInfo& Info)
{
    return Execute({.Code = 90, .Text = Fields({Flag ? "1" : ""}), .IsQuery = true},
                   [&](const TReplyFields& Reply) { Info = ReadDiagnostic(Reply.Data(), Reply.All()); });
}

TFiscalResult TDatecsXFiscalPrinter::PrintDailyReport(bool Zeroing, bool, QString& ReplyText)
{
    return ExecuteChecked(
        {.Code = 69, .Text = Fields({Zeroing ? "Z" : "X"}), .ExtraWait = 18, .IsOnce = true},
        [&](const TReplyFields& Reply) { ReplyText = Reply.Text(1); });
}

TFiscalResult TDatecsXFiscalPrinter::ServiceCashInOut(Currency Amount, TServiceSums& Sums)
{
    const bool IsOut = Amount < 0;
    const QString Text = Fields({IsOut ? "1" : "0", FormatAmount(IsOut ? -Amount : Amount)});
    return Execute(
        {.Code = 70, .Text = Text, .ExtraWait = 9, .IsOnce = true}, [&](const TReplyFields& Reply) {
            Sums.Code = Reply.Text(0);
            CheckResult(Reply);
            const auto Sum = [&](int At) { return At < Reply.Size() ? Reply.Amount(At) / 100 : Currency(); };
            Sums = {Sums.Code, Sum(1), Sum(2), Sum(3)};
        });
}

TFiscalResult TDatecsXFiscalPrinter::FeedPaper(int Lines)
{
    return ExecuteChecked({.Code = 44, .Text = Fields({QString::number(Lines)})});
}

TFiscalResult TDatecsXFiscalPrinter::OpenDrawer()
{
    return ExecuteChecked({.Code = 106, .Text = Fields({""})});
}

TFiscalResult TDatecsXFiscalPrinter::PrintDuplicate()
{
    return ExecuteChecked({.Code = 109});
}

QString DeviceDateTimeText(const QDateTime& DateTime)
{
    return DateTimeText(DateTime) + (DateTime.isDaylightTime() ? " DST" : "");
}
