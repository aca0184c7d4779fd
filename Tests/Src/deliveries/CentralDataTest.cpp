#include "Src/deliveries/central-data/AutoDelImpDataConfirmForm.h"
#include "Src/deliveries/central-data/CentralDataImporter.h"
#include "Src/deliveries/central-data/ImportCentralDataForm.h"
#include "Src/deliveries/suppliers/SupplierCodes.h"

#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/files/Archives.h"
#include "Tests/Folders.h"
#include "Tests/Src/deliveries/Goods.h"
#include "Tests/Src/deliveries/Windows.h"
#include "Tests/Support/Workbook.h"

#include <QDir>
#include <QProcess>
#include <QTemporaryDir>

using testing::HasSubstr;

namespace {

class CentralData : public TGoodsTest {
protected:
    CentralData()
    {
        AppOptions->SetUseRecoveryCheck(false);
        General.SetAD_PRICE_SOURCE(1); // the prices of the package must hold all the same
        General.Save();
        qputenv("TMPDIR", Outside.path().toUtf8());
    }
    ~CentralData() override { qunsetenv("TMPDIR"); }

    // A line of the other pharmacy, with its own name for the article and its own number of units in a pack.
    static QString Line(int SourceID, int Factor, int Quantity, const QString& Name, const QString& More = {})
    {
        return QString("<ARTICLE_ID>%1</ARTICLE_ID><ATOMIC_FACTOR>%2</ATOMIC_FACTOR>"
                       "<DELIVERY_ITEM_QUANTITY_LEFT>%3</DELIVERY_ITEM_QUANTITY_LEFT>"
                       "<ARTICLE_CYR_NAME>%4</ARTICLE_CYR_NAME><ARTICLE_GROUP_ID>61</ARTICLE_GROUP_ID>"
                       "<PRODUCER_ID>71</PRODUCER_ID><SHELF_ID>52</SHELF_ID>"
                       "<DELIVERY_ITEM_SUPPL_UNIT_PRICE>8</DELIVERY_ITEM_SUPPL_UNIT_PRICE>"
                       "<DELIVERY_ITEM_BUY_PRICE>9.6</DELIVERY_ITEM_BUY_PRICE>"
                       "<DELIVERY_ITEM_SALE_PRICE>12.3</DELIVERY_ITEM_SALE_PRICE><PARCEL_NO>C%1</PARCEL_NO>"
                       "<ATOMIC_MEASURE_NAME>таблетка</ATOMIC_MEASURE_NAME>"
                       "<DELIVERY_ITEM_STICKER>SA</DELIVERY_ITEM_STICKER>%5\r\n")
            .arg(SourceID)
            .arg(Factor)
            .arg(Quantity)
            .arg(Name, More);
    }

    void Put(const QString& Name, const QString& Text) const
    {
        WriteFile(Folder.filePath(Name), [&](QIODevice& File) {
            WriteAll(File, ToWin1251("<?xml version=1.0 encoding=win1251>\r\n<Document>\r\n" + Text +
                                     "</Document>\r\n"));
        });
    }

    QString Pack() const
    {
        const QString Package = Outside.filePath("A.eqf");
        QFile::remove(Package);
        EXPECT_EQ(QProcess::execute("7zz", {"a", "-bso0", "-bsp0", Package, Folder.filePath("*")}), 0);
        return Package;
    }

    int Item(int Import)
    {
        return There("SELECT MIN(ID) FROM IMPORT_DATA_ITEM WHERE IMPORT_DATA_ID = " + QString::number(Import))
            .toInt();
    }

    void ExpectFinish()
    {
        Answers.CloseWith(mrCancel);
        Answers.CloseWith(mrCancel);
        Answers.Click("OK");
    }

    QTemporaryDir Folder, Outside;
};

} // namespace

TEST_F(CentralData, QuantitiesAreConvertedBetweenTheMeasuresOfTwoPharmacies)
{
    const std::tuple<int, int, int, int, bool> Cases[] = {
        // units in a pack there and here, quantity there and here, whether it was rounded
        {10, 10, 25, 25, false}, {10, 20, 25, 50, false}, {30, 10, 90, 30, false}, {30, 10, 91, 31, true},
        {1, 10, 3, 30, false},   {10, 1, 25, 3, true},    {28, 30, 56, 60, false}, {28, 30, 57, 90, true}};
    for (const auto& [There, Here, Quantity, Expected, IsRounded] : Cases) {
        TSourceArticle Source;
        Source.AtomicFactor = There;
        Source.Quantity = Quantity;
        EXPECT_EQ(ConvertCentralQuantity(Source, Here), Expected) << There << ' ' << Here;
        EXPECT_EQ(Source.IsRounded, IsRounded) << There << ' ' << Here;
    }
    TSourceArticle Unknown;
    EXPECT_REFUSAL(ConvertCentralQuantity(Unknown, 1), "Липсват данни за атомарна мярка за стока");
}

