#pragma once

#include "Library/freeform/FreeFormObject.h"

// The chain's sites for which this pharmacy orders, and as whom each is known to a supplier.
struct TOrderSite {
    int ID = 0;
    QString Name;
};

std::vector<TOrderSite> ReadOrderSites();
std::optional<TOrderSite> FindOrderSite(const QString& Name); // in just this spelling
std::optional<TOrderSite> SelectOrderSite(const QString& Current = {});

// What a file of an older version says of them, once: when there are none yet.
void ImportOrderSites();

// A site's login at a supplier's ordering service; for the distributor also that at his own server.
class TWSOrderChainObjectSettings : public TFreeForm<TWSOrderChainObjectSettings> {
    Q_OBJECT
    PUBLISHED(int, SiteID, -1)
    PUBLISHED(int, SupplierID, -1)
    PUBLISHED(QString, UserName)
    PUBLISHED(QString, Pwd)
    PUBLISHED(QString, CustomerCode)
    PUBLISHED(QString, StoreCode)

public:
    TWSOrderChainObjectSettings() { SetDialogFormCaption("Настройки на клиента при доставчик"); }

    bool LoadFor(int SiteID, int SupplierID); // false, and empty texts, where the site has none
    void Save() override;
    void Delete(int ID) override;
    TDialogControls GetDialogControls() const override;
    void Validate() override;

private:
    bool Read(int ID);

    std::shared_ptr<const TWSOrderChainObjectSettings> FLoaded; // as the user got it; none for a new one
};
