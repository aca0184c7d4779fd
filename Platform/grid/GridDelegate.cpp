#include "Platform/grid/GridDelegate.h"

#include "Platform/forms/EnterKey.h"
#include "Platform/grid/Grid.h"
#include "Platform/grid/GridModel.h"
#include "Platform/grid/GridSearch.h"
#include "Platform/values/TypedText.h"

#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPainter>
#include <QTextDocument>
#include <QToolTip>

#include <cmath>

namespace {

TDVEditDataType EntryType(TFieldType Type)
{
    switch (Type) {
    case TFieldType::Integer:
        return etInteger;
    case TFieldType::LargeInt:
        return etLargeInt;
    case TFieldType::Float:
    case TFieldType::Currency:
        return etFloat;
    case TFieldType::Date:
        return etDate;
    case TFieldType::Time:
        return etTime;
    case TFieldType::DateTime:
        return etDateTime;
    default:
        return etString;
    }
}

// How well two colours can be told apart: 1 (not at all) to 21.
double Contrast(const QColor& One, const QColor& Other)
{
    const auto Light = [](const QColor& Colour) {
        const auto Part = [](double Value) {
            return Value <= 0.04 ? Value / 12.92 : std::pow((Value + 0.055) / 1.055, 2.4);
        };
        return 0.05 + 0.2126 * Part(Colour.redF()) + 0.7152 * Part(Colour.greenF()) +
               0.0722 * Part(Colour.blueF());
    };
    const auto [Dark, Bright] = std::minmax({Light(One), Light(Other)});
    return Bright / Dark;
}

QColor Legible(const QColor& Text, const QColor& Background)
{
    constexpr double Least = 3;
    if (!Background.isValid() || Contrast(Text, Background) >= Least)
        return Text;
    return Contrast(Qt::white, Background) > Contrast(Qt::black, Background) ? Qt::white : Qt::black;
}

// The colour of a cell tells something in the selected row, too: there it stays as a patch, on the side where
// the text doesn't begin.
void PaintMark(QPainter& Painter, const QRect& Cell, const QColor& Colour, Qt::Alignment Text)
{
    QRect Patch(0, Cell.top() + 1, 10, Cell.height() - 2);
    if (Text & Qt::AlignRight)
        Patch.moveLeft(Cell.left());
    else
        Patch.moveRight(Cell.right());
    Painter.fillRect(Patch, Qt::white);
    Painter.fillRect(Patch.adjusted(1, 1, -1, -1), Colour);
}

} // namespace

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
        Option->palette.setColor(QPalette::Text, Legible(Cell.Colour, Cell.Background));
    if (Cell.Background.isValid())
        Option->backgroundBrush = Cell.Background;
    else if (FGrid->Select() == TGrid::ESelect::Cells && Index.row() == FGrid->currentIndex().row()) {
        QColor Row = Option->palette.color(QPalette::Highlight);
        Row.setAlpha(40);
        Option->backgroundBrush = Row;
    }
    if (!Cell.Picture.isNull()) {
        Option->icon = Cell.Picture;
        Option->features |= QStyleOptionViewItem::HasDecoration;
        Option->decorationAlignment = Qt::AlignCenter;
        if (Cell.Text.isEmpty())
            Option->decorationSize.setWidth(Option->rect.width());
    }
}

// Cells of one colour side by side have one patch, in the first that is whole in view. A tint that hardly
// differs from white, such as that of a column to type into, has none.
bool TGridDelegate::BeginsMark(const QModelIndex& Index, const QColor& Colour) const
{
    constexpr double Least = 1.1;
    if (!Colour.isValid() || Contrast(Colour, Qt::white) < Least)
        return false;
    const QHeaderView& Header = *FGrid->horizontalHeader();
    for (int At = Header.visualIndex(Index.column()) - 1; At >= 0; --At)
        if (const int Before = Header.logicalIndex(At); !FGrid->isColumnHidden(Before))
            return FGrid->columnViewportPosition(Before) < 0 ||
                   FGrid->Cell(Index.row(), Before).Background != Colour;
    return true;
}

