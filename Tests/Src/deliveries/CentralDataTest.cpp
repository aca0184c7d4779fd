#include "Src/deliveries/central-data/AutoDelImpDataConfirmForm.h"
#include "Src/deliveries/central-data/CentralDataImporter.h"
#include "Src/deliveries/central-data/ImportCentralDataForm.h"

#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Src/core/files/Downloads.h"
#include "Src/deliveries/Deliveries.h"
#include "Tests/Src/deliveries/Goods.h"
#include "Tests/Src/deliveries/Windows.h"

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
        General.SetAD_PRICE_SOURCE(1); // the package's prices hold all the same
        General.Save();
    }

    // A line of the other pharmacy, which calls the article so and counts that many in a pack.
    static QString Line(int SourceID, int Factor, int Quantity, const QString& Name, const QString& More = {})
    {
        return QString("<ARTICLE_ID>%1</ARTICLE_ID><ATOMIC_FACTOR>%2</ATOMIC_FACTOR>"
                       "<DELIVERY_ITEM_QUANTITY_LEFT>%3</DELIVERY_ITEM_QUANTITY_LEFT>"
                       "<ARTICLE_CYR_NAME>%4</ARTICLE_CYR_NAME><ARTICLE_GROUP_ID>61</ARTICLE_GROUP_ID>"
                       "<PRODUCER_ID>71</PRODUCER_ID><SHELF_ID>51</SHELF_ID>"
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
        // there, here, quantity there, here, rounded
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
    EXPECT_THROW(ConvertCentralQuantity(Unknown, 1), EError);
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
        EXPECT_EQ(Lines.Value(0, "QUANTITY_VISUAL"), 3.1);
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
