#include "Library/dialogs/DVParam.h"

#include "Library/Controls/DVEdit.h"
#include "Library/Controls/DVExpiryDateEdit.h"
#include "Library/Controls/DVObjectControls.h"
#include "Library/Controls/ValueControls.h"
#include "Library/dialogs/DVDialog.h"
#include "Platform/values/Currency.h"

namespace {

using TNotice = std::function<void()>;

// Enter is left to the window.
template <typename TControl, typename... TArguments>
TControl* NewEntry(const TArguments&... Arguments)
{
    auto* Control = new TControl(Arguments...);
    Control->EnterAsTab = false;
    return Control;
}

TParamControl CheckBox(const QString& Label, const TNotice& Changed)
{
    auto* Box = NewEntry<TDVCheck>(Label);
    QObject::connect(Box, &QCheckBox::toggled, Box, Changed);
    return {Box, [Box](const QVariant& Value) { Box->SetValue(Value); }, [Box] { return Box->Value(); }};
}

TParamControl DatePicker(const TDVCustomParam& Param, const TNotice& Changed)
{
    auto* Picker = NewEntry<TDVObjectDateTimePicker>();
    Picker->LooksAhead = Param.LooksAhead;
    if (Param.PeriodStart)
        Picker->PeriodStart = qobject_cast<TDVObjectDateTimePicker*>(Param.PeriodStart->Control());
    QObject::connect(Picker, &QDateTimeEdit::dateTimeChanged, Picker, Changed);
    return {Picker, [Picker](const QVariant& Value) { Picker->SetValue(Value.toDateTime()); },
            [Picker] { return Picker->Value().date(); }};
}

TParamControl MonthEdit(const TNotice& Changed)
{
    auto* Month = NewEntry<TDVExpiryDateEdit>();
    Month->OnValueChanged = [Changed](const QVariant&, const QVariant&) { Changed(); };
    return {Month, [Month](const QVariant& Value) { Month->SetValue(Value); },
            [Month] { return Month->Value(); }};
}

TParamControl Choice(const TKeyItems& Items, const TNotice& Changed)
{
    auto* List = NewEntry<TDVObjectComboBox>(QString(), Items);
    QObject::connect(List, &QComboBox::currentIndexChanged, List, Changed);
    return {List, [List](const QVariant& Value) { List->SetKeyValue(Value.toInt()); },
            [List] { return List->KeyValue(); }};
}

// Any number of the items; the value is the list of their keys.
TParamControl CheckList(const TKeyItems& Items, const TNotice& Changed)
{
    auto* List = new QListWidget;
    for (const TKeyItem& Item : Items) {
        auto* Line = new QListWidgetItem(Item.Text, List);
        Line->setData(Qt::UserRole, Item.Key);
        Line->setCheckState(Qt::Unchecked);
    }
    QObject::connect(List, &QListWidget::itemChanged, List, Changed);
    const auto Show = [List](const QVariant& Value) {
        const auto Keys = Value.value<QList<int>>();
        for (int At = 0; At < List->count(); ++At)
            List->item(At)->setCheckState(
                Keys.contains(List->item(At)->data(Qt::UserRole).toInt()) ? Qt::Checked : Qt::Unchecked);
    };
    const auto Read = [List] {
        QList<int> Keys;
        for (int At = 0; At < List->count(); ++At)
            if (List->item(At)->checkState() == Qt::Checked)
                Keys += List->item(At)->data(Qt::UserRole).toInt();
        return QVariant::fromValue(Keys);
    };
    return {List, Show, Read};
}

TParamControl Edit(QMetaType Type, const TNotice& Changed)
{
    auto* Line =
        NewEntry<TDVEdit>(EditTypeOf(Type), QString(Type == QMetaType::fromType<Currency>() ? "0.00##" : ""));
    if (Line->EditDataType != etString) {
        Line->setAlignment(Qt::AlignRight);
        Line->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    }
    Line->OnValueChanged = [Changed](const QVariant&, const QVariant&) { Changed(); };
    return {Line, [Line](const QVariant& Value) { Line->SetValue(Value); }, [Line] { return Line->Value(); }};
}

} // namespace

void TDVCustomParam::Register(TDVDialog& Dialog)
{
    Dialog.FParams.push_back(this);
}

void TDVCustomParam::MakeControl(QWidget& Form)
{
    const TNotice Changed = [this] {
        if (OnChanged)
            OnChanged();
    };
    const int Type = Stored().typeId();
    if (Type == qMetaTypeId<QList<int>>())
        FControl = CheckList(Items, Changed);
    else if (IsChoice || !Items.empty())
        FControl = Choice(Items, Changed);
    else if (Type == QMetaType::Bool)
        FControl = CheckBox(Label, Changed);
    else if (Type == QMetaType::QDate)
        FControl = IsMonth ? MonthEdit(Changed) : DatePicker(*this, Changed);
    else
        FControl = Edit(Stored().metaType(), Changed);
    FControl.Widget->setParent(&Form);
    FControl.Widget->setObjectName(FName);
}

TLayoutRow TDVCustomParam::Row() const
{
    TLayoutRow Result;
    if (Stored().typeId() != QMetaType::Bool)
        Result.push_back(Label);
    Result.push_back(Control());
    if (!Unit.isEmpty())
        Result.push_back(Unit);
    return Result;
}
