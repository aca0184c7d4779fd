#pragma once

#include <QPointer>
#include <QStyledItemDelegate>

class TGrid;

// Paints the cells of a grid the way its columns and its OnCell describe them, and brings the editors: a list
// for columns with a pick list, a line for the others; check boxes turn over by a click or the space bar.
class TGridDelegate : public QStyledItemDelegate {
    Q_OBJECT

public:
    explicit TGridDelegate(TGrid* Grid);

    void paint(QPainter* Painter, const QStyleOptionViewItem& Option,
               const QModelIndex& Index) const override;

    QWidget* createEditor(QWidget* Owner, const QStyleOptionViewItem& Option,
                          const QModelIndex& Index) const override;
    void destroyEditor(QWidget* Editor, const QModelIndex& Index) const override;
    void setEditorData(QWidget* Editor, const QModelIndex& Index) const override;
    void setModelData(QWidget* Editor, QAbstractItemModel* Model, const QModelIndex& Index) const override;
    bool editorEvent(QEvent* Event, QAbstractItemModel* Model, const QStyleOptionViewItem& Option,
                     const QModelIndex& Index) override;
    bool helpEvent(QHelpEvent* Event, QAbstractItemView* View, const QStyleOptionViewItem& Option,
                   const QModelIndex& Index) override;

protected:
    bool eventFilter(QObject* Editor, QEvent* Event) override;
    void initStyleOption(QStyleOptionViewItem* Option, const QModelIndex& Index) const override;

private:
    bool BeginsMark(const QModelIndex& Index, const QColor& Colour) const;
    QRect CheckBoxRect(const QStyleOptionViewItem& Option) const;
    void PaintFound(QPainter* Painter, const QStyleOptionViewItem& Option, const QModelIndex& Index) const;

    TGrid* FGrid;
    mutable QPointer<QWidget> FLeftEditor; // that went while its text was taken
};
