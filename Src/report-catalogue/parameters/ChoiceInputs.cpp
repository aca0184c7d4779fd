#include "Library/Controls/DVObjectControls.h"
#include "Library/Controls/ValueControls.h"
#include "Src/report-catalogue/parameters/ReportInputControl.h"

namespace {

using C = TReportChoices;

const char GroupsSql[] = "SELECT ID, NAME FROM ARTICLE_GROUP ORDER BY NAME";
const char ProducersSql[] = "SELECT ID, NAME FROM PRODUCER ORDER BY NAME";
const char SuppliersSql[] = "SELECT ID, NAME FROM SUPPLIER ORDER BY NAME";

// One of some items, of which the first stands for all.
class TComboInput : public TReportInputControl {
public:
    struct TFields {
        int C::*Key;
        QString C::*Name = nullptr;
        QList<int> C::*List = nullptr;
    };

    TComboInput(const QString& Name, const QString& Label, const TKeyItems& Items, TFields Fields)
        : FCombo(New<TDVObjectComboBox>(Name, QString(), Items)), FLabel(Label), FFields(Fields)
    {
        Rows = {{Label, Main = FCombo}};
        FCombo->EnterAsTab = false;
        FCombo->setMinimumWidth(FCombo->fontMetrics().horizontalAdvance('0') * 36);
        FCombo->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        if (!Items.empty())
            FCombo->SetKeyValue(Items.front().Key);
    }

    void Read(C& Choices) const override
    {
        Choices.*FFields.Key = FCombo->KeyValue();
        if (FFields.Name)
            Choices.*FFields.Name = FCombo->currentText();
        if (FFields.List)
            Choices.*FFields.List = IsAnswered() ? QList{FCombo->KeyValue()} : QList<int>();
    }

    QString Chosen() const override
    {
        return FCombo->currentIndex() > 0 ? FLabel + ' ' + FCombo->currentText() : QString();
    }

    void Restore(const TSettings& R) override
    {
        const int First = FCombo->KeyValue();
        FCombo->SetKeyValue(R.Read(FCombo->objectName(), First));
        if (FCombo->currentIndex() < 0)
            FCombo->SetKeyValue(First);
    }
    void Store(TSettings& R) const override { R.Write(FCombo->objectName(), FCombo->KeyValue()); }

private:
    TDVObjectComboBox* const FCombo;
    const QString FLabel;
    const TFields FFields;
};

class TSortInput : public TComboInput {
public:
    explicit TSortInput(const TOrderFields& Orders)
        : TComboInput("cbSort", "Сортиране:", Captions(Orders), {&C::SortIndex}), FOrders(Orders)
    {}

    void Read(C& Choices) const override
    {
        TComboInput::Read(Choices);
        Choices.SortExpression = FOrders.at(Choices.SortIndex).OrderBy;
    }
    QString Chosen() const override { return {}; }
    bool IsAnswered() const override { return true; }

private:
    static TKeyItems Captions(const TOrderFields& Orders)
    {
        TKeyItems Items;
        for (const TOrderField& Order : Orders)
            Items.push_back({Order.Caption, static_cast<int>(Items.size())});
        return Items;
    }

    const TOrderFields FOrders;
};

// Several of some items. The first stands for all, and is ticked exactly while no other is.
class TCheckListInput : public TReportInputControl {
public:
    TCheckListInput(const QString& Name, const QString& Label, const TKeyItems& Items, QList<int> C::*Field)
        : FList(New<TEntryControl<QListWidget>>(Name)), FLabel(Label), FItems(Items), FField(Field)
    {
        Rows = {{Label, Main = FList}};
        FList->EnterAsTab = false;
        FList->setFixedHeight(FList->fontMetrics().height() * 8);
        for (const TKeyItem& Item : Items)
            FList->addItem(Item.Text);
        Tick({});
        FList->setCurrentRow(0);
        QObject::connect(FList, &QListWidget::itemChanged, FList, [this](const QListWidgetItem* Item) {
            const bool WantsAll = Item == FList->item(0) && Item->checkState() == Qt::Checked;
            Tick(WantsAll ? QList<int>() : Keys());
        });
    }

    void Read(C& Choices) const override { Choices.*FField = Keys(); }