TEST_F(CentralData, FilesAreToldByTheirNamesAlone)
{
    const TCentralFile Drugs =
        DescribeCentralFile("artdrqnt_B(45)[sfno]123456789012[-sfno][sfdate]05012026[-sfdate].aqf");
    EXPECT_EQ(Drugs.Kind, dkNZOK);
    EXPECT_EQ(Drugs.InvoiceNo, "0000000045");
    EXPECT_EQ(Drugs.SpecialFormNo, "3456789012");
    EXPECT_EQ(Drugs.SpecialFormDate, QDate(2026, 1, 5));
    EXPECT_EQ(DescribeCentralFile("artqnt_Central_S(1).aqf").Kind, dkFreeSale);
    EXPECT_FALSE(DescribeCentralFile("artqnt_S.aqf").Kind);
    EXPECT_EQ(DescribeCentralFile("artqnt_S().aqf").InvoiceNo, "");
}

TEST_F(CentralData, APackageBecomesADelivery)
{
    Put("artqnt_S(0000000777).aqf",
        Line(5001, 30, 91, Tablets.CYR_NAME().toUpper()) + Line(5001, 30, 30, "Друго име") +
            Line(5002, 1, 4, "Непознат", "<ARTICLE_BARCODE2>" + Syrup.BARCODE1() + "</ARTICLE_BARCODE2>") +
            Line(5003, 1, 7, "Няма такава"));
    const int Import = ImportPackage(Pack());
    const int Before = GetArticleQuantityLeft(Tablets.ID(), dkFreeSale);
    Answers.Do([&](TForm& Form) {
        TDataSet& Lines = GridRows(Form, "dgrDeliveryItems");
        EXPECT_EQ(Lines.Value(1, "ARTICLE_NAME"), Tablets.CYR_NAME()) << "found once, known for the file";
        EXPECT_EQ(Lines.Value(0, "QUANTITY"), 3.1);
        Answers.Click("OK");
        RunAction(Form, "acImport");
        EXPECT_THAT(Answers.Last(), HasSubstr("позиции без съответствие"));
        EXPECT_EQ(Lines.Row(), 3);
        RunAction(Form, "acMarkForDeletion");
        ExpectFinish();
        RunAction(Form, "acImport");
    });
    EXPECT_TRUE(ImportDeliveryItem(Item(Import)));
    EXPECT_EQ(GetArticleQuantityLeft(Tablets.ID(), dkFreeSale), Before + 41);
    EXPECT_EQ(
        There(R"(SELECT LIST(L.QUANTITY || ' ' || L.SALE_PRICE || ' ' || L.BUY_PRICE || ' ' || L.STICKER)
                 FROM DELIVERY D JOIN DELIVERY_ITEM L ON L.DELIVERY_ID = D.ID
                 JOIN IMPORT_DATA_ITEM I ON I.DELIVERY_ID = D.ID AND I.IS_IMPORTED = 'T'
                 WHERE D.INVOICE_NO = '0000000777')"),
        "31 12.3000 9.6000 SA,10 12.3000 9.6000 SA,4 12.3000 9.6000 SA");
    EXPECT_EQ(
        There(
            "SELECT LIST(IMP_QUANTITY || '/' || IMP_ATOMIC_FACTOR || ' ' || QUANTITY || '/' || ATOMIC_FACTOR) FROM IMPORT_QUANTITY_COR"),
        "91/30 31/10");
}

