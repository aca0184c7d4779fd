#pragma once

#include "Platform/reports/ReportData.h"

// One value that a layout asks for: a name, a sum over rows, or something computed from them.
//
//     PRICE     Lines.PRICE     sum(PRICE)     count     QUANTITY / Factor     (IsTaxed = 'T') and (VAT > 0)
//
// A sum takes in the rows of the group or the list that it is printed for. Outside of lists it names its
// rows: sum(Lines.PRICE). When a name in a computation has no value, neither has the result. A name with
// blanks stands there in brackets: [Windows User] = 'Мария'.
class TReportExpression {
public:
    TReportExpression() = default;
    explicit TReportExpression(const QString& Text);

    QVariant Value(TReportScope& Scope) const;
    bool Holds(TReportScope& Scope) const; // true for 'T', a number other than 0 and the like

    const QString& Name() const { return FName; } // empty for what is more than a name
    bool IsEmpty() const { return FName.isEmpty() && !FCompute; }

    using TReadName = std::function<QVariant(const QString& Name)>;
    using TComputation = std::function<QVariant(const TReadName& Read)>;

    // Reads an expression with operators; the program sets it. A text that is none raises.
    static std::function<TComputation(const QString& Text)> Compile;

private:
    struct TAggregate {
        QString Function;
        std::shared_ptr<const TReportExpression> Of;
        QVariant Value(TReportScope& Scope) const;
        QVariant Over(TReportScope& Scope, TReportScope::TRows Rows) const;
    };
    QVariant ValueOf(const QString& Name, TReportScope& Scope) const;

    QString FName;
    QHash<QString, TAggregate> FAggregates;
    QHash<QString, QString> FNames; // names in the layout by their words in the computation
    TComputation FCompute;
};

// Whether something is printed: what stands behind "when" or "unless" at the end of a line. Holds where
// nothing stands there.
class TReportCondition {
public:
    TReportCondition() = default;
    TReportCondition(const QString& Text, bool IsUnless) : FValue(Text), FIsUnless(IsUnless) {}

    bool IsEmpty() const { return FValue.IsEmpty(); }
    bool Holds(TReportScope& Scope) const { return IsEmpty() || FValue.Holds(Scope) != FIsUnless; }

private:
    TReportExpression FValue;
    bool FIsUnless = false;
};
