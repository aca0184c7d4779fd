#pragma once

#include "Library/Controls/DVEdit.h"
#include "Src/deliveries/Deliveries.h"
#include "Src/nomenclatures/articles/Article.h"
#include "Src/shared-ui/forms/TVNForm.h"

#include <QLabel>

// Asks for the medicine, quantity and price of a lot that is made for a prescription on the spot.
class TGeneratePseudoSaleDeliveryItemForm : public TTVNForm {
    Q_OBJECT
    CONTROL(TDVEdit, edNZOKCode, etString);
    CONTROL(QLabel, lblArticleName);
    CONTROL(TDVEdit, edQuantity, etInteger);
    CONTROL(QLabel, lblMeasureName);
    CONTROL(TDVEdit, edSalePrice, etFloat, "0.00");
    CONTROL(QLabel, lblSalePriceMethodDescription);
    ACTION(acSelectArticle, "Избор (F1)", "F1");
    ACTION(acOk, "Потвърди", "Ctrl+Return");
    ACTION(acCancel, "Откажи", "Esc");

public:
    TGeneratePseudoSaleDeliveryItemForm(const QString& DiseaseCode, QDate PrescriptionDate,
                                        QWidget* Owner = nullptr);
    std::optional<TGeneratedLot> Execute();

private:
    void TakeCode(const QString& Text);
    void RefreshArticle();
    bool IsComplete() const;
    void acSelectArticleExecute();
    void acOkExecute();
    void acCancelExecute() { CloseWith(mrCancel); }

    const QString FDiseaseCode;
    const QDate FPrescriptionDate;
    std::unique_ptr<TArticle> FArticle;
};
