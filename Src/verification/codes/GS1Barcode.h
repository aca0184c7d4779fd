#pragma once

#include "Src/verification/codes/ProductInfo.h"

#include <QList>

// Ends an element of variable length. An edit can't show it and holds the substitute in its place.
inline constexpr QChar GS1Separator{29};
inline constexpr QChar GS1SeparatorSubstitute{u'·'};

// The text of a GS1 code, split into its elements: an application identifier and its data each. Any text can
// be given; a scanner's prefix is taken off, and letters that came through a Bulgarian layout are repaired.
//
//     const TGS1Barcode Code(edBarcode->text());
//     if (Code.IsComplete())
//         Verify(Code.Product());
class TGS1Barcode {
public:
    explicit TGS1Barcode(const QString& Scanned);

    QString GetGS1Value(const QString& ApplicationIdentifier) const; // the data of the first such element

    TProductInfo Product() const; // with as many of its values as there are
    bool HasProductCode() const;  // with all its 14 digits
    bool IsComplete() const;      // all four values, none cut short or run into the next

    const QString& Text() const { return FText; } // repaired, with real separators
    QString DataString() const;                   // Text with "{GS}" for its separators

private:
    struct TPart {
        QString ApplicationIdentifier;
        QString Data;
    };

    QString FText;
    QList<TPart> FParts;
};

// The code of a pack as an edit holds it.
QString BuildGS1Text(const TProductInfo& Product);
