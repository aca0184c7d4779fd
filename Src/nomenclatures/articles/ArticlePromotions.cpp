#include "Src/nomenclatures/articles/ArticlePromotions.h"

#include "Platform/values/Errors.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/RecordTable.h"

namespace {

const TRecordTable Table{"ARTICLE_PROMOTIONS",
                         {"ID", "ARTICLE_ID", "DISCOUNT_PERCENT", "PROMOTION_SALE_PRICE", "START_DATE",
                          "END_DATE", "IS_S_PR_LIMITTED_TO_SUPP_PRICE", "IS_HARD_DISCOUNT_PERCENT"}};

// Makes a column of numbers, which is empty where there is none.
template <typename T>
TObjectColumn<TArticlePromotion> Optional(const QString& Name, QVariant (*Get)(const TArticlePromotion&),
                                          void (*Set)(TArticlePromotion&, const QVariant&))
{
    TObjectColumn<TArticlePromotion> Result(
        Name, [Get](const TArticlePromotion& Promotion) { return Get(Promotion).value<T>(); }, Set);
    Result.Read = [Get](const TArticlePromotion& Promotion) { return ToValue(Get(Promotion)); };
    return Result;
}

bool IsWholeDay(const QDateTime& Date)
{
    return Date.time() == QTime(0, 0);
}

} // namespace

QVariant TArticlePromotion::PERIOD_OF_PROMOTION() const
{
    return START_DATE().isValid() && END_DATE().isValid()
               ? QVariant(static_cast<int>(START_DATE().date().daysTo(LastMoment().addSecs(1).date())))
               : QVariant();
}

// Moves the end. When the promotion begins at midnight, the end is the date of its last day.
void TArticlePromotion::SetPERIOD_OF_PROMOTION(const QVariant& Days)
{
    const int After = Days.toInt() - (IsWholeDay(START_DATE()) ? 1 : 0);
    if (START_DATE().isValid())
        SetEND_DATE(Days.toInt() < 1 ? QDateTime() : START_DATE().addDays(After));
}

bool TArticlePromotion::IsInForce(const QDateTime& Moment) const
{
    return START_DATE() <= Moment && (!END_DATE().isValid() || Moment <= LastMoment());
}

QDateTime TArticlePromotion::LastMoment() const
{
    return IsWholeDay(END_DATE()) ? END_DATE().addDays(1).addMSecs(-1) : END_DATE();
}

void TArticlePromotion::Check() const
{
    if (DISCOUNT_PERCENT().isNull())
        throw EError("Моля, въведете процент отстъпка!");
    if (DISCOUNT_PERCENT().toDouble() < 0 || DISCOUNT_PERCENT().toDouble() > 100)
        throw EError("Отстъпката трябва да е от 0 до 100 %.");
    if (PROMOTION_SALE_PRICE() < 0)
        throw EError("Промоционалната цена не може да е отрицателна.");
    if (!START_DATE().isValid())
        throw EError("Моля, въведете началната дата на промоцията!");
    if (END_DATE().isValid() && LastMoment() < START_DATE())
        throw EError("Периодът на промоцията на артикула е невалиден!");
}

void TArticlePromotion::CopyFrom(const TArticlePromotion& Other)
{
    SetDISCOUNT_PERCENT(Other.DISCOUNT_PERCENT());
    SetPROMOTION_SALE_PRICE(Other.PROMOTION_SALE_PRICE());
    SetSTART_DATE(Other.START_DATE());
    SetEND_DATE(Other.END_DATE());
    SetIS_S_PR_LIMITTED_TO_SUPP_PRICE(Other.IS_S_PR_LIMITTED_TO_SUPP_PRICE());
    SetIS_HARD_DISCOUNT_PERCENT(Other.IS_HARD_DISCOUNT_PERCENT());
}

TArticlePromotions::TArticlePromotions()
    : TObjectList({
          Optional<double>(
              "DISCOUNT_PERCENT", [](const TArticlePromotion& P) { return QVariant(P.DISCOUNT_PERCENT()); },
              [](TArticlePromotion& P, const QVariant& Value) { P.SetDISCOUNT_PERCENT(Value); }),
          {"PROMOTION_SALE_PRICE", "PROMOTION_SALE_PRICE"},
          {"START_DATE", "START_DATE"},
          {"END_DATE", "END_DATE"},
          Optional<int>(
              "PERIOD_OF_PROMOTION", [](const TArticlePromotion& P) { return P.PERIOD_OF_PROMOTION(); },
              [](TArticlePromotion& P, const QVariant& Value) { P.SetPERIOD_OF_PROMOTION(Value); }),
          {"IS_S_PR_LIMITTED_TO_SUPP_PRICE", "IS_S_PR_LIMITTED_TO_SUPP_PRICE"},
          {"IS_HARD_DISCOUNT_PERCENT", "IS_HARD_DISCOUNT_PERCENT"},
      })
{}

void TArticlePromotions::Load(int ArticleID)
{
    Clear();
    FStored.clear();
    const auto Rows = OpenQuery("SELECT * FROM ARTICLE_PROMOTIONS WHERE ARTICLE_ID = :ID ORDER BY START_DATE",
                                {{"ID", ArticleID}});
    for (; !Rows->IsEof(); Rows->Next()) {
        TArticlePromotion& Promotion = Add();
        Table.LoadFromDataSet(Promotion, *Rows);
        Promotion.SetModified(false);
        FStored.insert(Promotion.ID());
    }
}

void TArticlePromotions::Save(int ArticleID)
{
    QSet<int> Kept;
    for (TArticlePromotion& Promotion : *this) {
        Promotion.SetARTICLE_ID(ArticleID);
        if (Promotion.IsModified())
            Table.Store(Promotion);
        Kept.insert(Promotion.ID());
    }
    for (const int ID : FStored - Kept)
        Table.Delete(ID);
}

void TArticlePromotions::Saved()
{
    FStored.clear();
    for (TArticlePromotion& Promotion : *this) {
        Promotion.SetModified(false);
        FStored.insert(Promotion.ID());
    }
}

void TArticlePromotions::Assign(const TArticlePromotions& Other)
{
    Clear();
    for (const TArticlePromotion& Promotion : Other) {
        TArticlePromotion& Same = Add();
        Same.SetID(Promotion.ID());
        Same.CopyFrom(Promotion);
        Same.SetModified(Promotion.IsModified());
    }
    FStored = Other.FStored;
}

void TArticlePromotions::AppendCopies(const TArticlePromotions& Other)
{
    for (const TArticlePromotion& Promotion : Other)
        Add().CopyFrom(Promotion);
}

void TArticlePromotions::ReplaceWithCopies(const TArticlePromotions& Other)
{
    Clear();
    AppendCopies(Other);
}

bool TArticlePromotions::IsModified() const
{
    for (const TArticlePromotion& Promotion : *this)
        if (Promotion.IsModified())
            return true;
    return Count() < FStored.size();
}
