#include "Platform/grid/GridColumn.h"

#include "Platform/values/Format.h"

namespace {

QString DefaultMask(TFieldType Type)
{
    switch (Type) {
    case TFieldType::Currency:
        return "0.00##";
    case TFieldType::Float:
        return "0.######";
    case TFieldType::Date:
        return "dd.mm.yyyy";
    case TFieldType::DateTime:
        return "dd.mm.yyyy hh:nn";
    default:
        return {};
    }
}

template <typename TList>
auto Find(const TList& List, const QVariant& Value)
{
    return std::find_if(List.begin(), List.end(), [&](const auto& Item) {
        return Item.first == Value || (!Value.isNull() && Item.first.toString() == Value.toString());
    });
}

} // namespace

QIcon TGridColumn::PictureOf(const QVariant& Value) const
{
    const auto Item = Find(Pictures, Value);
    return Item == Pictures.end() ? QIcon() : Item->second;
}

QString TGridColumn::TextOf(const QVariant& Value, TFieldType Type) const
{
    if (!PickList.empty()) {
        const auto Item = Find(PickList, Value);
        return Item == PickList.end() ? QString() : Item->second;
    }
    if (Value.isNull() || Type == TFieldType::Blob)
        return {};
    if (Type == TFieldType::Time)
        return Value.toTime().toString("HH:mm");
    const QString Text = FormatValue(Mask.isEmpty() ? DefaultMask(Type) : Mask, Value);
    return Text.contains('\n') ? Text.simplified() : Text;
}

namespace {

template <typename TValue>
TColumnWord Set(TValue TGridColumn::*Member, const std::type_identity_t<TValue>& Value)
{
    return [=](TGridColumn& Column) { Column.*Member = Value; };
}

TColumnWord Footer(TColumnFooter::EKind Kind, const QString& Text,
                   const std::function<QVariant()>& Handler = {})
{
    return Set(&TGridColumn::Footer, {Kind, Text, Handler});
}

} // namespace

TColumnWord Titled(const QString& Title)
{
    return Set(&TGridColumn::Title, Title);
}
TColumnWord Aligned(Qt::Alignment Alignment)
{
    return Set(&TGridColumn::Alignment, Alignment);
}
TColumnWord Coloured(const QColor& Background)
{
    return Set(&TGridColumn::Background, Background);
}
TColumnWord Hidden(bool Is)
{
    return Set(&TGridColumn::IsHidden, Is);
}
TColumnWord Optional(bool Is)
{
    return Set(&TGridColumn::IsOptional, Is);
}
TColumnWord Editable(bool Is)
{
    return Set(&TGridColumn::IsEditable, Is);
}
TColumnWord Searched(bool Is)
{
    return Set(&TGridColumn::IsSearched, Is);
}
TColumnWord Sorted(bool Is)
{
    return Set(&TGridColumn::IsSorted, Is);
}
TColumnWord Filtered(bool Is)
{
    return Set(&TGridColumn::IsFiltered, Is);
}
TColumnWord FoundFirst(EWords Words)
{
    return Set(&TGridColumn::FoundFirst, Words);
}
TColumnWord SortedBy(const QString& Expression)
{
    return Set(&TGridColumn::SortedBy, Expression);
}
TColumnWord CheckBox()
{
    return Set(&TGridColumn::IsCheckBox, true);
}
TColumnWord PickList(const TPickList& KeysAndNames)
{
    return Set(&TGridColumn::PickList, KeysAndNames);
}
TColumnWord Pictures(const TPictures& ValuesAndPictures)
{
    return Set(&TGridColumn::Pictures, ValuesAndPictures);
}
TColumnWord Sum(const QString& Mask)
{
    return Footer(TColumnFooter::EKind::Sum, Mask);
}
TColumnWord Count(const QString& Mask)
{
    return Footer(TColumnFooter::EKind::Count, Mask);
}
TColumnWord FooterText(const QString& Text)
{
    return Footer(TColumnFooter::EKind::Text, Text);
}
TColumnWord FooterBy(const std::function<QVariant()>& Handler, const QString& Mask)
{
    return Footer(TColumnFooter::EKind::Handler, Mask, Handler);
}
