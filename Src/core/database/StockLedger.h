#pragma once

#include <QList>
#include <QSet>

// Takes a quantity, in the smallest unit, from a lot; one below 0 is given
// back. False, and nothing changed, when the lot is gone or holds less. For
// a unit of work that holds lkStock and writes the line of the movement.
[[nodiscard]] bool TakeQuantity(int DeliveryItemID, int Quantity);

// A lot as a document knows it, which may have been loaded long ago.
struct TKnownLot {
    int ID;
    int ArticleID;
    int PackFactor; // atomic units in a pack of the article
};

// Quantities are counted in atomic units. When an article's packs got another size since the document was
// loaded, or a lot went to another article, the document would move wrong ones: this raises and names the
// article. For the unit that saves, before its first change. Answers the lots that are blocked or held back
// now, which only sales mind.
QSet<int> CheckKnownLots(const QList<TKnownLot>& Lots);

// Articles repeat what is left of their lots, so that lists needn't add it up. This counts the totals anew.
void RecalcDenormalizedQuantities();
