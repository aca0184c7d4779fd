#include "Platform/forms/Guard.h"
#include "Platform/reports/ReportFiles.h"
#include "Platform/reports/ReportPreview.h"
#include "Tests/Platform/reports/PrintedReport.h"
#include "Tests/Support/SmallDisk.h"
#include "Tests/Support/Workbook.h"

#include <QPrinter>
#include <QProgressDialog>
#include <QTemporaryDir>
#include <QTest>
#include <QThread>
#include <QTimer>

namespace {

const char Goods[] =
    "title \"Стоки\"\nlist Lines\n NAME \"Име\"\n QUANTITY \"Брой\" 20\n PRICE \"Цена\" 30 sum\n";

class ReportFiles : public PrintedReport {
protected:
    ReportFiles()
    {
        for (int Row = 1; Row <= 120; ++Row)
            Lines.AppendRow({"T", QString("Стока %1").arg(Row), Row, Currency::FromString("1000.5")});
    }

    QByteArray Read(const QString& Name) const
    {
        QFile File(Folder.filePath(Name));
        return File.open(QIODevice::ReadOnly) ? File.readAll() : QByteArray();
    }

    QTemporaryDir Folder;
};

} // namespace

TEST_F(ReportFiles, ATableHoldsEveryRowOnce)
{
    const auto Pages = Print(Goods);
    SaveTable(*Pages, Folder.filePath("a.xls"), ToXls);
    const QMap<QString, QVariant> Cells = TWorkbook(Read("a.xls")).Cells;
    EXPECT_EQ(Cells["0,0"], "Стоки");
    EXPECT_EQ(Cells["1,2"], "Цена");
    EXPECT_EQ(Cells["121,0"], "Стока 120") << "neither titles nor page numbers in between";
    EXPECT_EQ(Cells["121,2"], 1000.5) << "a number";
    EXPECT_EQ(Cells["122,2"], 120060.0);

    SaveTable(*Print("list Lines\n \"{KIND:да;не}\" \"Има\""), Folder.filePath("b.xls"), ToXls);
    EXPECT_EQ(TWorkbook(Read("b.xls")).Cells["1,0"], "да") << "as on the paper";

    Lines.First();
    Lines.Edit();
    Lines["KIND"] = QVariant();
    Lines.Post();
    SaveTable(*Print("list Lines\n \"{KIND}{PRICE:0.00}\" \"Цена\""), Folder.filePath("c.xls"), ToXls);
    EXPECT_EQ(TWorkbook(Read("c.xls")).Cells["1,0"], 1000.5) << "the only one of two that there is";

    SaveTable(*Pages, Folder.filePath("a.html"), ToHtml);
    EXPECT_EQ(QString::fromUtf8(Read("a.html")).count("Стока "), 120);
    EXPECT_REFUSAL(SavePdf(*Pages, Folder.filePath("none/a.pdf")), "a.pdf не може да бъде създаден");
}

TEST_F(ReportFiles, AMatrixPrinterGetsLinesOfSigns)
{
    const auto Pages = Print(Goods, true);
    const QStringList Sheets = MatrixText(*Pages).split('\f', Qt::SkipEmptyParts);
    ASSERT_EQ(Sheets.size(), Pages->Count());
    const QStringList Printed = Sheets[0].split("\r\n");
    const qsizetype Title = Printed.indexOf(QRegularExpression(" +Име +Брой +Цена"));
    ASSERT_GT(Title, 0);
    EXPECT_TRUE(Printed[Title + 1].trimmed().startsWith("-----"));
    EXPECT_TRUE(Printed[Title + 2].endsWith("1 000,50"));
    EXPECT_EQ(Printed[Title + 2].size(), Printed[Title].size()) << "numbers end below their title";
    EXPECT_EQ(MatrixText(*Pages).count("Стока "), 120);
    EXPECT_NE(MatrixText(*Print("paper 80x41\ntitle \"Етикети\"\nlist Lines\n NAME \"Име\"\n", true)), "")
        << "a sheet without room for its title";
    EXPECT_TRUE(Sheets.last().contains(QString("Стр. %1 от %1").arg(Sheets.size())));
    const auto Above =
        Print("space 11\n\"Част 1, над таблицата\"\nlist Lines\n NAME \"Име\"\n PRICE \"Цена\"\n", true);
    EXPECT_TRUE(MatrixText(*Above).contains("Част 1, над таблицата\r\n"))
        << "not the titles in the same line";

    Lines.First();
    Lines.Edit();
    Lines["PRICE"] = Currency::FromString("1234567.5");
    Lines.Post();
    EXPECT_TRUE(
        MatrixText(*Print("list Lines\n NAME \"Име\"\n PRICE \"Цена\" 12", true)).contains(" 1234567,50\r\n"))
        << "a number stays whole in a column that is too narrow";
}