QRect TGridDelegate::CheckBoxRect(const QStyleOptionViewItem& Option) const
{
    const QSize Size(FGrid->style()->pixelMetric(QStyle::PM_IndicatorWidth, &Option, FGrid),
                     FGrid->style()->pixelMetric(QStyle::PM_IndicatorHeight, &Option, FGrid));
    return QStyle::alignedRect(Qt::LeftToRight, Qt::AlignCenter, Size, Option.rect);
}

void TGridDelegate::paint(QPainter* Painter, const QStyleOptionViewItem& Option,
                          const QModelIndex& Index) const
{
    QStyledItemDelegate::paint(Painter, Option, Index);
    if (Option.state & QStyle::State_Selected)
        if (const TGridCell Cell = FGrid->Cell(Index.row(), Index.column());
            BeginsMark(Index, Cell.Background))
            PaintMark(*Painter, Option.rect, Cell.Background, Cell.Alignment);
    const TGridModel& Model = *FGrid->FModel;
    if (Model.IsCheckBox(Index.column()) && !Model.Value(Index.row(), Index.column()).isNull()) {
        QStyleOptionViewItem Box = Option;
        Box.rect = CheckBoxRect(Option);
        Box.state &= ~QStyle::State_HasFocus;
        Box.state |= Model.IsChecked(Index.row(), Index.column()) ? QStyle::State_On : QStyle::State_Off;
        Box.styleObject = nullptr; // else Windows' style fades from the box above into this one
        FGrid->style()->drawPrimitive(QStyle::PE_IndicatorItemViewItemCheck, &Box, Painter, FGrid);
    }
    if (FGrid->Search().IsActive() && Index == FGrid->currentIndex())
        PaintFound(Painter, Option, Index);
}

// The letters that the user typed, in turned colours.
void TGridDelegate::PaintFound(QPainter* Painter, const QStyleOptionViewItem& Option,
                               const QModelIndex& Index) const
{
    QStyleOptionViewItem Cell = Option;
    initStyleOption(&Cell, Index);
    const QStyle* Style = FGrid->style();
    const int Margin = Style->pixelMetric(QStyle::PM_FocusFrameHMargin, &Cell, FGrid) + 1;
    const QRect Room =
        Style->subElementRect(QStyle::SE_ItemViewItemText, &Cell, FGrid).adjusted(Margin, 0, -Margin, 0);
    const QString Found = Cell.text.left(FGrid->Search().Text().size());
    const QSize Whole(qMin(Cell.fontMetrics.horizontalAdvance(Cell.text), Room.width()),
                      Cell.fontMetrics.height());
    QRect Part = QStyle::alignedRect(Qt::LeftToRight, Cell.displayAlignment, Whole, Room);
    Part.setWidth(Cell.fontMetrics.horizontalAdvance(Found));
    Painter->fillRect(Part, Cell.palette.color(QPalette::Base));
    Painter->setFont(Cell.font);
    Painter->setPen(Cell.palette.color(QPalette::Text));
    Painter->drawText(Part, Qt::AlignLeft | Qt::AlignVCenter, Found);
}

QWidget* TGridDelegate::createEditor(QWidget* Owner, const QStyleOptionViewItem&,
                                     const QModelIndex& Index) const
{
    const TGridModel& Model = *FGrid->FModel;
    const TGridColumn& Column = Model.Column(Index.column());
    if (!Column.PickList.empty()) {
        auto* List = new QComboBox(Owner);
        for (const auto& [Key, Name] : Column.PickList)
            List->addItem(Name, Key);
        return List;
    }
    auto* Line = new QLineEdit(Owner);
    Line->setFrame(false);
    Line->setAlignment(Model.Alignment(Index.column()));
    const TFieldDef& Field = FGrid->DataSet()->FieldDefs()[Model.FieldIndex(Index.column())];
    if (Field.Type == TFieldType::String && Field.Size > 0)
        Line->setMaxLength(Field.Size);
    return Line;
}

