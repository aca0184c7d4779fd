#pragma once

#include "Library/Controls/TypedField.h"
#include "Platform/grid/Grid.h"
#include "Src/nzok-calculators/CalculatorForm.h"

#include <QLabel>

// The calculator with a list of any length. Above are code and quantity, then the lines in a grid, where
// quantity, total and discount can be changed, and below them what the patient would pay.
class TPrescriptionPriceCalcDlgForm : public TCalculatorForm {
    Q_OBJECT
    CONTROL(TTypedField, edArticleCode);
    CONTROL(QLabel, lblArticleName);
    CONTROL(TTypedField, edArticleQuantity, 20);
    CONTROL(QLabel, lblQuantityLeft);
    CONTROL(TTypedField, edDiscount, 20);
    CONTROL(QLabel, lblWarning);
    CONTROL(QLabel, lblTotal);
    CONTROL(TGrid, dgrdPrescriptionsItems,
            {
                {"NZOK_CODE", "НЗОК Код", 9},
                {"ARTICLE_NAME", "Наименование", 32, Optional(false)},
                {"QUANTITY_VISUAL", "Кол.", 6, Aligned(Qt::AlignCenter), Editable()},
                {"MEASURE_NAME", "Мярка", 7},
                {"TOTAL_PRICE", "Обща ст-ст", 10, "0.00", Editable()},
                {"DISCOUNT", "ТО%", 6, "0.##", Editable()},
                {"PATIENT_PRICE", "В брой", 8, "0.00", Sum()},
                {"REIMB_PRICE", "Реимб.", 8, "0.00"},
            });

    ACTION(acSelectArticle, "Избор F1", "F1");
    ACTION(acAdd, "&Добави F5", "F5");
    ACTION(acDelete, "&Изтрий F8", "F8");
    ACTION(acSelectDiscount, "Отстъпка F4", "F4");
    ACTION(acAddGS1Barcode, "&Баркод", "Ctrl+1");

public:
    explicit TPrescriptionPriceCalcDlgForm(QWidget* Owner = nullptr);

    void Refresh() override;

protected:
    void FocusCode() override { edArticleCode->Enter(); }
    QString CodeToTransfer() const override { return FEntry.Article.NZOK_CODE(); }
    bool TakesEscape() override;
    bool MayEnd() override;
    bool MayGiveUp() override;
    void BeforeSale() override;
    bool KeyPreview(QKeyEvent& Key) override;
    bool ReadsCodes() const override { return focusWidget() == edArticleCode; }
    void TakeStrayCode(const QString& Code) override;

private:
    void SetUpGrid();
    void LayOut();
    TCalculatorLine* CurrentLine() const;
    void SetEditArticle(const TNamedMedicine& Medicine);
    bool DropEntry(); // removes the line that is being entered; false when there was none
    void ShowTotals();
    QString QuantitiesLeft() const;
    void acSelectArticleExecute();
    void acAddExecute();
    void acDeleteExecute();
    void acSelectDiscountExecute();
    void acAddGS1BarcodeExecute() { ScanPack(*CurrentLine()); }

    TCalculatorLine FEntry{FCalc}; // above the grid: only its article and quantity count
    TNamedMedicine FEntryScan;     // as it was named
};
