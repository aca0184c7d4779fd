#include "Platform/grid/Titles.h"
#include "Platform/reports/ListRun.h"

// Titles such as "Цени|Продажна" stand on several levels; each is as high as its longest text asks for.
TPageBlockPtr TListRun::Titles(const TReportFlow& Flow) const
{
    auto Block = std::make_shared<TPageBlock>();
    QStringList Texts;
    for (const TReportColumn* Column : FColumns)
        Texts += Column->Title;
    const std::vector<TTitleCell> Cells = ArrangeTitles(Texts);
    std::vector<qreal> Tops(static_cast<size_t>(TitleLevels(Cells)) + 1, 0);
    for (const TTitleCell& Cell : Cells) {
        const auto First = static_cast<size_t>(Cell.First), Last = First + static_cast<size_t>(Cell.Columns);
        const size_t End = static_cast<size_t>(Cell.Level + Cell.Levels);
        TReportStyle Style;
        Style.Bold = true;
        Style.Angle = FColumns[First]->IsTitleTurned && Cell.Columns == 1 ? 90 : 0;
        Style.Side =
            Cell.Columns > 1 || FPart.FFramed || Style.Angle ? Qt::AlignHCenter : *FStyles[First].Side;
        const qreal Top = Tops[static_cast<size_t>(Cell.Level)] + FGap;
        const qreal Height =
            PrintText(*Block, {FLefts[First] + FPadding, Top}, FLefts[Last] - FLefts[First] - 2 * FPadding,
                      {Cell.Text, {}, {}}, Style, Flow);
        for (size_t Level = End; Level < Tops.size(); ++Level)
            Tops[Level] = qMax(Tops[Level], Top + Height + FGap);
    }
    Block->Height = Tops.back();
    const qreal Width = FLefts.back();
    const QRgb Grey = qRgb(90, 90, 90);
    Block->Shapes.push_back({TPageShape::Fill, {0, 0, Width, Block->Height}, qRgb(236, 236, 236)});
    Block->Shapes.push_back({TPageShape::Line, {0, 0, Width, 0}, Grey});
    PrintRule(*Block, Width, Grey, Flow.Font);
    auto Text = Block->Texts.begin();
    for (const TTitleCell& Cell : Cells) {
        const qreal Left = FLefts[static_cast<size_t>(Cell.First)];
        const qreal Right = FLefts[static_cast<size_t>(Cell.First + Cell.Columns)];
        const qreal Top = Tops[static_cast<size_t>(Cell.Level)];
        const qreal Bottom = Tops[static_cast<size_t>(Cell.Level + Cell.Levels)];
        if (!Cell.Text.isEmpty() && !Flow.Font.IsOnRaster()) {
            Text->Place = {Left + FPadding, Top, Right - Left - 2 * FPadding, Bottom - Top};
            Text->Side |= Qt::AlignVCenter;
            ++Text;
        }
        if (FPart.FFramed)
            Block->Shapes.push_back({TPageShape::Frame, {Left, Top, Right - Left, Bottom - Top}, Grey});
        else if (Cell.Columns > 1)
            Block->Shapes.push_back(
                {TPageShape::Line, {Left + FPadding, Bottom, Right - Left - 2 * FPadding, 0}, Grey});
    }
    Block->Role = TPageBlock::Titles;
    Block->KeepWithNext = true;
    return Block;
}
