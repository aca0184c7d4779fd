#include "Platform/reports/ReportTable.h"

#include "Platform/tables/Titles.h"

TReportTable::TReportTable(std::vector<qreal> Lefts, bool IsFramed, const TReportFont& Font)
    : Lefts(std::move(Lefts)),
      IsFramed(IsFramed),
      Padding(Font.IsOnRaster() ? TReportFont::SignWidth / 2 : 1),
      Gap(Font.IsOnRaster() ? 0 : 0.6)
{
    for (const qreal Left : this->Lefts)
        Starts.push_back(Left + Padding);
}

void TReportTable::DrawLines(TPageBlock& Row) const
{
    Row.Shapes.push_back({TPageShape::Line, {0, Row.Height, Right(), 0}, IsFramed ? DarkGrey : LineGrey});
    if (IsFramed)
        for (const qreal Left : Lefts)
            Row.Shapes.push_back({TPageShape::Line, {Left, 0, 0, Row.Height}, DarkGrey});
}

// A level is as high as its longest text asks for; a title in the middle of its cell.
TPageBlockPtr TReportTable::Titles(const std::vector<TTitle>& Columns, const TReportFlow& Flow) const
{
    auto Block = std::make_shared<TPageBlock>();
    QStringList Texts;
    for (const TTitle& Column : Columns)
        Texts += Column.Text;
    const std::vector<TTitleCell> Cells = ArrangeTitles(Texts);
    std::vector<qreal> Tops(static_cast<size_t>(TitleLevels(Cells)) + 1, 0);
    for (const TTitleCell& Cell : Cells) {
        const auto First = static_cast<size_t>(Cell.First);
        const bool IsShared = Cell.Columns > 1;
        TReportStyle Style;
        Style.Bold = true;
        Style.Angle = Columns[First].IsTurned && !IsShared ? 90 : 0;
        Style.Side = IsShared || IsFramed || Style.Angle ? Qt::AlignHCenter : Columns[First].Side;
        const qreal Top = Tops[static_cast<size_t>(Cell.Level)] + Gap;
        const qreal Height =
            PrintText(*Block, {Left(First), Top}, Width(First, static_cast<size_t>(Cell.Columns)),
                      {Cell.Text, {}, {}}, Style, Flow);
        for (auto Level = static_cast<size_t>(Cell.Level + Cell.Levels); Level < Tops.size(); ++Level)
            Tops[Level] = qMax(Tops[Level], Top + Height + Gap);
    }
    Block->Height = Tops.back();
    Block->Shapes.push_back({TPageShape::Fill, {0, 0, Right(), Block->Height}, LightGrey});
    Block->Shapes.push_back({TPageShape::Line, {0, 0, Right(), 0}, DarkGrey});
    PrintRule(*Block, Right(), DarkGrey, Flow.Font);
    auto Text = Block->Texts.begin();
    for (const TTitleCell& Cell : Cells) {
        const auto First = static_cast<size_t>(Cell.First), Count = static_cast<size_t>(Cell.Columns);
        const qreal Top = Tops[static_cast<size_t>(Cell.Level)];
        const qreal Bottom = Tops[static_cast<size_t>(Cell.Level + Cell.Levels)];
        if (!Cell.Text.isEmpty() && !Flow.Font.IsOnRaster()) {
            Text->Place = {Left(First), Top, Width(First, Count), Bottom - Top};
            Text->Side |= Qt::AlignVCenter;
            ++Text;
        }
        if (IsFramed)
            Block->Shapes.push_back({TPageShape::Frame,
                                     {Lefts[First], Top, Lefts[First + Count] - Lefts[First], Bottom - Top},
                                     DarkGrey});
        else if (Count > 1)
            Block->Shapes.push_back(
                {TPageShape::Line, {Left(First), Bottom, Width(First, Count), 0}, DarkGrey});
    }
    Block->Role = TPageBlock::Titles;
    Block->KeepWithNext = true;
    return Block;
}
