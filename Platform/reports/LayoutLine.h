#pragma once

#include "Platform/reports/ReportExpression.h"
#include "Platform/values/Errors.h"

#include <optional>

// A layout that can't be read; the message names the line.
class ELayoutError : public EError {
public:
    ELayoutError(int Line, const QString& What)
        : EError(QString("Ред %1 на бланката: %2").arg(Line).arg(What)), Line(Line)
    {}
    const int Line;
};

// A line of a layout, cut into words and quoted texts, with the lines below it that are set in deeper.
// Whoever understands it takes its words one after the other; what nobody takes is an error.
class TLayoutLine {
public:
    int Number = 0;
    int Indent = -1;
    std::vector<TLayoutLine> Inner;

    // The lines of a whole layout, as inner ones of a line that isn't there.
    static TLayoutLine Read(const QString& Layout);

    bool AtEnd() const { return FNext >= FWords.size(); }
    bool IsText() const { return !AtEnd() && FWords[FNext].IsQuoted; }
    bool Take(const char* Word); // true when it came next
    std::optional<QString> TakeText();
    std::optional<QString> TakeWord();
    std::optional<double> TakeNumber();
    std::optional<QSizeF> TakeSize(); // 40x15
    TReportCondition TakeCondition();
    double NeedNumber(const char* What);
    QString NeedText(const char* What);
    QString NeedWord(const char* What);

    void CheckTaken() const; // raises for what is left
    void CheckNothingInside() const;
    [[noreturn]] void Fail(const QString& What) const;

private:
    struct TWord {
        QString Text;
        bool IsQuoted;
    };
    void Cut(const QString& Text);

    std::vector<TWord> FWords;
    size_t FNext = 0;
    TReportCondition FCondition;
};