// A package doesn't say from which pharmacy it is, and each pharmacy has its own article numbers.
TEST_F(CentralData, ANumberAloneIsOnlyAGuess)
{
    LinkSupplierCode(GetCentralImportSupplierId(), Tablets.ID(), "5001");
    Put("artqnt_S(0000000777).aqf", Line(5001, 1, 4, Syrup.CYR_NAME()));
    Put("artqnt_S(0000000778).aqf", Line(5001, 10, 7, "Под друго име"));
    const int Import = ImportPackage(Pack());
    const auto Receive = [&](int Item, const std::function<void(TForm&)>& Work) {
        Answers.Do(Work);
        return ImportDeliveryItem(Item);
    };
    EXPECT_FALSE(Receive(Item(Import), [&](TForm& Form) {
        EXPECT_EQ(GridRows(Form, "dgrDeliveryItems")["ARTICLE_ID"].AsInteger(), Syrup.ID())
            << "its name tells";
        Form.CloseWith(mrCancel);
    }));
    EXPECT_TRUE(Receive(Item(Import) + 1, [&](TForm& Form) {
        EXPECT_EQ(GridRows(Form, "dgrDeliveryItems")["ARTICLE_ID"].AsInteger(), Tablets.ID());
        Answers.Click("No");
        RunAction(Form, "acImport");
        EXPECT_THAT(Answers.Last(), HasSubstr(("Под друго име -> " + Tablets.CYR_NAME()).toStdString()));
        EXPECT_TRUE(Form.isVisible());
        Answers.Click("Yes");
        ExpectFinish();
        RunAction(Form, "acImport");
    }));
}

TEST_F(CentralData, WhatCantBeCountedIsNotLinked)
{
    Put("artqnt_S(0000000777).aqf", Line(5003, 0, 7, "Няма такава"));
    const int Import = ImportPackage(Pack());
    Answers.Do([&](TForm& Form) {
        Answers.Do([&](TForm& Lookup) {
            EXPECT_TRUE(GridRows(Lookup).Locate("ID", Tablets.ID()));
            Lookup.CloseWith(mrOk);
        });
        Answers.Click("OK");
        RunAction(Form, "acGetArticle");
        EXPECT_THAT(Answers.Last(), HasSubstr("Липсват данни за атомарна мярка"));
        EXPECT_EQ(GridRows(Form, "dgrDeliveryItems")["ARTICLE_ID"].AsInteger(), -1);
        Form.CloseWith(mrCancel);
    });
    ImportDeliveryItem(Item(Import));
    EXPECT_EQ(RowsOf("SUPPLIER_CODE WHERE SUPPLIER_CODE = '5003'"), 0)
        << "or the file would never open again";
}

TEST_F(CentralData, AnArticleIsMadeOnceForAllItsLotsAndReceivedByOneWorkstation)
{
    General.SetIsAllowedToAssignSuppCodeToMoreThenOneArticle(true);
    General.Save();
    Put("artqnt_S(0000000777).aqf", Line(5003, 10, 7, "Няма такава") + Line(5003, 10, 9, "Няма такава"));
    const int Import = ImportPackage(Pack());
    const int Deliveries = RowsOf("DELIVERY");
    Answers.Do([&](TForm& Form) {
        Answers.Click("OK");
        RunAction(Form, "acNewArticles");
        EXPECT_THAT(Answers.Last(), HasSubstr("Бяха създадени 1 нови стоки!"));
        Change("UPDATE IMPORT_DATA_ITEM SET IS_IMPORTED = 'T', DELIVERY_ID = 1 WHERE ID = :ID",
               {{"ID", Item(Import)}});
        Answers.Click("OK");
        RunAction(Form, "acImport");
        EXPECT_THAT(Answers.Last(), HasSubstr("друга работна станция"));
        Form.CloseWith(mrCancel);
    });
    EXPECT_FALSE(ImportDeliveryItem(Item(Import)));
    EXPECT_EQ(RowsOf("DELIVERY"), Deliveries);
}

TEST_F(CentralData, TheSamplePackageNamesOurGoodsInThreeWaysAndBringsANewOne)
{
    ASSERT_EQ(QProcess::execute(SourcePath("Database/sample/chain/make"), {Folder.path()}), 0);
    const int Import = ImportPackage(Folder.filePath("Аптека Тавория 2.eqf"));
    EXPECT_EQ(RowsOf("IMPORT_SUPPLIER_CODE WHERE IMPORT_DATA_ID = " + QString::number(Import)), 1)
        << "nobody here has the sticker XX";
    Answers.Do([&](TForm& Form) {
        TDataSet& Lines = GridRows(Form, "dgrDeliveryItems");
        EXPECT_EQ(Lines.RowCount(), 4);
        EXPECT_EQ(Lines.Value(2, "ARTICLE_NAME"), Syrup.CYR_NAME());
        EXPECT_EQ(Lines.Value(3, "ARTICLE_ID"), -1);
        Answers.Click("OK");
        RunAction(Form, "acNewArticles");
        EXPECT_THAT(Answers.Last(), HasSubstr("Бяха създадени 1 нови стоки!"));
        ExpectFinish();
        RunAction(Form, "acImport");
    });
    EXPECT_TRUE(ImportDeliveryItem(
        There("SELECT ID FROM IMPORT_DATA_ITEM WHERE FILE_NAME = 'artqnt_S(0000000051).aqf'").toInt()));
    EXPECT_EQ(RowsOf("ARTICLE WHERE CYR_NAME = 'Арникалин гранули 4 г' AND BARCODE1 = '3809990990014'"), 1);
}

