#pragma once

#include "Library/DVObjectDataSet/ObjectList.h"
#include "Src/fiscal/documents/N18Document.h"
#include "Src/nzok-calculators/CalculatorLine.h"

class TPrescription;

// The data of both calculators: lines, a discount on their sum, and the way of paying. Nothing here writes to
// the database, even when the lines are tried as a prescription against the lots.
class TFundCalculation {
public:
    explicit TFundCalculation(std::vector<TObjectColumn<TCalculatorLine>> Columns = {});

    TObjectList<TCalculatorLine> Items;
    TDiscountMethod DiscountMethod;
    double Discount = 0; // in per cent of what the patient pays for all lines
    TPaymentType PaymentType = ptCash;
    TN18Document N18Document;
    bool ShowsLineDiscounts = true; // prints them on the receipt

    QList<TCalculatorLine*> Lines() const; // lines with an article
    TCalculatorLine* FindItemByArticle(int ArticleID) const;
    TCalculatorLine& AddLine();

    Currency PatientTotal() const; // before the discount on the sum
    Currency ReimbursationTotal() const;
    int FreeItemsCount() const;

    // What the patient would pay if the lines were sold now, three to a prescription. When the pharmacy's
    // least margin lowers the discount on the sum, Discount is lowered as well.
    Currency GetTotalAfterDiscounts();

    // Makes a prescription of up to three lines, distributed
    // over the present lots. What the lots lack is not given.
    void Prescribe(TPrescription& Prescription, const QList<TCalculatorLine*>& Chosen) const;

    TReceiptSource Receipt() const; // a receipt without a stored document
};
