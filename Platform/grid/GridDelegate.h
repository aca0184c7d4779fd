#pragma once

#include <QStyledItemDelegate>

class TGrid;

// Paints the cells of a grid the way its columns and its OnCell describe them.
class TGridDelegate : public QStyledItemDelegate {
    Q_OBJECT

public:
    explicit TGridDelegate(TGrid* Grid);

    void paint(QPainter* Painter, const QStyleOptionViewItem& Option,
               const QModelIndex& Index) const override;

protected:
    void initStyleOption(QStyleOptionViewItem* Option, const QModelIndex& Index) const override;

private:
    TGrid* FGrid;
};
