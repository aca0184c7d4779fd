#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/older-registers/OlderRegisters.h"
#include "Src/fiscal/older-registers/RecordLayout.h"
#include "Src/fiscal/receipts/ReceiptScript.h"

#include <QFile>
#include <QThread>

namespace {

// The software of these two reads numbers as the workstation writes them.
class TDaisyLayout : public TRecordLayout {
public:
    explicit TDaisyLayout(const TReceipt& Receipt) : TRecordLayout(Receipt)
    {
        FTexts.DecimalSign = WorkstationDecimalSign();
        FTexts.HidesPercent = AppOptions->AdvancedOptions()->ShowAritclesByGroupsInTicket();
    }

protected:
    void Comment(const QString& Text) override
    {
        FFile.Add(ScriptPrefix('P') + FittedText(Text, FReceipt.LineWidth) + ";;;;;");
    }

    void Sale(const QString& Text, Currency Amount, int TicketGroup, int TaxGroup) override
    {
        FFile.Add(ScriptSale(Text.isEmpty() ? " " : Text, Amount, TicketGroup, TaxGroup, FTexts.DecimalSign));
    }

    void Pay(int Number, Currency Amount) override
    {
        FFile.Add(ScriptPayment(Number, FTexts.Amount(Amount).rightJustified(FReceipt.IsFundShare ? 10 : 0)));
    }

    void PayCash(Currency Rest) override { FReceipt.IsMixed ? FFile.Add(ScriptPrefix('T')) : Pay(0, Rest); }
    int FundNumber() const override { return GetLegacyFundPaymentNumber(crDaisy); }
};

// A number that no other sale record of this run has.
QString NewElkaRecordID()
{
    static QString Last;
    QString ID;
    do {
        QThread::msleep(10);
        ID = N18Now().toString("ddMMhhmmsszzz");
    } while (ID == Last);
    return Last = ID;
}

// A file has the name of its second; one that the register has not taken yet must not be replaced.
QString MakeElkaFileName(const QString& Folder)
{
    for (;; QThread::msleep(50))
        if (const QString Name = Folder + N18Now().toString("yyyyMMddhhmmss") + ".txt"; !QFile::exists(Name))
            return Name;
}

class TElka2000Layout : public TDaisyLayout {
public:
    using TDaisyLayout::TDaisyLayout;

protected:
    void Comment(const QString& Text) override
    {
        FFile.Add("P;" + FittedText(Text, FReceipt.LineWidth) + ";");
    }

    void Sale(const QString& Text, Currency Amount, int TicketGroup, int TaxGroup) override
    {
        FFile.Add(QStringList{"S", NewElkaRecordID(), Text.isEmpty() ? "СУМА:" : Text, FTexts.Amount(Amount),
                              FTexts.Amount(1) + "0", "1", QString::number(TicketGroup),
                              QString::number(TaxGroup + 1), ";"}
                      .join(';'));
    }

    bool SellsEmptyFundShares() const override { return true; }

    void Pay(int Number, Currency Amount) override
    {
        FFile.Add(QString("T;%1;%2;;").arg(Number).arg(FTexts.Amount(Amount)));
    }

    void PayCash(Currency Rest) override { Pay(1, Rest); }
};

} // namespace

void PrintOnDaisy(const TReceipt& Receipt)
{
    TDaisyLayout(Receipt).Write(TicketFolder() + "DaisyCaimp.txt");
}

void PrintOnElka2000(const TReceipt& Receipt)
{
    TElka2000Layout(Receipt).Write(MakeElkaFileName(TicketFolder()));
}
