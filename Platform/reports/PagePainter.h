#pragma once

#include "Platform/reports/ReportPages.h"

#include <QPainter>

// Draws printed pages: on the screen, a printer, a PDF or a picture.
class TPagePainter {
public:
    TPagePainter(QPainter& Painter, const TReportPages& Pages, qreal DotsPerMm);

    void Paint(const TPrintedPage& Page);

private:
    void PaintText(const TPageText& Text, QPointF At);
    void PaintTurned(const TPageText& Text, QPointF At);
    void PaintShape(const TPageShape& Shape, QPointF At);
    void UseFont(const TLetters& Letters);
    void UsePen(QRgb Colour, qreal Width);

    struct TKnownFont {
        TLetters Letters;
        QFont Font;
    };

    QPainter& FPainter;
    const TReportPages& FPages;
    qreal FScale;
    qreal FZoom; // from points of a font to those of the device
    const TPrintedPage* FPage = nullptr;
    std::vector<TKnownFont> FFonts;
    const TKnownFont* FUsed = nullptr;
    std::optional<std::pair<QRgb, qreal>> FPen;
};
