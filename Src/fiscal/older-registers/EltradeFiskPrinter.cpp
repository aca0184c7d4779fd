#include "Src/fiscal/older-registers/OlderRegisters.h"
#include "Src/fiscal/older-registers/RegisterFile.h"
#include "Src/fiscal/receipts/ReceiptTexts.h"

namespace {

class TEltradeFiskLayout {
public:
    explicit TEltradeFiskLayout(const TReceipt& Receipt) : FReceipt(Receipt), FTexts(Receipt) {}

    void Write(const QString& FileName)
    {
        FReceipt.Source.AsTexts && !FReceipt.IsFundShare ? WriteTextReceipt() : WriteFiscalReceipt();
        FFile.Save(FileName, TRegisterFile::Ended);
    }

private:
    void Comments(const QStringList& Texts)
    {
        for (const QString& Text : Texts)
            FFile.Add(":" + FittedText(Text, FReceipt.LineWidth));
    }

    void Sale(const QString& Text, Currency Amount, const TReceiptItem& Item)
    {
        FFile.Add("%^" + Text + "^" + Stotinki(Amount, 0) + "^1000^" +
                  QString::number(FReceipt.Source.IsTaxed ? Item.TaxGroup : 0) + "^");
    }

    void Pay(int Number, const QString& Amount = {}) { FFile.Add("#E" + QString::number(Number) + Amount); }

    void WriteItems(const std::function<void(const TReceiptItem& Item)>& WritePrice)
    {
        if (FReceipt.Source.Invoice) {
            Comments({QString(std::max((FReceipt.LineWidth - 28) / 2, 0) + 8, ' ') + "Ф А К Т У Р А"});
            if (!FReceipt.IsCopy)
                Comments({FTexts.Centred("О Р И Г И Н А Л")});
            Comments({QString("N %1").arg(FReceipt.Source.Invoice->InvoiceNo, 8, 10, QChar('0'))});
        }
        Comments(FTexts.UserText());
        for (const TReceiptItem& Item : FReceipt.Items) {
            Comments({Item.Name, FTexts.QuantityText(Item, false)});
            if (!FReceipt.IsFundShare)
                Comments(FTexts.DiscountText(Item));
            WritePrice(Item);
        }
        Comments({QString(30, '-')});
    }

    void WriteFiscalReceipt()
    {
        WriteItems([this](const TReceiptItem& Item) {
            if (FReceipt.IsFundShare)
                return Sale("Цена:", Item.FundShare, Item);
            Sale(FReceipt.IsFundPaying ? FReceipt.PaymentTypeName.toUpper() : "Цена:", Item.Total, Item);
            if (FReceipt.IsFundPaying)
                Sale("ПЛЩ.НЗОК", Item.FundShare, Item);
        });
        if (FReceipt.IsFundShare) {
            Comments({"плщ.НЗОК"});
            return Pay(2);
        }
        WritePayments();
        if (FReceipt.Source.Invoice)
            WriteVAT();
        WriteEnd();
    }

    void WritePayments()
    {
        const TReceiptPayment& Payment = FReceipt.Payment;
        const int Code =
            EltradePaymentCode(Payment, FReceipt.Mappings.GetDevicePaymentIndex(3, Payment.TypeID));
        if (FReceipt.PaysFundShare())
            Pay(GetLegacyFundPaymentNumber(crEltradeFisk), FTexts.Amount(FReceipt.FundTotal));
        if (FReceipt.IsMixed)
            Pay(Code, FTexts.Amount(Payment.Amount));
        Pay(FReceipt.IsMixed ? 1 : Code);
    }

    void WriteVAT()
    {
        for (const TTaxGroupInfo& Group : FReceipt.TaxGroups) {
            const QString Letter = Group.GetGroupLetter();
            Comments({FTexts.Between("Всичко*" + Letter, Group.Total),
                      FTexts.Between("ДДС*" + Letter, Group.VATAmount()),
                      Letter + " = " + Group.GetVATText() + "%", " ",
                      FTexts.Between("Нето стойност*" + Letter, Group.Total - Group.VATAmount())});
        }
        Comments({"Съставил : " + FReceipt.UserName, "   Подпис: ................",
                  "      ОСО: ................", " "});
    }

    void WriteEnd()
    {
        if (!FReceipt.Source.Invoice)
            return Comments(FTexts.SavingsAndPoints() + FTexts.NumberAndPayment(8));
        const TReceiptInvoice& Invoice = *FReceipt.Source.Invoice;
        const QString Stars = "          **********";
        Comments({Stars, "Клиент : " + Invoice.CompanyName, "    ЕИК: " + Invoice.Bulstat,
                  " ИН ДДС: " + Invoice.VatID, "  Адрес: " + Invoice.CompanyAddress,
                  "    МОЛ: " + Invoice.MOL, Stars, "Получател: " + Invoice.RecipientName,
                  "   Подпис: ...............", "      ОСО: ..............."});
    }

    // Prints the receipt as mere text: nothing is sold or paid.
    void WriteTextReceipt()
    {
        FFile.Add("*");
        WriteItems([this](const TReceiptItem& Item) {
            Comments(
                {FTexts.Between("Цена:", FTexts.Amount(Item.Total) + " " + TaxGroupLetter(Item.TaxGroup))});
        });
        WriteEnd();
        Comments({FTexts.Between("ОБЩА СУМА", FReceipt.Total),
                  FTexts.Between("ПЛАТЕНИ " + FReceipt.PaymentTypeName.toUpper(), FReceipt.Total)});
    }

    const TReceipt& FReceipt;
    const TReceiptTexts FTexts;
    TRegisterFile FFile;
};

} // namespace

void PrintOnEltradeFisk(const TReceipt& Receipt)
{
    TEltradeFiskLayout(Receipt).Write(TicketFolder() + "Caimp.bon");
}