#ifdef Q_OS_UNIX
TEST_F(ReportFiles, AFullDiskKeepsTheOldFile)
{
    const auto Pages = Print(Goods);
    SavePdf(*Pages, Folder.filePath("a.pdf"));
    const QByteArray Old = Read("a.pdf");
    {
        const TSmallDisk Disk(4000);
        EXPECT_REFUSAL(SavePdf(*Pages, Folder.filePath("a.pdf")), "a.pdf не може да бъде записан");
        EXPECT_REFUSAL(SaveTable(*Pages, Folder.filePath("a.html"), ToHtml),
                       "a.html не може да бъде записан");
    }
    EXPECT_EQ(Read("a.pdf"), Old);
    EXPECT_FALSE(QFile::exists(Folder.filePath("a.html")));
}
#endif

TEST_F(ReportFiles, WhoWaitsLongCanGiveUp)
{
    for (int Row = 0; Row < 400; ++Row)
        Lines.AppendRow({"", "Стока", Row, {}});
    Data.OnVariable = [](const QString&, QVariant&) {
        QThread::msleep(5);
        return true;
    };
    QTimer Cancel;
    QObject::connect(&Cancel, &QTimer::timeout, [] {
        if (auto* Progress = qobject_cast<QProgressDialog*>(QApplication::activeModalWidget()))
            Progress->cancel();
    });
    Cancel.start(10);
    const auto Pages = Print("list Lines\n \"{Slow}{NAME}\" \"Име\"\n");
    EXPECT_THROW(SavePdf(*Pages, Folder.filePath("slow.pdf")), EAbort);
    EXPECT_FALSE(Pages->IsComplete());
    EXPECT_FALSE(QFile::exists(Folder.filePath("slow.pdf")));
}

TEST_F(ReportFiles, AMissingPrinterIsToldAndThePreviewStays)
{
    QString Said;
    const auto Before = std::exchange(ShowFailure, [&](const EError& Error) { Said = Error.Message(); });
    TReportPreview Preview(Print(Goods));
    Preview.show();
    Preview.PrinterName = "Няма такъв";
    Preview.acPrint->Execute();
    EXPECT_TRUE(Said.contains("принтер")) << qPrintable(Said);
    EXPECT_TRUE(Preview.isVisible());
    ShowFailure = Before;
}

TEST_F(ReportFiles, ThePreviewTurnsSearchesAndPrints)
{
    TReportPreview Preview(Print(Goods));
    Preview.show();
    ASSERT_TRUE(QTest::qWaitFor([&] { return Preview.pvPages->Pages()->IsComplete(); }));
    RenewActions();
    EXPECT_FALSE(Preview.acPrior->isEnabled());
    Preview.acNext->Execute();
    EXPECT_EQ(Preview.pvPages->Page(), 1);
    EXPECT_TRUE(Preview.lblPage->text().startsWith("Стр. 2 от "));

    Preview.edSearch->setText("стока 3");
    Preview.acSearchNext->Execute();
    EXPECT_EQ(Preview.pvPages->Page(), 0);
    Preview.edSearch->setText("стока 119");
    Preview.acSearchNext->Execute();
    EXPECT_EQ(Preview.pvPages->Page(), Preview.pvPages->Pages()->Count() - 1);
    EXPECT_FALSE(Preview.pvPages->Find("няма такава"));

    AnswerPrintDialog = [&](QPrinter& Printer) {
        Printer.setOutputFileName(Folder.filePath("a.pdf"));
        return true;
    };
    Preview.acPrint->Execute();
    EXPECT_TRUE(Read("a.pdf").startsWith("%PDF"));
    AnswerPrintDialog = {};

    QTest::keyClick(Preview.pvPages, Qt::Key_Escape);
    EXPECT_FALSE(Preview.isVisible());
}
