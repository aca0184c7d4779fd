#include "Platform/files/Files.h"
#include "Platform/grid/Grid.h"
#include "Platform/values/CodePages.h"
#include "Src/core/files/Archives.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/Services.h"
#include "Src/nzok-lists/FundLists.h"
#include "Src/nzok-lists/server/ListDownloads.h"
#include "Src/nzok-lists/windows/NZOKFilesUpdaterForm.h"
#include "Tests/Peers/updates/UpdateServer.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTextEdit>

namespace {

// A folder with lists, and a server of the maker that offers others.
class FundUpdates : public TOpenPharmacyTest {
protected:
    FundUpdates()
    {
        GetChainHttpFolderURL.Write(Server.Address());
        Options->SetUseNZOKUpdateBackupConfirmation(false);
        Options->SetDatabaseFolder(QFileInfo(Pharmacy.Path()).path());
        Options->SetUseLocalIfServer(true);
        Options->SetBackupDir(Folder.filePath("backup"));
        General.SetAutoUpdateSulfanylUreaProducrsList(false);
    }

    QString Written(const QString& Name, const QString& Text)
    {
        const QString FileName = Folder.filePath(Name);
        QDir().mkpath(QFileInfo(FileName).path());
        WriteFile(FileName, [&](QIODevice& File) { WriteAll(File, ToWin1251(Text)); });
        return FileName;
    }
    static QString Offer(const QString& Name, const QString& Date)
    {
        return "<update_file><file_name>" + Name + "</file_name><url>http://x/" + Name +
               "</url><fix_index>0</fix_index><update_date>" + Date + "</update_date></update_file>";
    }
    void Offers(const QString& Entries)
    {
        Server.Put("/nzok_updates/ANZOKUPDATES.ZIP",
                   TUpdateServer::Pack({{"ANZOKUPDATES1.XML", ToWin1251("<?xml?>" + Entries)}}));
    }
    // The names and states of all rows.
    static std::string Rows(QWidget& Form)
    {
        TDataSet& Files = *Find<TGrid>(Form, "dgrNZOKUpdateFileList")->DataSet();
        QStringList Texts;
        for (int Row = 0; Row < Files.RowCount(); ++Row)
            Texts +=
                Files.Value(Row, "FILE_NAME").toString() + ' ' + Files.Value(Row, "MUST_APPLY").toString();
        return Texts.join(", ").toStdString();
    }

    const QTemporaryDir Folder;
    TUpdateServer Server;
};

} // namespace

TEST_F(FundUpdates, AreListedInTheirOrderAndAppliedInOneGo)
{
    Change("UPDATE DISEASE SET IS_ACTIVE = 'F' WHERE MKB = 'I10'");
    Written("lists/MkbPharm-01-03-2031.niu", "I10|Хипертония|1\r\nEOF");
    Written("lists/Drug-MKB-01-03-2031.idl", "CF101|I10\r\nEOF");
    Written("lists/Drugs-Age-16-02-2031.dau", "CF101|0|0\r\nEOF");
    Written("lists/01022031.DDU", "x");
    Written("lists/1.ddu", "x");
    for (const auto& [Archive, Supplier] : {std::pair("less.zip", "Друг"), {"more.zip", "Търговец"}})
        ASSERT_TRUE(PackArchive(Written("Stickers-01-03-2031.ddu", QString("1|%1|SA\r\nEOF").arg(Supplier)),
                                Folder.filePath(QString("lists/") + Archive)));
    const QString Damaged = Folder.filePath("lists/cut.zip");
    ASSERT_TRUE(PackArchive(Written("Drug-MKB-16-03-2031.idl", "CF101|I10\r\nEOF"), Damaged));
    const QByteArray Bytes = ReadFile(Damaged).replace("I10", "I11");
    WriteFile(Damaged, [&](QIODevice& File) { WriteAll(File, Bytes); });

    Answers.Click("OK"); // names the files that can't be read
    TNZOKFilesUpdaterForm Form;
    Form.SetFolder(Folder.filePath("lists"));
    EXPECT_TRUE(Answers.Last().find("1.ddu: Невалидно име на актуализационен файл!") != std::string::npos);
    EXPECT_TRUE(Answers.Last().find("cut.zip") != std::string::npos);
    EXPECT_EQ(Rows(Form), "01022031.DDU N, Drugs-Age-16-02-2031.dau N, Drug-MKB-01-03-2031.idl N, "
                          "MkbPharm-01-03-2031.niu N, Stickers-01-03-2031.ddu Z");

    for (const char* Unreadable : {"01022031.DDU", "1.ddu", "cut.zip"})
        QFile::remove(Folder.filePath("lists/") + Unreadable);
    Form.SetFolder(Folder.filePath("lists"));
    Answers.Click("Yes");
    Answers.Click("acClose"); // closes the log
    RunAction(Form, "acApply");
    EXPECT_EQ(Rows(Form), "Drugs-Age-16-02-2031.dau O, Drug-MKB-01-03-2031.idl O, MkbPharm-01-03-2031.niu O, "
                          "Stickers-01-03-2031.ddu D");
    EXPECT_EQ(There("SELECT IS_ACTIVE FROM DISEASE WHERE MKB = 'I10'"), "T");
    EXPECT_EQ(RowsOf("SUPPLIER WHERE NAME = 'Търговец'"), 1);
}

