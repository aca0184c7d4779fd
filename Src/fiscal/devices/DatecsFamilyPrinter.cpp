#include "Src/fiscal/devices/DatecsFamilyPrinter.h"

#include "Src/fiscal/devices/FiscalTexts.h"
#include "Src/fiscal/devices/PaymentCodes.h"

TDatecsFamilyPrinter::TDatecsFamilyPrinter(const TDatecsFamily& Family)
    : TFramedFiscalPrinter({TFiscalFrame(1), ',', Family.Faults, Family.IsLogged}), FFamily(Family)
{}

TFiscalResult TDatecsFamilyPrinter::ReadDateTime(QString& Text)
{
    return Execute({.Code = 62, .IsQuery = true}, [&](const TReplyFields& Reply) { Text = Reply.Data(); });
}

TFiscalResult TDatecsFamilyPrinter::SetDateTime(const QDateTime& DateTime)
{
    return Execute({.Code = 61, .Text = DateTimeText(DateTime)});
}

TFiscalResult TDatecsFamilyPrinter::RegisterSale(const TFiscalSaleLine& Line)
{
    const auto Clean = [](QString Text) { return Text.remove('\t'); };
    QString Text = JoinLines(Clean(Line.Text1), Clean(Line.Text2), 42) + "\t" +
                   VatGroupLetter(Line.VatGroup) + FormatAmount(Line.Price);
    if (Line.Quantity != 1)
        Text += "*" + FormatQuantity(Line.Quantity);
    return Execute({.Code = 49, .Text = Text});
}

TFiscalResult TDatecsFamilyPrinter::PrintFiscalText(const QString& Text,
                                                    const std::optional<TFiscalTextStyle>&)
{
    return Execute({.Code = 54, .Text = Text});
}

QString TDatecsFamilyPrinter::CodeOfPayment(int PaymentIndex) const
{
    return PaymentCode(FFamily.Type, PaymentIndex);
}

TFiscalResult TDatecsFamilyPrinter::CalculateTotal(const TFiscalPayment& Payment, TPaidTotal& Paid)
{
    QString Text = JoinLines(Payment.Text1, Payment.Text2, 36) + "\t";
    if (Payment.PaymentIndex != 0 || Payment.Amount > 0)
        Text += CodeOfPayment(Payment.PaymentIndex) + FormatAmount(Payment.Amount);
    return Execute({.Code = 53, .Text = Text}, [&](const TReplyFields& Reply) {
        const QString& Data = Reply.Data();
        if (!Data.isEmpty() && QString("FEI").contains(Data[0]))
            throw EFiscalRefusal(QString("Устройството отказва плащането (%1).").arg(Data[0]));
        if (Data.size() < 2)
            throw EError("Липсва платената сума.");
        Paid.PaidCode = static_cast<int>(qMax<qsizetype>(0, QString(FFamily.PaidCodes).indexOf(Data[0])));
        Paid.PaidAmount = TReplyFields(Data.mid(1), '\0').Amount(0);
    });
}

TFiscalResult TDatecsFamilyPrinter::CancelFiscalReceipt()
{
    return Execute({.Code = FFamily.CancelCommand});
}

TFiscalResult TDatecsFamilyPrinter::CloseNonFiscalReceipt(int& Number)
{
    return Execute({.Code = 39}, [&](const TReplyFields& Reply) { Number = Reply.Integer(0); });
}

TFiscalResult TDatecsFamilyPrinter::ExecuteReceipt(const TFiscalCommand& Command, TCounters Counters,
                                                   TReceiptNumbers& Numbers)
{
    Numbers = {};
    return Execute(Command, [&](const TReplyFields& Reply) {
        if (Reply.Data().startsWith('F'))
            throw EFiscalRefusal(
                "Устройството отказва да отвори бона. Проверете кода и паролата на оператора.");
        if (Counters == Required || Reply.Size() >= 2)
            Numbers = {Reply.Integer(0), Reply.Integer(1)};
    });
}

TFiscalResult TDatecsFamilyPrinter::SendClose(TReceiptNumbers& Numbers)
{
    // The receipt is printed by now: counters that are missing or can't be read don't make it a failure.
    Numbers = {};
    return Execute({.Code = 56}, [&](const TReplyFields& Reply) {
        Numbers = {Reply.All().value(0).toInt(), Reply.All().value(1).toInt()};
    });
}

