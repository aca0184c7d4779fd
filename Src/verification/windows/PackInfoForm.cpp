#include "Src/verification/windows/PackInfoForm.h"

#include "Platform/forms/EnterKey.h"
#include "Src/core/Messages.h"
#include "Src/verification/codes/GS1Barcode.h"
#include "Src/verification/codes/ScannerKeys.h"
#include "Src/verification/commands/BgMVOClient.h"
#include "Src/verification/packs/PackRegistry.h"
#include "Src/verification/windows/ManualEntry.h"
#include "Src/WS/gateway/ServiceCheck.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QKeyEvent>
#include <QLayout>

namespace {

// Looks like the code on a box: two solid edges, two dotted ones, and a jumble between them.
QPixmap DataMatrixPicture(int Size)
{
    constexpr int Cells = 14;
    QImage Image(Cells, Cells, QImage::Format_RGB32);
    for (int Y = 0; Y < Cells; ++Y)
        for (int X = 0; X < Cells; ++X) {
            const bool IsDark = X == 0 || Y == Cells - 1   ? true
                                : Y == 0 || X == Cells - 1 ? (X + Y) % 2 == 0
                                                           : (X * X * 7 + Y * Y * Y * 3 + X * Y) % 11 < 5;
            Image.setPixelColor(X, Y, IsDark ? Qt::black : Qt::white);
        }
    return QPixmap::fromImage(Image.scaledToWidth(Size / Cells * Cells));
}

} // namespace

TBgMVOPackInfoForm::TBgMVOPackInfoForm(const TPackScanRequest& Request)
    : TForm("Верификация на опаковка"), FRequest(Request)
{
    QFont Bold = font();
    Bold.setBold(true);
    lblOperation->setFont(Bold);
    lblOperation->setText(BgMVOCommandCaption(Request.Command).toUpper());
    for (QLabel* Value : {stProductCode, stBatch, stExpiryDate, stSerial}) {
        Value->setFont(Bold);
        Value->setFrameShape(QFrame::StyledPanel);
        Value->setMargin(2);
        Value->setFixedWidth(fontMetrics().horizontalAdvance('0') * 34);
        Paint(*Value, {Qt::white, Qt::black});
    }
    imgDataMatrix->setPixmap(DataMatrixPicture(fontMetrics().height() * 7));
    imgDataMatrix->setAlignment(Qt::AlignCenter);
    imgDataMatrix->setToolTip("Двойно кликване активира режим на ръчно въвеждане на данни за продукт");
    imgDataMatrix->installEventFilter(this);
    lblAlert->installEventFilter(this);
    edBarcode->setPlaceholderText("Сканирайте кода на опаковката");
    CaptureGS1ScannerKeys(*edBarcode);
    acManualEntry->OnUpdate = [this] { acManualEntry->setEnabled(edBarcode->isEnabled()); };
    acPutOff->OnUpdate = [this] { acPutOff->setEnabled(FIsSending && !FIsPutOff); };
    acClose->OnUpdate = [this] { acClose->setEnabled(!FIsSending); };

    TLayoutRows Values{{"Код на продукта :", stProductCode},
                       {"Партиден номер :", stBatch},
                       {"Срок на годност :", stExpiryDate},
                       {"Сериен номер :", stSerial}};
    if (Request.Command != ctNone)
        Values.insert(Values.begin(), {"Операция :", lblOperation});
    Lay({{Beside({Values, {{imgDataMatrix}}})},
         {edBarcode},
         {lblMessage},
         {lblAlert},
         {acManualEntry, acPutOff, acClose}});
    edBarcode->setFocus();
}

TBgMVOSinglePackScanInfo TBgMVOPackInfoForm::ExecuteSinglePackScan(const TPackScanRequest& Request)
{
    TBgMVOPackInfoForm Form(Request);
    Form.TakeBarcode(Request.Barcode);
    if (Form.FIsPutOff)
        return Form.FScan;
    if (Request.Command != ctNone || Form.FScan.Status != hsOk) {
        SwitchToUSLayoutForScan();
        const auto Restore = qScopeGuard(RestoreKeyboardLayoutAfterScan);
        Form.ShowModal();
    }
    return Form.FScan;
}

void TBgMVOPackInfoForm::Preview(const TStoredReply& Stored)
{
    TBgMVOPackInfoForm Form({Stored.Command, psUnknown, {}, {}});
    const TBgMVOPackOperationInfo& Answer = Stored.Reply.Operations.front();
    if (Stored.Reply.ResponseDate.isValid())
        Form.setWindowTitle("Дата на статус: " + Stored.Reply.ResponseDate.toString("dd.MM.yyyy HH:mm:ss"));
    if (!Answer.AlertID.isEmpty())
        Form.setWindowTitle(Form.windowTitle() + " (" + Answer.AlertID + ")");
    Form.edBarcode->setEnabled(false);
    Form.edBarcode->hide();
    Form.ShowProduct(Answer.Product);
    Form.ShowReply(Stored.Reply);
    Form.ShowModal();
}

