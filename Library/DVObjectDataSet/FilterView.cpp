#include "Library/DVObjectDataSet/FilterView.h"

#include "Library/DVObjectDataSet/ColumnReader.h"

#include <QScopeGuard>

void TObjectFilterView::SetFilterText(const QString& Text)
{
    if (Text == FilterText())
        return;
    SetActive(false);
    FFilter.SetText(Text.trimmed());
}

std::vector<int> TObjectFilterView::Arrange()
{
    if (FilterText().isEmpty())
        throw EObjectFilterView("Filter is not set");
    if (!Source())
        return {};
    const IDataView& List = *Source();
    std::vector<TColumnReader> Columns;
    for (const QString& Name : FFilter.Names())
        Columns.emplace_back(List, Name);
    int Row = 0;
    FFilter.OnReadName = [&](int Name, TValue& Value) { Value = Columns[Name].Read(Row); };
    const auto Forget = qScopeGuard([this] { FFilter.OnReadName = {}; }); // it uses what lives only here
    std::vector<int> Rows;
    for (const int Count = List.RecordCount(); Row < Count; ++Row)
        if (FFilter.Passes())
            Rows.push_back(Row);
    return Rows;
}

void TTypedFilterView::SetFilter(const TRowFilter& Filter)
{
    SetActive(false);
    FFilter = Filter;
    SetActive(!Filter.empty());
}

std::vector<int> TTypedFilterView::Arrange()
{
    std::vector<int> Rows;
    const int Count = Source() ? Source()->RecordCount() : 0;
    for (int Row = 0; Row < Count; ++Row)
        if (Passes(FFilter, [&](const QString& Field) { return Source()->GetValue(Row, Field); }))
            Rows.push_back(Row);
    return Rows;
}
