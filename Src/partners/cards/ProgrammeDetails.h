#pragma once

#include "Src/core/database/Locks.h"
#include "Src/partners/cards/CardProgramme.h"

#include <QColor>

// All that sets one programme apart from the other.
struct TProgrammeDetails {
    QString Name;      // also the first word of its settings
    QString LimitName; // where a sale has more than the card allows
    QString ListName;  // in the menu of the nomenclatures
    QColor Colour;

    QString Table; // of its products; its sequence is named after it
    QString VersionKey, LastUpdateKey;
    TLock Turn;        // one workstation at a time brings the list up to date
    bool ReplacesList; // what a new list doesn't name is gone; else it says so itself
    bool TakesStock;   // wants to know what the pharmacy has of its products

    QString CardPath, ListPath, ProductPath, OrderPath;
    QString StatusTag, ReasonTag;
    QString ListTag, FundCodeTag;
    QString OrderTag, SupplierTag;
    bool TakesForms; // an order comes in the field of a form; else it is the body itself
};

const TProgrammeDetails& DetailsOf(TCardProgramme Programme);
