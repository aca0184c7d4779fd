#include "Platform/reports/ListRun.h"

namespace {

constexpr QRgb LightGrey = qRgb(236, 236, 236), LineGrey = qRgb(190, 190, 190), DarkGrey = qRgb(90, 90, 90);

} // namespace

TListRun::TListRun(const TListPart& Part, TReportFlow& Flow)
    : FPart(Part),
      FScope(Flow.Scope),
      FRows{Part.FPipeline, Flow.Scope.Open(Part.FPipeline), -1, 0, -1},
      FPadding(Flow.Font.IsOnRaster() ? TReportFont::SignWidth / 2 : 1),
      FGap(Flow.Font.IsOnRaster() ? 0 : 0.6)
{
    if (FRows.DataSet)
        FInside.emplace(Flow.Scope, FRows);
    std::vector<qreal> Widths;
    for (const TReportColumn& Column : Part.FColumns) {
        if (!Column.When.IsEmpty() && !Column.When.Holds(Flow.Scope))
            continue;
        FColumns.push_back(&Column);
        FStyles.push_back(Column.Style);
        FStyles.back().Side = Column.Side(Flow.Scope);
        FHasTotals = FHasTotals || Column.HasTotal;
        Widths.push_back(Column.Width);
    }
    FLefts = ShareWidths(Widths, Flow.Room.width());
    FTitles = Titles(Flow);
    Flow.Give(FTitles);
}

bool TListRun::HasRow(int Row) const
{
    if (!FRows.DataSet)
        return false;
    FRows.DataSet->Fetch(Row + 1);
    return Row < FRows.DataSet->KnownRows();
}

bool TListRun::Go(TReportFlow& Flow)
{
    const int Next = FRows.Row + 1;
    const bool IsOver = !HasRow(Next);
    size_t Same = 0; // groups that go on
    while (!IsOver && Same < FGroups.size() && Next < FGroups[Same].To)
        ++Same;
    if (FGroups.size() > Same)
        CloseGroups(Flow, Same);
    if (IsOver) {
        if (FRows.DataSet && (FHasTotals || !FPart.FTotal.IsEmpty()))
            GiveTotals(Flow, FPart.FTotal, {0, FRows.DataSet->KnownRows()}, true);
        return false;
    }
    FRows.Row = Next;
    OpenGroups(Flow, Same);

    TPageBlock Block = Row(Flow);
    const bool EndsGroup = !FGroups.empty() && Next + 1 == FGroups.back().To;
    Block.KeepWithNext =
        (FHasTotals && EndsGroup) || ((FHasTotals || !FPart.FTotal.IsEmpty()) && !HasRow(Next + 1));
    Flow.Give(std::move(Block));
    return true;
}

QString TListRun::Key(size_t Group, int Row)
{
    const int Current = std::exchange(FRows.Row, Row);
    const QString Key = FPart.FGroups[Group].Key.Print(FScope).Text;
    FRows.Row = Current;
    return Key;
}

TListRun::TRange TListRun::RangeOf(size_t Group, int Row)
{
    const QString Same = Key(Group, Row);
    int End = Row + 1;
    while (HasRow(End) && (Group == 0 || End < FGroups[Group - 1].To) && Key(Group, End) == Same)
        ++End;
    return {Row, End};
}

void TListRun::OpenGroups(TReportFlow& Flow, size_t From)
{
    for (size_t Group = From; Group < FPart.FGroups.size(); ++Group) {
        FGroups.push_back(RangeOf(Group, FRows.Row));
        if (FPart.FGroups[Group].StartsPage && FRows.Row > 0)
            Flow.StartPage();
        GiveHead(Flow, FPart.FGroups[Group].Head, Group);
    }
}

void TListRun::CloseGroups(TReportFlow& Flow, size_t From)
{
    while (FGroups.size() > From) {
        const TListPart::TGroup& Group = FPart.FGroups[FGroups.size() - 1];
        if (FHasTotals || !Group.Total.IsEmpty())
            GiveTotals(Flow, Group.Total, FGroups.back(), false);
        FGroups.pop_back();
    }
}

