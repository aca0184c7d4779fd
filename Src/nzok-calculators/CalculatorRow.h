#pragma once

#include "Library/Controls/TypedField.h"
#include "Platform/forms/FormPart.h"

#include <QLabel>

class TCalculatorForm;
class TCalculatorLine;
class TEMVSInfoGUI;
class TFundCalculation;
struct TNamedMedicine;

// One of the three lines of the prescription calculator: code, quantity, discount and price, and what follows
// from them. Its keys work while the focus is inside it.
class TCalculatorRow : public TFormPart {
    Q_OBJECT
    CONTROL(QLabel, lblArticleName);
    CONTROL(TTypedField, edPosTO, 20);
    CONTROL(TTypedField, edUnitPrice, 20);
    CONTROL(QLabel, lblPatientTotal);
    CONTROL(QLabel, lblReimbursation);
    CONTROL(QLabel, lblStock);
    CONTROL(QLabel, lblWarning);
    ACTION(acSelectArticle, "F1", "F1");
    ACTION(acFocusDiscount, "TO %", "F4");
    ACTION(acFocusPrice, "Ед. цена", "F6");
    ACTION(acDrugReference, "Лек. справочник", "F7");
    ACTION(acSetDiscountForSUPriceVat, "ЦТЕ", "Ctrl+F4");
    ACTION(acAddGS1Barcode, "Добави баркод за верификация", "Ctrl+1");

public:
    CONTROL(TTypedField, edNZOKCode);
    CONTROL(TTypedField, edPrescribedQnt, 20);
    TCalculatorLine& Line;

    // Erase removes the medicine, by way of the void log.
    TCalculatorRow(TCalculatorForm& Form, TFundCalculation& Calc, std::function<void(TCalculatorRow&)> Erase);

    void Clear();
    void Refresh();

private:
    void LayOut();
    void Choose(const TNamedMedicine& Medicine);
    void Update(); // call it after any change of the line
    void PriceTyped(const QString& Typed);
    void acSelectArticleExecute();
    void acFocusDiscountExecute();
    void acFocusPriceExecute();
    void acDrugReferenceExecute();
    void acSetDiscountForSUPriceVatExecute();
    void acAddGS1BarcodeExecute();

    TCalculatorForm& FForm;
    const TFundCalculation& FCalc;
    const std::function<void(TCalculatorRow&)> FErase;
    TEMVSInfoGUI* FPacks;
    bool FIsWarnedAboutReimbursementPrice = false; // each question is asked once for a medicine
    bool FIsWarnedAboutMaxPrice = false;
};
