#include "Src/verification/codes/GS1Barcode.h"

#include "Src/verification/codes/CyrillicRepair.h"

#include <QRegularExpression>

namespace {

// The identifiers that begin with the numbers from First to Last.
struct TIdentifiers {
    int Digits; // of these numbers
    int First, Last;
    int Length;          // of the identifier
    int FixedLength = 0; // of the whole element
};

// Any other element is of variable length, and its identifier counts as two characters: none of them is
// mistaken for a value of a pack, and each ends at the next separator.
constexpr TIdentifiers FixedElements[] = {
    {2, 0, 0, 2, 20},     {2, 1, 2, 2, 16},     {2, 11, 13, 2, 8},    {2, 15, 17, 2, 8},
    {2, 20, 20, 2, 4},    {3, 310, 316, 4, 10}, {3, 320, 337, 4, 10}, {3, 340, 357, 4, 10},
    {3, 360, 369, 4, 10}, {3, 410, 417, 3, 16},
};

bool AreDigits(QStringView Text, int Count)
{
    return Text.size() == Count && std::ranges::all_of(Text, [](QChar C) { return C >= u'0' && C <= u'9'; });
}

// False for a longer value, too: it has swallowed the next
// element or the next scan, and would raise a false alarm.
bool IsWholeValue(const QString& Value)
{
    constexpr int LongestValue = 20;
    return !Value.trimmed().isEmpty() && Value.size() <= LongestValue;
}

const TIdentifiers* FindFixedElement(QStringView Rest)
{
    for (const TIdentifiers& Row : FixedElements) {
        const QStringView Start = Rest.left(Row.Digits);
        if (AreDigits(Start, Row.Digits) && Start.toInt() >= Row.First && Start.toInt() <= Row.Last)
            return &Row;
    }
    return nullptr;
}

} // namespace

TGS1Barcode::TGS1Barcode(const QString& Scanned) : FText(RepairCyrillicText(Scanned.trimmed()))
{
    static const QRegularExpression ScannerPrefix("^\\][A-Za-z][0-9]");
    FText.remove(ScannerPrefix).replace(GS1SeparatorSubstitute, GS1Separator);

    // Some makers put a separator behind an element of fixed length too, or before the first.
    for (QStringView Rest : QStringView(FText).split(GS1Separator)) {
        while (Rest.size() >= 2) {
            const TIdentifiers* Fixed = FindFixedElement(Rest);
            const QStringView Element = Fixed ? Rest.left(Fixed->FixedLength) : Rest;
            const int Length = Fixed ? Fixed->Length : 2;
            FParts.append({Element.left(Length).toString(), Element.mid(Length).toString()});
            Rest = Rest.mid(Element.size());
        }
    }
}

QString TGS1Barcode::GetGS1Value(const QString& ApplicationIdentifier) const
{
    const auto Part = std::ranges::find(FParts, ApplicationIdentifier, &TPart::ApplicationIdentifier);
    return Part == FParts.end() ? QString() : Part->Data;
}

TProductInfo TGS1Barcode::Product() const
{
    return {GetGS1Value("01"), GetGS1Value("21"), GetGS1Value("10"), GetGS1Value("17"), pcsGS1};
}

bool TGS1Barcode::HasProductCode() const
{
    return AreDigits(GetGS1Value("01"), 14);
}

bool TGS1Barcode::IsComplete() const
{
    const TProductInfo Pack = Product();
    return HasProductCode() && AreDigits(Pack.ExpiryDate, 6) && IsWholeValue(Pack.Batch) &&
           IsWholeValue(Pack.Serial);
}

QString TGS1Barcode::DataString() const
{
    return QString(FText).replace(GS1Separator, "{GS}");
}

QString BuildGS1Text(const TProductInfo& Product)
{
    return "01" + Product.ProductCode + "17" + Product.ExpiryDate + "10" + Product.Batch +
           GS1SeparatorSubstitute + "21" + Product.Serial;
}