// A scanner ends with Enter or with Tab.
bool TBgMVOPackInfoForm::KeyPreview(QKeyEvent& Key)
{
    if (const TKeyPresses Scan = edBarcode->isEnabled() ? TKeyPresses() : FScanner.See(Key);
        !Scan.empty() && !FIsSending)
        FScan.NextBarcode = ReadGS1ScannerKeys(Scan);
    if (IsEnter(Key) && !edBarcode->isEnabled())
        acCloseExecute();
    else if (edBarcode->hasFocus() &&
             (IsEnter(Key) || (Key.key() == Qt::Key_Tab && !edBarcode->text().isEmpty())))
        TakeBarcode(edBarcode->text());
    else
        return false;
    return true;
}

bool TBgMVOPackInfoForm::eventFilter(QObject* Target, QEvent* Event)
{
    if (Event->type() != QEvent::MouseButtonDblClick || (Target != imgDataMatrix && Target != lblAlert))
        return TForm::eventFilter(Target, Event);
    if (Target == imgDataMatrix) {
        acManualEntry->Execute();
    } else {
        QGuiApplication::clipboard()->setText(FScan.Reply->Operations.front().AlertID);
        ShowInfo("Информацията за сигнала е копирана в паметта!");
    }
    return true;
}

void TBgMVOPackInfoForm::acManualEntryExecute()
{
    TBgMVOManualEntryData Entry;
    if (Entry.Execute(isVisible() ? this : nullptr))
        TakeProduct(Entry.Product(), BuildGS1Text(Entry.Product()), true);
}

void TBgMVOPackInfoForm::TakeBarcode(const QString& Text)
{
    if (Text.trimmed().isEmpty())
        return;
    const TGS1Barcode Code(Text);
    edBarcode->clear();
    if (Code.IsComplete())
        try {
            return TakeProduct(Code.Product(), Code.DataString(), false);
        } catch (const EError&) { // the database has gone away: nothing is known of the pack
            edBarcode->setEnabled(true);
            edBarcode->setText(Text);
            edBarcode->selectAll();
            Refuse("Опаковката не е обработена. Натиснете Enter, за да опитате отново.");
            throw;
        }
    ShowProduct(Code.Product());
    Refuse("Невалиден баркод!");
    if (Confirm("Сканираният баркод е невалиден!\r\nЖелаете ли да въведете ръчно данните за продукта?"))
        acManualEntryExecute();
}

void TBgMVOPackInfoForm::TakeProduct(const TProductInfo& Product, const QString& Barcode, bool IsTyped)
{
    ShowProduct(Product);
    if (QString Message; FRequest.Check && !FRequest.Check(Product, Message))
        return Refuse(Message.isEmpty() ? "Баркодът е за различен/неустановен продукт!" : Message);
    FScan = {hsOk, Product, Barcode, {}};
    if (FRequest.Command != ctNone)
        Send(IsTyped);
    else if (isVisible())
        CloseWith(mrOk);
}

void TBgMVOPackInfoForm::Refuse(const QString& Message)
{
    FScan.Status = hsIncorrectBarcodeData;
    ShowMessage(Message, TPackMessage::Failure);
    edBarcode->setFocus();
}

void TBgMVOPackInfoForm::Send(bool IsTyped)
{
    FIsSending = true;
    const auto End = qScopeGuard([this] {
        FIsSending = false;
        RenewActions();
        if (FIsPutOff && isVisible())
            CloseWith(mrCancel);
    });
    edBarcode->setEnabled(false);
    edBarcode->setPlaceholderText({});
    ShowMessage("Изпращане на данни...", TPackMessage::Sending);
    if (!isVisible()) {
        setWindowModality(Qt::ApplicationModal);
        StayInFront(*this);
        show();
    }
    RenewActions();

    // Keys that come meanwhile are used up here: kept for later, they would close the answer unseen.
    TBgMVOClient Client;
    Client.Gateway.WhileWaiting = TWhileWaiting::Live;
    const QString PutOff = FRequest.IsSentLater ? " Опаковката е отложена." : "";
    Client.Gateway.OnWaiting = [this] {
        if (FIsPutOff)
            throw EError("Операцията е прекъсната.");
    };
    Client.ManualEntryMode = IsTyped;
    TProductInfo Product = FScan.Product;
    Product.ProductCodeSchema = pcsUnknown;
    Product.ProductState = FRequest.TargetState;
    if (FRequest.Command != ctVerify && HasWaitingOperation(FindEMVSPack(Product))) {
        FScan.Status = hsEMVSServiceError;
        return ShowMessage("По-ранна операция за тази опаковка още не е изпратена." + PutOff,
                           TPackMessage::Failure);
    }
    try {
        if (!IsTVNConnectServiceThere(Client.Gateway))
            throw EGateway("Услугата TVNConnect не отговаря.", 0, false);
        ShowReply(Ask(Client, Product));
    } catch (const EGateway& Error) {
        FScan.Status = hsLocalConnectionError;
        ShowMessage("Грешка при свързването: " + Error.Message() + PutOff, TPackMessage::Failure);
    }
}

