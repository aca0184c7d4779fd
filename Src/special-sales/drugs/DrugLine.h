#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/counter/blank/BlankLines.h"
#include "Src/special-sales/drugs/DrugSale.h"

// One medicine of a special form on the screen: a controlled drug of the form's colour, how many tablets or
// ampoules, and what they cost.
class TDrugLine : public TBlankLine {
    Q_OBJECT
    CONTROL(QLabel, lblArticleAtomicMeasure);
    CONTROL(TDVObjectLabel, lblAvailableQnt, "AvailableQuantity");
    CONTROL(TDVObjectEdit, edUnitPrice, "UnitSalePrice", "0.00");
    CONTROL(TDVObjectEdit, edPatientTotal, "Price", "0.00");

public:
    TDrugLine(TBlankEditorForm& Editor, TDrugSale& Sale, int Index);

    TDrugSaleItem& Line() const override { return FSale.Item(FIndex); }
    void Import(int ArticleID, int Quantity); // as if they were typed

protected:
    bool TakeArticle(const QString& Typed) override;
    bool SelectArticle() override;
    void TakeQuantity(const QString& Typed) override;
    void DropQuantity() override { Line().DropQuantity(); }
    void Distribute() override { Line().ChooseLots(); }
    void Remove() override { FSale.DeleteItem(FIndex); }
    void ShowLine(ELineStage Stage, bool MayChange) override;

private:
    void SetArticle(int ArticleID);

    TDrugSale& FSale;
};
