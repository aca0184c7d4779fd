#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/shared-ui/lists/ListForm.h"

// What customers asked for in a period and didn't get, from free sale or from the fund's store.
class TDenialsForm : public TListForm {
    Q_OBJECT
    CONTROL(TDVObjectDateTimePicker, dtpStartDate);
    CONTROL(QTimeEdit, dtpStartTime, QTime(0, 0));
    CONTROL(TDVObjectDateTimePicker, dtpEndDate, TSince(dtpStartDate));
    CONTROL(QTimeEdit, dtpEndTime, QTime(23, 59));
    CONTROL(TGrid, dgrDenials,
            {
                {"DENIAL_DATE", "Дата", 16, "dd.mm.yyyy hh:nn", FooterText("Общо :")},
                {"ARTICLE_ID", "Код на стока", 12, SortedBy("D.ARTICLE_ID"), Count("0 отказа|1 отказ")},
                {"NZOK_CODE", "Код по НЗОК", 12},
                {"CYR_NAME", "Наименование", 42},
                {"DENIED_QUANTITY", "Количество", 11},
                {"NAME", "Мярка", 10, SortedBy("MN.NAME")},
                {"BUY_PRICE_STAT", "Последна пок. цена", 17, "0.00", Sum("#0.00")},
            });
    ACTION(acReload, "Опресняване", "F11");

public:
    explicit TDenialsForm(TDeliveryKind Store, QWidget* Owner = nullptr);

protected:
    int EditRecord(int ID) override; // only new ones can be entered
    void DeleteRecord(int ID) override;
    QString DeleteQuestion() const override { return "Сигурни ли сте, че желаете да изтриете отказа?"; }
    void OpenRow() override {}

private:
    TParams Period() const;
    void Reload();
    void acReloadExecute();

    const TDeliveryKind FStore;
};
