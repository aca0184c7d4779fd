#include "Tests/Peers/fiscal/Till.h"

#include <QRegularExpression>

namespace {

constexpr int PaperWidth = 42;

Currency RoundedToCents(Currency Value)
{
    return Currency::FromUnits((Value.Units() + 50) / 100 * 100);
}

} // namespace

QString Money(Currency Sum)
{
    return QString::number(Sum.ToDouble(), 'f', 2);
}

void TTill::Print(const QString& Line) const
{
    if (OnPaper)
        OnPaper(Line);
}

void TTill::PrintSum(const QString& Text, Currency Sum) const
{
    Print(Text.leftJustified(PaperWidth - 12) + Money(Sum).rightJustified(12));
}

bool TTill::Open(TMode Mode, const QString& UNP)
{
    if (FMode != Closed || IsReportDue)
        return false;
    FMode = Mode;
    FUNP = UNP;
    FTotal = FPaid = 0;
    FItems = 0;
    FPayments.clear();
    FPaidBy.clear();
    FTaxGroups.clear();
    const QString Title = Mode == Sale ? "ФИСКАЛЕН БОН" : Mode == Storno ? "СТОРНО БОН" : "СЛУЖЕБЕН БОН";
    Print(QString(PaperWidth, '='));
    Print(Title + (UNP.isEmpty() ? "" : "  УНП " + UNP));
    return true;
}

bool TTill::Sell(const QString& Name, const QString& Group, Currency Price, double Quantity)
{
    if (!IsFiscal() || !FPayments.isEmpty() || Quantity <= 0)
        return false;
    const Currency Sum = RoundedToCents(Price * Quantity);
    FTotal += Sum;
    FTaxGroups[Group] += Sum;
    ++FItems;
    Print(Name);
    PrintSum(QString("  %1 x %2  %3").arg(Quantity, 0, 'f', 3).arg(Money(Price), Group), Sum);
    return true;
}

bool TTill::PrintText(const QString& Text)
{
    // The text may begin with its size and style. Tabs separate lines.
    static const QRegularExpression Style("^\t\\d+[BHI]*,");
    if (FMode != Closed)
        Print(QString(Text).remove(Style).replace('\t', '\n'));
    return FMode != Closed;
}

bool TTill::Pay(const QString& Code, std::optional<Currency> Amount)
{
    if (!IsFiscal() || Code == RefusedPayment || (FPaid >= FTotal && !FPayments.isEmpty()))
        return false;
    const Currency Sum = Amount.value_or(FTotal - FPaid);
    if (FPayments.isEmpty())
        PrintSum("ОБЩА СУМА", FTotal);
    FPaid += Sum;
    FPayments += Code;
    FPaidBy[Code] += Sum;
    PrintSum("Плащане " + Code, Sum);
    return true;
}

bool TTill::Cancel()
{
    if (!IsFiscal() || !FPayments.isEmpty())
        return false;
    Print("АНУЛИРАН");
    FMode = Closed;
    return true;
}

bool TTill::Close()
{
    if (FMode == Closed || (IsFiscal() && (FPayments.isEmpty() || FPaid < FTotal)))
        return false;
    if (IsFiscal()) {
        const Currency Sum = FMode == Sale ? FTotal : -FTotal;
        FDay += Sum;
        // Only cash stays in the drawer, less the change. The devices call it P or 0.
        const Currency InCash =
            std::max(Currency(), FPaidBy.value("P") + FPaidBy.value("0") - (FPaid - FTotal));
        FCash += FMode == Sale ? InCash : -InCash;
        FReceipts.push_back({FMode, FUNP, FTotal, FItems, FPayments, FPaidBy, FTaxGroups});
    }
    ++FDocumentNo;
    Print(QString("Документ %1  %2")
              .arg(FDocumentNo, 7, 10, QChar('0'))
              .arg(Clock().toString("dd-MM-yyyy hh:mm:ss")));
    FMode = Closed;
    return true;
}

bool TTill::Report(bool Zeroing)
{
    if (FMode != Closed)
        return false;
    Print(QString(PaperWidth, '='));
    PrintSum(Zeroing ? "ДНЕВЕН ОТЧЕТ С НУЛИРАНЕ" : "ДНЕВЕН ОТЧЕТ", FDay);
    if (Zeroing) {
        FDay = FCash = 0;
        IsReportDue = false;
    }
    ++FDocumentNo;
    return true;
}

bool TTill::MoveCash(Currency Amount)
{
    if (FMode != Closed || FCash + Amount < 0)
        return false;
    FCash += Amount;
    ++FDocumentNo;
    PrintSum(Amount < 0 ? "СЛУЖЕБНО ИЗВЕДЕНИ" : "СЛУЖЕБНО ВЪВЕДЕНИ", Amount);
    return true;
}

bool TTill::SetClock(const QDateTime& Time)
{
    if (!Time.isValid() || FMode != Closed)
        return false;
    FClockAhead = QDateTime::currentDateTime().secsTo(Time);
    return true;
}

bool TTill::PrintDuplicate()
{
    if (FMode != Closed || FReceipts.empty())
        return false;
    PrintSum("ДУБЛИКАТ", FReceipts.back().Total);
    return true;
}
