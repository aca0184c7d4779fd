#include "Platform/system/VersionBlock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/older-registers/DatecsFP3530.h"
#include "Src/fiscal/older-registers/OlderRegisters.h"
#include "Src/fiscal/older-registers/RecordLayout.h"
#include "Src/fiscal/receipts/ReceiptScript.h"

#include <QFileInfo>
#include <QtEndian>

namespace {

QString DatecsDriverName()
{
    return AppOptions->UseExternalDriver() ? QFileInfo(AppOptions->ExternalDriver()).fileName().toUpper()
                                           : QString();
}

// The two builds of the driver program want their port in different ways.
bool IsBuiltForWindows32(const QString& Program)
{
    constexpr int SystemOffset = 32; // from the signature of the fixed part of a version resource
    const QByteArray Block = ReadVersionBlock(Program).value_or(QByteArray());
    const qsizetype Fixed = Block.indexOf("\xBD\x04\xEF\xFE");
    return Fixed >= 0 && Block.size() >= Fixed + SystemOffset + 2 &&
           qFromLittleEndian<quint16>(Block.constData() + Fixed + SystemOffset) == 4;
}

class TDatecsLayout : public TRecordLayout {
public:
    explicit TDatecsLayout(const TReceipt& Receipt) : TRecordLayout(Receipt)
    {
        FTexts.ShowsUnitPrice = AppOptions->FDPrintUnitSalePrice();
    }

protected:
    void Begin() override
    {
        for (int Row = 0; Row < AppOptions->NumberOfPrefixRowsForDatecsCaimp(); ++Row)
            FFile.Add({});
    }

    void Comment(const QString& Text) override
    {
        const QString Record = ScriptPrefix('P') + FittedText(Text, FReceipt.LineWidth) + ";;;;;";
        DatecsDriverName() == "CASHFILE.EXE" ? FFile.AddMIK(Record) : FFile.Add(Record);
    }

    void Sale(const QString& Text, Currency Amount, int TicketGroup, int TaxGroup) override
    {
        const QString Own = AppOptions->AdvancedOptions()->UseDatecs2016Protocol() ? "Сума" : " ";
        FFile.Add(ScriptSale(Text.isEmpty() ? Own : Text, Amount, TicketGroup, TaxGroup));
    }

    void Pay(int Number, Currency Amount) override
    {
        FFile.Add(ScriptPayment(Number, ReceiptAmount(Amount).rightJustified(10)));
    }

    void PayCash(Currency) override { FFile.Add(ScriptPrefix('T')); }

    int CardNumber() const override
    {
        const bool IsOverridden = FReceipt.IsMixed && AppOptions->OverrideDatecsCardPayment();
        if (FReceipt.Payment.IsVoucher && !IsOverridden)
            return AppOptions->VaucherTickerPaymentType();
        return IsCardMapped() ? FReceipt.Mappings.GetDevicePaymentIndex(DefaultCardPaymentNumber(),
                                                                        FReceipt.Payment.TypeID)
                              : DefaultCardPaymentNumber();
    }

    virtual bool IsCardMapped() const
    {
        return !AppOptions->UseExternalDriver() &&
               (!FReceipt.IsMixed || AppOptions->OverrideDatecsCardPayment());
    }

    int FundNumber() const override
    {
        const int Chosen = AppOptions->OverrideDatecsNZOKPaymentNum();
        return Chosen != 0 ? Chosen
                           : GetLegacyFundPaymentNumber(
                                 static_cast<TCashRegisterType>(AppOptions->CashRegisterType()));
    }
};

// The fiscal printer also prints invoices: as texts, with nothing sold.
class TDatecsFiskLayout : public TDatecsLayout {
public:
    explicit TDatecsFiskLayout(const TReceipt& Receipt) : TDatecsLayout(Receipt)
    {
        FTexts.DiscountWord = "ОТСТ. ";
    }

protected:
    void Begin() override
    {
        if (FReceipt.Source.Invoice) {
            FFile.Add(ScriptPrefix('Y'));
            Comment(FTexts.InvoiceTitle(10));
            if (!FReceipt.IsCopy)
                Comment(FTexts.Centred("*ОРИГИНАЛ*"));
        }
        TDatecsLayout::Begin();
    }

    void Comment(const QString& Text) override
    {
        FFile.Add(ScriptPrefix('P') + FittedText(Text, FReceipt.LineWidth) + ";");
    }

    void Sale(const QString&, Currency Amount, int TicketGroup, int TaxGroup) override
    {
        FFile.Add(ScriptSale(" ", Amount, TicketGroup, TaxGroup));
    }

    void TotalSale(const QString& Text, Currency Amount, int TaxGroup) override
    {
        if (FReceipt.Source.Invoice)
            Comment(
                (ReceiptAmount(Amount) + " " + TaxGroupLetter(TaxGroup)).rightJustified(FReceipt.LineWidth));
        else
            FFile.Add(ScriptSale(Text, Amount, 1, TaxGroup));
    }

    void AfterSales() override
    {
        if (FReceipt.Source.Invoice)
            Comments(DatecsCustomerBlock(FTexts) + FTexts.VATSummary());
        else
            TDatecsLayout::AfterSales();
    }

    bool IsCardMapped() const override
    {
        return FReceipt.IsMixed && !AppOptions->OverrideDatecsCardPayment();
    }
};

} // namespace

void PrintOnDatecs(const TReceipt& Receipt)
{
    const QString File = TicketFolder() + "Caimp.inp";
    TDatecsLayout(Receipt).Write(File);
    if (!AppOptions->UseExternalDriver())
        return;
    const QString Port = QString::number(AppOptions->COMPort());
    const QString Speed = QString::number(AppOptions->COMBaudRate());
    QStringList Arguments;
    if (DatecsDriverName() == "FPRINT.EXE")
        Arguments = {(IsBuiltForWindows32(AppOptions->ExternalDriver()) ? "COM" : "") + Port, Speed, File};
    else if (DatecsDriverName() == "CASHFILE.EXE")
        Arguments = {Speed, "COM" + Port, File};
    RunRegisterDriver(File, Arguments, TWindowShow::Normal);
}

void PrintOnDatecsFisk(const TReceipt& Receipt)
{
    const bool HasDriver = AppOptions->UseExternalDriver();
    if (!HasDriver && !AppOptions->AdvancedOptions()->DontUseComServerForDatecsFPNoExternalDriver())
        return PrintOnFP3530(Receipt);
    const QString File = TicketFolder() + "Caimp.inp";
    TDatecsFiskLayout(Receipt).Write(File);
    if (HasDriver)
        RunRegisterDriver(
            File,
            {QString("COM%1").arg(AppOptions->COMPort()), QString::number(AppOptions->COMBaudRate()), File},
            TWindowShow::Hidden);
}
