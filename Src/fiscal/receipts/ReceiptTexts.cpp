#include "Src/fiscal/receipts/ReceiptTexts.h"

#include "Library/texts/Texts.h"
#include "Library/values/Rounding.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/devices/FiscalTexts.h"
#include "Src/settings/AppGeneralOptions.h"

QString ReceiptAmount(Currency Amount, QChar DecimalSign)
{
    return FormatAmount(Amount).replace('.', DecimalSign);
}

QString GetUnitPriceText(const TReceiptItem& Item)
{
    if (Item.Quantity == 0)
        return {};
    const double Packs = static_cast<double>(Item.Quantity) / std::max(Item.AtomicFactor, 1);
    QString Price = QString::number(RoundCurrencyTo3(rmHalfUp, Item.Total / Packs).ToDouble(), 'f', 3);
    if (Price.endsWith('0'))
        Price.chop(1);
    return RoundCurrencyTo2(rmHalfUp, Currency(Packs)).ToString() + " X " +
           (Price == "0.00" ? "0.01" : Price);
}

QString TReceiptTexts::Between(const QString& Left, const QString& Right, QChar Fill) const
{
    return PadBetween(Left, Right, FReceipt.LineWidth, Fill);
}

QString TReceiptTexts::Between(const QString& Left, Currency Right, QChar Fill) const
{
    return Between(Left, Amount(Right), Fill);
}

QStringList TReceiptTexts::ItemTexts(const TReceiptItem& Item) const
{
    const bool HasUnitPrice = ShowsUnitPrice && !FReceipt.IsByGroups;
    QStringList Texts;
    if (HasUnitPrice && Item.Discount == 0)
        Texts += GetUnitPriceText(Item);
    Texts += QuantityText(Item, FReceipt.IsFundPaying);
    if (FReceipt.IsFundShare)
        return Texts << Between("СТ-СТ", Item.FundShare);
    if (FReceipt.IsFundPaying && !HidesPercent)
        Texts += Between(FReceipt.PaymentTypeName, Item.Gross);
    Texts += DiscountText(Item);
    if (Item.Discount > 0) {
        if (HasUnitPrice)
            Texts += GetUnitPriceText(Item);
        Texts += Between(FReceipt.IsFundPaying ? FReceipt.PaymentTypeName : "СТ-СТ", Item.Total);
    }
    if (FReceipt.IsFundPaying)
        Texts += Between("плщ.НЗОК", Item.FundShare);
    return Texts;
}

QString TReceiptTexts::QuantityText(const TReceiptItem& Item, bool WithFundShare) const
{
    if (FReceipt.IsByGroups)
        return Between(" ", Item.Gross);
    return Between(Item.QuantityText + " " + Item.Measure,
                   " " + Amount(Item.Gross + (WithFundShare ? Item.FundShare : 0)));
}

QStringList TReceiptTexts::DiscountText(const TReceiptItem& Item) const
{
    if (HidesPercent ? Item.DiscountSum() <= 0 : Item.Discount <= 0)
        return {};
    return {Between(DiscountWord + (HidesPercent ? "" : Percent(Item.Discount) + " %"),
                    " -" + Amount(Item.DiscountSum()))};
}

QStringList TReceiptTexts::ShortPriceTexts(const TReceiptItem& Item) const
{
    if (FReceipt.IsFundShare)
        return {Between("Ц", Item.FundShare)};
    return DiscountText(Item) << Between("Ц", Item.Total);
}

QStringList TReceiptTexts::UserText() const
{
    return AppOptions->AdvancedOptions()->ShowUserInfoInTicket() ? QStringList{FReceipt.UserName}
                                                                 : QStringList();
}

QStringList TReceiptTexts::SavingsAndPoints() const
{
    QStringList Texts;
    const auto AddBlock = [&](const QString& Caption, const QString& Value) {
        Texts << " " << Between(Caption, QString()) << Between({}, " " + Value) << " ";
    };
    if (AppOptions->AdvancedOptions()->ShowDiscountDescriptionTextInTicket() && FReceipt.DiscountTotal > 0)
        AddBlock(GeneralOptions->TicketDiscountDescriptionText(), Amount(FReceipt.DiscountTotal));
    if (FReceipt.Source.LoyaltyPoints)
        AddBlock(GeneralOptions->TicketLoyaltyPointsText(),
                 QString::number(static_cast<qint64>(*FReceipt.Source.LoyaltyPoints)));
    return Texts;
}

QStringList TReceiptTexts::NumberAndPayment(int PaymentWidth) const
{
    if (!AppOptions->ShowDocNoInTickets())
        return {};
    return {QString("ПРОД. N %1 ").arg(FReceipt.Source.DocumentNo) +
            FReceipt.PaymentTypeName.toUpper().rightJustified(PaymentWidth, ' ', true)};
}

QString TReceiptTexts::InvoiceTitle(int Digits) const
{
    return QString("ФАКТУРА N %1").arg(FReceipt.Source.Invoice->InvoiceNo, Digits, 10, QChar('0'));
}

QStringList TReceiptTexts::CustomerTexts() const
{
    const TReceiptInvoice& Invoice = *FReceipt.Source.Invoice;
    return {"КЛИЕНТ:" + Invoice.CompanyName, "ЕИК:" + Invoice.Bulstat, "ИН ДДС:" + Invoice.VatID,
            "МОЛ:" + Invoice.MOL, "Адрес:" + Invoice.CompanyAddress};
}

QStringList TReceiptTexts::VATSummary() const
{
    QStringList Texts{Centred("*   *   *"), Between("ОБЩА СУМА", FReceipt.Total, '.')};
    for (const TTaxGroupInfo& Group : FReceipt.TaxGroups) {
        const QString Letter = Group.GetGroupLetter();
        if (Group.Total > 0)
            Texts << "" << Between("ВСИЧКО*" + Letter, Group.Total, '.')
                  << Between("ДДС*" + Letter, Group.VATAmount(), '.')
                  << Letter + "=" + Group.GetVATText() + "%"
                  << Between("НЕТО СТ-СТ*" + Letter, Group.Total - Group.VATAmount(), '.');
    }
    return Texts << "" << Between(FReceipt.PaymentTypeName, "." + Amount(FReceipt.Total), '.');
}

QString TReceiptTexts::Centred(const QString& Text) const
{
    return QString(std::max<qsizetype>((FReceipt.LineWidth - Text.size()) / 2, 0), ' ') + Text;
}