TFiscalResult TDatecsFamilyPrinter::GetFiscalTransactionStatus(bool FlagT, TTransactionStatus& Transaction)
{
    TFiscalResult Result = Execute({.Code = 76, .Text = FlagT ? "T" : "", .IsQuery = true, .IsPatient = true},
                                   [&](const TReplyFields& Reply) {
                                       Reply.Need(3);
                                       Transaction.IsOpen = Reply.Text(0) == "1";
                                       Transaction.ItemCount = Reply.Integer(1);
                                       Transaction.Amount = Reply.Amount(2);
                                       Transaction.Paid = Reply.Size() > 3 ? Reply.Amount(3) : Currency();
                                   });
    Transaction.IsFiscal = IsFiscalReceiptOpen(FFamily.Type, Result.Status);
    return Result;
}

TFiscalResult TDatecsFamilyPrinter::GetLastDocumentNumber(int& Number)
{
    TFiscalResult Result;
    for (int Query = 1; Query <= FFamily.NumberQueries; ++Query) {
        QString Unread;
        Result = Execute({.Code = 113, .IsQuery = true}, [&](const TReplyFields& Reply) {
            bool IsNumber = false;
            Number = Reply.Data().trimmed().toInt(&IsNumber);
            if (!IsNumber)
                Unread = Reply.Data() + "\r\nsrc: 113 dest: 113";
        });
        if (Unread.isEmpty())
            return Result;
        Result.Done = false;
        Result.ErrorText =
            "Невалиден формат на отговора на команда за получаване на номер на последен документ: \r\n" +
            Unread;
        if (FFamily.NumberQueries > 1)
            Result.ErrorText += QString("AC: %1").arg(Query);
    }
    return Result;
}

TFiscalResult TDatecsFamilyPrinter::ReadDiagnosticInfo(bool Flag, TDiagnosticInfo& Info)
{
    return Execute({.Code = 90, .Text = Flag ? "1" : "", .IsQuery = true},
                   [&](const TReplyFields& Reply) { Info = ReadDiagnostic(Reply.Data(), Reply.All()); });
}

TFiscalResult TDatecsFamilyPrinter::PrintDailyReport(bool Zeroing, bool FlagN, QString& ReplyText)
{
    return Execute({.Code = 69,
                    .Text = QString(Zeroing ? "0" : "2") + (FlagN ? "N" : ""),
                    .ExtraWait = FFamily.ReportWait,
                    .IsOnce = true},
                   [&](const TReplyFields& Reply) { ReplyText = Reply.Data(); });
}

TFiscalResult TDatecsFamilyPrinter::ServiceCashInOut(Currency Amount, TServiceSums& Sums)
{
    return Execute({.Code = 70, .Text = FormatAmount(Amount), .ExtraWait = 9, .IsOnce = true},
                   [&](const TReplyFields& Reply) {
                       if (Reply.Data().startsWith('F'))
                           throw EFiscalRefusal(
                               "Устройството отказва: в него няма толкова пари в брой или има отворен бон.");
                       const auto Sum = [&](int At) {
                           return At < Reply.Size() ? Reply.Amount(At) / FFamily.ServiceSumsDivisor
                                                    : Currency();
                       };
                       Sums = {Reply.Size() > 0 ? Reply.Text(0) : "", Sum(1), Sum(2), Sum(3)};
                   });
}

TFiscalResult TDatecsFamilyPrinter::FeedPaper(int Lines)
{
    return Execute({.Code = 44, .Text = QString::number(Lines)});
}

TFiscalResult TDatecsFamilyPrinter::OpenDrawer()
{
    return Execute({.Code = 106});
}

TFiscalResult TDatecsFamilyPrinter::PrintDuplicate()
{
    return Execute({.Code = 109, .Text = "1"});
}

QString BuyerLines(std::initializer_list<TBuyerText> Texts)
{
    QString Result;
    for (const TBuyerText& Line : Texts) {
        if (!Line.Text.isEmpty())
            Result += "\t" + TruncateText(Line.Text, Line.Width);
    }
    return Result;
}

QString StornoUNP(const QString& UNP)
{
    return UNP.isEmpty() || UNP == "OO000000-0000-0000000" ? "OO000000-0001-0000001" : UNP;
}
