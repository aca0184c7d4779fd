#pragma once

#include "Src/core/database/Locks.h"
#include "Src/partners/cards/CardProgramme.h"

#include <QColor>

// All that sets one programme apart from the other.
struct TProgrammeDetails {
    QString Name;      // also the first word of its settings
    QString LimitName; // the title when a sale has more than the card allows
    QString ListName;  // in the menu of master data
    QColor Colour;

    QString Table; // the products; their sequence is named after the table
    QString VersionKey, LastUpdateKey;
    TLock Turn;        // one workstation at a time brings the list up to date
    bool ReplacesList; // products missing from a new list are gone; else the list says which are
    bool TakesStock;   // wants to know what the pharmacy has of its products

    QString CardPath, ListPath, ProductPath, OrderPath;
    QString StatusTag, ReasonTag;
    QString ListTag, FundCodeTag;
    QString OrderTag, SupplierTag;
    bool TakesForms; // an order is sent as a field of a form; else as the body itself
};

const TProgrammeDetails& DetailsOf(TCardProgramme Programme);
