// Printing a list of 10,000 rows on 200 pages to a PDF. It may take three times as long as drawing the same
// texts directly, and the first page must be there after a tenth of the time.
#include "Platform/data/MemTable.h"
#include "Platform/reports/PagePainter.h"
#include "Platform/reports/ReportFiles.h"

#include <benchmark/benchmark.h>

#include <QBuffer>
#include <QPdfWriter>
#include <QTemporaryDir>

namespace {

const char Layout[] = R"(
title "Наличности"
list Goods
    NAME     "Наименование"
    PRODUCER "Производител" 40
    EXPIRES  "Годност"      22
    LEFT_QNT "Налично"      18 sum
    PRICE    "Цена"         20 #,##0.00
    total "Общо {count} стоки:"
)";

TMemTable& Goods()
{
    static TMemTable Table{{{"NAME", TFieldType::String, 60},
                            {"PRODUCER", TFieldType::String, 40},
                            {"EXPIRES", TFieldType::Date},
                            {"LEFT_QNT", TFieldType::Integer},
                            {"PRICE", TFieldType::Currency}}};
    if (!Table.IsOpen()) {
        Table.Open();
        for (int Row = 0; Row < 10'000; ++Row)
            Table.AppendRow({QString("Аспирин %1 мг табл. х 20").arg(Row),
                             QString("Производител %1").arg(Row % 90), QDate(2026, 1, 1).addDays(Row % 900),
                             Row % 70, Currency::FromUnits(Row * 1234)});
    }
    return Table;
}

std::unique_ptr<TReportPages> Pages()
{
    TReportData Data;
    Data.Pipelines["Goods"] = &Goods();
    return std::make_unique<TReportPages>(TReportLayout::Read(Layout), Data);
}

void FirstPage(benchmark::State& State)
{
    constexpr double DotsPerMm = 4; // of an ordinary screen
    Goods();
    for (auto _ : State) {
        const auto Made = Pages();
        QImage Screen((Made->PaperSize() * DotsPerMm).toSize(), QImage::Format_RGB32);
        QPainter Painter(&Screen);
        TPagePainter(Painter, *Made, DotsPerMm).Paint(*Made->Page(0));
    }
}

void AllPages(benchmark::State& State)
{
    Goods();
    int Count = 0;
    for (auto _ : State)
        Count = Pages()->Count();
    State.counters["pages"] = Count;
}

void WholePdf(benchmark::State& State)
{
    const QTemporaryDir Folder;
    Goods();
    for (auto _ : State)
        SavePdf(*Pages(), Folder.filePath("Report.pdf"));
}

void BareDrawing(benchmark::State& State)
{
    struct TDrawn {
        QFont Font;
        QPointF At;
        QString Text;
    };
    constexpr double Dots = 600 / 25.4;
    const auto Made = Pages();
    std::vector<std::vector<TDrawn>> Texts(static_cast<size_t>(Made->Count()));
    for (size_t Page = 0; Page < Texts.size(); ++Page)
        for (const auto& [At, Block] : Made->Page(static_cast<int>(Page))->Blocks)
            for (const TPageText& Text : Block->Texts)
                Texts[Page].push_back(
                    {Made->Font().Font(Text.Letters), (At + Text.Place.bottomLeft()) * Dots, Text.Text});
    for (auto _ : State) {
        QBuffer File;
        File.open(QIODevice::WriteOnly);
        QPdfWriter Writer(&File);
        Writer.setResolution(600);
        QPainter Painter(&Writer);
        for (const auto& Page : Texts) {
            for (const TDrawn& Text : Page) {
                Painter.setFont(Text.Font);
                Painter.drawText(Text.At, Text.Text);
            }
            Writer.newPage();
        }
    }
}

BENCHMARK(FirstPage)->Unit(benchmark::kMillisecond);
BENCHMARK(AllPages)->Unit(benchmark::kMillisecond);
BENCHMARK(WholePdf)->Unit(benchmark::kMillisecond);
BENCHMARK(BareDrawing)->Unit(benchmark::kMillisecond);

} // namespace
