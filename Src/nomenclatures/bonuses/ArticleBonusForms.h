#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/nomenclatures/bonuses/ArticleBonus.h"
#include "Src/nomenclatures/bonuses/BonusReport.h"
#include "Src/nomenclatures/lookups/ArticleField.h"
#include "Src/nomenclatures/records/RecordEditForm.h"
#include "Src/nomenclatures/records/RecordsForm.h"

class TArticleProducerPromoDetailForm : public TRecordEditForm {
    Q_OBJECT
    CONTROL(TArticleField, edArticleID, "ArticleID");
    CONTROL(TDVObjectEdit, edAmount, "Amount", "0.00", NotNegative);
    CONTROL(TDVObjectEdit, edTargetPackQuantity, "TargetPackQuantity", "0.00", NotNegative);
    CONTROL(TDVObjectDateTimePicker, dtpStartDate, "StartDate");
    CONTROL(TDVObjectDateTimePicker, dtpEndDate, "EndDate");
    CONTROL(TDVObjectEdit, edRemark, "Remark");

public:
    explicit TArticleProducerPromoDetailForm(TArticleProducerPromo& Bonus, QWidget* Owner = nullptr)
        : TRecordEditForm("Детайли за бонус период на стока", Bonus, Owner)
    {
        dtpStartDate->LooksAhead = dtpEndDate->LooksAhead = true; // in December "01.01" is next year's
        Edit(Bonus);
        LayRecord({{"Стока :", edArticleID},
                   {"Бонус (лв.) :", edAmount},
                   {"Таргет (кол. опак.) :", edTargetPackQuantity},
                   {"Начална дата :", dtpStartDate},
                   {"Крайна дата:", dtpEndDate},
                   {"Забележка :", edRemark}});
    }
};

class TArticleProducerPromoForm
    : public TRecordsForm<TArticleProducerPromo, TArticleProducerPromoDetailForm> {
    Q_OBJECT
    CONTROL(TGrid, dgrdArticleProducerPromo,
            {
                {"ARTICLE_ID", "Стока|Код", 7, SortedBy("A.ID"), FooterText("Общо:")},
                {"CYR_NAME", "Стока|Наименование", 40, SortedBy("A.CYR_NAME"),
                 Count("0 бонус периоди|1 бонус период")},
                {"AMOUNT", "Бонус (лв./опак.)", 12, "0.00"},
                {"TARGET_PACK_QUANTITY", "Таргет (кол. опак.)", 12, "0.00"},
                {"START_DATE", "Период|От дата", 11, "dd.mm.yyyy"},
                {"END_DATE", "Период|До дата", 11, "dd.mm.yyyy"},
                {"REMARK", "Забележка", 32},
            });
    ACTION(acShowPromoReport, "&Справка", "Ctrl+R");

public:
    explicit TArticleProducerPromoForm(QWidget* Owner = nullptr)
        : TRecordsForm("Бонуси за стоки от производители", Owner)
    {
        acShowPromoReport->OnUpdate = [this] { acShowPromoReport->setEnabled(true); };
        List(dgrdArticleProducerPromo,
             R"(SELECT P.ID, A.ID ARTICLE_ID, A.CYR_NAME, P.AMOUNT, P.START_DATE, P.END_DATE,
                       COALESCE(P.TARGET_PACK_QUANTITY, 0) TARGET_PACK_QUANTITY, P.REMARK
                FROM ARTICLE_PRODUCER_PROMO P
                INNER JOIN ARTICLE A ON A.ID = P.ARTICLE_ID)",
             "A.CYR_NAME", {acShowPromoReport});
        dgrdArticleProducerPromo->setContextMenuPolicy(Qt::ActionsContextMenu);
        dgrdArticleProducerPromo->addActions({acAdd, acEdit, acDelete, acShowPromoReport});
    }

protected:
    QString DeleteQuestion() const override
    {
        return "Сигурни ли сте, че желаете да изтриете избраната промоция?";
    }

private:
    void acShowPromoReportExecute() { ExecuteProducerBonusReport(); }
};
