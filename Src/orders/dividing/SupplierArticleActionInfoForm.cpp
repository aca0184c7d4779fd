#include "Src/orders/dividing/SupplierArticleActionInfoForm.h"

#include "Library/DVObjectDataSet/CurrentObject.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/deliveries/suppliers/SupplierCatalogue.h"

#include <QSplitter>

QString ReadPromotionText(const TOrderSupplier& Supplier, const QString& Code, TDeliveryKind Store)
{
    if (Supplier.IsDistributor)
        return FormatChainArticlePromotions(Code.toInt(), Store);
    return GetQueryValue(QString("SELECT PROMO_DESCRIPTION_%1 FROM SUPPLIER_ARTICLE "
                                 "WHERE SUPPLIER_ID = :SUPPLIER AND SUPPLIER_ARTICLE_ID = :CODE")
                             .arg(Store == dkNZOK ? "NZOK" : "FREE"),
                         {{"SUPPLIER", Supplier.ID}, {"CODE", Code}})
        .toString();
}

TSupplierArticleActionInfoForm::TSupplierArticleActionInfoForm(const QString& Article,
                                                               std::vector<TSupplierPromotion> Promotions,
                                                               QWidget* Owner)
    : TGridForm("Акции при доставчици за стока - " + Article, Owner),
      FPromotions(
          {{"ID", &TSupplierPromotion::SupplierID}, {"NAME", &TSupplierPromotion::SupplierName, 100}}),
      FView(ShowObjects(*dgrSuppliers, FPromotions))
{
    for (TSupplierPromotion& Each : Promotions)
        FPromotions.Add(std::make_unique<TSupplierPromotion>(std::move(Each)));
    reInfo->setReadOnly(true);
    auto* Halves = new QSplitter(Qt::Vertical);
    Halves->setObjectName("Halves");
    Halves->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    Halves->addWidget(dgrSuppliers);
    Halves->addWidget(Group("ИНФОРМАЦИЯ ЗА ПРОМОЦИЯТА", {{reInfo}}));
    FormStore.Keep({Halves});
    ServeGrid(dgrSuppliers);
    Lay({{Halves}, {acClose}});
    connect(&FView, &TDataSet::Scrolled, this, &TSupplierArticleActionInfoForm::ShowText);
    FitToColumns();
    FView.Refresh();
    dgrSuppliers->setFocus();
}

void TSupplierArticleActionInfoForm::ShowText()
{
    const TSupplierPromotion* Row = CurrentObject(FPromotions, FView);
    reInfo->setPlainText(Row ? QString(Row->Text).replace("<br>", "\n") : QString());
}
