#include "Src/deliveries/supplier-files/AutomaticDelivery.h"

#include "Library/messages/WaitForm.h"
#include "Platform/forms/Guard.h"
#include "Src/core/documents/RecoveryCheck.h"
#include "Src/deliveries/receipt/GoodsReceipt.h"
#include "Src/deliveries/supplier-files/AutomaticDeliveryConfirmForm.h"
#include "Src/deliveries/supplier-files/AutomaticDeliveryResultsDlg.h"
#include "Src/nomenclatures/lookups/DeliveryLookups.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Src/settings/AppOptions.h"

bool ImportDeliveryFile(const TDeliveryFile& File, int SupplierID)
{
    if (TDelivery::InvoiceNoExists(File.InvoiceNo, SupplierID) &&
        !ConfirmDuplicateDeliveryInvoice(File.InvoiceNo, SupplierID))
        return false;
    GeneralOptions->Load();
    TADelivery Delivery(File, SupplierID);
    {
        TDVExecWaitForm Wait("Прочитане на файла...");
        Wait.Show();
        Delivery.Read([&](int Done, int Total) { Wait.SetProgress(Done, Total); });
    }
    if (TAutomaticDeliveryConfirmForm(Delivery).ShowModal() != mrOk)
        return false;
    Guarded([&] { RenameImportedFile(File); });
    if (AppOptions->UseRecoveryCheck())
        SaveDocumentCountsSnapshot();
    ShowImportResults(Delivery.Infos);
    ExecuteFinishDialog(Delivery);
    if (Delivery.ReturnToEditor)
        ReceiveGoods(File.Kind, Delivery.DOCUMENT_NO(), true);
    return true;
}
