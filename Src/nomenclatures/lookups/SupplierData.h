#pragma once

#include <QString>

#include <optional>

// Suppliers and producers by what the user types, and what decides how a supplier is dealt with.

bool IsSupplierTaxRegistered(int SupplierID);

struct TFoundSupplier {
    int ID;
    QString Name;
    bool IsTaxRegistered;
};

// By his number, or by a sticker without digits.
std::optional<TFoundSupplier> FindSupplierByNumberOrSticker(const QString& Text,
                                                            bool OnlyWithSticker = false);
std::optional<TFoundSupplier> PickSupplier(int CurrentID, bool OnlyWithSticker = false); // from their list

struct TFoundProducer {
    int ID;
    QString Name;
    bool IsActive;
};

// By his number, or the first whose name holds a text without digits.
std::optional<TFoundProducer> FindProducerByNumberOrName(const QString& Text);
