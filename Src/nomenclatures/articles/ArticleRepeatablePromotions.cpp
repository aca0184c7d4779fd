#include "Src/nomenclatures/articles/ArticleRepeatablePromotions.h"

#include "Platform/values/Errors.h"
#include "Src/core/database/DatabaseRoutines.h"

#include <QHash>

namespace {

const QStringList DaysInKeys{"Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday", "Sunday"};

QString DayKey(int Day, const char* What)
{
    return "WeeklyRepeatablePromotionsWeekDay_" + DaysInKeys[Day] + What;
}

// Stored texts have a decimal point, whatever the workstation's language.
QString Number(double Value)
{
    return QString::number(Value, 'g', 15);
}

QTime ReadTime(const QString& Text, QTime Default)
{
    const QTime Time = QTime::fromString(Text.trimmed(), "h:m:s");
    return Time.isValid() ? Time : Default;
}

int ReadRequired(const QHash<QString, QString>& Values, const QString& Name)
{
    bool Ok = false;
    const int Result = Values.value(Name).trimmed().toInt(&Ok);
    if (!Ok)
        throw EConvertError(QString("'%1' is not a valid integer value").arg(Values.value(Name).trimmed()));
    return Result;
}

} // namespace

bool TArticleRepeatablePromotions::IsWithinHours(QTime Time) const
{
    const QTime Start = DaylyTimeFilterStartTime();
    const QTime End =
        DaylyTimeFilterEndTime().addMSecs(999 - DaylyTimeFilterEndTime().msec()); // all of that second
    if (Start > End) // the hours go across midnight
        return Time >= Start || Time <= End;
    return Start <= Time && Time <= End;
}

std::optional<TPromotionTerms> TArticleRepeatablePromotions::TermsAt(const QDateTime& Moment) const
{
    if (!GiveRepeatablePromotion())
        return {};
    const TPromotionTerms Daily{RepeatableDiscount(), RepeatablePromSalePrice(),
                                IsSalePriceLimittedToSuppPrice(), IsHardDiscountPercent()};
    if (RepeatablePromotionsType() == rptDayly)
        return IsWithinHours(Moment.time()) ? std::optional(Daily) : std::nullopt;

    std::optional<TPromotionTerms> Terms;
    if (const TWeekdayPromotion& Day = Weekdays[Moment.date().dayOfWeek() - 1]; Day.Enabled())
        Terms = {Day.Discount(), Day.PromSalePrice(), Daily.IsSalePriceLimittedToSuppPrice,
                 Daily.IsHardDiscountPercent};
    if (RepeatablePromotionsType() == rptMixed && IsWithinHours(Moment.time())) {
        const Currency WeekdayPrice = Terms ? Terms->SalePrice : Currency();
        Terms = Daily;
        if (Daily.SalePrice <= 0)
            Terms->SalePrice = WeekdayPrice;
    }
    return Terms;
}

void TArticleRepeatablePromotions::Assign(const TArticleRepeatablePromotions& Other)
{
    SetGiveRepeatablePromotion(Other.GiveRepeatablePromotion());
    SetRepeatablePromotionsType(Other.RepeatablePromotionsType());
    for (size_t Day = 0; Day < Weekdays.size(); ++Day) {
        Weekdays[Day].SetEnabled(Other.Weekdays[Day].Enabled());
        Weekdays[Day].SetDiscount(Other.Weekdays[Day].Discount());
        Weekdays[Day].SetPromSalePrice(Other.Weekdays[Day].PromSalePrice());
    }
    SetDaylyTimeFilterStartTime(Other.DaylyTimeFilterStartTime());
    SetDaylyTimeFilterEndTime(Other.DaylyTimeFilterEndTime());
    SetRepeatableDiscount(Other.RepeatableDiscount());
    SetRepeatablePromSalePrice(Other.RepeatablePromSalePrice());
    SetIsSalePriceLimittedToSuppPrice(Other.IsSalePriceLimittedToSuppPrice());
    SetIsHardDiscountPercent(Other.IsHardDiscountPercent());
}

bool TArticleRepeatablePromotions::operator==(const TArticleRepeatablePromotions& Other) const
{
    return WriteToStrings() == Other.WriteToStrings();
}

