#include "Src/customers/discounts/CustomerGroupsNomForm.h"

#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/database/Rivals.h"
#include "Src/core/Messages.h"
#include "Src/customers/discounts/CustomerGroupArticlesForm.h"
#include "Src/settings/AppGeneralOptions.h"

TCustomerGroupsNomForm::TCustomerGroupsNomForm(QWidget* Owner) : TListForm("Групи клиенти", Owner)
{
    acArticles->setVisible(GeneralOptions->UseCustomerGroupArticlesPricing());
    List(dgrCustomerGroups, "SELECT ID, NAME FROM CUSTOMER_GROUP WHERE ID > 0", "NAME", {acArticles});
    dgrCustomerGroups->setContextMenuPolicy(Qt::ActionsContextMenu);
    dgrCustomerGroups->addActions({acAdd, acEdit, acDelete});
}

int TCustomerGroupsNomForm::EditRecord(int ID)
{
    QString Name = ID > 0 ? Records()["NAME"].AsString() : QString();
    if (!InputQueryDlg("Група клиенти", "Наименование:", Name))
        return 0;
    if (Name.isEmpty())
        throw EError("Не можете да създадете група без да въведете име за групата!");
    ChangeDatabase({}, [&] { ID = StoreRow("CUSTOMER_GROUP", ID, {{"NAME", Name.left(100)}}); });
    emit GroupsChanged();
    return ID;
}

void TCustomerGroupsNomForm::DeleteRecord(int ID)
{
    ChangeDatabase({}, [ID] {
        if (RecordExistsByKey("CUSTOMER_ADD", "CUSTOMER_GROUP_ID", ID))
            throw EError("Избраната група се използва и не може да бъде изтрита!");
        ExecSQL("DELETE FROM CUSTOMER_GROUP WHERE ID = :ID", {{"ID", ID}});
    });
    emit GroupsChanged();
}

void TCustomerGroupsNomForm::acArticlesExecute()
{
    TCustomerGroupArticlesForm(Records()["ID"].AsInteger(), Records()["NAME"].AsString(), this).ShowModal();
}
