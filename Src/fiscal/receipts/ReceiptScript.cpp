#include "Src/fiscal/receipts/ReceiptScript.h"

#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/receipts/ReceiptTexts.h"

namespace {

class TScriptBuilder {
public:
    explicit TScriptBuilder(const TReceipt& Receipt) : FReceipt(Receipt), FTexts(Receipt)
    {
        FTexts.ShowsUnitPrice = AppOptions->FDPrintUnitSalePrice();
    }

    QStringList Build()
    {
        FScript.resize(std::max(AppOptions->NumberOfPrefixRowsForDatecsCaimp(), 0));
        AddTexts(FTexts.UserText());
        for (const TReceiptItem& Item : FReceipt.Items)
            AddItem(Item);
        AddTexts({QString(FReceipt.LineWidth, '-')});
        AddTexts(FTexts.SavingsAndPoints());
        AddDocument();
        AddPayments();
        return FScript;
    }

private:
    void AddTexts(const QStringList& Texts)
    {
        for (const QString& Text : Texts)
            FScript += ScriptPrefix('P') + FittedText(Text, FReceipt.LineWidth) + ";;;;;";
    }

    void AddSale(QString Text, const TReceiptItem& Item)
    {
        Text.replace(';', ' ');
        FScript += ScriptSale(Text.trimmed().isEmpty() ? "Сума" : Text, Item.Total + Item.FundShare, 1,
                              Item.TaxGroup);
        FUnpaid += Item.Total + Item.FundShare;
    }

    void AddItem(const TReceiptItem& Item)
    {
        const bool IsSoldByName = AppOptions->N18UseArticleNameInSLine();
        if (IsSoldByName)
            AddSale(Item.Name, Item);
        else
            AddTexts({Item.Name});
        AddTexts(FTexts.ItemTexts(Item));
        if (!IsSoldByName)
            AddSale("СУМА:", Item);
    }

    // An invoice is an ordinary receipt that names it and its
    // customer. There is no copy: it would be sold a second time.
    void AddDocument()
    {
        const TReceiptSource& Source = FReceipt.Source;
        if (AppOptions->ShowDocNoInTickets())
            AddTexts(
                {Source.Kind == EReceiptKind::Storno
                     ? QString("СТОРНО N %1 ПРОД. N %2").arg(Source.DocumentNo).arg(FReceipt.RefundedSaleNo)
                     : QString("ПРОДАЖБА N %1").arg(Source.DocumentNo)});
        if (Source.Invoice)
            AddTexts(QStringList{FTexts.InvoiceTitle(10)} + FTexts.CustomerTexts());
    }

    void AddPayment(int Index, Currency Amount)
    {
        FScript += ScriptPayment(Index, ReceiptAmount(Amount).rightJustified(10));
        FUnpaid -= Amount;
    }

    void AddPayments()
    {
        if (FReceipt.PaysFundShare())
            AddPayment(AppOptions->N18FDCashRegisterNZOKPaymentType() % 128, FReceipt.FundTotal);
        const TReceiptPayment& Payment = FReceipt.Payment;
        if (!Payment.IsCash())
            AddPayment(PaymentIndex(), Payment.Amount > 0 ? std::min(Payment.Amount, FUnpaid) : FUnpaid);
        // Pays what is left, as when the fund's share has no payment
        // of its own: no device closes a receipt before that.
        if (Payment.IsCash() || FReceipt.IsMixed || FUnpaid > 0)
            FScript += ScriptPrefix('T');
    }

    int PaymentIndex() const
    {
        const TReceiptPayment& Payment = FReceipt.Payment;
        if (Payment.IsVoucher && !(FReceipt.IsMixed && AppOptions->OverrideDatecsCardPayment()))
            return AppOptions->N18FDVaucherTicketPaymentType() % 128;
        if (Payment.IsBank())
            return 2;
        return FReceipt.Mappings.GetDevicePaymentIndex(DefaultCardPaymentNumber(), Payment.TypeID);
    }

    const TReceipt& FReceipt;
    TReceiptTexts FTexts;
    QStringList FScript;
    Currency FUnpaid;
};

} // namespace

QStringList BuildReceiptScript(const TReceipt& Receipt)
{
    return TScriptBuilder(Receipt).Build();
}

QString ScriptSale(const QString& Text, Currency Amount, int TicketGroup, int TaxGroup, QChar DecimalSign)
{
    return ScriptPrefix('S') + Text +
           QString(";%1;1%2;1;%3;%4;0;0;")
               .arg(ReceiptAmount(Amount, DecimalSign), DecimalSign + QString("000"))
               .arg(TicketGroup)
               .arg(TaxGroup + 1);
}

QString ScriptPayment(int PaymentIndex, const QString& Amount)
{
    return ScriptPrefix('T') + QString("%1;%2;;;;").arg(PaymentIndex).arg(Amount);
}

int DefaultCardPaymentNumber()
{
    constexpr int Card = 3;
    const int Own = AppOptions->OverrideDatecsCardPayment() ? AppOptions->OverrideDatecsCardPaymentNum() : 0;
    return Own > 0 ? Own : Card; // 0 would be cash
}
