#include "Library/DVObjectDataSet/SortView.h"

#include "Library/DVObjectDataSet/ColumnReader.h"
#include "Library/DVObjectDataSet/SortKeys.h"
#include "Library/texts/Splitting.h"

#include <algorithm>
#include <numeric>

void TObjectSortView::SetSortFields(const QString& Fields)
{
    SetActive(false);
    FFields.clear();
    for (const QString& Item : SplitQuotedTextToList(Fields, ";")) {
        const int Space = Item.indexOf(' ');
        FFields.push_back({Item.left(Space), Space >= 0 && Item.mid(Space + 1).toUpper() == "DESC"});
    }
    FSortFields = Fields;
}

std::vector<int> TObjectSortView::Arrange()
{
    if (FSortFields.isEmpty())
        throw EObjectSortView("No sort fields set!");
    std::vector<int> Rows(Source() ? Source()->RecordCount() : 0);
    if (Rows.empty())
        return Rows;
    std::vector<TSortKeys> Keys;
    for (const TSortField& Field : FFields)
        Keys.emplace_back(TColumnReader(*Source(), Field.Name), static_cast<int>(Rows.size()),
                          Field.Descending);
    std::iota(Rows.begin(), Rows.end(), 0);
    std::sort(Rows.begin(), Rows.end(), [&](int A, int B) {
        for (const TSortKeys& Column : Keys)
            if (const int Order = Column.Compare(A, B))
                return Order < 0;
        return A < B;
    });
    return Rows;
}
