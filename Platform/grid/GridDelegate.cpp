#include "Platform/grid/GridDelegate.h"

#include "Platform/grid/Grid.h"
#include "Platform/grid/GridModel.h"

#include <QPainter>

TGridDelegate::TGridDelegate(TGrid* Grid) : QStyledItemDelegate(Grid), FGrid(Grid) {}

void TGridDelegate::initStyleOption(QStyleOptionViewItem* Option, const QModelIndex& Index) const
{
    const TGridCell Cell = FGrid->Cell(Index.row(), Index.column());
    Option->index = Index;
    Option->text = Cell.Text;
    Option->font = Cell.Font;
    Option->fontMetrics = QFontMetrics(Cell.Font);
    Option->displayAlignment = Cell.Alignment;
    Option->features |= QStyleOptionViewItem::HasDisplay;
    if (Cell.Colour.isValid())
        Option->palette.setColor(QPalette::Text, Cell.Colour);
    if (Cell.Background.isValid())
        Option->backgroundBrush = Cell.Background;
    if (!Cell.Picture.isNull()) {
        Option->icon = Cell.Picture;
        Option->features |= QStyleOptionViewItem::HasDecoration;
        Option->decorationAlignment = Qt::AlignCenter;
        if (Cell.Text.isEmpty())
            Option->decorationSize.setWidth(Option->rect.width());
    }
}

void TGridDelegate::paint(QPainter* Painter, const QStyleOptionViewItem& Option,
                          const QModelIndex& Index) const
{
    QStyledItemDelegate::paint(Painter, Option, Index);
    const auto* Model = static_cast<const TGridModel*>(Index.model());
    if (!Model->Column(Index.column()).IsCheckBox || Model->Value(Index.row(), Index.column()).isNull())
        return;
    const QStyle* Style = FGrid->style();
    QStyleOptionViewItem Box = Option;
    const QSize Size(Style->pixelMetric(QStyle::PM_IndicatorWidth, &Box, FGrid),
                     Style->pixelMetric(QStyle::PM_IndicatorHeight, &Box, FGrid));
    Box.rect = QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, Size, Option.rect);
    Box.state &= ~QStyle::State_HasFocus;
    Box.state |= Model->IsChecked(Index.row(), Index.column()) ? QStyle::State_On : QStyle::State_Off;
    Style->drawPrimitive(QStyle::PE_IndicatorItemViewItemCheck, &Box, Painter, FGrid);
}
