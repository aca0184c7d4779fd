#include "Src/main-window/Services.h"
#include "Src/settings/AppGeneralOptions.h"
#include "Tests/Folders.h"
#include "Tests/Src/main-window/MainWindow.h"
#include "Tests/Support/Windows.h"

#include <QProcess>
#include <QTemporaryDir>
#include <QTextEdit>

// The workstation in the back room. It runs with a pharmacy
// of its own, or in the one where DayTest is under way.
class Office : public TMainWindowTest {
protected:
    Office()
    {
        if (const QString Folder = qEnvironmentVariable("DAY_PHARMACY"); !Folder.isEmpty())
            AppOptions->SetDatabaseFolder(Folder);
        AppOptions->SetUseNZOKUpdateBackupConfirmation(false);
        ConnectServices();
        StartAs("Мария Петрова", "maria");
        GeneralOptions->SetAutoUpdateSulfanylUreaProducrsList(false); // the list would come from the web
    }
};

TEST_F(Office, AppliesTheFundsListsOfTheNextHalfMonth)
{
    const QTemporaryDir Lists;
    ASSERT_EQ(QProcess::execute(SourcePath("Database/sample/fund-lists/make"), {Lists.path()}), 0);
    Answers.Do([&](TForm& Updates) {
        Answers.Choose({Lists.path()});
        RunAction(Updates, "acFromHdd");
        Answers.Click("Yes");
        Answers.Do([](TForm& Process) {
            const QString Log = Find<QTextEdit>(Process, "reLog")->toPlainText();
            EXPECT_TRUE(Log.contains("процес приключи успешно!")) << qPrintable(Log);
            Process.close();
        });
        RunAction(Updates, "acApply");
        for (int Row = 0; Row < GridRows(Updates).RowCount(); ++Row)
            EXPECT_EQ(GridRows(Updates).Value(Row, "MUST_APPLY").toString(), "O");
        Updates.close();
    });
    Main->Actions().Find("acApplyActualizationGroup")->Execute();
}
