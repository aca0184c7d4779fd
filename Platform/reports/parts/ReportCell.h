#pragma once

#include "Platform/reports/ReportFlow.h"
#include "Platform/reports/ReportText.h"

// How a text looks: the words behind it in the layout.
//
//     bold italic struck small large heading grey    left right center    size 11    turned 90    spaced 5
struct TReportStyle {
    float Size = 0;  // in points; 0: that of the report
    float Scale = 1; // of the report's size
    bool Bold = false;
    bool Italic = false;
    bool Struck = false;
    std::optional<Qt::Alignment> Side;
    QRgb Colour = qRgb(0, 0, 0);
    int Angle = 0;
    qreal Spacing = 0; // from one letter to the next, for blanks with a box for each

    bool Read(TLayoutLine& Line); // takes one word; false when the next one is none of these
    TLetters Letters(const TLetters& Usual) const;
    void Add(const TReportStyle& More); // what More says holds, and the rest stays
};

// One thing at one place: a text, a barcode or a picture.
//
//     "Клиент: {NAME}" 60 bold     barcode ean13 "{BARCODE1}" 37x15     picture "{LOGO}" 30x20
struct TReportCell {
    enum EKind { Text, Ean13, Code128, Picture };
    EKind Kind = Text;
    TReportText Content;
    TReportStyle Style;
    QSizeF Size; // a width of 0 takes the room that is left

    static TReportCell Read(TLayoutLine& Line);

    // Puts it into the block, no wider than that; answers how high it is.
    qreal Print(TPageBlock& Block, QPointF At, qreal Width, TReportFlow& Flow) const;
};

// Puts a text into a block, in lines no longer than the width; answers its height.
qreal PrintText(TPageBlock& Block, QPointF At, qreal Width, const TReportText::TPrinted& Text,
                const TReportStyle& Style, const TReportFlow& Flow);

// A line across the block at its end. Matrix printers get a row of dashes.
void PrintRule(TPageBlock& Block, qreal Width, QRgb Colour, const TReportFont& Font);

// Shares the room among columns: those without a width get what the others leave, and all shrink together
// where it isn't enough. Answers the left ends and the right one of the last.
std::vector<qreal> ShareWidths(const std::vector<qreal>& Widths, qreal Room);
