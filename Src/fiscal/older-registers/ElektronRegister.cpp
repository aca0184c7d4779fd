#include "Src/core/workstation/AppOptions.h"
#include "Src/fiscal/older-registers/OlderRegisters.h"
#include "Src/fiscal/older-registers/RegisterFile.h"
#include "Src/fiscal/receipts/ReceiptTexts.h"

namespace {

// These registers are told no payment.
TRegisterFile ElektronRecords(const TReceipt& Receipt)
{
    const TReceiptTexts Texts(Receipt);
    TRegisterFile File;
    const auto Comments = [&](const QStringList& Lines) {
        for (const QString& Text : Lines)
            File.AddMIK(":" + FittedText(Text, 24));
    };
    int SaleNo = 0;
    const auto Sale = [&](Currency Amount, int TaxGroup) {
        File.Add(QString::number(++SaleNo).rightJustified(12, '0') + QString(18, ' ') + "0001000" +
                 Stotinki(Amount, 8) + QString::number(TaxGroup + 1) + "000");
    };

    Comments(Texts.UserText());
    for (const TReceiptItem& Item : Receipt.Items)
        Comments(QStringList{Item.Name, Texts.QuantityText(Item, false)} + Texts.ShortPriceTexts(Item));
    Comments({QString(22, '-')});
    if (Receipt.IsFundShare) {
        Sale(Receipt.FundTotal, 1);
        Comments({"плщ.НЗОК"});
        return File;
    }
    for (const TTaxGroupInfo& Group : Receipt.TaxGroups)
        if (Group.Total > 0)
            Sale(Group.Total, Group.TaxGroup);
    Comments(Texts.SavingsAndPoints() + Texts.NumberAndPayment(8));
    return File;
}

} // namespace

void PrintOnElektron(const TReceipt& Receipt)
{
    if (!AppOptions->UseExternalDriver()) // without its driver the cashier keys the sum in by hand
        return;
    const QString File = DriverFolder() + "STOKI.DAT";
    ElektronRecords(Receipt).Save(File, TRegisterFile::Ended);
    AwaitRegisterDriver(File, {QString::number(AppOptions->COMPort())}, TWindowShow::Normal, DriverFolder());
}
