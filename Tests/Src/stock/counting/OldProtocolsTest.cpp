#include "Src/stock/old-protocols/OldProtocolForms.h"
#include "Src/stock/old-protocols/ProtocolInfo.h"
#include "Tests/Src/stock/counting/Counting.h"

using OldProtocols = TCountingTest;

TEST_F(OldProtocols, OfPricesPrintTheirDifferenceAndLabelOnlyWhatIsMarked)
{
    TSalePriceProtocolInfo Protocol(9000);
    Change(
        "INSERT INTO SALE_PRICE_COR (ID, DOCUMENT_NO, DOCUMENT_DATE) VALUES (9000, 9000, CURRENT_TIMESTAMP)");
    Change(
        R"(INSERT INTO SALE_PRICE_COR_ITEM (ID, SALE_PRICE_COR_ID, DELIVERY_ITEM_ID, QUANTITY_LEFT, OLD_SALE_PRICE,
                                            NEW_SALE_PRICE)
           VALUES (9000, 9000, :LOT, 25, 14, 15))",
        {{"LOT", Receive(Tablets, 25)}});
    const std::string Paper = Printed("Протокол за промяна на продажни цени", &Protocol);
    EXPECT_NE(Paper.find("2,5 14,00 15,00 2,50"), Paper.npos) << Paper;

    Change("UPDATE ARTICLE SET PRINT_BARCODE = 'F' WHERE ID = :ID", {{"ID", Tablets.ID()}});
    TSalePriceCorrectionOldProtocolForm Window;
    GridRows(Window, "dgrProtocols").Last();
    Answers.Click("OK");
    RunAction(Window, "acBarcodes");
    EXPECT_TRUE(Told("Няма стоки, за които"));
}

TEST_F(OldProtocols, ProposeTheKindOfPrintoutThatWasChosenLast)
{
    bool IsFull = false;
    Answers.Do([](TForm& Dialog) {
        Find<QRadioButton>(Dialog, "rbFull")->click();
        RunAction(Dialog, "acConfirm");
    });
    EXPECT_TRUE(TInvOldProtTypeSelectForm(nullptr).Execute(IsFull));

    IsFull = false;
    Answers.Click("acConfirm");
    EXPECT_TRUE(TInvOldProtTypeSelectForm(nullptr).Execute(IsFull));
    EXPECT_TRUE(IsFull);
}
