#include "Platform/grid/GridHeader.h"

#include "Platform/grid/GridModel.h"

#include <QPainter>

namespace {

const int Margin = 4;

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
    return fontMetrics().height() + Margin;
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
    if (!IsLast)
        Option.state &= ~(QStyle::State_Sunken | QStyle::State_MouseOver);
    Option.position = QStyleOptionHeader::Middle;
    style()->drawControl(QStyle::CE_HeaderSection, &Option, Painter, this);
    QRect Room = Cell.adjusted(Margin, 0, -Margin, 0);
    if (IsLast)
        Room.setRight(Room.right() - PaintMark(Painter, Cell, Column));
    Painter->setPen(palette().color(QPalette::ButtonText));
    Painter->drawText(Room, Qt::AlignCenter | Qt::TextWordWrap, Text);
}

// Answers the width that the mark takes.
int TGridHeader::PaintMark(QPainter* Painter, const QRect& Cell, int Column) const
{
    const QString& Field = FModel->Column(Column).Field;
    const auto Mark =
        std::find_if(FMarks.begin(), FMarks.end(), [&](const TMark& Each) { return Each.Field == Field; });
    if (Mark == FMarks.end())
        return 0;
    const int Size = fontMetrics().height() / 2;
    const QRectF Place(Cell.right() - Size - Margin, Cell.center().y() - Size / 4.0, Size, Size / 2.0);
    const qreal Top = Mark->Descending ? Place.bottom() : Place.top(),
                Bottom = Mark->Descending ? Place.top() : Place.bottom();
    Painter->save();
    Painter->setRenderHint(QPainter::Antialiasing);
    Painter->setPen(Qt::NoPen);
    Painter->setBrush(palette().color(QPalette::Highlight));
    Painter->drawPolygon(QPolygonF(
        {QPointF(Place.left(), Bottom), QPointF(Place.right(), Bottom), QPointF(Place.center().x(), Top)}));
    Painter->restore();
    if (FMarks.size() == 1)
        return Size + Margin;
    QFont Small = font();
    Small.setPointSizeF(Small.pointSizeF() * 0.75);
    Painter->setFont(Small);
    Painter->setPen(palette().color(QPalette::Highlight));
    const int Width = QFontMetrics(Small).horizontalAdvance("0") + 1;
    Painter->drawText(QRectF(Place.left() - Width, Cell.top(), Width, Cell.height()), Qt::AlignCenter,
                      QString::number(Mark - FMarks.begin() + 1));
    Painter->setFont(font());
    return Size + Margin + Width;
}
