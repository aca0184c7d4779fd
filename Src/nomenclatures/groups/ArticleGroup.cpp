#include "Src/nomenclatures/groups/ArticleGroup.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"
#include "Src/nomenclatures/groups/CardDiscounts.h"

const TRecordTable& TArticleGroup::Table() const
{
    static const TRecordTable Result{"ARTICLE_GROUP",
                                     {"ID", "NAME", "MAX_OVERRATE", "DEFAULT_DISCOUNT", "TICKET_GROUP",
                                      "DEFAULT_NZOK_DISCOUNT", "CUSTOM_CARDS_DISCOUNT"}};
    return Result;
}

QString TArticleGroup::Validate()
{
    return NAME().trimmed().isEmpty() ? Refuse("NAME", "Въведете наименование на групата.") : QString();
}

void TArticleGroup::Store()
{
    const bool HasNewDiscount = !IsNew() && Table().IsChanged(*this, "DEFAULT_DISCOUNT");
    TNomenklatureObject::Store();
    StoreOwnDecisions();
    if (HasNewDiscount)
        ExecSQL("UPDATE ARTICLE SET DEFAULT_DISCOUNT = :DISCOUNT WHERE GROUP_ID = :ID",
                {{"DISCOUNT", DEFAULT_DISCOUNT()}, {"ID", ID()}});
}

void TArticleGroup::SetCardDiscount(int CardTypeID, Currency Discount)
{
    FNewCardDiscounts[CardTypeID] = Discount;
    TPublishedObject::SetModified(true); // the central server knows nothing of these discounts
}

void TArticleGroup::StoreOwnDecisions()
{
    SaveCardGroupDiscounts(FNewCardDiscounts, ID());
}

void TArticleGroup::Remove()
{
    if (QueryHasRows("SELECT FIRST 1 ID FROM ARTICLE WHERE GROUP_ID = :ID", {{"ID", ID()}}))
        throw EError("В групата има стоки. Преместете ги в друга група, преди да я изтриете.");
    ExecSQL("DELETE FROM CUST_CARD_GROUP_DISCOUNT WHERE GROUP_ID = :ID", {{"ID", ID()}});
    TNomenklatureObject::Remove();
}

TCentralRecord TArticleGroup::CentralRecord() const
{
    return {
        2, "група стоки",
        QString(
            "Вече е създадена заявка за добавяне на група стоки \"%1\", но не е обработена все още!\rАко я "
            "добавите отново ще се получи дублиране на групата в централната номенклатура!")
            .arg(NAME()),
        QString("Вече съществува група стоки \"%1\" в базата данни!\rАко я добавите отново ще се получи "
                "дублиране на групата в централната номенклатура!")
            .arg(NAME())};
}
