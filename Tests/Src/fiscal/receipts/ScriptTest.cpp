#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/fiscal/communicator/DevicePayments.h"
#include "Src/fiscal/receipts/ReceiptScript.h"
#include "Src/fiscal/receipts/ReceiptTexts.h"
#include "Tests/Src/fiscal/receipts/Counter.h"

namespace {

class Script : public TCounterTest {
protected:
    Script() { AppOptions->SetN18FDDeviceType(2); }

    // The lines of one command without prefixes and padding, joined by "|".
    static QString Of(const TReceiptSource& Source, char Command)
    {
        QStringList Bodies;
        for (const QString& Line : BuildReceiptScript(TReceipt(Source, EReceiptDevice::N18)))
            if (Line.startsWith(Command))
                Bodies += Line.mid(16).remove(";;;;;").remove(";;;;").simplified();
        return Bodies.join('|');
    }
};

} // namespace

TEST_F(Script, SpreadsDiscountsToTheCent)
{
    const struct {
        QList<double> Lines;
        double Discount;
        int Method;
        double Total;
        const char* Expected; // gross, total and per cent for each line
    } Cases[] = {
        {{1, 1, 1}, 33.33, 1, 2, "1 0.66 33.33|1 0.67 33.33|1 0.67 33.33"},
        {{0.01, 0.01, 0.01}, 33.33, 1, 0.02, "0.01 0.01 0|0.01 0.01 0|0.01 0.01 0"},
        {{11, 5.5}, 10, 2, 15, "11 10 10|5.5 5 10"},
        {{10, 8}, -10, 1, 19.8, "11 11 0|8.8 8.8 0"},
        {{0.335, 0.335, 0.335}, 0, 1, 1.01, "0.33 0.33 0|0.34 0.34 0|0.34 0.34 0"},
        {{0.333, 0.333, 0.333, 0}, 0, 1, 1, "0.34 0.34 0|0.33 0.33 0|0.33 0.33 0"},
        {{0.01, 2.005, 2.005}, 0, 1, 4.02, "0.01 0.01 0|2 2 0|2.01 2.01 0"},
        {{5, 0.004}, 0, 1, 5, "5 5 0"},
    };
    for (const auto& Case : Cases) {
        TReceiptSource Source{.Total = Lv(Case.Total),
                              .Discount = Case.Discount,
                              .DiscountMethod = TDiscountMethod(Case.Method)};
        for (const double Total : Case.Lines)
            Source.Lines += SoldLine("Бинт", 1, Total);
        QStringList Found;
        for (const TReceiptItem& Item : TReceipt(Source, EReceiptDevice::N18).Items)
            Found +=
                Item.Gross.ToString() + " " + Item.Total.ToString() + " " + QString::number(Item.Discount);
        EXPECT_EQ(Found.join('|'), Case.Expected);
    }

    Sale.Lines[0].Discount = 20;
    Sale.Lines[0].Total = 8;
    Sale.Total = Lv(14.4);
    EXPECT_EQ(TReceipt(Sale, EReceiptDevice::N18).Items[0].Discount, 28);
    Sale.DiscountMethod = dmCommercial;
    Sale.Total = Lv(14.54);
    EXPECT_EQ(TReceipt(Sale, EReceiptDevice::N18).Items[0].Discount, 37.55);
}

TEST_F(Script, PaysAsTheSettingsAndTheMappingSay)
{
    const auto Paid = [&](TPaymentType Type) {
        TReceiptSource Source = Sale;
        Source.PaymentTypeID = Type;
        return Of(Source, 'T');
    };
    const auto Mixed = [&](TPaymentType Type, Currency Amount) {
        TReceiptSource Source = Sale;
        PayPartly(Source, Type, Amount);
        return Of(Source, 'T');
    };
    EXPECT_EQ(Paid(ptCash), "");
    EXPECT_EQ(Paid(ptBank), "2; 16.20");
    EXPECT_EQ(Paid(TPaymentType(9)), "3; 16.20");
    EXPECT_EQ(Mixed(ptCard, 0), "") << "cash alone";
    AppOptions->SetN18FDVaucherTicketPaymentType(14);
    EXPECT_EQ(Paid(ptVoucher), "14; 16.20");
    EXPECT_EQ(Mixed(ptVoucher, 5), "14; 5.00|");
    AppOptions->SetVaucherTickerPaymentType(5);
    EXPECT_EQ(Mixed(ptCard, 5), "3; 5.00|") << "a card is no voucher";

    WriteFile(Folder.filePath("fd_mapping.txt"),
              [](QIODevice& File) { File.write("9;x\r\n9\r\n 9\t; 7;K\r\n9;8\r\n2;6\r\n"); });
    EXPECT_EQ(Paid(TPaymentType(9)), "7; 16.20");
    EXPECT_EQ(Mixed(ptCard, 5), "6; 5.00|");
    AppOptions->SetOverrideDatecsCardPayment(true);
    AppOptions->SetOverrideDatecsCardPaymentNum(1);
    EXPECT_EQ(Paid(TPaymentType(3)), "1; 16.20");
    AppOptions->SetOverrideDatecsCardPaymentNum(0); // 0 is cash for the device
    EXPECT_EQ(Paid(TPaymentType(3)), "3; 16.20");
}

