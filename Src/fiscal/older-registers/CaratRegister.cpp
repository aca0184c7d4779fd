#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/older-registers/OlderRegisters.h"
#include "Src/fiscal/older-registers/RegisterFile.h"
#include "Src/fiscal/receipts/ReceiptTexts.h"

#include <QRegularExpression>

namespace {

class TCaratLayout {
public:
    explicit TCaratLayout(const TReceipt& Receipt) : FReceipt(Receipt), FTexts(Receipt) {}

    void Write(const QString& FileName)
    {
        FFile.Add("KARAT");
        FFile.Add(FReceipt.Source.Invoice ? "Rd3" : "Rd5");
        if (FReceipt.Source.Invoice) {
            Comments({FTexts.InvoiceTitle(8)});
            if (!FReceipt.IsCopy)
                Comments({FTexts.Centred("* ОРИГИНАЛ *")});
        }
        Comments(FTexts.UserText());
        for (const TReceiptItem& Item : FReceipt.Items)
            WriteItem(Item);
        Comments({QString(HasNewSyntax() ? FReceipt.LineWidth : 22, '-')});
        if (FReceipt.IsFundShare) {
            Sale(FReceipt.FundTotal, 1);
            Comments({"плщ.НЗОК"});
            Close("2П.НЗОК");
        } else {
            FReceipt.Source.Invoice ? WriteInvoice() : WriteSales();
            WritePayments();
        }
        FFile.Add("END KARAT");
        FFile.Save(FileName, TRegisterFile::Unended);
    }

private:
    static bool HasNewSyntax() { return AppOptions->AdvancedOptions()->UseNewProtSyntaxForCaratFisk(); }

    void Comments(const QStringList& Texts)
    {
        const QString Letter = HasNewSyntax() && FReceipt.LineWidth > 22 ? "p" : "P";
        for (const QString& Text : Texts)
            FFile.AddMIK(Letter + FittedText(Text, FReceipt.LineWidth).toUpper());
    }

    void Sale(Currency Amount, int TaxGroup)
    {
        FFile.Add("S" + Stotinki(Amount, 8) + "2" + QString::number(TaxGroup) + "00");
    }

    void Pay(int Number, const QString& Text, Currency Amount)
    {
        FFile.AddMIK("rQ" + QString::number(Number) + FittedText(Text, 10) + Stotinki(Amount, 8) + "2");
    }

    void Close(const QString& Payment) { FFile.AddMIK("T000001000" + Payment); }

    void WriteItem(const TReceiptItem& Item)
    {
        Comments({Item.Name, FTexts.QuantityText(Item, FReceipt.IsFundPaying)});
        Comments(FTexts.ShortPriceTexts(Item));
        if (FReceipt.IsFundPaying && !FReceipt.IsFundShare)
            Comments({FTexts.Between("плщ.НЗОК", Item.FundShare)});
    }

    void WriteInvoice()
    {
        const QString Stars(33, '*');
        Comments(QStringList{" ", Stars} << FTexts.CustomerTexts() << Stars << FTexts.VATSummary());
    }

    void WriteSales()
    {
        for (const TTaxGroupInfo& Group : FReceipt.TaxGroups)
            for (const Currency Amount : {Group.Total, FReceipt.IsFundPaying ? Group.FundShare : 0})
                if (Amount > 0)
                    Sale(Amount, Group.TaxGroup);
        Comments(FTexts.SavingsAndPoints());
        const bool IsShort =
            AppOptions->AdvancedOptions()->UseShorterPrefixForDocNoWhenTicketPrinterIsZekaCarat();
        if (AppOptions->ShowDocNoInTickets())
            Comments({(IsShort ? "ПРОД. N " : "ПРОДАЖБА N ") + QString::number(FReceipt.Source.DocumentNo)});
    }

    void WritePayments()
    {
        const TReceiptPayment& Payment = FReceipt.Payment;
        if (FReceipt.PaysFundShare()) {
            const int Chosen = AppOptions->OverrideZekaNZOKPaymentNum();
            Pay(Chosen != 0 ? Chosen : GetLegacyFundPaymentNumber(crCarat), "НЗОК", FReceipt.FundTotal);
        }
        if (FReceipt.IsMixed)
            Pay(CardNumber(), CardText("КАРТА", 10), Payment.Amount);
        if (FReceipt.IsMixed || Payment.IsCash())
            Close("0В БРОЙ");
        else if (Payment.IsDeferred())
            Close("1ПЛ.НАР");
        else if (Payment.IsBank())
            Close("2С ЧЕК ");
        else
            Close(QString::number(CardNumber()) + CardText("КАРТА ", 6));
    }

    int CardNumber() const
    {
        if (FReceipt.Payment.IsVoucher)
            return AppOptions->VaucherTickerPaymentType();
        const int Chosen = AppOptions->OverrideZekaCardPaymentNum();
        return FReceipt.Mappings.GetDevicePaymentIndex(Chosen != 0 ? Chosen : 3, FReceipt.Payment.TypeID);
    }

    QString CardText(const QString& Default, int Width) const
    {
        return FReceipt.Payment.IsVoucher
                   ? "ВАУЧЕР"
                   : FReceipt.Mappings.GetDevicePaymentText(Default, Width, FReceipt.Payment.TypeID);
    }

    const TReceipt& FReceipt;
    const TReceiptTexts FTexts;
    TRegisterFile FFile;
};

QString MakeTicketFileName(const QString& Name)
{
    static const QRegularExpression Unfit(R"([\\/:*?"<>| ])");
    return QString(AppOptions->LastLoginName() + "_" + Name).replace(Unfit, "_");
}

} // namespace

void PrintOnCarat(const TReceipt& Receipt)
{
    const QString File = TicketFolder() + MakeTicketFileName("Caimp.txt");
    TCaratLayout(Receipt).Write(File);
    if (AppOptions->UseExternalDriver())
        RunRegisterDriver(File,
                          QStringList{File} << AppOptions->CashRegisterSN().split(' ', Qt::SkipEmptyParts)
                                            << QString::number(AppOptions->COMPort()),
                          TWindowShow::Hidden);
}
