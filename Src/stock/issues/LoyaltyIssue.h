#pragma once

#include <QMap>
#include <QString>

// Goods that customers get for points: a number of packs, and the points that they cost.
struct TLoyaltyBonusArticle {
    double PackQuantity = 1;
    double BonusPoints = 0;

    double PointsFor(double Packs) const { return Packs / PackQuantity * BonusPoints; }
};

// The part of a protocol that gives goods for the points on a customer's card.
struct TLoyaltyIssue {
    double PointsAccumulated = 0; // points on the card
    QString Remark = {};
    int EventID = -1; // the loyalty service's ID, once it knows the document
    double PointsUsed = 0;
    QMap<int, TLoyaltyBonusArticle> BonusArticles = {}; // by article ID

    void AddBonusArticle(int ArticleID); // raises when points can't buy the article
};

bool IsWholeNumber(double Value);
QString LoyaltyNumberText(double Value); // "3", "2,50"
