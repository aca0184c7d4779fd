#pragma once

#include "Platform/values/Currency.h"

#include <QDateTime>
#include <QString>

#include <vector>

// One of the suppliers among whom orders are divided, and what holds for him there.
struct TOrderSupplier {
    int ID = 0;
    QString Name = {};
    QString GLN = {}; // his global location number
    bool IsDistributor = false;

    // What he takes off beside his price list, per cent.
    double Rebate = 0, FundRebate = 0;
    bool MultipliesRebate = false; // price * (1 - rebate); else price / (1 + rebate)

    // He may be dearer than the cheapest one behind him, and still gets the goods: so many per cent, or
    // where there are none, this amount.
    double MayBeDearer = 0;
    Currency MayBeDearerBy = {};

    // How he takes his share: the first that holds. With none it is the short XML file.
    bool HasService = false, TakesEDI = false, TakesSheets = false;
    bool LearnsCodes = false; // kept for other programs that read the list
};

using TOrderSuppliers = std::vector<TOrderSupplier>; // the preferred one first

const TOrderSupplier* FindSupplier(const TOrderSuppliers& Suppliers, int ID); // null when there is none

// The list of the workstation. A new one has the distributor alone.
TOrderSuppliers ReadOrderSuppliers();
void WriteOrderSuppliers(const TOrderSuppliers& Suppliers);

// With what the database knows of him.
TOrderSupplier NewOrderSupplier(int ID);

// Unless the workstation lets him stand elsewhere.
void PutDistributorFirst(TOrderSuppliers& Suppliers);

// Those that differ from Before: others may have been changed at another workstation since.
void StoreGLNs(const TOrderSuppliers& Suppliers, const TOrderSuppliers& Before);
bool IsValidGLN(const QString& Number); // 13 digits, the last one checks the others

QDateTime PriceListDate(const TOrderSupplier& Supplier); // invalid when he has sent none
