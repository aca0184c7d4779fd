#include "Src/verification/windows/PacksInHandForm.h"

#include "Src/core/Messages.h"
#include "Src/verification/codes/GS1Barcode.h"
#include "Src/verification/codes/ScannerKeys.h"
#include "Src/verification/packs/PackRegistry.h"
#include "Src/verification/windows/BulkInfoForm.h"
#include "Src/verification/windows/PackInfoForm.h"
#include "Src/WS/gateway/ServiceCheck.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QLineEdit>

static TProductState TargetOf(TCommandType Command, TProductState Decommissioned)
{
    return Command == ctSupply         ? psSupplied
           : Command == ctReactivate   ? psActive
           : Command == ctDecommission ? Decommissioned
                                       : psUnknown;
}

const QList<TPacksInHandForm::TDecommissionType>& TPacksInHandForm::DecommissionTypes()
{
    static const QList<TDecommissionType> Types{
        {"Отпуснат", "ОТПУСНАТ", psSupplied},           {"Откраднат", "ОТКРАДНАТ", psStolen},
        {"Унищожен", "УНИЩОЖЕН", psDestroyed},          {"Мостра", "МОСТРА", psSample},
        {"Безплатна мостра", "Б.МОСТРА", psFreeSample}, {"Блокиран", "БЛОКИРАН", psLocked},
        {"Експортиран", "ЕКСПОРТ", psExported},         {"Отписан", "ОТПИСАН", psCheckedOut},
        {"Изтекъл срок", "ИЗТ. СРОК", psExpired},       {"Отзован", "ОТЗОВАН", psRecalled},
        {"Изтеглен", "ИЗТЕГЛЕН", psWithdrawn},
    };
    return Types;
}

TPacksInHandForm::TPacksInHandForm(const QString& Caption) : TTVNForm(Caption)
{
    acDelete->OnUpdate = [this] { acDelete->setEnabled(lstCodes->currentRow() >= 0); };
    acSend->OnUpdate = [this] { acSend->setEnabled(!FPacks.isEmpty()); };
    connect(lstCodes, &QListWidget::itemDoubleClicked, this, &TPacksInHandForm::CopyCodes);
}

// Moves the focus to the button that only verifies, as a scanner's Enter presses the focused one.
void TPacksInHandForm::LeaveButton()
{
    ButtonOf(*acVerify)->setFocus();
}

bool TPacksInHandForm::KeyPreview(QKeyEvent& Key)
{
    const TKeyPresses Scan = FScanner.See(Key);
    if (Scan.empty() || qobject_cast<QLineEdit*>(focusWidget()))
        return TTVNForm::KeyPreview(Key);
    const QString Barcode = ReadGS1ScannerKeys(Scan);
    FIsAdding ? AddPack(Barcode) : RunSingleEMVSOperation(ctVerify, psUnknown, Barcode);
    return true;
}

void TPacksInHandForm::RunSingleEMVSOperation(TCommandType Command, TProductState State,
                                              const QString& Barcode)
{
    LeaveButton();
    FIsAdding = false;
    if (!MayBegin())
        return;
    const bool ChangesPack = Command != ctVerify;
    const auto Scan = TBgMVOPackInfoForm::ExecuteSinglePackScan(
        {.Command = Command, .TargetState = State, .Barcode = Barcode, .IsSentLater = ChangesPack});
    if (Scan.Reply) {
        const TEMVSPackInfo Pack = AddEMVSPackOperation(Command, Scan.Product, *Scan.Reply, Scan.Barcode);
        if (IsUnsettled(Pack.PackID))
            SetUnsettled(Pack.PackID, false);
        Stored(false, Pack.PackOperationID);
    } else if (Scan.IsAccepted() && ChangesPack) {
        TBulkOperation Bulk = TBulkOperation::Register(Command, TargetOf(Command, State), {Scan.Product});
        Bulk.Defer();
        Stored(true, Bulk.ID());
    }
    if (!Scan.NextBarcode.isEmpty())
        RunSingleEMVSOperation(Command, State, Scan.NextBarcode);
}

void TPacksInHandForm::acDecommissionExecute()
{
    LeaveButton();
    if (const TProductState State = AskDecommissionState(); State != psUnknown)
        RunSingleEMVSOperation(ctDecommission, State);
}

void TPacksInHandForm::AddPack(const QString& Barcode)
{
    FIsAdding = true;
    const auto Scan = TBgMVOPackInfoForm::ExecuteSinglePackScan({.Barcode = Barcode});
    if (!Scan.IsAccepted())
        return;
    if (!FPacks.contains(Scan.Product)) {
        FPacks.append(Scan.Product);
        lstCodes->addItem(BuildGS1Text(Scan.Product));
    }
    lstCodes->setCurrentRow(int(FPacks.indexOf(Scan.Product)));
}

void TPacksInHandForm::acDeleteExecute()
{
    FPacks.removeAt(lstCodes->currentRow());
    delete lstCodes->currentItem();
}

void TPacksInHandForm::acSendExecute()
{
    if (!MayBegin())
        return;
    const TCommandType Command = QList{ctVerify, ctSupply, ctDecommission, ctReactivate}[BulkType()];
    const TBulkOperation Bulk =
        TBulkOperation::Register(Command, TargetOf(Command, BulkDecommissionState()), FPacks);
    FPacks.clear();
    lstCodes->clear();
    EnsureTVNConnectService();
    TBgMVOBulkInfoForm::Run(Bulk, false);
    Stored(true, Bulk.ID());
}

void TPacksInHandForm::CopyCodes()
{
    QStringList Codes;
    for (const TProductInfo& Pack : FPacks)
        Codes << BuildGS1Text(Pack);
    QGuiApplication::clipboard()->setText(Codes.join('\n'));
    ShowInfo("Съдържанието на списъка е копирано в паметта!");
}
