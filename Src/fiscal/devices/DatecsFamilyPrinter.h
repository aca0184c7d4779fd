#pragma once

#include "Src/fiscal/devices/FramedFiscalPrinter.h"

// The commands that the Datecs, Eltrade and Daisy devices have in common. What a family does in its own way
// stands in its own class; where only a code or a number differs, it is one of these.
struct TDatecsFamily {
    TFiscalDeviceType Type;
    std::span<const TStatusFault> Faults;
    bool IsLogged = true;
    int CancelCommand = 60;
    int ReportWait = 9;
    int ServiceSumsDivisor = 1; // so many parts has a lev in the device's cash sums
    int NumberQueries = 1;      // how often the device is asked for a document number until it names one
    const char* PaidCodes = " FEDRI";
};

class TDatecsFamilyPrinter : public TFramedFiscalPrinter {
public:
    TFiscalResult ReadDateTime(QString& Text) override;
    TFiscalResult SetDateTime(const QDateTime& DateTime) override;
    TFiscalResult RegisterSale(const TFiscalSaleLine& Line) override;
    TFiscalResult PrintFiscalText(const QString& Text, const std::optional<TFiscalTextStyle>& Style) override;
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
    explicit TDatecsFamilyPrinter(const TDatecsFamily& Family);

    // Sends a command whose reply holds the two counters of
    // the device's receipts; some devices leave them out.
    enum TCounters { Required, Optional };
    TFiscalResult ExecuteReceipt(const TFiscalCommand& Command, TCounters Counters, TReceiptNumbers& Numbers);

    TFiscalResult SendClose(TReceiptNumbers& Numbers) override;

    // What the total command sends for a payment.
    virtual QString CodeOfPayment(int PaymentIndex) const;

private:
    const TDatecsFamily FFamily;
};

// The buyer's data after his identifier: each text that is there, cut to its width and preceded by a tab.
struct TBuyerText {
    const QString& Text;
    int Width;
};
QString BuyerLines(std::initializer_list<TBuyerText> Texts);

// The unique sale number that a storno names when the sale had none.
QString StornoUNP(const QString& UNP);
inline QString StornoMemory(const QString& StFMin)
{
    return StFMin.isEmpty() ? "00000000" : StFMin;
}
inline QString StornoDocument(const QString& Number)
{
    return Number == "0" ? "1" : Number;
}
