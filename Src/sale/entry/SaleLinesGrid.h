#pragma once

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Platform/grid/Grid.h"

class TSale;
class TSaleItem;

// The lines of a sale, the newest on top, with the marks and colours that the pharmacy has chosen. A kind of
// sale may give it other columns, or other rows with the fields that the colours read.
class TSaleLinesGrid : public TGrid {
    Q_OBJECT

public:
    explicit TSaleLinesGrid(TSale& Sale);
    TSaleLinesGrid(TSale& Sale, TGridColumns Columns); // ARTICLE_NAME is one of the columns

    TObjectView ovSaleItems;

    TSaleItem* CurrentLine() const;
    void Refresh(int ArticleID); // goes to the article's line, where there is one
    int RowCount() const { return ovSaleItems.GetDataView()->RecordCount(); }
    virtual void DeleteCurrent(); // takes the line out of the sale, by way of the void log

protected:
    TSale& FSale;

    void resizeEvent(QResizeEvent* Event) override;
    void showEvent(QShowEvent* Event) override;

private:
    void FillWidth();
};
