#include "Src/counter/saving/SaleInvoice.h"
#include "Src/reports/ReportParameters.h"
#include "Src/sale/corrections/SaleCorrection.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Src/sale/model/OwnGoods.h"

using testing::AllOf;
using testing::ContainsRegex;
using testing::HasSubstr;
using testing::Not;

// 11.10 at 20 % and 21.80 at 9 %, with 5 per cent off the sale.
class Invoices : public TOwnGoodsTest {
protected:
    Invoices()
    {
        Sale->Customer.Load(There("SELECT MIN(ID) FROM INVOICE WHERE BULSTAT > ''").toInt());
        Sale->SetDiscount(5);
        Sell(*Sale, Stocked("10.90", 1, 9), "2");
        Sell(*Sale, Stocked("10", 30), "1/7", 10);
        Sale->Save();
        SaveSaleInvoice(*Sale);
    }

    const std::unique_ptr<TSale> Sale = NewSale();
};

TEST_F(Invoices, AnInvoiceNamesBothPartiesAndEachRateOfVAT)
{
    Options->SetNumberOfCopiesOfDirectSaleInvoice(1);
    EXPECT_THAT(Printed("Директна продажба - фактура 07", Sale.get()),
                AllOf(HasSubstr(Sale->InvoiceNo().toString().toStdString()),
                      HasSubstr(Sale->Customer.Bulstat().toStdString()), HasSubstr("BG999900109"),
                      ContainsRegex("ОРИГИНАЛ.*КОПИЕ"), ContainsRegex("1/7 8.3333 10 20 9.25"),
                      ContainsRegex("основа за 9%: 19.00"), ContainsRegex("ДДС за 20%: 1.76"),
                      ContainsRegex("плащане: 31.26"), HasSubstr("ТРИДЕСЕТ И ЕДИН ЛЕВА")));
    EXPECT_THAT(Printed("Директна продажба (опиати) - фактура 07", Sale.get()),
                AllOf(ContainsRegex("37 0.2778 10 20 9.25"), ContainsRegex("плащане: 31.26")));
}

TEST_F(Invoices, TheProformaAndThePackingListShowTheirOwn)
{
    SharedReportParameters().Clear();
    SharedReportParameters().AddParameter("IsProforma", rdtString, "T");
    EXPECT_THAT(Printed("Директна продажба - на екран", Sale.get()),
                AllOf(HasSubstr("ПРОФОРМА"), ContainsRegex("10.00 10 11.10")));
    SharedReportParameters().Clear();
    SharedReportParameters().AddParameter("IsPackingList", rdtString, "T");
    EXPECT_THAT(Printed("Директна продажба - опаковъчен лист", Sale.get()),
                AllOf(HasSubstr("1/7 98/23"), Not(ContainsRegex("31.26"))));
}

TEST_F(Invoices, ACreditNoteShowsWhatIsReturnedAndWhatIsCheaper)
{
    TSaleCorrection Note;
    Note.PrepareForSale(Sale->ID());
    Note.Items[0].SetDeltaQuantity(-30);
    Note.Items[1].SetDeltaPrice(Lv("-1.09"));
    Note.Save();
    EXPECT_THAT(Printed("Кредитно известие - данъчно", &Note),
                AllOf(HasSubstr("към фактура № " + Sale->InvoiceNo().toString().toStdString()),
                      ContainsRegex("-30 0.2778 10 20 -7.50"), ContainsRegex("2 -1.0000 0? ?9 -2.00"),
                      ContainsRegex("плащане: -10.62")));
}
