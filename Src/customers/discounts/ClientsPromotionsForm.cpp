#include "Src/customers/discounts/ClientsPromotionsForm.h"

#include "Library/Controls/DVEdit.h"
#include "Library/messages/WaitForm.h"
#include "Platform/db/Query.h"
#include "Src/core/Messages.h"
#include "Src/shared-ui/lists/DownOnEnter.h"

TClientsPromotionsForm::TClientsPromotionsForm(const TTierPromotion& Promotion, QWidget* Owner)
    : TGridForm(
          QString("Отстъпки по %1 за клиенти с %2 за периода %3 - %4")
              .arg(Promotion.IsNZOK ? "НЗОК" : "своб. прод", Promotion.IsByTurnover ? "оборот" : "посещения",
                   Promotion.StartDate.toString("dd.MM.yyyy"), Promotion.EndDate.toString("dd.MM.yyyy")),
          Owner),
      FIsNZOK(Promotion.IsNZOK)
{
    TDVExecWaitForm Wait("Моля, изчакайте...");
    Wait.Show();
    FRows.Open();
    FRows.CopyFrom(*OpenTierCustomers(Promotion));
    FRows.First();
    FRows.BeforePost = [this] { UpTo100Percent.Demand(FRows["DISCOUNT"].AsFloat()); };
    dgrClients->RemoveColumn(Promotion.IsByTurnover ? "VISITS" : "TURNOVER");
    dgrClients->SetDataSet(&FRows);
    ServeGrid(dgrClients);
    DownOnEnter(*dgrClients);
    for (TAction* Action : {acEdit, acDelete, acOK})
        Action->OnUpdate = [this, Action] { Action->setEnabled(!FRows.IsEmpty()); };
    Lay({{Toolbar({acEdit, acDelete, nullptr, acExport, acPrint})}, {dgrClients}, {acOK, acClose}});
    dgrClients->setFocus();
    dgrClients->SetCurrentField("DISCOUNT");
    FitToColumns();
}

bool TClientsPromotionsForm::BackUp()
try {
    TDVExecWaitForm Wait("Архивиране на данните за клиентите. Моля, изчакайте...");
    Wait.Show();
    BackUpCustomerDiscounts();
    return true;
} catch (const EError& Error) {
    ShowError("Грешка при създаване на архив на клиентите!\nГрешка: " + Error.Message());
    return Confirm("Желаете ли да продължите с актуализацията?");
}

void TClientsPromotionsForm::acOKExecute()
{
    FRows.CheckBrowse();
    if (!ConfirmWithCare(
            QString("Сигурни ли сте, че желаете да зададете посочените отстъпки по %1 за клиентите?")
                .arg(FIsNZOK ? "НЗОК" : "своб. прод.")) ||
        !BackUp())
        return;
    QMap<int, Currency> Discounts;
    for (const auto& Client : FRows.Rows())
        Discounts[Client["ID"].toInt()] = Client["DISCOUNT"].value<Currency>();
    TDVExecWaitForm Wait("Актуализиране отстъпките на клиентите. Моля, изчакайте...");
    Wait.Show();
    StoreTierDiscounts(FIsNZOK, Discounts);
    Wait.Hide();
    CloseWith(mrOk);
}
