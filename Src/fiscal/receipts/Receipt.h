#pragma once

#include "Src/fiscal/receipts/PaymentMapping.h"
#include "Src/fiscal/receipts/ReceiptAmounts.h"
#include "Src/fiscal/receipts/ReceiptSource.h"
#include "Src/fiscal/receipts/TaxGroups.h"

// How a receipt, or the part of it that is not cash, is paid.
struct TReceiptPayment {
    TPaymentType TypeID = ptCash;   // of the document; the payment mapping goes by it
    TPaymentType BookedAs = ptCash; // a sale's newer types count as the card that the settings name
    bool IsVoucher = false;         // the settings give vouchers a payment of their own
    Currency Amount = {};

    bool IsCash() const { return !IsVoucher && BookedAs == ptCash; }
    bool IsBank() const { return !IsVoucher && BookedAs == ptBank; }
    bool IsDeferred() const { return !IsVoucher && BookedAs == ptDeferred; }
};

enum class EReceiptDevice { N18, OlderRegister };

// A document as every device prints it: lines in whole cents that add up to the total, each with its share of
// the sale's discount and its tax group, and the totals of those groups. The script of the N-18 devices and
// the files of the older registers are written from it.
struct TReceipt {
    TReceipt(const TReceiptSource& Document, EReceiptDevice Device);

    const TReceiptSource& Source;
    int LineWidth = 0;
    QList<TReceiptItem> Items;
    bool IsByGroups = false; // the items are article groups
    Currency Total;
    Currency DiscountTotal;
    Currency FundTotal;
    TTaxGroupsInfo TaxGroups;

    TReceiptPayment Payment;
    bool IsMixed = false;      // Payment is only a part; the rest is cash
    bool IsFundPaying = false; // the fund's share is a payment of its own
    QString PaymentTypeName;
    TPaymentMappings Mappings = TPaymentMappings::Load();
    QString UserName;
    int RefundedSaleNo = 0; // the sale that a storno refunds

    bool IsCopy = false;      // the second print of an invoice
    bool IsFundShare = false; // a prescription's second receipt, for the fund's share alone

    bool PaysFundShare() const { return IsFundPaying && !Source.Invoice && FundTotal > 0; }
    bool HasNothingToPay() const { return Total.IsZero() && FundTotal.IsZero(); }

private:
    void TakeLines();
    void GroupItems();
    void AddFundBonus();
    void TakePayment(bool HasVoucherPayment);
};
