#include "Platform/grid/GridHeader.h"

#include "Platform/grid/GridModel.h"

#include <QPainter>

namespace {

const int TitleMargin = 3;

} // namespace

TGridHeader::TGridHeader(TGridModel* Model, QWidget* Owner)
    : QHeaderView(Qt::Horizontal, Owner), FModel(Model)
{
    setSectionsClickable(true);
    setSectionsMovable(true);
    setHighlightSections(false);
    setMinimumSectionSize(2 * fontMetrics().averageCharWidth());
    connect(this, &QHeaderView::sectionResized, this, [this] { viewport()->update(); });
    connect(this, &QHeaderView::sectionMoved, this, [this] { viewport()->update(); });
}

void TGridHeader::SetMarks(const std::vector<TMark>& Marks)
{
    FMarks = Marks;
    viewport()->update();
}

int TGridHeader::LineHeight() const
{
    return fontMetrics().height() + 2 * TitleMargin;
}

int TGridHeader::NeededWidth(int Column) const
{
    int Width = 0;
    for (const QString& Word : FModel->Column(Column).Title.section('|', -1).split(' '))
        Width = qMax(Width, fontMetrics().horizontalAdvance(Word));
    return Width + 2 * TitleMargin + 2;
}

int TGridHeader::WrappedHeight(const QString& Title, int Width) const
{
    if (std::exchange(FWrappedIn, font()) != font())
        FWrappedHeights.clear();
    int& Height = FWrappedHeights[{Title, Width}];
    if (Height == 0) {
        const QRect Room(0, 0, Width - 2 * TitleMargin, 3 * fontMetrics().lineSpacing());
        const QRect Text = fontMetrics().boundingRect(Room, Qt::TextWordWrap, Title.section('|', -1));
        Height = qMin(Text.height(), Room.height());
    }
    return Height;
}

QSize TGridHeader::sizeHint() const
{
    int Height = LineHeight();
    for (int Column = 0; Column < count(); ++Column) {
        if (isSectionHidden(Column))
            continue;
        const QString& Title = FModel->Column(Column).Title;
        Height = qMax(Height, static_cast<int>(Title.count('|')) * LineHeight() +
                                  WrappedHeight(Title, sectionSize(Column)) + 2 * TitleMargin);
    }
    return QSize(length(), Height);
}

void TGridHeader::Arrange()
{
    FShown.clear();
    QStringList Titles;
    for (int At = 0; At < count(); ++At)
        if (const int Column = logicalIndex(At); !isSectionHidden(Column)) {
            FShown.push_back(Column);
            Titles += FModel->Column(Column).Title;
        }
    FTitles = ArrangeTitles(Titles);
}

// Each column paints its part of the cells above it.
void TGridHeader::paintSection(QPainter* Painter, const QRect& Rect, int Column) const
{
    const int Place = static_cast<int>(std::find(FShown.begin(), FShown.end(), Column) - FShown.begin());
    Painter->save();
    Painter->setClipRect(Rect);
    for (const TTitleCell& Title : FTitles) {
        if (!Title.IsOver(Place))
            continue;
        const int Last = FShown[Title.First + Title.Columns - 1];
        QRect Cell(sectionViewportPosition(FShown[Title.First]), Title.Level * LineHeight(), 0, LineHeight());
        Cell.setRight(sectionViewportPosition(Last) + sectionSize(Last) - 1);
        if (Title.Level + Title.Levels == TitleLevels(FTitles))
            Cell.setBottom(Rect.bottom());
        PaintCell(Painter, Cell, Title, Column);
    }
    Painter->restore();
}

void TGridHeader::PaintCell(QPainter* Painter, const QRect& Cell, const TTitleCell& Title, int Column) const
{
    const bool IsOwn = Title.Level == FModel->Column(Column).Title.count('|');
    QStyleOptionHeaderV2 Option;
    initStyleOption(&Option);
    initStyleOptionForIndex(&Option, Column);
    Option.rect = Cell;
    Option.position = QStyleOptionHeader::Middle;
    if (!IsOwn)
        Option.state &= ~(QStyle::State_Sunken | QStyle::State_MouseOver);
    style()->drawControl(QStyle::CE_HeaderSection, &Option, Painter, this);
    Painter->setPen(palette().color(QPalette::ButtonText));
    Painter->drawText(Cell.adjusted(TitleMargin, 0, -TitleMargin, 0), Qt::AlignCenter | Qt::TextWordWrap,
                      Title.Text);
    if (IsOwn)
        PaintMark(Painter, Cell, Column);
}

// A triangle above the title; the columns that only order equals have a paler one.
void TGridHeader::PaintMark(QPainter* Painter, const QRect& Cell, int Column) const
{
    const QString& Field = FModel->Column(Column).Field;
    const auto Mark =
        std::find_if(FMarks.begin(), FMarks.end(), [&](const TMark& Each) { return Each.Field == Field; });
    if (Mark == FMarks.end())
        return;
    const qreal Size = fontMetrics().height() / 3.5, Middle = Cell.center().x();
    qreal Base = Cell.top() + 1 + Size, Top = Cell.top() + 1;
    if (Mark->Descending)
        std::swap(Base, Top);
    Painter->save();
    Painter->setRenderHint(QPainter::Antialiasing);
    Painter->setPen(Qt::NoPen);
    Painter->setBrush(palette().color(QPalette::Highlight));
    Painter->setOpacity(Mark == FMarks.begin() ? 1 : 0.45);
    Painter->drawPolygon(QPolygonF({{Middle - Size, Base}, {Middle + Size, Base}, {Middle, Top}}));
    Painter->restore();
}

void TGridHeader::paintEvent(QPaintEvent* Event)
{
    Arrange();
    QHeaderView::paintEvent(Event);
    if (length() - offset() >= width())
        return;
    QPainter Painter(viewport());
    QStyleOptionHeaderV2 Rest;
    initStyleOption(&Rest);
    Rest.rect = QRect(length() - offset(), 0, width() - length() + offset() + 1, height());
    style()->drawControl(QStyle::CE_HeaderSection, &Rest, &Painter, this);
}
