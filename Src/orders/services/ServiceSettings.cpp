#include "Src/orders/services/ServiceSettings.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/Rivals.h"
#include "Src/core/users/Scramble.h"

#include <QUrl>

TDialogControls TWSOrderSettings::GetDialogControls() const
{
    return {
        {"IsActiveForOrders", "Позволи изпращане на поръчки през интернет"},
        {"ServerURL1", "Адрес на сървър 1 :", MaxLength(255)},
        {"ServerURL2", "Адрес на сървър 2 :", MaxLength(255)},
        {"UserName", "Потребител :", MaxLength(255)},
        {"Pwd", "Парола :", Password(), MaxLength(100)},
        {"CustomerCode", "Код на клиента :", MaxLength(50)},
        {"StoreCode", "Код на склад на ТЕ :", MaxLength(10)},
    };
}

void TWSOrderSettings::Validate()
{
    const QUrl Address(ServerURL1());
    if (IsActiveForOrders() && (!Address.isValid() || Address.host().isEmpty()))
        throw EInvalidProperty("ServerURL1",
                               "Въведете адреса на услугата, например https://orders.example/ws");
}

void TWSOrderSettings::LoadForSupplier(int SupplierID)
{
    Read(SupplierID);
    const auto Loaded = std::make_shared<TWSOrderSettings>();
    Loaded->CopyFrom(*this);
    FLoaded = Loaded;
}

void TWSOrderSettings::Read(int SupplierID)
{
    Clear();
    SetSupplierID(SupplierID);
    const auto Row =
        OpenQuery("SELECT * FROM WS_ORDER_SETTINGS WHERE SUPPLIER_ID = :ID", {{"ID", SupplierID}});
    if (Row->IsEmpty())
        return;
    const auto Text = [&](const char* Column) { return (*Row)[Column].AsString(); };
    SetID((*Row)["ID"].AsInteger());
    SetServerURL1(Text("SERVER_URL1"));
    SetServerURL2(Text("SERVER_URL2"));
    SetUserName(Text("USER_NAME"));
    SetPwd(TextToSecret(Text("PWD")).Reveal());
    SetCustomerCode(Text("CUSTOMER_CODE"));
    SetStoreCode(Text("STORE_CODE"));
    SetIsActiveForOrders(Text("IS_ACTIVE_FOR_ORDERS") == "T");
}

void TWSOrderSettings::Save()
{
    ChangeDatabase({}, [this] {
        TWSOrderSettings Stored;
        Stored.Read(SupplierID());
        if (FLoaded)
            SettleProperties(*this, *FLoaded, Stored, "настройките за заявка на този доставчик");
        ExecSQL(
            R"(UPDATE OR INSERT INTO WS_ORDER_SETTINGS (ID, SUPPLIER_ID, SERVER_URL1, SERVER_URL2, USER_NAME, PWD,
                                                        CUSTOMER_CODE, STORE_CODE, IS_ACTIVE_FOR_ORDERS)
               VALUES (COALESCE((SELECT ID FROM WS_ORDER_SETTINGS WHERE SUPPLIER_ID = :SUPPLIER),
                                NEXT VALUE FOR WS_ORDER_SETTINGS_ID),
                       :SUPPLIER, :URL1, :URL2, :USER_NAME, :PWD, :CUSTOMER, :STORE, :IS_ACTIVE)
               MATCHING (SUPPLIER_ID))",
            {{"SUPPLIER", SupplierID()},
             {"URL1", ServerURL1()},
             {"URL2", ServerURL2()},
             {"USER_NAME", UserName()},
             {"PWD", SecretToText(TSecret(Pwd()))},
             {"CUSTOMER", CustomerCode()},
             {"STORE", StoreCode()},
             {"IS_ACTIVE", IsActiveForOrders()}});
    });
}

void EditServiceSettings(int SupplierID)
{
    TWSOrderSettings Settings;
    Settings.LoadForSupplier(SupplierID);
    Settings.ExecuteAndSave();
}
