#pragma once

#include "Platform/values/Currency.h"

#include <QList>

#include <optional>

// A rate of VAT with its group on the device, 0 for А, and what a receipt has in it.
struct TTaxGroupInfo {
    double VAT = 0;
    int TaxGroup = 0;
    Currency Total = {};
    Currency FundShare = {};

    Currency VATAmount() const; // contained in the total
    QString GetVATText() const; // "20.00"
    QString GetGroupLetter() const;
};

QString TaxGroupLetter(int TaxGroup); // empty beyond the alphabet

// A group for each VAT level of the pharmacy, in their order, and always one for the standard rate.
class TTaxGroupsInfo {
public:
    TTaxGroupsInfo();

    std::optional<int> FindTaxGroupOfVAT(double VAT) const; // also of a rate that a level had once
    int GetTaxGroupOfVAT(double VAT) const;                 // raises where there is none
    void Add(int TaxGroup, Currency Total, Currency FundShare);
    bool HasSeveralGroups() const; // whether several are in use

    auto begin() const { return FGroups.begin(); }
    auto end() const { return FGroups.end(); }

private:
    qsizetype Find(int TaxGroup) const; // else that of the standard rate; -1 when neither is there

    QList<TTaxGroupInfo> FGroups;
};
