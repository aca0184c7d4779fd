#include "Platform/reports/Barcode.h"

#include <algorithm>

namespace {

// The widths of bars and gaps of Code 128, by the value of a sign; the last one ends the code.
const char* const Code128[] = {
    "212222", "222122", "222221", "121223", "121322", "131222", "122213", "122312", "132212", "221213",
    "221312", "231212", "112232", "122132", "122231", "113222", "123122", "123221", "223211", "221132",
    "221231", "213212", "223112", "312131", "311222", "321122", "321221", "312212", "322112", "322211",
    "212123", "212321", "232121", "111323", "131123", "131321", "112313", "132113", "132311", "211313",
    "231113", "231311", "112133", "112331", "132131", "113123", "113321", "133121", "313121", "211331",
    "231131", "213113", "213311", "213131", "311123", "311321", "331121", "312113", "312311", "332111",
    "314111", "221411", "431111", "111224", "111422", "121124", "121421", "141122", "141221", "112214",
    "112412", "122114", "122411", "142112", "142211", "241211", "221114", "413111", "241112", "134111",
    "111242", "121142", "121241", "114212", "124112", "124211", "411212", "421112", "421211", "212141",
    "214121", "412121", "111143", "111341", "131141", "114113", "114311", "411113", "411311", "113141",
    "114131", "311141", "411131", "211412", "211214", "211232", "2331112"};
constexpr int SwitchToDigits = 99, SwitchToText = 100, StartText = 104, StartDigits = 105, Stop = 106;

void AddWidths(TBars& Bars, const char* Widths)
{
    for (bool Black = true; *Widths; ++Widths, Black = !Black)
        Bars.insert(Bars.end(), *Widths - '0', Black);
}

int DigitsAt(const QString& Text, qsizetype At)
{
    int Count = 0;
    while (At + Count < Text.size() && Text[At + Count] >= '0' && Text[At + Count] <= '9')
        ++Count;
    return Count;
}

std::vector<int> Code128Signs(const QString& Text)
{
    std::vector<int> Signs;
    bool AsDigits = false;
    for (qsizetype At = 0; At < Text.size();) {
        const int Digits = DigitsAt(Text, At);
        const bool Worth = AsDigits ? Digits >= 2 : Digits >= 4 && (Digits % 2 == 0 || Digits > 5);
        if (Signs.empty())
            Signs.push_back(Worth ? StartDigits : StartText);
        else if (Worth != AsDigits)
            Signs.push_back(Worth ? SwitchToDigits : SwitchToText);
        AsDigits = Worth;
        Signs.push_back(AsDigits ? Text.mid(At, 2).toInt() : Text[At].unicode() - ' ');
        At += AsDigits ? 2 : 1;
    }
    return Signs;
}

} // namespace

TBars Ean13Bars(const QString& Digits)
{
    // A bar's side of each digit; the first digit of the number says which of the left six are mirrored.
    static const char* const Left[] = {"0001101", "0011001", "0010011", "0111101", "0100011",
                                       "0110001", "0101111", "0111011", "0110111", "0001011"};
    static const char* const Mirrored[] = {"000000", "001011", "001101", "001110", "010011",
                                           "011001", "011100", "010101", "010110", "011010"};
    if (DigitsAt(Digits, 0) != Digits.size() || (Digits.size() != 12 && Digits.size() != 13))
        return {};
    int Sum = 0;
    for (int At = 0; At < 12; ++At)
        Sum += Digits[At].digitValue() * (At % 2 ? 3 : 1);
    const int Check = (10 - Sum % 10) % 10;
    if (Digits.size() == 13 && Digits[12].digitValue() != Check)
        return {};
    TBars Bars{true, false, true};
    for (int At = 1; At <= 12; ++At) {
        const int Digit = At < 12 ? Digits[At].digitValue() : Check;
        if (At == 7)
            Bars.insert(Bars.end(), {false, true, false, true, false});
        const QByteArray Pattern = Left[Digit];
        const bool IsRight = At > 6;
        const bool IsMirrored = !IsRight && Mirrored[Digits[0].digitValue()][At - 1] == '1';
        for (int Stripe = 0; Stripe < 7; ++Stripe)
            Bars.push_back(IsRight      ? Pattern[Stripe] == '0'
                           : IsMirrored ? Pattern[6 - Stripe] == '0'
                                        : Pattern[Stripe] == '1');
    }
    Bars.insert(Bars.end(), {true, false, true});
    return Bars;
}

TBars Code128Bars(const QString& Text)
{
    const bool Fits =
        std::all_of(Text.begin(), Text.end(), [](QChar Char) { return Char >= ' ' && Char <= '~'; });
    if (Text.isEmpty() || !Fits)
        return {};
    const std::vector<int> Signs = Code128Signs(Text);
    TBars Bars;
    int Sum = Signs[0];
    for (size_t At = 0; At < Signs.size(); ++At) {
        AddWidths(Bars, Code128[Signs[At]]);
        Sum += Signs[At] * static_cast<int>(At);
    }
    AddWidths(Bars, Code128[Sum % 103]);
    AddWidths(Bars, Code128[Stop]);
    return Bars;
}

void PrintBarcode(TPageBlock& Block, const QRectF& Place, const TBars& Bars, const QString& Text,
                  const TReportFont& Font)
{
    const TLetters Letters{7};
    const qreal Below = Font.LineHeight(Letters);
    const qreal Stripe = Place.width() / static_cast<qreal>(Bars.size() + 14); // with the quiet zones
    const auto Count = static_cast<qsizetype>(Bars.size());
    for (qsizetype At = 0; At < Count && !Font.IsOnRaster();) {
        const qsizetype Start = At;
        while (At < Count && Bars[At] == Bars[Start])
            ++At;
        if (Bars[Start])
            Block.Shapes.push_back({TPageShape::Fill,
                                    {Place.left() + static_cast<qreal>(Start + 7) * Stripe, Place.top(),
                                     static_cast<qreal>(At - Start) * Stripe, Place.height() - Below}});
    }
    Block.Texts.push_back(
        {{Place.left(), Place.bottom() - Below, Place.width(), Below}, Text, Letters, Qt::AlignHCenter});
}
