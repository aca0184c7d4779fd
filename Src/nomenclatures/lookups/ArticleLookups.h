#pragma once

#include "Src/nomenclatures/lookups/ArticleConditions.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"

// Choosing an article from a list. Each answers true and the article's ID when one was chosen, and opens on
// the article that ID names. The lists differ in their conditions and columns only:
//
//     if (SelectArticle(ID, {.NZOKOnly = IsNZOKDelivery, .ActiveNZOKData = true})) ...
//     if (SelectDirectSaleArticleFull(ID, EDrugs::All, {.Search = Typed, .Shelf = true})) ...

// What is shown beside number, name and the fund's code, and the words to begin with.
struct TArticlesShown {
    QString Search = {};
    bool Barcodes = false;
    bool Info = false;
    bool Shelf = false;
    bool Groups = false;            // with the producer
    bool MeasureQuantities = false; // "2/0/5" in place of packs, with the names of the measures
    bool DeliveredToo = false;      // where stock is offered: also what has run out
    bool Quiet = false;             // at the counter: doesn't open when the words find nothing
    bool NeedsChoice = false;       // Enter alone takes none
};

// Articles of the nomenclature.
bool SelectArticle(int& ID, const TArticleConditions& Of = {}, const TArticlesShown& Shown = {});
bool SelectArticleWithGroups(int& ID, const TArticleConditions& Of = {});

// With all that is known, for what others call by a name of their own: where all of its words find nothing,
// the first one is looked for.
bool SelectArticleExtended(int& ID, const QString& Search, const TArticleConditions& Of = {});

// Articles that were delivered for free sale, or for the fund with NZOKOnly; in stock, with ELots::InStock.
bool SelectArticleLookup(int& ID, const TArticleConditions& Of = {}, const TArticlesShown& Shown = {});

// Those of one store: 0 all, 1 free sale and consignment, 2 the fund.
bool SelectStockArticle(int& ID, int Store, bool InStockOnly);

// At the counter: what was delivered for free sale; and, in full, what is left of it, in packs, and its
// price. The full lists tell a search that found nothing from a user who gave up:
//
//     const TPickedRow Picked = SelectDirectSaleArticleFull(ID, Drugs, {.Search = Typed, .Quiet = true});
//     if (Picked.Outcome() == ELookupOutcome::NothingFound) ...
bool SelectDirectSaleArticle(int& ID, EDrugs Drugs = EDrugs::All, const TArticlesShown& Shown = {});
TPickedRow SelectDirectSaleArticleFull(int& ID, EDrugs Drugs = EDrugs::All, const TArticlesShown& Shown = {});

// The same among what the fund pays for one kind of veterans.
TPickedRow SelectVeteranSaleArticle(int& ID, const QString& Marker, EDrugs Drugs = EDrugs::All,
                                    const TArticlesShown& Shown = {});
