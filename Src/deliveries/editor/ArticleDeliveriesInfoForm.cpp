#include "Src/deliveries/editor/ArticleDeliveriesInfoForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/lookups/MasterData.h"

TArticleDeliveriesInfoForm::TArticleDeliveriesInfoForm(int ArticleID, int DeliveryID, int DeliveryType,
                                                       QWidget* Owner)
    : TGridForm("Данни за доставките на стока " + GetArticleCyrName(ArticleID), Owner),
      FLots(CreateQuery(R"(SELECT SP.*
                           FROM SP_SPR_GET_ART_DELS_INFO (:HOW_MANY, :TYPE, :DELIVERY, :ARTICLE) SP
                           ORDER BY SP.ADEL_DATE)",
                        {{"TYPE", DeliveryType}, {"DELIVERY", DeliveryID}, {"ARTICLE", ArticleID}}))
{
    FLots->KeyFields = "ADELIVERY_ITEM_ID";
    dgrDeliveries->SetDataSet(FLots.get());
    ServeGrid(dgrDeliveries);
    edLastXDeliveries->setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    Lay({{"Покажи последните", edLastXDeliveries, "доставки"}, {dgrDeliveries}, {acClose}});
    FitToColumns();
    dgrDeliveries->setFocus();

    edLastXDeliveries->SetValue(10);
    FormStore.OnRestoreSettings = [this](TSettings& R) {
        edLastXDeliveries->SetValue(qMax(1, R.Read("LastXDeliveries", 10)));
    };
    FormStore.OnStoreSettings = [this](TSettings& R) {
        R.Write("LastXDeliveries", edLastXDeliveries->Value().toInt());
    };
    FormStore.RestorePlacement();
    ShowLast(edLastXDeliveries->Value().toInt());

    edLastXDeliveries->OnValueChanged = [this](const QVariant& Old, const QVariant& Count) {
        if (Count.toInt() > 0)
            return ShowLast(Count.toInt());
        edLastXDeliveries->SetValue(Old);
        throw EError("Въведете цяло число, по-голямо от 0!");
    };
}

void TArticleDeliveriesInfoForm::ShowLast(int Count)
{
    FLots->SetParam("HOW_MANY", Count);
    FLots->IsOpen() ? FLots->Refresh() : FLots->Open();
}
