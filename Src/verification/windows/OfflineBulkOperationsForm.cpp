#include "Src/verification/windows/OfflineBulkOperationsForm.h"

#include "Library/messages/WaitForm.h"
#include "Src/core/database/ChangeDatabase.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/Messages.h"
#include "Src/shared-ui/forms/MainMenuMirror.h"
#include "Src/verification/windows/BulkInfoForm.h"
#include "Src/WS/gateway/ServiceCheck.h"

#include <QEventLoop>

namespace {

void ShowDeferredCell(TGridCell& Cell)
{
    const bool IsExpired = Cell["IS_EXPIRED"] == "T";
    const bool IsProcessed = Cell["IS_PROCESSED"] == "T";
    const int ColorIndex = !IsProcessed                        ? -1
                           : IsExpired                         ? 4
                           : Cell["ALERT_COUNT"].toInt() > 0   ? 2
                           : Cell["WARNING_COUNT"].toInt() > 0 ? 1
                                                               : 0;
    Cell.Background = ColoursOfIndex(ColorIndex).Background;
    Cell.Colour = ColoursOfIndex(ColorIndex).Text;
    if (Cell.Is("IS_PROCESSED"))
        Cell.Text = IsExpired        ? "Изтекла без отговор"
                    : ColorIndex > 0 ? "С предупреждения"
                    : IsProcessed    ? "Обработена"
                                     : "Необработена";
}

// True when the results have come.
bool Complete(const TBulkOperation& Operation, TDVExecWaitForm& Wait)
{
    TBgMVOBulkWorker Worker(Operation);
    QEventLoop Running;
    Worker.OnEnd = [&] { Running.quit(); };
    const QScopedValueRollback<std::function<void()>> Cancelling(Wait.OnCancel, [&] { Worker.Cancel(); });
    Worker.start(QThread::LowPriority);
    Running.exec();
    return Worker.HasResults();
}

} // namespace

TBgMVOOfflineBulkOperationsForm::TBgMVOOfflineBulkOperationsForm()
    : TGridForm("Отложени операции - Верификация"), FOperations(CreateQuery(R"(SELECT *
                                                                               FROM SP_EMVS_OFFLINE_BULK_OPERATION(:FROM_DATE, :TO_DATE)
                                                                               WHERE IS_PROCESSED IN ('F', :PROCESSED))"))
{
    const QVariantList Period = GetQueryValue(R"(SELECT COALESCE(MIN(REGISTER_DATE), CURRENT_TIMESTAMP),
                                                        COALESCE(MAX(REGISTER_DATE), CURRENT_TIMESTAMP)
                                                 FROM EMVS_OFFLINE_BULK_OPERATION
                                                 WHERE IS_PROCESSED = 'F')")
                                    .toList();
    dtpFrom->setDateTime(Period[0].toDate().startOfDay());
    dtpTo->setDateTime(Period[1].toDate().endOfDay());
    cbxType->addItems({"Всички", "Само необработените"});
    connect(cbxType, &QComboBox::activated, acRefresh, &TAction::Execute);

    TPickList Commands;
    for (const TCommandType Command : {ctVerify, ctReactivate, ctSupply, ctDecommission})
        Commands.emplace_back(int(Command), BgMVOCommandCaption(Command));
    dgrOperations->Change("EMVS_COMMAND_TYPE_ID", PickList(Commands));
    dgrOperations->OnCell = ShowDeferredCell;
    acRefreshExecute();
    dgrOperations->SetDataSet(FOperations.get());

    for (TAction* Action : {acPreview, acSend, acSendAll})
        Action->OnUpdate = [this, Action] { Action->setEnabled(!FOperations->IsEmpty()); };
    acSendSelected->OnUpdate = [this] {
        acSendSelected->setEnabled(!FOperations->IsEmpty() &&
                                   !FOperations->Field("IS_PROCESSED").AsBoolean());
    };
    ServeGrid(dgrOperations);
    Lay({{"От:", dtpFrom, "до:", dtpTo, cbxType, acRefresh}, {dgrOperations}, {acPreview, acSend, acClose}});
    FitToColumns();
    dgrOperations->setFocus();
}

void TBgMVOOfflineBulkOperationsForm::acRefreshExecute()
{
    const int Current = FOperations->IsOpen() && !FOperations->IsEmpty() ? CurrentID() : -1;
    FOperations->Close();
    FOperations->SetParam("FROM_DATE", dtpFrom->dateTime());
    FOperations->SetParam("TO_DATE", dtpTo->dateTime());
    FOperations->SetParam("PROCESSED", cbxType->currentIndex() == 0 ? "T" : "F");
    FOperations->Open();
    FOperations->Locate("EMVS_OFFLINE_OPERATION_ID", Current);
}

void TBgMVOOfflineBulkOperationsForm::acPreviewExecute()
{
    TBgMVOBulkInfoForm::ShowStored(
        LoadBulkOperationResponse(FOperations->Field("EMVS_BULK_OPERATION_ID").AsInteger()));
}

void TBgMVOOfflineBulkOperationsForm::acSendExecute()
{
    OfferAtButton(*acSend, {acSendSelected, acSendAll});
}

void TBgMVOOfflineBulkOperationsForm::acSendAllExecute()
{
    QList<int> IDs;
    for (int Row = 0; Row < FOperations->RowCount(); ++Row)
        if (FOperations->Value(Row, "IS_PROCESSED") == "F")
            IDs.append(FOperations->Value(Row, "EMVS_OFFLINE_OPERATION_ID").toInt());
    std::ranges::sort(IDs); // a pack's first command goes first
    Send(IDs);
}

void TBgMVOOfflineBulkOperationsForm::Send(const QList<int>& IDs)
{
    EnsureTVNConnectService();
    int Locked = 0, Failed = 0;
    TDVExecWaitForm Wait("Изпращане на данни...");
    Wait.acCancel->setText("&Откажи");
    Wait.SetAllowCancel(true);
    Wait.Show();
    for (int At = 0; At < IDs.size() && !Wait.Cancelled(); ++At) {
        Wait.SetMessage(QString("Обработка на операция (%1 от %2)...").arg(At + 1).arg(IDs.size()));
        Wait.SetProgress(At, IDs.size());
        if (Wait.Cancelled())
            break;
        if (const auto Operation = TBulkOperation::TakeDeferred(IDs[At]); !Operation)
            ++Locked;
        else if (!Complete(*Operation, Wait) && !Wait.Cancelled())
            ++Failed;
    }
    Wait.Hide();
    acRefreshExecute();
    PostDatabaseEvent("EMVS_BO_REG");
    if (Locked > 0)
        ShowInfo(
            "Брой операции, които се обработват от друго работно място или чакат по-ранна операция за същата "
            "опаковка: " +
            QString::number(Locked));
    if (Failed > 0)
        ShowError("Грешка при свързване със сървъра на БОВЛ! \r\nПроверката не може да бъде осъществена.");
}
