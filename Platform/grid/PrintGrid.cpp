#include "Platform/grid/PrintGrid.h"

#include "Platform/grid/Grid.h"
#include "Platform/reports/ReportFiles.h"
#include "Platform/reports/ReportPreview.h"
#include "Platform/reports/ReportTable.h"
#include "Platform/values/Inch.h"

#include <QPrinter>
#include <QRegularExpression>
#include <QtMath>

#include <numeric>

namespace {

// The rows of a grid with their colours, fonts and pictures.
class TGridPart : public TReportPart {
public:
    TGridPart(const TGrid& Grid, TGridTable Table, std::vector<qreal> Lefts)
        : FGrid(Grid), FTable(std::move(Table)), FLefts(std::move(Lefts))
    {}

    void Print(TReportFlow& Flow) const override { Flow.Open(std::make_unique<TGridRun>(*this, Flow)); }

private:
    class TGridRun : public TReportFlow::TRun {
    public:
        TGridRun(const TGridPart& Part, TReportFlow& Flow) : FPart(Part), FFrame(Part.FLefts, true, Flow.Font)
        {
            std::vector<TReportTable::TTitle> Titles;
            for (const TGridTable::TColumn& Column : Part.FTable.Columns())
                Titles.push_back({Column.Title, Column.Alignment});
            FTitles = FFrame.Titles(Titles, Flow);
            Flow.Give(FTitles);
        }

        bool Go(TReportFlow& Flow) override
        {
            const TGridTable& Table = FPart.FTable;
            if (FRow > Table.RowCount() || (FRow == Table.RowCount() && !Table.HasFooter()))
                return false;
            TPageBlock Block;
            Block.Height = Flow.Font.LineHeight(Flow.Letters);
            for (int Column = 0; Column < Table.ColumnCount(); ++Column)
                PrintCell(Block, Column, Flow);
            Block.Height += 2 * FFrame.Gap;
            for (TPageShape& Colour : Block.Shapes)
                Colour.Place.setHeight(Block.Height);
            FFrame.DrawLines(Block);
            Block.Above = FTitles;
            Block.KeepWithNext = FRow + 1 == Table.RowCount() && Table.HasFooter();
            Flow.Give(std::move(Block));
            ++FRow;
            return true;
        }

    private:
        void PrintCell(TPageBlock& Block, int Column, const TReportFlow& Flow) const
        {
            const TGridTable& Table = FPart.FTable;
            const int Index = Table.Columns()[Column].Index;
            const bool IsFooter = FRow == Table.RowCount();
            const TGridCell Cell =
                IsFooter ? FPart.FGrid.FooterCell(Index) : FPart.FGrid.Cell(Table.GridRow(FRow), Index);
            const auto At = static_cast<size_t>(Column);
            if (Cell.Background.isValid())
                Block.Shapes.push_back({TPageShape::Fill,
                                        {FFrame.Lefts[At], 0, FFrame.Lefts[At + 1] - FFrame.Lefts[At], 0},
                                        Cell.Background.rgb()});
            if (!Cell.Picture.isNull()) {
                const qreal Size = Flow.Font.LineHeight(Flow.Letters);
                Block.Pictures.push_back(
                    {{FFrame.Left(At) + (FFrame.Width(At) - Size) / 2, FFrame.Gap, Size, Size},
                     Cell.Picture.pixmap(64).toImage()});
                return;
            }
            TReportStyle Style;
            Style.Bold = Cell.Font.bold();
            Style.Italic = Cell.Font.italic();
            Style.Side = Cell.Alignment & Qt::AlignHorizontal_Mask;
            if (Cell.Colour.isValid())
                Style.Colour = Cell.Colour.rgb();
            const QString Text = IsFooter ? Cell.Text : Table.Text(FRow, Column);
            Block.Height = qMax(Block.Height, PrintText(Block, {FFrame.Left(At), FFrame.Gap},
                                                        FFrame.Width(At), {Text, {}, {}}, Style, Flow));
        }

        const TGridPart& FPart;
        TReportTable FFrame;
        TPageBlockPtr FTitles;
        int FRow = 0; // the footer follows the last one
    };

