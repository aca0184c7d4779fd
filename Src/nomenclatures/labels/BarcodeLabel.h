#pragma once

#include "Platform/values/Currency.h"

#include <QDate>

class QPainter;

// What is printed on a label for a pack or its shelf: name,
// price and barcode, and in small letters what else is known.
struct TBarcodeLabel {
    QString Name;
    QString Barcode;
    Currency Price;
    Currency PromotionPrice = {}; // this and the next are 0 when there are none
    Currency Reimbursement = {};  // what the health fund pays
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

// The lines of a label from top to bottom. Each has as many
// letters as fit at its size. The barcode stands between them.
struct TLabelLines {
    explicit TLabelLines(const TBarcodeLabel& Label);

    QList<TLabelLine> Above;
    QList<TLabelLine> Below;

    static constexpr int Letters[] = {48, 32, 13}; // by size of letters
};

void PaintLabel(QPainter& Painter, const QRectF& Place, const TBarcodeLabel& Label);

// The commands for a printer that draws letters and bars
// itself. They print all copies, on labels of 50 x 30 mm.
QByteArray LabelCommands(const TBarcodeLabel& Label);
