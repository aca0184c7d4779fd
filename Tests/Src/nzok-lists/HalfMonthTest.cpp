#include "Src/nomenclatures/articles/Article.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/nomenclatures/lookups/ArticleSearch.h"
#include "Src/nzok-lists/files/ApplyFundList.h"
#include "Src/nzok-lists/server/UpdateSource.h"
#include "Src/stock/transfers/ChangedCodes.h"
#include "Tests/Folders.h"
#include "Tests/Support/OpenPharmacy.h"

#include <QProcess>
#include <QTemporaryDir>

using HalfMonth = TOpenPharmacyTest;

// Takes over all lists for a half-month that the sample pharmacy offers, and then does what the pharmacist
// has to do next.
TEST_F(HalfMonth, BringsItsListsAndStockFollowsToANewCode)
{
    const QTemporaryDir Folder;
    ASSERT_EQ(QProcess::execute(SourcePath("Database/sample/fund-lists/make"), {Folder.path()}), 0);
    TFundListSource Source;
    Source.Read(Folder.path());
    ASSERT_EQ(Source.Files().size(), 8u);
    for (const TNZOKUpdateFile& File : Source.Files()) {
        EXPECT_TRUE(File.IsDue()) << File.FileName.toStdString();
        EXPECT_EQ(ApplyFundList(File.UpdateType, File.FileName).size(), 1) << File.FileName.toStdString();
    }
    for (const TNZOKUpdateFile& File : Source.Files())
        EXPECT_FALSE(File.IsDue()) << File.FileName.toStdString();
    EXPECT_EQ(RowsOf("NZOK_UPDATE_FIX"), 8);

    const int Old = FindArticleIDByNZOKCode("CF102"), New = FindArticleIDByNZOKCode("CF103");
    const int Stock = GetArticleQuantityLeft(Old, dkNZOK);
    ASSERT_GT(Stock, 0);
    TChangedCodes Codes;
    const auto Ignore = [](int, int) {};
    Codes.FindPairs(true, false, Ignore);
    ASSERT_EQ(Codes.Count(), 1);
    EXPECT_EQ(Codes[0].Old.ID, Old);
    EXPECT_EQ(Codes[0].New.ID, New);
    Codes.Transfer(false, Ignore);
    EXPECT_EQ(GetArticleQuantityLeft(Old, dkNZOK), 0);
    EXPECT_EQ(GetArticleQuantityLeft(New, dkNZOK), Stock);

    TArticle Sold;
    EXPECT_TRUE(Sold.FindForNZOKSaleOnDate("CF103", "I10", Source.Files().back().UpdateDate));
    EXPECT_EQ(Sold.ID(), New);
    EXPECT_EQ(Sold.MAX_PRICE(), Currency::FromString("9.20"));
}