TEST_F(FundUpdates, StopAtTheFirstFaultyFileAndKeepWhatCameBefore)
{
    Written("lists/Drug-MKB-01-03-2031.idl", "CF101|I10\r\nEOF");
    Written("lists/MkbPharm-01-03-2031.niu", "I10|Хипертония");
    TNZOKFilesUpdaterForm Form;
    Form.SetFolder(Folder.filePath("lists"));
    QString Log;
    Answers.Click("Yes");
    Answers.Do([&](TForm& Process) {
        Log = Find<QTextEdit>(Process, "reLog")->toPlainText();
        Process.close();
    });
    RunAction(Form, "acApply");
    EXPECT_TRUE(Log.contains("Актуализирани са 1 записа.")) << Log.toStdString();
    EXPECT_TRUE(Log.trimmed().endsWith("различен от 3.")) << Log.toStdString();
    EXPECT_EQ(Rows(Form), "Drug-MKB-01-03-2031.idl O, MkbPharm-01-03-2031.niu N");
    EXPECT_EQ(QDir(Folder.filePath("backup")).entryList({"nzok_update_01-03-2031_*.gbk"}).size(), 1);
}

TEST_F(FundUpdates, ComeFromTheMakersServerWhenTheyAreDue)
{
    WriteEnvVar("NZOKLastUpdateDisease", QDate(2031, 3, 1).startOfDay());
    Offers(Offer("MkbPharm-01-03-2031.niu", "01.03.2031") + Offer("Drug-MKB-01-03-2031.idl", "01.03.2031"));
    Server.Put("/nzok_updates/Drug-MKB-01-03-2031.idl", "CF101|I10\r\nEOF");
    TNZOKFilesUpdaterForm Form;
    RunAction(Form, "acFromInternet");
    EXPECT_EQ(Rows(Form), "Drug-MKB-01-03-2031.idl N");

    const auto Refusal = [&](TUpdateServer::EFault Fault = TUpdateServer::EFault::None) {
        Server.Fault = Fault;
        Answers.Click("OK");
        RunAction(Form, "acFromInternet");
        EXPECT_EQ(Rows(Form), "Drug-MKB-01-03-2031.idl N"); // the row is unchanged
        return Answers.Last();
    };
    EXPECT_EQ(Refusal(TUpdateServer::EFault::ChangedByte),
              "Файлът ANZOKUPDATES.ZIP пристигна повреден и не е използван. Опитайте отново.");
    EXPECT_EQ(Refusal(TUpdateServer::EFault::Cut),
              "Грешка при сваляне на списъка с актуализационни файлове!");
    EXPECT_EQ(Refusal(TUpdateServer::EFault::Missing),
              "Грешка при сваляне на списъка с актуализационни файлове!");
    Offers(Offer("..\\Drug-MKB-01-03-2031.idl", "01.03.2031"));
    EXPECT_TRUE(Refusal().find("недопустимо име") != std::string::npos);
    Offers(Offer("Drug-MKB-01-03-2031.idl", "01.03.2031").chopped(5));
    EXPECT_EQ(Refusal(), "Списъкът с актуализации е непълен.");
    Offers(Offer("MkbPharm-01-03-2031.niu", "01.03.2031"));
    EXPECT_EQ(Refusal(), "Няма неприложени актуализационни файлове!");
}

TEST_F(FundUpdates, BringAHalfMonthsNamesWhenItsReportNeedsThem)
{
    Change("DELETE FROM NHIF_ART_NZOK_NAME_HIST");
    const QDate Today = QDate::currentDate();
    const QDate Listed = There("SELECT FIRST 1 P.START_DATE FROM NHIF_PERIOD P WHERE EXISTS (SELECT 1 FROM "
                               "NHIF_ART_NZOK_HIST H WHERE H.NHIF_PERIOD_ID = P.ID) ORDER BY 1 DESC")
                             .toDate();
    const QString Name = "DrugsNew-" + Listed.toString("dd-MM-yyyy") + ".NDU";
    const QString Archive = "Update-dorodo-" + Listed.toString("dd-MM-yyyy") + ".zip";
    Answers.Click("OK");
    Answers.Choose({});
    EXPECT_FALSE(EnsureNZOKArticleUpdateForPeriod(Today));
    ASSERT_TRUE(PackArchive(
        Written(Name, "C08|амлодипин|CF101|Корвизанта|В|5 мг|х 30|30|Таблетка||1|0|1|0|1|0|0|1|1|0\r\nEOF"),
        Folder.filePath(Archive)));
    const QByteArray Whole = ReadFile(Folder.filePath(Archive));
    QByteArray Damaged = Whole;
    Damaged[30 + Name.size() + 36] ^= 64; // in the list, behind its header and name: "F08" for "C08"
    WriteFile(Folder.filePath(Archive), [&](QIODevice& File) { WriteAll(File, Damaged); });
    Answers.Click("OK");
    Answers.Choose({Folder.filePath(Archive)});
    Answers.Click("OK", "Грешка при разархивиране");
    EXPECT_FALSE(EnsureNZOKArticleUpdateForPeriod(Today)) << "by a damaged file";
    Server.Put("/nzok_updates/" + Archive, Whole);
    EXPECT_TRUE(EnsureNZOKArticleUpdateForPeriod(Today));
    Server.Fault = TUpdateServer::EFault::Missing;
    EXPECT_TRUE(EnsureNZOKArticleUpdateForPeriod(Today));
}

