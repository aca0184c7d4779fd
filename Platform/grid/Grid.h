#pragma once

#include "Platform/grid/GridCell.h"

#include <QBasicTimer>
#include <QSet>
#include <QTableView>

class TGridHeader;
class TGridModel;

// The table of every list and of every document's lines. A grid is described by its columns: field, title,
// width in characters, a mask where numbers or dates need one, and words for the rest (GridColumn.h lists
// them all):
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
// The current row is the data set's current row. Rows are read as the user comes near them, each of them
// once.
//
// A click on a title sorts, with Ctrl by one more column. Data sets that can put themselves in order do so;
// for others OnSort gets the text behind ORDER BY.
class TGrid : public QTableView {
    Q_OBJECT

public:
    explicit TGrid(TGridColumns Columns = {}, QWidget* Owner = nullptr);

    void SetDataSet(TDataSet* DataSet);
    TDataSet* DataSet() const;

    const TGridColumns& Columns() const;
    bool HasColumn(const QString& Field) const;
    void AddColumn(const TGridColumn& Column, int At = -1); // -1: behind the others
    void RemoveColumn(const QString& Field);
    template <typename... TWords>
    void Change(const QString& Field, const TWords&... Words)
    {
        (ChangeColumn(Field, Words), ...);
    }
    QString CurrentField() const;
    void SetCurrentField(const QString& Field);

    // Columns separated by ';', each with " desc" behind it where the largest comes first: "PRICE desc;NAME".
    void SortBy(const QString& Columns);
    QString SortedBy() const;
    QStringList SortExpressions() const; // the same as SQL: "PRICE DESC", "A.NAME"
    std::function<void(const QString& OrderBy)> OnSort;

    std::function<void(TGridCell& Cell)> OnCell;
    TGridCell Cell(int Row, int Column) const;

signals:
    void DoubleClicked(const QString& Field); // on a row, not on the titles

protected:
    QModelIndex moveCursor(CursorAction Action, Qt::KeyboardModifiers Modifiers) override;
    void currentChanged(const QModelIndex& Current, const QModelIndex& Previous) override;
    void mousePressEvent(QMouseEvent* Event) override;
    void mouseDoubleClickEvent(QMouseEvent* Event) override;
    void updateGeometries() override;
    void scrollContentsBy(int X, int Y) override;
    void timerEvent(QTimerEvent* Event) override;

private:
    void ChangeColumn(const QString& Field, const TColumnWord& Word);
    void ApplyColumns();
    int ColumnIndex(const QString& Field) const; // raises for a column that isn't there
    int WidthOf(int Column) const;
    bool IsEditable() const; // any of the columns

    bool MoveTo(int Row); // false when the data set refuses to leave its row
    void ShowCurrent();
    void ReadAhead();

    void TitleClicked(int Column);
    void Sort();
    bool CanSort(int Column) const;

    TGridModel* FModel;
    TGridHeader* FHeader;
    QSet<QString> FSized; // fields whose columns have got their width
    QBasicTimer FReadingAhead;
    bool FReadFailed = false;
    bool FMoving = false;
};
