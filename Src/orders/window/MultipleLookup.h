#pragma once

#include "Src/shared-ui/choosing/DocumentLookup.h"

#include <optional>

struct TMarkedRow {
    QString Key;
    QString Name;
    int Quantity = 1;
};

struct TMultipleLookup : TDocumentLookup {
    QString NameField = "NAME";
    // What a code that no column holds stands for, such as an article's second barcode; empty for nothing.
    std::function<QString(const QString& Scanned)> FindKey = {};
};

// Lets the user mark many rows of a list, each with a quantity, one after the other: he types what he looks
// for, Enter takes the row, and the quantity typed then leads back to the search. Nothing when he gave up.
std::vector<TMarkedRow> ExecuteMultipleDocumentLookup(const TMultipleLookup& Lookup,
                                                      QWidget* Owner = nullptr);
