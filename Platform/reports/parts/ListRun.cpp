#include "Platform/reports/parts/ListRun.h"

TListRun::TListRun(const TListPart& Part, TReportFlow& Flow)
    : FPart(Part), FScope(Flow.Scope), FRows{Part.FPipeline, Flow.Scope.Open(Part.FPipeline), 0, 0, -1}
{
    if (FRows.DataSet)
        FInside.emplace(Flow.Scope, FRows);
    HasRow(0); // conditions of the whole list are asked of its first row
    std::vector<qreal> Widths;
    std::vector<TReportTable::TTitle> Titles;
    for (const TReportColumn& Column : Part.FColumns) {
        if (!Column.When.Holds(Flow.Scope))
            continue;
        FColumns.push_back(&Column);
        FStyles.push_back(Column.Style);
        FStyles.back().Side = Column.Side(Flow.Scope);
        FHasTotals = FHasTotals || Column.HasTotal;
        Widths.push_back(Column.Width);
        Titles.push_back({Column.Title.Print(Flow.Scope).Text, *FStyles.back().Side, Column.IsTitleTurned});
    }
    for (const TListPart::TGroup& Group : Part.FGroups)
        if (Group.When.Holds(Flow.Scope))
            FLevels.push_back(&Group);
    FTable.emplace(ShareWidths(Widths, Flow.Room.width()), Part.FFramed, Flow.Font);
    if (!Part.FFramed && !Flow.Font.IsOnRaster()) // a number and the text beside it would read as one
        for (size_t At = 1; At < FStyles.size(); ++At)
            if (FStyles[At - 1].Side == Qt::AlignRight && FStyles[At].Side != Qt::AlignRight)
                FTable->Starts[At] += 1;
    FAbove.push_back(FTable->Titles(Titles, Flow));
    Flow.Give(FAbove.back());
    FRows.Row = -1;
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
    Block.KeepWithNext = // sums and signatures don't stand on a page without a row
        (FHasTotals && EndsGroup) || !HasRow(Next + 1) || IsSum(Next + 1);
    Flow.Give(std::move(Block));
    return true;
}

QString TListRun::Key(size_t Group, int Row)
{
    const int Current = std::exchange(FRows.Row, Row);
    const QString Key = FLevels[Group]->Key.Print(FScope).Text;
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
    for (size_t Group = From; Group < FLevels.size(); ++Group) {
        FGroups.push_back(RangeOf(Group, FRows.Row));
        if (FLevels[Group]->StartsPage && FRows.Row > 0)
            Flow.StartPage();
        const QString Text = FLevels[Group]->Head.Print(Flow.Scope).Text;
        TPageBlock Head = GroupHead(Flow, Text, Group);
        Head.KeepWithNext = true;
        Flow.Give(std::move(Head));
        TPageBlock Again = GroupHead(Flow, Text + " (продължение)", Group);
        Again.Role = TPageBlock::Furniture;
        FAbove.push_back(Text.isEmpty() ? FAbove.back()
                                        : std::make_shared<const TPageBlock>(std::move(Again)));
    }
}

void TListRun::CloseGroups(TReportFlow& Flow, size_t From)
{
    while (FGroups.size() > From) {
        const TListPart::TGroup& Group = *FLevels[FGroups.size() - 1];
        if (FHasTotals || !Group.Total.IsEmpty())
            GiveTotals(Flow, Group.Total, FGroups.back(), false);
        FGroups.pop_back();
        FAbove.pop_back();
    }
}

bool TListRun::IsSum(int Row)
{
    if (std::ranges::none_of(FPart.FRowStyles, &TListPart::TRowStyle::AreSums))
        return false;
    const int Current = std::exchange(FRows.Row, Row);
    const bool Is = std::ranges::any_of(FPart.FRowStyles, [this](const TListPart::TRowStyle& Rows) {
        return Rows.AreSums && Rows.When.Holds(FScope);
    });
    FRows.Row = Current;
    return Is;
}

static bool IsZero(const QString& Number)
{
    return Number.contains('0') && std::ranges::none_of(Number, [](QChar Char) {
               return Char.isLetter() || (Char.isDigit() && Char != '0');
           });
}

