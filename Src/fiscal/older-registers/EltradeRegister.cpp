#include "Platform/values/Errors.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/older-registers/OlderRegisters.h"
#include "Src/fiscal/older-registers/RegisterFile.h"
#include "Src/fiscal/receipts/ReceiptTexts.h"

namespace {

constexpr int EltradeWidth = 18;

class TEltradeLayout {
public:
    explicit TEltradeLayout(const TReceipt& Receipt) : FReceipt(Receipt), FTexts(FReceipt)
    {
        FReceipt.LineWidth =
            std::min(FReceipt.LineWidth, EltradeWidth); // or amounts on the right would be cut
        if (!AppOptions->ChangeSystemDecSepForEltrade())
            FTexts.DecimalSign = WorkstationDecimalSign();
    }

    void Write(const QString& FileName)
    {
        Comments(FTexts.UserText());
        for (const TReceiptItem& Item : std::as_const(FReceipt.Items))
            WriteItem(Item);
        Comments({QString(22, '-')});
        if (FReceipt.IsFundShare) {
            Sale(1, FReceipt.FundTotal, 1, 2);
            Comments({"плщ.НЗОК"});
        } else {
            FReceipt.IsMixed ? WriteMixedSales() : WriteSales();
            Comments(FTexts.SavingsAndPoints());
            if (!FReceipt.IsFundPaying)
                Comments(FTexts.NumberAndPayment(8));
        }
        FFile.Save(FileName, TRegisterFile::Ended);
    }

private:
    void Comments(const QStringList& Texts)
    {
        for (const QString& Text : Texts)
            FFile.AddMIK((AppOptions->IsEltradeElkaMikro() ? " " : ":") + FittedText(Text, EltradeWidth));
    }

    void Priced(const QString& Text, Currency Amount) { Comments({Text + " " + FTexts.Amount(Amount)}); }

    void Sale(int ItemNo, Currency Amount, int TaxGroup, int PaymentCode)
    {
        FFile.Add(QString::number(ItemNo).rightJustified(4, '0', true) + QString(12, ' ') +
                  Stotinki(Amount, 8) + QString("00001000%1").arg(TaxGroup) + "0000" +
                  QString::number(PaymentCode));
    }

    // An amount by one payment, and the rest by another.
    void Pay(int Number, Currency Amount, int RestNumber)
    {
        if (AppOptions->AdvancedOptions()->IsElkaMicroCashReg())
            return FFile.Add("#PY" + FTexts.Amount(Amount));
        FFile.Add("#E" + QString::number(Number) + FTexts.Amount(Amount));
        FFile.Add("#E" + QString::number(RestNumber));
    }

    void WriteItem(const TReceiptItem& Item)
    {
        Comments({Item.Name});
        if (!FReceipt.IsByGroups)
            Comments({Item.QuantityText + " " + Item.Measure});
        if (FReceipt.IsFundShare)
            return Priced("Ц", Item.FundShare);
        if (FReceipt.IsFundPaying) {
            Priced("ОБЩО", Item.Gross + Item.FundShare);
            Priced(FReceipt.PaymentTypeName, Item.Gross);
        }
        if (!FReceipt.IsByGroups && Item.Discount > 0)
            Comments({"ОТСТ. " + FTexts.Percent(Item.Discount) + "%"});
        if (!FReceipt.IsFundPaying)
            return Priced("Ц", Item.Total);
        if (Item.Discount > 0)
            Priced(FReceipt.PaymentTypeName, Item.Total);
        if (Item.FundShare > 0)
            Priced("плщ.НЗОК", Item.FundShare);
    }

    void WriteSales()
    {
        const int Code = EltradePaymentCode(FReceipt.Payment, 3);
        for (const TTaxGroupInfo& Group : FReceipt.TaxGroups)
            if (FReceipt.IsFundPaying && Group.FundShare > 0)
                Sale(3, Group.FundShare, Group.TaxGroup, Code);
        int ItemNo = 0;
        for (const TTaxGroupInfo& Group : FReceipt.TaxGroups)
            if (Group.Total > 0)
                Sale(++ItemNo, Group.Total, Group.TaxGroup, Code);
        if (FReceipt.IsFundPaying && FReceipt.FundTotal > 0)
            Pay(GetLegacyFundPaymentNumber(crEltrade), FReceipt.FundTotal, std::max(Code, 1));
    }

    // The payment is a field of the sale: each of the two is sold by itself.
    void WriteMixedSales()
    {
        if (FReceipt.TaxGroups.HasSeveralGroups())
            throw EError(
                "Поради спецификата на предоставения от страна на производителя на ФУ \r\n"
                "протокол за комуникация с устройството, не се позволява издаването на фискален бон \r\n"
                "със смесено плащане при наличие на позиции с различна ДДС ставка!");
        const TReceiptPayment& Other = FReceipt.Payment;
        const int Code = EltradePaymentCode(Other, 3);
        int ItemNo = 0;
        for (const TTaxGroupInfo& Group : FReceipt.TaxGroups) {
            if (Group.Total > Other.Amount)
                Sale(++ItemNo, Group.Total - Other.Amount, Group.TaxGroup, 0);
            if (Group.Total > 0)
                Sale(++ItemNo, Other.Amount, Group.TaxGroup, Code);
        }
        if (!AppOptions->UseExternalDriver())
            Pay(Code, Other.Amount, 1);
    }

    TReceipt FReceipt;
    TReceiptTexts FTexts;
    TRegisterFile FFile;
};

void WriteDriverConfig()
{
    TRegisterFile Config;
    for (const QString& Line :
         QStringList{"Time  =500", "Hist  =0", "RecAns=0", "DIntr =1", "**********", "KA No =0",
                     QString("Com   =%1").arg(AppOptions->COMPort()), "Path  =" + TicketFolder(),
                     "Raz   =bon", "Rep   =0", "Lock  =1", "Mov   =0", R"(MDir  =c:\temp\bon\)", "Artik =1",
                     "Dalas =0", "Red   =0", "TEnd  =4500"})
        Config.Add(Line);
    Config.Save(DriverFolder() + "Fdrv.cgf", TRegisterFile::Unended);
}

} // namespace

void PrintOnEltrade(const TReceipt& Receipt)
{
    const QString File = TicketFolder() + "Caimp.bon";
    const bool HasDriver = AppOptions->UseExternalDriver();
    if (HasDriver)
        WriteDriverConfig();
    TEltradeLayout(Receipt).Write(File);
    if (HasDriver && !TProcess().Start(AppOptions->ExternalDriver(), {}, TWindowShow::Hidden)) // it runs on
        FailRegisterDriver(File);
}

int EltradePaymentCode(const TReceiptPayment& Payment, int Card)
{
    if (Payment.IsVoucher)
        return AppOptions->VaucherTickerPaymentType();
    return Payment.IsCash() ? 0 : Payment.IsDeferred() ? 1 : Payment.IsBank() ? 2 : Card;
}
