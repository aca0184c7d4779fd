#pragma once

#include "Library/DVObjectDataSet/ODSInterface.h"

// A list seen through a choice of its rows: the base of the filter and the sort view.
// While it is active it keeps the numbers of the source rows that it shows, in their
// order; everything else is asked of the source. Views stack, and edits go through
// them to the objects. A new row stays where it was put in until it is posted.
//
// A view belongs to whoever made it and owns nothing.
class TRowsView : public IDataView, public IDataEdit, private IDataViewNotify {
public:
    ~TRowsView() override;

    void SetSource(IDataView* Source);
    IDataView* Source() const { return FSource; }

    void SetActive(bool Active);
    bool Active() const { return FActive; }

    int RecordCount() const override;
    const TPropFieldDefs& FieldDefs() const override;
    QVariant GetValue(int Row, const QString& FieldName) const override;
    TValue ReadValue(int Row, int Field) const override;
    QByteArray GetBlob(int Row, const QString& FieldName) const override;
    void Refresh() override; // chooses and orders anew; the source is not refreshed
    quint64 RowId(int Row) const override;
    IDataEdit* GetDataEdit() override { return FSource && FSource->GetDataEdit() ? this : nullptr; }

    int Append() override;
    void Insert(int Index) override;
    void Delete(int Index) override;
    void Edit() override;
    void Post() override;
    void Cancel() override;
    void SetValue(int Row, const QString& FieldName, const QVariant& Value) override;
    void SetBlob(int Row, const QString& FieldName, const QByteArray& Bytes) override;

protected:
    // The source rows to show; none without a source. Raises when the view doesn't know which.
    virtual std::vector<int> Arrange() = 0;

private:
    void DataChanged(IDataView& Sender, EDataChange Kind, int Index) override;
    void DataViewGone(IDataView& Sender) override;

    IDataEdit& Editor() const;
    template <typename TStep, typename... TArgs>
    auto Pass(TStep Step, TArgs... Args);
    int SourceRow(int Row) const; // -1 when the source has dropped it
    int EditedRow(int Row) const; // like SourceRow, but raises
    void Include(int SourceRow, int Row);
    int Exclude(int SourceRow); // answers the place in the view where the row stood, or -1
    void Rearrange();

    IDataView* FSource = nullptr;
    std::vector<int> FRows;
    int FPendingRow = -1; // the new row, by its number in the source
    bool FActive = false;
    bool FOwnStep = false; // this view changes the source, and knows what the source tells
};
