#pragma once

#include <QString>

#include <functional>

// Reads the product code out of a scanned GS1 code; empty
// for any other text. Whoever knows such codes sets it.
inline std::function<QString(const QString& Scanned)> ExtractGS1ProductCode;

inline QString ScannedProductCode(const QString& Text)
{
    return ExtractGS1ProductCode ? ExtractGS1ProductCode(Text) : QString();
}

// What to search for: the product code where the text holds one, or else the text.
inline QString ProductCodeOrText(const QString& Text)
{
    const QString Product = ScannedProductCode(Text);
    return Product.isEmpty() ? Text : Product;
}
