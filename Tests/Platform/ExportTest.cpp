#include "Platform/grid/Export.h"
#include "Platform/data/MemTable.h"
#include "Platform/files/Files.h"
#include "Platform/grid/Grid.h"
#include "Platform/grid/PrintGrid.h"
#include "Platform/tables/SheetReader.h"
#include "Platform/tables/XlsWriter.h"
#include "Platform/values/Errors.h"
#include "Tests/Support/Workbook.h"

#include <QPrinter>
#include <QTemporaryDir>

#include <gtest/gtest.h>

namespace {

class Export : public testing::Test {
protected:
    Export()
    {
        Goods.Open();
        Goods.AppendRow(
            {"Крем \"Здраве\"; 50 мл", Currency::FromString("1234.5"), QDate(2026, 3, 1), "T", 7});
        Goods.AppendRow({"Чай <билков> {лайка}", Currency(-2), {}, "F", {}});
        Lines.SetDataSet(&Goods);
    }

    QByteArray Exported(EExport Format)
    {
        const QString Path = Folder.filePath("Стоки");
        ExportGrid(Lines, Path, Format);
        QFile File(Path);
        EXPECT_TRUE(File.open(QIODevice::ReadOnly));
        return File.readAll();
    }

    qsizetype Printed(const TGrid& Grid) // pages
    {
        QPrinter Printer;
        Printer.setOutputFileName(Folder.filePath("grid.pdf"));
        Printer.setPageSize(QPageSize(QPageSize::A4));
        TPrintGrid Print(Grid);
        Print.Title = "Наличности";
        Print.Print(Printer);
        QFile File(Folder.filePath("grid.pdf"));
        EXPECT_TRUE(File.open(QIODevice::ReadOnly));
        return File.readAll().count("/Type /Page\n");
    }

    QTemporaryDir Folder;
    TMemTable Goods{{{"NAME", TFieldType::String, 600},
                     {"PRICE", TFieldType::Currency},
                     {"EXPIRES", TFieldType::Date},
                     {"IS_ACTIVE", TFieldType::String, 1},
                     {"LEFT_QNT", TFieldType::Integer}}};
    TGrid Lines{{{"NAME", "Наименование", 30},
                 {"PRICE", "Данни|Цена", 10, "#,##0.00", Sum()},
                 {"EXPIRES", "Данни|Годност", 10},
                 {"IS_ACTIVE", "Активна", 5, CheckBox()},
                 {"LEFT_QNT", "Налично", 5, Hidden()}}};
};

} // namespace

TEST_F(Export, WritesText)
{
    EXPECT_TRUE(Exported(EExport::Csv).startsWith("\xEF\xBB\xBF"))
        << "spreadsheets know Cyrillic by the mark";
    EXPECT_EQ(QString::fromUtf8(Exported(EExport::Csv)),
              "Наименование;Данни Цена;Данни Годност;Активна\r\n"
              "\"Крем \"\"Здраве\"\"; 50 мл\";1\u00A0234,50;01.03.2026;Да\r\n"
              "Чай <билков> {лайка};-2,00;;Не\r\n");
    EXPECT_TRUE(Exported(EExport::Txt).contains("Крем \"Здраве\"; 50 мл\t1"));
    EXPECT_TRUE(Exported(EExport::Html)
                    .contains("<td>Чай &lt;билков&gt; {лайка}</td><td class=\"r\">-2,00</td><td></td>"));
    EXPECT_TRUE(Exported(EExport::Rtf).contains("\\u1063?\\u1072?\\u1081? <")) << "letters by their numbers";
    EXPECT_TRUE(Exported(EExport::Rtf).contains("> \\{")) << "braces of the text are no groups";

    for (const char* Formula : {"=1+1", "@SUM(A1)", "-2+3|cmd", "+cmd"}) {
        Goods.Edit();
        Goods["NAME"] = Formula;
        Goods.Post();
        EXPECT_TRUE(Exported(EExport::Csv).contains(QByteArray("\r\n'") + Formula))
            << "is no text to a spreadsheet";
    }
}

