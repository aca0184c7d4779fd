#include "Src/core/documents/InvCor.h"
#include "Src/stock/issues/IssueRows.h"
#include "Tests/Src/report-catalogue/Printed.h"
#include "Tests/Src/stock/issues/Issuing.h"

class IssuePrintout : public TIssuingTest {};

TEST_F(IssuePrintout, AProtocolShowsTheSuppliersCorrectionsAndItsInvoiceTheTax)
{
    using testing::AllOf, testing::HasSubstr, testing::Not;
    Change("UPDATE COMPANY_DATA SET NEXT_INVOICE_NO = 2000000000");
    ChangeDatabase({}, [&] {
        ExecSQL(
            "INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, DELTA_PRICE) VALUES (-1, :DOC, :LOT, -1.2)",
            {{"LOT", Lot1}, {"DOC", InsertInvCor({1, N18Now(), 1}).ID}});
    });
    Protocol.CustomerID = GetQueryValue("SELECT MIN(ID) FROM INVOICE WHERE BULSTAT <> ''");
    Protocol.WantsInvoice = true;
    Give(Protocol, Lot1, 15);
    Protocol.Save();
    TIssueRows Lines(Protocol);

    Lines.PrintAsInvoice = true;
    EXPECT_THAT(Printed("Единично изписване", &Lines),
                AllOf(HasSubstr("ФАКТУРА"), HasSubstr("2000000000"), HasSubstr("данъчното събитие"),
                      HasSubstr("9,0000"), HasSubstr("ШЕСТНАДЕСЕТ ЛЕВА И ДВАДЕСЕТ"),
                      Not(HasSubstr("корекциите"))));
    Lines.PrintAsInvoice = false;
    EXPECT_THAT(Printed("Единично изписване", &Lines),
                AllOf(HasSubstr("Протокол за изписване"),
                      testing::ContainsRegex("1 5/10 .* 13.50 2.70 16.20 22.50"),
                      testing::ContainsRegex("корекциите.*-1.20.*-1.80")));
}

TEST_F(IssuePrintout, AnIssuedInvoiceChangesWithNothingThatComesLater)
{
    Change("UPDATE COMPANY_DATA SET NEXT_INVOICE_NO = 2000000000");
    Protocol.WantsInvoice = true;
    Give(Protocol, Lot1, 15);
    Protocol.Save();
    const auto AllThatSaysIt = [&] {
        Protocol.Load(Protocol.ID);
        TIssueRows Lines(Protocol);
        Lines.PrintAsInvoice = true;
        const std::string Paper = Printed("Единично изписване", &Lines);
        Choose(Answers, {});
        return Paper + Printed("Опис на фактури към продажби") +
               GetQueryValue("SELECT SUM(AMOUNT) FROM SP_CASH_MOVES(CURRENT_DATE, CURRENT_DATE)")
                   .toString()
                   .toStdString();
    };
    const std::string Issued = AllThatSaysIt();
    EXPECT_THAT(Issued, testing::ContainsRegex("2000000000.*2000000000"));
    ChangeDatabase({}, [&] {
        ExecSQL(
            "INSERT INTO INV_COR_ITEM (ID, INV_COR_ID, DELIVERY_ITEM_ID, DELTA_PRICE) VALUES (-1, :DOC, :LOT, -1.2)",
            {{"LOT", Lot1}, {"DOC", InsertInvCor({1, N18Now(), 1}).ID}});
        ExecSQL("UPDATE ARTICLE SET VAT = 9 WHERE ID = :ID", {{"ID", Tablets.ID()}});
    });
    EXPECT_EQ(AllThatSaysIt(), Issued);
    Change("UPDATE INV_COR_ADD SET INV_PAYMENT_TYPE_ID = 2 WHERE ID = :ID", {{"ID", Protocol.ID}});
    EXPECT_THAT(AllThatSaysIt(), testing::HasSubstr(" Банково ")) << "not by card: no Z report has it";

    Protocol.DeleteInvoice();
    Protocol.Load(Protocol.ID);
    EXPECT_EQ(Protocol.Articles[0].TotalBuyPrice(), Currency(16.2)) << "a new one has the price of now";
}

TEST_F(IssuePrintout, TheTaxBaseIsTheSumOfThePrintedLines)
{
    const int Other = Receive(Syrup, 1);
    Give(Protocol, Lot1, 10);
    Give(Protocol, Other, 1);
    Protocol.Articles[0].Items[0].BuyPrice = Currency(24.99);
    Protocol.Articles[1].Items.back().BuyPrice = Currency(35.90);
    TIssueRows Lines(Protocol);
    EXPECT_THAT(Printed("Единично изписване", &Lines),
                testing::ContainsRegex("50.75 10.14 60.89.*50.75.*10.14"));
}
