#pragma once

#include <QMap>
#include <QString>

// So many packs of an article cost so many points.
struct TLoyaltyBonusArticle {
    double PackQuantity = 1;
    double BonusPoints = 0;

    double PointsFor(double Packs) const { return Packs / PackQuantity * BonusPoints; }
};

// The part of a protocol that gives goods for the points on a customer's card.
struct TLoyaltyIssue {
    double PointsAccumulated = 0; // on the card
    QString Remark = {};
    int EventID = -1; // at the loyalty service, once it knows the document
    double PointsUsed = 0;
    QMap<int, TLoyaltyBonusArticle> BonusArticles = {}; // by article

    void AddBonusArticle(int ArticleID); // raises for one that points can't buy
};

bool IsWholeNumber(double Value);
QString LoyaltyNumberText(double Value); // "3", "2,50"
