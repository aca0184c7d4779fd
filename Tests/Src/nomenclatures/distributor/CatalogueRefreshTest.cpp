#include "Src/nomenclatures/distributor/CatalogueRefresh.h"
#include "Platform/files/Files.h"
#include "Platform/grid/Grid.h"
#include "Platform/values/CodePages.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/ProgramClock.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/distributor/Catalogue.h"
#include "Src/nomenclatures/Nomenclatures.h"
#include "Tests/Folders.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

#include <gmock/gmock-matchers.h>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>

namespace {

const QMap<QString, QString> CatalogueFiles{
    {"VERMAKCust.XML",
     "<ROWDATA><ROW><ArticleID>7</ArticleID><CyrName>Аспирин & Ко</CyrName><NZOKCode></NZOKCode>"
     "<SalePrice>10.00</SalePrice><isDrug>True</isDrug><ProducerID>12</ProducerID>"
     "<ExpiryDate>31.12.2030</ExpiryDate><IsInZEMMYprogram>2</IsInZEMMYprogram></ROW>\r\n"
     "<ROW><ArticleID>8</ArticleID><NZOKCode>AB123</NZOKCode><NZOKSalePrice>5.5</NZOKSalePrice>"
     "<isDrug>true</isDrug></ROW><ROW><CyrName>без код</CyrName></ROW></ROWDATA>"},
    {"VERMAKASale.XML", "<ROW><DelTypeID>1</DelTypeID><ArticleID>7</ArticleID><Quantity>5</Quantity>"
                        "<PercentDisc>2.5</PercentDisc><Quantity2>10</Quantity2>"
                        "<RabatArticleName5> Крем </RabatArticleName5></ROW>"
                        "<ROW><DelTypeID>2</DelTypeID><ArticleID>7</ArticleID><Quantity>6</Quantity>"
                        "<RabatArticleName5>Крем</RabatArticleName5></ROW>"
                        "<ROW><ArticleID>8</ArticleID><Quantity5>9</Quantity5></ROW>"},
    {"ArticleTargetAction.XML", "7=4,5\r\n8=4\r\n9=\r\n"},
    {"OrvelProducer.XML", "<ROW><ID>12</ID><NAME>Вирел</NAME></ROW>"},
    {"TargetAction.XML", "<ROW><ID>4</ID><Name>Лято</Name><StartDate>01.06.2030</StartDate>"
                         "<isWebDenied>True</isWebDenied></ROW><ROW><ID>5</ID></ROW>"},
    {"TargetActionItem.XML", "<ROW><TargetActionID>4</TargetActionID><ProducerID>12</ProducerID></ROW>"
                             "<ROW><TargetActionID>4</TargetActionID><ArticleID>7</ArticleID></ROW>"},
    {"TargetActionRabat.XML", "<ROW><TargetActionID>4</TargetActionID><ArticleID>8</ArticleID></ROW>"}};

class CatalogueRefresh : public TOpenPharmacyTest {
protected:
    CatalogueRefresh()
    {
        QObject::connect(&Module.Events, &TDatabaseEvents::Happened,
                         [this](const QString& Name, int Count) { Heard += QStringList(Count, Name); });
        DownloadDistributorCatalogue = [this] {
            ++Downloads;
            EXPECT_FALSE(LockHolder(lkChainGoods).isEmpty());
            if (Downloads == 2)
                throw EError("Сървърът не отговаря.");
            Write(TAppOptions::ProgramFolder());
        };
    }
    ~CatalogueRefresh() override { DownloadDistributorCatalogue = {}; }

    void Write(const QString& Folder) const
    {
        for (const auto& [Name, Text] : Files.asKeyValueRange())
            WriteFile(QDir(Folder).filePath(Name), [&](QIODevice& File) { WriteAll(File, ToWin1251(Text)); });
    }

    static QString Failure(const QString& Picked = {})
    {
        try {
            RefreshDistributorCatalogue(Picked);
            return {};
        } catch (const EError& Error) {
            return Error.Message();
        }
    }

