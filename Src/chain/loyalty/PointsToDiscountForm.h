#pragma once

#include "Platform/forms/Form.h"
#include "Platform/values/Currency.h"

#include <QLabel>
#include <QSpinBox>

// How many of a card's points the customer gives for a discount of his sale.
class TLoyaltyPointsToDiscountConversionForm : public TForm {
    Q_OBJECT
    CONTROL(QLabel, lblPointsAccumulated);
    CONTROL(QLabel, lblConversionCoeff);
    CONTROL(QSpinBox, edUsedPoints);
    CONTROL(QLabel, lblDiscountSum);
    CONTROL(QLabel, lblUnusedSum);
    CONTROL(QLabel, lblSaleTotal);
    CONTROL(QLabel, lblCustomerSum);
    ACTION(acOk, "&Потвърди", "Ctrl+Return");
    ACTION(acCancel, "&Откажи", "Esc");

public:
    // PointValue is what a point is worth in leva; it may be less than the smallest amount.
    TLoyaltyPointsToDiscountConversionForm(Currency Total, double PointValue, double PointsOnCard);

    int UsedPoints() const { return edUsedPoints->value(); }
    Currency GetDiscountSum() const; // rounded to whole cents

protected:
    bool KeyPreview(QKeyEvent& Key) override;

private:
    Currency Worth() const;
    void ShowSums();
    void acOkExecute() { CloseWith(mrOk); }
    void acCancelExecute() { CloseWith(mrCancel); }

    const Currency FTotal;
    const qint64 FPointValue; // in millionths
};
