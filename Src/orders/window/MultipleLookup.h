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
    // Finds the key for a code that no column has, such as
    // an article's second barcode. Empty when there is none.
    std::function<QString(const QString& Scanned)> FindKey = {};
};

// Lets the user mark many rows of a list, each with a quantity, one after the
// other: he types what he looks for, Enter takes the row, and the quantity
// typed then leads back to the search. Answers nothing when he gave up.
std::vector<TMarkedRow> ExecuteMultipleDocumentLookup(const TMultipleLookup& Lookup,
                                                      QWidget* Owner = nullptr);
