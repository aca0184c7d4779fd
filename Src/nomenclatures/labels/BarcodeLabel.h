#pragma once

#include "Platform/values/Currency.h"

#include <QDate>

class QPainter;

// What stands on a pack or at its shelf: name, price and barcode, and in small letters what else is known.
struct TBarcodeLabel {
    QString Name;
    QString Barcode;
    Currency Price;
    Currency PromotionPrice = {}; // 0, like the next one: none
    Currency Reimbursement = {};  // what the health fund pays of it
    QString NZOKCode = {};
    int ArticleNo = 0;
    QString ParcelNo = {};
    QDate ExpiryDate = {};
    QString Shelf = {};
    int Count = 1;
};

struct TLabelLine {
    enum ESize { Small, Normal, Large };

    QString Text;
    ESize Size = Small;
};

// Its lines from top to bottom, each with as many letters as its size lets fit; the barcode stands between
// them.
struct TLabelLines {
    explicit TLabelLines(const TBarcodeLabel& Label);

    QList<TLabelLine> Above;
    QList<TLabelLine> Below;

    static constexpr int Letters[] = {48, 32, 13}; // by size
};

void PaintLabel(QPainter& Painter, const QRectF& Place, const TBarcodeLabel& Label);

// The same for a printer that draws letters and bars itself: its commands for all copies, for labels of 50 x
// 30 mm.
QByteArray LabelCommands(const TBarcodeLabel& Label);