TEST_F(CentralData, APackageWithAFaultLeavesNothingBehind)
{
    const std::tuple<const char*, QString, const char*> Cases[] = {
        {"shelf.dscf", "<ID>1</ID><NAME>А</NAME>\r\n<ID>x</ID><NAME>Б</NAME>\r\n",
         "Грешка на ред 4 във файл \"shelf.dscf\""},
        {"producer2.dscf", "<NAME>Без код</NAME>\r\n", "Грешка на ред 3 във файл \"producer2.dscf\""},
        {"readme.txt", "", "няма данни"},
    };
    for (const auto& [Name, Text, Reason] : Cases) {
        Put(Name, Text);
        EXPECT_THAT([&] { ImportPackage(Pack()); }, testing::ThrowsMessage<EError>(HasSubstr(Reason)));
        QFile::remove(Folder.filePath(Name));
    }
    WriteFile(Outside.filePath("B.eqf"), [](QIODevice& File) { WriteAll(File, "no archive"); });
    EXPECT_REFUSAL(ImportPackage(Outside.filePath("B.eqf")), "B.eqf не може да бъде разархивиран");
    EXPECT_EQ(RowsOf("IMPORT_DATA"), 1) << "the sample's own";
    EXPECT_EQ(QDir(Outside.path()).entryList({"id_*"}, QDir::Dirs).size(), 4) << "each with its error.log";
}

TEST_F(CentralData, OnlyPlainFilesOfAPackageAreReadAndNoMoreThanFits)
{
    QDir(Folder.path()).mkdir("inner");
    Put("inner/shelf.dscf", "<ID>1</ID><NAME>А</NAME>\r\n");
    const QString Package = Pack();
    EXPECT_THAT([&] { ImportPackage(Package); }, testing::ThrowsMessage<EError>(HasSubstr("няма данни")));
    WriteFile(Folder.filePath("large"), [](QIODevice& File) { WriteAll(File, QByteArray(3'000'000, 'x')); });
    const QTemporaryDir Target;
    EXPECT_TRUE(ExtractArchive(Pack(), Target.path(), {}, TArchiveFolders::Kept, 4'000'000));
    EXPECT_FALSE(ExtractArchive(Pack(), Target.path(), {}, TArchiveFolders::Kept, 2'000'000));
}

TEST_F(CentralData, AFaultyFileIsRefusedWithItsLine)
{
    Put("artqnt_S(1).aqf", Line(1, 10, 5, "А") + Line(2, 10, 5, "Б").replace("<SHELF_ID>52", "<SHELF_ID>"));
    const int Import = ImportPackage(Pack());
    const int Deliveries = RowsOf("DELIVERY");
    EXPECT_THAT([&] { ImportDeliveryItem(Item(Import)); },
                testing::ThrowsMessage<EError>(HasSubstr("Грешка на ред 4 във файл \"artqnt_S(1).aqf\"")));
    EXPECT_EQ(RowsOf("DELIVERY"), Deliveries);
    EXPECT_EQ(RowsOf("IMPORT_DATA_ITEM WHERE IS_IMPORTED = 'T'"), 0);
}