void TGridDelegate::setEditorData(QWidget* Editor, const QModelIndex& Index) const
{
    const QVariant Value = FGrid->FModel->Value(Index.row(), Index.column());
    if (auto* List = qobject_cast<QComboBox*>(Editor))
        List->setCurrentIndex(Value.isNull() ? -1 : List->findData(Value)); // nothing is chosen for the user
    else if (auto* Line = qobject_cast<QLineEdit*>(Editor); Line && !Line->isModified())
        Line->setText(ValueToText(Value, EntryType(FGrid->FModel->FieldType(Index.column())), {}));
}

// An editor whose text is being taken lives on until the toolkit has done with it: the rows may be renewed
// while the user reads what is wrong with that text.
void TGridDelegate::destroyEditor(QWidget* Editor, const QModelIndex& Index) const
{
    if (FGrid->FTaking)
        FLeftEditor = Editor;
    else
        QStyledItemDelegate::destroyEditor(Editor, Index);
}

void TGridDelegate::setModelData(QWidget* Editor, QAbstractItemModel*, const QModelIndex& Index) const
{
    FGrid->TakeEntry(Index.column(), [&]() -> QVariant {
        if (const auto* List = qobject_cast<QComboBox*>(Editor))
            return List->currentIndex() < 0 ? FGrid->FModel->Value(Index.row(), Index.column())
                                            : List->currentData();
        return TextToValue(static_cast<QLineEdit*>(Editor)->text(),
                           EntryType(FGrid->FModel->FieldType(Index.column())));
    });
    if (FLeftEditor && !FGrid->FTaking)
        FLeftEditor->deleteLater();
}

// The toolkit would take the text only when it is back at its events. Until then the keys that follow went to
// the cell that is being left, and a message could come in between.
bool TGridDelegate::eventFilter(QObject* Object, QEvent* Event)
{
    auto* Editor = qobject_cast<QWidget*>(Object);
    if (!Editor || Event->type() != QEvent::KeyPress || !IsEnter(*static_cast<QKeyEvent*>(Event)))
        return QStyledItemDelegate::eventFilter(Object, Event);
    emit commitData(Editor);
    emit closeEditor(Editor, SubmitModelCache);
    return true;
}

bool TGridDelegate::editorEvent(QEvent* Event, QAbstractItemModel*, const QStyleOptionViewItem& Option,
                                const QModelIndex& Index)
{
    if (!FGrid->FModel->IsCheckBox(Index.column()) || !FGrid->CanEdit(Index.column()))
        return false;
    const bool Clicked = Event->type() == QEvent::MouseButtonRelease &&
                         CheckBoxRect(Option).contains(static_cast<QMouseEvent*>(Event)->pos());
    const bool Pressed =
        Event->type() == QEvent::KeyPress && static_cast<QKeyEvent*>(Event)->key() == Qt::Key_Space;
    if (Clicked || Pressed)
        FGrid->Toggle(Index.column());
    return Clicked || Pressed;
}

// A text that is longer than its column shows whole under the mouse.
bool TGridDelegate::helpEvent(QHelpEvent* Event, QAbstractItemView* View, const QStyleOptionViewItem& Option,
                              const QModelIndex& Index)
{
    if (!Index.isValid() || Event->type() != QEvent::ToolTip ||
        sizeHint(Option, Index).width() <= Option.rect.width())
        return QStyledItemDelegate::helpEvent(Event, View, Option, Index);
    const QString Text = FGrid->Cell(Index.row(), Index.column()).Text;
    QToolTip::showText(Event->globalPos(), Qt::convertFromPlainText(Text, Qt::WhiteSpaceNormal),
                       View->viewport(), Option.rect);
    return true;
}
