#include "Library/DVObjectDataSet/ObjectView.h"

#include "Platform/grid/Grid.h"

TObjectView::TObjectView(QObject* Owner) : TObjectDataSet(Owner)
{
    FTyped.SetSource(&FFilter);
    FSort.SetSource(&FTyped);
    TObjectDataSet::SetDataView(&FSort);
}

TObjectView::~TObjectView()
{
    TObjectDataSet::SetDataView(nullptr);
}

void TObjectView::SetDataView(IDataView* View)
{
    const bool WasOpen = IsOpen();
    Close();
    FFilter.SetSource(View);
    if (WasOpen && View)
        TDataSet::Open();
}

void TObjectView::SetFilter(const QString& Text)
{
    if (IsOpen())
        CheckBrowse();
    FFilter.SetFilterText(Text);
}

void TObjectView::SetFiltered(bool Filtered)
{
    if (IsOpen())
        CheckBrowse();
    FFilter.SetActive(Filtered);
}

void TObjectView::SetIndexFieldNames(const QString& Names)
{
    if (Names == IndexFieldNames())
        return;
    if (IsOpen())
        CheckBrowse();
    FSort.SetSortFields(Names);
    if (!Names.isEmpty())
        FSort.SetActive(true);
}

void TObjectView::SetFilter(const TRowFilter& Filter)
{
    if (IsOpen())
        CheckBrowse();
    const TBookmark Place = IsOpen() ? Bookmark() : 0;
    FTyped.SetFilter(Filter);
    GoTo(Place);
}

void TObjectView::SortBy(const QString& Columns)
{
    const TBookmark Place = IsOpen() ? Bookmark() : 0;
    SetIndexFieldNames(Columns);
    GoTo(Place);
}

TObjectView& ShowObjects(TGrid& Grid, IDataView& List)
{
    auto* View = qobject_cast<TObjectView*>(Grid.DataSet());
    if (!View) {
        View = new TObjectView(&Grid);
        Grid.SetDataSet(View);
    }
    View->Open(List);
    return *View;
}
