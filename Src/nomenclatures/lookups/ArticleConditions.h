#pragma once

#include "Platform/db/Routines.h"

// Which articles are meant, where one is looked up or found by a typed text. Without conditions, all that may
// be sold:
//
//     SelectArticle(ID);
//     SelectArticle(ID, {.NZOKOnly = true, .Drugs = EDrugs::NotControlled});
//     FindArticleIDByText(Text, {.ForOrders = true});
struct TArticleConditions {
    enum class EDrugs { All, Controlled, GreenForm, YellowForm, NotControlled, NoGreenForm, NoYellowForm };
    enum class ELots { Any, Delivered, InStock }; // none needed; one at some time; one that can be sold now

    static constexpr int AllGroups = 997345; // in stored choices

    bool NZOKOnly = false;          // the health fund pays for them; their lots are the fund's
    bool ActiveNZOKData = false;    // data that the fund no longer lists doesn't count
    bool IncludeNotSalable = false; // also those that are no longer sold
    bool ForOrders = false;         // without those blocked for orders and deliveries
    EDrugs Drugs = EDrugs::All;
    QList<int> Groups = {};     // any, when there is none
    QString VeteranMarker = {}; // the fund's goods for one kind of veterans: the second letter of the code
    ELots Lots = ELots::Any;
    QList<int> DeliveryTypes = {}; // of these lots: 1 free sale, 2 the fund, 3 consignment

    // As SQL: "FROM ARTICLE A ..." with the fund's data as AN, and what stands behind WHERE.
    QString From(bool WithNZOK = true) const;
    QString Where() const;
    TParams Params() const;
    QString LeftToSell() const; // of the article A, in its smallest unit; null for nothing
};

// One lot DI with its delivery D and batch P that can be sold now.
extern const char SalableLot[];

// Joins a query of the fund's data AN, and leaves what the fund pays on :DAY with the disease :MKB.
extern const char PaidForDisease[];

using EDrugs = TArticleConditions::EDrugs;
using ELots = TArticleConditions::ELots;
