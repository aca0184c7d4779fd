#include "Platform/grid/GridModel.h"

TGridModel::TGridModel(TGridColumns Columns, QObject* Owner)
    : QAbstractTableModel(Owner),
      FColumns(std::move(Columns)),
      FAllFields(FColumns.empty()),
      FFieldIndexes(FColumns.size(), -1)
{}

void TGridModel::SetDataSet(TDataSet* DataSet)
{
    if (FDataSet)
        disconnect(FDataSet, nullptr, this, nullptr);
    FDataSet = DataSet;
    if (DataSet) {
        const auto Follow = [this](auto Change) {
            return [this, Change](auto... Rows) {
                if (FFollowing)
                    Change(Rows...);
            };
        };
        for (auto Change : {&TDataSet::Opened, &TDataSet::Closed})
            connect(DataSet, Change, this, [this] {
                if (!FDataSet->IsHeldStill())
                    Reset();
            });
        connect(DataSet, &TDataSet::HeldStill, this, [this](bool Still) {
            if (Still) {
                if (FFollowing)
                    emit ReadingAnew();
                FFollowing = false;
            } else
                Reset();
        });
        connect(DataSet, &TDataSet::Rearranged, this, Follow([this] { Reset(); }));
        connect(DataSet, &TDataSet::RowsFetched, this,
                Follow([this](int First, int Last) { AddRows(FRows, Last - First + 1); }));
        connect(DataSet, &TDataSet::RowInserted, this, Follow([this](int Row) { AddRows(Row, 1); }));
        connect(DataSet, &TDataSet::RowRemoved, this, Follow([this](int Row) { RemoveRow(Row); }));
        connect(DataSet, &TDataSet::RowChanged, this, Follow([this](int Row) {
                    emit dataChanged(index(Row, 0), index(Row, columnCount() - 1));
                    emit RowsChanged();
                }));
        connect(DataSet, &QObject::destroyed, this, &TGridModel::Reset);
    }
    Reset();
}

void TGridModel::Reset()
{
    beginResetModel();
    FFollowing = FDataSet && FDataSet->IsOpen() && !FDataSet->IsHeldStill();
    FRows = FFollowing ? FDataSet->KnownRows() : 0;
    if (FFollowing)
        FindFields();
    endResetModel();
    emit RowsReset();
    emit RowsChanged();
}

void TGridModel::FindFields()
{
    if (FAllFields) {
        FColumns.clear();
        for (const TFieldDef& Field : FDataSet->FieldDefs())
            FColumns.emplace_back(Field.Name, Field.Name);
    }
    FFieldIndexes.clear();
    for (const TGridColumn& Column : FColumns)
        FFieldIndexes.push_back(FDataSet->FieldIndex(Column.Field));
}

void TGridModel::AddRows(int At, int Count)
{
    beginInsertRows({}, At, At + Count - 1);
    FRows += Count;
    endInsertRows();
    emit RowsChanged();
}

// The view picks another current row by itself, which counts for nothing: the data set has already found one.
void TGridModel::RemoveRow(int Row)
{
    FFollowing = false;
    beginRemoveRows({}, Row, Row);
    --FRows;
    endRemoveRows();
    FFollowing = true;
    emit RowsChanged();
}

int TGridModel::ColumnIndex(const QString& Field) const
{
    const auto Found = std::find_if(FColumns.begin(), FColumns.end(), [&](const TGridColumn& Column) {
        return Column.Field.compare(Field, Qt::CaseInsensitive) == 0;
    });
    return Found == FColumns.end() ? -1 : static_cast<int>(Found - FColumns.begin());
}

void TGridModel::Insert(int Index, const TGridColumn& Column)
{
    beginInsertColumns({}, Index, Index);
    FAllFields = false;
    FColumns.insert(FColumns.begin() + Index, Column);
    FFieldIndexes.insert(FFieldIndexes.begin() + Index, FDataSet ? FDataSet->FieldIndex(Column.Field) : -1);
    endInsertColumns();
    emit RowsChanged();
}