// A payment of an unknown type would get no receipt, or be booked as cash.
TEST_F(Script, KnowsEachKindOfPaymentThatAPharmacyHas)
{
    for (const QString& ID : FillStringsFromQuery("SELECT ID FROM N_PAYMENT_TYPE", "ID")) {
        const TPaymentType Type{ID.toInt()};
        const bool GoesThroughBank = Type == ptBank || Type == ptDeferred;
        const bool IsCash = Type == ptCash || Type == ptDeferred || Type == ptMixed;
        EXPECT_EQ(IsFiscalReceiptPaymentType(Type), !GoesThroughBank) << ID.toStdString();
        EXPECT_EQ(SalePaymentTypeToFDPayment(Type) == 0, IsCash) << ID.toStdString();
    }
}

TEST_F(Script, RegistersTheFundsShareAndItsBonus)
{
    AppOptions->SetN18FDUseCashRegNZOKPaymentTicket(false);
    EXPECT_EQ(Of(Prescription(), 'S'), "СУМА:;10.00;1.000;1;1;2;0;0;");
    EXPECT_EQ(Of(Prescription(ptCard), 'T'), "3; 4.00|") << "the share must be paid too";

    AppOptions->SetN18FDUseCashRegNZOKPaymentTicket(true);
    EXPECT_EQ(Of(Prescription(ptCard), 'P').section('|', 0, 3),
              "ПРЕСТАРИУМ|1 ОП. 10.00|с карта 4.00|плщ.НЗОК 6.00");
    EXPECT_EQ(Of(Prescription(ptCard), 'T'), "4; 6.00|3; 4.00");
    EXPECT_EQ(Of(Prescription(ptDeferred), 'S'), "СУМА:;6.00;1.000;1;1;2;0;0;");

    Advanced.SetStoreTicketInfoAboutFullyPaidBonus(true);
    General.SetTvn2NZOKBonusFixedAmount(2);
    TReceiptSource Free = Prescription();
    EXPECT_EQ(Of(Free, 'T'), "4; 6.00|");
    Free.Lines[0].FullyPaid = true;
    EXPECT_EQ(Of(Free, 'T'), "4; 8.00|");
    EXPECT_TRUE(Of(Free, 'P').contains("БОНУС НЗОК ФИКС. СУМА|1 БРОЙ 2.00"));
}

TEST_F(Script, ShowsWhatTheSettingsAskFor)
{
    Sale.Lines = {SoldLine("Но;шпа\t40", 3, 1.5, 9)};
    Sale.Lines[0].AtomicFactor = 10;
    Sale.Lines[0].QuantityText = "0/3";
    Sale.Total = Lv(1.35);
    Sale.LoyaltyPoints = 12.9;
    AppOptions->SetN18UseArticleNameInSLine(true);
    AppOptions->SetFDPrintUnitSalePrice(true);
    AppOptions->SetNumberOfPrefixRowsForDatecsCaimp(2);
    Advanced.SetShowUserInfoInTicket(true);
    Advanced.SetShowDiscountDescriptionTextInTicket(true);
    Advanced.SetUseGroupedBySaleItemTickets(true);
    const QString Rule(30, '-');
    EXPECT_EQ(Of(Sale, 'S'), "НО ШПА 40;1.35;1.000;1;1;4;0;0;");
    EXPECT_EQ(Of(Sale, 'P'), "Мария Петрова|0/3 ОП. 1.50|ТО 10.00 % -0.15|0.3 X 4.50|СТ-СТ 1.35|" + Rule +
                                 "||Вие спестихте:|0.15|||Натрупани точки:|12|");
    EXPECT_EQ(BuildReceiptScript(TReceipt(Sale, EReceiptDevice::N18)).lastIndexOf(""), 1);

    Advanced.SetDoNotShowDiscountsInTickets(true);
    EXPECT_EQ(Of(Sale, 'P').section('|', 1, 3), "0.3 X 4.50|0/3 ОП. 1.35|" + Rule);
}
