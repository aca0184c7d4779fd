#pragma once

#include "Platform/values/Currency.h"
#include "Platform/values/Published.h"

#include <QDateTime>

#include <array>
#include <optional>

// What a promotion gives at one moment.
struct TPromotionTerms {
    double DiscountPercent = 0;
    Currency SalePrice = 0; // 0 when there is only a discount
    bool IsSalePriceLimittedToSuppPrice = false;
    bool IsHardDiscountPercent = false;
};

enum TRepeatablePromotionsType { rptWeekly, rptDayly, rptMixed };

class TWeekdayPromotion : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(bool, Enabled)
    PUBLISHED(double, Discount)
    PUBLISHED(Currency, PromSalePrice)
};

// The promotion of an article that comes back: on certain weekdays, every day between two hours, or on
// certain weekdays with other terms between two hours.
class TArticleRepeatablePromotions : public TPublishedObject {
    Q_OBJECT
    PUBLISHED(bool, GiveRepeatablePromotion)
    PUBLISHED(int, RepeatablePromotionsType, rptDayly)
    PUBLISHED(QTime, DaylyTimeFilterStartTime, 22, 0)
    PUBLISHED(QTime, DaylyTimeFilterEndTime, 23, 59, 59, 999)
    PUBLISHED(double, RepeatableDiscount)
    PUBLISHED(Currency, RepeatablePromSalePrice)
    PUBLISHED(bool, IsSalePriceLimittedToSuppPrice, true)
    PUBLISHED(bool, IsHardDiscountPercent)

public:
    std::array<TWeekdayPromotion, 7> Weekdays; // from Monday

    std::optional<TPromotionTerms> TermsAt(const QDateTime& Moment) const;

    void Clear() { Assign(TArticleRepeatablePromotions()); }
    void Assign(const TArticleRepeatablePromotions& Other);
    bool operator==(const TArticleRepeatablePromotions& Other) const;

    void Load(int ArticleID);
    void Save(int ArticleID) const; // inside a change of the database

    // The stored form: lines of name=value.
    QStringList WriteToStrings() const;
    void ReadFromStrings(const QStringList& Lines);

private:
    bool IsWithinHours(QTime Time) const;
};