    const TGrid& FGrid;
    const TGridTable FTable;
    std::vector<qreal> FLefts;
};

// How wide the columns of a grid are on paper, in pixels of the screen: as
// wide as their texts, and no wider than on the screen. The letters shrink
// with the whole table, so every column that is too wide makes them smaller.
class TPrintedWidths {
public:
    TPrintedWidths(const TGridTable& Table, const QFontMetrics& Letters)
    {
        constexpr int Margins = 8, RowsToMeasure = 1000;
        static const QRegularExpression Between("[ |\n]");
        const auto Width = [&](const QString& Text) { return Letters.horizontalAdvance(Text) + Margins; };
        for (int Column = 0; Column < Table.ColumnCount(); ++Column) {
            const TGridTable::TColumn& Described = Table.Columns()[Column];
            int Least = 0; // in which no word is broken
            for (const QString& Word : Described.Title.split(Between))
                Least = std::max(Least, Width(Word) * 11 / 10); // titles are bold
            int Whole = std::max(Least, Width(Described.Footer));
            const bool Wraps = Described.Mask.isEmpty() && !(Described.Alignment & Qt::AlignRight);
            qsizetype Longest = 0;
            for (int Row = 0; Row < Table.RowCount(); ++Row) {
                const QString Text = Table.Text(Row, Column);
                if (Row >= RowsToMeasure && Text.size() <= Longest)
                    continue;
                Longest = std::max(Longest, Text.size());
                Whole = std::max(Whole, Width(Text));
                for (const QString& Word : Wraps ? Text.split(' ') : QStringList(Text))
                    Least = std::max(Least, Width(Word));
            }
            FWidths.push_back(std::min(Described.Width, Whole));
            FLeast.push_back(std::min(Least, FWidths.back()));
        }
    }

    int Sum() const { return std::reduce(FWidths.begin(), FWidths.end()); }

    // The widest texts take several lines, until all columns fit or no word may become narrower.
    void Wrap(int Room)
    {
        for (int Excess = Sum() - Room; Excess > 0; --Excess) {
            int Widest = -1;
            for (int At = 0; At < std::ssize(FWidths); ++At)
                if (FWidths[At] > FLeast[At] && (Widest < 0 || FWidths[At] > FWidths[Widest]))
                    Widest = At;
            if (Widest < 0)
                return;
            --FWidths[Widest];
        }
    }

    std::vector<qreal> Lefts(qreal Scale) const
    {
        std::vector<qreal> Result{0};
        for (const int Width : FWidths)
            Result.push_back(Result.back() + Width * Scale);
        return Result;
    }

private:
    std::vector<int> FWidths, FLeast;
};

} // namespace

TPrintGrid::TPrintGrid(const TGrid& Grid, TGridTable::EPart Part) : FGrid(Grid), FTable(Grid, Part) {}

std::unique_ptr<TReportPages> TPrintGrid::Pages(const QPageLayout& Paper) const
{
    const auto Layout = TReportLayout::Read(QString(Title.isEmpty() ? "" : "title \"{Title}\"\n") +
                                            "top\n    \"{Header}\" small right\n"
                                            "bottom\n    \"Стр. {page} от {pages}\" small right\n");
    if (Header.isEmpty())
        Layout->Top.clear();
    Layout->Paper = Paper;
    Layout->FontFamily = FGrid.font().family();

    constexpr qreal SmallestLetters = 6; // points
    const qreal Pixel = MillimetresPerInch / FGrid.logicalDpiX();
    const qreal Room = Paper.paintRect(QPageLayout::Millimeter).width() / Pixel;
    const qreal Letters = QFontInfo(FGrid.font()).pointSizeF();
    const qreal MostRoom = Room * Letters / SmallestLetters; // for letters that can still be read
    TGridTable Table = FTable;
    TPrintedWidths Widths(Table, QFontMetrics(FGrid.font()));
    if (Widths.Sum() > MostRoom) { // empty columns that fit stay: people write into them
        Table.LeaveOutEmptyColumns();
        Widths = TPrintedWidths(Table, QFontMetrics(FGrid.font()));
        Widths.Wrap(qFloor(MostRoom));
    }
    const qreal Scale = qMin(1.0, Room / qMax(Widths.Sum(), 1));
    Layout->Letters.Size = static_cast<float>(Letters * Scale);
    Layout->Parts.push_back(
        std::make_unique<TGridPart>(FGrid, std::move(Table), Widths.Lefts(Scale * Pixel)));

    TReportData Data;
    Data.OnVariable = [Title = Title, Header = Header](const QString& Name, QVariant& Value) {
        if (Name != "Title" && Name != "Header")
            return false;
        Value = Name == "Title" ? Title : Header;
        return true;
    };
    return std::make_unique<TReportPages>(Layout, Data);
}

void TPrintGrid::Print(QPrinter& Printer)
{
    PrintPages(*Pages(Printer.pageLayout()), Printer);
}

void TPrintGrid::Preview(QWidget* Owner)
{
    QPageLayout Paper(QPageSize(QPageSize::A4), QPageLayout::Portrait, {10, 10, 10, 10},
                      QPageLayout::Millimeter);
    int Width = 0;
    for (const TGridTable::TColumn& Column : FTable.Columns())
        Width += Column.Width;
    if (Width * MillimetresPerInch / FGrid.logicalDpiX() >
        Paper.paintRect(QPageLayout::Millimeter).width() * 1.2)
        Paper.setOrientation(QPageLayout::Landscape);
    TReportPreview(Pages(Paper), Owner).ShowModal();
}
