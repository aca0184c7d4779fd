#include "Src/orders/lines/OrderLine.h"

#include "Library/values/Rounding.h"

#include <algorithm>

Currency TOrderLine::BuyPrice() const
{
    return Others.empty() || !Offer.Price ? Article.BuyPrice
                                          : RoundCurrencyTo2(rmHalfUp, *Offer.Price) * Article.MeasuresInPack;
}

std::optional<Currency> TOrderLine::Total() const
{
    const std::optional<Currency> Each = Price();
    return Each ? std::optional(*Each * Ordered) : std::nullopt;
}

bool TOrderLine::HasPromotion() const
{
    const auto Promotes = [](const TOffer& Each) {
        return Each.IsPromoted || Each.StepCount() > 0 || !Each.PromotionText.isEmpty();
    };
    return Promotes(Offer) || std::ranges::any_of(Others, Promotes);
}

bool TOrderLine::HasOtherFundCode() const
{
    return !Article.NZOKCode.isEmpty() && !Offer.NZOKCode.isEmpty() && Article.NZOKCode != Offer.NZOKCode;
}

// Makes a column that shows a member of the line's article or offer.
template <typename TPart, typename TMember>
static auto Of(TPart TOrderLine::*Part, TMember TPart::*Member)
{
    return [=](const TOrderLine& Line) -> TMember { return Line.*Part.*Member; };
}

template <typename TFunction>
static auto OfStep(TFunction Read)
{
    return [=](const TOrderLine& Line) {
        const TPromotionStep* Step = Line.Offer.ShownStepFor(Line.Ordered);
        return Step ? std::optional(Read(*Step)) : std::nullopt;
    };
}

template <size_t Period>
static std::optional<double> Sold(const TOrderLine& Line)
{
    return Line.PeriodSold[Period];
}

static std::vector<TObjectColumn<TOrderLine>> OrderColumns()
{
    using TLine = TOrderLine;
    const auto OrNone = [](int ID) { return ID > 0 ? std::optional(ID) : std::nullopt; };
    return {
        {"ARTICLE_ID", [=](const TLine& Line) { return OrNone(Line.Article.ID); }},
        {"ARTICLE_NAME", Of(&TLine::Article, &TOrderedArticle::Name), 200},
        {"NZOK_CODE", Of(&TLine::Article, &TOrderedArticle::NZOKCode), 10},
        {"ARTICLE_GROUP_NAME", Of(&TLine::Article, &TOrderedArticle::Group), 200},
        {"GENERICA", Of(&TLine::Article, &TOrderedArticle::Generica), 255},
        {"ACTIVE_QUANTITY", Of(&TLine::Article, &TOrderedArticle::Strength), 100},
        {"PRODUCER_NAME", Of(&TLine::Article, &TOrderedArticle::Producer), 200},
        {"SHELF_NAME", Of(&TLine::Article, &TOrderedArticle::Shelf), 200},
        {"ARTICLE_ADDITIONAL_INFO", Of(&TLine::Article, &TOrderedArticle::Info), 2000},
        {"ARTICLE_HAS_ADDITIONAL_INFO", [](const TLine& Line) { return !Line.Article.Info.isEmpty(); }},
        {"MIN_RESERVE", Of(&TLine::Article, &TOrderedArticle::MinReserve)},
        {"MAX_RESERVE", Of(&TLine::Article, &TOrderedArticle::MaxReserve)},
        {"BUY_PRICE", &TLine::BuyPrice},
        {"TOTAL_BUY_PRICE", &TLine::TotalBuyPrice},
        {"SUPPLIER_NAME", Of(&TLine::Article, &TOrderedArticle::Supplier), 200},
        {"QUANTITY_LEFT", Of(&TLine::Article, &TOrderedArticle::Left)},
        {"QUANTITY_SOLD", Of(&TLine::Article, &TOrderedArticle::Sold)},
        {"QUANTITY_ORDERED", [](const TLine& Line) { return Line.Ordered; },
         [](TLine& Line, const QVariant& Typed) { Line.Ordered = Typed.toInt(); }},
        {"AUTO_DELIVERY_MEASURE_NAME", Of(&TLine::Article, &TOrderedArticle::Measure), 100},
        {"PERIOD1_QUANTITY_SOLD", Sold<0>},
        {"PERIOD2_QUANTITY_SOLD", Sold<1>},
        {"PERIOD3_QUANTITY_SOLD", Sold<2>},

        {"SUPPL_ARTICLE_ID_VIS", [](const TLine& Line) { return Line.Offer.ShownCode(); }, 100},
        {"SUPPL_ARTICLE_NAME", Of(&TLine::Offer, &TOffer::Name), 255},
        {"SUPPL_NZOK_CODE", Of(&TLine::Offer, &TOffer::NZOKCode), 10},
        {"SUPPL_PRICE", &TLine::Price},
        {"SUPPL_PRICE_SUM", &TLine::Total},
        {"SUPPL_DISCOUNT", Of(&TLine::Offer, &TOffer::Discount)},
        {"SUPPL_AKCIQ_QUANTITY", OfStep([](const TPromotionStep& Step) { return Step.From; })},
        {"SUPPL_AKCIQ_DISCOUNT", OfStep([](const TPromotionStep& Step) { return Step.Discount; })},
        {"SUPPL_AKCIQ_REBATE", OfStep([](const TPromotionStep& Step) { return Step.FreePacks; })},
        {"EXPIRY_DATE",
         [](const TLine& Line) {
             return Line.Offer.Expiry.isValid() ? std::optional(Line.Offer.Expiry) : std::nullopt;
         }},
        {"IS_IN_TARGET_ACTION", Of(&TLine::Offer, &TOffer::InTargetAction)},
        {"ARTICLE_HAS_AKCIQ", &TLine::HasPromotion},
        {"ZEMMY_TYPE",
         [](const TLine& Line) {
             return Line.Offer.IsZemmy || std::ranges::any_of(Line.Others, &TOffer::IsZemmy);
         }},
    };
}

TOrderLines::TOrderLines() : TObjectList(OrderColumns()) {}

TOrderLine* TOrderLines::FindArticle(int ID) const
{
    for (TOrderLine& Line : *this)
        if (Line.Article.ID == ID && ID > 0)
            return &Line;
    return nullptr;
}

TOrderLine* TOrderLines::FindCode(const QString& Code) const
{
    for (TOrderLine& Line : *this)
        if (Line.Offer.Code == Code && !Code.isEmpty())
            return &Line;
    return nullptr;
}

void TOrderLines::TakeOff(const QString& Code, int Ordered)
{
    TOrderLine* Line = FindCode(Code);
    if (!Line)
        return;
    Line->Ordered -= Ordered;
    if (Line->Ordered <= 0)
        Take(IndexOf(*Line));
}

void TOrderLines::Drop(const std::function<bool(const TOrderLine& Line)>& If)
{
    for (int Row = Count(); Row-- > 0;)
        if (If((*this)[Row]))
            Take(Row);
}

Currency TOrderLines::Sum() const
{
    Currency Total;
    for (const TOrderLine& Line : *this)
        Total += Line.Total().value_or(0);
    return RoundCurrencyTo2(rmHalfUp, Total);
}
