#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Platform/values/Currency.h"
#include "Platform/values/Published.h"

#include <QDateTime>
#include <QSet>

// A promotion of an article: a discount, a sale price or both, from a moment on, and up to another one if it
// ends. Its length in days follows from these two, and changing the length moves the end.
class TArticlePromotion : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(int, ID, -1)
    PUBLISHED(int, ARTICLE_ID, -1)
    PUBLISHED(QVariant, DISCOUNT_PERCENT) // null until the user has entered one
    PUBLISHED(Currency, PROMOTION_SALE_PRICE)
    PUBLISHED(QDateTime, START_DATE)
    PUBLISHED(QDateTime, END_DATE)
    PUBLISHED(bool, IS_S_PR_LIMITTED_TO_SUPP_PRICE, true) // never below the supplier's price with VAT
    PUBLISHED(bool, IS_HARD_DISCOUNT_PERCENT) // in place of the customer's discounts; otherwise added to them
    Q_PROPERTY(QVariant PERIOD_OF_PROMOTION READ PERIOD_OF_PROMOTION WRITE SetPERIOD_OF_PROMOTION)

public:
    QVariant PERIOD_OF_PROMOTION() const; // null when start or end is missing
    void SetPERIOD_OF_PROMOTION(const QVariant& Days);

    QDateTime LastMoment() const; // when the end has no time, the end of that day
    bool IsInForce(const QDateTime& Moment) const;
    void Check() const;                            // raises what is wrong with the promotion
    void CopyFrom(const TArticlePromotion& Other); // copies the terms, not the identity
};

// The dated promotions of one article.
class TArticlePromotions : public TObjectList<TArticlePromotion> {
public:
    TArticlePromotions();

    void Load(int ArticleID);
    void Save(int ArticleID); // inside a change of the database
    void Saved();             // call it after the commit: until then everything still counts as changed
    void Assign(const TArticlePromotions& Other); // takes over the same promotions, not copies
    void AppendCopies(const TArticlePromotions& Other);
    void ReplaceWithCopies(const TArticlePromotions& Other);
    bool IsModified() const;

private:
    QSet<int> FStored; // promotions that the database has
};
