#include "Src/fiscal/older-registers/RecordLayout.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/receipts/ReceiptScript.h"

namespace {

int TicketGroupOf(const TReceiptItem& Item)
{
    if (Item.GroupID == TReceiptItem::NoGroup)
        return 1;
    const int Group =
        GetQueryValue("SELECT TICKET_GROUP FROM ARTICLE_GROUP WHERE ID = :ID", {{"ID", Item.GroupID}})
            .toInt();
    if (Group < 1 || Group > 4)
        throw EError("Стоковата група е невалидна.\r\nВ групата на стоката \"" + Item.Name +
                     "\" укажете група в касовия апарат от 1 до 4.");
    return Group;
}

bool SellsByTicketGroup()
{
    return AppOptions->AdvancedOptions()->GroupArticlesByTicketGroup();
}

} // namespace

void TRecordLayout::Write(const QString& FileName)
{
    Begin();
    Comments(FTexts.UserText());
    for (const TReceiptItem& Item : FReceipt.Items)
        Comments(QStringList{Item.Name} + FTexts.ItemTexts(Item));
    Comment(QString(22, '-'));
    if (FReceipt.IsFundShare) {
        WriteFundShare();
    } else {
        WriteSales();
        AfterSales();
        WritePayments();
    }
    FFile.Save(FileName, TRegisterFile::Unended);
}

void TRecordLayout::AfterSales()
{
    Comments(FTexts.SavingsAndPoints());
    if (AppOptions->ShowDocNoInTickets())
        Comment(QString("ПРОДАЖБА N %1").arg(FReceipt.Source.DocumentNo));
}

int TRecordLayout::CardNumber() const
{
    if (FReceipt.Payment.IsVoucher)
        return AppOptions->VaucherTickerPaymentType();
    return FReceipt.Mappings.GetDevicePaymentIndex(DefaultCardPaymentNumber(), FReceipt.Payment.TypeID);
}

void TRecordLayout::Comments(const QStringList& Texts)
{
    for (const QString& Text : Texts)
        Comment(Text);
}

void TRecordLayout::WriteFundShare()
{
    if (SellsByTicketGroup())
        for (const TReceiptItem& Item : FReceipt.Items)
            Sale({}, Item.FundShare, TicketGroupOf(Item), 1);
    else
        TotalSale({}, FReceipt.FundTotal, 1);
    Comment("плщ.НЗОК");
    Pay(2, FReceipt.FundTotal);
}

void TRecordLayout::WriteSales()
{
    if (SellsByTicketGroup()) {
        for (const TReceiptItem& Item : FReceipt.Items)
            for (const Currency Amount : {Item.Total, FReceipt.IsFundPaying ? Item.FundShare : 0})
                if (Amount > 0)
                    Sale({}, Amount, TicketGroupOf(Item), Item.TaxGroup);
        return;
    }
    for (const TTaxGroupInfo& Group : FReceipt.TaxGroups) {
        if (Group.Total > 0)
            TotalSale(FReceipt.IsFundPaying ? "Общо " + FReceipt.PaymentTypeName : "", Group.Total,
                      Group.TaxGroup);
        if (FReceipt.IsFundPaying && (Group.FundShare > 0 || SellsEmptyFundShares()))
            TotalSale("Общо плщ.НЗОК", Group.FundShare, Group.TaxGroup);
    }
}

void TRecordLayout::WritePayments()
{
    const TReceiptPayment& Payment = FReceipt.Payment;
    if (FReceipt.PaysFundShare())
        Pay(FundNumber(), FReceipt.FundTotal);
    if (Payment.IsCash())
        return PayCash(FReceipt.Total);
    Pay(Payment.IsBank() ? 2 : CardNumber(), Payment.Amount);
    if (FReceipt.IsMixed)
        PayCash(FReceipt.Total - Payment.Amount);
}
