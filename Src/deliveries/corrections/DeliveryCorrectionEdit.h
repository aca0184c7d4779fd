#pragma once

#include "Library/DVObjectDataSet/ObjectView.h"
#include "Src/nomenclatures/articles/ArticleStock.h"
#include "Src/shared-ui/lists/GridForm.h"

#include <QLabel>

class TDeliveryCorrectionInvoice;
struct TCorrectedLot;

// The lines of a correction: all lots of its delivery, in which the user types quantities or prices.
// Confirming saves the document; where that fails, the window stays.
class TDeliveryCorrectionEdit : public TGridForm {
    Q_OBJECT
    CONTROL(QLabel, lblDocumentNo);
    CONTROL(QLabel, lblDate);
    CONTROL(TGrid, dgrDeliveryItems,
            {
                {"ARTICLE_ID", "Код", 5},
                {"NZOK_CODE", "НЗОК Код", 6},
                {"ARTICLE_NAME", "Наименование", 30},
                {"PARCEL_NO", "Партида", 8},
                {"QUANTITY_VISUAL", "Количество|Доставено", 10, Aligned(Qt::AlignRight)},
                {"QUANTITY_LEFT_VISUAL", "Количество|Налично", 8, Aligned(Qt::AlignRight)},
                {"CORRECTED_QUANTITY_VISUAL", "Количество|Корекция", 9, Aligned(Qt::AlignRight), Editable()},
                {"MEASURE_NAME", "Мярка", 9},
                {"BUY_PRICE", "Цена|Покупна с ДДС", 9},
                {"DELTA_PRICE", "Цена|Корекция", 9, Editable()},
                {"TOTAL_DELTA_PRICE", "Общо", 9, Sum("###0.00 лв")},
            });
    ACTION(acSetToZero, "&Анулирай ст-ст", "");
    ACTION(acSetToZeroQuantity, "Анулирай &кол.", "");
    ACTION(acOK, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    explicit TDeliveryCorrectionEdit(TDeliveryCorrectionInvoice& Correction, QWidget* Owner = nullptr);

    bool Execute(); // true when the document is stored afterwards

private:
    bool CloseQuery(int& Result) override;
    void ChangeAllRows(const QString& Question, const std::function<bool(TCorrectedLot& Lot)>& Type);
    void acSetToZeroExecute();
    void acSetToZeroQuantityExecute();
    void acOKExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    TDeliveryCorrectionInvoice& FCorrection;
    TObjectView FView;
    bool FIsStored;
    bool FHasChanges = false;
    bool FIsTaken = true; // what was typed last; else the row was posted with another value
};

// Leads through a correction, from its number to its printout.
void CorrectDelivery(TDeliveryKind Kind);
