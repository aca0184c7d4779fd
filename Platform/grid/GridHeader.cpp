#include "Platform/grid/GridHeader.h"

#include "Platform/grid/GridModel.h"

#include <QPainter>

namespace {

const int Margin = 3;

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

QStringList TGridHeader::Levels(int Column) const
{
    return FModel->Column(Column).Title.split('|');
}

int TGridHeader::LineHeight() const
{
    return fontMetrics().height() + 2 * Margin;
}

QSize TGridHeader::sizeHint() const
{
    int Height = LineHeight();
    for (int Column = 0; Column < count(); ++Column) {
        if (isSectionHidden(Column))
            continue;
        const QStringList Titles = Levels(Column);
        const QRect Room(0, 0, sectionSize(Column) - 2 * Margin, 3 * fontMetrics().lineSpacing());
        const int Last = fontMetrics().boundingRect(Room, Qt::TextWordWrap, Titles.last()).height();
        Height = qMax(Height, static_cast<int>(Titles.size() - 1) * LineHeight() + qMin(Last, Room.height()) +
                                  Margin);
    }
    return QSize(length(), Height);
}

// The cell over all neighbours whose titles agree down to this level.
QRect TGridHeader::Joined(int Column, int Level) const
{
    const QStringList Common = Levels(Column).mid(0, Level + 1);
    QRect Result(sectionViewportPosition(Column), Level * LineHeight(), sectionSize(Column), LineHeight());
    for (const int Step : {-1, 1})
        for (int At = visualIndex(Column) + Step; At >= 0 && At < count(); At += Step) {
            const int Neighbour = logicalIndex(At);
            if (isSectionHidden(Neighbour))
                continue;
            const QStringList Titles = Levels(Neighbour);
            if (Titles.size() <= Level + 1 || Titles.mid(0, Level + 1) != Common)
                break;
            Result |= QRect(sectionViewportPosition(Neighbour), Result.top(), sectionSize(Neighbour),
                            Result.height());
        }
    return Result;
}

void TGridHeader::paintSection(QPainter* Painter, const QRect& Rect, int Column) const
{
    const QStringList Titles = Levels(Column);
    Painter->save();
    Painter->setClipRect(Rect);
    const int Last = static_cast<int>(Titles.size()) - 1;
    for (int Level = 0; Level < Last; ++Level)
        PaintCell(Painter, Joined(Column, Level), Titles[Level], Column, false);
    PaintCell(Painter, Rect.adjusted(0, Last * LineHeight(), 0, 0), Titles[Last], Column, true);
    Painter->restore();
}

void TGridHeader::PaintCell(QPainter* Painter, const QRect& Cell, const QString& Text, int Column,
                            bool IsLast) const
{
    QStyleOptionHeaderV2 Option;
    initStyleOption(&Option);
    initStyleOptionForIndex(&Option, Column);
    Option.rect = Cell;
    Option.position = QStyleOptionHeader::Middle;
    if (!IsLast)
        Option.state &= ~(QStyle::State_Sunken | QStyle::State_MouseOver);
    style()->drawControl(QStyle::CE_HeaderSection, &Option, Painter, this);
    Painter->setPen(palette().color(QPalette::ButtonText));
    Painter->drawText(Cell.adjusted(Margin, 0, -Margin, 0), Qt::AlignCenter | Qt::TextWordWrap, Text);
    if (IsLast)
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
    QHeaderView::paintEvent(Event);
    if (length() - offset() >= width())
        return;
    QPainter Painter(viewport());
    QStyleOptionHeaderV2 Rest;
    initStyleOption(&Rest);
    Rest.rect = QRect(length() - offset(), 0, width() - length() + offset() + 1, height());
    style()->drawControl(QStyle::CE_HeaderSection, &Rest, &Painter, this);
}
