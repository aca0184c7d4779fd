#include "Src/deliveries/price-lists/PriceList.h"

#include "Platform/files/Files.h"
#include "Platform/tables/XlsWriter.h"
#include "Src/deliveries/price-lists/SupplierPriceListFormatEditDlg.h"
#include "Src/deliveries/price-lists/SupplierPriceListsForm.h"
#include "Tests/Folders.h"
#include "Tests/Src/deliveries/Goods.h"
#include "Tests/Src/deliveries/Windows.h"

#include <QTemporaryDir>

using testing::HasSubstr;

namespace {

class PriceLists : public TGoodsTest {
protected:
    static QString Sample(const QString& Ending)
    {
        return SourcePath("Database/sample/supplier-files/price-list." + Ending);
    }

    QString Put(const QString& Name, const QByteArray& Bytes) const
    {
        WriteFile(Folder.filePath(Name), [&](QIODevice& File) { WriteAll(File, Bytes); });
        return Folder.filePath(Name);
    }

    static std::string Listed(int SupplierID = Multiplying)
    {
        QString Text;
        for (auto List = OpenPriceList(SupplierID); !List->IsEof(); List->Next()) {
            for (const char* Field : {"SUPPLIER_CODE", "NAME", "NZOK_CODE"})
                Text += (*List)[Field].AsString() + ' ';
            for (const char* Field : {"PRICE", "DISCOUNT", "PRICE_WITH_DISCOUNT", "NZOK_PRICE"})
                Text += (*List)[Field].AsCurrency().ToString() + ' ';
            Text += '\n';
        }
        return Text.toStdString();
    }

    QTemporaryDir Folder;
};

} // namespace

TEST_F(PriceLists, ComeOutAlikeFromAllThreeKindsOfFile)
{
    ImportPriceList(Multiplying, Sample("csv"));
    const std::string FromCsv = Listed();
    EXPECT_THAT(FromCsv, HasSubstr("7101 ФИНАДОРЕНДА ТБ. 5МГ Х28 GF102 9.5 2 9.31 0 \n"));
    EXPECT_TRUE(GetPriceListDate(Multiplying).isValid());

    TXlsWriter Book;
    Book.AddSheet("Цени");
    const TSheetRows Cells = TPriceListFormat(Multiplying).ReadRows(Sample("csv"));
    for (int Row = 0; Row < Cells.size(); ++Row)
        for (int Column = 0; Column < Cells[Row].size(); ++Column) {
            bool IsNumber = false;
            const double Number = Cells[Row][Column].toDouble(&IsNumber);
            Book.Write(Row, Column, IsNumber ? QVariant(Number) : Cells[Row][Column]);
        }
    const int Last = int(Cells.size());
    Book.Write(Last + 1, 0, "Офертата важи до края на месеца");
    for (int Column = 0; Column < 4; ++Column)
        Book.Write(Last + 2, Column, Column < 3 ? "9001" : "1.5");
    for (const QString& File : {Put("a.xls", Book.Finish()), Sample("xlsx")}) {
        const bool HasMore = File.endsWith(".xls");
        EXPECT_EQ(ImportPriceList(Multiplying, File).List.size(), HasMore ? 1 : 0)
            << "what is no goods is named";
        EXPECT_EQ(RowsOf("ARTICLE_SUPPLIER WHERE SUPPLIER_CODE = '9001'"), HasMore ? 1 : 0)
            << "behind an empty row";
        Change("DELETE FROM ARTICLE_SUPPLIER WHERE SUPPLIER_CODE = '9001'");
        EXPECT_EQ(Listed(), FromCsv) << File.toStdString();
    }
}

