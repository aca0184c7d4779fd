#include "Platform/reports/PagesTable.h"

#include "Platform/values/Inch.h"

#include <algorithm>
#include <set>

namespace {

constexpr qreal Near = 1.2; // millimetres between what counts as the same place

void AddPlace(std::vector<qreal>& Places, qreal Place)
{
    const auto After = std::lower_bound(Places.begin(), Places.end(), Place - Near);
    if (After == Places.end() || *After > Place + Near)
        Places.insert(std::lower_bound(Places.begin(), Places.end(), Place), Place);
}

} // namespace

TPagesTable::TPagesTable(TReportPages& Pages) : FPages(Pages)
{
    std::set<const TPageBlock*> Titles;
    const int Count = Pages.Count();
    for (int Page = 0; Page < Count; ++Page)
        for (const auto& [At, Block] : Pages.Page(Page)->Blocks) {
            if (Block->Role == TPageBlock::Furniture ||
                (Block->Role == TPageBlock::Titles && !Titles.insert(Block.get()).second))
                continue;
            std::vector<qreal> Tops;
            for (const TPageText& Text : Block->Texts) {
                AddPlace(Tops, Text.Place.top());
                AddPlace(FLefts, Text.Place.left());
            }
            for (const qreal Top : Tops)
                FLines.push_back({Block.get(), Top, Pages.Page(Page)});
        }
}

int TPagesTable::ColumnAt(qreal Left) const
{
    const auto After = std::lower_bound(FLefts.begin(), FLefts.end(), Left - Near);
    return static_cast<int>(
        qMin(After - FLefts.begin(), qMax<qptrdiff>(static_cast<qptrdiff>(FLefts.size()) - 1, 0)));
}

TTextTable TPagesTable::ToTextTable() const
{
    const QRectF Room = FPages.Layout().Paper.paintRect(QPageLayout::Millimeter);
    TTextTable Table;
    for (size_t At = 0; At < FLefts.size(); ++At)
        Table.Widths.push_back(
            qRound(((At + 1 < FLefts.size() ? FLefts[At + 1] : Room.width()) - FLefts[At]) * 96 /
                   MillimetresPerInch));
    if (Table.Widths.empty())
        Table.Widths.push_back(100);
    Table.RowCount = static_cast<int>(FLines.size());
    Table.Row = [this](int Index) { return Row(Index); };
    Table.HasFrames = false;
    Table.IsLandscape = FPages.Layout().Paper.orientation() == QPageLayout::Landscape;
    return Table;
}

TTableRow TPagesTable::Row(int Index) const
{
    const TLine& Line = FLines[static_cast<size_t>(Index)];
    TTableRow Row;
    for (const TPageText& Text : Line.Block->Texts) {
        if (std::abs(Text.Place.top() - Line.Top) > Near)
            continue;
        TTableCell Cell{.Column = ColumnAt(Text.Place.left()),
                        .Text = Text.Value.isValid() ? QString(Text.Text).replace('\n', ' ') : Text.Text,
                        .Value = Text.Value,
                        .Mask = Text.Mask,
                        .Alignment = Text.Side,
                        .IsBold = Text.Letters.Bold};
        const auto End = std::lower_bound(FLefts.begin(), FLefts.end(), Text.Place.right() - Near);
        Cell.Columns = qMax(1, static_cast<int>(End - FLefts.begin()) - Cell.Column);
        for (size_t Below = static_cast<size_t>(Index) + 1;
             Below < FLines.size() && FLines[Below].Block == Line.Block &&
             FLines[Below].Top < Text.Place.bottom() - Near;
             ++Below)
            ++Cell.Rows;
        if (Cell.Text.contains(PageCountMark))
            Cell.Text.replace(PageCountMark, FPages.CountText(*Line.Page));
        Row.push_back(std::move(Cell));
    }
    std::sort(Row.begin(), Row.end(),
              [](const TTableCell& A, const TTableCell& B) { return A.Column < B.Column; });
    return Row;
}
