#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Library/DVObjectDataSet/ObjectView.h"
#include "Src/orders/lines/Wanted.h"
#include "Src/shared-ui/lists/GridForm.h"

// The articles that wait for an order over the internet. Changes are stored at once.
class TTransferOrderArticlesDialog : public TGridForm {
    Q_OBJECT
    CONTROL(TGrid, dgrTransferOrderArticles,
            {
                {"ARTICLE_ID", "Код", 8, Count("0 стоки|1 стока")},
                {"ARTICLE_NAME", "Наименование", 48},
                {"QUANTITY_ORDERED", "Поръчано количество", 12, Editable()},
            });
    ACTION(acDelete, "&Изтрий", "F8");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TTransferOrderArticlesDialog(QWidget* Owner = nullptr);

private:
    struct TParked : TWanted {
        QString Name;
    };

    void Keep();
    void acDeleteExecute();
    void acCloseExecute() { CloseWith(mrOk); }

    TObjectList<TParked> FArticles;
    TObjectView& FView;
};