TEST_F(PriceLists, ABadFileLeavesTheOldList)
{
    TXlsWriter Book;
    Book.AddSheet("Цени");
    for (const auto& [Column, Title] : {std::pair(0, "Код"), {1, "Име"}, {2, "Цена"}})
        Book.Write(0, Column, QString(Title));
    for (int Row = 1; Row < 5; ++Row) {
        Book.Write(Row, 0, QString("A%1").arg(Row));
        Book.Write(Row, 1, QString("Стока %1").arg(Row));
        Book.Write(Row, 2, 9.5 * Row);
    }
    QByteArray Damaged = Book.Finish(); // a wrong length of the first cell would crash the library
    Damaged[Damaged.indexOf(QByteArray("\xfd\0\x0a\0", 4)) + 2] = 0x5c;
    ImportPriceList(Multiplying, Sample("csv"));
    const std::string Before = Listed();
    const std::tuple<const char*, QByteArray, const char*> Cases[] = {
        {"a.csv", "", "не съдържа данни"},
        {"a.csv", "Код;Име\n1;А", "Липсва колона „Наименование“"},
        {"a.csv", ReadFile(Sample("csv")).split('\n')[0], "няма стока с код"},
        {"a.xlsx", ReadFile(Sample("xlsx")).chopped(300), "повреден"},
        {"a.xlsx", "", "повреден"},
        {"a.xls", ReadFile(Sample("csv")), "повреден"},
        {"a.xls", Damaged, "повреден"},
    };
    for (const auto& [Name, Bytes, Reason] : Cases)
        EXPECT_THAT([&] { ImportPriceList(Multiplying, Put(Name, Bytes)); },
                    testing::ThrowsMessage<EError>(HasSubstr(Reason)));
    EXPECT_EQ(Listed(), Before);
}

TEST_F(PriceLists, AFormatWithTabsAndSecondRowsForTheFundIsSetUpAndUsed)
{
    const QString File = Put("a.csv", "код\tиме\tцена\tто\tнето\tвид\tнзок\n"
                                      "a1\tза каса\t8\t\t\tK\tAF101\n"
                                      "A1\t\"Чай\"\t12 345,60\t5%\t1,234.50\ts\n"
                                      "\tбез код\t1\n"
                                      "B2\tСамо каса\t1.003,50 лв.\t\t\tk\n"
                                      "C3\tПо договаряне\tпитайте\t\t\ts\n");
    TSupplierPriceListFormatEditDlg Dialog(Dividing, File);
    Enter(Dialog, "edCSVDelimiter", "t");
    Answers.Click("OK");
    RunAction(Dialog, "acSave");
    EXPECT_THAT(Answers.Last(), HasSubstr("Трябва да изберете стойност поне за"));
    Find<QCheckBox>(Dialog, "cbUseNZOKPriceLine")->click();
    Enter(Dialog, "edNZOKPriceFlagValue", "k");
    for (const auto& [Combo, Title] : {std::pair("cbCode", "код"),
                                       {"cbArticleName", "име"},
                                       {"cbPrice", "цена"},
                                       {"cbDiscount", "то"},
                                       {"cbPriceWithDiscount", "нето"},
                                       {"cbNzokPrice", "цена"},
                                       {"cbNzokCode", "нзок"},
                                       {"cbNZOKPriceFlag", "вид"}})
        Find<QComboBox>(Dialog, Combo)->setCurrentText(Title);
    RunAction(Dialog, "acSave");

    EXPECT_THAT(ImportPriceList(Dividing, File).ToText().toStdString(),
                HasSubstr("ред 6 във файл \"a.csv\":\r\nC3: „питайте“ не е цена."));
    EXPECT_EQ(Listed(Dividing), "A1 Чай AF101 12345.6 5 1234.5 8 \nB2 Само каса  0 0 0 1003.5 \n");
}

