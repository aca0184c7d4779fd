#include "Src/orders/chain/SiteLogins.h"

#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/Rivals.h"
#include "Src/core/documents/DocumentQueries.h"
#include "Src/core/users/Scramble.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/shared-ui/choosing/DocumentLookup.h"

#include <QDir>

#include <algorithm>

std::vector<TOrderSite> ReadOrderSites()
{
    std::vector<TOrderSite> Sites;
    for (const auto Rows = OpenQuery("SELECT ID, NAME FROM WS_ORDER_CHAIN_OBJECT ORDER BY ID");
         !Rows->IsEof(); Rows->Next())
        Sites.push_back({(*Rows)["ID"].AsInteger(), (*Rows)["NAME"].AsString()});
    return Sites;
}

std::optional<TOrderSite> FindOrderSite(const QString& Name)
{
    const std::vector<TOrderSite> Sites = ReadOrderSites();
    const auto Found = std::ranges::find(Sites, Name, &TOrderSite::Name);
    return Found == Sites.end() ? std::nullopt : std::optional(*Found);
}

std::optional<TOrderSite> SelectOrderSite(const QString& Current)
{
    const std::optional<TOrderSite> Site = FindOrderSite(Current);
    const TPickedRow Picked = ExecuteDocumentLookup({
        .Caption = "Изберете аптека",
        .Key = "SelectPharmacy",
        .Sql = "SELECT ID, NAME PHARMACY_NAME FROM WS_ORDER_CHAIN_OBJECT ORDER BY 2",
        .Columns = {{"PHARMACY_NAME", "Аптека", 50}},
        .Current = Site ? QVariant(Site->ID) : QVariant(),
    });
    return Picked ? std::optional(TOrderSite{Picked["ID"].toInt(), Picked["PHARMACY_NAME"].toString()})
                  : std::nullopt;
}

TDialogControls TWSOrderChainObjectSettings::GetDialogControls() const
{
    return {
        {"SupplierID", "Доставчик :",
         FillKeyedListsFromQuery("SELECT ID, NAME FROM SUPPLIER WHERE ID > 0 ORDER BY NAME", "ID", "NAME")},
        {"UserName", "Потребител :", MaxLength(255)},
        {"Pwd", "Парола :", Password(), MaxLength(100)},
        {"CustomerCode", "Код на клиента :", MaxLength(20)},
        {"StoreCode", "Код на склад на ТЕ :", MaxLength(10)},
    };
}

void TWSOrderChainObjectSettings::Validate()
{
    if (SupplierID() < 1)
        throw EInvalidProperty("SupplierID", "Изберете доставчик!");
    if (QueryHasRows(R"(SELECT 1 FROM WS_ORDER_CO_SETTINGS
                        WHERE SUPPLIER_ID = :SUPPLIER AND WS_ORDER_CHAIN_OBJECT_ID = :SITE AND ID <> :ID)",
                     {{"SUPPLIER", SupplierID()}, {"SITE", SiteID()}, {"ID", ID()}}))
        throw EInvalidProperty("SupplierID", "Вече съществуват данни за този обект и избрания доставчик!");
}

bool TWSOrderChainObjectSettings::LoadFor(int SiteID, int SupplierID)
{
    Clear();
    SetSiteID(SiteID);
    FLoaded.reset();
    if (!Read(GetQueryValue(R"(SELECT ID FROM WS_ORDER_CO_SETTINGS
                               WHERE WS_ORDER_CHAIN_OBJECT_ID = :SITE AND SUPPLIER_ID = :SUPPLIER)",
                            {{"SITE", SiteID}, {"SUPPLIER", SupplierID}})
                  .toInt()))
        return false;
    const auto Loaded = std::make_shared<TWSOrderChainObjectSettings>();
    Loaded->CopyFrom(*this);
    FLoaded = Loaded;
    return true;
}

bool TWSOrderChainObjectSettings::Read(int ID)
{
    const auto Row = OpenQuery("SELECT * FROM WS_ORDER_CO_SETTINGS WHERE ID = :ID", {{"ID", ID}});
    if (Row->IsEmpty())
        return false;
    const auto Text = [&](const char* Column) { return (*Row)[Column].AsString(); };
    SetID(ID);
    SetSiteID((*Row)["WS_ORDER_CHAIN_OBJECT_ID"].AsInteger());
    SetSupplierID((*Row)["SUPPLIER_ID"].AsInteger());
    SetUserName(Text("USER_NAME"));
    SetPwd(TextToSecret(Text("PWD")).Reveal());
    SetCustomerCode(Text("CUSTOMER_CODE"));
    SetStoreCode(Text("STORE_CODE"));
    return true;
}

void TWSOrderChainObjectSettings::Save()
{
    ChangeDatabase({}, [this] {
        if (TWSOrderChainObjectSettings Stored; FLoaded && Stored.Read(ID()))
            SettleProperties(*this, *FLoaded, Stored, "настройките на клиента при този доставчик");
        OnRollback([this, Before = ID()] { SetID(Before); });
        SetID(StoreRow("WS_ORDER_CO_SETTINGS", ID(),
                       {{"WS_ORDER_CHAIN_OBJECT_ID", SiteID()},
                        {"SUPPLIER_ID", SupplierID()},
                        {"USER_NAME", UserName()},
                        {"PWD", SecretToText(TSecret(Pwd()))},
                        {"CUSTOMER_CODE", CustomerCode()},
                        {"STORE_CODE", StoreCode()}}));
    });
}

void TWSOrderChainObjectSettings::Delete(int ID)
{
    ChangeDatabase({}, [ID] { ExecSQL("DELETE FROM WS_ORDER_CO_SETTINGS WHERE ID = :ID", {{"ID", ID}}); });
}

// Reads sites from a file: a heading, and then lines like "name|user|password" with logins at the
// distributor. False when it names no site.
static bool ImportSitesFrom(const QString& FileName, int DistributorID)
{
    QStringList Lines = FromWin1251(ReadFile(FileName)).split('\n');
    Lines.removeFirst();
    bool HasSites = false;
    ChangeDatabase({}, [&] {
        for (const QString& Line : Lines) {
            const QStringList Parts = Line.trimmed().split('|');
            if (Parts.size() < 3)
                continue;
            TWSOrderChainObjectSettings Login;
            Login.SetSiteID(NextID("WS_ORDER_CHAIN_OBJECT_ID"));
            ExecSQL("INSERT INTO WS_ORDER_CHAIN_OBJECT (ID, NAME) VALUES (:ID, :NAME)",
                    {{"ID", Login.SiteID()}, {"NAME", Parts[0]}});
            Login.SetSupplierID(DistributorID);
            Login.SetUserName(Parts[1]);
            Login.SetPwd(Parts[2]);
            Login.Save();
            HasSites = true;
        }
    });
    return HasSites;
}

void ImportOrderSites()
{
    const QString FileName = QDir(TAppOptions::ProgramFolder()).filePath("MultiObjectMode.cfg");
    const int DistributorID =
        QFile::exists(FileName) && ReadOrderSites().empty() ? GetDistributorSupplierID() : 0;
    if (DistributorID < 1)
        return;
    try {
        if (ImportSitesFrom(FileName, DistributorID))
            QFile::remove(FileName);
    } catch (const EError&) { // it is tried again when sites are next needed
    }
}
