#include "Src/nomenclatures/bonuses/ArticleBonus.h"

#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"

void TArticleProducerPromo::SetStartDate(const QDate& Value)
{
    Publish(FStartDate, Value);
    if (EndDate() < Value)
        Publish(FEndDate, Value);
}

void TArticleProducerPromo::SetEndDate(const QDate& Value)
{
    Publish(FEndDate, Value);
    if (Value < StartDate())
        Publish(FStartDate, Value);
}

const TRecordTable& TArticleProducerPromo::Table() const
{
    static const TRecordTable Result{"ARTICLE_PRODUCER_PROMO",
                                     {"ID", "ARTICLE_ID=ArticleID", "AMOUNT=Amount", "START_DATE=StartDate",
                                      "END_DATE=EndDate", "TARGET_PACK_QUANTITY=TargetPackQuantity",
                                      "REMARK=Remark"}};
    return Result;
}

QString TArticleProducerPromo::WhyOverlapping() const
{
    QString Periods;
    for (const auto Rows =
             OpenQuery(R"(SELECT START_DATE, END_DATE
                          FROM ARTICLE_PRODUCER_PROMO
                          WHERE ARTICLE_ID = :ARTICLE AND ID <> :ID
                            AND START_DATE <= :LAST AND END_DATE >= :FIRST
                          ORDER BY START_DATE)",
                       {{"ARTICLE", ArticleID()}, {"ID", ID()}, {"FIRST", StartDate()}, {"LAST", EndDate()}});
         !Rows->IsEof(); Rows->Next())
        Periods +=
            Format("\r\nот дата: %s до дата: %s", {Rows->Field("START_DATE").AsDate().toString("dd.MM.yyyy"),
                                                   Rows->Field("END_DATE").AsDate().toString("dd.MM.yyyy")});
    return Periods.isEmpty() ? Periods
                             : "Застъпвате вече съществуващи бонус периоди за избраната стока:" + Periods;
}

QString TArticleProducerPromo::Validate()
{
    if (ArticleID() < 1)
        return Refuse("ArticleID", "Изберете стока за бонуса!");
    if (Amount().IsZero() && TargetPackQuantity().IsZero())
        return Refuse("Amount", "Въведете стойност на бонуса или таргет!");
    if (!StartDate().isValid() || !EndDate().isValid())
        return Refuse("StartDate", "Изберете валиден период за бонуса!");
    const QString Why = WhyOverlapping();
    return Why.isEmpty() ? Why : Refuse("StartDate", Why);
}

// Checks the period again: another workstation may have
// entered one since the user was told that this one is free.
void TArticleProducerPromo::Store()
{
    if (const QString Why = WhyOverlapping(); !Why.isEmpty())
        throw EError(Why);
    TNomenklatureObject::Store();
}
