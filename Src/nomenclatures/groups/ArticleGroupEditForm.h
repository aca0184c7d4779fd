#pragma once

#include "Src/nomenclatures/groups/ArticleGroup.h"
#include "Src/nomenclatures/groups/CardDiscounts.h"
#include "Src/nomenclatures/records/RecordEditForm.h"

class TArticleGroupEditForm : public TRecordEditForm {
    Q_OBJECT
    CONTROL(TDVObjectEdit, edName, "NAME");
    CONTROL(TDVObjectEdit, edMaxOverrate, "MAX_OVERRATE", "0.00", NotNegative);
    CONTROL(TDVObjectEdit, edDiscount, "DEFAULT_DISCOUNT", "0.00", UpTo100Percent);
    CONTROL(TDVObjectEdit, edNzokDiscount, "DEFAULT_NZOK_DISCOUNT", "0.00", UpTo100Percent);
    CONTROL(TDVObjectEdit, edCardsDiscount, "CUSTOM_CARDS_DISCOUNT", "0.00", UpTo100Percent);
    CONTROL(TDVObjectEdit, edTicketGroup, "TICKET_GROUP");

public:
    explicit TArticleGroupEditForm(TArticleGroup& Group, QWidget* Owner = nullptr)
        : TRecordEditForm("Група стоки", Group, Owner)
    {
        Edit(Group);
        TLayoutRows Rows{
            {"Наименование:", edName},
            {"Максимална надценка:", edMaxOverrate, "%"},
            {"Отстъпка при свободна продажба:", edDiscount, "%"},
            {"Отстъпка при продажба по НЗОК:", edNzokDiscount, "%"},
            {"Отстъпка с клиентска карта:", edCardsDiscount, "%"},
        };
        for (const TCustomerCardGroupDiscount& Card : LoadCardGroupDiscounts(Group.ID()))
            Rows.push_back({QString("с „%1“:").arg(Card.CardName), CardDiscountEdit(Group, Card), "%"});
        Rows.push_back({"Група в касовия апарат:", edTicketGroup});
        LayRecord(Rows);
    }

private:
    QWidget* CardDiscountEdit(TArticleGroup& Group, const TCustomerCardGroupDiscount& Card)
    {
        auto* Edit = TakeControl(qPrintable(QString("edCardType%1").arg(Card.CardTypeID)),
                                 new TDVEdit(etFloat, "0.00"));
        Edit->setAlignment(Qt::AlignRight);
        Edit->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
        Edit->Range = UpTo100Percent;
        Edit->SetValue(Card.Discount.ToDouble());
        Edit->OnValueChanged = [&Group, ID = Card.CardTypeID](const QVariant&, const QVariant& Value) {
            Group.SetCardDiscount(ID, Currency(Value.toDouble()));
        };
        return Edit;
    }
};
