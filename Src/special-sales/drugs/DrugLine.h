#pragma once

#include "Library/Controls/DVObjectControls.h"
#include "Src/counter/blank/BlankLines.h"
#include "Src/special-sales/drugs/DrugSale.h"

// One medicine in the window of a special form: a controlled drug of the form's colour, the number of tablets
// or ampoules, and their price.
class TDrugLine : public TBlankLine {
    Q_OBJECT
    CONTROL(QLabel, lblArticleAtomicMeasure);
    CONTROL(TDVObjectLabel, lblAvailableQnt, "AvailableQuantity");
    CONTROL(TDVObjectEdit, edUnitPrice, "UnitSalePrice", "0.00");
    CONTROL(TDVObjectEdit, edPatientTotal, "Price", "0.00");

public:
    TDrugLine(TBlankEditorForm& Editor, TDrugSale& Sale, int Index);

    TDrugSaleItem& Line() const override { return FSale.Item(FIndex); }
    void Import(int ArticleID, int Quantity); // as if the user had typed them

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
