#include "Src/data-import/DataImport.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/files/Archives.h"
#include "Src/core/named-settings/NamedSettings.h"
#include "Src/core/workstation/AppOptions.h"
#include "Tests/Folders.h"
#include "Tests/Peers/updates/UpdateServer.h"
#include "Tests/Support/OpenPharmacy.h"
#include "Tests/Support/Windows.h"

#include <QDir>
#include <QListWidget>
#include <QTemporaryDir>

namespace {

// A pharmacy that takes over a copy of the files in Database/sample/other-program.
class DataImport : public TOpenPharmacyTest {
protected:
    DataImport()
    {
        const QDir Sample(SourcePath("Database/sample/other-program/texts"));
        for (const QString& Name : Sample.entryList(QDir::Files))
            QFile::copy(Sample.filePath(Name), Texts.filePath(Name));
        AppOptions->SetDatabaseFolder(QFileInfo(Pharmacy.Path()).path());
        AppOptions->SetUseLocalIfServer(true);
        Pharmacy.Database().Disconnect(); // the import needs the database for itself
    }
    ~DataImport() override { Pharmacy.Database().ConnectLike(DM->MainDatabase); }

    void EnterCode(const QString& Code) { Answers.Do(Entering(Code)); }

    void ChooseProgram(int Program)
    {
        Answers.Do([Program](TForm& Form) {
            Find<QListWidget>(Form, "lstItems")->setCurrentRow(Program);
            Form.CloseWith(mrOk);
        });
    }

    void AllowAll()
    {
        Answers.Click("Yes"); // agrees that all present data go
        Answers.Click("Yes"); // agrees to a backup first
        Answers.Choose({Pharmacy.Path() + ".before"});
        Answers.Click("OK"); // the import is done
    }

    void ChooseTexts()
    {
        EnterCode("vb7klmq2xrt9wnpc4z"); // the case of the letters doesn't matter
        ChooseProgram(1);
        Answers.Choose({Texts.path()});
    }

    void ImportTexts()
    {
        ChooseTexts();
        Answers.Click("Yes"); // goes on, though a doctor's row is too short
        AllowAll();
        Answers.Click("No"); // keeps the present lists of the fund
        ASSERT_TRUE(ImportFromOtherProgram());
    }

    void Edit(const QString& Name, const QByteArray& From, const QByteArray& To)
    {
        QByteArray Content = ReadFile(Texts.filePath(Name));
        ASSERT_TRUE(Content.contains(From));
        WriteFile(Texts.filePath(Name), [&](QIODevice& File) { File.write(Content.replace(From, To)); });
    }

    static int Count(const QString& From) { return GetQueryValue("SELECT COUNT(*) FROM " + From).toInt(); }

    // The stock by articles and lots, in words that don't depend on the lots' IDs.
    static QString Stock()
    {
        return GetQueryValue(R"(
            SELECT LIST(LINE)
            FROM (SELECT L.ARTICLEID || ':' || D.DEL_TYPE_ID || ':' || SUM(L.QUANTITY_LEFT) || ':' || MIN(L.SALE_PRICE) LINE
                  FROM DELIVERY_ITEM L
                  JOIN DELIVERY D ON D.ID = L.DELIVERY_ID
                  WHERE L.QUANTITY_LEFT > 0
                  GROUP BY L.ARTICLEID, D.DEL_TYPE_ID
                  ORDER BY 1))")
            .toString();
    }

    QTemporaryDir Texts;
};

} // namespace

