#include "Src/orders/services/DeliveryNoteText.h"

#include "Library/exchange/XMLValues.h"

namespace {

QString Fixed(const QString& Text, int Width)
{
    QString Field = Text.left(Width);
    for (const char Divider : {'\t', '\r', '\n'}) // these divide fields and lines
        Field.replace(Divider, ' ');
    return Field.rightJustified(Width);
}

// Rounds a number. A text that is none stays as it came:
// whoever reads the file names it, and asks for a price.
QString NumberField(const QString& Text, int Decimals)
try {
    const std::optional<double> Number = NumberIn(Text);
    return Number ? QString::number(*Number, 'f', Decimals) : "?";
} catch (const EConvertError&) {
    return Fixed(Text, 30).trimmed();
}

QString QuantityField(const QString& Text)
{
    const std::optional<int> Packs = OrNone(WholeIn, Text);
    return Packs ? QString::number(*Packs) : NumberField(Text, 3);
}

QString ExpiryField(const QString& Day)
{
    constexpr char None[] = "18991230";
    return Day.trimmed().isEmpty() ? None : Fixed(Day.trimmed(), 8);
}

} // namespace

QStringList ToDeliveryLines(const TDeliveryNote& Note)
{
    QStringList Lines;
    for (const TDeliveryNoteLine& Line : Note.Lines)
        Lines += QStringList{Fixed(Line.Code, 15) + (Note.IsForFund ? 'K' : 'S'),
                             Fixed(Line.Name, 64),
                             Fixed(QuantityField(Line.Quantity), 12),
                             "ОП",
                             NumberField(Line.Price, 2),
                             NumberField(Line.InvoicedPrice, 5),
                             ExpiryField(Line.ExpiryDay),
                             Fixed(Line.Batch, 12).trimmed(),
                             Fixed(Line.Certificate, 21).trimmed(),
                             Line.PharmacyPrice.trimmed().isEmpty() ? "" : NumberField(Line.PharmacyPrice, 2)}
                     .join('\t');
    return Lines;
}