TPageBlock TListRun::Row(TReportFlow& Flow) const
{
    TPageBlock Block;
    Block.Texts.reserve(FColumns.size());
    for (size_t At = 0; At < FColumns.size(); ++At)
        Block.Height =
            qMax(Block.Height, PrintText(Block, {Left(At), FGap}, Width(At),
                                         FColumns[At]->Content.Print(Flow.Scope), FStyles[At], Flow));
    Block.Height = qMax(Block.Height, Flow.Font.LineHeight(Flow.Letters)) + 2 * FGap;
    Block.Above = FTitles;
    DrawGrid(Block);
    return Block;
}

void TListRun::DrawGrid(TPageBlock& Block) const
{
    const qreal Right = FLefts.back();
    Block.Shapes.push_back(
        {TPageShape::Line, {0, Block.Height, Right, 0}, FPart.FFramed ? DarkGrey : LineGrey});
    if (FPart.FFramed)
        for (const qreal Left : FLefts)
            Block.Shapes.push_back({TPageShape::Line, {Left, 0, 0, Block.Height}, DarkGrey});
}

void TListRun::GiveHead(TReportFlow& Flow, const TReportText& Text, size_t Level)
{
    TPageBlock Block;
    TReportStyle Style;
    Style.Bold = true;
    const qreal Indent = FPadding + 4 * static_cast<qreal>(Level), Above = Flow.Font.IsOnRaster() ? 0 : 1.6;
    Block.Height =
        PrintText(Block, {Indent, Above}, FLefts.back() - Indent, Text.Print(Flow.Scope), Style, Flow);
    Block.Height += Above + FGap;
    Block.KeepWithNext = true;
    Block.Above = FTitles;
    DrawGrid(Block);
    if (FPart.FFramed) // one cell over all columns
        Block.Shapes.erase(Block.Shapes.begin() + 2, Block.Shapes.end() - 1);
    Flow.Give(std::move(Block));
}

void TListRun::GiveTotals(TReportFlow& Flow, const TReportText& Label, TRange Rows, bool OfAll)
{
    const TReportScope::TRows Current = FRows;
    FRows.From = Rows.From;
    FRows.To = Rows.To;
    FRows.Row = qMax(Rows.To - 1, 0);

    TPageBlock Block;
    size_t First = 0;
    while (First < FColumns.size() && !FColumns[First]->HasTotal)
        ++First;
    TReportStyle Bold;
    Bold.Bold = true;
    const bool IsUsual = Label.IsEmpty();
    const TReportText::TPrinted Words = !IsUsual && Rows.To > 0
                                            ? Label.Print(Flow.Scope)
                                            : TReportText::TPrinted{IsUsual ? "Общо:" : "", {}, {}};
    const qreal Room = FLefts[First] - 2 * FPadding;
    if (Room > 15) {
        Bold.Side = First < FColumns.size() ? Qt::AlignRight : Qt::AlignLeft;
        Block.Height = PrintText(Block, {FPadding, FGap}, Room, Words, Bold, Flow);
    } else if (!IsUsual) {
        Block.Height = PrintText(Block, {FPadding, FGap}, FLefts.back() - 2 * FPadding, Words, Bold, Flow);
    }
    const qreal Top = Room > 15 ? FGap : FGap + Block.Height;
    for (size_t At = First; At < FColumns.size(); ++At) {
        if (!FColumns[At]->HasTotal)
            continue;
        TReportStyle Style = FStyles[At];
        Style.Bold = true;
        const qreal Height =
            PrintText(Block, {Left(At), Top}, Width(At), FColumns[At]->Total.Print(Flow.Scope), Style, Flow);
        Block.Height = qMax(Block.Height, Top - FGap + Height);
    }
    Block.Height += 2 * FGap;
    Block.Role = TPageBlock::Total;
    Block.Above = FTitles;
    Block.KeepWithNext = !OfAll && !HasRow(Rows.To);
    if (OfAll)
        Block.Shapes.push_back({TPageShape::Fill, {0, 0, FLefts.back(), Block.Height}, LightGrey});
    PrintRule(Block, FLefts.back(), DarkGrey, Flow.Font);
    if (FPart.FFramed)
        Block.Shapes.push_back({TPageShape::Frame, {0, 0, FLefts.back(), Block.Height}, DarkGrey});
    FRows.From = Current.From;
    FRows.To = Current.To;
    FRows.Row = Current.Row;
    Flow.Give(std::move(Block));
}
