#include "Platform/grid/Grid.h"

#include "Platform/forms/FocusMoves.h"
#include "Platform/forms/PopupMenu.h"
#include "Platform/grid/GridDelegate.h"
#include "Platform/grid/GridFilter.h"
#include "Platform/grid/GridFooter.h"
#include "Platform/grid/GridHeader.h"
#include "Platform/grid/GridModel.h"
#include "Platform/grid/GridSearch.h"
#include "Platform/grid/KeptSelection.h"
#include "Platform/values/Errors.h"

#include <QAbstractButton>
#include <QMenu>
#include <QScopedValueRollback>

TGrid::TGrid(TGridColumns Columns, QWidget* Owner)
    : QTableView(Owner),
      FModel(new TGridModel(std::move(Columns), this)),
      FHeader(new TGridHeader(FModel, this)),
      FFilter(new TGridFilter(this, FModel)),
      FFooter(new TGridFooter(this, FModel)),
      FSearch(new TGridSearch(this))
{
    // The toolkit removes the editor with its row, but would go on as if one were open.
    connect(FModel, &QAbstractItemModel::rowsAboutToBeRemoved, this,
            [this](QModelIndex, int First, int Last) {
                if (state() == EditingState && currentIndex().row() >= First && currentIndex().row() <= Last)
                    closeEditor(indexWidget(currentIndex()), QAbstractItemDelegate::RevertModelCache);
            });
    setModel(FModel);
    setHorizontalHeader(FHeader);
    setItemDelegate(new TGridDelegate(this));
    setSelectionBehavior(SelectRows);
    setSelectionMode(SingleSelection);
    setHorizontalScrollMode(ScrollPerPixel);
    setVerticalScrollMode(ScrollPerPixel);
    setEditTriggers(EditKeyPressed | AnyKeyPressed | QTableView::DoubleClicked);
    setTabKeyNavigation(false);
    setWordWrap(false);
    for (QAbstractButton* Corner : findChildren<QAbstractButton*>(Qt::FindDirectChildrenOnly))
        Corner->hide();
    verticalHeader()->hide();
    verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
    verticalHeader()->setMinimumSectionSize(1);
    FollowFont();

    OnFocusMoved(*this, std::bind_front(&TGrid::FocusMoved, this));
    connect(FHeader, &QHeaderView::sectionClicked, this, &TGrid::TitleClicked);
    connect(FModel, &TGridModel::RowsReset, this, [this] {
        ApplyColumns();
        FReadFailed = false;
        ShowCurrent();
        KeepPlace();
        ReadAhead();
    });
    KeepSelection(*this, *FModel);
    connect(FModel, &QAbstractItemModel::modelAboutToBeReset, this, [this] {
        if (currentIndex().isValid())
            FPlace = qBound(0, rowViewportPosition(currentIndex().row()),
                            viewport()->height() - verticalHeader()->defaultSectionSize());
    });
    FHeader->setResizeContentsPrecision(0); // the rows in view are enough
    FHeader->setContextMenuPolicy(Qt::CustomContextMenu);
    connect(FHeader, &QWidget::customContextMenuRequested, this, [this](const QPoint& Place) {
        auto* Menu = NewPopupMenu(this);
        FillColumnsMenu(*Menu);
        Menu->popup(FHeader->mapToGlobal(Place));
    });
    connect(FHeader, &QHeaderView::sectionResized, this, [this](int Column, int Old, int New) {
        if (!FArranging && Old > 0 && New > 0) // the user's width holds
            FYielded.remove(FModel->Column(Column).Field);
    });
    for (auto Change : {&QHeaderView::sectionResized, &QHeaderView::sectionMoved})
        connect(FHeader, Change, this, &TGrid::updateGeometries);
    connect(FModel, &QAbstractItemModel::columnsInserted, this, &TGrid::ApplyColumns);
    connect(FModel, &QAbstractItemModel::columnsRemoved, this, &TGrid::ApplyColumns);
    ApplyColumns();
}

TGrid::~TGrid() = default;

