#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Library/DVObjectDataSet/ObjectView.h"
#include "Src/core/database/DatabaseRoutines.h"
#include "Src/nomenclatures/lookups/StrayScans.h"
#include "Src/orders/lines/OrderLine.h"
#include "Src/orders/window/MultipleLookup.h"
#include "Src/shared-ui/choosing/PickForm.h"

#include <QSpinBox>

// The window behind ExecuteMultipleDocumentLookup. Marked rows stand in a list of their own, so neither a
// filter nor a new search loses it, and the rows themselves are read as they are scrolled.
class TMultipleDocumentLookupFrm : public TPickForm {
    Q_OBJECT
    CONTROL(QSpinBox, edQuantity);
    CONTROL(TGrid, dgrMarked,
            {
                {"KEY", "Код", 10, Aligned(Qt::AlignRight), Count("ОБЩО: 0")},
                {"NAME", "Наименование", 50},
                {"QUANTITY_ORDERED", "Поръчано кол.", 12, Editable()},
            });
    ACTION(acLocateArticle, "Търси по &баркод", "F6");
    ACTION(acUnMark, "&Размаркирай", "F8");
    ACTION(acFindMarkedItem, "Покажи в &списъка", "");

public:
    explicit TMultipleDocumentLookupFrm(const TMultipleLookup& Lookup, QWidget* Owner = nullptr);

    std::vector<TMarkedRow> Marked() const;

protected:
    bool KeyPreview(QKeyEvent& Key) override;
    bool CloseQuery(int& Result) override;

private:
    bool TakeStrayCode(const QString& Code);
    bool FindTyped();
    void Mark();
    void TakeQuantity();
    int MarkedRowOf(const QString& Key) const; // -1 when the row isn't marked
    void acLocateArticleExecute();
    void acUnMarkExecute();
    void acFindMarkedItemExecute();

    const TMultipleLookup FLookup;
    const std::unique_ptr<TQuery> FRecords;
    TObjectList<TMarkedRow> FMarked;
    TObjectView& FMarkedView;
    TStrayScans FStray;
    bool FIsPointedAt = false; // the user has moved to the current row since he last typed
};
