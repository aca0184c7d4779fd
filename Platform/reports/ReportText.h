#pragma once

#include "Platform/reports/ReportExpression.h"

// A text with values in it: "Стр. {page} от {pages}", "от {SALE_DATE:dd.mm.yyyy} г.". Behind a colon stands a
// mask of FormatValue; money, dates and numbers have one of their own. Flags are shown by what stands on
// either side of a semicolon: "{IS_BLOCKED:блокирана;}".
class TReportText {
public:
    explicit TReportText(const QString& Text = {});
    static TReportText OfField(const QString& Name, const QString& Mask = {});

    struct TPrinted {
        QString Text;
        QVariant Value; // where the text is nothing but a value
        QString Mask;
    };
    TPrinted Print(TReportScope& Scope) const;

    bool IsEmpty() const { return FPieces.empty(); }
    const TReportExpression* SingleValue() const; // nullptr when there is more than one value

private:
    struct TPiece {
        QString Literal;
        TReportExpression Value;
        QString Mask;
    };
    std::vector<TPiece> FPieces;
};

// How a value is printed that has no mask.
QString UsualMask(const QVariant& Value);