    QString Chosen() const override
    {
        QStringList Names;
        for (int At = 1; At < FList->count(); ++At)
            if (IsTicked(At))
                Names += FItems[At].Text;
        return Names.isEmpty() ? QString() : FLabel + ' ' + Names.join(", ");
    }

    // A long list opens where it is ticked.
    void Restore(const TSettings& R) override
    {
        Tick(SplitIDs(R.Read(FList->objectName(), "")));
        for (int At = FList->count() - 1; At >= 0; --At)
            if (IsTicked(At))
                FList->setCurrentRow(At);
    }
    void Store(TSettings& R) const override { R.Write(FList->objectName(), JoinIDs(Keys())); }

private:
    bool IsTicked(int At) const { return FList->item(At)->checkState() == Qt::Checked; }

    QList<int> Keys() const
    {
        QList<int> Ticked;
        for (int At = 1; At < FList->count(); ++At)
            if (IsTicked(At))
                Ticked += FItems[At].Key;
        return Ticked;
    }

    void Tick(const QList<int>& Wanted)
    {
        const QSignalBlocker Quiet(FList);
        for (int At = 1; At < FList->count(); ++At)
            FList->item(At)->setCheckState(Wanted.contains(FItems[At].Key) ? Qt::Checked : Qt::Unchecked);
        FList->item(0)->setCheckState(Keys().isEmpty() ? Qt::Checked : Qt::Unchecked);
    }

    TEntryControl<QListWidget>* const FList;
    const QString FLabel;
    const TKeyItems FItems;
    QList<int> C::*const FField;
};

class TFlagsInput : public TReportInputControl {
public:
    struct TFlag {
        QString Name, Caption;
        bool C::*Field;
    };

    explicit TFlagsInput(const std::vector<TFlag>& Flags)
    {
        for (const TFlag& Flag : Flags) {
            FBoxes.push_back({New<TDVCheck>(Flag.Name, Flag.Caption), Flag.Field});
            FBoxes.back().first->EnterAsTab = false;
            Rows.push_back({FBoxes.back().first});
        }
        Main = FBoxes.front().first;
    }

    void Read(C& Choices) const override
    {
        for (const auto& [Box, Field] : FBoxes)
            Choices.*Field = Box->isChecked();
    }

    QString Chosen() const override
    {
        QStringList Ticked;
        for (const auto& [Box, Field] : FBoxes)
            Ticked += TickedInWords(*Box);
        Ticked.removeAll(QString());
        return Ticked.join("; ");
    }

    void Restore(const TSettings& R) override
    {
        for (const auto& [Box, Field] : FBoxes)
            Box->setChecked(R.Read(Box->objectName(), false));
    }

    void Store(TSettings& R) const override
    {
        for (const auto& [Box, Field] : FBoxes)
            R.Write(Box->objectName(), Box->isChecked());
    }

protected:
    std::vector<std::pair<TDVCheck*, bool C::*>> FBoxes;
};

// At least one of the two kinds stays ticked.
class TPromotionsInput : public TFlagsInput {
public:
    TPromotionsInput()
        : TFlagsInput(
              {{"chbxShowNormalPromotions", "Нормални промоции", &C::ShowNormalPromotions},
               {"chbxShowRepeatablePromotions", "Повтарящи се промоции", &C::ShowRepeatablePromotions}})
    {}

    void Begin(const C&) override
    {
        const bool None = !IsAnswered();
        for (int At : {0, 1}) {
            QCheckBox *Box = FBoxes[At].first, *Other = FBoxes[1 - At].first;
            Box->setChecked(None || Box->isChecked());
            QObject::connect(Box, &QCheckBox::toggled, Other,
                             [Other](bool Ticked) { Other->setChecked(!Ticked || Other->isChecked()); });
        }
    }
};

TNewInput ChoiceOf(const QString& Name, const QString& Label, const TKeyItems& Items,
                   TComboInput::TFields Fields)
{
    return std::make_unique<TComboInput>(Name, Label, Items, Fields);
}

TNewInput StoreChoice(const QString& Name, int C::*Key, const QString& Label = "Тип:")
{
    return ChoiceOf(Name, Label,
                    {{"Всички", C::BothStores},
                     {"Само за свободна продажба", C::FreeSaleOnly},
                     {"Само за здравна каса", C::NZOKOnly}},
                    {Key});
}

TNewInput YesOrNo(const QString& Name, const QString& Caption, bool C::*Field)
{
    return std::make_unique<TFlagsInput>(std::vector<TFlagsInput::TFlag>{{Name, Caption, Field}});
}

} // namespace