void TArticleRepeatablePromotions::Load(int ArticleID)
{
    const QVariant Params =
        GetQueryValue("SELECT PROMOTION_PARAMS FROM ARTICLE_REPEAT_PROM WHERE ID = :ID", {{"ID", ArticleID}});
    if (Params.isNull())
        Clear();
    else
        ReadFromStrings(Params.toString().split("\r\n"));
}

void TArticleRepeatablePromotions::Save(int ArticleID) const
{
    if (GiveRepeatablePromotion())
        ExecSQL("UPDATE OR INSERT INTO ARTICLE_REPEAT_PROM (ID, PROMOTION_PARAMS) VALUES (:ID, :PARAMS)",
                {{"ID", ArticleID}, {"PARAMS", WriteToStrings().join("\r\n") + "\r\n"}});
    else
        ExecSQL("DELETE FROM ARTICLE_REPEAT_PROM WHERE ID = :ID", {{"ID", ArticleID}});
}

QStringList TArticleRepeatablePromotions::WriteToStrings() const
{
    QStringList Lines;
    const auto Write = [&](const QString& Name, const QString& Value) { Lines += Name + "=" + Value; };
    const auto WriteDays = [&](const char* What, auto Text) {
        for (int Day = 0; Day < 7; ++Day)
            Write(DayKey(Day, What), Text(Weekdays[Day]));
    };
    Write("GiveRepeatablePromotion", GiveRepeatablePromotion() ? "1" : "0");
    Write("RepeatablePromotionsType", QString::number(RepeatablePromotionsType()));
    WriteDays("", [](const TWeekdayPromotion& Day) { return QString(Day.Enabled() ? "1" : "0"); });
    WriteDays("Discount", [](const TWeekdayPromotion& Day) { return Number(Day.Discount()); });
    WriteDays("PromSalePrice", [](const TWeekdayPromotion& Day) { return Day.PromSalePrice().ToString(); });
    Write("DaylyTimeFilterStartTime", DaylyTimeFilterStartTime().toString("HH:mm:ss"));
    Write("DaylyTimeFilterEndTime", DaylyTimeFilterEndTime().toString("HH:mm:ss"));
    Write("DaylyTimeRepeatableDiscount", Number(RepeatableDiscount()));
    Write("RepeatablePromSalePrice", RepeatablePromSalePrice().ToString());
    Write("IsSalePriceLimittedToSuppPrice", IsSalePriceLimittedToSuppPrice() ? "T" : "F");
    Write("IsHardDiscountPercent", IsHardDiscountPercent() ? "T" : "F");
    return Lines;
}

void TArticleRepeatablePromotions::ReadFromStrings(const QStringList& Lines)
{
    QHash<QString, QString> Values;
    for (const QString& Line : Lines)
        Values.insert(Line.section('=', 0, 0), Line.section('=', 1));
    SetGiveRepeatablePromotion(ReadRequired(Values, "GiveRepeatablePromotion") == 1);
    SetRepeatablePromotionsType(ReadRequired(Values, "RepeatablePromotionsType"));
    for (int Day = 0; Day < 7; ++Day) {
        Weekdays[Day].SetEnabled(Values.value(DayKey(Day, "")).toInt() == 1);
        Weekdays[Day].SetDiscount(Values.value(DayKey(Day, "Discount")).toDouble());
        Weekdays[Day].SetPromSalePrice(Currency::FromString(Values.value(DayKey(Day, "PromSalePrice"))));
    }
    SetDaylyTimeFilterStartTime(ReadTime(Values.value("DaylyTimeFilterStartTime"), QTime(22, 0)));
    SetDaylyTimeFilterEndTime(ReadTime(Values.value("DaylyTimeFilterEndTime"), QTime(23, 59, 59, 999)));
    SetRepeatableDiscount(Values.value("DaylyTimeRepeatableDiscount").toDouble());
    SetRepeatablePromSalePrice(Currency::FromString(Values.value("RepeatablePromSalePrice")));
    SetIsSalePriceLimittedToSuppPrice(Values.value("IsSalePriceLimittedToSuppPrice") == "T");
    SetIsHardDiscountPercent(Values.value("IsHardDiscountPercent") == "T");
}
