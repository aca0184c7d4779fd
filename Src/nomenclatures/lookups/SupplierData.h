#pragma once

#include <QString>

#include <optional>

// Finding suppliers and producers by what the user types, and facts that decide how a supplier is dealt with.

bool IsSupplierTaxRegistered(int SupplierID);

struct TFoundSupplier {
    int ID;
    QString Name;
    bool IsTaxRegistered;
};

// Finds a supplier by his number, or by a sticker without digits.
std::optional<TFoundSupplier> FindSupplierByNumberOrSticker(const QString& Text,
                                                            bool OnlyWithSticker = false);
// Lets the user choose from the list.
std::optional<TFoundSupplier> PickSupplier(int CurrentID, bool OnlyWithSticker = false);

struct TFoundProducer {
    int ID;
    QString Name;
    bool IsActive;
};

// Finds a producer by his number, or by a text without digits that only his name holds.
std::optional<TFoundProducer> FindProducerByNumberOrName(const QString& Text);
