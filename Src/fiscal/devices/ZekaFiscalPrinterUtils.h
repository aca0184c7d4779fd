#pragma once

#include "Src/fiscal/devices/FiscalPrinter.h"
#include "Src/fiscal/wire/TremolFrame.h"

class TSerialPort;

// The Tremol devices. Before each command they are asked whether they are ready; then they acknowledge it
// with two error codes or answer it with data. Their frames carry no number that would tell a repeated one,
// so nothing is ever sent twice.
class TTremolFiscalPrinter : public TFiscalPrinter {
public:
    TFiscalResult ReadDateTime(QString& DateTimeText) override;
    TFiscalResult SetDateTime(const QDateTime& DateTime) override;
    TFiscalResult OpenFiscalReceipt(const TReceiptOpening& Opening, TReceiptNumbers& Numbers) override;
    TFiscalResult OpenStornoReceipt(const TReceiptOpening& Opening, int StornoCode,
                                    const TFiscalDeviceStornoSettings& Storno,
                                    TReceiptNumbers& Numbers) override;
    TFiscalResult RegisterSale(const TFiscalSaleLine& Line) override;
    TFiscalResult PrintFiscalText(const QString& Text, const std::optional<TFiscalTextStyle>& Style) override;
    TFiscalResult PrintClientData(const TFiscalClientData& Client) override; // these devices print none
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
    QStringList DateTimeFormats() const override;
    TFiscalResult SendClose(TReceiptNumbers& Numbers) override;

private:
    TFiscalResult Execute(int Cmd, const QString& Text = {}, QByteArray* Data = nullptr);

    // Executes a command that is done only when its reply brings data.
    TFiscalResult Query(int Cmd, const QString& Text, QByteArray& Data);

    // Reads the device's status: a command of the clock ends with it.
    TFiscalResult ReadStatus();
};
