#pragma once

#include "Src/fiscal/receipts/Receipt.h"

// The free texts of a receipt that the devices have in common, laid out for its line width.

// Writes two decimals, with a point unless another sign is asked for.
QString ReceiptAmount(Currency Amount, QChar DecimalSign = '.');

// The text cut or filled to exactly this width.
inline QString FittedText(const QString& Text, int Width)
{
    return Text.leftJustified(Width, ' ', true);
}

// "0.3 X 5.00": packs and the price of one; empty without a quantity.
QString GetUnitPriceText(const TReceiptItem& Item);

class TReceiptTexts {
public:
    explicit TReceiptTexts(const TReceipt& Receipt) : HidesPercent(Receipt.IsByGroups), FReceipt(Receipt) {}

    QChar DecimalSign = '.';
    QString DiscountWord = "ТО ";
    bool ShowsUnitPrice = false;
    bool HidesPercent; // leaves out the percentage of a discount

    QString Amount(Currency Value) const { return ReceiptAmount(Value, DecimalSign); }
    QString Percent(double Value) const { return Amount(Currency(Value)); }
    QString Between(const QString& Left, const QString& Right, QChar Fill = ' ') const;
    QString Between(const QString& Left, Currency Right, QChar Fill = ' ') const;

    // What follows an item's name: quantity, discount, and who pays what.
    QStringList ItemTexts(const TReceiptItem& Item) const;
    QString QuantityText(const TReceiptItem& Item, bool WithFundShare) const;
    QStringList DiscountText(const TReceiptItem& Item) const;    // one line or none
    QStringList ShortPriceTexts(const TReceiptItem& Item) const; // discount and price, for narrow paper

    QStringList UserText() const;                         // where the settings ask for it
    QStringList SavingsAndPoints() const;                 // likewise
    QStringList NumberAndPayment(int PaymentWidth) const; // likewise

    // The texts of an invoice.
    QString InvoiceTitle(int Digits) const;
    QStringList CustomerTexts() const;
    QStringList VATSummary() const;
    QString Centred(const QString& Text) const;

private:
    const TReceipt& FReceipt;
};
