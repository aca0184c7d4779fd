#pragma once

#include "Library/DVObjectDataSet/ObjectColumn.h"

#include <memory>

// The objects of a document, ready to stand behind a grid: it owns them and knows their columns.
//
//     TObjectList<TSaleItem> Items{{
//         {"ARTICLE_ID", "ArticleID"},
//         {"ARTICLE_NAME", "ArticleName", 100},
//         {"TOTAL_PRICE", &TSaleItem::GetTotalPrice},
//     }};
//
//     Items.Add().SetArticleID(7);
//     for (TSaleItem& Item : Items) ...
//     ovItems.Open(Items);
//
// What the grid does to the rows reaches the objects at once. What the document does shows after the next
// Refresh of the list or of the view.
template <typename T>
class TObjectList : public IDataView, public IDataEdit {
public:
    explicit TObjectList(std::vector<TObjectColumn<T>> Columns) : FColumns(std::move(Columns))
    {
        for (const TObjectColumn<T>& Column : FColumns)
            FDefs.push_back(Column.Def);
        if constexpr (std::is_default_constructible_v<T>)
            OnNew = [] { return std::make_unique<T>(); };
    }

    // Modules that join the document from the side add their columns here. A view that shows the list already
    // is opened again.
    void AddColumn(TObjectColumn<T> Column)
    {
        FDefs.push_back(Column.Def);
        FColumns.push_back(std::move(Column));
    }

    // Makes the object of a new row. Without it the grid can add none.
    std::function<std::unique_ptr<T>()> OnNew;

    int Count() const { return static_cast<int>(FObjects.size()); }
    T& operator[](int Row) const { return *FObjects[Row]; }
    int IndexOf(const T& Object) const
    {
        const auto IsIt = [&](const auto& Each) { return Each.get() == &Object; };
        const auto Found = std::find_if(FObjects.begin(), FObjects.end(), IsIt);
        return Found == FObjects.end() ? -1 : static_cast<int>(Found - FObjects.begin());
    }

    T* Find(quint64 RowId) const // null when the list has it no more
    {
        const auto IsIt = [=](const auto& Each) { return reinterpret_cast<quintptr>(Each.get()) == RowId; };
        const auto Found = std::find_if(FObjects.begin(), FObjects.end(), IsIt);
        return Found == FObjects.end() ? nullptr : Found->get();
    }

    T& Add(int At = -1) { return Add(OnNew(), At); } // -1: behind the others
    T& Add(std::unique_ptr<T> Object, int At = -1)
    {
        return **FObjects.insert(At < 0 ? FObjects.end() : FObjects.begin() + At, std::move(Object));
    }
    std::unique_ptr<T> Take(int Row)
    {
        std::unique_ptr<T> Object = std::move(FObjects[Row]);
        FObjects.erase(FObjects.begin() + Row);
        if (FPending == Object.get())
            FPending = nullptr;
        return Object;
    }
    void Clear()
    {
        FPending = nullptr;
        FObjects.clear();
    }

    class TIterator {
    public:
        explicit TIterator(const std::unique_ptr<T>* At) : FAt(At) {}
        T& operator*() const { return **FAt; }
        TIterator& operator++() { return ++FAt, *this; }
        bool operator==(const TIterator&) const = default;

    private:
        const std::unique_ptr<T>* FAt;
    };
    TIterator begin() const { return TIterator(FObjects.data()); }
    TIterator end() const { return TIterator(FObjects.data() + FObjects.size()); }

    int RecordCount() const override { return Count(); }
    const TPropFieldDefs& FieldDefs() const override { return FDefs; }
    TValue ReadValue(int Row, int Field) const override { return FColumns[Field].Read(*FObjects[Row]); }
    QVariant GetValue(int Row, const QString& FieldName) const override
    {
        const int Field = FindFieldDef(FDefs, FieldName);
        return Field < 0 ? QVariant() : ReadValue(Row, Field).ToVariant();
    }
    quint64 RowId(int Row) const override { return reinterpret_cast<quintptr>(FObjects[Row].get()); }

    int Append() override
    {
        const int End = Count();
        Insert(End);
        return Count() > End ? End : -1;
    }
    void Insert(int Index) override
    {
        if (!OnNew)
            return;
        FPending = &Add(Index);
        Notify(EDataChange::Insert, Index);
    }
    void Delete(int Index) override
    {
        const std::unique_ptr<T> Removed = Take(Index);
        Notify(EDataChange::Delete, Index);
    }
    void Edit() override { Notify(EDataChange::Edit); }
    void Post() override
    {
        FPending = nullptr;
        Notify(EDataChange::Post);
    }
    void Cancel() override
    {
        const int Abandoned = FPending ? IndexOf(*FPending) : -1;
        FPending = nullptr;
        const std::unique_ptr<T> Removed = Abandoned < 0 ? nullptr : Take(Abandoned);
        Notify(EDataChange::Cancel, Abandoned);
    }
    void SetValue(int Row, const QString& FieldName, const QVariant& Value) override
    {
        const int Field = FindFieldDef(FDefs, FieldName);
        if (Field >= 0 && FColumns[Field].Write)
            FColumns[Field].Write(*FObjects[Row], Value);
    }

private:
    std::vector<TObjectColumn<T>> FColumns;
    TPropFieldDefs FDefs;
    std::vector<std::unique_ptr<T>> FObjects;
    T* FPending = nullptr; // a new object that is not posted yet
};