TEST_F(DataImport, TakesOverGoodsPeopleStockAndPastSales)
{
    ImportTexts();
    EXPECT_TRUE(Answers.Seen().join('\n').contains("Лекари"));

    EXPECT_EQ(Count("ARTICLE"), 31) << "30, and a copy for the code that no article had";
    EXPECT_EQ(Count("ARTICLE WHERE BARCODE1 = '3800000000019'"), 1) << "the first one keeps it";
    EXPECT_EQ(Count("ARTICLE_NZOK"), 9);
    EXPECT_EQ(Count("MEASURE WHERE ARTICLE_ID = 1"), 2);
    EXPECT_EQ(GetQueryValue("SELECT FACTOR FROM MEASURE WHERE ARTICLE_ID = 1 AND IS_ATOMIC = 'T'"), 20);
    EXPECT_EQ(Count("SHELF WHERE NAME = 'А-1' OR NAME = 'Общ'"), 2);
    EXPECT_EQ(Count("SUPPLIER WHERE STICKER = 'LA' AND NAME STARTING WITH 'Кварнел'"), 1);
    EXPECT_EQ(Count("SUPPLIER_CODE WHERE SUPPLIER_CODE = '1001'"), 1) << "without the letter of the store";
    EXPECT_EQ(Count("SUPPLIER_CODE"), 31);

    EXPECT_EQ(Count("SALE WHERE SALE_TYPE_ID = 2"), 8);
    EXPECT_EQ(
        Count("PRESCRIPTION WHERE PRESCRIPTION_TYPE_ID = 6 AND PART_ID = 2 AND PRESCRIPTION_PERIOD = 45"), 1);
    EXPECT_EQ(Count("SALE S JOIN PATIENT_EU_INFO E ON E.ID = S.CUSTOMER_ID WHERE E.LAST_NAME = 'Meier'"), 1);
    EXPECT_EQ(Count("SALE WHERE SALE_TYPE_ID = 1 AND ID NOT IN (SELECT ID FROM DRUG_SALE)"), 20);
    EXPECT_EQ(Count("DRUG_SALE"), 8);
    EXPECT_EQ(Count("DOCTOR WHERE UIN = '0100000001' AND NAME = 'Д-р Стоева'"), 2) << "at two practices";
    EXPECT_EQ(GetQueryValue("SELECT SUM(QUANTITY_LEFT) FROM DELIVERY_ITEM WHERE ARTICLEID = 1"), 60);

    ChangeDatabase(
        {}, [] { ExecSQL("INSERT INTO SESPA_CODE (ARTICLE_ID, SESPA_PLS_DRUG_ID) VALUES (1, 'D1')"); });
    EXPECT_GT(Count("SESPA_LINE WHERE SOURCE = 1"), 0);
    EXPECT_EQ(Count("SESPA_LINE WHERE SOURCE = 1 AND IS_OURS = 'T'"), 0)
        << "the drug agency knows of it already";

    const QString First = Stock();
    const int Erased = GetQueryValue("SELECT MAX(ID) FROM CUSTOMER").toInt();
    ChangeDatabase({}, [&] {
        ExecSQL(R"(INSERT INTO GDPR_EVENT (ID, CUSTOMER_ID, ACTION_TYPE)
                   VALUES (NEXT VALUE FOR GDPR_EVENT_ID, :ID, 3))",
                {{"ID", Erased}});
    });
    Edit("MCS_2026_Sell_Free.txt", "10:20\t\t10\t", "10:20\t\t-10\t");
    ImportTexts();
    EXPECT_EQ(Stock(), First) << "a second run gives the same";
    EXPECT_EQ(GetQueryValue(R"(SELECT SUM(I.GIVEN_QUANTITY)
                               FROM SALE_ITEM I
                               JOIN SALE S ON S.ID = I.SALE_ID
                               WHERE S.DOCUMENT_NO = 120)"),
              0)
        << "10 were sold, and 10 came back";
    EXPECT_EQ(Count("SALE S JOIN PATIENT_EU_INFO E ON E.ID = S.CUSTOMER_ID WHERE E.LAST_NAME = 'Meier'"), 1);
    EXPECT_EQ(Count(QString("GDPR_EVENT WHERE ACTION_TYPE = 3 AND CUSTOMER_ID = %1").arg(Erased)), 1);
    EXPECT_EQ(Count(QString("CUSTOMER WHERE ID BETWEEN 2 AND %1").arg(Erased)), 0)
        << "nobody passes for who was erased";
}

