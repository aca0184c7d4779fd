#include "Src/core/documents/Denials.h"
#include "Src/nomenclatures/articles/ArticleBarcodes.h"
#include "Src/stock/denials/DenialsForm.h"
#include "Src/stock/inactive/AutoGenDischargesSelectForm.h"
#include "Tests/Src/stock/Shelves.h"
#include "Tests/Support/Windows.h"

#include <QTextEdit>

class InactiveArticles : public TShelvesTest {
protected:
    int HeirOfSyrup() const
    {
        return GetQueryValue(
                   R"(SELECT MIN(ARTICLE_ID) FROM (SELECT ARTICLE_ID FROM MEASURE WHERE ARTICLE_ID <> :ID
                      GROUP BY ARTICLE_ID HAVING COUNT(*) = 1))",
                   {{"ID", Syrup.ID()}})
            .toInt();
    }
};

TEST_F(InactiveArticles, EveryFiftyStandOrFallByThemselves)
{
    QList<int> IDs(50, Syrup.ID());
    IDs += QList<int>(50, Tablets.ID()) + QList<int>{Funded.ID()};
    const int HeldBack = Receive(Syrup, 2), Counted = Receive(Tablets, 2);
    Receive(Funded, 1);
    Change("UPDATE DELIVERY_ITEM SET IS_NOT_FOR_SALE = 'T' WHERE ID = :ID", {{"ID", HeldBack}});
    Change("UPDATE ARTICLE SET IS_INVENTORISED = 'T' WHERE ID = :ID", {{"ID", Tablets.ID()}});
    Change("UPDATE ARTICLE SET IS_SALABLE = 'F' WHERE ID IN (:SYRUP, :TABLETS, :FUNDED)",
           {{"SYRUP", Syrup.ID()}, {"TABLETS", Tablets.ID()}, {"FUNDED", Funded.ID()}});
    const int InFundStore = GetArticleQuantityLeft(Funded.ID(), dkNZOK);

    EXPECT_THAT(GenerateZeroingIssueProtocols(IDs, false, "нула").remove("\r\n").toStdString(),
                testing::ContainsRegex("No. : [0-9]+, .*инвентаризация.*Мигренелан.*, [0-9]+$"));
    EXPECT_EQ(RowsOf("INV_COR WHERE REMARK = 'нула' AND DOCUMENT_TYPE_ID = 10"), 2);
    EXPECT_EQ(std::tuple(GetArticleQuantityLeft(Syrup.ID(), dkFreeSale), Left(HeldBack), Left(Counted)),
              std::tuple(0, 2, 2));
    EXPECT_EQ(GetArticleQuantityLeft(Funded.ID(), dkNZOK), InFundStore);
    EXPECT_EQ(GenerateZeroingIssueProtocols({Syrup.ID()}, false, "нула"), "");
}

TEST_F(InactiveArticles, TheWindowWritesOffTheMarkedOnesInBothStores)
{
    Receive(Syrup, 2, dkNZOK);
    Receive(Funded, 3);
    Receive(Tablets, 3);
    Change("UPDATE ARTICLE SET IS_SALABLE = 'F' WHERE ID IN (:SYRUP, :TABLETS)",
           {{"SYRUP", Syrup.ID()}, {"TABLETS", Tablets.ID()}});
    Change("UPDATE ARTICLE_NZOK SET IS_ACTIVE = 'F' WHERE ID = :ID", {{"ID", Funded.ID()}});
    const int Sold = GetArticleQuantityLeft(Funded.ID(), dkFreeSale),
              Again = GetArticleQuantityLeft(Tablets.ID(), dkFreeSale);
    TAutoGenDischargesSelectForm Window;
    RunAction(Window, "acDischarge"); // does nothing, since no row is selected
    RunAction(Window, "acMarkAll");
    auto& Rows = dynamic_cast<TMemTable&>(*Find<TGrid>(Window, "dgrArticlesForDischarge")->DataSet());
    Rows.SetFilter({{{"ARTICLE_ID"}, EIs::OneOf, QVariantList{Syrup.ID()}}});
    Change("UPDATE ARTICLE SET IS_SALABLE = 'T' WHERE ID = :ID",
           {{"ID", Tablets.ID()}}); // changed at another workstation

    Answers.Click("Yes");
    Answers.Click("OK");
    RunAction(Window, "acDischarge");
    EXPECT_THAT(Answers.Seen()[0].toStdString(),
                testing::HasSubstr(Tablets.CYR_NAME().toStdString())); // the filter hides this row
    EXPECT_THAT(Answers.Last(), testing::HasSubstr(Tablets.CYR_NAME().toStdString()));
    EXPECT_EQ(GetArticleQuantityLeft(Syrup.ID(), dkFreeSale, true), 0);
    EXPECT_EQ(std::pair(GetArticleQuantityLeft(Funded.ID(), dkFreeSale),
                        GetArticleQuantityLeft(Tablets.ID(), dkFreeSale)),
              std::pair(Sold, Again));
}

