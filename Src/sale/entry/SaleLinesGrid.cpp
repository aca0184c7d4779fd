#include "Src/sale/entry/SaleLinesGrid.h"

#include "Src/core/workstation/AppOptions.h"
#include "Src/counter/saving/SaleSaving.h"
#include "Src/nomenclatures/articles/ArticleMarks.h"
#include "Src/sale/entry/ArticleNotes.h"
#include "Src/sale/model/RetailSale.h"

#include <QApplication>
#include <QHeaderView>
#include <QScreen>
#include <QStyle>

namespace {

void PaintLineCell(TGridCell& Cell)
{
    if (AppOptions->IlluminateSaleItemInDridWhenMeasureFactorIsNot1() && Cell["MEASURE_FACTOR"].toInt() != 1)
        Cell.Background = ToQColor(AppOptions->PopUpFrameColor());
    const int Marks = Cell["RED_IN_GRID"].toInt();
    if ((Cell.Is("QUANTITY_VISUAL") && Marks & lmQuantityCut) ||
        (Cell.Is("ARTICLE_NAME") && Marks & lmExpiring)) {
        Cell.Background = LineMarkColour;
        // A picture marks the line that has just been scanned:
        // it is the current one, whose colour hides any other.
        Cell.Picture = QApplication::style()->standardIcon(QStyle::SP_MessageBoxWarning);
    }
    if (Cell.Is("ARTICLE_NAME"))
        MarkArticleName(Cell);
}

} // namespace

TSaleLinesGrid::TSaleLinesGrid(TSale& Sale)
    : TSaleLinesGrid(Sale, {
                               {"ARTICLE_ID", "Код", 6},
                               {"ARTICLE_NAME", "Наименование", 30, Optional(false)},
                               {"QUANTITY_VISUAL", "Кол.", 6, Aligned(Qt::AlignCenter)},
                               {"MEASURE_NAME", "Мярка", 9},
                               {"TOTAL_PRICE", "Обща стойност", 9, "0.00"},
                           })
{
    // On a wide screen there is room for larger letters.
    if (screen()->availableSize().width() > 70 * fontMetrics().height()) {
        QFont Letters = font();
        Letters.setPointSizeF(Letters.pointSizeF() * 1.2);
        setFont(Letters);
    }
}

TSaleLinesGrid::TSaleLinesGrid(TSale& Sale, TGridColumns Columns) : TGrid(std::move(Columns)), FSale(Sale)
{
    OnCell = PaintLineCell;
    SetDataSet(&ovSaleItems);
    ovSaleItems.Open(Sale.Items);
    SetCurrentField("ARTICLE_NAME");
}

TSaleItem* TSaleLinesGrid::CurrentLine() const
{
    const int Row = ovSaleItems.Row();
    if (Row < 0 || Row >= ovSaleItems.KnownRows())
        return nullptr;
    return FSale.FindItemByArticleID(ovSaleItems.Value(Row, "ARTICLE_ID").toInt());
}

void TSaleLinesGrid::Refresh(int ArticleID)
{
    const int Row = ovSaleItems.Row();
    ovSaleItems.Refresh();
    if (!ovSaleItems.Locate("ARTICLE_ID", ArticleID) && Row > 0)
        ovSaleItems.MoveTo(std::min(Row, ovSaleItems.KnownRows() - 1));
}

void TSaleLinesGrid::DeleteCurrent()
{
    const TSaleItem& Line = *CurrentLine();
    LogN18VoidSaleItem(FSale, Line);
    FSale.DeleteItem(FSale.Items.IndexOf(Line));
}

void TSaleLinesGrid::resizeEvent(QResizeEvent* Event)
{
    TGrid::resizeEvent(Event);
    FillWidth();
}

void TSaleLinesGrid::showEvent(QShowEvent* Event)
{
    TGrid::showEvent(Event);
    FillWidth();
}

// Gives the names the room that the other columns leave.
void TSaleLinesGrid::FillWidth()
{
    const int Names =
        std::ranges::find(Columns(), QString("ARTICLE_NAME"), &TGridColumn::Field) - Columns().begin();
    const int Others = horizontalHeader()->length() - columnWidth(Names);
    setColumnWidth(Names, std::max(viewport()->width() - Others, 10 * fontMetrics().height()));
}
