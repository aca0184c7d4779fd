#pragma once

#include <QDate>
#include <QList>
#include <QString>

// What is stuck on a pack for the customer: whose it is and how it is taken.
struct TSticker {
    QString ArticleName;
    QString CustomerName;
    QDate Date;
    QString Usage;
    QString Lots; // batch numbers with their expiry dates
    double Packs = 1;
};

// Prints stickers through the sticker tool.
//
//     TStickerPrinter Printer;
//     for (const TSaleItem& Line : Sale.Items())
//         Printer.Add({.ArticleName = Line.ArticleName(), ...});
//     if (Printer.Count() > 0)
//         Printer.Print();
class TStickerPrinter {
public:
    void Add(const TSticker& Sticker) { FStickers.append(Sticker); }
    int Count() const { return static_cast<int>(FStickers.size()); }
    void Print() const;

private:
    QList<TSticker> FStickers;
};
