#include "Platform/files/Files.h"
#include "Src/core/RemoteSupport.h"
#include "Src/maker/help/News.h"
#include "Src/maker/help/SupportTools.h"
#include "Src/maker/Maker.h"

#include "Tests/Src/maker/MakerFixture.h"

#include <QTextBrowser>

class MakersHelp : public TMakerTest {
protected:
    QString PageIn(const QString& Window)
    {
        auto* Page = Find<QTextBrowser>(*Shown.FindMDIChildByName(Window), "wbWhatsNew");
        EXPECT_TRUE(QTest::qWaitFor([&] { return !Page->toPlainText().contains("зарежда"); }));
        return Page->toPlainText();
    }
};

TEST_F(MakersHelp, NewsAreCountedFromTheLastSeenOnes)
{
    struct {
        QByteArray Reply;
        int Count;
        bool IsImportant;
    } const Cases[] = {
        {"<news_count>150</news_count><latest_timestamp>02052026101500</latest_timestamp>", 150, false},
        {"<r><news_count>1</news_count><important>1</important></r>", 1, true},
        {"<news_count>many</news_count>", -1, false},
        {"", -1, false},
    };
    for (const auto& Case : Cases) {
        Server.Put("/WNTvnTool/news", Case.Reply);
        const TNews News = CheckNews(GetWhatsNewBaseURL(), 10000, GetLastNewsDate());
        EXPECT_EQ(News.Count, Case.Count);
        EXPECT_EQ(News.IsImportant, Case.IsImportant);
    }
    EXPECT_EQ(GetLastNewsDate(), QDate(1900, 1, 1).startOfDay());
    const QDateTime Newest({2026, 5, 2}, {10, 15});
    Server.Fault = TUpdateServer::EFault::Missing;
    ShowNews(Newest);
    EXPECT_TRUE(PageIn("NewsWebForm").startsWith("Страницата не може да бъде показана."));
    EXPECT_EQ(GetLastNewsDate().date().year(), 1900) << "nobody has seen them";
    Server.Fault = TUpdateServer::EFault::None;
    Server.Put("/WNTvnTool/news", "<p>Новото");
    ShowNews(Newest);
    EXPECT_EQ(PageIn("NewsWebForm"), "Новото");
    EXPECT_EQ(GetLastNewsDate(), Newest);
    WriteFile(UserFile("news_info.txt"), [](QIODevice& File) { File.write("yesterday"); });
    EXPECT_EQ(GetLastNewsDate().date().year(), 1900);
}

TEST_F(MakersHelp, PagesOpenOnceAndNothingInThemIsFetched)
{
    Server.Put("/WNTvnTool/howto", "<p>Как да <img src='/WNTvnTool/spy.png'>продам</p>");
    ShowHowTo();
    EXPECT_TRUE(PageIn("HowToWebForm").startsWith("Как да"));
    ShowHowTo();
    EXPECT_EQ(Server.TakeAsked(), QStringList("/WNTvnTool/howto"));
    Folder.Write("picture.png", "a file of this computer");
    EXPECT_EQ(
        Find<QTextBrowser>(*Shown.FindMDIChildByName("HowToWebForm"), "wbWhatsNew")
            ->loadResource(QTextDocument::ImageResource, QUrl::fromLocalFile(Folder.Path("picture.png")))
            .toByteArray(),
        "");
    ShowOnlineSupportCenter();
    EXPECT_TRUE(PageIn("OnlineSupportCenterWebForm").startsWith("Страницата не може да бъде показана."));
}

TEST_F(MakersHelp, WithoutTheServerTheNotesOfTheInstallationAreShown)
{
    Server.Fault = TUpdateServer::EFault::Missing;
    const QString Notes = TAppOptions::ProgramFolder() + "/WhatsNew.txt";
    Answers.Click("OK");
    EXPECT_REFUSAL(ShowWhatsNew(), "Не може да бъде намерен или отворен файл");
    WriteFile(Notes, [](QIODevice& File) { File.write("Версия 1"); });
    Answers.Click("OK");
    ShowWhatsNew();
    QFile::remove(Notes);
    EXPECT_EQ(Find<QPlainTextEdit>(*Shown.FindMDIChildByName("WhatsNewForm"), "memWhatsNew")->toPlainText(),
              "Версия 1");
}

TEST_F(MakersHelp, ANewVersionIsNoticedFiveTimesOrUntilTheUserHasHadEnough)
{
    for (int Start = 1; Start <= 7; ++Start)
        EXPECT_EQ(ShouldShowWhatsNew(), Start <= 5) << Start;
    const TSettingsFolder Another;
    EXPECT_TRUE(ShouldShowWhatsNew());
    Answers.Click("OK");
    CloseWhatsNew();
    EXPECT_FALSE(ShouldShowWhatsNew());
}

TEST_F(MakersHelp, SupportToolsRunOnlyAsTheServerKnowsThem)
{
    const QString Tool = TAppOptions::ProgramFolder() + "/support-tool";
    const auto Remove = qScopeGuard([&] {
        for (const char* Ending : {"", ".sha256", ".ran"})
            QFile::remove(Tool + Ending);
    });
    const auto Ran = [&] {
        const bool Result = QTest::qWaitFor([&] { return QFileInfo(Tool + ".ran").size() > 0; }, 10000);
        return Result ? QString::fromUtf8(ReadFile(Tool + ".ran")).trimmed() : QString();
    };
    GetChainSupportFolderURL.Write(Server.Address() + "/support");
    GetChainSupportExeName.Write("support-tool");
    GetChainVNCExeName.Write("support-tool");
    Server.Put("/support/support-tool", "#!/bin/sh\necho \"run $1\" > \"$0.ran\"\n");
    General.SetPHARMACY_NAME("Здраве 'Плюс' 1");

    Server.Fault = TUpdateServer::EFault::ChangedByte;
    Answers.Click("OK");
    EXPECT_FALSE(RunRemoteSupportTool());
    EXPECT_FALSE(QFile::exists(Tool));

    Server.Fault = TUpdateServer::EFault::None;
    RunVNCSupportTool();
    EXPECT_EQ(Ran(), "run -info:Здраве__Плюс__1");

    // Without the server, the first tool is started, since its digest is known. The second one isn't.
    GetChainSupportFolderURL.Write("http://127.0.0.1:1");
    QFile::remove(Tool + ".ran");
    EXPECT_TRUE(RunRemoteSupportTool());
    EXPECT_EQ(Ran(), "run");
    Answers.Click("OK");
    RunVNCSupportTool();
    WriteFile(Tool, [](QIODevice& File) { File.write("#!/bin/sh\n# another one"); });
    Answers.Click("OK");
    EXPECT_FALSE(RunRemoteSupportTool());
}
