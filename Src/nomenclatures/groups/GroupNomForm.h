#pragma once

#include "Src/nomenclatures/groups/ArticleGroupEditForm.h"
#include "Src/nomenclatures/records/RecordsForm.h"
#include "Src/reports/NomenclatureReport.h"
#include "Src/reports/Reports.h"

class TGroupNomForm : public TRecordsForm<TArticleGroup, TArticleGroupEditForm> {
    Q_OBJECT
    CONTROL(TGrid, dgrGroups,
            {
                {"NAME", "Наименование", 40, Count("0 групи|1 група")},
                {"MAX_OVERRATE", "Макс. надценка %", 16, "0.00"},
                {"DEFAULT_DISCOUNT", "Отстъпка %|Свободна", 12, "0.00"},
                {"DEFAULT_NZOK_DISCOUNT", "Отстъпка %|НЗОК", 12, "0.00"},
                {"CUSTOM_CARDS_DISCOUNT", "Отстъпка %|С карта", 12, "0.00"},
                {"TICKET_GROUP", "Група в касата", 14},
            });

public:
    explicit TGroupNomForm(QWidget* Owner = nullptr) : TRecordsForm("Групи стоки", Owner)
    {
        QStringList Columns{"G.*"};
        for (const TCustomerCardGroupDiscount& Card : LoadCardGroupDiscounts(-1)) {
            const QString Field = QString("CARD_%1").arg(Card.CardTypeID);
            Columns += QString("COALESCE((SELECT DISCOUNT FROM CUST_CARD_GROUP_DISCOUNT\n"
                               "          WHERE GROUP_ID = G.ID AND CARD_TYPE_ID = :%1), 0) %1")
                           .arg(Field);
            ListParams.append({Field, Card.CardTypeID});
            dgrGroups->AddColumn({Field, "Отстъпка %|" + Card.CardName, 14, "0.00"},
                                 int(dgrGroups->Columns().size()) - 1);
        }
        List(dgrGroups, QString("SELECT %1 FROM ARTICLE_GROUP G WHERE ID > 0").arg(Columns.join(", ")),
             "NAME");
    }

protected:
    void PrintRows() override
    {
        PreviewList("Групи стоки", TNomenclatureReportContext::Groups, ServedGrid());
    }
};
