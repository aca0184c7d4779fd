#pragma once

#include <QDate>
#include <QList>
#include <QString>

// What is stuck on a pack for the customer: his name, and how he takes the medicine.
struct TSticker {
    QString ArticleName;
    QString CustomerName;
    QDate Date;
    QString Usage;
    QString Lots; // batch numbers with their expiry dates
    double Packs = 1;
};

// Prints stickers with the companion program for them.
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