TEST_F(FundUpdates, AreOfferedAfterTheStartWhenNoWindowIsOpen)
{
    Offers(Offer("Drug-MKB-01-03-2031.idl", "01.03.2031"));
    ConnectFundLists();
    TForm Busy("Продажба");
    Busy.show();
    Services.CheckFundUpdates();
    QTest::qWait(1000);
    EXPECT_EQ(Answers.Seen().size(), 0);
    Busy.close();
    Answers.Click("No");
    EXPECT_TRUE(QTest::qWaitFor([&] { return !Answers.Seen().isEmpty(); }, 5000));
    EXPECT_TRUE(Answers.Last().starts_with("Съществуват неприложени актуализационни файлове по НЗОК!"));

    Offers("");
    Services.CheckFundUpdates();
    QTest::qWait(500);
    EXPECT_EQ(Answers.Seen().size(), 1);
}

TEST_F(FundUpdates, BringCodesAndNotesThatStandBesideTheLists)
{
    const auto Put = [&](const char* Pack, const QString& Name, const QString& Text) {
        Server.Put(QString("/nzok_updates/") + Pack, TUpdateServer::Pack({{Name, ToWin1251(Text)}}));
    };
    Put("SU_ARTS.ZIP", "SU_ARTS.XML", "<su_article>AF112</su_article>\r\n<su_article>AF373</su_article>");
    Put("NZOKXLS.ZIP", "NZOKXLS.XML",
        "<ROW><NZOK_CODE>AF112</NZOK_CODE><INFO_TEXT> </INFO_TEXT></ROW>"
        "<ROW><NZOK_CODE>AF37399</NZOK_CODE><INFO_TEXT>По протокол</INFO_TEXT></ROW>");
    DownloadNHIFSUGroupList();
    DownloadNHIFXlsInfo();
    EXPECT_EQ(There("SELECT LIST(NZOK_CODE) FROM NHIF_SU_GROUP").toString(), "AF112,AF373");
    const char Notes[] = "SELECT LIST(ID || NZOK_CODE || INFO_TEXT) FROM NHIF_XLS_INFO";
    EXPECT_EQ(There(Notes).toString(), "2AF373По протокол");

    Put("NZOKXLS.ZIP", "NZOKXLS.XML", "<DATA></DATA>");
    EXPECT_REFUSAL(DownloadNHIFXlsInfo(), "Файлът не съдържа данни");
    EXPECT_EQ(There(Notes).toString(), "2AF373По протокол");
}

TEST_F(FundUpdates, ThatWereOfferedAreFetchedAndAppliedAtOnce)
{
    Offers(Offer("Drug-MKB-01-03-2031.idl", "01.03.2031"));
    Server.Put("/nzok_updates/Drug-MKB-01-03-2031.idl", "CF101|I10\r\nEOF");
    Answers.Click("Yes");
    Answers.Click("acClose"); // closes the log
    TNZOKFilesUpdaterForm Form(true);
    Form.show();
    EXPECT_TRUE(QTest::qWaitFor([&] { return Rows(Form) == "Drug-MKB-01-03-2031.idl O"; }, 10000));
    EXPECT_EQ(RowsOf("DRUG_DISEASE"), 1);
}

TEST_F(FundUpdates, OfSulfonylureasCanBeChangedByHand)
{
    const std::unique_ptr<TForm> List(NewSulfanylUreaProductsForm());
    const auto Codes = [&] { return There("SELECT LIST(NZOK_CODE) FROM NHIF_SU_GROUP").toString(); };
    Change("DELETE FROM NHIF_SU_GROUP");
    Answers.Do(Entering("af373"));
    RunAction(*List, "acAdd");
    Answers.Do(Entering("AF374"));
    RunAction(*List, "acAdd");
    Answers.Do(Entering("AF374")); // the code exists already
    RunAction(*List, "acAdd");
    EXPECT_EQ(Codes(), "AF373,AF374");
    Answers.Do(Entering("AF375"));
    RunAction(*List, "acEdit");
    EXPECT_EQ(Codes(), "AF373,AF375");
    Answers.Click("Yes");
    RunAction(*List, "acDelete");
    EXPECT_EQ(Codes(), "AF373");
}