    // All eight tables of the catalogue as one text.
    QString Catalogue()
    {
        QString All;
        for (const char* Table :
             {"ARTICLE_ORVEL", "ACTION_ARTICLE_ORVEL", "ACTION_ARTICLE_ORVEL2", "ARTICLE_ORVEL_TARGETACTION",
              "PRODUCER_ORVEL", "ORVEL_TARGETACTION", "ORVEL_TARGETACTION_ITEM", "ORVEL_TARGETACTION_RABAT"})
            All += There(QString("SELECT COUNT(*) || ':' || COALESCE(SUM(CAST(ID AS INTEGER)), 0) FROM ") +
                         Table)
                       .toString() +
                   " ";
        return All.trimmed();
    }

    QMap<QString, QString> Files = CatalogueFiles;
    int Downloads = 0;
    QStringList Heard;
};

} // namespace

TEST_F(CatalogueRefresh, IsAnnouncedAndEndsHoweverItGoes)
{
    EXPECT_EQ(Failure(), "");
    EXPECT_EQ(There("SELECT NAME FROM ARTICLE_ORVEL WHERE ID = 7"), "Аспирин & Ко");
    EXPECT_EQ(Failure(), "Грешка при сваляне на номенклатурата!\r\nСървърът не отговаря.");
    EXPECT_TRUE(QTest::qWaitFor([this] { return Heard.count("VERMAK_END") == 2; }));
    EXPECT_EQ(Heard.count("VERMAK_START"), 2);
    EXPECT_EQ(LockHolder(lkChainGoods), "");
    EXPECT_FALSE(QFile::exists(QDir(TAppOptions::ProgramFolder()).filePath("VERMAKCust.XML")));
}

TEST_F(CatalogueRefresh, RunsOnOneWorkstation)
{
    TDatabase Other;
    Other.Connect(Pharmacy.Path());
    TTransaction Transaction(Other);
    CallProcedure(Transaction, "SP_LOCK_RESOURCE", {{"ARESOURCE_ID", lkChainGoods}});
    Transaction.Commit();
    EXPECT_TRUE(Failure().contains("от друг компютър"));
    Other.Disconnect();
    EXPECT_EQ(Failure(), "") << "a workstation that is gone stops nobody";
    DistributorChannelBusy = true;
    EXPECT_TRUE(Failure().contains("каналът за връзка се използва"));
    DistributorChannelBusy = false;
    EXPECT_EQ(Downloads, 1);
}

TEST_F(CatalogueRefresh, SevenFilesBecomeEightTables)
{
    Change("INSERT INTO SUPPLIER_CODE SELECT -1, 1, ID, '999999' FROM SUPPLIER WHERE STICKER = 'LA'");
    Change("INSERT INTO SUPPLIER_CODE SELECT -2, 1, ID, '7' FROM SUPPLIER WHERE STICKER = 'LA'");
    General.SetAutoDeleteSupplCodesToMissingOrvelArticles(true);
    General.SetArticleOrvelPriceAdditionalDiscount(5);
    ASSERT_EQ(Failure(), "");
    EXPECT_EQ(Catalogue(), "2:15 2:15 2:15 3:22 1:12 2:9 2:3 1:1");
    EXPECT_EQ(RowsOf("ARTICLE_ORVEL WHERE ID = 7 AND IS_DRUG = 'T' AND PRICE = 9.5 AND NZOK_PRICE IS NULL "
                     "AND NZOK_CODE IS NULL AND ZEMMY_TYPE = 2 AND EXPIRY_DATE = '2030-12-31'"),
              1);
    EXPECT_EQ(
        RowsOf("ARTICLE_ORVEL WHERE ID = 8 AND IS_DRUG = 'F' AND ZEMMY_TYPE = 0 AND NZOK_CODE = 'AB123'"), 1);
    EXPECT_EQ(RowsOf("ACTION_ARTICLE_ORVEL WHERE ID = 7 AND QUANTITY1 = 5 AND PERCENT_DISCOUNT1 = 2.5 "
                     "AND QUANTITY2 = 10 AND NZOK_QUANTITY1 = 6 AND NZOK_QUANTITY2 IS NULL"),
              1);
    EXPECT_EQ(RowsOf("ACTION_ARTICLE_ORVEL2 WHERE REBATE_ARTICLE_NAME5 = 'Крем'"), 1);
    EXPECT_EQ(RowsOf("ACTION_ARTICLE_ORVEL2 WHERE ID = 8 AND QUANTITY5 = 9 AND NZOK_QUANTITY5 = 9"), 1);
    EXPECT_EQ(RowsOf("ORVEL_TARGETACTION WHERE IS_WEB_DENIED = 1 AND START_DATE = '2030-06-01'"), 1);
    EXPECT_EQ(RowsOf("SUPPLIER_CODE WHERE ID IN (-1, -2)"), 1);
    EXPECT_EQ(DistributorCatalogueDate(), N18Date());
    EXPECT_FALSE(IsDistributorCatalogueDue());
}

