#pragma once

#include "Library/freeform/FreeFormObject.h"

// A site of the chain for which this pharmacy orders.
struct TOrderSite {
    int ID = 0;
    QString Name;
};

std::vector<TOrderSite> ReadOrderSites();
std::optional<TOrderSite> FindOrderSite(const QString& Name); // matches the exact spelling
std::optional<TOrderSite> SelectOrderSite(const QString& Current = {});

// Takes the sites over from a file of an older version, as long as there are none yet.
void ImportOrderSites();

// A site's login at a supplier's ordering service. The distributor's also serves for his own server.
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

    bool LoadFor(int SiteID, int SupplierID); // false, with empty texts, when the site has no login there
    void Save() override;
    void Delete(int ID) override;
    TDialogControls GetDialogControls() const override;
    void Validate() override;

private:
    bool Read(int ID);

    std::shared_ptr<const TWSOrderChainObjectSettings> FLoaded; // as the user got it; null: a new one
};
