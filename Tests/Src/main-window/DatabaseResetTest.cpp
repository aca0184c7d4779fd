#include "Tests/Src/main-window/MainWindow.h"

#include <QFileInfo>

using DatabaseReset = TMainWindowTest;

TEST_F(DatabaseReset, NeverHappensWithoutABackupOrConsent)
{
    StartAs("Мария Петрова", "maria");
    TAction* Clear = Main->Actions().Find("acSDBClear");
    const QString Sales = "SELECT COUNT(*) FROM SALE", Articles = "SELECT COUNT(*) FROM ARTICLE";
    const int Known = There(Articles).toInt();
    ASSERT_GT(There(Sales).toInt(), 0);

    Answers.Click("Yes"); // all data?
    Answers.Click("No");  // after a backup?
    Clear->Execute();

    Answers.Click("Yes");
    Answers.Click("Yes");
    Answers.Choose({});
    Answers.Click("OK");
    Clear->Execute();
    EXPECT_TRUE(Answers.Seen().last().contains("поради отказано архивиране"));

    Answers.Click("Yes");
    Answers.Click("Yes");
    Answers.Choose({"/no/such/folder/x.gbk"});
    Answers.Do([](TForm& Question) { Question.close(); }); // as Esc does
    Clear->Execute();
    EXPECT_TRUE(Answers.Seen().last().contains("Желаете ли да откажете процеса?"));
    EXPECT_GT(There(Sales).toInt(), 0);

    const QString File = Pharmacy.Path() + ".gbk";
    Answers.Click("Yes");
    Answers.Click("Yes");
    Answers.Choose({File});
    Clear->Execute();
    EXPECT_GT(QFileInfo(File).size(), 0);
    for (const char* Empty : {"SALE", "SALE_ITEM", "DELIVERY", "DELIVERY_ITEM", "PRESCRIPTION", "INV_COR"})
        EXPECT_EQ(There(QString("SELECT COUNT(*) FROM %1").arg(Empty)), 0) << Empty;
    EXPECT_EQ(There(Articles), Known);
    EXPECT_TRUE(Main->isEnabled());
}
