#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Src/main-window/MainWindow.h"

#include <QFileInfo>

class DatabaseReset : public TMainWindowTest {
protected:
    // Its search has a connection of its own.
    void FilterAList()
    {
        Main->Actions().Find("acNomArticleGroups")->Execute();
        auto* List = dynamic_cast<TQuery*>(Main->Children().first()->findChild<TGrid*>()->DataSet());
        ASSERT_TRUE(List);
        List->SetFilterSoon({{{"NAME"}, EIs::Containing, "а"}});
        EXPECT_TRUE(QTest::qWaitFor([&] { return !List->IsFiltering(); }));
    }
};

TEST_F(DatabaseReset, NeverHappensWithoutABackupOrConsent)
{
    StartAs("Мария Петрова", "maria");
    const auto Clear = [this] {
        Pharmacy.Database().Disconnect();
        FilterAList();
        Main->Actions().Find("acSDBClear")->Execute();
        Pharmacy.Database().Connect(Pharmacy.Path());
    };
    const QString Sales = "SELECT COUNT(*) FROM SALE", Articles = "SELECT COUNT(*) FROM ARTICLE";
    const int Known = There(Articles).toInt();
    ASSERT_GT(There(Sales).toInt(), 0);

    Answers.Click("OK");
    Main->Actions().Find("acSDBClear")->Execute();
    EXPECT_TRUE(Answers.Seen().last().contains("работят и други програми"));

    Answers.Click("Yes"); // agrees to delete all data
    Answers.Click("No");  // wants no backup first
    Clear();

    Answers.Click("Yes");
    Answers.Click("Yes");
    Answers.Choose({});
    Answers.Click("OK");
    Clear();
    EXPECT_TRUE(Answers.Seen().last().contains("поради отказано архивиране"));

    Answers.Click("Yes");
    Answers.Click("Yes");
    Answers.Choose({"/no/such/folder/x.gbk"});
    Answers.Do([](TForm& Question) { Question.close(); }); // closes it by Esc
    Clear();
    EXPECT_TRUE(Answers.Seen().last().contains("Желаете ли да откажете процеса?"));
    EXPECT_GT(There(Sales).toInt(), 0);

    const QString File = Pharmacy.Path() + ".gbk";
    Answers.Click("Yes");
    Answers.Click("Yes");
    Answers.Choose({File});
    Answers.Click("No"); // wants no further backup
    Clear();
    EXPECT_GT(QFileInfo(File).size(), 0);
    for (const char* Empty : {"SALE", "SALE_ITEM", "DELIVERY", "DELIVERY_ITEM", "PRESCRIPTION", "INV_COR"})
        EXPECT_EQ(There(QString("SELECT COUNT(*) FROM %1").arg(Empty)), 0) << Empty;
    EXPECT_EQ(There(Articles), Known);
    EXPECT_TRUE(Main->isEnabled());
}

TEST_F(DatabaseReset, ARestoreBringsTheOldDataBackAndBeginsTheDayAnew)
{
    StartAs("Мария Петрова", "maria");
    const QString File = Pharmacy.Path() + ".gbk", Name = "SELECT PHARMACY_NAME FROM COMPANY_DATA";
    const QVariant Before = There(Name);
    Answers.Choose({File});
    Answers.Click("OK");
    Main->Actions().Find("acSDBArhive")->Execute();
    Execute(Pharmacy.Transaction(), "UPDATE COMPANY_DATA SET PHARMACY_NAME = 'по-късно'");
    Pharmacy.Transaction().Commit();
    Pharmacy.Database().Disconnect();

    Main->Actions().Find("acNomArticleGroups")->Execute();
    Answers.Choose({File});
    Answers.Click("Yes");
    Answers.Choose({File + "2"});
    Answers.Click("OK");
    Main->Actions().Find("acSDBRestore")->Execute();
    EXPECT_EQ(Answers.Seen().last(), "Базата данни е възстановена.");
    EXPECT_EQ(GetQueryValue(Name), Before);
    EXPECT_EQ(GeneralOptions->PHARMACY_NAME(), Before);
    EXPECT_GT(QFileInfo(File + "2").size(), 0);
    EXPECT_EQ(GetCurrentUserID(), 11);
    EXPECT_TRUE(Main->isEnabled());
}

TEST_F(DatabaseReset, TheEndOfTheDayMakesABackupWhenOneIsDue)
{
    StartAs("Мария Петрова", "maria");
    AppOptions->SetLastAutoBackupDate(QDate::currentDate().addDays(-1));
    Answers.Click("No", "Желаете ли да останете");
    EXPECT_TRUE(Main->close());
    EXPECT_EQ(QDir(AppOptions->BackupFolder()).entryList(QDir::Files),
              QStringList(QDate::currentDate().toString("'AutoBackup'dd.MM.yyyy'.gbk'")));
}