TReportText::TPrinted TListRun::Content(size_t Column) const
{
    TReportText::TPrinted Printed = FColumns[Column]->Content.Print(FScope);
    if (FPart.FHidesZeros && FColumns[Column]->HasTotal && IsZero(Printed.Text))
        Printed.Text.clear();
    return Printed;
}

TPageBlock TListRun::Row(TReportFlow& Flow) const
{
    TPageBlock Block;
    Block.Texts.reserve(FColumns.size());
    std::vector<TReportStyle> Changed;
    for (const TListPart::TRowStyle& Rows : FPart.FRowStyles)
        if (Rows.When.Holds(Flow.Scope)) {
            if (Changed.empty())
                Changed = FStyles;
            for (TReportStyle& Style : Changed)
                Style.Add(Rows.Style);
        }
    const std::vector<TReportStyle>& Styles = Changed.empty() ? FStyles : Changed;
    for (size_t At = 0; At < FColumns.size(); ++At)
        Block.Height = qMax(Block.Height, PrintText(Block, {FTable->Left(At), FTable->Gap}, FTable->Width(At),
                                                    Content(At), Styles[At], Flow));
    Block.Height = qMax(Block.Height, Flow.Font.LineHeight(Flow.Letters)) + 2 * FTable->Gap;
    Block.Above = FAbove.back();
    FTable->DrawLines(Block);
    return Block;
}

TPageBlock TListRun::GroupHead(const TReportFlow& Flow, const QString& Text, size_t Level) const
{
    TPageBlock Block;
    TReportStyle Style;
    Style.Bold = true;
    const qreal Indent = FTable->Padding + 4 * static_cast<qreal>(Level),
                Above = Flow.Font.IsOnRaster() ? 0 : 1.6;
    Block.Height = PrintText(Block, {Indent, Above}, FTable->Right() - Indent, {Text, {}, {}}, Style, Flow);
    Block.Height += Above + FTable->Gap;
    Block.Above = FAbove.back();
    FTable->DrawLines(Block);
    if (FPart.FFramed) // one cell over all columns
        Block.Shapes.erase(Block.Shapes.begin() + 2, Block.Shapes.end() - 1);
    return Block;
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
    const char* Usual = !IsUsual ? "" : OfAll && !FLevels.empty() ? "Всичко:" : "Общо:";
    const TReportText::TPrinted Words =
        !IsUsual && Rows.To > 0 ? Label.Print(Flow.Scope) : TReportText::TPrinted{Usual, {}, {}};
    const qreal Room = FTable->Lefts[First] - 2 * FTable->Padding;
    if (Room > 15) {
        Bold.Side = First < FColumns.size() ? Qt::AlignRight : Qt::AlignLeft;
        Block.Height = PrintText(Block, {FTable->Padding, FTable->Gap}, Room, Words, Bold, Flow);
    } else if (!IsUsual) {
        Block.Height = PrintText(Block, {FTable->Padding, FTable->Gap}, FTable->Right() - 2 * FTable->Padding,
                                 Words, Bold, Flow);
    }
    const qreal Top = Room > 15 ? FTable->Gap : FTable->Gap + Block.Height;
    for (size_t At = First; At < FColumns.size(); ++At) {
        if (!FColumns[At]->HasTotal)
            continue;
        TReportStyle Style = FStyles[At];
        Style.Bold = true;
        const qreal Height = PrintText(Block, {FTable->Left(At), Top}, FTable->Width(At),
                                       FColumns[At]->Total.Print(Flow.Scope), Style, Flow);
        Block.Height = qMax(Block.Height, Top - FTable->Gap + Height);
    }
    Block.Height += 2 * FTable->Gap;
    Block.Role = TPageBlock::Total;
    Block.Above = FAbove.back();
    Block.KeepWithNext = !HasRow(Rows.To);
    if (OfAll)
        Block.Shapes.push_back(
            {TPageShape::Fill, {0, 0, FTable->Right(), Block.Height}, TReportTable::LightGrey});
    PrintRule(Block, FTable->Right(), TReportTable::DarkGrey, Flow.Font);
    if (FPart.FFramed)
        Block.Shapes.push_back(
            {TPageShape::Frame, {0, 0, FTable->Right(), Block.Height}, TReportTable::DarkGrey});
    FRows.From = Current.From;
    FRows.To = Current.To;
    FRows.Row = Current.Row;
    Flow.Give(std::move(Block));
}
