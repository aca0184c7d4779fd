#include "Src/deliveries/supplier-files/AutomaticDelivery.h"

#include "Library/messages/WaitForm.h"
#include "Platform/forms/Guard.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/deliveries/receipt/GoodsReceipt.h"
#include "Src/deliveries/receipt/RecoverFile.h"
#include "Src/deliveries/supplier-files/AutomaticDeliveryConfirmForm.h"
#include "Src/deliveries/supplier-files/AutomaticDeliveryResultsDlg.h"
#include "Src/documents/RecoveryCheck.h"
#include "Src/nomenclatures/lookups/DeliveryLookups.h"
#include "Src/settings/AppGeneralOptions.h"

bool ImportDeliveryFile(const TDeliveryFile& File, int SupplierID)
{
    GeneralOptions->Load();
    TADelivery Delivery(File, SupplierID);
    return ReceiveDelivery(Delivery, [&] {
        if (TAutomaticDeliveryConfirmForm(Delivery).ShowModal() != mrOk)
            return false;
        Guarded([&] { RenameImportedFile(File); });
        return true;
    });
}

bool ReceiveDelivery(TADelivery& Delivery, const std::function<bool()>& Confirm)
{
    const TDeliveryFile& File = Delivery.File;
    if (TDelivery::InvoiceNoExists(File.InvoiceNo, Delivery.SUPPLIER_ID()) &&
        !ConfirmDuplicateDeliveryInvoice(File.InvoiceNo, Delivery.SUPPLIER_ID()))
        return false;
    {
        TDVExecWaitForm Wait("Прочитане на файла...");
        Wait.Show();
        Delivery.Read([&](int Done, int Total) { Wait.SetProgress(Done, Total); });
    }
    if (!Confirm())
        return false;
    std::optional<TKeptWork> Kept; // leads back to the last window after a power cut, as for typed receipts
    Guarded([&] {
        Kept.emplace(DeliveryRecoverFile(File.Kind), TKeptWork::EFile::New);
        Delivery.WriteRecoverFile(Kept->FileName(), Delivery.Items);
        ChangeDatabase({}, [&] { NoteSavedFile(Kept->FileName(), Delivery.DOCUMENT_NO()); });
    });
    if (AppOptions->UseRecoveryCheck())
        SaveDocumentCountsSnapshot();
    ShowImportResults(Delivery.Infos);
    ExecuteFinishDialog(Delivery);
    if (Kept)
        DropRecoverFile(*Kept);
    if (Delivery.ReturnToEditor)
        ReceiveGoods(File.Kind, Delivery.DOCUMENT_NO(), true);
    return true;
}
