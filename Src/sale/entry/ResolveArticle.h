#pragma once

#include "Platform/values/Errors.h"

#include <QDateTime>

#include <optional>

class TSaleItem;

struct TScanned {
    int ArticleID = -1;
    int LotID = -1;        // the lot that the code names, if it does
    QString PackCode = {}; // the code, where it is that of a single pack
    bool IsCard = false;   // the text is a customer's card, and no article
};

// What a sale chooses among: all articles, or the fund's list for one kind of veterans.
struct TArticleRange {
    QString VeteranMarker = {}; // one kind of veterans; empty for all articles
    QString MeantFor = {};      // the people whom messages name
};

// The article that a text at the counter means: by its number, a barcode, the code of a lot, or words of its
// name, among which the user chooses. A barcode that nobody has may be given to an article. Raises what is
// wrong with the text. Answers nothing when the user gave up.
std::optional<TScanned> ResolveArticle(const QString& Text, const TArticleRange& Range);

// Shows the list of what can be sold, as the workstation is set. -1 when the user gave up.
int SelectArticleFull(int CurrentID, const TArticleRange& Range = {});

// Offers to give an unknown barcode to an article. Answers the article's ID, or -1.
int AssignUnknownBarcode(const QString& Code);

EError NoSuchArticle(const QString& Text, const TArticleRange& Range = {});
void WarnOfControlledDrug(const QString& Name); // tells that such drugs are sold in a window of their own

// Raises when the text is no quantity: nothing, or a barcode that was meant for the next line.
void SetTypedQuantity(TSaleItem& Line, const QString& Text);

// Tells that something has run out, and offers to note that a customer went without it.
void OfferDenial(const QString& Message, int ArticleID, const QDateTime& SaleDate);