TEST_F(PriceLists, TheFundsRowMayHaveNothingButItsPrice)
{
    TPriceListFormat Format(Dividing);
    for (const char* Property : {"NAME", "CODE", "PRICE", "DISCOUNT", "PRICE_WITH_DISCOUNT", "NZOK_PRICE"})
        Format.setProperty(Property, QString(Property).toLower());
    Format.SetUSE_NZOK_PRICE_LINE(true);
    Format.SetNZOK_PRICE_LINE("kind");
    Format.SetNZOK_PRICE_LINE_VALUE("k");
    Format.Save();
    const QString File = Put("a.csv", "code;name;price;discount;price_with_discount;nzok_price;kind\n"
                                      "A1;Чай;5;0;5;;s\nA1;;;;;4;k\nРаздел;;;;;;\n");
    EXPECT_EQ(ImportPriceList(Dividing, File).List.size(), 1);
    EXPECT_EQ(Listed(Dividing), "A1 Чай  5 0 5 4 \n");
}

// Values in quotes, as a spreadsheet program writes them and as people type them.
TEST_F(PriceLists, QuotesKeepAValueTogether)
{
    ImportPriceList(Multiplying, Put("a.csv", "Код;Наименование;Производител;Цена;ТО;Цена с ТО;Код НЗОК\r\n"
                                              "1;\"Валидол; 20\";А;2,50;0;2,50;\r\n"
                                              "2;\"Крем \"\"Здраве\"\"\r\n50 мл\";А;3;0;3;\r\n"
                                              "3;\"Вода\" 0,5 л;А;1;0;1;\r\n"
                                              "\r\n"
                                              "4;Пластир 5\";А;4;0;4;"));
    EXPECT_EQ(Listed(), "1 Валидол; 20  2.5 0 2.5 0 \n2 Крем \"Здраве\" 50 мл  3 0 3 0 \n"
                        "3 \"Вода\" 0,5 л  1 0 1 0 \n4 Пластир 5\"  4 0 4 0 \n");
}

TEST_F(PriceLists, CodesAreLinkedByTheFundsCodeAndByHand)
{
    Change("UPDATE ARTICLE_NZOK SET IS_ACTIVE = 'F' WHERE NZOK_CODE = 'SF101'");
    Change("DELETE FROM ARTICLE_ORVEL");
    TSupplierPriceListsForm Form;
    Find<TDVCombo>(Form, "cbSupplier")->SetKeyValue(Multiplying);
    Answers.Choose({Sample("xlsx")});
    RunAction(Form, "acRefreshPriceList");
    RunAction(Form, "acAutoLinkByNZOKCodes");
    const auto Codes = [] {
        return GetQueryValue("SELECT LIST(SUPPLIER_CODE) FROM SUPPLIER_CODE WHERE SUPPLIER_ID = 3")
            .toString();
    };
    EXPECT_EQ(Codes(), "7101");

    TDataSet& List = GridRows(Form, "dgrSuppliersData");
    List.Locate("SUPPLIER_CODE", "7101");
    const QVariant Linked = List["PHARMACY_CODE"].Value();
    for (const TGridColumn& Column : TGridColumns(Find<TGrid>(Form, "dgrSuppliersData")->Columns()))
        Find<TGrid>(Form, "dgrSuppliersData")->SortBy(Column.Field);
    List.Locate("SUPPLIER_CODE", "7001");
    Answers.Do([&](TForm& Lookup) {
        Lookup.findChild<TGrid*>()->DataSet()->Locate("ID", Linked);
        Lookup.CloseWith(mrOk);
    });
    RunAction(Form, "acArticleCode");
    EXPECT_EQ(Codes(), "7001");

    Change("INSERT INTO ARTICLE_ORVEL (ID, NAME, BASE_PRICE, PRICE) VALUES (:CODE, 'От веригата', 5, 4)",
           {{"CODE", 100000 + Syrup.ID()}});
    Find<TDVCombo>(Form, "cbSupplier")->SetKeyValue(2);
    RunAction(Form, "acRefreshPriceList"); // a list from the chain needs no file
    ASSERT_TRUE(GridRows(Form, "dgrSuppliersData").Locate("NAME", "От веригата"));
    EXPECT_EQ(GridRows(Form, "dgrSuppliersData")["PHARMACY_CODE"].AsInteger(), Syrup.ID());
}