TBgMVOServerResponseInfo TBgMVOPackInfoForm::Ask(const TBgMVOClient& Client, const TProductInfo& Product)
{
    const TProductState Wanted = FRequest.Command == ctSupply       ? psSupplied
                                 : FRequest.Command == ctReactivate ? psActive
                                                                    : FRequest.TargetState;
    if (FRequest.Command == ctVerify)
        return Client.SendPack(ctVerify, Product);
    const int PackID = RegisterEMVSPack(FScan.Product, FScan.Barcode);
    const TEMVSPackInfo* Known = FRequest.Line ? FRequest.Line->FindPack(PackID) : nullptr;
    if (FRequest.Command == ctSupply && !(Known && Known->ItemID >= 0))
        FSoldWith = FindSaleOfPack(PackID);
    const bool WasUnsettled = IsUnsettled(PackID);
    // Where it is scanned for a line, another sale that has the pack has supplied it.
    const bool MayBeDone = WasUnsettled && (!FRequest.Line || FSoldWith.ID < 0);
    if (!WasUnsettled)
        SetUnsettled(PackID, true); // should the program be stopped before the answer is kept
    else if (const auto Done = MayBeDone ? Client.FindDone(Product, Wanted) : std::nullopt)
        return *Done;
    try {
        return Client.SendPack(FRequest.Command, Product);
    } catch (const EGateway& Error) {
        if (!Error.MayBeDone() && !WasUnsettled) // else another one's change would pass for this one
            SetUnsettled(PackID, false);
        throw;
    }
}

void TBgMVOPackInfoForm::ShowProduct(const TProductInfo& Product)
{
    for (const auto& [Label, Value] : {std::pair{stProductCode, Product.ProductCode},
                                       {stBatch, Product.Batch},
                                       {stExpiryDate, Product.ExpiryDate},
                                       {stSerial, Product.Serial}}) {
        Label->setText(Value);
        Paint(*Label, {Value.isEmpty() ? QColor(255, 110, 110) : Qt::white, Qt::black});
    }
}

void TBgMVOPackInfoForm::ShowReply(const TBgMVOServerResponseInfo& Reply)
{
    if (Reply.Operations.isEmpty()) {
        FScan.Status = hsEMVSServiceError;
        return ShowMessage("Грешка при свързването: Грешка при получаването на данни!",
                           TPackMessage::Failure);
    }
    const TBgMVOPackOperationInfo& Answer = Reply.Operations.front();
    const TBgMVOOperationCodeInfo& Info = Answer.OperationCodeInfo;
    const bool IsSuccess = Answer.Classify(FRequest.Command) == TPackOutcome::Success;
    FScan.Reply = Reply;
    FScan.Status = IsSuccess ? hsOk : hsEMVSProductDataWarning;
    lblAlert->Show(Answer.AlertID.isEmpty() ? "" : "Подаден е сигнал!", TPackMessage::Warning);
    lblAlert->setToolTip(Answer.AlertID);
    QString Message =
        Reply.GetOperationMessage(0) +
        QString("\n Код: %1, Състояние: %2").arg(Info.OperationCode, BgMVOPackStateCaption(Info.PackState));
    if (FRequest.Command == ctSupply && Answer.IsRefused()) {
        Message += "\nНе отпускайте тази опаковка!";
        if (FSoldWith.ID >= 0)
            Message += "\nТя е в " + FSoldWith.Name + ".";
    }
    ShowMessage(Message, IsSuccess ? TPackMessage::Success : TPackMessage::Failure, Info.ColorIndex);
}

void TBgMVOPackInfoForm::ShowMessage(const QString& Text, TPackMessage::EKind Kind, int ColorIndex)
{
    lblMessage->Show(Text, Kind, ColorIndex);
    layout()->activate();
    adjustSize();
}
