#include "Library/DVObjectDataSet/RowsView.h"

#include "Platform/values/Errors.h"

#include <algorithm>

TRowsView::~TRowsView()
{
    if (FSource)
        FSource->RemoveListener(*this);
}

void TRowsView::SetSource(IDataView* Source)
{
    if (FSource)
        FSource->RemoveListener(*this);
    FSource = Source;
    FPendingRow = -1;
    FRows.clear();
    if (FSource)
        FSource->AddListener(*this);
    Refresh();
}

void TRowsView::SetActive(bool Active)
{
    if (Active == FActive)
        return;
    FRows = Active ? Arrange() : std::vector<int>();
    FActive = Active;
    Notify(EDataChange::Reset);
}

void TRowsView::Refresh()
{
    Rearrange();
    Notify(EDataChange::Reset);
}

void TRowsView::Rearrange()
{
    if (FActive)
        FRows = Arrange();
}

int TRowsView::RecordCount() const
{
    if (FActive)
        return static_cast<int>(FRows.size());
    return FSource ? FSource->RecordCount() : 0;
}

const TPropFieldDefs& TRowsView::FieldDefs() const
{
    static const TPropFieldDefs None;
    return FSource ? FSource->FieldDefs() : None;
}

int TRowsView::SourceRow(int Row) const
{
    if (FActive)
        Row = Row >= 0 && Row < static_cast<int>(FRows.size()) ? FRows[Row] : -1;
    return FSource && Row < FSource->RecordCount() ? Row : -1;
}

int TRowsView::EditedRow(int Row) const
{
    const int Result = SourceRow(Row);
    Check(Result >= 0, "The edited row is gone");
    return Result;
}

QVariant TRowsView::GetValue(int Row, const QString& FieldName) const
{
    const int At = SourceRow(Row);
    return At < 0 ? QVariant() : FSource->GetValue(At, FieldName);
}

TValue TRowsView::ReadValue(int Row, int Field) const
{
    const int At = SourceRow(Row);
    return At < 0 ? TValue::OfNull() : FSource->ReadValue(At, Field);
}

QByteArray TRowsView::GetBlob(int Row, const QString& FieldName) const
{
    const int At = SourceRow(Row);
    return At < 0 ? QByteArray() : FSource->GetBlob(At, FieldName);
}

quint64 TRowsView::RowId(int Row) const
{
    const int At = SourceRow(Row);
    return At < 0 ? 0 : FSource->RowId(At);
}

IDataEdit& TRowsView::Editor() const
{
    IDataEdit* Edit = FSource ? FSource->GetDataEdit() : nullptr;
    Check(Edit, "DataSet is not in edit mode");
    return *Edit;
}

void TRowsView::Include(int SourceRow, int Row)
{
    for (int& Each : FRows)
        Each += Each >= SourceRow;
    FRows.insert(FRows.begin() + Row, SourceRow);
}

int TRowsView::Exclude(int SourceRow)
{
    const auto Found = std::find(FRows.begin(), FRows.end(), SourceRow);
    const int Row = Found == FRows.end() ? -1 : static_cast<int>(Found - FRows.begin());
    if (Row >= 0)
        FRows.erase(Found);
    for (int& Each : FRows)
        Each -= Each > SourceRow;
    return Row;
}
