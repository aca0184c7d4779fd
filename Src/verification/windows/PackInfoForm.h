#pragma once

#include "Platform/forms/Form.h"
#include "Src/shared-ui/forms/ScanWatch.h"
#include "Src/verification/packs/PackOperations.h"
#include "Src/verification/packs/PackSales.h"
#include "Src/verification/windows/PackStatus.h"

#include <QLineEdit>

class TBgMVOClient;

// How far a scan has come.
enum TBarcodeHandlingStatus {
    hsNone,
    hsIncorrectBarcodeData, // no whole code, or not the product that was wanted
    hsLocalConnectionError,
    hsEMVSServiceError, // the reply said nothing of the pack
    hsOk,
    hsEMVSProductDataWarning
};

struct TBgMVOSinglePackScanInfo {
    TBarcodeHandlingStatus Status = hsNone;
    TProductInfo Product;
    QString Barcode;
    std::optional<TBgMVOServerResponseInfo> Reply; // set when the answer was about the pack
    QString NextBarcode = {};                      // a code that was scanned while the answer stood there

    bool IsAccepted() const { return Status > hsIncorrectBarcodeData; }
};

struct TPackScanRequest {
    TCommandType Command = ctNone; // ctNone only scans
    TProductState TargetState = psUnknown;
    QString Barcode = {}; // scanned already; else the window waits for one

    // False refuses the pack; a message that it sets replaces the usual one.
    std::function<bool(const TProductInfo& Product, QString& Message)> Check = {};

    const TEMVSItemInfo* Line = nullptr; // for which it is scanned
    bool IsSentLater = true;             // by the caller, where no answer comes
};

// One pack: it is scanned or typed, the caller agrees that it is the right product, one command about it is
// sent, and the answer shows in colour. Without a command a good code needs no window. The same window also
// shows a stored answer.
class TBgMVOPackInfoForm : public TForm {
    Q_OBJECT
    CONTROL(QLabel, lblOperation);
    CONTROL(QLabel, stProductCode);
    CONTROL(QLabel, stBatch);
    CONTROL(QLabel, stExpiryDate);
    CONTROL(QLabel, stSerial);
    CONTROL(QLabel, imgDataMatrix);
    CONTROL(QLineEdit, edBarcode);
    CONTROL(TPackMessage, lblMessage);
    CONTROL(TPackMessage, lblAlert);
    ACTION(acManualEntry, "&Ръчно въвеждане", "F2");
    ACTION(acPutOff, "&Отложи", "Esc");
    ACTION(acClose, "&Затвори", "Esc");

public:
    static TBgMVOSinglePackScanInfo ExecuteSinglePackScan(const TPackScanRequest& Request);
    static void Preview(const TStoredReply& Stored);

protected:
    bool CloseQuery(int&) override { return !FIsSending; }
    bool KeyPreview(QKeyEvent& Key) override;
    bool eventFilter(QObject* Target, QEvent* Event) override;

private:
    explicit TBgMVOPackInfoForm(const TPackScanRequest& Request);

    void acManualEntryExecute();
    void acPutOffExecute() { FIsPutOff = true; }
    void acCloseExecute() { CloseWith(FScan.Status == hsOk ? mrOk : mrCancel); }

    void TakeBarcode(const QString& Text);
    void TakeProduct(const TProductInfo& Product, const QString& Barcode, bool IsTyped);
    void Refuse(const QString& Message);
    void Send(bool IsTyped);
    TBgMVOServerResponseInfo Ask(const TBgMVOClient& Client, const TProductInfo& Product);
    void ShowProduct(const TProductInfo& Product);
    void ShowReply(const TBgMVOServerResponseInfo& Reply);
    void ShowMessage(const QString& Text, TPackMessage::EKind Kind, int ColorIndex = -1);

    const TPackScanRequest FRequest;
    TBgMVOSinglePackScanInfo FScan;
    TPackSale FSoldWith; // a stored sale other than that of the line
    TScanWatch FScanner;
    bool FIsSending = false;
    bool FIsPutOff = false;
};