TEST_F(CatalogueRefresh, OneBadValueChangesNothing)
{
    ASSERT_EQ(Failure(), "");
    Downloads = 10;
    const QString Before = Catalogue();
    const std::tuple<const char*, const char*, const char*> Faults[] = {
        {"TargetActionRabat.XML", "<ROW><Quantity>x</Quantity></ROW>", "цяло число"},
        {"VERMAKCust.XML", "<ROWDATA/>", "VERMAKCust.XML\" няма"},
        {"VERMAKCust.XML", "<ROW><ArticleID>7</ArticleID></ROW><ROW><ArticleID>7</ArticleID></ROW>",
         "актуализиране"}};
    for (const auto& [Name, Text, Reason] : Faults) {
        Files = CatalogueFiles;
        Files[Name] = Text;
        EXPECT_THAT(Failure().toStdString(), testing::HasSubstr(Reason));
        EXPECT_EQ(Catalogue(), Before) << Name;
    }
}

TEST_F(CatalogueRefresh, APickedFileStaysWhereItIs)
{
    const QTemporaryDir Folder;
    Write(Folder.path());
    const std::unique_ptr<TForm> Window(NewDistributorCatalogueForm());
    Window->show();
    Answers.Choose({Folder.filePath("VERMAKCust.XML")});
    RunAction(*Window, "acActualizationFromFile");
    EXPECT_EQ(Find<TGrid>(*Window, "dgrArticleOrvel")->DataSet()->RowCount(), 2);
    EXPECT_TRUE(QFile::exists(Folder.filePath("VERMAKCust.XML")));
    EXPECT_EQ(Downloads, 0);
}

TEST_F(CatalogueRefresh, TheSampleFilesAreWhole)
{
    const QTemporaryDir Folder;
    ASSERT_EQ(QProcess::execute(SourcePath("Database/sample/chain/make"), {Folder.path()}), 0);
    ReplaceDistributorCatalogue(ReadCatalogueFiles(Folder.path()));
    EXPECT_EQ(RowsOf("ARTICLE_ORVEL"), 122);
    EXPECT_EQ(RowsOf("ORVEL_TARGETACTION_ITEM"), 4);
}

TEST_F(CatalogueRefresh, TheMinistrysPricesStartFromHis)
{
    Files["VERMAKCust.XML"] = "<ROW><ArticleID>7</ArticleID><BasePrice>12.5</BasePrice></ROW>";
    ASSERT_EQ(Failure(), "");
    Change("UPDATE ARTICLE SET BASE_PRICE = 1, IS_MINISTRY_PRICE = CASE ID WHEN 1 THEN 'T' ELSE 'F' END");
    for (const char* Code : {"1, ID, '7'", "2, ID, '7'", "3, ID, 'А-7'"})
        Change(QString("INSERT INTO SUPPLIER_CODE SELECT -ID - 10 * %1 FROM SUPPLIER WHERE STICKER = 'LA'")
                   .arg(QString(Code).left(1) + ", " + Code));
    UseMinistryPricing.Write(true);
    const std::unique_ptr<TForm> Window(NewDistributorCatalogueForm());
    Window->show();
    RunAction(*Window, "acFixBasePrices");
    EXPECT_EQ(There("SELECT LIST(ID || ':' || BASE_PRICE) FROM ARTICLE WHERE BASE_PRICE <> 1"), "1:12.5000");
}