void TGridModel::Remove(int Index)
{
    beginRemoveColumns({}, Index, Index);
    FAllFields = false;
    FColumns.erase(FColumns.begin() + Index);
    FFieldIndexes.erase(FFieldIndexes.begin() + Index);
    endRemoveColumns();
}

void TGridModel::Change(int Index, const TColumnWord& Word)
{
    Word(FColumns[Index]);
    emit headerDataChanged(Qt::Horizontal, Index, Index);
    if (FRows > 0)
        emit dataChanged(index(0, Index), index(FRows - 1, Index));
    emit RowsChanged();
}

// While it is held still, a data set may have been opened with other fields.
int TGridModel::FieldIndex(int Column) const
{
    const int Index = FFieldIndexes[Column];
    return FDataSet && Index < static_cast<int>(FDataSet->FieldDefs().size()) ? Index : -1;
}

TFieldType TGridModel::FieldType(int Column) const
{
    const int Field = FieldIndex(Column);
    return Field < 0 ? TFieldType::String : FDataSet->FieldDefs()[Field].Type;
}

// A view may ask for a row that has just gone.
QVariant TGridModel::Value(int Row, int Column) const
{
    const int Field = FieldIndex(Column);
    return Field >= 0 && HasRow(Row) ? FDataSet->Value(Row, Field) : QVariant();
}

QVariant TGridModel::SumOf(int Column) const
{
    if (FieldType(Column) == TFieldType::Currency) {
        Currency Sum;
        for (int Row = 0; Row < FRows; ++Row)
            Sum += Value(Row, Column).value<Currency>();
        return QVariant::fromValue(Sum);
    }
    double Sum = 0;
    for (int Row = 0; Row < FRows; ++Row)
        Sum += Value(Row, Column).toDouble();
    return Sum;
}

QString TGridModel::Text(int Row, int Column) const
{
    return FColumns[Column].TextOf(Value(Row, Column), FieldType(Column));
}

bool TGridModel::IsCheckBox(int Column) const
{
    const TGridColumn& Described = FColumns[Column];
    return Described.IsCheckBox || (FieldType(Column) == TFieldType::Boolean && Described.PickList.empty() &&
                                    Described.Pictures.empty());
}

bool TGridModel::IsChecked(int Row, int Column) const
{
    const QVariant Flag = Value(Row, Column);
    return Flag.typeId() == QMetaType::QString ? Flag.toString() == "T" : Flag.toBool();
}

Qt::Alignment TGridModel::Alignment(int Column) const
{
    const TGridColumn& Described = FColumns[Column];
    if (Described.Alignment)
        return *Described.Alignment | Qt::AlignVCenter;
    if (IsCheckBox(Column) || !Described.Pictures.empty())
        return Qt::AlignCenter;
    const TFieldType Type = FieldType(Column);
    const bool IsNumber = Type == TFieldType::Integer || Type == TFieldType::LargeInt ||
                          Type == TFieldType::Float || Type == TFieldType::Currency;
    return (IsNumber && Described.PickList.empty() ? Qt::AlignRight : Qt::AlignLeft) | Qt::AlignVCenter;
}

int TGridModel::columnCount(const QModelIndex& Parent) const
{
    return Parent.isValid() ? 0 : static_cast<int>(FColumns.size());
}

Qt::ItemFlags TGridModel::flags(const QModelIndex& Index) const
{
    const TGridColumn& Described = FColumns[Index.column()];
    const bool IsEditable = Described.IsEditable && !IsCheckBox(Index.column());
    return QAbstractTableModel::flags(Index) | (IsEditable ? Qt::ItemIsEditable : Qt::NoItemFlags);
}

QVariant TGridModel::data(const QModelIndex& Index, int Role) const
{
    if (Role == Qt::DisplayRole)
        return Text(Index.row(), Index.column());
    if (Role == Qt::EditRole)
        return Value(Index.row(), Index.column());
    return {};
}

QVariant TGridModel::headerData(int Section, Qt::Orientation Direction, int Role) const
{
    return Direction == Qt::Horizontal && Role == Qt::DisplayRole ? QVariant(FColumns[Section].Title)
                                                                  : QVariant();
}
