#pragma once

#include "Platform/values/Currency.h"
#include "Src/fiscal/devices/FiscalStatus.h"

#include <optional>

// How an operation of the device ended.
struct TFiscalResult {
    bool Done = false;
    bool Answered = false; // a sound reply came; without one nobody knows whether the device acted
    TFiscalStatus Status{};
    QString ErrorText = {};
    QString Complaint = {}; // what the device objects besides: the command was carried out

    explicit operator bool() const { return Done; }
};

struct TReceiptOpening {
    QString OperatorName = {};
    int OperatorNumber = 1;
    QString Password = {};
    int WorkStationNumber = 1;
    QString UNP = {};
    bool IsInvoice = false;
};

struct TReceiptNumbers {
    int Number1 = 0;
    int Number2 = 0;
};

struct TFiscalSaleLine {
    QString Text1 = {};
    QString Text2 = {};
    QString VatGroup = {};
    Currency Price = {};
    double Quantity = 1;
    int Number = 0;
};

struct TFiscalPayment {
    QString Text1 = {};
    QString Text2 = {};
    int PaymentIndex = 0; // in the family's own list, see PaymentCodes.h
    Currency Amount = {}; // 0 in cash: what is left
};

struct TPaidTotal {
    int PaidCode = 0;
    Currency PaidAmount = {};
};

struct TFiscalClientData {
    bool IdFlag = false;
    QString Identifier = {};
    QString BuyerText1 = {};
    QString BuyerText2 = {};
    QString BuyerText3 = {};
    QString BuyerText4 = {};
    QString BuyerText5 = {};
    QString BuyerText6 = {};
};

struct TFiscalTextStyle {
    int Size = 0;
    bool Bold = false;
    bool FlagH = false;
    bool FlagI = false;
};

struct TTransactionStatus {
    bool IsOpen = false;
    bool IsFiscal = false; // the open receipt is a fiscal one
    int ItemCount = 0;
    Currency Amount = {};
    Currency Paid = {};
};

struct TDiagnosticInfo {
    QString SerialNumber = {};
    QString FiscalMemoryNumber = {};
    QString RawText = {};
};

struct TServiceSums {
    QString Code = {};
    Currency Amount1, Amount2, Amount3;
};

// What every fiscal device can do, whatever it speaks. An operation blocks for a bounded time and raises
// nothing for a fault of the device: the result tells it in Bulgarian. Only arguments that no device could
// take (tax group 9) raise EError, before anything is sent.
class TFiscalPrinter {
public:
    virtual ~TFiscalPrinter() = default;

    // The device's clock as text, and the time that such a text means; no valid one when it can't be read.
    virtual TFiscalResult ReadDateTime(QString& DateTimeText) = 0;
    QDateTime ParseDateTime(QString DateTimeText) const;
    virtual TFiscalResult SetDateTime(const QDateTime& DateTime) = 0;

    virtual TFiscalResult OpenFiscalReceipt(const TReceiptOpening& Opening, TReceiptNumbers& Numbers) = 0;
    virtual TFiscalResult OpenStornoReceipt(const TReceiptOpening& Opening, int StornoCode,
                                            const TFiscalDeviceStornoSettings& Storno,
                                            TReceiptNumbers& Numbers) = 0;
    virtual TFiscalResult RegisterSale(const TFiscalSaleLine& Line) = 0;
    virtual TFiscalResult PrintFiscalText(const QString& Text,
                                          const std::optional<TFiscalTextStyle>& Style = {}) = 0;
    virtual TFiscalResult PrintClientData(const TFiscalClientData& Client) = 0;
    virtual TFiscalResult CalculateTotal(const TFiscalPayment& Payment, TPaidTotal& Paid) = 0;
    virtual TFiscalResult CancelFiscalReceipt() = 0;
    virtual TFiscalResult CloseNonFiscalReceipt(int& Number) = 0;

    // When the answer is lost, the device is asked whether the receipt is still open: one that did close is
    // never told as not printed.
    TFiscalResult CloseFiscalReceipt(TReceiptNumbers& Numbers);

    virtual TFiscalResult GetFiscalTransactionStatus(bool FlagT, TTransactionStatus& Transaction) = 0;
    virtual TFiscalResult GetLastDocumentNumber(int& Number) = 0;
    virtual TFiscalResult ReadDiagnosticInfo(bool Flag, TDiagnosticInfo& Info) = 0;
    virtual TFiscalResult PrintDailyReport(bool Zeroing, bool FlagN, QString& ReplyText) = 0;
    virtual TFiscalResult ServiceCashInOut(Currency Amount, TServiceSums& Sums) = 0;
    virtual TFiscalResult FeedPaper(int Lines) = 0;
    virtual TFiscalResult OpenDrawer() = 0;
    virtual TFiscalResult PrintDuplicate() = 0;

protected:
    virtual QStringList DateTimeFormats() const { return {"dd-MM-yy hh:mm:ss"}; }
    virtual TFiscalResult SendClose(TReceiptNumbers& Numbers) = 0;

    // Whether no fiscal receipt is open, by the device's answer to GetFiscalTransactionStatus.
    virtual bool TellsClosed(const TFiscalResult& Answer, const TTransactionStatus& Transaction) const
    {
        return Answer && !Transaction.IsOpen;
    }
};

// The driver of a family; one for the whole run, for it counts its frames.
TFiscalPrinter& FiscalPrinter(TFiscalDeviceType Family);

// Tells the user something while a device keeps him waiting (no paper). The window with the progress of the
// receipt fills it in.
using TFiscalMessageHook = std::function<void(const QString& Message, const QString& Detail)>;
TFiscalMessageHook& FiscalMessageHook();
