#include "Src/orders/sent/SentOrdersForm.h"

#include "Src/core/Messages.h"
#include "Src/nomenclatures/distributor/CatalogueRefresh.h"
#include "Src/orders/distributor/DistributorFile.h"
#include "Src/orders/distributor/DistributorTalk.h"
#include "Src/orders/sent/SentOrderForm.h"
#include "Src/orders/sent/SentOrders.h"
#include "Src/shared-ui/forms/ActionStates.h"
#include "Src/shared-ui/forms/Today.h"

#include <QDir>

namespace {

QString RefusalsMark(const QString& OrderName)
{
    return OrderName.chopped(4) + " - ОТКАЗ";
}

} // namespace

TAutoOrdersDenialsForm::TAutoOrdersDenialsForm(QWidget* Owner)
    : TGridForm("Заявки/откази от Интернет", Owner),
      FOrders({{"ORDER_FILE_NAME", TFieldType::String},
               {"DENIAL_FILE_NAME", TFieldType::String},
               {"STATUS_TEXT", TFieldType::String},
               {"DEL_TYPE_NAME", TFieldType::String},
               {"FILE_DATE_TIME", TFieldType::DateTime}})
{
    cbxType->addItems({"Всички", "Свободна продажба", "НЗОК"});
    ShowToday({dtpFrom, dtpTo});
    Lay({{"От дата:", dtpFrom, "До дата:", dtpTo, "Тип:", cbxType, acRefresh},
         {dgrAutoOrdersDenials},
         {acPreview, acRefreshStatus, acDelete, acCancel}});
    FOrders.Open();
    dgrAutoOrdersDenials->SetDataSet(&FOrders);
    ServeGrid(dgrAutoOrdersDenials);
    EnableWhen({acPreview, acDelete}, [this] { return !FOrders.IsEmpty(); });
    EnableWhen({acRefreshStatus, acRefreshStatusHidden},
               [this] { return !FOrders.IsEmpty() && !DistributorChannelBusy; });
    connect(cbxType, &QComboBox::activated, acRefresh, &TAction::Execute);
    FitToColumns();
    FormStore.RestorePlacement();
    acRefreshExecute();
}

QString TAutoOrdersDenialsForm::CurrentName() const
{
    return FOrders.Current()["ORDER_FILE_NAME"].toString();
}

void TAutoOrdersDenialsForm::acRefreshExecute()
{
    FOrders.Clear();
    for (const TSentOrder& Order :
         ListSentOrders(dtpFrom->Value().date(), dtpTo->Value().date(), cbxType->currentIndex()))
        FOrders.AppendRow({Order.Name, Order.HasRefusals ? RefusalsMark(Order.Name) : QString(), Order.Status,
                           StoreOfOrderFile(Order.Name) == dkNZOK ? "НЗОК" : "Свободна", Order.SentAt});
    FOrders.First();
    dgrAutoOrdersDenials->setFocus();
}

void TAutoOrdersDenialsForm::acDeleteExecute()
{
    const QString Name = CurrentName();
    if (!ConfirmWithCare("Сигурни ли сте, че желаете да изтриете файла \r\n" +
                         QDir::toNativeSeparators(OrderFilePath(Name)) + '?'))
        return;
    for (const QString& Failure : DeleteSentOrder(Name))
        ShowError(Failure);
    acRefreshExecute();
}

void TAutoOrdersDenialsForm::acPreviewExecute()
{
    TAutoOrderPreviewForm(CurrentName()).ShowModal();
}

void TAutoOrdersDenialsForm::acRefreshStatusExecute()
{
    const QString Name = CurrentName();
    TDistributorServer::TStatus Status;
    {
        TDistributorTalk Talk("Проверка на статус...");
        Talk.Server.Login();
        Status = Talk.Server.Status(Name);
    }
    KeepOrderStatus(Name, Status.Description);
    if (!Status.Refusals.isEmpty())
        WriteOrdersText(CompanionOf(Name, "_OTKAZI.TXT"), Status.Refusals);
    FOrders.Edit();
    FOrders["STATUS_TEXT"] = Status.Description;
    if (!Status.Refusals.isEmpty())
        FOrders["DENIAL_FILE_NAME"] = RefusalsMark(Name);
    FOrders.Post();
}
