#pragma once

#include "Platform/db/Routines.h"

// The articles among which one is looked up or found by a typed text. Without conditions, these are all that
// may be sold:
struct TArticleConditions {
    enum class EDrugs { All, Controlled, GreenForm, YellowForm, NotControlled, NoGreenForm, NoYellowForm };
    enum class ELots { Any, Delivered, InStock }; // no lot needed; any; one that can be sold now

    static constexpr int AllGroups = 997345; // stands for all groups in stored choices

    bool NZOKOnly = false;          // only articles that the health fund pays for; only its lots count
    bool ActiveNZOKData = false;    // the fund must still list the article
    bool IncludeNotSalable = false; // also articles that are no longer sold
    bool ForOrders = false;         // leaves out articles that are blocked for orders and deliveries
    EDrugs Drugs = EDrugs::All;
    QList<int> Groups = {};     // empty for any group
    QString VeteranMarker = {}; // the second letter of the fund's code, which stands for one kind of veterans
    ELots Lots = ELots::Any;
    QList<int> DeliveryTypes = {}; // the lots that count: 1 free sale, 2 the fund, 3 consignment

    // The conditions as SQL: "FROM ARTICLE A ..." with the fund's data as AN, and the text behind WHERE.
    QString From(bool WithNZOK = true) const;
    QString Where() const;
    TParams Params() const;
    // An expression over the article A, in its smallest units; null when nothing is left.
    QString LeftToSell() const;
};

// A condition for a lot DI, with its delivery D and batch P, that can be sold now.
extern const char SalableLot[];

// Joined to a query with the fund's data as AN, this leaves
// articles that the fund pays on :DAY for the disease :MKB.
extern const char PaidForDisease[];

// A condition for the row H of NHIF_ART_NZOK_HIST: what the fund's list of a day said about the medicine AN.
// The data in AN may be ahead of the day, since lists are taken over early; they hold for what no list knows:
//
//     SELECT COALESCE(H.MAX_PRICE, AN.MAX_PRICE) ... LEFT JOIN NHIF_ART_NZOK_HIST H ON <InFundListOf(":DAY")>
QString InFundListOf(const QString& Day);

using EDrugs = TArticleConditions::EDrugs;
using ELots = TArticleConditions::ELots;
