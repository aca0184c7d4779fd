#pragma once

#include "Library/DVObjectDataSet/RowsView.h"
#include "Platform/values/Errors.h"

class EObjectSortView : public EAssertion {
public:
    using EAssertion::EAssertion;
};

// The rows in the order of some columns: "NAME DESC;CODE". A null comes before everything, texts as the
// locale sorts them; rows that are alike keep the source's order.
class TObjectSortView : public TRowsView {
public:
    void SetSortFields(const QString& Fields); // switches sorting off
    const QString& SortFields() const { return FSortFields; }

protected:
    std::vector<int> Arrange() override;

private:
    struct TSortField {
        QString Name;
        bool Descending;
    };

    QString FSortFields;
    std::vector<TSortField> FFields;
};
