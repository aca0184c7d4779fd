#pragma once

#include "Platform/values/Currency.h"

#include <QDateTime>
#include <QString>

#include <vector>

// One of the suppliers among whom orders are divided, with his terms.
struct TOrderSupplier {
    int ID = 0;
    QString Name = {};
    QString GLN = {}; // the supplier's global location number
    bool IsDistributor = false;

    // The discount in per cent that the supplier gives beside his price list.
    double Rebate = 0, FundRebate = 0;
    // The price is multiplied by 1 - rebate; otherwise it is divided by 1 + rebate.
    bool MultipliesRebate = false;

    // How much dearer than the cheapest of the suppliers after him he may be and still get the goods: in per
    // cent, or as an amount when that is 0.
    double MayBeDearer = 0;
    Currency MayBeDearerBy = {};

    // How the supplier takes his share: the first of these
    // that is set. Without any he gets the short XML file.
    bool HasService = false, TakesEDI = false, TakesSheets = false;
    bool LearnsCodes = false; // kept for other programs that read the list
};

using TOrderSuppliers = std::vector<TOrderSupplier>; // the preferred one first

const TOrderSupplier* FindSupplier(const TOrderSuppliers& Suppliers, int ID); // null when there is none

// The workstation's list. A new one has only the distributor.
TOrderSuppliers ReadOrderSuppliers();
void WriteOrderSuppliers(const TOrderSuppliers& Suppliers);

// A supplier with what the database knows of him.
TOrderSupplier NewOrderSupplier(int ID);

// Does nothing when the workstation lets the distributor stand elsewhere.
void PutDistributorFirst(TOrderSuppliers& Suppliers);

// Stores the numbers that differ from Before. Others may have been changed at another workstation since.
void StoreGLNs(const TOrderSuppliers& Suppliers, const TOrderSuppliers& Before);
bool IsValidGLN(const QString& Number); // a number has 13 digits, and the last one checks the others

QDateTime PriceListDate(const TOrderSupplier& Supplier); // invalid when the supplier has sent no list