TNewInput NewChoiceInput(TReportInput Type, const TOrderFields& SortFields)
{
    switch (Type) {
    case riDealer:
        return ChoiceOf("cbDealer", "Дилър:",
                        AllOr("SELECT ID, NAME FROM APP_USER WHERE PWD IS NOT NULL ORDER BY NAME", C::All),
                        {&C::DealerID, &C::DealerName});
    case riGroup:
        return ChoiceOf("cbArticleGroup", "Група стоки:", AllOr(GroupsSql, C::AllGroups),
                        {&C::GroupID, &C::GroupName, &C::GroupIDs});
    case riGroups:
        return std::make_unique<TCheckListInput>("lbGroups", "Група:", AllOr(GroupsSql, C::All),
                                                 &C::GroupIDs);
    case riSupplier:
        return ChoiceOf("cbSupplier", "Доставчик:", AllOr(SuppliersSql, C::All),
                        {&C::SupplierID, &C::SupplierName, &C::SupplierIDs});
    case riSuppliers:
        return std::make_unique<TCheckListInput>("lbSuppliers", "Доставчик:", AllOr(SuppliersSql, C::All),
                                                 &C::SupplierIDs);
    case riProducer:
        return ChoiceOf("cbProducer", "Производител:", AllOr(ProducersSql, C::All),
                        {&C::ProducerID, &C::ProducerName});
    case riProducers:
        return std::make_unique<TCheckListInput>("lbProducers", "Производители:", AllOr(ProducersSql, C::All),
                                                 &C::ProducerIDs);
    case riShelf:
        return ChoiceOf("cbShelf",
                        "Рафт:", AllOr("SELECT ID, NAME FROM SHELF WHERE ID <> 0 ORDER BY NAME", C::All),
                        {&C::ShelfID, &C::ShelfName});
    case riReasonNZOK:
        return ChoiceOf("cbReasonNZOK", "Тип изписване:",
                        AllOr("SELECT ID, NAME FROM N_INV_COR_REASON WHERE ID <> 0 ORDER BY ID", C::All),
                        {&C::ReasonID, &C::ReasonName});
    case riSaleOrDeliveryType:
        return StoreChoice("cbSaleOrDeliveryType", &C::SaleOrDeliveryType);
    case riDeliveryType:
        return StoreChoice("cbDeliveryType", &C::DeliveryTypeKey, "Доставки:");
    case riSaleType:
        return StoreChoice("cbSaleType", &C::SaleTypeKey);
    case riStoreType:
        return StoreChoice("cbStoreType", &C::StoreTypeKey);
    case riIzpisvaneType:
        return ChoiceOf("cbIzpisvaneType", "Тип изписване:",
                        {{"Всички", 0},
                         {"Протокол", 1},
                         {"Протокол - брак", 2},
                         {"Протокол - мостра", 3},
                         {"Протокол - липса", 4}},
                        {&C::IzpisvaneTypeKey});
    case riSort:
        return std::make_unique<TSortInput>(SortFields);
    case riPromotions:
        return std::make_unique<TPromotionsInput>();
    case riGroupByArticleGroup:
        return YesOrNo("chbxGroupByArticleGroup", "Групирай по група стоки", &C::GroupByArticleGroup);
    case riSalableOnly:
        return YesOrNo("cbxSalableArticlesOnly", "Само активни стоки", &C::SalableOnly);
    case riExcludeDelsAfterInv:
        return YesOrNo("chbxExcludeDelsAfterInv",
                       "Изключи доставки, направени след стартиране на инвентаризационния процес",
                       &C::ExcludeDelsAfterInv);
    case riFixedBonusAmountNZOK:
        return YesOrNo("chbxUseFixedBonusAmountNZOK", "Включвай фиксирана сума бонус НЗОК",
                       &C::UseFixedBonusAmountNZOK);
    default:
        return nullptr;
    }
}
