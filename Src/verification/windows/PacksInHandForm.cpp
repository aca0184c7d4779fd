#include "Src/verification/windows/PacksInHandForm.h"

#include "Src/core/Messages.h"
#include "Src/verification/codes/GS1Barcode.h"
#include "Src/verification/codes/ScannerKeys.h"
#include "Src/verification/packs/PackRegistry.h"
#include "Src/verification/windows/BulkInfoForm.h"
#include "Src/verification/windows/PackInfoForm.h"

#include <QClipboard>
#include <QCoreApplication>
#include <QGuiApplication>
#include <QLineEdit>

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

// A scanner's Enter presses the button that has the focus: that one changes no pack.
void TPacksInHandForm::LeaveButton()
{
    ButtonOf(*acVerify)->setFocus();
}

bool TPacksInHandForm::KeyPreview(QKeyEvent& Key)
{
    const TKeyPresses Scan = FScanner.See(Key);
    if (Scan.empty() || qobject_cast<QLineEdit*>(focusWidget()))
        return TTVNForm::KeyPreview(Key);
    QLineEdit Reader; // as the window for one pack would read them
    CaptureGS1ScannerKeys(Reader);
    for (const auto& Each : Scan)
        QCoreApplication::sendEvent(&Reader, Each.get());
    RunSingleEMVSOperation(ctVerify, psUnknown, Reader.text());
    return true;
}

void TPacksInHandForm::RunSingleEMVSOperation(TCommandType Command, TProductState State,
                                              const QString& Barcode)
{
    LeaveButton();
    if (!MayBegin())
        return;
    const auto Scan = TBgMVOPackInfoForm::ExecuteSinglePackScan({Command, State, Barcode, {}});
    if (!Scan.Reply)
        return;
    const TEMVSPackInfo Pack = AddEMVSPackOperation(Command, Scan.Product, *Scan.Reply, Scan.Barcode);
    if (IsUnsettled(Pack.PackID))
        SetUnsettled(Pack.PackID, false);
    Stored(false, Pack.PackOperationID);
}

void TPacksInHandForm::acDecommissionExecute()
{
    LeaveButton();
    if (const TProductState State = AskDecommissionState(); State != psUnknown)
        RunSingleEMVSOperation(ctDecommission, State);
}

void TPacksInHandForm::acAddExecute()
{
    const auto Scan = TBgMVOPackInfoForm::ExecuteSinglePackScan({});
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
    const std::pair<TCommandType, TProductState> Types[] = {{ctVerify, psUnknown},
                                                            {ctSupply, psSupplied},
                                                            {ctDecommission, BulkDecommissionState()},
                                                            {ctReactivate, psActive}};
    const auto [Command, State] = Types[BulkType()];
    const TBulkOperation Bulk = TBulkOperation::Register(Command, State, FPacks);
    FPacks.clear();
    lstCodes->clear();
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
