#pragma once

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Src/core/documents/DeliveryKind.h"
#include "Src/orders/dividing/OrderSuppliers.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QPlainTextEdit>

struct TSupplierPromotion {
    int SupplierID = 0;
    QString SupplierName, Text;
};

// What a supplier tells of his promotion of the article with this code. Empty when there is none.
QString ReadPromotionText(const TOrderSupplier& Supplier, const QString& Code, TDeliveryKind Store);

// Which suppliers promote an article, and on which terms.
class TSupplierArticleActionInfoForm : public TGridForm {
    Q_OBJECT

public:
    CONTROL(TGrid, dgrSuppliers,
            {
                {"ID", "Доставчик|Код", 7},
                {"NAME", "Доставчик|Наименование", 48},
            });
    CONTROL(QPlainTextEdit, reInfo);
    ACTION(acClose, "&Затвори", "Esc");

    TSupplierArticleActionInfoForm(const QString& Article, std::vector<TSupplierPromotion> Promotions,
                                   QWidget* Owner = nullptr);

private:
    void ShowText();
    void acCloseExecute() { CloseWith(mrOk); }

    TObjectList<TSupplierPromotion> FPromotions;
    TObjectView& FView;
};
