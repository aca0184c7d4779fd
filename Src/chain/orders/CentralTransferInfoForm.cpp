#include "Src/chain/orders/CentralTransferInfoForm.h"

#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/users/UserRights.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/shared-ui/forms/ActionStates.h"

namespace {

// Who may receive goods into a store may also open what others have sent there.
bool MayReceive(int DeliveryTypeID)
{
    switch (DeliveryTypeID) {
    case 1:
        return HasRight(raDeliveries) && HasRight(raReceipts);
    case 2:
        return HasRight(raFund) && HasRight(raFundReceipts);
    default:
        return false;
    }
}

} // namespace

TCentralTransferInfoForm::TCentralTransferInfoForm(QWidget* Owner)
    : TGridForm("Трансфер на стока от други обекти от веригата", Owner),
      FTransfers(
          CreateQuery(R"(SELECT T.EVENT_DATE, T.PHARM_NAME, D.DOCUMENT_NO, D.DEL_DATE, D.TOTAL_BUY_PRICE,
                                D.DEL_TYPE_ID, COALESCE(N.NAME, 'Изтрит документ') DEL_TYPE_NAME
                         FROM (SELECT FIRST (:HOW_MANY) *
                               FROM CENTRAL_TRANSFER
                               ORDER BY EVENT_DATE DESC) T
                         LEFT JOIN DELIVERY D ON D.ID = T.DELIVERY_ID
                         LEFT JOIN N_DELIVERY_TYPE N ON N.ID = D.DEL_TYPE_ID
                         ORDER BY T.EVENT_DATE DESC)"))
{
    dgrCentralTransferInfo->SetDataSet(FTransfers.get());
    ServeGrid(dgrCentralTransferInfo);
    edShowLastXEvents->setRange(1, 99999);
    edShowLastXEvents->setKeyboardTracking(false);
    Lay({{"Покажи последните", edShowLastXEvents, "събития"},
         {dgrCentralTransferInfo},
         {acPreview, acClose}});
    EnableWhen({acPreview}, [this] {
        return !FTransfers->IsEmpty() && MayReceive(FTransfers->Field("DEL_TYPE_ID").AsInteger());
    });
    FitToColumns();
    FormStore.OnRestoreSettings = [this](TSettings& R) {
        edShowLastXEvents->setValue(R.Read("edShowLastXEvents", 10));
    };
    FormStore.OnStoreSettings = [this](TSettings& R) {
        R.Write("edShowLastXEvents", edShowLastXEvents->value());
    };
    FormStore.RestorePlacement();
    ShowLast(edShowLastXEvents->value());
    connect(edShowLastXEvents, &QSpinBox::valueChanged, this,
            [this](int Count) { Guarded([=, this] { ShowLast(Count); }); });
    dgrCentralTransferInfo->setFocus();
}

void TCentralTransferInfoForm::ShowLast(int Count)
{
    FTransfers->SetParam("HOW_MANY", Count);
    FTransfers->IsOpen() ? FTransfers->Refresh() : FTransfers->Open();
    FTransfers->First();
}

void TCentralTransferInfoForm::acPreviewExecute()
{
    OpenGoodsReceipt(FTransfers->Field("DEL_TYPE_ID").AsInteger(),
                     FTransfers->Field("DOCUMENT_NO").AsInteger());
}
