#pragma once

#include "Src/fiscal/older-registers/RegisterFile.h"
#include "Src/fiscal/receipts/ReceiptTexts.h"

// The order of records that the Datecs, Daisy and Elka 2000 registers share: the items as comments, then the
// sales by tax group or by ticket group, then the payments. A register says how it writes each record.
class TRecordLayout {
public:
    explicit TRecordLayout(const TReceipt& Receipt) : FReceipt(Receipt), FTexts(Receipt) {}
    virtual ~TRecordLayout() = default;

    void Write(const QString& FileName);

protected:
    virtual void Begin() {}
    virtual void Comment(const QString& Text) = 0;

    // An empty text stands for the register's own. The total
    // of a tax group is sold in the first ticket group.
    virtual void Sale(const QString& Text, Currency Amount, int TicketGroup, int TaxGroup) = 0;
    virtual void TotalSale(const QString& Text, Currency Amount, int TaxGroup)
    {
        Sale(Text, Amount, 1, TaxGroup);
    }
    virtual bool SellsEmptyFundShares() const { return false; }
    virtual void AfterSales();

    virtual void Pay(int Number, Currency Amount) = 0;
    virtual void PayCash(Currency Rest) = 0;
    virtual int CardNumber() const; // also of a voucher
    virtual int FundNumber() const = 0;

    void Comments(const QStringList& Texts);

    const TReceipt& FReceipt;
    TReceiptTexts FTexts;
    TRegisterFile FFile;

private:
    void WriteFundShare();
    void WriteSales();
    void WritePayments();
};
