#include "Src/orders/services/DeliveryNoteText.h"

namespace {

QString Fixed(const QString& Text, int Width)
{
    QString Field = Text.left(Width);
    for (const char Divider : {'\t', '\r', '\n'}) // of fields and lines
        Field.replace(Divider, ' ');
    return Field.rightJustified(Width);
}

QString FixedPrice(double Value, int Decimals)
{
    return QString::number(Value, 'f', Decimals);
}

// Day zero says in these files that there is none; whoever receives the goods is asked.
QString ExpiryField(const QString& Day)
{
    const QDate Date = QDate::fromString(Day.trimmed().left(8), "yyyyMMdd");
    return Date.isValid() ? Date.toString("yyyyMMdd") : "18991230";
}

} // namespace

QStringList ToDeliveryLines(const TDeliveryNote& Note)
{
    QStringList Lines;
    for (const TDeliveryNoteLine& Line : Note.Lines)
        Lines += QStringList{Fixed(Line.Code, 15) + (Note.IsForFund ? 'K' : 'S'),
                             Fixed(Line.Name, 64),
                             Fixed(QString::number(Line.Quantity), 12),
                             "ОП",
                             FixedPrice(Line.Price, 2),
                             FixedPrice(Line.InvoicedPrice, 5),
                             ExpiryField(Line.ExpiryDay),
                             Fixed(Line.Batch, 12).trimmed(),
                             Fixed(Line.Certificate, 21).trimmed(),
                             FixedPrice(Line.PharmacyPrice, 2)}
                     .join('\t');
    return Lines;
}
