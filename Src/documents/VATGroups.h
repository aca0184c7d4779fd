#pragma once

#include "Platform/values/Currency.h"

#include <QStringList>

#include <functional>
#include <vector>

// Labels and their values, which an invoice prints side by side.
struct TTwoColumnsDataContainer {
    QStringList Left, Right;

    void Add(const QString& Label, const QString& Value);
    QStringList GetLines(const QString& Separator) const;
};

struct TInvoiceTotalsVATGroupInfo {
    double VATRate = 0;
    Currency Total, TaxBase, VATAmount;

    bool IsEmpty() const { return Total.IsZero() && TaxBase.IsZero() && VATAmount.IsZero(); }
};

// What an invoice comes to at each rate of VAT. The document adds its amounts, takes off its discount, and
// makes the groups agree with its own totals:
//
//     TInvoiceTotalsVATGroupsInfo Groups;
//     Groups.InitFromVATLevels();
//     for (const auto& Lot : Lots)
//         Groups.AddAmountWithVAT(Lot.Amount, Lot.VAT);
//     Groups.ApplyDiscount([&](Currency Amount) { return Sale.WithSaleDiscount(Amount); });
//     Groups.RemoveEmptyGroups();
//     Groups.ReconcileAll(Total - TotalNoVAT, Total);
class TInvoiceTotalsVATGroupsInfo {
public:
    using TValueKind = Currency TInvoiceTotalsVATGroupInfo::*;

    void InitFromVATLevels(); // orders the groups like the pharmacy's rates
    void AddAmounts(Currency Total, Currency VATAmount, Currency TaxBase, double Rate);
    void AddAmountWithVAT(Currency Total, double Rate);
    void ApplyDiscount(const std::function<Currency(Currency Amount)>& Discounted);
    void RemoveEmptyGroups();
    void ReconcileAll(Currency VATAmount, Currency Total); // in whole stotinki

    const std::vector<TInvoiceTotalsVATGroupInfo>& Groups() const { return FGroups; }
    Currency GetTotal(TValueKind Kind) const;
    void FillTwoColumns(TTwoColumnsDataContainer& Block) const; // all tax bases, then all VAT

private:
    TInvoiceTotalsVATGroupInfo& GroupOf(double Rate);
    void Reconcile(TValueKind Kind, Currency Expected);

    std::vector<TInvoiceTotalsVATGroupInfo> FGroups;
};

// The tax that an amount of a single rate contains, in whole stotinki. Invoices, credit notes, receipts and
// their lists use it.
Currency VATWithin(Currency Total, double Rate);

double GetArticleVAT(int ArticleID);
double GetDeliveryItemVAT(int LotID);

// The first known rate (above -1) of FirstRate, the
// article's, SecondRate and the lot's. 20 when none is known.
double ResolveVATRate(int LotID, int ArticleID, double SecondRate, double FirstRate);
