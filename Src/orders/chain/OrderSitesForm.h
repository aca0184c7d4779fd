#pragma once

#include "Platform/db/Query.h"
#include "Platform/grid/Grid.h"
#include "Src/shared-ui/forms/TVNForm.h"

// The sites of the chain for which this pharmacy orders, and under the current one its logins at suppliers.
// Each change is stored when it is made.
class TWSOrderChainObjectsForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TGrid, dgrObjects, {{"ID", "Код", 8}, {"NAME", "Наименование", 70}});
    CONTROL(TGrid, dgrSuppliers,
            {
                {"SUPPLIER_ID", "Доставчик|Код", 8},
                {"SUPPLIER_NAME", "Доставчик|Наименование", 34},
                {"USER_NAME", "Клиентски данни|Потребител", 18},
                {"CUSTOMER_CODE", "Клиентски данни|Код на клиента", 14},
                {"STORE_CODE", "Клиентски данни|Код на склад на ТЕ", 16},
            });
    ACTION(acAddObject, "&Добави", "F5");
    ACTION(acEditObject, "&Редактирай", "F6");
    ACTION(acDeleteObject, "&Изтрий", "F8");
    ACTION(acAddSupplier, "До&бави", "Ctrl+F5");
    ACTION(acEditSupplier, "Реда&ктирай", "Ctrl+F6");
    ACTION(acDeleteSupplier, "Из&трий", "Ctrl+F8");
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acClose, "&Затвори", "Esc");

public:
    explicit TWSOrderChainObjectsForm(QWidget* Owner = nullptr);

protected:
    void DatabaseChanged() override;
    bool KeyPreview(QKeyEvent& Key) override;

private:
    int SiteID() const { return (*FObjects)["ID"].AsInteger(); }
    bool AskName(const QString& Caption, const QString& Prompt, QString& Name, int ID);
    void ShowSuppliers();
    void EditSupplier(int SupplierID); // 0 adds a supplier
    void acAddObjectExecute();
    void acEditObjectExecute();
    void acDeleteObjectExecute();
    void acAddSupplierExecute() { EditSupplier(0); }
    void acEditSupplierExecute() { EditSupplier((*FSuppliers)["SUPPLIER_ID"].AsInteger()); }
    void acDeleteSupplierExecute();
    void acOkExecute() { CloseWith(mrOk); }
    void acCloseExecute() { CloseWith(mrCancel); }

    const std::unique_ptr<TQuery> FObjects, FSuppliers;
};
