#include "Platform/data/MemTable.h"
#include "Platform/files/Files.h"
#include "Platform/values/CodePages.h"
#include "Platform/values/Errors.h"
#include "Src/core/workstation/AppOptions.h"
#include "Src/nomenclatures/labels/BarcodePrinter.h"
#include "Src/nomenclatures/labels/LabelTool.h"
#include "Src/nomenclatures/labels/StickerPrinter.h"
#include "Tests/Peers/fiscal/PseudoTerminal.h"

#include <gtest/gtest.h>

#include <QPainter>
#include <QRegularExpression>
#include <QTest>

#include <thread>

namespace {

// A label printer on a serial port. It knows the size of its labels, and refuses what doesn't fit.
class TLabelPrinter : public TSimulatedDevice {
public:
    TLabelPrinter() : FServing([this] { FTerminal.Serve(*this); })
    {
        qputenv("COM9", FTerminal.Path().toLocal8Bit());
    }
    ~TLabelPrinter() override
    {
        FTerminal.Stop();
        FServing.join();
    }

    QByteArray Receive(const QByteArray& Bytes) override
    {
        FReceived += Bytes;
        while (FReceived.contains('\n')) {
            const qsizetype End = FReceived.indexOf('\n');
            Command(FromMik(FReceived.left(End)));
            FReceived.remove(0, End + 1);
        }
        return {};
    }

    QStringList Texts; // on the present label
    QStringList Printed;
    QString Faults;
    std::atomic<int> Copies = 0;

private:
    void Command(const QString& Line)
    {
        static const QRegularExpression Text(R"re(^A(\d+),(\d+),0,([1-5]),(\d),(\d),N,"(.*)"$)re");
        static const QRegularExpression Bars(R"re(^B(\d+),(\d+),0,(E30|1),2,4,(\d+),B,"(.*)"$)re");
        static const QSize Letters[] = {{8, 12}, {10, 16}, {12, 20}, {14, 24}, {32, 48}};
        if (const auto Match = Text.match(Line); Match.hasMatch()) {
            const QSize Letter = Letters[Match.captured(3).toInt() - 1] * Match.captured(4).toInt();
            const QString Words = QString(Match.captured(6)).replace("\\\"", "\"");
            if (Match.captured(1).toInt() + Words.size() * Letter.width() > Size.width() ||
                Match.captured(2).toInt() + Letter.height() > Size.height())
                Faults += "off the label: " + Line + '\n';
            Texts += Words;
        } else if (const auto Code = Bars.match(Line); Code.hasMatch()) {
            if (Code.captured(3) == "E30" && Code.captured(5).size() != 12)
                Faults += "no such barcode: " + Line + '\n';
            Texts += Code.captured(3) + ' ' + Code.captured(5);
        } else if (Line.startsWith('P')) {
            Printed += Texts.join('|');
            Copies += Line.mid(1).toInt();
        } else if (Line == "N")
            Texts.clear();
        else if (!Line.isEmpty() && Line != "q400" && Line != "Q240,24")
            Faults += "unknown: " + Line + '\n';
    }

    static constexpr QSize Size{400, 240};
    QByteArray FReceived;
    TPseudoTerminal FTerminal;
    std::thread FServing;
};

class Labels : public testing::Test {
protected:
    Labels()
    {
        Rows.Open();
        Rows.AppendRow({"Амоксидарна \"Форте\" 1000 мг таблетки с удължено освобождаване х 14 броя в блистер",
                        Currency(17.8),
                        "3809990000437",
                        {},
                        2.4,
                        "AB123",
                        Currency(3.1),
                        {},
                        43,
                        "P-77",
                        QDate(2027, 12, 1),
                        "Рафт 12"});
        Rows.AppendRow({"Без баркод", Currency(1), {}, "", 5});
        Rows.AppendRow({"Партида", Currency(2), {}, "$1234", {}, {}, {}, Currency(1.5)});
        Printer.LoadFromDataSet(Rows);
    }

