#pragma once

#include "Src/fiscal/devices/FramedFiscalPrinter.h"

// The Datecs X series. Commands and replies are fields ended by tabs; a reply begins with "0" or with what
// the device has to object.
class TDatecsXFiscalPrinter : public TFramedFiscalPrinter {
public:
    TDatecsXFiscalPrinter();

    TFiscalResult ReadDateTime(QString& DateTimeText) override;
    TFiscalResult SetDateTime(const QDateTime& DateTime) override;
    TFiscalResult OpenFiscalReceipt(const TReceiptOpening& Opening, TReceiptNumbers& Numbers) override;
    TFiscalResult OpenStornoReceipt(const TReceiptOpening& Opening, int StornoCode,
                                    const TFiscalDeviceStornoSettings& Storno,
                                    TReceiptNumbers& Numbers) override;
    TFiscalResult RegisterSale(const TFiscalSaleLine& Line) override;
    TFiscalResult PrintFiscalText(const QString& Text, const std::optional<TFiscalTextStyle>& Style) override;
    TFiscalResult PrintClientData(const TFiscalClientData& Client) override;
    TFiscalResult CalculateTotal(const TFiscalPayment& Payment, TPaidTotal& Paid) override;
    TFiscalResult CancelFiscalReceipt() override;
    TFiscalResult CloseNonFiscalReceipt(int& Number) override;
    TFiscalResult GetFiscalTransactionStatus(bool FlagT, TTransactionStatus& Transaction) override;
    TFiscalResult GetLastDocumentNumber(int& Number) override;
    TFiscalResult ReadDiagnosticInfo(bool Flag, TDiagnosticInfo& Info) override;
    TFiscalResult PrintDailyReport(bool Zeroing, bool FlagN, QString& ReplyText) override;
    TFiscalResult ServiceCashInOut(Currency Amount, TServiceSums& Sums) override;
    TFiscalResult FeedPaper(int Lines) override;
    TFiscalResult OpenDrawer() override;
    TFiscalResult PrintDuplicate() override;

protected:
    TFiscalResult SendClose(TReceiptNumbers& Numbers) override;

private:
    // Executes a command whose reply must begin with "0".
    TFiscalResult ExecuteChecked(const TFiscalCommand& Command, const TReplyReader& Read = {});

    // Executes such a command of a receipt, whose reply also names the receipt's number.
    TFiscalResult ExecuteReceipt(const TFiscalCommand& Command);

    int FCurrentReceiptNumber = 0;
};

// The time as the device sets it: "31-07-24 10:00:00 DST" in summer time.
QString DeviceDateTimeText(const QDateTime& DateTime);
