#pragma once

#include "Platform/tables/Titles.h"

#include <QHeaderView>

class TGridModel;

// The title row of a grid. Titles wrap; neighbours whose titles begin with the same "Цени|" stand under one
// joined cell. Sorted columns carry a triangle.
class TGridHeader : public QHeaderView {
    Q_OBJECT

public:
    struct TMark {
        QString Field;
        bool Descending;
    };

    TGridHeader(TGridModel* Model, QWidget* Owner);

    void SetMarks(const std::vector<TMark>& Marks);
    const std::vector<TMark>& Marks() const { return FMarks; }

    int NeededWidth(int Column) const; // for the longest word of the title
    QSize sizeHint() const override;

protected:
    void paintEvent(QPaintEvent* Event) override;
    QSize sectionSizeFromContents(int Column) const override
    {
        return QSize(NeededWidth(Column), LineHeight());
    }
    void paintSection(QPainter* Painter, const QRect& Rect, int Column) const override;

private:
    void Arrange();
    int LineHeight() const;
    int WrappedHeight(const QString& Title, int Width) const;
    void PaintCell(QPainter* Painter, const QRect& Cell, const TTitleCell& Title, int Column) const;
    void PaintMark(QPainter* Painter, const QRect& Cell, int Column) const;

    const TGridModel* FModel;
    std::vector<TMark> FMarks;
    std::vector<int> FShown; // the visible columns from left to right
    std::vector<TTitleCell> FTitles;
    // The grid asks for its height at every refresh, and wrapping is slow.
    mutable QHash<std::pair<QString, int>, int> FWrappedHeights;
    mutable QFont FWrappedIn;
};
