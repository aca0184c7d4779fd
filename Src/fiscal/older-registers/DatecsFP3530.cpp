#include "Src/fiscal/older-registers/DatecsFP3530.h"

#include "Platform/values/Errors.h"
#include "Src/core/workstation/AppOptions.h"

namespace {

class TDVDatecsFP3530 {
public:
    explicit TDVDatecsFP3530(bool IsInvoice) : FServer(ConnectFP3530Server ? ConnectFP3530Server() : nullptr)
    {
        if (!FServer)
            throw EError("Драйверът за фискалния принтер не може да се инициализира!");
        try {
            FServer->OpenPort(AppOptions->COMPort(), AppOptions->COMBaudRate());
        } catch (const EError&) {
            Require(false);
        }
        Require(FServer->PrepareReceipt() &&
                FServer->OpenReceipt(1, AppOptions->FP3530OperatorPassword().Reveal(), 1, IsInvoice));
    }

    void Print(const QStringList& Texts)
    {
        for (const QString& Text : Texts)
            Require(FServer->PrintText(Text));
    }

    void Sale(int TaxGroup, Currency Price)
    {
        Require(FServer->Sale(QChar('A' + TaxGroup), Price));
        FServer->AfterSale(ReceiptAmount(Price));
    }

    void Total(Currency Amount) { Require(FServer->Total('P', Amount)); }
    void Close() { Require(FServer->CloseReceipt()); }

private:
    void Require(bool Done)
    {
        if (Done)
            return;
        const QString Why = FServer->LastError();
        throw EError(Why.isEmpty() ? "Server not assigned or Fiscal printer not found!" : Why);
    }

    const std::unique_ptr<IFP3530Server> FServer;
};

} // namespace

void PrintOnFP3530(const TReceipt& Receipt)
{
    TReceiptTexts Texts(Receipt);
    Texts.DiscountWord = "ОТСТ. ";
    Texts.ShowsUnitPrice = AppOptions->FDPrintUnitSalePrice();
    TDVDatecsFP3530 Printer(Receipt.Source.Invoice.has_value());
    Printer.Print(QStringList(AppOptions->NumberOfPrefixRowsForDatecsCaimp(), QString()) + Texts.UserText());
    for (const TReceiptItem& Item : Receipt.Items)
        Printer.Print(QStringList{Item.Name} + Texts.ItemTexts(Item));
    Printer.Print({QString(39, '-')});
    if (Receipt.IsFundShare) {
        Printer.Sale(1, Receipt.FundTotal);
        Printer.Print({"плщ.НЗОК"});
    } else {
        for (const TTaxGroupInfo& Group : Receipt.TaxGroups)
            if (Group.Total > 0)
                Printer.Sale(Group.TaxGroup, Group.Total);
        Printer.Print(Texts.SavingsAndPoints() + Texts.NumberAndPayment(25));
    }
    Printer.Total(Receipt.IsFundShare ? Receipt.FundTotal : Receipt.Total);
    if (Receipt.Source.Invoice)
        Printer.Print(DatecsCustomerBlock(Texts));
    Printer.Close();
}

QStringList DatecsCustomerBlock(const TReceiptTexts& Texts)
{
    return QStringList{QString(33, '*')} << Texts.CustomerTexts() << QString(32, '*');
}
