#pragma once

#include "Src/shared-ui/lists/ListForm.h"

// All articles; those that are no longer sold stand in grey.
// A scanned barcode, of whatever kind, leads to its article.
class TArticleNomForm : public TListForm {
    Q_OBJECT
    CONTROL(TGrid, dgrArticles,
            {
                {"ID", "Код", 6, SortedBy("A.ID")},
                {"CYR_NAME", "Наименование", 42, SortedBy("A.CYR_NAME"), Count("0 стоки|1 стока")},
                {"PRODUCER_NAME", "Производител", 20, SortedBy("P.NAME")},
                {"GROUP_NAME", "Група", 22, SortedBy("G.NAME")},
                {"SHELF_NAME", "Рафт", 6, SortedBy("S.NAME")},
                {"NZOK_CODE", "НЗОК код", 8, SortedBy("N.NZOK_CODE")},
                {"BARCODE1", "Баркод", 14, SortedBy("A.BARCODE1")},
                {"LAST_DELIVERY_ITEM_SALE_PRICE", "Продажна цена", 9, "0.00",
                 SortedBy("A.LAST_DELIVERY_ITEM_SALE_PRICE")},
            });
    ACTION(acInactive, "&Неактивни", "");
    ACTION(acBonuses, "&Бонуси", "");

public:
    explicit TArticleNomForm(QWidget* Owner = nullptr);

protected:
    int EditRecord(int ID) override;
    void DeleteRecord(int ID) override;
    QString DeleteQuestion() const override;
    void PrintRows() override;
    bool OpenScanned(const QString& Code) override;

private:
    void acInactiveExecute();
    void acBonusesExecute();
};
