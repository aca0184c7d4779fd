#pragma once

#include "Library/DVObjectDataSet/RowsView.h"
#include "Library/expressions/DVEvaluator.h"
#include "Platform/data/RowFilter.h"
#include "Platform/values/Errors.h"

class EObjectFilterView : public EAssertion {
public:
    using EAssertion::EAssertion;
};

// The rows for which an expression over the source's columns is true: "(QUANTITY > 1) AND (NAME LIKE 'А%')".
class TObjectFilterView : public TRowsView {
public:
    void SetFilterText(const QString& Text); // switches filtering off
    const QString& FilterText() const { return FFilter.Text(); }

protected:
    std::vector<int> Arrange() override;

private:
    TDVEvaluator FFilter;
};

// The rows that fulfil what the user has typed above the columns.
class TTypedFilterView : public TRowsView {
public:
    void SetFilter(const TRowFilter& Filter);

protected:
    std::vector<int> Arrange() override;

private:
    TRowFilter FFilter;
};
