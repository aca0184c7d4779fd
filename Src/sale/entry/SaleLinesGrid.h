#pragma once

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Platform/grid/Grid.h"

class TSale;
class TSaleItem;

// The lines of a sale, the newest on top, with the marks and colours that the pharmacy has chosen.
class TSaleLinesGrid : public TGrid {
    Q_OBJECT

public:
    explicit TSaleLinesGrid(TSale& Sale);

    TObjectView ovSaleItems;

    TSaleItem* CurrentLine() const;
    void Refresh(int ArticleID); // and stands on its line, where there is one

protected:
    void resizeEvent(QResizeEvent* Event) override;
    void showEvent(QShowEvent* Event) override;

private:
    void FillWidth();

    TSale& FSale;
};
