#include "Platform/grid/PrintGrid.h"

#include "Platform/grid/Grid.h"
#include "Platform/reports/ReportFiles.h"
#include "Platform/reports/ReportPreview.h"
#include "Platform/reports/ReportTable.h"
#include "Platform/values/Inch.h"

#include <QPrinter>

namespace {

// The rows of a grid with their colours, fonts and pictures.
class TGridPart : public TReportPart {
public:
    TGridPart(const TGrid& Grid, const TGridTable& Table, std::vector<qreal> Lefts)
        : FGrid(Grid), FTable(Table), FLefts(std::move(Lefts))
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
    const TGridTable& FTable;
    std::vector<qreal> FLefts;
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

    const qreal Room = Paper.paintRect(QPageLayout::Millimeter).width();
    std::vector<qreal> Lefts{0};
    for (const TGridTable::TColumn& Column : FTable.Columns())
        Lefts.push_back(Lefts.back() + Column.Width * MillimetresPerInch / FGrid.logicalDpiX());
    const qreal Scale = qMin(1.0, Room / qMax(Lefts.back(), 1.0));
    for (qreal& Left : Lefts)
        Left *= Scale;
    Layout->Letters.Size = static_cast<float>(QFontInfo(FGrid.font()).pointSizeF() * Scale);
    Layout->Parts.push_back(std::make_unique<TGridPart>(FGrid, FTable, std::move(Lefts)));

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
