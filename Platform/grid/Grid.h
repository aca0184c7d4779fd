#pragma once

#include "Platform/forms/Form.h"
#include "Platform/grid/GridCell.h"
#include "Platform/settings/KeptControl.h"

#include <QBasicTimer>
#include <QSet>
#include <QTableView>

class QMenu;
class TGridFilter;
class TGridFooter;
class TGridHeader;
class TGridModel;
class TGridSearch;

// The table of every list and of every document's lines. A grid is described
// by its columns: field, title, width in characters, a mask where numbers or
// dates need one, and words for the rest (GridColumn.h lists them all):
//
//     CONTROL(TGrid, dgrGroups, {
//         {"NAME", "Наименование", 40, Count("#####0 групи")},
//         {"PRICE", "Цени|Продажна", 10, "0.00", Sum()},
//         {"KIND", "Вид", 12, PickList({{1, "Лекарства"}, {2, "Козметика"}})},
//         {"IS_ACTIVE", "Активна", 8, CheckBox(), Editable()},
//     });
//     dgrGroups->SetDataSet(&Groups);
//
// Without columns it shows all fields. The same words change a column later: Change("PRICE", Hidden()).
//
// The current row is the data set's current row. Rows are
// read as the user comes near them, each of them once.
//
// A click on a title sorts, with Ctrl by one more column. Data sets that can put themselves in order do so;
// for others OnSort gets the text behind ORDER BY.
class TGrid : public QTableView, public IPendingEntry, public IKeptControl {
    Q_OBJECT

public:
    explicit TGrid(TGridColumns Columns = {}, QWidget* Owner = nullptr);
    ~TGrid() override;

    void SetDataSet(TDataSet* DataSet);
    TDataSet* DataSet() const;

    const TGridColumns& Columns() const;
    bool HasColumn(const QString& Field) const;
    void AddColumn(const TGridColumn& Column, int At = -1); // -1: behind the others
    void RemoveColumn(const QString& Field);
    template <typename... TWords>
    void Change(const QString& Field, const TWords&... Words)
    {
        ChangeColumn(Field, [&](TGridColumn& Column) { (Column.Add(Words), ...); });
    }
    QString CurrentField() const;
    void SetCurrentField(const QString& Field);

    // Where a column stands, in the grid's own coordinates; empty for a hidden one. ColumnsPlaced tells when
    // that changes: what stands above the grid keeps to its columns.
    QRect ColumnRect(const QString& Field) const;

    std::function<void(TGridCell& Cell)> OnCell;
    std::function<void(TGridCell& Cell)> OnFooterCell;
    TGridCell Cell(int Row, int Column) const;
    TGridCell FooterCell(int Column) const;
    void RenewFooter(); // call it when what a footer's handler shows has changed

    // Columns separated by ';', each with " desc" behind it where the largest comes first: "PRICE desc;NAME".
    void SortBy(const QString& Columns);
    QString SortedBy() const;
    QStringList SortExpressions() const; // the same as SQL: "PRICE DESC", "A.NAME"
    std::function<void(const QString& OrderBy)> OnSort;

    // Order, widths, visibility and sorting of the columns as the user left them, in one line of text.
    // Columns that came since then stay where they were declared; those that went are forgotten.
    QString SaveLayout() const;
    void RestoreLayout(const QString& Layout);
    void StoreSettings(TSettings& R) const override;
    void RestoreSettings(const TSettings& R) override;
    void FillColumnsMenu(QMenu& Menu); // to show and hide columns; a right click on the titles brings it, too

    // Typing finds the first row whose text in the current column begins with what was typed; Ctrl+Enter goes
    // to the next one.
    TGridSearch& Search() const { return *FSearch; }

    // The row under the titles in which the user narrows the list.
    TGridFilter& Filter() const { return *FFilter; }

    // Cells of Editable() columns are edited in place. New rows and deleting are for grids that say so.
    bool MayInsert = false;
    bool MayDelete = false;
    void SetReadOnly(bool Is);
    bool IsEditable() const; // whether any column is
    void EditRow();          // opens its first cell that can be edited
    void AppendRow();        // begins a new row in the same way
    bool CommitEntry() override;

    // Cells: a rectangle by mouse or Shift, and with Ctrl+Space its whole columns.
    enum class ESelect { Row, Rows, Cells };
    void SetSelect(ESelect What);
    ESelect Select() const;
    QList<int> SelectedRows() const;
    void selectAll() override;
    void SelectColumns();
    void Copy();

signals:
    void DoubleClicked(const QString& Field); // on a row, not on the titles
    void ColumnsPlaced();

protected:
    bool event(QEvent* Event) override;
    void keyPressEvent(QKeyEvent* Event) override;
    void keyboardSearch(const QString&) override {}
    void mousePressEvent(QMouseEvent* Event) override;
    void mouseDoubleClickEvent(QMouseEvent* Event) override;
    void timerEvent(QTimerEvent* Event) override;

    QModelIndex moveCursor(CursorAction Action, Qt::KeyboardModifiers Modifiers) override;
    void currentChanged(const QModelIndex& Current, const QModelIndex& Previous) override;
    void updateGeometries() override;
    void scrollContentsBy(int X, int Y) override;

    bool edit(const QModelIndex& Index, EditTrigger Trigger, QEvent* Event) override;
    void closeEditor(QWidget* Editor, QAbstractItemDelegate::EndEditHint Hint) override;

private:
    friend class TGridDelegate;
    friend class TGridFilter;
    friend class TGridSearch;

    void ChangeColumn(const QString& Field, const TColumnWord& Change);
    void ApplyColumns();
    int ColumnIndex(const QString& Field) const; // raises for a column that isn't there
    int WidthOf(int Column) const;

    bool MoveTo(int Row); // false when the data set refuses to leave its row
    void ShowCurrent();
    void KeepPlace();
    void ReadAhead();
    void Arrange();
    void FitColumns();
    void FollowFont();

    void TitleClicked(int Column);
    void Sort();
    bool CanSort(int Column) const;

    bool CanEdit(int Column) const;
    void TakeEntry(int Column, const std::function<QVariant()>& Entry);
    void Toggle(int Column);
    void EditNext(int Step);
    void InsertRow(bool AtEnd);
    void FinishRow();
    std::function<void()> EditingAction(const QKeyEvent& Key);
    std::function<void()> ActionFor(const QKeyEvent& Key);
    void FocusMoved(QWidget* From, QWidget* To);

    TGridModel* FModel;
    TGridHeader* FHeader;
    TGridFilter* FFilter;
    TGridFooter* FFooter;
    TGridSearch* FSearch;
    QSet<QString> FSized;         // fields whose columns have got their width
    QHash<QString, int> FYielded; // what the columns of these fields have given up to let all be seen
    int FFittedTo = 0;            // the width of the view for which they did
    bool FFittedToRows = false;   // whether there were rows to look at then
    int FDigit = 0;               // a digit's width in the font that the columns were sized for
    QBasicTimer FReadingAhead;
    bool FReadFailed = false;
    int FPlace = 0;   // of the current row, from the top of the view
    int FColumn = -1; // the current one, also while there are no rows; -1 before there was any
    bool FMoving = false;
    bool FArranging = false;
    bool FReadOnly = false;
    bool FBegun = false;   // the row in work is edited here
    bool FTouched = false; // the row in work holds something new
    bool FTaking = false;  // an entry is on its way to the data set
    bool FRefused = false; // the data set has refused the entry
};