void TGrid::SetDataSet(TDataSet* DataSet)
{
    if (TDataSet* Old = FModel->DataSet())
        disconnect(Old, nullptr, this, nullptr);
    FModel->SetDataSet(DataSet);
    if (!DataSet)
        return;
    connect(DataSet, &TDataSet::Scrolled, this, [this] {
        if (FModel->IsFollowing())
            ShowCurrent();
    });
    connect(DataSet, &TDataSet::FieldChanged, this, [this] { FTouched = true; });
    connect(DataSet, &TDataSet::StateChanged, this, [this] {
        if (!this->DataSet()->IsEditing())
            FBegun = FTouched = false;
    });
    if (!FHeader->Marks().empty())
        Sort();
    if (!FFilter->IsEmpty())
        FFilter->Apply();
}

TDataSet* TGrid::DataSet() const
{
    return FModel->DataSet();
}
const TGridColumns& TGrid::Columns() const
{
    return FModel->Columns();
}
bool TGrid::HasColumn(const QString& Field) const
{
    return FModel->ColumnIndex(Field) >= 0;
}

int TGrid::ColumnIndex(const QString& Field) const
{
    const int Index = FModel->ColumnIndex(Field);
    Check(Index >= 0, "The grid has no column " + Field);
    return Index;
}

void TGrid::AddColumn(const TGridColumn& Column, int At)
{
    FModel->Insert(At < 0 ? FModel->columnCount() : At, Column);
}

void TGrid::RemoveColumn(const QString& Field)
{
    FModel->Remove(ColumnIndex(Field));
    FSized.remove(Field);
}

void TGrid::ChangeColumn(const QString& Field, const TColumnWord& Change)
{
    const int Index = ColumnIndex(Field);
    FModel->Change(Index, Change);
    FFittedTo = 0;
    setColumnHidden(Index, FModel->Column(Index).IsHidden);
    updateGeometries();
}

// A column takes its own width when it is first seen; from then on the user's width holds.
void TGrid::ApplyColumns()
{
    QScopedValueRollback Arranging(FArranging, true); // arranged once, when all columns have their widths
    for (int Column = 0; Column < FModel->columnCount(); ++Column) {
        setColumnHidden(Column, FModel->Column(Column).IsHidden);
        const QString& Field = FModel->Column(Column).Field;
        if (!FSized.contains(Field) && (FModel->Column(Column).Width > 0 || FModel->IsFollowing())) {
            setColumnWidth(Column, WidthOf(Column));
            FSized.insert(Field);
            FFittedTo = 0;
        }
    }
    FArranging = false;
    updateGeometries();
}

int TGrid::WidthOf(int Column) const
{
    const TGridColumn& Described = FModel->Column(Column);
    int Characters = Described.Width;
    if (Characters == 0) {
        const int Field = FModel->FieldIndex(Column);
        const int Size = Field < 0 ? 0 : DataSet()->FieldDefs()[Field].Size;
        Characters =
            qBound(static_cast<int>(Described.Title.section('|', -1).size()) + 2, qMax(Size, 10), 40);
    }
    return qMax(Characters * fontMetrics().horizontalAdvance('0') + 8, FHeader->NeededWidth(Column));
}

QString TGrid::CurrentField() const
{
    return currentIndex().isValid() ? FModel->Column(currentIndex().column()).Field : QString();
}

void TGrid::SetCurrentField(const QString& Field)
{
    FColumn = ColumnIndex(Field);
    setCurrentIndex(FModel->index(currentIndex().row(), FColumn));
}

TGridCell TGrid::Cell(int Row, int Column) const
{
    const TGridColumn& Described = FModel->Column(Column);
    TGridCell Cell{
        Described, DataSet(), Row, {}, font(), {}, Described.Background, {}, FModel->Alignment(Column)};
    if (!Described.Pictures.empty())
        Cell.Picture = Described.PictureOf(FModel->Value(Row, Column));
    else if (!FModel->IsCheckBox(Column))
        Cell.Text = FModel->Text(Row, Column);
    if (OnCell && FModel->HasRow(Row))
        OnCell(Cell);
    return Cell;
}

TGridCell TGrid::FooterCell(int Column) const
{
    QFont Bold = font();
    Bold.setBold(true);
    TGridCell Cell{FModel->Column(Column),   DataSet(), -1, FFooter->Text(Column), Bold, {}, {}, {},
                   FModel->Alignment(Column)};
    if (OnFooterCell)
        OnFooterCell(Cell);
    return Cell;
}

void TGrid::RenewFooter()
{
    FFooter->Renew();
}
