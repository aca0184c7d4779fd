#pragma once

#include "Src/WS/chain/service/ChainService.h"

// The chain's loyalty programme. A card collects points; the service does all of the programme's reckoning.
// Each call waits in front of the user and raises what went wrong.

struct TLoyaltyCardPoints {
    bool IsActive;
    double Points;
};
TLoyaltyCardPoints CheckLoyaltyCustomerCard(const QString& Card);

struct TLoyaltyScheme {
    double BonusPointsCoeff = 0;
    bool UsePointsDiscountConversion = false;
    bool UsePointsArticlesConversion = false;
    double BonusPointsConversionCoeff = 0;
    bool UseArticlesInActivePromotion = false;
};
TLoyaltyScheme LoadLoyaltySchemaInfo(const QString& Card);

// Both answer HTML.
QString GetLoyaltySchemaDescription(const QString& Card);
QString GetLoyaltyBonusArticlesDescription(const QString& Card);

// What a sale brings. The sale is a document "loyalty_sale": one with the ID -1 books nothing, and the same
// ID again gets the first answer.
struct TGeneratedPoints {
    bool IsActive = false;
    QString Description;
    double Points = 0;     // on the card
    double SalePoints = 0; // of this sale
    double UnusedSum = 0;
    int EventID = -1;
};
TGeneratedPoints GenerateLoyaltyPoints(const QString& Card, const TXMLDocument& Sale);

// What a conversion has left on the card.
struct TConvertedPoints {
    bool IsActive = false;
    double Points = 0;
    double Used = 0;
    int EventID = -1;
};

struct TPointsToDiscount {
    QString Card;
    int UserID;
    QString UserName;
    double PointsGiven;
    Currency DiscountSum;
    double Coefficient;
};
TConvertedPoints ConvertLoyaltyPointsToDiscount(const TPointsToDiscount& Conversion);

// The goods that points can buy. The list is empty when nothing has changed since the known version.
struct TLoyaltyArticles {
    struct TArticle {
        int ID;
        double PackQuantity;
        double BonusPoints;
    };

    bool IsActive;
    bool IsUpdateNeeded;
    QDateTime Version;
    QList<TArticle> Articles;
};
TLoyaltyArticles GetLoyaltyArticles(const QString& Card, const QDateTime& KnownVersion);

// Goods that were given for points.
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
TConvertedPoints ConvertLoyaltyPointsToArticles(const TWSLoyaltyInvCor& Issue);

void PingLoyaltyService();

// Takes a record with the published properties of a customer, and answers whether his card is active.
bool SyncLoyaltyCustomer(const QObject& Customer);
