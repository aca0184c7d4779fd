#pragma once

#include <QDateTime>
#include <QMap>

#include <functional>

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

// What the chain's loyalty service is told, and what it answers.
struct TWSLoyaltyInvCor {
    struct TArticle {
        int ID;
        double PackQuantity;
        double PointsUsed;
    };

    int ID; // the same in every attempt, so that points are spent once
    int DocumentNo;
    QDateTime DocumentDate;
    QString CustomerBarcode;
    double LoyaltyPointsUsed;
    QString Remark;
    int UserID;
    QString UserName;
    QList<TArticle> BonusArticles = {};
};

struct TLoyaltyInvCorReply {
    int EventID;
    double PointsAccumulated;
    double PointsUsed;
};

// Raises the service's refusal.
extern std::function<TLoyaltyInvCorReply(const TWSLoyaltyInvCor& Issue)> RegisterLoyaltyInvCor;
