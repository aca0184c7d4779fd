// Where the parts of a grid stand: titles and filter above,
// footer below the rows, both moving sideways with them.
#include "Platform/grid/Grid.h"

#include "Platform/grid/GridFilter.h"
#include "Platform/grid/GridFooter.h"
#include "Platform/grid/GridHeader.h"
#include "Platform/grid/GridModel.h"

#include <QScopedValueRollback>
#include <QScrollBar>

#include <numeric>

namespace {

// Where the view's edge leaves only a sliver of a column, the widest text before it takes that room, too.
void PushSliverOut(const QHeaderView& Titles, const std::vector<int>& Spare, int Room, int Sliver,
                   std::vector<int>& Widths)
{
    int Widest = -1;
    for (int At = 0; At < Titles.count(); ++At) {
        const int Column = Titles.logicalIndex(At);
        if (Widths[Column] > Room) {
            if (Widest >= 0 && Room < Sliver)
                Widths[Widest] += Room;
            return;
        }
        Room -= Widths[Column];
        if (Spare[Column] > (Widest < 0 ? 0 : Spare[Widest]))
            Widest = Column;
    }
}

} // namespace

void TGrid::updateGeometries()
{
    if (FArranging)
        return;
    const QScopedValueRollback Arranging(FArranging, true);
    // A scroll bar that comes or goes changes the room for the rows. Two of them may drive each other in and
    // out without an end; the last state is as good as the one before.
    constexpr int Enough = 4;
    QSize Before;
    for (int Round = 0; Round < Enough && Before != viewport()->size(); ++Round) {
        Before = viewport()->size();
        Arrange();
    }
    QAbstractItemView::updateGeometries();
    FReadingAhead.start(0, this);
    emit ColumnsPlaced();
}

void TGrid::Arrange()
{
    const int Above = FHeader->isHidden() ? 0 : FHeader->sizeHint().height();
    const int Filter = FFilter->IsActive() ? FFilter->sizeHint().height() : 0;
    const int Below = FFooter->IsNeeded() ? FFooter->sizeHint().height() : 0;
    setViewportMargins(0, Above + Filter, 0, Below);
    FitColumns();
    const QRect Rows = viewport()->geometry();
    FHeader->setGeometry(Rows.left(), Rows.top() - Filter - Above, Rows.width(), Above);
    FFilter->setGeometry(Rows.left(), Rows.top() - Filter, Rows.width(), Filter);
    verticalHeader()->setGeometry(Rows.left(), Rows.top(), 0, Rows.height());
    FFooter->setGeometry(Rows.left(), Rows.bottom() + 1, Rows.width(), Below);
    FFooter->setVisible(Below > 0);

    horizontalScrollBar()->setRange(0, FHeader->length() - Rows.width());
    horizontalScrollBar()->setPageStep(Rows.width());
    horizontalScrollBar()->setSingleStep(fontMetrics().averageCharWidth() * 4);
    verticalScrollBar()->setRange(0, verticalHeader()->length() - Rows.height());
    verticalScrollBar()->setPageStep(Rows.height());
    verticalScrollBar()->setSingleStep(verticalHeader()->defaultSectionSize());
}

// The rows in view tell what their columns need. Wide columns give up to two fifths of their width where that
// brings all columns into view, and get it back with the room; free room goes to those whose texts are cut.
// The user's own width holds, and nothing moves while he scrolls.
void TGrid::FitColumns()
{
    const bool HasRows = FModel->rowCount() > 0;
    if (!isVisible() || (FFittedTo == viewport()->width() && FFittedToRows == HasRows))
        return;
    FFittedTo = viewport()->width();
    FFittedToRows = HasRows;
    constexpr int LeastCharacters = 15;
    std::vector<int> Wanted, Spare, Cut; // what is cut of the rows in view
    for (int Column = 0; Column < FHeader->count(); ++Column) {
        Wanted.push_back(
            isColumnHidden(Column) ? 0 : columnWidth(Column) + FYielded.take(FModel->Column(Column).Field));
        const bool IsText = FModel->Column(Column).Mask.isEmpty(); // a number or a date must be read whole
        const int Shown = isColumnHidden(Column) ? 0 : sizeHintForColumn(Column);
        const bool IsOwn = std::abs(Wanted.back() - WidthOf(Column)) > FDigit / 2;
        Cut.push_back(IsText && !IsOwn ? std::max(Shown - Wanted.back(), 0) : 0);
        const int Least =
            std::max({LeastCharacters * FDigit, FHeader->NeededWidth(Column), Wanted.back() * 3 / 5, Shown});
        Spare.push_back(IsText ? std::max(Wanted.back() - Least, 0) : 0);
    }
    int AllSpare = std::reduce(Spare.begin(), Spare.end());
    int Excess = std::reduce(Wanted.begin(), Wanted.end()) - FFittedTo;
    std::vector<int> Widths = Wanted;
    for (int Column = 0; Column < FHeader->count() && Excess < 0; ++Column) { // free room is for what is cut
        const int More = std::min(Cut[Column], -Excess);
        Widths[Column] += More;
        Excess += More;
    }
    if (Excess > AllSpare)
        PushSliverOut(*FHeader, Spare, FFittedTo, LeastCharacters * FDigit, Widths);
    if (Excess < 0 || Excess > AllSpare)
        Excess = 0;
    for (int Column = 0; Column < FHeader->count(); ++Column) {
        if (isColumnHidden(Column))
            continue;
        const int Given = Spare[Column] > 0 ? Excess * Spare[Column] / AllSpare : 0;
        Excess -= Given;
        AllSpare -= Spare[Column];
        setColumnWidth(Column, Widths[Column] - Given);
        FYielded[FModel->Column(Column).Field] = Wanted[Column] - Widths[Column] + Given;
    }
}

// Rows and columns grow with the font.
void TGrid::FollowFont()
{
    verticalHeader()->setDefaultSectionSize(fontMetrics().height() + 5);
    const int Digit = fontMetrics().horizontalAdvance('0');
    if (FDigit > 0 && FDigit != Digit)
        for (int Column = 0; Column < FHeader->count(); ++Column)
            if (!isColumnHidden(Column))
                setColumnWidth(Column, columnWidth(Column) * Digit / FDigit);
    FDigit = Digit;
}

void TGrid::scrollContentsBy(int X, int Y)
{
    QTableView::scrollContentsBy(X, Y);
    FReadingAhead.start(0, this);
    if (X != 0) {
        FFooter->update();
        viewport()->update(); // marks of the selected row move to what is in view
        emit ColumnsPlaced();
    }
}

QRect TGrid::ColumnRect(const QString& Field) const
{
    const int Column = ColumnIndex(Field);
    if (isColumnHidden(Column))
        return {};
    return QRect(viewport()->x() + columnViewportPosition(Column), 0, columnWidth(Column), height());
}
