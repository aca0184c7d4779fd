#pragma once

#include "Library/freeform/FreeFormObject.h"

// The address of a supplier's ordering service, and the pharmacy's login there.
class TWSOrderSettings : public TFreeForm<TWSOrderSettings> {
    Q_OBJECT
    PUBLISHED(int, SupplierID, -1)
    PUBLISHED(int, SiteID) // the site of the chain whose login it is; 0 for this pharmacy's
    PUBLISHED(QString, ServerURL1)
    PUBLISHED(QString, ServerURL2)
    PUBLISHED(QString, UserName)
    PUBLISHED(QString, Pwd)
    PUBLISHED(QString, CustomerCode)
    PUBLISHED(QString, StoreCode)
    PUBLISHED(bool, IsActiveForOrders)

public:
    TWSOrderSettings() { SetDialogFormCaption("Настройки за заявка"); }

    void LoadForSupplier(int SupplierID); // leaves the settings empty when the supplier has none yet
    void Save() override;
    TDialogControls GetDialogControls() const override;
    void Validate() override;

private:
    void Read(int SupplierID);

    std::shared_ptr<const TWSOrderSettings> FLoaded; // as they were when the user got them
};

void EditServiceSettings(int SupplierID);
