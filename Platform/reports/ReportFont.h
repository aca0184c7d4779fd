#pragma once

#include "Platform/reports/PageBlock.h"
#include "Platform/values/Inch.h"

#include <QFont>

#include <array>

// How wide and high letters are on paper, and where a text breaks into lines. A matrix printer knows one size
// of letters: there everything stands on a raster of signs.
class TReportFont {
public:
    // Millimetres of a sign and a line of a matrix printer that prints narrow.
    static constexpr qreal SignWidth = MillimetresPerInch / 17.1, SignHeight = MillimetresPerInch / 6;

    explicit TReportFont(const QString& Family = {}, bool OnRaster = false);

    bool IsOnRaster() const { return FOnRaster; }
    qreal Width(QStringView Line, const TLetters& Letters) const;
    qreal LineHeight(const TLetters& Letters) const;
    qreal Ascent(const TLetters& Letters) const; // from the top of a line to its base

    // Breaks between words. A single word that is too long makes the letters smaller, down to two thirds of
    // their size; only then it breaks, too. A number never does where letters have one size.
    QString Wrap(const QString& Text, TLetters& Letters, qreal Width) const;

    // The font suits a device with so many dots per inch. Zoom makes it larger.
    QFont Font(const TLetters& Letters, qreal Zoom = 1) const;

private:
    struct TStyle {
        mutable std::vector<float> Widths; // of each character in a font of size 1; 0: not known yet
        QFont Font;
        float Ascent = 0, Height = 0;
    };
    const TStyle& Style(const TLetters& Letters) const { return FStyles[Letters.Bold + 2 * Letters.Italic]; }
    float CharWidth(const TStyle& Style, QChar Char) const;
    void WrapLine(QStringView Line, const TLetters& Letters, qreal Width, QString& Result) const;

    std::array<TStyle, 4> FStyles;
    bool FOnRaster;
};