TEST_F(Export, AWorkbookIsReadWhateverItsName)
{
    TXlsWriter Book;
    Book.AddSheet("Цени");
    Book.Write(0, 0, "Стока");
    Book.Write(1, 0, "Аспирин");
    const QString Path = Folder.filePath("Цени № 1 от Győr.xls"); // no code page has all these letters
    WriteFile(Path, [&](QIODevice& File) { File.write(Book.Finish()); });
    EXPECT_EQ(ReadXls(Path), TSheetRows({{"Стока"}, {"Аспирин"}}));
}

TEST_F(Export, WritesAWorkbook)
{
    auto Cells = TWorkbook(Exported(EExport::Xls)).Cells;
    EXPECT_EQ(Cells["0,1"], "Данни");
    EXPECT_EQ(Cells["1,2"], "Годност");
    EXPECT_EQ(Cells["2,0"], "Крем \"Здраве\"; 50 мл");
    EXPECT_EQ(Cells["2,1"], 1234.5);
    EXPECT_EQ(Cells["2,2"], 46082) << "days since the end of 1899";
    EXPECT_FALSE(Cells.contains("3,2"));
    EXPECT_EQ(Cells["4,1"], 1232.5) << "a sum is a number";
    Lines.Change("PRICE", FooterBy([] { return Currency(7); }, "0.00 лв."));
    Lines.OnFooterCell = [](TGridCell& Cell) { Cell.Background = Qt::yellow; };
    EXPECT_EQ(TWorkbook(Exported(EExport::Xls)).Cells["4,1"], 7.0) << "also one of the window's own";
    Lines.OnCell = [](TGridCell& Cell) {
        if (Cell.Is("PRICE") && Cell["PRICE"].value<Currency>() < 0)
            Cell.Text = "няма";
    };
    Cells = TWorkbook(Exported(EExport::Xls)).Cells;
    EXPECT_EQ(Cells["2,1"], 1234.5);
    EXPECT_EQ(Cells["3,1"], "няма") << "what the grid shows";

    for (int Row = 0; Row < 1000; ++Row)
        Goods.AppendRow({QString("Стока %1").arg(Row).repeated(Row % 7), Currency(Row), {}, "T"});
    Cells = TWorkbook(Exported(EExport::Xls)).Cells;
    const auto Rows = Goods.Rows();
    for (size_t Row = 0; Row < Rows.size(); ++Row)
        ASSERT_EQ(Cells[QString("%1,0").arg(Row + 2)].toString(), Rows[Row]["NAME"].toString()) << Row;
}

TEST_F(Export, TakesTheSelectionOrAll)
{
    Lines.SetSelect(TGrid::ESelect::Rows);
    Goods.AppendRow({"Трета"});
    EXPECT_EQ(Exported(EExport::Txt).count('\n'), 4);
    Lines.setCurrentIndex(Lines.model()->index(1, 0));
    Lines.selectionModel()->select(Lines.model()->index(0, 0),
                                   QItemSelectionModel::Select | QItemSelectionModel::Rows);
    EXPECT_EQ(Exported(EExport::Txt).count('\n'), 3);

    EXPECT_REFUSAL(ExportGrid(Lines, Folder.filePath("none/x.csv"), EExport::Csv),
                   "Проверете дали не е отворен в друга");
}

TEST_F(Export, PrintsAllRowsOnPages)
{
    const QString Long = QString("ш").repeated(500);
    for (int Row = 0; Row < 100; ++Row)
        Goods.AppendRow({Row == 0 ? Long : "Стока"});
    const auto PagesOf = [&](int Width) {
        Lines.setColumnWidth(0, Width);
        return Printed(Lines);
    };
    EXPECT_EQ(PagesOf(200), 2);
    EXPECT_EQ(PagesOf(2000), 1) << "a wide grid shrinks to the page";
}

TEST_F(Export, PrintsNoNumberInTwoLinesHoweverFarDownItStands)
{
    TGrid Codes({{"LEFT_QNT", "Код", 10}});
    Codes.SetDataSet(&Goods);
    QList<qsizetype> Pages;
    for (const auto& [First, Last] : {std::pair{1234567, 1}, {1, 1234567}}) {
        Goods.Clear();
        for (int Row = 0; Row < 1400; ++Row)
            Goods.AppendRow({{}, {}, {}, {}, Row < 1000 ? First : Last});
        Pages += Printed(Codes);
    }
    EXPECT_EQ(Pages[0], Pages[1]);
}
