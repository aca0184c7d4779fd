#pragma once

#include "Src/nomenclatures/lookups/ArticleConditions.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"

// Choosing an article from a list. Each answers true and the article's ID when one was chosen, and opens on
// the article that ID names. The lists differ in their conditions and columns only:
//
//     if (SelectArticle(ID, {.NZOKOnly = IsNZOKDelivery, .ActiveNZOKData = true})) ...
//     if (SelectDirectSaleArticleFull(ID, EDrugs::All, {.Search = Typed, .Shelf = true})) ...

// What the list shows beside number, name and the fund's code, and the words that it searches for at first.
struct TArticlesShown {
    QString Search = {};
    bool Barcodes = false;
    bool Info = false;
    bool Shelf = false;
    bool Groups = false;            // shows producers, too
    bool MeasureQuantities = false; // "2/0/5" in place of packs, with the names of the measures
    bool DeliveredToo = false;      // lists of stock also show articles that have run out
    bool Quiet = false;             // at the counter: the list doesn't open when the words find nothing
    bool NeedsChoice = false;       // Enter takes an article only after the user has moved to it
};

// Chooses among all articles.
bool SelectArticle(int& ID, const TArticleConditions& Of = {}, const TArticlesShown& Shown = {});
bool SelectArticleWithGroups(int& ID, const TArticleConditions& Of = {});

// Shows all that is known of the articles, for goods that others call by another name. When nothing matches
// all words of Search, the first word alone is searched for.
bool SelectArticleExtended(int& ID, const QString& Search, const TArticleConditions& Of = {});

// Chooses among articles that were delivered for free sale, or for the fund with NZOKOnly. ELots::InStock
// leaves those in stock.
bool SelectArticleLookup(int& ID, const TArticleConditions& Of = {}, const TArticlesShown& Shown = {});

// Chooses among the articles of one store: 0 for all, 1 for free sale and consignment, 2 for the fund.
bool SelectStockArticle(int& ID, int Store, bool InStockOnly);

// Lists for the counter, with goods that were delivered for free sale. The full one also shows price and
// stock in packs, and its result tells a search that found nothing from a user who gave up:
//
//     const TPickedRow Picked = SelectDirectSaleArticleFull(ID, Drugs, {.Search = Typed, .Quiet = true});
//     if (Picked.Outcome() == ELookupOutcome::NothingFound) ...
bool SelectDirectSaleArticle(int& ID, EDrugs Drugs = EDrugs::All, const TArticlesShown& Shown = {});
TPickedRow SelectDirectSaleArticleFull(int& ID, EDrugs Drugs = EDrugs::All, const TArticlesShown& Shown = {});

// The same list with goods that the fund pays for one kind of veterans.
TPickedRow SelectVeteranSaleArticle(int& ID, const QString& Marker, EDrugs Drugs = EDrugs::All,
                                    const TArticlesShown& Shown = {});