    TMemTable Rows{{{"NAME", TFieldType::String, 200},
                    {"PRICE", TFieldType::Currency},
                    {"BARCODE1", TFieldType::String, 20},
                    {"BARCODE2", TFieldType::String, 20},
                    {"CNT", TFieldType::Float},
                    {"NZOK_CODE", TFieldType::String, 10},
                    {"REINBURSEMENT", TFieldType::Currency},
                    {"PROMOTION_PRICE", TFieldType::Currency},
                    {"ARTICLE_NO", TFieldType::Integer},
                    {"PARCEL_NO", TFieldType::String, 50},
                    {"EXPIRY_DATE", TFieldType::Date},
                    {"SHELF", TFieldType::String, 50}}};
    QTemporaryDir Folder;
    const TAppOptionsOwner Options = OpenAppOptions(Folder.filePath("Tavorin.ini"));
    TBarcodePrinter Printer;
};

} // namespace

TEST_F(Labels, GoToThePrinterOnAPort)
{
    ASSERT_EQ(Printer.Count(), 2);
    TLabelPrinter Device;
    Options->SetLabelPrinterComPort(9);
    Printer.Print();
    EXPECT_TRUE(QTest::qWaitFor([&] { return Device.Copies == 3; }));
    EXPECT_EQ(Device.Faults, "");
    EXPECT_EQ(
        Device.Printed.join('\n'),
        "Амоксидарна \"Форте\" 1000 мг таблетки с удължено|освобождаване х 14 броя в блистер|17,80 лв.|E30 380999000043|"
        "Код 43, НЗОК AB123 3,10 лв., Рафт 12, П. P-77,|Годно до 12.2027\n"
        "Партида|Редовна цена 2,00 лв.|1,50 лв.|1 $1234");
}

TEST_F(Labels, AreDrawnWithBarsThatCanBeRead)
{
    QImage Image(600, 360, QImage::Format_RGB32);
    Image.fill(Qt::white);
    QPainter Painter(&Image);
    PaintLabel(Painter, Image.rect(), Printer.Labels().first());
    Painter.end();
    if (qEnvironmentVariableIsSet("LABEL_PICTURE"))
        Image.save(qEnvironmentVariable("LABEL_PICTURE"));
    int Height = 0, Tallest = 0; // the height of bars, which unlike letters go on from row to row
    for (int Y = 1; Y < Image.height(); ++Y) {
        int Bars = 0;
        bool GoOn = true;
        for (int X = 1; X < Image.width(); ++X) {
            Bars += qGray(Image.pixel(X, Y)) < 128 && qGray(Image.pixel(X - 1, Y)) >= 128;
            GoOn = GoOn && Image.pixel(X, Y) == Image.pixel(X, Y - 1);
        }
        Height = GoOn && Bars >= 30 ? Height + 1 : 0;
        Tallest = std::max(Tallest, Height);
    }
    EXPECT_GE(Tallest, 60) << "an EAN-13 has thirty bars, here of five millimetres at least";
}

TEST_F(Labels, GoToTheToolWhereThereIsNoPrinter)
{
    EXPECT_REFUSAL(Printer.Print(), "Няма с какво да се отпечатат етикетите") << "no tool is installed";
    for (const char* Name : {"BarcodeLabels", "Stickers"}) {
        const QString Tool = LabelToolFolder(Name) + '/' + Name;
        ASSERT_TRUE(QDir().mkpath(LabelToolFolder(Name)));
        WriteFile(Tool, [](QIODevice& File) { WriteAll(File, "#!/bin/sh\nmv \"$1\" \"$1.seen\"\n"); });
        QFile::setPermissions(Tool, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
    }
    const auto Seen = [&](const QString& Name) {
        const QString Path = TAppOptions::ProgramFolder() + '/' + Name + ".seen";
        EXPECT_TRUE(QTest::qWaitFor([&] { return QFile::exists(Path); }));
        const QString Text = FromWin1251(ReadFile(Path));
        QFile::remove(Path);
        return Text.split("\r\n");
    };
    Printer.Print();
    EXPECT_EQ(Seen("bp.dat").value(1), "$1234[;]Партида[;]2,00[;]1,50[;]1[;][;]0,00[;]0[;][;][;][;]");

    TStickerPrinter Stickers;
    Stickers.Add({"Аспирин", "О'Хара[;]", {2024, 5, 7}, "3 x 1\r\nслед хранене", "P-77", 1.5});
    Stickers.Print();
    EXPECT_EQ(Seen("sp.dat").value(0), "Аспирин[;]О'Хара[;]07.05.2024[;]3 x 1 след хранене[;]P-77[;]1,5[;]");
    for (const char* Name : {"BarcodeLabels", "Stickers"})
        QDir(LabelToolFolder(Name)).removeRecursively();
}
