#pragma once

#include "Platform/values/Currency.h"
#include "Src/nomenclatures/records/NomenklatureObject.h"

#include <QMap>

// The group an article belongs to, with what the articles of a group share: the largest overrate, discounts
// and the group on the fiscal receipt. The chain's central server knows only the group's name.
class TArticleGroup : public TNomenklatureObject {
    Q_OBJECT
    PUBLISHED_WITH_RULE(QString, NAME)
    PUBLISHED_HERE(Currency, MAX_OVERRATE)
    PUBLISHED_HERE(Currency, DEFAULT_DISCOUNT)
    PUBLISHED_HERE(int, TICKET_GROUP, 1)
    PUBLISHED_HERE(Currency, DEFAULT_NZOK_DISCOUNT)
    PUBLISHED_HERE(Currency, CUSTOM_CARDS_DISCOUNT)

public:
    Q_INVOKABLE TArticleGroup() {}
    void SetNAME(const QString& Value) { Publish(FNAME, Value.left(100)); }
    void SetCardDiscount(int CardTypeID, Currency Discount);
    QString Validate() override;

protected:
    const TRecordTable& Table() const override;
    void Store() override; // a new default discount goes to all articles of the group
    void StoreOwnDecisions() override;
    void Remove() override;
    TCentralRecord CentralRecord() const override;

private:
    QMap<int, Currency> FNewCardDiscounts; // by kind of customer card
};
