#pragma once

#include "Library/DVObjectDataSet/FilterView.h"
#include "Library/DVObjectDataSet/ObjectDataSet.h"
#include "Library/DVObjectDataSet/SortView.h"

class TGrid;

// What stands between the lines of a document and their grid: the list as a data set, sorted by columns and
// filtered by an expression when wanted. One call does it all:
//
//     ShowObjects(*dgrItems, Sale.Items);
//
// A window that needs more of it keeps the view that this answers, or one of its own:
//
//     TObjectView ovItems;
//     dgrItems->SetDataSet(&ovItems);
//     ovItems.Open(Sale.Items);
//     ovItems.SetIndexFieldNames("ARTICLE_NAME;TOTAL_PRICE DESC");
//     ovItems.SetFilter("(QUANTITY > 1) AND (ARTICLE_NAME LIKE 'А%')");
//     ovItems.SetFiltered(true);
class TObjectView : public TObjectDataSet {
    Q_OBJECT
    Q_PROPERTY(QString Filter READ Filter WRITE SetFilter)
    Q_PROPERTY(bool Filtered READ Filtered WRITE SetFiltered)
    Q_PROPERTY(QString IndexFieldNames READ IndexFieldNames WRITE SetIndexFieldNames)

public:
    explicit TObjectView(QObject* Owner = nullptr);
    ~TObjectView() override;

    void SetDataView(IDataView* View) override; // an open view stays open and shows the new list
    IDataView* GetDataView() const override { return FFilter.Source(); }

    QString Filter() const { return FFilter.FilterText(); }
    void SetFilter(const QString& Text); // switches filtering off
    bool Filtered() const { return FFilter.Active(); }
    void SetFiltered(bool Filtered);

    // Columns separated by ';', each with " DESC" behind it
    // where the largest comes first; empty for the list's order.
    const QString& IndexFieldNames() const { return FSort.SortFields(); }
    void SetIndexFieldNames(const QString& Names);

    bool CanSort() const override { return true; }
    void SortBy(const QString& Columns) override;

    bool CanFilter() const override { return true; }
    void SetFilter(const TRowFilter& Filter) override; // among the rows that the filter above leaves

protected:
    void ReadAgain() override { FFilter.Refresh(); } // which sorts anew, too

private:
    TObjectFilterView FFilter;
    TTypedFilterView FTyped;
    TObjectSortView FSort;
};

// The view belongs to the grid; another list later takes the place of the first.
TObjectView& ShowObjects(TGrid& Grid, IDataView& List);
