#include "Src/orders/chain/OrderSitesForm.h"

#include "Platform/forms/EnterKey.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/orders/chain/SiteLogins.h"
#include "Src/shared-ui/forms/ActionStates.h"

TWSOrderChainObjectsForm::TWSOrderChainObjectsForm(QWidget* Owner)
    : TTVNForm("Верига", Owner),
      FObjects(OpenQuery("SELECT ID, NAME FROM WS_ORDER_CHAIN_OBJECT ORDER BY ID")),
      FSuppliers(CreateQuery(
          R"(SELECT L.ID, L.SUPPLIER_ID, S.NAME SUPPLIER_NAME, L.USER_NAME, L.CUSTOMER_CODE, L.STORE_CODE
             FROM WS_ORDER_CO_SETTINGS L
             LEFT JOIN SUPPLIER S ON S.ID = L.SUPPLIER_ID
             WHERE L.WS_ORDER_CHAIN_OBJECT_ID = :SITE
             ORDER BY L.ID)"))
{
    dgrObjects->SetDataSet(FObjects.get());
    dgrSuppliers->SetDataSet(FSuppliers.get());
    Lay({{Group("ОБЕКТИ", {{dgrObjects}, {acAddObject, acEditObject, acDeleteObject}})},
         {Group("КЛИЕНТСКИ ДАННИ ЗА ОБЕКТ ПРИ ДОСТАВЧИЦИ",
                {{dgrSuppliers}, {acAddSupplier, acEditSupplier, acDeleteSupplier}})},
         {acOk, acClose}});
    EnableWhen({acEditObject, acDeleteObject, acAddSupplier}, [this] { return !FObjects->IsEmpty(); });
    EnableWhen({acEditSupplier, acDeleteSupplier}, [this] { return !FSuppliers->IsEmpty(); });
    connect(FObjects.get(), &TDataSet::Scrolled, this, &TWSOrderChainObjectsForm::ShowSuppliers);
    connect(dgrObjects, &TGrid::DoubleClicked, acEditObject, &TAction::Execute);
    connect(dgrSuppliers, &TGrid::DoubleClicked, acEditSupplier, &TAction::Execute);
    ShowSuppliers();
    FormStore.DefaultWidth = 870;
    FormStore.DefaultHeight = 500;
    FormStore.RestorePlacement();
    dgrObjects->setFocus();
}

void TWSOrderChainObjectsForm::ShowSuppliers()
{
    FSuppliers->Close();
    FSuppliers->SetParam("SITE", FObjects->IsEmpty() ? 0 : SiteID());
    FSuppliers->Open();
}

void TWSOrderChainObjectsForm::DatabaseChanged()
{
    FObjects->Refresh();
    ShowSuppliers();
}

bool TWSOrderChainObjectsForm::KeyPreview(QKeyEvent& Key)
{
    if (!IsPlainEnter(Key))
        return false;
    if (focusWidget() == dgrObjects)
        acEditObject->Execute();
    else if (focusWidget() == dgrSuppliers)
        acEditSupplier->Execute();
    else
        return false;
    return true;
}

// False when the user gave up or left the name as it was.
bool TWSOrderChainObjectsForm::AskName(const QString& Caption, const QString& Prompt, QString& Name, int ID)
{
    const QString Old = Name;
    if (!InputQueryDlg(Caption, Prompt, Name))
        return false;
    Name = Name.trimmed().left(100);
    const std::optional<TOrderSite> Same = FindOrderSite(Name);
    if (Same && Same->ID != ID)
        throw EError("Вече съществува обект с това име!");
    return !Name.isEmpty() && Name != Old;
}

void TWSOrderChainObjectsForm::acAddObjectExecute()
{
    QString Name;
    if (!AskName("Въведете име на обект", "Име на обект :", Name, 0))
        return;
    int ID = 0;
    ChangeDatabase({}, [&] {
        ID = NextID("WS_ORDER_CHAIN_OBJECT_ID");
        ExecSQL("INSERT INTO WS_ORDER_CHAIN_OBJECT (ID, NAME) VALUES (:ID, :NAME)",
                {{"ID", ID}, {"NAME", Name}});
    });
    FObjects->Refresh();
    FObjects->Locate("ID", ID);
    ShowSuppliers();
}

void TWSOrderChainObjectsForm::acEditObjectExecute()
{
    QString Name = (*FObjects)["NAME"].AsString();
    if (!AskName("Редакция на обект", "Въведете име :", Name, SiteID()))
        return;
    ChangeDatabase({}, [&] {
        ExecSQL("UPDATE WS_ORDER_CHAIN_OBJECT SET NAME = :NAME WHERE ID = :ID",
                {{"NAME", Name}, {"ID", SiteID()}});
    });
    FObjects->Refresh();
}

void TWSOrderChainObjectsForm::acDeleteObjectExecute()
{
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да изтриете данните за обекта?"))
        return;
    ChangeDatabase({}, [&] {
        ExecSQL("DELETE FROM WS_ORDER_CHAIN_OBJECT WHERE ID = :ID", {{"ID", SiteID()}});
    });
    FObjects->Refresh();
    ShowSuppliers();
}

void TWSOrderChainObjectsForm::EditSupplier(int SupplierID)
{
    TWSOrderChainObjectSettings Login;
    Login.LoadFor(SiteID(), SupplierID);
    if (!Login.ExecuteAndSave(this))
        return;
    ShowSuppliers();
    FSuppliers->Locate("SUPPLIER_ID", Login.SupplierID());
}

void TWSOrderChainObjectsForm::acDeleteSupplierExecute()
{
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да изтриете данните за настройки към доставчик?"))
        return;
    TWSOrderChainObjectSettings().Delete((*FSuppliers)["ID"].AsInteger());
    ShowSuppliers();
}
