#pragma once

#include "Src/documents/VATGroups.h"

class TSaleDocument;
struct TReceiptSource;

// The money of a lot part, with VAT: after the discount of its line, before that of the sale.
struct TTaxedAmount {
    Currency Amount;
    double VAT = 0;
};

// What stands under the lines of an invoice or a credit note.
struct TInvoiceTotals {
    Currency Net; // without VAT, before the discount of the sale
    Currency TaxBase;
    Currency Total;
    TInvoiceTotalsVATGroupsInfo Groups;

    Currency VAT() const { return Total - TaxBase; }
    TInvoiceTotals Reversed() const;
    // Gives each rate what it has on the receipt, which rounds line by line.
    void FollowReceipt(const TReceiptSource& Receipt);
};

inline constexpr int StandardVAT = 20;

inline Currency WithoutVAT(Currency Amount, double VAT)
{
    return Amount / (1 + VAT / 100);
}

QList<TTaxedAmount> TaxedAmounts(const TSaleDocument& Sale);

std::optional<double> SingleRate(const QList<TTaxedAmount>& Amounts);

// The amount without VAT. At a single rate VAT is a part
// of what is paid; with several each amount has its own.
Currency TaxBaseOf(const TSaleDocument& Sale, const QList<TTaxedAmount>& Amounts, Currency Total);

TInvoiceTotals InvoiceTotals(const TSaleDocument& Sale);
TInvoiceTotals InvoiceTotals(const TSaleDocument& Sale, const QList<TTaxedAmount>& PartOfIt, Currency Total,
                             Currency MostVAT);

QString SaleDiscountText(const TSaleDocument& Sale, const TInvoiceTotals& Totals); // as a sum, or in per cent
TTwoColumnsDataContainer GetTotalsText(const TSaleDocument& Sale, const TInvoiceTotals& Totals);
