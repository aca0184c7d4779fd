#pragma once

#include "Platform/values/Currency.h"
#include "Src/core/ProgramClock.h"
#include "Src/nomenclatures/records/NomenklatureObject.h"

// What a producer pays the pharmacy for each pack of an article that it sells in a period, perhaps only from
// a certain number of packs on. The periods of an article never share a day.
class TArticleProducerPromo : public TNomenklatureObject {
    Q_OBJECT
    PUBLISHED(int, ArticleID)
    PUBLISHED(Currency, Amount)
    PUBLISHED(Currency, TargetPackQuantity)
    PUBLISHED_WITH_RULE(QDate, StartDate, N18Date())
    PUBLISHED_WITH_RULE(QDate, EndDate, N18Date())
    PUBLISHED(QString, Remark)

public:
    Q_INVOKABLE TArticleProducerPromo() {}
    void SetStartDate(const QDate& Value); // moves the end date if need be, and the next one the start
    void SetEndDate(const QDate& Value);
    QString Validate() override;

protected:
    const TRecordTable& Table() const override;
    void Store() override;

private:
    QString WhyOverlapping() const; // empty when the period overlaps with no other
};
