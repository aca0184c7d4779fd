#pragma once

#include "Library/DVObjectDataSet/ODSInterface.h"
#include "Platform/data/DataSet.h"

// Objects in memory as a data set: rows and columns come straight from a list, and what is typed goes
// straight into its objects. Nothing is copied. Windows use TObjectView, which also sorts and filters.
//
//     Lines.Open(Sale.Items());
//
// After the document has changed its list, Refresh shows it again from the first row. A cancelled edit writes
// the old values back; closing keeps what was typed, because the objects already hold it.
class TObjectDataSet : public TDataSet, private IDataViewNotify {
    Q_OBJECT

public:
    using TDataSet::TDataSet;
    ~TObjectDataSet() override;

    using TDataSet::Open;
    void Open(IDataView& List);

    // The list stays its owner's; when it is freed the data set shows nothing. Closes the data set.
    virtual void SetDataView(IDataView* View);
    virtual IDataView* GetDataView() const { return FView; }

    void Refresh() override;

    int KnownRows() const override { return FView ? FView->RecordCount() : 0; }
    QVariant Value(int Row, int Field) const override;
    using TDataSet::Value;
    quint64 RowId(int Row) const override { return FView->RowId(Row); }
    bool CanModify() const override { return FView && FView->GetDataEdit(); }
    int Find(const QList<int>& Fields, const QVariantList& Values, int Options, int From = 0) override;

protected:
    TFieldDefs DoOpen() override;
    void DoClose() override {}

    int DoInsert(int Row) override;
    void DoEdit(int Row) override;
    void DoSetValue(int Row, int Field, const QVariant& Value) override;
    int DoPost(int Row, bool IsNew, const QVariantList& OldValues) override;
    void DoCancel(int Row, bool IsNew, const QVariantList& OldValues) override;
    void DoDelete(int Row) override;
    void LeaveEdit() override;
    bool RowsDependOnEachOther() const override { return true; }
    virtual void ReadAgain() { FView->Refresh(); }

private:
    struct TWritten {
        int Field;
        QVariant OldValue;
    };

    void DataChanged(IDataView& Sender, EDataChange Kind, int Index) override;
    void DataViewGone(IDataView& Sender) override;
    void ShowFrom(int Row);
    IDataEdit& Editor() const;
    bool IsEdited(int Row) const;
    void Write(int Row, int Field, const QVariant& Value);

    IDataView* FView = nullptr;
    TPropFieldDefs FColumns;
    quint64 FEditedId = 0;
    std::vector<TWritten> FWritten; // since the edit began
    bool FOwnStep = false;          // this object changes the list, and knows what the list tells
};
