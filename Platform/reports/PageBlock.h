#pragma once

#include <QColor>
#include <QImage>
#include <QRectF>
#include <QVariant>

#include <memory>
#include <vector>

// What stands on a printed page, in millimetres: blocks below each other, and in each block texts, shapes and
// pictures at their places. What the screen, the printer and every kind of file show is drawn from it.

struct TLetters {
    float Size = 9; // in points
    bool Bold = false;
    bool Italic = false;
    bool Struck = false;
};

struct TPageText {
    QRectF Place;
    QString Text; // already broken into lines
    TLetters Letters = {};
    Qt::Alignment Side = Qt::AlignLeft; // with AlignVCenter also in the middle of its height
    QRgb Colour = qRgb(0, 0, 0);
    int Angle = 0;       // degrees, against the clock
    QVariant Value = {}; // the value, where the text is nothing but that
    QString Mask = {};
};

struct TPageShape {
    enum EKind { Line, Frame, Fill };
    EKind Kind;
    QRectF Place;
    QRgb Colour = qRgb(0, 0, 0);
};

struct TPagePicture {
    QRectF Place;
    QImage Picture;
};

struct TPageBlock;
using TPageBlockPtr = std::shared_ptr<const TPageBlock>;

struct TPageBlock {
    qreal Height = 0;
    std::vector<TPageText> Texts;
    std::vector<TPageShape> Shapes;
    std::vector<TPagePicture> Pictures;

    enum ERole { Body, Titles, Total, Furniture };
    ERole Role = Body;
    bool StartsPage = false;
    bool StartsCount = false; // and the numbers of pages begin anew
    bool KeepWithNext = false;
    TPageBlockPtr Above; // titles that come again when a page begins with this block, below their own Above

    // Takes over all that another block shows.
    void Add(const TPageBlock& Other, QPointF At);
};

struct TPrintedPage {
    struct TPlaced {
        QPointF At;
        TPageBlockPtr Block;
    };
    std::vector<TPlaced> Blocks;
    int First = 0; // the page from which its number counts
};

// Stands in a text for the number of pages, which is known when the last one is made.
constexpr QChar PageCountMark(0xE000);