TEST_F(InactiveArticles, AfterATransferNothingRefersToTheOldArticle)
{
    const int Heir = HeirOfSyrup();
    const int Both =
        GetArticleQuantityLeft(Syrup.ID(), dkFreeSale) + GetArticleQuantityLeft(Heir, dkFreeSale);
    LogDenial(Syrup.ID(), dkFreeSale, N18Now());
    Change("DELETE FROM SUPPLIER_CODE WHERE ARTICLE_ID = :ID", {{"ID", Syrup.ID()}});
    Change("INSERT INTO SUPPLIER_CODE VALUES (-1, :ID, 3, 'стар')", {{"ID", Syrup.ID()}});
    for (const int Supplier : {3, 4})
        Change("INSERT INTO SUPPLIER_CODE VALUES (-:SUPPLIER, :ID, :SUPPLIER, 'нов')",
               {{"SUPPLIER", Supplier}, {"ID", Heir}});
    for (const int Wrong : {Tablets.ID(), Syrup.ID()})
        EXPECT_THROW((TArticleSuccession{{Syrup.ID()}, {Wrong}}.Transfer()), EError);

    Change("UPDATE ARTICLE SET BARCODE1 = '3800000000017' WHERE ID = :ID", {{"ID", Syrup.ID()}});
    TArticleSuccession{{Syrup.ID()}, {Heir}}.Transfer();
    EXPECT_EQ(FindArticleIDByBarcode("3800000000017"), Heir) << "packs of the old article are still scanned";
    const QString Old = QString::number(Syrup.ID());
    for (const QString Table : {"PARCEL", "SALE_ITEM", "DENIAL", "SUPPLIER_CODE"})
        EXPECT_EQ(RowsOf(Table + " WHERE ARTICLE_ID = " + Old), 0) << Table.toStdString();
    for (const QString Table : {"DELIVERY_ITEM", "SALE_ITEM"})
        EXPECT_EQ(RowsOf(Table + " JOIN MEASURE M ON M.ID = MEASURE_ID WHERE M.ARTICLE_ID = " + Old), 0);
    EXPECT_EQ(There("SELECT ARTICLE_ID FROM SUPPLIER_CODE WHERE ID = -1"), Heir);
    EXPECT_EQ(There("SELECT LIST(SUPPLIER_ID) FROM SUPPLIER_CODE WHERE ID IN (-3, -4)").toString(), "4")
        << "the heir keeps the codes of suppliers who had none for the old article";
    EXPECT_EQ(GetArticleQuantityLeft(Heir, dkFreeSale), Both);
    EXPECT_REFUSAL(Receive(Syrup, 5), "Изтрийте реда и въведете нея") << "somebody had its receipt open";
}

TEST_F(InactiveArticles, WhatWasSoldStaysWhatTheFundHasKnown)
{
    const int Heir = HeirOfSyrup();
    const auto Merge = [](int Old, const char* Code, int New) {
        Change("UPDATE OR INSERT INTO ARTICLE_NZOK (ID, NZOK_CODE) VALUES (:ID, :CODE)",
               {{"ID", Old}, {"CODE", Code}});
        Change("EXECUTE PROCEDURE SP_TRANSFER_ARTICLE_INTO_OTHER (:OLD, :NEW)", {{"OLD", Old}, {"NEW", New}});
    };
    Merge(Syrup.ID(), "", Heir); // an empty code isn't kept
    EXPECT_GT(RowsOf("SALE_ITEM WHERE ARTICLE_ID = " + QString::number(Heir)), 0);
    EXPECT_EQ(RowsOf("SALE_ITEM WHERE SOLD_AS IS NOT NULL"), 0);
    Merge(Heir, "ZZ999", Syrup.ID());
    EXPECT_EQ(RowsOf("SALE_ITEM WHERE SOLD_AS IS DISTINCT FROM 'ZZ999' AND ARTICLE_ID = " +
                     QString::number(Syrup.ID())),
              0);
}

TEST_F(InactiveArticles, EveryMarkedOneNeedsAnHeirAndARefusalIsLogged)
{
    Change("UPDATE ARTICLE SET IS_SALABLE = 'F' WHERE ID = :ID", {{"ID", Syrup.ID()}});
    TAutoGenDischargesSelectForm Window;
    TDataSet& Listed = GridRows(Window, "dgrArticlesForDischarge");
    ASSERT_TRUE(Listed.Locate("ARTICLE_ID", Syrup.ID()));
    Listed.Edit();
    Listed["IS_MARKED"] = "T";
    Answers.Do([](TForm& Pairs) {
        for (const char* Step : {"acConfirm", "acSelect", "acConfirm"})
            RunAction(Pairs, Step);
    });
    Answers.Click("OK");
    Answers.Do([&](TForm& Lookup) {
        ASSERT_TRUE(Lookup.findChild<TGrid*>()->DataSet()->Locate("ID", Tablets.ID()));
        Lookup.CloseWith(mrOk);
    });
    Answers.Do([](TForm& Log) {
        EXPECT_THAT(
            Find<QTextEdit>(Log, "reLog")->toPlainText().toStdString(),
            testing::ContainsRegex("-> Мигренелан.*Грешка: .*Мерките на двете стоки не съответстват"));
        RunAction(Log, "acClose");
    });
    RunAction(Window, "acTransfer");
}

class Denials : public TShelvesTest {};

TEST_F(Denials, TheListHasItsStoreAndPeriodAndDeletesForGood)
{
    Change("DELETE FROM DENIAL");
    LogDenial(Syrup.ID(), dkFreeSale, QDateTime(N18Date(), QTime(23, 59, 30)));
    LogDenial(Syrup.ID(), dkFreeSale, N18Now().addDays(-1));
    LogDenial(Funded.ID(), dkNZOK, N18Now());
    TDenialsForm List(dkFreeSale);
    TDataSet& Listed = GridRows(List, "dgrDenials");
    EXPECT_EQ(Listed.RowCount(), 1);
    Find<QDateTimeEdit>(List, "dtpStartDate")->setDate(N18Date().addDays(-1));
    EXPECT_EQ(Listed.RowCount(), 2);
    Answers.Click("Yes");
    List.acDelete->Execute();
    EXPECT_EQ(There("SELECT COUNT(*) FROM DENIAL"), 2);
}