TEST_F(CentralData, ShelvesGroupsAndProducersOfThePackageAreTakenOver)
{
    Change("UPDATE IMPORT_SHELF SET NAME = 'сейф', DESCRIPTION = 'ОПИАТИ' WHERE IMP_SHELF_ID = 52");
    const QString Text = Line(1, 10, 5, Tablets.CYR_NAME()) +
                         Line(2, 1, 5, Syrup.CYR_NAME()).replace("SHELF_ID>52", "SHELF_ID>59");
    Put("artqnt_S(1).aqf", Text);
    TCentralDelivery Delivery(1, DescribeCentralFile("artqnt_S(1).aqf"), Folder.filePath("artqnt_S(1).aqf"),
                              GetCentralImportSupplierId());
    Delivery.Read();
    TAutoDelImpDataConfirmForm Form(Delivery);
    const int Shelves = RowsOf("SHELF");
    Answers.Click("Yes");
    RunAction(Form, "acFixShelfs");
    RunAction(Form, "acFixArticleGroups");
    RunAction(Form, "acFixProducers");
    const auto Of = [this](const char* Columns, const TArticle& Article) {
        return There(QString("SELECT %1 FROM ARTICLE A WHERE ID = %2").arg(Columns).arg(Article.ID()))
            .toString();
    };
    EXPECT_EQ(Of("SHELF_ID || ' ' || GROUP_ID || ' ' || PRODUCER_ID", Tablets), "11 1 1");
    EXPECT_EQ(Of("(SELECT NAME FROM SHELF S WHERE S.ID = A.SHELF_ID)", Syrup), "Д1");
    EXPECT_EQ(RowsOf("SHELF"), Shelves + 1) << "only one was missing";
    EXPECT_EQ(RowsOf("DELIVERY_ITEM L JOIN DELIVERY D ON D.ID = L.DELIVERY_ID AND D.DEL_TYPE_ID = 1 "
                     "WHERE L.SHELF_ID <> 11 AND L.ARTICLEID = " +
                     QString::number(Tablets.ID())),
              0);
}

TEST_F(CentralData, TheWindowReceivesFilesTellsTheirCorrectionsAndTakesThemBack)
{
    TImportCentralDataForm Form;
    Form.show();
    RunAction(Form, "acViewImportData");
    TDataSet& Files = GridRows(Form, "dgrFiles");
    ASSERT_EQ(Files["FILE_NAME"].AsString(), "0000000041") << "the list goes by the numbers that it shows";
    Answers.Do([&](TForm& Confirmation) {
        ExpectFinish();
        RunAction(Confirmation, "acImport");
    });
    RunAction(Form, "acProcessFileData");
    EXPECT_EQ(Files["IS_IMPORTED"].AsString(), "T");
    const int Corrections = Files["QUANTITY_COR_COUNT"].AsInteger();
    EXPECT_GT(Corrections, 0);

    const QString Sheet = Outside.filePath("a.xls");
    Answers.Choose({Sheet});
    Answers.Click("OK");
    RunAction(Form, "acGetQuantityCor");
    const auto Cells = TWorkbook(ReadFile(Sheet)).Cells;
    EXPECT_EQ(Cells["0,5"], "Кол.(опак.) - заведено");
    EXPECT_TRUE(Cells.contains(QString("%1,14").arg(Corrections)));

    Answers.Click("Yes");
    Answers.Click("OK");
    RunAction(Form, "acImportArticleGroups");
    Answers.Click("Yes");
    Answers.Click("OK");
    RunAction(Form, "acImportProducers");
    EXPECT_EQ(RowsOf("ARTICLE_GROUP WHERE NAME = 'Чайове'"), 1);
    EXPECT_EQ(RowsOf("PRODUCER WHERE NAME = 'Милтаверна' AND ADDRESS = 'Пловдив'"), 1);

    const int Lot = There("SELECT MAX(ID) FROM DELIVERY_ITEM").toInt();
    Sell(Lot, 1);
    Answers.Click("Yes");
    Answers.Click("OK");
    RunAction(Form, "acDeleteDeliveryData");
    EXPECT_THAT(Answers.Last(), HasSubstr("Към тази позиция съществуват"));
    Change("DELETE FROM SALE_ITEM WHERE DELIVERY_ITEM_ID = " + QString::number(Lot));
    Change("UPDATE DELIVERY_ITEM SET QUANTITY_LEFT = QUANTITY WHERE ID = " + QString::number(Lot));
    // The number that the window shows now belongs to another supplier's delivery.
    Change("UPDATE DELIVERY SET DOCUMENT_NO = 900 WHERE ID = :ID", {{"ID", Files["DELIVERY_ID"].Value()}});
    Change("UPDATE DELIVERY SET DOCUMENT_NO = :NUMBER WHERE ID = 1",
           {{"NUMBER", Files["DOCUMENT_NO"].Value()}});
    Answers.Click("Yes");
    RunAction(Form, "acDeleteDeliveryData");
    EXPECT_EQ(RowsOf("DELIVERY WHERE ID = 1"), 1);
    EXPECT_EQ(RowsOf("DELIVERY WHERE INVOICE_NO = '0000000041'") + RowsOf("IMPORT_QUANTITY_COR"), 0);
    EXPECT_EQ(Files["IS_IMPORTED"].AsString(), "T") << "it was received once";
    EXPECT_TRUE(Files["DOCUMENT_NO"].IsNull());
}
