#pragma once

#include "Platform/data/DataSet.h"

#include <QMap>
#include <QSet>

// What a report prints: data sets under the names that layouts use for them, and single values by name.
//
//     TReportData Data;
//     Data.Pipelines["Lines"] = &Lines;
//     Data.OnVariable = [&](const QString& Name, QVariant& Value) { ... return true; };
struct TReportData {
    QMap<QString, TDataSet*> Pipelines;
    std::function<bool(const QString& Name, QVariant& Value)> OnVariable; // false for a name it doesn't know
};

// The data as a place in the layout sees it: inside a list its current row comes first, then the rows around
// it, then the single values. Remembers the names that nothing answers to.
class TReportScope {
public:
    explicit TReportScope(const TReportData& Data) : FData(Data) {}

    // Rows of a data set that the layout goes through; From to To are those that sums take in.
    struct TRows {
        QString Name;
        TDataSet* DataSet = nullptr;
        int Row = 0;
        int From = 0;
        int To = 0; // behind the last one; -1: to the end

        bool HasRow() const { return Row >= 0 && Row < DataSet->KnownRows(); }
    };
    class TInside { // while it lives, the rows are the nearest ones
    public:
        TInside(TReportScope& Scope, TRows& Rows) : FScope(Scope) { FScope.FLoops.push_back(&Rows); }
        ~TInside() { FScope.FLoops.pop_back(); }
        TInside(const TInside&) = delete;

    private:
        TReportScope& FScope;
    };

    QVariant Value(const QString& Name); // "PRICE", "Lines.PRICE", "row", "page", "StartDate"
    const TFieldDef* Field(const QString& Name) const;
    TRows* Innermost() const { return FLoops.empty() ? nullptr : FLoops.back(); }

    // Opens the data set of that name. Where there is none
    // the answer is nullptr, and the name counts as missing.
    TDataSet* Open(const QString& Pipeline);

    int Page = 0;
    QSet<QString> Missing;

private:
    TDataSet* Pipeline(const QString& Name) const;

    const TReportData& FData;
    std::vector<TRows*> FLoops;
};