TEST_F(DataImport, ChangesNothingUnlessAllOfItIsGood)
{
    const int Sales = Count("SALE"), Articles = Count("ARTICLE");
    EnterCode("друг");
    EXPECT_REFUSAL(ImportFromOtherProgram(), "Неправилна парола");

    const auto Refused = [&](const char* Text) {
        ChooseTexts();
        try {
            ImportFromOtherProgram();
            ADD_FAILURE() << "nobody refused " << Text;
        } catch (const EError& Error) {
            EXPECT_TRUE(Error.Message().contains(Text)) << Error.Message().toStdString();
        }
        EXPECT_EQ(std::pair(Count("SALE"), Count("ARTICLE")), std::pair(Sales, Articles)) << Text;
    };
    Edit("MCS_2026_NHIF_avl.txt", "28\tN28", "88\tN28"); // the last row of the last file
    Refused("Няма стока с номер 88");
    Edit("MCS_2026_NHIF_avl.txt", "88\tN28", "28\tN28");
    Edit("MCS_2026_Sell_Free.txt", "20250501", "20251301");
    Refused("Липсва дата");
    Edit("MCS_2026_Sell_Free.txt", "20251301", "20250501");
    Edit("Articles.txt", "\t", ",");
    Refused("Стоки");
    Edit("Articles.txt", ",", "\t");
    const QByteArray Eight = ReadFile(Texts.filePath("Articles.txt"));
    WriteFile(Texts.filePath("Articles.txt"),
              [&](QIODevice& File) { File.write(FromWin1251(Eight).toUtf8()); });
    Refused("UTF-8");
    WriteFile(Texts.filePath("Articles.txt"), [&](QIODevice& File) { File.write(Eight); });

    Edit("MCS_2026_NHIF_avl.txt", "28\tN28", "28\tN28\t\t0\t0\t-3\r\n28\tN28");
    ChooseTexts();
    Answers.Click("No"); // refuses to leave out stock below 0
    EXPECT_FALSE(ImportFromOtherProgram());
    EXPECT_TRUE(Answers.Seen().last().contains("Стока с номер 28 има отрицателна наличност."));

    const QString Folder = AppOptions->DatabaseFolder();
    AppOptions->SetDatabaseFolder("d:\\2130");
    EXPECT_REFUSAL(ImportFromOtherProgram(), "Импортът не може да бъде извършен върху");
    AppOptions->SetDatabaseFolder(Folder);
    General.WorkingMode.SetUseVirelan(true);
    EXPECT_REFUSAL(ImportFromOtherProgram(), "номенклатурите ѝ са на централния сървър");
    General.WorkingMode.SetUseVirelan(false);
    TDatabase Other;
    Other.ConnectLike(DM->MainDatabase);
    EnterCode("Vb7kLmQ2xRt9WnPc4Z");
    EXPECT_REFUSAL(ImportFromOtherProgram(), "С базата данни работят и други програми")
        << "somebody else is at work";
}

TEST_F(DataImport, TheExportModuleOfTheOtherProgramGivesTheSameStock)
{
    const QTemporaryDir Folder;
    const QString Module = Folder.filePath("alko_idf_generator"), Archive = Folder.filePath("module.zip");
    WriteFile(Module, [](QIODevice& File) {
        File.write("#!/bin/sh\n[ \"$2\" = Rodev_Sklad ] || exit 1\ncp \"" +
                   SourcePath("Database/sample/other-program/exported/").toUtf8() +
                   "\"* \"$6\"\nsed -i 's|<R ID=\"2\".*|&&|' \"$6suppliers.xdf\"\n"); // one is there twice
    });
    QFile(Module).setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    ASSERT_TRUE(PackArchive(Module, Archive));
    TUpdateServer Server;
    Server.Put("/x/updates/export/alko_idf_generator_install.zip", ReadFile(Archive));
    GetChainHttpFolderURL.Write(Server.Address());

    const auto ChooseModule = [this](const char* Alias) {
        EnterCode("Vb7kLmQ2xRt9WnPc4Z");
        ChooseProgram(0);
        EnterCode(Alias);
    };
    ChooseModule("Unknown");
    EXPECT_REFUSAL(ImportFromOtherProgram(), "Грешка при експортирането на данни");
    Server.Fault = TUpdateServer::EFault::ChangedByte;
    ChooseModule("Rodev_Sklad");
    EXPECT_REFUSAL(ImportFromOtherProgram(), "Грешка при актуализирането на модулите")
        << "nothing runs that nobody vouches for";
    Server.Fault = TUpdateServer::EFault::None;

    ChooseModule("Rodev_Sklad");
    Answers.Click("Yes"); // goes on, though an article has no number
    AllowAll();
    ASSERT_TRUE(ImportFromOtherProgram());
    EXPECT_TRUE(Answers.Seen().last().contains("Импорт доставчици")) << "what can't be stored is told";
    EXPECT_EQ(Count("ARTICLE"), 30);
    EXPECT_EQ(Count("ARTICLE_GROUP WHERE ID > 0"), 1) << "letter case doesn't matter";
    const QString FromModule = Stock();
    ImportTexts();
    EXPECT_EQ(Stock(), FromModule);
    QDir(TAppOptions::ProgramFolder() + "/RodevImport").removeRecursively();
}
