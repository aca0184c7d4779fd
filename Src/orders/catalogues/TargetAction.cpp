#include "Src/orders/catalogues/TargetAction.h"

#include "Platform/db/Statement.h"
#include "Platform/values/Format.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/DataModule.h"

namespace {

template <typename T>
std::optional<T> ValueOrNone(const TStatement& Row, const char* Column)
{
    const QVariant Value = Row.Value(Column);
    return Value.isNull() ? std::nullopt : std::optional(Value.value<T>());
}

std::vector<TObjectColumn<TTargetItem>> TargetItemFields()
{
    using TItem = TTargetItem;
    return {
        {"ARTICLE_NAME", &TItem::Name, 200},
        {"DISCOUNT_PERCENT",
         [](const TItem& Item) { return Item.Discount > 0 ? std::optional(Item.Discount) : std::nullopt; }},
        {"TARGET_AMOUNT", &TItem::TargetAmount},
        {"EXPIRY_DATE", &TItem::Expiry},
        {"SALE_PRICE_NETO", &TItem::NetPrice},
        {"MIN_QTY", &TItem::Min},
        {"MAX_QTY", &TItem::Max},
        {"ORDER_QTY", &TItem::Ordered,
         [](TItem& Item, const QVariant& Typed) {
             if (!Item.IsFixed())
                 Item.Ordered = Typed.isNull() ? std::nullopt : std::optional(Typed.toInt());
         }},
        {"SALE_PRICE", &TItem::Price},
        {"SALE_VALUE", &TItem::Value}};
}

} // namespace

std::optional<Currency> TTargetItem::Value() const
{
    if (IsHeading)
        return GroupValue;
    return Price && Ordered ? std::optional(*Price * *Ordered) : std::nullopt;
}

TTargetAction::TTargetAction(int ID, TDeliveryKind Store) : ID(ID), Items(TargetItemFields())
{
    ForEachRow(DM->MainTransaction, "SELECT * FROM SP_GET_TA_MAIN_DESCR(NULL, :ID)", {{"ID", ID}},
               [&](const TStatement& Row) {
                   Description = Row.Value("DESCR").toString();
                   Min = ValueOrNone<int>(Row, "TARGET_MIN_QTY");
                   Max = ValueOrNone<int>(Row, "TARGET_MAX_QTY");
                   Amount = ValueOrNone<Currency>(Row, "TARGET_AMOUNT");
               });
    ForEachRow(DM->MainTransaction,
               "SELECT * FROM SP_GET_TARGET_ACTION_ITEMS(:ID, :STORE, 1) ORDER BY ORD, ARTICLE_NAME",
               {{"ID", ID}, {"STORE", StoreID(Store)}}, [&](const TStatement& Row) {
                   TTargetItem& Item = Items.Add();
                   Item.Code = Row.Value("ARTICLE_ID").toInt();
                   Item.Name = Row.Value("ARTICLE_NAME").toString();
                   Item.IsHeading = Item.Code == 0;
                   Item.Discount = Row.Value("DISCOUNT_PERCENT").toDouble();
                   Item.TargetAmount = ValueOrNone<Currency>(Row, "TARGET_AMOUNT");
                   Item.NetPrice = ValueOrNone<Currency>(Row, "SALE_PRICE_NETO");
                   Item.Price = ValueOrNone<Currency>(Row, "SALE_PRICE");
                   Item.Min = ValueOrNone<int>(Row, "MIN_QTY");
                   Item.Max = ValueOrNone<int>(Row, "MAX_QTY");
                   Item.Ordered = ValueOrNone<int>(Row, "ORDER_QTY");
                   Item.Expiry = Row.Value("EXPIRY_DATE").toDate();
               });
    Total();
}

// Renews the sums. A heading has those of its group.
void TTargetAction::Total()
{
    Ordered = 0;
    Value = 0;
    int Group = 0;
    Currency GroupValue;
    for (int Row = Items.Count(); Row-- > 0;) {
        TTargetItem& Item = Items[Row];
        if (!Item.IsHeading) {
            Group += Item.Ordered.value_or(0);
            GroupValue += Item.Value().value_or(0);
            continue;
        }
        Item.Ordered = Group;
        Item.GroupValue = GroupValue;
        if (GroupValue > 0) {
            Ordered += Group;
            Value += GroupValue;
        }
        Group = 0;
        GroupValue = 0;
    }
}

QStringList TTargetAction::Unmet() const
{
    QStringList Told;
    for (const TTargetItem& Item : Items) {
        const int Quantity = Item.Ordered.value_or(0);
        if (const Currency Sum = Item.Value().value_or(0); Item.TargetAmount && Sum < *Item.TargetAmount)
            Told +=
                Format("Неудовлетворенa целева сума %s (%.2f/%.2f)", {Item.Name, Sum, *Item.TargetAmount});
        if (Item.Min && Quantity < *Item.Min)
            Told += Format("Неудовлетворено минимално к-во за позиция %s (%d/%d)",
                           {Item.Name, Quantity, *Item.Min});
        if (Item.Max && Quantity > *Item.Max)
            Told += Format("Неудовлетворено максимално к-во за позиция %s (%d/%d)",
                           {Item.Name, Quantity, *Item.Max});
    }
    if (IsTooFew())
        Told += Format("Неудовлетворено минимално к-во за Акцията (%d/%d)", {Ordered, *Min});
    if (IsTooMany())
        Told += Format("Неудовлетворено максимално к-во за Акцията (%d/%d)", {Ordered, *Max});
    if (IsTooCheap())
        Told += Format("Неудовлетворено целева сума за Акцията (%.2f/%.2f)", {Value, *Amount});
    return Told;
}

std::vector<TWanted> TTargetAction::Wanted() const
{
    std::vector<TWanted> Wanted;
    for (const TTargetItem& Item : Items)
        if (!Item.IsHeading && Item.Ordered.value_or(0) > 0)
            Wanted.push_back(
                {.Code = QString::number(Item.Code), .Quantity = *Item.Ordered, .TargetAction = ID});
    return Wanted;
}
